/*
 * Checks the curve that Calc_EQResponse() computes for a set of equalizer bands. band() describes
 * a band at position 240, and response() has a set of bands computed over 481 columns and hands
 * the columns back. In these integers a gain of 100 comes to 512 at the band itself. The tests go
 * from single bands to groups, then to a failure and to a short stretch of the axis.
 */
#include "widgets/eqresponse.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {

// One column for each position, so that curves show as they are.
constexpr int bandColumn = 240;

std::vector<std::int32_t> response(const std::vector<SEqBand>& bands, bool* succeeds = nullptr,
                                   int mode = 0) {
    SEqBandSet set;
    set.count = static_cast<std::uint8_t>(bands.size());
    set.mode = static_cast<std::uint8_t>(mode);
    std::ranges::copy(bands, set.bands.begin());
    // Positions 0 to 480 need 481 columns, which makes an index a position. The 7 stands for old
    // content: a column left unwritten would count as changed where a test looks for values other
    // than 0.
    SEqResponse response{.values = std::vector<std::int32_t>(481, 7), .axisStart = 0, .axisEnd = 480};
    const bool done = Calc_EQResponse(response, set);
    if (succeeds) *succeeds = done;
    return response.values;
}

SEqBand band(int type, int gain, int width, int variant = 0, int group = 0) {
    return {.group = static_cast<std::uint8_t>(group),
            .type = static_cast<std::uint8_t>(type),
            .gain = gain,
            .frequency = bandColumn,
            .width = static_cast<std::uint8_t>(width),
            .variant = static_cast<std::uint8_t>(variant)};
}

TEST(EqResponse, BandsHaveTheFormsThatGoWithTheirTypeGainAndWidth) {
    struct Case {
        SEqBand band;
        int first, last;                         // the columns that it changes
        std::vector<std::pair<int, int>> values; // of columns
    };
    constexpr auto peak = SEqBand::peak, notch = SEqBand::notch, bell = SEqBand::bell;
    constexpr auto cut = SEqBand::cutBelow, shelf = SEqBand::lowShelf;
    // A peak of width 0 reaches 202 columns to either side of 240, one of width 61 just 18. The
    // bands above mirror those below: cutBelow ends at 397, so cutAbove begins at 480 - 397 = 83.
    // The width makes no difference to a plain cut, but with variant 1 it lifts the cut to 12330
    // at 240.
    const Case cases[] = {
        {band(peak, 100, 0), 38, 442, {{38, 1}, {240, 512}, {442, 1}}},
        {band(peak, 3200, 0), 0, 480, {{0, 327}, {240, 16384}, {480, 327}}},
        {band(peak, 100, 61), 222, 258, {{238, 41}, {239, 133}, {240, 512}, {241, 133}}},
        {band(peak, -50, 61), 222, 258, {{239, -67}, {240, -256}}},
        {band(cut, 0, 0), 0, 385, {{0, -30719}, {240, -1541}, {385, -1}}},
        {band(cut, 0, 88), 0, 385, {{0, -30719}, {240, -1541}, {385, -1}}},
        {band(cut, 0, 0, 1), 0, 465, {{0, -32768}, {240, -10240}}},
        {band(cut, 0, 88, 1), 0, 397, {{240, 12330}}},
        {band(SEqBand::cutAbove, 0, 88, 1), 480 - 397, 480, {{240, 12330}, {480, -32768}}},
        {band(shelf, 50, 0), 0, 349, {{0, 256}, {240, 132}}},
        {band(shelf, 1800, 0), 0, 457, {{0, 9216}, {240, 7710}}},
        {band(shelf, 3200, 0), 0, 480, {{0, 16384}}},
        {band(shelf, 50, 0, 1), 0, 348, {{0, 256}, {240, 130}}},
        {band(SEqBand::highShelf, -50, 0, 1), 480 - 348, 480, {{240, -130}, {480, -256}}},
        {band(notch, 0, 0), 34, 446, {{34, -1}, {240, -32768}}},
        {band(notch, 0, 112), 230, 250, {{240, -32768}}},
        {band(bell, 100, 0), 0, 480, {{0, 7}, {240, 512}}},
        {band(bell, 100, 88), 108, 372, {{240, 512}}},
        {band(bell, -600, 88), 108, 372, {{240, -6 * 512}}},
    };
    for (const auto& [band, first, last, values] : cases) {
        SCOPED_TRACE(testing::Message() << int(band.type) << ", " << band.gain << ", " << int(band.width)
                                        << ", " << int(band.variant));
        const auto columns = response({band});
        const auto changed = [](int value) { return value != 0; };
        EXPECT_EQ(std::ranges::find_if(columns, changed) - columns.begin(), first);
        // The base() of a reverse iterator points one past its element, so 1 comes off to give the
        // index of the last changed column.
        EXPECT_EQ(std::find_if(columns.rbegin(), columns.rend(), changed).base() - columns.begin() - 1, last);
        for (const auto& [column, value] : values) EXPECT_EQ(columns[column], value) << column;
    }
}

