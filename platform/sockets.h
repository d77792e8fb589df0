#pragma once

#include "platform/export.h"

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

// Where a socket can be reached: a path of this computer, or an address and port of a network.
class SONORAK_PLATFORM_EXPORT SocketAddress {
public:
    SocketAddress() = default;
    // None when the path is too long.
    static std::optional<SocketAddress> local(const std::string& path);
    // From "127.0.0.1", "::1" or "fe80::1%3"; none when the text is no address.
    static std::optional<SocketAddress> internet(const std::string& text, std::uint16_t port);

    bool isIPv6() const;
    std::uint16_t port() const;
    bool operator==(const SocketAddress&) const = default;

private:
    friend class Socket;
    std::string m_bytes; // as the system has it
};

// One end of a connection, or where connections or datagrams arrive. No operation waits unless it says so,
// and child processes inherit none.
class SONORAK_PLATFORM_EXPORT Socket {
public:
    Socket() = default;
    Socket(Socket&& other) noexcept;
    Socket& operator=(Socket&& other) noexcept;
    ~Socket();

    // These leave the socket closed when they fail; lastError() says why.
    static Socket connect(const SocketAddress& address, int milliseconds);
    static Socket listen(const SocketAddress& address);
    static Socket datagrams(const SocketAddress& address);
    Socket accept() const;

    explicit operator bool() const { return m_descriptor >= 0; }
    int descriptor() const { return m_descriptor; }
    std::uint16_t port() const;

    enum State { Done, Busy, Ended };
    struct Transfer {
        State state;
        std::size_t size = 0;
    };
    Transfer send(std::span<const std::uint8_t> bytes) const;
    Transfer receive(std::span<std::uint8_t> buffer) const;
    // One whole datagram.
    Transfer sendTo(const SocketAddress& address, std::span<const std::uint8_t> bytes) const;
    Transfer receiveFrom(SocketAddress& address, std::span<std::uint8_t> buffer) const;
    // Where a datagram was sent that nobody takes. The next one may fail in its place until this is asked.
    std::optional<SocketAddress> takeUnreachable() const;

    static int lastError();
    static bool isAddressInUse(int error);
    // The process has no room for further files and sockets.
    static bool isTooMany(int error);

private:
    explicit Socket(int descriptor) : m_descriptor(descriptor) {}
    static Socket open(const SocketAddress& address, int type);

    int m_descriptor = -1;
};

// Many sockets behind one handle, which is signalled while there is something to do for any of them.
class SONORAK_PLATFORM_EXPORT SocketSet {
public:
    SocketSet();
    SocketSet(const SocketSet&) = delete;
    SocketSet& operator=(const SocketSet&) = delete;
    ~SocketSet();

    enum Interest { Reading, Writing, Both };
    // Adds the socket under this number, or changes what is of interest.
    void watch(int descriptor, std::uint32_t number, Interest interest);
    void remove(int descriptor);
    void* handle() const;

    struct Signal {
        std::uint32_t number;
        bool canRead; // also the end of the connection
        bool canWrite;
    };
    std::vector<Signal> take() const;

private:
    int m_descriptor;
};
