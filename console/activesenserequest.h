#pragma once

#include "console/ctimer.h"

class ZentraIMemAPI;

// Asks the instrument twice a second whether it is there, for as long as this object lives. So an editor that
// is offline notices an instrument that has just been switched on.
class ActiveSenseRequest {
public:
    explicit ActiveSenseRequest(ZentraIMemAPI& memAPI);

    void restart() { m_timer.start(); }

private:
    CTimer m_timer{nullptr, QThread::LowPriority};
};
