/*
 * Builds the constant tables that describe the parameters of multis and performances: name, lowest
 * and highest value, default, and how a value is shown as text. Each row refers to a shared text
 * list or to one made in the unnamed namespace, and adds a list of values where texts do not
 * belong to consecutive numbers. Everything is computed while compiling, and the assertions at the
 * end run over the finished arrays. The position of a row is its index, so inserting or moving one
 * renumbers those after it, and the array bounds in the header have to follow.
 */
#include "cma/tables/multitables.h"

#include "cma/tables/bankselect.h"
#include "cma/tables/invented/voicetexts.h"
#include "cma/tables/tablechecks.h"
#include "cma/tables/textlists.h"

namespace CMA {
namespace {

using namespace texts;
using namespace invented;

// The stored value counts from 0 while both parts of the text count from 1. Value 37 gives 38 for
// the number, then 37 / 16 = 2 for the letter C and 37 % 16 + 1 = 6 for the place, which makes
// "038(C06)".
constexpr auto programsWithGroups = list<128, 9>(0, [](Writer& writer, int value) {
    // Sixteen programs make a group, so 128 values reach from A to H: the highest, 127, gives 127
    // / 16 = 7, which is H.
    writer.number(value + 1, 3) << '(' << static_cast<char>('A' + value / 16);
    writer.number(value % 16 + 1, 2) << ')';
});

// The last output of a part is that of its voice: "drum" when the part plays a drum voice.
constexpr std::uint8_t partOutputValues[] = {0, 8, 64, 65, 127};
// The texts stand in the order of partOutputValues: 0 is "L&R", 8 "asL&R", 64 "asL", 65 "asR" and
// 127 "L&R" again. Both lists have to grow or shrink together, as a text is tied to its value by
// position alone. Since "L&R" occurs twice, the text by itself does not tell 0 from 127.
constexpr auto partOutputs = words("L&R", "asL&R", "asL", "asR", "L&R");

// Used by the three shape rows of the master EQ. Low and high run from 0 to 1, whereas low-mid has
// 1 as both minimum and maximum, so its value is fixed although it has a row.
constexpr auto shelfOrPeak = words("shelv", "peak");

// A new part starts on the first entry of the bank table. Taking both halves from one entry keeps
// them a valid pair: if the table begins with another bank one day, the defaults of Msb and Lsb
// move together.
constexpr BankSelect firstBank = voiceBankSelTable[0];

} // namespace

// clang-format off
constexpr ParamSpec8 multiCommonParam8Spec[] = {
//   name                                  min  max  default  texts
    {"Performance Category 1(Main)",         0,   7,       7},
    {"Performance Category 1(Sub)",          0,  11,       0},
    {"Knob Function Select",                 0,   4,       0, knobFunctions},
    {"Pan",                                  1, 127,      64, pan},
    {"AEG Attack Time",                      0, 127,      64, signed64},
    {"AEG Decay Time",                       0, 127,      64, signed64},
    {"AEG Sustain Level",                    0, 127,      64, signed64},
    {"AEG Release Time",                     0, 127,      64, signed64},
    {"FEG Attack Time",                      0, 127,      64, signed64},
    {"FEG Decay Time",                       0, 127,      64, signed64},
    {"FEG Release Time",                     0, 127,      64, signed64}, // 10
    {"FEG Depth",                            0, 127,      64, signed64},
    {"Cutoff Frequency",                     0, 127,      64, signed64},
    {"Resonance",                            0, 127,      64, signed64},
    {"EQ Low Frequency",                     0, 127,      64, signed64},
    {"EQ Low Gain",                          0, 127,      64, signed64},
    {"EQ Mid Frequency",                     0, 127,      64, signed64},
    {"EQ Mid Gain",                          0, 127,      64, signed64},
    {"EQ Mid Resonance",                     0, 127,      64, signed64},
    {"EQ High Frequency",                    0, 127,      64, signed64},
    {"EQ High Gain",                         0, 127,      64, signed64}, // 20
    {"Volume",                               0, 127,     127},
    {"Portamento Time",                      0, 127,      64, signed64},
    {"Portamento Switch",                    0,   1,       1, offOn},
    {"Reverb Send",                          0, 127,     127},
    {"Chorus Send",                          0, 127,     127},
    {"reserved : Assignable Knob 1 Value",   0, 127,      64, signed64},
    {"reserved : Assignable Knob 2 Value",   0, 127,      64, signed64},
    {"Assignable Switch 1 Mode",             0,   1,       1, switchModes},
    {"Assignable Switch 2 Mode",             0,   1,       1, switchModes},
    {"reserved : RB Mode",                   0,   1,       1, resetModes}, // 30
    {"Split Point",                          1, 127,      60, notes},
    {"Split Switch",                         0,   1,       0, offOn},
    {"Slider Function Select",               0,   3,       0, sliderFunctions},
    {"reserved : Assign2 Control Number",    0,  95,      17},
    {"reserved : BC Control Number",         0,  95,       2},
    {"reserved : FC1 Control Number",        0,  95,      11},
    {"reserved : FC2 Control Number",        0,  95,       4},
    {"reserved : A.Func1 Control Number",    0,  95,      86},
    {"reserved : A.Func2 Control Number",    0,  95,      87},
    {"A/D Input Insertion Connect Type",     1,   2,       1, insertionConnections}, // 40
};

// The three rows choose the voice of a part, and the defaults mean program 0 of the first bank.
// The two bank names end with a space, which belongs to the name, so an exact comparison has to
// include it.
constexpr ParamSpec8 multiPartVoiceParam8Spec[] = {
//   name                min  max        default  texts
    {"Bank Select Msb ",   0, 127, firstBank.msb},
    {"Bank Select Lsb ",   0, 127, firstBank.lsb},
    {"Program Number",     0, 127,             0, programNumbers},
};

// Gains are centred on 64 and reach 32 steps either way, from 32 to 96. The three frequency rows
// index the same text list with overlapping ranges, so a number such as 141 means the same
// frequency in each band, though low ends at 182 and high begins at 131. The highest frequency,
// 255, uses the full range of a byte, which leaves no room for a larger index.
constexpr ParamSpec8 multiPartEqParam8Spec[] = {
//   name                 min  max  default  texts
    {"EQ Low Frequency",   46, 182,      56, eqFrequencies},
    {"EQ Low Gain",        32,  96,      64, fineDecibels},
    {"EQ Mid Frequency",   83, 241,     141, eqFrequencies},
    {"EQ Mid Gain",        32,  96,      64, fineDecibels},
    {"EQ Mid Q",            0,  31,       0, eqWidths},
    {"EQ High Frequency", 131, 255,     231, eqFrequencies},
    {"EQ High Gain",       32,  96,      64, fineDecibels},
};

// "Receive Channel" and "Insertion Switch" start out different from part to part: the model sees to that.
constexpr ParamSpec8 multiPartParam8Spec[] = {
//   name                         min  max  default  texts
    {"Part Switch",                 0,   1,       1, offOn},
    {"Receive Channel",             0, 127,       0, channelsOrOff,   channelOrOffValues},
    {"Part Mode",                   0,   1,       1, playModes},
    {"Velocity Limit Low",          1, 127,       1},
    {"Velocity Limit High",         1, 127,     127},
    {"Note Limit Low",              0, 127,       0, notes},
    {"Note Limit High",             0, 127,     127, notes},
    {"Pitch Bend Range Upper",     16,  88,      66, signed64},
    {"Pitch Bend Range Lower",     16,  88,      62, signed64},
    {"Velocity Sense Depth",        0, 127,      64},
    {"Velocity Sense Offset",       0, 127,      64}, // 10
    {"Volume",                      0, 127,     100},
    {"Pan",                         1, 127,      64, pan},
    {"Detune",                      0, 255,     128, detuneHertz},
    {"Reverb Send",                 0, 127,      12},
    {"Chorus Send",                 0, 127,       0},
    {"Dry Level",                   0, 127,     127},
    {"Note Shift",                 40,  88,      64, signed64},
    {"Param. with Voice",           0,   1,       0, offOn},
    {"Voice with ARP",              0,   1,       0, offOn},
    {"Portamento Switch",           0,   1,       0, offOn}, // 20
    {"Portamento Time",             0, 127,      64},
    {"Portamento Mode",             0,   1,       1, portamentoModes},
    {"Output Select",               0, 127,       0, partOutputs,     partOutputValues},
    {"Receive Control Change",      0,   1,       1, offOn},
    {"Receive Bank Select",         0,   1,       1, offOn},
    {"Receive Program Change",      0,   1,       1, offOn},
    {"Receive Ch After Touch",      0,   1,       1, offOn},
    {"Receive Pitch Bend",          0,   1,       1, offOn},
    {"Receive Volume/Expression",   0,   1,       1, offOn},
    {"Receive Pan",                 0,   1,       1, offOn}, // 30
    {"Receive Sustain",             0,   1,       1, offOn},
    {"Receive Modulation Wheel",    0,   1,       1, offOn},
    {"Receive Foot Controller 1",   0,   1,       1, offOn},
    {"Receive Foot Controller 2",   0,   1,       1, offOn},
    {"Receive Foot Switch",         0,   1,       1, offOn},
    {"Receive Breath Controller",   0,   1,       1, offOn},
    {"Receive Ribbon Controller",   0,   1,       1, offOn},
    {"Receive Assign 1",            0,   1,       1, offOn},
    {"Receive Assign 2",            0,   1,       1, offOn},
    {"Receive A.Function 1",        0,   1,       1, offOn}, // 40
    {"Receive A.Function 2",        0,   1,       1, offOn},
    {"Voice Element Pan",           0,   1,       1, offOn},
    {"AEG Attack Time",             0, 127,      64, signed64},
    {"AEG Decay Time",              0, 127,      64, signed64},
    {"AEG Sustain Level",           0, 127,      64, signed64},
    {"AEG Release Time",            0, 127,      64, signed64},
    {"FEG Attack Time",             0, 127,      64, signed64},
    {"FEG Decay Time",              0, 127,      64, signed64},
    {"FEG Sustain Level",           0, 127,      64, signed64},
    {"FEG Release Time",            0, 127,      64, signed64}, // 50
    {"FEG Depth",                   0, 127,      64, signed64},
    {"Filter Cutoff Frequency",     0, 127,      64, signed64},
    {"Filter Resonance/Width",      0, 127,      64, signed64},
    {"Insertion Switch",            0,   1,       1, offOn},
    {"Split Hi/Lo",                 0,   2,       0, keyboardHalves},
    {"Assignable Knob 1 Value",     0, 127,      64, signed64},
    {"Assignable Knob 2 Value",     0, 127,      64, signed64},
};

// "Mode" has 2 as minimum, maximum and default, so it cannot change but still keeps its row and
// index. "Output Select" goes up to 112 here, while tessnetOutputSelectSpec uses the same texts
// with only the first four values and stops at 65. A change to the order of outputValues therefore
// affects both inputs.
constexpr ParamSpec8 audioInputPartParam8Spec[] = {
//   name                min  max  default  texts
    {"Mode",               2,   2,       2, audioInputModes},
    {"Volume",             0, 127,     100},
    {"Pan",                1, 127,      64, pan},
    {"Reverb Send",        0, 127,      12},
    {"Chorus Send",        0, 127,       0},
    {"Dry Level",          0, 127,     127},
    {"Output Select",      0, 112,       0, outputs,         outputValues},
    {"Insertion Switch",   0,   1,       0, offOn},
};

// The bands do not have equally many rows: low, low-mid and high have four, mid and high-mid
// three, because these two have no shape. The row of a band cannot be computed by multiplying; "EQ
// High Gain" is row 14, not 16. Gains run from 52 to 76, which is 12 steps either way from 64.
// Gain comes before frequency here, unlike in the part EQ.
constexpr ParamSpec8 masterEqParam8Spec[] = {
//   name                     min  max  default  texts
    {"EQ Low Gain",            52,  76,      64, decibels},
    {"EQ Low Frequency",        4,  40,      12, masterEqFrequencies},
    {"EQ Low Q",                1, 120,       7, tenths},
    {"EQ Low Shape",            0,   1,       0, shelfOrPeak},
    {"EQ Low-Mid Gain",        52,  76,      64, decibels},
    {"EQ Low-Mid Frequency",   14,  54,      20, masterEqFrequencies},
    {"EQ Low-Mid Q",            1, 120,       7, tenths},
    {"EQ Low-Mid Shape",        1,   1,       1, shelfOrPeak},
    {"EQ Mid Gain",            52,  76,      64, decibels},
    {"EQ Mid Frequency",       14,  54,      28, masterEqFrequencies},
    {"EQ Mid Q",                1, 120,       7, tenths}, // 10
    {"EQ High-Mid Gain",       52,  76,      64, decibels},
    {"EQ High-Mid Frequency",  14,  54,      44, masterEqFrequencies},
    {"EQ High-Mid Q",           1, 120,       7, tenths},
    {"EQ High Gain",           52,  76,      64, decibels},
    {"EQ High Frequency",      28,  58,      52, masterEqFrequencies},
    {"EQ High Q",               1, 120,       7, tenths},
    {"EQ High Shape",           0,   1,       0, shelfOrPeak},
};
// clang-format on

constexpr ParamSpec8 tessnetOutputSelectSpec{
    "Output Select", 0, 65, 0, outputs, std::span(outputValues).first<4>()};
// Gives the list from the unnamed namespace a name that other sources can use. A constant at
// namespace scope is visible only in its own source unless it was declared extern before, so the
// header has to be included above for this and the other tables.
constexpr DisplayTexts programNumberWithGroupTexts = programsWithGroups;

// These checks are evaluated by the compiler, so a table that fails one stops the build and never
// reaches a running program. A new table needs a line of its own here.
static_assert(checks::isSound(multiCommonParam8Spec));
static_assert(checks::isSound(multiPartVoiceParam8Spec));
static_assert(checks::isSound(multiPartEqParam8Spec));
// "Output Select" is passed by name, so renaming that row means changing the text here as well. It
// is the row whose texts contain "L&R" twice, for 0 and for 127.
static_assert(checks::isSound(multiPartParam8Spec, {"Output Select"}));
static_assert(checks::isSound(audioInputPartParam8Spec));
static_assert(checks::isSound(masterEqParam8Spec));

} // namespace CMA
