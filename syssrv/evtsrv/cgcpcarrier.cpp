#include "syssrv/evtsrv/cgcpcarrier.h"

#include "syssrv/evtsrv/behave.h"
#include "syssrv/evtsrv/cgcpbroker.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <algorithm>
#include <utility>

namespace EvtSrv {

using namespace CgcpBroker;

CgcpCarrierManager::CgcpCarrierManager(EventPortManager* manager) : EventPort(manager) {
    disableSuspend(); // each port decides itself what it takes while it is held
    EventPort::connect(CgcpStationName, nullptr, nullptr, nullptr, ConBehave_Void);
}

Carrier* CgcpCarrierManager::createCarrier(EventPort* port, const char* name) {
    return new CgcpCarrier(this, port, name);
}

bool CgcpCarrierManager::canConnectCarrier(const char* serverName, std::uint32_t conBehave) {
    return !(conBehave & ConBehave_DisableCgcp) && std::string_view(serverName) != CgcpStationName;
}

CgcpCarrier* CgcpCarrierManager::findCarrier(std::uint32_t id) const {
    const auto found = m_carriers.find(id);
    return found == m_carriers.end() ? nullptr : found->second;
}

// Not by sendServerPort: the port that sends repeats itself what is to be asked again.
std::uint32_t CgcpCarrierManager::tellStation(std::uint32_t eventType, MemoryHolder event,
                                              MemoryHolder* reply, std::uint32_t evtBehave) {
    return hasStation() ? getCarrier(0)->sendConnectedCarrier(eventType, &event, reply, evtBehave)
                        : EvtRes_DoNothing;
}

std::uint32_t CgcpCarrierManager::receiveMain(const char*, std::uint32_t eventType, MemoryHolder* event,
                                              MemoryHolder*) {
    const auto number = [&] { return event->read<std::uint32_t>(); };
    switch (eventType) {
    case EvtTyp_ToManager_RegisterCarrier:
        registerClient(*event);
        return EvtRes_Success;
    case EvtTyp_ToManager_UnregisterCarrier: {
        const auto client = number(), server = number();
        removeClient(server, client, *event);
        return EvtRes_Success;
    }
    case EvtTyp_ToManager_DisconnectRegisteredCarrier: {
        const auto client = number(), server = number();
        loseServer(client, server, *event);
        return EvtRes_Success;
    }
    case EvtTyp_ToManager_EventAsync:
    case EvtTyp_ToManager_EventSync:
        deliver(*event, eventType == EvtTyp_ToManager_EventSync);
        return EvtRes_Success;
    default:
        return EvtRes_DoNothing;
    }
}

void CgcpCarrierManager::registerClient(MemoryHolder& event) {
    const std::string name(event.readString());
    const auto client = event.read<std::uint32_t>(), server = event.read<std::uint32_t>();
    MemoryHolder answer;
    std::uint32_t result = EvtRes_DoNothing;
    // A client that asks again has waited in vain for the answer: what it had before ends.
    MemoryHolder nothing;
    removeClient(server, client, nothing);
    if (auto* carrier = findCarrier(server)) {
        carrier->m_clients.push_back({client, name});
        result = carrier->getEventPort()->receiveConnection(name.c_str(), &event, &answer);
        carrier = findCarrier(server); // the port may have let go of it
        if (carrier && result != EvtRes_Success)
            std::erase_if(carrier->m_clients, [&](const auto& peer) { return peer.id == client; });
    }
    auto reply = startEvent(server, client, result);
    reply += answer;
    reply.setQuestion(event.getQuestion());
    tellStation(EvtTyp_ToStation_RegisterCarrierReturn, reply);
}

void CgcpCarrierManager::removeClient(std::uint32_t serverId, std::uint32_t clientId, MemoryHolder& event) {
    auto* server = findCarrier(serverId);
    const auto* client = server ? server->findPeer(clientId) : nullptr;
    if (!client || client == &server->m_server) return;
    const auto name = client->name;
    server->getEventPort()->receiveDisconnection(name.c_str(), &event);
    if (auto* still = findCarrier(serverId))
        std::erase_if(still->m_clients, [&](const auto& peer) { return peer.id == clientId; });
}

void CgcpCarrierManager::loseServer(std::uint32_t clientId, std::uint32_t serverId, MemoryHolder& event) {
    auto* client = findCarrier(clientId);
    if (!client || serverId == CarrierId_Void || client->m_server.id != serverId) return;
    const auto name = client->m_server.name;
    auto* port = client->getEventPort();
    port->notifyDisconnectionFromServer(name.c_str(), &event);
    // The client may have let go of its carrier itself when it heard of it.
    if (auto* still = findCarrier(clientId)) {
        still->m_server = {};
        port->destroyClientCarrier(still);
    }
}

// The port gets the event as it would over any other transport: with the sender's payload alone.
void CgcpCarrierManager::deliver(MemoryHolder& event, bool isQuestion) {
    const auto number = [&] { return event.read<std::uint32_t>(); };
    event_header_t header{};
    header.reserved = event.getQuestion();
    header.sourceRegId = number();
    header.destinationRegId = number();
    header.eventType = number();
    header.behave = number();
    MemoryHolder carried(event.getEndian(), event.getRestSize());
    carried.concatenateRest(event);
    writeHeader(carried, header);
    if (!isQuestion) {
        if (execEvent(carried) == EvtRes_Suspend) getEventPortManager()->stackSuspendEvent(carried, this);
        return;
    }

    MemoryHolder answer;
    std::uint32_t result = EvtRes_DoNothing;
    const auto* carrier = findCarrier(header.destinationRegId);
    if (const auto* sender = carrier ? carrier->findPeer(header.sourceRegId) : nullptr) {
        carried.rewind();
        result = carrier->getEventPort()->receive(std::string(sender->name).c_str(), header.eventType,
                                                  &carried, &answer, header.behave);
    }
    if (result == EvtRes_DiscardReturn) return; // sendRegisteredCarrierReturn answers
    auto reply = startEvent(header.destinationRegId, header.sourceRegId, result);
    reply += answer;
    reply.setQuestion(header.reserved);
    tellStation(EvtTyp_ToStation_EventSyncReturn, reply);
}

std::uint32_t CgcpCarrierManager::execEvent(MemoryHolder& event) {
    const auto header = readHeader(event);
    const auto* carrier = findCarrier(header.destinationRegId);
    const auto* sender = carrier ? carrier->findPeer(header.sourceRegId) : nullptr;
    if (!sender) return EvtRes_DoNothing;
    event.rewind();
    return carrier->getEventPort()->receive(std::string(sender->name).c_str(), header.eventType, &event,
                                            nullptr, header.behave);
}

// Without the station nobody is connected to anybody.
void CgcpCarrierManager::notifyDisconnectionFromServer(const char*, MemoryHolder*) {
    destroyClientCarrier(getCarrier(0));
    std::vector<std::uint32_t> ids;
    for (const auto& [id, carrier] : m_carriers) ids.push_back(id);
    MemoryHolder nothing;
    for (const auto id : ids) {
        while (findCarrier(id) && !findCarrier(id)->m_clients.empty())
            removeClient(id, findCarrier(id)->m_clients.back().id, nothing);
        if (const auto* carrier = findCarrier(id)) loseServer(id, carrier->m_server.id, nothing);
    }
}

void CgcpCarrier::takeId(std::uint32_t id) {
    m_broker->m_carriers.erase(m_id);
    m_id = id;
    m_broker->m_carriers[id] = this;
}

const CgcpCarrier::Peer* CgcpCarrier::findPeer(std::uint32_t id) const {
    if (id == CarrierId_Void) return nullptr;
    const auto found = std::ranges::find(m_clients, id, &Peer::id);
    if (found != m_clients.end()) return &*found;
    return m_server.id == id ? &m_server : nullptr;
}

std::uint32_t CgcpCarrier::makePublic(MemoryHolder* holder) {
    auto event = startEvent(getCarrierName(), m_id);
    event += *holder;
    MemoryHolder reply;
    const auto sent = m_broker->tellStation(EvtTyp_ToStation_MakePublic, event, &reply);
    if (sent != EvtRes_Success) return sent;
    const auto id = reply.read<std::uint32_t>(), result = reply.read<std::uint32_t>();
    if (result == EvtRes_Success) takeId(id);
    return result;
}

std::uint32_t CgcpCarrier::makeLocal(MemoryHolder* holder) {
    while (!m_clients.empty()) disconnectRegisteredCarrier(0, holder);
    return m_broker->tellStation(EvtTyp_ToStation_MakeLocal, startEvent(m_id));
}

std::uint32_t CgcpCarrier::disconnectRegisteredCarrier(std::uint32_t index, MemoryHolder* holder) {
    if (index >= m_clients.size()) return EvtRes_OutOfIndex;
    auto event = startEvent(m_id, m_clients[index].id);
    event += *holder;
    m_clients.erase(m_clients.begin() + index);
    return m_broker->tellStation(EvtTyp_ToStation_DisconnectRegisteredCarrier, event);
}

std::uint32_t CgcpCarrier::connect(const char* serverName, MemoryHolder* holder, MemoryHolder* reply,
                                   std::uint32_t) {
    auto event = startEvent(getCarrierName(), serverName, m_id);
    event += *holder;
    const auto result = m_broker->tellStation(EvtTyp_ToStation_Connect, event, reply);
    if (result != EvtRes_Success) return result;
    m_server = {reply->read<std::uint32_t>(), serverName};
    takeId(reply->read<std::uint32_t>());
    reply->read<std::uint32_t>(); // the result once more
    return result;
}

// Whoever has lost the station isn't connected any more.
std::uint32_t CgcpCarrier::disconnect(MemoryHolder* holder) {
    if (m_server.id == CarrierId_Void) return EvtRes_DoNothing;
    auto event = startEvent(m_id, m_server.id);
    event += *holder;
    const auto result = m_broker->tellStation(EvtTyp_ToStation_Disconnect, event);
    if (result != EvtRes_Success && m_broker->hasStation()) return result;
    m_server = {};
    return EvtRes_Success;
}

std::uint32_t CgcpCarrier::sendEvent(std::uint32_t to, std::uint32_t eventType, const MemoryHolder& event,
                                     MemoryHolder* reply, std::uint32_t evtBehave) {
    if (to == CarrierId_Void) return EvtRes_DoNothing;
    auto relayed = startEvent(m_id, to, eventType, evtBehave);
    relayed += event;
    return m_broker->tellStation(EvtTyp_ToStation_Event, relayed, reply, evtBehave);
}

std::uint32_t CgcpCarrier::sendRegisteredCarrier(std::uint32_t index, std::uint32_t eventType,
                                                 MemoryHolder* holder, MemoryHolder* reply,
                                                 std::uint32_t evtBehave) {
    return sendEvent(getRegisteredCarrierId(index), eventType, *holder, reply, evtBehave);
}

std::uint32_t CgcpCarrier::sendConnectedCarrier(std::uint32_t eventType, MemoryHolder* holder,
                                                MemoryHolder* reply, std::uint32_t evtBehave) {
    return sendEvent(m_server.id, eventType, *holder, reply, evtBehave);
}

std::uint32_t CgcpCarrier::sendRegisteredCarrierReturn(std::uint32_t index, std::uint32_t result,
                                                       MemoryHolder* reply) {
    if (index >= m_clients.size()) return EvtRes_OutOfIndex;
    auto answer = startEvent(m_id, m_clients[index].id, result);
    answer += *reply;
    answer.setQuestion(reply->getQuestion());
    return m_broker->tellStation(EvtTyp_ToStation_EventSyncReturn, answer);
}

} // namespace EvtSrv
