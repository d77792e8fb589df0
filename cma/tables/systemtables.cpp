/*
 * Describes the system's parameters for display and editing: each row gives a name, a range, a
 * default and the texts for its values. The word lists come first, since the tables below are
 * built from them, and the position of a word decides which value it names. Rows must stay in the
 * order of the address and size tables, as an index is all that links them. In the 8-bit system
 * table, for instance, rows 16 to 18 share the byte 1A, and the last five rows have no address.
 */
#include "cma/tables/systemtables.h"

#include "cma/tables/invented/systemtexts.h"
#include "cma/tables/tablechecks.h"
#include "cma/tables/textlists.h"

namespace CMA {
namespace {

using namespace texts;

// Must rise and have one value for each text of basicChannels. The value 16 is at place 16 and
// shows "omni"; 127 is at place 17 and shows "off", so the unused values between them need no
// texts.
constexpr std::uint8_t basicChannelValues[] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 127};
constexpr auto basicChannels = join(channels, words("omni", "off"));

constexpr auto outputGains = words("+0dB", "+6dB");
constexpr auto velocityCurves = words("normal", "soft", "hard", "wide", "fixed");
constexpr auto midiPorts = words("MIDI", "USB");
constexpr auto sliderModes = words("catch", "jump");
// Used by the system table and by the remote table, so a change here shows in both. Their default
// 2 is "1.5 sec".
constexpr auto displayTimes = words("off", "1 sec", "1.5 sec", "2 sec", "3 sec", "4 sec", "5 sec", "keep");
// The default 4 in the system table means "master"; a word put in front would shift it to
// "voice(GM)".
constexpr auto powerOnModes =
    words("performance", "voice(USER1)", "voice(PRE1)", "voice(GM)", "master", "multi");
// Steps of 10 up to the value 10, then steps of 100: 10 gives 100ms, 11 gives 200ms and the last
// value, 18, gives 900ms.
constexpr auto bulkIntervals = list<19, 6>(0, [](Writer& writer, int value) {
    writer.number(value <= 10 ? 10 * value : 100 * (value - 9)) << "ms";
});
// "off" takes the place 0, so that from 1 to 95 the raw value and the number shown are the same.
constexpr auto controlNumbers = join(words("off"), numbers<95>(1));
// The first 96 texts are those of controlNumbers, so the extra functions begin at 96: this is "arp
// sw", the default of "FS Assign", and 100 is "octave reset". Longer controlNumbers would move
// them all.
constexpr auto footSwitchAssigns =
    join(controlNumbers, words("arp sw", "play/stop", "pc inc", "pc dec", "octave reset"));
constexpr auto sustainPedals = words("FC3 (Half On)", "FC3 (Half Off)", "FC4/5");
constexpr auto creatorTypes = words("manual", "random");
// The defaults of the performance creator are places in this list: 3 is PRE4, 2 is PRE3 and 12 is
// PDR.
constexpr auto banks = words("PRE1", "PRE2", "PRE3", "PRE4", "PRE5", "PRE6", "PRE7", "PRE8", "USR1", "USR2",
                             "USR3", "USR4", "PDR", "UDR", "GM", "GMDR");
constexpr auto bulkReceives = words("protect", "on");
// After the sixteen channels, 16 is "all", the default, and 17 is "off". Here the values have no
// gap, so no list of values is needed, unlike for basicChannels.
constexpr auto deviceNumbers = join(channels, words("all", "off"));
constexpr auto lcdModes = words("normal", "reverse");
// Counts from 1 while the raw value counts from 0: the default 2 is shown as 3.
constexpr auto knobCurves = numbers<5>(1);

// Texts are counted along this list, not by the raw value: 64 is at place 2 and takes the third
// text of outputs. A new value must go in at its rising place, which moves the texts of those
// after it.
constexpr std::uint8_t clickOutputValues[] = {1, 8, 64, 65};
constexpr auto clickTypes = numbers<10>(1);
// Shared by the sequencer and quick setup tables, whose defaults differ: 2, "auto", in the first
// and 0, "internal", in the second.
constexpr auto midiSyncs = words("internal", "external", "auto");
constexpr auto sequencerControls = words("off", "in", "out", "in/out");
constexpr auto allSwitches = words("all off", "all on");
constexpr auto programChangeModes = words("remote", "PC", "remote+PC");

} // namespace

