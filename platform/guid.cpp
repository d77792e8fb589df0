/*
 * Converts between a GUID and its text form, in which dashes follow 8, 4, 4 and 4 digits.
 */
#include "platform/guid.h"

#include <charconv>
#include <cstdio>

std::string toString(const GUID& guid) {
    const auto& d = guid.data4;
    // 38 characters and the closing zero.
    char text[39];
    std::snprintf(text, sizeof text, "{%08X-%04X-%04X-%02X%02X-%02X%02X%02X%02X%02X%02X}", guid.data1,
                  guid.data2, guid.data3, d[0], d[1], d[2], d[3], d[4], d[5], d[6], d[7]);
    return text;
}

std::optional<GUID> guidFromString(std::string_view text) {
    // Braces go only as a pair; a single one fails the length or the digit check.
    if (text.size() == 38 && text.front() == '{' && text.back() == '}') text = text.substr(1, 36);
    if (text.size() != 36) return std::nullopt;
    for (const auto dash : {8, 13, 18, 23})
        if (text[dash] != '-') return std::nullopt;

    bool valid = true;
    const auto number = [&](std::size_t begin, std::size_t length) {
        std::uint32_t value = 0;
        const char* end = text.data() + begin + length;
        const auto [stop, error] = std::from_chars(text.data() + begin, end, value, 16);
        // Without the test of stop, "12G4" would pass as 12.
        valid = valid && error == std::errc() && stop == end;
        return value;
    };
    GUID guid;
    guid.data1 = number(0, 8);
    guid.data2 = static_cast<std::uint16_t>(number(9, 4));
    guid.data3 = static_cast<std::uint16_t>(number(14, 4));
    // The pairs begin at 19 and 21, then from 24 to 34, past the dash at 23.
    for (std::size_t i = 0; i < guid.data4.size(); ++i)
        guid.data4[i] = static_cast<std::uint8_t>(number(i < 2 ? 19 + 2 * i : 20 + 2 * i, 2));
    return valid ? std::optional(guid) : std::nullopt;
}
