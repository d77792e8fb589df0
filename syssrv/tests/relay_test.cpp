/*
 * Plays the relay station inside one process and checks both directions of its conversation with a
 * carrier manager. A Station answers requests at once and keeps the last event, which expect()
 * compares byte for byte with one built from the same items; send() goes the other way, and the
 * Recorder ports show what reached them. Ids 5 and 6, given out in the station's replies, name
 * server and client in later events. Within a test each step uses the connections the earlier ones
 * left, so their order matters.
 */
#include "platform/environment.h"
#include "syssrv/evtsrv/cgcpbroker.h"
#include "syssrv/evtsrv/cgcpcarrier.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <gtest/gtest.h>

#include <string>
#include <utility>

// What a broker says to a station and understands, item by item.
namespace EvtSrv {

namespace {

using namespace CgcpBroker;

constexpr std::uint32_t ServerId = 5, ClientId = 6;

// The size goes along with the pointer, so zero bytes inside binary items don't cut the comparison
// short.
std::string payloadOf(const MemoryHolder& event) {
    return {reinterpret_cast<const char*>(event.getPointer()), event.getSize()};
}

// A station that answers at once, and keeps the last event.
class Station : public EventPort {
public:
    using EventPort::EventPort;

    // The reply is touched for two event types only, so these must bring a holder; anything else
    // just succeeds.
    std::uint32_t receiveMain(const char*, std::uint32_t eventType, MemoryHolder* event,
                              MemoryHolder* reply) override {
        m_last = {eventType, payloadOf(*event)};
        if (eventType == EvtTyp_ToStation_MakePublic) *reply += startEvent(ServerId, EvtRes_Success);
        if (eventType == EvtTyp_ToStation_Connect)
            *reply += startEvent(ServerId, ClientId, EvtRes_Success, "welcome");
        return EvtRes_Success;
    }
    template <typename... Items>
    void send(std::uint32_t eventType, const Items&... items) {
        // Items reach startEvent with the types they have at the call, which is why the tests say
        // 7u and 3u for ids and event types.
        auto event = startEvent(items...);
        EXPECT_EQ(sendClientPort(0, eventType, &event, nullptr, EvtBehave_Void), EvtRes_Success);
    }
    template <typename... Items>
    void expect(std::uint32_t eventType, const Items&... items) {
        // Only the newest event is there to compare, so check before another one gets to the
        // station.
        EXPECT_EQ(m_last.first, eventType);
        EXPECT_EQ(m_last.second, payloadOf(startEvent(items...))) << eventType;
    }

private:
    std::pair<std::uint32_t, std::string> m_last;
};

class Recorder : public EventPort {
public:
    using EventPort::EventPort;

