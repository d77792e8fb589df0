/*
 * Turns readings of a clock into calls of an observer. start() takes a first reading, and each
 * run() adds the time since the last one to two running amounts, one for the cycle and one for the
 * interval, and reports an amount that has passed its limit. pause() keeps these amounts and
 * stop() clears them. NullTimerInfo answers the same calls with an error code, so callers need no
 * null checks.
 */
#include "base/timerinfo.h"

#include "base/ydebug.h"

#include <algorithm>
#include <cinttypes>
#include <limits>

namespace BSTD {

// Without an observer the timer still measures, but onTimer() has nobody to tell until
// setObserver() is called.
TimerInfo::TimerInfo(Clock clock) : m_clock(clock) {}

TimerInfo::TimerInfo(ITimerObserver& observer, Clock clock) : m_observer(&observer), m_clock(clock) {}

TimerInfo::TimerInfo(ITimerObserver& observer, ITimerDestructionObserver& destructionObserver, Clock clock)
    : m_observer(&observer), m_destructionObserver(&destructionObserver), m_clock(clock) {}

TimerInfo::TimerInfo(ITimerDestructionObserver& destructionObserver, Clock clock)
    : m_destructionObserver(&destructionObserver), m_clock(clock) {}

TimerInfo::~TimerInfo() {
    // This is how an owner such as TimerRegister learns that its pointer is about to become
    // invalid.
    if (m_destructionObserver) m_destructionObserver->onDestruct(this);
}

std::uint32_t TimerInfo::setObserver(ITimerObserver& observer) {
    // Only the address is kept, so the observer has to outlive its use by the timer.
    m_observer = &observer;
    return TimerRes_Success;
}

std::uint32_t TimerInfo::set(const YTime& cycle, const YTime& interval, int loops) {
    // An interval as long as the cycle is accepted. A refused call leaves the old values in place.
    if (cycle.getUnit() != interval.getUnit() || cycle.getTime() < interval.getTime()) {
        YDebug::dumpError("[TimerInfo] Illegal value : adr=%" PRIXPTR "\n",
                          reinterpret_cast<std::uintptr_t>(this));
        return TimerRes_IllegalValue;
    }
    m_cycle = cycle;
    m_interval = interval;
    m_loops = loops;
    return TimerRes_Success;
}

std::uint32_t TimerInfo::start(bool fireNow) {
    if (m_running) return TimerRes_IllegalState;
    m_running = true;
    // A fresh reading keeps the time spent stopped or paused out of the next step.
    m_stamp.setTime(GetNowTime());
    if (fireNow) onTimer(0, 0);
    return TimerRes_Success;
}

std::uint32_t TimerInfo::stop() {
    if (!m_running) return TimerRes_IllegalState;
    m_running = false;
    m_count = 0;
    m_cycleElapsed.setTime(0);
    m_intervalElapsed.setTime(0);
    return TimerRes_Success;
}

std::uint32_t TimerInfo::pause() {
    if (!m_running) return TimerRes_IllegalState;
    m_running = false;
    // The time since the last run() is added now, as the next start() overwrites the stamp.
    countElapsed(GetNowTime());
    return TimerRes_Success;
}

// The counters are brought up to date before the observer is told: it may stop, pause or start the timer.
std::uint32_t TimerInfo::run() {
    if (!m_running) return TimerRes_Success;
    countElapsed(GetNowTime());
    // Taken before the cycle is reduced below, so a late end shows: 103 of 100 gives 103 percent.
    const int percent = percentOfCycle();
    // The limit has to be exceeded, not just reached. One run tells at most one tick: with an
    // interval of 10 and 35 elapsed, 25 remain for the following runs.
    if (m_interval < m_intervalElapsed) {
        m_intervalElapsed.sub(m_interval.getTime());
        onTimer(m_count, percent);
    }
    if (m_cycle < m_cycleElapsed) {
        m_cycleElapsed.sub(m_cycle.getTime());
        // The new cycle begins with the overshoot, and its ticks are counted from the same point:
        // after 103 of 100 both amounts are 3.
        m_intervalElapsed = m_cycleElapsed;
        onTimer(m_count, percent);
        if (m_loops != TIMERINFO_LOOP && m_count >= m_loops) {
            stop();
        } else {
            ++m_count;
        }
    }
    return TimerRes_Success;
}

std::uint32_t TimerInfo::destroy() {
    // Only a mark. TimerService::run() looks for it after running the timer.
    m_destroyed = true;
    return TimerRes_Success;
}

bool TimerInfo::isDestroyed() const {
    return m_destroyed;
}

std::uint32_t TimerInfo::dump() const {
    return TimerRes_Success;
}

std::uint32_t TimerInfo::onTimer(int count, int percent) {
    if (!m_observer) return TimerRes_IllegalState;
    m_observer->onTimer(m_count, percent);
    return TimerRes_Success;
}

std::uint32_t TimerInfo::GetNowTime() const {
    // Without a clock the time stands still at 0 and nothing ever elapses.
    return m_clock ? m_clock().getTime() : 0;
}

void TimerInfo::countElapsed(std::uint32_t now) {
    // The difference stays right when the counter wraps between two readings.
    const auto elapsed = m_stamp.getElapse(now);
    m_cycleElapsed.add(elapsed);
    m_intervalElapsed.add(elapsed);
    m_stamp.setTime(now);
}

int TimerInfo::percentOfCycle() const {
    // Avoids a division by zero for a timer whose cycle was never set.
    if (m_cycle.getTime() == 0) return 100;
    // The product needs 64 bits: in 32 it would overflow from 42949673 elapsed units on.
    const auto percent = std::uint64_t{m_cycleElapsed.getTime()} * 100 / m_cycle.getTime();
    // A tiny cycle and a long delay can exceed an int, so the result is capped.
    return static_cast<int>(std::min<std::uint64_t>(percent, std::numeric_limits<int>::max()));
}

TimerInfo& NullTimerInfo::getInstance() {
    static NullTimerInfo instance;
    return instance;
}

std::uint32_t NullTimerInfo::setObserver(ITimerObserver& observer) {
    return TimerRes_NullTimer;
}

std::uint32_t NullTimerInfo::set(const YTime& cycle, const YTime& interval, int loops) {
    return TimerRes_NullTimer;
}

std::uint32_t NullTimerInfo::start(bool fireNow) {
    return TimerRes_NullTimer;
}

std::uint32_t NullTimerInfo::stop() {
    return TimerRes_NullTimer;
}

std::uint32_t NullTimerInfo::pause() {
    return TimerRes_NullTimer;
}

std::uint32_t NullTimerInfo::run() {
    return TimerRes_NullTimer;
}

std::uint32_t NullTimerInfo::destroy() {
    return TimerRes_NullTimer;
}

} // namespace BSTD
