#pragma once

#include <chrono>
#include <condition_variable>
#include <mutex>

// What the instrument reports when it has done something. Any thread may wait for it.
//
// The GUI thread serves events meanwhile. So whoever waits there holds no lock, and the console may be gone
// afterwards.
class Reply {
public:
    // What the user can do while the GUI thread waits.
    enum class Input {
        Kept,    // nothing; what is typed and clicked comes afterwards
        Dropped, // close the editor and answer its questions
    };

    void expect();
    void arrive();
    // It won't come any more: whoever waits hears that at once.
    void fail();
    // The console closes: whoever waits gives up.
    void abandon();

    bool isExpected() const;

    // False when it didn't come, or not in time.
    bool wait(std::chrono::milliseconds limit, Input input);

private:
    enum class State { Arrived, Expected, Failed, Abandoned };
    void change(State state);

    mutable std::mutex m_lock;
    std::condition_variable m_changed;
    State m_state = State::Arrived;
};
