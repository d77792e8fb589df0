#pragma once

#include "syssrv/export.h"

#include <cstdint>
#include <vector>

namespace UtilSrv {

class Timer;

// Counts the time of an event loop for timers. Those that still run when it goes are deleted with it.
class SONORAK_TARNSYSSRV_EXPORT TimerManager {
public:
    TimerManager() = default;
    TimerManager(const TimerManager&) = delete;
    TimerManager& operator=(const TimerManager&) = delete;
    ~TimerManager();

    void add(Timer* timer);
    void remove(Timer* timer);
    // Timers may start, stop and delete themselves and others meanwhile.
    void tick(std::int32_t elapsed);

private:
    std::vector<Timer*> m_timers;
};

// Expires each time that so many milliseconds have been counted. Derive and override expire().
class SONORAK_TARNSYSSRV_EXPORT Timer {
public:
    static constexpr std::int32_t Time_Stop = -1;

    Timer(TimerManager* manager, std::int32_t period) : m_manager(manager), m_period(period) {}
    Timer(const Timer&) = delete;
    Timer& operator=(const Timer&) = delete;
    virtual ~Timer() { stop(); }

    virtual void expire(std::int32_t counted) {}

    void start();
    void stop();
    void tick(std::int32_t elapsed);

private:
    TimerManager* m_manager;
    std::int32_t m_period;
    std::int32_t m_counted = Time_Stop;
};

} // namespace UtilSrv
