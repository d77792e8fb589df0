/*
 * Describes parameters by their name, range, default and, where they have them, the texts for
 * their values. The texts come first, since the tables below refer to them; a list is made for the
 * values from 0 upwards, so a maximum and its list have to change together. The two bank constants
 * supply defaults to several tables. Everything is computed at compile time, and the assertions at
 * the end check each table there, so that an unsound one stops the build.
 */
#include "cma/tables/additionaltables.h"

#include "cma/tables/bankselect.h"
#include "cma/tables/tablechecks.h"
#include "cma/tables/textlists.h"

namespace CMA::ADD {
namespace {

using namespace texts;

// The first row of the table gives the default bank of a voice. The voice parameters and the
// backup in the master parameters both use it, so they start out alike.
constexpr BankSelect voiceBank = voiceBankSelTable[0];
// Performances take their default bank from the first row of the multi table, here and in the
// backup of the master parameters.
constexpr BankSelect performanceBank = multiBankSelTable[0];

constexpr auto functionSelects = words("ARPEGGIO SELECT", "EFFECT ON/OFF");
// Twelve texts for the values 0 to 11 of "Last Operated Controller"; a new one at the end needs a
// higher maximum there.
constexpr auto operatedControllers =
    words("Not Used", "Waiting Operation", "Operated Pitch Bend", "Operated Modulation Wheel",
          "Operated After Touch", "Operated Foot Controller 1", "Operated Foot Controller 2",
          "Operated Foot Switch Assignable", "Operated Assignable Function 1",
          "Operated Assignable Function 2", "Operated Assignable Knob 1", "Operated Assignable Knob 2");
constexpr auto demoNumbers = numbers<17>(1, 3);
// Two parameters share this list. The number to store under goes up to 50 and needs all 51 texts,
// while the selected one ends at 49.
constexpr auto templateNumbers = numbers<51>(1, 2);
constexpr auto quickSetups = numbers<3>(1);
constexpr auto partSelects = words("Part", "Mute", "Solo");
// Three groups of sixteen: the remainder gives the beats, the quotient the note value, which
// doubles from 4 to 8 to 16. Value 3 becomes 4/4, 21 becomes 6/8 and 47 becomes 16/16. The shift
// inside number() is one of integers and is done before anything is written.
constexpr auto clickBeats = list<48, 6>(0, [](Writer& writer, int value) {
    writer.number(value % 16 + 1) << '/';
    writer.number(4 << value / 16);
});

constexpr auto monitoredEffects = words("insertion", "master");
// The values 0 to 15 become part1 to part16, and 64 the A/D part. Those between, 16 to 63, share
// one text, so the text does not lead back to the value.
constexpr auto monitoredParts = list<65, 9>(0, [](Writer& writer, int value) {
    if (value < 16)
        (writer << "part").number(value + 1);
    else
        writer << (value < 64 ? "---" : "A/D part");
});
constexpr auto monitoredBlocks = words("A", "B");
constexpr auto monitorTypes = words("Level Meter", "GR Meter", "LED Wah");

// A bypass switch that is on takes the effect out.
constexpr auto bypasses = words("on", "off");

constexpr auto favoriteFlags =
    words("Nothing (false)", "Both Category On (true)", "First Category On", "Second Category On");

} // namespace

// clang-format off
constexpr ParamSpec8 commonParam8Spec[] = {
//   name                               min  max  default  texts
    {"Current Select Part",               0,  15,       0},
    {"Current Select Audio Part",         0,   1,       0},
    {"Mode Edit/Compare",                 0,   2,       0}, // unedited, edited, comparing
    {"Part Solo Switch",                  0,   1,       0, offOn},
    {"Arpeggio/Effect Function Select",   0,   1,       0, functionSelects},
    {"Program Select Flag",               0,   1,       0, offOn},
    {"Compare State Flag",                0,   1,       0, offOn},
};

// The last two have 0 as their whole range. Their value can tell nothing, so only the fact that
// they are written can.
constexpr ParamSpec8 partParam8Spec[] = {
    {"Current Select Element", 0,  7, 0},
    {"Current Select Key",     0, 73, 0},
    {"Mode Edit/Compare",      0,  2, 0},
    {"Part Mute Switch",       0,  1, 0, offOn},
    {"Element Solo Switch",    0,  1, 0, offOn},
    {"Assignable Switch 1",    0,  1, 0, offOn},
    {"Assignable Switch 2",    0,  1, 0, offOn},
    {"Program Change Begins",  0,  0, 0},
    {"Program Change Finish",  0,  0, 0},
};

constexpr ParamSpec8 elementParam8Spec[] = {
    {"Element Mute Switch", 0, 1, 0},
};

// The program is kept in three parameters of the same range and texts, each with a value of its
// own; a change to the range concerns them all, here and in the tables for performances and
// multis.
constexpr ParamSpec8 voiceParam8Spec[] = {
//   name                        min  max        default  texts
    {"Bank Select MSB",            0, 127, voiceBank.msb},
    {"Bank Select LSB",            0, 127, voiceBank.lsb},
    {"Program Number",             0, 127,             0, programNumbers},
    {"Current Number",             0, 127,             0, programNumbers},
    {"MIDI Out Number",            0, 127,             0, programNumbers},
    {"Category Search Type",       0,   3,             0},
    {"Last Operated Controller",   0,  11,             0, operatedControllers},
};

constexpr ParamSpec8 perfParam8Spec[] = {
    {"Bank Select MSB", 0, 127, performanceBank.msb},
    {"Bank Select LSB", 0, 127, performanceBank.lsb},
    {"Program Number",  0, 127,                   0, programNumbers},
    {"Current Number",  0, 127,                   0, programNumbers},
    {"MIDI Out Number", 0, 127,                   0, programNumbers},
};

// A multi has no bank, only a program. "Sequencer Play/Stop" holds the MIDI status byte itself,
// 0xFA to 0xFC, so its range does not begin at 0 and its default has to be given as 252.
constexpr ParamSpec8 multiParam8Spec[] = {
    {"Program Number",                    0, 127,   0, programNumbers},
    {"Current Number",                    0, 127,   0, programNumbers},
    {"MIDI Out Number",                   0, 127,   0, programNumbers},
    {"Sequencer Play Mode Enable Flag",   0,   1,   0, offOn},
    {"Sequencer Play/Stop",             250, 252, 252}, // MIDI start, continue, stop
    {"Current Transmit Channel",          0, 127,   0, channelsOrOff},
};

constexpr ParamSpec8 demoParam8Spec[] = {
    {"Program Number", 0, 16, 0, demoNumbers},
};

// The backups hold one set of values for each mode, with the bank where the mode has one: the
// multi has its program number alone, as in its own table.
constexpr ParamSpec8 masterParam8Spec[] = {
//   name                                      min  max              default  texts
    {"Program Number",                           0, 127,                   0, programNumbers},
    {"Current Number",                           0, 127,                   0, programNumbers},
    {"Mode Edit",                                0,   1,                   0},
    {"Backup : Voice : Bank Select MSB",         0, 127,       voiceBank.msb},
    {"Backup : Voice : Bank Select LSB",         0, 127,       voiceBank.lsb},
    {"Backup : Voice : Program Number",          0, 127,                   0},
    {"Backup : Performance : Bank Select MSB",   0, 127, performanceBank.msb},
    {"Backup : Performance : Bank Select LSB",   0, 127, performanceBank.lsb},
    {"Backup : Performance : Program Number",    0, 127,                   0},
    {"Backup : Multi : Program Number",          0, 127,                   0},
};

constexpr ParamSpec8 remoteParam8Spec[] = {
    {"Control Template Number", 0, 49, 0, templateNumbers},
    {"Current Template Store",  0, 50, 0, templateNumbers},
    {"Mode Edit",               0,  1, 0},
    {"Reflect Flag",            0,  1, 0, offOn},
};

constexpr ParamSpec8 utilityParam8Spec[] = {
    {"Mode Edit",             0, 1, 0},
    {"Quick Setup Number",    0, 2, 0, quickSetups},
    {"1394 Function Flag",    0, 1, 0},
    {"USB Connection Flag",   0, 1, 0},
    {"Power On Mode Trigger", 0, 0, 0},
    {"Load Cancel Flag",      0, 1, 0},
};

// "Click Beat" starts at 3, which reads 4/4. "Audio Volume" uses the whole byte and starts at its
// top, 255, so unlike the values up to 127 it does not fit into a single MIDI data byte.
constexpr ParamSpec8 systemParam8Spec[] = {
//   name                                            min  max  default  texts
    {"Mute Switch - A/D Input Part",                   0,   1,       0, offOn},
    {"Mute Switch - Tessnet Input Part",               0,   1,       0, offOn},
    {"Mute Switch - Tessnet Input Main Out Monitor",   0,   1,       0, offOn},
    {"Mute Switch - Tessnet Input Asgn Out Monitor",   0,   1,       0, offOn},
    {"Mute Switch - DAC",                              0,   1,       0, offOn},
    {"Mute Switch - Analog",                           0,   1,       0, offOn},
    {"Active Flag",                                    0,   1,       0, offOn},
    {"Panel Lock Switch",                              0,   1,       0, offOn},
    {"A/D Input Switch",                               0,   1,       0, offOn},
    {"Performance Control Switch",                     0,   1,       0, offOn},
    {"Part/Mute/Solo Select",                          0,   2,       0, partSelects},
    {"Click Beat",                                     0,  47,       3, clickBeats},
    {"Audio Volume",                                   0, 255,     255},
    {"Audio Play Switch",                              0,   1,       1, offOn},
};

constexpr ParamSpec8 ostraParam8Spec[] = {
    {"GraphSel", 0,  2, 0},
    {"MeterSel", 0,  2, 0},
    {"VcePart",  0, 15, 0},
};

// The maximum of "Part" is the value for the A/D part. Both adjustment values begin at 1 and can
// never be set to 0 within their range, while the offsets can.
constexpr ParamSpec8 ostraMonitorParam8Spec[] = {
//   name                                      min  max  default  texts
    {"Effect",                                   0,   1,       0, monitoredEffects},
    {"Part",                                     0,  64,       0, monitoredParts},
    {"Block",                                    0,   1,       0, monitoredBlocks},
    {"Type",                                     0,   3,       0, monitorTypes},
    {"Switch",                                   0,   1,       0, offOn},
    {"Value 1",                                  0, 127,       0},
    {"Value 2",                                  0, 127,       0},
    {"OUT Meter Adjustment Value.",              1, 255,      10},
    {"GR Meter Adjustment Value.",               1, 255,       1},
    {"OUT Meter Offset Value. (for MasterFx)",   0, 255,       6},
    {"GR Meter Offset Value. (for MasterFx)",    0, 255,       0},
};

// With the default of 0 all four read "on" and stay in the sound. These need bypasses and not
// offOn, which would turn the display round.
constexpr ParamSpec8 bypassParam8Spec[] = {
    {"Reverb Effect ON/OFF",    0, 1, 0, bypasses},
    {"Chorus Effect ON/OFF",    0, 1, 0, bypasses},
    {"Insertion Effect ON/OFF", 0, 1, 0, bypasses},
    {"Master EQ ON/OFF",        0, 1, 0, bypasses},
};

constexpr ParamSpec8 dialogResultParam8Spec[] = {
    {"Execute", 0, 127, 0},
};

constexpr ParamSpec8 tempoParam8Spec[] = {
    {"External Flag", 0, 1, 0, offOn},
};
// A maximum of 3000 is too large for 8 bits, so the tempo has a 16-bit table beside that of its
// flag.
constexpr ParamSpec16 tempoParam16Spec[] = {
    {"Internal Tempo", 50, 3000, 50},
};

// The first two names end with a blank, which belongs to the name when one is compared. The bank
// starts at 0 here and not at voiceBank.
constexpr ParamSpec8 favoriteParam8Spec[] = {
    {"Bank Select Msb ", 0, 127, 0},
    {"Bank Select Lsb ", 0, 127, 0},
    {"Program Number",   0, 127, 0, programNumbers},
    {"Favorite Flag",    0,   3, 0, favoriteFlags},
};
// clang-format on

static_assert(checks::isSound(commonParam8Spec));
static_assert(checks::isSound(partParam8Spec));
static_assert(checks::isSound(elementParam8Spec));
static_assert(checks::isSound(voiceParam8Spec));
static_assert(checks::isSound(perfParam8Spec));
static_assert(checks::isSound(multiParam8Spec, {"Current Transmit Channel"}));
static_assert(checks::isSound(demoParam8Spec));
static_assert(checks::isSound(masterParam8Spec));
static_assert(checks::isSound(remoteParam8Spec));
static_assert(checks::isSound(utilityParam8Spec));
static_assert(checks::isSound(systemParam8Spec));
static_assert(checks::isSound(ostraParam8Spec));
// "Part" has the same text for many values, and "Type" has four values but three texts. The check
// is given both by name, so a parameter that is renamed in the table has to be renamed here as
// well.
static_assert(checks::isSound(ostraMonitorParam8Spec, {"Part", "Type"}));
static_assert(checks::isSound(bypassParam8Spec));
static_assert(checks::isSound(dialogResultParam8Spec));
static_assert(checks::isSound(tempoParam8Spec));
static_assert(checks::isSound(tempoParam16Spec));
static_assert(checks::isSound(favoriteParam8Spec));

} // namespace CMA::ADD
