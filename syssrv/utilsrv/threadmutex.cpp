#include "syssrv/utilsrv/threadmutex.h"

#include <chrono>

namespace UtilSrv {

void ThreadSynchronization::sendSignal() {
    {
        const std::lock_guard lock(m_signalMutex);
        m_signalled = true;
    }
    m_signal.notify_one();
}

void ThreadSynchronization::wait() {
    unlock();
    {
        std::unique_lock signalLock(m_signalMutex);
        m_signal.wait(signalLock, [this] { return m_signalled; });
        m_signalled = false;
    }
    lock();
}

_ThreadResult ThreadSynchronization::timedWait(int milliseconds) {
    bool signalled;
    {
        // Old signals are forgotten before the lock is free, so none that it guards is lost.
        std::unique_lock signalLock(m_signalMutex);
        m_signalled = false;
        unlock();
        signalled = m_signal.wait_for(signalLock, std::chrono::milliseconds(milliseconds),
                                      [this] { return m_signalled; });
        m_signalled = false;
    }
    lock();
    return signalled ? ThreadResult_Success : ThreadResult_TimedOut;
}

} // namespace UtilSrv
