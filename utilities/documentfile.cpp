#include "utilities/documentfile.h"

#include <QCryptographicHash>
#include <QDir>
#include <QStandardPaths>

#include <filesystem>

namespace NS_Utilities {

namespace {

// Not a link that leads to it, nor one that leads to its folder.
QString fileBehind(const QString& path) {
    constexpr int mostLinks = 40; // they may go round in circles
    QFileInfo file(path);
    for (int i = 0; i < mostLinks && file.isSymLink(); ++i) file.setFile(file.symLinkTarget());
    return file.exists() ? file.canonicalFilePath() : file.absoluteFilePath();
}

// Beside the file, with this name until it is complete.
QString newNameOf(const QString& path) {
    const QFileInfo file(path);
    return file.path() + "/." + file.fileName() + ".saving";
}

// commit() alone would take a file for good whose last bytes did not fit on the disk.
bool write(QSaveFile& file, const QByteArray& content) {
    return file.write(content) == content.size() && file.flush() && file.commit();
}

// No document begins with this byte. So what has old and new content in it is none.
constexpr char isBeingWritten = 0;

bool fill(QFile& file, const QByteArray& content) {
    const QByteArray first = content.left(1), rest = content.mid(1);
    return file.seek(0) && file.putChar(isBeingWritten) && file.write(rest) == rest.size() &&
           file.resize(content.size()) && file.seek(0) && file.write(first) == first.size();
}

} // namespace

DocumentFile::DocumentFile(const QString& path)
    : m_path(fileBehind(path)), m_newName(newNameOf(m_path)), m_new(m_newName), m_existing(m_path) {}

bool DocumentFile::isTooLong(const QString& path) {
    constexpr int longestPath = 4095, longestName = 255; // in bytes
    const QByteArray newName = QFile::encodeName(newNameOf(path));
    return newName.size() > longestPath || newName.size() - newName.lastIndexOf('/') - 1 > longestName;
}

bool DocumentFile::open() {
    const bool isClosed = m_existing.exists() && !QFileInfo(m_path).isWritable();
    if (isClosed || !m_new.open(QIODevice::WriteOnly))
        return m_existing.open(QIODevice::ReadWrite | QIODevice::ExistingOnly | QIODevice::Unbuffered);
    if (m_existing.exists()) m_new.setPermissions(m_existing.permissions());
    return true;
}

QString DocumentFile::errorString() const {
    return m_existing.exists() ? m_existing.errorString() : m_new.errorString();
}

bool DocumentFile::replace(const QByteArray& content) {
    if (m_existing.isOpen()) {
        if (!overwrite(content)) return false;
    } else {
        if (!write(m_new, content)) return false;
        std::error_code error;
        std::filesystem::rename(QFileInfo(m_newName).filesystemFilePath(),
                                QFileInfo(m_path).filesystemFilePath(), error);
        if (error) {
            QFile::remove(m_newName);
            return false;
        }
    }
    removeRemains();
    return true;
}

QString DocumentFile::copyOf(const QString& path) {
    const QByteArray name =
        QCryptographicHash::hash(fileBehind(path).toUtf8(), QCryptographicHash::Sha256).toHex();
    return QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation) +
           "/VELTRIX/SonorakEditor/saving/" + name;
}

// The old content comes back when the disk has no room for the new one. After a save that was broken off, the
// copy is there already, and the only whole one.
bool DocumentFile::overwrite(const QByteArray& content) {
    const QString copyPath = copyOf(m_path);
    const QByteArray old = m_existing.readAll();
    const bool wasBrokenOff = old.startsWith(isBeingWritten);
    if (!wasBrokenOff) {
        QSaveFile copy(copyPath);
        if (QDir().mkpath(QFileInfo(copyPath).path()) && copy.open(QIODevice::WriteOnly)) write(copy, old);
    }
    if (fill(m_existing, content)) return true;
    if (fill(m_existing, old) && !wasBrokenOff) QFile::remove(copyPath);
    return false;
}

void DocumentFile::removeRemains() {
    QFile::remove(copyOf(m_path));
    QDir folder = QFileInfo(m_path).dir();
    const QString remains = QFileInfo(m_newName).fileName();
    for (const QString& name : folder.entryList(QDir::Files | QDir::Hidden))
        if (name.startsWith(remains)) folder.remove(name);
}

} // namespace NS_Utilities
