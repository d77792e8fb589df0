#pragma once

#include "console/export.h"

#include <QThread>

#include <chrono>
#include <condition_variable>
#include <functional>
#include <mutex>

// A timer on a thread of its own, so that it also fires while the GUI thread is busy. Any thread may call it,
// its own included.
class SONORAK_CONSOLE_EXPORT CTimer : public QThread {
    Q_OBJECT

public:
    explicit CTimer(QObject* parent = nullptr, Priority priority = InheritPriority);
    ~CTimer() override; // waits for what it is calling

    // These count from the next start or expiry on.
    void setInterval(int milliseconds);
    void setSingleShot(bool singleShot);
    // Called at each expiry, before the signal.
    void setTimeoutCallback(std::function<void()> callback);

    int interval() const;
    bool isSingleShot() const;
    bool isActive() const;

public slots:
    void start(int milliseconds);
    void start(); // a full interval, also when the timer runs already
    void stop();
    void expire(); // at once, if the timer runs

signals:
    void timeout();

protected:
    void run() override;

private:
    using Clock = std::chrono::steady_clock;

    mutable std::mutex m_lock;
    std::condition_variable m_changed;
    std::chrono::milliseconds m_interval{0};
    Clock::time_point m_due;
    std::function<void()> m_callback;
    bool m_active = false;
    bool m_singleShot = false;
    bool m_quit = false;
};
