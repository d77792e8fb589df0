#pragma once

#include <cstdint>

namespace ContSrv {

struct NumberRange {
    std::uint32_t first;
    std::uint32_t last; // included

    constexpr bool contains(std::uint32_t number) const { return number >= first && number <= last; }
};

// A voice is numbered as the instrument selects it: bank select MSB, LSB and program, a byte each.
inline constexpr NumberRange NormalVoices{0x3F0800, 0x3F0B7F}; // four banks of 128
inline constexpr NumberRange DrumVoices{0x3F2800, 0x3F281F};
inline constexpr NumberRange ClickVoices{0xFF0000, 0xFF00FF};

// Multis, songs and patterns own 256 numbers each: 128 sample voices, then 16 mixing voices. Songs have the
// numbers of multis.
inline constexpr NumberRange SongVoices{0x3F8000, 0x3FBFFF};
inline constexpr NumberRange PatternVoices{0x3FC000, 0x3FFFFF};
inline constexpr NumberRange SequencerVoices{SongVoices.first, PatternVoices.last};
inline constexpr NumberRange PresetSongVoices{0x408000, 0x40FFFF};
inline constexpr NumberRange InitialMultiVoices{0x418000, 0x41FFFF};
inline constexpr NumberRange PresetMultiVoices{0x428000, 0x44FFFF};
inline constexpr std::uint32_t MixingVoiceBit = 0x80;

// What stands for the voices of the current multi, song or pattern, whichever that is.
inline constexpr NumberRange MixingVoiceAliases{0x3F3C00, 0x3F3C0F};
inline constexpr NumberRange SampleVoiceAliases{0x3F3200, 0x3F327F};

constexpr bool isNormalVoice(std::uint32_t number) {
    return NormalVoices.contains(number) && (number & 0x80) == 0;
}
constexpr bool isMixingVoice(std::uint32_t number) {
    return SequencerVoices.contains(number) && (number & MixingVoiceBit) != 0;
}
constexpr bool isSampleVoice(std::uint32_t number) {
    return SequencerVoices.contains(number) && (number & MixingVoiceBit) == 0;
}

// The multi that a mixing voice belongs to.
constexpr std::uint32_t multiOf(std::uint32_t number) {
    return (number - SongVoices.first) / 0x100;
}

// The number of the normal or drum voice with this index.
constexpr std::uint32_t normalVoiceNumber(std::uint32_t index) {
    return NormalVoices.first + 0x100 * (index / 128) + index % 128;
}
constexpr std::uint32_t drumVoiceNumber(std::uint32_t index) {
    return DrumVoices.first + index;
}

} // namespace ContSrv
