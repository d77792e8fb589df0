/*
 * Rebuilds arpeggios, patterns and songs of the older format as chunked sequences for this
 * instrument. Each converter cuts its record into readers, turns the events into track chunks, and
 * then lays out tracks whose phrases refer to those chunks by name, so a name has to be composed
 * in the same way in both places. The output gathers in a local ByteWriter, and finish() passes it
 * to the caller's Data as the last step. An error found on the way therefore leaves that Data as
 * it was.
 */
#include "appcs/oldersequences.h"

#include "appcs/oldernames.h"
#include "appcs/sequencewriter.h"
#include "contsrv/results.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <map>
#include <vector>

namespace ContSrv {

namespace {

using BSTD::ByteReader;
using BSTD::ByteWriter;

// The u16 sizes count these units, so a stored 3 means 384 bytes.
constexpr std::size_t blockSize = 128; // the unit of sizes in patterns and songs
constexpr std::size_t nameOffset = 32, nameLength = 10;
constexpr std::uint8_t conductorTrack = 0, arpeggioTrack = 3, notesTrack = 1;

// Gives an independent reader for each place, so that a table of sizes and the data it describes
// can be read side by side.
ByteReader readerAt(OlderRecord record, std::size_t offset) {
    ByteReader reader(std::as_bytes(record));
    reader.skip(offset);
    return reader;
}

// The number keeps names apart when contents share one: "%03d:" with 5 and "Bass" gives
// "005:Bass". The prefix has room for seven characters and the closing zero, and snprintf cuts off
// what is longer.
std::string numbered(const char* format, std::size_t number, std::string_view name) {
    char prefix[8];
    std::snprintf(prefix, sizeof prefix, format, static_cast<int>(number));
    return std::string(prefix).append(name);
}

// A write that takes fewer bytes than offered counts as an error.
std::uint32_t finish(const ByteWriter& bytes, Data& to) {
    const auto size = static_cast<std::uint32_t>(bytes.size());
    const auto* first = reinterpret_cast<const std::uint8_t*>(bytes.view().data());
    return to.write(first, size) == size ? ContRes_Success : ContRes_WriteError;
}

// The chunk is appended only after all events have been converted, so a bad track leaves no
// partial chunk behind.
std::uint32_t appendNotes(ByteWriter& to, std::string_view name, ByteReader events) {
    TrackWriter track(name);
    const auto result = track.convert(events);
    if (result == ContRes_Success) appendChunk(to, "NTrk", track.view());
    return result;
}

// Places in the header of an arpeggio.
enum Header : std::size_t {
    // These places count from behind the u32 size that precedes the header. TrackTypes has one
    // byte for each of the four tracks, 13 to 16.
    Name = 3,
    MeterCode = 11,
    MeasureSum = 12, // less one
    TrackTypes = 13,
    IsNumbered = 17,
    KeyMode = 18,
    Notes = 19, // up to an FF; beside each stands one more byte
    NotesBeside = 35,
    Common = 51,
    KeyOffset = 52,
    HeaderSize = 53,
};
constexpr std::size_t arpeggioTrackSum = 4, noteSum = 16;

// The old type is the index and the new one the value, so old type 2 becomes 6. An index has to be
// below 27, which convertArpeggio() checks before a track gets here.
constexpr std::uint8_t arpeggioTrackTypeTable[] = {0,  1,  6,  7, 9, 10, 11, 13, 14, 15, 17, 18, 19, 21,
                                                   22, 23, 25, 2, 3, 4,  5,  8,  12, 16, 20, 24, 26};
static_assert(std::size(arpeggioTrackTypeTable) == 27);

struct ArpeggioTrack {
    std::uint8_t first = 1; // of the sounds that it plays
    std::uint8_t last = 128;
    ByteReader events{{}};
};

void appendArpeggioTrack(ByteWriter& to, OlderRecord header, std::size_t number, const ArpeggioTrack& source,
                         const TrackWriter& events) {
    // Mode 0 gives 0 whatever the offset says. Otherwise the two are added: mode 2 with offset 3
    // gives 5. The sum is cut to one byte below.
    const auto keys = header[KeyMode] == 0 ? 0 : header[KeyOffset] + header[KeyMode];
    const auto notes = header.subspan(Notes, noteSum);
    // Without an FF the search ends behind the last place, and the count is the full 16.
    const auto noteCount = std::ranges::find(notes, 0xFF) - notes.begin();
    const std::uint8_t settings[] = {
        0,
        static_cast<std::uint8_t>(keys),
        source.first,
        source.last,
        arpeggioTrackTypeTable[header[TrackTypes + number]],
        0xFF,
        0,
        0xFF,
        0x0F,
        0xFF,
        7,
        0xFF,
        0xFF,
        0xFF,
        0xFF,
        0,
        0,
        3,
        0,
        0,
        6,
        0,
        0x7F,
        0,
    };
    static_assert(std::size(settings) == 24);
    ByteWriter front;
    front.bytes(std::as_bytes(std::span(settings)))
        .u8(header[Common])
        .u8(static_cast<std::uint8_t>(noteCount));
    // The old header keeps notes and their second bytes in two separate rows; here they are
    // interleaved as pairs.
    for (std::ptrdiff_t i = 0; i < noteCount; ++i) front.u8(notes[i]).u8(header[NotesBeside + i]);
    front.u8(0);
    ByteWriter body;
    // The length covers the front part alone, so that a reader can find the events behind it. With
    // three notes it is 24 + 2 + 6 + 1 = 33.
    body.u32(static_cast<std::uint32_t>(front.size())).bytes(front.view()).bytes(events.view());
    appendChunk(to, "ATrk", body.view());
}

} // namespace

// u32 size of the header, the header, then for each of four tracks u32 size and events.
std::uint32_t convertArpeggio(OlderRecord record, Data& arpeggio) {
    // This reader only delimits the parts. The fields of the header are taken by index from a span
    // further down, once the size is known to be right.
    ByteReader reader(std::as_bytes(record));
    const auto size = reader.u32();
    if (!reader.ok()) return ContRes_ReadError;
    if (size != HeaderSize) return ContRes_BadFileFormat;
    reader.skip(HeaderSize);
    std::array<ArpeggioTrack, arpeggioTrackSum> tracks;
    // The size is read first and then that many bytes are cut out, which leaves the reader at the
    // size of the next track. An unused track has size 0 and an empty reader.
    for (auto& track : tracks) track.events = reader.part(reader.u32());
    if (!reader.ok()) return ContRes_ReadError;

    // Safe to take only after the check above, because subspan() doesn't test its bounds.
    const auto header = record.subspan(4, HeaderSize);
    const Meter meter(header[MeterCode]);
    const auto isUsed = [](const ArpeggioTrack& track) { return track.events.left() > 0; };
    const auto trackSum = static_cast<std::size_t>(std::ranges::count_if(tracks, isUsed));
    // Rejecting an arpeggio without used tracks also keeps trackSum - 1 below from wrapping
    // around.
    if (trackSum == 0 || !meter.isValid()) return ContRes_BadFileFormat;
    // Here each track plays just the sound with its own number. The step after it opens the last
    // one upwards: with the first three tracks in use, the ranges are 1 to 1, 2 to 2 and 3 to 128.
    if (header[IsNumbered] == 1) {
        for (std::size_t i = 0; i < tracks.size(); ++i)
            tracks[i].first = tracks[i].last = static_cast<std::uint8_t>(i + 1);
    }
    tracks[trackSum - 1].last = 128;

    const std::string_view field(reinterpret_cast<const char*>(&header[Name]), 8);
    const auto name = trimmedName(field);
    // Used for the chunk and again for the phrase that refers to it. The index is that of the old
    // track, so a gap left by an unused one stays visible in the names.
    const auto trackName = [&](std::size_t i) { return numbered("A%02d:", i, name); };
    ByteWriter bytes;
    appendHeader(bytes, name, trackSum);
    for (std::size_t i = 0; i < tracks.size(); ++i) {
        if (!isUsed(tracks[i])) continue;
        // Has to come before appendArpeggioTrack(), which uses this byte as an index without a
        // test.
        if (header[TrackTypes + i] >= std::size(arpeggioTrackTypeTable)) return ContRes_BadFileFormat;
        TrackWriter events(trackName(i));
        if (const auto result = events.convert(tracks[i].events); result != ContRes_Success) return result;
        appendArpeggioTrack(bytes, header, i, tracks[i], events);
    }
    // The length is in ticks. A stored 1 stands for two measures and gives twice meter.ticks().
    appendArpeggio(bytes, name, meter, meter.ticks() * (header[MeasureSum] + 1u));
    appendTrack(bytes, arpeggioTrack, 0);
    // All used tracks become phrases of the one arpeggio track, and all begin at tick 0.
    for (std::size_t i = 0; i < tracks.size(); ++i)
        if (isUsed(tracks[i])) appendPhrase(bytes, trackName(i), 0);
    return finish(bytes, arpeggio);
}

namespace {

constexpr std::size_t phraseSum = 256, sectionSum = 16, trackSum = 16;

struct Phrase {
    std::string name;
    ByteReader events{{}};
};

// Modes and phrases are indexed by track; a phrase number refers to the 256 sizes in the pattern.
struct Section {
    std::string name;
    std::uint8_t meter = 0;
    std::uint32_t start = 0; // in ticks
    std::uint32_t end = 0;
    std::array<std::uint8_t, trackSum> modes{};
    std::array<std::uint8_t, trackSum> phrases{};
};

// Two sections have an empty measure between them.
std::uint32_t readSections(ByteReader reader, std::string_view name,
                           std::array<Section, sectionSum>& sections) {
    constexpr std::size_t unusedSize = 32;
    std::uint32_t start = 0;
    for (std::size_t i = 0; i < sectionSum; ++i) {
        auto& section = sections[i];
        section.meter = reader.u8();
        // Stored less one, so the byte covers 1 to 256 measures and a section is never empty.
        const auto measures = reader.u8() + 1u;
        for (auto& mode : section.modes) mode = reader.u8();
        for (auto& phrase : section.phrases) phrase = reader.u8();
        // With these bytes a section takes 2 + 16 + 16 + 32 = 66, and the reader then stands at
        // the next one.
        reader.skip(unusedSize);
        if (!reader.ok()) return ContRes_ReadError;
        const Meter meter(section.meter);
        if (!meter.isValid()) return ContRes_BadFileFormat;
        section.name = numbered("C%02d:", i, name);
        section.start = start;
        section.end = start + measures * meter.ticks();
        // The gap is as long as a measure of the section before it. If the first section has 4
        // measures of T ticks, it ends at 4T and the second starts at 5T.
        start = section.end + meter.ticks();
    }
    return ContRes_Success;
}

// A null tempo leaves the tempo event out; the pattern passes one for its first section alone.
void appendConductor(ByteWriter& to, const Section& section, const std::uint16_t* tempo) {
    TrackWriter track(section.name);
    track.timeSignature(section.meter);
    if (tempo) track.tempo(*tempo);
    track.end();
    appendChunk(to, "CTrk", track.view());
}

void appendPattern(ByteWriter& to, std::string_view name, std::span<const Section> sections) {
    ByteWriter body;
    body.u32(static_cast<std::uint32_t>(name.size())).text(name).fill(3);
    body.u8(static_cast<std::uint8_t>(sections.size()));
    // Each section gives two entries of 7 bytes, one for its start and one for its end, while the
    // count above is that of the sections.
    for (const auto& section : sections)
        for (const auto tick : {section.start, section.end}) body.u8(1).u32(tick).u16(TicksPerQuarter);
    appendChunk(to, "PTNa", body.view());
}

} // namespace

// At 128 the sizes of 256 phrases, u16 each, then the phrases: 26 bytes that begin with the name, and events.
// Behind them are the tempo and 16 sections.
std::uint32_t convertPattern(OlderRecord record, Data& pattern) {
    constexpr std::size_t sizesOffset = 128, phraseNameLength = 8, phraseHeaderSize = 26;
    constexpr std::size_t tempoOffset = 48, sectionsOffset = 600; // from the end of the phrases on
    constexpr std::uint8_t playsPhrase = 0xF8;
    const auto name = trimmedName(readerAt(record, nameOffset).text(nameLength));
    auto sizes = readerAt(record, sizesOffset);
    auto data = readerAt(record, sizesOffset + 2 * phraseSum);
    // Ordered by number, so the chunks come out in that order. Numbers without a phrase have no
    // entry, which the lookup for the tracks relies on.
    std::map<std::size_t, Phrase> phrases;
    for (std::size_t i = 0; i < phraseSum; ++i) {
        const std::size_t size = sizes.u16() * blockSize;
        if (size == 0) continue;
        auto phrase = data.part(size);
        // The copy moves on to the events, while the original stays at the beginning, where the
        // name is read.
        auto events = phrase;
        events.skip(phraseHeaderSize);
        phrases[i] = {numbered("%03d:", i, trimmedName(phrase.text(phraseNameLength))), events};
    }
    // A copy again, because both offsets count from the end of the phrases and reading the tempo
    // must not move data.
    auto tempoReader = data;
    tempoReader.skip(tempoOffset);
    const auto tempo = tempoReader.u16();
    if (!tempoReader.ok()) return ContRes_ReadError;
    data.skip(sectionsOffset);
    std::array<Section, sectionSum> sections;
    if (const auto result = readSections(data, name, sections); result != ContRes_Success) return result;

    ByteWriter bytes;
    appendHeader(bytes, name, phrases.size() + sectionSum);
    // Every section gets a conductor chunk of its own, as meters can differ between sections. The
    // order of chunks doesn't place them in time; the phrases of the conductor track do that.
    for (const auto& section : sections)
        appendConductor(bytes, section, &section == &sections.front() ? &tempo : nullptr);
    for (const auto& [number, phrase] : phrases) {
        const auto result = appendNotes(bytes, phrase.name, phrase.events);
        if (result != ContRes_Success) return result;
    }
    appendPattern(bytes, name, sections);
    appendTrack(bytes, conductorTrack, 0);
    for (const auto& section : sections) appendPhrase(bytes, section.name, section.start);
    for (std::uint8_t track = 0; track < trackSum; ++track) {
        appendTrack(bytes, notesTrack, track);
        for (const auto& section : sections) {
            // A section's phrase is left out when its mode is another one or when the pattern has
            // no phrase of that number. Neither is an error.
            const auto phrase = phrases.find(section.phrases[track]);
            if (section.modes[track] == playsPhrase && phrase != phrases.end())
                appendPhrase(bytes, phrase->second.name, section.start);
        }
    }
    return finish(bytes, pattern);
}

namespace {

// Tempos and meters are read from separate blocks. Keyed by tick, those that fall together share
// one entry and come out under a single time.
struct Change {
    std::uint16_t tempo = 0; // 0 for none
    std::uint8_t meter = 0;  // 0 for none
};
using Changes = std::map<std::uint32_t, Change>; // by tick

constexpr std::uint8_t skipCode = 0xF0, endCode = 0xF2, tempoCode = 0xF5, meterCode = 0xF7;

std::uint32_t readTempos(ByteReader block, Changes& changes) {
    for (std::uint32_t tick = 0;;) {
        const auto code = block.u8();
        if (!block.ok()) return ContRes_ReadError;
        if (code == endCode) return ContRes_Success;
        // The lower five bits are the ticks to advance, 0 to 31.
        if (code >= 0x80 && code < 0xA0) {
            tick += code & 0x1F;
        } else if (code >= 0xA0 && code < 0xC0) {
            // The longer form adds a second byte with seven more bits: A3 10 advances by 3 * 128 +
            // 16 = 400 ticks.
            tick += (code & 0x1F) * 128 + (block.u8() & 0x7F);
        } else if (code == skipCode) {
            block.skip(1);
        } else if (code == tempoCode) {
            // The lower seven bits come first, so they are read in a statement of their own. 68 07
            // gives 7 * 128 + 104 = 1000.
            const auto low = block.u8() & 0x7F;
            changes[tick].tempo = static_cast<std::uint16_t>((block.u8() & 0x7F) << 7 | low);
        } else {
            return ContRes_BadFileFormat;
        }
    }
}

std::uint32_t readMeters(ByteReader block, Changes& changes) {
    // Four quarters hold until the first meter, in agreement with the entry that convertSong()
    // puts at tick 0.
    std::uint32_t ticksPerMeasure = 4 * TicksPerQuarter;
    for (std::uint32_t tick = 0;;) {
        const auto code = block.u8();
        if (!block.ok()) return ContRes_ReadError;
        if (code == endCode) return ContRes_Success;
        if (code >= 0xC0 && code < 0xD0) {
            // Time advances in whole measures here: C1 02 stands for 130 of them, each as long as
            // the meter now in force makes it.
            tick += ticksPerMeasure * ((code & 0x0F) << 7 | (block.u8() & 0x7F));
        } else if (code == skipCode) {
            block.skip(1);
        } else if (code == meterCode) {
            const auto meter = block.u8();
            if (!Meter(meter).isValid()) return ContRes_BadFileFormat;
            changes[tick].meter = meter;
            // Has to follow every change of meter, or all later changes would land on wrong ticks.
            ticksPerMeasure = Meter(meter).ticks();
        } else {
            return ContRes_BadFileFormat;
        }
    }
}

void appendConductor(ByteWriter& to, std::string_view name, const Changes& changes) {
    TrackWriter track(name);
    // The map yields rising ticks, so the time only moves forward.
    for (const auto& [tick, change] : changes) {
        // A tempo event with the value 0 leaves an entry in which nothing is set.
        if (change.meter == 0 && change.tempo == 0) continue;
        track.setTime(tick);
        if (change.meter != 0) track.timeSignature(change.meter);
        if (change.tempo != 0) track.tempo(change.tempo);
    }
    track.end();
    appendChunk(to, "CTrk", track.view());
}

} // namespace

// At 86 the sizes of the blocks of tempos and meters, at 92 those of 16 tracks, u16 each. From 128 on stand
// the tracks, the tempos, the meters, and 48 bytes behind them the tempo that the song begins with.
std::uint32_t convertSong(OlderRecord record, Data& song) {
    constexpr std::size_t blocksOffset = 86, sizesOffset = 92, dataOffset = 128, tempoOffset = 48;
    constexpr std::uint8_t fourQuarters = 0x1C;
    const auto name = trimmedName(readerAt(record, nameOffset).text(nameLength));
    auto blocks = readerAt(record, blocksOffset);
    // The declarators are evaluated from left to right, which matches the order of the sizes in
    // the record. The same holds for the two blocks cut out below.
    const std::size_t tempoSize = blocks.u16() * blockSize, meterSize = blocks.u16() * blockSize;
    auto sizes = readerAt(record, sizesOffset);
    auto data = readerAt(record, dataOffset);
    std::map<std::uint8_t, ByteReader> tracks;
    // A track of size 0 gets no entry, yet its size is still read so that the following ones match
    // their tracks.
    for (std::uint8_t i = 0; i < trackSum; ++i)
        if (const std::size_t size = sizes.u16() * blockSize; size > 0) tracks.emplace(i, data.part(size));
    const auto tempos = data.part(tempoSize), meters = data.part(meterSize);
    data.skip(tempoOffset);
    // These values stand at tick 0 from the start. An event at tick 0 in either block replaces
    // them, since it writes to the same entry.
    Changes changes{{0, {.tempo = data.u16(), .meter = fourQuarters}}};
    data.skip(2);
    if (!data.ok()) return ContRes_ReadError;
    // An absent block has no end code either, and reading it would report an error.
    auto result = tempoSize > 0 ? readTempos(tempos, changes) : ContRes_Success;
    if (result == ContRes_Success && meterSize > 0) result = readMeters(meters, changes);
    if (result != ContRes_Success) return result;

    const auto conductorName = numbered("C%02d:", 0, name);
    const auto trackName = [](std::uint8_t i) { return numbered("%03d:", i, ""); };
    ByteWriter bytes;
    appendHeader(bytes, name, 1 + tracks.size());
    appendConductor(bytes, conductorName, changes);
    for (const auto& [number, events] : tracks) {
        result = appendNotes(bytes, trackName(number), events);
        if (result != ContRes_Success) return result;
    }
    appendSong(bytes, name);
    appendTrack(bytes, conductorTrack, 0);
    appendPhrase(bytes, conductorName, 0);
    // All 16 tracks are written, those without notes too, so that a track keeps its number.
    for (std::uint8_t i = 0; i < trackSum; ++i) {
        appendTrack(bytes, notesTrack, i);
        if (tracks.contains(i)) appendPhrase(bytes, trackName(i), 0);
    }
    return finish(bytes, song);
}

} // namespace ContSrv
