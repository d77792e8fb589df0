#pragma once

#include "syssrv/evtsrv/eventport.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <atomic>
#include <chrono>
#include <csignal>
#include <latch>
#include <mutex>
#include <string>
#include <thread>
#include <utility>
#include <vector>

// What the other side of a transport does when it is asked, by event type.
enum PeerEvent : std::uint32_t {
    Peer_Echo = 1,     // answers OutOfIndex, with what it has got
    Peer_CountClients, // answers how many it has
    Peer_AnswerLater,  // answers when it has nothing else to do
    Peer_AnswerNever,  // keeps the question until the next Peer_AnswerBoth
    Peer_AnswerBoth,   // answers the kept question, and then this one with 2
    Peer_Broadcast,    // sends the event to all clients
    Peer_Hold,         // takes nothing until Peer_Release
    Peer_Release,
    Peer_Die,
    Peer_Freeze,
    Peer_Sleep,          // for this many milliseconds
    Peer_DropEverybody,  // tells its clients to go
    Peer_ConnectTo,      // becomes a client of the server with this name
    Peer_Received = 100, // and above: counts
    Peer_CountReceived,  // answers how many of them have come
};

// A port that does what its clients tell it.
class PeerPort : public EvtSrv::EventPort {
public:
    using EventPort::EventPort;

    std::uint32_t receiveMain(const char* sender, std::uint32_t eventType, EvtSrv::MemoryHolder* event,
                              EvtSrv::MemoryHolder* reply) override {
        using namespace EvtSrv;
        switch (eventType) {
        case Peer_Echo:
            reply->concatenate(*event);
            return EvtRes_OutOfIndex;
        case Peer_CountClients:
            reply->write(getClientPortsSum());
            return EvtRes_Success;
        case Peer_AnswerLater:
            m_later.push_back({sender, event->getQuestion()});
            return EvtRes_DiscardReturn;
        case Peer_AnswerNever:
            m_kept = {sender, event->getQuestion()};
            return EvtRes_DiscardReturn;
        case Peer_AnswerBoth:
            answer(m_kept, 1);
            reply->write(std::uint32_t{2});
            return EvtRes_Success;
        case Peer_Broadcast:
            return sendClientPort(Peer_Received, event, nullptr, EvtBehave_Void);
        case Peer_Hold:
            return holdReceive();
        case Peer_Release:
            releaseReceive();
            return getEventPortManager()->executeSuspendEvent();
        case Peer_Die:
            return static_cast<std::uint32_t>(std::raise(SIGKILL));
        case Peer_Freeze:
            return static_cast<std::uint32_t>(std::raise(SIGSTOP));
        case Peer_Sleep:
            std::this_thread::sleep_for(std::chrono::milliseconds(event->read<std::uint32_t>()));
            return EvtRes_Success;
        case Peer_DropEverybody:
            return disconnectClient(nullptr, nullptr);
        case Peer_ConnectTo:
            m_connectTo = event->readText();
            return EvtRes_Success;
        case Peer_CountReceived:
            reply->write(m_received);
            return EvtRes_Success;
        default:
            ++m_received;
            return EvtRes_Success;
        }
    }
    std::uint32_t receiveConnection(const char* clientName, EvtSrv::MemoryHolder* request,
                                    EvtSrv::MemoryHolder* reply) override {
        EventPort::receiveConnection(clientName, request, reply);
        reply->write(request->read<std::uint32_t>() + 1);
        if (std::exchange(m_isSlow, false) && std::string(clientName) == "hurried")
            std::this_thread::sleep_for(std::chrono::milliseconds(300));
        return std::string(clientName) == "unwanted" ? EvtSrv::EvtRes_DenyConnect : EvtSrv::EvtRes_Success;
    }

    // What can't be done while an event is received.
    void work(std::uint32_t conBehave) {
        for (const auto& question : std::exchange(m_later, {})) answer(question, 3);
        if (const auto server = std::exchange(m_connectTo, {}); !server.empty())
            connect(server.c_str(), "the peer", nullptr, nullptr, conBehave);
    }

private:
    struct Question {
        std::string client;
        std::uint8_t number = 0;
    };

    void answer(const Question& question, std::uint32_t value) {
        EvtSrv::MemoryHolder reply;
        reply.write(value);
        reply.setQuestion(question.number);
        sendClientPortReturn(getClientPortIndex(question.client.c_str()), EvtSrv::EvtRes_Success, &reply);
    }

    std::vector<Question> m_later;
    Question m_kept;
    std::string m_connectTo;
    std::uint32_t m_received = 0;
    bool m_isSlow = true;
};

inline constexpr const char* PeerName = "Port_Peer";

// Serves PeerName until it is told to stop. Once it has started, it reads the environment no more.
inline void runPeer(std::uint32_t flags, std::uint32_t conBehave, std::latch& started,
                    const std::atomic<bool>& stop) {
    EvtSrv::EventPortManager manager(flags);
    const std::lock_guard lock(manager);
    PeerPort port(&manager);
    port.makePublic(PeerName, nullptr);
    started.count_down();
    while (!stop) {
        manager.receiveEvent(5);
        port.work(conBehave);
        manager.finishActiveTerm(5);
    }
}
