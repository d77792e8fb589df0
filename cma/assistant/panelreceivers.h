#pragma once

#include "cma/assistant/midibase.h"

namespace CMA {

// Where an operation of the panel is received: at so many middle and low bytes from the address on. The data
// begins with the bytes that the receiver reads.
struct PanelOperation {
    SysExAddress address;
    std::uint8_t midSum;
    std::uint8_t lowSum;
    std::uint8_t dataSize;
    Receiver receiver;
    bool takesMoreData = true;
};

// In the order of the high bytes.
std::span<const PanelOperation> panelOperations();

} // namespace CMA
