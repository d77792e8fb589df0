/*
 * Defines the range, default and display texts of the master's parameters, with one table for the
 * common part and one for a zone. A row's position is its parameter's index, so rows can't be
 * reordered or inserted without changing the matching constants. Transposes are stored around 64:
 * octaves from 61 to 67 mean -3 to +3, and semitones from 53 to 75 mean -11 to +11. Both tables
 * are checked at compile time.
 */
#include "cma/tables/mastertables.h"

#include "cma/tables/bankselect.h"
#include "cma/tables/tablechecks.h"
#include "cma/tables/textlists.h"

namespace CMA {
namespace {

using namespace texts;

// The mode skips 2, so its texts can't be looked up by value. This array gives the value for each
// text in the same order: the third text, "multi", belongs to 3. Both arrays must keep the same
// length and order.
constexpr std::uint8_t modeValues[] = {0, 1, 3};
constexpr auto modes = words("voice", "performance", "multi");
constexpr auto bankNumbers = numbers<128>(0, 3);
// "off" takes value 0 and moves the numbers up by one, so a value equals the controller number it
// shows. The 96 texts match the range 0 to 95 of the zone's control numbers, whose defaults 7 and
// 10 are volume and pan in MIDI.
constexpr auto controlNumbers = join(words("off"), numbers<95>(1, 2));
// The default bank of the common table is the first entry of the voice banks, so reordering that
// table changes the default here as well.
constexpr BankSelect firstBank = voiceBankSelTable[0];

} // namespace

// clang-format off
constexpr ParamSpec8 masterCommonParam8Spec[] = {
//   name                            min  max        default  texts
    {"Mode Change",                    0,   3,             0, modes,           modeValues},
    {"Bank MSB for Voice/Perf Mode",   0, 127, firstBank.msb},
    {"Bank LSB for Voice/Perf Mode",   0, 127, firstBank.lsb},
    {"Program Number",                 0, 127,             0, programNumbers},
    {"Zone on/off",                    0,   1,             0, offOn},
    {"Knob Function Select",           0,   4,             0, knobFunctions},
    {"Slider Function Select",         0,   3,             0, sliderFunctions},
    {"Knob/Slider Zone on/off",        0,   1,             1, offOn},
};

// The first zone plays from the start: its model switches "MIDI Switch" and "TG Switch" on.
constexpr ParamSpec8 masterZoneParam8Spec[] = {
//   name                                min  max  default  texts
    {"Transmit Channel",                   0,  15,       0, channels},
    {"MIDI Switch",                        0,   1,       0, offOn},
    {"TG Switch",                          0,   1,       0, offOn},
    {"Transpose (Octave)",                61,  67,      64, signed64},
    {"Transpose (Semitone)",              53,  75,      64, signed64},
    {"Note Limit Low",                     0, 127,       0, notes},
    {"Note Limit High",                    0, 127,     127, notes},
    {"MIDI Volume",                        0, 127,     100},
    {"MIDI Pan",                           0, 127,      64, pan},
    {"MIDI Bank MSB",                      0, 127,       0, bankNumbers},
    {"MIDI Bank LSB",                      0, 127,       0, bankNumbers},
    {"MIDI Program Number",                0, 127,       0, programNumbers},
    {"Transmit Bank Select for TG",        0,   1,       0, offOn},
    {"Transmit Program Change for TG",     0,   1,       0, offOn},
    {"Transmit Bank Select for MIDI",      0,   1,       0, offOn},
    {"Transmit Program Change for MIDI",   0,   1,       0, offOn},
    {"Transmit RB",                        0,   1,       0, offOn},
    {"Transmit Volume/Expression",         0,   1,       1, offOn},
    {"Transmit Pan",                       0,   1,       1, offOn},
    {"Transmit Sustain",                   0,   1,       1, offOn},
    {"Transmit Assignable Switch 1",       0,   1,       0, offOn},
    {"Transmit Assignable Switch 2",       0,   1,       0, offOn},
    {"Transmit AT",                        0,   1,       1, offOn},
    {"Transmit PB",                        0,   1,       1, offOn},
    {"Transmit FC2",                       0,   1,       1, offOn},
    {"Transmit FS",                        0,   1,       1, offOn},
    {"Transmit FC1",                       0,   1,       1, offOn},
    {"Transmit BC",                        0,   1,       1, offOn},
    {"Transmit MW",                        0,   1,       1, offOn},
    {"Transmit Assignable Slider",         0,   1,       1, offOn},
    {"Transmit Assignable Knob",           0,   1,       1, offOn},
    {"Control Slider Control Number",      0,  95,       7, controlNumbers},
    {"Control knob Control Number",        0,  95,      10, controlNumbers},
};
// clang-format on

static_assert(checks::isSound(masterCommonParam8Spec));
// A table that isSound rejects stops the build, so run a build after changing a range, a default
// or a list of texts. A new table needs its own assertion.
static_assert(checks::isSound(masterZoneParam8Spec));

} // namespace CMA
