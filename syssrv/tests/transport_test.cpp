/*
 * Runs the same tests of event ports over several transports: between threads, between processes,
 * over TCP and UDP, and through a station. The peer at the other end is a thread or this same
 * program started again with a role as its argument, which main() recognizes before it starts the
 * tests. The fixture sets the environment variables first, then starts the station if the
 * transport needs one, the peer, and last the manager and client port of this process. The tests
 * then direct the peer with Peer_ events, and receiveUntil() keeps this process receiving while
 * they wait for something to happen.
 */
#include "base/tests/debuggertranscript.h"
#include "platform/environment.h"
#include "platform/ownfile.h"
#include "platform/tests/childprocess.h"
#include "platform/tests/freeport.h"
#include "syssrv/tests/station.h"
#include "syssrv/tests/transportpeer.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <random>
#include <thread>

#include <sys/prctl.h>

namespace {

using namespace EvtSrv;

// One transport under test. The flags switch transports off, so one is in use when its bit is
// clear.
struct Way {
    const char* name;
    std::uint32_t flags;     // of the port managers at both ends
    std::uint32_t conBehave; // of the connections
    std::size_t longText = 300000;

    bool isIn(std::uint32_t disabled) const { return !(flags & disabled); }
    // Both bits have to be looked at, since the UDP bit may be clear where the network as a whole
    // is switched off.
    bool sendsDatagrams() const { return isIn(ConBehave_DisableOverNetwork) && isIn(ConBehave_DisableUdp); }
};

// GoogleTest finds this by its name and shows the transport's name in messages instead of the
// bytes of the struct.
void PrintTo(const Way& way, std::ostream* out) {
    *out << way.name;
}

// Starts from a value that switches the transports off and clears the given bits. Two bits may be
// given at once: the relay needs its own and the one for other processes, by which the station is
// reached.
constexpr std::uint32_t only(std::uint32_t disabled) {
    return ConBehave_UseNothing & ~disabled;
}

// Over UDP an event has to fit into one datagram, so the long text is 60000 characters there
// instead of 300000.
const Way Ways[] = {
    {"Thread", only(ConBehave_DisableOtherThread), ConBehave_Void},
    {"MailSlot", only(ConBehave_DisableOtherProcess), ConBehave_Void},
    {"Tcp", only(ConBehave_DisableOverNetwork) | ConBehave_DisableUdp | ConBehave_DisableIPv6,
     ConBehave_Void},
    {"Udp", only(ConBehave_DisableOverNetwork) | ConBehave_DisableTcp | ConBehave_DisableIPv6, ConBehave_Void,
     60000},
    {"Relay", only(ConBehave_DisableCgcp | ConBehave_DisableOtherProcess), ConBehave_UseCgcp},
};

// The command line that main() takes apart: the program, a role and two numbers, four arguments in
// all. The link is resolved to a full path, so the folder in which the tests were started doesn't
// matter.
std::vector<std::string> programOf(const char* role, std::uint32_t flags, std::uint32_t conBehave) {
    return {std::filesystem::read_symlink("/proc/self/exe").string(), role, std::to_string(flags),
            std::to_string(conBehave)};
}

// The other side: a thread for the transport between threads, else a process.
class Peer {
public:
    explicit Peer(const Way& way) {
        if (!way.isIn(ConBehave_DisableOtherThread)) {
            m_process.emplace(programOf("--peer", way.flags, way.conBehave));
            return;
        }
        // The thread gets its own copy of way, as the reference may not last as long as the thread
        // does.
        m_thread = std::thread([this, way] { runPeer(way.flags, way.conBehave, m_started, m_stop); });
        // Returns once the peer's thread has reported that it has started. There is no such wait
        // for a process; the client's repeated attempts to connect bridge the time until it is
        // ready.
        m_started.wait();
    }
    ~Peer() { end(); }

    // May be called twice, as it is when a test ends the peer and the destructor follows: the
    // thread is no longer joinable then, and resetting an empty optional does nothing.
    void end() {
        m_stop = true;
        if (m_thread.joinable()) m_thread.join();
        m_process.reset();
    }

private:
    std::latch m_started{1};
    std::atomic<bool> m_stop = false;
    std::thread m_thread;
    std::optional<ChildProcess> m_process;
};

// Writes down what happens to it, such as "Port_Peer:5" for an event with the number 5, so that a
// test can compare the whole course of events, order and repetitions included.
class ListeningPort : public EventPort {
public:
    using EventPort::EventPort;

