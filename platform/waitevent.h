#pragma once

#include "platform/export.h"

#include <cstddef>
#include <optional>
#include <span>

// An event that one thread sets and another waits for, together with other sources of the system. It stays
// set until it is reset.
class SONORAK_PLATFORM_EXPORT WaitEvent {
public:
    WaitEvent();
    WaitEvent(const WaitEvent&) = delete;
    WaitEvent& operator=(const WaitEvent&) = delete;
    ~WaitEvent();

    bool set();
    void reset();
    void* handle() const;

private:
    int m_descriptor;
};

struct WaitResult {
    enum Kind { Signalled, TimedOut, Failed } kind;
    std::size_t index = 0; // of the signalled handle
    int error = 0;
};

// Waits until one of the handles is signalled; without a time it waits without limit. Signals to the process
// don't end the wait. A handle stands for a file descriptor.
SONORAK_PLATFORM_EXPORT WaitResult waitForAny(std::span<void* const> handles,
                                              std::optional<int> milliseconds);
