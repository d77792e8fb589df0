#pragma once

#include "platform/waitevent.h"
#include "syssrv/evtsrv/behave.h"
#include "syssrv/evtsrv/carrier.h"
#include "syssrv/evtsrv/memoryholder.h"
#include "syssrv/evtsrv/steadylist.h"

#include <atomic>
#include <cstdint>
#include <deque>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

namespace EvtSrv {

class EventPort;

// Finds the ports of other processes for one transport.
class SONORAK_TARNSYSSRV_EXPORT PortFinder {
public:
    virtual ~PortFinder() = default;
    virtual _CarrierKind getCarrierKind() const = 0;
    virtual bool canFind(const char* name) { return false; }
    virtual bool findAddress(const char* name, std::string& address, std::uint16_t& port) { return false; }
    virtual void registerPort(const char* name, std::uint16_t port) {}
    virtual void unregisterPort(const char* name, std::uint16_t port) {}
};

// The hub of the event services of one process: owns the transports, knows every port and its carriers, and
// keeps events that could not be delivered yet.
//
// lock() and unlock() serialise the threads that use the services. Only receiveEvent() leaves the lock by
// itself, while it waits.
class SONORAK_TARNSYSSRV_EXPORT EventPortManager {
public:
    using CarrierManagers = std::vector<CarrierManager*>;
    // The next transport; a transport that is added or removed meanwhile doesn't disturb it.
    using CarrierManagerIterator = std::size_t;

    explicit EventPortManager(std::uint32_t flags = ConBehave_Default);
    EventPortManager(const EventPortManager&) = delete;
    EventPortManager& operator=(const EventPortManager&) = delete;
    ~EventPortManager();

    int getConnectRetryTimes() const { return m_connectRetryTimes; }
    int getConnectRetrySleepTime() const { return m_connectRetrySleepTime; }
    int getSendSyncRetryTimes() const { return m_sendSyncRetryTimes; }
    void setUniqueName(const std::string& name) { m_uniqueName = name; }
    void addUniqueName(const std::string& text) { m_uniqueName += text; }
    void lock() { m_lock.lock(); }
    void unlock() { m_lock.unlock(); }
    void setReceiveIntermittent(bool intermittent) { m_receiveIntermittent = intermittent; }
    bool isReceiveIntermittent() const { return m_receiveIntermittent; }
    bool isHold() const { return m_suspendCount > 0; }

    // Takes the transport over; removing it gives it back.
    void addCarrierManager(CarrierManager* carrierManager) { m_carrierManagers.push_back(carrierManager); }
    void removeCarrierManager(CarrierManager* carrierManager);
    std::uint32_t getCarrierManagerSum() const {
        return static_cast<std::uint32_t>(m_carrierManagers.size());
    }
    CarrierManagerIterator beginCarrierManagerIterator() const { return 0; }
    bool addServerAddress(const char* name, char* address, std::uint16_t port);
    void setPortFinder(PortFinder* finder) { m_portFinder = finder; }
    void clearPortFinder(const PortFinder* finder);
    PortFinder* getPortFinder(_CarrierKind kind) const;

    // A port may be registered again under a further name; removePort takes out all that it has.
    void addPort(EventPort* port, const char* name);
    void removePort(EventPort* port);
    void removeFurtherName(EventPort* port);
    void registerPortInfo(EventPort* port, Carrier* carrier, const char* name);
    Carrier* createServerCarrier(CarrierManagerIterator& next, EventPort* port, const char* name);
    Carrier* createClientCarrier(EventPort* port, const char* serverName, const char* clientName,
                                 std::uint32_t conBehave);
    void destroyServerCarrier(EventPort* port, Carrier* carrier);
    void destroyClientCarrier(EventPort* port, Carrier* carrier) { destroyServerCarrier(port, carrier); }
    // The first port that serves this name, or used a server of this name last, and is of the wanted kind.
    EventPort* getServerOrClientPort(const char* name, bool (*isWanted)(EventPort*) = nullptr) const;

