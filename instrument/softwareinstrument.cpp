/*
 * Runs a back end on a thread of its own. Messages and panel actions become tasks in a queue,
 * which the worker's loop takes one at a time before it sends the levels that are due. What the
 * instrument says passes through say(), which can delay, lose or change it on the way to the
 * output. The lock guards the queue and the fault; it is let go while a task runs, because tasks
 * lead to say(), which takes it itself.
 */
#include "instrument/softwareinstrument.h"

#include "instrument/instrumentbackend.h"

#include <condition_variable>
#include <deque>
#include <future>
#include <mutex>
#include <thread>

namespace {

using namespace std::chrono_literals;
using Bytes = std::span<const std::uint8_t>;
using Message = InstrumentBackEnd::Message;

constexpr std::uint8_t SystemExclusive = 0xF0;

} // namespace

class SoftwareInstrument::Worker {
public:
    using Task = std::function<void()>;

    // The thread is the last member, so run() starts only when all it uses has been built.
    explicit Worker(Output output)
        : m_output(std::move(output)),
          m_backEnd([this](Bytes message) { say(SystemExclusivePort, message); }),
          m_thread([this] { run(); }) {}
    ~Worker() {
        {
            const std::lock_guard lock(m_lock);
            m_stopping = true;
        }
        m_changed.notify_one();
        m_thread.join();
    }

    void add(Task task) {
        {
            const std::lock_guard lock(m_lock);
            m_tasks.push_back(std::move(task));
        }
        m_changed.notify_one();
    }

    void disturb(Fault fault, int messagesBefore) {
        {
            const std::lock_guard lock(m_lock);
            m_fault = fault;
            m_messagesBefore = messagesBefore;
            m_disturbed = 0;
        }
        m_changed.notify_one();
    }

    // The rest is for tasks.
    InstrumentBackEnd& backEnd() { return m_backEnd; }

    void say(int port, Bytes message) {
        if (!m_isOn) return; // while it is being built, nobody listens
        std::unique_lock lock(m_lock);
        // With Dropping after 1 message, the first passes, the second is lost as m_disturbed is 0,
        // the next two pass at 1 and 2, and the fifth is lost.
        const Fault fault = m_messagesBefore-- > 0 ? Fault::None : m_fault;
        const bool isThird = fault != Fault::None && m_disturbed++ % 3 == 0;
        if (fault == Fault::Silent || (fault == Fault::Dropping && isThird)) return;
        // Ends early when the instrument goes.
        if (fault == Fault::Slow)
            m_changed.wait_for(lock, 400ms, [&] { return m_stopping || m_fault != Fault::Slow; });
        // The output may call receive() or operate(), which take this lock to add a task.
        lock.unlock();
        Message said(message.begin(), message.end());
        if (fault == Fault::Garbling && isThird) said[said.size() / 2] ^= 0x15;
        m_output(port, said);
    }

private:
    void run() {
        m_isOn = true;
        std::unique_lock lock(m_lock);
        std::optional<InstrumentBackEnd::Clock::time_point> levels;
        const auto hasWork = [&] { return m_stopping || !m_tasks.empty(); };
        // Once m_stopping is set, at most one more task is run; what is left in the queue is
        // dropped.
        while (!m_stopping) {
            if (levels)
                m_changed.wait_until(lock, *levels, hasWork);
            else
                m_changed.wait(lock, hasWork);
            Task task;
            if (!m_tasks.empty()) {
                task = std::move(m_tasks.front());
                m_tasks.pop_front();
            }
            // Asked in each turn, so a mode that an editor chose lasts only until the next one.
            const bool isStuck = m_fault == Fault::StuckMode && m_messagesBefore <= 0;
            lock.unlock();
            if (isStuck) m_backEnd.changeMode(CMA::ModeNumber::Performance);
            if (task) task();
            levels = m_backEnd.sendLevels();
            lock.lock();
        }
    }

    const Output m_output;
    bool m_isOn = false;

    std::mutex m_lock; // guards the rest, but for the back end
    std::condition_variable m_changed;
    std::deque<Task> m_tasks;
    bool m_stopping = false;
    Fault m_fault = Fault::None;
    int m_messagesBefore = 0;
    int m_disturbed = 0;

    InstrumentBackEnd m_backEnd;
    std::thread m_thread;
};

SoftwareInstrument::SoftwareInstrument(Output output)
    : m_worker(std::make_unique<Worker>(std::move(output))) {}

SoftwareInstrument::~SoftwareInstrument() = default;

void SoftwareInstrument::receive(int port, Bytes message) {
    // A message at the wrong kind of port is ignored: 90 3C 64 at port 3, or one that begins with
    // F0 at port 0.
    if (message.empty() || (port == SystemExclusivePort) != (message[0] == SystemExclusive)) return;
    m_worker->add([this, port, message = Message(message.begin(), message.end())] {
        if (port == SystemExclusivePort)
            m_worker->backEnd().receiveSystemExclusive(message);
        else
            m_worker->backEnd().play(message);
    });
}

void SoftwareInstrument::operate(Bytes bytes) {
    m_worker->add([this, bytes = Message(bytes.begin(), bytes.end())] {
        if (bytes.empty()) return;
        if (!(bytes[0] & 0x80)) return m_worker->backEnd().setParameter(bytes);
        m_worker->backEnd().play(bytes);
        m_worker->say(NotePort, bytes);
    });
}

void SoftwareInstrument::setDeviceNumber(std::uint8_t device) {
    m_worker->add([this, device] { m_worker->backEnd().setDeviceNumber(device); });
}

// The task comes after those already queued, whose answers have reached the output by then. Called
// from the output this would wait for ever, as that runs on the very thread that must do the task.
void SoftwareInstrument::finish() {
    std::promise<void> done;
    m_worker->add([&] { done.set_value(); });
    done.get_future().wait();
}

void SoftwareInstrument::disturb(Fault fault, int messagesBefore) {
    m_worker->disturb(fault, messagesBefore);
}
