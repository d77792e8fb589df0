#pragma once

#include "cma/export.h"

#include <cstdint>

namespace EvtSrv {
class MemoryHolder;
}

namespace CMA {

// Everything that the instrument library sends leaves here. Whoever owns the ports derives from it; holders
// are laid out as SysExMessageBuffer tells.
class SONORAK_TARNCMA_EXPORT SendMessageBridge {
public:
    virtual ~SendMessageBridge() = default;

    // Whether a tone generator follows the parameters: only then are commands made of their changes.
    virtual bool hasToneGenerator() const { return false; }
    // A command to the tone generator; the answer to a request is written into `data`.
    virtual void sendTgCommand(std::uint32_t code, std::uint8_t* data) {}
    virtual void sendMIDIChannelMessage(EvtSrv::MemoryHolder& message, std::uint16_t word) {}
    virtual void sendMIDICommonMessage(EvtSrv::MemoryHolder& message, std::uint16_t word) {}
    virtual void sendMIDICommonMessage(EvtSrv::MemoryHolder& message) { sendMIDICommonMessage(message, 0); }
    virtual void sendBdaMessage(std::uint16_t notice) {}
    virtual void sendSmpMessage(std::uint16_t notice) {}
};

} // namespace CMA
