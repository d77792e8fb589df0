#pragma once

#include "cma/tables/sysexaddress.h"
#include "console/export.h"

#include <cstdint>
#include <span>
#include <vector>

// The System Exclusive messages between editor and instrument:
//
//   F0 7D sn 7F 0D         hh mm ll  data...            F7      s: kind, n: device, hh mm ll: address
//   F0 7D 0n 7F 0D  bh bl  hh mm ll  data...  checksum  F7      bh bl: number of data bytes
//   F0 7D 6n 02 F7                                              the instrument has taken a bulk dump
//
// Parameter changes and requests are of the first form, bulk dumps of the second. The instrument's later
// model says 7F 0E.
namespace ZentraEditorMidi {

using Address = CMA::SysExAddress;
using Message = std::vector<std::uint8_t>;

enum class MessageKind : std::uint8_t {
    BulkDump = 0x00,
    ParameterChange = 0x10,
    BulkDumpRequest = 0x20,
    ParameterRequest = 0x30,
    ParameterChangeRequest = 0x40, // a command: the instrument reports what comes of it
};

// Of a synchronisation.
enum class SyncDirection { Send, Receive }; // to the instrument, from it

SONORAK_CONSOLE_EXPORT Message makeMessage(MessageKind kind, int device, Address address,
                                           std::span<const std::uint8_t> data = {});

// The parameter that a message changes, or the block that it dumps; one that doesn't exist if the message is
// of another kind.
SONORAK_CONSOLE_EXPORT Address changedParameter(std::span<const std::uint8_t> message);
SONORAK_CONSOLE_EXPORT Address dumpedBlock(std::span<const std::uint8_t> message);

SONORAK_CONSOLE_EXPORT bool isBulkAcknowledge(std::span<const std::uint8_t> message);

} // namespace ZentraEditorMidi
