#pragma once

#include "syssrv/evtsrv/eventport.h"

#include <string>

namespace EvtSrv {

// What a station is derived from. It calls an operation for each event of a broker, and sends events to the
// broker with a client index. A sender is the name of the client that the broker is.
//
// An event comes with its cursor behind the items that are arguments, and what is passed on begins at the
// cursor, unless it says otherwise.
class SONORAK_TARNSYSSRV_EXPORT CgcpBrokerServer : public EventPort {
public:
    using EventPort::EventPort;

    std::uint32_t receiveMain(const char* sender, std::uint32_t eventType, MemoryHolder* event,
                              MemoryHolder* reply) override;

    virtual std::uint32_t receiveCgcpMakePublic(const char* sender, const std::string& name,
                                                MemoryHolder& event, std::uint32_t id, std::uint32_t& newId) {
        return EvtRes_DoNothing;
    }
    virtual void receiveCgcpMakeLocal(std::uint32_t id) {}
    virtual void receiveCgcpDisconnectRegisteredCarrier(std::uint32_t server, std::uint32_t client,
                                                        MemoryHolder& event) {}
    // Answered by sendCgcpReturnEvent.
    virtual void receiveCgcpConnection(const char* sender, const std::string& clientName,
                                       const std::string& serverName, MemoryHolder& event, std::uint32_t id) {
    }
    virtual void receiveCgcpDisconnection(std::uint32_t client, std::uint32_t server, MemoryHolder& event) {}
    // The cursor stands in front of the ids: the event can be passed on as the answer to the connection.
    virtual void receiveCgcpRegisterCarrierReturn(const char* sender, std::uint32_t server,
                                                  std::uint32_t client, std::uint32_t result,
                                                  MemoryHolder& event) {}
    // A synchronous event is answered by sendCgcpReturnEvent.
    virtual void receiveCgcpEvent(std::uint32_t source, std::uint32_t destination, std::uint32_t eventType,
                                  MemoryHolder& event, std::uint32_t evtBehave, bool synchronous) {}
    virtual void receiveCgcpEventSyncReturn(std::uint32_t destination, std::uint32_t source,
                                            std::uint32_t result, MemoryHolder& event) {}

    std::uint32_t sendCgcpRegisterCarrier(std::uint32_t broker, const std::string& clientName,
                                          const MemoryHolder& data, std::uint32_t client,
                                          std::uint32_t server);
    std::uint32_t sendCgcpEvent(std::uint32_t broker, std::uint32_t source, std::uint32_t destination,
                                std::uint32_t eventType, const MemoryHolder& event, std::uint32_t evtBehave,
                                bool synchronous);
    // Answers the question whose number the data has.
    std::uint32_t sendCgcpReturnEvent(std::uint32_t broker, std::uint32_t result, const MemoryHolder& data);
    // These two pass on all of the data.
    std::uint32_t sendCgcpDisconnectRegisteredCarrier(std::uint32_t broker, const MemoryHolder& data,
                                                      std::uint32_t client, std::uint32_t server);
    std::uint32_t sendCgcpUnregisterCarrier(std::uint32_t broker, const MemoryHolder& data,
                                            std::uint32_t client, std::uint32_t server);

private:
    std::uint32_t pass(std::uint32_t broker, std::uint32_t eventType, MemoryHolder event,
                       const MemoryHolder& data, std::uint32_t evtBehave);
};

} // namespace EvtSrv
