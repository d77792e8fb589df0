/*
 * Takes a document through saving, loading and being given up, with the dialogs and warnings on
 * the way. A kind is an index into the registered extensions; for kind 0 the document's status
 * follows the file, while other kinds leave it alone. DSL_save picks a path, serialises into
 * memory and lets DocumentFile replace the file. DSL_load first has the current document
 * discarded, then picks, tests and reads the new one. m_dirty and m_saved link these steps: they
 * decide what the user is asked, and DSL_load puts them back when nothing new arrives.
 */
#include "utilities/tdocusaveload.h"

#include "utilities/application.h"
#include "utilities/dialogs.h"
#include "utilities/documentfile.h"

#include <QApplication>
#include <QDir>
#include <QStandardPaths>

#include <algorithm>
#include <cmath>

namespace NS_Utilities {

namespace {

void DSL_pathLastCharacterSlash(QString& path) {
    if (!path.endsWith('/')) path += '/';
}

QString filterEntry(const QString& description, const QString& extension) {
    return description + " (*" + extension + ")";
}

QString translated(const QString& fileError) {
    return QCoreApplication::translate("QFile", fileError.toUtf8());
}

// Empty fields are dropped, so the ones behind them move up: "a;;b;c" has three parts, and both
// DSL_checkFileFormat methods refuse it.
QStringList headerParts(const QVariant& header) {
    return header.toString().split(';', Qt::SkipEmptyParts);
}

} // namespace

TDocuSaveLoad::~TDocuSaveLoad() = default;

bool TDocuSaveLoad::DSL_documentDirty() const {
    return m_dirty;
}

bool TDocuSaveLoad::DSL_documentSaved() const {
    return m_saved;
}

HRESULT TDocuSaveLoad::DSL_loadTest(QDataStream&, int) {
    return S_OK;
}

QString TDocuSaveLoad::DSL_documentKind() {
    return {};
}

QString TDocuSaveLoad::DSL_documentName() {
    if (m_name.isEmpty()) m_name = QStringLiteral("Untitled %1").arg(m_untitledNumber++);
    return m_name;
}

HRESULT TDocuSaveLoad::DSL_saveAs(QWidget* widget, int argument) {
    // Makes DSL_save ask for a path even if the document has one. It is cleared whatever the
    // result, or later saves would ask too.
    m_wantsNewFile = true;
    const HRESULT result = DSL_save(widget, argument);
    m_wantsNewFile = false;
    return result;
}

HRESULT TDocuSaveLoad::DSL_save(QWidget* widget, int) {
    acceptTypedText();
    QWidget* parent = parentFor(widget);
    QString path = DSL_documentName();
    QString filter;
    if (!m_saved || m_wantsNewFile)
        if (const HRESULT result = chooseSavePath(parent, path, filter); result != S_OK) return result;

    // Without the dialog the filter is empty, so the kind falls back to 0. After the dialog the
    // path has its extension already, and this call just gives the kind.
    const int kind = DSL_appendExt(path, filter);
    const HRESULT result = writeFile(parent, path, kind);
    if (result == S_OK && kind == 0) DSL_updateDocumentStatus(path);
    return result;
}

HRESULT TDocuSaveLoad::chooseSavePath(QWidget* parent, QString& path, QString& filter) {
    QString start = DSL_getWorkingDirectry();
    const QString fileName = QFileInfo(path).fileName();
    if (!DocumentFile::isTooLong(start + fileName)) start += fileName;

    while (true) {
        path = dialogs().saveFileName(parent, "Choose a filename to save under", start,
                                      filterEntry(m_descriptions.value(0), DSL_defaultExt()), &filter);
        if (path.isEmpty()) return E_ABORT;
        DSL_setWorkingDirectry(path);
        DSL_appendExt(path, filter);
        if (DocumentFile::isTooLong(path)) {
            tellFailure(parent, QMessageBox::Warning, "The name is too long for a file.");
            continue;
        }
        // E_ABORT here means that the user keeps the existing file, so the dialog opens again;
        // cancelling the dialog itself ends the loop. The question comes after DSL_appendExt
        // because the extension can turn the chosen name into that of another file.
        if (const HRESULT result = confirmOverwrite(parent, path); result != E_ABORT) return result;
    }
}

// Answers E_ABORT when the user wants to keep the file that is there.
HRESULT TDocuSaveLoad::confirmOverwrite(QWidget* parent, const QString& path) {
    const QFileInfo target(path);
    if (!target.exists()) return S_OK;
    const auto answer = showMessage(
        parent, QMessageBox::Question, title(parent, "Overwrite File?"),
        QStringLiteral("A file called %1 already exists.\r\nDo you want to overwrite it?").arg(path),
        QMessageBox::Yes | QMessageBox::No, QMessageBox::Yes);
    if (answer != QMessageBox::Yes) return E_ABORT;
    // A folder or a write-protected file ends the save with E_FAIL instead of asking for another
    // name.
    if (target.isFile() && target.isWritable()) return S_OK;
    tellFailure(parent, QMessageBox::Critical, QStringLiteral("Document \"%1\" not saved.").arg(path));
    return E_FAIL;
}

HRESULT TDocuSaveLoad::writeFile(QWidget* parent, const QString& path, int kind) {
    DocumentFile file(path);
    if (!file.open()) {
        tellFailure(parent, QMessageBox::Warning,
                    QStringLiteral("Could not open '%1' for writing:\r\n%2.")
                        .arg(path, translated(file.errorString())));
        return E_FAIL;
    }

    // The content is complete in memory before replace() touches the file, so a failed
    // DSL_saveViaStream leaves the old file as it was.
    QByteArray content;
    QDataStream stream(&content, QIODevice::WriteOnly);
    HRESULT result = DSL_saveViaStream(stream, kind);
    if (result == S_OK && !file.replace(content)) result = E_FAIL;
    if (result == S_OK) return S_OK;
    tellFailure(parent, QMessageBox::Warning, QStringLiteral("'%1' save operation failed.\n").arg(path));
    m_dirty = true;
    m_saved = false;
    return result;
}

HRESULT TDocuSaveLoad::DSL_discardCurrentDocument(QWidget* widget, int) {
    if (!cancelPopupWidgets()) return E_ABORT;
    acceptTypedText();
    if (!DSL_documentDirty()) return S_OK;

    QWidget* parent = parentFor(widget);
    switch (showMessage(parent, QMessageBox::Question, title(parent, "Save Changes..."),
                        "Save changes to " + DSL_documentName() + "?",
                        QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel, QMessageBox::Yes)) {
    case QMessageBox::Yes:
        return DSL_save(widget, 0);
    case QMessageBox::No:
        // Nothing is erased here; the cleared flags just stop a further question. DSL_load
        // remembers their old values and restores them if no document is loaded.
        m_dirty = false;
        m_saved = false;
        return S_OK;
    default:
        return E_ABORT;
    }
}

HRESULT TDocuSaveLoad::DSL_load(QWidget* widget, int argument) {
    m_failureTold = false;
    acceptTypedText();
    const bool wasDirty = DSL_documentDirty();
    const bool wasSaved = m_saved;
    if (const HRESULT result = DSL_discardCurrentDocument(widget, argument); result != S_OK) return result;
    // Until another document is there, the current one stays what it is, though the user gives it up.
    const auto stay = [&](HRESULT result) {
        // m_saved is on here if the document was saved and had no changes, or if the user saved it
        // when asked; the flags are left alone then. After a No both are off and go back to what
        // they were.
        if (m_saved) return result; // meanwhile
        m_saved = wasSaved;
        m_dirty = wasDirty;
        return result;
    };

    QWidget* parent = parentFor(widget);
    QString filter;
    QString path = dialogs().openFileName(parent, "Choose a document to load", DSL_getWorkingDirectry(),
                                          DSL_prompt(), &filter);
    if (path.isEmpty()) return stay(E_ABORT);
    DSL_setWorkingDirectry(path);
    const int kind = kindToLoad(path, filter);

    QFile file(path);
    if (const HRESULT result = openToLoad(widget, argument, file, kind); failed(result)) return stay(result);

    // Lets the screen catch up after the dialog. User input is held back, so it can't change the
    // document before the load.
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    QDataStream stream(&file);
    const HRESULT result = DSL_loadViaStream(stream, kind);
    // S_FALSE counts as nothing loaded, and the current document keeps its flags. Another failure
    // marks it as changed and unsaved, so giving it up asks again.
    if (result == S_FALSE) return stay(result);
    if (result != S_OK) {
        m_saved = false;
        m_dirty = true;
        return result;
    }
    DSL_eraseCurrentDocument(kind);
    if (kind == 0) DSL_updateDocumentStatus(path);
    return result;
}

// Opens the file and leaves it at its start, ready for DSL_loadViaStream. If DSL_loadTest refuses
// it, the copy that DocumentFile keeps while overwriting is tried; a copy that passes is written
// back over the damaged file, which is then opened anew.
HRESULT TDocuSaveLoad::openToLoad(QWidget* widget, int argument, QFile& file, int kind) {
    if (const HRESULT result = DSL_okToLoad(widget, argument, file); failed(result)) return result;
    const auto isSound = [&](QFile& each) {
        QDataStream stream(&each);
        return DSL_loadTest(stream, kind) == S_OK && each.seek(0);
    };
    if (isSound(file)) return S_OK;
    // A save that was broken off may have damaged it.
    QFile copy(DocumentFile::copyOf(file.fileName()));
    if (copy.open(QIODevice::ReadOnly) && isSound(copy)) {
        file.close();
        DocumentFile damaged(file.fileName());
        if (damaged.open() && damaged.replace(copy.readAll()) && file.open(QIODevice::ReadOnly)) return S_OK;
    }
    tellFailure(parentFor(widget), QMessageBox::Critical, "Different Kinds of Data!");
    return E_FAIL;
}

HRESULT TDocuSaveLoad::DSL_okToLoad(QWidget* widget, int, QFile& file) {
    if (file.open(QIODevice::ReadOnly)) return S_OK;
    tellFailure(parentFor(widget), QMessageBox::Critical,
                QStringLiteral("Could not open '%1' for reading:\n%2.")
                    .arg(file.fileName(), translated(file.errorString())));
    return E_FAIL;
}

// The position in both lists is the kind, so the order of registration counts and the first one is
// kind 0.
void TDocuSaveLoad::DSL_registerExtension(const QString& extension, const QString& description) {
    m_extensions.append(extension);
    m_descriptions.append(description);
}

void TDocuSaveLoad::DSL_replaceExtension(int kind, const QString& extension) {
    if (kind >= 0 && kind < m_extensions.size()) m_extensions[kind] = extension;
}

QString TDocuSaveLoad::DSL_prompt() const {
    QStringList entries;
    for (int kind = 0; kind < m_extensions.size(); ++kind)
        entries.append(filterEntry(m_descriptions[kind], m_extensions[kind]));
    return entries.join(";;");
}

// Gives the path the extension of the kind that the filter names, or the default one, and answers the kind.
// An extension that differs only in the case of its letters stays: on a disk that tells them apart it is the
// file's.
int TDocuSaveLoad::DSL_appendExt(QString& path, const QString& filter) const {
    const auto named = std::ranges::find_if(m_extensions, [&](const QString& extension) {
        return filter.contains(extension, Qt::CaseInsensitive);
    });
    const int kind = named == m_extensions.end() ? 0 : static_cast<int>(named - m_extensions.begin());
    // With ".abc" as kind 0 and ".xyz" as kind 1, the filter "A (*.abc)" turns "take.xyz" into
    // "take.abc" and "take.v2" into "take.v2.abc", and leaves "take.ABC" alone.
    const int before = kindOfName(path);
    if (before == kind) return kind;
    if (before >= 0) path.chop(m_extensions[before].size());
    path += m_extensions.value(kind);
    return kind;
}

// Answers -1 when the name has none of the extensions: what follows another dot belongs to the name.
int TDocuSaveLoad::kindOfName(const QString& path) const {
    const auto found = std::ranges::find_if(m_extensions, [&](const QString& extension) {
        return path.endsWith(extension, Qt::CaseInsensitive);
    });
    return found == m_extensions.end() ? -1 : static_cast<int>(found - m_extensions.begin());
}

// A file that is there is of the kind that its extension names, whatever the filter says.
int TDocuSaveLoad::kindToLoad(QString& path, const QString& filter) const {
    const int kind = kindOfName(path);
    // A typed name like "take" that has no known extension gets one here, so the caller's path
    // changes.
    return kind >= 0 && QFileInfo(path).isFile() ? kind : DSL_appendExt(path, filter);
}

void TDocuSaveLoad::DSL_setWorkingDirectry(const QString& path) {
    const QDir folder = QFileInfo(path).dir();
    // A relative path or a missing folder leaves this empty, and DSL_getWorkingDirectry falls back
    // to the documents folder.
    m_workingDirectory.clear();
    if (!QDir::isAbsolutePath(path) || !folder.exists()) return;
    m_workingDirectory = folder.absolutePath();
    DSL_pathLastCharacterSlash(m_workingDirectory);
}

// The folder may have vanished since it was set, so each call checks it again. The documents
// folder comes next, then home. The answer ends with a slash, which chooseSavePath needs to append
// a file name.
QString TDocuSaveLoad::DSL_getWorkingDirectry() {
    if (QDir::isAbsolutePath(m_workingDirectory) && QDir(m_workingDirectory).exists())
        return m_workingDirectory;
    m_workingDirectory = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
    if (m_workingDirectory.isEmpty() || !QDir(m_workingDirectory).exists())
        m_workingDirectory = QDir::homePath();
    DSL_pathLastCharacterSlash(m_workingDirectory);
    return m_workingDirectory;
}

bool TDocuSaveLoad::DSL_checkFileFormat(const QString& kindName, const QVariant& header) {
    const QStringList parts = headerParts(header);
    return parts.size() >= 4 && parts[3] == kindName;
}

// Accepts the same whole number and nothing newer: for version 2.5, the header "a;2.3;b;c" passes,
// while 2.6 and 1.9 fail. A field that is no number reads as 0.
bool TDocuSaveLoad::DSL_checkFileFormat(const float& version, const QVariant& header) {
    const QStringList parts = headerParts(header);
    if (parts.size() < 4) return false;
    const float found = parts[1].toFloat();
    return std::floor(found) == std::floor(version) && found <= version;
}

void TDocuSaveLoad::tellFailure(QWidget* parent, QMessageBox::Icon icon, const QString& text) {
    m_failureTold = true;
    showMessage(parent, icon, title(parent, DSL_moduleName()), text);
}

QWidget* TDocuSaveLoad::parentFor(QWidget* widget) {
    // A class derived from this one may be a widget too and then serves as the parent; otherwise
    // the answer is null.
    return widget ? widget : dynamic_cast<QWidget*>(this);
}

QString TDocuSaveLoad::title(QWidget* widget, const QString& fallback) {
    const QString base = widget ? widget->window()->windowTitle() : fallback;
    const QString kind = DSL_documentKind();
    return base.isEmpty() || kind.isEmpty() ? base + kind : base + " - " + kind;
}

} // namespace NS_Utilities
