#pragma once

#include "console/export.h"

#include <QThread>

#include <condition_variable>
#include <mutex>

// A watchdog: once started it barks after one period, or up to two when it was started again meanwhile. Then
// it sleeps until the next start. Any thread may start and stop it.
class SONORAK_CONSOLE_EXPORT CTimerThread : public QThread {
    Q_OBJECT

public:
    explicit CTimerThread(int milliseconds) : m_period(milliseconds) {}
    ~CTimerThread() override;

    void startTimer();
    void stopTimer();

signals:
    void timeOut();

protected:
    void run() override;

private:
    const int m_period;
    std::mutex m_lock;
    std::condition_variable m_changed;
    bool m_armed = false;
    bool m_restarted = false;
    bool m_quit = false;
};
