#pragma once

#include "cma/receivers/midibase.h"

#include <unordered_map>

namespace CMA {

// Brings what the instrument sends to the receiver of its address, if the current mode has the parameter.
// A message begins with the address and ends with F7; one that is too short for its address changes nothing.
class SONORAK_TARNCMA_EXPORT SystemExclusiveHolder {
public:
    using Message = std::span<const std::uint8_t>;

    SystemExclusiveHolder();

    // Answer a job result.
    std::uint32_t receivedParameterChange(Assistant* assistant, Message message) const;
    std::uint32_t receivedRequest(Assistant* assistant, Message message) const;

private:
    enum class Length { Exact, AtLeast };
    struct Entry {
        Receiver receiver;
        std::uint16_t index;
        std::uint8_t dataSize;
        Length length;
        bool (*isOpen)(const Assistant&) = nullptr; // where not every mode has the parameter
    };

    void add(SysExAddress address, Entry entry);
    template <typename Receive>
    std::uint32_t route(Assistant& assistant, Message message, Receive receive) const;

    std::unordered_map<std::uint32_t, Entry> m_entries;
};

} // namespace CMA
