/*
 * Gathers the last eight arguments into the GUID's byte array, in a constexpr constructor that
 * allows identifiers as compile-time constants.
 */
#pragma once

#include "platform/guid.h"

// A GUID written as its eleven parts.
struct Y_GUID : GUID {
    constexpr Y_GUID(std::uint32_t a, std::uint16_t b, std::uint16_t c, std::uint8_t d0, std::uint8_t d1,
                     std::uint8_t d2, std::uint8_t d3, std::uint8_t d4, std::uint8_t d5, std::uint8_t d6,
                     std::uint8_t d7)
        : GUID{a, b, c, {d0, d1, d2, d3, d4, d5, d6, d7}} {}
};
