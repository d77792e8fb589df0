#pragma once

#include <QFile>
#include <QSaveFile>
#include <QString>

namespace NS_Utilities {

// The file of a document while it is saved. Its old content is there until the new one is whole, even when
// the editor is ended meanwhile. What such a save leaves behind goes with the next one.
class DocumentFile {
public:
    explicit DocumentFile(const QString& path);

    // Whether the system has no room for the name, or for the one that the new content has until it is whole.
    static bool isTooLong(const QString& path);

    // Whether the file can be written; if not, errorString() says why.
    bool open();
    QString errorString() const;
    bool replace(const QByteArray& content);

    // Where the old content is kept while the file itself is written over. Once that has been broken off, the
    // file may be damaged, and this one is whole.
    static QString copyOf(const QString& path);

private:
    bool overwrite(const QByteArray& content);
    void removeRemains();

    const QString m_path;
    const QString m_newName;
    QSaveFile m_new;
    QFile m_existing; // where the folder takes no new file
};

} // namespace NS_Utilities
