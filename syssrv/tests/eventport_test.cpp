#include "base/tests/debuggertranscript.h"
#include "platform/environment.h"
#include "syssrv/evtsrv/eventport.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <optional>
#include <thread>

namespace {

using namespace EvtSrv;

class RecordingPort : public EventPort {
public:
    using EventPort::EventPort;

    std::uint32_t receiveMain(const char* sender, std::uint32_t eventType, MemoryHolder* holder,
                              MemoryHolder* reply) override {
        events.push_back(std::string(sender) + ":" + std::to_string(eventType) + ":" +
                         std::to_string(holder->read<std::uint32_t>()));
        if (reply) reply->write(eventType + 1);
        if (onEvent) onEvent();
        return answer;
    }
    std::uint32_t receiveConnection(const char* clientName, MemoryHolder* holder,
                                    MemoryHolder* reply) override {
        EventPort::receiveConnection(clientName, holder, reply);
        if (onConnection) onConnection();
        return connectAnswer;
    }
    void receiveDisconnection(const char* clientName, MemoryHolder*) override {
        departures.push_back(clientName);
    }
    void notifyDisconnectionFromServer(const char* serverName, MemoryHolder*) override {
        events.push_back(std::string("dropped by ") + serverName);
    }

    std::vector<std::string> events, departures;
    std::function<void()> onEvent, onConnection;
    std::uint32_t answer = EvtRes_Success;
    std::uint32_t connectAnswer = EvtRes_Success;
};

class EventPorts : public testing::Test {
protected:
    EventPorts() {
        setEnvironmentVariable("EVTSRV_CONNECT_RETRY_TIMES", "3");
        setEnvironmentVariable("EVTSRV_CONNECT_RETRY_SLEEP_TIME", "0");
        manager.emplace();
        server = std::make_unique<RecordingPort>(&*manager);
        first = std::make_unique<RecordingPort>(&*manager);
        second = std::make_unique<RecordingPort>(&*manager);
        EXPECT_EQ(server->makePublic("server", nullptr), EvtRes_Success);
    }
    void connectBoth() {
        EXPECT_EQ(first->connect("server", "first", nullptr, nullptr, ConBehave_Void), EvtRes_Success);
        EXPECT_EQ(second->connect("server", "second", nullptr, nullptr, ConBehave_Void), EvtRes_Success);
    }
    static MemoryHolder event(std::uint32_t number) {
        MemoryHolder holder;
        holder.write(number);
        return holder;
    }