    std::uint32_t receiveMain(const char* sender, std::uint32_t eventType, MemoryHolder* event,
                              MemoryHolder*) override {
        events.push_back(sender + std::string(":") + std::to_string(event->read<std::uint32_t>()));
        return EvtRes_Success;
    }
    std::uint32_t receiveConnection(const char* clientName, MemoryHolder*, MemoryHolder*) override {
        events.push_back(clientName + std::string(" comes"));
        return EvtRes_Success;
    }
    void receiveDisconnection(const char* clientName, MemoryHolder*) override {
        events.push_back(clientName + std::string(" goes"));
    }
    void notifyDisconnectionFromServer(const char* serverName, MemoryHolder*) override {
        events.push_back(serverName + std::string(" has gone"));
    }

    std::vector<std::string> events;
};

using Events = std::vector<std::string>;

class Transport : public testing::TestWithParam<Way> {
protected:
    Transport() {
        for (const char* variable : {"EVTSRV_STOP_THREAD", "EVTSRV_STOP_FIFO", "EVTSRV_STOP_SOCKET"})
            unsetEnvironmentVariable(variable);
        // Up to 1000 attempts with short pauses, because the peer and the station may still be
        // starting when the client connects.
        setEnvironmentVariable("EVTSRV_CONNECT_RETRY_TIMES", "1000");
        setEnvironmentVariable("EVTSRV_CONNECT_RETRY_SLEEP_TIME", "10");
        setEnvironmentVariable("EVTSRV_SYNC_TIME_OUT_TIME", "10000");
        // Just the relay has a station. It is reached as another process, hence its own flags
        // instead of those of the way.
        if (GetParam().isIn(ConBehave_DisableCgcp))
            station.emplace(programOf("--station", only(ConBehave_DisableOtherProcess), 0));
        startPeer();
        start();
    }
    // At a port of its own; the managers of this process take others.
    void startPeer() {
        setEnvironmentVariable("EVTSRV_SOCKET_ADDRESS_Port_Peer", "127.0.0.1");
        setEnvironmentVariable("EVTSRV_SOCKET_ADDRESS_Port_Server", "127.0.0.1");
        // The ports are chosen once and kept, so that a peer started later by the same test is
        // found at the same address.
        if (peerPort.empty()) peerPort = freePort(GetParam().sendsDatagrams());
        if (ownPort.empty()) ownPort = freePort(GetParam().sendsDatagrams());
        setEnvironmentVariable("EVTSRV_SOCKET_PORT_Port_Peer", peerPort);
        setEnvironmentVariable("EVTSRV_SOCKET_PORT_Port_Server", ownPort);
        // The peer takes this variable over when it starts; afterwards it is changed for the
        // manager of this process. If both had the same value, they would compete for one port.
        setEnvironmentVariable("EVTSRV_SOCKET_PORT", peerPort);
        peer.emplace(GetParam());
        setEnvironmentVariable("EVTSRV_SOCKET_PORT", ownPort);
    }

