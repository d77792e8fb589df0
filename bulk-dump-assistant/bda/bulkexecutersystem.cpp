#include "bulk-dump-assistant/bda/bulkexecutersystem.h"
#include "cma/models/systemparametermodel.h"

namespace BDA {

namespace {

using List8 = CMA::ModelParams<std::uint8_t>;
using List16 = CMA::ModelParams<std::uint16_t>;

// clang-format off
constexpr Params8  system     = [](const BlockModels& m) -> List8& { return m.system->system.param8; };
constexpr Params16 masterTune = [](const BlockModels& m) -> List16& { return m.system->system.param16; };
constexpr Params8  audioInput = [](const BlockModels& m) -> List8& { return m.system->audioInputParts.getElement(0)->param8; };
constexpr Params16 unitA      = [](const BlockModels& m) -> List16& { return m.system->adInsertion.blocks.getElement(0)->param16; };
constexpr Params16 unitB      = [](const BlockModels& m) -> List16& { return m.system->adInsertion.blocks.getElement(1)->param16; };
constexpr Params8  masterEq   = [](const BlockModels& m) -> List8& { return m.system->masterEq.param8; };
constexpr Params16 masterUnit = [](const BlockModels& m) -> List16& { return m.system->masterEffect.param16; };
constexpr Params8  masterWay  = [](const BlockModels& m) -> List8& { return m.system->masterEffect.param8; };
constexpr Params8  tuning     = [](const BlockModels& m) -> List8& { return m.system->microTunings.getElement(m.index)->param8; };
constexpr TextLeaf tuningName = [](const BlockModels& m) -> ModelSrv::ModelPart& { return m.system->microTunings.getElement(m.index)->name; };
constexpr TextLeaf setupName  = [](const BlockModels& m) -> ModelSrv::ModelPart& { return m.system->quickSetups.getElement(m.index)->name; };
constexpr Params8  quickSetup = [](const BlockModels& m) -> List8& { return m.system->quickSetups.getElement(m.index)->param8; };
constexpr Params8  sequencer  = [](const BlockModels& m) -> List8& { return m.system->sequencer.param8; };
constexpr Params8  remote     = [](const BlockModels& m) -> List8& { return m.system->remote.param8; };

constexpr BlockField commonFields[] = {
    { 0, Byte,        system,       0}, // Master Volume
    { 1, Byte,        system,       1}, // Master Note Shift
    { 2, FourNibbles, masterTune,   0}, // Master Tune
    { 6, Byte,        system,       2}, // Controller Reset
    { 7, Byte,        system,       3}, // Master Transpose
    { 8, Byte,        system,       4}, // Master Octave Shift
    { 9, Byte,        system,       5}, // Local Switch
    {10, Byte,        system,       6}, // Basic Receive Channel
    {11, Byte,        system,       7}, // Keyboard Transmit Channel
    {13, Byte,        system,       8}, // Stereo L&R Output Gain
    {14, Byte,        system,       9}, // Assign Out L&R Output Gain
    {17, Byte,        system,      10}, // Keyboard Velocity Curve
    {18, Byte,        system,      11}, // Keyboard Fixed Velocity
    {20, Byte,        system,      12}, // Receive/Transmit Bank Select
    {21, Byte,        system,      13}, // Receive/Transmit Program Change
    {24, Byte,        system,      14}, // MIDI IN/OUT
    {25, Byte,        system,      15}, // Slider Mode
    {26, bit(0),      system,      16}, // Panel Lock Section All
    {26, bit(1),      system,      17}, // Panel Lock Section Transpose
    {26, bit(2),      system,      18}, // Panel Lock Section Number1-16
    {27, Byte,        system,      19}, // Knob Select Display Switch
    {28, Byte,        system,      20}, // Knob/Slider Display Time
    {29, Byte,        system,      21}, // AutoLoad Switch
    {30, Byte,        system,      22}, // Power on Mode
    {31, Byte,        system,      23}, // Bulk Interval
    {32, Byte,        system,      24}, // Bank/Part Wrap Around
    {35, Byte,        system,      25}, // A/D Input Insertion Connect Type
    {40, Byte,        system,      26}, // ARP MIDI Out Switch
    {41, Byte,        system,      27}, // ARP MIDI Out Channel
    {42, Byte,        system,      28}, // RB Control Number
    {43, Byte,        system,      29}, // FS Assign
    {44, Byte,        system,      30}, // Assign1 Control Number
    {45, Byte,        system,      31}, // Assign2 Control Number
    {46, Byte,        system,      32}, // BC Control Number
    {47, Byte,        system,      33}, // FC1 Control Number
    {48, Byte,        system,      34}, // FC2 Control Number
    {49, Byte,        system,      35}, // Assignable Switch 1 Assign
    {50, Byte,        system,      36}, // Assignable Switch 2 Assign
    {51, Byte,        system,      37}, // Foot Switch Sustain Pedal Select
    {52, Byte,        system,      38}, // Performance Creator Layer Type
    {53, Byte,        system,      39}, // Performance Creator Layer Voice Bank
    {55, Byte,        system,      40}, // Performance Creator Layer Voice Program
    {56, Byte,        system,      41}, // Performance Creator Split Type
    {57, Byte,        system,      42}, // Performance Creator Split Voice Bank
    {59, Byte,        system,      43}, // Performance Creator Split Voice Program
    {60, Byte,        system,      44}, // Performance Creator Split Hi/Lo
    {61, Byte,        system,      45}, // Performance Creator Drum Type
    {62, Byte,        system,      46}, // Performance Creator Drum Voice Bank
    {64, Byte,        system,      47}, // Performance Creator Drum Voice Program
};

constexpr BlockField quickSetupFields[] = {
    { 0, text(8), setupName},
    { 8, Byte,    quickSetup,   0}, // Local Switch
    { 9, Byte,    quickSetup,   1}, // MIDI Sync
    {10, Byte,    quickSetup,   2}, // Midi Clock Out
    {11, Byte,    quickSetup,   3}, // ARP MIDI Out Switch
};

constexpr BlockField sequencerFields[] = {
    { 0, Byte, sequencer,   0}, // Click Switch
    { 1, Byte, sequencer,   1}, // Click Output Select
    { 2, Byte, sequencer,   2}, // Click Volume
    { 3, Byte, sequencer,   3}, // Click Type
    {11, Byte, sequencer,   4}, // MIDI Sync
    {12, Byte, sequencer,   5}, // MIDI Clock Out
    {13, Byte, sequencer,   6}, // Sequencer Control
};

constexpr BlockField remoteFields[]     = {{ 0, Byte,     remote,     0,  5}}; // DAW Select to Velocity Meter
constexpr BlockField tuningFields[]     = {{ 0, Split7,   tuning,     0, 12}}; // C to B
constexpr BlockField tuningNameFields[] = {{ 0, text(20), tuningName}};
constexpr auto audioInputFields   = audioInputPartFields(audioInput);
constexpr auto insertionAFields   = effectFields(unitA);
constexpr auto insertionBFields   = effectFields(unitB);
constexpr auto eqFields           = masterEqFields(masterEq);
constexpr auto masterUnitFields   = masterEffectFields(masterUnit, masterWay);

} // namespace

constexpr BlockLayout systemCommon      {"System Common",     BlockModel_System, 65, commonFields};
constexpr BlockLayout systemAudioInput  {"System AD",         BlockModel_System, 8,  audioInputFields};
constexpr BlockLayout systemInsertionA  {"System AD Ins AB",  BlockModel_System, 35, insertionAFields};
constexpr BlockLayout systemInsertionB  {"System AD Ins AB",  BlockModel_System, 35, insertionBFields};
constexpr BlockLayout systemMasterEq    {"System MEQ",        BlockModel_System, 20, eqFields};
constexpr BlockLayout systemMasterEffect{"System MEF",        BlockModel_System, 36, masterUnitFields};
constexpr BlockLayout microTuning       {"Micro Tuning",      BlockModel_System, 24, tuningFields};
constexpr BlockLayout microTuningName   {"Micro Tuning Name", BlockModel_System, 20, tuningNameFields};
constexpr BlockLayout userQuickSetup    {"User Quick Setup",  BlockModel_System, 12, quickSetupFields};
constexpr BlockLayout systemSequencer   {"Seq",               BlockModel_System, 22, sequencerFields};
constexpr BlockLayout systemRemote      {"Remote",            BlockModel_System, 5,  remoteFields};
// clang-format on

static_assert(areSound({systemCommon, systemAudioInput, systemInsertionA, systemInsertionB, systemMasterEq,
                        systemMasterEffect, microTuning, microTuningName, userQuickSetup, systemSequencer,
                        systemRemote}));

void BulkExecuterSystemEq::writeFields(const BlockModels& models, std::span<const std::uint8_t> data) {
    auto& parameters = models.system->masterEq.param8;
    parameters.changeCorrectType(false);
    BulkLayoutExecuter::writeFields(models, data);
    parameters.changeCorrectType(true);
}

} // namespace BDA
