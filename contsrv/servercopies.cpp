#include "contsrv/server.h"
#include "contsrv/voicenumbers.h"
#include "contsrv/waveformdata.h"

#include <algorithm>
#include <array>
#include <set>

namespace ContSrv {

using ModelSrv::ModelPartId_Void;

std::uint32_t Server::copyContent(_ContType type, std::uint32_t from, std::uint32_t to) {
    if (!getModelRoot()->userTable(type)) return ContRes_DoNothing;
    if (from == to && getContentId(type, from) != ModelPartId_Void) return ContRes_Success;
    switch (type) {
    case ContType_Voice:
        return copyVoiceContent(from, to);
    case ContType_Waveform:
        return copyWaveformContent(from, to);
    case ContType_Pattern:
    case ContType_Song:
        return copySongPatternContent(type, from, to);
    default:
        return copyPlainContent(type, from, to, false);
    }
}

std::uint32_t Server::copyPlainContent(_ContType type, std::uint32_t from, std::uint32_t to, bool toUndo) {
    _ContentInfo info;
    const auto result = findContent(type, from, info);
    return result == ContRes_Success ? replaceContent(type, to, info, toUndo) : result;
}

// A content that has a data file.
std::uint32_t Server::findContent(_ContType type, std::uint32_t number, _ContentInfo& info) {
    const auto slot = getContentId(type, number);
    if (slot == ModelPartId_Void) return ContRes_DoNothing;
    const auto result = getContentInformation(type, slot, info);
    if (result != ContRes_Success) return result;
    return File::exists(getDataFilePaths(type, info.fileName).front()) ? ContRes_Success : ContRes_OpenError;
}

// Puts a copy of another content, whose record this is, under a number. The record becomes the copy's.
std::uint32_t Server::replaceContent(_ContType type, std::uint32_t number, _ContentInfo& info, bool toUndo) {
    const auto sources = getDataFilePaths(type, info.fileName);
    auto result = toUndo ? moveToUndoDirectory(type, number) : removeContent(type, number, true);
    if (result != ContRes_Success && result != ContRes_DoNothing) return result;
    info.contentNumber = number;
    info.fileName.clear();
    if (addContentInformation(type, info, result) == ModelPartId_Void) return result;
    const auto targets = getDataFilePaths(type, info.fileName);
    for (std::size_t i = 0; i < sources.size(); ++i) File::copy(sources[i], targets[i]);
    overwriteConfiguration(type, false);
    return result;
}

void Server::selectVoiceWave(std::vector<_ContentInfo>& voices, std::vector<_ContentInfo>& waveforms,
                             _VoiceType voiceType, std::uint32_t number) {
    getContentInfoList(ContType_Voice, voices);
    getContentInfoList(ContType_Waveform, waveforms);
    NumberRange range{};
    getVoiceContentNumberLimit(voiceType, number, range.first, range.last);
    std::erase_if(voices, [&](const auto& voice) { return !range.contains(voice.contentNumber); });

    std::set<std::string> files;
    for (const auto& waveform : waveforms) files.insert(waveform.fileName);
    std::set<std::string> used;
    for (auto& voice : voices) {
        std::erase_if(voice.relatedFiles, [&](const auto& name) { return !files.contains(name); });
        used.insert(voice.relatedFiles.begin(), voice.relatedFiles.end());
    }
    std::erase_if(waveforms, [&](const auto& waveform) { return !used.contains(waveform.fileName); });
}

std::uint32_t Server::copyVoiceContent(std::uint32_t from, std::uint32_t to) {
    _ContentInfo info;
    auto result = findContent(ContType_Voice, from, info);
    if (result != ContRes_Success) return result;
    std::uint32_t mixing = 0;
    std::uint32_t sample = 0;
    getSequencerVoiceSum(mixing, sample, to);
    result = checkVoiceSum(mixing + isMixingVoice(to), sample + isSampleVoice(to));

    WaveformNumbers numbers;
    if (result == ContRes_Success && isSampleVoice(from)) {
        std::vector<_ContentInfo> voices;
        std::vector<_ContentInfo> waveforms;
        selectVoiceWave(voices, waveforms, VoiceType_Single, from);
        result = copyWaveforms(waveforms, numbers);
    }
    return result == ContRes_Success ? copyVoiceContentExchangeWaveformNumber(from, to, numbers, false)
                                     : result;
}

std::uint32_t Server::checkVoiceSum(std::size_t mixing, std::size_t sample) const {
    if (mixing > getCapacities().mixingVoices) return ContRes_MixingVoiceFull;
    return sample > getCapacities().sampleVoices ? ContRes_SampleVoiceFull : ContRes_Success;
}

std::uint32_t Server::copyVoiceContentExchangeWaveformNumber(std::uint32_t from, std::uint32_t to,
                                                             const WaveformNumbers& numbers, bool toUndo) {
    _ContentInfo info;
    auto result = findContent(ContType_Voice, from, info);
    if (result != ContRes_Success) return result;
    bool renamed = false;
    for (auto& name : info.relatedFiles) {
        const auto found = numbers.find(getContentNumberFromFilename(ContType_Waveform, name.c_str()));
        if (found == numbers.end()) continue;
        createDataFilename(ContType_Waveform, found->second, name);
        if (isSampleVoice(from)) getSampleVoiceName(info.contentName, found->second);
        renamed = isSampleVoice(from);
    }
    result = replaceContent(ContType_Voice, to, info, toUndo);
    if (result != ContRes_Success || numbers.empty()) return result;

    DataFile file(getDataFilePaths(ContType_Voice, info.fileName).front(), OpenMode_ReadWrite);
    auto voice = file.openData();
    exchangeWaveformNumber(*voice, numbers);
    if (renamed) exchangeVoiceName(*voice, info.contentName.c_str() + info.contentName.rfind(':') + 1);
    return file.closeData(std::move(voice));
}

// Each takes the next free number.
std::uint32_t Server::copyWaveforms(const std::vector<_ContentInfo>& waveforms, WaveformNumbers& numbers) {
    const auto free = getUnusedWaveformList();
    if (free.size() < waveforms.size()) return ContRes_WaveformFull;
    for (std::size_t i = 0; i < waveforms.size(); ++i) {
        const auto from = waveforms[i].contentNumber;
        const auto result = copyWaveformContent(from, free[i]);
        if (result != ContRes_Success) return result;
        numbers[from] = free[i];
    }
    return ContRes_Success;
}

std::vector<std::uint32_t> Server::getUnusedWaveformList() {
    std::vector<std::uint32_t> numbers;
    auto& table = getModelRoot()->userWaveforms;
    for (std::uint16_t slot = 1; slot < table.getElementSum(); ++slot)
        if (table.getElement(slot)->isEmpty()) numbers.push_back(slot);
    return numbers;
}

std::uint32_t Server::getUnusedContentNumber(_ContType type, std::uint32_t& number) {
    auto* table = type == ContType_Voice ? nullptr : getModelRoot()->userTable(type);
    if (!table) return ContRes_DoNothing;
    const auto slot = getUnusedContentId(*table, type == ContType_Waveform ? 1 : 0, ModelPartId_Void);
    if (slot == ModelPartId_Void) return ContRes_NoEmptyNumber;
    number = slot;
    return ContRes_Success;
}

std::uint32_t Server::getUnusedSampleVoiceNumber(std::uint32_t& number) {
    for (auto alias = SampleVoiceAliases.first; alias <= SampleVoiceAliases.last; ++alias) {
        const auto voice = getVoiceContentNumber(alias);
        if (getUserVoiceId(voice) != ModelPartId_Void) continue;
        number = voice;
        return ContRes_Success;
    }
    return ContRes_NoEmptyNumber;
}

std::uint32_t Server::copyWaveformContent(std::uint32_t from, std::uint32_t to) {
    _ContentInfo info;
    auto result = findContent(ContType_Waveform, from, info);
    if (result != ContRes_Success) return result;
    const auto size = getStoredSize(ContType_Waveform, info.fileName);
    if (size == 0) return ContRes_EmptyContent;
    if (size + getStoredSize(ContType_Waveform) > getContentsCapacity(ContType_Waveform))
        return ContRes_WaveformFull;

    WaveformFile file(getDataFilePaths(ContType_Waveform, info.fileName).front(), OpenMode_Read);
    const auto waveform = file.openWaveformData();
    std::vector<ProjectFile::_WaveInfo> waves;
    result = getWaveInfoFromKeybank(*waveform, waves);
    if (result == ContRes_Success) result = copyWaveImages(waves);
    if (result != ContRes_Success) return result;
    result = setWaveInfoToKeybank(*waveform, waves);
    if (result == ContRes_Success) result = replaceContent(ContType_Waveform, to, info, false);
    if (result != ContRes_Success) {
        releaseWaves(waves);
        return result;
    }
    File::setFile(getDataFilePaths(ContType_Waveform, info.fileName).front(), waveform->getData(),
                  waveform->getSize());
    return ContRes_Success;
}

void Server::releaseWaves(const std::vector<ProjectFile::_WaveInfo>& waves) {
    for (const auto& wave : waves) releaseWaveId(wave.waveId);
}

// The list tells the copies then. A failure leaves none.
std::uint32_t Server::copyWaveImages(std::vector<ProjectFile::_WaveInfo>& waves) {
    if (getWaveImageSize(waves) > getUnusedDimmSize()) return ContRes_WaveMemoryFull;
    std::vector<ProjectFile::_WaveInfo> copies;
    for (const auto& wave : waves) {
        auto& copy = copies.emplace_back(wave);
        const auto result = copyWaveImage(wave.waveId, wave.imageSize, copy.waveId, copy.waveAddress);
        if (result == ContRes_Success) continue;
        if (copy.waveId == WaveId_Void) copies.pop_back();
        releaseWaves(copies);
        return result;
    }
    waves = std::move(copies);
    return ContRes_Success;
}

std::uint64_t Server::getWaveImageSize(const std::vector<ProjectFile::_WaveInfo>& waves) {
    std::uint64_t size = 0;
    for (const auto& wave : waves) size += wave.imageSize + wave.imageSize % 2;
    return size;
}

std::uint32_t Server::copyWaveImage(std::uint32_t from, std::uint32_t size, std::uint32_t& to,
                                    std::uint32_t& address) {
    to = getWaveId(size);
    if (to == WaveId_Void) return ContRes_WaveMemoryFull;
    address = getWaveAddress(to);
    std::array<std::uint8_t, WaveBlockSize> block;
    for (std::uint32_t offset = 0; offset < size; offset += WaveBlockSize) {
        const auto length = std::min(size - offset, WaveBlockSize);
        auto result = receiveWaveImageFromMemory(block.data(), length, from, offset);
        if (result == ContRes_Success) result = sendWaveImageToMemory(block.data(), length, to, offset);
        if (result != ContRes_Success) return result;
    }
    return ContRes_Success;
}

std::uint32_t Server::copySongPatternContent(_ContType type, std::uint32_t from, std::uint32_t to) {
    _ContentInfo info;
    auto result =
        getContentId(type, to) == ModelPartId_Void ? ContRes_DoNothing : findContent(type, from, info);
    if (result != ContRes_Success) return result;
    const auto size = getStoredSize(type, info.fileName);
    if (size == 0) return ContRes_EmptyContent;
    result = checkSequencerMemorySize(type, size);
    if (result != ContRes_Success) return result;

    std::vector<_ContentInfo> voices;
    std::vector<_ContentInfo> waveforms;
    selectVoiceWave(voices, waveforms, getVoiceType(type), from);
    result = checkRoomForVoices(voices, type, to);
    for (auto voice = voices.begin(); voice != voices.end() && result == ContRes_Success; ++voice)
        result = findContent(ContType_Voice, voice->contentNumber, info);
    if (result != ContRes_Success) return result;
    WaveformNumbers numbers;
    result = copyWaveforms(waveforms, numbers);
    if (result != ContRes_Success) return result;

    result = removeOwnedVoices(type, to, true);
    for (auto voice = voices.begin(); voice != voices.end() && result == ContRes_Success; ++voice) {
        const auto number = voice->contentNumber;
        result = copyVoiceContentExchangeWaveformNumber(number, number + 0x100 * (to - from), numbers, true);
    }
    return result == ContRes_Success ? copyPlainContent(type, from, to, true) : result;
}

// The voices that the destination has now don't count.
std::uint32_t Server::checkRoomForVoices(const std::vector<_ContentInfo>& voices, _ContType owner,
                                         std::uint32_t number) {
    std::uint32_t mixing = 0;
    std::uint32_t sample = 0;
    getSequencerVoiceSum(mixing, sample, ContentNumber_Void);
    std::uint32_t replacedMixing = 0;
    std::uint32_t replacedSample = 0;
    getSequencerVoiceSum(replacedMixing, replacedSample, owner, number);
    const auto copiedMixing = std::count_if(
        voices.begin(), voices.end(), [](const auto& voice) { return isMixingVoice(voice.contentNumber); });
    return checkVoiceSum(mixing - replacedMixing + copiedMixing,
                         sample - replacedSample + voices.size() - copiedMixing);
}

std::uint32_t Server::checkSequencerMemorySize(_ContType type, std::uint32_t added) {
    const auto size = getStoredSize(ContType_Song) + getStoredSize(ContType_Pattern) + added;
    return size > getContentsCapacity(type) ? ContRes_SequencerMemoryFull : ContRes_Success;
}

std::uint32_t Server::getStoredSize(_ContType type, const std::string& fileName) {
    std::uint32_t size = 0;
    for (const auto& path : getDataFilePaths(type, fileName)) size += File::filesize(path);
    return (size + 1023) / 1024;
}

std::uint32_t Server::getStoredSize(_ContType type) {
    std::vector<_ContentInfo> contents;
    getContentInfoList(type, contents);
    std::uint32_t size = 0;
    for (const auto& info : contents) size += getStoredSize(type, info.fileName);
    return size;
}

} // namespace ContSrv
