#pragma once

#include "bulk-dump-assistant/export.h"
#include "cma/tables/sysexaddress.h"

#include <cstdint>
#include <source_location>
#include <span>

namespace CMA {
class JobTools;
}

// Bulk dumps carry the bytes of a block, and bulk requests ask for them:
//
//   F0 7D 0n 7F 0D  bh bl  hh mm ll  data...  checksum  F7      n: device, bh bl: number of data bytes
//   F0 7D 2n 7F 0D         hh mm ll                     F7
namespace BDA {

using Address = CMA::SysExAddress;

inline constexpr std::uint32_t BulkDump_Address = 7; // where it stands
inline constexpr std::uint32_t BulkDump_Data = 10;
inline constexpr std::uint32_t BulkDump_Frame = 12; // the bytes around the data
inline constexpr std::uint32_t BulkRequest_Address = 5;
inline constexpr std::uint32_t BulkRequest_Size = 9;

constexpr Address addressAt(std::span<const std::uint8_t> message, std::uint32_t place) {
    return {message[place], message[place + 1], message[place + 2]};
}

class SONORAK_TARNBDA_EXPORT Utility {
public:
    // The checksum that a whole bulk dump must have; 0 when its length isn't what it says.
    static std::uint8_t calcCheckSum(std::span<const std::uint8_t> message);
    static bool isCorrectCheckSum(std::span<const std::uint8_t> message);
    // Answers the setting (see CMA::DeviceIdManagementTool), and its half of a message's third byte.
    static std::uint8_t getDeviceNumber(CMA::JobTools& tools, std::uint8_t& nibble);
};

// Names the place of an error that is reported next.
SONORAK_TARNBDA_EXPORT void dumpErrorPlace(std::source_location place = std::source_location::current());

} // namespace BDA
