/*
 * Carries events over stream connections and datagram sockets, where each peer is a numbered line
 * with a buffer for either direction. write() appends an event to the line's output, and send()
 * passes on as much as the system takes; the rest goes with flush() or when the socket can be
 * written again. readEvent() first serves the lines in m_ready and then turns socket signals into
 * input, from which takeEvent() cuts whole events. Waiting to write reads events of all lines and
 * may remove some, so lines are looked up by number again after it.
 */
#include "syssrv/evtsrv/linecarrier.h"

#include "base/ydebug.h"
#include "platform/environment.h"
#include "syssrv/evtsrv/eventportmanager.h"
#include "syssrv/evtsrv/memoryholder.h"

#include <algorithm>
#include <array>
#include <cstring>

namespace EvtSrv {

namespace {

// The number under which the event m_unread is watched. Listeners and lines count from
// ++m_lastNumber, so a signal with this number finds neither and merely wakes the wait.
constexpr std::uint32_t UnreadNumber = 0;
// Bound for the payload size that a peer may announce. A header with more is treated as garbage,
// so that nobody waits for bytes that won't come.
constexpr std::uint32_t MostPayload = 0x3FFFFFFF;
// The largest payload of a UDP datagram over IPv4: 65535 less 20 bytes of IP header and 8 of UDP
// header.
constexpr std::size_t MostDatagram = 65507;
// Lines over which nobody is connected here. Further ones take the place of the oldest.
constexpr std::size_t MostStrangers = 64;
// A peer that has this much to read and takes none of it within the patience has gone.
constexpr std::size_t MostUnsent = 8 << 20;
// In milliseconds, both for connecting and for a peer that doesn't read.
constexpr int Patience = 1000;
constexpr std::chrono::milliseconds ProbePeriod{500};

} // namespace

// The event is watched together with the sockets, so the one handle that preSelect() gives away
// also wakes for input that has been read but not yet delivered.
LineCarrierManager::LineCarrierManager(EventPortManager* manager) : PeerCarrierManager(manager) {
    m_sockets.watch(static_cast<int>(reinterpret_cast<std::intptr_t>(m_unread.handle())), UnreadNumber,
                    SocketSet::Reading);
}

LineCarrierManager::~LineCarrierManager() = default;

std::uint32_t LineCarrierManager::listen(Socket socket, bool takesDatagrams) {
    // The descriptor is read before the socket is moved into the list. Listeners and lines share
    // one row of numbers, so a signal's number belongs to one of them at most.
    m_sockets.watch(socket.descriptor(), ++m_lastNumber, SocketSet::Reading);
    m_listeners.emplace(m_lastNumber, Listener{std::move(socket), takesDatagrams});
    return m_lastNumber;
}

std::uint32_t LineCarrierManager::add(Line line) {
    // Comes before the insertion, as the new line has no user yet and would count as a stranger
    // itself.
    forgetStrangers(MostStrangers);
    const auto number = ++m_lastNumber;
    // Lines for datagrams have no socket of their own; their input comes through the listener.
    if (line.socket) m_sockets.watch(line.socket.descriptor(), number, SocketSet::Reading);
    m_lines.emplace(number, std::move(line));
    return number;
}

void LineCarrierManager::forgetStrangers(std::size_t most) {
    std::vector<std::uint32_t> strangers;
    for (const auto& [number, line] : m_lines)
        if (!isUsed(number) && line.out.empty()) strangers.push_back(number);
    // With 66 strangers and 64 allowed the first two go. Their numbers may still stand in m_ready,
    // where readEvent() skips them.
    for (std::size_t i = 0; i + most < strangers.size(); ++i) m_lines.erase(strangers[i]);
}

std::uint32_t LineCarrierManager::findLine(std::uint32_t listener, const SocketAddress& address) const {
    const auto found = std::find_if(m_lines.begin(), m_lines.end(), [&](const auto& entry) {
        // A line that has ended but still has events to deliver is passed over, so the peer gets a
        // new one.
        return entry.second.listener == listener && entry.second.address == address && !entry.second.hasEnded;
    });
    return found == m_lines.end() ? NoLine : found->first;
}

std::uint32_t LineCarrierManager::openConnection(const SocketAddress& address) {
    // Listener 0 stands for connections opened from here. Accepted ones carry no address and are
    // never found this way.
    if (const auto line = findLine(0, address)) return line;
    auto socket = Socket::connect(address, Patience);
    return socket ? add({std::move(socket), 0, address}) : NoLine;
}

std::uint32_t LineCarrierManager::openDatagrams(std::uint32_t socket, const SocketAddress& address) {
    const auto line = findLine(socket, address);
    return line ? line : add({Socket(), socket, address});
}

// A connection that has come from outside stays for the next client of the peer. Datagrams need none.
void LineCarrierManager::releaseLine(std::uint32_t line) {
    const auto found = m_lines.find(line);
    // Only a line opened from here has both a socket and an address.
    if (found != m_lines.end() && found->second.socket && found->second.address) closeLine(line);
}

// The peer gets what it was sent before, unless it takes nothing for the whole patience.
void LineCarrierManager::closeLine(std::uint32_t number) {
    auto line = m_lines.find(number);
    const auto isLeft = [&] { return line != m_lines.end() && !line->second.out.empty(); };
    // Waiting can remove the line, so it is looked up again before each turn. A failed send() or a
    // wait that runs out ends the loop, and the rest of the output is dropped.
    while (isLeft() && send(number, line->second) && isLeft() && waitUntilWritable(line->second.socket))
        line = m_lines.find(number);
    // Erased by number and not through the iterator, since the line may already be gone.
    m_lines.erase(number);
}

void LineCarrierManager::close() {
    while (!m_lines.empty()) closeLine(m_lines.begin()->first);
}

// Success with canDelay means only that the event is in the buffer; it leaves with flush() or with
// a later send() on the same line.
std::uint32_t LineCarrierManager::write(std::uint32_t number, const event_header_t& header,
                                        const MemoryHolder& event, bool canDelay) {
    const auto found = m_lines.find(number);
    if (found == m_lines.end() || found->second.hasEnded) return portError();
    auto& line = found->second;
    const bool outgrows = line.out.size() + event.getSizeIncludeHeader() > MostDatagram;
    // Events for a datagram line are gathered up to the size of one datagram. With 60000 bytes
    // waiting and an event of 6000, the 60000 leave first and the event begins the next datagram,
    // so none is split.
    if (!line.socket && !line.out.empty() && outgrows) send(number, line);
    // takeEvent() turns the header back by the same call. The payload goes out unchanged.
    const auto sent = inMarkedOrder(header);
    const auto* bytes = reinterpret_cast<const std::uint8_t*>(&sent);
    line.out.insert(line.out.end(), bytes, bytes + sizeof sent);
    line.out.insert(line.out.end(), event.getPointer(), event.getPointer() + event.getSize());
    if (canDelay || send(number, line)) return EvtRes_Success;
    const auto [from, to] = namesOfEnds(number, header);
    BSTD::YDebug::dumpError("%s::sendEvent) pid = %d fail to send! [%s->%s]\n", className(),
                            static_cast<int>(processId()), from.c_str(), to.c_str());
    return portError();
}

// Sends what the system takes at once; the rest follows when the peer has read some of it.
bool LineCarrierManager::send(std::uint32_t number, Line& line) {
    if (!line.socket) return sendDatagram(line);
    std::size_t sent = 0;
    while (sent < line.out.size()) {
        const auto result = line.socket.send(std::span(line.out).subspan(sent));
        sent += result.size;
        if (result.state == Socket::Done) continue;
        // Up to 8 MiB may pile up for a slow peer without blocking the sender. Beyond that it
        // waits for the peer, and if this fails the line ends below.
        if (result.state == Socket::Busy && line.out.size() - sent > MostUnsent) {
            const bool canWrite = waitUntilWritable(line.socket);
            if (!m_lines.contains(number)) return false; // what has come meanwhile has ended it
            if (canWrite) continue;
        } else if (result.state == Socket::Busy) {
            // readEvent() goes on sending as soon as the socket can be written. What has been sent
            // is cut off behind the loop.
            m_sockets.watch(line.socket.descriptor(), number, SocketSet::Both);
            break;
        }
        // Without this, closeLine() would try again to send on a line that has ended.
        line.out.clear();
        end(number, line);
        return false;
    }
    line.out.erase(line.out.begin(), line.out.begin() + static_cast<std::ptrdiff_t>(sent));
    return true;
}

// A datagram leaves whole or not at all.
bool LineCarrierManager::sendDatagram(Line& line) {
    const auto& listener = m_listeners.at(line.listener);
    // The buffer is emptied first, so a datagram that fails isn't sent a second time with the next
    // events.
    const auto bytes = std::exchange(line.out, {});
    if (bytes.size() > MostDatagram) return false; // the socket would call its peer unreachable
    // Copied because the wait below may remove the line. After that wait only the address, the
    // bytes and the listener are used.
    const SocketAddress address = *line.address;
    auto result = listener.socket.sendTo(address, bytes);
    // All lines of a listener share its socket, so the error may stem from an earlier datagram to
    // another peer. The send is repeated until this line itself has ended or no unreachable peer
    // is reported.
    while (result.state == Socket::Ended && endUnreachable(line.listener, listener) && !line.hasEnded)
        result = listener.socket.sendTo(address, bytes);
    if (result.state == Socket::Busy && waitUntilWritable(listener.socket))
        result = listener.socket.sendTo(address, bytes);
    return result.state == Socket::Done;
}

bool LineCarrierManager::waitUntilWritable(const Socket& socket) {
    // A set of its own, so that its handle is signalled by this one socket being writable and by
    // nothing else.
    SocketSet writable;
    writable.watch(socket.descriptor(), 0, SocketSet::Writing);
    return m_manager->waitWriteAvailable(writable.handle(), Patience) == EvtRes_Success;
}

// Ends the lines to those who don't take datagrams any more. Answers whether there were any.
bool LineCarrierManager::endUnreachable(std::uint32_t number, const Listener& listener) {
    bool areThere = false;
    while (const auto address = listener.socket.takeUnreachable()) {
        areThere = true;
        // An address without a live line gives no match and is skipped, but still counts as found,
        // so sendDatagram() tries again.
        const auto line = m_lines.find(findLine(number, *address));
        if (line == m_lines.end()) continue;
        end(line->first, line->second);
    }
    return areThere;
}

// The end of a peer that gets datagrams shows only when something is sent there.
void LineCarrierManager::probe() {
    const auto now = std::chrono::steady_clock::now();
    if (now < m_nextProbe) return;
    m_nextProbe = now + ProbePeriod;
    // The empty datagram is ignored by takeDatagrams() at the other end. If nobody is there,
    // endUnreachable() learns of it later. Lines without a user aren't probed.
    for (const auto& [number, line] : m_lines)
        if (!line.socket && isUsed(number)) m_listeners.at(line.listener).socket.sendTo(*line.address, {});
}

void LineCarrierManager::flush(int) {
    probe();
    // The numbers are collected first, because send() may wait and change m_lines during the loop.
    std::vector<std::uint32_t> waiting;
    for (const auto& [number, line] : m_lines)
        if (!line.out.empty() && !line.hasEnded) waiting.push_back(number);
    for (const auto number : waiting)
        if (const auto line = m_lines.find(number); line != m_lines.end() && !send(number, line->second))
            BSTD::YDebug::dumpError("%s::flush) pid = %d fail to flush!\n", className(),
                                    static_cast<int>(processId()));
}

int LineCarrierManager::preSelect(void** handles) {
    handles[0] = m_sockets.handle();
    return 1;
}

std::uint32_t LineCarrierManager::postSelect(void* signalledHandle) {
    // Which line has something doesn't matter here; readEvent() ignores the source and finds that
    // out itself.
    return signalledHandle == m_sockets.handle() ? Fd_NotVoid : Fd_Void;
}

void LineCarrierManager::makeReady(std::uint32_t number, Line& line) {
    // A number stands in m_ready once at most, however often data arrives before its turn.
    if (!std::exchange(line.isReady, true)) m_ready.push_back(number);
}

// Its socket may stay silent, so the next wait ends by itself.
void LineCarrierManager::end(std::uint32_t number, Line& line) {
    // The line is only marked, as callers still hold references to it. readEvent() erases it once
    // its remaining events have been delivered.
    line.hasEnded = true;
    makeReady(number, line);
    if (!std::exchange(m_isUnreadSet, true)) m_unread.set();
}

void LineCarrierManager::acceptFrom(Listener& listener) {
    auto socket = listener.socket.accept();
    if (socket)
        add({std::move(socket)});
    else if (Socket::isTooMany(Socket::lastError()))
        forgetStrangers(0);
}

void LineCarrierManager::takeDatagrams(std::uint32_t number, Listener& listener) {
    SocketAddress from;
    // Comes before receiving, because the listener may have been signalled by an unreachable peer
    // instead of by data.
    endUnreachable(number, listener);
    const auto received = listener.socket.receiveFrom(from, m_received);
    // Size 0 is a probe from the other side and must not open a line.
    if (received.state != Socket::Done || received.size == 0) return;
    // Finds the line of the sender or opens one, so that an answer has a way back.
    const auto id = openDatagrams(number, from);
    auto& line = m_lines.at(id);
    line.in.insert(line.in.end(), m_received.begin(), m_received.begin() + received.size);
    makeReady(id, line);
}

void LineCarrierManager::receive(std::uint32_t number, Line& line) {
    const auto received = line.socket.receive(m_received);
    if (received.state == Socket::Busy) return;
    // Also done when the connection has ended, as the last bytes may hold whole events.
    line.in.insert(line.in.end(), m_received.begin(), m_received.begin() + received.size);
    if (received.state == Socket::Ended) {
        line.hasEnded = true;
        // A closed connection stays readable and would wake every wait until the line is erased.
        m_sockets.remove(line.socket.descriptor());
    }
    makeReady(number, line);
}

// Answers false when the rest of the next event has still to come.
bool LineCarrierManager::takeEvent(Line& line, MemoryHolder& holder) {
    // read marks how far the buffer has been used up. It moves on with each event, and the bytes
    // are removed only when no whole event is left, which spares moving the rest each time.
    const auto rest = std::span(line.in).subspan(line.read);
    event_header_t header;
    if (rest.size() >= sizeof header) {
        std::memcpy(&header, rest.data(), sizeof header);
        // Kept from before the conversion, since it tells the byte order in which the payload was
        // written.
        const auto mark = header.endian;
        header = inMarkedOrder(header);
        // Whoever sends anything else can't be understood from here on.
        if (mark > MemoryHolder::Endian_Little || header.command > CarrierCommand_EventAsync ||
            header.dataSize > MostPayload) {
            // A stream has lost its event borders and must end. A datagram line goes on, because
            // the next datagram begins with a new header.
            line.hasEnded = static_cast<bool>(line.socket);
            line.in.clear();
            line.read = 0;
            return false;
        }
        // With 100 bytes announced and 60 there, the event waits for the rest. The subtraction
        // can't wrap, as a whole header has been checked for above.
        if (rest.size() - sizeof header >= header.dataSize) {
            holder.clear();
            holder.setEndian(mark);
            writeHeader(holder, header);
            std::memcpy(holder.getCurrentPointer(header.dataSize), rest.data() + sizeof header,
                        header.dataSize);
            holder.setUsed(header.dataSize);
            line.read += sizeof header + header.dataSize;
            return true;
        }
    }
    line.in.erase(line.in.begin(), line.in.begin() + static_cast<std::ptrdiff_t>(line.read));
    line.read = 0;
    if (!line.socket) line.in.clear(); // the next datagram begins with an event
    return false;
}

std::uint32_t LineCarrierManager::readEvent(std::uint32_t, MemoryHolder& holder) {
    for (;;) {
        while (!m_ready.empty()) {
            const auto number = m_ready.front();
            m_ready.pop_front();
            const auto found = m_lines.find(number);
            // The line was closed or forgotten after it had been queued.
            if (found == m_lines.end()) continue;
            auto& line = found->second;
            // Cleared before the line is served, otherwise makeReady() below wouldn't queue it
            // again.
            line.isReady = false;
            if (takeEvent(line, holder)) {
                // If line A holds three events and B one, they come out as A, B, A, A, so a busy
                // peer can't shut out the others.
                makeReady(number, line); // behind the others
                if (!admit(holder, number)) continue;
            } else if (line.hasEnded) {
                // Reached only when no whole event is left, so whatever the peer sent before its
                // end comes first. Then the open questions are answered with an error, and a line
                // still in use is reported by an event that carries the line number in dataSize
                // and has no payload.
                m_lines.erase(found);
                m_manager->endQuestions(this, number, portError());
                if (!isConnectedOver(number)) continue;
                holder.clear();
                event_header_t header{};
                header.command = CarrierCommand_LineEnd;
                header.dataSize = number;
                writeHeader(holder, header);
            } else {
                continue;
            }
            // The remaining input is already in memory and the sockets may stay silent, so the
            // event has to wake the next wait.
            if (!m_ready.empty() && !std::exchange(m_isUnreadSet, true)) m_unread.set();
            return EvtRes_Success;
        }
        // Nothing is left to deliver, so from here on only the sockets may end a wait.
        if (std::exchange(m_isUnreadSet, false)) m_unread.reset();

        const auto signals = m_sockets.take();
        if (signals.empty()) return EvtRes_DoNothing;
        for (const auto& signal : signals) {
            // Looked up for each signal, because handling an earlier one may have removed the
            // line. A number that is no longer known is ignored.
            if (const auto listener = m_listeners.find(signal.number); listener != m_listeners.end()) {
                if (listener->second.takesDatagrams)
                    takeDatagrams(signal.number, listener->second);
                else
                    acceptFrom(listener->second);
            } else if (const auto line = m_lines.find(signal.number); line != m_lines.end()) {
                if (signal.canWrite) {
                    // Comes before send(), which asks for writing again if something is left. A
                    // socket with nothing to send can nearly always be written and would wake
                    // every wait.
                    m_sockets.watch(line->second.socket.descriptor(), signal.number, SocketSet::Reading);
                    send(signal.number, line->second);
                    if (!m_lines.contains(signal.number)) continue; // it has ended meanwhile
                }
                if (signal.canRead) receive(signal.number, line->second);
            }
        }
    }
}

} // namespace EvtSrv