// clang-format off
constexpr ParamSpec8 systemParam8Spec[] = {
//   name                                       min  max  default  texts
    {"Master Volume",                             0, 127,     127},
    {"Master Note Shift",                        40,  88,      64, semitones},
    {"Controller Reset",                          0,   1,       1, resetModes},
    {"Master Transpose",                         53,  75,      64, semitones},
    {"Master Octave Shift",                      61,  67,      64, signed64},
    {"Local Switch",                              0,   1,       1, offOn},
    {"Basic Receive Channel",                     0, 127,       0, basicChannels,        basicChannelValues},
    {"Keyboard Transmit Channel",                 0, 127,       0, channelsOrOff,        channelOrOffValues},
    {"Stereo L&R Output Gain",                    0,   1,       1, outputGains},
    {"Assign Out L&R Output Gain",                0,   1,       1, outputGains},
    {"Keyboard Velocity Curve",                   0,   4,       0, velocityCurves}, // 10
    {"Keyboard Fixed Velocity",                   1, 127,      64},
    {"Receive/Transmit Bank Select",              0,   1,       1, offOn},
    {"Receive/Transmit Program Change",           0,   1,       1, offOn},
    {"MIDI IN/OUT",                               0,   1,       1, midiPorts},
    {"Slider Mode",                               0,   1,       0, sliderModes},
    {"Panel Lock Section All",                    0,   1,       1, offOn},
    {"Panel Lock Section Transpose",              0,   1,       0, offOn},
    {"Panel Lock Section Number1-16",             0,   1,       0, offOn},
    {"Knob Select Display Switch",                0,   1,       1, offOn},
    {"Knob/Slider Display Time",                  0,   7,       2, displayTimes}, // 20
    {"AutoLoad Switch",                           0,   1,       0, offOn},
    {"Power on Mode",                             0,   5,       4, powerOnModes},
    {"Bulk Interval",                             0,  18,       0, bulkIntervals},
    {"Bank/Part Wrap Around",                     0,   1,       0, offOn},
    {"A/D Input Insertion Connect Type",          1,   2,       1, insertionConnections},
    {"ARP MIDI Out Switch",                       0,   1,       0, offOn},
    {"ARP MIDI Out Channel",                      0,  15,       0, channels},
    {"RB Control Number",                         0,  95,      22, controlNumbers},
    {"FS Assign",                                 0, 100,      96, footSwitchAssigns},
    {"Assign1 Control Number",                    0,  95,      16, controlNumbers}, // 30
    {"Assign2 Control Number",                    0,  95,      17, controlNumbers},
    {"BC Control Number",                         0,  95,       2, controlNumbers},
    {"FC1 Control Number",                        0,  95,      11, controlNumbers},
    {"FC2 Control Number",                        0,  95,       4, controlNumbers},
    {"Assignable Switch 1 Assign",                0,  95,      86, controlNumbers},
    {"Assignable Switch 2 Assign",                0,  95,      87, controlNumbers},
    {"Foot Switch Sustain Pedal Select",          0,   2,       0, sustainPedals},
    {"Performance Creator Layer Type",            0,   1,       0, creatorTypes},
    {"Performance Creator Layer Voice Bank",      0,  15,       3, banks},
    {"Performance Creator Layer Voice Program",   0, 127,      44, programNumbers}, // 40
    {"Performance Creator Split Type",            0,   1,       0, creatorTypes},
    {"Performance Creator Split Voice Bank",      0,  15,       2, banks},
    {"Performance Creator Split Voice Program",   0, 127,      57, programNumbers},
    {"Performance Creator Split Hi/Lo",           0,   2,       1, keyboardHalves},
    {"Performance Creator Drum Type",             0,   1,       0, creatorTypes},
    {"Performance Creator Drum Voice Bank",       0,  15,      12, banks},
    {"Performance Creator Drum Voice Program",    0, 127,       0, programNumbers},
    {"Bulk Receive Switch",                       0,   1,       1, bulkReceives},
    {"Device Number",                             0,  17,      16, deviceNumbers},
    {"Power On Auto Factory Set",                 0,   1,       0, offOn}, // 50
    {"LCD Mode",                                  0,   1,       0, lcdModes},
    {"Knob Curve",                                0,   4,       2, knobCurves},
};

