#pragma once

#include "cma/tables/displaytexts.h"

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>

namespace CMA {

// What a parameter block knows about one of its parameters. Tables of these read like the instrument's
// manual: name, minimum, maximum, default, texts. Long ones are numbered every ten rows, from 0 on.
//
// Most parameters take every value of their range, and their texts are counted from the raw value 0. A few
// take only the values of a list; their texts are counted along that list.
template <class T>
struct ParamSpec {
    // A parameter that its block doesn't have in this variant.
    constexpr ParamSpec();
    constexpr ParamSpec(const char* name, T minValue, T maxValue, T defaultValue, DisplayTexts texts = {},
                        std::span<const T> values = {});

    // The k-th legal value, its place (valueCount or more when it is none of them) and its text (empty when
    // the number itself is shown).
    constexpr T valueOfIndex(std::size_t k) const;
    constexpr std::uint32_t indexOfValue(T value) const;
    constexpr std::string_view textOfIndex(std::size_t k) const;

    const char* name;
    std::uint32_t valueCount;
    T maxValue;
    T minValue;
    T referenceValue; // what the display takes for zero or centre
    T defaultValue;
    DisplayTexts texts;
    std::span<const T> values; // the legal values where they are no range, rising

private:
    static constexpr std::uint32_t countValues(T minValue, T maxValue, std::span<const T> values);
};

using ParamSpec8 = ParamSpec<std::uint8_t>;
using ParamSpec16 = ParamSpec<std::uint16_t>;
using ParamSpec32 = ParamSpec<std::uint32_t>;

// One variant of a table that differs between normal voices (variant 0) and drum voices (variant 1). The same
// index names the same leaf in both.
template <class T>
struct ParamSpecTable {
    std::span<const ParamSpec<T>> params;
};

inline constexpr TextBlock<1, 5> absentText{0, {'-', '-', '-', '-'}};

template <class T>
constexpr ParamSpec<T>::ParamSpec()
    : name("--"), valueCount(0), maxValue(0), minValue(0), referenceValue(0), defaultValue(0),
      texts(absentText) {}

template <class T>
constexpr ParamSpec<T>::ParamSpec(const char* name, T minValue, T maxValue, T defaultValue,
                                  DisplayTexts texts, std::span<const T> values)
    : name(name), valueCount(countValues(minValue, maxValue, values)), maxValue(maxValue), minValue(minValue),
      referenceValue(std::max(minValue, static_cast<T>(texts.zero()))), defaultValue(defaultValue),
      texts(texts), values(values) {}

// A parameter that takes every 32-bit value counts one less than it has.
template <class T>
constexpr std::uint32_t ParamSpec<T>::countValues(T minValue, T maxValue, std::span<const T> values) {
    const std::uint64_t count = values.empty() ? std::uint64_t{maxValue} - minValue + 1 : values.size();
    return static_cast<std::uint32_t>(std::min<std::uint64_t>(count, 0xFFFFFFFF));
}

template <class T>
constexpr T ParamSpec<T>::valueOfIndex(std::size_t k) const {
    if (values.empty()) return static_cast<T>(minValue + k);
    return values[std::min(k, values.size() - 1)];
}

template <class T>
constexpr std::uint32_t ParamSpec<T>::indexOfValue(T value) const {
    if (values.empty()) return static_cast<std::uint32_t>(value - minValue);
    return static_cast<std::uint32_t>(std::ranges::find(values, value) - values.begin());
}

template <class T>
constexpr std::string_view ParamSpec<T>::textOfIndex(std::size_t k) const {
    return texts.at(values.empty() ? minValue + k : k);
}

} // namespace CMA
