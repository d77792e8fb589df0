/*
 * Connects ports of one process by plain function calls: a client carrier finds a public server
 * carrier by name, enters itself in that server's client list and from then on calls straight into
 * the other port. An event that a held port puts off is duplicated, stamped with both carriers'
 * ids and handed to the port manager, and execEvent delivers it later. Calls into a port may
 * destroy carriers, so connect, disconnect and drop remember an id and look it up in the manager's
 * carrier list before they touch such a carrier again.
 */
#include "syssrv/evtsrv/directcarrier.h"

#include "syssrv/evtsrv/behave.h"
#include "syssrv/evtsrv/eventport.h"
#include "syssrv/evtsrv/eventportmanager.h"
#include "syssrv/evtsrv/memoryholder.h"

#include <algorithm>
#include <cstring>

namespace EvtSrv {

Carrier* DirectCarrierManager::createCarrier(EventPort* port, const char* name) {
    return new DirectCarrier(this, port, name);
}

bool DirectCarrierManager::canConnectCarrier(const char* serverName, std::uint32_t conBehave) {
    // The answer holds for this moment only: connect searches for the server again and fails with
    // EvtRes_LpcPortError if it has gone by then.
    return !(conBehave & ConBehave_DisableSameAddressArea) && findServer(serverName);
}

DirectCarrier* DirectCarrierManager::findServer(const char* name) const {
    // Carriers that are not public are passed over even if the name fits. If two public ones share
    // a name, the older one wins.
    for (auto* carrier : m_carriers)
        if (carrier->m_public && std::strcmp(carrier->getCarrierName(), name) == 0) return carrier;
    return nullptr;
}

DirectCarrier* DirectCarrierManager::findCarrier(std::uint32_t id) const {
    // Ids grow with each new carrier and erasing keeps the order, so the list stays sorted and a
    // binary search works. With ids 1, 3 and 4, a search for 2 stops at 3, and the comparison
    // below turns that into null.
    const auto found =
        std::lower_bound(m_carriers.begin(), m_carriers.end(), id,
                         [](const auto* carrier, std::uint32_t wanted) { return carrier->m_id < wanted; });
    return found != m_carriers.end() && (*found)->m_id == id ? *found : nullptr;
}

void DirectCarrierManager::queueEvent(const DirectCarrier& from, const DirectCarrier& to,
                                      std::uint32_t eventType, const MemoryHolder& holder,
                                      std::uint32_t evtBehave) {
    // The sender may write into its holder again, so the queue keeps an event of its own.
    const std::unique_ptr<MemoryHolder> event(holder.duplicate());
    auto header = readHeader(*event);
    // The header carries ids instead of pointers because either carrier may be destroyed before
    // the event is delivered.
    header.destinationRegId = to.m_id;
    header.sourceRegId = from.m_id;
    header.eventType = eventType;
    header.behave = evtBehave;
    writeHeader(*event, header);
    m_manager->stackSuspendEvent(*event, this);
}

std::uint32_t DirectCarrierManager::execEvent(MemoryHolder& holder) {
    const auto header = readHeader(holder);
    auto* from = findCarrier(header.sourceRegId);
    auto* to = findCarrier(header.destinationRegId);
    if (!from || !to) return EvtRes_DoNothing;
    // The null reply marks the event as asynchronous. A port that is held again therefore answers
    // EvtRes_Suspend here, unless the behave flags discard the event or bypass the hold.
    holder.rewind();
    return to->getEventPort()->receive(from->getCarrierName(), header.eventType, &holder, nullptr,
                                       header.behave);
}

DirectCarrier::DirectCarrier(DirectCarrierManager* manager, EventPort* port, const char* name)
    : Carrier(port, name), m_manager(manager), m_id(manager->m_nextId++) {
    manager->m_carriers.push_back(this);
}

// Cuts the links on both sides, so that neither the manager, a server nor a client keeps a pointer
// to the freed carrier. No port is told; that is the job of disconnect and drop.
DirectCarrier::~DirectCarrier() {
    std::erase(m_manager->m_carriers, this);
    if (m_server) std::erase(m_server->m_clients, this);
    for (auto* client : m_clients) client->m_server = nullptr;
}

std::uint32_t DirectCarrier::makePublic(MemoryHolder*) {
    m_public = true;
    return EvtRes_Success;
}

std::uint32_t DirectCarrier::makeLocal(MemoryHolder* holder) {
    // Cleared first, so that a port notified below can't find this server and connect again.
    m_public = false;
    while (!m_clients.empty()) {
        auto* client = m_clients.front();
        // The client leaves the list before its port is called, since that port may change the
        // list. The loop then starts again from the front.
        m_clients.erase(m_clients.begin());
        drop(client, holder);
    }
    return EvtRes_Success;
}

std::uint32_t DirectCarrier::disconnectRegisteredCarrier(std::uint32_t index, MemoryHolder* holder) {
    if (index >= m_clients.size()) return EvtRes_OutOfIndex;
    auto* client = m_clients[index];
    m_clients.erase(m_clients.begin() + index);
    return drop(client, holder);
}

std::uint32_t DirectCarrier::drop(DirectCarrier* client, MemoryHolder* holder) {
    // A client whose connect is still running is already in m_clients but has no m_server yet; it
    // is not notified.
    if (client->m_server != this) return EvtRes_LpcPortError;
    auto* port = client->getEventPort();
    // Copied because the notification may destroy this carrier as well as the client.
    auto* manager = m_manager;
    const auto id = client->m_id;
    holder->rewind();
    port->notifyDisconnectionFromServer(getCarrierName(), holder);
    // The client may have let go of its carrier itself when it heard of it.
    if (manager->findCarrier(id)) {
        // The client has already left m_clients, so this server's destructor would not clear the
        // link. The client's destructor would follow it.
        client->m_server = nullptr;
        port->destroyClientCarrier(client);
    }
    return EvtRes_Success;
}

std::uint32_t DirectCarrier::connect(const char* serverName, MemoryHolder* holder, MemoryHolder* reply,
                                     std::uint32_t) {
    auto* server = m_manager->findServer(serverName);
    if (!server) return EvtRes_LpcPortError;
    // Entered before the server's port is asked, so that receiveConnection can already find the
    // client by its name.
    server->m_clients.push_back(this);
    const auto id = server->m_id;
    holder->rewind();
    const auto result = server->getEventPort()->receiveConnection(getCarrierName(), holder, reply);
    if (reply) reply->rewind();
    if (!m_manager->findCarrier(id)) return EvtRes_LpcPortError; // the server has become local meanwhile
    // Only an accepted client gets its m_server. A refused one leaves the list again, because
    // EventPort::connect may repeat the call with the same carrier.
    if (result == EvtRes_Success)
        m_server = server;
    else
        std::erase(server->m_clients, this);
    return result;
}

std::uint32_t DirectCarrier::disconnect(MemoryHolder* holder) {
    if (!m_server) return EvtRes_LpcPortError;
    const auto& clients = m_server->m_clients;
    // A server that is dropping this client has already taken it off the list; its port is then
    // not called back.
    if (std::find(clients.begin(), clients.end(), this) != clients.end()) {
        auto* manager = m_manager;
        const auto id = m_id;
        holder->rewind();
        m_server->getEventPort()->receiveDisconnection(getCarrierName(), holder);
        if (!manager->findCarrier(id)) return EvtRes_Success; // the server has dropped this client meanwhile
        // The link is null by now if the server was destroyed during the call.
        if (m_server) std::erase(m_server->m_clients, this);
    }
    m_server = nullptr;
    return EvtRes_Success;
}

const char* DirectCarrier::getRegisteredCarrierName(std::uint32_t index) const {
    return index < m_clients.size() ? m_clients[index]->getCarrierName() : "";
}

std::uint32_t DirectCarrier::sendRegisteredCarrier(std::uint32_t index, std::uint32_t eventType,
                                                   MemoryHolder* holder, MemoryHolder* reply,
                                                   std::uint32_t evtBehave) {
    if (index >= m_clients.size()) return EvtRes_OutOfIndex;
    return send(*m_clients[index], eventType, holder, reply, evtBehave);
}

std::uint32_t DirectCarrier::sendConnectedCarrier(std::uint32_t eventType, MemoryHolder* holder,
                                                  MemoryHolder* reply, std::uint32_t evtBehave) {
    return m_server ? send(*m_server, eventType, holder, reply, evtBehave) : EvtRes_LpcPortError;
}

// The receiver may destroy either carrier. Only a held port answers Suspend, and then nothing has run.
std::uint32_t DirectCarrier::send(DirectCarrier& peer, std::uint32_t eventType, MemoryHolder* holder,
                                  MemoryHolder* reply, std::uint32_t evtBehave) {
    // Needed on each call: EventPort::sendTo repeats a send with the same holder, which may have
    // been read already.
    holder->rewind();
    const auto result = peer.getEventPort()->receive(getCarrierName(), eventType, holder, reply, evtBehave);
    if (reply) reply->rewind();
    if (result != EvtRes_Suspend) return result;
    m_manager->queueEvent(*this, peer, eventType, *holder, evtBehave);
    // Success here means that the event is queued, not that the receiver has handled it.
    // EvtRes_Retry, in contrast, has gone back to the sender above.
    return EvtRes_Success;
}

} // namespace EvtSrv
