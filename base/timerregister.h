#pragma once

#include "base/timerservice.h"

#include <map>
#include <string>

namespace BSTD {

// Timers by name. It owns them and goes before its service.
class SONORAK_TARNBSTD_EXPORT TimerRegister : public ITimerDestructionObserver {
public:
    explicit TimerRegister(TimerService& service);
    TimerRegister(const TimerRegister&) = delete;
    TimerRegister& operator=(const TimerRegister&) = delete;
    ~TimerRegister() override;

    // Makes a subscribed timer with this name. One that has the name already stays as it is.
    std::string create(const std::string& name, ITimerObserver& observer, TimerInfo::Clock clock);

    // The null timer when none has this name.
    TimerInfo& get(const std::string& name);

    // The timer keeps its name until the next pass of the service, which deletes it.
    bool destroy(const std::string& name);

    std::uint32_t onDestruct(TimerInfo* timer) override;

    // Shows nothing in this system.
    std::uint32_t dump() const { return TimerRes_Success; }

private:
    TimerService& m_service;
    std::map<std::string, TimerInfo*> m_timers;
};

} // namespace BSTD
