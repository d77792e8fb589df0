#pragma once

#include "cma/tables/additionaltables.h"
#include "cma/tables/arpeggiotables.h"
#include "cma/tables/mastertables.h"
#include "cma/tables/multitables.h"
#include "cma/tables/systemtables.h"

#include <cstdint>
#include <iterator>

// The places of the parameters in their blocks, for code that reads and writes them by name.

namespace CMA::MultiCommonParam8 {

enum Element : std::uint16_t {
    PerformanceCategoryMain,
    PerformanceCategorySub,
    KnobFunctionSelect,
    Pan,
    AegAttackTime,
    AegDecayTime,
    AegSustainLevel,
    AegReleaseTime,
    FegAttackTime,
    FegDecayTime,
    FegReleaseTime,
    FegDepth,
    CutoffFrequency,
    Resonance,
    EqLowFrequency,
    EqLowGain,
    EqMidFrequency,
    EqMidGain,
    EqMidResonance,
    EqHighFrequency,
    EqHighGain,
    Volume,
    PortamentoTime,
    PortamentoSwitch,
    ReverbSend,
    ChorusSend,
    AssignableSwitch1Mode = 28,
    AssignableSwitch2Mode,
    SplitPoint = 31,
    SplitSwitch,
    SliderFunctionSelect,
    AnalogInsertionConnectType = 40,
};
static_assert(AnalogInsertionConnectType + 1 == std::size(multiCommonParam8Spec));

} // namespace CMA::MultiCommonParam8

namespace CMA::MultiPartParam8 {

enum Element : std::uint16_t {
    PartSwitch,
    ReceiveChannel,
    PartMode,
    VelocityLimitLow,
    VelocityLimitHigh,
    NoteLimitLow,
    NoteLimitHigh,
    PitchBendRangeUpper,
    PitchBendRangeLower,
    VelocitySenseDepth,
    VelocitySenseOffset,
    Volume,
    Pan,
    Detune,
    ReverbSend,
    ChorusSend,
    DryLevel,
    NoteShift,
    ParamWithVoice,
    VoiceWithArp,
    PortamentoSwitch,
    PortamentoTime,
    PortamentoMode,
    OutputSelect,
    ReceiveControlChange, // the receive switches begin
    ReceiveBankSelect,
    ReceiveProgramChange,
    ReceiveAt,
    ReceivePb,
    ReceiveVolumeExpression,
    ReceivePan,
    ReceiveSustainSostenute,
    ReceiveMw,
    ReceiveFc1,
    ReceiveFc2,
    ReceiveFs,
    ReceiveBc,
    ReceiveRb,
    ReceiveAssignableKnob1,
    ReceiveAssignableKnob2,
    ReceiveAssignableSwitch1,
    ReceiveAssignableSwitch2, // and end
    VoicePanOnOff,
    AegAttackTime,
    AegDecayTime,
    AegSustainLevel,
    AegReleaseTime,
    FegAttackTime,
    FegDecayTime,
    FegSustainLevel,
    FegReleaseTime,
    FegDepth,
    FilterCutoffFrequency,
    FilterResonanceWidth,
    InsertionSwitch,
    SplitHiLo,
    AssignableKnob1Value,
    AssignableKnob2Value,
};
static_assert(AssignableKnob2Value + 1 == std::size(multiPartParam8Spec));

} // namespace CMA::MultiPartParam8

// Of the A/D input and the Tessnet input, in multis and in the system.
namespace CMA::AudioInputPartParam8 {

enum Element : std::uint16_t {
    Mode,
    Volume,
    Pan,
    ReverbSend,
    ChorusSend,
    DryLevel,
    OutputSelect,
    InsertionSwitch, // in multis only
};
static_assert(InsertionSwitch + 1 == std::size(audioInputPartParam8Spec));

} // namespace CMA::AudioInputPartParam8

namespace CMA::MasterEqParam8 {
enum Element : std::uint16_t { EqLowGain, EqLowFrequency, EqLowQ, EqLowShape };
}

namespace CMA::VoiceCommonParam8 {

enum Element : std::uint16_t {
    VoiceCategoryMain,
    VoiceCategorySub,
    SliderFunctionSelect = 3,
    KnobFunctionSelect,
    Pan,
    NoteShift,
    AegAttackTime,
    AegDecayTime,
    AegSustainLevel,
    AegReleaseTime,
    FegAttackTime,
    FegDecayTime,
    FegReleaseTime,
    FegDepth,
    CutoffFrequency,
    Resonance,
    AssignableKnob1Value,
    AssignableKnob2Value,
    AssignableSwitch1Mode,
    AssignableSwitch2Mode,
    NumberOfElement = 22,
    Volume,
    KeyAssignMode,
    MonoPolyMode,
    MicroTuningScale,
    MicroTuningRoot,
    PitchBendRangeUpper,
    PitchBendRangeLower,
    PortamentoMode,
    PortamentoSwitch,
    PortamentoTime,
    PortamentoTimeMode,
    LegatoSlope,
    ReverbSend,
    ChorusSend,
    LfoTempoSpeed = 60,
};

} // namespace CMA::VoiceCommonParam8

