#include "platform/sockets.h"

#include "platform/waitevent.h"

#include <array>
#include <cerrno>
#include <cstring>
#include <utility>

#include <arpa/inet.h>
#include <net/if.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/epoll.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

namespace {

template <typename Address>
std::string bytesOf(const Address& address) {
    return {reinterpret_cast<const char*>(&address), sizeof address};
}

template <typename Address>
Address as(const std::string& bytes) {
    Address address{};
    std::memcpy(&address, bytes.data(), std::min(bytes.size(), sizeof address));
    return address;
}

int familyOf(const std::string& bytes) {
    return as<sockaddr>(bytes).sa_family;
}

void setOption(int descriptor, int level, int option) {
    const int on = 1;
    ::setsockopt(descriptor, level, option, &on, sizeof on);
}

Socket::Transfer transferred(ssize_t size) {
    if (size >= 0) return {Socket::Done, static_cast<std::size_t>(size)};
    const bool isBusy = errno == EAGAIN || errno == EINTR || errno == ENOBUFS;
    return {isBusy ? Socket::Busy : Socket::Ended};
}

} // namespace

std::optional<SocketAddress> SocketAddress::local(const std::string& path) {
    sockaddr_un address{};
    address.sun_family = AF_UNIX;
    if (path.size() >= sizeof address.sun_path) return std::nullopt;
    std::memcpy(address.sun_path, path.data(), path.size());
    SocketAddress result;
    result.m_bytes = bytesOf(address);
    return result;
}

std::optional<SocketAddress> SocketAddress::internet(const std::string& text, std::uint16_t port) {
    SocketAddress result;
    sockaddr_in v4{};
    v4.sin_family = AF_INET;
    v4.sin_port = htons(port);
    if (::inet_pton(AF_INET, text.c_str(), &v4.sin_addr) == 1) {
        result.m_bytes = bytesOf(v4);
        return result;
    }
    sockaddr_in6 v6{};
    v6.sin6_family = AF_INET6;
    v6.sin6_port = htons(port);
    const auto percent = text.find('%');
    if (::inet_pton(AF_INET6, text.substr(0, percent).c_str(), &v6.sin6_addr) != 1) return std::nullopt;
    if (percent != std::string::npos) {
        const auto scope = text.substr(percent + 1);
        v6.sin6_scope_id = static_cast<std::uint32_t>(std::strtoul(scope.c_str(), nullptr, 10));
        if (v6.sin6_scope_id == 0) v6.sin6_scope_id = ::if_nametoindex(scope.c_str());
    }
    result.m_bytes = bytesOf(v6);
    return result;
}

bool SocketAddress::isIPv6() const {
    return familyOf(m_bytes) == AF_INET6;
}

std::uint16_t SocketAddress::port() const {
    return ntohs(isIPv6() ? as<sockaddr_in6>(m_bytes).sin6_port : as<sockaddr_in>(m_bytes).sin_port);
}

Socket::Socket(Socket&& other) noexcept : m_descriptor(std::exchange(other.m_descriptor, -1)) {}

Socket& Socket::operator=(Socket&& other) noexcept {
    std::swap(m_descriptor, other.m_descriptor);
    return *this;
}

Socket::~Socket() {
    if (m_descriptor >= 0) ::close(m_descriptor);
}

Socket Socket::open(const SocketAddress& address, int type) {
    const int family = familyOf(address.m_bytes);
    Socket socket(::socket(family, type | SOCK_CLOEXEC | SOCK_NONBLOCK, 0));
    if (!socket) return socket;
    if (family == AF_INET6) setOption(socket.m_descriptor, IPPROTO_IPV6, IPV6_V6ONLY);
    if (family != AF_UNIX && type == SOCK_STREAM) setOption(socket.m_descriptor, IPPROTO_TCP, TCP_NODELAY);
    return socket;
}

Socket Socket::connect(const SocketAddress& address, int milliseconds) {
    auto socket = open(address, SOCK_STREAM);
    if (!socket) return {};
    const auto& bytes = address.m_bytes;
    if (::connect(socket.m_descriptor, reinterpret_cast<const sockaddr*>(bytes.data()), bytes.size()) == 0)
        return socket;
    if (errno != EINPROGRESS) return {};
    SocketSet connecting;
    connecting.watch(socket.m_descriptor, 0, SocketSet::Writing);
    void* const handle = connecting.handle();
    if (waitForAny({&handle, 1}, milliseconds).kind != WaitResult::Signalled) {
        errno = ETIMEDOUT;
        return {};
    }
    int error = 0;
    socklen_t size = sizeof error;
    ::getsockopt(socket.m_descriptor, SOL_SOCKET, SO_ERROR, &error, &size);
    if (error == 0) return socket;
    errno = error;
    return {};
}

