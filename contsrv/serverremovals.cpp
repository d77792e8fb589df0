/*
 * Removes contents together with their files, and moves songs and patterns to an undo directory
 * from which they can be restored. A content is known by its number outside and by a slot inside,
 * so the methods look up the slot first and free it last, after the files are dealt with. Where
 * songs or patterns own voices, these are removed, moved and restored along with them. The undo
 * directory lies inside the type's work directory and has its own configuration listing what it
 * holds.
 */
#include "contsrv/configuration.h"
#include "contsrv/diskfile.h"
#include "contsrv/server.h"
#include "contsrv/voicenumbers.h"
#include "contsrv/waveformdata.h"

#include <algorithm>

namespace ContSrv {

using ModelSrv::ModelPartId_Void;

namespace {

// Put directly between the work directory and a file name, hence the slash at the end.
constexpr const char* UndoDirectory = "undo/";

} // namespace

// A song or pattern has further files beside its own, under the same name with another extension.
std::vector<std::string> Server::getDataFilePaths(_ContType type, const std::string& fileName) {
    std::string path;
    getWorkDirectory(path, type);
    // The content's own file is first, and callers rely on that when they take front(). The
    // companions follow in a fixed order for each type.
    std::vector<std::string> paths{path + fileName};
    const auto addCompanion = [&](_ContType companion) {
        changeFileExtension(paths.emplace_back(paths.front()), getDataFileExtension(companion));
    };
    if (type == ContType_Song) addCompanion(ContType_SongMixing);
    if (type == ContType_Pattern) {
        addCompanion(ContType_PatternChain);
        addCompanion(ContType_PatternMixing);
    }
    return paths;
}

std::uint32_t Server::removeContent(_ContType type, std::uint32_t number, bool clearFavorite) {
    const auto slot = getContentId(type, number);
    // A number without a slot is already gone, which counts as success, so removing twice does no
    // harm.
    if (slot == ModelPartId_Void) return ContRes_Success;
    _ContentInfo info;
    auto result = getContentInformation(type, slot, info);
    if (result == ContRes_EmptyContent) return ContRes_Success;
    if (result != ContRes_Success) return result;
    const auto paths = getDataFilePaths(type, info.fileName);
    // Must run before the files are deleted, since the list of waves to release is read from the
    // waveform file itself. If that fails, the file and the slot are both kept.
    if (type == ContType_Waveform) result = releaseWaveImages(paths.front());
    if (result != ContRes_Success) return result;
    for (const auto& path : paths) File::remove(path);
    // The base version is named because it takes the slot; an unqualified call would enter this
    // method again and treat the slot as a number.
    return Interface::removeContent(type, slot, clearFavorite);
}

std::uint32_t Server::releaseWaveImages(const std::string& path) {
    WaveformFile file(path, OpenMode_Read);
    const auto waveform = file.openWaveformData();
    if (!waveform) return file.getResult();
    std::vector<ProjectFile::_WaveInfo> waves;
    const auto result = getWaveInfoFromKeybank(*waveform, waves);
    if (result == ContRes_Success) releaseWaves(waves);
    return result;
}

std::uint32_t Server::removeContentAll(_ContType type) {
    File::remove(getConfigurationPath(type));
    std::string directory;
    getWorkDirectory(directory, type);
    File::remove(directory + "*");
    return Interface::removeContent(type, ModelPartId_Void, true);
}

std::uint32_t Server::removeContents(_ContType type, std::uint32_t first, std::uint32_t last, bool toUndo) {
    // The loop runs over a list filled beforehand, so removing entries does not disturb it.
    std::vector<_ContentInfo> contents;
    auto result = getContentInfoList(type, contents);
    for (const auto& info : contents) {
        if (result != ContRes_Success) break;
        const auto number = info.contentNumber;
        // Both limits are included: of contents 2, 5 and 9, the range 3 to 9 takes 5 and 9. The
        // first failure ends the loop, and what was removed before stays removed.
        if (number < first || number > last) continue;
        result = toUndo ? moveToUndoDirectory(type, number) : removeContent(type, number, true);
    }
    return result;
}

bool Server::ownsVoices(_ContType type) const {
    return (type == ContType_Song && getCapacities().songs > 0) ||
           (type == ContType_Pattern && getCapacities().patterns > 0);
}

std::uint32_t Server::removeOwnedVoices(_ContType owner, std::uint32_t number, bool toUndo) {
    std::uint32_t first;
    std::uint32_t last;
    // The voices of an owner occupy a range of voice numbers that follows from its type and
    // number.
    getVoiceContentNumberLimit(getVoiceType(owner), number, first, last);
    const auto result = removeContents(ContType_Voice, first, last, toUndo);
    overwriteConfiguration(ContType_Voice, false);
    return result;
}

std::uint32_t Server::requestRemoveContent(_ContType type, std::uint32_t number) {
    if (ownsVoices(type)) removeOwnedVoices(type, number, false);
    // Only these types are emptied as a whole, files and configuration included. With other types
    // the number goes to removeContent unchanged.
    const bool all = number == ContentNumber_All && (ownsVoices(type) || type == ContType_Voice);
    const auto result = all ? removeContentAll(type) : removeContent(type, number, true);
    overwriteConfiguration(type, false);
    return result;
}

std::uint32_t Server::requestRemoveContents(EvtSrv::MemoryHolder& request) {
    const auto type = static_cast<_ContType>(request.read<std::uint32_t>());
    const bool clearFavorite = request.read<std::uint8_t>() != 0;
    auto result = ContRes_Success;
    // Ends at the first failure, at ContentNumber_Void or at the end of the request. Given 3, 5,
    // ContentNumber_Void, 9, it removes 3 and 5 and does not read 9.
    while (result == ContRes_Success && !request.isEnd()) {
        const auto number = request.read<std::uint32_t>();
        if (number == ContentNumber_Void) break;
        result = removeContent(type, number, clearFavorite);
    }
    // Also done after a failure, as earlier numbers of the list may be gone already.
    overwriteConfiguration(type, false);
    return result;
}

std::uint32_t Server::moveContentToUndo(_ContType type, std::uint32_t number) {
    if (!ownsVoices(type)) return ContRes_DoNothing;
    removeOwnedVoices(type, number, true);
    const auto result = moveToUndoDirectory(type, number);
    overwriteConfiguration(type, false);
    return result;
}

std::uint32_t Server::executeUndoContent(_ContType type, std::uint32_t number) {
    if (!ownsVoices(type)) return ContRes_DoNothing;
    // Clears the present state first, because the restore needs free slots for what comes back.
    removeOwnedVoices(type, number, false);
    // Not with the whole directory, in which the undo directory lies.
    if (number == ContentNumber_All)
        removeContents(type, 0, ContentNumber_All, false);
    else
        removeContent(type, number, true);
    return restoreUndoDirectory(type);
}

void Server::destroyUndoContent(_ContType type) {
    if (!ownsVoices(type)) return;
    for (const auto each : {type, ContType_Voice})
        File::remove(getDataFilePaths(each, UndoDirectory).front() + "*");
}

std::string Server::getUndoConfigurationPath(_ContType type) {
    std::string directory;
    getWorkDirectory(directory, type);
    return directory + UndoDirectory + ".config";
}

std::uint32_t Server::moveToUndoDirectory(_ContType type, std::uint32_t number) {
    // Comes back here once for each content with its single number.
    if (number == ContentNumber_All) return removeContents(type, 0, ContentNumber_All, true);
    const auto slot = getContentId(type, number);
    if (slot == ModelPartId_Void) return ContRes_DoNothing;
    _ContentInfo info;
    const auto result = getContentInformation(type, slot, info);
    if (result != ContRes_Success) return result == ContRes_EmptyContent ? ContRes_Success : result;

    Configuration configuration(getUndoConfigurationPath(type), OpenMode_ReadWrite);
    auto contents = configuration.getContentInfo();
    // The undo list keeps one entry for a number, so a newer version replaces the older.
    std::erase_if(contents, [&](const auto& other) { return other.contentNumber == number; });
    contents.push_back(info);
    configuration.setContentInfo(std::move(contents));
    moveDataFiles(type, info.fileName, UndoDirectory + info.fileName);
    // Frees the slot alone. Server::removeContent would also release the wave images and delete
    // files, while here the files live on in the undo directory.
    return Interface::removeContent(type, slot, true);
}

void Server::moveDataFiles(_ContType type, const std::string& from, const std::string& to) {
    const auto sources = getDataFilePaths(type, from);
    const auto targets = getDataFilePaths(type, to);
    // Both lists come from the same type, so equal indexes mean the same kind of file.
    for (std::size_t i = 0; i < sources.size(); ++i) {
        File::remove(targets[i]);
        File::rename(sources[i], targets[i]);
    }
}

// What finds no slot stays where it is.
std::uint32_t Server::restoreUndoDirectory(_ContType type) {
    Configuration configuration(getUndoConfigurationPath(type), OpenMode_ReadWrite);
    std::vector<_ContentInfo> left;
    auto result = ContRes_Success;
    for (auto info : configuration.getContentInfo()) {
        std::uint32_t added;
        if (addContentInformation(type, info, added) == ModelPartId_Void) {
            // Without a free slot, added carries the error code. The loop goes on, so one failure
            // does not hold back the others, and the last error is returned.
            result = added;
            left.push_back(std::move(info));
        } else {
            moveDataFiles(type, UndoDirectory + info.fileName, info.fileName);
        }
    }
    configuration.setContentInfo(std::move(left));
    // One level deep at most, as ownsVoices is false for voices themselves.
    if (ownsVoices(type)) restoreUndoDirectory(ContType_Voice);
    overwriteConfiguration(type, false);
    return result;
}

} // namespace ContSrv
