#include "base/bytereader.h"
#include "base/bytewriter.h"

#include <gtest/gtest.h>

namespace {

using BSTD::ByteReader;
using BSTD::ByteWriter;

class BothOrders : public testing::TestWithParam<std::endian> {};

TEST_P(BothOrders, ReadWhatWasWritten) {
    ByteWriter writer(GetParam());
    writer.u32(0).u8(0x12).u16(0x3456).text("name").fill(2).u32(0xFEDCBA98);
    writer.replaceU32(0, static_cast<std::uint32_t>(writer.size()));

    ByteReader reader(writer.view(), GetParam());
    EXPECT_EQ(reader.u32(), 17u);
    EXPECT_EQ(reader.u8(), 0x12);
    EXPECT_EQ(reader.u16(), 0x3456);
    EXPECT_EQ(reader.text(4), "name");
    reader.skip(2);
    EXPECT_EQ(reader.u32(), 0xFEDCBA98u);
    EXPECT_TRUE(reader.ok());
    EXPECT_EQ(reader.left(), 0u);
}

INSTANTIATE_TEST_SUITE_P(ByteReader, BothOrders, testing::Values(std::endian::big, std::endian::little));

TEST(ByteWriter, PutsTheHighByteFirstUnlessToldOtherwise) {
    EXPECT_EQ(std::to_integer<int>(ByteWriter().u32(0x01020304).view().front()), 1);
    EXPECT_EQ(std::to_integer<int>(ByteWriter(std::endian::little).u32(0x01020304).view().front()), 4);
}

TEST(ByteReader, IsSpentAfterAReadThatDoesNotFit) {
    const auto bytes = ByteWriter().u32(0xFFFFFFFF).u8(7).take();
    ByteReader reader(bytes);
    const auto length = reader.u32();
    EXPECT_TRUE(reader.text(length).empty());
    EXPECT_FALSE(reader.ok());
    EXPECT_EQ(reader.u8(), 0) << "a spent reader goes on with nothing";
    EXPECT_EQ(reader.left(), 0u);
}

TEST(ByteReader, APartEndsWhereItWasToldAndIsSpentWhenItIsNotThere) {
    const auto bytes = ByteWriter().u16(0x0102).u16(0x0304).take();
    ByteReader reader(bytes);
    auto part = reader.part(2);
    EXPECT_EQ(part.u32(), 0u);
    EXPECT_FALSE(part.ok());
    EXPECT_EQ(reader.u16(), 0x0304) << "the reader itself goes on behind the part";
    EXPECT_FALSE(reader.part(1).ok());
}

} // namespace