namespace CMA::VoiceElementParam8 {

enum Element : std::uint16_t {
    ElementSwitch,
    WaveSelect,
    XaControl = 10,
    ControllerSet1ElementSw = 22,
    ControllerSet2ElementSw,
    ControllerSet3ElementSw,
    ControllerSet4ElementSw,
    ControllerSet5ElementSw,
    ControllerSet6ElementSw,
    LfoSet1ElementSw,
    LfoSet2ElementSw,
    LfoSet3ElementSw,
    AegAttackTime = 37,
    AegDecay1Time,
    AegDecay2Time,
    AegReleaseTime = 41,
    AegDecay2Level = 45,
    LevelScalingBreakPoint1 = 51,
    FilterType = 84,
    FilterCutoffFrequency,
    FilterResonanceWidthBand = 87,
    FegAttackTime = 93,
    FegDecay1Time,
    FegDecay2Time,
    FegReleaseTime,
    FegDepth = 102,
    FilterCutoffScalingBreakPoint1 = 109,
    EqType = 119,
    EqQ,
    EqLowFrequency,
    EqLowGain,
    EqHighFrequency,
    EqHighGain,
};

} // namespace CMA::VoiceElementParam8

namespace CMA::ArpeggioCommonParam8 {
enum Element : std::uint16_t { Switch };
}

namespace CMA::ArpeggioPartParam8 {

enum Element : std::uint16_t {
    Switch,
    MidiOutSwitch,
    MidiOutChannel,
    Loop,
    Hold,
    NoteMute = 36,
};
static_assert(NoteMute + 1 == std::size(arpeggioPartParam8Spec));

} // namespace CMA::ArpeggioPartParam8

namespace CMA::ArpeggioCommonFlagParam8 {

enum Element : std::uint16_t { Reflect, Counter };
static_assert(Counter + 1 == std::size(arpeggioCommonFlagParam8Spec));

} // namespace CMA::ArpeggioCommonFlagParam8

namespace CMA::SystemParam8 {

enum Element : std::uint16_t {
    MasterVolume,
    MasterNoteShift,
    ControllerReset,
    MasterTranspose,
    MasterOctaveShift,
    LocalSwitch,
    BasicReceiveChannel,
    BasicTransmitChannel,
    ReceiveTransmitBankSelect = 12,
    ReceiveTransmitProgramChange,
    PanelLockSectionAll = 16,
    PanelLockSectionTranspose,
    PanelLockSectionNumbers,
    PowerOnMode = 22,
    AnalogInsertionConnectType = 25,
    ArpMidiOutSwitch,
    ArpMidiOutChannel,
    RbControlNumber,
    FsAssign,
    Assign1ControlNumber,
    Assign2ControlNumber,
    BcControlNumber,
    Fc1ControlNumber,
    Fc2ControlNumber,
    AssignableSwitch1Assign,
    AssignableSwitch2Assign,
    FootSwitchSustainPedalSelect,
    PerformanceCreatorLayerType,
    PerformanceCreatorLayerVoiceBank,
    PerformanceCreatorLayerVoiceProgram,
    PerformanceCreatorSplitType,
    PerformanceCreatorSplitVoiceBank,
    PerformanceCreatorSplitVoiceProgram,
    PerformanceCreatorSplitHiLo,
    PerformanceCreatorDrumType,
    PerformanceCreatorDrumVoiceBank,
    PerformanceCreatorDrumVoiceProgram,
    BulkReceiveSwitch,
    DeviceNumber,
    PowerOnAutoFactorySet,
    LcdMode,
    KnobCurve,
};
static_assert(KnobCurve + 1 == std::size(systemParam8Spec));

} // namespace CMA::SystemParam8

namespace CMA::SequencerParam8 {

enum Element : std::uint16_t { ClickType = 3 };

} // namespace CMA::SequencerParam8

namespace CMA::MasterCommonParam8 {

enum Element : std::uint16_t {
    ModeChange,
    BankMsb,
    BankLsb,
    ProgramNumber,
    ZoneOnOff,
    KnobFunctionSelect,
    SliderFunctionSelect,
    KnobSliderZoneOnOff,
};
static_assert(KnobSliderZoneOnOff + 1 == std::size(masterCommonParam8Spec));

} // namespace CMA::MasterCommonParam8

namespace CMA::MasterZoneParam8 {

enum Element : std::uint16_t {
    TransmitChannel,
    MidiSwitch,
    TgSwitch,
    TransposeOctave,
    TransposeSemitone,
    NoteLimitLow,
    NoteLimitHigh,
    TransmitBankSelectForTg = 12,
    TransmitProgramChangeForTg,
    TransmitBankSelectForMidi,
    TransmitProgramChangeForMidi,
    TransmitRb,
    TransmitVolumeExpression,
    TransmitPan,
    TransmitSustain,
    TransmitAssignableSwitch1,
    TransmitAssignableSwitch2,
    TransmitAt,
    TransmitPb,
    TransmitFc2,
    TransmitFs,
    TransmitFc1,
    TransmitBc,
    TransmitMw,
    TransmitAssignableSlider,
    TransmitAssignableKnob,
    ControlSliderControlNumber,
    ControlKnobControlNumber,
};
static_assert(ControlKnobControlNumber + 1 == std::size(masterZoneParam8Spec));

} // namespace CMA::MasterZoneParam8

