/*
 * Carries events between managers in different threads of the process by putting a copy into the
 * receiver's queue. A process-wide registry gives each manager a line number, and its one lock
 * also guards the queues and public names. A sender looks up a line by server name, then write()
 * queues the event and wakes the receiver at once, or leaves that to flush(). The receiver waits
 * on its wake event through preSelect() and postSelect(), and readEvent() takes events out on its
 * own thread.
 */
#include "syssrv/evtsrv/threadcarrier.h"

#include "base/ydebug.h"
#include "syssrv/evtsrv/behave.h"
#include "syssrv/evtsrv/memoryholder.h"

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <mutex>
#include <thread>
#include <utility>

namespace EvtSrv {

namespace {

// A threshold, not a capacity: an event beyond it is still queued, but its sender is held up.
constexpr std::size_t FullQueue = 10000;

} // namespace

// All managers of the process, the oldest first, by the line that leads to them.
struct ThreadCarrierManager::Registry {
    // The caller holds the lock and keeps it while using the pointer, since a manager leaves the
    // map under the same lock.
    ThreadCarrierManager* find(std::uint32_t line) const {
        const auto found = managers.find(line);
        return found == managers.end() ? nullptr : found->second;
    }
    std::uint32_t findServer(const std::string& name) const {
        for (const auto& [line, manager] : managers)
            if (std::find(manager->m_publicNames.begin(), manager->m_publicNames.end(), name) !=
                manager->m_publicNames.end())
                return line;
        return NoLine;
    }
    // Takes the lock itself, unlike the two searches, so it must not be called with the lock held.
    // Lines only count up, so a departed manager's line isn't passed on to the next one.
    std::uint32_t add(ThreadCarrierManager* manager) {
        const std::lock_guard guard(lock);
        managers.emplace(++lastLine, manager);
        return lastLine;
    }

    std::mutex lock;
    std::map<std::uint32_t, ThreadCarrierManager*> managers;
    std::uint32_t lastLine = NoLine;
};

ThreadCarrierManager::Registry& ThreadCarrierManager::registry() {
    static Registry registry;
    return registry;
}

ThreadCarrierManager::ThreadCarrierManager(EventPortManager* manager)
    : PeerCarrierManager(manager), m_line(registry().add(this)) {}

ThreadCarrierManager::~ThreadCarrierManager() {
    // A write in progress finishes first; later ones no longer find the line. The queue is still
    // alive here, as members go after this body.
    const std::lock_guard guard(registry().lock);
    registry().managers.erase(m_line);
}

std::uint32_t ThreadCarrierManager::openLine(const char* serverName, std::uint32_t) {
    const std::lock_guard guard(registry().lock);
    return registry().findServer(serverName);
}

bool ThreadCarrierManager::canConnectCarrier(const char* serverName, std::uint32_t conBehave) {
    return !(conBehave & ConBehave_DisableOtherThread) && openLine(serverName, conBehave) != NoLine;
}

bool ThreadCarrierManager::isOpen(std::uint32_t line) const {
    const std::lock_guard guard(registry().lock);
    return registry().find(line);
}

std::uint32_t ThreadCarrierManager::publish(PeerCarrier& carrier) {
    const std::string name = carrier.getCarrierName();
    if (auto* earlier = findServer(name)) {
        hide(*earlier);
        BSTD::YDebug::dumpError("ThreadCarrierManager::already public [ %s ].\n", name.c_str());
        return EvtRes_AlreadyPublic;
    }
    // Other threads search the names in openLine(). If two managers publish the same name, the
    // search gives the older one, which has the lower line.
    const std::lock_guard guard(registry().lock);
    m_publicNames.push_back(name);
    return EvtRes_Success;
}

std::uint32_t ThreadCarrierManager::withdraw(PeerCarrier& carrier) {
    const std::string name = carrier.getCarrierName();
    if (findServer(name) != &carrier) {
        BSTD::YDebug::dumpError("ThreadCarrierManager::already local [ %s ].\n", name.c_str());
        return EvtRes_AlreadyLocal;
    }
    const std::lock_guard guard(registry().lock);
    std::erase(m_publicNames, name);
    return EvtRes_Success;
}

std::uint32_t ThreadCarrierManager::write(std::uint32_t line, const event_header_t& header,
                                          const MemoryHolder& event, bool canDelay) {
    // The receiver reads on another thread, after this call has returned, so it gets a holder of
    // its own.
    std::unique_ptr<MemoryHolder> copy(event.duplicate());
    auto sent = header;
    // The size field carries the sender's line, which readEvent() takes from there for admit().
    sent.dataSize = m_line;
    writeHeader(*copy, sent);
    std::size_t waiting;
    {
        // Search, push and wake share one lock, so the receiver can't be destroyed between them.
        const std::lock_guard guard(registry().lock);
        auto* receiver = registry().find(line);
        if (!receiver) return portError();
        receiver->m_queue.push_back(std::move(copy));
        waiting = receiver->m_queue.size();
        // An urgent event clears the mark of earlier delayed ones, because its wake makes the
        // receiver read them too.
        m_delayed[line] = canDelay;
        if (!canDelay) receiver->wake();
    }
    // Outside the lock, so that the receiver can empty its queue during the sleep. With 10000
    // waiting nothing happens; the event that makes it 10001 costs its sender 100 ms and still
    // counts as sent.
    if (waiting > FullQueue) {
        const auto [from, to] = namesOfEnds(line, header);
        BSTD::YDebug::dumpError(
            "ThreadCarrierManager::sendEvent:: write buffer full / count = %d [ %s -> %s ].\n",
            static_cast<int>(waiting), from.c_str(), to.c_str());
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
    return EvtRes_Success;
}

void ThreadCarrierManager::wake() {
    if (!m_wakeEvent.set())
        BSTD::YDebug::dumpError("!!! ThreadCarrierManager::exitSelect:: SetEvent error = %d.\n", errno);
}

void ThreadCarrierManager::flush(int) {
    const std::lock_guard guard(registry().lock);
    // The marks are taken out as a whole, so each leads to one wake at most. Lines that have
    // closed are passed over.
    for (const auto& [line, delayed] : std::exchange(m_delayed, {}))
        if (auto* receiver = delayed ? registry().find(line) : nullptr) receiver->wake();
}

int ThreadCarrierManager::preSelect(void** handles) {
    handles[0] = m_wakeEvent.handle();
    return 1;
}

std::uint32_t ThreadCarrierManager::postSelect(void* signalledHandle) {
    return signalledHandle == m_wakeEvent.handle() ? Fd_NotVoid : Fd_Void;
}

std::uint32_t ThreadCarrierManager::readEvent(std::uint32_t, MemoryHolder& holder) {
    for (;;) {
        std::unique_ptr<MemoryHolder> event;
        {
            const std::lock_guard guard(registry().lock);
            if (m_queue.empty()) {
                // Reset under the lock that writers hold to push and wake. Done after unlocking,
                // it could wipe out the signal for an event just queued, which would then lie
                // unread.
                m_wakeEvent.reset();
                return EvtRes_DoNothing;
            }
            event = std::move(m_queue.front());
            m_queue.pop_front();
        }
        holder = *event;
        event.reset();
        // An event that isn't admitted is dropped and the next one is tried. The lock is free
        // during this.
        if (admit(holder, readHeader(holder).dataSize)) return EvtRes_Success;
    }
}

} // namespace EvtSrv
