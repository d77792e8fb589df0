#include "syssrv/evtsrv/cgcpbrokerserver.h"

#include "syssrv/evtsrv/cgcpbroker.h"

namespace EvtSrv {

using namespace CgcpBroker;

std::uint32_t CgcpBrokerServer::receiveMain(const char* sender, std::uint32_t eventType, MemoryHolder* event,
                                            MemoryHolder* reply) {
    const auto number = [&] { return event->read<std::uint32_t>(); };
    const auto text = [&] { return std::string(event->readString()); };
    switch (eventType) {
    case EvtTyp_ToStation_MakePublic: {
        const auto name = text();
        const auto id = number();
        std::uint32_t newId = CarrierId_Void;
        const auto result = receiveCgcpMakePublic(sender, name, *event, id, newId);
        if (reply) *reply += startEvent(newId, result);
        return EvtRes_Success;
    }
    case EvtTyp_ToStation_MakeLocal:
        receiveCgcpMakeLocal(number());
        return EvtRes_Success;
    case EvtTyp_ToStation_DisconnectRegisteredCarrier: {
        const auto server = number(), client = number();
        receiveCgcpDisconnectRegisteredCarrier(server, client, *event);
        return EvtRes_Success;
    }
    case EvtTyp_ToStation_Connect: {
        const auto client = text(), server = text();
        const auto id = number();
        receiveCgcpConnection(sender, client, server, *event, id);
        return EvtRes_DiscardReturn;
    }
    case EvtTyp_ToStation_Disconnect: {
        const auto client = number(), server = number();
        receiveCgcpDisconnection(client, server, *event);
        return EvtRes_Success;
    }
    case EvtTyp_ToStation_RegisterCarrierReturn: {
        const auto answer = static_cast<std::int32_t>(event->cursor());
        const auto server = number(), client = number(), result = number();
        event->seek(answer, 0);
        receiveCgcpRegisterCarrierReturn(sender, server, client, result, *event);
        return EvtRes_Success;
    }
    case EvtTyp_ToStation_Event: {
        const auto source = number(), destination = number(), type = number(), behave = number();
        receiveCgcpEvent(source, destination, type, *event, behave, reply);
        return reply ? EvtRes_DiscardReturn : EvtRes_Success;
    }
    case EvtTyp_ToStation_EventSyncReturn: {
        const auto destination = number(), source = number(), result = number();
        receiveCgcpEventSyncReturn(destination, source, result, *event);
        return EvtRes_Success;
    }
    default:
        return EvtRes_DoNothing;
    }
}

std::uint32_t CgcpBrokerServer::pass(std::uint32_t broker, std::uint32_t eventType, MemoryHolder event,
                                     const MemoryHolder& data, std::uint32_t evtBehave) {
    event.concatenateRest(data);
    event.setQuestion(data.getQuestion());
    return sendClientPort(broker, eventType, &event, nullptr, evtBehave);
}

std::uint32_t CgcpBrokerServer::sendCgcpRegisterCarrier(std::uint32_t broker, const std::string& clientName,
                                                        const MemoryHolder& data, std::uint32_t client,
                                                        std::uint32_t server) {
    return pass(broker, EvtTyp_ToManager_RegisterCarrier, startEvent(clientName, client, server), data,
                EvtBehave_Void);
}

std::uint32_t CgcpBrokerServer::sendCgcpEvent(std::uint32_t broker, std::uint32_t source,
                                              std::uint32_t destination, std::uint32_t eventType,
                                              const MemoryHolder& event, std::uint32_t evtBehave,
                                              bool synchronous) {
    return pass(broker, synchronous ? EvtTyp_ToManager_EventSync : EvtTyp_ToManager_EventAsync,
                startEvent(source, destination, eventType, evtBehave), event, evtBehave);
}

std::uint32_t CgcpBrokerServer::sendCgcpReturnEvent(std::uint32_t broker, std::uint32_t result,
                                                    const MemoryHolder& data) {
    MemoryHolder answer;
    answer.concatenateRest(data);
    answer.setQuestion(data.getQuestion());
    return sendClientPortReturn(broker, result, &answer);
}

std::uint32_t CgcpBrokerServer::sendCgcpDisconnectRegisteredCarrier(std::uint32_t broker,
                                                                    const MemoryHolder& data,
                                                                    std::uint32_t client,
                                                                    std::uint32_t server) {
    return pass(broker, EvtTyp_ToManager_DisconnectRegisteredCarrier, startEvent(client, server),
                MemoryHolder(data), EvtBehave_Void);
}

std::uint32_t CgcpBrokerServer::sendCgcpUnregisterCarrier(std::uint32_t broker, const MemoryHolder& data,
                                                          std::uint32_t client, std::uint32_t server) {
    return pass(broker, EvtTyp_ToManager_UnregisterCarrier, startEvent(client, server), MemoryHolder(data),
                EvtBehave_Void);
}

} // namespace EvtSrv