    void start() {
        // The manager comes after the variables. A test that changes a variable for it has to make
        // it anew, as TellsAnswersApart does.
        manager.emplace(GetParam().flags);
        manager->lock();
        client = std::make_unique<ListeningPort>(&*manager);
    }
    std::uint32_t connect(EventPort& port, const char* name) {
        return port.connect(PeerName, name, nullptr, nullptr, GetParam().conBehave);
    }
    // Where anybody can send something to the peer.
    std::optional<SocketAddress> addressOfPeer() const {
        if (GetParam().isIn(ConBehave_DisableOverNetwork))
            return SocketAddress::internet("127.0.0.1", std::stoi(peerPort));
        if (GetParam().isIn(ConBehave_DisableOtherThread)) return std::nullopt;
        // The mail slot's address stands in a file in the runtime folder, which main() has set for
        // this process and those it starts.
        const auto slot = readOwnFile(*environmentVariable("XDG_RUNTIME_DIR") + "/mailslot-Port_Peer");
        return slot ? SocketAddress::local(*slot) : std::nullopt;
    }
    // Asks the peer; the answer's first number.
    std::uint32_t ask(EventPort& port, std::uint32_t eventType) {
        MemoryHolder reply;
        // Server 0 is the peer, the one server that the asking ports are connected to. Passing a
        // reply makes the event a question that waits for its answer.
        EXPECT_EQ(port.sendServerPort(0, eventType, nullptr, &reply, EvtBehave_Void), EvtRes_Success);
        return reply.read<std::uint32_t>();
    }
    void tell(std::uint32_t eventType, std::uint32_t value = 0, std::uint32_t behave = EvtBehave_Void) {
        MemoryHolder event;
        event.write(value);
        EXPECT_EQ(client->sendServerPort(0, eventType, &event, nullptr, behave), EvtRes_Success);
    }
    template <typename Condition>
    bool receiveUntil(Condition condition) {
        // Events arrive just while this process receives, so waiting has to mean receiving. The
        // limit of 20 seconds is reached only when the test fails.
        const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!condition() && std::chrono::steady_clock::now() < deadline) {
            manager->receiveEvent(5);
            manager->finishActiveTerm(5);
        }
        // Asked once more, so that a condition which comes true in the last round still counts.
        return condition();
    }

    std::optional<ChildProcess> station;
    std::string peerPort, ownPort;
    std::optional<Peer> peer;
    std::optional<EventPortManager> manager;
    std::unique_ptr<ListeningPort> client;
};

TEST_P(Transport, CarriesQuestionsAndAnswers) {
    MemoryHolder request, reply;
    request.write(std::uint32_t{6});
    ASSERT_EQ(client->connect(PeerName, "client", &request, &reply, GetParam().conBehave), EvtRes_Success);
    EXPECT_EQ(reply.read<std::uint32_t>(), 7u) << "what the server says to the connection";

    MemoryHolder question;
    const std::string text(GetParam().longText, 'x');
    question.writeString(text);
    question.writeString("end");
    // The peer's own result comes back along with the data, shown by a code other than success.
    EXPECT_EQ(client->sendServerPort(Peer_Echo, &question, &reply, EvtBehave_Void), EvtRes_OutOfIndex);
    EXPECT_EQ(reply.readString(), text);
    // A second string behind the long one shows that nothing was lost or shifted at its end.
    EXPECT_EQ(reply.readString(), "end");
    EXPECT_EQ(ask(*client, Peer_AnswerLater), 3u);
}

TEST_P(Transport, RefusesAtOnceWhatItCantCarry) {
    if (!GetParam().sendsDatagrams()) GTEST_SKIP() << "carries any length";
    ASSERT_EQ(connect(*client, "client"), EvtRes_Success);
    const DebuggerTranscript transcript;
    MemoryHolder event;
    // With its header this is more than the 65507 bytes that a UDP datagram can carry over IPv4,
    // so sending has to fail here instead of at the peer.
    event.writeString(std::string(65500, 'x'));
    EXPECT_TRUE(isFailure(client->sendServerPort(Peer_Received, &event, nullptr, EvtBehave_Void)));
    EXPECT_EQ(ask(*client, Peer_CountReceived), 0u) << "the peer is still there";
}

TEST_P(Transport, ForgetsClientsThatAreRefusedOrLeave) {
    {
        const DebuggerTranscript transcript;
        // Read by the manager that is made next, so the refused port gives up after two attempts
        // instead of 1000.
        setEnvironmentVariable("EVTSRV_CONNECT_RETRY_TIMES", "2");
        EventPortManager impatient(GetParam().flags);
        EventPort unwanted(&impatient);
        ASSERT_EQ(connect(*client, "client"), EvtRes_Success);
        EXPECT_EQ(connect(unwanted, "unwanted"), EvtRes_DenyConnect);
    }
    ListeningPort second(&*manager);
    ASSERT_EQ(connect(second, "second"), EvtRes_Success);
    // The client and the second port; the refused one must not be counted.
    EXPECT_EQ(ask(*client, Peer_CountClients), 2u);
    EXPECT_EQ(second.disconnect(PeerName, nullptr), EvtRes_Success);
    EXPECT_EQ(ask(*client, Peer_CountClients), 1u);
    tell(Peer_DropEverybody);
    EXPECT_TRUE(receiveUntil([&] { return client->getServerPortsSum() == 0; }));
    EXPECT_EQ(client->events, Events{"Port_Peer has gone"});
}

