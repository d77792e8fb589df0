#include "bulk-dump-assistant/bda/bulkexecutermulti.h"
#include "cma/models/arpeggioparametermodel.h"
#include "cma/models/multiparametermodel.h"

#include <algorithm>

namespace BDA {

namespace {

using List8 = CMA::ModelParams<std::uint8_t>;
using List16 = CMA::ModelParams<std::uint16_t>;

// clang-format off
constexpr TextLeaf name       = [](const BlockModels& m) -> ModelSrv::ModelPart& { return m.multi->common.name; };
constexpr Params8  common     = [](const BlockModels& m) -> List8& { return m.multi->common.param8; };
constexpr Params8  audioInput = [](const BlockModels& m) -> List8& { return m.multi->audioInputParts.getElement(0)->param8; };
constexpr Params8  voice      = [](const BlockModels& m) -> List8& { return m.multi->parts.getElement(m.index)->voice; };
constexpr Params8  part       = [](const BlockModels& m) -> List8& { return m.multi->parts.getElement(m.index)->param8; };
constexpr Params8  partEq     = [](const BlockModels& m) -> List8& { return m.multi->parts.getElement(m.index)->eq.param8; };
constexpr Params8  arpCommon  = [](const BlockModels& m) -> List8& { return m.arpeggio->common.param8; };
constexpr Params16 arpTempo   = [](const BlockModels& m) -> List16& { return m.arpeggio->common.param16; };
constexpr Params8  arpPart    = [](const BlockModels& m) -> List8& { return m.arpeggio->parts.getElement(m.index)->param8; };
constexpr Params16 arpTypes   = [](const BlockModels& m) -> List16& { return m.arpeggio->parts.getElement(m.index)->param16; };
constexpr Params16 unitA      = [](const BlockModels& m) -> List16& { return m.multi->adInsertion.blocks.getElement(0)->param16; };
constexpr Params16 unitB      = [](const BlockModels& m) -> List16& { return m.multi->adInsertion.blocks.getElement(1)->param16; };
constexpr Params8  masterEq   = [](const BlockModels& m) -> List8& { return m.multi->masterEq.param8; };
constexpr Params16 masterUnit = [](const BlockModels& m) -> List16& { return m.multi->masterEffect.param16; };
constexpr Params8  masterWay  = [](const BlockModels& m) -> List8& { return m.multi->masterEffect.param8; };
template <std::uint16_t Part>
constexpr Params8  partOf     = [](const BlockModels& m) -> List8& { return m.multi->parts.getElement(Part)->param8; };

constexpr BlockField multiCommonFields[] = {
    { 0, text(20),   name},            // multi name
    {30, LowNibble,  common,       2}, // Knob Function Select
    {30, HighNibble, common,      33}, // Slider Function Select
    {63, Byte,       common,      28}, // Assignable Switch 1 Mode
    {64, Byte,       common,      29}, // Assignable Switch 2 Mode
    {76, Byte,       common,      40}, // A/D Input Insertion Connect Type
    {78, bit(0),     partOf<14>,  54}, // Insertion Switch of part 15
    {78, bit(1),     partOf<15>,  54}, // Insertion Switch of part 16
    {78, bit(5),     audioInput,   7}, // Insertion Switch of the A/D input
    {79, bit(0),     partOf<7>,   54}, // Insertion Switch of part 8
    {79, bit(1),     partOf<8>,   54}, // Insertion Switch of part 9
    {79, bit(2),     partOf<9>,   54}, // Insertion Switch of part 10
    {79, bit(3),     partOf<10>,  54}, // Insertion Switch of part 11
    {79, bit(4),     partOf<11>,  54}, // Insertion Switch of part 12
    {79, bit(5),     partOf<12>,  54}, // Insertion Switch of part 13
    {79, bit(6),     partOf<13>,  54}, // Insertion Switch of part 14
    {80, bit(0),     partOf<0>,   54}, // Insertion Switch of part 1
    {80, bit(1),     partOf<1>,   54}, // Insertion Switch of part 2
    {80, bit(2),     partOf<2>,   54}, // Insertion Switch of part 3
    {80, bit(3),     partOf<3>,   54}, // Insertion Switch of part 4
    {80, bit(4),     partOf<4>,   54}, // Insertion Switch of part 5
    {80, bit(5),     partOf<5>,   54}, // Insertion Switch of part 6
    {80, bit(6),     partOf<6>,   54}, // Insertion Switch of part 7
};

constexpr BlockField performanceCommonFields[] = {
    { 0, text(20),   name},            // performance name
    {24, Byte,       common,       0}, // Performance Category 1(Main)
    {25, Byte,       common,       1}, // Performance Category 1(Sub)
    {30, LowNibble,  common,       2}, // Knob Function Select
    {30, HighNibble, common,      33}, // Slider Function Select
    {31, Byte,       common,       3}, // Pan
    {33, Byte,       common,       4}, // AEG Attack Time
    {34, Byte,       common,       5}, // AEG Decay Time
    {35, Byte,       common,       6}, // AEG Sustain Level
    {36, Byte,       common,       7}, // AEG Release Time
    {37, Byte,       common,       8}, // FEG Attack Time
    {38, Byte,       common,       9}, // FEG Decay Time
    {40, Byte,       common,      10}, // FEG Release Time
    {41, Byte,       common,      11}, // FEG Depth
    {42, Byte,       common,      12}, // Cutoff Frequency
    {43, Byte,       common,      13}, // Resonance
    {46, Byte,       common,      14}, // EQ Low Frequency
    {47, Byte,       common,      15}, // EQ Low Gain
    {49, Byte,       common,      16}, // EQ Mid Frequency
    {50, Byte,       common,      17}, // EQ Mid Gain
    {51, Byte,       common,      18}, // EQ Mid Resonance
    {53, Byte,       common,      19}, // EQ High Frequency
    {54, Byte,       common,      20}, // EQ High Gain
    {56, Byte,       common,      21}, // Volume
    {57, Byte,       common,      22}, // Portamento Time
    {58, Byte,       common,      23}, // Portamento Switch
    {59, Byte,       common,      24}, // Reverb Send
    {60, Byte,       common,      25}, // Chorus Send
    {63, Byte,       common,      28}, // Assignable Switch 1 Mode
    {64, Byte,       common,      29}, // Assignable Switch 2 Mode
    {66, Byte,       common,      31}, // Split Point
    {67, Byte,       common,      32}, // Split Switch
    {76, Byte,       common,      40}, // A/D Input Insertion Connect Type
    {78, bit(5),     audioInput,   7}, // Insertion Switch of the A/D input
    {80, bit(0),     partOf<0>,   54}, // Insertion Switch of part 1
    {80, bit(1),     partOf<1>,   54}, // Insertion Switch of part 2
    {80, bit(2),     partOf<2>,   54}, // Insertion Switch of part 3
    {80, bit(3),     partOf<3>,   54}, // Insertion Switch of part 4
};

constexpr BlockField arpeggioFields[] = {
    { 0, Byte,   arpCommon,   6}, // Select
    { 1, Split7, arpTempo,    0}, // Tempo
    { 3, Byte,   arpCommon,   0}, // Switch
    { 4, Byte,   arpCommon,   1}, // Synchro Quantize Value
    { 5, Split7, arpCommon,   2}, // Quantize Strength Offset
    { 7, Split7, arpCommon,   3}, // Gate Time Rate Offset
    { 9, Split7, arpCommon,   4}, // Velocity Rate Offset
    {11, Split7, arpCommon,   5}, // Swing Offset
};

constexpr auto partFields = std::to_array<BlockField>({
    { 1, Byte,   voice,       0}, // Bank Select Msb 
    { 2, Byte,   voice,       1}, // Bank Select Lsb 
    { 3, Byte,   voice,       2}, // Program Number
    { 4, Byte,   part,        1}, // Receive Channel
    { 5, Byte,   part,        2}, // Part Mode
    { 6, Byte,   part,        3}, // Velocity Limit Low
    { 7, Byte,   part,        4}, // Velocity Limit High
    { 8, Byte,   part,        5}, // Note Limit Low
    { 9, Byte,   part,        6}, // Note Limit High
    {10, Byte,   part,        7}, // Pitch Bend Range Upper
    {11, Byte,   part,        8}, // Pitch Bend Range Lower
    {12, Byte,   part,        9}, // Velocity Sense Depth
    {13, Byte,   part,       10}, // Velocity Sense Offset
    {14, Byte,   part,       11}, // Volume
    {15, Byte,   part,       12}, // Pan
    {17, Split4, part,       13}, // Detune
    {19, Byte,   part,       14}, // Reverb Send
    {20, Byte,   part,       15}, // Chorus Send
    {22, Byte,   part,       16}, // Dry Level
    {23, Byte,   part,       17}, // Note Shift
    {25, Byte,   part,       18}, // Param. with Voice
    {26, Byte,   part,       19}, // Voice with ARP
    {27, Byte,   part,       20}, // Portamento Switch
    {28, Byte,   part,       21}, // Portamento Time
    {29, Byte,   part,       22}, // Portamento Mode
});

constexpr auto morePartFields = std::to_array<BlockField>({
    {31, Byte,   part,    23}, // Output Select
    {32, bit(2), part,    24}, // Receive Control Change
    {32, bit(3), part,    25}, // Receive Bank Select
    {32, bit(4), part,    26}, // Receive Program Change
    {32, bit(5), part,    27}, // Receive Ch After Touch
    {32, bit(6), part,    28}, // Receive Pitch Bend
    {33, bit(0), part,    29}, // Receive Volume/Expression
    {33, bit(1), part,    30}, // Receive Pan
    {33, bit(2), part,    31}, // Receive Sustain
    {33, bit(3), part,    32}, // Receive Modulation Wheel
    {33, bit(5), part,    33}, // Receive Foot Controller 1
    {33, bit(6), part,    34}, // Receive Foot Controller 2
    {34, bit(0), part,    35}, // Receive Foot Switch
    {34, bit(1), part,    36}, // Receive Breath Controller
    {34, bit(2), part,    37}, // Receive Ribbon Controller
    {34, bit(3), part,    38}, // Receive Assign 1
    {34, bit(4), part,    39}, // Receive Assign 2
    {34, bit(5), part,    40}, // Receive A.Function 1
    {34, bit(6), part,    41}, // Receive A.Function 2
    {35, Byte,   part,    42}, // Voice Element Pan
    {36, Byte,   part,    43}, // AEG Attack Time
    {37, Byte,   part,    44}, // AEG Decay Time
    {38, Byte,   part,    45}, // AEG Sustain Level
    {39, Byte,   part,    46}, // AEG Release Time
    {40, Byte,   part,    47}, // FEG Attack Time
    {41, Byte,   part,    48}, // FEG Decay Time
    {42, Byte,   part,    49}, // FEG Sustain Level
    {43, Byte,   part,    50}, // FEG Release Time
    {44, Byte,   part,    51}, // FEG Depth
    {46, Byte,   part,    52}, // Filter Cutoff Frequency
    {47, Byte,   part,    53}, // Filter Resonance/Width
    {49, Split7, partEq,   0}, // EQ Low Frequency
    {51, Byte,   partEq,   1}, // EQ Low Gain
    {53, Split7, partEq,   2}, // EQ Mid Frequency
    {55, Byte,   partEq,   3}, // EQ Mid Gain
    {56, Byte,   partEq,   4}, // EQ Mid Q
    {57, Split7, partEq,   5}, // EQ High Frequency
    {59, Byte,   partEq,   6}, // EQ High Gain
    {61, Byte,   part,    56}, // Assignable Knob 1 Value
    {62, Byte,   part,    57}, // Assignable Knob 2 Value
});

constexpr auto partArpeggioFields = joined(std::to_array<BlockField>({
    { 0, Byte,   arpPart,    0}, // Switch
    { 1, Byte,   arpPart,    1}, // MIDI Out Switch
    { 2, Byte,   arpPart,    2}, // MIDI Out Channel
    { 3, Byte,   arpPart,   36}, // ARP Note Mute
}), arpeggioPartFields(arpPart, arpTypes, 6));

constexpr auto multiPartFields = joined(partFields, morePartFields);
constexpr auto performancePartFields = joined(
    std::to_array<BlockField>({{ 0, Byte, part,  0}}), partFields,      // Part Switch
    std::to_array<BlockField>({{30, Byte, part, 55}}), morePartFields); // Split Hi/Lo
constexpr auto audioInputFields = audioInputPartFields(audioInput);
constexpr auto insertionAFields = effectFields(unitA);
constexpr auto insertionBFields = effectFields(unitB);
constexpr auto multiMasterEqFields = masterEqFields(masterEq);
constexpr auto masterUnitFields = masterEffectFields(masterUnit, masterWay);

} // namespace

constexpr BlockLayout multiCommon          {"Multi Common",         BlockModel_Multi,    81, multiCommonFields};
constexpr BlockLayout performanceCommon    {"Multi Common",         BlockModel_Multi,    81, performanceCommonFields};
constexpr BlockLayout audioInputInsertionA {"normal Voice Ins AB",  BlockModel_Multi,    35, insertionAFields};
constexpr BlockLayout audioInputInsertionB {"normal Voice Ins AB",  BlockModel_Multi,    35, insertionBFields};
constexpr BlockLayout multiMasterEq        {"Multi Common MEQ",     BlockModel_Multi,    20, multiMasterEqFields};
constexpr BlockLayout multiMasterEffect    {"Multi Common MEF",     BlockModel_Multi,    36, masterUnitFields};
constexpr BlockLayout multiArpeggio        {"Multi Common Arp",     BlockModel_Arpeggio, 13, arpeggioFields};
constexpr BlockLayout multiPart            {"Multi Part",           BlockModel_Multi,    63, multiPartFields};
constexpr BlockLayout performancePart      {"Multi Common",         BlockModel_Multi,    63, performancePartFields};
constexpr BlockLayout multiPartArpeggio    {"Multi Part Arp",       BlockModel_Arpeggio, 66, partArpeggioFields};
constexpr BlockLayout multiAudioInput      {"Multi Part AD",        BlockModel_Multi,    8,  audioInputFields};
// clang-format on

static_assert(areSound({multiCommon, performanceCommon, audioInputInsertionA, audioInputInsertionB,
                        multiMasterEq, multiMasterEffect, multiArpeggio, multiPart, performancePart,
                        multiPartArpeggio, multiAudioInput}));

void BulkExecuterCommonOfParts::writeFields(const BlockModels& models, std::span<const std::uint8_t> data) {
    models.multi->insertionSwitchAllOff();
    BulkLayoutExecuter::writeFields(models, data);
}

void BulkExecuterPart::writeFields(const BlockModels& models, std::span<const std::uint8_t> data) {
    constexpr bool WithMixingVoices = true;
    constexpr std::size_t BankSelect = 1;
    std::array<std::uint8_t, 63> corrected;
    std::ranges::copy(data, corrected.begin());
    auto* program = &corrected[BankSelect];
    CMA::ProgramSelection selection{program[0], program[1], program[2]};
    models.multi->parts.getElement(models.index)
        ->programs(WithMixingVoices)
        .correctBankSelAndProgramNum(selection);
    program[0] = selection.msb;
    program[1] = selection.lsb;
    program[2] = selection.program;
    BulkLayoutExecuter::writeFields(models, corrected);
}

} // namespace BDA