    std::optional<EventPortManager> manager;
    std::unique_ptr<RecordingPort> server, first, second;
};

using Events = std::vector<std::string>;

TEST_F(EventPorts, DeliverEventsAndRepliesWithinTheSend) {
    connectBoth();
    auto request = event(5);
    MemoryHolder reply;
    EXPECT_EQ(first->sendServerPort(7, &request, &reply, EvtBehave_Void), EvtRes_Success);
    EXPECT_EQ(server->events, Events{"first:7:5"});
    EXPECT_EQ(reply.read<std::uint32_t>(), 8u);

    EXPECT_EQ(server->sendClientPort(9, &request, nullptr, EvtBehave_Void), EvtRes_Success);
    EXPECT_EQ(server->sendClientPort(server->getClientPortIndex("second"), 10, nullptr, nullptr, 0),
              EvtRes_Success);
    EXPECT_EQ(first->events, Events{"server:9:5"});
    EXPECT_EQ(second->events, (Events{"server:9:5", "server:10:0"}));
}

TEST_F(EventPorts, TellWhatTheyAreConnectedTo) {
    connectBoth();
    EXPECT_EQ(server->getClientPortsSum(), 2u);
    EXPECT_STREQ(server->getClientPortName(1), "second");
    EXPECT_EQ(server->getClientPortIndex("missing"), EvtPortIndex_Max);
    EXPECT_EQ(first->getServerPortsSum(), 1u);
    EXPECT_EQ(first->getServerPortIndex("server"), 0u);
    EXPECT_EQ(manager->getServerOrClientPort("server"), server.get());
    EXPECT_EQ(server->sendClientPort(2, 1, nullptr, nullptr, 0), EvtRes_OutOfIndex);
    EXPECT_EQ(server->sendServerPort(1, nullptr, nullptr, 0), EvtRes_DoNothing);
    EXPECT_EQ(second->sendClientPort(1, nullptr, nullptr, 0), EvtRes_Success) << "nobody to tell";
}

TEST_F(EventPorts, AreFoundByTheNamesThatTheyStillHave) {
    second->makePublic("second", nullptr);
    connectBoth();
    second->disconnect("server", nullptr);
    EXPECT_EQ(manager->getServerOrClientPort("second"), second.get());
    server->makeLocal(nullptr);
    EXPECT_EQ(manager->getServerOrClientPort("server"), nullptr);
}

TEST_F(EventPorts, SayWhyAConnectionFails) {
    DebuggerTranscript transcript;
    EXPECT_EQ(first->connect("", nullptr, nullptr, nullptr, 0), EvtRes_InvalidName);
    EXPECT_EQ(first->connect("missing", nullptr, nullptr, nullptr, 0), EvtRes_CanNotConnect);
    EXPECT_EQ(first->connect("server", "first", nullptr, nullptr, ConBehave_DisableSameAddressArea),
              EvtRes_CanNotConnect);
    connectBoth();
    EXPECT_EQ(first->connect("server", nullptr, nullptr, nullptr, 0), EvtRes_AlreadyConnected);

    RecordingPort third(&*manager);
    server->connectAnswer = EvtRes_DenyConnect;
    EXPECT_EQ(third.connect("server", "third", nullptr, nullptr, 0), EvtRes_DenyConnect);
    EXPECT_EQ(third.getCarriersSum(), 0u);
    EXPECT_EQ(server->getClientPortsSum(), 2u) << "only the denied client has left";
    EXPECT_STREQ(server->getClientPortName(1), "second");
    EXPECT_EQ(transcript.take(),
              "test> EventPort::connect:: can't get a server from [] to [missing].\n"
              "test> EventPort::connect:: can't get a server from [first] to [server].\n"
              "test> EventPort::connect:: already connected to [server].\n"
              "test> EventPort::connect:: can't connect to [server] - DenyConnect(-2146435061).\n");
}

TEST_F(EventPorts, DropTheirClientsWhenTheyBecomeLocal) {
    connectBoth();
    first->disconnect("server", nullptr);
    EXPECT_EQ(server->getClientPortsSum(), 1u);
    EXPECT_EQ(server->makeLocal(nullptr), EvtRes_Success);
    EXPECT_EQ(first->events, Events{});
    EXPECT_EQ(second->events, Events{"dropped by server"});
    EXPECT_EQ(second->getServerPortsSum(), 0u);
    EXPECT_EQ(first->connect("server", "first", nullptr, nullptr, 0), EvtRes_CanNotConnect);
}

TEST_F(EventPorts, ReachEveryClientOnceWhoeverLeavesMeanwhile) {
    for (const bool deletesNext : {false, true}) {
        RecordingPort third(&*manager);
        connectBoth();
        third.connect("server", "third", nullptr, nullptr, 0);
        first->onEvent = [&] {
            first->disconnect("server", nullptr);
            if (deletesNext) second.reset();
        };
        server->sendClientPort(1, nullptr, nullptr, 0);
        EXPECT_EQ(first->events.size(), 1u);
        EXPECT_EQ(third.events.size(), 1u);
        if (deletesNext) break;
        EXPECT_EQ(second->events.size(), 1u);
        first->onEvent = nullptr;
        second->disconnect("server", nullptr);
        first->events.clear();
    }
}

TEST_F(EventPorts, MayGoDuringTheirOwnSend) {
    connectBoth();
    server->onEvent = [&] { first.reset(); };
    EXPECT_EQ(first->sendServerPort(1, nullptr, nullptr, 0), EvtRes_Success);
    second->onEvent = [&] { server.reset(); };
    RecordingPort third(&*manager);
    third.connect("server", "third", nullptr, nullptr, 0);
    EXPECT_EQ(server->sendClientPort(1, nullptr, nullptr, 0), EvtRes_Success);
    EXPECT_EQ(third.events, Events{"dropped by server"});
}

TEST_F(EventPorts, AreNotConnectedToAServerThatBecameLocalMeanwhile) {
    const DebuggerTranscript transcript;
    server->onConnection = [&] { server->makeLocal(nullptr); };
    EXPECT_EQ(first->connect("server", "first", nullptr, nullptr, 0), EvtRes_LpcPortError);
    EXPECT_EQ(first->sendServerPort(1, nullptr, nullptr, 0), EvtRes_DoNothing);
}

TEST_F(EventPorts, DropOneClientAndHearOfIt) {
    server->makePublic("other name", nullptr);
    connectBoth();
    EXPECT_EQ(server->disconnectClient(server->getClientPortName(0), nullptr), EvtRes_Success);
    EXPECT_EQ(server->departures, Events{"first"});
    EXPECT_EQ(first->events, Events{"dropped by server"});
    EXPECT_STREQ(server->getClientPortName(0), "second");
}

TEST_F(EventPorts, KeepEventsForHeldPorts) {
    connectBoth();
    manager->suspend(server.get());
    auto announcement = event(1);
    EXPECT_EQ(server->sendClientPort(3, &announcement, nullptr, EvtBehave_Void), EvtRes_Success);
    announcement.clear();
    announcement.write(std::uint32_t{2});
    server->sendClientPort(4, &announcement, nullptr, EvtBehave_Void);
    EXPECT_EQ(server->sendClientPort(0, 5, nullptr, nullptr, EvtBehave_DiscardSuspend), EvtRes_Discard);
    EXPECT_EQ(server->sendClientPort(0, 6, nullptr, nullptr, EvtBehave_BypassSuspend), EvtRes_Success);
    {
        DebuggerTranscript transcript;
        MemoryHolder reply;
        EXPECT_EQ(server->sendClientPort(0, 7, nullptr, &reply, EvtBehave_Void), EvtRes_Retry);
        EXPECT_EQ(transcript.take(),
                  "test> EventPort::sendClientPort:: can't send a synchronous event to [first].\n");
    }
    EXPECT_EQ(first->events, Events{"server:6:0"});

    second->holdReceive();
    manager->resume(); // takes back one hold of each
    EXPECT_EQ(first->events, Events{"server:6:0"}) << "events wait until no port is held";
    second->releaseReceive();
    first->events.clear();
    manager->resume();
    EXPECT_EQ(first->events, (Events{"server:3:1", "server:4:2"}));
    EXPECT_EQ(second->events, (Events{"server:3:1", "server:4:2"}));
}

TEST_F(EventPorts, ForgetQueuedEventsOfThoseWhoAreGone) {
    connectBoth();
    manager->suspend(server.get());
    first->sendServerPort(1, nullptr, nullptr, 0);
    server->holdReceive();
    first->sendServerPort(2, nullptr, nullptr, 0);
    second->sendServerPort(3, nullptr, nullptr, 0);
    first.reset();
    manager->resume();
    EXPECT_EQ(server->events, (Events{"first:1:0", "second:3:0"}));
}

TEST_F(EventPorts, OutliveTheirManager) {
    connectBoth();
    manager.reset();
    EXPECT_EQ(first->sendServerPort(1, nullptr, nullptr, 0), EvtRes_DoNothing);
    EXPECT_EQ(first->connect("server", nullptr, nullptr, nullptr, 0), EvtRes_DoNothing);
}

// A transport whose events come through a handle, and whose listeners hear of all that a port does.
class ScriptedTransport : public CarrierManager {
public:
    class Line : public Carrier {
    public:
        Line(ScriptedTransport& transport, EventPort* port, const char* name)
            : Carrier(port, name), m_transport(transport) {}
        std::uint32_t makePublic(MemoryHolder*) override { return EvtRes_Success; }
        std::uint32_t makeLocal(MemoryHolder*) override { return EvtRes_Success; }
        std::uint32_t connect(const char*, MemoryHolder*, MemoryHolder*, std::uint32_t) override {
            return EvtRes_Success;
        }
        std::uint32_t disconnect(MemoryHolder*) override { return EvtRes_Success; }
        std::uint32_t getDebugCarriersSum() const override { return 1; }
        std::uint32_t sendDebugCarrier(std::uint32_t type, MemoryHolder*) override {
            m_transport.reports.push_back(type);
            return EvtRes_Success;
        }

