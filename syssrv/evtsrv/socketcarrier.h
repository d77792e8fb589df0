#pragma once

#include "syssrv/evtsrv/linecarrier.h"

namespace EvtSrv {

// The transport over the network, by TCP and UDP. Where a name is served stands in the variables
// EVTSRV_SOCKET_ADDRESS_<name> and EVTSRV_SOCKET_PORT_<name>, or a port finder knows it. Only this computer
// can connect, unless EVTSRV_SOCKET_LISTEN is set.
class SONORAK_TARNSYSSRV_EXPORT SocketCarrierManager final : public LineCarrierManager {
public:
    static constexpr std::uint32_t ProtocolKind_Tcp = 1;
    static constexpr std::uint32_t ProtocolKind_Udp = 2;
    static constexpr std::uint32_t ProtocolKind_IPv6 = 4;
    static constexpr std::uint32_t ProtocolKind_IPv4 = 8;

    SocketCarrierManager(EventPortManager* manager, std::uint32_t flags);

    _CarrierKind getCarrierKind() const override { return CarrierKind_Socket; }
    bool canConnectCarrier(const char* serverName, std::uint32_t conBehave) override;
    bool addAddress(const char* name, char* address, std::uint16_t port) override;

protected:
    const char* className() const override { return "!!! SocketCarrierManager"; }
    std::uint32_t portError() const override { return EvtRes_NetworkPortError; }
    std::uint32_t openLine(const char* serverName, std::uint32_t conBehave) override;
    std::uint32_t publish(PeerCarrier& carrier) override;
    std::uint32_t withdraw(PeerCarrier& carrier) override;
    void writeAddress(std::uint32_t line, MemoryHolder& request) override;
    void skipAddress(MemoryHolder& request) override;
    bool answersDisconnect() const override { return true; }

private:
    // A protocol over one family of addresses.
    struct Adapter {
        std::uint32_t kind;
        std::uint16_t port;
        std::uint32_t socket;
    };

    void open(std::uint32_t kind, std::uint16_t port);
    std::optional<SocketAddress> findAddress(const std::string& name) const;

    std::uint32_t m_flags;
    std::vector<Adapter> m_adapters;
};

} // namespace EvtSrv
