/*
 * Writes single bytes into a zeroed file image, loads it with loadDraykMulti and reads the outcome
 * back through the console. The fixture turns offsets within the multi, or within one of its
 * parts, into places in the file, so a test sets just the bytes that matter to it. Image and
 * console last for a whole test, so a later load still sees the bytes of earlier steps. The tests
 * deal with the places and scales of parameters, files of a wrong size, the part that gets the
 * arpeggio, and voices whose numbers differ between the file and the console.
 */
#include "console/draykmultipart.h"

#include "cma/assistant/assistant.h"
#include "cma/models/multiparametermodel.h"
#include "cma/tables/elements.h"
#include "console/tests/console.h"
#include "console/zentraassistant.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

// The multi takes the last 1614 bytes of the file, so it starts at 524750 - 1614 = 523136.
constexpr qsizetype length = 524750, multi = length - 1614;
// The parts start 365 bytes into the multi. Sixteen of them end at 365 + 16 * 58 = 1293, just
// where the volume of the multi is put below.
constexpr int parts = 365, partSize = 58;

class DraykMulti : public testing::Test {
protected:
    void put(int offset, std::initializer_list<int> bytes) {
        for (const int byte : bytes) file[multi + offset++] = static_cast<char>(byte);
    }
    void putPart(int part, int offset, std::initializer_list<int> bytes) {
        put(parts + part * partSize + offset, bytes);
    }
    std::vector<int> voiceOf(int part) {
        return {console->get(kMultiPartVoice::kBankSelectMsb.at(part)),
                console->get(kMultiPartVoice::kBankSelectLsb.at(part)),
                console->get(kMultiPartVoice::kProgramNumber.at(part))};
    }

    Console console;
    QByteArray file = QByteArray(length, '\0');
};

TEST_F(DraykMulti, HasItsParametersAtTheirPlaces) {
    put(65, {70, 64});
    put(68, {64});
    put(88, {17});
    // Seven switches to a byte, with the last byte first: byte 99 has bits 0 and 6 for parts 0 and
    // 6, byte 98 has bit 0 for part 7, and byte 97 has bit 1 for part 15.
    put(97, {0b10, 0b1, 0b1000001});
    put(242, {60, 5, 7, 0});
    putPart(2, 3, {5});
    // 127 has to arrive as 16, whereas the 5 of part 2 stays as it is.
    putPart(3, 3, {127});
    putPart(4, 13, {99, 11});
    // Two halves of one value, the high one first: 7 * 16 + 15 = 127.
    putPart(4, 16, {7, 15});
    putPart(4, 31, {0b100, 0b1000, 0b1000000});
    // The frequency is 1 * 128 + 2 = 130. To the gain of 70 comes what the multi has above the
    // middle, 70 - 64 = 6, which makes 76.
    putPart(4, 46, {1, 2, 70});
    put(1293, {88});
    console->set(kMultiMasterEqParam8::kEqShape1, 1);
    ASSERT_TRUE(loadDraykMulti(*console, file));
    const struct {
        ParameterAddress at;
        int value;
    } cases[] = {
        {kSystemParam8::kAssign1ControlNumber, 17},
        {kMultiPartParam8::kInsertionSwitch.at(0), 1},
        {kMultiPartParam8::kInsertionSwitch.at(1), 0},
        {kMultiPartParam8::kInsertionSwitch.at(6), 1},
        {kMultiPartParam8::kInsertionSwitch.at(7), 1},
        {kMultiPartParam8::kInsertionSwitch.at(14), 0},
        {kMultiPartParam8::kInsertionSwitch.at(15), 1},
        {kMultiMasterEqParam8::kEqGain1, 60},
        {kMultiMasterEqParam8::kEqFrequency1, 5},
        {kMultiPartParam8::kReceiveChannel.at(2), 5},
        {kMultiPartParam8::kReceiveChannel.at(3), 16},
        {kMultiPartParam8::kVolume.at(4), 99},
        {kMultiPartParam8::kPan.at(4), 11},
        {kMultiPartParam8::kDetune.at(4), 127},
        {kMultiPartParam8::kReceiveControlChange.at(4), 1},
        {kMultiPartParam8::kReceiveBankSelect.at(4), 0},
        {kMultiPartParam8::kReceiveSustainSostenute.at(4), 1},
        {kMultiPartParam8::kReceiveRb.at(4), 1},
        {kMultiPartEqParam8::kEqLowFrequency.at(4), 130},
        {kMultiPartEqParam8::kEqLowGain.at(4), 76}, // with that of the multi
    };
    for (const auto& [at, value] : cases)
        EXPECT_EQ(console->get(at), value) << at.block << '/' << at.param << '/' << at.index;
    auto& common = console->assistant()->instrument()->getMultiModel()->common.param8;
    EXPECT_EQ(common.value(CMA::MultiCommonParam8::Volume), 88);

    // The file holds 99 here, so a 1 that stays shows that a file one byte too short or too long
    // is refused before this value is touched.
    console->set(kMultiPartParam8::kVolume.at(4), 1);
    EXPECT_FALSE(loadDraykMulti(*console, file.chopped(1)));
    EXPECT_FALSE(loadDraykMulti(*console, file + '\0'));
    EXPECT_EQ(console->get(kMultiPartParam8::kVolume.at(4)), 1);
}