// The range needs 16 bits in memory and four data bytes in a message. The texts count from 1024,
// so the default is shown as zero and 0 as 1024 below it.
constexpr ParamSpec16 systemParam16Spec[] = {
    {"Master Tune", 0, 2047, 1024, DisplayTexts::numbersAround(1024)},
};

// "Mode" has equal minimum and maximum and so a single legal value. Its text is still counted from
// the raw value 0, which makes it the third of audioInputModes. "Output Select" goes by
// outputValues instead, where the place in the list counts.
constexpr ParamSpec8 systemAudioInputPartParam8Spec[] = {
//   name             min  max  default  texts
    {"Mode",            2,   2,       2, audioInputModes},
    {"Volume",          0, 127,     100},
    {"Pan",             1, 127,      64, pan},
    {"Reverb Send",     0, 127,      12},
    {"Chorus Send",     0, 127,       0},
    {"Dry Level",       0, 127,     127},
    {"Output Select",   0, 112,       0, outputs,         outputValues},
};

// 128 is the centre, so the range runs from -99 (29) to +99 (227). Values above 127 don't fit one
// data byte, hence the two bytes for each note in the address and size tables.
constexpr ParamSpec8 systemMicroTuningParam8Spec[] = {
//   name  min  max  default  texts: cents
    {"C",   29, 227,     128, signed128},
    {"C#",  29, 227,     128, signed128},
    {"D",   29, 227,     128, signed128},
    {"D#",  29, 227,     128, signed128},
    {"E",   29, 227,     128, signed128},
    {"F",   29, 227,     128, signed128},
    {"F#",  29, 227,     128, signed128},
    {"G",   29, 227,     128, signed128},
    {"G#",  29, 227,     128, signed128},
    {"A",   29, 227,     128, signed128},
    {"A#",  29, 227,     128, signed128},
    {"B",   29, 227,     128, signed128},
};

// The first four rows stand at 00 to 03 of the block 00 05, the other three at 0B to 0D. Moving a
// row would pair it with another one's address.
constexpr ParamSpec8 systemSeqParam8Spec[] = {
//   name                   min  max  default  texts
    {"Click Switch",          0,   1,       0, offOn},
    {"Click Output Select",   1,  65,       1, outputs,           clickOutputValues},
    {"Click Volume",          0, 127,     100},
    {"Click Type",            0,   9,       0, clickTypes},
    {"MIDI Sync",             0,   2,       2, midiSyncs},
    {"MIDI Clock Out",        0,   1,       1, offOn},
    {"Sequencer Control",     0,   3,       3, sequencerControls},
};

// Each quick setup starts with values of its own: quickSetupDefaults.
constexpr ParamSpec8 systemQuickSetupParam8Spec[] = {
    {"Local Switch",        0, 1, 0, offOn},
    {"MIDI Sync",           0, 2, 0, midiSyncs},
    {"Midi Clock Out",      0, 1, 0, offOn},
    {"ARP MIDI Out Switch", 0, 1, 0, allSwitches},
};

// The five rows stand at 00 to 04 of the block 00 06, one byte each.
constexpr ParamSpec8 systemRemoteParam8Spec[] = {
//   name                   min  max  default  texts
    {"DAW Select",            0,   3,       0, invented::daws},
    {"Program Change Mode",   0,   2,       0, programChangeModes},
    {"Knob Display Time",     0,   7,       2, displayTimes},
    {"Slider Mode",           0,   1,       0, sliderModes},
    {"Velocity Meter",        0,   1,       1, offOn},
};
// clang-format on

static_assert(checks::isSound(systemParam8Spec));
// Each table needs an assertion of its own; a row that fails the check stops the build instead of
// showing up while the program runs.
static_assert(checks::isSound(systemParam16Spec));
static_assert(checks::isSound(systemAudioInputPartParam8Spec));
static_assert(checks::isSound(systemMicroTuningParam8Spec));
static_assert(checks::isSound(systemSeqParam8Spec));
static_assert(checks::isSound(systemQuickSetupParam8Spec));
static_assert(checks::isSound(systemRemoteParam8Spec));

} // namespace CMA
