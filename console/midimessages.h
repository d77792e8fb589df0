#pragma once

#include "cma/tables/messages.h"
#include "console/export.h"

#include <cstdint>
#include <vector>

// Makes and reads the System Exclusive messages that cma/tables/messages.h describes.
namespace ZentraEditorMidi {

using Address = CMA::SysExAddress;
using Message = std::vector<std::uint8_t>;
using CMA::MessageKind;

// Of a synchronisation.
enum class SyncDirection { Send, Receive }; // to the instrument, from it

SONORAK_CONSOLE_EXPORT Message makeMessage(MessageKind kind, int device, Address address,
                                           std::span<const std::uint8_t> data = {});

// The parameter that a message changes, or the block that it dumps; one that doesn't exist if the message is
// of another kind.
SONORAK_CONSOLE_EXPORT Address changedParameter(std::span<const std::uint8_t> message);
SONORAK_CONSOLE_EXPORT Address dumpedBlock(std::span<const std::uint8_t> message);

SONORAK_CONSOLE_EXPORT bool isBulkAcknowledge(std::span<const std::uint8_t> message);

// Of a meter, which the instrument sends all the time.
constexpr bool isLevel(Address parameter) {
    return parameter.high >= 0x61 && parameter.high <= 0x63;
}

} // namespace ZentraEditorMidi
