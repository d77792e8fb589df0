#pragma once

#include "syssrv/evtsrv/carrier.h"

#include <map>
#include <string>
#include <utility>
#include <vector>

namespace EvtSrv {

class EventPortManager;
class PeerCarrier;

// What the transports have in common whose ports can't call each other. An event travels with its header,
// whose command says what it is, and the answer to a question comes back as an event, too.
//
// A line leads to another port manager. Lines and carriers have numbers that are never given again. An event
// counts only when its sender is connected here, and comes on the line on which it was connected.
class SONORAK_TARNSYSSRV_EXPORT PeerCarrierManager : public CarrierManager {
public:
    Carrier* createCarrier(EventPort* port, const char* name) override;
    std::uint32_t execEvent(MemoryHolder& event) override;
    std::uint32_t execEventInSync(std::uint16_t command, MemoryHolder& event) override;

protected:
    friend class PeerCarrier;

    static constexpr std::uint32_t NoLine = 0;
    // Comes from a transport instead of further events of a line that has ended.
    static constexpr std::uint16_t CarrierCommand_LineEnd = 8;

    explicit PeerCarrierManager(EventPortManager* manager) : m_manager(manager) {}

    // As it stands in messages.
    virtual const char* className() const = 0;
    // What a failure to reach a peer is called.
    virtual std::uint32_t portError() const = 0;
    // A line to whoever serves this name; NoLine when nobody does.
    virtual std::uint32_t openLine(const char* serverName, std::uint32_t conBehave) = 0;
    virtual bool isOpen(std::uint32_t line) const = 0;
    // No carrier uses the line any more.
    virtual void releaseLine(std::uint32_t line) {}
    // Sends the payload of the event behind this header. What can be delayed may wait for the next flush.
    virtual std::uint32_t write(std::uint32_t line, const event_header_t& header, const MemoryHolder& event,
                                bool canDelay) = 0;
    virtual std::uint32_t publish(PeerCarrier& carrier) = 0;
    virtual std::uint32_t withdraw(PeerCarrier& carrier) = 0;
    // What a request to connect says about the way back, between the names and the data.
    virtual void writeAddress(std::uint32_t line, MemoryHolder& request) {}
    virtual void skipAddress(MemoryHolder& request) {}
    virtual bool answersDisconnect() const { return false; }

    // Prepares an event that came on this line for execEvent. The answer is false when it counts for nothing.
    bool admit(MemoryHolder& event, std::uint32_t line);
    bool isUsed(std::uint32_t line) const;
    // As isUsed, without those who still wait for an answer to their request.
    bool isConnectedOver(std::uint32_t line) const;
    PeerCarrier* findServer(const std::string& name) const;
    // Whether another carrier of this manager has published the same name.
    bool isServedByOther(const PeerCarrier& server) const;
    // Another carrier serves its name from now on.
    void hide(PeerCarrier& server);
    // Who sends an event and who gets it, for messages.
    std::pair<std::string, std::string> namesOfEnds(std::uint32_t line, const event_header_t& header) const;
    PeerCarrier* findCarrier(std::uint32_t id) const;

    EventPortManager* const m_manager;

private:
    struct Peer {
        std::uint32_t line = NoLine;
        std::uint32_t carrierId = 0; // the other end's carrier
        std::uint32_t clientId = 0;  // what the server calls the client
        std::string name;
    };
    struct Request; // to connect

    std::uint32_t send(const Peer& to, std::uint16_t command, std::uint32_t eventType,
                       const MemoryHolder& event, MemoryHolder* reply, std::uint32_t evtBehave);
    std::uint32_t answer(const Peer& to, std::uint8_t question, std::uint32_t result,
                         const MemoryHolder& reply);
    Request readRequest(MemoryHolder& event, const event_header_t& header, const char* function);
    std::uint32_t registerClient(const Request& request, MemoryHolder& event, const event_header_t& header);
    std::uint32_t connectInSync(MemoryHolder& event, event_header_t header);
    std::uint32_t disconnectInSync(MemoryHolder& event, event_header_t header);
    std::uint32_t removeClient(std::uint32_t serverId, std::uint32_t clientId, MemoryHolder& event);
    void loseServer(PeerCarrier& client, MemoryHolder& event);
    void endLine(std::uint32_t line);
    void release(std::uint32_t line);

    std::map<std::uint32_t, PeerCarrier*> m_carriers;
};

class SONORAK_TARNSYSSRV_EXPORT PeerCarrier final : public Carrier {
public:
    PeerCarrier(PeerCarrierManager* manager, EventPort* port, const char* name);
    ~PeerCarrier() override;

    _CarrierKind getCarrierKind() const override { return m_manager->getCarrierKind(); }
    std::uint32_t makePublic(MemoryHolder* holder) override;
    std::uint32_t makeLocal(MemoryHolder* holder) override;
    std::uint32_t disconnectRegisteredCarrier(std::uint32_t index, MemoryHolder* holder) override;
    std::uint32_t connect(const char* serverName, MemoryHolder* holder, MemoryHolder* reply,
                          std::uint32_t conBehave) override;
    std::uint32_t disconnect(MemoryHolder* holder) override;
    std::uint32_t getRegisteredCarriersSum() const override {
        return static_cast<std::uint32_t>(m_clients.size());
    }
    std::uint32_t getDebugCarriersSum() const override {
        return static_cast<std::uint32_t>(m_listeners.size());
    }
    const char* getRegisteredCarrierName(std::uint32_t index) const override {
        return index < m_clients.size() ? m_clients[index].name.c_str() : "";
    }
    const char* getConnectedCarrierName() const override { return m_server.name.c_str(); }
    std::uint32_t sendRegisteredCarrier(std::uint32_t index, std::uint32_t eventType, MemoryHolder* holder,
                                        MemoryHolder* reply, std::uint32_t evtBehave) override;
    // The reply's header has the number of the question, or 0.
    std::uint32_t sendRegisteredCarrierReturn(std::uint32_t index, std::uint32_t result,
                                              MemoryHolder* reply) override;
    std::uint32_t sendConnectedCarrier(std::uint32_t eventType, MemoryHolder* holder, MemoryHolder* reply,
                                       std::uint32_t evtBehave) override;
    std::uint32_t sendDebugCarrier(std::uint32_t type, MemoryHolder* holder) override;
    void flush(int elapsed) override { m_manager->flush(elapsed); }
    std::uint32_t getRegisteredCarrierId(std::uint32_t index) const override {
        return index < m_clients.size() ? m_clients[index].clientId : 0;
    }

private:
    friend class PeerCarrierManager;
    using Peer = PeerCarrierManager::Peer;

    std::uint32_t sendEvent(const Peer& to, std::uint32_t eventType, const MemoryHolder& event,
                            MemoryHolder* reply, std::uint32_t evtBehave);
    std::uint32_t drop(const Peer& client, const MemoryHolder& event);
    const Peer* findPeer(std::uint32_t line, std::uint32_t clientId) const;
    const Peer* findClientOn(std::uint32_t line) const;
    void leave();

    PeerCarrierManager* const m_manager;
    const std::uint32_t m_id;
    bool m_public = false;
    std::vector<Peer> m_clients;
    std::vector<Peer> m_listeners; // clients that hear of all that the port does
    Peer m_server;
};

} // namespace EvtSrv
