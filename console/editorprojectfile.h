#pragma once

#include "console/modelimages.h"
#include "contsrv/projectfile.h"

#include <QIODevice>

#include <optional>

// Bytes on their way into a content and out of it.
ContSrv::Data bufferOf(QByteArrayView bytes);
QByteArray bytesOf(const ContSrv::Data& data);

// What is left of a file that may be a project file; nothing where that is more than one can have.
QByteArray readProject(QIODevice& file);

// What a project file needs before it is opened.
struct ProjectFileBuffer {
    ContSrv::Data bytes;
    std::uint32_t opened;
};

// A project file in memory: contents of the store and, in the editor's documents, images of models.
class EditorProjectFile final : private ProjectFileBuffer, public ContSrv::ProjectFile {
public:
    EditorProjectFile(ContSrv::Server& server, const QByteArray& file);

    // The whole file with the user's voices and these images; nothing on a failure.
    static QByteArray make(ContSrv::Server& server, const ModelImages& images);

    // Whether the file could be opened and all its data is there.
    bool isSound() const { return m_isSound; }
    std::vector<EntryElement> entries(ContSrv::_ContType type);
    QByteArray dataOf(const EntryElement& entry);
    // Nothing when the numbers of a type aren't those from 0 on.
    std::optional<ModelImages> images();
    // Puts the contents of a type into the store, all or these.
    bool load(ContSrv::_ContType type) { return load(type, entries(type)); }
    bool load(ContSrv::_ContType type, std::vector<EntryElement> contents);
    // Whether some found no place there.
    bool hasLeftOut() const { return m_hasLeftOut; }

private:
    EditorProjectFile(ContSrv::Server& server, const ModelImages& images);

    std::uint32_t writeModelDataChunk(ContSrv::_ContType type, const EntryElement& element) override;

    const ModelImages* m_written = nullptr;
    bool m_isSound = false;
    bool m_hasLeftOut = false;
};
