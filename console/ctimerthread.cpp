/*
 * Runs a watchdog loop that waits for a start, lets a period pass and emits timeOut() unless it
 * was stopped or started again meanwhile. It also keeps the divisor by which waiting times are
 * shortened.
 */
#include "console/ctimerthread.h"

#include "console/waitingtime.h"

#include <atomic>

namespace {

std::atomic<int> waitingTimeDivisor = 1;

}

std::chrono::milliseconds waitingTime(int milliseconds) {
    return std::chrono::milliseconds(milliseconds / waitingTimeDivisor);
}

void shortenWaitingTimes(int divisor) {
    waitingTimeDivisor = divisor;
}

CTimerThread::~CTimerThread() {
    {
        const std::lock_guard guard(m_lock);
        m_quit = true;
    }
    m_changed.notify_all();
    wait();
}

void CTimerThread::startTimer() {
    {
        const std::lock_guard guard(m_lock);
        if (!m_armed) m_changed.notify_all();
        m_armed = true;
        m_restarted = true;
    }
    if (!isRunning()) start();
}

void CTimerThread::stopTimer() {
    const std::lock_guard guard(m_lock);
    m_armed = false;
}

void CTimerThread::run() {
    std::unique_lock lock(m_lock);
    while (!m_quit) {
        m_changed.wait(lock, [&] { return m_armed || m_quit; });
        m_restarted = false;
        m_changed.wait_for(lock, waitingTime(m_period), [&] { return m_quit; });
        // With a period of 300 ms, starts at 0 and 200 lead to a signal at 600: the first period
        // ends at 300 without one, and a whole new one follows.
        if (!m_armed || m_restarted || m_quit) continue;
        m_armed = false;
        lock.unlock();
        emit timeOut();
        lock.lock();
    }
}