    // Holds every other port that allows it, until each suspend has been taken back.
    void suspend(EventPort* port);
    void resume();
    void stackSuspendEvent(const MemoryHolder& holder, CarrierManager* carrierManager);
    void stackWaitReturnEvent(const MemoryHolder& holder, CarrierManager* carrierManager);
    std::uint32_t executeSuspendEvent();
    std::uint32_t executeWaitReturnEvent();

    // Runs the events that arrive within this time. The caller holds the lock.
    void receiveEvent(int milliseconds);
    // Waits for the reply to a synchronous event and runs what arrives before it. Where a transport numbers
    // its questions, only the answer with this number counts, and those to questions around this one are
    // kept.
    std::uint32_t waitReturnEvent(MemoryHolder& reply, std::uint8_t question = 0);
    // A question is open from before it is sent until its answer is there, or nobody waits for it any more.
    std::uint8_t openQuestion(const CarrierManager* carrierManager, std::uint32_t line);
    void closeQuestion(std::uint8_t question);
    // The open question on this line that an answer with this number belongs to, 0 when there is none. An
    // answer without a number belongs to the last one.
    std::uint8_t findQuestion(const CarrierManager* carrierManager, std::uint32_t line,
                              std::uint8_t number) const;
    // Answers every question that is open on a line which has ended.
    void endQuestions(const CarrierManager* carrierManager, std::uint32_t line, std::uint32_t result);
    // Waits until the handle is signalled because something can be written, and queues what arrives before.
    std::uint32_t waitWriteAvailable(void* handle, std::optional<int> milliseconds = std::nullopt);
    void startSelect(void** handles, int& count);
    void finishSelect(void** handles, int count);
    // End a wait early: always, or only while there is one.
    void exitSelect();
    void cancelSelect();
    void finishActiveTerm(int elapsed);
    void preSendEvent(bool synchronous) {}
    void postSendEvent(bool synchronous) {}

private:
    struct QueuedEvent {
        MemoryHolder holder;
        CarrierManager* carrierManager;
    };
    struct Question {
        std::uint8_t number;
        const CarrierManager* carrierManager;
        std::uint32_t line;
        std::optional<MemoryHolder> answer = {};
    };
    struct PortInfo {
        EventPort* port;
        std::string name; // counts while there is no carrier
        bool further;     // an additional name of a port that stands in the list already
        std::vector<std::pair<Carrier*, std::string>> carriers; // with the names that they serve or use
    };
    // Where events can come from, and the select event behind them.
    struct Wait {
        std::vector<void*> handles;
        int count = 0;
    };
    struct Source {
        CarrierManager* carrierManager = nullptr;
        std::uint32_t source = CarrierManager::Fd_Void;
    };

    Question* findQuestion(std::uint8_t number);
    // Answers false when the event is no answer to an open question.
    bool keepAnswer(const MemoryHolder& event);
    Wait collectHandles(void* first);
    WaitResult waitFor(Wait& wait, std::optional<int> milliseconds);
    Source findSource(void* signalled) const;
    bool dispatch(const Source& source);
    template <typename Operation>
    void forEachPort(Operation operation);

    std::deque<QueuedEvent> m_waitReturnQueue;
    std::deque<QueuedEvent> m_suspendQueue;
    std::vector<Question> m_questions; // the innermost last
    std::uint8_t m_lastQuestion = 0;
    std::atomic<bool> m_inSelect = false;
    WaitEvent m_selectEvent;
    std::recursive_mutex m_lock;
    int m_connectRetryTimes;
    int m_connectRetrySleepTime;
    int m_sendSyncRetryTimes;
    int m_syncTimeOut;
    int m_dispatchEventCount;
    std::string m_uniqueName;
    CarrierManagers m_carrierManagers;
    bool m_carrierManagersChanged = false;
    SteadyList<PortInfo> m_ports; // in the order of their registration
    std::uint8_t m_suspendCount = 0;
    bool m_receiveIntermittent = false;
    PortFinder* m_portFinder = nullptr;
};

} // namespace EvtSrv