TEST_P(Transport, ReachesEveryClientOnce) {
    ListeningPort second(&*manager);
    ASSERT_EQ(connect(*client, "client"), EvtRes_Success);
    ASSERT_EQ(connect(second, "second"), EvtRes_Success);
    tell(Peer_Broadcast, 5);
    EXPECT_TRUE(receiveUntil([&] { return !client->events.empty() && !second.events.empty(); }));
    tell(Peer_Broadcast, 6);
    // Waits for a second broadcast before comparing, so that a first one delivered twice would
    // show up as another "Port_Peer:5".
    EXPECT_TRUE(receiveUntil([&] { return client->events.size() > 1 && second.events.size() > 1; }));
    EXPECT_EQ(client->events, (Events{"Port_Peer:5", "Port_Peer:6"}));
    EXPECT_EQ(second.events, (Events{"Port_Peer:5", "Port_Peer:6"}));
}

TEST_P(Transport, KeepsEventsForAHeldPort) {
    ASSERT_EQ(connect(*client, "client"), EvtRes_Success);
    // From here on the peer's port keeps events back, so the next two have been sent but not yet
    // handled.
    tell(Peer_Hold);
    tell(Peer_Received);
    tell(Peer_Received);
    {
        DebuggerTranscript transcript;
        MemoryHolder reply;
        // A question to a held port would wait for its release, which may have to come from the
        // asker, so it is turned down at once.
        EXPECT_EQ(client->sendServerPort(0, Peer_Echo, nullptr, &reply, EvtBehave_Void), EvtRes_Retry);
        EXPECT_EQ(transcript.take(),
                  "test> EventPort::sendServerPort:: can't send a synchronous event to [Port_Peer].\n");
        EXPECT_EQ(client->sendServerPort(0, Peer_CountReceived, nullptr, &reply, EvtBehave_BypassSuspend),
                  EvtRes_Success);
        // The bypassing question overtakes the two events that are kept, hence 0. After the
        // release they count as 2.
        EXPECT_EQ(reply.read<std::uint32_t>(), 0u);
    }
    // Has to bypass the hold, too, or it would be kept back with the others and the port would
    // stay held.
    tell(Peer_Release, 0, EvtBehave_BypassSuspend);
    EXPECT_EQ(ask(*client, Peer_CountReceived), 2u);
}

TEST_P(Transport, SendsWhatCanBeDelayedWithTheNextFlush) {
    ASSERT_EQ(connect(*client, "client"), EvtRes_Success);
    for (int i = 0; i < 3000; ++i) tell(Peer_Received, 0, EvtBehave_CanDelay);
    EXPECT_EQ(ask(*client, Peer_CountReceived), 3000u) << "a question takes them along";
    tell(Peer_Broadcast, 7, EvtBehave_CanDelay);
    // No question follows this time to take the event along, so the end of the term has to send
    // it.
    manager->finishActiveTerm(0);
    EXPECT_TRUE(receiveUntil([&] { return !client->events.empty(); }));
}

// An answer that comes too late isn't taken for that to the next question, and the client that asked isn't
// connected twice.
TEST_P(Transport, TellsAnswersApart) {
    // The port goes before the manager that it belongs to. Both are made again so that the short
    // time-out takes effect.
    client.reset();
    manager.reset();
    setEnvironmentVariable("EVTSRV_SYNC_TIME_OUT_TIME", "200");
    start();
    ASSERT_EQ(connect(*client, "hurried"), EvtRes_Success);
    EXPECT_EQ(ask(*client, Peer_CountClients), 1u);
    MemoryHolder reply;
    EXPECT_EQ(client->sendServerPort(Peer_AnswerNever, nullptr, &reply, EvtBehave_Void), EvtRes_TimeOut);
    // On a slow computer even this answer may take longer than 200, so the question is repeated
    // until one comes in time.
    while (client->sendServerPort(Peer_AnswerBoth, nullptr, &reply, EvtBehave_Void) == EvtRes_TimeOut) {
    }
    // The peer has answered the older question as well by now; 2 shows that its answer wasn't
    // taken for this one.
    EXPECT_EQ(reply.read<std::uint32_t>(), 2u);
}

