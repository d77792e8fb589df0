#pragma once

#include "console/midimessages.h"

#include <chrono>
#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>

// Works off incoming messages in their order, so that the host's threads never wait for a model.
//
// Where only the last value counts, a newer message takes the place of one that still waits.
class CMidiReceiveThread {
public:
    using Message = ZentraEditorMidi::Message;

    // `drained` is called each time when no message is left.
    explicit CMidiReceiveThread(
        std::function<void(const Message&)> handle, std::function<void()> drained = [] {});
    ~CMidiReceiveThread() { stop(); }

    void post(Message message);

    // Calls back on this thread once all messages are worked off: at once when none waits, else when the
    // instrument has said nothing for half a second. Levels don't count. It gives up ten seconds after it has
    // begun, or after the last bulk dump, and after a minute in any case.
    void whenQuiet(std::function<void()> call);
    // The same where something is still expected: not before the instrument has said nothing for a second.
    void whenSilent(std::function<void()> call);
    // The same for those who can wait. Not for this thread itself, which never is quiet then.
    void waitUntilQuiet();
    bool isCurrent() const { return std::this_thread::get_id() == m_thread.get_id(); }

    // Ends after the message at work, with all waits. Don't hold a lock that a message may need.
    void stop();

private:
    using Clock = std::chrono::steady_clock;

    void run();
    void callLater(std::function<void()> call, bool isSilenceAwaited);
    void dropOutdated(ZentraEditorMidi::Address address);
    Clock::time_point quietTime() const;

    const std::function<void(const Message&)> m_handle;
    const std::function<void()> m_drained;

    std::mutex m_lock;
    std::condition_variable m_changed;
    std::deque<Message> m_queue;
    bool m_stopped = false;
    std::vector<std::function<void()>> m_quietCalls;
    bool m_isSilenceAwaited = false;
    Clock::time_point m_lastHeard;
    Clock::time_point m_latestQuiet;
    Clock::time_point m_longestQuiet; // however many dumps come

    std::thread m_thread{[this] { run(); }};
};
