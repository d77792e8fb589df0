/*
 * Connects carriers by name over numbered lines and moves events between their ports. An outgoing
 * event gets a header with the ids of both ends and is written to the line; an arriving one passes
 * admit(), which notes the line in the header, and then execEvent() or execEventInSync(), which
 * find the carrier and call its port. Answers return as events that carry the number of their
 * question. The manager's map of carriers is the shared state: a port may destroy carriers while
 * it is called, so they are looked up again by id afterwards. A line is released when no carrier
 * uses it any more.
 */
#include "syssrv/evtsrv/peercarrier.h"

#include "base/ydebug.h"
#include "syssrv/evtsrv/behave.h"
#include "syssrv/evtsrv/eventport.h"
#include "syssrv/evtsrv/eventportmanager.h"
#include "syssrv/evtsrv/memoryholder.h"

#include <algorithm>
#include <atomic>

namespace EvtSrv {

namespace {

// Carriers and clients draw their numbers from the same counter. 0 is left out when it wraps,
// because a client number of 0 means that the connection isn't made yet.
std::uint32_t newNumber() {
    static std::atomic<std::uint32_t> last{0};
    std::uint32_t number;
    do number = ++last;
    while (number == 0);
    return number;
}

} // namespace

// The payload of a request: the client's name, the server's name, the way back where the transport needs one,
// and data for the server's port.
struct PeerCarrierManager::Request {
    // Null when no public carrier has the requested name.
    PeerCarrier* server;
    Peer client;
};

Carrier* PeerCarrierManager::createCarrier(EventPort* port, const char* name) {
    return new PeerCarrier(this, port, name);
}

PeerCarrier* PeerCarrierManager::findCarrier(std::uint32_t id) const {
    const auto found = m_carriers.find(id);
    return found == m_carriers.end() ? nullptr : found->second;
}

PeerCarrier* PeerCarrierManager::findServer(const std::string& name) const {
    for (const auto& [id, carrier] : m_carriers)
        if (carrier->m_public && name == carrier->getCarrierName()) return carrier;
    return nullptr;
}

// Counts a connection that is still being made, unlike isConnectedOver: while connect() waits for
// its answer, the server's clientId is 0, so the line is used but nobody is connected over it.
bool PeerCarrierManager::isUsed(std::uint32_t line) const {
    return std::any_of(m_carriers.begin(), m_carriers.end(), [&](const auto& entry) {
        return entry.second->m_server.line == line || entry.second->findClientOn(line);
    });
}

bool PeerCarrierManager::isConnectedOver(std::uint32_t line) const {
    return std::any_of(m_carriers.begin(), m_carriers.end(), [&](const auto& entry) {
        const auto& server = entry.second->m_server;
        return (server.line == line && server.clientId != 0) || entry.second->findClientOn(line);
    });
}

bool PeerCarrierManager::isServedByOther(const PeerCarrier& server) const {
    return std::any_of(m_carriers.begin(), m_carriers.end(), [&](const auto& entry) {
        return entry.second != &server && entry.second->m_public &&
               std::string_view(entry.second->getCarrierName()) == server.getCarrierName();
    });
}

// The server can't be found by name any more, but its clients stay connected.
void PeerCarrierManager::hide(PeerCarrier& server) {
    server.m_public = false;
}

std::pair<std::string, std::string> PeerCarrierManager::namesOfEnds(std::uint32_t line,
                                                                    const event_header_t& header) const {
    for (const auto& [id, carrier] : m_carriers)
        if (const auto* peer = carrier->findPeer(line, header.sourceRegId))
            return {carrier->getCarrierName(), peer->name};
    return {};
}

// The caller first removes its own entry for the line, or the line still counts as used and stays
// open.
void PeerCarrierManager::release(std::uint32_t line) {
    if (line != NoLine && !isUsed(line)) releaseLine(line);
}

// Decides whether an event from a line is let in, and prepares it for execution; false means that
// it isn't to be executed.
bool PeerCarrierManager::admit(MemoryHolder& event, std::uint32_t line) {
    auto header = readHeader(event);
    switch (header.command) {
    case CarrierCommand_Return:
        // An answer that comes too late must not count for the next question.
        header.reserved = m_manager->findQuestion(this, line, header.reserved);
        if (header.reserved == 0) return false;
        break;
    case CarrierCommand_Connect:
    case CarrierCommand_Disconnect:
    case CarrierCommand_DisconnectRegistered:
    case CarrierCommand_EventSync:
    case CarrierCommand_EventAsync:
        break;
    default: // what has been put off here never comes from outside
        return false;
    }
    // From here on dataSize holds the line the event came over, and execEvent() and readRequest()
    // take it from there.
    header.dataSize = line; // the holder knows its size
    writeHeader(event, header);
    event.rewind();
    return true;
}

std::uint32_t PeerCarrierManager::send(const Peer& to, std::uint16_t command, std::uint32_t eventType,
                                       const MemoryHolder& event, MemoryHolder* reply,
                                       std::uint32_t evtBehave) {
    if (to.line == NoLine) return EvtRes_DoNothing;
    // Both directions carry the same client number as source. If the server's carrier is 7, the
    // client's 5 and the client number 9, the client sends to 7 from 9 and the server to 5 from 9.
    // So each end finds the other with findPeer().
    event_header_t header{event.getEndian(), event.getQuestion(), command,   to.carrierId,
                          to.clientId,       event.getSize(),     eventType, evtBehave};
    m_manager->preSendEvent(reply != nullptr);
    std::uint32_t result;
    if (reply) {
        // The question is opened before the event is written, so that even an immediate answer
        // finds it. It is closed however the wait ends; preSendEvent and postSendEvent likewise
        // enclose every outcome.
        header.reserved = m_manager->openQuestion(this, to.line);
        result = write(to.line, header, event, false);
        if (result == EvtRes_Success) result = m_manager->waitReturnEvent(*reply, header.reserved);
        m_manager->closeQuestion(header.reserved);
    } else {
        const bool canDelay = command == CarrierCommand_EventAsync && (evtBehave & EvtBehave_CanDelay);
        result = write(to.line, header, event, canDelay);
    }
    m_manager->postSendEvent(reply != nullptr);
    return result;
}

std::uint32_t PeerCarrierManager::answer(const Peer& to, std::uint8_t question, std::uint32_t result,
                                         const MemoryHolder& reply) {
    // The result travels in the place of the event type.
    return write(to.line,
                 {reply.getEndian(), question, CarrierCommand_Return, to.carrierId, to.clientId,
                  reply.getSize(), result, 0},
                 reply, false);
}

std::uint32_t PeerCarrierManager::execEvent(MemoryHolder& event) {
    const auto header = readHeader(event);
    const auto line = header.dataSize;
    event.rewind();
    // The end of a line comes first because it concerns every carrier on it and has no single
    // destination.
    if (header.command == CarrierCommand_LineEnd) {
        endLine(line);
        return EvtRes_Success;
    }
    if (header.command == CarrierCommand_Connect || header.command == CarrierCommand_Connection) {
        const auto request = readRequest(event, header, "execEvent");
        return request.server ? registerClient(request, event, header) : EvtRes_DoNothing;
    }

    auto* carrier = findCarrier(header.destinationRegId);
    const auto* known = carrier ? carrier->findPeer(line, header.sourceRegId) : nullptr;
    // The answer goes out before removeClient(), which may release the line. A client that isn't
    // known gets it too, so that it doesn't wait for nothing.
    if (header.command == CarrierCommand_Disconnect && answersDisconnect())
        answer(known ? *known : Peer{line, 0, header.sourceRegId, ""}, header.reserved, EvtRes_Success,
               MemoryHolder());
    if (!known) return EvtRes_DoNothing;
    const auto peer = *known; // it may go while the event runs
    auto* port = carrier->getEventPort();
    switch (header.command) {
    case CarrierCommand_Disconnect:
    case CarrierCommand_Disconnection:
        // Skips the client's name, which disconnect() puts first, so that the port finds its own
        // data at the cursor.
        event.readString();
        return removeClient(carrier->m_id, peer.clientId, event);
    case CarrierCommand_DisconnectRegistered:
        // Only the server can end the connection this way; the same command from a client has no
        // effect.
        if (known == &carrier->m_server) loseServer(*carrier, event);
        return EvtRes_Success;
    case CarrierCommand_EventSync: {
        MemoryHolder reply;
        const auto result = port->receive(peer.name.c_str(), header.eventType, &event, &reply, header.behave);
        // With EvtRes_DiscardReturn nothing is sent now: the port answers later through
        // sendRegisteredCarrierReturn(), and the asker goes on waiting. The copied peer is used
        // since the carrier may be gone by now.
        if (result != EvtRes_DiscardReturn) answer(peer, header.reserved, result, reply);
        return EvtRes_Success;
    }
    case CarrierCommand_EventAsync:
        return port->receive(peer.name.c_str(), header.eventType, &event, nullptr, header.behave);
    default:
        return EvtRes_Success;
    }
}

// Two who ask each other at the same time don't block each other: each has the other ask again.
std::uint32_t PeerCarrierManager::execEventInSync(std::uint16_t command, MemoryHolder& event) {
    // Decides what happens to an event that arrives while this side is waiting itself: it is run
    // now, put off with EvtRes_Delay until execEvent() gets it, discarded, or sent back to be
    // asked again.
    const auto header = readHeader(event);
    event.rewind();
    if (command == CarrierCommand_Connect) return connectInSync(event, header);
    if (command == CarrierCommand_Disconnect) return disconnectInSync(event, header);
    if (command == CarrierCommand_LineEnd) return EvtRes_Delay;

    const auto* carrier = findCarrier(header.destinationRegId);
    const auto* peer = carrier ? carrier->findPeer(header.dataSize, header.sourceRegId) : nullptr;
    if (!peer) return EvtRes_DoNothing;
    // Discarding takes precedence over bypassing when an event asks for both.
    const bool discards = header.behave & EvtBehave_DiscardSync;
    if (!discards && (header.behave & EvtBehave_BypassSync)) return execEvent(event);
    if (command != CarrierCommand_EventSync) return discards ? EvtRes_Discard : EvtRes_Delay;
    // A synchronous event can't just be put off or dropped, because its sender is waiting: it is
    // told to retry or that the event was discarded.
    return answer(*peer, header.reserved, discards ? EvtRes_Discard : EvtRes_Retry, MemoryHolder());
}

PeerCarrierManager::Request PeerCarrierManager::readRequest(MemoryHolder& event, const event_header_t& header,
                                                            const char* function) {
    // The order is that of connect(): client, server, address. Afterwards the cursor stands at the
    // data for the port.
    const std::string client(event.readString());
    const std::string server(event.readString());
    skipAddress(event);
    auto* carrier = findServer(server);
    if (!carrier)
        BSTD::YDebug::dumpError("%s::%s:: can't find a %s carrier [ %s -> %s ].\n", className(), function,
                                getCarrierKind() == CarrierKind_Socket ? "server" : "sever", client.c_str(),
                                server.c_str());
    // A put-off request keeps the number its client was already given; a new request gets a new
    // one.
    const auto id = header.command == CarrierCommand_Connection ? header.sourceRegId : newNumber();
    return {carrier, {header.dataSize, header.destinationRegId, id, client}};
}

std::uint32_t PeerCarrierManager::registerClient(const Request& request, MemoryHolder& event,
                                                 const event_header_t& header) {
    // Kept because request.server may dangle once a port has been called: removeClient() below
    // tells the port of the earlier connection. The loop runs over a copy of the list for the same
    // reason, as removeClient() changes the original.
    const auto serverId = request.server->m_id;
    const auto& client = request.client;
    // A client that asks again has waited in vain for the answer: what it had before ends.
    for (const auto& earlier : std::vector(request.server->m_clients))
        if (earlier.line == client.line && earlier.carrierId == client.carrierId) {
            MemoryHolder nothing;
            removeClient(serverId, earlier.clientId, nothing);
        }
    auto* server = findCarrier(serverId);
    if (!server) return EvtRes_DoNothing;

    MemoryHolder reply;
    std::uint32_t result = EvtRes_Success;
    if (client.name == DebugPortName) {
        // Listeners stand in a list of their own, so they don't shift the indices of the clients.
        // The port can't refuse them.
        server->m_listeners.push_back(client);
        server->getEventPort()->receiveDebugConnection();
    } else {
        // The client is entered before the port hears of it, so that the port can already reach it
        // during the call. A refusal takes the entry out again.
        server->m_clients.push_back(client);
        result = server->getEventPort()->receiveConnection(client.name.c_str(), &event, &reply);
        server = findCarrier(serverId);
        if (!server)
            result = portError();
        else if (result != EvtRes_Success)
            std::erase_if(server->m_clients,
                          [&](const Peer& peer) { return peer.clientId == client.clientId; });
    }
    if (header.command == CarrierCommand_Connect) {
        MemoryHolder ids;
        // The two ids stand in front of the port's own reply, and connect() reads them in this
        // order.
        ids.write(serverId);
        ids.write(client.clientId);
        ids.concatenate(reply);
        answer(client, header.reserved, result, ids);
    } else if (result != EvtRes_Success) { // it was told that it is connected
        // Its request was already answered with success, so a refusal can only reach it as a
        // disconnection.
        send(client, CarrierCommand_DisconnectRegistered, 0, MemoryHolder(), nullptr, 0);
    }
    return EvtRes_Success;
}

// Answers a request to connect while this side is waiting, as the server's port decides: at once,
// later, or with the demand to ask again.
std::uint32_t PeerCarrierManager::connectInSync(MemoryHolder& event, event_header_t header) {
    const auto [server, client] = readRequest(event, header, "execEventInSync");
    if (!server) return EvtRes_DoNothing;
    switch (server->getEventPort()->getConnectionLimitInSync()) {
    case ExecuteLimit_Execute:
        return registerClient({server, client}, event, header);
    case ExecuteLimit_Defer: {
        // The client gets its ids now, though the port hears of it only later; what the port then
        // replies isn't passed on.
        MemoryHolder ids;
        ids.write(server->m_id);
        ids.write(client.clientId);
        answer(client, header.reserved, EvtRes_Success, ids);
        // Turns the request into one that is already answered. The number goes into the header,
        // where readRequest() finds it when execEvent() reads the event again from its start.
        header.command = CarrierCommand_Connection;
        header.sourceRegId = client.clientId;
        writeHeader(event, header);
        return EvtRes_Delay;
    }
    default:
        BSTD::YDebug::dumpError("%s::execEventInSync:: can't connect [ %s -> %s ].\n", className(),
                                client.name.c_str(), server->getCarrierName());
        return answer(client, header.reserved, EvtRes_Retry, MemoryHolder());
    }
}

std::uint32_t PeerCarrierManager::disconnectInSync(MemoryHolder& event, event_header_t header) {
    auto* carrier = findCarrier(header.destinationRegId);
    if (!carrier) return EvtRes_DoNothing;
    // Enough for an answer, which is matched by its line and question number; the carrier id can
    // stay 0.
    const Peer client{header.dataSize, 0, header.sourceRegId, ""};
    switch (carrier->getEventPort()->getDisconnectionLimitInSync()) {
    case ExecuteLimit_Execute:
        return execEvent(event);
    case ExecuteLimit_Defer:
        if (answersDisconnect()) answer(client, header.reserved, EvtRes_Success, MemoryHolder());
        // Marks the event as answered, so that execEvent() removes the client without sending a
        // second answer.
        header.command = CarrierCommand_Disconnection;
        writeHeader(event, header);
        return EvtRes_Delay;
    // A client that waits is told to try again; one that doesn't wait has its event discarded.
    default:
        if (answersDisconnect()) return answer(client, header.reserved, EvtRes_Retry, MemoryHolder());
        return EvtRes_Discard;
    }
}

// Serves clients and listeners alike. The port is told while the entry still stands, and the name
// and the line are copied because the port may change the lists or destroy the carrier meanwhile.
// The line is released last, when the entry no longer holds it.
std::uint32_t PeerCarrierManager::removeClient(std::uint32_t serverId, std::uint32_t clientId,
                                               MemoryHolder& event) {
    const auto hasId = [&](const Peer& peer) { return peer.clientId == clientId; };
    auto* server = findCarrier(serverId);
    if (!server) return EvtRes_DoNothing;
    const auto listener = std::find_if(server->m_listeners.begin(), server->m_listeners.end(), hasId);
    const auto client = std::find_if(server->m_clients.begin(), server->m_clients.end(), hasId);
    std::uint32_t line = NoLine;
    if (listener != server->m_listeners.end()) {
        line = listener->line;
        server->getEventPort()->receiveDebugDisconnection();
    } else if (client != server->m_clients.end()) {
        line = client->line;
        const auto name = client->name;
        server->getEventPort()->receiveDisconnection(name.c_str(), &event);
    } else {
        return EvtRes_DoNothing;
    }
    if (auto* still = findCarrier(serverId)) {
        std::erase_if(still->m_listeners, hasId);
        std::erase_if(still->m_clients, hasId);
    }
    release(line);
    return EvtRes_Success;
}

// Tells the client's port that its server is gone, then gives up the line and the carrier. Name,
// id and port are taken beforehand, as the carrier may not outlive the notification.
void PeerCarrierManager::loseServer(PeerCarrier& client, MemoryHolder& event) {
    const auto id = client.m_id;
    const auto name = client.m_server.name;
    auto* port = client.getEventPort();
    port->notifyDisconnectionFromServer(name.c_str(), &event);
    // The client may have let go of its carrier itself when it heard of it.
    if (auto* carrier = findCarrier(id)) {
        carrier->leave();
        port->destroyClientCarrier(carrier);
    }
}

// Whoever was connected over the line is disconnected by its end.
void PeerCarrierManager::endLine(std::uint32_t line) {
    // Ids are collected first, since the ports called below may add or destroy carriers and so
    // change the map under the loop.
    std::vector<std::uint32_t> ids;
    for (const auto& [id, carrier] : m_carriers) ids.push_back(id);
    MemoryHolder nothing;
    for (const auto id : ids) {
        const Peer* client;
        // Carrier and client are searched afresh in each round. The loop ends because
        // removeClient() takes out the client it was given, or the carrier is gone.
        while (findCarrier(id) && (client = findCarrier(id)->findClientOn(line)))
            removeClient(id, client->clientId, nothing);
        if (auto* carrier = findCarrier(id); carrier && carrier->m_server.line == line)
            loseServer(*carrier, nothing);
    }
}

// The manager keeps a plain pointer to the carrier and the carrier one to the manager, so the
// manager must live longer.
PeerCarrier::PeerCarrier(PeerCarrierManager* manager, EventPort* port, const char* name)
    : Carrier(port, name), m_manager(manager), m_id(newNumber()) {
    manager->m_carriers[m_id] = this;
}

PeerCarrier::~PeerCarrier() {
    // Has to come first: as long as the carrier stands in the map, its own entries make each of
    // its lines count as used. The peers aren't sent a disconnection from here.
    m_manager->m_carriers.erase(m_id);
    m_manager->release(m_server.line);
    for (const auto& client : m_clients) m_manager->release(client.line);
    for (const auto& listener : m_listeners) m_manager->release(listener.line);
}

std::uint32_t PeerCarrier::makePublic(MemoryHolder*) {
    const auto result = m_manager->publish(*this);
    m_public = true;
    return result;
}

// Clients and listeners are told with the holder's data, so the holder must not be null. The own
// port isn't notified of these disconnections.
std::uint32_t PeerCarrier::makeLocal(MemoryHolder* holder) {
    const auto result = m_manager->withdraw(*this);
    m_public = false;
    for (auto* peers : {&m_clients, &m_listeners})
        for (const auto& peer : std::exchange(*peers, {})) drop(peer, *holder);
    return result;
}

std::uint32_t PeerCarrier::disconnectRegisteredCarrier(std::uint32_t index, MemoryHolder* holder) {
    if (index >= m_clients.size()) return EvtRes_OutOfIndex;
    // Copied and erased before drop(), because release() would keep a line that the list still
    // names. The clients behind it move up: after index 1 is removed, the former 2 is 1.
    const auto client = m_clients[index];
    m_clients.erase(m_clients.begin() + index);
    return drop(client, *holder);
}

std::uint32_t PeerCarrier::drop(const Peer& client, const MemoryHolder& event) {
    // The message needs the line, so it goes out before the release.
    const auto result = m_manager->send(client, CarrierCommand_DisconnectRegistered, 0, event, nullptr, 0);
    m_manager->release(client.line);
    return result;
}

std::uint32_t PeerCarrier::connect(const char* serverName, MemoryHolder* holder, MemoryHolder* reply,
                                   std::uint32_t conBehave) {
    // A further attempt goes over the line of the last one, where the server knows this carrier.
    const auto line = m_manager->openLine(serverName, conBehave);
    if (line != m_server.line) leave();
    if (line == PeerCarrierManager::NoLine) return m_manager->portError();
    // Set before sending, so that the line counts as used and findPeer() already recognises the
    // server by its name. The carrier id is this carrier's own for now: the server stores it as
    // the address for its events.
    m_server = {line, m_id, 0, serverName};
    MemoryHolder request;
    request.writeString(getCarrierName());
    request.writeString(serverName);
    m_manager->writeAddress(line, request);
    request.concatenate(*holder);
    const auto result = m_manager->send(m_server, CarrierCommand_Connect, 0, request, reply, 0);
    if (result == EvtRes_Success) {
        // The reply holder must not be null, as both ids come in it. Reading them leaves the
        // cursor at what the server's port replied.
        m_server.carrierId = reply->read<std::uint32_t>();
        m_server.clientId = reply->read<std::uint32_t>();
    } else {
        // Without a name, findPeer() no longer accepts whatever number comes over the line. The
        // line itself is kept for a further attempt.
        m_server.name.clear();
    }
    return result;
}

std::uint32_t PeerCarrier::disconnect(MemoryHolder* holder) {
    if (m_server.line == PeerCarrierManager::NoLine) return EvtRes_DoNothing;
    MemoryHolder request;
    request.writeString(getCarrierName());
    request.concatenate(*holder);
    MemoryHolder reply;
    // Waits only where the transport answers a disconnection. If it fails on a line that is still
    // open, such as with a demand to retry, the connection stays as it is and the caller can try
    // again.
    const auto result = m_manager->send(m_server, CarrierCommand_Disconnect, 0, request,
                                        m_manager->answersDisconnect() ? &reply : nullptr, 0);
    // A server that has gone has nobody connected.
    if (result != EvtRes_Success && m_manager->isOpen(m_server.line)) return result;
    leave();
    return EvtRes_Success;
}

void PeerCarrier::leave() {
    // m_server is emptied before release() looks, so this carrier no longer counts as a user of
    // the line.
    m_manager->release(std::exchange(m_server, {}).line);
}

// Number and line must both match, so a number that comes over another line finds nobody. The
// pointer leads into the carrier's own lists and is valid only until they change.
const PeerCarrier::Peer* PeerCarrier::findPeer(std::uint32_t line, std::uint32_t clientId) const {
    for (const auto* peers : {&m_clients, &m_listeners})
        for (const auto& peer : *peers)
            if (peer.clientId == clientId && peer.line == line) return &peer;
    // The number comes with the answer to the request to connect, and the server may send something before.
    const bool isServer = m_server.clientId == clientId || (m_server.clientId == 0 && !m_server.name.empty());
    return isServer && m_server.line == line ? &m_server : nullptr;
}

// Leaves out the server, which callers compare by its own line.
const PeerCarrier::Peer* PeerCarrier::findClientOn(std::uint32_t line) const {
    for (const auto* peers : {&m_clients, &m_listeners})
        for (const auto& peer : *peers)
            if (peer.line == line) return &peer;
    return nullptr;
}

std::uint32_t PeerCarrier::sendEvent(const Peer& to, std::uint32_t eventType, const MemoryHolder& event,
                                     MemoryHolder* reply, std::uint32_t evtBehave) {
    // Whether there is a reply holder decides if the sender waits.
    return m_manager->send(to, reply ? CarrierCommand_EventSync : CarrierCommand_EventAsync, eventType, event,
                           reply, evtBehave);
}

std::uint32_t PeerCarrier::sendRegisteredCarrier(std::uint32_t index, std::uint32_t eventType,
                                                 MemoryHolder* holder, MemoryHolder* reply,
                                                 std::uint32_t evtBehave) {
    // The index counts clients only, not listeners.
    if (index >= m_clients.size()) return EvtRes_OutOfIndex;
    return sendEvent(m_clients[index], eventType, *holder, reply, evtBehave);
}

std::uint32_t PeerCarrier::sendConnectedCarrier(std::uint32_t eventType, MemoryHolder* holder,
                                                MemoryHolder* reply, std::uint32_t evtBehave) {
    // Without a connection there is no line, and send() answers EvtRes_DoNothing.
    return sendEvent(m_server, eventType, *holder, reply, evtBehave);
}

std::uint32_t PeerCarrier::sendRegisteredCarrierReturn(std::uint32_t index, std::uint32_t result,
                                                       MemoryHolder* reply) {
    if (index >= m_clients.size()) return EvtRes_OutOfIndex;
    // The reply must carry the number of its question: for an event with getQuestion() 3, the port
    // calls setQuestion(3) on the reply before it comes here.
    return m_manager->answer(m_clients[index], reply->getQuestion(), result, *reply);
}

std::uint32_t PeerCarrier::sendDebugCarrier(std::uint32_t type, MemoryHolder* holder) {
    std::uint32_t result = EvtRes_Success;
    // Works on a copy, so the list may change while events are sent. A failure doesn't keep the
    // other listeners from getting the event; the last one is reported.
    for (const auto& listener : std::vector(m_listeners))
        if (const auto sent = sendEvent(listener, type, *holder, nullptr, 0); sent != EvtRes_Success)
            result = sent;
    return result;
}

} // namespace EvtSrv
