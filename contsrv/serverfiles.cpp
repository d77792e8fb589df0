/*
 * Recognises files by the end of their names, builds ProjectFile objects for reading or writing,
 * and encodes directory entries for a file list reply. A project opened for reading takes over the
 * buffer its data was loaded into. One opened for writing starts with an empty buffer, whose bytes
 * go to the path in finishWriting. The same extension table decides which names may become
 * projects and which kind the list reports.
 */
#include "contsrv/file.h"
#include "contsrv/server.h"
#include "contsrv/utility.h"

#include <algorithm>
#include <cctype>

namespace ContSrv {

namespace {

constexpr FileType currentFiles[] = {
    {ProjectExtension_All, FileKind_All},
    {ProjectExtension_Voice, FileKind_Voice},
    {ProjectExtension_VoiceEditor, FileKind_VoiceEditor},
    {ProjectExtension_SeqChain, FileKind_SeqChain},
    {ProjectExtension_Wave, FileKind_Wave},
    {ProjectExtension_Aiff, FileKind_Aiff},
    {ProjectExtension_Smf, FileKind_Smf},
};

// Compares the end of the path with each extension, ignoring case; the first matching row wins, so
// row order matters if one extension is the tail of another. The size test keeps the iterator from
// stepping before the path's start.
FileKind kindOf(std::string_view path, std::span<const FileType> types) {
    // Unsigned parameters keep bytes above 127 from reaching std::toupper as negative values,
    // which is undefined.
    const auto isEqual = [](unsigned char a, unsigned char b) { return std::toupper(a) == std::toupper(b); };
    for (const auto& [extension, kind] : types) {
        const std::string_view end(extension);
        if (path.size() >= end.size() && std::equal(end.begin(), end.end(), path.end() - end.size(), isEqual))
            return kind;
    }
    return FileKind_Void;
}

// Goes to the disk when it has been written.
class NewProjectFile : public ProjectFile {
public:
    NewProjectFile(const char* path, std::unique_ptr<Data> buffer, Server* server, std::uint32_t projectId,
                   std::uint32_t& result)
        : ProjectFile(buffer.get(), OpenMode_Write, server, projectId, result), m_path(path) {
        // The base already holds the raw pointer; moving the unique_ptr passes on ownership while
        // the Data stays at the same address.
        keepBuffer(std::move(buffer));
    }
    ~NewProjectFile() override { m_isDirty = false; } // one that was never written leaves no file

protected:
    std::uint32_t finishWriting() override {
        return Utility::write(m_path, std::as_bytes(std::span(m_buffer->getData(), m_buffer->getSize())));
    }

private:
    std::string m_path;
};

} // namespace

std::unique_ptr<ProjectFile> Server::createProjectFile(const char* path, std::uint32_t openMode,
                                                       std::uint32_t projectId, std::uint32_t& result) {
    const auto kind = kindOf(path, currentFiles);
    // Relies on the numeric order of FileKind: a new kind counts as a project if its value lies
    // below FileKind_Wave.
    const bool isProject = kind != FileKind_Void && kind < FileKind_Wave;
    result = isProject ? ContRes_Success : ContRes_IllegalFileName;
    if (!isProject) return nullptr;
    if (openMode == OpenMode_Write)
        return std::make_unique<NewProjectFile>(path, std::make_unique<Data>(), this, projectId, result);
    DataFile file(path, OpenMode_Read);
    auto buffer = file.openData();
    result = file.getResult();
    if (!buffer) return nullptr;
    auto project = std::make_unique<ProjectFile>(buffer.get(), openMode, this, projectId, result);
    project->keepBuffer(std::move(buffer));
    return result == ContRes_Success ? std::move(project) : nullptr;
}

std::uint32_t Server::encodeFileListElement(EvtSrv::MemoryHolder& reply, const std::string& directory,
                                            const char* name) {
    return encodeFile(reply, directory, name, currentFiles);
}

// Kind, text name, permissions of the owner, ids of owner and group, size.
std::uint32_t Server::encodeFile(EvtSrv::MemoryHolder& reply, const std::string& directory, const char* name,
                                 std::span<const FileType> types) {
    FileStatus status;
    const auto result = Utility::stat(directory + name, status);
    if (result != ContRes_Success) return result;
    auto kind = status.isDirectory ? FileKind_Directory : FileKind_Void;
    if (status.isRegular) kind = kindOf(name, types);
    // Nothing has been written yet, so a skipped entry leaves the reply as it was.
    if (kind == FileKind_Void) return ContRes_DoNothing;
    reply.write<std::uint32_t>(kind);
    reply.writeString(name);
    // Keeps the owner's three bits: 0644 becomes 0600.
    reply.write(status.permissions & 0700);
    reply.write<std::uint32_t>(Utility::getuid());
    reply.write<std::uint32_t>(Utility::getgid());
    reply.write(static_cast<std::uint32_t>(status.size));
    return ContRes_Success;
}

} // namespace ContSrv