// The editor's own state. The programs selected in voice and performance mode have the elements of
// ProgramSelector in front.
namespace CMA::ADD {

namespace CommonParam8 {
enum Element : std::uint16_t {
    CurrentSelectPart,
    CurrentSelectAudioPart,
    ModeEditCompare,
    PartSoloSwitch,
    ArpeggioEffectFunctionSelect,
    ProgramSelectFlag,
    CompareStateFlag,
};
static_assert(CompareStateFlag + 1 == std::size(commonParam8Spec));
} // namespace CommonParam8

namespace PartParam8 {
enum Element : std::uint16_t {
    CurrentSelectElement,
    CurrentSelectKey,
    ModeEditCompare,
    PartMuteSwitch,
    ElementSoloSwitch,
    AssignableSwitch1,
    AssignableSwitch2,
    ProgramChangeBegins,
    ProgramChangeFinish,
};
static_assert(ProgramChangeFinish + 1 == std::size(partParam8Spec));
} // namespace PartParam8

namespace ElementParam8 {
enum Element : std::uint16_t { ElementMuteSwitch };
}

namespace VoiceParam8 {
enum Element : std::uint16_t {
    BankSelectMsb,
    BankSelectLsb,
    ProgramNumber,
    CurrentNumber,
    MidiOutNumber,
    CategorySearchType,
    LastOperatedController,
};
static_assert(LastOperatedController + 1 == std::size(voiceParam8Spec));
} // namespace VoiceParam8

namespace PerfParam8 {
enum Element : std::uint16_t { BankSelectMsb, BankSelectLsb, ProgramNumber, CurrentNumber, MidiOutNumber };
static_assert(MidiOutNumber + 1 == std::size(perfParam8Spec));
} // namespace PerfParam8

namespace MultiParam8 {
enum Element : std::uint16_t {
    ProgramNumber,
    CurrentNumber,
    MidiOutNumber,
    SequencerPlayModeEnableFlag,
    SequencerPlayStop,
    CurrentTransmitChannel,
};
static_assert(CurrentTransmitChannel + 1 == std::size(multiParam8Spec));
} // namespace MultiParam8

namespace DemoParam8 {
enum Element : std::uint16_t { ProgramNumber };
}

namespace MasterParam8 {
enum Element : std::uint16_t {
    ProgramNumber,
    CurrentNumber,
    ModeEdit,
    BackupVoiceBankSelectMsb,
    BackupVoiceBankSelectLsb,
    BackupVoiceProgramNumber,
    BackupPerformanceBankSelectMsb,
    BackupPerformanceBankSelectLsb,
    BackupPerformanceProgramNumber,
    BackupMultiProgramNumber,
};
static_assert(BackupMultiProgramNumber + 1 == std::size(masterParam8Spec));
} // namespace MasterParam8

namespace RemoteParam8 {
enum Element : std::uint16_t { ControlTemplateNumber, CurrentTemplateStore, ModeEdit, ReflectFlag };
static_assert(ReflectFlag + 1 == std::size(remoteParam8Spec));
} // namespace RemoteParam8

namespace UtilityParam8 {
enum Element : std::uint16_t {
    ModeEdit,
    QuickSetupNumber,
    FunctionFlag1394,
    UsbConnectionFlag,
    PowerOnModeTrigger,
    LoadCancelFlag,
};
static_assert(LoadCancelFlag + 1 == std::size(utilityParam8Spec));
} // namespace UtilityParam8

namespace SystemParam8 {
enum Element : std::uint16_t {
    AdInputSwitch = 8,
    PerformanceControlSwitch,
    AudioVolume = 12,
    AudioPlaySwitch
};
static_assert(AudioPlaySwitch + 1 == std::size(systemParam8Spec));
} // namespace SystemParam8

namespace OstraMonitorParam8 {
enum Element : std::uint16_t {
    Effect,
    Part,
    Block,
    Type,
    Switch,
    Value1,
    Value2,
    OutMeterAdjustment,
    GrMeterAdjustment,
    OutMeterOffset,
    GrMeterOffset,
};
static_assert(GrMeterOffset + 1 == std::size(ostraMonitorParam8Spec));
} // namespace OstraMonitorParam8

// 1 stands for an effect that is bypassed.
namespace BypassParam8 {
enum Element : std::uint16_t { ReverbEffect, ChorusEffect, InsertionEffect, MasterEq };
static_assert(MasterEq + 1 == std::size(bypassParam8Spec));
} // namespace BypassParam8

namespace DialogResultParam8 {
enum Element : std::uint16_t { Execute };
}

namespace FavoriteParam8 {
enum Element : std::uint16_t { BankSelectMsb, BankSelectLsb, ProgramNumber, FavoriteFlag };
static_assert(FavoriteFlag + 1 == std::size(favoriteParam8Spec));
} // namespace FavoriteParam8

} // namespace CMA::ADD