TEST(EqResponse, BandsOfAGroupWorkSideBySideAndGroupsOneAfterAnother) {
    const SEqBand peak = band(SEqBand::peak, 600, 20);
    // With base cleared a band adds just what it changes. A band without gain then adds nothing:
    // two of them leave silence, and next to peak one leaves the 3072 as it is.
    SEqBand flat = band(SEqBand::peak, 0, 20), other = flat, off = peak, bypassed = peak, second = peak;
    other.base = off.base = bypassed.base = false;
    off.enabled = false;
    bypassed.bypass = true;
    second.group = 1;
    struct Case {
        std::vector<SEqBand> bands;
        int atBand;
    };
    // Levels add up within a group, gains from group to group. Two flat bands double the level,
    // which is worth 3072, as much as a gain of 600. In the last row flat replaces what group 0
    // had, so 0 + 3072 remains.
    const Case cases[] = {
        {{}, 0},
        {{flat}, 0},
        {{off}, 0},
        {{bypassed}, 0},
        {{peak, second}, 2 * 6 * 512},
        {{second}, 0}, // the groups end where one has no bands
        {{flat, other, off, bypassed}, 0},
        {{flat, flat}, 3072},
        {{peak, other}, 6 * 512},
        {{peak, peak}, 6 * 512 + 3072},
        {{other, other}, SEqResponse::silent},
        {{peak, second, flat}, 6 * 512}, // the first group begins anew
    };
    for (const auto& [bands, atBand] : cases)
        EXPECT_NEAR(response(bands)[bandColumn], atBand, 4) << &bands - &cases[0].bands;

    SEqBand cut = band(SEqBand::cutBelow, 0, 0);
    cut.base = false;
    // At column 0 the cut has taken away nearly everything, so without its base it counts as
    // almost minus the full level. Mode 0 takes such a sum for silence, mode 1 takes its size,
    // which is close to 0 again.
    EXPECT_EQ(response({cut, other})[0], SEqResponse::silent);
    EXPECT_NEAR(response({cut, other}, nullptr, 1)[0], 0, 10) << "the sum counts without its sign";
}

TEST(EqResponse, AnUnknownBandEndsTheWork) {
    bool succeeds = true;
    // Type 8 is unknown. The peak before it has already made its 512; the one after it would bring
    // the column to 1024 if the work went on.
    const auto columns = response(
        {band(SEqBand::peak, 100, 0), band(8, 100, 0, 0, 1), band(SEqBand::peak, 100, 0, 0, 2)}, &succeeds);
    EXPECT_FALSE(succeeds);
    EXPECT_EQ(columns[bandColumn], 512);
}

TEST(EqResponse, ABandOutsideOfTheGraphStillReachesIntoIt) {
    SEqBandSet set;
    set.count = 1;
    set.bands[0] = band(SEqBand::lowShelf, 1200, 0);
    set.bands[0].frequency = 200;
    SEqResponse shown{.values = std::vector<std::int32_t>(51), .axisStart = 100, .axisEnd = 150};
    EXPECT_TRUE(Calc_EQResponse(shown, set));
    EXPECT_NEAR(shown.values[0], 12 * 512, 400);
    EXPECT_GT(shown.values[0], shown.values[50]);

    // With no column or a single one there is no step from column to column, and the call still
    // has to succeed.
    for (const std::size_t columns : {0, 1}) {
        shown.values.assign(columns, 7);
        EXPECT_TRUE(Calc_EQResponse(shown, set));
    }
}

} // namespace
