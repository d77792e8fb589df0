#include "contsrv/diskfile.h"

#include "contsrv/contenttypes.h"
#include "contsrv/file.h"
#include "contsrv/results.h"
#include "contsrv/utility.h"

#include <algorithm>
#include <atomic>

namespace ContSrv {

namespace {

constexpr std::pair<std::string_view, const char*> pairs[] = {
    {ProjectExtension_CalvenneAll, ".L8A"},
    {ProjectExtension_CalvenneVoice, ".L8V"},
    {ProjectExtension_CalvenneWaveform, ".L8W"},
    {ProjectExtension_CalvenneArpeggio, ".L8G"},
    {ProjectExtension_CalvennePattern, ".L8P"},
    {ProjectExtension_CalvenneSong, ".L8S"},
    {ProjectExtension_CalvenneVoiceEditor, ".L8E"},
    {ProjectExtension_LorvanTovrenAll, ".N8A"},
    {ProjectExtension_DraykAll, ".R8A"},
    {ProjectExtension_DraykVoice, ".R8V"},
    {ProjectExtension_DraykSeqChain, ".R8C"},
    {ProjectExtension_DraykVoiceEditor, ".R8E"},
};

std::uint32_t loadFile(const std::string& path, const std::string& storePath) {
    std::vector<std::byte> bytes;
    const auto result = Utility::read(path, bytes);
    if (result == ContRes_Success)
        File::setFile(storePath, bytes.data(), static_cast<std::uint32_t>(bytes.size()));
    return result;
}

} // namespace

bool getPairFileExtension(const std::string& path, std::string& extension) {
    const auto dot = path.rfind('.');
    if (dot == path.npos) return false;
    const auto* pair = std::ranges::find(pairs, std::string_view(path).substr(dot),
                                         &std::pair<std::string_view, const char*>::first);
    if (pair == std::end(pairs)) return false;
    extension = pair->second;
    return true;
}

void changeFileExtension(std::string& path, const std::string& extension) {
    const auto dot = path.rfind('.');
    if (dot != path.npos) path.replace(dot, path.npos, extension);
}

DiskFile::DiskFile(const std::string& path) : m_path(path) {
    static std::atomic<std::uint32_t> next = 0;
    m_storePath = "disk:" + std::to_string(next++) + "/" + path.substr(path.rfind('/') + 1);
}

DiskFile::~DiskFile() {
    File::remove(m_storePath.substr(0, m_storePath.find('/') + 1) + "*");
}

std::uint32_t DiskFile::load() {
    const auto result = loadFile(m_path, m_storePath);
    std::string extension;
    if (result != ContRes_Success || !getPairFileExtension(m_path, extension)) return result;
    auto path = m_path;
    auto storePath = m_storePath;
    changeFileExtension(path, extension);
    changeFileExtension(storePath, extension);
    loadFile(path, storePath); // its reader knows whether it can do without
    return result;
}

std::uint32_t DiskFile::save() const {
    File file(m_storePath, OpenMode_Read);
    std::vector<std::byte> bytes(File::filesize(m_storePath));
    file.fread(bytes.data(), 1, static_cast<std::uint32_t>(bytes.size()));
    return file.getResult() == ContRes_Success ? Utility::write(m_path, bytes) : file.getResult();
}

} // namespace ContSrv
