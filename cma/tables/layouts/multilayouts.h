/*
 * Maps the bytes of multi and performance blocks to parameters, for the common part, the arpeggio,
 * the parts and the effects. Multi and performance have separate common tables but build their
 * part tables from the same two runs of rows, so a change to a run reaches both. Layouts that
 * recur elsewhere come from the shared builders, which are given the parameter list to fill.
 * Everything is computed at compile time, and the offsets in a table count from the start of its
 * own block.
 */
#pragma once

#include "cma/tables/elements.h"
#include "cma/tables/layouts/sharedlayouts.h"

// clang-format off
// A multi, and a performance, which is a multi of four parts.
namespace CMA::layout::multi {

// Short names keep the rows below readable. A parameter number has meaning only together with its
// list, so a row must pair each enum with the list it belongs to, such as partEq with
// MultiPartEqParam8.
inline constexpr auto name       = ParameterList::MultiName;
inline constexpr auto common     = ParameterList::MultiCommon;
inline constexpr auto insertions = ParameterList::InsertionSwitches;
inline constexpr auto voice      = ParameterList::PartVoice;
inline constexpr auto part       = ParameterList::Part;
inline constexpr auto partEq     = ParameterList::PartEq;
inline constexpr auto arpCommon  = ParameterList::Arpeggio;
inline constexpr auto arpTempo   = ParameterList::ArpeggioTempo;
inline constexpr auto arpPart    = ParameterList::ArpeggioPart;

// Sparse on purpose of the block, not of the table: the rows keep their true offsets, and the
// gaps, such as bytes 31 to 62, have no parameter here. Apart from the name, these rows appear
// with the same offsets and parameters in performanceCommon, so a change to one usually concerns
// both.
inline constexpr auto multiCommon = std::to_array<BlockField>({
    { 0, text(20),   name},
    {30, LowNibble,  common,     MultiCommonParam8::KnobFunctionSelect},
    {30, HighNibble, common,     MultiCommonParam8::SliderFunctionSelect},
    {63, Byte,       common,     MultiCommonParam8::AssignableSwitch1Mode},
    {64, Byte,       common,     MultiCommonParam8::AssignableSwitch2Mode},
    {76, Byte,       common,     MultiCommonParam8::AnalogInsertionConnectType},
    {77, Split28,    insertions},
});

// Unlike in multiCommon, the name is marked as not sent; its parameter 0 and count 1 are written
// out only so that the Travels value can follow. The EQ frequencies take a single byte here, while
// those of a part take two.
inline constexpr auto performanceCommon = std::to_array<BlockField>({
    { 0, text(20),   name, 0, 1, Travels::NotSent},
    {24, Byte,       common,     MultiCommonParam8::PerformanceCategoryMain},
    {25, Byte,       common,     MultiCommonParam8::PerformanceCategorySub},
    {30, LowNibble,  common,     MultiCommonParam8::KnobFunctionSelect},
    {30, HighNibble, common,     MultiCommonParam8::SliderFunctionSelect},
    {31, Byte,       common,     MultiCommonParam8::Pan},
    {33, Byte,       common,     MultiCommonParam8::AegAttackTime},
    {34, Byte,       common,     MultiCommonParam8::AegDecayTime},
    {35, Byte,       common,     MultiCommonParam8::AegSustainLevel},
    {36, Byte,       common,     MultiCommonParam8::AegReleaseTime},
    {37, Byte,       common,     MultiCommonParam8::FegAttackTime},
    {38, Byte,       common,     MultiCommonParam8::FegDecayTime},
    {40, Byte,       common,     MultiCommonParam8::FegReleaseTime},
    {41, Byte,       common,     MultiCommonParam8::FegDepth},
    {42, Byte,       common,     MultiCommonParam8::CutoffFrequency},
    {43, Byte,       common,     MultiCommonParam8::Resonance},
    {46, Byte,       common,     MultiCommonParam8::EqLowFrequency},
    {47, Byte,       common,     MultiCommonParam8::EqLowGain},
    {49, Byte,       common,     MultiCommonParam8::EqMidFrequency},
    {50, Byte,       common,     MultiCommonParam8::EqMidGain},
    {51, Byte,       common,     MultiCommonParam8::EqMidResonance},
    {53, Byte,       common,     MultiCommonParam8::EqHighFrequency},
    {54, Byte,       common,     MultiCommonParam8::EqHighGain},
    {56, Byte,       common,     MultiCommonParam8::Volume},
    {57, Byte,       common,     MultiCommonParam8::PortamentoTime},
    {58, Byte,       common,     MultiCommonParam8::PortamentoSwitch},
    {59, Byte,       common,     MultiCommonParam8::ReverbSend},
    {60, Byte,       common,     MultiCommonParam8::ChorusSend},
    {63, Byte,       common,     MultiCommonParam8::AssignableSwitch1Mode},
    {64, Byte,       common,     MultiCommonParam8::AssignableSwitch2Mode},
    {66, Byte,       common,     MultiCommonParam8::SplitPoint},
    {67, Byte,       common,     MultiCommonParam8::SplitSwitch},
    {76, Byte,       common,     MultiCommonParam8::AnalogInsertionConnectType},
    {77, Split28,    insertions},
});

// A Split7 value takes two bytes, which is why the offsets step by two from 5 on and the last
// value ends at byte 12. The tempo is the one row from ArpeggioCommonParam16 and therefore goes to
// the list arpTempo instead of arpCommon.
inline constexpr auto arpeggio = std::to_array<BlockField>({
    { 0, Byte,   arpCommon, ArpeggioCommonParam8::Index},
    { 1, Split7, arpTempo,  ArpeggioCommonParam16::Tempo},
    { 3, Byte,   arpCommon, ArpeggioCommonParam8::Switch},
    { 4, Byte,   arpCommon, ArpeggioCommonParam8::SynchroQuantizeValue},
    { 5, Split7, arpCommon, ArpeggioCommonParam8::QuantizeStrengthOffset},
    { 7, Split7, arpCommon, ArpeggioCommonParam8::GateTimeRateOffset},
    { 9, Split7, arpCommon, ArpeggioCommonParam8::VelocityRateOffset},
    {11, Split7, arpCommon, ArpeggioCommonParam8::SwingOffset},
});

// The first half of a part, bytes 1 to 29. It starts at 1 because byte 0 has a parameter only in a
// performance. Bank and program go to the list voice, the rest to part. Detune is split over bytes
// 17 and 18, so the next row is at 19.
inline constexpr auto partPlaying = std::to_array<BlockField>({
    { 1, Byte,   voice, MultiPartVoice::BankSelectMsb},
    { 2, Byte,   voice, MultiPartVoice::BankSelectLsb},
    { 3, Byte,   voice, MultiPartVoice::ProgramNumber},
    { 4, Byte,   part,  MultiPartParam8::ReceiveChannel},
    { 5, Byte,   part,  MultiPartParam8::PartMode},
    { 6, Byte,   part,  MultiPartParam8::VelocityLimitLow},
    { 7, Byte,   part,  MultiPartParam8::VelocityLimitHigh},
    { 8, Byte,   part,  MultiPartParam8::NoteLimitLow},
    { 9, Byte,   part,  MultiPartParam8::NoteLimitHigh},
    {10, Byte,   part,  MultiPartParam8::PitchBendRangeUpper},
    {11, Byte,   part,  MultiPartParam8::PitchBendRangeLower},
    {12, Byte,   part,  MultiPartParam8::VelocitySenseDepth},
    {13, Byte,   part,  MultiPartParam8::VelocitySenseOffset},
    {14, Byte,   part,  MultiPartParam8::Volume},
    {15, Byte,   part,  MultiPartParam8::Pan},
    {17, Split4, part,  MultiPartParam8::Detune},
    {19, Byte,   part,  MultiPartParam8::ReverbSend},
    {20, Byte,   part,  MultiPartParam8::ChorusSend},
    {22, Byte,   part,  MultiPartParam8::DryLevel},
    {23, Byte,   part,  MultiPartParam8::NoteShift},
    {25, Byte,   part,  MultiPartParam8::VoiceToArpTypeSwitch},
    {26, Byte,   part,  MultiPartParam8::ArpTypeToVoiceSwitch},
    {27, Byte,   part,  MultiPartParam8::PortamentoSwitch},
    {28, Byte,   part,  MultiPartParam8::PortamentoTime},
    {29, Byte,   part,  MultiPartParam8::PortamentoMode},
});

// The second half of a part, from byte 31 on; byte 30 is left to the performance. Bytes 32 to 34
// pack the receive switches one to a bit, and bits without a row, such as bit 4 of byte 33, stand
// for no parameter. Each EQ frequency takes two bytes: the low one lies at 49 and 50, and its gain
// follows at 51.
inline constexpr auto partSound = std::to_array<BlockField>({
    {31, Byte,   part,   MultiPartParam8::OutputSelect},
    {32, bit(2), part,   MultiPartParam8::ReceiveControlChange},
    {32, bit(3), part,   MultiPartParam8::ReceiveBankSelect},
    {32, bit(4), part,   MultiPartParam8::ReceiveProgramChange},
    {32, bit(5), part,   MultiPartParam8::ReceiveAt},
    {32, bit(6), part,   MultiPartParam8::ReceivePb},
    {33, bit(0), part,   MultiPartParam8::ReceiveVolumeExpression},
    {33, bit(1), part,   MultiPartParam8::ReceivePan},
    {33, bit(2), part,   MultiPartParam8::ReceiveSustainSostenuto},
    {33, bit(3), part,   MultiPartParam8::ReceiveMw},
    {33, bit(5), part,   MultiPartParam8::ReceiveFc1},
    {33, bit(6), part,   MultiPartParam8::ReceiveFc2},
    {34, bit(0), part,   MultiPartParam8::ReceiveFs},
    {34, bit(1), part,   MultiPartParam8::ReceiveBc},
    {34, bit(2), part,   MultiPartParam8::ReceiveRb},
    {34, bit(3), part,   MultiPartParam8::ReceiveAssignableKnob1},
    {34, bit(4), part,   MultiPartParam8::ReceiveAssignableKnob2},
    {34, bit(5), part,   MultiPartParam8::ReceiveAssignableSwitch1},
    {34, bit(6), part,   MultiPartParam8::ReceiveAssignableSwitch2},
    {35, Byte,   part,   MultiPartParam8::VoicePanOnOff},
    {36, Byte,   part,   MultiPartParam8::AegAttackTime},
    {37, Byte,   part,   MultiPartParam8::AegDecayTime},
    {38, Byte,   part,   MultiPartParam8::AegSustainLevel},
    {39, Byte,   part,   MultiPartParam8::AegReleaseTime},
    {40, Byte,   part,   MultiPartParam8::FegAttackTime},
    {41, Byte,   part,   MultiPartParam8::FegDecayTime},
    {42, Byte,   part,   MultiPartParam8::FegSustainLevel},
    {43, Byte,   part,   MultiPartParam8::FegReleaseTime},
    {44, Byte,   part,   MultiPartParam8::FegDepth},
    {46, Byte,   part,   MultiPartParam8::FilterCutoffFrequency},
    {47, Byte,   part,   MultiPartParam8::FilterResonanceWidth},
    {49, Split7, partEq, MultiPartEqParam8::EqLowFrequency},
    {51, Byte,   partEq, MultiPartEqParam8::EqLowGain},
    {53, Split7, partEq, MultiPartEqParam8::EqMidFrequency},
    {55, Byte,   partEq, MultiPartEqParam8::EqMidGain},
    {56, Byte,   partEq, MultiPartEqParam8::EqMidResonance},
    {57, Split7, partEq, MultiPartEqParam8::EqHighFrequency},
    {59, Byte,   partEq, MultiPartEqParam8::EqHighGain},
    {61, Byte,   part,   MultiPartParam8::AssignableKnob1Value},
    {62, Byte,   part,   MultiPartParam8::AssignableKnob2Value},
});

// Joins 25 and 40 rows into 65. Bytes 0 and 30 stay without a row in a multi.
inline constexpr auto multiPart = joined(partPlaying, partSound);
// The same 65 rows with two more, the part switch at byte 0 and SplitHiLo at byte 30. They are put
// in where their offsets fall, which keeps the 67 rows in ascending order, since joining does not
// sort.
inline constexpr auto performancePart = joined(
    std::to_array<BlockField>({{ 0, Byte, part, MultiPartParam8::PartSwitch}}), partPlaying,
    std::to_array<BlockField>({{30, Byte, part, MultiPartParam8::SplitHiLo}}), partSound);

// Four rows of its own, then the 38 shared ones moved up by 6: the loop lands on byte 6 and the
// last type on bytes 64 and 65. Bytes 4 and 5 have no row. Both halves fill the same list, as
// arpPart is ParameterList::ArpeggioPart.
inline constexpr auto partArpeggio = joined(std::to_array<BlockField>({
    { 0, Byte, arpPart, ArpeggioPartParam8::Switch},
    { 1, Byte, arpPart, ArpeggioPartParam8::MidiOutSwitch},
    { 2, Byte, arpPart, ArpeggioPartParam8::MidiOutChannel},
    { 3, Byte, arpPart, ArpeggioPartParam8::NoteMute},
}), arpeggioPart(6));

// Both insertions have the default 16 parameters and thus 35 bytes; they differ only in the list
// they fill.
inline constexpr auto insertionA = effect(ParameterList::AdInsertionA);
inline constexpr auto insertionB = effect(ParameterList::AdInsertionB);
// Needs two lists, one for the effect itself and one for the on/off byte behind it.
inline constexpr auto masterUnit = masterEffect(ParameterList::MasterEffectUnit, ParameterList::MasterEffect);
inline constexpr auto eq = masterEq(ParameterList::MasterEq);
inline constexpr auto audioInputs = audioInput(ParameterList::AudioInput);

} // namespace CMA::layout::multi
// clang-format on