TEST_P(Transport, GoesOnWithANewPeer) {
    ListeningPort server(&*manager);
    // Makes this process a server as well, so that the peer can be its client and both directions
    // are seen to end.
    server.makePublic("Port_Server", nullptr);
    for (int round = 0; round < 2; ++round) {
        ASSERT_EQ(connect(*client, "client"), EvtRes_Success);
        MemoryHolder request;
        request.writeText("Port_Server");
        client->sendServerPort(Peer_ConnectTo, &request, nullptr, EvtBehave_Void);
        EXPECT_TRUE(receiveUntil([&] { return !server.events.empty(); }));
        peer->end();
        EXPECT_TRUE(receiveUntil([&] { return server.events.size() > 1 && !client->events.empty(); }));
        // Exchanged for empty lists, so that the second round starts afresh and compares just its
        // own events.
        EXPECT_EQ(std::exchange(server.events, {}), (Events{"the peer comes", "the peer goes"}));
        EXPECT_EQ(std::exchange(client->events, {}), (Events{"Port_Peer has gone"}));
        EXPECT_EQ(client->getServerPortsSum() + server.getClientPortsSum(), 0u);
        // The new peer takes the place of the old one at the same port, and the same client port
        // connects to it in the next round.
        startPeer();
    }
}

// The peer takes nothing yet when everybody here has left, its client and its server.
TEST_P(Transport, DeliversWhatHasBeenSentBeforeItEnds) {
    if (GetParam().sendsDatagrams()) GTEST_SKIP() << "loses what its peer has no room for";
    auto server = std::make_unique<ListeningPort>(&*manager);
    server->makePublic("Port_Server", nullptr);
    ASSERT_EQ(connect(*client, "client"), EvtRes_Success);
    MemoryHolder request;
    request.writeText("Port_Server");
    client->sendServerPort(Peer_ConnectTo, &request, nullptr, EvtBehave_Void);
    ASSERT_TRUE(receiveUntil([&] { return !server->events.empty(); }));

    // While the peer sleeps it takes nothing, so the events that follow pile up on this side or on
    // the way.
    tell(Peer_Sleep, 300);
    MemoryHolder event;
    event.writeString(std::string(2000, 'x'));
    for (int i = 0; i < 3000; ++i) {
        client->sendServerPort(Peer_Received, &event, nullptr, EvtBehave_Void);
        server->sendClientPort(Peer_Received, &event, nullptr, EvtBehave_Void);
    }
    // The ports go first, then their manager, with events still unsent; destroying them must not
    // throw these away.
    client.reset();
    server.reset();
    manager.reset();
    start();
    ASSERT_EQ(connect(*client, "next"), EvtRes_Success);
    // 3000 events from the client and 3000 from the server. The question is repeated because the
    // peer may still be working through them.
    EXPECT_TRUE(receiveUntil([&] { return ask(*client, Peer_CountReceived) == 6000; }));
}

TEST_P(Transport, EndsTheQuestionToAPeerThatDies) {
    if (GetParam().isIn(ConBehave_DisableOtherThread)) GTEST_SKIP() << "would end this process, too";
    if (GetParam().sendsDatagrams()) GTEST_SKIP() << "nobody is told before the next datagram";
    ASSERT_EQ(connect(*client, "client"), EvtRes_Success);
    MemoryHolder reply;
    const auto result = client->sendServerPort(Peer_Die, nullptr, &reply, EvtBehave_Void);
    EXPECT_TRUE(isFailure(result));
    // The broken connection has to end the wait, not the clock. With the relay,
    // Station::receiveDisconnection answers the question that is still open.
    EXPECT_NE(result, EvtRes_TimeOut);
    EXPECT_TRUE(receiveUntil([&] { return client->getServerPortsSum() == 0; }));
}

