#pragma once

#include "syssrv/export.h"
#include "syssrv/utilsrv/threadresult.h"

#include <atomic>
#include <cstdint>
#include <mutex>
#include <thread>
#include <vector>

namespace UtilSrv {

enum _PolicyType : std::uint32_t { PolicyType_Normal = 2 };

enum _PriorityType : std::uint32_t {
    PriorityType_Lowest = 1,
    PriorityType_Low = 2,
    PriorityType_Normal = 3,
    PriorityType_High = 4,
    PriorityType_Highest = 5,
};

// One thread: started on an entry function, or the calling one for as long as it is attached.
//
// A thread is never killed. cancel(), which the destructor makes too, asks it to stop and waits for its end:
// what runs on it looks at isStopRequested() from time to time. Policy and priority are kept for their users;
// the system schedules all threads alike.
class SONORAK_TARNSYSSRV_EXPORT Thread {
public:
    using Entry = void* (*)(void*);
    using CleanupHandler = void (*)(void*);

    Thread() = default;
    // Check isAlive() for whether it started. The entry's result is the thread's exit code.
    Thread(Entry entry, void* argument);
    Thread(Entry entry, void* argument, _PolicyType policy, _PriorityType priority, int offset);
    Thread(const Thread&) = delete;
    Thread& operator=(const Thread&) = delete;
    ~Thread();

    _ThreadResult change(_PolicyType policy, _PriorityType priority, int offset);
    _ThreadResult join(std::uint32_t* exitCode);
    _ThreadResult cancel();
    // Ends the calling thread after its cleanup handlers.
    [[noreturn]] static void exit(std::uint32_t code);
    void attach();
    void detach();

    bool isStopRequested() const { return m_stopRequested; }

    void pushCleanupHandler(CleanupHandler function, void* argument) {
        m_cleanupHandlers.push_back({function, argument});
    }
    void popCleanupHandler(bool execute);
    void popAllCleanupHandler();

    _PolicyType getPolicy() const { return m_policy; }
    _PriorityType getPriority() const { return m_priority; }
    int getPriorityOffset() const { return m_priorityOffset; }
    std::uint32_t getThreadId() const { return m_threadId; }
    bool isAlive() const { return m_alive; }
    void setAlive(bool alive) { m_alive = alive; }

private:
    struct Cleanup {
        CleanupHandler function;
        void* argument;
    };

    void start(Entry entry, void* argument);

    _PolicyType m_policy = PolicyType_Normal;
    _PriorityType m_priority = PriorityType_Normal;
    int m_priorityOffset = 0;
    std::atomic<bool> m_alive = false;
    std::atomic<bool> m_stopRequested = false;
    std::atomic<std::uint32_t> m_threadId = 0;
    std::uint32_t m_exitCode = 0;
    std::thread m_thread;
    std::vector<Cleanup> m_cleanupHandlers;
};

// Every thread that an object stands for.
class SONORAK_TARNSYSSRV_EXPORT ThreadManager {
public:
    void registerThread(Thread* thread);
    void deregisterThread(Thread* thread);
    Thread* getThread(std::uint32_t threadId);

private:
    std::mutex m_lock;
    std::vector<Thread*> m_threads;
};

SONORAK_TARNSYSSRV_EXPORT ThreadManager& theThreadManager();

} // namespace UtilSrv
