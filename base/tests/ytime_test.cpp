/*
 * Checks the arithmetic, comparisons and texts of YTime together with the reports they send
 * through YDebug. Each check of a report also empties the transcript, so the order of operations
 * and checks matters: an unexpected report left behind makes the next check fail.
 */
#include "base/ytime.h"
#include "debuggertranscript.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {

using namespace BSTD;
using testing::MatchesRegex;

class YTimeTest : public testing::Test {
protected:
    // Whether exactly this one report has come.
    bool reported(const std::string& what) {
        // The address differs from run to run, so only its form is checked. The pattern has to
        // match everything taken, so a second report fails too.
        return testing::Value(debugger.take(),
                              MatchesRegex("test> \\[YTime\\] " + what + " : adr=[0-9A-F]+\n"));
    }
    DebuggerTranscript debugger;
};

TEST_F(YTimeTest, StopsAtTheEndsOfItsRangeAndReportsIt) {
    YTime time(0xFFFFFFF0, YTIME_UNIT_MSEC);
    // 0xFFFFFFF0 + 0x0F is exactly 0xFFFFFFFF, the last value that still fits and causes no
    // report.
    EXPECT_EQ(time.add(0x0F), YTIME_ERR_NONE);
    EXPECT_EQ(time + 0u, YTime(0xFFFFFFFF));
    EXPECT_EQ(debugger.take(), "");
    EXPECT_EQ(time.add(1), YTIME_ERR_RANGE);
    EXPECT_EQ(time.getTime(), 0xFFFFFFFF);
    EXPECT_TRUE(reported("Overflow"));
    EXPECT_EQ(time + 1u, time);
    EXPECT_TRUE(reported("Overflow"));

    time = 5;
    // The operator works on a copy: time is still 5 afterwards, so that sub(5) below reaches 0
    // without a report.
    EXPECT_EQ((time - 6u).getTime(), 0u);
    EXPECT_TRUE(reported("Underflow"));
    EXPECT_EQ(time.sub(5), YTIME_ERR_NONE);
    EXPECT_EQ(debugger.take(), "");
    EXPECT_EQ(time.sub(1), YTIME_ERR_RANGE);
    EXPECT_EQ(time.getTime(), 0u);
    EXPECT_TRUE(reported("Underflow"));
}

TEST_F(YTimeTest, DifferentUnitsAreReportedAndNeverMixed) {
    const YTime seconds(7, YTIME_UNIT_SEC);
    EXPECT_EQ(seconds + YTime(8, YTIME_UNIT_SEC), YTime(15, YTIME_UNIT_SEC));
    // Equality answers false for different units without reporting, unlike the operators below.
    EXPECT_FALSE(seconds == YTime(7, YTIME_UNIT_MSEC));
    EXPECT_EQ(debugger.take(), "");

    EXPECT_EQ(seconds + YTime(8), seconds);
    EXPECT_TRUE(reported("Different unit"));
    EXPECT_EQ(seconds - YTime(3), seconds);
    EXPECT_TRUE(reported("Different unit"));
    // Both orders are false for different units, although 7 < 8 and 7 > 1 hold for the bare
    // numbers.
    EXPECT_FALSE(seconds < YTime(8));
    EXPECT_TRUE(reported("Different unit"));
    EXPECT_FALSE(seconds > YTime(1));
    EXPECT_TRUE(reported("Different unit"));
}

TEST_F(YTimeTest, NewAmountsKeepTheUnit) {
    YTime time(1, YTIME_UNIT_MIN);
    // Only the number 9 is taken over, so 9 hours become 9 minutes.
    time.setTime(YTime(9, YTIME_UNIT_HOUR));
    EXPECT_EQ(time, YTime(9, YTIME_UNIT_MIN));
    time = 4;
    EXPECT_EQ(time, YTime(4, YTIME_UNIT_MIN));
}

TEST_F(YTimeTest, ElapsedTimeSurvivesAWrappedCounter) {
    // Unsigned subtraction wraps: 0x10 - 0xFFFFFFF0 is 0x20, the 16 steps up to the wrap and the
    // 16 after it.
    EXPECT_EQ(YTime(0xFFFFFFF0).getElapse(0x10), 0x20u);
    EXPECT_EQ(YTime(100).getElapse(40), 4294967236u);
}

TEST_F(YTimeTest, ShowsItsUnit) {
    const char* texts[] = {"7time(s)", "7us", "7ms", "7sec", "7min", "7hour"};
    for (std::uint32_t unit = 0; unit < 6; ++unit)
        EXPECT_EQ(YTime(7, static_cast<YTIME_UNIT>(unit)).getString(), texts[unit]);
    EXPECT_EQ(debugger.take(), "");
    // 6 is one past the last unit, so only the digits remain.
    EXPECT_EQ(YTime(42, static_cast<YTIME_UNIT>(6)).getString(), "42");
    EXPECT_TRUE(reported("Unknown unit"));
}

} // namespace
