/*
 * Defines the arpeggio parameters as constant tables, where a row gives a name, the raw range, the
 * default and, if plain numbers won't do, the texts shown instead. The text lists are named
 * constants, since DisplayTexts keeps a pointer into a list and refuses a temporary one. The
 * header has to be included before the tables: its extern declarations give the constexpr arrays
 * external linkage, which they would otherwise lack. A row is found by its place, so inserting or
 * moving one shifts the parameters behind it. The assertions at the end check the finished tables
 * during compilation.
 */
#include "cma/tables/arpeggiotables.h"

#include "cma/tables/tablechecks.h"
#include "cma/tables/textlists.h"

namespace CMA {
namespace {

using namespace texts;

// The display has note signs in place of # $ % & and a triplet sign in place of the apostrophe.
constexpr auto quantizes = words("  off", "&  60", "%' 80", "% 120", "$'160", "$ 240", "#'320", "# 480");
// The texts count from one and the raw values from zero: 0 reads as ARP1, 4 as ARP5.
constexpr auto selects = words("ARP1", "ARP2", "ARP3", "ARP4", "ARP5");
// The keyboard's entry is appended behind the channels, so it takes the top value of "MIDI Out
// Channel", 16.
constexpr auto outChannels = join(channels, words("kbd-ch"));
// Not a plain switch: 1 is "off" and 2 is "on", so a test for non-zero would take "off" for "on".
// "Hold" and "Hold Off Mode" share the list, and both start at 1.
constexpr auto holds = words("sync-off", "off", "on");
// The neutral 100% is at index 3, which is why "Unit Multiply" defaults to 3 and not to 0.
constexpr auto unitMultiplies = words("50%", "66%", "75%", "100%", "133%", "150%", "200%");
// Five texts for the values 0 to 4. A new mode belongs at the end, together with a higher maximum
// in the row; put in the middle, it would rename the values behind it.
constexpr auto keyModes = words("sort", "thru", "direct", "sort+direct", "thru+direct");
constexpr auto velocityModes = words("original", "thru");
// "Change Timing" defaults to 1, so a part starts with "measure" and not with the first text.
constexpr auto changeTimings = words("realtime", "measure");
constexpr auto triggerModes = words("gate", "toggle");

} // namespace

// clang-format off
constexpr ParamSpec8 arpeggioCommonParam8Spec[] = {
//   name                        min  max  default  texts
    {"Switch",                     0,   1,       0, offOn},
    {"Synchro Quantize Value",     0,   7,       0, quantizes},
    {"Quantize Strength Offset",  28, 228,     128, signed128},
    {"Gate Time Rate Offset",     28, 228,     128, signed128},
    {"Velocity Rate Offset",      28, 228,     128, signed128},
    {"Swing Offset",               8, 248,     128, signed128},
    {"Select",                     0,   4,       0, selects},
};

// A table of its own because 300 doesn't fit into the 8 bits of the other common parameters. It
// has no texts, so the display shows the number itself.
constexpr ParamSpec16 arpeggioCommonParam16Spec[] = {
    {"Tempo", 5, 300, 90},
};

// "MIDI Out Channel" starts at the part's own channel: its model sees to that.
constexpr ParamSpec8 arpeggioPartParam8Spec[] = {
//   name                          min  max  default  texts
    {"Switch",                       0,   1,       0, offOn},
    {"MIDI Out Switch",              0,   1,       0, offOn},
    {"MIDI Out Channel",             0,  16,       0, outChannels},
    {"Loop",                         0,   1,       1, offOn},
    {"Hold",                         0,   2,       1, holds},
    {"Unit Multiply",                0,   6,       3, unitMultiplies},
    {"Note Limit Low",               0, 127,       0, notes},
    {"Note Limit High",              0, 127,     127, notes},
    {"Velocity Limit Low",           1, 127,       1},
    {"Velocity Limit High",          1, 127,     127},
    {"Key Mode",                     0,   4,       0, keyModes},
    {"Velocity Mode",                0,   1,       0, velocityModes},
    {"Change Timing",                0,   1,       1, changeTimings},
    {"Quantize Value",               1,   7,       3, quantizes},
    {"Quantize Strength",            0, 100,       0, percent},
    {"Velocity Rate",                0, 200,     100, percent},
    {"GateTime Rate",                0, 200,     100, percent},
    {"Swing",                        8, 248,     128, signed128},
    {"Octave Range",                61,  67,      64, signed64},
    {"Output Octave Shift",         54,  74,      64, signed64},
    {"Accent Velocity Threshold",    0, 127,      64, offOrNumber},
    {"Accent Start Quantize",        0,   1,       1, offOn},
    {"Trigger Mode",                 0,   1,       0, triggerModes},
    {"Random SFX",                   0,   1,       1, offOn},
    {"Random SFX Key On Control",    0,   1,       1, offOn},
    {"Random SFX Velocity Offset",   0, 127,      64, DisplayTexts::numbersAround(64)},
    {"Velocity Rate Offset ARP1",   28, 228,     128, signedPercent},
    {"Gate Time Rate Offset ARP1",  28, 228,     128, signedPercent},
    {"Velocity Rate Offset ARP2",   28, 228,     128, signedPercent},
    {"Gate Time Rate Offset ARP2",  28, 228,     128, signedPercent},
    {"Velocity Rate Offset ARP3",   28, 228,     128, signedPercent},
    {"Gate Time Rate Offset ARP3",  28, 228,     128, signedPercent},
    {"Velocity Rate Offset ARP4",   28, 228,     128, signedPercent},
    {"Gate Time Rate Offset ARP4",  28, 228,     128, signedPercent},
    {"Velocity Rate Offset ARP5",   28, 228,     128, signedPercent},
    {"Gate Time Rate Offset ARP5",  28, 228,     128, signedPercent},
    {"ARP Note Mute",                0,   1,       0, offOn},
};

// Both this table and the drum one have the same five names in the same order, so an index means
// the same slot in either; only maximum and default differ. Here the first slot starts at 615 and
// the others at 0.
constexpr ParamSpec16 normalArpeggioPartParam16Spec[] = {
//   name               min   max  default
    {"Assign Type SF1",   0, 8447,     615},
    {"Assign Type SF2",   0, 8447,       0},
    {"Assign Type SF3",   0, 8447,       0},
    {"Assign Type SF4",   0, 8447,       0},
    {"Assign Type SF5",   0, 8447,       0},
};

// The maximum is the largest 16-bit number: a 16-bit counter that runs up to and including it
// wraps to 0 and never ends its loop.
constexpr ParamSpec16 drumArpeggioPartParam16Spec[] = {
    {"Assign Type SF1", 0, 65535, 3822},
    {"Assign Type SF2", 0, 65535,    0},
    {"Assign Type SF3", 0, 65535,    0},
    {"Assign Type SF4", 0, 65535,    0},
    {"Assign Type SF5", 0, 65535,    0},
};

// "Counter" has no texts and shows as a number from 0 to 4, while "Reflect" shows as off or on.
constexpr ParamSpec8 arpeggioCommonFlagParam8Spec[] = {
    {"Reflect", 0, 1, 0, offOn},
    {"Counter", 0, 4, 0},
};

// "Next" takes 0 or 1 but has no texts, so it reads as a number, unlike the switches above.
constexpr ParamSpec8 arpeggioPartFlagParam8Spec[] = {
    {"Next",          0, 1, 0},
    {"Hold Off Mode", 0, 2, 1, holds},
};
// clang-format on

static_assert(checks::isSound(arpeggioCommonParam8Spec));
// The same check takes tables of 8-bit and of 16-bit parameters. It runs in the compiler, so the
// tables and their texts must stay constexpr.
static_assert(checks::isSound(arpeggioCommonParam16Spec));
static_assert(checks::isSound(arpeggioPartParam8Spec));
static_assert(checks::isSound(normalArpeggioPartParam16Spec));
static_assert(checks::isSound(drumArpeggioPartParam16Spec));
static_assert(checks::isSound(arpeggioCommonFlagParam8Spec));
// A table is checked only if it has a line here, so a new one needs its own.
static_assert(checks::isSound(arpeggioPartFlagParam8Spec));

} // namespace CMA
