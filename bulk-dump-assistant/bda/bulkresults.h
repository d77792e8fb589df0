#pragma once

#include <cstdint>

// What the operations on blocks answer: 0 or a word of these bits. Those of several blocks are put together
// with "or".
namespace BDA {

inline constexpr std::uint32_t BDAErr_Error = 0x80000000; // in every failure
inline constexpr std::uint32_t BDAErr_InvalidLength = 0x88000000;
inline constexpr std::uint32_t BDAErr_NotFoundBlock = 0x84000000;
inline constexpr std::uint32_t BDAErr_MixingVoiceOverflow = 0x81000000;

// They count only where there is no failure.
inline constexpr std::uint32_t BDAInfo_SystemDone = 0x0004;
inline constexpr std::uint32_t BDAInfo_Skip = 0x0008;
inline constexpr std::uint32_t BDAInfo_EditorDone = 0x0400;
inline constexpr std::uint32_t BDAInfo_FileDumpDone = 0x0800;
inline constexpr std::uint32_t BDAInfo_FileDataDone = 0x1000;
inline constexpr std::uint32_t BDAInfo_FooterDone = 0x4000;

constexpr bool isError(std::uint32_t result, std::uint32_t kind = BDAErr_Error) {
    return (result & kind) == kind;
}

} // namespace BDA