    private:
        ScriptedTransport& m_transport;
    };

    Carrier* createCarrier(EventPort* port, const char* name) override { return new Line(*this, port, name); }
    bool canConnectCarrier(const char*, std::uint32_t) override { return false; }
    int preSelect(void** handles) override {
        handles[0] = incoming.handle();
        return 1;
    }
    std::uint32_t postSelect(void* handle) override {
        return handle == incoming.handle() ? Fd_NotVoid : Fd_Void;
    }
    std::uint32_t readEvent(std::uint32_t, MemoryHolder& holder) override {
        if (arriving.empty()) {
            incoming.reset();
            return EvtRes_DoNothing;
        }
        CarrierManager::event_header_t header{2, 0, arriving.front().first,  0,
                                              0, 0, arriving.front().second, 0};
        std::memcpy(holder.getHeaderPointer(), &header, sizeof header);
        arriving.pop_front();
        return EvtRes_Success;
    }
    std::uint32_t execEvent(MemoryHolder& holder) override {
        executed.push_back(holder.getHeaderPointer()[16]);
        return EvtRes_Success;
    }
    std::uint32_t execEventInSync(std::uint16_t, MemoryHolder&) override { return EvtRes_Delay; }

    WaitEvent incoming;
    std::deque<std::pair<std::uint16_t, std::uint32_t>> arriving; // command and event type
    std::vector<int> executed;
    std::vector<std::uint32_t> reports;
};

TEST_F(EventPorts, RunWhatArrivesFromOutsideAndWaitForReplies) {
    auto* transport = new ScriptedTransport;
    manager->addCarrierManager(transport);
    transport->arriving = {{CarrierCommand_EventAsync, 1}, {CarrierCommand_Return, EvtRes_OutOfIndex}};
    transport->incoming.set();
    MemoryHolder reply;
    EXPECT_EQ(manager->waitReturnEvent(reply), EvtRes_OutOfIndex);
    EXPECT_TRUE(transport->executed.empty()) << "events wait until the reply is there";

    transport->arriving = {{CarrierCommand_EventAsync, 2}, {CarrierCommand_EventAsync, 3}};
    manager->lock();
    manager->setReceiveIntermittent(true);
    manager->receiveEvent(10000);
    EXPECT_EQ(transport->executed, (std::vector{1, 2}));
    manager->setReceiveIntermittent(false);
    manager->receiveEvent(0);
    EXPECT_EQ(transport->executed, (std::vector{1, 2, 3}));
    manager->unlock();
}

TEST_F(EventPorts, ReportTheirTrafficToListeners) {
    auto* transport = new ScriptedTransport;
    manager->addCarrierManager(transport);
    RecordingPort watched(&*manager);
    watched.makePublic("watched", nullptr);
    first->connect("watched", "first", nullptr, nullptr, 0);
    watched.receiveDebugConnection();
    EXPECT_EQ(transport->reports, (std::vector{EvtTyp_Debug_RegisteredPort, EvtTyp_Debug_Activate}));
    transport->reports.clear();
    MemoryHolder reply;
    first->sendServerPort(1, nullptr, &reply, 0);
    EXPECT_EQ(transport->reports,
              (std::vector{EvtTyp_Debug_Receive, EvtTyp_Debug_ReceiveResult, EvtTyp_Debug_PortReturn}));
    watched.receiveDebugDisconnection();
    transport->reports.clear();
    first->sendServerPort(1, nullptr, nullptr, 0);
    EXPECT_TRUE(transport->reports.empty());
}

TEST(EventPortManager, TakesItsSettingsFromTheEnvironment) {
    setEnvironmentVariable("EVTSRV_CONNECT_RETRY_TIMES", " 12x");
    setEnvironmentVariable("EVTSRV_CONNECT_RETRY_SLEEP_TIME", "none");
    unsetEnvironmentVariable("EVTSRV_SEND_SYNC_RETRY_TIMES");
    const EventPortManager manager;
    EXPECT_EQ(manager.getConnectRetryTimes(), 12);
    EXPECT_EQ(manager.getConnectRetrySleepTime(), 0);
    EXPECT_EQ(manager.getSendSyncRetryTimes(), 10);
    EXPECT_EQ(manager.getCarrierManagerSum(), 1u);
    setEnvironmentVariable("EVTSRV_STOP_DIRECT", "");
    EXPECT_EQ(EventPortManager().getCarrierManagerSum(), 0u);
    unsetEnvironmentVariable("EVTSRV_STOP_DIRECT");
}

TEST(EventResults, HaveNamesForMessages) {
    EXPECT_STREQ(cvn_get_result_message(0x80100037), "Retry");
    EXPECT_STREQ(cvn_get_result_message(0x80100001), "");
}

} // namespace
