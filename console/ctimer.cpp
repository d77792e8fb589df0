/*
 * Runs a loop on its own thread that sleeps until a due time, then calls the callback and emits
 * the signal. The public methods only read or change the state under m_lock, and the loop looks at
 * that state afresh after each wait.
 */
#include "console/ctimer.h"

#include <utility>

CTimer::CTimer(QObject* parent, Priority priority) : QThread(parent) {
    // Qualified, since a plain start(priority) would turn the enum into an int and set the timer
    // instead.
    QThread::start(priority);
}

CTimer::~CTimer() {
    {
        const std::lock_guard guard(m_lock);
        m_quit = true;
    }
    m_changed.notify_all();
    wait();
}

void CTimer::setInterval(int milliseconds) {
    const std::lock_guard guard(m_lock);
    m_interval = std::chrono::milliseconds(milliseconds);
}

void CTimer::setSingleShot(bool singleShot) {
    const std::lock_guard guard(m_lock);
    m_singleShot = singleShot;
}

void CTimer::setTimeoutCallback(std::function<void()> callback) {
    const std::lock_guard guard(m_lock);
    m_callback = std::move(callback);
}

int CTimer::interval() const {
    const std::lock_guard guard(m_lock);
    return static_cast<int>(m_interval.count());
}

bool CTimer::isSingleShot() const {
    const std::lock_guard guard(m_lock);
    return m_singleShot;
}

bool CTimer::isActive() const {
    const std::lock_guard guard(m_lock);
    return m_active;
}

void CTimer::start(int milliseconds) {
    setInterval(milliseconds);
    start();
}

void CTimer::start() {
    const std::lock_guard guard(m_lock);
    m_active = true;
    m_due = Clock::now() + m_interval;
    m_changed.notify_all();
}

void CTimer::stop() {
    const std::lock_guard guard(m_lock);
    // Wakes nobody: the loop sleeps on to the old due time, finds the timer inactive and waits for
    // a start.
    m_active = false;
}

void CTimer::expire() {
    const std::lock_guard guard(m_lock);
    m_due = Clock::now();
    m_changed.notify_all();
}

void CTimer::run() {
    std::unique_lock lock(m_lock);
    while (!m_quit) {
        if (!m_active) {
            m_changed.wait(lock);
        } else if (Clock::now() < m_due) {
            // Waits on a copy, since another thread may change m_due while the lock is released.
            m_changed.wait_until(lock, Clock::time_point(m_due));
        } else {
            // Set before the callback, so a start() or stop() made in it holds. At 100 ms, a
            // callback that takes 30 leaves 70 to wait.
            m_due = Clock::now() + m_interval;
            m_active = !m_singleShot;
            const auto callback = m_callback;
            lock.unlock();
            if (callback) callback();
            emit timeout();
            lock.lock();
        }
    }
}
