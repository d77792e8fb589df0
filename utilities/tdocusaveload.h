#pragma once

#include "platform/hresult.h"
#include "utilities/export.h"

#include <QDataStream>
#include <QFile>
#include <QMessageBox>
#include <QStringList>
#include <QVariant>

#include <atomic>

class QWidget;

namespace NS_Utilities {

// The document behind the commands New, Open, Save and Save As: asks for files and confirmations, reports
// errors, and keeps the document's name, its state and the working directory. A deriving class supplies the
// content.
//
// A document has one or more kinds of file, numbered as they were registered. Only files of kind 0 are the
// document's own; saving or loading another kind leaves its name and state alone.
//
// Results are 0, E_ABORT when the user cancelled, E_FAIL, or what the content's own operations answered.
// All of it belongs on the GUI thread.
class SONORAK_UTILITIES_EXPORT TDocuSaveLoad {
public:
    TDocuSaveLoad() = default;
    TDocuSaveLoad(const TDocuSaveLoad&) = default;
    TDocuSaveLoad& operator=(const TDocuSaveLoad&) = default;
    virtual ~TDocuSaveLoad();

    virtual QString DSL_moduleName() = 0;
    virtual void DSL_newSession() = 0;

    // The number that these commands take is passed on and has no meaning here.
    virtual HRESULT DSL_save(QWidget* widget, int argument);
    virtual HRESULT DSL_okToLoad(QWidget* widget, int argument, QFile& file);
    virtual HRESULT DSL_load(QWidget* widget, int argument);
    virtual HRESULT DSL_saveAs(QWidget* widget, int argument);

    virtual bool DSL_documentDirty() const;
    virtual bool DSL_documentSaved() const; // whether the document is tied to a file

    // The content in and out of a file. A failed save leaves the file as it was, and S_FALSE from a load says
    // that the content is as it was.
    virtual HRESULT DSL_saveViaStream(QDataStream& stream, int kind) = 0;
    virtual HRESULT DSL_loadViaStream(QDataStream& stream, int kind) = 0;
    virtual HRESULT DSL_loadTest(QDataStream& stream, int kind); // other than 0 refuses the file
    // The content belongs to no file any more: it is new, or comes from a file of this kind.
    virtual void DSL_eraseCurrentDocument(int kind) = 0;
    virtual void DSL_updateDocumentStatus(QString& path) = 0; // the document is now this file
    virtual const char* DSL_hostAppName() = 0;
    virtual QString DSL_documentKind(); // for the titles of dialogs

    void DSL_setDocumentDirty(bool dirty) { m_dirty = dirty; }

    // Whether the user has heard why the last DSL_load() failed. What the content's own load answers is left
    // to the caller.
    bool DSL_failureTold() const { return m_failureTold; }

    // Asks whether to save a changed document. Negative when the document has to stay.
    HRESULT DSL_discardCurrentDocument(QWidget* widget, int argument);

    // With a "/" at its end. Where none was set, or it is gone, the user's documents folder.
    QString DSL_getWorkingDirectry();
    // Takes the folder of a file; a folder itself when it ends with "/".
    void DSL_setWorkingDirectry(const QString& path);

    // The header of a file is a text of at least four parts between ";": the second its version, the fourth
    // the name of its kind. A version is readable up to the reader's own, within the same whole number.
    bool DSL_checkFileFormat(const QString& kindName, const QVariant& header);
    bool DSL_checkFileFormat(const float& version, const QVariant& header);

protected:
    void DSL_setDocumentSaved(bool saved) { m_saved = saved; }
    QString DSL_documentName(); // an unnamed document becomes "Untitled 1", and so on
    void DSL_registerExtension(const QString& extension, const QString& description);
    void DSL_replaceExtension(int kind, const QString& extension);

    std::atomic<bool> m_dirty = false;
    bool m_saved = false;
    QString m_name;

private:
    QString DSL_prompt() const;
    QString DSL_defaultExt() const { return m_extensions.value(0); }
    int DSL_appendExt(QString& path, const QString& filter) const;
    int kindOfName(const QString& path) const;
    int kindToLoad(QString& path, const QString& filter) const;

    HRESULT chooseSavePath(QWidget* parent, QString& path, QString& filter);
    HRESULT confirmOverwrite(QWidget* parent, const QString& path);
    HRESULT openToLoad(QWidget* widget, int argument, QFile& file, int kind);
    HRESULT writeFile(QWidget* parent, const QString& path, int kind);
    void tellFailure(QWidget* parent, QMessageBox::Icon icon, const QString& text);
    QString title(QWidget* widget, const QString& fallback);
    QWidget* parentFor(QWidget* widget);

    bool m_wantsNewFile = false;
    bool m_failureTold = false;
    QStringList m_extensions;
    QStringList m_descriptions;
    std::int32_t m_untitledNumber = 1;
    QString m_workingDirectory;
};

} // namespace NS_Utilities
