/*
 * Turns contents of older instruments' files into this instrument's form and hands the results on
 * as data files. Every path goes through convert(), which a derived reader supplies. Its result
 * code decides whether anything is stored, and empty data skips the steps that look inside a
 * content.
 */
#include "appcs/olderprojectfile.h"

#include "contsrv/server.h"

#include <algorithm>

namespace ContSrv {

// Sizes are summed across voices, so entries that fit singly but not together fail. The base check
// is named explicitly because the override here would convert each voice.
bool OlderProjectFile::hasWholeVoices() {
    std::vector<EntryElement> voices;
    std::uint64_t size = 0;
    getEntryList(voices, ContType_Voice, ContentNumber_All);
    return std::ranges::all_of(voices, [&](const EntryElement& voice) {
        size += voice.dataSize;
        return size <= m_buffer->getSize() &&
               ProjectFile::checkElement(ContType_Voice, voice) == ContRes_Success;
    });
}

std::uint32_t OlderProjectFile::extractVoiceEntry(Data& to, std::uint32_t number) {
    std::vector<EntryElement> voices;
    const auto result = getEntryList(voices, ContType_Voice, number);
    if (result != ContRes_Success) return result;
    return voices.size() == 1 ? convert(ContType_Voice, voices.front(), to) : ContRes_DoNothing;
}

std::uint32_t OlderProjectFile::extractDataFile(_ContType type, EntryElement& element) {
    Data data;
    const auto result = convert(type, element, data);
    return result == ContRes_Success ? makeDataFile(type, element, data) : result;
}

std::uint32_t OlderProjectFile::extractPerformance(EntryElement& element) {
    Data data;
    const auto result = convert(ContType_Performance, element, data);
    if (result != ContRes_Success) return result;
    // Once set, the flag stays set, and later performances are no longer searched.
    m_foundUserVoice = m_foundUserVoice || (data.getSize() > 0 && m_server->isUserVoiceInPerformance(data));
    return makeDataFile(ContType_Performance, element, data);
}

std::uint32_t OlderProjectFile::extractVoice(EntryElement& element, const WaveformNumbers& waveformNumbers) {
    Data data;
    auto result = convert(ContType_Voice, element, data);
    // Waveform numbers are exchanged before the data file is made, so a failure stores nothing.
    if (result == ContRes_Success && data.getSize() > 0)
        result = m_server->exchangeWaveformNumber(data, waveformNumbers);
    if (result != ContRes_Success) return result;
    if (data.getSize() > 0) setSampleVoiceName(element, data);
    return makeDataFile(ContType_Voice, element, data);
}

std::uint32_t OlderProjectFile::checkElement(_ContType type, const EntryElement& element) {
    if (type == ContType_Waveform || type == ContType_WaveImage)
        return ProjectFile::checkElement(type, element);
    // A trial conversion into a throwaway buffer shows whether the later one will succeed.
    Data unused;
    const auto result = convert(type, element, unused);
    return result == ContRes_DoNothing ? ContRes_Success : result; // it will be left out
}

} // namespace ContSrv
