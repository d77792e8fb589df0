#include "bulk-dump-assistant/bda/bulkexecutervoice.h"
#include "cma/models/arpeggioparametermodel.h"
#include "cma/models/multiparametermodel.h"
#include "cma/models/voiceparametermodel.h"

namespace BDA {

namespace {

using List8 = CMA::ModelParams<std::uint8_t>;
using List16 = CMA::ModelParams<std::uint16_t>;

// clang-format off
constexpr TextLeaf name        = [](const BlockModels& m) -> ModelSrv::ModelPart& { return m.voice->common.name; };
constexpr Params8  common      = [](const BlockModels& m) -> List8& { return m.voice->common.param8; };
constexpr Params8  insertion   = [](const BlockModels& m) -> List8& { return m.voice->insertion.param8; };
constexpr Params8  element     = [](const BlockModels& m) -> List8& { return m.voice->elements.getElement(m.index)->param8; };
constexpr Params16 elementWave = [](const BlockModels& m) -> List16& { return m.voice->elements.getElement(m.index)->param16; };
constexpr Params8  partEq      = [](const BlockModels& m) -> List8& { return m.multi->parts.getElement(0)->eq.param8; };
constexpr Params8  arpCommon   = [](const BlockModels& m) -> List8& { return m.arpeggio->common.param8; };
constexpr Params16 arpTempo    = [](const BlockModels& m) -> List16& { return m.arpeggio->common.param16; };
constexpr Params8  arpPart     = [](const BlockModels& m) -> List8& { return m.arpeggio->parts.getElement(m.part)->param8; };
constexpr Params16 arpTypes    = [](const BlockModels& m) -> List16& { return m.arpeggio->parts.getElement(m.part)->param16; };
constexpr Params16 vocoder     = [](const BlockModels& m) -> List16& { return m.voice->insertion.param16; };
constexpr Params16 unitA       = [](const BlockModels& m) -> List16& { return m.voice->insertion.blocks.getElement(0)->param16; };
constexpr Params16 unitB       = [](const BlockModels& m) -> List16& { return m.voice->insertion.blocks.getElement(1)->param16; };
constexpr Params16 reverbUnit  = [](const BlockModels& m) -> List16& { return m.multi->reverb.param16; };
constexpr Params8  reverbWay   = [](const BlockModels& m) -> List8& { return m.multi->reverb.param8; };
constexpr Params16 chorusUnit  = [](const BlockModels& m) -> List16& { return m.multi->chorus.param16; };
constexpr Params8  chorusWay   = [](const BlockModels& m) -> List8& { return m.multi->chorus.param8; };

constexpr auto voiceCommonFields = std::to_array<BlockField>({
    { 0, text(20),   name},        // voice name
    {24, Byte,       common,   0}, // Voice Category (Main)
    {25, Byte,       common,   1}, // Voice Category (Sub)
    {30, LowNibble,  common,   4}, // Knob Function Select
    {30, HighNibble, common,   3}, // Slider Function Select
    {31, Byte,       common,   5}, // Pan
    {32, Byte,       common,   6}, // Note Shift
    {33, Byte,       common,   7}, // AEG Attack Time
    {34, Byte,       common,   8}, // AEG Decay Time
    {35, Byte,       common,   9}, // AEG Sustain Level
    {36, Byte,       common,  10}, // AEG Release Time
    {37, Byte,       common,  11}, // FEG Attack Time
    {38, Byte,       common,  12}, // FEG Decay Time
    {40, Byte,       common,  13}, // FEG Release Time
    {41, Byte,       common,  14}, // FEG Depth
    {42, Byte,       common,  15}, // Cutoff Frequency
    {43, Byte,       common,  16}, // Resonance
    {45, Split7,     partEq,   0}, // EQ Low Frequency
    {47, Byte,       partEq,   1}, // EQ Low Gain
    {49, Split7,     partEq,   2}, // EQ Mid Frequency
    {51, Byte,       partEq,   3}, // EQ Mid Gain
    {52, Byte,       partEq,   4}, // EQ Mid Q
    {53, Split7,     partEq,   5}, // EQ High Frequency
    {55, Byte,       partEq,   6}, // EQ High Gain
    {57, Byte,       common,  17}, // Assignable Knob 1 Value
    {58, Byte,       common,  18}, // Assignable Knob 2 Value
    {59, Byte,       common,  19}, // Assignable Switch 1 Mode
    {60, Byte,       common,  20}, // Assignable Switch 2 Mode
    {64, Byte,       common,  23}, // Volume
});

constexpr auto normalVoiceFields = std::to_array<BlockField>({
    {65, Byte, common,     24}, // Same Note Number Key On Assign
    {66, Byte, common,     25}, // Mono/Poly Mode
    {67, Byte, common,     26}, // Micro Tuning Scale
    {68, Byte, common,     27}, // Micro Tuning Root
    {69, Byte, common,     28}, // Pitch Bend Range Upper
    {70, Byte, common,     29}, // Pitch Bend Range Lower
    {71, Byte, common,     30}, // Portamento Mode
    {72, Byte, common,     31}, // Portamento Switch
    {73, Byte, common,     32}, // Portamento Time
    {74, Byte, common,     33}, // Portamento Time Mode
    {75, Byte, common,     34}, // Legato Slope
    {76, Byte, common,     35}, // Reverb Send
    {77, Byte, common,     36}, // Chorus Send
    {78, Byte, insertion,   0}, // Insertion Connect Type
});

constexpr auto drumVoiceFields = std::to_array<BlockField>({
    {66, Byte, common,     28}, // Pitch Bend Range Upper
    {67, Byte, common,     29}, // Pitch Bend Range Lower
    {68, Byte, common,     35}, // Reverb Send
    {69, Byte, common,     36}, // Chorus Send
    {70, Byte, insertion,   0}, // Insertion Connect Type
    {71, Byte, common,     37}, // Ins-EF Reverb Send Level
    {72, Byte, common,     38}, // Ins-EF Chorus Send Level
});

constexpr auto controllerFields = std::to_array<BlockField>({
    { 0, Byte,   common,  39}, // Controller Set1 Source
    { 1, Split7, common,  40}, // Controller Set1 Destination
    { 3, Byte,   common,  41}, // Controller Set1 Depth
    { 5, Byte,   common,  42}, // Controller Set2 Source
    { 6, Split7, common,  43}, // Controller Set2 Destination
    { 8, Byte,   common,  44}, // Controller Set2 Depth
    {10, Byte,   common,  45}, // Controller Set3 Source
    {11, Split7, common,  46}, // Controller Set3 Destination
    {13, Byte,   common,  47}, // Controller Set3 Depth
    {15, Byte,   common,  48}, // Controller Set4 Source
    {16, Split7, common,  49}, // Controller Set4 Destination
    {18, Byte,   common,  50}, // Controller Set4 Depth
    {20, Byte,   common,  51}, // Controller Set5 Source
    {21, Split7, common,  52}, // Controller Set5 Destination
    {23, Byte,   common,  53}, // Controller Set5 Depth
    {25, Byte,   common,  54}, // Controller Set6 Source
    {26, Split7, common,  55}, // Controller Set6 Destination
    {28, Byte,   common,  56}, // Controller Set6 Depth
});

constexpr auto lfoFields = std::to_array<BlockField>({
    {30, Byte, common,  57}, // LFO Phase
    {31, Byte, common,  58}, // LFO Wave
    {32, Byte, common,  59}, // LFO Speed
    {33, Byte, common,  60}, // LFO TEMPO SPEED
    {34, Byte, common,  61}, // LFO TEMPO SYNC
    {35, Byte, common,  62}, // LFO Delay Time
    {36, Byte, common,  63}, // LFO Fade In Time
    {37, Byte, common,  64}, // LFO Hold Time
    {38, Byte, common,  65}, // LFO Fade Out Time
    {39, Byte, common,  66}, // LFO Key On Reset
    {40, Byte, common,  67}, // LFO Play Mode
    {41, Byte, common,  68}, // LFO Set1 Destination
    {42, Byte, common,  69}, // LFO Set1 Depth
    {44, Byte, common,  70}, // LFO Set2 Destination
    {45, Byte, common,  71}, // LFO Set2 Depth
    {47, Byte, common,  72}, // LFO Set3 Destination
    {48, Byte, common,  73}, // LFO Set3 Depth
    {50, Byte, common,  74}, // User LFO Cycle
    {51, Byte, common,  75}, // User LFO Slope
    {52, Byte, common,  76, 16}, // User LFO Step Value1 to User LFO Step Value16
    {68, Byte, common,  92}, // LFO Random Speed Depth
});

constexpr auto arpeggioFields = joined(std::to_array<BlockField>({
    { 0, Byte,   arpCommon,   6}, // Select
    { 1, Split7, arpTempo,    0}, // Tempo
    {13, Byte,   arpPart,     0}, // Switch
}), arpeggioPartFields(arpPart, arpTypes, 19));

constexpr BlockField oscillatorFields[] = {
    { 0, Byte,   element,       0},    // Element Switch
    { 1, Byte,   element,       1},    // Wave Select
    { 2, Byte,   element,       2},    // Element Group Number
    { 3, Split7, elementWave,   0},    // Wave Number
    { 5, Byte,   element,       3},    // Rcv Note Off
    { 6, Byte,   element,       4},    // Key Assign
    { 7, Byte,   element,       5},    // Alternate Group
    { 8, Byte,   element,       6},    // Pan
    { 9, Byte,   element,       7},    // Random Pan Depth
    {10, Byte,   element,       8},    // Alternate Pan Depth
    {11, Byte,   element,       9},    // Scaling Pan Depth
    {12, Byte,   element,      10},    // XA Control
    {13, Byte,   element,      11},    // Note Limit Low
    {14, Byte,   element,      12},    // Note Limit High
    {15, Byte,   element,      13},    // Velocity Limit Low
    {16, Byte,   element,      14},    // Velocity Limit High
    {17, Byte,   element,      15},    // Velocity Cross Fade
    {18, Byte,   element,      16},    // Key On Delay
    {19, Byte,   element,      17},    // Tempo Sync
    {20, Byte,   element,      18},    // Element Reverb Send Level
    {21, Byte,   element,      19},    // Element Chorus Send Level
    {23, Byte,   element,      20},    // Insertion Effect Switch
    {24, Byte,   element,      21},    // Output Select
    {26, bit(0), element,      22},    // Controller Set1 Element Sw
    {26, bit(1), element,      23},    // Controller Set2 Element Sw
    {26, bit(2), element,      24},    // Controller Set3 Element Sw
    {26, bit(3), element,      25},    // Controller Set4 Element Sw
    {26, bit(4), element,      26},    // Controller Set5 Element Sw
    {26, bit(5), element,      27},    // Controller Set6 Element Sw
    {28, bit(0), element,      28},    // LFO Set1 Element Sw
    {28, bit(1), element,      29},    // LFO Set2 Element Sw
    {28, bit(2), element,      30},    // LFO Set3 Element Sw
    {29, Byte,   element,      31},    // Key On Delay Tempo
    {30, Byte,   element,      32},    // Half Damper Switch
    {32, Byte,   element,      33},    // Element Level
    {33, Byte,   element,      34},    // Level Velocity Sensitivity
    {34, Byte,   element,      35},    // Level Velocity Offset
    {35, Byte,   element,      36},    // Level Sens Key Curve
    {37, Byte,   element,      37},    // AEG Attack Time
    {38, Byte,   element,      38},    // AEG Decay1 Time
    {39, Byte,   element,      39},    // AEG Decay2 Time
    {40, Byte,   element,      40},    // AEG Sustain Time
    {41, Byte,   element,      41},    // AEG Release Time
    {42, Byte,   element,      42},    // AEG Init Level
    {43, Byte,   element,      43},    // AEG Attack Level
    {44, Byte,   element,      44},    // AEG Decay1 Level
    {45, Byte,   element,      45},    // AEG Decay2 Level
    {47, Byte,   element,      46},    // AEG Time Velocity Segment
    {48, Byte,   element,      47},    // AEG Time Velocity Sensitivity
    {49, Byte,   element,      48},    // AEG Time Key Follow Sensitivity
    {50, Byte,   element,      49},    // AEG Time Key Follow Center Node
    {51, Byte,   element,      51, 4}, // Level Scaling Break Point 1 to Level Scaling Break Point 4
    {55, Split7, element,      55, 4}, // Level Scaling Offset 1 to Level Scaling Offset 4
    {63, Byte,   element,      59},    // Level Key Follow Sensitivity
    {64, Byte,   element,      50},    // AEG Time Key Follow Adjustment
    {65, Byte,   element,      60},    // Coarse Tune
    {66, Byte,   element,      61},    // Fine Tune
    {67, Byte,   element,      62},    // Pitch Velocity Sensitivity
    {69, Byte,   element,      63},    // Random Pitch Depth
    {70, Byte,   element,      64},    // Pitch Key Follow Sensitivity
    {71, Byte,   element,      65},    // Pitch Key Follow Center Key
    {72, Byte,   element,      66},    // Pitch Fine Scaling Sensitivity
    {73, Byte,   element,      67},    // PEG Hold Time
    {74, Byte,   element,      68},    // PEG Attack Time
    {75, Byte,   element,      69},    // PEG Decay1 Time
    {76, Byte,   element,      70},    // PEG Decay2 Time
    {77, Byte,   element,      71},    // PEG Release Time
    {78, Split7, element,      72},    // PEG Hold Level
    {80, Split7, element,      73},    // PEG Attack Level
    {82, Split7, element,      74},    // PEG Decay1 Level
    {84, Split7, element,      75},    // PEG Decay2 Level
    {86, Split7, element,      76},    // PEG Release Level
    {88, Byte,   element,      77},    // PEG Depth
    {89, Byte,   element,      78},    // PEG Time Velocity Segment
    {90, Byte,   element,      79},    // PEG Time Velocity Sensitivity
    {91, Byte,   element,      80},    // PEG Level Velocity Sensitivity
    {92, Byte,   element,      81},    // PEG Level Sens Velocity Curve
    {93, Byte,   element,      82},    // PEG Time Key Follow Sensitivity
    {94, Byte,   element,      83},    // PEG Time Key Follow Center Key
};

constexpr BlockField filterFields[] = {
    { 0, Byte,   element,  84},    // Filter Type
    { 1, Split7, element,  85},    // Filter Cutoff Frequency
    { 3, Byte,   element,  86},    // Filter Cutoff Velocity Sensitivity
    { 5, Byte,   element,  87},    // Filter Resonance/Width/Band
    { 6, Byte,   element,  88},    // Filter Resonance Velocity Sensitivity
    { 7, Split7, element,  89},    // HPF Cutoff Frequency
    {10, Split7, element,  90},    // Distance
    {12, Split7, element,  91},    // Filter Gain
    {14, Byte,   element,  92},    // FEG Hold Time
    {15, Byte,   element,  93},    // FEG Attack Time
    {16, Byte,   element,  94},    // FEG Decay1 Time
    {17, Byte,   element,  95},    // FEG Decay2 Time
    {18, Byte,   element,  96},    // FEG Release Time
    {19, Split7, element,  97},    // FEG Hold Level
    {21, Split7, element,  98},    // FEG Attack Level
    {23, Split7, element,  99},    // FEG Decay1 Level
    {25, Split7, element, 100},    // FEG Decay2 Level
    {27, Split7, element, 101},    // FEG Release Level
    {29, Byte,   element, 102},    // FEG Depth
    {30, Byte,   element, 103},    // FEG Time Velocity Segment
    {31, Byte,   element, 104},    // FEG Time Velocity Sensitivity
    {32, Byte,   element, 105},    // FEG Level Velocity Sensitivity
    {33, Byte,   element, 106},    // FEG Level Velocity Curve
    {34, Byte,   element, 107},    // FEG Time Key Follow Sensitivity
    {35, Byte,   element, 108},    // FEG Time Key Follow Center Key
    {36, Byte,   element, 109, 4}, // Filter Cutoff Scaling Break Point 1 to Filter Cutoff Scaling Break Point 4
    {40, Split7, element, 113, 4}, // Filter Cutoff Scaling Offset 1 to Filter Cutoff Scaling Offset 4
    {48, Byte,   element, 117},    // Filter Cutoff Key Follow Sensitivity
    {49, Byte,   element, 118},    // HPF Cutoff Key Follow Sensitivity
    {50, Byte,   element, 119},    // EQ Type
    {51, Byte,   element, 120},    // EQ Q
    {52, Split7, element, 121},    // EQ Low Frequency
    {54, Byte,   element, 122},    // EQ Low Gain
    {55, Split7, element, 123},    // EQ High Frequency
    {57, Byte,   element, 124},    // EQ High Gain
    {58, Byte,   element, 125},    // LFO Wave
    {59, Byte,   element, 126},    // LFO Key On Sync
    {60, Byte,   element, 127},    // LFO Key On Delay Time
    {61, Byte,   element, 128},    // LFO Speed
    {62, Byte,   element, 129},    // LFO AMod Depth
    {63, Byte,   element, 130},    // LFO PMod Depth
    {64, Byte,   element, 131},    // LFO FMod Depth
    {65, Byte,   element, 132},    // LFO Fade In Time
    {66, Byte,   element, 133},    // LFO Phase Offset
    {67, Byte,   element, 134, 3}, // LFO Set1 Depth Offset to LFO Set3 Depth Offset
};

constexpr BlockField drumKeyFields[] = {
    { 0, Byte,   element,       0}, // Key Switch
    { 1, Byte,   element,       1}, // Wave Type
    { 3, Byte,   element,       3}, // Receive Note Off
    { 4, Byte,   element,       4}, // Assign Mode
    { 5, Byte,   element,       5}, // Alternate Group
    { 6, Split7, elementWave,   0}, // Wave Number
    { 8, Byte,   element,       6}, // Pan
    { 9, Byte,   element,       7}, // Random Pan Depth
    {10, Byte,   element,       8}, // Alternate Pan Depth
    {11, Byte,   element,      18}, // Key Reverb Send Level
    {12, Byte,   element,      19}, // Key Chorus Send Level
    {14, Byte,   element,      20}, // Insertion Effect Switch
    {15, Byte,   element,      21}, // Output Select
    {16, Byte,   element,      33}, // Key Level
    {17, Byte,   element,      34}, // Level Velocity Sensitivity
    {19, Byte,   element,      37}, // AEG Attack Time
    {20, Byte,   element,      38}, // AEG Decay1 Time
    {21, Byte,   element,      39}, // AEG Decay2 Time
    {25, Byte,   element,      44}, // AEG Decay1 Level
    {28, Byte,   element,      60}, // Coarse Tune
    {29, Byte,   element,      61}, // Fine Tune
    {30, Byte,   element,      62}, // Pitch Velocity Sensitivity
    {32, Split7, element,      85}, // LPF Cutoff Frequency
    {34, Byte,   element,      86}, // LPF Cutoff Velocity Sensitivity
    {35, Byte,   element,      87}, // LPF Resonance
    {37, Split7, element,      89}, // HPF Cutoff Frequency
    {39, Byte,   element,     119}, // EQ Type
    {40, Byte,   element,     120}, // EQ Q
    {41, Split7, element,     121}, // EQ Low Frequency
    {43, Byte,   element,     122}, // EQ Low Gain
    {44, Split7, element,     123}, // EQ High Frequency
    {46, Byte,   element,     124}, // EQ High Gain
};

constexpr auto normalVoiceCommonFields = joined(voiceCommonFields, normalVoiceFields);
constexpr auto drumVoiceCommonFields   = joined(voiceCommonFields, drumVoiceFields);
constexpr auto allControllerFields     = joined(controllerFields, lfoFields);
constexpr auto insertionAFields        = effectFields(unitA);
constexpr auto insertionBFields        = effectFields(unitB);
constexpr auto insertionLFields        = effectFields(vocoder, 32);
constexpr auto reverbFields = joined(effectFields(reverbUnit), std::to_array<BlockField>({
    {35, Byte, reverbWay, 0}, // Reverb Return
    {36, Byte, reverbWay, 1}, // Reverb Pan
}));
constexpr auto chorusFields = joined(effectFields(chorusUnit), std::to_array<BlockField>({
    {35, Byte, chorusWay, 0}, // Chorus Return
    {36, Byte, chorusWay, 1}, // Chorus Pan
    {37, Byte, chorusWay, 2}, // Chorus To Reverb
}));

constexpr std::uint8_t VoiceAndMulti = BlockModel_Voice | BlockModel_Multi;

} // namespace

constexpr BlockLayout normalVoiceCommon    {"Voice Common",             VoiceAndMulti,       82, normalVoiceCommonFields};
constexpr BlockLayout drumVoiceCommon      {"Voice Common",             VoiceAndMulti,       74, drumVoiceCommonFields};
constexpr BlockLayout reverb               {"normal Voice Common Rev",  BlockModel_Multi,    37, reverbFields};
constexpr BlockLayout chorus               {"normal Voice Common",      BlockModel_Multi,    38, chorusFields};
constexpr BlockLayout insertionA           {"normal Voice Ins AB",      BlockModel_Voice,    35, insertionAFields};
constexpr BlockLayout insertionB           {"normal Voice Ins AB",      BlockModel_Voice,    35, insertionBFields};
constexpr BlockLayout insertionL           {"normal Voice Ins L",       BlockModel_Voice,    67, insertionLFields};
constexpr BlockLayout normalVoiceController{"Voice Common Ctrl",        BlockModel_Voice,    69, allControllerFields};
constexpr BlockLayout drumVoiceController  {"Voice Common Ctrl",        BlockModel_Voice,    30, controllerFields};
constexpr BlockLayout voiceArpeggio        {"normal Voice Arp",         BlockModel_Arpeggio, 79, arpeggioFields};
constexpr BlockLayout elementOscillator    {"normal Voice Elm Osc",     BlockModel_Voice,    95, oscillatorFields};
constexpr BlockLayout elementFilter        {"normal Voice Elm Filter",  BlockModel_Voice,    70, filterFields};
constexpr BlockLayout drumKey              {"Drum Voice Key",           BlockModel_Voice,    47, drumKeyFields};
// clang-format on

static_assert(areSound({normalVoiceCommon, drumVoiceCommon, reverb, chorus, insertionA, insertionB,
                        insertionL, normalVoiceController, drumVoiceController, voiceArpeggio,
                        elementOscillator, elementFilter, drumKey}));

void BulkExecuterNormalVoiceElm::writeFields(const BlockModels& models, std::span<const std::uint8_t> data) {
    auto& parameters = models.voice->elements.getElement(models.index)->param8;
    parameters.changeCorrectType(false);
    BulkLayoutExecuter::writeFields(models, data);
    parameters.changeCorrectType(true);
}

} // namespace BDA
