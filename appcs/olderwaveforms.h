#pragma once

#include "appcs/mapping.h"
#include "contsrv/waveformdata.h"

namespace ContSrv {

// A keybank of the Calvenne, in 64 bytes. Addresses and lengths count samples, and have each hexadecimal
// digit in a byte.
class OlderKeybank {
public:
    static constexpr std::size_t Size = 64;
    enum Kind : std::uint8_t { Sound16 = 0, WithoutSound = 1 }; // further ones have one byte a sample

    explicit OlderKeybank(OlderRecord record) : m_record(record) {}

    std::uint8_t kind() const { return packed() >> 6 & 3; }
    std::uint32_t loopStart() const { return digits(40); }
    std::uint32_t loopLength() const { return digits(14); }
    std::uint32_t length() const { return digits(48); } // from the start of the loop on
    bool isStereo() const { return m_record[59] != 0; } // the next keybank is its other half

    // All but the address of the other half.
    WaveformData::Keybank convert() const;

private:
    std::uint32_t digits(std::size_t offset) const;
    std::uint16_t pair(std::size_t offset) const;
    std::uint16_t packed() const { return pair(30); }

    OlderRecord m_record;
};

// Appends all keybanks of a table: u16 count and the keybanks.
[[nodiscard]] std::uint32_t convertWaveform(OlderRecord table, WaveformData& waveform);

} // namespace ContSrv
