/*
 * Relays connections and events between carriers that live in different processes, where each
 * process is reached through its broker, a client port of this server. A carrier gets a number
 * here when it is made public or connects, and m_carriers tells which broker that number belongs
 * to. Requests that wait for a reply stay in m_questions until answer() passes the result to the
 * asker's broker, while m_connections holds the pairs whose server has accepted. When a broker
 * goes, both lists serve to tell the other ends before its carriers are forgotten.
 */
#pragma once

#include "syssrv/evtsrv/cgcpbroker.h"
#include "syssrv/evtsrv/cgcpbrokerserver.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <algorithm>
#include <map>
#include <mutex>
#include <string>
#include <utility>
#include <vector>

// A small station, where the brokers of other processes meet.
class Station : public EvtSrv::CgcpBrokerServer {
    using MemoryHolder = EvtSrv::MemoryHolder;
    using Id = std::uint32_t;

public:
    using CgcpBrokerServer::CgcpBrokerServer;

    // Serves until the process is killed.
    [[noreturn]] static void run(std::uint32_t flags) {
        EvtSrv::EventPortManager manager(flags);
        const std::lock_guard lock(manager);
        Station station(&manager);
        station.makePublic(EvtSrv::CgcpBroker::CgcpStationName, nullptr);
        for (;;) {
            manager.receiveEvent(5);
            manager.finishActiveTerm(5);
        }
    }

    // An id that isn't in m_carriers gets a fresh number, which goes back in newId; a known one
    // keeps its number and has its name replaced.
    std::uint32_t receiveCgcpMakePublic(const char* sender, const std::string& name, MemoryHolder&, Id id,
                                        Id& newId) override {
        newId = add(sender, id);
        m_carriers[newId].publicName = name;
        return EvtSrv::EvtRes_Success;
    }
    void receiveCgcpMakeLocal(Id id) override { m_carriers[id].publicName.clear(); }

    void receiveCgcpConnection(const char* sender, const std::string& clientName,
                               const std::string& serverName, MemoryHolder& event, Id id) override {
        for (const auto& [server, carrier] : m_carriers) {
            if (carrier.publicName != serverName) continue;
            // Inserting into a std::map leaves references to other entries valid, so server can
            // still be used after add() has put in a new client.
            const auto client = add(sender, id ? id : waitingClient(sender, server));
            ask(client, server, event);
            sendCgcpRegisterCarrier(brokerOf(server), clientName, event, client, server);
            return;
        }
        sendCgcpReturnEvent(getClientPortIndex(sender), EvtSrv::EvtRes_CgcpPortError, event);
    }
    void receiveCgcpRegisterCarrierReturn(const char*, Id server, Id client, std::uint32_t result,
                                          MemoryHolder& event) override {
        // The pair is taken out first, so that connecting again leaves a single entry and a
        // refusal leaves none.
        std::erase(m_connections, std::pair(client, server));
        if (result == EvtSrv::EvtRes_Success) m_connections.emplace_back(client, server);
        answer(client, server, result, event);
    }
    void receiveCgcpDisconnection(Id client, Id server, MemoryHolder& event) override {
        std::erase(m_connections, std::pair(client, server));
        sendCgcpUnregisterCarrier(brokerOf(server), restOf(event), client, server);
    }
    void receiveCgcpDisconnectRegisteredCarrier(Id server, Id client, MemoryHolder& event) override {
        std::erase(m_connections, std::pair(client, server));
        sendCgcpDisconnectRegisteredCarrier(brokerOf(client), restOf(event), client, server);
    }

    void receiveCgcpEvent(Id source, Id destination, std::uint32_t eventType, MemoryHolder& event,
                          std::uint32_t evtBehave, bool synchronous) override {
        // The question is noted before it is sent, so that answer() finds its record when the
        // reply comes. If sending fails, the asker gets the error at once, as no reply would ever
        // end its wait.
        if (synchronous) ask(source, destination, event);
        const auto sent = sendCgcpEvent(brokerOf(destination), source, destination, eventType, event,
                                        evtBehave, synchronous);
        if (synchronous && sent != EvtSrv::EvtRes_Success) answer(source, destination, sent, event);
    }
    void receiveCgcpEventSyncReturn(Id destination, Id source, std::uint32_t result,
                                    MemoryHolder& event) override {
        answer(source, destination, result, event);
    }

    // A broker has gone, and its carriers with it.
    void receiveDisconnection(const char* sender, MemoryHolder*) override {
        const auto hasGone = [&](Id id) { return m_carriers[id].broker == sender; };
        // answer() and the two receive methods below erase from these lists, so the loops go
        // through copies. The carriers are erased last, because hasGone and brokerOf still look
        // them up.
        for (const auto& question : std::vector(m_questions)) {
            MemoryHolder nothing;
            // answer() removes the record whose number equals that of the event, so the empty
            // event has to bear the question's number.
            nothing.setQuestion(question.number);
            if (hasGone(question.to))
                answer(question.from, question.to, EvtSrv::EvtRes_CgcpPortError, nothing);
        }
        for (const auto& [client, server] : std::vector(m_connections)) {
            MemoryHolder nothing;
            if (hasGone(client)) receiveCgcpDisconnection(client, server, nothing);
            if (hasGone(server)) receiveCgcpDisconnectRegisteredCarrier(server, client, nothing);
        }
        std::erase_if(m_carriers, [&](const auto& entry) { return entry.second.broker == sender; });
    }

private:
    struct Carrier {
        std::string broker, publicName;
    };
    struct Question {
        Id from, to;
        std::uint8_t number;
    };

    // New numbers count up from 1, which leaves 0 free to mean "no carrier yet" in waitingClient.
    Id add(const char* broker, Id id) {
        if (!m_carriers.contains(id)) id = ++m_lastId;
        m_carriers[id].broker = broker;
        return id;
    }
    // A process waits for one connection at a time: when it asks for another, it has given up the last one.
    Id waitingClient(const std::string& broker, Id server) {
        // If a broker asks for server 4 with id 0 and its client becomes 7, a second request
        // before the connection stands finds the question from 7 to 4 and takes 7 again, not 8.
        for (const auto& question : m_questions) {
            const auto client = question.from;
            const bool isConnected = std::ranges::count(m_connections, std::pair(client, server));
            if (question.to == server && !isConnected && m_carriers[client].broker == broker) return client;
        }
        return 0;
    }
    std::uint32_t brokerOf(Id id) {
        // Looks up with find(), since [] would enter a carrier without a broker for an unknown
        // number.
        const auto found = m_carriers.find(id);
        return found == m_carriers.end() ? EvtSrv::EvtPortIndex_Max
                                         : getClientPortIndex(found->second.broker.c_str());
    }
    static MemoryHolder restOf(const MemoryHolder& event) {
        MemoryHolder rest;
        rest.concatenateRest(event);
        return rest;
    }
    void ask(Id from, Id to, const MemoryHolder& event) {
        m_questions.push_back({from, to, event.getQuestion()});
    }
    void answer(Id from, Id to, std::uint32_t result, const MemoryHolder& event) {
        std::erase_if(m_questions, [&](const Question& question) {
            return question.from == from && question.to == to && question.number == event.getQuestion();
        });
        sendCgcpReturnEvent(brokerOf(from), result, event);
    }

    std::map<Id, Carrier> m_carriers;
    std::vector<std::pair<Id, Id>> m_connections; // client and server
    std::vector<Question> m_questions;
    Id m_lastId = 0;
};
