#pragma once

#include "widgets/export.h"

#include <array>
#include <cstdint>
#include <vector>

// What an equaliser does to each frequency, as curves on the screen show it.

struct SEqBand {
    enum Type : std::uint8_t { none, peak, cutBelow, cutAbove, highShelf, lowShelf, notch, bell };

    std::uint8_t group = 0; // bands of one group stand next to each other and work side by side
    std::uint8_t type = peak;
    std::int32_t gain = 0;       // in hundredths of a dB
    std::uint16_t frequency = 0; // a position on the axis
    std::uint8_t width = 40;
    std::uint8_t variant = 1;
    bool base = true; // in a group: the band lets through what it leaves alone
    bool enabled = true;
    bool bypass = false;
};

struct SEqBandSet {
    std::uint8_t count = 0;
    std::uint8_t mode = 0; // 1: the sum of a group counts without its sign
    std::array<SEqBand, 16> bands;
};

// One value for each column of a graph: 512 is 1 dB. Each column stands for a position on the axis.
struct SEqResponse {
    static constexpr std::int32_t silent = -65536;

    std::vector<std::int32_t> values;
    std::uint16_t axisStart = 0;
    std::uint16_t axisEnd = 254;
};

// Fails at a band of an unknown type.
SONORAK_WIDGETS_EXPORT bool Calc_EQResponse(SEqResponse& response, const SEqBandSet& bands);
