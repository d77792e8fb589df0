#pragma once

#include "cma/tables/paramspec.h"

#include <algorithm>
#include <initializer_list>
#include <string_view>

// What must hold for every table, checked when it compiles. Records that break a rule on purpose are named
// there.
namespace CMA::checks {

using Exceptions = std::initializer_list<std::string_view>;

constexpr bool isException(Exceptions exceptions, std::string_view name) {
    return std::ranges::find(exceptions, name) != exceptions.end();
}

template <class T>
constexpr bool defaultIsLegal(const ParamSpec<T>& spec) {
    if (spec.values.empty()) return spec.minValue <= spec.defaultValue && spec.defaultValue <= spec.maxValue;
    return spec.values.front() == spec.minValue && spec.values.back() == spec.maxValue &&
           std::ranges::is_sorted(spec.values) && std::ranges::count(spec.values, spec.defaultValue) == 1;
}

// A number in place of a text, because texts compare slowly while compiling.
constexpr std::uint64_t hash(std::string_view text) {
    std::uint64_t value = 0;
    for (char character : text) value = value * 1099511628211 + static_cast<unsigned char>(character);
    return value;
}

// Every legal value has a text of its own, or none has any.
template <class T>
constexpr bool textsAreComplete(const ParamSpec<T>& spec) {
    if (spec.texts.empty()) return true;
    std::uint64_t texts[512] = {};
    for (std::uint32_t k = 0; k < spec.valueCount; ++k) {
        texts[k] = hash(spec.textOfIndex(k));
        if (texts[k] == 0) return false;
    }
    std::sort(texts, texts + spec.valueCount);
    return std::adjacent_find(texts, texts + spec.valueCount) == texts + spec.valueCount;
}

template <class Table>
constexpr bool isSound(const Table& table, Exceptions withoutAllTexts = {}) {
    return std::ranges::all_of(table, [&](const auto& spec) {
        return defaultIsLegal(spec) && (isException(withoutAllTexts, spec.name) || textsAreComplete(spec));
    });
}

} // namespace CMA::checks
