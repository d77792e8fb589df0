#pragma once

#include "syssrv/evtsrv/results.h"
#include "syssrv/export.h"

#include <cstdint>
#include <string>

namespace EvtSrv {

class EventPort;
class MemoryHolder;

enum _CarrierKind : std::uint32_t {
    CarrierKind_Direct = 1,   // direct calls within one address space
    CarrierKind_Thread = 2,   // between threads of one process
    CarrierKind_MailSlot = 3, // between processes of one computer
    CarrierKind_Socket = 4,   // over the network
    CarrierKind_Cgcp = 5,     // through a broker
};

// One end of a port's connection over one transport. A server carrier has registered clients, numbered in the
// order in which they came; a client carrier has one server.
class SONORAK_TARNSYSSRV_EXPORT Carrier {
public:
    Carrier(EventPort* port, const char* name) : m_port(port), m_name(name) {}
    Carrier(const Carrier&) = delete;
    Carrier& operator=(const Carrier&) = delete;
    virtual ~Carrier() = default;

    virtual _CarrierKind getCarrierKind() const { return {}; }
    virtual std::uint32_t makePublic(MemoryHolder*) { return EvtRes_DoNothing; }
    virtual std::uint32_t makeLocal(MemoryHolder*) { return EvtRes_DoNothing; }
    virtual std::uint32_t disconnectRegisteredCarrier(std::uint32_t index, MemoryHolder*) {
        return EvtRes_DoNothing;
    }
    virtual std::uint32_t connect(const char* serverName, MemoryHolder* holder, MemoryHolder* reply,
                                  std::uint32_t conBehave) = 0;
    virtual std::uint32_t disconnect(MemoryHolder* holder) = 0;
    virtual std::uint32_t getRegisteredCarriersSum() const { return 0; }
    virtual std::uint32_t getDebugCarriersSum() const { return 0; }
    virtual const char* getRegisteredCarrierName(std::uint32_t index) const { return ""; }
    // Empty for a server carrier.
    virtual const char* getConnectedCarrierName() const { return ""; }
    virtual std::uint32_t sendRegisteredCarrier(std::uint32_t index, std::uint32_t eventType,
                                                MemoryHolder* holder, MemoryHolder* reply,
                                                std::uint32_t evtBehave) {
        return EvtRes_DoNothing;
    }
    virtual std::uint32_t sendRegisteredCarrierReturn(std::uint32_t index, std::uint32_t result,
                                                      MemoryHolder*) {
        return EvtRes_DoNothing;
    }
    virtual std::uint32_t sendConnectedCarrier(std::uint32_t eventType, MemoryHolder* holder,
                                               MemoryHolder* reply, std::uint32_t evtBehave) {
        return EvtRes_DoNothing;
    }
    virtual std::uint32_t sendDebugCarrier(std::uint32_t type, MemoryHolder*) { return EvtRes_DoNothing; }
    virtual void flush(int) {}
    // Tells registered clients apart whatever their names; 0 where there is none at the index.
    virtual std::uint32_t getRegisteredCarrierId(std::uint32_t index) const { return 0; }

    EventPort* getEventPort() const { return m_port; }
    const char* getCarrierName() const { return m_name.c_str(); }

private:
    EventPort* m_port;
    std::string m_name;
};

// One transport.
class SONORAK_TARNSYSSRV_EXPORT CarrierManager {
public:
    static constexpr std::uint32_t EvtTyp_Void = 0;
    static constexpr std::uint32_t RegId_Void = 0;
    static constexpr std::uint32_t Fd_Void = 0;
    static constexpr std::uint32_t Fd_NotVoid = 1;

    // The first bytes of every event buffer.
    struct event_header_t {
        std::uint8_t endian;
        std::uint8_t reserved;
        std::uint16_t command;
        std::uint32_t destinationRegId;
        std::uint32_t sourceRegId;
        std::uint32_t dataSize;
        std::uint32_t eventType;
        std::uint32_t behave;
    };
    static_assert(sizeof(event_header_t) == 24);

    // The header of an event, in this computer's byte order.
    static event_header_t readHeader(const MemoryHolder& event);
    // Keeps the event's byte-order mark, and writes in that order.
    static void writeHeader(MemoryHolder& event, const event_header_t& header);
    // Between this computer's byte order and that of the header's mark, in both directions.
    static event_header_t inMarkedOrder(event_header_t header);

    CarrierManager() = default;
    CarrierManager(const CarrierManager&) = delete;
    CarrierManager& operator=(const CarrierManager&) = delete;
    virtual ~CarrierManager() = default;

    virtual _CarrierKind getCarrierKind() const { return {}; }
    virtual Carrier* createCarrier(EventPort* port, const char* name) = 0;
    virtual bool canConnectCarrier(const char* serverName, std::uint32_t conBehave) = 0;
    virtual bool addAddress(const char* name, char* address, std::uint16_t port) { return false; }
    // Stores the handles to wait for and answers their number.
    virtual int preSelect(void** handles) { return 0; }
    // The source that a signalled handle belongs to, Fd_Void when it isn't one of this transport's.
    virtual std::uint32_t postSelect(void* signalledHandle) { return Fd_Void; }
    virtual std::uint32_t readData(std::uint32_t source, void* buffer, int size) { return EvtRes_DoNothing; }
    // Reads one event into an empty holder.
    virtual std::uint32_t readEvent(std::uint32_t source, MemoryHolder& holder);
    virtual bool canReadMultipleEvent() { return true; }
    // Runs an event that was read or queued.
    virtual std::uint32_t execEvent(MemoryHolder&) { return EvtRes_DoNothing; }
    // Runs an event that arrived during a wait for a reply.
    virtual std::uint32_t execEventInSync(std::uint16_t command, MemoryHolder&) { return EvtRes_DoNothing; }
    virtual void flush(int) {}
    // Delivers what is left before the manager goes.
    virtual void close() {}
};

inline constexpr std::uint16_t CarrierCommand_Connect = 0;
inline constexpr std::uint16_t CarrierCommand_Disconnect = 1;
inline constexpr std::uint16_t CarrierCommand_Connection = 2;
inline constexpr std::uint16_t CarrierCommand_Disconnection = 3;
inline constexpr std::uint16_t CarrierCommand_DisconnectRegistered = 4;
inline constexpr std::uint16_t CarrierCommand_EventSync = 5;
inline constexpr std::uint16_t CarrierCommand_Return = 6;
inline constexpr std::uint16_t CarrierCommand_EventAsync = 7;

} // namespace EvtSrv
