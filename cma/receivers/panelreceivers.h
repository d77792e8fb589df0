#pragma once

#include "cma/receivers/midibase.h"

namespace CMA {

// Where an operation of the panel is received: at so many addresses from the first one on, whose data begins
// with the bytes that the receiver reads.
struct PanelOperation {
    SysExAddress address;
    std::uint16_t addressSum;
    std::uint8_t dataSize;
    Receiver receiver;
};

std::span<const PanelOperation> panelOperations();

} // namespace CMA