Socket Socket::listen(const SocketAddress& address) {
    auto socket = open(address, SOCK_STREAM);
    if (!socket) return {};
    setOption(socket.m_descriptor, SOL_SOCKET, SO_REUSEADDR);
    const auto& bytes = address.m_bytes;
    if (::bind(socket.m_descriptor, reinterpret_cast<const sockaddr*>(bytes.data()), bytes.size()) != 0 ||
        ::listen(socket.m_descriptor, SOMAXCONN) != 0)
        return {};
    return socket;
}

Socket Socket::datagrams(const SocketAddress& address) {
    auto socket = open(address, SOCK_DGRAM);
    const auto& bytes = address.m_bytes;
    if (!socket ||
        ::bind(socket.m_descriptor, reinterpret_cast<const sockaddr*>(bytes.data()), bytes.size()) != 0)
        return {};
    if (address.isIPv6())
        setOption(socket.m_descriptor, IPPROTO_IPV6, IPV6_RECVERR);
    else
        setOption(socket.m_descriptor, IPPROTO_IP, IP_RECVERR);
    return socket;
}

Socket Socket::accept() const {
    Socket accepted(::accept4(m_descriptor, nullptr, nullptr, SOCK_CLOEXEC | SOCK_NONBLOCK));
    if (accepted) setOption(accepted.m_descriptor, IPPROTO_TCP, TCP_NODELAY);
    return accepted;
}

std::uint16_t Socket::port() const {
    sockaddr_storage address{};
    socklen_t size = sizeof address;
    ::getsockname(m_descriptor, reinterpret_cast<sockaddr*>(&address), &size);
    SocketAddress result;
    result.m_bytes.assign(reinterpret_cast<const char*>(&address), size);
    return result.port();
}

Socket::Transfer Socket::send(std::span<const std::uint8_t> bytes) const {
    return transferred(::send(m_descriptor, bytes.data(), bytes.size(), MSG_NOSIGNAL));
}

Socket::Transfer Socket::receive(std::span<std::uint8_t> buffer) const {
    const auto size = ::recv(m_descriptor, buffer.data(), buffer.size(), 0);
    return size == 0 ? Transfer{Ended} : transferred(size);
}

Socket::Transfer Socket::sendTo(const SocketAddress& address, std::span<const std::uint8_t> bytes) const {
    return transferred(::sendto(m_descriptor, bytes.data(), bytes.size(), MSG_NOSIGNAL,
                                reinterpret_cast<const sockaddr*>(address.m_bytes.data()),
                                static_cast<socklen_t>(address.m_bytes.size())));
}

Socket::Transfer Socket::receiveFrom(SocketAddress& address, std::span<std::uint8_t> buffer) const {
    sockaddr_storage from{};
    socklen_t length = sizeof from;
    const auto size = ::recvfrom(m_descriptor, buffer.data(), buffer.size(), 0,
                                 reinterpret_cast<sockaddr*>(&from), &length);
    address.m_bytes.assign(reinterpret_cast<const char*>(&from), length);
    return transferred(size);
}

std::optional<SocketAddress> Socket::takeUnreachable() const {
    sockaddr_storage to{};
    msghdr message{};
    message.msg_name = &to;
    message.msg_namelen = sizeof to;
    if (::recvmsg(m_descriptor, &message, MSG_ERRQUEUE) < 0) return std::nullopt;
    SocketAddress address;
    address.m_bytes.assign(reinterpret_cast<const char*>(&to), message.msg_namelen);
    return address;
}

int Socket::lastError() {
    return errno;
}

bool Socket::isAddressInUse(int error) {
    return error == EADDRINUSE;
}

bool Socket::isTooMany(int error) {
    return error == EMFILE || error == ENFILE;
}

SocketSet::SocketSet() : m_descriptor(::epoll_create1(EPOLL_CLOEXEC)) {}

SocketSet::~SocketSet() {
    ::close(m_descriptor);
}

void SocketSet::watch(int descriptor, std::uint32_t number, Interest interest) {
    constexpr std::uint32_t events[] = {EPOLLIN, EPOLLOUT, EPOLLIN | EPOLLOUT};
    epoll_event event{events[interest], {.u32 = number}};
    if (::epoll_ctl(m_descriptor, EPOLL_CTL_ADD, descriptor, &event) != 0 && errno == EEXIST)
        ::epoll_ctl(m_descriptor, EPOLL_CTL_MOD, descriptor, &event);
}

void SocketSet::remove(int descriptor) {
    ::epoll_ctl(m_descriptor, EPOLL_CTL_DEL, descriptor, nullptr);
}

void* SocketSet::handle() const {
    return reinterpret_cast<void*>(static_cast<std::intptr_t>(m_descriptor));
}

std::vector<SocketSet::Signal> SocketSet::take() const {
    std::array<epoll_event, 64> events;
    const int count = ::epoll_wait(m_descriptor, events.data(), static_cast<int>(events.size()), 0);
    std::vector<Signal> signals;
    for (int i = 0; i < count; ++i)
        signals.push_back({events[i].data.u32, (events[i].events & (EPOLLIN | EPOLLHUP | EPOLLERR)) != 0,
                           (events[i].events & EPOLLOUT) != 0});
    return signals;
}
