#pragma once

#include <cstdint>

// What the parameter memory has at kEditorState/kOnline, and its address for those who don't know the
// console.
namespace OnlineState {

inline constexpr int Offline = 0;
inline constexpr int Found = 1;        // the instrument is there
inline constexpr int Synchronised = 2; // and in step with the editor

inline constexpr std::int16_t block = 220, param = 3;

} // namespace OnlineState

// The modes that the editor has, at kEditorState/kMode. The instrument has others, too.
namespace EditorMode {

inline constexpr int Voice = 0, Multi = 5;

constexpr bool isKnown(int mode) {
    return mode == Voice || mode == Multi;
}

} // namespace EditorMode
