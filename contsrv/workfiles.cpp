/*
 * Turns content numbers into paths below the user's or the presets' directory, and opens, closes
 * and backs up the files there. Closing a written data file measures the memory of its type, so
 * the limit holds only for files that are closed this way. The backup calls belong around an edit:
 * create before it, then restore or remove. Sample files don't use the catalogue: their paths
 * resolve against the storage directory and their format follows from the extension.
 */
#include "contsrv/results.h"
#include "contsrv/samplefile.h"
#include "contsrv/utility.h"
#include "contsrv/waveformdata.h"
#include "contsrv/work.h"

#include <algorithm>
#include <cctype>
#include <string_view>

namespace ContSrv {

using ModelSrv::ModelPartId_Void;

namespace {

// What tells that the contents of a type have filled their memory. That of most types isn't limited.
std::uint32_t memoryFullCode(_ContType type) {
    // ContRes_Success doubles as the mark of a type without a limit, on which closeDataFile skips
    // the measuring.
    switch (type) {
    case ContType_Arpeggio:
        return ContRes_ArpeggioMemoryFull;
    case ContType_Song:
    case ContType_Pattern:
        return ContRes_SequencerMemoryFull;
    case ContType_Waveform:
        return ContRes_WaveformFull;
    default:
        return ContRes_Success;
    }
}

} // namespace

std::uint32_t Work::getDataFilePath(_ContType type, std::uint32_t number, std::string& path) {
    if (!getModelRoot()) return ContRes_ModelError;
    PresetContentsTable* table = nullptr;
    // Replaces an alias number by the real one, from which the file name below is made. The table
    // is set for presets only and so decides which directory applies.
    const auto slot = getContentId(type, number, &table);
    if (table) {
        path = m_presetDirectory + getSubDirectoryName(type);
        getPresetContentPath(*table, slot, path);
        return type == ContType_PresetSongMixing ? exchangeExtension(path, ".sng", ".smt") : ContRes_Success;
    }
    // A voice has its path before it is stored.
    const bool known = slot != ModelPartId_Void || getDummyWaveform(type, number) ||
                       (type == ContType_Voice && number != ContentNumber_Void);
    // The temporary number is decided before `known` is looked at, so it needs no slot. When no
    // name can be made, the caller's path stays as it was.
    std::string name;
    std::uint32_t result = ContRes_DoNothing;
    if (number == ContentNumber_Temporary)
        result = createTemporaryFilename(type, name);
    else if (known)
        result = createDataFilename(type, number, name);
    if (result == ContRes_Success) path = m_workDirectory + getSubDirectoryName(type) + name;
    return result;
}

std::unique_ptr<DataFile> Work::openDataFile(const char* path, std::uint32_t openMode) const {
    if (!path) return nullptr;
    const std::string_view name(path);
    // The work directory is tested first, so a file below it counts as the user's even where the
    // preset directory's path is a prefix of it.
    const bool preset = !name.starts_with(m_workDirectory) && name.starts_with(m_presetDirectory);
    if (openMode == OpenMode_Read ? !File::exists(name) : preset) return nullptr;
    return std::make_unique<DataFile>(path, openMode);
}

std::uint32_t Work::closeDataFile(std::unique_ptr<DataFile> file, _ContType type) {
    if (!file) return ContRes_DoNothing;
    const auto full = memoryFullCode(type);
    if (full == ContRes_Success || file->getOpenMode() == OpenMode_Read) return ContRes_Success;
    const auto path = file->getFilename();
    // A total equal to the capacity still fits: with 500 kilobytes allowed, 500 keeps the file and
    // 501 removes it.
    if (getUsedMemory(type, path) <= getContentsCapacity(type)) return ContRes_Success;
    File::remove(path);
    return full;
}

// In kilobytes. Songs and patterns share their memory, which holds no mixings.
std::uint32_t Work::getUsedMemory(_ContType type, const std::string& path) const {
    // The class name is needed because Work's own getContentsSize, which asks the server, hides
    // this one.
    const auto used = Interface::getContentsSize(type, m_workDirectory);
    if (type != ContType_Song && type != ContType_Pattern) return used;
    // The mixing's name comes from the file being closed: "a.ptn" gives "a.pmt" and "a.sng" gives
    // "a.smt". For a song type, "a.pch" is tried when the first exchange fails.
    auto mixing = path;
    if (type == ContType_Pattern)
        exchangeExtension(mixing, ".ptn", ".pmt");
    else if (exchangeExtension(mixing, ".sng", ".smt") != ContRes_Success)
        exchangeExtension(mixing, ".pch", ".pmt");
    const auto other = type == ContType_Song ? ContType_Pattern : ContType_Song;
    const auto both = used + Interface::getContentsSize(other, m_workDirectory);
    // Songs of 300, patterns of 200 and a mixing of 20 give 480. The minimum keeps the unsigned
    // difference from wrapping.
    return both - std::min(both, getFileSize(mixing.c_str()));
}

std::unique_ptr<WaveformFile> Work::openWaveformFile(std::uint32_t number, std::uint32_t openMode) {
    std::string path;
    if (number == ContentNumber_Temporary ||
        getDataFilePath(ContType_Waveform, number, path) != ContRes_Success)
        return nullptr;
    return std::make_unique<WaveformFile>(path, openMode);
}

std::uint32_t Work::closeWaveformFile(std::unique_ptr<WaveformFile> file) {
    return closeDataFile(std::move(file), ContType_Waveform);
}

std::uint32_t Work::getBackupFileNames(const char* path, std::string& backup) const {
    if (!path) return ContRes_DoNothing;
    const std::string_view name(path);
    if (Utility::isRelativePath(path) && !name.starts_with(m_workDirectory)) return ContRes_IllegalFileName;
    backup = m_workDirectory + "backup/";
    // Only the last part of the path is kept, so "x/a.sng" and "y/a.sng" share one backup name.
    backup += name.substr(name.rfind('/') + 1); // all of it without a slash
    return ContRes_Success;
}

std::uint32_t Work::createBackupDataFile(const char* path) const {
    std::string backup;
    const auto result = getBackupFileNames(path, backup);
    if (result != ContRes_Success || !File::exists(path)) return result;
    // An older backup goes first to free the name. The file is moved, not copied, so nothing is at
    // the path until it is written anew.
    File::remove(backup);
    return File::rename(path, backup) ? ContRes_Success : ContRes_RenameError;
}

std::uint32_t Work::restoreBackupDataFile(const char* path) const {
    std::string backup;
    const auto result = getBackupFileNames(path, backup);
    if (result != ContRes_Success) return result;
    // The edited file goes first to free the name. Without a backup, that alone brings back the
    // earlier state and counts as success.
    File::remove(path);
    return !File::exists(backup) || File::rename(backup, path) ? ContRes_Success : ContRes_RenameError;
}

std::uint32_t Work::removeBackupDataFile(const char* path) const {
    std::string backup;
    const auto result = getBackupFileNames(path, backup);
    if (result == ContRes_Success) File::remove(backup);
    return result;
}

std::string Work::getStoragePath(const char* path) {
    std::string storage;
    // The two are joined without a separator, so the storage directory has to end in a slash. Any
    // other path is kept as it is.
    if (Utility::isRelativePath(path)) getStorageDirectory(storage);
    return storage + path;
}

std::unique_ptr<GenericWaveFile> Work::openWaveFile(const char* path, std::uint32_t& result) {
    // Stays when the path names something other than a regular file; a failed stat puts its own
    // code in its place.
    result = ContRes_IllegalFileName;
    if (!path) return nullptr;
    const auto file = getStoragePath(path);
    FileStatus status;
    const auto found = Utility::stat(file, status);
    if (found != ContRes_Success) result = found;
    return status.isRegular ? createGenericWaveFile(file.c_str(), OpenMode_Read, result) : nullptr;
}

std::unique_ptr<GenericWaveFile> Work::createWaveFile(const char* directory, std::string& created,
                                                      std::uint32_t& result) {
    constexpr std::size_t longest = 248;
    constexpr int mostFiles = 1000;
    result = ContRes_IllegalFileName;
    if (!directory) return nullptr;
    const auto folder = getStoragePath(directory);
    FileStatus status;
    result = folder.size() >= longest ? ContRes_FileNameTooLong : Utility::stat(folder, status);
    if (result == ContRes_Success && !status.isDirectory) result = ContRes_NotDirectory;
    if (result != ContRes_Success) return nullptr;
    for (int i = 0; i < mostFiles; ++i) {
        const auto number = std::to_string(i);
        // Pads to three digits: 7 gives "007.wav" and 42 gives "042.wav". As `mostFiles` ends the
        // numbers at 999, the count of zeros can't wrap.
        const auto path = folder + "/" + std::string(3 - number.size(), '0') + number + ProjectExtension_Wave;
        if (Utility::stat(path, status) == ContRes_Success) continue;
        result = Utility::write(path, {}); // takes the name
        if (result != ContRes_Success) return nullptr;
        created = path;
        return createGenericWaveFile(path.c_str(), OpenMode_Write, result);
    }
    result = ContRes_WaveMemoryFull;
    return nullptr;
}

std::unique_ptr<GenericWaveFile> Work::createGenericWaveFile(const char* path, std::uint32_t openMode,
                                                             std::uint32_t& result) {
    std::string extension(path);
    // Keeps the last four characters, or all of a shorter path: "KICK.WAV" leaves ".WAV", which
    // becomes ".wav" for the comparison.
    extension.erase(0, extension.size() - std::min<std::size_t>(extension.size(), 4));
    for (auto& letter : extension)
        letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
    const bool isWave = extension == ProjectExtension_Wave;
    if (isWave || extension == ProjectExtension_Aiff)
        return openSampleFile(path, isWave, openMode, ProjectId_Void, result);
    result = ContRes_IllegalFileName;
    return nullptr;
}

std::uint32_t Work::closeWaveFile(std::unique_ptr<GenericWaveFile> file, bool remove) {
    const auto* disk = file ? file->getDiskFile() : nullptr;
    if (!disk) return ContRes_DoNothing;
    // Comes before the look at the open mode, so a file opened for reading can be removed too.
    if (remove) return Utility::remove(disk->getPath());
    return file->getOpenMode() == OpenMode_Read ? ContRes_Success : disk->save();
}

std::uint32_t Work::createDataFilePathOnStorage(std::string& path) {
    const auto result = getStorageDirectory(path);
    return result == ContRes_Success ? Utility::mkstemp(path) : result;
}

} // namespace ContSrv
