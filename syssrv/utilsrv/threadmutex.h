#pragma once

#include "syssrv/export.h"
#include "syssrv/utilsrv/threadresult.h"

#include <condition_variable>
#include <mutex>

namespace UtilSrv {

// A lock that its owner may take again.
class SONORAK_TARNSYSSRV_EXPORT ThreadMutex {
public:
    void lock() { m_mutex.lock(); }
    void unlock() { m_mutex.unlock(); }
    bool tryLock() { return m_mutex.try_lock(); }

private:
    std::recursive_mutex m_mutex;
};

// A lock with a signal that ends one wait. Who waits holds the lock, which is free during the wait.
class SONORAK_TARNSYSSRV_EXPORT ThreadSynchronization : public ThreadMutex {
public:
    void sendSignal();
    // A signal that came before the call ends this wait at once.
    void wait();
    // Only a signal that comes during the call ends this one.
    _ThreadResult timedWait(int milliseconds);

private:
    std::mutex m_signalMutex;
    std::condition_variable m_signal;
    bool m_signalled = false;
};

} // namespace UtilSrv
