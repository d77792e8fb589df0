/*
 * Sends a picture as a series of bulk messages. The first tells the number of parts, the width and
 * the height; each further one carries its part number and up to 1024 bytes. An empty picture
 * gives the description alone, with 0 parts.
 */
#include "bulk-dump-assistant/bda/bulkexecuterscreencap.h"

#include <algorithm>

namespace BDA {

std::uint32_t BulkExecuterScreenCap::getBulkDumpMessage(const BulkPlace& place,
                                                        std::vector<BulkMessage>& messages) {
    constexpr std::size_t PartSize = 1024;
    constexpr std::uint8_t width[] = {160 >> 7, 160 & 0x7F};
    constexpr std::uint8_t height[] = {64 >> 7, 64 & 0x7F};
    const auto picture = getScreenData();
    // Rounds up, so 1025 bytes need 2 parts.
    const auto parts = (picture.size() + PartSize - 1) / PartSize;
    // Numbers travel as two 7-bit halves: 300 becomes 2 and 44.
    const auto high = [](std::size_t number) { return static_cast<std::uint8_t>(number >> 7); };
    const auto low = [](std::size_t number) { return static_cast<std::uint8_t>(number & 0x7F); };

    messages.clear();
    const auto add = [&](Address address, std::span<const std::uint8_t> start,
                         std::span<const std::uint8_t> data) {
        auto& message = messages.emplace_back();
        const auto size = static_cast<std::uint32_t>(start.size() + data.size());
        if (const auto result = writeBulkHeader(message, address, size); isError(result)) return result;
        // The data follows directly where the start ended. Copying does not grow the message, so
        // the header must come first.
        std::ranges::copy(data, std::ranges::copy(start, message.begin() + BulkDump_Data).out);
        writeBulkFooter(message);
        return 0u;
    };
    auto address = place.address;
    const std::uint8_t description[] = {high(parts), low(parts), width[0], width[1], height[0], height[1], 0};
    auto result = add(address, description, {});
    // All parts share this one address; only their number tells them apart.
    ++address.low;
    for (std::size_t part = 0; part < parts && !isError(result); ++part) {
        const std::uint8_t number[] = {high(part), low(part)};
        const auto rest = std::span(picture).subspan(part * PartSize);
        result = add(address, number, rest.first(std::min(rest.size(), PartSize)));
    }
    return result;
}

} // namespace BDA
