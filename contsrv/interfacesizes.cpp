#include "contsrv/interface.h"
#include "contsrv/utility.h"

#include <functional>

namespace ContSrv {

namespace {

std::uint32_t kilobytes(std::uint64_t bytes) {
    return static_cast<std::uint32_t>((bytes + 1023) / 1024);
}

// What a file takes in blocks of 512 bytes.
std::uint64_t getAlignmentFileSize(const FileStatus& status) {
    return (status.size + 511) / 512 * 512;
}

// The status of a regular file, and nothing of anything else.
FileStatus regularFile(const std::string& path) {
    FileStatus status;
    const bool regular = Utility::stat(path, status) == ContRes_Success && status.isRegular;
    return regular ? status : FileStatus{};
}

// Goes through the names of a directory until the operation answers false.
void forEachEntry(const std::string& directory, const std::function<bool(const std::string&)>& operation) {
    std::uint32_t result = ContRes_Success;
    const auto listing = Utility::opendir(directory, result);
    if (!listing) return;
    while (const auto* entry = Utility::readdir(listing.get())) {
        const std::string name(entry->d_name);
        if (name != "." && name != ".." && !operation(name)) return;
    }
}

} // namespace

std::uint32_t Interface::getFileSize(const char* path) const {
    return m_standAlone ? 0 : kilobytes(regularFile(path).size);
}

std::uint32_t Interface::getContentSize(_ContType type, std::string& path) const {
    if (m_standAlone) return 0;
    auto bytes = getAlignmentFileSize(regularFile(path));
    const auto addCompanion = [&](const char* from, const char* to) {
        if (exchangeExtension(path, from, to) == ContRes_Success)
            bytes += getAlignmentFileSize(regularFile(path));
    };
    if (type == ContType_Song) addCompanion(".sng", ".smt");
    if (type == ContType_Pattern) {
        addCompanion(".ptn", ".pch");
        addCompanion(".pch", ".pmt");
    }
    return kilobytes(bytes);
}

std::uint32_t Interface::getContentsFileSize(const char* directory) const {
    if (m_standAlone) return 0;
    std::uint64_t bytes = 0;
    forEachEntry(directory, [&](const std::string& name) {
        const auto path = std::string(directory) + "/" + name;
        FileStatus status;
        if (Utility::stat(path, status) != ContRes_Success) return false;
        if (status.isDirectory) bytes += std::uint64_t{1024} * getContentsFileSize(path.c_str());
        if (status.isRegular) bytes += getAlignmentFileSize(status);
        return true;
    });
    return kilobytes(bytes);
}

std::uint32_t Interface::getFixedDataFileSize(_ContType type, const std::string& directory) const {
    const auto path = directory + getSubDirectoryName(type);
    std::uint32_t size = 0;
    forEachEntry(path, [&](const std::string& name) {
        if (name.find(getDataFileExtension(type)) == std::string::npos) return true;
        size = getFileSize((path + "/" + name).c_str());
        return false;
    });
    return size;
}

std::uint32_t Interface::getContentsSize(_ContType type, const std::string& directory) const {
    if (m_standAlone) return 0;
    const auto configuration = getAlignmentFileSize(regularFile(directory + getConfigurationName(type)));
    return kilobytes(configuration) + getContentsFileSize((directory + getSubDirectoryName(type)).c_str());
}

} // namespace ContSrv
