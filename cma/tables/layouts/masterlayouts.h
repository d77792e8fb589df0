/*
 * Describes, as compile-time tables, how the bytes of four blocks map to parameters: the common
 * part and one zone of a master, and the common part and one controller of a remote template. A
 * row gives a byte offset from the start of its block, the form in which the value is packed
 * there, and the parameter list and parameter it belongs to. The two nested namespaces let both
 * halves use a short name such as common for different lists.
 */
#pragma once

#include "cma/tables/elements.h"
#include "cma/tables/layouts/sharedlayouts.h"

// clang-format off
// A master program and a template for remote control.
namespace CMA::layout {

namespace master {
inline constexpr auto name   = ParameterList::MasterName;
inline constexpr auto common = ParameterList::MasterCommon;
inline constexpr auto zone   = ParameterList::MasterZone;

// The name fills bytes 0 to 19, and the next row starts at 25, so the bytes between belong to no
// parameter here. Byte 30 holds two values: 0x21 gives 1 for the knobs from the low nibble and 2
// for the sliders from the high one.
inline constexpr auto commons = std::to_array<BlockField>({
    { 0, text(20),   name},
    {25, Byte,       common, MasterCommonParam8::ModeChange},
    {26, Byte,       common, MasterCommonParam8::BankMsb},
    {27, Byte,       common, MasterCommonParam8::BankLsb},
    {28, Byte,       common, MasterCommonParam8::ProgramNumber},
    {29, Byte,       common, MasterCommonParam8::ZoneOnOff},
    {30, LowNibble,  common, MasterCommonParam8::KnobFunctionSelect},
    {30, HighNibble, common, MasterCommonParam8::SliderFunctionSelect},
    {31, Byte,       common, MasterCommonParam8::KnobSliderZoneOnOff},
});

// Rows may share a byte as long as their bits stay apart. Byte 0 carries the channel in its low
// four bits and a switch in each of bits 4 and 5, so 0x35 means channel value 5 with both switches
// on. Byte 5 has no row. TransmitBc spells out its count of 1 because the Travels value comes
// after it.
inline constexpr auto zones = std::to_array<BlockField>({
    { 0, LowNibble, zone, MasterZoneParam8::TransmitChannel},
    { 0, bit(4),    zone, MasterZoneParam8::MidiSwitch},
    { 0, bit(5),    zone, MasterZoneParam8::TgSwitch},
    { 1, Byte,      zone, MasterZoneParam8::TransposeOctave},
    { 2, Byte,      zone, MasterZoneParam8::TransposeSemitone},
    { 3, Byte,      zone, MasterZoneParam8::NoteLimitLow},
    { 4, Byte,      zone, MasterZoneParam8::NoteLimitHigh},
    { 6, Byte,      zone, MasterZoneParam8::MidiVolume},
    { 7, Byte,      zone, MasterZoneParam8::MidiPan},
    { 8, Byte,      zone, MasterZoneParam8::MidiBankMsb},
    { 9, Byte,      zone, MasterZoneParam8::MidiBankLsb},
    {10, Byte,      zone, MasterZoneParam8::MidiProgramNumber},
    {11, bit(0),    zone, MasterZoneParam8::TransmitBankSelectForTg},
    {11, bit(1),    zone, MasterZoneParam8::TransmitProgramChangeForTg},
    {11, bit(2),    zone, MasterZoneParam8::TransmitRb},
    {11, bit(3),    zone, MasterZoneParam8::TransmitBankSelectForMidi},
    {11, bit(4),    zone, MasterZoneParam8::TransmitProgramChangeForMidi},
    {12, bit(0),    zone, MasterZoneParam8::TransmitVolumeExpression},
    {12, bit(1),    zone, MasterZoneParam8::TransmitPan},
    {12, bit(2),    zone, MasterZoneParam8::TransmitSustain},
    {12, bit(3),    zone, MasterZoneParam8::TransmitAssignableSwitch1},
    {12, bit(4),    zone, MasterZoneParam8::TransmitAssignableSwitch2},
    {12, bit(5),    zone, MasterZoneParam8::TransmitAt},
    {12, bit(6),    zone, MasterZoneParam8::TransmitPb},
    {13, bit(0),    zone, MasterZoneParam8::TransmitFc2},
    {13, bit(1),    zone, MasterZoneParam8::TransmitFs},
    {13, bit(2),    zone, MasterZoneParam8::TransmitFc1},
    {13, bit(3),    zone, MasterZoneParam8::TransmitBc, 1, Travels::InChanges},
    {13, bit(4),    zone, MasterZoneParam8::TransmitMw},
    {13, bit(5),    zone, MasterZoneParam8::TransmitAssignableSlider},
    {13, bit(6),    zone, MasterZoneParam8::TransmitAssignableKnob},
    {14, Byte,      zone, MasterZoneParam8::ControlSliderControlNumber},
    {15, Byte,      zone, MasterZoneParam8::ControlKnobControlNumber},
});
} // namespace master

namespace remote {
inline constexpr auto templateName  = ParameterList::RemoteTemplateName;
inline constexpr auto vstiName      = ParameterList::RemoteVstiName;
inline constexpr auto common        = ParameterList::RemoteCommon;
inline constexpr auto parameterId   = ParameterList::RemoteControllerId;
inline constexpr auto parameterName = ParameterList::RemoteControllerName;
inline constexpr auto controller    = ParameterList::RemoteController;

// The two texts lie end to end, 13 bytes and then 12, which puts the first single byte at 25.
// Changing a text length means moving the rows after it.
inline constexpr auto commons = std::to_array<BlockField>({
    { 0, text(13), templateName},
    {13, text(12), vstiName},
    {25, Byte,     common,      RemoteCommonParam8::KnobSliderOutSelect},
    {26, Byte,     common,      RemoteCommonParam8::SliderRemotePolarity},
});

// Offsets count from the start of one controller, not of the template: 9 and 15 bytes of text,
// then two single bytes at 24 and 25.
inline constexpr auto controllers = std::to_array<BlockField>({
    { 0, text(9),  parameterId},
    { 9, text(15), parameterName},
    {24, Byte,     controller,  RemoteControllerParam8::ControlChangeNumber},
    {25, Byte,     controller,  RemoteControllerParam8::ParameterDisplayType},
});
} // namespace remote

} // namespace CMA::layout
// clang-format on
