/*
 * Maps byte offsets in the blocks of a voice to parameters, for normal and for drum voices. Fields
 * that both kinds have in the same place are written once and joined at compile time with those
 * that differ, so a change to a shared table reaches every table built from it. A normal element
 * is spread over two blocks, oscillator and filter, while a drum key fits in one and reaches the
 * same element lists at other offsets. One block may feed several lists, so a row is identified by
 * list and index together.
 */
#pragma once

#include "cma/tables/elements.h"
#include "cma/tables/layouts/sharedlayouts.h"

// clang-format off
// A voice. In voice mode, a part of the multi has its reverb, chorus and equaliser.
namespace CMA::layout::voice {

inline constexpr auto name        = ParameterList::VoiceName;
inline constexpr auto common      = ParameterList::VoiceCommon;
inline constexpr auto element     = ParameterList::VoiceElement;
// Wave numbers have their own list, indexed by VoiceElementParam16. Pairing such an index with the
// element list would address an unrelated parameter.
inline constexpr auto elementWave = ParameterList::VoiceElementWave;
inline constexpr auto insertion   = ParameterList::VoiceInsertion;
// The voice's equaliser isn't stored with the voice: its rows write to the list for the multi's
// parts, which is why they use MultiPartEqParam8 constants.
inline constexpr auto partEq      = ParameterList::PartEq;
// An arpeggio is spread over three lists, for common values, the tempo and the part, although they
// arrive in one block.
inline constexpr auto arpCommon   = ParameterList::Arpeggio;
inline constexpr auto arpTempo    = ParameterList::ArpeggioTempo;
inline constexpr auto arpPart     = ParameterList::ArpeggioPart;
// These two lists hold the return, pan and sends around the reverb and chorus. The effects
// themselves are in ReverbUnit and ChorusUnit.
inline constexpr auto reverbWay   = ParameterList::Reverb;
inline constexpr auto chorusWay   = ParameterList::Chorus;
inline constexpr auto audition    = ParameterList::VoiceAudition;
inline constexpr auto phrase      = ParameterList::VoiceAuditionPhrase;

// Only fields with the same offset in normal and drum voices belong here; a field that moves
// between the two must go in normalCommon and drumCommon instead. The name fills bytes 0 to 19.
// Byte 30 holds two values, the knob function in its low nibble and the slider function in its
// high one: 0x21 means knob function 1 and slider function 2. Equaliser frequencies take two
// bytes, so the low frequency at 45 also uses 46 and its gain follows at 47. The shared part ends
// with the volume at 64.
inline constexpr auto commonOfBoth = std::to_array<BlockField>({
    { 0, text(20),   name},
    {24, Byte,       common, VoiceCommonParam8::VoiceCategory1Main},
    {25, Byte,       common, VoiceCommonParam8::VoiceCategory1Sub},
    {30, LowNibble,  common, VoiceCommonParam8::KnobFunctionSelect},
    {30, HighNibble, common, VoiceCommonParam8::SliderFunctionSelect},
    {31, Byte,       common, VoiceCommonParam8::Pan},
    {32, Byte,       common, VoiceCommonParam8::NoteShift},
    {33, Byte,       common, VoiceCommonParam8::AegAttackTime},
    {34, Byte,       common, VoiceCommonParam8::AegDecayTime},
    {35, Byte,       common, VoiceCommonParam8::AegSustainLevel},
    {36, Byte,       common, VoiceCommonParam8::AegReleaseTime},
    {37, Byte,       common, VoiceCommonParam8::FegAttackTime},
    {38, Byte,       common, VoiceCommonParam8::FegDecayTime},
    {40, Byte,       common, VoiceCommonParam8::FegReleaseTime},
    {41, Byte,       common, VoiceCommonParam8::FegDepth},
    {42, Byte,       common, VoiceCommonParam8::CutoffFrequency},
    {43, Byte,       common, VoiceCommonParam8::Resonance},
    {45, Split7,     partEq, MultiPartEqParam8::EqLowFrequency},
    {47, Byte,       partEq, MultiPartEqParam8::EqLowGain},
    {49, Split7,     partEq, MultiPartEqParam8::EqMidFrequency},
    {51, Byte,       partEq, MultiPartEqParam8::EqMidGain},
    {52, Byte,       partEq, MultiPartEqParam8::EqMidResonance},
    {53, Split7,     partEq, MultiPartEqParam8::EqHighFrequency},
    {55, Byte,       partEq, MultiPartEqParam8::EqHighGain},
    {57, Byte,       common, VoiceCommonParam8::AssignableKnob1Value},
    {58, Byte,       common, VoiceCommonParam8::AssignableKnob2Value},
    {59, Byte,       common, VoiceCommonParam8::AssignableSwitch1Mode},
    {60, Byte,       common, VoiceCommonParam8::AssignableSwitch2Mode},
    {64, Byte,       common, VoiceCommonParam8::Volume},
});

// Continues right after the shared volume, from 65 to 78. These offsets hold for normal voices
// only: byte 66 is the mono/poly mode here but the upper pitch bend range in a drum voice, and the
// reverb send is at 76 here but at 68 there. Reading a block with the wrong table would thus put
// valid-looking bytes in the wrong parameters. The last row goes to the insertion list, not to the
// common one.
inline constexpr auto normalCommon = joined(commonOfBoth, std::to_array<BlockField>({
    {65, Byte, common,    VoiceCommonParam8::KeyAssignMode},
    {66, Byte, common,    VoiceCommonParam8::MonoPolyMode},
    {67, Byte, common,    VoiceCommonParam8::MicroTuningScale},
    {68, Byte, common,    VoiceCommonParam8::MicroTuningRoot},
    {69, Byte, common,    VoiceCommonParam8::PitchBendRangeUpper},
    {70, Byte, common,    VoiceCommonParam8::PitchBendRangeLower},
    {71, Byte, common,    VoiceCommonParam8::PortamentoMode},
    {72, Byte, common,    VoiceCommonParam8::PortamentoSwitch},
    {73, Byte, common,    VoiceCommonParam8::PortamentoTime},
    {74, Byte, common,    VoiceCommonParam8::PortamentoTimeMode},
    {75, Byte, common,    VoiceCommonParam8::LegatoSlope},
    {76, Byte, common,    VoiceCommonParam8::ReverbSend},
    {77, Byte, common,    VoiceCommonParam8::ChorusSend},
    {78, Byte, insertion, VoiceInsertionParam8::ConnectType},
}));

// A dump of a drum voice has some parameters that the instrument has no address for.
consteval auto withoutAddresses(auto fields) {
    using namespace VoiceCommonParam8;
    // The list is tested first because the equaliser and the name share this table, and their
    // indexes could equal those of common parameters. The range test relies on the order of the
    // constants in VoiceCommonParam8: whatever is numbered from AegSustainLevel to FegDepth is
    // marked, so a constant inserted between them is caught as well. In the order of the rows,
    // that is offsets 35 to 41, while the attack and decay times at 33 and 34 keep their
    // addresses. Marked fields still travel in dumps, so their offsets must stay right.
    for (auto& field : fields)
        if (field.list == common && (field.parameter == NoteShift || (field.parameter >= AegSustainLevel && field.parameter <= FegDepth)))
            field.travels = Travels::InDumps;
    // The array came in by value, so the marks are on a copy. commonOfBoth is unchanged, and
    // normalCommon keeps the addresses of the same fields.
    return fields;
}
// The marking runs before the join, so it touches the shared rows and leaves the drum rows below
// as they are. Drum voices have no row for key assign, mono/poly, micro tuning, portamento or
// legato, which brings the pitch bend range forward to 66 and the sends to 68 and 69. They add two
// parameters that the normal table lacks, the sends from the insertion effects to reverb and
// chorus, at 71 and 72.
inline constexpr auto drumCommon = joined(withoutAddresses(commonOfBoth), std::to_array<BlockField>({
    {66, Byte, common,    VoiceCommonParam8::PitchBendRangeUpper},
    {67, Byte, common,    VoiceCommonParam8::PitchBendRangeLower},
    {68, Byte, common,    VoiceCommonParam8::ReverbSend},
    {69, Byte, common,    VoiceCommonParam8::ChorusSend},
    {70, Byte, insertion, VoiceInsertionParam8::ConnectType},
    {71, Byte, common,    VoiceCommonParam8::InsEfReverbSendLevel},
    {72, Byte, common,    VoiceCommonParam8::InsEfChorusSendLevel},
}));

// The six sets repeat every five bytes: set n has its source at 5 * (n - 1), its destination one
// byte later and its depth three bytes later. For set 4 that gives 15, 16 and 18. The destination
// has room for two bytes, hence the step from 1 to 3, and the fifth byte of a set has no row. The
// sets are written out because a count describes a run of equal fields side by side, and these
// three are interleaved.
inline constexpr auto controllers = std::to_array<BlockField>({
    { 0, Byte,   common, VoiceCommonParam8::ControllerSet1Source},
    { 1, LowOf2, common, VoiceCommonParam8::ControllerSet1Destination},
    { 3, Byte,   common, VoiceCommonParam8::ControllerSet1Depth},
    { 5, Byte,   common, VoiceCommonParam8::ControllerSet2Source},
    { 6, LowOf2, common, VoiceCommonParam8::ControllerSet2Destination},
    { 8, Byte,   common, VoiceCommonParam8::ControllerSet2Depth},
    {10, Byte,   common, VoiceCommonParam8::ControllerSet3Source},
    {11, LowOf2, common, VoiceCommonParam8::ControllerSet3Destination},
    {13, Byte,   common, VoiceCommonParam8::ControllerSet3Depth},
    {15, Byte,   common, VoiceCommonParam8::ControllerSet4Source},
    {16, LowOf2, common, VoiceCommonParam8::ControllerSet4Destination},
    {18, Byte,   common, VoiceCommonParam8::ControllerSet4Depth},
    {20, Byte,   common, VoiceCommonParam8::ControllerSet5Source},
    {21, LowOf2, common, VoiceCommonParam8::ControllerSet5Destination},
    {23, Byte,   common, VoiceCommonParam8::ControllerSet5Depth},
    {25, Byte,   common, VoiceCommonParam8::ControllerSet6Source},
    {26, LowOf2, common, VoiceCommonParam8::ControllerSet6Destination},
    {28, Byte,   common, VoiceCommonParam8::ControllerSet6Depth},
});

// The LFO follows the controller sets in the same block, from offset 30 on; controllers stays a
// table of its own that can be used without it. The three boxes repeat every three bytes, with
// destinations at 41, 44 and 47, each directly followed by its depth, and one byte without a row
// after that. The single row for the user wave covers 16 steps of one byte, offsets 52 to 67, so
// step 16 is at 67 and the random speed depth follows at 68. Changing the count would make the two
// overlap or leave a gap.
inline constexpr auto controllersAndLfo = joined(controllers, std::to_array<BlockField>({
    {30, Byte, common, VoiceCommonParam8::LfoPhase},
    {31, Byte, common, VoiceCommonParam8::LfoWave},
    {32, Byte, common, VoiceCommonParam8::LfoSpeed},
    {33, Byte, common, VoiceCommonParam8::LfoTempoSpeed},
    {34, Byte, common, VoiceCommonParam8::LfoTempoSync},
    {35, Byte, common, VoiceCommonParam8::LfoDelayTime},
    {36, Byte, common, VoiceCommonParam8::LfoFadeInTime},
    {37, Byte, common, VoiceCommonParam8::LfoHoldTime},
    {38, Byte, common, VoiceCommonParam8::LfoFadeOutTime},
    {39, Byte, common, VoiceCommonParam8::LfoKeyOnReset},
    {40, Byte, common, VoiceCommonParam8::LfoPlayMode},
    {41, Byte, common, VoiceCommonParam8::LfoBox1Destination},
    {42, Byte, common, VoiceCommonParam8::LfoBox1Depth},
    {44, Byte, common, VoiceCommonParam8::LfoBox2Destination},
    {45, Byte, common, VoiceCommonParam8::LfoBox2Depth},
    {47, Byte, common, VoiceCommonParam8::LfoBox3Destination},
    {48, Byte, common, VoiceCommonParam8::LfoBox3Depth},
    {50, Byte, common, VoiceCommonParam8::UserWaveTotalStep},
    {51, Byte, common, VoiceCommonParam8::UserWaveSlope},
    {52, Byte, common, VoiceCommonParam8::UserWaveStepValue1, 16},
    {68, Byte, common, VoiceCommonParam8::LfoRandomSpeedDepth},
}));

// The phrase number takes two bytes and goes to the 16-bit phrase list, while the two shifts after
// it go to the 8-bit audition list. Its second byte is why the note shift is at 2.
inline constexpr auto auditionFields = std::to_array<BlockField>({
    { 0, Split7, phrase,   VoiceAuditionParam16::PhraseNumber},
    { 2, Byte,   audition, VoiceAuditionParam8::NoteShift},
    { 3, Byte,   audition, VoiceAuditionParam8::VelocityShift},
});

// The tempo takes bytes 1 and 2, and the next row is the part's switch at 13. The remaining part
// fields come from the shared arpeggioPart, so a change there reaches this table too.
inline constexpr auto arpeggio = joined(std::to_array<BlockField>({
    { 0, Byte,   arpCommon, ArpeggioCommonParam8::Index},
    { 1, Split7, arpTempo,  ArpeggioCommonParam16::Tempo},
    {13, Byte,   arpPart,   ArpeggioPartParam8::Switch},
}), arpeggioPart(19));

// Split7 spreads a value over two bytes, since a MIDI data byte ends at 127: 200 becomes 1 and 72,
// as 1 * 128 + 72 is 200. The switches for six controller sets share the two bytes from 25 and
// those for three LFO boxes the two from 27, so the next field is at 29. Rows with a count must
// end where the next one begins: four break points fill 51 to 54, and four offsets of two bytes
// fill 55 to 62, followed by 63. The wave number alone goes to elementWave.
inline constexpr auto oscillator = std::to_array<BlockField>({
    { 0, Byte,   element,     VoiceElementParam8::ElementAssign},
    { 1, Byte,   element,     VoiceElementParam8::WaveSelect},
    { 2, Byte,   element,     VoiceElementParam8::ElementGroupNumber},
    { 3, Split7, elementWave, VoiceElementParam16::WaveNumber},
    { 5, Byte,   element,     VoiceElementParam8::ReceiveNoteOff},
    { 6, Byte,   element,     VoiceElementParam8::KeyAssignMode},
    { 7, Byte,   element,     VoiceElementParam8::AlternateGroup},
    { 8, Byte,   element,     VoiceElementParam8::Pan},
    { 9, Byte,   element,     VoiceElementParam8::RandomPanDepth},
    {10, Byte,   element,     VoiceElementParam8::AlternatePanDepth},
    {11, Byte,   element,     VoiceElementParam8::ScalingPanDepth},
    {12, Byte,   element,     VoiceElementParam8::SaMode},
    {13, Byte,   element,     VoiceElementParam8::NoteLimitLow},
    {14, Byte,   element,     VoiceElementParam8::NoteLimitHigh},
    {15, Byte,   element,     VoiceElementParam8::VelocityLimitLow},
    {16, Byte,   element,     VoiceElementParam8::VelocityLimitHigh},
    {17, Byte,   element,     VoiceElementParam8::VelocityCrossFade},
    {18, Byte,   element,     VoiceElementParam8::KeyOnDelay},
    {19, Byte,   element,     VoiceElementParam8::KeyOnDelayTempoSync},
    {20, Byte,   element,     VoiceElementParam8::ReverbSendLevel},
    {21, Byte,   element,     VoiceElementParam8::ChorusSendLevel},
    {23, Byte,   element,     VoiceElementParam8::InsertionEffectSwitch},
    {24, Byte,   element,     VoiceElementParam8::OutputSelect},
    {25, bitOf2(0), element,     VoiceElementParam8::ControlBox1Sw},
    {25, bitOf2(1), element,     VoiceElementParam8::ControlBox2Sw},
    {25, bitOf2(2), element,     VoiceElementParam8::ControlBox3Sw},
    {25, bitOf2(3), element,     VoiceElementParam8::ControlBox4Sw},
    {25, bitOf2(4), element,     VoiceElementParam8::ControlBox5Sw},
    {25, bitOf2(5), element,     VoiceElementParam8::ControlBox6Sw},
    {27, bitOf2(0), element,     VoiceElementParam8::LfoBox1Sw},
    {27, bitOf2(1), element,     VoiceElementParam8::LfoBox2Sw},
    {27, bitOf2(2), element,     VoiceElementParam8::LfoBox3Sw},
    {29, Byte,   element,     VoiceElementParam8::KeyOnDelayTempo},
    {30, Byte,   element,     VoiceElementParam8::HalfDamperSwitch},
    {32, Byte,   element,     VoiceElementParam8::ElementLevel},
    {33, Byte,   element,     VoiceElementParam8::LevelVelocitySensitivity},
    {34, Byte,   element,     VoiceElementParam8::LevelVelocityOffset},
    {35, Byte,   element,     VoiceElementParam8::LevelSensKeyCurve},
    {37, Byte,   element,     VoiceElementParam8::AegAttackTime},
    {38, Byte,   element,     VoiceElementParam8::AegDecay1Time},
    {39, Byte,   element,     VoiceElementParam8::AegDecay2Time},
    {40, Byte,   element,     VoiceElementParam8::AegSustainTime},
    {41, Byte,   element,     VoiceElementParam8::AegReleaseTime},
    {42, Byte,   element,     VoiceElementParam8::AegInitLevel},
    {43, Byte,   element,     VoiceElementParam8::AegAttackLevel},
    {44, Byte,   element,     VoiceElementParam8::AegDecay1Level},
    {45, Byte,   element,     VoiceElementParam8::AegDecay2Level},
    {47, Byte,   element,     VoiceElementParam8::AegTimeVelocitySegment},
    {48, Byte,   element,     VoiceElementParam8::AegTimeVelocitySensitivity},
    {49, Byte,   element,     VoiceElementParam8::AegTimeKeyFollowSensitivity},
    {50, Byte,   element,     VoiceElementParam8::AegTimeKeyFollowCenterNote},
    {51, Byte,   element,     VoiceElementParam8::LevelScalingBreakPoint1, 4},
    {55, Split7, element,     VoiceElementParam8::LevelScalingOffset1, 4},
    {63, Byte,   element,     VoiceElementParam8::LevelKeyFollowSensitivity},
    {64, Byte,   element,     VoiceElementParam8::AegTimeKeyFollowAdjustment},
    {65, Byte,   element,     VoiceElementParam8::CoarseTune},
    {66, Byte,   element,     VoiceElementParam8::FineTune},
    {67, Byte,   element,     VoiceElementParam8::PitchVelocitySensitivity},
    {69, Byte,   element,     VoiceElementParam8::RandomPitchDepth},
    {70, Byte,   element,     VoiceElementParam8::PitchKeyFollowSensitivity},
    {71, Byte,   element,     VoiceElementParam8::PitchKeyFollowCenterNote},
    {72, Byte,   element,     VoiceElementParam8::PitchFineScalingSensitivity},
    {73, Byte,   element,     VoiceElementParam8::PegHoldTime},
    {74, Byte,   element,     VoiceElementParam8::PegAttackTime},
    {75, Byte,   element,     VoiceElementParam8::PegDecay1Time},
    {76, Byte,   element,     VoiceElementParam8::PegDecay2Time},
    {77, Byte,   element,     VoiceElementParam8::PegReleaseTime},
    {78, Split7, element,     VoiceElementParam8::PegHoldLevel},
    {80, Split7, element,     VoiceElementParam8::PegAttackLevel},
    {82, Split7, element,     VoiceElementParam8::PegDecay1Level},
    {84, Split7, element,     VoiceElementParam8::PegDecay2Level},
    {86, Split7, element,     VoiceElementParam8::PegReleaseLevel},
    {88, Byte,   element,     VoiceElementParam8::PegDepth},
    {89, Byte,   element,     VoiceElementParam8::PegTimeVelocitySegment},
    {90, Byte,   element,     VoiceElementParam8::PegTimeVelocitySensitivity},
    {91, Byte,   element,     VoiceElementParam8::PegLevelVelocitySensitivity},
    {92, Byte,   element,     VoiceElementParam8::PegLevelSensVelocityCurve},
    {93, Byte,   element,     VoiceElementParam8::PegTimeKeyFollowSensitivity},
    {94, Byte,   element,     VoiceElementParam8::PegTimeKeyFollowCenterNote},
});

// The second block of a normal element. Its offsets begin at 0 again, yet its rows fill the same
// element list as oscillator, so neither table describes an element by itself. The envelope levels
// take two bytes and the times one, which is why times step by one from 14 to 18 and levels by two
// from 19 to 27. The scaling uses the scheme of the oscillator's levels: break points in 36 to 39,
// offsets in 40 to 47, then 48. The last row covers the depth ratios of three LFO boxes, offsets
// 67 to 69.
inline constexpr auto filter = std::to_array<BlockField>({
    { 0, Byte,   element, VoiceElementParam8::FilterType},
    { 1, Split7, element, VoiceElementParam8::FilterCutoffFrequency},
    { 3, Byte,   element, VoiceElementParam8::FilterCutoffVelocitySensitivity},
    { 5, Byte,   element, VoiceElementParam8::FilterResonance},
    { 6, Byte,   element, VoiceElementParam8::FilterResonanceVelocitySensitivity},
    { 7, Split7, element, VoiceElementParam8::HpfCutoffFrequency},
    {10, Split7, element, VoiceElementParam8::Distance},
    {12, Split7, element, VoiceElementParam8::FilterGain},
    {14, Byte,   element, VoiceElementParam8::FegHoldTime},
    {15, Byte,   element, VoiceElementParam8::FegAttackTime},
    {16, Byte,   element, VoiceElementParam8::FegDecay1Time},
    {17, Byte,   element, VoiceElementParam8::FegDecay2Time},
    {18, Byte,   element, VoiceElementParam8::FegReleaseTime},
    {19, Split7, element, VoiceElementParam8::FegHoldLevel},
    {21, Split7, element, VoiceElementParam8::FegAttackLevel},
    {23, Split7, element, VoiceElementParam8::FegDecay1Level},
    {25, Split7, element, VoiceElementParam8::FegDecay2Level},
    {27, Split7, element, VoiceElementParam8::FegReleaseLevel},
    {29, Byte,   element, VoiceElementParam8::FegDepth},
    {30, Byte,   element, VoiceElementParam8::FegTimeVelocitySegment},
    {31, Byte,   element, VoiceElementParam8::FegTimeVelocitySensitivity},
    {32, Byte,   element, VoiceElementParam8::FegLevelVelocitySensitivity},
    {33, Byte,   element, VoiceElementParam8::FegLevelVelocityCurve},
    {34, Byte,   element, VoiceElementParam8::FegTimeKeyFollowSensitivity},
    {35, Byte,   element, VoiceElementParam8::FegTimeKeyFollowCenterNote},
    {36, Byte,   element, VoiceElementParam8::FilterCutoffScalingBreakPoint1, 4},
    {40, Split7, element, VoiceElementParam8::FilterCutoffScalingOffset1, 4},
    {48, Byte,   element, VoiceElementParam8::FilterCutoffKeyFollowSensitivity},
    {49, Byte,   element, VoiceElementParam8::HpfCutoffKeyFollowSensitivity},
    {50, Byte,   element, VoiceElementParam8::EqType},
    {51, Byte,   element, VoiceElementParam8::EqResonance},
    {52, Split7, element, VoiceElementParam8::Eq1Frequency},
    {54, Byte,   element, VoiceElementParam8::Eq1Gain},
    {55, Split7, element, VoiceElementParam8::Eq2Frequency},
    {57, Byte,   element, VoiceElementParam8::Eq2Gain},
    {58, Byte,   element, VoiceElementParam8::LfoWave},
    {59, Byte,   element, VoiceElementParam8::LfoKeyOnSync},
    {60, Byte,   element, VoiceElementParam8::LfoKeyOnDelayTime},
    {61, Byte,   element, VoiceElementParam8::LfoSpeed},
    {62, Byte,   element, VoiceElementParam8::LfoAmodDepth},
    {63, Byte,   element, VoiceElementParam8::LfoPmodDepth},
    {64, Byte,   element, VoiceElementParam8::LfoFmodDepth},
    {65, Byte,   element, VoiceElementParam8::LfoFadeInTime},
    {66, Byte,   element, VoiceElementParam8::CommonLfoPhaseOffset},
    {67, Byte,   element, VoiceElementParam8::CommonLfoBox1DepthRatio, 3},
});

// A drum key reuses the element constants, but offsets can't be carried over from the normal
// tables: the wave number is at 6 instead of 3, and the cutoff frequency at 32 instead of at 1 of
// a second block. It has no rows for note and velocity limits, the pitch and filter envelopes, the
// scaling or the element's LFO, so a block read with this table says nothing about those
// parameters. The amplitude envelope is reduced too, with three times and the first decay level.
inline constexpr auto drumKey = std::to_array<BlockField>({
    { 0, Byte,   element,     VoiceElementParam8::ElementAssign},
    { 1, Byte,   element,     VoiceElementParam8::WaveSelect},
    { 3, Byte,   element,     VoiceElementParam8::ReceiveNoteOff},
    { 4, Byte,   element,     VoiceElementParam8::KeyAssignMode},
    { 5, Byte,   element,     VoiceElementParam8::AlternateGroup},
    { 6, Split7, elementWave, VoiceElementParam16::WaveNumber},
    { 8, Byte,   element,     VoiceElementParam8::Pan},
    { 9, Byte,   element,     VoiceElementParam8::RandomPanDepth},
    {10, Byte,   element,     VoiceElementParam8::AlternatePanDepth},
    {11, Byte,   element,     VoiceElementParam8::ReverbSendLevel},
    {12, Byte,   element,     VoiceElementParam8::ChorusSendLevel},
    {14, Byte,   element,     VoiceElementParam8::InsertionEffectSwitch},
    {15, Byte,   element,     VoiceElementParam8::OutputSelect},
    {16, Byte,   element,     VoiceElementParam8::ElementLevel},
    {17, Byte,   element,     VoiceElementParam8::LevelVelocitySensitivity},
    {19, Byte,   element,     VoiceElementParam8::AegAttackTime},
    {20, Byte,   element,     VoiceElementParam8::AegDecay1Time},
    {21, Byte,   element,     VoiceElementParam8::AegDecay2Time},
    {25, Byte,   element,     VoiceElementParam8::AegDecay1Level},
    {28, Byte,   element,     VoiceElementParam8::CoarseTune},
    {29, Byte,   element,     VoiceElementParam8::FineTune},
    {30, Byte,   element,     VoiceElementParam8::PitchVelocitySensitivity},
    {32, Split7, element,     VoiceElementParam8::FilterCutoffFrequency},
    {34, Byte,   element,     VoiceElementParam8::FilterCutoffVelocitySensitivity},
    {35, Byte,   element,     VoiceElementParam8::FilterResonance},
    {37, Split7, element,     VoiceElementParam8::HpfCutoffFrequency},
    {39, Byte,   element,     VoiceElementParam8::EqType},
    {40, Byte,   element,     VoiceElementParam8::EqResonance},
    {41, Split7, element,     VoiceElementParam8::Eq1Frequency},
    {43, Byte,   element,     VoiceElementParam8::Eq1Gain},
    {44, Split7, element,     VoiceElementParam8::Eq2Frequency},
    {46, Byte,   element,     VoiceElementParam8::Eq2Gain},
});

// Both insertions have the plain effect layout and differ only in their target list. How they are
// connected isn't stored here but in the common block, at 78 for a normal voice and at 70 for a
// drum voice.
inline constexpr auto insertionA = effect(ParameterList::VoiceInsertionA);
inline constexpr auto insertionB = effect(ParameterList::VoiceInsertionB);
// Unlike the insertions, the vocoder passes a second argument to effect. Dropping the 32 would
// give it the same layout as theirs.
inline constexpr auto vocoder = effect(ParameterList::VoiceVocoder, 32);

// Of multis and performances, too.
inline constexpr auto reverb = joined(effect(ParameterList::ReverbUnit), std::to_array<BlockField>({
    {35, Byte, reverbWay, ReverbParam8::Return},
    {36, Byte, reverbWay, ReverbParam8::Pan},
}));
// Like the reverb, the chorus has its return at 35 and its pan at 36, behind the fields of the
// effect unit, and it adds a send to the reverb at 37. These rows go to the Chorus list and the
// unit's fields to ChorusUnit, so one block updates two lists. If the shared effect layout ever
// grew to offset 35, it would collide with the rows here.
inline constexpr auto chorus = joined(effect(ParameterList::ChorusUnit), std::to_array<BlockField>({
    {35, Byte, chorusWay, ChorusParam8::Return},
    {36, Byte, chorusWay, ChorusParam8::Pan},
    {37, Byte, chorusWay, ChorusParam8::SendToReverb},
}));

} // namespace CMA::layout::voice
// clang-format on
