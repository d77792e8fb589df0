/*
 * Tests threads, their manager and the lock with a signal that goes with them. The thread
 * functions are lambdas without captures, so they share data with the tests through static
 * variables, and they find their own Thread object by asking the manager for the kernel's thread
 * id.
 */
#include "syssrv/utilsrv/thread.h"
#include "syssrv/utilsrv/threadmutex.h"

#include <gtest/gtest.h>

#include <chrono>
#include <string>

namespace {

using namespace UtilSrv;

TEST(Thread, GivesItsExitCodeToWhoJoinsIt) {
    Thread thread([](void* argument) { return argument; }, reinterpret_cast<void*>(7));
    // A thread counts as alive until it has been joined, even if its function has returned by now.
    EXPECT_TRUE(thread.isAlive());
    std::uint32_t code = 0;
    EXPECT_EQ(thread.join(&code), ThreadResult_Success);
    EXPECT_EQ(code, 7u);
    EXPECT_FALSE(thread.isAlive());
    EXPECT_EQ(thread.join(nullptr), ThreadResult_NotAlive);
    EXPECT_EQ(Thread().change(PolicyType_Normal, PriorityType_High, 0), ThreadResult_NotAlive);
}

TEST(Thread, ExitRunsTheCleanupHandlersAndDestructorsInReverse) {
    static std::string order;
    // The variable is static and would keep its text if the test were repeated in one process.
    order.clear();
    Thread thread(
        [](void*) -> void* {
            struct Scope {
                ~Scope() { order += "scope"; }
            } scope;
            auto* self = theThreadManager().getThread(static_cast<std::uint32_t>(::gettid()));
            for (const char* name : {"a", "b", "c"})
                self->pushCleanupHandler([](void* text) { order += static_cast<const char*>(text); },
                                         const_cast<char*>(name));
            // Takes "c" off without running it. exit() then runs "b" and "a", the last one pushed
            // first, and the destructor of scope follows, which gives "bascope".
            self->popCleanupHandler(false);
            Thread::exit(9);
        },
        nullptr);
    std::uint32_t code = 0;
    EXPECT_EQ(thread.join(&code), ThreadResult_Success);
    EXPECT_EQ(code, 9u);
    EXPECT_EQ(order, "bascope");
}

TEST(Thread, CancelAsksItToStopAndWaits) {
    static std::atomic<int> rounds;
    Thread thread;
    {
        Thread running(
            [](void*) -> void* {
                auto* self = theThreadManager().getThread(static_cast<std::uint32_t>(::gettid()));
                while (!self->isStopRequested()) ++rounds;
                return nullptr;
            },
            nullptr);
        while (rounds == 0) std::this_thread::yield();
    }
    // The destructor of running has stopped the thread and waited for it, so the counter can't
    // move between these two reads.
    const int last = rounds;
    EXPECT_EQ(rounds, last);
}

TEST(Thread, StandsForTheCallingThreadWhileItIsAttached) {
    const auto id = static_cast<std::uint32_t>(::gettid());
    {
        Thread thread;
        thread.attach();
        EXPECT_EQ(theThreadManager().getThread(id), &thread);
        EXPECT_EQ(thread.change(PolicyType_Normal, PriorityType_Highest, 0), ThreadResult_Success);
        EXPECT_EQ(thread.getPriority(), PriorityType_Highest);
        thread.detach();
        EXPECT_EQ(theThreadManager().getThread(id), nullptr);
        // Attached again, so that the destructor finds it attached and has to take it out of the
        // manager itself.
        thread.attach();
    }
    EXPECT_EQ(theThreadManager().getThread(id), nullptr) << "one that is forgotten takes nobody with it";
}

TEST(ThreadSynchronization, WaitTakesAnOldSignalAndTimedWaitDoesNot) {
    ThreadSynchronization sync;
    // Held until the other thread is started, so its signal can't come before timedWait() has
    // begun, which would ignore an older one.
    sync.lock();
    sync.sendSignal();
    sync.wait();
    sync.sendSignal();
    EXPECT_EQ(sync.timedWait(1), ThreadResult_TimedOut);

    std::thread other([&] {
        sync.lock(); // free only while the first thread waits
        sync.sendSignal();
        sync.unlock();
    });
    // The time is just a limit for a failing test; the signal ends the wait long before.
    EXPECT_EQ(sync.timedWait(60000), ThreadResult_Success);
    sync.unlock();
    other.join();
}

} // namespace
