#include "syssrv/utilsrv/timer.h"

#include <algorithm>
#include <utility>

namespace UtilSrv {

TimerManager::~TimerManager() {
    while (!m_timers.empty()) delete m_timers.back(); // each takes itself out
}

void TimerManager::add(Timer* timer) {
    if (std::ranges::count(m_timers, timer) == 0) m_timers.push_back(timer);
}

void TimerManager::remove(Timer* timer) {
    std::erase(m_timers, timer);
}

void TimerManager::tick(std::int32_t elapsed) {
    const auto timers = m_timers;
    for (auto* timer : timers)
        if (std::ranges::count(m_timers, timer) > 0) timer->tick(elapsed);
}

void Timer::start() {
    m_counted = 0;
    m_manager->add(this);
}

void Timer::stop() {
    if (std::exchange(m_counted, Time_Stop) != Time_Stop) m_manager->remove(this);
}

void Timer::tick(std::int32_t elapsed) {
    m_counted += elapsed;
    if (m_counted >= m_period) expire(std::exchange(m_counted, 0));
}

} // namespace UtilSrv
