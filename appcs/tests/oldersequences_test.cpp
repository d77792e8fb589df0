/*
 * Builds arpeggios, patterns and songs in the layout of the older instruments, converts them as
 * Calvenne content and checks the chunks that come out. The builders oldArpeggio, oldPattern and
 * oldSong give whole records, which the tests convert as they are, with other tracks, with single
 * bytes changed or cut short. The fixture's convert refills content; chunks then splits it into
 * identifiers and bodies, and outline sums these up in one line, so convert has to run before
 * either. A conversion that fails must leave content empty.
 */
#include "appcs/contentconverter.h"
#include "appcs/tests/olderfiles.h"
#include "base/bytereader.h"
#include "contsrv/results.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <random>

namespace ContSrv {

namespace {

using OlderFiles::Record;
using enum OlderInstrument;

// Both 0xF1 and 0xF2 close a track, as the first cases below show. In the header's list of notes,
// 0xFF stands behind the last one, so 60 and 64 make two.
constexpr std::uint8_t end = 0xF2, noNotes = 0xFF;

// Four tracks behind the header: in 4/4, two measures long, one track of each of the first types.
Record oldArpeggio(const std::vector<Record>& tracks) {
    // These offsets count from the header's own start; tests that change a byte of the whole
    // arpeggio add 4 for the length in front. The notes at 19 pair up with the values at 35 and
    // come out as 60, 1, 64, 2.
    Record header(53);
    header.text(3, "Up/Dn   ").put(11, {0x1C, 1, 0, 1, 2, 17}).put(18, {3}).put(19, {60, 64, noNotes});
    header.put(35, {1, 2}).put(51, {9, 250});
    Record arpeggio;
    arpeggio.append32(53).append(header);
    // Four lengths are written however few tracks are given; a track left out has length 0 and no
    // bytes.
    for (std::size_t i = 0; i < 4; ++i) {
        const auto track = i < tracks.size() ? tracks[i] : Record();
        arpeggio.append32(static_cast<std::uint32_t>(track.size())).append(track);
    }
    return arpeggio;
}

constexpr std::size_t phrases = 640;

// Phrase 2 plays on the first track in the sections 0 and 1; phrase 3, which is missing, on the second.
Record oldPattern() {
    // From 128 on there are two bytes for each phrase, so those of phrase 2 are at 128 + 2 * 2.
    // Its name and events share the block of 128 bytes at phrases, and the 16 sections of 66 bytes
    // end the record.
    Record pattern(phrases + 128 + 600 + 16 * 66);
    pattern.text(32, "Groove").put(128 + 2 * 2, {0, 1}).text(phrases, "Drums").put(phrases + 26, {0x85, end});
    pattern.put(phrases + 128 + 48, {1200 >> 8, 1200 & 0xFF});
    for (std::size_t i = 0; i < 16; ++i) {
        const auto section = phrases + 128 + 600 + 66 * i;
        pattern.put(section, {0x1C, 1, i < 2 ? 0xF8 : 0, i < 2 ? 0xF8 : 0}).put(section + 18, {2, 3});
    }
    return pattern;
}

// Track 5 alone. The song begins with 120 beats, has 121 from tick 144 on, and 3/4 from the second measure
// on.
Record oldSong(const Record& tempos = {0xA1, 0x10, 0xF5, 1210 & 0x7F, 1210 >> 7, end},
               const Record& meters = {0xC0, 1, 0xF7, 0x14, end}) {
    // Tempos and measures take a block of 128 bytes each or none, and bytes 86 to 89 say which.
    // With both, the song has 4 * 128 + 52 = 564 bytes; without tempos, the measures move up to
    // 256.
    const int tempoSize = tempos.empty() ? 0 : 1, meterSize = meters.empty() ? 0 : 1;
    Record song(128 * static_cast<std::size_t>(2 + tempoSize + meterSize) + 52);
    song.text(32, "Song").put(86, {0, tempoSize, 0, meterSize}).put(92 + 5 * 2, {0, 1}).put(128, {0x81, end});
    std::ranges::copy(tempos, song.begin() + 256);
    std::ranges::copy(meters, song.begin() + 256 + 128 * tempoSize);
    // Tempos count tenths of a beat. Here 1200 is split into whole bytes, high one first, but the
    // event 0xF5 takes 7 bits at a time, low ones first: 1210 is 58 + 9 * 128.
    return song.put(song.size() - 4, {1200 >> 8, 1200 & 0xFF});
}

class OlderSequences : public testing::Test {
protected:
    std::uint32_t convert(std::uint32_t type, const Record& record) {
        Data old;
        old.write(record.data(), static_cast<std::uint32_t>(record.size()));
        content.clear();
        return converter.convert(Calvenne, _ContType(type), old, content);
    }

