/*
 * Checks the edits that are made directly in the bytes of a finished content: new waveform
 * numbers, a new name, and the search for voices of the user. The helpers build a small content of
 * records with their lengths in front, an edit works on it as Data, and the bytes are compared
 * with a second content built as it should look. Comparing all bytes also shows that nothing else
 * was touched.
 */
#include "appcs/contentedits.h"
#include "appcs/tests/olderfiles.h"
#include "cma/tables/elements.h"
#include "contsrv/results.h"

#include <gtest/gtest.h>

#include <utility>

namespace ContSrv {

namespace {

using OlderFiles::Record;

// A byte for each parameter of an element, then its waveform.
constexpr std::size_t waveNumber = 140;
// The number is stored low byte first with a high byte of 1, so element(1, 5) has the waveform
// 0x105.
Record element(int userWave, int number) {
    return Record(waveNumber + 4)
        .put(CMA::VoiceElementParam8::WaveSelect, {userWave})
        .put(waveNumber, {number, 1});
}

// As many records in front as voices and multis have, then these behind their number.
Record program(int recordsInFront, std::initializer_list<Record> counted) {
    Record bytes;
    // Each record takes 28 bytes, 4 for its length and 24 for its content. The name is therefore
    // at 4, and the count behind six records at 6 * 28 = 168.
    for (int i = 0; i < recordsInFront; ++i) bytes.append32(24).append(Record(24, 'x'));
    bytes.append32(static_cast<std::uint32_t>(counted.size()));
    for (const auto& record : counted)
        bytes.append32(static_cast<std::uint32_t>(record.size())).append(record);
    // Three bytes follow that belong to no record; an edit has to leave them as they are.
    return bytes.append({1, 2, 3});
}

Data dataOf(const Record& record) {
    Data data;
    data.write(record.data(), static_cast<std::uint32_t>(record.size()));
    return data;
}

Record bytesOf(const Data& data) {
    Record record;
    record.append({data.getData(), data.getData() + data.getSize()});
    return record;
}

TEST(ContentEdits, OnlyWaveformsOfTheUserGetNewNumbers) {
    const std::map<std::uint32_t, std::uint32_t> numbers{{0x105, 0x20C}};
    // Only the first element may change. The second has the same number but isn't the user's, and
    // the third is the user's but 0x106 isn't in the map.
    auto voice = dataOf(program(4, {element(1, 5), element(0, 5), element(1, 6)}));
    EXPECT_EQ(exchangeVoiceWaveformNumbers(voice, numbers), ContRes_Success);
    auto changed = element(1, 0x0C).put(waveNumber + 1, {2});
    EXPECT_EQ(bytesOf(voice), program(4, {changed, element(0, 5), element(1, 6)}));

    auto empty = dataOf(program(4, {}));
    EXPECT_EQ(exchangeVoiceWaveformNumbers(empty, numbers), ContRes_Success);
}

TEST(ContentEdits, ANewNameChangesNothingElse) {
    const std::pair<const char*, std::string> names[] = {
        {"New", "New"}, {"", ""}, {"Twenty-five characters...", "Twenty-five characte"}};
    for (const auto& [name, kept] : names) {
        auto voice = dataOf(program(4, {element(1, 5)}));
        EXPECT_EQ(renameProgram(voice, name), ContRes_Success);
        auto renamed = program(4, {element(1, 5)});
        // The field has 21 bytes, 20 characters and a closing zero. It is cleared as a whole,
        // because the old x characters must not stay behind a shorter name.
        std::fill_n(renamed.begin() + 4, 21, 0);
        EXPECT_EQ(bytesOf(voice), renamed.text(4, kept));
    }
}

TEST(ContentEdits, MultisWithVoicesOfTheUserAreFound) {
    const struct {
        int msb, lsb;
        bool isUsers;
    } banks[] = {{63, 8, true},  {63, 11, true},  {63, 40, true},
                 {63, 7, false}, {63, 32, false}, {0, 8, false}};
    const Record preset(70);
    for (const auto& [msb, lsb, isUsers] : banks) {
        // The bank is in the last of three parts, so the search has to go past the two presets.
        const auto last = Record(70).put(0, {msb, lsb});
        EXPECT_EQ(hasUserVoiceInMulti(dataOf(program(6, {preset, preset, last}))), isUsers)
            << msb << ' ' << lsb;
    }
    EXPECT_FALSE(hasUserVoiceInMulti(dataOf(program(6, {}))));
}

TEST(ContentEdits, DataThatIsCutStaysAsItIs) {
    const auto voice = program(4, {element(1, 6), element(1, 6)});
    // The three bytes at the end aren't needed by the edits, so a cut there would not count as
    // one.
    const auto end = voice.size() - 3;
    for (std::size_t length = 0; length < end; ++length) {
        const Record cut(voice.begin(), voice.begin() + length);
        auto data = dataOf(cut);
        EXPECT_NE(exchangeVoiceWaveformNumbers(data, {{0x105, 7}}), ContRes_Success) << length;
        EXPECT_FALSE(hasUserVoiceInMulti(data));
        // From 28 bytes on the first record is whole and renaming could succeed. It isn't even
        // called then, so that the comparison of the bytes below still holds.
        const bool hasName = length >= 28;
        EXPECT_TRUE(hasName || renameProgram(data, "New") == ContRes_BadFileFormat);
        EXPECT_EQ(bytesOf(data), cut);
    }
    // More parts than anyone could look through.
    auto endless = program(6, {Record(70)});
    // This replaces the count behind the six records, while only one part follows. The search has
    // to end with the data and not with the count.
    endless.put32(6 * 28, 0xFFFFFFFF);
    EXPECT_FALSE(hasUserVoiceInMulti(dataOf(endless)));
}

} // namespace

} // namespace ContSrv
