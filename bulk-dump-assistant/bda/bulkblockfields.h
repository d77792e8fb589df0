#pragma once

#include "bulk-dump-assistant/export.h"
#include "cma/models/modelparams.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <initializer_list>
#include <span>
#include <variant>

namespace CMA {
class ArpeggioParameterModel;
class MasterParameterModel;
class MultiParameterModel;
class RemoteParameterModel;
class SystemParameterModel;
class VoiceParameterModel;
} // namespace CMA

// The layout of a block is a table of its fields, by which its bytes go into the models and come out of them:
//
//   constexpr BlockField voiceCommonFields[] = {
//       { 0, text(20),   name},        // voice name
//       {30, LowNibble,  common,   4}, // Knob Function Select
//       {45, Split7,     partEq,   0}, // EQ Low Frequency
//
// A row has the byte where the field begins, how its value is written there, the list in the models, the
// parameter's place in it and, where several follow each other, their number.
//
// Fields are moved in the order of the table, which is that of their bytes: so an effect has its type before
// its parameters. All writes are forced. A byte without a field is 0 when it is sent, and ignored when it is
// received.
namespace BDA {

// The models that a block may be about, and which of their parts. A layout names those that it needs; the
// others are null.
struct BlockModels {
    CMA::VoiceParameterModel* voice = nullptr; // of the part whose voice travels
    CMA::MultiParameterModel* multi = nullptr;
    CMA::ArpeggioParameterModel* arpeggio = nullptr;
    CMA::MasterParameterModel* master = nullptr;
    CMA::RemoteParameterModel* remote = nullptr;
    CMA::SystemParameterModel* system = nullptr;
    std::uint8_t part = 0;  // whose voice travels
    std::uint8_t index = 0; // of the block's element, key, part, zone, controller or tuning
};
inline constexpr std::uint8_t BlockModel_Voice = 0x01;
inline constexpr std::uint8_t BlockModel_Multi = 0x02;
inline constexpr std::uint8_t BlockModel_Arpeggio = 0x04;
inline constexpr std::uint8_t BlockModel_Master = 0x08;
inline constexpr std::uint8_t BlockModel_Remote = 0x10;
inline constexpr std::uint8_t BlockModel_System = 0x20;

// Where in the models a value stands: a list of parameters, or a text.
using Params8 = CMA::ModelParams<std::uint8_t>& (*)(const BlockModels&);
using Params16 = CMA::ModelParams<std::uint16_t>& (*)(const BlockModels&);
using TextLeaf = ModelSrv::ModelPart& (*)(const BlockModels&);
using BlockElement = std::variant<Params8, Params16, TextLeaf>;

// A value takes so many bits of each of so many bytes, the highest first, from the bit `shift` on.
struct Encoding {
    std::uint8_t bytes;
    std::uint8_t bits;
    std::uint8_t shift = 0;

    constexpr std::uint8_t mask() const { return static_cast<std::uint8_t>((1 << bits) - 1); }
};
inline constexpr Encoding Byte{1, 7};
inline constexpr Encoding Split7{2, 7}; // two bytes of 7 bits
inline constexpr Encoding Split4{2, 4}; // two bytes of 4 bits
inline constexpr Encoding FourNibbles{4, 4};
inline constexpr Encoding LowNibble{1, 4};
inline constexpr Encoding HighNibble{1, 3, 4}; // of 7 bits
constexpr Encoding bit(std::uint8_t number) {
    return {1, 1, number};
}
constexpr Encoding text(std::uint8_t length) {
    return {length, 7};
}

struct BlockField {
    std::uint8_t byte;
    Encoding encoding;
    BlockElement element;
    std::uint16_t parameter = 0;
    std::uint8_t count = 1; // of consecutive parameters that follow each other in the block

