/*
 * Works out and checks the checksums of bulk dumps and finds the device number for a message's
 * third byte. Both checksum functions hold the real length against the one that the message
 * states, and write to the debug output when it doesn't fit.
 */
#include "bulk-dump-assistant/bda/utilities.h"
#include "base/ydebug.h"
#include "cma/jobtools/jobtools.h"
#include "cma/models/deviceidmanagementtool.h"
#include "cma/models/systemparametermodel.h"
#include "cma/tables/elements.h"

#include <numeric>
#include <string_view>

namespace BDA {

namespace {

constexpr std::uint32_t ByteCount = 5;

// Reads bytes 5 and 6, so callers check the size first. 00 5F states 95 + 12 = 107 bytes.
std::uint32_t statedLength(std::span<const std::uint8_t> message) {
    return message[ByteCount] * 128u + message[ByteCount + 1] + BulkDump_Frame;
}

} // namespace

std::uint8_t Utility::calcCheckSum(std::span<const std::uint8_t> message) {
    if (message.size() < BulkDump_Frame || message.size() != statedLength(message)) {
        dumpErrorPlace();
        BSTD::YDebug::dumpError("error : wrong length ! [length = %d]\n", static_cast<int>(message.size()));
        return 0;
    }
    const auto summed = message.subspan(ByteCount, message.size() - ByteCount - 2);
    // Sum and checksum together give a multiple of 128: an empty dump for 0E 0F 00 sums to 29 and
    // gets 99.
    return -std::accumulate(summed.begin(), summed.end(), 0u) & 0x7F;
}

bool Utility::isCorrectCheckSum(std::span<const std::uint8_t> message) {
    if (message.size() < BulkDump_Frame || message.size() + 1 < statedLength(message)) {
        BSTD::YDebug::dumpError("Message is too short!!!\n");
        return false;
    }
    const auto checkSum = calcCheckSum(message);
    return message.size() == statedLength(message) && message[message.size() - 2] == checkSum;
}

std::uint8_t Utility::getDeviceNumber(CMA::JobTools& tools, std::uint8_t& nibble) {
    const auto setting = tools.getSystemModel()->system.param8.value(CMA::SystemParam8::DeviceNumber);
    nibble = setting < CMA::DeviceIdManagementTool::All ? setting : 0;
    return setting;
}

void dumpErrorPlace(std::source_location place) {
    std::string_view file = place.file_name();
    // Without a slash rfind gives npos, and npos + 1 is 0, so the name stays whole.
    file.remove_prefix(file.rfind('/') + 1);
    BSTD::YDebug::dumpError("%s:%u [%s] ", file.data(), place.line(), place.function_name());
}

} // namespace BDA
