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
//       // byte encoding    element      parameter
//       {  0,   text(20),   voiceName},
//       { 30,   LowNibble,  voiceCommon, VoiceCommonParam8::KnobFunctionSelect},
//       { 45,   Split7,     partEq,      0},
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
        { 0, Byte,   unit, 0},     // "MSB"
        { 1, Byte,   unit, 1},     // "LSB"
        { 2, Byte,   unit, 4},     // "Preset"
        { 3, Split7, unit, 5, parameters}, // what the effect type has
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
