#pragma once

#include <cstdint>

// The places of the parameters in their blocks, under the names that forms and add-ons know them by. Drum
// voices have the same places as normal ones: their keys are elements.

// clang-format off
namespace CMA {

// Multis and performances.

namespace MultiCommonParam8 {
enum Element : std::uint16_t {
    PerformanceCategoryMain, PerformanceCategorySub, KnobFunctionSelect, Pan,
    AegAttackTime, AegDecayTime, AegSustainLevel, AegReleaseTime,
    FegAttackTime, FegDecayTime, FegReleaseTime, FegDepth, CutoffFrequency, Resonance,
    EqLowFrequency, EqLowGain, EqMidFrequency, EqMidGain, EqMidResonance, EqHighFrequency, EqHighGain,
    Volume, PortamentoTime, PortamentoSwitch, ReverbSend, ChorusSend,
    AssignableKnob1Value, AssignableKnob2Value, AssignableSwitch1Mode, AssignableSwitch2Mode,
    RbMode, SplitPoint, SplitSwitch, SliderFunctionSelect, Assign2ControlNumber,
    BcControlNumber, Fc1ControlNumber, Fc2ControlNumber, AssignableSwitch1Assign, AssignableSwitch2Assign,
    AnalogInsertionConnectType
};
}

namespace MultiPartVoice {
enum Element : std::uint16_t { BankSelectMsb, BankSelectLsb, ProgramNumber };
}

namespace MultiPartEqParam8 {
enum Element : std::uint16_t {
    EqLowFrequency, EqLowGain, EqMidFrequency, EqMidGain, EqMidResonance, EqHighFrequency, EqHighGain
};
}

namespace MultiPartParam8 {
enum Element : std::uint16_t {
    PartSwitch, ReceiveChannel, PartMode, VelocityLimitLow, VelocityLimitHigh, NoteLimitLow,
    NoteLimitHigh, PitchBendRangeUpper, PitchBendRangeLower, VelocitySenseDepth, VelocitySenseOffset,
    Volume, Pan, Detune, ReverbSend, ChorusSend, DryLevel, NoteShift, VoiceToArpTypeSwitch,
    ArpTypeToVoiceSwitch, PortamentoSwitch, PortamentoTime, PortamentoMode,
    OutputSelect, ReceiveControlChange, ReceiveBankSelect, ReceiveProgramChange, ReceiveAt, ReceivePb,
    ReceiveVolumeExpression, ReceivePan, ReceiveSustainSostenuto, ReceiveMw, ReceiveFc1, ReceiveFc2,
    ReceiveFs, ReceiveBc, ReceiveRb, ReceiveAssignableKnob1, ReceiveAssignableKnob2,
    ReceiveAssignableSwitch1, ReceiveAssignableSwitch2, VoicePanOnOff,
    AegAttackTime, AegDecayTime, AegSustainLevel, AegReleaseTime,
    FegAttackTime, FegDecayTime, FegSustainLevel, FegReleaseTime, FegDepth,
    FilterCutoffFrequency, FilterResonanceWidth, InsertionSwitch, SplitHiLo,
    AssignableKnob1Value, AssignableKnob2Value
};
}

// Of the A/D input and the Tessnet input. The system has no "Insertion Switch".
namespace AudioInputPartParam8 {
enum Element : std::uint16_t {
    Mode, Volume, Pan, ReverbSend, ChorusSend, DryLevel, OutputSelect, InsertionSwitch
};
}

// Of multis and of the system.
namespace MasterEqParam8 {
enum Element : std::uint16_t {
    EqGain1, EqFrequency1, EqQ1, EqShape1, EqGain2, EqFrequency2, EqQ2, EqShape2, EqGain3, EqFrequency3,
    EqQ3, EqGain4, EqFrequency4, EqQ4, EqGain5, EqFrequency5, EqQ5, EqShape5
};
}

namespace MasterEffectParam8 {
enum Element : std::uint16_t { OnOff };
}

namespace ReverbParam8 {
enum Element : std::uint16_t { Return, Pan };
}

namespace ChorusParam8 {
enum Element : std::uint16_t { Return, Pan, SendToReverb };
}

// Of every effect unit. What the 16 parameters are, or the 32 of the vocoder, depends on the type.
namespace EffectParam16 {
enum Element : std::uint16_t { TypeMsb, TypeLsb, TypeIndex, CategoryIndex, TemplateNumber, Parameter1 };
}

// Voices.

namespace VoiceCommonParam8 {
enum Element : std::uint16_t {
    VoiceCategory1Main, VoiceCategory1Sub, VoiceCategory2Main, SliderFunctionSelect, KnobFunctionSelect,
    Pan, NoteShift, AegAttackTime, AegDecayTime, AegSustainLevel, AegReleaseTime,
    FegAttackTime, FegDecayTime, FegReleaseTime, FegDepth, CutoffFrequency, Resonance,
    AssignableKnob1Value, AssignableKnob2Value, AssignableSwitch1Mode, AssignableSwitch2Mode,
    RbMode, NumberOfElement, Volume, KeyAssignMode, MonoPolyMode, MicroTuningScale, MicroTuningRoot,
    PitchBendRangeUpper, PitchBendRangeLower, PortamentoMode, PortamentoSwitch, PortamentoTime,
    PortamentoTimeMode, LegatoSlope, ReverbSend, ChorusSend, InsEfReverbSendLevel, InsEfChorusSendLevel,
    ControllerSet1Source, ControllerSet1Destination, ControllerSet1Depth, ControllerSet2Source,
    ControllerSet2Destination, ControllerSet2Depth, ControllerSet3Source, ControllerSet3Destination,
    ControllerSet3Depth, ControllerSet4Source, ControllerSet4Destination, ControllerSet4Depth,
    ControllerSet5Source, ControllerSet5Destination, ControllerSet5Depth, ControllerSet6Source,
    ControllerSet6Destination, ControllerSet6Depth, LfoPhase, LfoWave, LfoSpeed, LfoTempoSpeed,
    LfoTempoSync, LfoDelayTime, LfoFadeInTime, LfoHoldTime, LfoFadeOutTime, LfoKeyOnReset, LfoPlayMode,
    LfoBox1Destination, LfoBox1Depth, LfoBox2Destination, LfoBox2Depth, LfoBox3Destination, LfoBox3Depth,
    UserWaveTotalStep, UserWaveSlope, UserWaveStepValue1, UserWaveStepValue2, UserWaveStepValue3,
    UserWaveStepValue4, UserWaveStepValue5, UserWaveStepValue6, UserWaveStepValue7, UserWaveStepValue8,
    UserWaveStepValue9, UserWaveStepValue10, UserWaveStepValue11, UserWaveStepValue12,
    UserWaveStepValue13, UserWaveStepValue14, UserWaveStepValue15, UserWaveStepValue16,
    LfoRandomSpeedDepth
};
}

namespace VoiceElementParam8 {
enum Element : std::uint16_t {
    ElementAssign, WaveSelect, ElementGroupNumber, ReceiveNoteOff,
    KeyAssignMode, AlternateGroup, Pan, RandomPanDepth, AlternatePanDepth, ScalingPanDepth, SaMode,
    NoteLimitLow, NoteLimitHigh, VelocityLimitLow, VelocityLimitHigh, VelocityCrossFade, KeyOnDelay,
    KeyOnDelayTempoSync, ReverbSendLevel, ChorusSendLevel, InsertionEffectSwitch, OutputSelect,
    ControlBox1Sw, ControlBox2Sw, ControlBox3Sw, ControlBox4Sw, ControlBox5Sw, ControlBox6Sw,
    LfoBox1Sw, LfoBox2Sw, LfoBox3Sw, KeyOnDelayTempo, HalfDamperSwitch, ElementLevel,
    LevelVelocitySensitivity, LevelVelocityOffset, LevelSensKeyCurve,
    AegAttackTime, AegDecay1Time, AegDecay2Time, AegSustainTime, AegReleaseTime, AegInitLevel,
    AegAttackLevel, AegDecay1Level, AegDecay2Level, AegTimeVelocitySegment, AegTimeVelocitySensitivity,
    AegTimeKeyFollowSensitivity, AegTimeKeyFollowCenterNote, AegTimeKeyFollowAdjustment,
    LevelScalingBreakPoint1, LevelScalingBreakPoint2, LevelScalingBreakPoint3, LevelScalingBreakPoint4,
    LevelScalingOffset1, LevelScalingOffset2, LevelScalingOffset3, LevelScalingOffset4,
    LevelKeyFollowSensitivity, CoarseTune, FineTune, PitchVelocitySensitivity,
    RandomPitchDepth, PitchKeyFollowSensitivity, PitchKeyFollowCenterNote, PitchFineScalingSensitivity,
    PegHoldTime, PegAttackTime, PegDecay1Time, PegDecay2Time, PegReleaseTime, PegHoldLevel,
    PegAttackLevel, PegDecay1Level, PegDecay2Level, PegReleaseLevel, PegDepth, PegTimeVelocitySegment,
    PegTimeVelocitySensitivity, PegLevelVelocitySensitivity, PegLevelSensVelocityCurve,
    PegTimeKeyFollowSensitivity, PegTimeKeyFollowCenterNote, FilterType, FilterCutoffFrequency,
    FilterCutoffVelocitySensitivity, FilterResonance, FilterResonanceVelocitySensitivity,
    HpfCutoffFrequency, Distance, FilterGain, FegHoldTime, FegAttackTime, FegDecay1Time, FegDecay2Time,
    FegReleaseTime, FegHoldLevel, FegAttackLevel, FegDecay1Level, FegDecay2Level, FegReleaseLevel,
    FegDepth, FegTimeVelocitySegment, FegTimeVelocitySensitivity, FegLevelVelocitySensitivity,
    FegLevelVelocityCurve, FegTimeKeyFollowSensitivity, FegTimeKeyFollowCenterNote,
    FilterCutoffScalingBreakPoint1, FilterCutoffScalingBreakPoint2, FilterCutoffScalingBreakPoint3,
    FilterCutoffScalingBreakPoint4, FilterCutoffScalingOffset1, FilterCutoffScalingOffset2,
    FilterCutoffScalingOffset3, FilterCutoffScalingOffset4, FilterCutoffKeyFollowSensitivity,
    HpfCutoffKeyFollowSensitivity, EqType, EqResonance, Eq1Frequency, Eq1Gain, Eq2Frequency, Eq2Gain,
    LfoWave, LfoKeyOnSync, LfoKeyOnDelayTime, LfoSpeed, LfoAmodDepth, LfoPmodDepth, LfoFmodDepth,
    LfoFadeInTime, CommonLfoPhaseOffset, CommonLfoBox1DepthRatio, CommonLfoBox2DepthRatio,
    CommonLfoBox3DepthRatio
};
}

namespace VoiceElementParam16 {
enum Element : std::uint16_t { WaveNumber };
}

namespace VoiceInsertionParam8 {
enum Element : std::uint16_t { ConnectType };
}

namespace VoiceAuditionParam8 {
enum Element : std::uint16_t { NoteShift, VelocityShift };
}

namespace VoiceAuditionParam16 {
enum Element : std::uint16_t { PhraseNumber };
}

// Arpeggios.

namespace ArpeggioCommonParam8 {
enum Element : std::uint16_t {
    Switch, SynchroQuantizeValue, QuantizeStrengthOffset, GateTimeRateOffset, VelocityRateOffset,
    SwingOffset, Index
};
}

namespace ArpeggioCommonParam16 {
enum Element : std::uint16_t { Tempo };
}

namespace ArpeggioPartParam8 {
enum Element : std::uint16_t {
    Switch, MidiOutSwitch, MidiOutChannel, Loop, Hold, UnitMultiply, NoteLimitLow, NoteLimitHigh,
    VelocityLimitLow, VelocityLimitHigh, KeyMode, VelocityMode, ChangeTiming, QuantizeValue,
    QuantizeStrength, VelocityRate, GateTimeRate, Swing, OctaveRange, OutputOctaveShift,
    AccentVelocityThreshold, AccentStartQuantize, TriggerMode, RandomSfx, RandomSfxKeyonControl,
    RandomSfxVelocityOffset, AssignVelocityRateOffsetSf1, AssignGateTimeRateOffsetSf1,
    AssignVelocityRateOffsetSf2, AssignGateTimeRateOffsetSf2, AssignVelocityRateOffsetSf3,
    AssignGateTimeRateOffsetSf3, AssignVelocityRateOffsetSf4, AssignGateTimeRateOffsetSf4,
    AssignVelocityRateOffsetSf5, AssignGateTimeRateOffsetSf5, NoteMute
};
}

namespace ArpeggioPartParam16 {
enum Element : std::uint16_t { AssignTypeSf1, AssignTypeSf2, AssignTypeSf3, AssignTypeSf4, AssignTypeSf5 };
}

namespace ArpeggioCommonFlagParam8 {
enum Element : std::uint16_t { Reflect, Counter };
}

namespace ArpeggioPartFlagParam8 {
enum Element : std::uint16_t { Next, HoldOffMode };
}

// System, master and remote.

namespace SystemParam8 {
enum Element : std::uint16_t {
    MasterVolume, MasterNoteShift, ControllerReset, MasterTranspose, MasterOctaveShift, LocalSwitch,
    BasicReceiveChannel, BasicTransmitChannel, StereoOutputGain, AssignOutputGain,
    KeyboardVelocityCurve, KeyboardFixedVelocity, ReceiveTransmitBankSelect, ReceiveTransmitProgramChange,
    MidiInOut, SliderMode, PanelLockSectionAll, PanelLockSectionTranspose, PanelLockSectionNumbers,
    KnobSelectDisplaySwitch, KnobSliderDisplayTime, AutoLoadSwitch, PowerOnMode, BulkInterval,
    BankPartWrapAround, AnalogInsertionConnectType, ArpMidiOutSwitch, ArpMidiOutChannel, RbControlNumber,
    FsAssign, Assign1ControlNumber, Assign2ControlNumber, BcControlNumber, Fc1ControlNumber,
    Fc2ControlNumber, AssignableSwitch1Assign, AssignableSwitch2Assign,
    FootSwitchSustainPedalSelect, PerformanceCreatorLayerType, PerformanceCreatorLayerVoiceBank,
    PerformanceCreatorLayerVoiceProgram, PerformanceCreatorSplitType, PerformanceCreatorSplitVoiceBank,
    PerformanceCreatorSplitVoiceProgram, PerformanceCreatorSplitHiLo, PerformanceCreatorDrumType,
    PerformanceCreatorDrumVoiceBank, PerformanceCreatorDrumVoiceProgram,
    BulkReceiveSwitch, DeviceNumber, PowerOnAutoFactorySet, LcdMode, KnobCurve
};
}

namespace SystemParam16 {
enum Element : std::uint16_t { MasterTune };
}

namespace SystemMicroTuningParam8 {
enum Element : std::uint16_t {
    KeyC, KeyCs, KeyD, KeyDs, KeyE, KeyF, KeyFs, KeyG, KeyGs, KeyA, KeyAs, KeyB
};
}

namespace SystemQuickSetupParam8 {
enum Element : std::uint16_t { LocalSwitch, MidiSync, MidiClockOut, ArpMidiOutSwitch };
}

namespace SequencerParam8 {
enum Element : std::uint16_t {
    ClickSwitch, ClickOutputSelect, ClickVolume, ClickType, MidiSync, MidiClockOut, SequencerControl
};
}

namespace SystemRemoteParam8 {
enum Element : std::uint16_t { DawSelect, ProgramChangeMode, KnobDisplayTime, SliderMode, VelocityMeter };
}

namespace MasterCommonParam8 {
enum Element : std::uint16_t {
    ModeChange, BankMsb, BankLsb, ProgramNumber, ZoneOnOff, KnobFunctionSelect, SliderFunctionSelect,
    KnobSliderZoneOnOff
};
}

namespace MasterZoneParam8 {
enum Element : std::uint16_t {
    TransmitChannel, MidiSwitch, TgSwitch, TransposeOctave, TransposeSemitone, NoteLimitLow,
    NoteLimitHigh, MidiVolume, MidiPan, MidiBankMsb, MidiBankLsb, MidiProgramNumber,
    TransmitBankSelectForTg, TransmitProgramChangeForTg, TransmitBankSelectForMidi,
    TransmitProgramChangeForMidi, TransmitRb, TransmitVolumeExpression, TransmitPan, TransmitSustain,
    TransmitAssignableSwitch1, TransmitAssignableSwitch2, TransmitAt, TransmitPb, TransmitFc2, TransmitFs,
    TransmitFc1, TransmitBc, TransmitMw, TransmitAssignableSlider, TransmitAssignableKnob,
    ControlSliderControlNumber, ControlKnobControlNumber
};
}

namespace RemoteCommonParam8 {
enum Element : std::uint16_t { KnobSliderOutSelect, SliderRemotePolarity };
}

namespace RemoteControllerParam8 {
enum Element : std::uint16_t { ControlChangeNumber, ParameterDisplayType };
}

// The editor's own state. The programs selected in voice and performance mode have the elements of
// ProgramSelector in front.
namespace ADD {

namespace CommonParam8 {
enum Element : std::uint16_t {
    CurrentSelectPart, CurrentSelectAudioPart, ModeEditCompare, PartSoloSwitch,
    ArpeggioEffectFunctionSelect, ProgramSelectFlag, CompareStateFlag
};
}

namespace PartParam8 {
enum Element : std::uint16_t {
    CurrentSelectElement, CurrentSelectKey, ModeEditCompare, PartMuteSwitch, ElementSoloSwitch,
    AssignableSwitch1, AssignableSwitch2, ProgramChangeBegins, ProgramChangeFinish
};
}

namespace ElementParam8 {
enum Element : std::uint16_t { ElementMuteSwitch };
}

namespace VoiceParam8 {
enum Element : std::uint16_t {
    BankSelectMsb, BankSelectLsb, ProgramNumber, CurrentNumber, MidiOutNumber, CategorySearchType,
    LastOperatedController
};
}

namespace PerfParam8 {
enum Element : std::uint16_t { BankSelectMsb, BankSelectLsb, ProgramNumber, CurrentNumber, MidiOutNumber };
}

namespace MultiParam8 {
enum Element : std::uint16_t {
    ProgramNumber, CurrentNumber, MidiOutNumber, SequencerPlayModeEnableFlag, SequencerPlayStop,
    CurrentTransmitChannel
};
}

namespace DemoParam8 {
enum Element : std::uint16_t { ProgramNumber };
}

namespace MasterParam8 {
enum Element : std::uint16_t {
    ProgramNumber, CurrentNumber, ModeEdit, BackupVoiceBankSelectMsb, BackupVoiceBankSelectLsb,
    BackupVoiceProgramNumber, BackupPerformanceBankSelectMsb, BackupPerformanceBankSelectLsb,
    BackupPerformanceProgramNumber, BackupMultiProgramNumber
};
}

namespace RemoteParam8 {
enum Element : std::uint16_t { ControlTemplateNumber, CurrentTemplateStore, ModeEdit, ReflectFlag };
}

namespace UtilityParam8 {
enum Element : std::uint16_t {
    ModeEdit, QuickSetupNumber, FunctionFlag1394, UsbConnectionFlag, PowerOnModeTrigger, LoadCancelFlag
};
}

namespace SystemParam8 {
enum Element : std::uint16_t {
    AdInputMuteSwitch, TessnetInputMuteSwitch, TessnetMainOutMuteSwitch, TessnetAssignOutMuteSwitch,
    DacMuteSwitch, AnalogMuteSwitch, ActiveFlag, PanelLockSwitch, AdInputSwitch, PerformanceControlSwitch,
    PartMuteSoloSelect, ClickBeat, AudioVolume, AudioPlaySwitch
};
}

namespace OstraParam8 {
enum Element : std::uint16_t { GraphSelect, MeterSelect, VoicePart };
}

namespace OstraMonitorParam8 {
enum Element : std::uint16_t {
    Effect, Part, Block, Type, Switch, Value1, Value2, OutMeterAdjustment, GrMeterAdjustment,
    OutMeterOffset, GrMeterOffset
};
}

// 1 stands for an effect that is bypassed.
namespace BypassParam8 {
enum Element : std::uint16_t { ReverbEffect, ChorusEffect, InsertionEffect, MasterEq };
}

namespace DialogResultParam8 {
enum Element : std::uint16_t { Execute };
}

namespace TempoParam8 {
enum Element : std::uint16_t { ExternalFlag };
}

namespace TempoParam16 {
enum Element : std::uint16_t { InternalTempo };
}

namespace FavoriteParam8 {
enum Element : std::uint16_t { BankSelectMsb, BankSelectLsb, ProgramNumber, FavoriteFlag };
}

} // namespace ADD

} // namespace CMA
// clang-format on
