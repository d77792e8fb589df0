#include "base/timerregister.h"
#include "debuggertranscript.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>
#include <optional>

namespace {

using namespace BSTD;
using testing::ElementsAre;
using testing::Pair;

std::uint32_t now;

YTime testClock() {
    return now;
}

class Observer final : public ITimerObserver {
public:
    void onTimer(int count, int percent) override {
        calls.emplace_back(count, percent);
        if (then) then();
    }
    std::vector<std::pair<int, int>> calls;
    std::function<void()> then;
};

class TimerTest : public testing::Test {
protected:
    void set(TimerInfo& timer, std::uint32_t cycle, std::uint32_t interval, int loops = 0) {
        ASSERT_EQ(timer.set(cycle, interval, loops), TimerRes_Success);
    }
    void pass(std::uint32_t milliseconds) {
        now += milliseconds;
        service.run();
    }

    DebuggerTranscript debugger;
    Observer observer;
    TimerService service;
    TimerRegister timers{service};
};

TEST_F(TimerTest, TellsTicksAndCycleEnds) {
    TimerInfo timer(observer, testClock);
    set(timer, 1000, 100);
    service.subscribe(timer);
    now = 0xFFFFFF00;
    EXPECT_EQ(timer.start(false), TimerRes_Success);
    EXPECT_EQ(timer.start(false), TimerRes_IllegalState);
    for (int i = 0; i < 101; ++i) pass(10);
    EXPECT_THAT(observer.calls,
                ElementsAre(Pair(1, 11), Pair(1, 21), Pair(1, 31), Pair(1, 41), Pair(1, 51), Pair(1, 61),
                            Pair(1, 71), Pair(1, 81), Pair(1, 91), Pair(1, 101), Pair(1, 101)));
    observer.calls.clear();
    pass(100);
    EXPECT_THAT(observer.calls, ElementsAre(Pair(2, 11))) << "what was too long counts for the next cycle";
}

TEST_F(TimerTest, StopsAfterItsLoopsAndCountsFromZeroThen) {
    TimerInfo timer(observer, testClock);
    set(timer, 100, 100, 2);
    service.subscribe(timer);
    EXPECT_EQ(timer.stop(), TimerRes_IllegalState);
    timer.start(true);
    for (int i = 0; i < 5; ++i) pass(101);
    EXPECT_THAT(observer.calls,
                ElementsAre(Pair(1, 0), Pair(1, 101), Pair(1, 101), Pair(2, 102), Pair(2, 102)));
    EXPECT_EQ(timer.start(true), TimerRes_Success);
    EXPECT_THAT(observer.calls.back(), Pair(0, 0));
}

TEST_F(TimerTest, APauseDoesNotCount) {
    TimerInfo timer(observer, testClock);
    set(timer, 1000, 100);
    service.subscribe(timer);
    timer.start(false);
    now += 60;
    timer.pause();
    pass(5000);
    timer.start(false);
    pass(40);
    EXPECT_TRUE(observer.calls.empty());
    pass(1);
    EXPECT_THAT(observer.calls, ElementsAre(Pair(1, 10)));
}

TEST_F(TimerTest, AnObserverMayStopOrPauseItsTimer) {
    TimerInfo timer(observer, testClock);
    set(timer, 100, 50);
    service.subscribe(timer);
    timer.start(false);
    observer.then = [&] { timer.pause(); };
    pass(60);
    observer.then = [&] { timer.stop(); };
    timer.start(false);
    pass(45);
    EXPECT_THAT(observer.calls, ElementsAre(Pair(1, 60), Pair(1, 105)));
    EXPECT_EQ(debugger.take(), "");
}

TEST_F(TimerTest, PercentsOfDaysAreRight) {
    constexpr std::uint32_t hour = 3600 * 1000;
    TimerInfo timer(observer, testClock);
    set(timer, 24 * hour, 12 * hour);
    service.subscribe(timer);
    timer.start(false);
    pass(18 * hour);
    EXPECT_THAT(observer.calls, ElementsAre(Pair(1, 75)));
}

TEST_F(TimerTest, RefusesValuesThatDoNotFit) {
    TimerInfo timer(observer, testClock);
    set(timer, 10, 10);
    const auto report = testing::MatchesRegex("test> \\[TimerInfo\\] Illegal value : adr=[0-9A-F]+\n");
    EXPECT_EQ(timer.set(YTime(100), YTime(1000), 0), TimerRes_IllegalValue);
    EXPECT_THAT(debugger.take(), report);
    EXPECT_EQ(timer.set(YTime(1, YTIME_UNIT_SEC), YTime(1), 0), TimerRes_IllegalValue);
    EXPECT_THAT(debugger.take(), report);
    service.subscribe(timer);
    timer.start(false);
    pass(11);
    EXPECT_EQ(observer.calls.size(), 2u) << "the old values hold";
}

TEST_F(TimerTest, TheNullTimerStandsForMissingOnesAndRefusesEverything) {
    auto& missing = timers.get("missing");
    EXPECT_EQ(missing.set(2, 1, 0), TimerRes_NullTimer);
    EXPECT_EQ(missing.start(true), TimerRes_NullTimer);
    EXPECT_EQ(missing.destroy(), TimerRes_NullTimer);
    EXPECT_EQ(service.subscribe(missing), TimerRes_NullTimer);
    EXPECT_EQ(service.unsubscribe(missing), TimerRes_NullTimer);
    EXPECT_FALSE(timers.destroy("missing"));
}

TEST_F(TimerTest, ARegisterHasOneTimerOfEachName) {
    Observer other;
    EXPECT_EQ(timers.create("t", observer, testClock), "t");
    auto& timer = timers.get("t");
    EXPECT_EQ(timers.create("t", other, testClock), "t");
    EXPECT_EQ(&timers.get("t"), &timer);
    timer.start(true);
    EXPECT_EQ(observer.calls.size(), 1u);
    EXPECT_TRUE(other.calls.empty());
    TimerInfo stranger;
    EXPECT_EQ(timers.onDestruct(&stranger), TimerRes_UnknownTimer);
}

TEST_F(TimerTest, ADestroyedTimerGoesWithTheNextPassAndTheOthersRunInIt) {
    Observer next;
    timers.create("t", observer, testClock);
    timers.create("next", next, testClock);
    service.subscribe(timers.get("t"));
    for (const char* name : {"t", "next"}) {
        set(timers.get(name), 100, 10);
        timers.get(name).start(false);
    }
    EXPECT_TRUE(timers.destroy("t"));
    pass(11);
    EXPECT_EQ(&timers.get("t"), &NullTimerInfo::getInstance());
    EXPECT_EQ(next.calls.size(), 1u);
    pass(11);
    EXPECT_EQ(observer.calls.size(), 1u) << "a second entry in the list is gone as well";
    EXPECT_EQ(next.calls.size(), 2u);
}

TEST_F(TimerTest, ObserversMayTakeTimersOffDuringAPass) {
    Observer last;
    auto gone = std::make_unique<TimerInfo>(observer, testClock);
    TimerInfo first(observer, testClock);
    TimerInfo third(last, testClock);
    for (TimerInfo* timer : {&first, gone.get(), &third}) {
        set(*timer, 100, 10);
        service.subscribe(*timer);
        timer->start(false);
    }
    observer.then = [&] {
        service.unsubscribe(first);
        service.unsubscribe(*gone);
        gone.reset();
    };
    pass(11);
    EXPECT_EQ(observer.calls.size(), 1u);
    EXPECT_EQ(last.calls.size(), 1u);
}

} // namespace
