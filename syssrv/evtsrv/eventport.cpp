/*
 * Implements the endpoint that owns no transport itself but drives a list of carriers: server
 * carriers, each with its registered clients, and client carriers, each with one server. Calls go
 * out through sendTo, and the carriers bring events in through receive, which decides by the hold
 * count whether receiveMain runs. Client and server indexes run across the whole list and are
 * translated to a carrier by findClient and findServer. Carriers are created and destroyed by the
 * port manager, so finish must run while it is still known. With debug listeners attached, sends,
 * receipts and changes of connection are reported to them as further events.
 */
#include "syssrv/evtsrv/eventport.h"

#include "base/ydebug.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <algorithm>
#include <chrono>
#include <cstring>
#include <optional>
#include <thread>
#include <vector>

namespace EvtSrv {

namespace {

// The caller's holder, or an empty one where the caller passed none.
class HolderOrEmpty {
public:
    // The empty holder is built while m_holder is initialised, so m_empty must stay declared
    // before m_holder.
    explicit HolderOrEmpty(MemoryHolder* holder) : m_holder(holder ? holder : &m_empty.emplace()) {}
    operator MemoryHolder*() const { return m_holder; }

private:
    std::optional<MemoryHolder> m_empty;
    MemoryHolder* m_holder;
};

void pause(int milliseconds) {
    std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
}

// Tells the two kinds of carrier in m_carriers apart by whether they name a server. A carrier that
// is not connected counts as a server carrier, which is why connect adds its carrier only after
// success.
bool isClientCarrier(const Carrier* carrier) {
    return *carrier->getConnectedCarrierName() != '\0';
}

} // namespace

EventPort::EventPort(EventPortManager* manager) : m_manager(manager) {
    manager->addPort(this, "");
}

EventPort::~EventPort() {
    // The derived part is gone at this point, so finish reaches this class's own disconnect. A
    // port whose override has to run must call finish earlier; the second call then does nothing.
    EventPort::finish();
}

void EventPort::finish() {
    if (!m_manager) return;
    disconnect(nullptr, nullptr);
    makeLocal(nullptr);
    m_manager->removePort(this);
    // Cleared last, because disconnect and makeLocal destroy their carriers through the manager.
    // The null also marks the port as finished.
    m_manager = nullptr;
}

std::uint32_t EventPort::connect(const char* serverName, const char* clientName, MemoryHolder* holder,
                                 MemoryHolder* reply, std::uint32_t conBehave) {
    if (!m_manager) return EvtRes_DoNothing;
    if (!serverName) serverName = getServerPortName();
    if (!*serverName) return EvtRes_InvalidName;
    // A port holds at most one connection per server name, since disconnect and getServerPortIndex
    // tell servers apart by name alone.
    if (findServer(serverName)) {
        BSTD::YDebug::dumpError("EventPort::connect:: already connected to [%s].\n", serverName);
        return EvtRes_AlreadyConnected;
    }

    const int mostAttempts = m_manager->getConnectRetryTimes();
    // One count serves both loops below. With three attempts allowed and two spent on getting a
    // carrier, a first failed carrier->connect is already the last. One attempt is made even if
    // the setting is 0.
    int attempt = 1;
    Carrier* carrier = nullptr;
    while (!(carrier = m_manager->createClientCarrier(this, serverName, clientName, conBehave))) {
        pause(m_manager->getConnectRetrySleepTime());
        if (attempt++ < mostAttempts) continue;
        BSTD::YDebug::dumpError("EventPort::connect:: can't get a server from [%s] to [%s].\n",
                                clientName ? clientName : "", serverName);
        return EvtRes_CanNotConnect;
    }
    notifyConnectCarrierKind(carrier->getCarrierKind());

    const HolderOrEmpty event(holder);
    const HolderOrEmpty answer(reply);
    std::uint32_t result;
    // A refusal by the server is repeated just like a missing server, so receiveConnection may run
    // several times for one connect.
    while ((result = carrier->connect(serverName, event, answer, conBehave)) != EvtRes_Success) {
        if (attempt++ < mostAttempts) {
            pause(m_manager->getConnectRetrySleepTime());
            continue;
        }
        BSTD::YDebug::dumpError("EventPort::connect:: can't connect to [%s] - %s(%d).\n", serverName,
                                cvn_get_result_message(result), static_cast<int>(result));
        // Goes to the manager directly, since the port's own destroyClientCarrier ignores a
        // carrier that is not yet in m_carriers.
        m_manager->destroyClientCarrier(this, carrier);
        return result;
    }
    m_carriers.push_back(carrier);
    if (m_debugListeners > 0)
        reportConnection(EvtTyp_Debug_ConnectedPort, serverName, findServer(serverName)->getCarrierKind());
    return EvtRes_Success;
}

std::uint32_t EventPort::disconnect(const char* serverName, MemoryHolder* holder) {
    const HolderOrEmpty event(holder);
    std::uint32_t result = EvtRes_Success;
    // A null name matches any server, so the loop goes on until none is left. It searches afresh
    // each time because the calls inside may change the list.
    while (auto* carrier = findServer(serverName)) {
        if (m_debugListeners > 0)
            reportConnection(EvtTyp_Debug_DisconnectedPort, carrier->getConnectedCarrierName(),
                             carrier->getCarrierKind());
        for (int call = 1;; ++call) {
            const auto answer = carrier->disconnect(event);
            if (answer == EvtRes_Success) break;
            result = answer;
            if (call >= m_manager->getConnectRetryTimes()) break;
            pause(m_manager->getConnectRetrySleepTime());
        }
        // The carrier goes even when the server could not be told; otherwise the search would find
        // it again without end. It may also be gone already, which destroyClientCarrier notices.
        destroyClientCarrier(carrier);
        if (serverName) break;
    }
    return result;
}

std::uint32_t EventPort::makePublic(const char* name, MemoryHolder* holder) {
    if (!m_manager) return EvtRes_DoNothing;
    if (!name) name = getServerPortName();
    if (!*name) return EvtRes_InvalidName;
    const HolderOrEmpty event(holder);
    std::uint32_t result = EvtRes_Success;
    auto next = m_manager->beginCarrierManagerIterator();
    // Yields one carrier after another, as the iterator moves through the carrier managers, and
    // null at the end. The same name thus becomes public on several transports.
    while (auto* carrier = m_manager->createServerCarrier(next, this, name)) {
        // Added before it goes public, so that the port's lookups cover it when its first client
        // arrives. It stays in the list even if makePublic fails, and makeLocal removes it later.
        m_carriers.push_back(carrier);
        const auto answer = carrier->makePublic(event);
        if (answer != EvtRes_Success) result = answer;
    }
    return result;
}

std::uint32_t EventPort::makeLocal(MemoryHolder* holder) {
    const HolderOrEmpty event(holder);
    std::uint32_t result = EvtRes_Success;
    for (;;) {
        // Searched from the start each time, because the clients that are told may change the
        // list. The loop ends only because removeCarrier takes out the carrier just handled.
        const auto found = std::find_if_not(m_carriers.begin(), m_carriers.end(), isClientCarrier);
        if (found == m_carriers.end()) return result;
        auto* carrier = *found;
        const auto answer = carrier->makeLocal(event);
        if (answer != EvtRes_Success) result = answer;
        m_manager->destroyServerCarrier(this, carrier);
        removeCarrier(carrier);
    }
}

std::uint32_t EventPort::disconnectClient(const char* clientName, MemoryHolder* holder) {
    const HolderOrEmpty event(holder);
    const std::string wanted = clientName ? clientName : ""; // the name may go with the client
    std::uint32_t result = EvtRes_Success;
    m_carriers.forEach([&](Carrier* carrier) {
        // Runs backwards because a disconnected client leaves the list and those behind it move
        // down. After client 2 of three has gone, 1 and 0 still have their places.
        for (auto client = carrier->getRegisteredCarriersSum(); client-- > 0;) {
            const char* name = carrier->getRegisteredCarrierName(client);
            if (clientName && wanted != name) continue;
            // The port tells itself first, while the client is still registered and can be found
            // by name. The carrier call below notifies the client's side.
            receiveDisconnection(name, event);
            const auto answer = carrier->disconnectRegisteredCarrier(client, event);
            if (answer != EvtRes_Success) result = answer;
            // With a name, one client per carrier is dropped, and the other carriers are still
            // searched.
            if (clientName) break;
        }
    });
    return result;
}

std::uint32_t EventPort::receive(const char* sender, std::uint32_t eventType, MemoryHolder* holder,
                                 MemoryHolder* reply, std::uint32_t evtBehave) {
    // Without listeners nothing here touches the port once the event has run, so an event may destroy it.
    const bool reports = m_debugListeners > 0;
    if (reports) sendDebugPort(EvtTyp_Debug_Receive, holder);
    std::uint32_t result;
    // A held port chooses by the flags, and discarding wins if both are set. Otherwise the reply
    // holder decides: a waiting sender gets EvtRes_Retry and tries again in sendTo, while an event
    // without reply gets EvtRes_Suspend, upon which the direct carrier queues it.
    if (!isHold())
        result = receiveMain(sender, eventType, holder, reply);
    else if (evtBehave & EvtBehave_DiscardSuspend)
        result = EvtRes_Discard;
    else if (evtBehave & EvtBehave_BypassSuspend)
        result = receiveMain(sender, eventType, holder, reply);
    else
        result = reply ? EvtRes_Retry : EvtRes_Suspend;
    if (reports) sendDebugInfo(EvtTyp_Debug_ReceiveResult, 0, eventType, sender, evtBehave, result, reply);
    return result;
}

std::uint32_t EventPort::receiveMain(const char*, std::uint32_t, MemoryHolder*, MemoryHolder*) {
    return EvtRes_Success;
}

std::uint32_t EventPort::receiveConnection(const char* clientName, MemoryHolder*, MemoryHolder*) {
    if (m_debugListeners > 0) {
        // Works because the carrier registers the client before it calls here. An unknown name
        // gives EvtPortIndex_Max, for which findClient returns an empty Receiver.
        const auto client = findClient(getClientPortIndex(clientName));
        reportConnection(EvtTyp_Debug_RegisteredPort, clientName,
                         client.carrier ? client.carrier->getCarrierKind() : _CarrierKind{});
    }
    return EvtRes_Success;
}

void EventPort::receiveDisconnection(const char* clientName, MemoryHolder*) {
    if (m_debugListeners <= 0) return;
    const auto client = findClient(getClientPortIndex(clientName));
    reportConnection(EvtTyp_Debug_UnregisteredPort, clientName,
                     client.carrier ? client.carrier->getCarrierKind() : _CarrierKind{});
}

void EventPort::notifyDisconnectionFromServer(const char* serverName, MemoryHolder*) {
    if (m_debugListeners <= 0) return;
    // The direct carrier keeps its link to the server until this call returns, so the lookup by
    // name still succeeds.
    const auto* carrier = findServer(serverName);
    reportConnection(EvtTyp_Debug_DisconnectedClientPort, serverName,
                     carrier ? carrier->getCarrierKind() : _CarrierKind{});
}

std::uint32_t EventPort::sendTo(Receiver receiver, std::uint32_t eventType, MemoryHolder* holder,
                                MemoryHolder* reply, std::uint32_t evtBehave) {
    auto* carrier = receiver.carrier;
    // Decided once, so that the repeats and the error message keep to the same direction.
    const bool toServer = isClientCarrier(carrier);
    const auto send = [&] {
        return toServer ? carrier->sendConnectedCarrier(eventType, holder, reply, evtBehave)
                        : carrier->sendRegisteredCarrier(receiver.index, eventType, holder, reply, evtBehave);
    };
    // Read before the first send, because the receiver may destroy this port. Unless the answer is
    // EvtRes_Retry, nothing of the port is touched afterwards.
    const int mostCalls = m_manager->getSendSyncRetryTimes();
    auto result = send();
    // The setting counts all calls: with 3, the first send is followed by at most two repeats,
    // without a pause between them.
    for (int call = 1; result == EvtRes_Retry && call < mostCalls; ++call) result = send();
    if (result == EvtRes_Retry)
        BSTD::YDebug::dumpError("EventPort::%s:: can't send a synchronous event to [%s].\n",
                                toServer ? "sendServerPort" : "sendClientPort",
                                toServer ? carrier->getConnectedCarrierName()
                                         : carrier->getRegisteredCarrierName(receiver.index));
    return result;
}

std::uint32_t EventPort::sendClientPort(std::uint32_t clientIndex, std::uint32_t eventType,
                                        MemoryHolder* holder, MemoryHolder* reply, std::uint32_t evtBehave) {
    const HolderOrEmpty event(holder);
    const bool reports = m_debugListeners > 0;
    if (reports) sendDebugPort(EvtTyp_Debug_SendRegisteredPort, event);
    const auto client = findClient(clientIndex);
    // The reply is passed on as it came, unlike the event: a null one marks the event as
    // asynchronous, and an empty holder in its place would make a held receiver answer
    // EvtRes_Retry instead of queueing.
    const auto result =
        client.carrier ? sendTo(client, eventType, event, reply, evtBehave) : EvtRes_OutOfIndex;
    if (reports)
        sendDebugInfo(EvtTyp_Debug_SendRegisteredPortResult, clientIndex, eventType, nullptr, evtBehave,
                      result, reply);
    return result;
}

std::uint32_t EventPort::sendClientPort(std::uint32_t eventType, MemoryHolder* holder, MemoryHolder* reply,
                                        std::uint32_t evtBehave) {
    const HolderOrEmpty event(holder);
    const bool reports = m_debugListeners > 0;
    if (reports) sendDebugPort(EvtTyp_Debug_SendRegisteredPort, event);
    // The receivers are fixed before the first send, as pairs of carrier and id, because a
    // receiver may add or remove clients. One that connects during the round does not get the
    // event.
    std::vector<std::pair<Carrier*, std::uint32_t>> clients;
    for (auto* carrier : m_carriers)
        for (std::uint32_t i = 0; i < carrier->getRegisteredCarriersSum(); ++i)
            clients.emplace_back(carrier, carrier->getRegisteredCarrierId(i));

    std::uint32_t result = EvtRes_Success;
    for (const auto& [owner, id] : clients) {
        // Clients may have left meanwhile; then the others have moved up, or the carrier is gone.
        const bool isThere = m_carriers.forEach([&, owner = owner, id = id](Carrier* carrier) {
            // Compares the pointer without following it, since the owner may have been destroyed
            // by an earlier receiver.
            if (carrier != owner) return;
            for (std::uint32_t place = 0; place < carrier->getRegisteredCarriersSum(); ++place) {
                // Clients are found by id, not by place. If clients 4, 5 and 6 are registered and
                // 5 leaves while 4 is served, 5 is skipped and 6 is found at place 1 instead of 2.
                if (carrier->getRegisteredCarrierId(place) != id) continue;
                const auto answer = sendTo({carrier, place}, eventType, event, reply, evtBehave);
                if (answer != EvtRes_Success) result = answer;
                return;
            }
        });
        if (!isThere) return result; // this port has gone
    }
    if (reports)
        sendDebugInfo(EvtTyp_Debug_SendRegisteredPortResult, 0, eventType, "", evtBehave, result, reply);
    return result;
}

std::uint32_t EventPort::sendClientPortReturn(std::uint32_t clientIndex, std::uint32_t result,
                                              MemoryHolder* reply) {
    const HolderOrEmpty answer(reply);
    sendDebugPort(EvtTyp_Debug_SendRegisteredPortReturn, answer);
    const auto client = findClient(clientIndex);
    const auto sent = client.carrier
                          ? client.carrier->sendRegisteredCarrierReturn(client.index, result, answer)
                          : EvtRes_OutOfIndex;
    sendDebugInfo(EvtTyp_Debug_SendRegisteredPortReturnResult, clientIndex, 0, nullptr, 0, sent, nullptr);
    return sent;
}

std::uint32_t EventPort::sendServerPort(std::uint32_t serverIndex, std::uint32_t eventType,
                                        MemoryHolder* holder, MemoryHolder* reply, std::uint32_t evtBehave) {
    const HolderOrEmpty event(holder);
    const bool reports = m_debugListeners > 0;
    if (reports) sendDebugPort(EvtTyp_Debug_SendConnectedPort, event);
    auto* server = findServer(serverIndex);
    // The Receiver's index stays 0 and is not used, as a client carrier has just one server.
    const auto result = server ? sendTo({server}, eventType, event, reply, evtBehave) : EvtRes_OutOfIndex;
    if (reports)
        sendDebugInfo(EvtTyp_Debug_SendConnectedPortResult, serverIndex, eventType, nullptr, evtBehave,
                      result, reply);
    return result;
}

std::uint32_t EventPort::sendServerPort(std::uint32_t eventType, MemoryHolder* holder, MemoryHolder* reply,
                                        std::uint32_t evtBehave) {
    const HolderOrEmpty event(holder);
    const bool reports = m_debugListeners > 0;
    if (reports) sendDebugPort(EvtTyp_Debug_SendConnectedPort, event);
    // Remains the answer when the port has no server at all.
    std::uint32_t result = EvtRes_DoNothing;
    m_carriers.forEach([&](Carrier* carrier) {
        if (isClientCarrier(carrier)) result = sendTo({carrier}, eventType, event, reply, evtBehave);
    });
    if (reports)
        sendDebugInfo(EvtTyp_Debug_SendConnectedPortResult, 0, eventType, "", evtBehave, result, reply);
    return result;
}

void EventPort::flush(int elapsed) {
    m_carriers.forEach([&](Carrier* carrier) { carrier->flush(elapsed); });
}

const char* EventPort::getPortName() const {
    // The oldest carrier gives the name. For a port that first connected as a client, that is its
    // client name, even if it has become public since.
    return m_carriers.empty() ? "" : m_carriers[0]->getCarrierName();
}

std::uint32_t EventPort::getClientPortsSum() const {
    std::uint32_t sum = 0;
    for (const auto* carrier : m_carriers) sum += carrier->getRegisteredCarriersSum();
    return sum;
}

std::uint32_t EventPort::getServerPortsSum() const {
    return static_cast<std::uint32_t>(std::count_if(m_carriers.begin(), m_carriers.end(), isClientCarrier));
}

const char* EventPort::getClientPortName(std::uint32_t index) const {
    const auto client = findClient(index);
    return client.carrier ? client.carrier->getRegisteredCarrierName(client.index) : "";
}

const char* EventPort::getServerPortName(std::uint32_t index) const {
    const auto* server = findServer(index);
    return server ? server->getConnectedCarrierName() : "";
}

// Numbers the clients of all carriers in one row. If the first carrier has 2 clients and the
// second has 3, client 1 of the second gets index 3. When several carriers know the name, the last
// of them decides.
std::uint32_t EventPort::getClientPortIndex(const char* name) const {
    std::uint32_t found = EvtPortIndex_Max;
    std::uint32_t first = 0;
    for (const auto* carrier : m_carriers) {
        const auto sum = carrier->getRegisteredCarriersSum();
        for (std::uint32_t i = 0; i < sum; ++i) {
            if (std::strcmp(carrier->getRegisteredCarrierName(i), name) != 0) continue;
            found = first + i;
            break;
        }
        first += sum;
    }
    return found;
}

std::uint32_t EventPort::getServerPortIndex(const char* name) const {
    std::uint32_t index = 0;
    for (const auto* carrier : m_carriers) {
        // Server carriers are not counted, which keeps the numbering equal to that of
        // findServer(index).
        if (!isClientCarrier(carrier)) continue;
        if (std::strcmp(carrier->getConnectedCarrierName(), name) == 0) return index;
        ++index;
    }
    return EvtPortIndex_Max;
}

std::uint32_t EventPort::holdReceive() {
    // Holds nest: after two calls, the port takes events again only after two releases.
    ++m_holdCount;
    sendDebugPort(EvtTyp_Debug_Hold, HolderOrEmpty(nullptr));
    return EvtRes_Success;
}

std::uint32_t EventPort::releaseReceive() {
    // A release without a hold leaves the count at 0. Lowering it delivers nothing by itself.
    if (m_holdCount > 0) --m_holdCount;
    sendDebugPort(EvtTyp_Debug_Activate, HolderOrEmpty(nullptr));
    return EvtRes_Success;
}

void EventPort::suspendOther() {
    if (m_manager) m_manager->suspend(this);
}

void EventPort::resume() {
    if (m_manager) m_manager->resume();
}

std::uint32_t EventPort::countDebugListeners() const {
    std::uint32_t sum = 0;
    for (const auto* carrier : m_carriers) sum += carrier->getDebugCarriersSum();
    return sum;
}

void EventPort::receiveDebugConnection() {
    // Taken from the carriers before anything is reported, because sendDebugPort sends nothing
    // while the count is 0.
    m_debugListeners = static_cast<std::int8_t>(countDebugListeners());
    // Replays the present state, clients first, then servers and the hold, so that a new listener
    // knows what happened before it came. Listeners that were there already get it again.
    m_carriers.forEach([&](Carrier* carrier) {
        for (std::uint32_t client = 0; client < carrier->getRegisteredCarriersSum(); ++client)
            reportConnection(EvtTyp_Debug_RegisteredPort, carrier->getRegisteredCarrierName(client),
                             carrier->getCarrierKind());
    });
    // Each server is looked up by its index instead of by an iterator, which a change of the list
    // during a report could make invalid.
    for (std::uint32_t index = 0; const auto* server = findServer(index); ++index)
        reportConnection(EvtTyp_Debug_ConnectedPort, server->getConnectedCarrierName(),
                         server->getCarrierKind());
    sendDebugPort(isHold() ? EvtTyp_Debug_Hold : EvtTyp_Debug_Activate, HolderOrEmpty(nullptr));
}

// The listener that leaves is still counted by its carrier.
void EventPort::receiveDebugDisconnection() {
    m_debugListeners = static_cast<std::int8_t>(countDebugListeners() - 1);
}

void EventPort::sendDebugPort(std::uint32_t type, MemoryHolder* holder) {
    // The count is a shortcut that spares ports without listeners the walk over their carriers.
    if (m_debugListeners <= 0) return;
    m_carriers.forEach([&](Carrier* carrier) {
        if (carrier->getDebugCarriersSum() > 0) carrier->sendDebugCarrier(type, holder);
    });
}

void EventPort::sendDebugInfo(std::uint32_t type, std::uint32_t index, std::uint32_t eventType,
                              const char* text, std::uint32_t evtBehave, std::uint32_t result,
                              MemoryHolder* reply) {
    if (m_debugListeners <= 0) return;
    // A null text asks for the name behind the index. Callers that sent to all ports pass an empty
    // text instead, since no single name would fit.
    if (!text) {
        const bool toClient = type == EvtTyp_Debug_SendRegisteredPortResult ||
                              type == EvtTyp_Debug_SendRegisteredPortReturnResult;
        if (toClient)
            text = getClientPortName(index);
        else
            text = type == EvtTyp_Debug_SendConnectedPortResult ? getServerPortName(index) : "";
    }
    MemoryHolder report;
    // Listeners must read the fields in this order: text, event type, behave flags, result.
    report.writeString(text);
    report.write(eventType);
    report.write(evtBehave);
    report.write(result);
    sendDebugPort(type, &report);
    // The reply follows as an event of its own, after the result it belongs to.
    if (reply) sendDebugPort(EvtTyp_Debug_PortReturn, reply);
}

void EventPort::reportConnection(std::uint32_t type, const char* name, _CarrierKind kind) {
    MemoryHolder report;
    report.writeText(name);
    report.write(kind);
    sendDebugPort(type, &report);
}

void EventPort::removeCarrier(Carrier* carrier) {
    m_carriers.erase(carrier);
}

void EventPort::destroyClientCarrier(Carrier* carrier) {
    // Only the pointer is compared, so a carrier that has been destroyed already may be passed.
    // This happens when a server drops the client while the client is disconnecting.
    if (std::find(m_carriers.begin(), m_carriers.end(), carrier) == m_carriers.end()) return;
    m_manager->destroyClientCarrier(this, carrier);
    removeCarrier(carrier);
}

// Turns a port-wide index back into a carrier and its own number. With 2 and 3 clients, index 3 is
// reduced by 2 and yields client 1 of the second carrier; an index past the end yields a null
// carrier.
EventPort::Receiver EventPort::findClient(std::uint32_t index) const {
    for (auto* carrier : m_carriers) {
        const auto sum = carrier->getRegisteredCarriersSum();
        if (index < sum) return {carrier, index};
        index -= sum;
    }
    return {};
}

// Any server, when the name is null.
Carrier* EventPort::findServer(const char* name) const {
    for (auto* carrier : m_carriers)
        if (isClientCarrier(carrier) && (!name || std::strcmp(carrier->getConnectedCarrierName(), name) == 0))
            return carrier;
    return nullptr;
}

Carrier* EventPort::findServer(std::uint32_t index) const {
    for (auto* carrier : m_carriers)
        if (isClientCarrier(carrier) && index-- == 0) return carrier;
    return nullptr;
}

} // namespace EvtSrv
