#pragma once

#include "base/bytereader.h"
#include "base/bytewriter.h"

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

// Arpeggios, patterns and songs as this instrument stores them: chunks, each its identifier, u32 size of what
// follows, and a body. All numbers are big-endian; a name stands behind its length.
namespace ContSrv {

inline constexpr std::uint16_t TicksPerQuarter = 480;

// The events of one track, as in MIDI files: each behind the time since the last one.
class TrackWriter {
public:
    // Begins with the track's name.
    explicit TrackWriter(std::string_view name);

    // Appends all that the old track holds, up to its end code, and ends the track there.
    [[nodiscard]] std::uint32_t convert(BSTD::ByteReader track);

    // These happen now.
    void timeSignature(std::uint8_t meter);
    void tempo(std::uint16_t tenthsOfBpm);
    void end();
    void setTime(std::uint32_t ticks) { m_time = ticks; }

    std::span<const std::byte> view() const { return m_bytes.view(); }

private:
    std::uint32_t convertEvent(std::uint8_t code, BSTD::ByteReader& track);
    std::uint32_t convertExclusive(BSTD::ByteReader& track);
    BSTD::ByteWriter& event(std::initializer_list<std::uint8_t> bytes);
    void variable(std::uint32_t value);

    BSTD::ByteWriter m_bytes;
    std::uint32_t m_time = 0;
    std::uint32_t m_lastTime = 0; // of the last event
};

// A meter of the old instruments: beats, less one, in the upper bits, and what a beat is in the lower three.
struct Meter {
    explicit Meter(std::uint8_t meter);

    bool isValid() const { return power != 0; }
    std::uint32_t ticks() const { return numerator * (4u * TicksPerQuarter >> power); } // of a measure

    std::uint8_t numerator;
    std::uint8_t power; // a beat is a whole note halved so many times; 0 for a code that means nothing
};

void appendChunk(BSTD::ByteWriter& to, std::string_view id, std::span<const std::byte> body);
void appendHeader(BSTD::ByteWriter& to, std::string_view name, std::size_t trackSum);
void appendArpeggio(BSTD::ByteWriter& to, std::string_view name, Meter meter, std::uint32_t ticks);
void appendSong(BSTD::ByteWriter& to, std::string_view name);
// What follows a track are the phrases that it plays.
void appendTrack(BSTD::ByteWriter& to, std::uint8_t kind, std::uint8_t number);
void appendPhrase(BSTD::ByteWriter& to, std::string_view name, std::uint32_t start);

} // namespace ContSrv