    struct Chunk {
        std::string id;
        std::string body;
    };
    std::vector<Chunk> chunks() {
        BSTD::ByteReader reader(std::as_bytes(std::span(content.getData(), content.getSize())));
        std::vector<Chunk> list;
        while (reader.left() > 0) {
            // A chunk is four letters, a length in four bytes and that many bytes. A length that
            // reaches past the content shows in the check of the reader after the loop.
            const std::string id(reader.text(4));
            list.push_back({id, std::string(reader.text(reader.u32()))});
        }
        EXPECT_TRUE(reader.ok());
        return list;
    }
    // Their identifiers, with the names that tracks refer to phrases by.
    std::string outline() {
        std::string text;
        for (const auto& [id, body] : chunks()) {
            text += text.empty() ? id : ' ' + id;
            // A PHRa body has 8 bytes before the name and 7 behind it: one byte, the start in four
            // and two more. Hence the 15 taken off here and the 6 in startOf.
            if (id == "PHRa")
                text += '=' + body.substr(8, body.size() - 15) + '@' + std::to_string(startOf(body));
        }
        return text;
    }
    static std::uint32_t startOf(const std::string& phrase) {
        BSTD::ByteReader reader(std::as_bytes(std::span(phrase)));
        reader.skip(phrase.size() - 6);
        return reader.u32();
    }