    constexpr std::uint32_t size() const { return std::uint32_t{encoding.bytes} * count; }
};
using BlockFields = std::span<const BlockField>;

inline constexpr const char* WrongLength = "Wrong data length. (%s): Correct = [%02x], Data = [%02x]\n";

struct BlockLayout {
    const char* label; // in messages
    std::uint8_t models;
    std::uint32_t size;
    BlockFields fields;
    const char* wrongLength = WrongLength;
};

SONORAK_TARNBDA_EXPORT void moveToModels(BlockFields fields, const BlockModels& models,
                                         std::span<const std::uint8_t> data);
// The data is all 0 before.
SONORAK_TARNBDA_EXPORT void moveToData(BlockFields fields, const BlockModels& models,
                                       std::span<std::uint8_t> data);

// The fields stand in the order of their bytes, within the block and clear of each other.
constexpr bool isSound(const BlockLayout& layout) {
    std::array<std::uint8_t, 128> used{};
    std::uint8_t last = 0;
    for (const auto& field : layout.fields) {
        if (field.byte < last || field.byte + field.size() > layout.size) return false;
        last = field.byte;
        const auto bits = static_cast<std::uint8_t>(field.encoding.mask() << field.encoding.shift);
        for (std::uint32_t i = field.byte; i < field.byte + field.size(); ++i) {
            if (used[i] & bits) return false;
            used[i] |= bits;
        }
    }
    return true;
}
consteval bool areSound(std::initializer_list<BlockLayout> layouts) {
    return std::ranges::all_of(layouts, [](const BlockLayout& layout) { return isSound(layout); });
}

// One table of several.
template <std::size_t... N>
consteval auto joined(const std::array<BlockField, N>&... fields) {
    std::array<BlockField, (N + ...)> all{};
    auto next = all.begin();
    ((next = std::ranges::copy(fields, next).out), ...);
    return all;
}

// Layouts that several blocks share.

// clang-format off
// An effect unit: 35 bytes, or 67 for one with 32 parameters.
consteval std::array<BlockField, 4> effectFields(Params16 unit, std::uint8_t parameters = 16) {
    return {{
        { 0, Byte,   unit, 0},             // "MSB"
        { 1, Byte,   unit, 1},             // "LSB"
        { 2, Byte,   unit, 4},             // "Preset"
        { 3, Split7, unit, 5, parameters}, // what the effect type has
    }};
}

// The master effect: 36 bytes.
consteval std::array<BlockField, 5> masterEffectFields(Params16 unit, Params8 way) {
    return joined(effectFields(unit), std::array{BlockField{35, Byte, way, 0}}); // "Master Effect ON/OFF"
}

// The arpeggio of a part, or of a voice: 60 bytes from the first on.
consteval std::array<BlockField, 38> arpeggioPartFields(Params8 part, Params16 types, std::uint8_t first) {
    const auto at = [=](int byte) { return static_cast<std::uint8_t>(first + byte); };
    return {{
        {at( 0), Byte,   part,   3}, // Loop
        {at( 1), Byte,   part,   4}, // Hold
        {at( 2), Byte,   part,   5}, // Unit Multiply
        {at( 3), Byte,   part,   6}, // Note Limit Low
        {at( 4), Byte,   part,   7}, // Note Limit High
        {at( 5), Byte,   part,   8}, // Velocity Limit Low
        {at( 6), Byte,   part,   9}, // Velocity Limit High
        {at( 7), Byte,   part,  10}, // Key Mode
        {at( 8), Byte,   part,  11}, // Velocity Mode
        {at( 9), Byte,   part,  12}, // Change Timing
        {at(10), Byte,   part,  13}, // Quantize Value
        {at(11), Byte,   part,  14}, // Quantize Strength
        {at(12), Split7, part,  15}, // Velocity Rate
        {at(14), Split7, part,  16}, // GateTime Rate
        {at(20), Split7, part,  17}, // Swing
        {at(22), Byte,   part,  20}, // Accent Velocity Threshold
        {at(23), Byte,   part,  21}, // Accent Start Quantize
        {at(24), Byte,   part,  18}, // Octave Range
        {at(25), Byte,   part,  19}, // Output Octave Shift
        {at(26), Byte,   part,  22}, // Trigger Mode
        {at(27), Byte,   part,  23}, // Random SFX
        {at(28), Byte,   part,  24}, // Random SFX Key On Control
        {at(29), Byte,   part,  25}, // Random SFX Velocity Offset
        {at(30), Split7, part,  26}, // Velocity Rate Offset ARP1
        {at(32), Split7, part,  27}, // Gate Time Rate Offset ARP1
        {at(34), Split7, part,  28}, // Velocity Rate Offset ARP2
        {at(36), Split7, part,  29}, // Gate Time Rate Offset ARP2
        {at(38), Split7, part,  30}, // Velocity Rate Offset ARP3
        {at(40), Split7, part,  31}, // Gate Time Rate Offset ARP3
        {at(42), Split7, part,  32}, // Velocity Rate Offset ARP4
        {at(44), Split7, part,  33}, // Gate Time Rate Offset ARP4
        {at(46), Split7, part,  34}, // Velocity Rate Offset ARP5
        {at(48), Split7, part,  35}, // Gate Time Rate Offset ARP5
        {at(50), Split7, types,  0}, // Assign Type SF1
        {at(52), Split7, types,  1}, // Assign Type SF2
        {at(54), Split7, types,  2}, // Assign Type SF3
        {at(56), Split7, types,  3}, // Assign Type SF4
        {at(58), Split7, types,  4}, // Assign Type SF5
    }};
}

// The A/D input: 8 bytes.
consteval std::array<BlockField, 2> audioInputPartFields(Params8 part) {
    return {{
        { 0, Byte, part, 0, 5}, // "Mode" to "Chorus Send"
        { 6, Byte, part, 5, 2}, // "Dry Level", "Output Select"
    }};
}

// The equaliser behind the whole mix: 20 bytes, without the shape of the low-mid band.
consteval std::array<BlockField, 4> masterEqFields(Params8 eq) {
    return {{
        { 0, Byte, eq,  0, 7}, // "EQ Low Gain" to "EQ Low-Mid Q"
        { 8, Byte, eq,  8, 3}, // "EQ Mid Gain" to "EQ Mid Q"
        {12, Byte, eq, 11, 3}, // "EQ High-Mid Gain" to "EQ High-Mid Q"
        {16, Byte, eq, 14, 4}, // "EQ High Gain" to "EQ High Shape"
    }};
}
// clang-format on

} // namespace BDA
