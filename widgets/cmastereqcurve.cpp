/*
 * Turns the Q and shape of each band into the response that is drawn, with parameters taken in
 * groups of four.
 */
#include "widgets/cmastereqcurve.h"

#include <algorithm>

std::uint8_t CMasterEqCurve::widthOf(int q) {
    static constexpr std::uint8_t lowest[] = {0, 6, 10, 12, 14, 16};
    // The last Q of each width from 17 on.
    static constexpr std::uint8_t last[] = {7,  8,  9,  10, 11, 12, 14, 16, 18, 20, 23,  26,  29,
                                            33, 37, 42, 47, 52, 59, 66, 74, 84, 94, 104, 114, 120};
    // Q 1 to 6 have widths of their own, and anything lower counts as 1.
    if (q <= static_cast<int>(std::size(lowest))) return lowest[std::max(q, 1) - 1];
    // Finds the first entry not below q: 13 stops at 14, index 6, so the width is 23. The cap at
    // 120 keeps the search inside the table.
    return static_cast<std::uint8_t>(17 +
                                     (std::ranges::lower_bound(last, std::min(q, 120)) - std::begin(last)));
}

QList<CEqCurve::Band> CMasterEqCurve::bandsFrom(const QList<CSimpleNotifier*>& parameters) const {
    QList<Band> bands;
    // A last group of fewer than four is left out.
    for (qsizetype i = 0; i + 3 < parameters.size(); i += 4)
        bands << Band{parameters[i + 1], parameters[i], parameters[i + 2], parameters[i + 3]};
    return bands;
}

CEqCurve::BandColor CMasterEqCurve::colorOf(int band) const {
    const BandColor* colors[] = {&red, &yellow, &green, &cyan, &violet};
    return *colors[std::clamp(band, 0, 4)];
}

void CMasterEqCurve::describe(int band, SEqBand& response) const {
    response.type = hasQ(band) ? SEqBand::peak : band == 0 ? SEqBand::lowShelf : SEqBand::highShelf;
    response.width = widthOf(getQParameter(band));
}
