/*
 * Turns a table of 64-byte keybank records into keybanks of a WaveformData. convertWaveform takes
 * the records off the front of the table one by one, and OlderKeybank::convert unpacks each, with
 * findPitch giving the sample rate that its tuning stands for. A stereo keybank uses up two
 * records, of which the second gives only its address.
 */
#include "appcs/olderwaveforms.h"

#include "contsrv/results.h"

#include <algorithm>
#include <cstdlib>

namespace ContSrv {

namespace {

// How the instrument tunes samples of each rate.
struct Pitch {
    std::uint8_t coarse;
    std::uint8_t fine;
    std::uint32_t rate;
};
constexpr Pitch pitchRateTable[] = {
    {65, 123, 48000}, {53, 123, 24000}, {41, 123, 12000}, {29, 123, 6000}, {64, 64, 44100},
    {52, 64, 22050},  {40, 64, 11025},  {28, 64, 5513},   {28, 63, 5512},  {58, 121, 32000},
    {46, 121, 16000}, {34, 121, 8000},  {22, 121, 4000},
};

// The nearest one, when none has exactly this pitch.
const Pitch& findPitch(std::uint8_t coarse, std::uint8_t fine) {
    const auto* exact = std::ranges::find_if(
        pitchRateTable, [&](const Pitch& pitch) { return pitch.coarse == coarse && pitch.fine == fine; });
    if (exact != std::end(pitchRateTable)) return *exact;
    // Only the coarse value counts here, and the first of equally near entries wins. Coarse 60
    // with fine 10 gives 58, so 32000; coarse 28 with an unknown fine value gives 5513, not 5512.
    return *std::ranges::min_element(pitchRateTable, {},
                                     [&](const Pitch& pitch) { return std::abs(pitch.coarse - coarse); });
}

} // namespace

// The highest digit comes first: 0, 0, 0, 0, 0, 1, 0, 10 is 0x10A, or 266.
std::uint32_t OlderKeybank::digits(std::size_t offset) const {
    std::uint32_t value = 0;
    for (const auto digit : m_record.subspan(offset, 8)) value = value * 16 + digit;
    return value;
}

std::uint16_t OlderKeybank::pair(std::size_t offset) const {
    return static_cast<std::uint16_t>((m_record[offset] & 0x7F) << 7 | (m_record[offset + 1] & 0x7F));
}

WaveformData::Keybank OlderKeybank::convert() const {
    const auto& o = m_record;
    WaveformData::Keybank keybank;
    keybank.noteLow = o[33];
    keybank.noteHigh = o[35];
    keybank.velocityLow = std::max<std::uint8_t>(o[36], 1);
    keybank.velocityHigh = o[37];
    // The stored value is an attenuation: 0 gives 127, 62 gives 3 and 63 gives 0.
    const auto volume = static_cast<std::uint8_t>(2 * (63 - o[0]));
    keybank.volume = volume == 0 ? 0 : volume + 1;
    keybank.pan = isStereo() ? 64 : o[58];
    keybank.flags = o[60];
    keybank.centerNote = o[1];
    keybank.sampleBlockCount = isStereo() ? 2 : 1;
    keybank.reserved12 = {o[4], o[56], kind()};
    keybank.loopType = o[32] >> 5;
    keybank.reserved16[0] = packed() >> 1 & 0x1F;
    keybank.reserved16[3] = 0xFF;

    const auto& pitch = findPitch(o[38], o[39]);
    keybank.sampleRate = pitch.rate;
    const auto coarse = static_cast<std::int8_t>(o[38] - pitch.coarse) + 64;
    const auto tune = static_cast<std::uint8_t>((pair(2) - 128) / 2 + 64);
    const auto fine = tune + static_cast<std::int8_t>(o[39] - pitch.fine) / 2;
    // Fine tuning that leaves 0 to 127 moves the coarse one by a step. With 60 and 10 in bytes 38
    // and 39 and pair(2) at 0, coarse is 66 and fine is 0 - 55; the carry of -1 makes them 65 and
    // 73.
    const auto carry = fine < 0 ? -1 : fine >= 128 ? 1 : 0;
    keybank.coarseTune = static_cast<std::uint8_t>(coarse + carry);
    keybank.fineTune = static_cast<std::uint8_t>(fine - 128 * carry);

    keybank.reserved36 = loopStart() - digits(6);
    keybank.loopStartPoint = loopStart();
    keybank.loopEndPoint = loopStart() + loopLength();
    keybank.sampleLength = loopStart() + length();
    keybank.waveAddresses[0] = digits(22);
    return keybank;
}

// Keybanks without sound are counted, but not there.
std::uint32_t convertWaveform(OlderRecord table, WaveformData& waveform) {
    if (table.size() < 2) return ContRes_ReadError;
    auto sum = table[0] << 8 | table[1];
    table = table.subspan(2);
    // Moves the table on, so the caller must have made sure that a whole record is left.
    const auto next = [&table] {
        const OlderKeybank keybank(table.first(OlderKeybank::Size));
        table = table.subspan(OlderKeybank::Size);
        return keybank;
    };
    for (; sum > 0 && table.size() >= OlderKeybank::Size; --sum) {
        const auto old = next();
        auto keybank = old.convert();
        if (old.isStereo()) {
            // The other half is counted in the sum too.
            if (--sum == 0 || table.size() < OlderKeybank::Size) return ContRes_BadFileFormat;
            keybank.waveAddresses[1] = next().convert().waveAddresses[0];
        }
        waveform.addKeybank(keybank); // what finds no room is left out
    }
    return ContRes_Success;
}

} // namespace ContSrv
