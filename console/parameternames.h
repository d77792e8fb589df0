#pragma once

#include "host/memapi/imemapi.h"

// The address of a parameter that the console registers, as kEditorState::kOnline. Where there are several,
// it is that of the first.
struct ParameterAddress : IMemAPI::TSingleBaseAddress {
    constexpr ParameterAddress(int block, int param, int index = 0)
        : TSingleBaseAddress{static_cast<std::int16_t>(block), static_cast<std::int16_t>(index),
                             static_cast<std::int16_t>(param)} {}

    // That of a part or an audio input.
    constexpr ParameterAddress at(int index) const { return {block, param, index}; }
    // That of an element, a drum key, an effect block, a quick setup or a micro tuning.
    constexpr ParameterAddress of(int unit) const { return {block + unit, param, index}; }
};

#define GROUP(group, firstBlock, ...)                                                                        \
    namespace group {                                                                                        \
    inline constexpr std::int16_t block = firstBlock;
#define PARAMETER(number, name, ...) inline constexpr ParameterAddress name{block, number};
#define END }
#include "console/parameternames.def"
