/*
 * Builds the parameter tables of a voice while the program compiles. Text lists and lists of
 * allowed raw values go into the rows of the normal voice, where a row's position is its index.
 * drumVariant then makes the drum tables in the same layout: it takes some rows over, sets others
 * and leaves the rest blank, so an index means the same slot in both kinds of voice. The
 * static_asserts check defaults and texts before the arrays at the end pair the tables up, normal
 * voice first. Whoever moves a row must also change the index lists of the drum tables.
 */
#include "cma/tables/voicetables.h"

#include "cma/tables/invented/voicetexts.h"
#include "cma/tables/tablechecks.h"
#include "cma/tables/textlists.h"

#include <array>
#include <initializer_list>
#include <span>

namespace CMA {
namespace {

using namespace texts;
using namespace invented;

// Shared by the common block, where it is a free choice, and by the elements, where a normal voice
// is fixed to "multi" and a drum key can choose.
constexpr auto noteKeyAssigns = words("single", "multi");
// 21 texts for the raw values 0 to 20. The first 13 are built-in scales, so "User1" is raw value
// 13.
constexpr auto tunings =
    words("Equal", "PureMajor", "PureMinor", "Werckmeist", "Kirnberger", "Vallot&Yng", "1/4 Shift",
          "1/4 tone", "1/8 tone", "Indian", "Arabic 1", "Arabic 2", "Arabic 3", "User1", "User2", "User3",
          "User4", "User5", "User6", "User7", "User8");
// The position is the raw value, 0 to 3, so the order can't be changed without changing what
// stored voices show.
constexpr auto portamentoTimeModes = words("rate1", "time1", "rate2", "time2");

// Of the 15 sources that the instrument numbers, these can be chosen.
constexpr std::uint8_t sourceValues[] = {0, 1, 3, 4, 5, 6, 7, 8, 9, 12, 13, 14};
// Indexed by the instrument's own source number, so it also needs the three texts that can't be
// chosen: 2 "AfterTch", 10 "A.Func 1" and 11 "A.Func 2". Without them the later ones would move
// up.
constexpr auto allSources =
    words("PitchBend", "ModWheel", "AfterTch", "FootCtrl 1", "FootSw", "Ribbon", "Breath", "Assign 1",
          "Assign 2", "FootCtrl 2", "A.Func 1", "A.Func 2", "MIDI", "USB", "Tessnet");
// Picks the 12 texts that belong to sourceValues, in the same order, so position and value stay in
// step: position 2 is raw value 3, "FootCtrl 1". The width of 11 holds the ten characters of that
// text and the end mark. A longer one stops the compiler.
constexpr auto sources = list<std::size(sourceValues), 11>(
    0, [](Writer& writer, int k) { writer << DisplayTexts(allSources).at(sourceValues[k]); });

// The 32 parameters of both insertion effects, 16 each. 0 is "insA-prm1", 15 "insA-prm16" and 16
// "insB-prm1".
constexpr auto insertionParameters = list<32, 11>(0, [](Writer& writer, int value) {
    writer << (value < 16 ? "insA-prm" : "insB-prm");
    // Counts from 1 again in the second effect: 31 % 16 + 1 = 16 gives "insB-prm16".
    writer.number(value % 16 + 1);
});
// The vocoder has one run of 32 numbers where the two insertion effects have 16 each, so its last
// text is "voco-prm32".
constexpr auto vocoderParameters =
    list<32, 11>(0, [](Writer& writer, int value) { (writer << "voco-prm").number(value + 1); });

// The position is the raw value: 0 is off, 1 to 32 are the insertion effects, 33 to 64 the vocoder
// and 65 to 101 the 37 words after them. So 33 is "voco-prm1", 65 "volume" and 101 "Mono/Poly",
// the maximum in the table. A word added in the middle would shift all that follow.
constexpr auto destinations =
    join(words("off"), insertionParameters, vocoderParameters,
         words("volume", "reverb send", "chorus send", "C-LFO speed", "C-LFO dpth1", "C-LFO dpth2",
               "C-LFO dpth3", "porta time", "E-level", "E-pan", "key on delay", "E-LFO speed", "E-LFO PMD",
               "E-LFO AMD", "E-LFO FMD", "coarse tune", "fine tune", "PEG depth", "PEG hold", "PEG attack",
               "PEG decay1", "PEG decay2", "PEG release", "AEG attack", "AEG decay1", "AEG decay2",
               "AEG release", "FEG depth", "FEG hold", "FEG attack", "FEG decay1", "FEG decay2",
               "FEG release", "cutoff", "resonance", "HPF cutoff", "Mono/Poly"));

// A drum voice has no vocoder and, of what follows, only the first three.
constexpr auto drumDestinationValues = [] {
    // Keeps for each drum destination the number that it has in a normal voice. Positions 0 to 32
    // stand for themselves, and 33, 34 and 35 become 65, 66 and 67, because the 32 vocoder numbers
    // are skipped. The lambda is called on the spot, as the array needs a loop to fill it.
    std::array<std::uint8_t, 36> values{};
    for (int k = 0; k < 36; ++k) values[k] = static_cast<std::uint8_t>(k < 33 ? k : k + 32);
    return values;
}();
// Has 1 + 32 + 3 = 36 texts, one for each entry of drumDestinationValues and in the same order.
// Position 33 is "volume", whose raw value is 65.
constexpr auto drumDestinations =
    join(words("off"), insertionParameters, words("volume", "reverb send", "chorus send"));

// The tilde stands for the degree sign in the display's font.
constexpr auto phases = words("0~", "90~", "120~", "180~", "240~", "270~");
// 13 waves for the raw values 0 to 12. The elements have a shorter list with another order,
// elementLfoWaves, so a raw value must not be carried from one to the other.
constexpr auto commonLfoWaves = words("triangle", "triangle+", "saw up", "saw down", "squ1/4", "squ1/3",
                                      "square", "squ2/3", "squ3/4", "trapezoid", "S/H1", "S/H2", "user");
// Five fillers hold the raw values 0 to 4, which lie below the minimum of both parameters that use
// the list. They keep position and raw value equal: 5 is "16th", the default 11 is "4th" and 24 is
// "4th x 64".
constexpr auto tempoSpeeds =
    words("--", "--", "--", "--", "--", "16th", "8th/3", "16th.", "8th", "4th/3", "8th.", "4th", "2nd/3",
          "4th.", "2nd", "whole/3", "2nd.", "4th x 4", "4th x 5", "4th x 6", "4th x 7", "4th x 8", "4th x 16",
          "4th x 32", "4th x 64");
// The numbers 0 to 126 show as they are, and the last raw value, 127, means hold instead of a
// time.
constexpr auto timesWithHold = join(numbers<127>(0), words("hold"));
// Three choices for the common LFO. The LFO of an element has a plain off and on in its place.
constexpr auto keyOnResets = words("off", "each-on", "1st-on");
constexpr auto lfoPlayModes = words("loop", "one shot");
// Has no "off" in front, unlike the controller destinations, so its numbers are one lower: 0 is
// "insA-prm1" here, but 1 there. With 32 + 32 + 6 texts the range is 0 to 69, and "A mod" is 64.
constexpr auto lfoDestinations =
    join(insertionParameters, vocoderParameters, words("A mod", "P mod", "F mod", "reso", "pan", "LFO spd"));
// The raw value is a position, not a number of steps: 6, the default, stands for 16 steps.
constexpr auto lfoCycles =
    words("2 steps", "3 steps", "4 steps", "6 steps", "8 steps", "12 steps", "16 steps");
// Raw values 0 to 3. The position decides, as in the other word lists without a list of values.
constexpr auto lfoSlopes = words("off", "up", "down", "up & down");

// A single text, since the parameter has the single legal value 0.
constexpr auto waveTypes = words("PRE");
// Stored from 0 and shown from 1: raw value 7 reads "8".
constexpr auto elementGroups = numbers<8>(1);
// The full texts. xaControlsShort must keep the same order, because both are read with the same
// raw value.
constexpr auto xaControls = words("normal", "legato", "key off sound", "wave cycle", "wave random",
                                  "all AF off", "AF 1 on", "AF 2 on");
// The same eight modes with shorter words. A mode added to one list has to be added to the other
// at the same place.
constexpr auto xaControlsShort =
    words("normal", "legato", "key off", "w.cycl", "w.rndm", "allAFoff", "AF 1 on", "AF 2 on");
// Raw value 1, the default of an element, sends it to insertion effect A.
constexpr auto insertionSwitches = words("thru", "ins A", "ins B");
// The first four outputs, raw values 0, 8, 64 and 65. The fifth is the vocoder, which drum keys
// don't offer. Their text list may still contain it, because only as many texts are read as there
// are values.
constexpr auto keyOutputValues = std::span(outputValues).first<4>();
// Used by the amplitude, pitch and filter envelopes alike. Their default is 4, "all".
constexpr auto segments = words("attack", "atk+dcy", "decay", "atk+rls", "all");
constexpr std::uint8_t filterTypeValues[] = {0,  1,  2,  3,  4,  5,  6,  7,  8, 10,
                                             11, 12, 13, 14, 15, 16, 17, 19, 21};
// One text for each entry of filterTypeValues, in that order. The raw values skip 9, 18 and 20, so
// position 9, "BPFw", is raw value 10 and position 18, "thru", is raw value 21.
constexpr auto filterTypes =
    words("LPF24D", "LPF24A", "LPF18", "LPF18s", "LPF12", "LPF6", "HPF24D", "HPF12", "BPF12D", "BPFw", "BPF6",
          "BEF12", "BEF6", "DualLPF", "DualHPF", "DualBPF", "DualBEF", "LPF12+BPF6", "thru");
// Must match filterTypes place by place. The differences are the four dual types and "LPF12B".
constexpr auto filterTypesShort =
    words("LPF24D", "LPF24A", "LPF18", "LPF18s", "LPF12", "LPF6", "HPF24D", "HPF12", "BPF12D", "BPFw", "BPF6",
          "BEF12", "BEF6", "D LPF", "D HPF", "D BPF", "D BEF", "LPF12B", "thru");
// Raw values 0 to 5 without gaps, so no list of values is needed.
constexpr auto eqTypes = words("2 Band", "P.EQ", "Boost6", "Boost12", "Boost18", "thru");
// Starts with the saw, so raw value 1, the default, is the triangle. In the common LFO the
// triangle is 0.
constexpr auto elementLfoWaves = words("saw", "triangle", "square");
// Texts from "000" to "285", with leading zeros up to three digits. The first is never a legal
// choice, but it keeps the text of phrase n at position n.
constexpr auto phrases = numbers<286>(0, 3);

// A parameter that only drum voices have, or that is another there.
struct DrumParam {
    // Lets a row be written flat: the index, then the arguments of ParamSpec8 in their usual
    // order. Texts and values can be left out, as for a plain number.
    constexpr DrumParam(std::uint8_t index, const char* name, std::uint8_t minValue, std::uint8_t maxValue,
                        std::uint8_t defaultValue, DisplayTexts texts = {},
                        std::span<const std::uint8_t> values = {})
        : index(index), spec(name, minValue, maxValue, defaultValue, texts, values) {}

