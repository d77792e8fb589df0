#pragma once

#include "syssrv/evtsrv/memoryholder.h"

#include <cstdint>

// Ports of processes that can't reach each other meet at a station, a port that relays their events. Each
// process has a broker, which is connected to the station by any of the other transports. The station gives
// carriers their ids, which are never 0.
//
// What travels between broker and station begins with texts (writeString) and numbers of 32 bits, and ends
// with the data that it carries for the ports:
//   MakePublic                  name, id of the carrier (0 while it has none), data; answered by its new id
//                               and a result
//   MakeLocal                   id
//   Connect                     name of the client, name of the server, id of the client (0 while it has none),
//                               data; answered later by the payload of RegisterCarrierReturn
//   RegisterCarrier             name of the client, client, server, data
//   RegisterCarrierReturn       server, client, result, the server's answer
//   Disconnect                  client, server, data. The server's broker gets it as UnregisterCarrier
//   DisconnectRegisteredCarrier a server drops a client: server, client, data. The client's broker gets it
//                               with client and server exchanged
//   Event                       source, destination, event type, behaviour, payload. The other broker gets it as
//                               EventAsync, or as EventSync when it is a question, which is answered later
//   EventSyncReturn             destination and source of the question, result, the answer
// Only MakePublic, Connect and questions are sent synchronously. An event and its answer keep the number of
// the question in their headers all the way.
namespace EvtSrv::CgcpBroker {

inline constexpr const char* CgcpStationName = "Port_Cgcps";
inline constexpr std::uint32_t CarrierId_Void = 0;

inline constexpr std::uint32_t EvtTyp_ToStation_MakePublic = 0;
inline constexpr std::uint32_t EvtTyp_ToStation_MakeLocal = 1;
inline constexpr std::uint32_t EvtTyp_ToStation_DisconnectRegisteredCarrier = 2;
inline constexpr std::uint32_t EvtTyp_ToManager_DisconnectRegisteredCarrier = 3;
inline constexpr std::uint32_t EvtTyp_ToStation_Connect = 10;
inline constexpr std::uint32_t EvtTyp_ToStation_Disconnect = 11;
inline constexpr std::uint32_t EvtTyp_ToManager_RegisterCarrier = 20;
inline constexpr std::uint32_t EvtTyp_ToStation_RegisterCarrierReturn = 21;
inline constexpr std::uint32_t EvtTyp_ToManager_UnregisterCarrier = 22;
inline constexpr std::uint32_t EvtTyp_ToStation_Event = 30;
inline constexpr std::uint32_t EvtTyp_ToManager_EventAsync = 31;
inline constexpr std::uint32_t EvtTyp_ToManager_EventSync = 32;
inline constexpr std::uint32_t EvtTyp_ToStation_EventSyncReturn = 33;

inline void put(MemoryHolder& event, std::uint32_t value) {
    event.write(value);
}
inline void put(MemoryHolder& event, std::string_view text) {
    event.writeString(text);
}

// The beginning of an event.
template <typename... Items>
MemoryHolder startEvent(const Items&... items) {
    MemoryHolder event;
    (put(event, items), ...);
    return event;
}

} // namespace EvtSrv::CgcpBroker
