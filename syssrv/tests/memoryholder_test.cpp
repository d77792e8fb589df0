/*
 * Pins down how a holder lays out items behind a header of 24 bytes, how it grows, and when
 * holders stop sharing a buffer. Writing moves the cursor on, and rewind brings it back to the
 * first item for reading. Cursor and capacity count the header while getSize doesn't, so offset 28
 * in these tests is the second item. Raw bytes are compared as well as values read back, because a
 * writer and a reader with the same mistake would agree with each other.
 */
#include "syssrv/evtsrv/memoryholder.h"

#include <gtest/gtest.h>

#include <array>
#include <memory>
#include <string>

namespace {

using EvtSrv::MemoryHolder;

TEST(MemoryHolder, StartsEmptyAndMarkedLittleEndian) {
    const MemoryHolder holder(1000);
    EXPECT_EQ(holder.getCapacity(), 1024u);
    EXPECT_EQ(holder.cursor(), 24u);
    EXPECT_EQ(holder.getSize(), 0u);
    EXPECT_EQ(holder.getEndian(), MemoryHolder::Endian_Little);
    EXPECT_TRUE(holder.isEnd());
}

TEST(MemoryHolder, GivesEveryItemSlotsOfFourBytes) {
    MemoryHolder holder;
    holder.write(std::uint8_t{0x12});
    holder.write(std::uint16_t{0x3456});
    EXPECT_EQ(holder.getSizeIncludeHeader(), 32u);
    holder.writeText("abc");
    holder.writeString("abc");
    // The two forms of text differ: writeText counts the closing zero and puts 4 in front of
    // "abc", while writeString puts 3 and the zero behind it is padding.
    const std::array<std::uint8_t, 24> expected{0x12, 0,   0,   0, 0x56, 0x34, 0, 0, 4,   0,   0,   0,
                                                'a',  'b', 'c', 0, 3,    0,    0, 0, 'a', 'b', 'c', 0};
    ASSERT_EQ(holder.getSize(), expected.size());
    EXPECT_TRUE(std::equal(expected.begin(), expected.end(), holder.getPointer()));

    holder.rewind();
    EXPECT_EQ(holder.read<std::uint8_t>(), 0x12);
    EXPECT_EQ(holder.read<std::uint16_t>(), 0x3456);
    EXPECT_EQ(holder.readText(), "abc");
    EXPECT_EQ(holder.readString(), "abc");
    EXPECT_TRUE(holder.isEnd());
}

TEST(MemoryHolder, SwapsWhatABigEndianWriterWrote) {
    MemoryHolder holder(MemoryHolder::Endian_Big, 100);
    const std::uint8_t bytes[] = {0, 0, 1, 0, 0x12, 0x34, 0, 0, 0x56, 0, 0, 0};
    // getCurrentPointer moves the cursor past the bytes it hands out, so rewind has to follow
    // before they can be read.
    std::memcpy(holder.getCurrentPointer(sizeof bytes), bytes, sizeof bytes);
    holder.rewind();
    EXPECT_EQ(holder.read<std::uint32_t>(), 256u);
    EXPECT_EQ(holder.read<std::uint16_t>(), 0x1234);
    EXPECT_EQ(holder.read<std::uint8_t>(), 0x56);
}

TEST(MemoryHolder, GrowsInWholeStepsAndKeepsItsContent) {
    MemoryHolder holder(1000);
    holder.write(std::uint32_t{7});
    // 28 bytes are in use, so 1021 more need at least 1049, and the capacity goes from 1024 to
    // 2048.
    holder.getCurrentPointer(1021);
    EXPECT_EQ(holder.getCapacity(), 2048u);
    // Room for 5000 further bytes is made in one go, so the five pieces of 1000 fit without moving
    // the buffer.
    holder.reserve(5000);
    const auto* place = holder.getPointer();
    for (int i = 0; i < 5; ++i) holder.getCurrentPointer(1000);
    EXPECT_EQ(holder.getPointer(), place);
    holder.rewind();
    EXPECT_EQ(holder.read<std::uint32_t>(), 7u);

    // The duplicate of an empty holder has room for the header only. Its first byte takes a slot
    // of four, 28 in all, and the capacity goes from 24 to 48.
    const std::unique_ptr<MemoryHolder> empty(MemoryHolder().duplicate());
    EXPECT_EQ(empty->getCapacity(), 24u);
    empty->write(std::uint8_t{1});
    EXPECT_EQ(empty->getCapacity(), 48u);
}

TEST(MemoryHolder, AnswersWhereBytesAreAfterItHasGrown) {
    MemoryHolder holder(4);
    // The pointer has to be worked out after the growth; one taken before would lead into the
    // buffer left behind.
    std::memcpy(holder.getCurrentPointer(40), "far more than the holder had room for..", 40);
    EXPECT_STREQ(reinterpret_cast<char*>(holder.getPointer()), "far more than the holder had room for..");
}

TEST(MemoryHolder, CopiesShareTheBytesUntilOneIsWrittenOrCleared) {
    auto first = std::make_unique<MemoryHolder>(8);
    first->write(std::uint32_t{1});
    first->write(std::uint32_t{2});
    MemoryHolder second(*first);
    EXPECT_EQ(second.getPointer(), first->getPointer());
    EXPECT_EQ(second.read<std::uint32_t>(), 1u) << "a copy starts at the first item";

    // Both slots of first are taken, so this write can't stay in the shared buffer.
    first->write(std::uint32_t{3});
    EXPECT_EQ(second.getSize(), 8u);
    EXPECT_NE(second.getPointer(), first->getPointer()) << "what grows gets a buffer of its own";

    MemoryHolder third(second);
    third.setEndian(MemoryHolder::Endian_Big);
    third.clear();
    EXPECT_EQ(third.getEndian(), MemoryHolder::Endian_Big);
    EXPECT_EQ(third.getSize(), 0u);
    EXPECT_EQ(second.getSize(), 8u);

    MemoryHolder cut(second);
    // 28 is the header and one item. Only the end of cut moves, and the bytes behind it stay for
    // second, even when first, which wrote them, is gone.
    cut.setCurrentOffset(28);
    first.reset();
    second.setEndian(MemoryHolder::Endian_Little);
    second.seek(28, 0);
    EXPECT_EQ(second.read<std::uint32_t>(), 2u) << "cutting one leaves the others whole";
}

TEST(MemoryHolder, NeverHandsOutOldBytes) {
    // Holders of the usual size are used again and again.
    for (int round = 0; round < 3; ++round) {
        MemoryHolder holder;
        const auto* fresh = holder.getCurrentPointer(1000);
        EXPECT_TRUE(std::all_of(fresh, fresh + 1000, [](auto byte) { return byte == 0; }));
        std::memset(holder.getPointer(), 0xEE, 1000);
        // This puts the end in the middle of the bytes just filled with 0xEE, so the next four are
        // zero only if they are cleaned.
        holder.setCurrentOffset(100);
        EXPECT_EQ(*holder.getCurrentPointer(4), 0);
        holder.clear();
        EXPECT_EQ(*holder.getCurrentPointer(4), 0);

        {
            MemoryHolder copy(holder);
            copy.setUsed(100);
            std::memset(copy.getPointer(), 0xEE, 100);
        }
        // Four bytes are used already, so this hands out bytes 4 to 99 of the payload, and [95] is
        // the last one that the copy filled.
        EXPECT_EQ(holder.getCurrentPointer(96)[95], 0) << "what a copy wrote behind the end is its own";
    }
}

TEST(MemoryHolder, ReadsNothingBehindItsEnd) {
    MemoryHolder holder;
    holder.write(std::uint32_t{0xFFFFFFFF}); // a count that lies
    holder.write(std::uint32_t{0x64636261});
    holder.rewind();
    EXPECT_EQ(holder.readText(), "abcd");
    EXPECT_EQ(holder.read<std::uint32_t>(), 0u);
    EXPECT_TRUE(holder.readString().empty());
    EXPECT_TRUE(holder.isEnd());
    EXPECT_EQ(holder.getSize(), 8u);
}

TEST(MemoryHolder, MovesItsCursorWithinTheDataOnly) {
    MemoryHolder holder;
    holder.write(std::uint32_t{1});
    holder.write(std::uint32_t{2});
    // Origin 0 counts from the start of the header, 1 from the cursor and 2 from the end. The rows
    // build on each other, as {4, 1} goes from 24 to 28. A failed seek gives -1 and leaves the
    // cursor alone, also where the sum would overflow.
    struct {
        std::int32_t position;
        int origin;
        int result;
        std::uint32_t cursor;
    } const cases[] = {{24, 0, 0, 24},  {4, 1, 0, 28},   {-8, 2, 0, 24},
                       {0, 2, 0, 32},   {0, 0, -1, 32},  {1, 2, -1, 32},
                       {24, 3, -1, 32}, {33, 0, -1, 32}, {INT32_MAX, 1, -1, 32}};
    for (const auto& c : cases) {
        EXPECT_EQ(holder.seek(c.position, c.origin), c.result) << c.position << " from " << c.origin;
        EXPECT_EQ(holder.cursor(), c.cursor);
    }
    // Unlike seek, this moves the end too: 33 is held at 32, and 24 drops both items.
    EXPECT_EQ(holder.setCurrentOffset(33), 32u);
    EXPECT_EQ(holder.getSize(), 8u);
    EXPECT_EQ(holder.setCurrentOffset(24), 24u);
    EXPECT_EQ(holder.getSize(), 0u);
}

TEST(MemoryHolder, AppendsAnotherHoldersPayloadOrItsRest) {
    MemoryHolder source;
    source.write(std::uint32_t{1});
    source.write(std::uint32_t{2});
    source.seek(28, 0);
    MemoryHolder target;
    // The whole payload is appended although the cursor of source stands at its second item; only
    // concatenateRest heeds the cursor.
    target += source;
    target.concatenateRest(source);
    target += target;
    target.rewind();
    for (const std::uint32_t expected : {1, 2, 2, 1, 2, 2}) EXPECT_EQ(target.read<std::uint32_t>(), expected);
    EXPECT_TRUE(target.isEnd());
}

} // namespace
