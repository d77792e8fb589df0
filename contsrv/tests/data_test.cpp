/*
 * Pins the buffer class down to exact bytes: number order, text terminators, item counts and seek
 * limits are compared with literal values, and the result codes with fixed numbers. What is
 * written is rewound before it is read back.
 */
#include "contsrv/data.h"
#include "contsrv/results.h"

#include <gtest/gtest.h>

#include <string>

namespace {

using namespace ContSrv;

std::string bytesOf(const Data& data) {
    return {reinterpret_cast<const char*>(data.getData()), data.getSize()};
}

TEST(Results, GeneralOnesAreThoseOfEventsAndTheOthersHaveACategoryOfTheirOwn) {
    EXPECT_EQ(ContRes_Success, 0x00100001u);
    EXPECT_EQ(ContRes_DoNothing, 0x80100032u);
    EXPECT_EQ(ContRes_EmptyContent, 0x80150000u);
    EXPECT_EQ(ContRes_UseUserVoice, 0x80150026u);
    EXPECT_EQ(ContRes_FileAlreadyExist, 0x80150029u);
}

TEST(Data, WritesNumbersWithTheHighByteFirstAndReadsThemBack) {
    Data data(OpenMode_Write, 8);
    const std::uint16_t small[] = {0x1234, 0xFFFE};
    EXPECT_EQ(data.write(small, 2), 2u);
    EXPECT_EQ(data.write(0x89ABCDEF), 1u);
    // WholeText takes the terminating zero along, hence 4 for three letters, while the length 2
    // below adds none. Together that is 4 + 4 + 4 + 2 = 14 bytes, so a buffer made with 8 must
    // grow.
    EXPECT_EQ(data.write("abc", Data::WholeText), 4u);
    EXPECT_EQ(data.write("xyz", 2), 2u);
    EXPECT_EQ(bytesOf(data), std::string("\x12\x34\xFF\xFE\x89\xAB\xCD\xEF"
                                         "abc\0xy",
                                         14));

    data.rewind();
    std::uint16_t readSmall[2];
    std::uint32_t readLarge;
    EXPECT_EQ(data.read(readSmall, 2), 2u);
    EXPECT_EQ(readSmall[1], 0xFFFE);
    EXPECT_EQ(data.read(&readLarge), 1u);
    EXPECT_EQ(readLarge, 0x89ABCDEFu);
    EXPECT_STREQ(data.getStringPointer(), "abc");
    EXPECT_STREQ(data.getStringPointer(), "xy"); // ends with the data
    EXPECT_TRUE(data.isEnd());
}

TEST(Data, ReadsOnlyWholeItemsThatAreThere) {
    Data data(OpenMode_Read, 10);
    std::uint32_t values[3] = {1, 1, 1};
    // Ten bytes hold two whole 4-byte items. The two bytes left over are not consumed, so the
    // position stays at 8 and the third value keeps its 1.
    EXPECT_EQ(data.read(values, 3), 2u);
    EXPECT_EQ(values[2], 1u);
    EXPECT_EQ(data.tell(), 8);
    EXPECT_EQ(data.read(values), 0u);
    EXPECT_EQ(data.tell(), 8);
}

TEST(Data, OpenedForReadingIsNotWritten) {
    Data data(OpenMode_Read, 8);
    EXPECT_EQ(data.getSize(), 8u);
    EXPECT_EQ(data.write(1), 0u);
    EXPECT_EQ(data.write("abc", 3), 0u);
    EXPECT_EQ(data.writeVarData(5), 0u);
    EXPECT_FALSE(data.clear());
    EXPECT_EQ(bytesOf(data), std::string(8, '\0'));
}

TEST(Data, SeeksWithinWhatItHolds) {
    Data data(OpenMode_ReadWrite, 8);
    EXPECT_EQ(data.seek(0, 2), 0);
    EXPECT_EQ(data.tell(), 8);
    EXPECT_EQ(data.seek(-8, 1), 0);
    // Counted from position 0 of 8 bytes, each pair leads outside or has an unknown origin, and a
    // refused seek must not move the position.
    for (const auto& [offset, whence] : {std::pair{-1, 0}, {9, 0}, {INT32_MAX, 0}, {-1, 1}, {1, 2}, {0, 3}})
        EXPECT_EQ(data.seek(offset, whence), -1) << offset << ' ' << whence;
    EXPECT_EQ(data.tell(), 0);
}

TEST(Data, WritesVariableLengthQuantities) {
    // Seven bits go into each byte, highest group first, with the top bit set on all but the last:
    // 0x80 becomes 81 00. Strings holding a zero byte need their length given.
    const std::pair<std::uint32_t, std::string> cases[] = {
        {0, std::string(1, '\0')},
        {0x7F, "\x7F"},
        {0x80, std::string("\x81\0", 2)},
        {0x3FFF, "\xFF\x7F"},
        {0x4000, std::string("\x81\x80\0", 3)},
        {0x0FFFFFFF, "\xFF\xFF\xFF\x7F"},
        {0xFFFFFFFF, "\x8F\xFF\xFF\xFF\x7F"},
    };
    for (const auto& [value, bytes] : cases) {
        Data data;
        EXPECT_EQ(data.writeVarData(value), bytes.size());
        EXPECT_EQ(bytesOf(data), bytes) << value;
    }
}

} // namespace
