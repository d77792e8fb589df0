#pragma once

#include "cma/assistant/assistant.h"
#include "cma/models/coremodel.h"
#include "cma/models/jobresults.h"
#include "cma/tables/sysexaddress.h"

#include <span>

namespace CMA {

// A message from the instrument, as the operation at its address gets it.
struct ReceivedMessage {
    MultiParameterModel& multi() const { return *assistant.getMultiModel(); }
    AdditionalParameterModel& additional() const { return *assistant.getAdditionalModel(); }

    Assistant& assistant;
    SysExAddress address;
    std::uint16_t index;                // of the address among those of the operation
    std::span<const std::uint8_t> data; // as many bytes as the address has; none in a request
};

using In = const ReceivedMessage&;

// A receiver is a class with these two functions: one takes what the instrument tells about an address, the
// other answers what it asks there. Both return a job result. This one leaves it at that.
struct MIDIBase {
    static std::uint32_t receivedParameterChange(In) { return JOB::Result_DoNothing; }
    static std::uint32_t receivedRequest(In) { return JOB::Result_DoNothing; }
};

struct Receiver {
    std::uint32_t (*receivedParameterChange)(In) = nullptr;
    std::uint32_t (*receivedRequest)(In) = nullptr;
};

template <typename T>
inline constexpr Receiver receiver{&T::receivedParameterChange, &T::receivedRequest};

} // namespace CMA
