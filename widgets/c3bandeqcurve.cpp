/*
 * Gives each band its shape and turns a Q into a width.
 */
#include "widgets/c3bandeqcurve.h"

#include <algorithm>

std::uint8_t C3BandEqCurve::widthOf(int q) {
    static constexpr std::uint8_t widths[] = {17, 18, 18, 19, 20, 21, 22, 23, 23, 24, 24, 25, 26, 27, 28, 28,
                                              29, 30, 31, 31, 32, 33, 33, 34, 35, 36, 37, 37, 38, 39, 39, 40};
    // A Q out of range takes the nearer end: -1 gives 17, 32 gives 40.
    return widths[std::clamp<int>(q, 0, std::size(widths) - 1)];
}

void C3BandEqCurve::describe(int band, SEqBand& response) const {
    response.type = band == 0 ? SEqBand::lowShelf : band == 1 ? SEqBand::peak : SEqBand::highShelf;
    response.width = widthOf(getQParameter(band));
}
