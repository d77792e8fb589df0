/*
 * Declares the transport for ports that share one address space: a manager that knows its carriers
 * by name and by id, and the carrier that links one port to its peers. Carriers enter and leave
 * the manager's list in their constructor and destructor, and two carriers are joined by an entry
 * in the server's m_clients and the client's m_server. The pointers in these lists own nothing.
 */
#pragma once

#include "syssrv/evtsrv/carrier.h"

#include <vector>

namespace EvtSrv {

class DirectCarrier;
class EventPortManager;

// The transport within one address space: a send calls the receiving port on the sender's thread, and the
// reply is there when the call returns.
class SONORAK_TARNSYSSRV_EXPORT DirectCarrierManager final : public CarrierManager {
public:
    explicit DirectCarrierManager(EventPortManager* manager) : m_manager(manager) {}

    _CarrierKind getCarrierKind() const override { return CarrierKind_Direct; }
    Carrier* createCarrier(EventPort* port, const char* name) override;
    bool canConnectCarrier(const char* serverName, std::uint32_t conBehave) override;
    // Delivers an event that was queued while its port was held. It is dropped when the sender or the
    // receiver is gone.
    std::uint32_t execEvent(MemoryHolder& holder) override;

private:
    // Carriers keep m_carriers and m_nextId up to date themselves.
    friend class DirectCarrier;

    DirectCarrier* findServer(const char* name) const;
    DirectCarrier* findCarrier(std::uint32_t id) const;
    void queueEvent(const DirectCarrier& from, const DirectCarrier& to, std::uint32_t eventType,
                    const MemoryHolder& holder, std::uint32_t evtBehave);

    EventPortManager* m_manager;
    std::vector<DirectCarrier*> m_carriers; // in the order of their creation
    // Starting at 1 leaves 0 free as the "no such client" answer of getRegisteredCarrierId.
    std::uint32_t m_nextId = 1;
};

class SONORAK_TARNSYSSRV_EXPORT DirectCarrier final : public Carrier {
public:
    DirectCarrier(DirectCarrierManager* manager, EventPort* port, const char* name);
    ~DirectCarrier() override;

    _CarrierKind getCarrierKind() const override { return CarrierKind_Direct; }
    std::uint32_t makePublic(MemoryHolder* holder) override;
    std::uint32_t makeLocal(MemoryHolder* holder) override;
    std::uint32_t disconnectRegisteredCarrier(std::uint32_t index, MemoryHolder* holder) override;
    std::uint32_t connect(const char* serverName, MemoryHolder* holder, MemoryHolder* reply,
                          std::uint32_t conBehave) override;
    std::uint32_t disconnect(MemoryHolder* holder) override;
    std::uint32_t getRegisteredCarriersSum() const override {
        return static_cast<std::uint32_t>(m_clients.size());
    }
    const char* getRegisteredCarrierName(std::uint32_t index) const override;
    // The empty name tells EventPort that this carrier is not a connected client.
    const char* getConnectedCarrierName() const override {
        return m_server ? m_server->getCarrierName() : "";
    }
    std::uint32_t sendRegisteredCarrier(std::uint32_t index, std::uint32_t eventType, MemoryHolder* holder,
                                        MemoryHolder* reply, std::uint32_t evtBehave) override;
    std::uint32_t sendConnectedCarrier(std::uint32_t eventType, MemoryHolder* holder, MemoryHolder* reply,
                                       std::uint32_t evtBehave) override;
    // Unlike the index, which shifts when an earlier client leaves, the id stays with the client,
    // so a sender can find it again.
    std::uint32_t getRegisteredCarrierId(std::uint32_t index) const override {
        return index < m_clients.size() ? m_clients[index]->m_id : 0;
    }

private:
    friend class DirectCarrierManager;

    std::uint32_t send(DirectCarrier& peer, std::uint32_t eventType, MemoryHolder* holder,
                       MemoryHolder* reply, std::uint32_t evtBehave);
    // The caller must have taken the client off m_clients before.
    std::uint32_t drop(DirectCarrier* client, MemoryHolder* holder);

    DirectCarrierManager* m_manager;
    std::uint32_t m_id; // never used again
    bool m_public = false;
    // Also holds a client whose connection the server's port is still deciding on.
    std::vector<DirectCarrier*> m_clients;
    // Set once the server has accepted, and cleared by the server's destructor if that comes
    // first.
    DirectCarrier* m_server = nullptr;
};

} // namespace EvtSrv
