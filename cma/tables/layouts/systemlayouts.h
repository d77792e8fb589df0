/*
 * Maps byte offsets inside the system's data blocks to the parameters they carry, as tables built
 * at compile time. A row gives the offset, how the value is packed, the list that holds it and its
 * index in that list; a row may end with a count for a run of equal fields. Offsets start again at
 * 0 in the tables written out here, since each describes a block of its own. The effect, equaliser
 * and audio input blocks come from shared helpers, which get only the target lists.
 */
#pragma once

#include "cma/tables/elements.h"
#include "cma/tables/layouts/sharedlayouts.h"

// clang-format off
// The system, with the effects and the audio input of voice mode.
namespace CMA::layout::system {

// Inside this namespace the plain word system now means this list, not the namespace. The aliases
// keep the rows short, but a row must still pair a list with the constants made for it, because
// the same index means something else in another list.
inline constexpr auto system     = ParameterList::System;
// Master tune has a list apart from the other common parameters because it is indexed by
// SystemParam16, though both kinds share one block.
inline constexpr auto masterTune = ParameterList::MasterTune;
inline constexpr auto tuning     = ParameterList::MicroTuning;
inline constexpr auto tuningName = ParameterList::MicroTuningName;
inline constexpr auto setupName  = ParameterList::QuickSetupName;
inline constexpr auto quickSetup = ParameterList::QuickSetup;
inline constexpr auto sequencer  = ParameterList::Sequencer;
inline constexpr auto remote     = ParameterList::SystemRemote;

// Offsets are explicit, so bytes without a row, such as 12, 15 and 16, are simply skipped and
// later rows don't shift. Master tune takes four bytes with a nibble in each, offsets 2 to 5,
// which gives 16 bits and puts the next field at 6. The three panel locks share byte 26, one bit
// each: a byte of 5 has bits 0 and 2 set, so the "all" and "numbers" locks are on and the
// transpose lock is off.
inline constexpr auto common = std::to_array<BlockField>({
    { 0, Byte,        system,     SystemParam8::MasterVolume},
    { 1, Byte,        system,     SystemParam8::MasterNoteShift},
    { 2, FourNibbles, masterTune, SystemParam16::MasterTune},
    { 6, Byte,        system,     SystemParam8::ControllerReset},
    { 7, Byte,        system,     SystemParam8::MasterTranspose},
    { 8, Byte,        system,     SystemParam8::MasterOctaveShift},
    { 9, Byte,        system,     SystemParam8::LocalSwitch},
    {10, Byte,        system,     SystemParam8::BasicReceiveChannel},
    {11, Byte,        system,     SystemParam8::BasicTransmitChannel},
    {13, Byte,        system,     SystemParam8::StereoOutputGain},
    {14, Byte,        system,     SystemParam8::AssignOutputGain},
    {17, Byte,        system,     SystemParam8::KeyboardVelocityCurve},
    {18, Byte,        system,     SystemParam8::KeyboardFixedVelocity},
    {20, Byte,        system,     SystemParam8::ReceiveTransmitBankSelect},
    {21, Byte,        system,     SystemParam8::ReceiveTransmitProgramChange},
    {24, Byte,        system,     SystemParam8::MidiInOut},
    {25, Byte,        system,     SystemParam8::SliderMode},
    {26, bit(0),      system,     SystemParam8::PanelLockSectionAll},
    {26, bit(1),      system,     SystemParam8::PanelLockSectionTranspose},
    {26, bit(2),      system,     SystemParam8::PanelLockSectionNumbers},
    {27, Byte,        system,     SystemParam8::KnobSelectDisplaySwitch},
    {28, Byte,        system,     SystemParam8::KnobSliderDisplayTime},
    {29, Byte,        system,     SystemParam8::AutoLoadSwitch},
    {30, Byte,        system,     SystemParam8::PowerOnMode},
    {31, Byte,        system,     SystemParam8::BulkInterval},
    {32, Byte,        system,     SystemParam8::BankPartWrapAround},
    {35, Byte,        system,     SystemParam8::AnalogInsertionConnectType},
    {40, Byte,        system,     SystemParam8::ArpMidiOutSwitch},
    {41, Byte,        system,     SystemParam8::ArpMidiOutChannel},
    {42, Byte,        system,     SystemParam8::RbControlNumber},
    {43, Byte,        system,     SystemParam8::FsAssign},
    {44, Byte,        system,     SystemParam8::Assign1ControlNumber},
    {45, Byte,        system,     SystemParam8::Assign2ControlNumber},
    {46, Byte,        system,     SystemParam8::BcControlNumber},
    {47, Byte,        system,     SystemParam8::Fc1ControlNumber},
    {48, Byte,        system,     SystemParam8::Fc2ControlNumber},
    {49, Byte,        system,     SystemParam8::AssignableSwitch1Assign},
    {50, Byte,        system,     SystemParam8::AssignableSwitch2Assign},
    {51, Byte,        system,     SystemParam8::FootSwitchSustainPedalSelect},
    {52, Byte,        system,     SystemParam8::PerformanceCreatorLayerType},
    {53, Byte,        system,     SystemParam8::PerformanceCreatorLayerVoiceBank},
    {55, Byte,        system,     SystemParam8::PerformanceCreatorLayerVoiceProgram},
    {56, Byte,        system,     SystemParam8::PerformanceCreatorSplitType},
    {57, Byte,        system,     SystemParam8::PerformanceCreatorSplitVoiceBank},
    {59, Byte,        system,     SystemParam8::PerformanceCreatorSplitVoiceProgram},
    {60, Byte,        system,     SystemParam8::PerformanceCreatorSplitHiLo},
    {61, Byte,        system,     SystemParam8::PerformanceCreatorDrumType},
    {62, Byte,        system,     SystemParam8::PerformanceCreatorDrumVoiceBank},
    {64, Byte,        system,     SystemParam8::PerformanceCreatorDrumVoiceProgram},
});

// The name fills bytes 0 to 7, so the switches start at 8; a longer text would run into them. A
// quick setup holds its own copies of settings that also exist elsewhere: its local switch is a
// different parameter from the one at offset 9 of the common block, and its MIDI sync differs from
// the sequencer's.
inline constexpr auto quickSetups = std::to_array<BlockField>({
    { 0, text(8), setupName},
    { 8, Byte,    quickSetup, SystemQuickSetupParam8::LocalSwitch},
    { 9, Byte,    quickSetup, SystemQuickSetupParam8::MidiSync},
    {10, Byte,    quickSetup, SystemQuickSetupParam8::MidiClockOut},
    {11, Byte,    quickSetup, SystemQuickSetupParam8::ArpMidiOutSwitch},
});

// Nothing is described between offsets 3 and 11, and the jump must stay, as MIDI sync is found by
// its offset and not by its place in the table.
inline constexpr auto sequencers = std::to_array<BlockField>({
    { 0, Byte, sequencer, SequencerParam8::ClickSwitch},
    { 1, Byte, sequencer, SequencerParam8::ClickOutputSelect},
    { 2, Byte, sequencer, SequencerParam8::ClickVolume},
    { 3, Byte, sequencer, SequencerParam8::ClickType},
    {11, Byte, sequencer, SequencerParam8::MidiSync},
    {12, Byte, sequencer, SequencerParam8::MidiClockOut},
    {13, Byte, sequencer, SequencerParam8::SequencerControl},
});

// The count of 5 makes one row stand for five single bytes, offsets 0 to 4, with DawSelect as the
// first parameter.
inline constexpr BlockField remotes[]     = {{ 0, Byte,     remote, SystemRemoteParam8::DawSelect, 5}};
// Twelve keys at two bytes each fill offsets 0 to 23, starting with C. Key number k, counted from
// 0, sits at 2 * k, so the fifth key is at 8.
inline constexpr BlockField tunings[]     = {{ 0, Split7,   tuning, SystemMicroTuningParam8::KeyC, 12}};
inline constexpr BlockField tuningNames[] = {{ 0, text(20), tuningName}};

inline constexpr auto insertionA = effect(ParameterList::SystemAdInsertionA);
inline constexpr auto insertionB = effect(ParameterList::SystemAdInsertionB);
// The master effect needs two lists, one for the effect unit and one for the settings around it,
// where an insertion gets by with one.
inline constexpr auto masterUnit = masterEffect(ParameterList::SystemMasterEffectUnit, ParameterList::SystemMasterEffect);
inline constexpr auto eq = masterEq(ParameterList::SystemMasterEq);
inline constexpr auto audioInputs = audioInput(ParameterList::SystemAudioInput);

} // namespace CMA::layout::system
// clang-format on
