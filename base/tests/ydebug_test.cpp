/*
 * Checks the switches, prefixes and length limits of YDebug, mainly by comparing the exact text
 * that reaches standard output, standard error or the debugger. The modes and the prefix are
 * static and last as long as the process. Cases that depend on the very first output therefore run
 * in child processes, while the rest share the test process and must leave its modes as later
 * tests need them.
 */
#include "debuggertranscript.h"
#include "platform/environment.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cerrno>
#include <cstdlib>
#include <thread>

namespace {

using BSTD::YDebug;
using testing::internal::CaptureStderr;
using testing::internal::CaptureStdout;
using testing::internal::GetCapturedStderr;
using testing::internal::GetCapturedStdout;

// The variable is looked up once per process, at the first output, so each case needs a process
// that has dumped nothing yet. Null stands for a variable that is not set at all.
void dumpInAFreshProcess(const char* variable) {
    if (variable) {
        setEnvironmentVariable("BSTD_ERROR", variable);
    } else {
        unsetEnvironmentVariable("BSTD_ERROR");
    }
    YDebug::dumpError("x=%d\n", 5);
    std::exit(0);
}

TEST(YDebugDeathTest, OnlyAOneInTheEnvironmentLeavesErrorsOn) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    // EXPECT_EXIT matches the child's standard error, and the anchors make the pattern cover the
    // whole text.
    EXPECT_EXIT(dumpInAFreshProcess(nullptr), testing::ExitedWithCode(0), "^x=5\n$");
    EXPECT_EXIT(dumpInAFreshProcess("1"), testing::ExitedWithCode(0), "^x=5\n$");
    // "10" and "1 " begin with a 1 and still switch errors off, because the whole value is
    // compared.
    for (const char* off : {"0", "", "10", "1 ", "yes"})
        EXPECT_EXIT(dumpInAFreshProcess(off), testing::ExitedWithCode(0), "^$") << off;
}

TEST(YDebugDeathTest, ACallCountsMoreThanTheEnvironment) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    // The variable says the opposite of the call, so the outcome shows which of the two counted.
    const auto switched = [](bool on) {
        YDebug::setErrorMode(on);
        dumpInAFreshProcess(on ? "0" : "1");
    };
    EXPECT_EXIT(switched(true), testing::ExitedWithCode(0), "^x=5\n$");
    EXPECT_EXIT(switched(false), testing::ExitedWithCode(0), "^$");
}

TEST(YDebug, TracesAndErrorsAreSwitchedApartAndHaveTheirOwnStreams) {
    CaptureStdout();
    CaptureStderr();
    YDebug::dumpTrace("trace %s\n", "on");
    YDebug::dumpError("error %s\n", "on");
    YDebug::setTraceMode(false);
    YDebug::dumpTrace("trace off\n");
    YDebug::dumpTraceTime();
    YDebug::dumpTraceError(ENOENT);
    YDebug::dumpErrorError(ENOENT);
    // The mode is shared by the whole process, and the next test expects traces to be on.
    YDebug::setTraceMode(true);
    EXPECT_EQ(GetCapturedStdout(), "trace on\n");
    EXPECT_EQ(GetCapturedStderr(), "error on\nNo such file or directory\n");
}

TEST(YDebug, TheDebuggerReceivesEachMessageOnceWithItsPrefix) {
    DebuggerTranscript debugger("app");
    YDebug::dumpError("x=%d\n", 5);
    EXPECT_EQ(debugger.take(), "app> x=5\n");
    YDebug::dumpTraceTime();
    EXPECT_THAT(debugger.take(), testing::MatchesRegex("app> [0-5][0-9]m[0-5][0-9]\\.[0-9]{3}s / "));

    CaptureStderr();
    YDebug::dumpTraceError(ENOENT);
    EXPECT_EQ(debugger.take(), "app> No such file or directory\n");
    YDebug::dumpErrorError(EACCES);
    EXPECT_EQ(debugger.take(), "app> Permission denied\n");
    EXPECT_EQ(GetCapturedStderr(), "Permission denied\n")
        << "error numbers, not traced ones, show up on both";
}

TEST(YDebug, LongPrefixesAndMessagesAreCutToTheBuffer) {
    DebuggerTranscript debugger("app");
    YDebug::dumpError("%s", std::string(2000, 'm').c_str());
    // Of the 1024 bytes of the buffer, "app> " takes 5 and the terminator 1, which leaves 1018 for
    // the message.
    EXPECT_EQ(debugger.take(), "app> " + std::string(1018, 'm'));

    YDebug::useSyslog(std::string(2000, 'p').c_str());
    YDebug::dumpError("no room\n");
    // 1021 characters, "> " and the terminator fill all 1024 bytes, so nothing of the message gets
    // through.
    EXPECT_EQ(debugger.take(), std::string(1021, 'p') + "> ");
    // The destination is kept separately in 256 bytes, terminator included.
    EXPECT_EQ(YDebug::getOutputDestinationLength(), 255);
}

TEST(YDebug, TellsItsDestinationToBuffersThatHoldIt) {
    DebuggerTranscript debugger;
    char destination[4] = "old";
    EXPECT_TRUE(YDebug::setOutputDestination("app"));
    EXPECT_FALSE(YDebug::setOutputDestination(nullptr));
    EXPECT_EQ(YDebug::getOutputDestinationLength(), 3);
    // Three bytes would hold "app" but not its terminator. The refusal leaves the buffer
    // untouched.
    EXPECT_FALSE(YDebug::getOutputDestination(destination, 3));
    EXPECT_STREQ(destination, "old");
    EXPECT_TRUE(YDebug::getOutputDestination(destination, 4));
    EXPECT_STREQ(destination, "app");

    EXPECT_TRUE(YDebug::setOutputDestination(""));
    EXPECT_EQ(YDebug::getOutputDestinationLength(), 0);
    // Even at length 0 the terminator needs one byte.
    EXPECT_FALSE(YDebug::getOutputDestination(destination, 0));
    EXPECT_TRUE(YDebug::getOutputDestination(destination, 1));
    EXPECT_STREQ(destination, "");
}

TEST(YDebug, MessagesOfThreadsStayWhole) {
    DebuggerTranscript debugger("app");
    const auto talk = [] {
        for (int i = 0; i < 200; ++i) YDebug::dumpError("%s\n", std::string(40, 'a').c_str());
    };
    std::thread other(talk);
    talk();
    other.join();
    std::string expected;
    // The 2 * 200 messages are all alike, so the order of the threads does not matter, but one
    // message breaking into another would change the text.
    for (int i = 0; i < 400; ++i) expected += "app> " + std::string(40, 'a') + "\n";
    EXPECT_EQ(debugger.take(), expected);
}

} // namespace