    ContentConverter converter{true};
    Data content;
};

std::string bytes(const Record& record) {
    return {record.begin(), record.end()};
}

TEST_F(OlderSequences, EventsBecomeThoseOfMidiFiles) {
    // A wait of 0xA1, 0x10 is 1 * 128 + 16 = 144 ticks, which a MIDI file writes as 0x81, 0x10.
    // The length of a note goes behind its velocity and a zero: 0xD1, 0x02 gives 130. A tempo of 0
    // comes out as 5000000 microseconds a beat, which is 12 beats a minute.
    const struct {
        Record old, events;
        std::uint32_t result = ContRes_Success;
    } cases[] = {
        {{0x85, 0xF1}, {5, 0xFF, 0x2F, 0}},
        {{0xA1, 0x10, end}, {0x81, 0x10, 0xFF, 0x2F, 0}},
        {{0x30, 0xC5, 60, 100, end}, {0, 0x91, 60, 100, 0, 5, 0, 0xFF, 0x2F, 0}},
        {{0xD1, 0x02, 60, 100, end}, {0, 0x91, 60, 100, 0, 0x81, 2, 0, 0xFF, 0x2F, 0}},
        {{0xE1, 1, 2, 3, 60, 100, end}, {0, 0x91, 60, 100, 0, 0x81, 0x81, 0x82, 3, 0, 0xFF, 0x2F, 0}},
        {{0xF6, 1, 2, 0xF7, end}, {0, 0xF0, 3, 1, 2, 0xF7, 0, 0xFF, 0x2F, 0}},
        {{0xF5, 0x30, 9, end}, {0, 0xFF, 0x51, 3, 0x07, 0xA1, 0x20, 0, 0xFF, 0x2F, 0}},
        {{0xF5, 0, 0, end}, {0, 0xFF, 0x51, 3, 0x4C, 0x4B, 0x40, 0, 0xFF, 0x2F, 0}},
        {{0xF3, 0x41, 1, 2, 3, 4, 0xF3, 0x20, 1, 2, 3, 4, end},
         {0, 0xB1, 1, 2, 3, 0xFF, 0, 0xB2, 1, 2, 0xFF, 4, 0, 0xFF, 0x2F, 0}},
        {{0xFA, 1, 2, 0x81, 0xFB, 3, 4, 0xFD, 5, 0xFE, 6, 7, end},
         {0, 0xA0, 1, 2, 1, 0xB0, 3, 4, 0, 0xD0, 5, 0, 0xE0, 6, 7, 0, 0xFF, 0x2F, 0}},
        {{0xFC, 1, 63, 8, 5, 0xFC, 0, 63, 8, 5, end}, {0, 0xC1, 5, 63, 8, 0, 0xC0, 5, 0, 0xFF, 0x2F, 0}},
        {{0xF0, end, 0xF4, end, 0xF7, 0xF8, 0xF9, end, end, 0xFF, 0xFF, end, 0xFF, end}, {0, 0xFF, 0x2F, 0}},
        {{0x85, 0xC5, 60}, {}, ContRes_ReadError},
        {{0x85}, {}, ContRes_ReadError},
        {{0xF6, 1, end}, {}, ContRes_ReadError},
        {{0xFF, 1, end}, {}, ContRes_DoNothing},
    };
    for (const auto& [old, events, result] : cases) {
        SCOPED_TRACE(testing::PrintToString(old));
        // What follows the track's own bytes would end it, too.
        EXPECT_EQ(convert(ContType_Arpeggio, oldArpeggio({old, {end, end, end, end, end}})), result);
        if (result != ContRes_Success) {
            EXPECT_EQ(content.getSize(), 0);
            continue;
        }
        const auto track = chunks().at(1).body;
        // Two pairs of notes make the 4 in front. The name's event has 4 bytes of its own, then
        // "A00:" and "Up_Dn", so the converted events begin at 35 + 13 = 48.
        constexpr std::size_t front = 4 + 24 + 2 + 4 + 1, name = 4 + 4 + 5;
        EXPECT_EQ(track.substr(front + name), bytes(events));
    }
}

TEST_F(OlderSequences, ArpeggiosAreWrittenToTheByte) {
    ASSERT_EQ(convert(ContType_Arpeggio, oldArpeggio({{end}, {}, {end}})), ContRes_Success);
    EXPECT_EQ(outline(), "PHhd ATrk ATrk ARPa TRKa PHRa=A00:Up_Dn@0 PHRa=A02:Up_Dn@0");
    const auto list = chunks();
    ASSERT_EQ(list.size(), 7);
    // Format 1, two tracks and 0x01E0 = 480 ticks a beat. The slash in the name has become an
    // underscore, and the spaces at its end are gone.
    EXPECT_EQ(list[0].body, bytes({0, 1, 0, 2, 1, 0xE0, 'U', 'p', '_', 'D', 'n'}));
    // The empty track 1 gets no chunk, so the second ATrk is track 2 and is named A02. The 31
    // counts the bytes from there to the event with the name.
    const Record track = {0,    0, 0,    31,   0,    253,  1,  128, 6, 0xFF, 0,    0xFF, 0x0F,
                          0xFF, 7, 0xFF, 0xFF, 0xFF, 0xFF, 0,  0,   3, 0,    0,    6,    0,
                          0x7F, 0, 9,    2,    60,   1,    64, 2,   0, 0,    0xFF, 3,    9};
    EXPECT_EQ(list[2].body, bytes(track) + "A02:Up_Dn" + bytes({0, 0xFF, 0x2F, 0}));
    // The length 0x0F00 is 3840 ticks, two measures of 4 * 480.
    const Record arpeggio = {0,    0, 0, 1,    1, 0, 0,  0, 0,    1,    0xE0, 1, 0, 0,
                             0x0F, 0, 1, 0xE0, 4, 2, 24, 8, 0xFF, 0xFF, 0xFF, 3, 0};
    EXPECT_EQ(list[3].body, bytes({0, 0, 0, 5}) + "Up_Dn" + bytes(arpeggio));
    EXPECT_EQ(list[4].body, bytes({3, 1, 1, 0, 0, 0, 100, 0, 100, 0, 0, 100, 0, 100, 100, 0}));
    EXPECT_EQ(list[6].body, bytes({0, 0, 0, 0, 0, 0, 0, 9}) + "A02:Up_Dn" + bytes({1, 0, 0, 0, 0, 1, 0xE0}));
}

TEST_F(OlderSequences, NumberedTracksOfAnArpeggioPlayTheirOwnSounds) {
    // Both tracks have the pair 1 and 128 unless the header's byte 17 is set; then the first has 1
    // and 1, the second 2 and 128.
    const std::pair<int, std::array<int, 4>> cases[] = {{0, {1, 128, 1, 128}}, {1, {1, 1, 2, 128}}};
    for (const auto& [numbered, sounds] : cases) {
        auto arpeggio = oldArpeggio({{end}, {end}});
        ASSERT_EQ(convert(ContType_Arpeggio, arpeggio.put(4 + 17, {numbered})), ContRes_Success);
        // Here i / 2 picks the track's chunk and i % 2 the byte in it. Without the cast, 128 would
        // be negative where char is signed.
        for (std::size_t i = 0; i < 4; ++i)
            EXPECT_EQ(std::uint8_t(chunks()[1 + i / 2].body[4 + 2 + i % 2]), sounds[i]) << numbered;
    }
}

TEST_F(OlderSequences, PatternsKeepTheirSectionsAndPhrases) {
    ASSERT_EQ(convert(ContType_Pattern, oldPattern()), ContRes_Success);
    const auto list = chunks();
    EXPECT_EQ(list[0].body, bytes({0, 1, 0, 17, 1, 0xE0}) + "Groove");
    const auto name = [](const char* number) { return bytes({0, 0xFF, 3, 10}) + 'C' + number + ":Groove"; };
    const auto meter = bytes({0, 0xFF, 0x58, 4, 4, 2, 24, 8}), last = bytes({0, 0xFF, 0x2F, 0});
    EXPECT_EQ(list[1].body, name("00") + meter + bytes({0, 0xFF, 0x51, 3, 0x07, 0xA1, 0x20}) + last);
    EXPECT_EQ(list[2].body, name("01") + meter + last);
    EXPECT_EQ(list[17].id, "NTrk");
    EXPECT_EQ(list[17].body, bytes({0, 0xFF, 3, 9}) + "002:Drums" + bytes({5, 0xFF, 0x2F, 0}));
    EXPECT_EQ(list[18].id, "PTNa");
    const Record sections = {0, 0, 0,    16, 1, 0,    0, 0, 0, 1,    0xE0, 1,
                             0, 0, 0x0F, 0,  1, 0xE0, 1, 0, 0, 0x16, 0x80};
    EXPECT_EQ(list[18].body.substr(0, 33), bytes({0, 0, 0, 6}) + "Groove" + bytes(sections));
    const auto text = outline();
    // A section lasts 5760 ticks, so the last of the 16 starts at 15 * 5760 = 86400. The search
    // goes on from there to pass the phrases with tempo and meter and reach the first track that
    // plays notes.
    const auto tracks = text.substr(text.find("TRKa PHRa", text.find("@86400")));
    const std::string expected = "TRKa PHRa=002:Drums@0 PHRa=002:Drums@5760 TRKa TRKa";
    EXPECT_EQ(tracks.substr(0, expected.size()), expected);

    // A bad meter in the last section alone is enough to refuse the whole pattern.
    auto bad = oldPattern();
    EXPECT_EQ(convert(ContType_Pattern, bad.put(bad.size() - 66, {0x1B})), ContRes_BadFileFormat);
}

TEST_F(OlderSequences, SongsKeepTheirTempoAndMeasures) {
    const Record start = {0, 0xFF, 0x58, 4, 4, 2, 24, 8}, bpm120 = {0, 0xFF, 0x51, 3, 0x07, 0xA1, 0x20};
    const Record meter34 = {0, 0xFF, 0x58, 4, 3, 2, 24, 8};
    const auto last = bytes({0, 0xFF, 0x2F, 0});
    // The measures change 1776 ticks (0x8D, 0x70) after the tempo at 144, thus at 1920, the end of
    // one 4/4 measure. At 121 beats, 60000000 / 121 is cut to 495867, or 0x0790FB. A tempo event
    // at the very start does not add to the song's own: one event is left.
    const struct {
        Record tempos, meters;
        std::string events;
    } cases[] = {
        {{}, {}, bytes(start) + bytes(bpm120)},
        {{0xA1, 0x10, 0xF5, 1210 & 0x7F, 1210 >> 7, end},
         {0xC0, 1, 0xF7, 0x14, end},
         bytes(start) + bytes(bpm120) + bytes({0x81, 0x10, 0xFF, 0x51, 3, 0x07, 0x90, 0xFB}) +
             bytes({0x8D, 0x70, 0xFF, 0x58, 4, 3, 2, 24, 8})},
        // Without tempos, the measures come first.
        {{}, {0xF7, 0x14, end}, bytes(meter34) + bytes(bpm120)},
        {{0xF5, 1200 & 0x7F, 1200 >> 7, 0xF0, end, end}, {}, bytes(start) + bytes(bpm120)},
    };
    for (const auto& [tempos, meters, events] : cases) {
        ASSERT_EQ(convert(ContType_Song, oldSong(tempos, meters)), ContRes_Success);
        EXPECT_EQ(chunks()[1].body, bytes({0, 0xFF, 3, 8}) + "C00:Song" + events + last);
    }
    // The content is still that of the last case here.
    EXPECT_EQ(chunks()[2].body, bytes({0, 0xFF, 3, 4}) + "005:" + bytes({1, 0xFF, 0x2F, 0}));
    EXPECT_EQ(outline(),
              "PHhd CTrk NTrk SNGa TRKa PHRa=C00:Song@0 TRKa TRKa TRKa TRKa TRKa TRKa PHRa=005:@0 TRKa "
              "TRKa TRKa TRKa TRKa TRKa TRKa TRKa TRKa TRKa");
    EXPECT_EQ(convert(ContType_Song, oldSong({0x20})), ContRes_BadFileFormat);
    EXPECT_EQ(convert(ContType_Song, oldSong({end}, {0xF7, 3})), ContRes_BadFileFormat);
}

TEST_F(OlderSequences, ThatAreBadAreRefusedAndNothingIsWritten) {
    const std::pair<std::uint32_t, Record> whole[] = {{ContType_Arpeggio, oldArpeggio({{0x81, end}})},
                                                      {ContType_Pattern, oldPattern()},
                                                      {ContType_Song, oldSong()}};
    for (const auto& [type, record] : whole) {
        ASSERT_EQ(convert(type, record), ContRes_Success);
        for (std::size_t length = 0; length < record.size(); ++length) {
            ASSERT_NE(convert(type, Record(record.begin(), record.begin() + length)), ContRes_Success)
                << length;
            ASSERT_EQ(content.getSize(), 0);
        }
    }
    // The first fault makes the header's length 52 instead of 53; the other two change its bytes
    // 11 and 13.
    const std::pair<std::size_t, int> faults[] = {{3, 52}, {4 + 11, 0x1B}, {4 + 13, 27}};
    for (const auto& [offset, value] : faults) {
        auto arpeggio = oldArpeggio({{end}});
        EXPECT_EQ(convert(ContType_Arpeggio, arpeggio.put(offset, {value})), ContRes_BadFileFormat);
    }
    // Single tracks may be empty, but not all four.
    EXPECT_EQ(convert(ContType_Arpeggio, oldArpeggio({})), ContRes_BadFileFormat);
}

// A run of its own takes more of them, by SONORAK_MUTATIONS.
TEST_F(OlderSequences, SurviveAnyDamage) {
    const char* wanted = std::getenv("SONORAK_MUTATIONS");
    const std::pair<std::uint32_t, Record> whole[] = {
        {ContType_Arpeggio, oldArpeggio({{0x81, 0xC5, 60, 100, 0xF6, 1, 0xF7, end}, {0xF5, 1, 2, end}})},
        {ContType_Pattern, oldPattern()},
        {ContType_Song, oldSong()}};
    std::mt19937 random(1);
    // The seed is fixed, so a round that fails does so again in the next run. Text that is no
    // number gives 0 rounds.
    for (auto i = wanted ? std::atoi(wanted) : 500; i > 0; --i) {
        // This copies the record, so damage does not pile up from round to round.
        auto [type, record] = whole[random() % 3];
        for (auto changes = 1 + random() % 4; changes > 0; --changes)
            record[random() % record.size()] = static_cast<std::uint8_t>(random() % 3 ? random() : 0xFF);
        if (convert(type, record) == ContRes_Success) {
            // Damaged input may still convert, but its output has to stay in proportion to it, and
            // chunks checks that the lengths in it hold.
            ASSERT_LE(content.getSize(), 20 * record.size() + 10000);
            chunks();
        }
    }
}

} // namespace

} // namespace ContSrv
