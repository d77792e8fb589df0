/*
 * Keeps timers under names and has a TimerService run and delete them. Deleting a timer calls back
 * into onDestruct(), which drops its name, so the map holds no pointer to a deleted timer.
 */
#include "base/timerregister.h"

#include <algorithm>
#include <utility>

namespace BSTD {

TimerRegister::TimerRegister(TimerService& service) : m_service(service) {}

TimerRegister::~TimerRegister() {
    // The map is emptied first, because each deletion calls onDestruct(), which would otherwise
    // erase from the map during the loop.
    for (const auto& [name, timer] : std::exchange(m_timers, {})) m_service.deleteTimer(timer);
}

std::string TimerRegister::create(const std::string& name, ITimerObserver& observer, TimerInfo::Clock clock) {
    // A timer marked by destroy() still holds its name until the next pass, so creating it again
    // before then makes no new one.
    if (!m_timers.contains(name)) {
        auto* timer = new TimerInfo(observer, *this, clock);
        m_timers.emplace(name, timer);
        m_service.subscribe(*timer);
    }
    return name;
}

TimerInfo& TimerRegister::get(const std::string& name) {
    const auto place = m_timers.find(name);
    return place == m_timers.end() ? NullTimerInfo::getInstance() : *place->second;
}

bool TimerRegister::destroy(const std::string& name) {
    // An unknown name leads to the null timer, whose refusal becomes false.
    return get(name).destroy() == TimerRes_Success;
}

std::uint32_t TimerRegister::onDestruct(TimerInfo* timer) {
    const auto removed =
        std::erase_if(m_timers, [timer](const auto& entry) { return entry.second == timer; });
    return removed ? TimerRes_Success : TimerRes_UnknownTimer;
}

} // namespace BSTD