TEST_F(DraykMulti, GivesItsArpeggioToTheLastPartThatPlaysIt) {
    constexpr auto type = kArpeggioPartParam16::kAssignTypeSf1;
    const int before = console->get(type.at(9));
    // Five numbers of two bytes each: 1, 2, 25, 5 and 6. The 25 chosen in the next line is the
    // third, hence Sf3 and index 2 below.
    put(42, {0, 1, 0, 2, 0, 25, 0, 5, 0, 6});
    put(20, {0, 25});
    put(32, {3});
    // Both parts have the bit for the arpeggio. The later one gets it, and part 3 ends with its
    // switch off.
    for (const int part : {3, 9}) putPart(part, 31, {0b10});
    loadDraykMulti(*console, file);
    EXPECT_EQ(console->get(type.at(9)), before) << "it is off";

    put(22, {1});
    loadDraykMulti(*console, file);
    EXPECT_EQ(console->get(kArpeggioPartParam8::kSwitch.at(9)), 1);
    EXPECT_EQ(console->get(kArpeggioPartParam8::kSwitch.at(3)), 0);
    EXPECT_EQ(console->get(kArpeggioPartParam16::kAssignTypeSf3.at(9)), 5949) << "it has another number here";
    EXPECT_EQ(console->get(kArpeggioPartParam8::kQuantizeValue.at(9)), 4);
    EXPECT_EQ(console->get(kArpeggioCommonParam8::kIndex), 2);

    // 54 is none of the five, so it lands in the first place and the index goes back to 0.
    put(20, {0, 54});
    loadDraykMulti(*console, file);
    EXPECT_EQ(console->get(type.at(9)), 5923);
    EXPECT_EQ(console->get(kArpeggioCommonParam8::kIndex), 0);
}

TEST_F(DraykMulti, PlaysVoicesOfThisInstrument) {
    const struct {
        std::vector<int> old, now;
    } cases[] = {
        {{63, 0, 0}, {63, 0, 0}},    {{63, 0, 22}, {63, 0, 23}}, {{63, 0, 68}, {63, 1, 20}},
        {{63, 1, 0}, {63, 0, 87}},   {{63, 2, 1}, {63, 3, 13}},  {{63, 3, 0}, {63, 7, 31}},
        {{63, 32, 63}, {63, 32, 0}}, {{63, 6, 10}, {63, 8, 10}}, {{63, 40, 5}, {63, 40, 5}},
        {{0, 0, 0}, {0, 0, 0}},
    };
    int part = 0;
    for (const auto& [old, now] : cases) putPart(part++, 0, {old[0], old[1], old[2]});
    loadDraykMulti(*console, file);
    part = 0;
    for (const auto& [old, now] : cases) EXPECT_EQ(voiceOf(part++), now) << old[1] << '/' << old[2];

    // Goes through the numbers 0 to 511, sixteen at a load. The program stays within 127, since
    // the last step in a bank starts at 112 and adds at most 15. Each number must lead to a voice
    // that has contents.
    for (int number = 0; number < 4 * 128; number += 16) {
        for (part = 0; part < 16; ++part) putPart(part, 0, {63, number / 128, number % 128 + part});
        loadDraykMulti(*console, file);
        for (part = 0; part < 16; ++part) {
            const auto voice = voiceOf(part);
            QByteArray data;
            console->getContentData(data, voice[1], voice[2]);
            EXPECT_FALSE(data.isEmpty()) << number + part;
        }
    }
}

} // namespace
