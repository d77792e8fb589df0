#pragma once

#include "cma/export.h"

#include <cstdint>
#include <span>

namespace CMA {

class Assistant;

// Brings what the instrument sends to the receiver of its address, if the current mode has the parameter.
// A message begins with the address and ends with F7; one that is too short for its address changes nothing.
class SONORAK_TARNCMA_EXPORT SystemExclusiveHolder {
public:
    using Message = std::span<const std::uint8_t>;

    // Answer a job result.
    std::uint32_t receivedParameterChange(Assistant* assistant, Message message) const;
    std::uint32_t receivedRequest(Assistant* assistant, Message message) const;
};

} // namespace CMA
