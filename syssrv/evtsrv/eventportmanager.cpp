/*
 * Joins the transports of a process to its ports and runs the loops that wait for events. Ports
 * register in m_ports and get carriers from the transports, each noted under a name for later
 * lookup. receiveEvent(), waitReturnEvent() and waitWriteAvailable() gather handles with
 * collectHandles(), block in waitFor() and let findSource() tell which transport has something to
 * read. The first runs what it reads, the second looks for a reply and runs or queues the rest,
 * the third only queues. Events that can't run yet stay in m_waitReturnQueue until receiveEvent()
 * goes round, or in m_suspendQueue until resume() finds no port held.
 */
#include "syssrv/evtsrv/eventportmanager.h"

#include "base/ydebug.h"
#include "platform/environment.h"
#include "syssrv/evtsrv/cgcpcarrier.h"
#include "syssrv/evtsrv/directcarrier.h"
#include "syssrv/evtsrv/eventport.h"
#include "syssrv/evtsrv/mailslotcarrier.h"
#include "syssrv/evtsrv/socketcarrier.h"
#include "syssrv/evtsrv/threadcarrier.h"

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstring>

namespace EvtSrv {

namespace {

using Clock = std::chrono::steady_clock;

// Room that collectHandles() sets aside for each transport. preSelect() gets a bare pointer
// without a size, so a transport must not write more handles than this.
constexpr std::size_t MostHandles = 64;

// Rounds up, so that 0.3 ms left become a wait of 1 ms instead of a row of empty waits of 0 ms. A
// deadline that has passed gives 0, which still looks once at what is signalled.
int millisecondsUntil(Clock::time_point deadline) {
    const auto rest = std::chrono::ceil<std::chrono::milliseconds>(deadline - Clock::now()).count();
    return static_cast<int>(std::max<std::int64_t>(rest, 0));
}

int pid() {
    return static_cast<int>(processId());
}

} // namespace

// The order of the transports counts, because createClientCarrier() takes the first that can
// connect: the direct one comes before threads, then mail slots, sockets and CGCP. A transport is
// left out by its flag or by its EVTSRV_STOP variable.
EventPortManager::EventPortManager(std::uint32_t flags)
    : m_connectRetryTimes(environmentNumber("EVTSRV_CONNECT_RETRY_TIMES", 10)),
      m_connectRetrySleepTime(environmentNumber("EVTSRV_CONNECT_RETRY_SLEEP_TIME", 100)),
      m_sendSyncRetryTimes(environmentNumber("EVTSRV_SEND_SYNC_RETRY_TIMES", 10)),
      m_syncTimeOut(environmentNumber("EVTSRV_SYNC_TIME_OUT_TIME", 1000)),
      m_dispatchEventCount(environmentNumber("EVTSRV_DISPATCH_EVENT_COUNT", 5000)) {
    // Start of the names for clients that bring none. Host "alpha" and process 42 give
    // "alpha-42-", to which createClientCarrier() adds a running number, as in "alpha-42-0". The
    // host part is cut to 15 characters and left out with its dash when it is empty.
    const auto host = hostName().substr(0, 15);
    if (!host.empty()) m_uniqueName = host + "-";
    m_uniqueName += std::to_string(processId()) + "-";

    if (!(flags & ConBehave_DisableSameAddressArea) && !environmentVariable("EVTSRV_STOP_DIRECT"))
        addCarrierManager(new DirectCarrierManager(this));
    if (!(flags & ConBehave_DisableOtherThread) && !environmentVariable("EVTSRV_STOP_THREAD"))
        addCarrierManager(new ThreadCarrierManager(this));
    if (!(flags & ConBehave_DisableOtherProcess) && !environmentVariable("EVTSRV_STOP_FIFO"))
        addCarrierManager(new MailSlotCarrierManager(this));
    if (!(flags & ConBehave_DisableOverNetwork) && !environmentVariable("EVTSRV_STOP_SOCKET"))
        addCarrierManager(new SocketCarrierManager(this, flags));
    if (!(flags & ConBehave_DisableCgcp) && !environmentVariable("EVTSRV_STOP_CGCP"))
        addCarrierManager(new CgcpCarrierManager(this));
}

EventPortManager::~EventPortManager() {
    // Events still queued are dropped with a message each. They go first because they point to
    // transports that are deleted further down.
    for (; !m_waitReturnQueue.empty(); m_waitReturnQueue.pop_front())
        BSTD::YDebug::dumpError(
            "!!! EventPortManager:~EventPortManager) pid = %d left a wait return stack event.\n", pid());
    for (; !m_suspendQueue.empty(); m_suspendQueue.pop_front())
        BSTD::YDebug::dumpError(
            "!!! EventPortManager:~EventPortManager) pid = %d left a suspend stack event.\n", pid());
    while (!m_ports.empty()) m_ports[0].port->finish();
    // Every transport is closed before the first one is deleted, so a close() that still reaches
    // another transport through this manager finds it alive.
    for (auto* carrierManager : m_carrierManagers) carrierManager->close();
    for (auto* carrierManager : m_carrierManagers) delete carrierManager;
}

// Doesn't delete the transport, which belongs to the caller again. The flag tells a running
// dispatch() that its own transport may be gone.
void EventPortManager::removeCarrierManager(CarrierManager* carrierManager) {
    std::erase(m_carrierManagers, carrierManager);
    m_carrierManagersChanged = true;
}

// Stops at the first transport that accepts the address; the ones behind it aren't asked.
bool EventPortManager::addServerAddress(const char* name, char* address, std::uint16_t port) {
    return std::any_of(m_carrierManagers.begin(), m_carrierManagers.end(),
                       [&](auto* carrierManager) { return carrierManager->addAddress(name, address, port); });
}

// Does nothing when another finder has been set meanwhile, so an old finder that goes away can't
// take out its successor.
void EventPortManager::clearPortFinder(const PortFinder* finder) {
    if (m_portFinder == finder) m_portFinder = nullptr;
}

PortFinder* EventPortManager::getPortFinder(_CarrierKind kind) const {
    return m_portFinder && m_portFinder->getCarrierKind() == kind ? m_portFinder : nullptr;
}

void EventPortManager::addPort(EventPort* port, const char* name) {
    // Only the first entry of a port has further unset. forEachPort() relies on that to reach a
    // port once, however many names it has.
    const bool further =
        std::any_of(m_ports.begin(), m_ports.end(), [&](const auto& p) { return p.port == port; });
    m_ports.push_back({port, name, further, {}});
}

void EventPortManager::removePort(EventPort* port) {
    m_ports.eraseIf([&](const auto& info) { return info.port == port; });
}

void EventPortManager::removeFurtherName(EventPort* port) {
    m_ports.eraseIf([&](const auto& info) { return info.port == port && info.further; });
}

void EventPortManager::registerPortInfo(EventPort* port, Carrier* carrier, const char* name) {
    // Finds the first entry of the port, so carriers gather there and not at the further names. A
    // port that isn't registered is passed over silently.
    const auto found =
        std::find_if(m_ports.begin(), m_ports.end(), [&](const auto& p) { return p.port == port; });
    if (found == m_ports.end()) return;
    found->carriers.emplace_back(carrier, name);
}

// The caller keeps next between calls and gets a carrier from one transport after another. The
// index moves on with each call, and nullptr comes once it has reached the end of the list.
Carrier* EventPortManager::createServerCarrier(CarrierManagerIterator& next, EventPort* port,
                                               const char* name) {
    if (next >= m_carrierManagers.size()) return nullptr;
    auto* carrier = m_carrierManagers[next++]->createCarrier(port, name);
    registerPortInfo(port, carrier, name);
    return carrier;
}

Carrier* EventPortManager::createClientCarrier(EventPort* port, const char* serverName,
                                               const char* clientName, std::uint32_t conBehave) {
    // One process may have several managers, whose clients meet at one station.
    static std::atomic<std::uint32_t> generatedNames = 0;
    // The generated name has to live until createCarrier() below has returned, since only a
    // pointer to its text is passed on. The counter rises only for clients without a name of their
    // own.
    const auto generated = clientName ? std::string() : m_uniqueName + std::to_string(generatedNames++);
    const auto found =
        std::find_if(m_carrierManagers.begin(), m_carrierManagers.end(), [&](auto* carrierManager) {
            return carrierManager->canConnectCarrier(serverName, conBehave);
        });
    if (found == m_carrierManagers.end()) return nullptr;
    auto* carrier = (*found)->createCarrier(port, clientName ? clientName : generated.c_str());
    // Noted under the name of the server and not that of the client, because
    // getServerOrClientPort() looks a client up by the server it uses.
    registerPortInfo(port, carrier, serverName);
    return carrier;
}

void EventPortManager::destroyServerCarrier(EventPort* port, Carrier* carrier) {
    // The carrier leaves the lists before it is deleted, so no entry keeps a pointer to it. The
    // name that counts for the port then falls back to that of the carrier before it, or to the
    // registered name when none is left.
    for (auto& info : m_ports)
        if (info.port == port)
            std::erase_if(info.carriers, [&](const auto& c) { return c.first == carrier; });
    delete carrier;
}

EventPort* EventPortManager::getServerOrClientPort(const char* name, bool (*isWanted)(EventPort*)) const {
    // Only the newest carrier of an entry counts. A port registered as "a" with carriers for "b"
    // and then "c" is found in that entry as "c", not as "a" or "b".
    const auto found = std::find_if(m_ports.begin(), m_ports.end(), [&](const auto& info) {
        return (info.carriers.empty() ? info.name : info.carriers.back().second) == name &&
               (!isWanted || isWanted(info.port));
    });
    return found == m_ports.end() ? nullptr : found->port;
}

template <typename Operation>
void EventPortManager::forEachPort(Operation operation) {
    m_ports.forEach([&](const PortInfo& info) {
        if (!info.further) operation(info.port);
    });
}

void EventPortManager::suspend(EventPort* port) {
    ++m_suspendCount;
    // The port that asks goes on receiving, as do those that don't allow a suspend.
    forEachPort([&](EventPort* other) {
        if (other != port && other->isEnableSuspend()) other->holdReceive();
    });
}

void EventPortManager::resume() {
    // The count stays at 0 when there are more resumes than suspends; without the check it would
    // wrap to 255 and isHold() would stay true.
    if (m_suspendCount > 0) --m_suspendCount;
    bool held = false;
    // Every port is released, even after one has turned out to be still held. Only when none is
    // held any more may the events kept back run.
    forEachPort([&](EventPort* port) {
        port->releaseReceive();
        held = held || port->isHold();
    });
    if (!held) executeSuspendEvent();
}

void EventPortManager::stackSuspendEvent(const MemoryHolder& holder, CarrierManager* carrierManager) {
    m_suspendQueue.push_back({holder, carrierManager});
}

void EventPortManager::stackWaitReturnEvent(const MemoryHolder& holder, CarrierManager* carrierManager) {
    m_waitReturnQueue.push_back({holder, carrierManager});
}

std::uint32_t EventPortManager::executeSuspendEvent() {
    while (!m_suspendQueue.empty()) {
        // A copy, taken out of the queue before it runs. execEvent() may come back here or queue
        // more, and must neither meet the same event again nor leave a reference to a removed
        // element.
        auto event = m_suspendQueue.front();
        m_suspendQueue.pop_front();
        // Not queued again: this loop runs until the queue is empty and would take the same event
        // for ever.
        if (event.carrierManager->execEvent(event.holder) == EvtRes_Suspend)
            BSTD::YDebug::dumpError(
                "!!! EventPortManager:executeSuspendEvent) pid = %d can't execute while suspend.\n", pid());
    }
    return EvtRes_Success;
}

// Runs what the synchronous waits have put aside, in the order of arrival. An event that meets a
// suspended port changes over to the other queue and waits there for resume().
std::uint32_t EventPortManager::executeWaitReturnEvent() {
    while (!m_waitReturnQueue.empty()) {
        auto event = m_waitReturnQueue.front();
        m_waitReturnQueue.pop_front();
        if (event.carrierManager->execEvent(event.holder) == EvtRes_Suspend)
            stackSuspendEvent(event.holder, event.carrierManager);
    }
    return EvtRes_Success;
}

EventPortManager::Wait EventPortManager::collectHandles(void* first) {
    Wait wait;
    // One block for each transport and one more for the two handles of the manager itself, the
    // optional first one and the select event. Three transports give 256 places. The array must
    // not grow later, since preSelect() writes straight into it.
    wait.handles.resize((m_carrierManagers.size() + 1) * MostHandles);
    // Stands at index 0, by which waitWriteAvailable() recognises it.
    if (first) wait.handles[wait.count++] = first;
    for (auto* carrierManager : m_carrierManagers)
        wait.count += carrierManager->preSelect(wait.handles.data() + wait.count);
    startSelect(wait.handles.data(), wait.count);
    return wait;
}

WaitResult EventPortManager::waitFor(Wait& wait, std::optional<int> milliseconds) {
    const auto result = waitForAny({wait.handles.data(), static_cast<std::size_t>(wait.count)}, milliseconds);
    finishSelect(wait.handles.data(), wait.count);
    // The event has done its work when it ends a wait. Left set, it would end each following wait
    // at once.
    if (result.kind == WaitResult::Signalled && wait.handles[result.index] == m_selectEvent.handle())
        m_selectEvent.reset();
    return result;
}

// Answers an empty source when no transport claims the handle, as after exitSelect(). The waiting
// loops then simply go round again.
EventPortManager::Source EventPortManager::findSource(void* signalled) const {
    for (auto* carrierManager : m_carrierManagers)
        if (const auto source = carrierManager->postSelect(signalled); source != CarrierManager::Fd_Void)
            return {carrierManager, source};
    return {};
}

// The time limits the waiting, not the work: once it is over, the loop still goes on as long as a
// wait of 0 ms finds something signalled.
void EventPortManager::receiveEvent(int milliseconds) {
    const auto deadline = Clock::now() + std::chrono::milliseconds(milliseconds);
    for (;;) {
        executeWaitReturnEvent();
        auto wait = collectHandles(nullptr);
        // Other threads can use the services only during this wait. The mutex is recursive and is
        // unlocked once, so a caller that holds it twice would keep them out. The handles are
        // collected before, under the lock.
        m_lock.unlock();
        const auto result = waitFor(wait, millisecondsUntil(deadline));
        m_lock.lock();
        if (result.kind == WaitResult::TimedOut) return;
        if (result.kind == WaitResult::Failed) {
            BSTD::YDebug::dumpError(
                "!!! EventPortManager:receiveEvent) pid = %d WSAWaitForMultipleEvents error = %d.\n", pid(),
                result.error);
            return;
        }
        // Reset under the lock and before the source is looked up, so that from here on it shows
        // only changes made while the events are dispatched.
        m_carrierManagersChanged = false;
        const auto source = findSource(wait.handles[result.index]);
        if (source.carrierManager && !dispatch(source)) return;
    }
}

// Runs all that a source has to read. Answers false when the caller of receiveEvent gets its turn.
bool EventPortManager::dispatch(const Source& source) {
    auto* carrierManager = source.carrierManager;
    int dispatched = 0;
    do {
        executeWaitReturnEvent();
        MemoryHolder event;
        // Nothing to read, or a failure, ends only this source; receiveEvent() waits again.
        if (carrierManager->readEvent(source.source, event) != EvtRes_Success) return true;
        if (carrierManager->execEvent(event) == EvtRes_Suspend) stackSuspendEvent(event, carrierManager);
        // Keeps a busy source from holding the caller for ever. The count is compared before it
        // rises, so with a limit of 5000 the run ends after event 5002.
        if (dispatched++ > m_dispatchEventCount) {
            BSTD::YDebug::dumpError("EventPortManager::receiveEvent) pid = %d read events over %d.\n", pid(),
                                    m_dispatchEventCount);
            return false;
        }
        if (m_receiveIntermittent) return false;
        // The event may have removed this very transport, so the pointer must not be used for the
        // loop condition below.
        if (m_carrierManagersChanged) return true;
    } while (carrierManager->canReadMultipleEvent());
    return true;
}

std::uint8_t EventPortManager::openQuestion(const CarrierManager* carrierManager, std::uint32_t line) {
    // Numbers go round from 255 to 1. 0 is left out because it means "without a number", and
    // numbers still open are skipped so that a late answer can't be taken for that to a newer
    // question.
    do ++m_lastQuestion;
    while (m_lastQuestion == 0 || findQuestion(m_lastQuestion));
    m_questions.push_back({m_lastQuestion, carrierManager, line});
    return m_lastQuestion;
}

void EventPortManager::closeQuestion(std::uint8_t question) {
    std::erase_if(m_questions, [&](const auto& open) { return open.number == question; });
}

EventPortManager::Question* EventPortManager::findQuestion(std::uint8_t number) {
    const auto found = std::find_if(m_questions.begin(), m_questions.end(),
                                    [&](const auto& open) { return open.number == number; });
    return found == m_questions.end() ? nullptr : &*found;
}

std::uint8_t EventPortManager::findQuestion(const CarrierManager* carrierManager, std::uint32_t line,
                                            std::uint8_t number) const {
    // Searches from the back, where the innermost question stands, so number 0 gives the question
    // asked last on this line.
    const auto found = std::find_if(m_questions.rbegin(), m_questions.rend(), [&](const auto& open) {
        return open.carrierManager == carrierManager && open.line == line &&
               (number == 0 || open.number == number);
    });
    return found == m_questions.rend() ? 0 : found->number;
}

bool EventPortManager::keepAnswer(const MemoryHolder& event) {
    // Only replies can be answers. A reply with number 0 matches nothing, as openQuestion()
    // doesn't give that number out, and stays with the caller.
    auto* asked = CarrierManager::readHeader(event).command == CarrierCommand_Return
                      ? findQuestion(event.getQuestion())
                      : nullptr;
    if (asked) asked->answer = event;
    return asked;
}

void EventPortManager::endQuestions(const CarrierManager* carrierManager, std::uint32_t line,
                                    std::uint32_t result) {
    for (auto& open : m_questions) {
        // Answers that have already arrived are kept; only those still waited for are replaced.
        if (open.carrierManager != carrierManager || open.line != line || open.answer) continue;
        open.answer.emplace();
        CarrierManager::event_header_t header{};
        // waitReturnEvent() returns the event type of the answer as its result, so the waiting
        // sender gets this code just as if the peer had replied with it.
        header.eventType = result;
        CarrierManager::writeHeader(*open.answer, header);
    }
}

// Unlike receiveEvent() it keeps the lock while it waits. A negative m_syncTimeOut waits without
// end.
std::uint32_t EventPortManager::waitReturnEvent(MemoryHolder& reply, std::uint8_t question) {
    std::uint32_t result = EvtRes_UnknownError;
    const auto deadline = Clock::now() + std::chrono::milliseconds(m_syncTimeOut);
    for (;;) {
        // Looked up anew on each turn, since a question asked by an event that ran below may have
        // read this answer and kept it, and m_questions may have moved its elements.
        if (const auto* asked = findQuestion(question); asked && asked->answer) {
            reply = *asked->answer;
            return CarrierManager::readHeader(reply).eventType;
        }
        auto wait = collectHandles(nullptr);
        const auto waited =
            waitFor(wait, m_syncTimeOut < 0 ? std::nullopt : std::optional(millisecondsUntil(deadline)));
        if (waited.kind == WaitResult::TimedOut) return EvtRes_TimeOut;
        if (waited.kind == WaitResult::Failed) {
            BSTD::YDebug::dumpError(
                "!!! EventPortManager:waitReturnEvent) pid = %d WSAWaitForMultipleEvents error = %d.\n",
                pid(), waited.error);
            return result;
        }
        const auto [carrierManager, source] = findSource(wait.handles[waited.index]);
        if (!carrierManager) continue;
        do {
            MemoryHolder event;
            const auto read = carrierManager->readEvent(source, event);
            if (read != EvtRes_Success) {
                // Remembered for the case that the next wait fails; until then the loop goes on
                // waiting for the reply.
                result = read;
                break;
            }
            const auto header = CarrierManager::readHeader(event);
            if (header.command == CarrierCommand_Return) {
                // A reply that belongs to no open question is taken as the one waited for. This is
                // how transports without numbers get their answer.
                if (!keepAnswer(event)) {
                    reply = event;
                    return header.eventType;
                }
                // Leaves the reading loop, and the check at the top hands the kept answer out. An
                // answer to another question stays with that question and reading goes on.
                if (event.getQuestion() == question) break;
                continue;
            }
            const auto answer = carrierManager->execEventInSync(header.command, event);
            // An event that can't run inside this wait is run by the next
            // executeWaitReturnEvent().
            if (answer == EvtRes_Delay || answer == EvtRes_Suspend)
                stackWaitReturnEvent(event, carrierManager);
        } while (carrierManager->canReadMultipleEvent());
    }
}

// Runs no events, so a sender in the middle of its work isn't entered again through one. Reading
// them is still needed: two peers that both wait to write would otherwise block each other.
std::uint32_t EventPortManager::waitWriteAvailable(void* handle, std::optional<int> milliseconds) {
    std::uint32_t result = EvtRes_Success;
    const auto deadline = Clock::now() + std::chrono::milliseconds(milliseconds.value_or(0));
    for (;;) {
        auto wait = collectHandles(handle);
        const auto waited =
            waitFor(wait, milliseconds ? std::optional(millisecondsUntil(deadline)) : std::nullopt);
        if (waited.kind == WaitResult::Failed) {
            BSTD::YDebug::dumpError(
                "!!! EventPortManager:waitWriteAvailable) pid = %d WSAWaitForMultipleEvents error = %d.\n",
                pid(), waited.error);
            return result;
        }
        if (waited.kind == WaitResult::Signalled && waited.index == 0) {
            BSTD::YDebug::dumpError("!!! EventPortManager::waitWriteAvailable) pid = %d write ok!\n", pid());
            return result;
        }
        if (waited.kind == WaitResult::TimedOut) {
            if (milliseconds) return EvtRes_TimeOut;
            continue;
        }
        const auto [carrierManager, source] = findSource(wait.handles[waited.index]);
        if (!carrierManager) continue;
        do {
            MemoryHolder event;
            const auto read = carrierManager->readEvent(source, event);
            if (read != EvtRes_Success) {
                // The code of a failed read is what the caller gets in the end, even when the
                // handle is signalled later. EvtRes_DoNothing is no failure and changes nothing.
                if (read != EvtRes_DoNothing) result = read;
                break;
            }
            // Answers go to their questions at once, because a waitReturnEvent() further out looks
            // for them there and not in the queue.
            if (!keepAnswer(event)) stackWaitReturnEvent(event, carrierManager);
        } while (carrierManager->canReadMultipleEvent());
    }
}

void EventPortManager::startSelect(void** handles, int& count) {
    // Stands behind all other handles, so index 0 stays with the first one.
    handles[count++] = m_selectEvent.handle();
    m_inSelect = true;
}

void EventPortManager::finishSelect(void**, int) {
    m_inSelect = false;
}

// The event stays set until a wait takes it, so a call between two waits ends the next one at
// once.
void EventPortManager::exitSelect() {
    if (!m_selectEvent.set())
        BSTD::YDebug::dumpError("EventPortManager::exitSelect) pid = %d SetEvent error = %d.\n", pid(),
                                errno);
}

void EventPortManager::cancelSelect() {
    if (m_inSelect) exitSelect();
}

void EventPortManager::finishActiveTerm(int elapsed) {
    // Goes by index and reads the size on each turn, because flush() may change the list and an
    // iterator wouldn't survive that.
    for (std::size_t i = 0; i < m_carrierManagers.size(); ++i) m_carrierManagers[i]->flush(elapsed);
    forEachPort([&](EventPort* port) { port->finishActiveTerm(elapsed); });
}

} // namespace EvtSrv
