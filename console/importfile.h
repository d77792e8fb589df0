#pragma once

#include <QByteArray>
#include <QMap>
#include <QString>

#include <memory>
#include <optional>

namespace ContSrv {
class Server;
}

// A file whose voices can be taken over. Voices are numbered by bank select and program.
class ImportFile {
public:
    enum Kind {
        Unknown,
        BrevandiEditor,
        BrevandiRackEditor,
        BrevandiVoices,
        Editor,
        Voices,
        DraykEditor,
        DraykMultiPartEditor,
    };

    // By the path's extension.
    static Kind kindOf(const QString& path);
    // Null for a file that can't be read. The server outlives the file.
    static std::unique_ptr<ImportFile> open(Kind kind, const QByteArray& file, ContSrv::Server& server);

    virtual ~ImportFile() = default;

    virtual QMap<std::uint32_t, QString> names() = 0;
    // In the form in which this instrument stores voices: no bytes for an initial one, nothing where the file
    // has no voice of this number.
    virtual std::optional<QByteArray> voice(std::uint32_t number) = 0;
};
