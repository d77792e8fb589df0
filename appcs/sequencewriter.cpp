/*
 * Turns event tracks of an older form into tracks with the variable-length times and meta events
 * of a MIDI file, and packs the descriptions of songs, tracks and phrases into chunks.
 * TrackWriter::convert takes one code after another and hands it to convertEvent, which may move
 * m_time on, write an event or skip the code. Time is thus only summed up until the next event
 * writes what has passed since the last one. The append functions share no state.
 */
#include "appcs/sequencewriter.h"

#include "contsrv/results.h"

#include <algorithm>
#include <iterator>

namespace ContSrv {

namespace {

using BSTD::ByteReader;
using BSTD::ByteWriter;

ByteWriter& appendName(ByteWriter& to, std::string_view name) {
    return to.u32(static_cast<std::uint32_t>(name.size())).text(name);
}

ByteWriter& appendBytes(ByteWriter& to, std::initializer_list<std::uint8_t> bytes) {
    return to.bytes(std::as_bytes(std::span(bytes.begin(), bytes.size())));
}

} // namespace

TrackWriter::TrackWriter(std::string_view name) {
    // The length has to fit in one byte.
    name = name.substr(0, 0xFF);
    event({0xFF, 0x03, static_cast<std::uint8_t>(name.size())}).text(name);
}

void TrackWriter::variable(std::uint32_t value) {
    // Seven bits go in a byte, so 32 bits need up to five. They are filled from the back, and all
    // but the last get the top bit: 300 becomes 82 2C, and 0 is a single 00.
    std::uint8_t bytes[5];
    auto* first = std::end(bytes);
    *--first = value & 0x7F;
    while (value >>= 7) *--first = 0x80 | (value & 0x7F);
    m_bytes.bytes(std::as_bytes(std::span(first, std::end(bytes))));
}

// Whatever belongs to the event beyond these bytes must be appended before the next call, which
// starts with a time again.
ByteWriter& TrackWriter::event(std::initializer_list<std::uint8_t> bytes) {
    variable(m_time - m_lastTime);
    m_lastTime = m_time;
    return appendBytes(m_bytes, bytes);
}

void TrackWriter::end() {
    event({0xFF, 0x2F, 0x00});
}

// Unlike elsewhere, all the upper bits count, and a beat that means nothing is a quarter.
void TrackWriter::timeSignature(std::uint8_t meter) {
    const Meter beats(meter);
    const std::uint8_t power = beats.isValid() ? beats.power : 2;
    // A meter of 28 has 3 in the upper bits and 4 in the lower three, which gives 4/4 and 96 >> 2
    // = 24 clocks a beat.
    const auto numerator = static_cast<std::uint8_t>((meter >> 3) + 1);
    event({0xFF, 0x58, 4, numerator, power, static_cast<std::uint8_t>(96 >> power), 8});
}

void TrackWriter::tempo(std::uint16_t tenthsOfBpm) {
    constexpr std::uint32_t microsecondsPerMinute = 60'000'000, slowest = 120;
    // 1200 tenths give 500000 microseconds a quarter. A tempo of 0 would divide by zero and counts
    // as 12 bpm; the upper limit is what three bytes can hold.
    const auto beat =
        std::min<std::uint32_t>(microsecondsPerMinute * 10 / (tenthsOfBpm ? tenthsOfBpm : slowest), 0xFFFFFF);
    const auto byte = [beat](int shift) { return static_cast<std::uint8_t>(beat >> shift); };
    event({0xFF, 0x51, 3, byte(16), byte(8), byte(0)});
}

std::uint32_t TrackWriter::convert(ByteReader track) {
    for (;;) {
        const auto code = track.u8();
        // A track has to end with F1 or F2; running out of bytes before that is an error.
        if (!track.ok()) return ContRes_ReadError;
        if (code == 0xF1 || code == 0xF2) break;
        if (const auto result = convertEvent(code, track); result != ContRes_Success) return result;
    }
    end();
    return ContRes_Success;
}

// 80 to BF let time pass, C0 to EF are notes with lengths of 4, 11 and 25 bits.
std::uint32_t TrackWriter::convertEvent(std::uint8_t code, ByteReader& track) {
    if (code < 0x80) return ContRes_Success;
    if (code < 0xA0) {
        m_time += code & 0x1F;
        return ContRes_Success;
    }
    if (code < 0xC0) {
        // A1 05 lets 1 * 128 + 5 = 133 ticks pass.
        m_time += (code & 0x1F) * 128 + (track.u8() & 0x7F);
        return track.ok() ? ContRes_Success : ContRes_ReadError;
    }
    if (code == 0xF6) return convertExclusive(track);
    if (code == 0xFF) { // up to the next one
        const auto first = track.u8();
        // A second FF must follow at once. Otherwise this result ends the conversion of the track,
        // before its end event is written.
        if (track.ok() && first != 0xFF) return ContRes_DoNothing;
        while (track.ok() && track.u8() != 0xFF) {
        }
        return track.ok() ? ContRes_Success : ContRes_ReadError;
    }

    std::uint32_t length = code & 0x0F;
    if (code < 0xF0) {
        const auto extension = code < 0xD0 ? 0 : code < 0xE0 ? 1 : 3;
        // Each further byte adds seven lower bits: D2 03 is 2 * 128 + 3 = 259.
        for (int i = 0; i < extension; ++i) length = length << 7 | (track.u8() & 0x7F);
    }
    constexpr std::uint8_t dataSizes[] = {1, 0, 0, 5, 1, 2, 0, 0, 0, 2, 2, 2, 4, 1, 2}; // of F0 to FE
    std::array<std::uint8_t, 5> data{};
    const auto dataSize = code < 0xF0 ? 2 : dataSizes[code - 0xF0];
    // Data is read even for codes that write nothing below, since the next code starts behind it.
    // The one check afterwards covers all these reads.
    for (int i = 0; i < dataSize; ++i) data[i] = track.u8();
    if (!track.ok()) return ContRes_ReadError;
    const auto [a, b, c, d, e] = data;

    if (code < 0xF0) {
        // The length of the note follows the event as a variable number, so no event for its end
        // is written.
        event({0x91, a, b, 0});
        variable(length);
        return ContRes_Success;
    }
    switch (code) {
    case 0xF3: { // a registered or unregistered parameter, whose data may be missing
        // The lower five bits of the first byte choose the status, 40 and 20 tell whether each
        // data byte counts. FF takes the place of a missing one.
        const std::uint8_t status = a & 0x1F ? 0xB1 : 0xB2, none = 0xFF;
        event({status, b, c, a & 0x40 ? d : none, a & 0x20 ? e : none});
        break;
    }
    case 0xF5:
        tempo(static_cast<std::uint16_t>(a + b * 128));
        break;
    case 0xFA:
        event({0xA0, a, b});
        break;
    case 0xFB:
        event({0xB0, a, b});
        break;
    case 0xFC:
        a ? event({0xC1, d, b, c}) : event({0xC0, d});
        break; // with its bank or without
    case 0xFD:
        event({0xD0, a});
        break;
    case 0xFE:
        event({0xE0, a, b});
        break;
    default:
        break;
    }
    return ContRes_Success;
}

std::uint32_t TrackWriter::convertExclusive(ByteReader& track) {
    const auto rest = track.rest();
    const auto end = std::ranges::find(rest, std::byte{0xF7});
    if (end == rest.end()) return ContRes_ReadError;
    // The closing F7 belongs to the message and is counted in its length.
    const auto message = track.bytes(static_cast<std::size_t>(end - rest.begin()) + 1);
    event({0xF0});
    variable(static_cast<std::uint32_t>(message.size()));
    m_bytes.bytes(message);
    return ContRes_Success;
}

Meter::Meter(std::uint8_t meter) : numerator(((meter >> 3) & 0x0F) + 1) {
    constexpr std::uint8_t powers[] = {0, 4, 3, 0, 2, 0, 0, 0};
    // The lower three bits hold 4 for quarters, 2 for eighths and 1 for sixteenths, as powers of
    // two 2, 3 and 4.
    power = powers[meter & 7];
}

void appendChunk(ByteWriter& to, std::string_view id, std::span<const std::byte> body) {
    // The length goes ahead of the content, so callers build the whole body in a writer of its own
    // first.
    to.text(id).u32(static_cast<std::uint32_t>(body.size())).bytes(body);
}

void appendHeader(ByteWriter& to, std::string_view name, std::size_t trackSum) {
    ByteWriter body;
    // The name has no length in front here, unlike those of appendName; it reaches to the end of
    // the chunk.
    body.u16(1).u16(static_cast<std::uint16_t>(trackSum)).u16(TicksPerQuarter).text(name);
    appendChunk(to, "PHhd", body.view());
}

void appendArpeggio(ByteWriter& to, std::string_view name, Meter meter, std::uint32_t ticks) {
    ByteWriter body;
    appendBytes(appendName(body, name), {0, 0, 0, 1, 1}).u32(0).u16(TicksPerQuarter);
    body.u8(1).u32(ticks).u16(TicksPerQuarter);
    appendBytes(body, {meter.numerator, meter.power, static_cast<std::uint8_t>(96 >> meter.power), 8});
    appendBytes(body, {0xFF, 0xFF, 0xFF, 3, 0});
    appendChunk(to, "ARPa", body.view());
}

void appendSong(ByteWriter& to, std::string_view name) {
    ByteWriter body;
    appendChunk(to, "SNGa", appendName(body, name).fill(3).view());
}

void appendTrack(ByteWriter& to, std::uint8_t kind, std::uint8_t number) {
    ByteWriter body;
    appendBytes(body, {kind, 1, 1, number, 0, 0, 100, 0, 100, 0, 0, 100, 0, 100, 100, 0});
    appendChunk(to, "TRKa", body.view());
}

void appendPhrase(ByteWriter& to, std::string_view name, std::uint32_t start) {
    ByteWriter body;
    appendName(body.u32(0), name).u8(1).u32(start).u16(TicksPerQuarter);
    appendChunk(to, "PHRa", body.view());
}

} // namespace ContSrv
