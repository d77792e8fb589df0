#pragma once

#include "syssrv/evtsrv/behave.h"
#include "syssrv/evtsrv/carrier.h"
#include "syssrv/evtsrv/memoryholder.h"
#include "syssrv/evtsrv/steadylist.h"

#include <cstdint>

namespace EvtSrv {

class EventPortManager;

// "No such port".
inline constexpr std::uint32_t EvtPortIndex_Max = 0xFFFFFFFF;

// A client that connects under this name hears of all that its server does.
inline constexpr const char* DebugPortName = "DebugPort";

inline constexpr std::uint32_t EvtTyp_Debug_RegisteredPort = 0;
inline constexpr std::uint32_t EvtTyp_Debug_UnregisteredPort = 1;
inline constexpr std::uint32_t EvtTyp_Debug_ConnectedPort = 2;
inline constexpr std::uint32_t EvtTyp_Debug_DisconnectedPort = 3;
inline constexpr std::uint32_t EvtTyp_Debug_DisconnectedClientPort = 4;
inline constexpr std::uint32_t EvtTyp_Debug_PortReturn = 10;
inline constexpr std::uint32_t EvtTyp_Debug_SendRegisteredPort = 30;
inline constexpr std::uint32_t EvtTyp_Debug_SendRegisteredPortResult = 31;
inline constexpr std::uint32_t EvtTyp_Debug_SendRegisteredPortReturn = 34;
inline constexpr std::uint32_t EvtTyp_Debug_SendRegisteredPortReturnResult = 35;
inline constexpr std::uint32_t EvtTyp_Debug_SendConnectedPort = 40;
inline constexpr std::uint32_t EvtTyp_Debug_SendConnectedPortResult = 41;
inline constexpr std::uint32_t EvtTyp_Debug_Receive = 50;
inline constexpr std::uint32_t EvtTyp_Debug_ReceiveResult = 51;
inline constexpr std::uint32_t EvtTyp_Debug_Hold = 60;
inline constexpr std::uint32_t EvtTyp_Debug_Activate = 61;

// What a transport does with a connection or disconnection that arrives while it waits for a reply.
enum _ExecuteLimit : std::uint32_t {
    ExecuteLimit_Execute = 0,
    ExecuteLimit_Refuse = 1,
    ExecuteLimit_Defer = 2,
};

// A named endpoint that exchanges typed events with other ports: a server under a public name, a client of
// other servers, or both. What an event type means is up to the receiving port's class.
//
// A null holder stands for an empty event; an event without reply holder is asynchronous. With the transport
// within one process, a send runs the receiver on the sender's thread and returns with the reply written. A
// receiver may disconnect, withdraw or destroy other ports meanwhile.
class SONORAK_TARNSYSSRV_EXPORT EventPort {
public:
    explicit EventPort(EventPortManager* manager);
    EventPort(const EventPort&) = delete;
    EventPort& operator=(const EventPort&) = delete;
    virtual ~EventPort();

    // Without a name, getServerPortName() is used. Repeats failed attempts as the manager's settings say.
    virtual std::uint32_t connect(const char* serverName, const char* clientName, MemoryHolder* holder,
                                  MemoryHolder* reply, std::uint32_t conBehave);
    // Without a name, from every server.
    virtual std::uint32_t disconnect(const char* serverName, MemoryHolder* holder);
    virtual _ExecuteLimit getConnectionLimitInSync() { return ExecuteLimit_Refuse; }
    virtual _ExecuteLimit getDisconnectionLimitInSync() { return ExecuteLimit_Defer; }
    virtual const char* getServerPortName() { return ""; }
    virtual std::uint32_t receive(const char* sender, std::uint32_t eventType, MemoryHolder* holder,
                                  MemoryHolder* reply, std::uint32_t evtBehave);
    virtual std::uint32_t receiveMain(const char* sender, std::uint32_t eventType, MemoryHolder* holder,
                                      MemoryHolder* reply);
    // EvtRes_DenyConnect refuses the client.
    virtual std::uint32_t receiveConnection(const char* clientName, MemoryHolder* holder,
                                            MemoryHolder* reply);
    virtual void receiveDisconnection(const char* clientName, MemoryHolder* holder);
    virtual void notifyConnectCarrierKind(_CarrierKind kind) {}
    // The client's carrier is destroyed right after.
    virtual void notifyDisconnectionFromServer(const char* serverName, MemoryHolder* holder);
    virtual void finishActiveTerm(int elapsed) {}

