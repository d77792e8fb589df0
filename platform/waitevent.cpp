#include "platform/waitevent.h"

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstdint>
#include <vector>

#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

WaitEvent::WaitEvent() : m_descriptor(::eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)) {}

WaitEvent::~WaitEvent() {
    ::close(m_descriptor);
}

bool WaitEvent::set() {
    const std::uint64_t one = 1;
    return ::write(m_descriptor, &one, sizeof one) == sizeof one || errno == EAGAIN;
}

void WaitEvent::reset() {
    std::uint64_t count;
    while (::read(m_descriptor, &count, sizeof count) < 0 && errno == EINTR) {
    }
}

void* WaitEvent::handle() const {
    return reinterpret_cast<void*>(static_cast<std::intptr_t>(m_descriptor));
}

WaitResult waitForAny(std::span<void* const> handles, std::optional<int> milliseconds) {
    using Clock = std::chrono::steady_clock;
    std::vector<pollfd> sources;
    for (void* handle : handles)
        sources.push_back({static_cast<int>(reinterpret_cast<std::intptr_t>(handle)), POLLIN, 0});
    const auto end = Clock::now() + std::chrono::milliseconds(milliseconds.value_or(0));
    int count;
    do {
        const auto rest = std::chrono::ceil<std::chrono::milliseconds>(end - Clock::now()).count();
        count = ::poll(sources.data(), sources.size(),
                       milliseconds ? static_cast<int>(std::max<std::int64_t>(rest, 0)) : -1);
    } while (count < 0 && errno == EINTR);
    if (count == 0) return {WaitResult::TimedOut};
    if (count < 0) return {WaitResult::Failed, 0, errno};
    const auto signalled =
        std::find_if(sources.begin(), sources.end(), [](const auto& s) { return s.revents != 0; });
    return {WaitResult::Signalled, static_cast<std::size_t>(signalled - sources.begin())};
}
