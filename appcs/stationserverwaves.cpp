/*
 * Connects the keybanks of waveforms with wave ids and with sample files. Loading builds a keybank
 * from the file's settings, makes the waveform if there is none, loads the image and only then
 * inserts the keybank; after a failure or a cancel a waveform made for it is removed, and a last
 * progress message tells the outcome. Saving goes the other way, from a keybank's settings to the
 * file and then the image, and hands the final progress back to the caller. The two wave info
 * functions go through keybanks and channels in the same order, so a list from one fits the other.
 */
#include "appcs/genericwavesaveloader.h"
#include "appcs/olderwaveforms.h"
#include "appcs/stationserver.h"
#include "contsrv/waveformdata.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <algorithm>
#include <mutex>

// Waveforms and sample files. There is no wave memory beside the editor: it has room for everything, and what
// it gives back is silence.
namespace ContSrv {

namespace {

constexpr std::uint32_t SaveProgressSpan = 900;
constexpr std::uint32_t LoadProgressSpan = 950;

std::uint32_t channelsOf(const WaveformData::Keybank& keybank) {
    // Any count but 2 is taken as one channel, even 0, so loops over the channels stay within the
    // two wave ids of a keybank.
    return keybank.sampleBlockCount == 2 ? 2 : 1;
}

void describe(const WaveformData::Keybank& keybank, GenericWaveFile& file) {
    file.setNoteLow(keybank.noteLow);
    file.setNoteHigh(keybank.noteHigh);
    file.setVelocityLow(keybank.velocityLow);
    file.setVelocityHigh(keybank.velocityHigh);
    file.setVolume(keybank.volume);
    file.setPan(keybank.pan);
    file.setCenterNote(keybank.centerNote);
    file.setCoarseTune(keybank.coarseTune);
    file.setFineTune(keybank.fineTune);
    // The count is brought to 1 or 2 first, and the sample width is fixed at 16 bits, not taken
    // from the keybank.
    file.setSampleBlockCount(static_cast<std::uint16_t>(channelsOf(keybank)));
    file.setBitsPerSample(16);
    file.setSampleRate(keybank.sampleRate);
    file.setLoopType(static_cast<GenericWaveFile::LoopType>(keybank.loopType));
    file.setLoopStartPoint(keybank.loopStartPoint);
    file.setLoopEndPoint(keybank.loopEndPoint);
    file.setSampleLength(keybank.sampleLength);
}

// For one key, or for all of them.
WaveformData::Keybank createKeybank(GenericWaveFile& file, std::uint32_t key) {
    WaveformData::Keybank keybank;
    // For key 60 the lowest, highest and centre note all become 60; for all keys the range is 0 to
    // 127 and the file's own centre note holds. A single key must fit in eight bits.
    const bool isForAll = key == ContentNumber_All;
    keybank.noteLow = isForAll ? 0 : static_cast<std::uint8_t>(key);
    keybank.noteHigh = isForAll ? 127 : static_cast<std::uint8_t>(key);
    keybank.centerNote = isForAll ? file.getCenterNote() : static_cast<std::uint8_t>(key);
    keybank.velocityLow = file.getVelocityLow();
    keybank.velocityHigh = file.getVelocityHigh();
    keybank.volume = file.getVolume();
    keybank.pan = file.getPan();
    keybank.coarseTune = file.getCoarseTune();
    keybank.fineTune = file.getFineTune();
    keybank.sampleBlockCount = static_cast<std::uint8_t>(file.getSampleBlockCount());
    keybank.loopType = static_cast<std::uint8_t>(file.getLoopType());
    keybank.sampleRate = file.getSampleRate();
    keybank.loopStartPoint = file.getLoopStartPoint();
    keybank.loopEndPoint = file.getLoopEndPoint();
    keybank.sampleLength = file.getSampleLength();
    return keybank;
}

std::uint32_t findKeybank(Server& server, std::uint32_t waveform, std::uint32_t index,
                          WaveformData::Keybank& keybank) {
    std::string path;
    if (const auto result = server.getWaveformFileName(waveform, path); result != ContRes_Success)
        return result;
    WaveformFile file(path, OpenMode_Read);
    const auto data = file.openWaveformData();
    if (!data) return ContRes_OpenError;
    // The index is compared before it is narrowed to sixteen bits, as 65536 would otherwise turn
    // into 0 and find the first keybank.
    return index < data->getKeybankSum() ? data->getKeybank(keybank, static_cast<std::uint16_t>(index))
                                         : ContRes_EmptyContent;
}

// Answers the number that the waveform got, or none.
std::uint32_t createWaveform(Server& server, std::uint32_t number, std::string_view name) {
    // A single byte of 0x80 or above drops the whole name, and the waveform is made with an empty
    // one.
    const bool isAscii = std::ranges::all_of(name, [](unsigned char letter) { return letter < 0x80; });
    ProjectFile::EntryElement entry;
    entry.contentNumber = number;
    entry.contentName = isAscii ? name : "";
    if (server.setEntryInformation(ContType_Waveform, entry) != ContRes_Success) return ContentNumber_Void;
    server.overwriteConfiguration(ContType_Waveform, true);
    // Read from the entry, not from the parameter, because the server may have given the waveform
    // another number.
    return entry.contentNumber;
}

void removeWaveform(Server& server, std::uint32_t number) {
    // Held over both steps, so that nothing else that takes this lock comes between the removal
    // and the writing of the configuration.
    const std::lock_guard lock(*server.getEventPortManager());
    if (server.removeContent(ContType_Waveform, number, true) == ContRes_Success)
        server.overwriteConfiguration(ContType_Waveform, false);
}

// Loads the image and makes it the waveform's first keybank.
std::uint32_t addKeybank(const std::string& path, const WaveformData::Keybank& keybank,
                         GenericWaveSaveLoader& loader) {
    WaveformFile file(path, OpenMode_ReadWrite);
    auto waveform = file.openWaveformData();
    if (!waveform) return ContRes_OpenError;
    // The room is checked first, so that no image is loaded for a waveform that can't take its
    // keybank.
    auto result =
        waveform->getFreeKeybankSum() == 0 ? ContRes_KeybankFull : loader.loadImage(LoadProgressSpan);
    // A cancelled load can still answer ContRes_Success, so it has to be asked for separately, or
    // a keybank would be inserted for an image that isn't complete.
    if (result == ContRes_Success && !loader.wasCancelled()) result = waveform->insertKeybank(keybank, 0);
    // The waveform is closed after a failure too, but the earlier error is the one answered.
    const auto written = file.closeWaveformData(std::move(waveform));
    return result == ContRes_Success ? written : result;
}

} // namespace

std::uint32_t StationServer::convertWaveformFromCalvenne(Data& from, WaveformData& to) {
    return convertWaveform({from.getData(), from.getSize()}, to);
}

std::uint32_t StationServer::setWaveInfoToKeybank(WaveformData& waveform,
                                                  const std::vector<ProjectFile::_WaveInfo>& waves) {
    auto wave = waves.begin();
    // Each keybank uses up as many waves as it has channels: three waves fill one of two channels
    // and one of a single channel. Keybanks left when the waves run out stay as they are, while
    // waves left when the keybanks run out are an error.
    for (std::uint16_t i = 0; wave != waves.end(); ++i) {
        if (i >= waveform.getKeybankSum()) return ContRes_BadFileFormat;
        WaveformData::Keybank keybank;
        if (const auto result = waveform.getKeybank(keybank, i); result != ContRes_Success) return result;
        for (std::uint32_t channel = 0; channel < channelsOf(keybank); ++channel, ++wave) {
            // Reached only when the list ends between the two channels of a keybank. This keybank
            // isn't written, but those before it already are.
            if (wave == waves.end()) return ContRes_BadFileFormat;
            keybank.waveAddresses[channel] = wave->waveAddress;
            keybank.waveIds[channel] = wave->waveId;
        }
        if (const auto result = waveform.setKeybank(keybank, i); result != ContRes_Success) return result;
    }
    return ContRes_Success;
}

std::uint32_t StationServer::getWaveInfoFromKeybank(WaveformData& waveform,
                                                    std::vector<ProjectFile::_WaveInfo>& waves) {
    waves.clear();
    for (std::uint16_t i = 0; i < waveform.getKeybankSum(); ++i) {
        WaveformData::Keybank keybank;
        if (const auto result = waveform.getKeybank(keybank, i); result != ContRes_Success) return result;
        for (std::uint32_t channel = 0; channel < channelsOf(keybank); ++channel) {
            const auto id = keybank.waveIds[channel];
            // Size and address are asked for by id, not read from the keybank. With this class's
            // own answers, id 5 gives size 0 and address 5.
            waves.push_back({getWaveSize(id), id, getWaveAddress(id)});
        }
    }
    return ContRes_Success;
}

std::uint32_t StationServer::loadWaveImage(std::uint32_t clientPortIndex, GenericWaveFile& file,
                                           std::uint32_t waveIdLeft, std::uint32_t waveIdRight,
                                           std::uint32_t destinationWaveform, std::uint32_t key,
                                           std::uint32_t) {
    auto keybank = createKeybank(file, key);
    keybank.waveIds = {waveIdLeft, waveIdRight};
    keybank.waveAddresses = {getWaveAddress(waveIdLeft), getWaveAddress(waveIdRight)};

    auto number = destinationWaveform;
    std::string path;
    // Any failure to get the file name counts as a waveform that doesn't exist yet.
    const bool isNew = getWaveformFileName(number, path) != ContRes_Success;
    if (isNew) {
        const std::string_view filePath = file.getFilename();
        // "/a/b.wav" gives "b.wav". Without a slash rfind() answers npos, and npos + 1 wraps to 0,
        // so the whole name is taken.
        number = createWaveform(*this, number, filePath.substr(filePath.rfind('/') + 1));
    }
    // Asked again because a new waveform had no path before, and its number may differ from the
    // one requested.
    auto result = number == ContentNumber_Void ? ContRes_WaveformFull : getWaveformFileName(number, path);
    GenericWaveSaveLoader loader(*this, clientPortIndex, file, keybank.waveIds);
    if (result == ContRes_Success) result = addKeybank(path, keybank, loader);

    // The error is tested first, since a cancel shows only in the loader while the result is still
    // ContRes_Success.
    const auto progress = result != ContRes_Success ? ProgressValue_ErrorEnd
                          : loader.wasCancelled()   ? ProgressValue_CancelEnd
                                                    : ProgressValue_End;
    if (progress != ProgressValue_End) {
        // Only a waveform that this call made is taken back; one that was there before stays.
        if (isNew && number != ContentNumber_Void) removeWaveform(*this, number);
        number = ContentNumber_Void;
    }
    // Sent on success, error and cancel alike, and after the removal, so that its receiver no
    // longer finds the discarded waveform. A cancel carries ContRes_Success with
    // ContentNumber_Void.
    sendLoadProgress(clientPortIndex, file.getProjectId(), progress, result, number, true);
    return result;
}

std::uint32_t StationServer::saveWaveImage(std::uint32_t clientPortIndex, GenericWaveFile& file,
                                           std::uint32_t sourceWaveform, std::uint32_t keybankIndex,
                                           std::uint32_t& progress) {
    WaveformData::Keybank keybank;
    auto result = findKeybank(*this, sourceWaveform, keybankIndex, keybank);
    // Starts as an error, so that a keybank not found and a failed save need no branch of their
    // own.
    progress = ProgressValue_ErrorEnd;
    if (result == ContRes_Success) {
        // The file must know its format and length before the loader begins to save the image.
        describe(keybank, file);
        GenericWaveSaveLoader loader(*this, clientPortIndex, file, keybank.waveIds);
        result = loader.saveImage(SaveProgressSpan);
        // The result is the same for a cancelled and a finished save; only progress tells the
        // caller which it was.
        if (result == ContRes_Success)
            progress = loader.wasCancelled() ? ProgressValue_CancelEnd : ProgressValue_End;
    }
    return result;
}

} // namespace ContSrv