    // Leaves every server, withdraws the public name and forgets the manager. Only the destructor may follow.
    void finish();

    std::uint32_t makePublic(const char* name, MemoryHolder* holder);
    std::uint32_t makeLocal(MemoryHolder* holder);
    std::uint32_t disconnectClient(const char* clientName, MemoryHolder* holder);

    // To one client, or to all of them: then the last failure is the answer.
    std::uint32_t sendClientPort(std::uint32_t clientIndex, std::uint32_t eventType, MemoryHolder* holder,
                                 MemoryHolder* reply, std::uint32_t evtBehave);
    std::uint32_t sendClientPort(std::uint32_t eventType, MemoryHolder* holder, MemoryHolder* reply,
                                 std::uint32_t evtBehave);
    // The late answer to a client whose event was answered EvtRes_DiscardReturn.
    std::uint32_t sendClientPortReturn(std::uint32_t clientIndex, std::uint32_t result, MemoryHolder* reply);
    // To one server, or to all of them: then the last server's answer is the answer.
    std::uint32_t sendServerPort(std::uint32_t serverIndex, std::uint32_t eventType, MemoryHolder* holder,
                                 MemoryHolder* reply, std::uint32_t evtBehave);
    std::uint32_t sendServerPort(std::uint32_t eventType, MemoryHolder* holder, MemoryHolder* reply,
                                 std::uint32_t evtBehave);
    void flush(int elapsed);

    const char* getPortName() const;
    std::uint32_t getClientPortsSum() const;
    std::uint32_t getServerPortsSum() const;
    const char* getClientPortName(std::uint32_t index) const;
    const char* getServerPortName(std::uint32_t index) const;
    std::uint32_t getClientPortIndex(const char* name) const;
    std::uint32_t getServerPortIndex(const char* name) const;

    // A held port takes no events: asynchronous ones wait until the manager resumes, synchronous ones are
    // tried again by their sender.
    std::uint32_t holdReceive();
    std::uint32_t releaseReceive();
    bool isHold() const { return m_holdCount > 0; }
    void enableSuspend() { m_suspendEnabled = true; }
    void disableSuspend() { m_suspendEnabled = false; }
    bool isEnableSuspend() const { return m_suspendEnabled; }
    void suspendOther();
    void resume();

    void receiveDebugConnection();
    void receiveDebugDisconnection();
    void sendDebugPort(std::uint32_t type, MemoryHolder* holder);
    void sendDebugInfo(std::uint32_t type, std::uint32_t index, std::uint32_t eventType, const char* text,
                       std::uint32_t evtBehave, std::uint32_t result, MemoryHolder* reply);

    EventPortManager* getEventPortManager() const { return m_manager; }
    Carrier* getCarrier(std::uint32_t index) const {
        return index < m_carriers.size() ? m_carriers[index] : nullptr;
    }
    std::uint32_t getCarriersSum() const { return static_cast<std::uint32_t>(m_carriers.size()); }
    void addCarrier(Carrier* carrier) { m_carriers.push_back(carrier); }
    void removeCarrier(Carrier* carrier);
    void destroyClientCarrier(Carrier* carrier);

private:
    // A server, or a client as its server carrier numbers it.
    struct Receiver {
        Carrier* carrier = nullptr;
        std::uint32_t index = 0;
    };

    Receiver findClient(std::uint32_t index) const;
    Carrier* findServer(const char* name) const;
    Carrier* findServer(std::uint32_t index) const;
    std::uint32_t sendTo(Receiver receiver, std::uint32_t eventType, MemoryHolder* holder,
                         MemoryHolder* reply, std::uint32_t evtBehave);
    std::uint32_t countDebugListeners() const;
    void reportConnection(std::uint32_t type, const char* name, _CarrierKind kind);

    EventPortManager* m_manager;
    SteadyList<Carrier*> m_carriers; // the manager destroys them
    bool m_suspendEnabled = true;
    std::uint8_t m_holdCount = 0;
    std::int8_t m_debugListeners = 0;
};

} // namespace EvtSrv
