#pragma once

#include "syssrv/evtsrv/carrier.h"
#include "syssrv/evtsrv/eventport.h"

#include <map>
#include <string>
#include <vector>

namespace EvtSrv {

class CgcpCarrier;

// The transport through a station, and this process's broker (cgcpbroker.h). It is asked after the others,
// and takes every name that they can't reach. All that it receives comes over the broker's own connection.
class SONORAK_TARNSYSSRV_EXPORT CgcpCarrierManager final : public CarrierManager, public EventPort {
public:
    // Waits for the station as long as any connection may take.
    explicit CgcpCarrierManager(EventPortManager* manager);

    _CarrierKind getCarrierKind() const override { return CarrierKind_Cgcp; }
    Carrier* createCarrier(EventPort* port, const char* name) override;
    bool canConnectCarrier(const char* serverName, std::uint32_t conBehave) override;
    // Delivers an event that was queued while its port was held.
    std::uint32_t execEvent(MemoryHolder& event) override;

    std::uint32_t receiveMain(const char* sender, std::uint32_t eventType, MemoryHolder* event,
                              MemoryHolder* reply) override;
    void notifyDisconnectionFromServer(const char* serverName, MemoryHolder* event) override;

private:
    friend class CgcpCarrier;

    bool hasStation() const { return getCarriersSum() > 0; }
    std::uint32_t tellStation(std::uint32_t eventType, MemoryHolder event, MemoryHolder* reply = nullptr,
                              std::uint32_t evtBehave = 0);
    CgcpCarrier* findCarrier(std::uint32_t id) const;
    void registerClient(MemoryHolder& event);
    void removeClient(std::uint32_t serverId, std::uint32_t clientId, MemoryHolder& event);
    void loseServer(std::uint32_t clientId, std::uint32_t serverId, MemoryHolder& event);
    void deliver(MemoryHolder& event, bool isQuestion);

    std::map<std::uint32_t, CgcpCarrier*> m_carriers; // those that have an id
};

class SONORAK_TARNSYSSRV_EXPORT CgcpCarrier final : public Carrier {
public:
    CgcpCarrier(CgcpCarrierManager* broker, EventPort* port, const char* name)
        : Carrier(port, name), m_broker(broker) {}
    ~CgcpCarrier() override { m_broker->m_carriers.erase(m_id); }

    _CarrierKind getCarrierKind() const override { return CarrierKind_Cgcp; }
    std::uint32_t makePublic(MemoryHolder* holder) override;
    std::uint32_t makeLocal(MemoryHolder* holder) override;
    std::uint32_t disconnectRegisteredCarrier(std::uint32_t index, MemoryHolder* holder) override;
    std::uint32_t connect(const char* serverName, MemoryHolder* holder, MemoryHolder* reply,
                          std::uint32_t conBehave) override;
    std::uint32_t disconnect(MemoryHolder* holder) override;
    std::uint32_t getRegisteredCarriersSum() const override {
        return static_cast<std::uint32_t>(m_clients.size());
    }
    const char* getRegisteredCarrierName(std::uint32_t index) const override {
        return index < m_clients.size() ? m_clients[index].name.c_str() : "";
    }
    const char* getConnectedCarrierName() const override { return m_server.name.c_str(); }
    std::uint32_t sendRegisteredCarrier(std::uint32_t index, std::uint32_t eventType, MemoryHolder* holder,
                                        MemoryHolder* reply, std::uint32_t evtBehave) override;
    std::uint32_t sendRegisteredCarrierReturn(std::uint32_t index, std::uint32_t result,
                                              MemoryHolder* reply) override;
    std::uint32_t sendConnectedCarrier(std::uint32_t eventType, MemoryHolder* holder, MemoryHolder* reply,
                                       std::uint32_t evtBehave) override;
    void flush(int elapsed) override { m_broker->EventPort::flush(elapsed); }
    std::uint32_t getRegisteredCarrierId(std::uint32_t index) const override {
        return index < m_clients.size() ? m_clients[index].id : 0;
    }

private:
    friend class CgcpCarrierManager;
    struct Peer {
        std::uint32_t id = 0;
        std::string name;
    };

    void takeId(std::uint32_t id);
    const Peer* findPeer(std::uint32_t id) const;
    std::uint32_t sendEvent(std::uint32_t to, std::uint32_t eventType, const MemoryHolder& event,
                            MemoryHolder* reply, std::uint32_t evtBehave);

    CgcpCarrierManager* const m_broker;
    std::uint32_t m_id = 0;
    std::vector<Peer> m_clients;
    Peer m_server;
};

} // namespace EvtSrv