TEST_P(Transport, GivesUpAPeerThatTakesNothingAnyMore) {
    if (GetParam().isIn(ConBehave_DisableOtherThread)) GTEST_SKIP() << "would freeze this process, too";
    if (GetParam().sendsDatagrams() || GetParam().isIn(ConBehave_DisableCgcp))
        GTEST_SKIP() << "hands events to somebody else";
    ASSERT_EQ(connect(*client, "client"), EvtRes_Success);
    tell(Peer_Freeze);
    const DebuggerTranscript transcript;
    MemoryHolder event;
    // Meant to be far more than the system's buffers take, so that sending gets stuck at the
    // frozen peer instead of succeeding unnoticed.
    event.writeString(std::string(20'000'000, 'x'));
    EXPECT_TRUE(isFailure(client->sendServerPort(Peer_Received, &event, nullptr, EvtBehave_Void)));
    EXPECT_TRUE(receiveUntil([&] { return client->getServerPortsSum() == 0; }));
}

// Whoever sends nonsense, or stops within an event, disturbs nobody else.
TEST_P(Transport, ServesTheOthersBesidesStrangers) {
    const auto address = addressOfPeer();
    if (!address) GTEST_SKIP() << "nobody else gets there";
    ASSERT_EQ(connect(*client, "client"), EvtRes_Success);
    // Without a seed from outside the numbers are the same in each run, so a failure can be
    // repeated.
    std::mt19937 random;
    // Keeps the sockets open, so the peer has to go on beside connections on which nothing more
    // comes.
    std::vector<Socket> strangers;
    for (int i = 0; i < 500; ++i) {
        std::vector<std::uint8_t> bytes(random() % 500);
        // Passed by reference, because generate() takes its function by value and would leave the
        // original generator where it was.
        std::ranges::generate(bytes, std::ref(random));
        const CarrierManager::event_header_t half{2, 0, CarrierCommand_Connect, 0, 0, 1000, 0, 0};
        // Strangers with an odd number begin with the proper header of a connect command if their
        // bytes have room for it; the others send random bytes throughout.
        if (i % 2 && bytes.size() > sizeof half) std::memcpy(bytes.data(), &half, sizeof half);
        if (GetParam().sendsDatagrams()) {
            strangers.push_back(Socket::datagrams(*SocketAddress::internet("127.0.0.1", 0)));
            strangers.back().sendTo(*address, bytes);
        } else {
            strangers.push_back(Socket::connect(*address, 10000));
            strangers.back().send(bytes);
        }
        if (i % 50 == 0) {
            // Asked ten times along the way, at 0, 50 and so on up to 450. The strangers must
            // neither stop the answers nor count as clients.
            EXPECT_EQ(ask(*client, Peer_CountClients), 1u);
        }
    }
    // Nobody speaks for others either, whichever carriers he names.
    std::vector<std::uint8_t> events;
    // Tries 30 times 30, or 900, pairs of carrier numbers. If one were accepted, the peer would
    // drop its clients and the count at the end would fall short of 2.
    for (std::uint32_t to = 0; to < 30; ++to)
        for (std::uint32_t from = 0; from < 30; ++from) {
            const CarrierManager::event_header_t event{2,    0, CarrierCommand_EventAsync, to,
                                                       from, 0, Peer_DropEverybody,        0};
            const auto* bytes = reinterpret_cast<const std::uint8_t*>(&event);
            events.insert(events.end(), bytes, bytes + sizeof event);
        }
    if (GetParam().sendsDatagrams())
        strangers.back().sendTo(*address, events);
    else
        strangers.emplace_back(Socket::connect(*address, 10000)).send(events);
    ListeningPort second(&*manager);
    EXPECT_EQ(connect(second, "second"), EvtRes_Success);
    EXPECT_EQ(ask(second, Peer_CountClients), 2u);
}

