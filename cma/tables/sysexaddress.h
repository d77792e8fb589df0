#pragma once

#include <array> // not <compare>, which moc cannot read
#include <cstdint>

namespace CMA {

// Where the instrument keeps a parameter. No parameter has a high byte above 7F: such an address stands for
// none.
struct SysExAddress {
    std::uint8_t high = 0xFF;
    std::uint8_t mid = 0;
    std::uint8_t low = 0;

    constexpr bool exists() const { return high <= 0x7F; }
    friend constexpr auto operator<=>(const SysExAddress&, const SysExAddress&) = default;
};

} // namespace CMA
