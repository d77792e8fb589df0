/*
 * Describes which bits of a shared data byte belong to which parameter, and converts between such
 * a byte and the single values. To send, findPacked tells whether a parameter shares its byte, and
 * packedByte collects the values of all rows with that byte; on arrival, valueIn takes each value
 * out again. The tables are constants sorted by parameter index, which the lookup relies on. The
 * assertions at the end compare them with the address tables while compiling, so a change to
 * either side that breaks the match stops the build.
 */
#pragma once

#include "cma/tables/elements.h"
#include "cma/tables/sysexaddresses.h"

#include <algorithm>
#include <span>

// Small parameters share data bytes. Whichever of them changes, the byte is sent with all, and one that
// arrives brings them all.
namespace CMA {

// Where a value stands: in the byte with this low address, from a bit on.
struct PackedParameter {
    // The position of the parameter in its address table, which is what arePacked compares it
    // with.
    std::uint16_t index;
    // Has to equal the low part of the parameter's address, as arePacked demands.
    std::uint8_t byte;
    // The lowest bit of the value, 0 being the least significant. Bit plus width stays at 7 or
    // below in the tables here, because a data byte of a System Exclusive message has its top bit
    // clear.
    std::uint8_t bit;
    // Switches leave this out and take one bit.
    std::uint8_t width = 1;