    std::uint32_t receiveConnection(const char* name, MemoryHolder* event, MemoryHolder* reply) override {
        note(name, event);
        // The greeting is written before the decision, so a refused client gets "hello" back as
        // well.
        reply->writeString("hello");
        return std::string(name) == "unwanted" ? EvtRes_DenyConnect : EvtRes_Success;
    }
    void receiveDisconnection(const char* name, MemoryHolder* event) override { note(name, event); }
    void notifyDisconnectionFromServer(const char* name, MemoryHolder* event) override { note(name, event); }
    std::uint32_t receiveMain(const char* name, std::uint32_t eventType, MemoryHolder* event,
                              MemoryHolder* reply) override {
        note(name + std::to_string(eventType), event);
        if (reply) reply->writeString("yes");
        return EvtRes_OutOfIndex;
    }
    std::string take() { return std::exchange(m_heard, {}); }

private:
    // Entries follow each other without a separator; event 3 from client with "data" gives
    // "client3 data".
    void note(const std::string& name, MemoryHolder* event) {
        m_heard += name + " " + std::string(event->readString());
    }
    std::string m_heard;
};

TEST(Relay, SpeaksTheProtocolOfStations) {
    EventPortManager manager;
    Station station(&manager);
    station.makePublic(CgcpStationName, nullptr);
    manager.addCarrierManager(new CgcpCarrierManager(&manager));
    Recorder server(&manager), client(&manager);
    auto data = startEvent("data");
    MemoryHolder reply;

    server.makePublic("server", &data);
    station.expect(EvtTyp_ToStation_MakePublic, "server", CarrierId_Void, "data");
    // The ids and the result are taken off the station's answer on the way, so the first string
    // the caller reads is "welcome".
    ASSERT_EQ(client.connect("server", "client", &data, &reply, ConBehave_UseCgcp), EvtRes_Success);
    station.expect(EvtTyp_ToStation_Connect, "client", "server", CarrierId_Void, "data");
    EXPECT_EQ(reply.readString(), "welcome");
    // Now the station brings a client to the server. The request names client 6 before server 5,
    // the return has the answering side first.
    station.send(EvtTyp_ToManager_RegisterCarrier, "client", ClientId, ServerId, "data");
    EXPECT_EQ(server.take(), "client data");
    station.expect(EvtTyp_ToStation_RegisterCarrierReturn, ServerId, ClientId, EvtRes_Success, "hello");
    station.send(EvtTyp_ToManager_RegisterCarrier, "unwanted", 7u, ServerId, "data");
    station.expect(EvtTyp_ToStation_RegisterCarrierReturn, ServerId, 7u, EvtRes_DenyConnect, "hello");
    EXPECT_EQ(server.getClientPortsSum(), 1u);
    server.take();

    client.sendServerPort(3, &data, nullptr, EvtBehave_BypassSync);
    station.expect(EvtTyp_ToStation_Event, ClientId, ServerId, 3u, EvtBehave_BypassSync, "data");
    server.sendClientPort(0, 4, &data, nullptr, EvtBehave_Void);
    station.expect(EvtTyp_ToStation_Event, ServerId, ClientId, 4u, EvtBehave_Void, "data");
    station.send(EvtTyp_ToManager_EventAsync, ClientId, ServerId, 3u, EvtBehave_Void, "data");
    EXPECT_EQ(server.take(), "client3 data");
    // A synchronous event is answered with the receiver's own result and reply, here
    // EvtRes_OutOfIndex and "yes".
    station.send(EvtTyp_ToManager_EventSync, ServerId, ClientId, 4u, EvtBehave_Void, "data");
    EXPECT_EQ(client.take(), "server4 data");
    station.expect(EvtTyp_ToStation_EventSyncReturn, ClientId, ServerId, EvtRes_OutOfIndex, "yes");
    // Id 7 was turned away above, so the server hears nothing and the return carries
    // EvtRes_DoNothing without any reply text.
    station.send(EvtTyp_ToManager_EventSync, 7u, ServerId, 3u, EvtBehave_Void, "data");
    station.expect(EvtTyp_ToStation_EventSyncReturn, ServerId, 7u, EvtRes_DoNothing);
    EXPECT_EQ(server.take(), "") << "a stranger";

    station.send(EvtTyp_ToManager_UnregisterCarrier, ClientId, ServerId, "bye");
    EXPECT_EQ(server.take(), "client bye");
    station.send(EvtTyp_ToManager_DisconnectRegisteredCarrier, ClientId, 7u, "bye");
    EXPECT_EQ(client.getServerPortsSum(), 1u) << "not its server";
    station.send(EvtTyp_ToManager_DisconnectRegisteredCarrier, ClientId, ServerId, "bye");
    EXPECT_EQ(client.take(), "server bye");
    EXPECT_EQ(client.getServerPortsSum(), 0u);

    ASSERT_EQ(client.connect("server", "client", nullptr, nullptr, ConBehave_UseCgcp), EvtRes_Success);
    client.disconnect("server", &data);
    station.expect(EvtTyp_ToStation_Disconnect, ClientId, ServerId, "data");
    // The server lost its client with the UnregisterCarrier above and needs it again before it can
    // disconnect it.
    station.send(EvtTyp_ToManager_RegisterCarrier, "client", ClientId, ServerId, "data");
    server.disconnectClient("client", &data);
    station.expect(EvtTyp_ToStation_DisconnectRegisteredCarrier, ServerId, ClientId, "data");
    server.makeLocal(nullptr);
    station.expect(EvtTyp_ToStation_MakeLocal, ServerId);
}

TEST(Relay, ReachesNobodyWithoutAStation) {
    setEnvironmentVariable("EVTSRV_CONNECT_RETRY_SLEEP_TIME", "0");
    EventPortManager manager;
    Station station(&manager);
    station.makePublic(CgcpStationName, nullptr);
    manager.addCarrierManager(new CgcpCarrierManager(&manager));
    Recorder client(&manager);
    // No server exists here; the station says yes to every Connect, and that is enough for the
    // client.
    ASSERT_EQ(client.connect("server", "client", nullptr, nullptr, ConBehave_UseCgcp), EvtRes_Success);
    station.makeLocal(nullptr);
    EXPECT_EQ(client.take(), "server ");
    EXPECT_EQ(client.connect("server", "client", nullptr, nullptr, ConBehave_UseCgcp), EvtRes_DoNothing);
}

} // namespace

} // namespace EvtSrv
