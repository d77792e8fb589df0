/*
 * Opens one listening socket for each permitted pairing of TCP or UDP with IPv6 or IPv4, and
 * reaches other servers by name over the same pairings. The constructor fills the list of
 * adapters, on which the rest depends: openLine picks a way out from it, and publish and withdraw
 * tell the port finder its ports. A name is resolved from environment variables first and from the
 * finder second. What is forbidden comes from the manager's own flags and from those of a single
 * connect.
 */
#include "syssrv/evtsrv/socketcarrier.h"

#include "base/ydebug.h"
#include "platform/environment.h"
#include "syssrv/evtsrv/behave.h"
#include "syssrv/evtsrv/eventportmanager.h"
#include "syssrv/evtsrv/memoryholder.h"

#include <algorithm>
#include <atomic>

namespace EvtSrv {

namespace {

constexpr std::uint16_t StandardPort = 10000;
constexpr std::uint16_t UnknownPort = 0xFFFF;

// Shared by all managers of the process: each starts its search here by default and moves it past
// the ports it got.
std::atomic<std::uint16_t> nextPortNumber{StandardPort};

struct Switch {
    std::uint32_t flag;
    const char* variable;
    std::uint32_t kind;
};

// Each row ties a flag that forbids a protocol to the variable that does the same and to the kind
// bit it takes away.
constexpr Switch switches[] = {
    {ConBehave_DisableTcp, "EVTSRV_STOP_SOCKET_TCP", SocketCarrierManager::ProtocolKind_Tcp},
    {ConBehave_DisableUdp, "EVTSRV_STOP_SOCKET_UDP", SocketCarrierManager::ProtocolKind_Udp},
    {ConBehave_DisableIPv6, "EVTSRV_STOP_SOCKET_V6", SocketCarrierManager::ProtocolKind_IPv6},
    {ConBehave_DisableIPv4, "EVTSRV_STOP_SOCKET_V4", SocketCarrierManager::ProtocolKind_IPv4},
};

// Turns prohibitions into permissions: with only ConBehave_DisableTcp set, the result is 2 + 4 + 8
// = 14.
std::uint32_t allowedKinds(std::uint32_t conBehave) {
    std::uint32_t kinds = 0;
    for (const auto& protocol : switches)
        if (!(conBehave & protocol.flag)) kinds |= protocol.kind;
    return kinds;
}

} // namespace

SocketCarrierManager::SocketCarrierManager(EventPortManager* manager, std::uint32_t flags)
    : LineCarrierManager(manager), m_flags(flags) {
    // The variable only has to exist; its value is not looked at.
    for (const auto& protocol : switches)
        if (environmentVariable(protocol.variable)) m_flags |= protocol.flag;
    const auto kinds = allowedKinds(m_flags);
    const auto base = static_cast<std::uint16_t>(environmentNumber("EVTSRV_SOCKET_PORT", nextPortNumber));
    // With both families allowed, IPv4 starts one port higher, so that they don't compete for the
    // same number. From base 10000 with all ports free, TCP and UDP each get 10000 for IPv6 and
    // 10001 for IPv4, and nextPortNumber ends at 10002.
    const auto portV4 = static_cast<std::uint16_t>(kinds & ProtocolKind_IPv6 ? base + 1 : base);
    // TCP comes first, and openLine tries the adapters in this order.
    for (const auto transport : {ProtocolKind_Tcp, ProtocolKind_Udp}) {
        if (!(kinds & transport)) continue;
        if (kinds & ProtocolKind_IPv6) open(transport | ProtocolKind_IPv6, base);
        if (kinds & ProtocolKind_IPv4) open(transport | ProtocolKind_IPv4, portV4);
    }
    for (const auto& adapter : m_adapters)
        if (adapter.port >= nextPortNumber) nextPortNumber = static_cast<std::uint16_t>(adapter.port + 1);
}

// The next free port from this one on.
void SocketCarrierManager::open(std::uint32_t kind, std::uint16_t port) {
    const bool everywhere = environmentVariable("EVTSRV_SOCKET_LISTEN").has_value();
    const char* place =
        kind & ProtocolKind_IPv6 ? (everywhere ? "::" : "::1") : (everywhere ? "0.0.0.0" : "127.0.0.1");
    for (;; ++port) {
        const auto address = SocketAddress::internet(place, port);
        const bool isUdp = kind & ProtocolKind_Udp;
        auto socket = isUdp ? Socket::datagrams(*address) : Socket::listen(*address);
        if (socket) {
            // The socket moves into listen; the adapter keeps only the number that comes back.
            m_adapters.push_back({kind, port, listen(std::move(socket), isUdp)});
            return;
        }
        const int error = Socket::lastError();
        // Only a port in use is worth another try. The search stops at 0xFFFF, since the next step
        // would wrap to 0. After any other error this adapter is left out and the manager goes on
        // with the rest.
        if (Socket::isAddressInUse(error) && port != UnknownPort) continue;
        BSTD::YDebug::dumpError(
            "!!! SocketCarrierManager::initSocket) pid = %d bind error = %d ( address = %s "
            "port = %d ).\n",
            static_cast<int>(processId()), error, place, port);
        return;
    }
}

std::optional<SocketAddress> SocketCarrierManager::findAddress(const std::string& name) const {
    const auto text = environmentVariable("EVTSRV_SOCKET_ADDRESS_" + name);
    // Once the address variable is set, the finder is not asked. Without a port variable, 10000 is
    // taken.
    if (text)
        return SocketAddress::internet(*text, static_cast<std::uint16_t>(environmentNumber(
                                                  ("EVTSRV_SOCKET_PORT_" + name).c_str(), StandardPort)));
    auto* finder = m_manager->getPortFinder(CarrierKind_Socket);
    std::string address;
    std::uint16_t port = StandardPort;
    if (!finder || !finder->findAddress(name.c_str(), address, port)) return std::nullopt;
    return SocketAddress::internet(address, port);
}

bool SocketCarrierManager::addAddress(const char* name, char* address, std::uint16_t port) {
    // These are the variables findAddress reads first, so an address added here takes precedence
    // over the finder.
    setEnvironmentVariable(std::string("EVTSRV_SOCKET_ADDRESS_") + name, address);
    setEnvironmentVariable(std::string("EVTSRV_SOCKET_PORT_") + name, std::to_string(port));
    return true;
}

bool SocketCarrierManager::canConnectCarrier(const char* serverName, std::uint32_t conBehave) {
    // At least one transport and one family must remain. A true answer is no promise of a line, as
    // openLine also needs an adapter of the address's family.
    const auto kinds = allowedKinds(conBehave | m_flags);
    if ((conBehave & ConBehave_DisableOverNetwork) || !(kinds & (ProtocolKind_Tcp | ProtocolKind_Udp)) ||
        !(kinds & (ProtocolKind_IPv6 | ProtocolKind_IPv4)))
        return false;
    auto* finder = m_manager->getPortFinder(CarrierKind_Socket);
    return findAddress(serverName) || (finder && finder->canFind(serverName));
}

std::uint32_t SocketCarrierManager::openLine(const char* serverName, std::uint32_t conBehave) {
    const auto address = findAddress(serverName);
    if (!address) {
        BSTD::YDebug::dumpError("!!! SocketCarrier::connect) pid = %d can't get address ( name = %s ).\n",
                                static_cast<int>(processId()), serverName);
        return NoLine;
    }
    const auto family = address->isIPv6() ? ProtocolKind_IPv6 : ProtocolKind_IPv4;
    for (const auto& adapter : m_adapters) {
        // Every bit of the adapter must be allowed: TCP over IPv6 is 5, and with TCP disabled 5 &
        // ~14 leaves 1, so it is skipped. The manager's own flags need no check, because such
        // adapters were never opened.
        if (!(adapter.kind & family) || (adapter.kind & ~allowedKinds(conBehave))) continue;
        // Datagrams leave through the adapter's own socket, while TCP opens a new connection. If
        // that fails, the next adapter gets its turn.
        const auto line = adapter.kind & ProtocolKind_Udp ? openDatagrams(adapter.socket, *address)
                                                          : openConnection(*address);
        if (line != NoLine) return line;
    }
    return NoLine;
}

std::uint32_t SocketCarrierManager::publish(PeerCarrier& carrier) {
    // Carriers of the same name share one registration, made by the first. Without a finder this
    // still succeeds.
    if (auto* finder = m_manager->getPortFinder(CarrierKind_Socket); finder && !isServedByOther(carrier))
        for (const auto& adapter : m_adapters) finder->registerPort(carrier.getCarrierName(), adapter.port);
    return EvtRes_Success;
}

std::uint32_t SocketCarrierManager::withdraw(PeerCarrier& carrier) {
    // While another carrier serves the name, its ports stay registered; the last one to go removes
    // them.
    if (auto* finder = m_manager->getPortFinder(CarrierKind_Socket); finder && !isServedByOther(carrier))
        for (const auto& adapter : m_adapters) finder->unregisterPort(carrier.getCarrierName(), adapter.port);
    return EvtRes_Success;
}

// The server answers where the request comes from, so what it says about the way back only keeps its place.
void SocketCarrierManager::writeAddress(std::uint32_t, MemoryHolder& request) {
    // Without an adapter the fields are still written, with kind 0 and UnknownPort, so the request
    // keeps its layout.
    const auto adapter = m_adapters.empty() ? Adapter{0, UnknownPort, 0} : m_adapters.front();
    request.write(adapter.kind);
    request.write(adapter.port);
    request.write(UnknownPort);
}

void SocketCarrierManager::skipAddress(MemoryHolder& request) {
    // Must read the same widths in the same order as writeAddress writes them, 4 + 2 + 2 bytes, or
    // the data behind them is misread.
    request.read<std::uint32_t>();
    request.read<std::uint16_t>();
    request.read<std::uint16_t>();
}

} // namespace EvtSrv