    // The position in the normal voice's table that this row takes. A byte is enough, as the
    // longest table has 137 rows.
    std::uint8_t index;
    // Replaces the whole row, name and default included. Nothing is merged with the row of the
    // normal voice.
    ParamSpec8 spec;
};

// The table of a drum voice: some parameters of the normal voice as they are, and its own.
template <std::size_t Count>
constexpr std::array<ParamSpec8, Count> drumVariant(const ParamSpec8 (&normal)[Count],
                                                    std::initializer_list<std::uint8_t> shared,
                                                    std::span<const DrumParam> own) {
    // Starts with blank rows, and an index in neither list stays blank. That keeps the length and
    // the positions of the normal table. An index past the end stops the compiler, because the
    // tables are built as constants.
    std::array<ParamSpec8, Count> variant;
    for (std::uint8_t index : shared) variant[index] = normal[index];
    // Runs after the shared rows, so a row of its own wins if an index stands in both lists.
    for (const DrumParam& param : own) variant[param.index] = param.spec;
    return variant;
}

// Counts its values from 0 on, like its texts; the spec interface of the common block takes the minimum off.
constexpr ParamSpec8 lfoTempoSpeed() {
    // The texts are counted from raw value 0, so the default 11 is "4th" and the lowest legal
    // speed, 5, is "16th".
    ParamSpec8 spec{"LFO TEMPO SPEED", 5, 24, 11, tempoSpeeds};
    // Set after construction to cover all 25 texts, where the range 5 to 24 alone has 20 values.
    // The first five texts are the fillers, which is why this row needs an exception in the check
    // of the table below.
    spec.valueCount = 25;
    return spec;
}

// clang-format off
constexpr ParamSpec8 voiceCommon[] = {
//   name                                 min  max  default  texts
    {"Voice Category (Main)",               0,  17,      17},
    {"Voice Category (Sub)",                0,   5,       0},
    {"reserved : Voice Category 2(Main)",   0,  17,      17},
    {"Slider Function Select",              0,   3,       0, sliderFunctions},
    {"Knob Function Select",                0,   4,       0, knobFunctions},
    {"Pan",                                 1, 127,      64, pan},
    {"Note Shift",                         40,  88,      64, signed64},
    {"AEG Attack Time",                     0, 127,      64, signed64},
    {"AEG Decay Time",                      0, 127,      64, signed64},
    {"AEG Sustain Level",                   0, 127,      64, signed64},
    {"AEG Release Time",                    0, 127,      64, signed64}, // 10
    {"FEG Attack Time",                     0, 127,      64, signed64},
    {"FEG Decay Time",                      0, 127,      64, signed64},
    {"FEG Release Time",                    0, 127,      64, signed64},
    {"FEG Depth",                           0, 127,      64, signed64},
    {"Cutoff Frequency",                    0, 127,      64, signed64},
    {"Resonance",                           0, 127,      64, signed64},
    {"Assignable Knob 1 Value",             0, 127,      64, signed64},
    {"Assignable Knob 2 Value",             0, 127,      64, signed64},
    {"Assignable Switch 1 Mode",            0,   1,       1, switchModes},
    {"Assignable Switch 2 Mode",            0,   1,       1, switchModes}, // 20
    {"reserved : RB Mode",                  0,   1,       1, resetModes},
    {"Number of Element",                   0,   8,       8},
    {"Volume",                              0, 127,     127},
    {"Same Note Number Key On Assign",      0,   1,       1, noteKeyAssigns},
    {"Mono/Poly Mode",                      0,   1,       1, playModes},
    {"Micro Tuning Scale",                  0,  20,       0, tunings},
    {"Micro Tuning Root",                   0,  11,       0, noteNames},
    {"Pitch Bend Range Upper",             16,  88,      66, semitones},
    {"Pitch Bend Range Lower",             16,  88,      62, semitones},
    {"Portamento Mode",                     0,   1,       1, portamentoModes}, // 30
    {"Portamento Switch",                   0,   1,       0, offOn},
    {"Portamento Time",                     0, 127,      64},
    {"Portamento Time Mode",                0,   3,       0, portamentoTimeModes},
    {"Legato Slope",                        0,   7,       0},
    {"Reverb Send",                         0, 127,      12},
    {"Chorus Send",                         0, 127,       0},
    {}, // sends of the drum voice's insertion effect
    {},
    {"Controller Set1 Source",              0,  14,       1, sources,             sourceValues},
    {"Controller Set1 Destination",         0, 101,       0, destinations}, // 40
    {"Controller Set1 Depth",               0, 127,      64, signed64},
    {"Controller Set2 Source",              0,  14,       1, sources,             sourceValues},
    {"Controller Set2 Destination",         0, 101,       0, destinations},
    {"Controller Set2 Depth",               0, 127,      64, signed64},
    {"Controller Set3 Source",              0,  14,       1, sources,             sourceValues},
    {"Controller Set3 Destination",         0, 101,       0, destinations},
    {"Controller Set3 Depth",               0, 127,      64, signed64},
    {"Controller Set4 Source",              0,  14,       8, sources,             sourceValues},
    {"Controller Set4 Destination",         0, 101,       0, destinations},
    {"Controller Set4 Depth",               0, 127,      64, signed64}, // 50
    {"Controller Set5 Source",              0,  14,       9, sources,             sourceValues},
    {"Controller Set5 Destination",         0, 101,       0, destinations},
    {"Controller Set5 Depth",               0, 127,      64, signed64},
    {"Controller Set6 Source",              0,  14,       3, sources,             sourceValues},
    {"Controller Set6 Destination",         0, 101,       0, destinations},
    {"Controller Set6 Depth",               0, 127,      64, signed64},
    {"LFO Phase",                           0,   5,       0, phases},
    {"LFO Wave",                            0,  12,       0, commonLfoWaves},
    {"LFO Speed",                           0,  63,      32},
    lfoTempoSpeed(), // 60
    {"LFO TEMPO SYNC",                      0,   1,       0, offOn},
    {"LFO Delay Time",                      0, 127,       0},
    {"LFO Fade In Time",                    0, 127,       0},
    {"LFO Hold Time",                       0, 127,     127, timesWithHold},
    {"LFO Fade Out Time",                   0, 127,      64},
    {"LFO Key On Reset",                    0,   2,       2, keyOnResets},
    {"LFO Play Mode",                       0,   1,       0, lfoPlayModes},
    {"LFO Set1 Destination",                0,  69,       2, lfoDestinations},
    {"LFO Set1 Depth",                      0, 127,       0},
    {"LFO Set2 Destination",                0,  69,       4, lfoDestinations}, // 70
    {"LFO Set2 Depth",                      0, 127,       0},
    {"LFO Set3 Destination",                0,  69,       4, lfoDestinations},
    {"LFO Set3 Depth",                      0, 127,       0},
    {"User LFO Cycle",                      0,   6,       6, lfoCycles},
    {"User LFO Slope",                      0,   3,       0, lfoSlopes},
    {"User LFO Step Value1",                0, 127,      64, signed64},
    {"User LFO Step Value2",                0, 127,      64, signed64},
    {"User LFO Step Value3",                0, 127,      64, signed64},
    {"User LFO Step Value4",                0, 127,      64, signed64},
    {"User LFO Step Value5",                0, 127,      64, signed64}, // 80
    {"User LFO Step Value6",                0, 127,      64, signed64},
    {"User LFO Step Value7",                0, 127,      64, signed64},
    {"User LFO Step Value8",                0, 127,      64, signed64},
    {"User LFO Step Value9",                0, 127,      64, signed64},
    {"User LFO Step Value10",               0, 127,      64, signed64},
    {"User LFO Step Value11",               0, 127,      64, signed64},
    {"User LFO Step Value12",               0, 127,      64, signed64},
    {"User LFO Step Value13",               0, 127,      64, signed64},
    {"User LFO Step Value14",               0, 127,      64, signed64},
    {"User LFO Step Value15",               0, 127,      64, signed64}, // 90
    {"User LFO Step Value16",               0, 127,      64, signed64},
    {"LFO Random Speed Depth",              0, 127,       0},
};

// Rows that differ from voiceCommon or are blank there. The send levels 37 and 38 fill two blank
// rows, the destinations get the shorter drum list, and the number of elements goes up to 73
// instead of 8. Rows 0 and 2 change only the default category, from 17 to 12.
constexpr DrumParam drumCommonParams[] = {
//   index  name                                 min  max  default  texts
    { 0, "Voice Category (Main)",               0,  17,      12},
    { 2, "reserved : Voice Category 2(Main)",   0,  17,      12},
    {22, "Number of Element",                   0,  73,      73},
    {37, "Ins-EF Reverb Send Level",            0, 127,       0},
    {38, "Ins-EF Chorus Send Level",            0, 127,       0},
    {40, "Controller Set1 Destination",         0,  67,       0, drumDestinations, drumDestinationValues},
    {43, "Controller Set2 Destination",         0,  67,       0, drumDestinations, drumDestinationValues},
    {46, "Controller Set3 Destination",         0,  67,       0, drumDestinations, drumDestinationValues},
    {49, "Controller Set4 Destination",         0,  67,       0, drumDestinations, drumDestinationValues},
    {52, "Controller Set5 Destination",         0,  67,       0, drumDestinations, drumDestinationValues},
    {55, "Controller Set6 Destination",         0,  67,       0, drumDestinations, drumDestinationValues},
};
// The numbers are positions in voiceCommon. Of each controller set, source and depth are shared,
// such as 39 and 41, while the destination between them, 40, comes from drumCommonParams. Left
// blank are note shift, most of the envelope offsets, mono/poly, micro tuning, portamento and
// everything from 57 on, which is the common LFO.
constexpr auto drumCommon = drumVariant(voiceCommon,
    {1, 3, 4, 5, 7, 8, 15, 16, 17, 18, 19, 20, 21, 23, 28, 29, 35, 36,
     39, 41, 42, 44, 45, 47, 48, 50, 51, 53, 54, 56},
    drumCommonParams);

// Some rows have only one legal value, such as Rcv Note Off with 1 to 1 or the two send levels
// with 127 to 127. They hold the slot that a drum key opens to a real choice. The break points
// have ranges shifted by one, 0 to 124 up to 3 to 127, which leaves room for four rising keys.
// Tunings and gains are stored around 64: Coarse Tune 16 to 112 is -48 to +48 semitones, and a
// gain of 32 to 96 is -12 to +12 dB.
constexpr ParamSpec8 voiceElement[] = {
//   name                                     min  max  default  texts
    {"Element Switch",                          0,   1,       0, offOn},
    {"Wave Select",                             0,   0,       0, waveTypes},
    {"Element Group Number",                    0,   7,       0, elementGroups},
    {"Rcv Note Off",                            1,   1,       1, offOn},
    {"Key Assign",                              1,   1,       1, noteKeyAssigns},
    {"Alternate Group",                         0,   0,       0, offOrNumber},
    {"Pan",                                     1, 127,      64, pan},
    {"Random Pan Depth",                        0, 127,       0},
    {"Alternate Pan Depth",                     0, 127,      64, pan},
    {"Scaling Pan Depth",                       0, 127,      64, signed64},
    {"XA Control",                              0,   7,       0, xaControls}, // 10
    {"Note Limit Low",                          0, 127,       0, notes},
    {"Note Limit High",                         0, 127,     127, notes},
    {"Velocity Limit Low",                      1, 127,       1},
    {"Velocity Limit High",                     1, 127,     127},
    {"Velocity Cross Fade",                     0, 127,       0},
    {"Key On Delay",                            0, 127,       0},
    {"Tempo Sync",                              0,   1,       0, offOn},
    {"Element Reverb Send Level",             127, 127,     127},
    {"Element Chorus Send Level",             127, 127,     127},
    {"Insertion Effect Switch",                 0,   2,       1, insertionSwitches}, // 20
    {"Output Select",                           0,   0,       0, outputs},
    {"Controller Set1 Element Sw",              0,   1,       1, offOn},
    {"Controller Set2 Element Sw",              0,   1,       1, offOn},
    {"Controller Set3 Element Sw",              0,   1,       1, offOn},
    {"Controller Set4 Element Sw",              0,   1,       1, offOn},
    {"Controller Set5 Element Sw",              0,   1,       1, offOn},
    {"Controller Set6 Element Sw",              0,   1,       1, offOn},
    {"LFO Set1 Element Sw",                     0,   1,       1, offOn},
    {"LFO Set2 Element Sw",                     0,   1,       1, offOn},
    {"LFO Set3 Element Sw",                     0,   1,       1, offOn}, // 30
    {"Key On Delay Tempo",                      5,  21,      11, tempoSpeeds},
    {"Half Damper Switch",                      0,   1,       0, offOn},
    {"Element Level",                           0, 127,     127},
    {"Level Velocity Sensitivity",              0, 127,      64, signed64},
    {"Level Velocity Offset",                   0, 127,       0},
    {"Level Sens Key Curve",                    0,   4,       3},
    {"AEG Attack Time",                         0, 127,       0},
    {"AEG Decay1 Time",                         0, 127,      64},
    {"AEG Decay2 Time",                         0, 127,      64},
    {"AEG Sustain Time",                        0, 127,     127}, // 40
    {"AEG Release Time",                        0, 127,      50},
    {"AEG Init Level",                          0, 127,       0},
    {"AEG Attack Level",                        0, 127,     127},
    {"AEG Decay1 Level",                        0, 127,     127},
    {"AEG Decay2 Level",                        0, 127,     127},
    {"AEG Time Velocity Segment",               0,   4,       4, segments},
    {"AEG Time Velocity Sensitivity",           0, 127,      64, signed64},
    {"AEG Time Key Follow Sensitivity",         0, 127,      64, signed64},
    {"AEG Time Key Follow Center Node",         0, 127,      24, notes},
    {"AEG Time Key Follow Adjustment",          0, 127,      64, signed64}, // 50
    {"Level Scaling Break Point 1",             0, 124,      36, notes},
    {"Level Scaling Break Point 2",             1, 125,      48, notes},
    {"Level Scaling Break Point 3",             2, 126,      60, notes},
    {"Level Scaling Break Point 4",             3, 127,      72, notes},
    {"Level Scaling Offset 1",                  0, 255,     128, signed128},
    {"Level Scaling Offset 2",                  0, 255,     128, signed128},
    {"Level Scaling Offset 3",                  0, 255,     128, signed128},
    {"Level Scaling Offset 4",                  0, 255,     128, signed128},
    {"Level Key Follow Sensitivity",            0, 127,      64, keyFollow},
    {"Coarse Tune",                            16, 112,      64, semitones}, // 60
    {"Fine Tune",                               0, 127,      64, cents},
    {"Pitch Velocity Sensitivity",              0, 127,      64, signed64},
    {"Random Pitch Depth",                      0, 127,       0},
    {"Pitch Key Follow Sensitivity",            0, 127,      96, pitchKeyFollow},
    {"Pitch Key Follow Center Key",             0, 127,      60, notes},
    {"Pitch Fine Scaling Sensitivity",          0, 127,      64, signed64},
    {"PEG Hold Time",                           0, 127,       0},
    {"PEG Attack Time",                         0, 127,      40},
    {"PEG Decay1 Time",                         0, 127,      64},
    {"PEG Decay2 Time",                         0, 127,      64}, // 70
    {"PEG Release Time",                        0, 127,      64},
    {"PEG Hold Level",                          0, 255,     128, signed128},
    {"PEG Attack Level",                        0, 255,     128, signed128},
    {"PEG Decay1 Level",                        0, 255,     128, signed128},
    {"PEG Decay2 Level",                        0, 255,     128, signed128},
    {"PEG Release Level",                       0, 255,     128, signed128},
    {"PEG Depth",                               0, 127,      84, signed64},
    {"PEG Time Velocity Segment",               0,   4,       4, segments},
    {"PEG Time Velocity Sensitivity",           0, 127,      64, signed64},
    {"PEG Level Velocity Sensitivity",          0, 127,      64, signed64}, // 80
    {"PEG Level Sens Velocity Curve",           0,   4,       2},
    {"PEG Time Key Follow Sensitivity",         0, 127,      64, signed64},
    {"PEG Time Key Follow Center Key",          0, 127,      60, notes},
    {"Filter Type",                             0,  21,       4, filterTypes,       filterTypeValues},
    {"Filter Cutoff Frequency",                 0, 255,     160},
    {"Filter Cutoff Velocity Sensitivity",      0, 127,      64, signed64},
    {"Filter Resonance/Width/Band",             0, 127,       0},
    {"Filter Resonance Velocity Sensitivity",   0, 127,      64, signed64},
    {"HPF Cutoff Frequency",                    0, 255,       0},
    {"Distance",                                0, 255,     128, signed128}, // 90
    {"Filter Gain",                             0, 255,     230},
    {"FEG Hold Time",                           0, 127,       0},
    {"FEG Attack Time",                         0, 127,       0},
    {"FEG Decay1 Time",                         0, 127,      64},
    {"FEG Decay2 Time",                         0, 127,      64},
    {"FEG Release Time",                        0, 127,      80},
    {"FEG Hold Level",                          0, 255,     128, signed128},
    {"FEG Attack Level",                        0, 255,     255, signed128},
    {"FEG Decay1 Level",                        0, 255,     255, signed128},
    {"FEG Decay2 Level",                        0, 255,     255, signed128}, // 100
    {"FEG Release Level",                       0, 255,     128, signed128},
    {"FEG Depth",                               0, 127,     104, signed64},
    {"FEG Time Velocity Segment",               0,   4,       4, segments},
    {"FEG Time Velocity Sensitivity",           0, 127,      64, signed64},
    {"FEG Level Velocity Sensitivity",          0, 127,      64, signed64},
    {"FEG Level Velocity Curve",                0,   4,       2},
    {"FEG Time Key Follow Sensitivity",         0, 127,      64, signed64},
    {"FEG Time Key Follow Center Key",          0, 127,      24, notes},
    {"Filter Cutoff Scaling Break Point 1",     0, 124,      36, notes},
    {"Filter Cutoff Scaling Break Point 2",     1, 125,      48, notes}, // 110
    {"Filter Cutoff Scaling Break Point 3",     2, 126,      60, notes},
    {"Filter Cutoff Scaling Break Point 4",     3, 127,      72, notes},
    {"Filter Cutoff Scaling Offset 1",          0, 255,     128, signed128},
    {"Filter Cutoff Scaling Offset 2",          0, 255,     128, signed128},
    {"Filter Cutoff Scaling Offset 3",          0, 255,     128, signed128},
    {"Filter Cutoff Scaling Offset 4",          0, 255,     128, signed128},
    {"Filter Cutoff Key Follow Sensitivity",    0, 127,      74, keyFollow},
    {"HPF Cutoff Key Follow Sensitivity",       0, 127,      64, keyFollow},
    {"EQ Type",                                 0,   5,       0, eqTypes},
    {"EQ Q",                                    0,  31,       0, eqWidths}, // 120
    {"EQ Low Frequency",                       46, 251,      54, eqFrequencies},
    {"EQ Low Gain",                            32,  96,      64, fineDecibels},
    {"EQ High Frequency",                     131, 241,     231, eqFrequencies},
    {"EQ High Gain",                           32,  96,      64, fineDecibels},
    {"LFO Wave",                                0,   2,       1, elementLfoWaves},
    {"LFO Key On Sync",                         0,   1,       1, offOn},
    {"LFO Key On Delay Time",                   0, 127,       0},
    {"LFO Speed",                               0,  63,      38},
    {"LFO AMod Depth",                          0, 127,       0},
    {"LFO PMod Depth",                          0, 127,       0}, // 130
    {"LFO FMod Depth",                          0, 127,       0},
    {"LFO Fade In Time",                        0, 127,       0},
    {"LFO Phase Offset",                        0,   5,       0, phases},
    {"LFO Set1 Depth Offset",                   0, 127,     127},
    {"LFO Set2 Depth Offset",                   0, 127,     127},
    {"LFO Set3 Depth Offset",                   0, 127,     127},
};

// Rows that a drum key has in another form. Rows 3, 4, 5, 18, 19 and 21 get a range where a normal
// element has a single value. Row 39 can hold for ever at 127, and rows 85 to 87 describe a fixed
// low-pass filter, open at 255 by default, in the place of the selectable one.
constexpr DrumParam drumKeyParams[] = {
//   index  name                               min  max  default  texts
    { 0, "Key Switch",                        0,   1,       1, offOn},
    { 1, "Wave Type",                         0,   0,       0, waveTypes},
    { 3, "Receive Note Off",                  0,   1,       1, offOn},
    { 4, "Assign Mode",                       0,   1,       1, noteKeyAssigns},
    { 5, "Alternate Group",                   0, 127,       0, offOrNumber},
    {18, "Key Reverb Send Level",             0, 127,     127},
    {19, "Key Chorus Send Level",             0, 127,     127},
    {21, "Output Select",                     0,  65,       0, outputs,        keyOutputValues},
    {33, "Key Level",                         0, 127,     127},
    {39, "AEG Decay2 Time",                   0, 127,      64, timesWithHold},
    {85, "LPF Cutoff Frequency",              0, 255,     255},
    {86, "LPF Cutoff Velocity Sensitivity",   0, 127,      64, signed64},
    {87, "LPF Resonance",                     0, 127,       0},
};
// The numbers are positions in voiceElement. Shared are, among others, pan, insertion switch,
// tuning, high-pass cutoff and the EQ in 119 to 124. Note and velocity limits, pitch and filter
// envelopes, scaling and the element LFO stay blank.
constexpr auto drumKey = drumVariant(voiceElement,
    {6, 7, 8, 20, 34, 37, 38, 44, 60, 61, 62, 89, 119, 120, 121, 122, 123, 124},
    drumKeyParams);

// Kept apart from the byte tables because a wave number goes up to 16383 and needs 16 bits.
constexpr ParamSpec16 elementWave[] = {{"Wave Number", 1, 16383, 1}};
// Has the range of elementWave and differs only in the default wave.
constexpr ParamSpec16 drumKeyWave[] = {{"Wave Number", 1, 16383, 1762}};

// Both shifts are centred on 64. Note Shift is limited to 40 to 88, which is 24 semitones down or
// up, while Velocity Shift uses the whole range.
constexpr ParamSpec8 audition[] = {
//   name              min  max  default  texts
    {"Note Shift",      40,  88,      64, signed64},
    {"Velocity Shift",   0, 127,      64, signed64},
};
// Needs 16 bits as well, since 285 doesn't fit in a byte. The range starts at 1, and texts are
// found by raw value, so phrase 1 reads "001" and not the first text of the list.
constexpr ParamSpec16 auditionPhrase[] = {{"Audition Phrase Number", 1, 285, 1, phrases}};
// clang-format on

static_assert(std::size(voiceCommon) == 93 && std::size(voiceElement) == 137);
// The tempo speed is exempt from the check of texts only, and its default is still checked. It
// counts 25 positions, but the list has just 21 different texts, as "--" stands there five times.
static_assert(checks::isSound(voiceCommon, {"LFO TEMPO SPEED"}));
// Blank rows pass too: they have no texts, and their default lies within their range. So this
// check doesn't tell whether an index was forgotten in the drum lists.
static_assert(checks::isSound(drumCommon));
// In two halves: one would exceed the limits that compilers set themselves.
static_assert(checks::isSound(std::span(voiceElement).first<70>()));
// Covers rows 70 to 136. The split has to be the same number in both lines, or rows would go
// unchecked.
static_assert(checks::isSound(std::span(voiceElement).subspan<70>()));
// Also proves that each of the four drum outputs has a text of its own and that the default is
// among the listed values.
static_assert(checks::isSound(drumKey));
// The check of texts works in an array of 512, which the 285 phrases fit into. A parameter with
// texts for more values would stop the compiler there.
static_assert(checks::isSound(audition) && checks::isSound(auditionPhrase));

} // namespace

// In this and the following arrays index 0 is the normal voice and index 1 the drum voice. Both
// entries have the same number of rows, so code can choose the kind of voice first and then use
// one parameter index for either.
constexpr ParamSpecTable<std::uint8_t> voiceCommonParam8SpecTable[] = {{voiceCommon}, {drumCommon}};
// One entry describes one element or one drum key, not a whole voice. The same rows serve for each
// element.
constexpr ParamSpecTable<std::uint8_t> voiceElementParam8SpecTable[] = {{voiceElement}, {drumKey}};
// The wave number stands apart from the byte parameters, so its index is 0 here and has nothing to
// do with the positions in voiceElement.
constexpr ParamSpecTable<std::uint16_t> voiceElementParam16SpecTable[] = {{elementWave}, {drumKeyWave}};
// The audition settings are alike for both kinds of voice. The table is entered twice so that the
// index for the kind of voice works here too.
constexpr ParamSpecTable<std::uint8_t> voiceAuditionParam8SpecTable[] = {{audition}, {audition}};
// Doubled for the same reason, with the phrase number as its one parameter.
constexpr ParamSpecTable<std::uint16_t> voiceAuditionParam16SpecTable[] = {{auditionPhrase},
                                                                           {auditionPhrase}};

// Read by position, not by raw value, as the list has no gaps: "thru" is at 18, though its raw
// value is 21. The position of a value in the Filter Type parameter fits both this list and the
// long one.
constexpr DisplayTexts filterTypeShortTexts = filterTypesShort;
// Here position and raw value are the same, because the eight modes are numbered 0 to 7 without
// gaps.
constexpr DisplayTexts xaControlShortTexts = xaControlsShort;

} // namespace CMA
