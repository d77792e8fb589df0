/*
 * Passes each run on to the subscribed timers and afterwards deletes those marked as destroyed.
 * The list holds plain pointers that callbacks may remove at any moment, so a pointer is looked up
 * in it before it is used.
 */
#include "base/timerservice.h"

#include <algorithm>

namespace BSTD {

std::uint32_t TimerService::subscribe(TimerInfo& timer) {
    if (&timer == &NullTimerInfo::getInstance()) return TimerRes_NullTimer;
    // Duplicates are kept: a timer subscribed twice runs twice in a pass, and unsubscribe()
    // removes one entry at a time.
    m_timers.push_back(&timer);
    return TimerRes_Success;
}

std::uint32_t TimerService::unsubscribe(const TimerInfo& timer) {
    if (&timer == &NullTimerInfo::getInstance()) return TimerRes_NullTimer;
    const auto place = std::find(m_timers.begin(), m_timers.end(), &timer);
    if (place != m_timers.end()) m_timers.erase(place);
    return TimerRes_Success;
}

std::uint32_t TimerService::unsubscribeAll() {
    m_timers.clear();
    return TimerRes_Success;
}

// Observers may subscribe and unsubscribe timers and run the service: a timer that left the list
// in the meantime may be gone.
std::uint32_t TimerService::run() {
    // The loop goes over a copy, since a callback that changes the list would invalidate its
    // iterators. Timers added during a pass wait for the next one.
    for (TimerInfo* timer : std::vector(m_timers)) {
        if (holds(timer)) timer->run();
        if (holds(timer) && timer->isDestroyed()) deleteTimer(timer);
    }
    return TimerRes_Success;
}

std::uint32_t TimerService::dump() const {
    for (const TimerInfo* timer : m_timers) timer->dump();
    return TimerRes_Success;
}

void TimerService::deleteTimer(TimerInfo* timer) {
    // Off the list first, so that holds() already denies the timer when its destructor calls the
    // destruction observer.
    std::erase(m_timers, timer);
    delete timer;
}

bool TimerService::holds(const TimerInfo* timer) const {
    return std::find(m_timers.begin(), m_timers.end(), timer) != m_timers.end();
}

} // namespace BSTD