    // Shifts the value down and masks off its neighbours. With 0x35 in byte 0x1E, the slider
    // function (bit 4, width 3) is 0x35 >> 4 & 7 = 3 and the knob function (bit 0, width 4) is
    // 0x35 & 15 = 5.
    constexpr std::uint8_t valueIn(std::uint8_t data) const {
        return static_cast<std::uint8_t>(data >> bit & ((1 << width) - 1));
    }
};

// Of one block, in the order of their indices.
using PackedParameters = std::span<const PackedParameter>;

// Null for a parameter with data bytes of its own.
constexpr const PackedParameter* findPacked(PackedParameters packed, std::uint16_t index) {
    // Most lookups can end here without a search. The test reads the first and last row, so the
    // table must not be empty and has to be sorted by index.
    if (index < packed.front().index || index > packed.back().index) return nullptr;
    // An index between the ends may still be missing from the table, so not finding it is an
    // ordinary result.
    const auto found = std::ranges::find(packed, index, &PackedParameter::index);
    // The pointer leads into the caller's table and lasts as long as that does; the tables below
    // last for the whole program.
    return found == packed.end() ? nullptr : &*found;
}

// The byte as it is sent. `valueOf` answers for the index of a parameter.
template <typename Values>
constexpr std::uint8_t packedByte(PackedParameters packed, std::uint8_t byte, Values valueOf) {
    // Rows of other bytes are skipped, and bits without a row stay 0. A knob function of 5 and a
    // slider function of 3 give 5 | 3 << 4 = 0x35 for byte 0x1E. Values are not masked, so each
    // has to fit its width or it would spill into its neighbour. The braces around the call forbid
    // narrowing, so valueOf has to return an unsigned type.
    unsigned data = 0;
    for (const auto& parameter : packed)
        if (parameter.byte == byte) data |= unsigned{valueOf(parameter.index)} << parameter.bit;
    return static_cast<std::uint8_t>(data);
}

// clang-format off
//   parameter                                      byte  bit  width
inline constexpr PackedParameter voiceCommonPacked[] = {
    {VoiceCommonParam8::SliderFunctionSelect,       0x1E,  4,  3},
    {VoiceCommonParam8::KnobFunctionSelect,         0x1E,  0,  4},
};
// Two bytes with one bit for each switch: with only control boxes 1 and 3 on, byte 0x19 is 0x05.
inline constexpr PackedParameter voiceElementPacked[] = {
    {VoiceElementParam8::ControlBox1Sw,   0x19,  0},
    {VoiceElementParam8::ControlBox2Sw,   0x19,  1},
    {VoiceElementParam8::ControlBox3Sw,   0x19,  2},
    {VoiceElementParam8::ControlBox4Sw,   0x19,  3},
    {VoiceElementParam8::ControlBox5Sw,   0x19,  4},
    {VoiceElementParam8::ControlBox6Sw,   0x19,  5},
    {VoiceElementParam8::LfoBox1Sw,          0x1B,  0},
    {VoiceElementParam8::LfoBox2Sw,          0x1B,  1},
    {VoiceElementParam8::LfoBox3Sw,          0x1B,  2},
};
// The bits are those of the voice table, but the rows stand the other way round, because the knob
// function has the lower index here.
inline constexpr PackedParameter multiCommonPacked[] = {
    {MultiCommonParam8::KnobFunctionSelect,         0x1E,  0,  4},
    {MultiCommonParam8::SliderFunctionSelect,       0x1E,  4,  3},
};
// Bits 0 and 1 of byte 0x20 and bit 4 of 0x21 have no row and go out as 0. With everything
// switched on, the three bytes are 0x7C, 0x6F and 0x7F.
inline constexpr PackedParameter multiPartPacked[] = {
    {MultiPartParam8::ReceiveControlChange,         0x20,  2},
    {MultiPartParam8::ReceiveBankSelect,            0x20,  3},
    {MultiPartParam8::ReceiveProgramChange,         0x20,  4},
    {MultiPartParam8::ReceiveAt,                    0x20,  5},
    {MultiPartParam8::ReceivePb,                    0x20,  6},
    {MultiPartParam8::ReceiveVolumeExpression,      0x21,  0},
    {MultiPartParam8::ReceivePan,                   0x21,  1},
    {MultiPartParam8::ReceiveSustainSostenute,      0x21,  2},
    {MultiPartParam8::ReceiveMw,                    0x21,  3},
    {MultiPartParam8::ReceiveFc1,                   0x21,  5},
    {MultiPartParam8::ReceiveFc2,                   0x21,  6},
    {MultiPartParam8::ReceiveFs,                    0x22,  0},
    {MultiPartParam8::ReceiveBc,                    0x22,  1},
    {MultiPartParam8::ReceiveRb,                    0x22,  2},
    {MultiPartParam8::ReceiveAssignableKnob1,       0x22,  3},
    {MultiPartParam8::ReceiveAssignableKnob2,       0x22,  4},
    {MultiPartParam8::ReceiveAssignableSwitch1,     0x22,  5},
    {MultiPartParam8::ReceiveAssignableSwitch2,     0x22,  6},
};
inline constexpr PackedParameter systemPacked[] = {
    {SystemParam8::PanelLockSectionAll,             0x1A,  0},
    {SystemParam8::PanelLockSectionTranspose,       0x1A,  1},
    {SystemParam8::PanelLockSectionNumbers,         0x1A,  2},
};
inline constexpr PackedParameter masterCommonPacked[] = {
    {MasterCommonParam8::KnobFunctionSelect,        0x1E,  0,  4},
    {MasterCommonParam8::SliderFunctionSelect,      0x1E,  4,  3},
};
// Byte 0x00 mixes a number with switches: transmit channel 9 with both switches on is 9 | 0x10 |
// 0x20 = 0x39. In byte 0x0B the bits do not rise from row to row, since the rows follow the index.
inline constexpr PackedParameter masterZonePacked[] = {
    {MasterZoneParam8::TransmitChannel,             0x00,  0,  4},
    {MasterZoneParam8::MidiSwitch,                  0x00,  4},
    {MasterZoneParam8::TgSwitch,                    0x00,  5},
    {MasterZoneParam8::TransmitBankSelectForTg,     0x0B,  0},
    {MasterZoneParam8::TransmitProgramChangeForTg,  0x0B,  1},
    {MasterZoneParam8::TransmitBankSelectForMidi,   0x0B,  3},
    {MasterZoneParam8::TransmitProgramChangeForMidi, 0x0B, 4},
    {MasterZoneParam8::TransmitRb,                  0x0B,  2},
    {MasterZoneParam8::TransmitVolumeExpression,    0x0C,  0},
    {MasterZoneParam8::TransmitPan,                 0x0C,  1},
    {MasterZoneParam8::TransmitSustain,             0x0C,  2},
    {MasterZoneParam8::TransmitAssignableSwitch1,   0x0C,  3},
    {MasterZoneParam8::TransmitAssignableSwitch2,   0x0C,  4},
    {MasterZoneParam8::TransmitAt,                  0x0C,  5},
    {MasterZoneParam8::TransmitPb,                  0x0C,  6},
    {MasterZoneParam8::TransmitFc2,                 0x0D,  0},
    {MasterZoneParam8::TransmitFs,                  0x0D,  1},
    {MasterZoneParam8::TransmitFc1,                 0x0D,  2},
    {MasterZoneParam8::TransmitBc,                  0x0D,  3},
    {MasterZoneParam8::TransmitMw,                  0x0D,  4},
    {MasterZoneParam8::TransmitAssignableSlider,    0x0D,  5},
    {MasterZoneParam8::TransmitAssignableKnob,      0x0D,  6},
};
// Sorted by index, not by bit. Bit 1 has no row, so all four together make 0x1D.
inline constexpr PackedParameter bypassPacked[] = {
    {ADD::BypassParam8::ReverbEffect,               0x00,  2},
    {ADD::BypassParam8::ChorusEffect,               0x00,  3},
    {ADD::BypassParam8::InsertionEffect,            0x00,  0},
    {ADD::BypassParam8::MasterEq,                   0x00,  4},
};
// clang-format on

// The insertion switches of all parts and of the A/D input travel in one number: bit p is that of part p.
inline constexpr int audioInputInsertionBit = 19;

// Parameters with the same address are packed, and stand in the byte that the address names.
consteval bool arePacked(std::span<const SysExAddress> addresses, PackedParameters packed) {
    // The position in the address table serves as the parameter index.
    for (std::uint16_t i = 0; i < addresses.size(); ++i) {
        // Parameters without an address are passed over, even if they have a packed row.
        if (!addresses[i].exists()) continue;
        const auto parameter = std::ranges::find(packed, i, &PackedParameter::index);
        const bool isShared = std::ranges::count(addresses, addresses[i]) > 1;
        // A parameter without a row must have its address to itself; one with a row must name the
        // right byte. A row for a parameter that is alone at its address is accepted.
        if (parameter == packed.end() ? isShared : parameter->byte != addresses[i].low) return false;
    }
    // The order is checked too, because findPacked rejects by the first and last index.
    return std::ranges::is_sorted(packed, {}, &PackedParameter::index);
}
// Normal and drum voices share their packed tables, as do performances and multis. Each table is
// therefore checked against both address tables, and a change has to suit both.
static_assert(arePacked(sysExNormalVoiceCommonParam8AddrTable, voiceCommonPacked));
static_assert(arePacked(sysExDrumVoiceCommonParam8AddrTable, voiceCommonPacked));
static_assert(arePacked(sysExNormalVoiceElementParam8AddrTable, voiceElementPacked));
static_assert(arePacked(sysExDrumVoiceElementParam8AddrTable, voiceElementPacked));
static_assert(arePacked(sysExPerfCommonParam8AddrTable, multiCommonPacked));
static_assert(arePacked(sysExMultiCommonParam8AddrTable, multiCommonPacked));
static_assert(arePacked(sysExPerfPartParam8AddrTable, multiPartPacked));
static_assert(arePacked(sysExMultiPartParam8AddrTable, multiPartPacked));
static_assert(arePacked(sysExSystemParam8AddrTable, systemPacked));
static_assert(arePacked(sysExMasterCommonParam8AddrTable, masterCommonPacked));
static_assert(arePacked(sysExMasterZoneParam8AddrTable, masterZonePacked));
static_assert(arePacked(sysExAddBypassParam8AddrTable, bypassPacked));

} // namespace CMA
