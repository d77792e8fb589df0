/*
 * Builds the field tables that several layouts share, and joins tables into longer ones. The
 * builders take the parameter list to fill, or the offset to start from, so one description serves
 * several places. All of them are consteval: they run only during compilation and leave finished
 * arrays. A field with a count describes a run of consecutive parameters, which is how a few rows
 * cover a whole effect or equaliser.
 */
#pragma once

#include "cma/tables/elements.h"
#include "cma/tables/parameterblocks.h"

#include <algorithm>
#include <array>

// clang-format off
// What several blocks have in common.
namespace CMA::layout {

// One layout of several.
template <std::size_t... N>
consteval auto joined(const std::array<BlockField, N>&... fields) {
    // The size is the sum of the sizes passed in, so the copies below fill the array exactly. At
    // least one array is required, as a sum over an empty pack does not compile.
    std::array<BlockField, (N + ...)> all{};
    // Marks where the next array goes. Each copy returns the end of what it wrote, and the comma
    // fold runs from left to right, so rows keep the order of the arguments. Nothing is sorted,
    // and duplicates stay.
    auto next = all.begin();
    ((next = std::ranges::copy(fields, next).out), ...);
    return all;
}

// An effect unit: 35 bytes, or 67 for one with 32 parameters. Its type travels as a whole.
consteval std::array<BlockField, 4> effect(ParameterList unit, std::uint8_t parameters = 16) {
    using namespace EffectParam16;
    // Both type rows start at byte 0 because they are the high and low part of one two-byte value;
    // only the high row is marked as not sent. The parameters take two bytes each from byte 3 on:
    // 3 + 16 * 2 = 35, or 3 + 32 * 2 = 67.
    return {{
        { 0, HighOf2, unit, TypeMsb, 1, Travels::NotSent},
        { 0, LowOf2,  unit, TypeLsb},
        { 2, Byte,    unit, TemplateNumber},
        { 3, Split7,  unit, Parameter1, parameters},
    }};
}

// The master effect: 36 bytes.
consteval std::array<BlockField, 5> masterEffect(ParameterList unit, ParameterList way) {
    // The switch sits at 35, directly behind the 35 bytes of an effect with 16 parameters. With
    // another count this offset would have to move too.
    return joined(effect(unit), std::array{BlockField{35, Byte, way, MasterEffectParam8::OnOff}});
}

// The arpeggio of a part, or of a voice: 60 bytes from the first on.
consteval std::array<BlockField, 38> arpeggioPart(std::uint8_t first) {
    using enum ParameterList;
    // The sum is an int, and the cast brings it back to a byte. It would wrap silently above 255,
    // so first may be at most 197 for the last row, at(58).
    const auto at = [=](int byte) { return static_cast<std::uint8_t>(first + byte); };
    // Bytes 16 to 19 have no row. The five types at the end come from ArpeggioPartParam16 and go
    // to a list of their own; the last one covers bytes 58 and 59, which makes up the 60.
    return {{
        {at( 0), Byte,   ArpeggioPart,      ArpeggioPartParam8::Loop},
        {at( 1), Byte,   ArpeggioPart,      ArpeggioPartParam8::Hold},
        {at( 2), Byte,   ArpeggioPart,      ArpeggioPartParam8::UnitMultiply},
        {at( 3), Byte,   ArpeggioPart,      ArpeggioPartParam8::NoteLimitLow},
        {at( 4), Byte,   ArpeggioPart,      ArpeggioPartParam8::NoteLimitHigh},
        {at( 5), Byte,   ArpeggioPart,      ArpeggioPartParam8::VelocityLimitLow},
        {at( 6), Byte,   ArpeggioPart,      ArpeggioPartParam8::VelocityLimitHigh},
        {at( 7), Byte,   ArpeggioPart,      ArpeggioPartParam8::KeyMode},
        {at( 8), Byte,   ArpeggioPart,      ArpeggioPartParam8::VelocityMode},
        {at( 9), Byte,   ArpeggioPart,      ArpeggioPartParam8::ChangeTiming},
        {at(10), Byte,   ArpeggioPart,      ArpeggioPartParam8::QuantizeValue},
        {at(11), Byte,   ArpeggioPart,      ArpeggioPartParam8::QuantizeStrength},
        {at(12), Split7, ArpeggioPart,      ArpeggioPartParam8::VelocityRate},
        {at(14), Split7, ArpeggioPart,      ArpeggioPartParam8::GateTimeRate},
        {at(20), Split7, ArpeggioPart,      ArpeggioPartParam8::Swing},
        {at(22), Byte,   ArpeggioPart,      ArpeggioPartParam8::AccentVelocityThreshold},
        {at(23), Byte,   ArpeggioPart,      ArpeggioPartParam8::AccentStartQuantize},
        {at(24), Byte,   ArpeggioPart,      ArpeggioPartParam8::OctaveRange},
        {at(25), Byte,   ArpeggioPart,      ArpeggioPartParam8::OutputOctaveShift},
        {at(26), Byte,   ArpeggioPart,      ArpeggioPartParam8::TriggerMode},
        {at(27), Byte,   ArpeggioPart,      ArpeggioPartParam8::RandomSfx},
        {at(28), Byte,   ArpeggioPart,      ArpeggioPartParam8::RandomSfxKeyonControl},
        {at(29), Byte,   ArpeggioPart,      ArpeggioPartParam8::RandomSfxVelocityOffset},
        {at(30), Split7, ArpeggioPart,      ArpeggioPartParam8::AssignVelocityRateOffsetSf1},
        {at(32), Split7, ArpeggioPart,      ArpeggioPartParam8::AssignGateTimeRateOffsetSf1},
        {at(34), Split7, ArpeggioPart,      ArpeggioPartParam8::AssignVelocityRateOffsetSf2},
        {at(36), Split7, ArpeggioPart,      ArpeggioPartParam8::AssignGateTimeRateOffsetSf2},
        {at(38), Split7, ArpeggioPart,      ArpeggioPartParam8::AssignVelocityRateOffsetSf3},
        {at(40), Split7, ArpeggioPart,      ArpeggioPartParam8::AssignGateTimeRateOffsetSf3},
        {at(42), Split7, ArpeggioPart,      ArpeggioPartParam8::AssignVelocityRateOffsetSf4},
        {at(44), Split7, ArpeggioPart,      ArpeggioPartParam8::AssignGateTimeRateOffsetSf4},
        {at(46), Split7, ArpeggioPart,      ArpeggioPartParam8::AssignVelocityRateOffsetSf5},
        {at(48), Split7, ArpeggioPart,      ArpeggioPartParam8::AssignGateTimeRateOffsetSf5},
        {at(50), Split7, ArpeggioPartTypes, ArpeggioPartParam16::AssignTypeSf1},
        {at(52), Split7, ArpeggioPartTypes, ArpeggioPartParam16::AssignTypeSf2},
        {at(54), Split7, ArpeggioPartTypes, ArpeggioPartParam16::AssignTypeSf3},
        {at(56), Split7, ArpeggioPartTypes, ArpeggioPartParam16::AssignTypeSf4},
        {at(58), Split7, ArpeggioPartTypes, ArpeggioPartParam16::AssignTypeSf5},
    }};
}

// An audio input: 8 bytes.
consteval std::array<BlockField, 2> audioInput(ParameterList part) {
    // Two runs, since byte 5 belongs to no parameter: five from byte 0 and two from byte 6.
    return {{
        { 0, Byte, part, AudioInputPartParam8::Mode, 5},
        { 6, Byte, part, AudioInputPartParam8::DryLevel, 2},
    }};
}

// The equaliser behind the whole mix: 20 bytes, without the shape of the second band.
consteval std::array<BlockField, 4> masterEq(ParameterList eq) {
    // Each run names its first parameter again after a gap. Bytes 7, 11 and 15 have no row, and
    // one long run would shift the later bands onto the wrong bytes or parameters.
    return {{
        { 0, Byte, eq, MasterEqParam8::EqGain1, 7},
        { 8, Byte, eq, MasterEqParam8::EqGain3, 3},
        {12, Byte, eq, MasterEqParam8::EqGain4, 3},
        {16, Byte, eq, MasterEqParam8::EqGain5, 4},
    }};
}

} // namespace CMA::layout
// clang-format on
