#include "syssrv/utilsrv/thread.h"

#include "base/ydebug.h"

#include <algorithm>
#include <semaphore>
#include <system_error>

#include <pthread.h>
#include <unistd.h>

namespace UtilSrv {

namespace {

struct ThreadExit {
    std::uint32_t code;
};

thread_local bool runsEntry = false;

std::uint32_t callingThreadId() {
    return static_cast<std::uint32_t>(::gettid());
}

} // namespace

Thread::Thread(Entry entry, void* argument) {
    start(entry, argument);
}

Thread::Thread(Entry entry, void* argument, _PolicyType policy, _PriorityType priority, int offset) {
    start(entry, argument);
    change(policy, priority, offset);
}

Thread::~Thread() {
    if (m_thread.joinable()) cancel();
    theThreadManager().deregisterThread(this);
}

void Thread::start(Entry entry, void* argument) {
    std::binary_semaphore registered(0);
    try {
        m_alive = true;
        m_thread = std::thread([this, entry, argument, &registered] {
            m_threadId = callingThreadId();
            theThreadManager().registerThread(this);
            registered.release();
            runsEntry = true;
            try {
                m_exitCode = static_cast<std::uint32_t>(reinterpret_cast<std::uintptr_t>(entry(argument)));
            } catch (const ThreadExit& ended) {
                m_exitCode = ended.code;
            }
        });
        registered.acquire();
    } catch (const std::system_error&) {
        m_alive = false;
        BSTD::YDebug::dumpError("%s:%d [%s] ", "thread.cpp", __LINE__, "UtilSrv::Thread::Thread");
        BSTD::YDebug::dumpError("CreateThread failed.\n");
    }
}

_ThreadResult Thread::change(_PolicyType policy, _PriorityType priority, int offset) {
    if (!m_alive) return ThreadResult_NotAlive;
    m_policy = policy;
    m_priority = priority;
    m_priorityOffset = offset;
    return ThreadResult_Success;
}

_ThreadResult Thread::join(std::uint32_t* exitCode) {
    // A thread that has ended through exit() is not alive any more, but still has to be joined.
    if (!m_thread.joinable()) return ThreadResult_NotAlive;
    m_thread.join();
    m_alive = false;
    if (exitCode) *exitCode = m_exitCode;
    return ThreadResult_Success;
}

_ThreadResult Thread::cancel() {
    if (!m_thread.joinable()) return ThreadResult_NotAlive;
    m_stopRequested = true;
    m_thread.join();
    popAllCleanupHandler();
    m_alive = false;
    return ThreadResult_Success;
}

void Thread::exit(std::uint32_t code) {
    if (auto* thread = theThreadManager().getThread(callingThreadId())) {
        thread->popAllCleanupHandler();
        thread->m_alive = false;
    }
    if (runsEntry) throw ThreadExit{code};
    ::pthread_exit(reinterpret_cast<void*>(static_cast<std::uintptr_t>(code)));
}

void Thread::attach() {
    m_threadId = callingThreadId();
    m_priority = PriorityType_Normal;
    m_priorityOffset = 0;
    theThreadManager().registerThread(this);
    m_alive = true;
}

void Thread::detach() {
    theThreadManager().deregisterThread(this);
    m_alive = false;
}

void Thread::popCleanupHandler(bool execute) {
    if (m_cleanupHandlers.empty()) return;
    const auto handler = m_cleanupHandlers.back();
    m_cleanupHandlers.pop_back();
    if (execute) handler.function(handler.argument);
}

void Thread::popAllCleanupHandler() {
    while (!m_cleanupHandlers.empty()) popCleanupHandler(true);
}

void ThreadManager::registerThread(Thread* thread) {
    const std::lock_guard lock(m_lock);
    m_threads.push_back(thread);
}

void ThreadManager::deregisterThread(Thread* thread) {
    const std::lock_guard lock(m_lock);
    std::erase(m_threads, thread);
}

Thread* ThreadManager::getThread(std::uint32_t threadId) {
    const std::lock_guard lock(m_lock);
    const auto found = std::find_if(m_threads.begin(), m_threads.end(),
                                    [&](auto* thread) { return thread->getThreadId() == threadId; });
    return found == m_threads.end() ? nullptr : *found;
}

ThreadManager& theThreadManager() {
    static ThreadManager manager;
    return manager;
}

} // namespace UtilSrv