// Where no variable tells an address, a finder may know it.
TEST_P(Transport, AsksAFinder) {
    if (!GetParam().isIn(ConBehave_DisableOverNetwork)) GTEST_SKIP() << "names are enough";
    class Finder : public PortFinder {
    public:
        _CarrierKind getCarrierKind() const override { return CarrierKind_Socket; }
        bool canFind(const char* name) override { return ports.contains(name); }
        bool findAddress(const char* name, std::string& address, std::uint16_t& port) override {
            if (!ports.contains(name)) return false;
            address = "127.0.0.1";
            port = ports[name];
            return true;
        }
        void registerPort(const char* name, std::uint16_t port) override { ports[name] = port; }
        void unregisterPort(const char* name, std::uint16_t) override { ports.erase(name); }
        std::map<std::string, std::uint16_t> ports;
    } finder;
    manager->setPortFinder(&finder);
    // Without this variable the manager has to turn to the finder for the peer's address.
    unsetEnvironmentVariable("EVTSRV_SOCKET_ADDRESS_Port_Peer");
    finder.registerPort(PeerName, static_cast<std::uint16_t>(std::stoi(peerPort)));
    EXPECT_EQ(connect(*client, "client"), EvtRes_Success);
    client->makePublic("Port_Own", nullptr);
    // Making a port public tells the finder the port number of this process, and makeLocal() takes
    // it back.
    EXPECT_EQ(finder.ports["Port_Own"], std::stoi(ownPort));
    client->makeLocal(nullptr);
    EXPECT_FALSE(finder.ports.contains("Port_Own"));
    // The finder is destroyed at the end of this test, before the manager, which must not keep a
    // pointer to it.
    manager->clearPortFinder(&finder);
}

// Others reach this computer's ports only where that is wanted.
TEST(SocketTransport, ListensToThisComputerOnly) {
    unsetEnvironmentVariable("EVTSRV_STOP_SOCKET");
    const auto port = freePort();
    setEnvironmentVariable("EVTSRV_SOCKET_PORT", port);
    const auto isReached = [&](const char* address) {
        const auto number = static_cast<std::uint16_t>(std::stoi(port));
        return static_cast<bool>(Socket::connect(*SocketAddress::internet(address, number), 10000));
    };
    constexpr auto flags = only(ConBehave_DisableOverNetwork) | ConBehave_DisableUdp | ConBehave_DisableIPv6;
    {
        // In a block of its own, so that this manager has let go of the port before the next one
        // listens at it.
        EventPortManager manager(flags);
        EXPECT_TRUE(isReached("127.0.0.1"));
        EXPECT_FALSE(isReached("127.0.0.2")); // which any address stands for
    }
    setEnvironmentVariable("EVTSRV_SOCKET_LISTEN", "1");
    EventPortManager manager(flags);
    EXPECT_TRUE(isReached("127.0.0.2"));
    unsetEnvironmentVariable("EVTSRV_SOCKET_LISTEN");
}

// Puts the transport's name at the end of the test's name, so that a filter can pick out a single
// transport.
INSTANTIATE_TEST_SUITE_P(Of, Transport, testing::ValuesIn(Ways),
                         [](const auto& info) { return std::string(info.param.name); });

} // namespace

int main(int argc, char** argv) {
    // Dealt with before GoogleTest sees the arguments. The signal set here kills the helper when
    // its parent dies, so that no process is left behind by a test that crashes.
    if (argc == 4 && std::string(argv[1]) == "--peer") {
        ::prctl(PR_SET_PDEATHSIG, SIGKILL);
        std::latch started(1);
        // Nobody waits for this latch, and the stop flag stays false, so the peer serves until its
        // process is ended.
        runPeer(std::strtoul(argv[2], nullptr, 10), std::strtoul(argv[3], nullptr, 10), started, false);
    }
    if (argc == 4 && std::string(argv[1]) == "--station") {
        ::prctl(PR_SET_PDEATHSIG, SIGKILL);
        Station::run(std::strtoul(argv[2], nullptr, 10));
    }
    testing::InitGoogleTest(&argc, argv);
    char folder[] = "/tmp/transports-XXXXXX";
    // mkdtemp() writes the final name into folder. Helper processes inherit the variable and so
    // find the same mail slots, apart from those of the user's session.
    setEnvironmentVariable("XDG_RUNTIME_DIR", ::mkdtemp(folder));
    const int result = RUN_ALL_TESTS();
    std::filesystem::remove_all(folder);
    return result;
}
