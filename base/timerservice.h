#pragma once

#include "base/timerinfo.h"

#include <vector>

namespace BSTD {

// Runs its timers once each time it is run itself. It does not own them, but deletes those that were
// told to destroy().
class SONORAK_TARNBSTD_EXPORT TimerService {
public:
    TimerService() = default;
    TimerService(const TimerService&) = default;
    TimerService& operator=(const TimerService&) = default;
    virtual ~TimerService() = default;

    std::uint32_t subscribe(TimerInfo& timer);
    std::uint32_t unsubscribe(const TimerInfo& timer);
    std::uint32_t unsubscribeAll();
    std::uint32_t run();
    std::uint32_t dump() const;

private:
    friend class TimerRegister;

    // Takes the timer off the list, however often it was subscribed, and deletes it.
    void deleteTimer(TimerInfo* timer);
    bool holds(const TimerInfo* timer) const;

    std::vector<TimerInfo*> m_timers;
};

} // namespace BSTD
