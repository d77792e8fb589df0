#include "contsrv/diskfile.h"

#include "contsrv/contenttypes.h"
#include "contsrv/file.h"
#include "contsrv/results.h"
#include "contsrv/utility.h"

#include <algorithm>
#include <atomic>
#include <cctype>

namespace ContSrv {

namespace {

// Of projects whose sound lies in a second file.
constexpr std::string_view extensionsOfPairs[] = {
    ProjectExtension_CalvenneAll,         ProjectExtension_CalvenneVoice,   ProjectExtension_CalvenneWaveform,
    ProjectExtension_CalvenneArpeggio,    ProjectExtension_CalvennePattern, ProjectExtension_CalvenneSong,
    ProjectExtension_CalvenneVoiceEditor, ProjectExtension_LorvanTovrenAll, ProjectExtension_DraykAll,
    ProjectExtension_DraykVoice,          ProjectExtension_DraykSeqChain,   ProjectExtension_DraykVoiceEditor,
};

std::uint32_t loadFile(const std::string& path, const std::string& storePath) {
    std::vector<std::byte> bytes;
    const auto result = Utility::read(path, bytes);
    if (result == ContRes_Success)
        File::setFile(storePath, bytes.data(), static_cast<std::uint32_t>(bytes.size()));
    return result;
}

} // namespace

// The second file has an 8 in the place of the 7, and capital or small letters like the first.
bool getPairFileExtension(const std::string& path, std::string& extension) {
    const auto dot = path.rfind('.');
    if (dot == path.npos) return false;
    auto pair = path.substr(dot), capital = pair;
    std::ranges::transform(capital, capital.begin(), [](unsigned char c) { return std::toupper(c); });
    if (std::ranges::count(extensionsOfPairs, capital) == 0) return false;
    pair[2] = '8';
    extension = std::move(pair);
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
