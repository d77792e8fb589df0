#include "base/bytestream.h"
#include "debuggertranscript.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <deque>
#include <random>
#include <stdexcept>

namespace {

using BSTD::ByteStream;
using BSTD::DoubleEndedByteVector;
using testing::ElementsAre;

TEST(DoubleEndedByteVector, HoldsWhatADequeHoldsWhateverIsDoneAtItsEnds) {
    std::mt19937 random(1);
    DoubleEndedByteVector vector(3, 5);
    std::deque<unsigned char> expected;
    for (int step = 0; step < 20000; ++step) {
        const auto value = static_cast<unsigned char>(random());
        const auto count = static_cast<std::uint32_t>(random() % 12);
        switch (random() % 8) {
        case 0:
        case 1:
            vector.push_back(value);
            expected.push_back(value);
            break;
        case 2:
            vector.push_front(value, count);
            expected.insert(expected.begin(), count, value);
            break;
        case 3:
        case 4:
            vector.pop_front();
            if (!expected.empty()) expected.pop_front();
            break;
        case 5:
            vector.pop_back();
            if (!expected.empty()) expected.pop_back();
            break;
        case 6:
            expected.resize(expected.size() + count, value);
            vector.resize(static_cast<std::uint32_t>(expected.size()));
            std::fill_n(vector.end() - count, count, value);
            break;
        case 7:
            if (count > 0) break;
            vector.clear();
            expected.clear();
        }
        ASSERT_TRUE(std::equal(vector.begin(), vector.end(), expected.begin(), expected.end())) << step;
    }
}

TEST(DoubleEndedByteVector, MovesNothingWhileItsRoomsLast) {
    DoubleEndedByteVector vector;
    const auto start = vector.begin();
    for (int i = 0; i < 100; ++i) vector.push_back(1);
    vector.push_front(2, 12);
    EXPECT_EQ(vector.begin(), start - 12);
    EXPECT_EQ(vector.size(), 112u);
}

TEST(DoubleEndedByteVector, NewStorageIsZero) {
    DoubleEndedByteVector vector;
    vector.push_back(1);
    vector.resize(200);
    EXPECT_EQ(vector.front(), 1);
    EXPECT_EQ(std::count(vector.begin(), vector.end(), 0), 199);
}

TEST(DoubleEndedByteVector, ThrowsForAnIndexBehindItsLastByte) {
    DebuggerTranscript debugger;
    DoubleEndedByteVector vector;
    vector.push_back(7);
    EXPECT_EQ(vector[0], 7);
    EXPECT_THROW(vector.at(1), std::out_of_range);
    EXPECT_EQ(debugger.take(), "test> ByteStream subscript out of range\n");
}

TEST(DoubleEndedByteVector, CopiesAreTheirOwnAndEqualWithOtherRooms) {
    DebuggerTranscript debugger;
    DoubleEndedByteVector vector(1, 1);
    vector.push_front(5, 3);
    DoubleEndedByteVector copy;
    copy.push_front(5, 3);
    EXPECT_EQ(copy, vector);

    copy = vector;
    copy.push_back(6);
    EXPECT_THAT(copy, ElementsAre(5, 5, 5, 6));
    EXPECT_THAT(vector, ElementsAre(5, 5, 5));
    EXPECT_NE(copy, vector);

    const auto& itself = copy;
    EXPECT_EQ(debugger.take(), "");
    copy = itself;
    EXPECT_EQ(debugger.take(), "test> 自分に代入はできない!\n");
    EXPECT_THAT(copy, ElementsAre(5, 5, 5, 6));
}

TEST(ByteStream, TakesTextsWithoutTheirTerminators) {
    ByteStream stream;
    stream = "abc";
    stream << "de"
           << "" << 'f';
    EXPECT_THAT(stream, ElementsAre('a', 'b', 'c', 'd', 'e', 'f'));
    stream = "";
    EXPECT_TRUE(stream.empty());
}

TEST(PartOfByteStream, MarksTheWholeStreamAgainAfterItGrew) {
    class Shown final : public ByteStream {
    public:
        using ByteStream::operator=;
        void dump(const char*, std::uint32_t offset, std::uint32_t count) const override {
            shown = {offset, count};
        }
        mutable std::pair<std::uint32_t, std::uint32_t> shown;
    } stream;
    stream = "abc";
    BSTD::PartOfByteStream part(stream);
    ++part.begin;
    part.dump("");
    EXPECT_EQ(stream.shown, std::pair(1u, 2u));
    stream << std::string(200, 'x').c_str();
    part.selectAll();
    part.dump("");
    EXPECT_EQ(stream.shown, std::pair(0u, 203u));
}

} // namespace
