#pragma once

#include "platform/sockets.h"
#include "platform/waitevent.h"
#include "syssrv/evtsrv/peercarrier.h"

#include <chrono>
#include <deque>
#include <map>
#include <vector>

namespace EvtSrv {

// Transports whose lines are connections, or places that datagrams come from. What has come of an event is
// kept with its line until the rest is there, and the others are served meanwhile.
class SONORAK_TARNSYSSRV_EXPORT LineCarrierManager : public PeerCarrierManager {
public:
    ~LineCarrierManager() override;

    int preSelect(void** handles) override;
    std::uint32_t postSelect(void* signalledHandle) override;
    std::uint32_t readEvent(std::uint32_t source, MemoryHolder& holder) override;
    void flush(int elapsed) override;
    void close() override;

protected:
    explicit LineCarrierManager(EventPortManager* manager);

    bool isOpen(std::uint32_t line) const override {
        const auto found = m_lines.find(line);
        return found != m_lines.end() && !found->second.hasEnded;
    }
    void releaseLine(std::uint32_t line) override;
    std::uint32_t write(std::uint32_t line, const event_header_t& header, const MemoryHolder& event,
                        bool canDelay) override;

    // Where others can reach this manager. Answers the socket's number.
    std::uint32_t listen(Socket socket, bool takesDatagrams);
    // A line that leads there already, or a new one.
    std::uint32_t openConnection(const SocketAddress& address);
    std::uint32_t openDatagrams(std::uint32_t socket, const SocketAddress& address);

private:
    struct Listener {
        Socket socket;
        bool takesDatagrams;
    };
    struct Line {
        Socket socket;              // closed when datagrams carry the events
        std::uint32_t listener = 0; // which sends and takes them
        std::optional<SocketAddress> address = {};
        bool isReady = false; // waits for its turn to be read from
        bool hasEnded = false;
        std::vector<std::uint8_t> in = {}, out = {};
        std::size_t read = 0; // of what has come in
    };

    std::uint32_t add(Line line);
    std::uint32_t findLine(std::uint32_t listener, const SocketAddress& address) const;
    void acceptFrom(Listener& listener);
    void takeDatagrams(std::uint32_t number, Listener& listener);
    void receive(std::uint32_t number, Line& line);
    bool takeEvent(Line& line, MemoryHolder& holder);
    void makeReady(std::uint32_t number, Line& line);
    void end(std::uint32_t number, Line& line);
    bool send(std::uint32_t number, Line& line);
    bool sendDatagram(Line& line);
    bool waitUntilWritable(const Socket& socket);
    bool endUnreachable(std::uint32_t number, const Listener& listener);
    void probe();
    void forgetStrangers(std::size_t most);
    void closeLine(std::uint32_t number);

    SocketSet m_sockets;
    WaitEvent m_unread; // set while events are left that have been taken from their sockets
    bool m_isUnreadSet = false;
    std::uint32_t m_lastNumber = 0;
    std::map<std::uint32_t, Listener> m_listeners;
    std::map<std::uint32_t, Line> m_lines;
    std::deque<std::uint32_t> m_ready;
    std::vector<std::uint8_t> m_received = std::vector<std::uint8_t>(65536); // by one read
    std::chrono::steady_clock::time_point m_nextProbe;
};

} // namespace EvtSrv
