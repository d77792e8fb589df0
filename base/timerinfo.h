#pragma once

#include "base/ytime.h"

namespace BSTD {

class TimerInfo;

inline constexpr std::uint32_t TimerRes_Success = 0;
inline constexpr std::uint32_t TimerRes_IllegalValue = 0x80000001;
inline constexpr std::uint32_t TimerRes_UnknownTimer = 0x80000007;
inline constexpr std::uint32_t TimerRes_NullTimer = 0x80000008;
inline constexpr std::uint32_t TimerRes_IllegalState = 0x80000009;

class ITimerObserver {
public:
    virtual ~ITimerObserver() = default;

    // A tick, or the end of the cycle with this number. A step that comes late tells more than 100 percent.
    virtual void onTimer(int count, int percent) = 0;
};

class ITimerDestructionObserver {
public:
    virtual ~ITimerDestructionObserver() = default;
    virtual std::uint32_t onDestruct(TimerInfo* timer) = 0;
};

// Measures cycles and the ticks within them, with a clock of its own. It has no thread: someone calls
// run(), as a TimerService does, and the observer is told then what has passed since.
class SONORAK_TARNBSTD_EXPORT TimerInfo {
public:
    using Clock = YTime (*)();

    static constexpr int TIMERINFO_LOOP = 0; // cycles without end

    explicit TimerInfo(Clock clock = getMSecCount);
    TimerInfo(ITimerObserver& observer, Clock clock);
    TimerInfo(ITimerObserver& observer, ITimerDestructionObserver& destructionObserver, Clock clock);
    TimerInfo(ITimerDestructionObserver& destructionObserver, Clock clock);
    TimerInfo(const TimerInfo&) = default;
    TimerInfo& operator=(const TimerInfo&) = default;
    virtual ~TimerInfo();

    virtual std::uint32_t setObserver(ITimerObserver& observer);

    // Cycle and interval have the same unit, the clock's, and the interval fits into the cycle.
    virtual std::uint32_t set(const YTime& cycle, const YTime& interval, int loops);

    // Goes on where pause() left the timer, or from the beginning after stop().
    virtual std::uint32_t start(bool fireNow);
    virtual std::uint32_t stop();
    virtual std::uint32_t pause();
    virtual std::uint32_t run();

    // Leaves the timer to the service, which deletes it in its next pass.
    virtual std::uint32_t destroy();
    virtual bool isDestroyed() const;

    // Shows nothing in this system.
    virtual std::uint32_t dump() const;

protected:
    virtual std::uint32_t onTimer(int count, int percent);

private:
    std::uint32_t GetNowTime() const;
    void countElapsed(std::uint32_t now);
    int percentOfCycle() const;

    ITimerObserver* m_observer = nullptr;
    ITimerDestructionObserver* m_destructionObserver = nullptr;
    Clock m_clock;
    YTime m_stamp;
    YTime m_cycle;
    YTime m_interval;
    YTime m_cycleElapsed;
    YTime m_intervalElapsed;
    bool m_running = false;
    int m_count = 1;
    int m_loops = TIMERINFO_LOOP;
    bool m_destroyed = false;
};

// Stands where a timer is missing: it refuses everything.
class SONORAK_TARNBSTD_EXPORT NullTimerInfo : public TimerInfo {
public:
    static TimerInfo& getInstance();

    std::uint32_t setObserver(ITimerObserver& observer) override;
    std::uint32_t set(const YTime& cycle, const YTime& interval, int loops) override;
    std::uint32_t start(bool fireNow) override;
    std::uint32_t stop() override;
    std::uint32_t pause() override;
    std::uint32_t run() override;
    std::uint32_t destroy() override;

private:
    NullTimerInfo() = default;
    ~NullTimerInfo() override = default;
};

} // namespace BSTD
