#pragma once

#include "platform/export.h"

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// A globally unique identifier of a class or an interface.
struct GUID {
    std::uint32_t data1 = 0;
    std::uint16_t data2 = 0;
    std::uint16_t data3 = 0;
    std::array<std::uint8_t, 8> data4{};

    friend constexpr bool operator==(const GUID&, const GUID&) = default;
    friend constexpr auto operator<=>(const GUID&, const GUID&) = default;
};

// "{6E5CB24E-A0BB-400D-9B75-042334A0C76A}", in capitals.
SONORAK_PLATFORM_EXPORT std::string toString(const GUID& guid);

// Reads the text form with or without braces, in either case of letters.
SONORAK_PLATFORM_EXPORT std::optional<GUID> guidFromString(std::string_view text);
