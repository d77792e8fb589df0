/*
 * Hands MIDI messages one by one to a handler on a thread of its own, so that whoever posts them
 * can go on at once. Other threads only change the shared state under m_lock and notify; run wakes
 * up, looks at that state afresh and picks its next step. Calls that wait for quiet go first once
 * quietTime is reached, then messages, then sleep. Handlers and calls run without the lock, so
 * they may post or ask for quiet themselves. After stop, messages are dropped and new calls run on
 * the caller's thread.
 */
#include "console/cmidireceivethread.h"

#include "cma/tables/messages.h"
#include "console/waitingtime.h"

#include <algorithm>
#include <future>
#include <memory>
#include <utility>

using ZentraEditorMidi::Address;
using ZentraEditorMidi::changedParameter;
using ZentraEditorMidi::dumpedBlock;
using ZentraEditorMidi::isLevel;

namespace {

constexpr int longestWait = 10000;
constexpr int longestTransfer = 60000;
constexpr int quietPeriod = 500;
constexpr int silentPeriod = 1000; // a MIDI cable carries a stored voice in less
constexpr std::uint8_t partParameters = 0x37;

bool selectsVoice(Address address) {
    return (address.high == partParameters && address.low == 0x03) || address == CMA::Messages::VoiceProgram;
}

// What the instrument sends in bursts.
bool isFrequent(Address address) {
    return address.high == partParameters && address.low == 0x0E;
}

} // namespace

CMidiReceiveThread::CMidiReceiveThread(std::function<void(const Message&)> handle,
                                       std::function<void()> drained)
    : m_handle(std::move(handle)), m_drained(std::move(drained)) {}

void CMidiReceiveThread::post(Message message) {
    const auto address = changedParameter(message);
    const std::lock_guard guard(m_lock);
    if (m_stopped) return;
    if (message.front() == 0xF0 && !isLevel(address)) m_lastHeard = Clock::now();
    // A dump under way moves the limit on, but not beyond the longest one: a dump 55 s after the
    // first call sets it to 60 s, not 65.
    if (dumpedBlock(message).exists())
        m_latestQuiet = std::min(Clock::now() + waitingTime(longestWait), m_longestQuiet);
    dropOutdated(address);
    m_queue.push_back(std::move(message));
    m_changed.notify_all();
}

// A frequent value overtakes only others of its kind.
void CMidiReceiveThread::dropOutdated(Address address) {
    if (!selectsVoice(address) && !isFrequent(address)) return;
    // The newer message goes to the end of the queue, not into the gap, so a program select still
    // follows the bank selects posted before it.
    for (auto waiting = m_queue.rbegin(); waiting != m_queue.rend(); ++waiting) {
        const auto other = changedParameter(*waiting);
        if (other == address) {
            m_queue.erase(std::next(waiting).base());
            return;
        }
        if (isFrequent(address) && !isFrequent(other)) return;
    }
}

void CMidiReceiveThread::whenQuiet(std::function<void()> call) {
    callLater(std::move(call), false);
}

void CMidiReceiveThread::whenSilent(std::function<void()> call) {
    callLater(std::move(call), true);
}

void CMidiReceiveThread::callLater(std::function<void()> call, bool isSilenceAwaited) {
    {
        const std::lock_guard guard(m_lock);
        if (!m_stopped) {
            const auto now = Clock::now();
            if (m_quietCalls.empty()) {
                m_latestQuiet = now + waitingTime(longestWait);
                m_longestQuiet = now + waitingTime(longestTransfer);
                // The clock's epoch lies far back, so with an empty queue the pause is over
                // already and the call comes at once.
                m_lastHeard = {};
            }
            if (isSilenceAwaited || !m_queue.empty()) m_lastHeard = now;
            m_isSilenceAwaited = isSilenceAwaited || (m_isSilenceAwaited && !m_quietCalls.empty());
            m_quietCalls.push_back(std::move(call));
            m_changed.notify_all();
            return;
        }
    }
    call();
}

void CMidiReceiveThread::waitUntilQuiet() {
    if (isCurrent()) return;
    // Shared, as the wait may give up after ten seconds while the call, put off by dumps, still
    // comes and needs the promise.
    const auto quiet = std::make_shared<std::promise<void>>();
    whenQuiet([quiet] { quiet->set_value(); });
    quiet->get_future().wait_for(waitingTime(longestWait));
}

void CMidiReceiveThread::stop() {
    {
        // Set under the lock, or run could miss the notification between its check and its wait.
        const std::lock_guard guard(m_lock);
        m_stopped = true;
    }
    m_changed.notify_all();
    if (m_thread.joinable()) m_thread.join();
}

CMidiReceiveThread::Clock::time_point CMidiReceiveThread::quietTime() const {
    const auto pause = waitingTime(m_isSilenceAwaited ? silentPeriod : quietPeriod);
    // While messages wait, only the limit counts. With an empty queue, something heard at 2.0 s
    // and a pause of 500 ms give 2.5 s, unless the limit comes first.
    return m_queue.empty() ? std::min(m_lastHeard + pause, m_latestQuiet) : m_latestQuiet;
}

void CMidiReceiveThread::run() {
    std::unique_lock lock(m_lock);
    const auto unlocked = [&](const auto& call) {
        lock.unlock();
        call();
        lock.lock();
    };
    while (!m_stopped) {
        if (!m_quietCalls.empty() && Clock::now() >= quietTime()) {
            // The list is emptied first, so calls that these calls add wait for the next round.
            for (const auto& call : std::exchange(m_quietCalls, {})) unlocked(call);
        } else if (!m_queue.empty()) {
            const auto message = std::move(m_queue.front());
            m_queue.pop_front();
            unlocked([&] { m_handle(message); });
            if (m_queue.empty()) unlocked(m_drained);
        } else {
            if (m_quietCalls.empty())
                m_changed.wait(lock);
            else
                m_changed.wait_until(lock, quietTime());
        }
    }
    // Calls left over still run, or waitUntilQuiet would sit out its time.
    for (const auto& call : std::exchange(m_quietCalls, {})) unlocked(call);
}
