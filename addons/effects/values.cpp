/*
 * Converts plain parameter values to places from 0 to 1 and back, and turns plain values into text
 * and typed text into numbers. Each curve pairs two of the conversion functions, so both
 * directions have to be changed together. Whole-number texts are limited to 16 bits before
 * printing, while decimal ones share one padded format. Typed text loses its spaces, gives up its
 * unit, and leaves the digits to the same reader that other callers can use directly.
 */
#include "addons/effects/values.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <iterator>
#include <limits>

namespace EffectValues {
namespace {

std::int16_t integer(double value) {
    using Limits = std::numeric_limits<std::int16_t>;
    // This comes first because the clamp would let NaN through, and casting that to an integer is
    // undefined.
    if (std::isnan(value)) return 0;
    return static_cast<std::int16_t>(std::clamp<double>(value, Limits::min(), Limits::max()));
}

std::string printed(const char* format, int value) {
    char text[16];
    return {text, static_cast<std::size_t>(std::snprintf(text, sizeof text, format, value))};
}

// At the right end of a field, and with a point in every language.
std::string fixed(float value, int width, int decimals) {
    // That is 39 digits before the point; a sign, the point and three decimals make 44 characters.
    char text[64]; // for the largest number
    const char* end = std::to_chars(text, std::end(text), value, std::chars_format::fixed, decimals).ptr;
    const auto length = static_cast<std::size_t>(end - text);
    // Taking the larger of the two keeps the unsigned subtraction from wrapping, so a text wider
    // than its field is simply not padded.
    return std::string(std::max<std::size_t>(width, length) - length, ' ').append(text, length);
}

float linearToPlain(float place, float minimum, float maximum) {
    return minimum + (maximum - minimum) * place;
}
float linearFromPlain(float plain, float minimum, float maximum) {
    return (plain - minimum) / (maximum - minimum);
}
// Half a value goes away from zero.
float roundedToPlain(float place, float minimum, float maximum) {
    // At the very start the fraction is dropped instead: a minimum of 0.5 gives 0, where rounding
    // would give 1.
    if (place == 0) return std::trunc(minimum);
    return integer(std::round(linearToPlain(place, minimum, maximum)));
}

// The place is bent before it is taken for the exponent.
template <int thousandths>
float bentToPlain(float place, float minimum, float maximum) {
    const float bent = std::pow(place, thousandths / 1000.0);
    // Both ends must be nonzero and have the same sign. From 20 to 20000, a bent place of 0.5
    // gives 20 * sqrt(1000), about 632.
    return minimum * std::exp(std::log(maximum / minimum) * bent);
}
template <int thousandths>
float bentFromPlain(float plain, float minimum, float maximum) {
    const float bent = std::log(plain / minimum) / std::log(maximum / minimum);
    return std::pow(bent, 1000.0 / thousandths);
}

} // namespace

const Curve linear{linearToPlain, linearFromPlain};
const Curve rounded{roundedToPlain, linearFromPlain};
const Curve logarithmic{bentToPlain<1000>, bentFromPlain<1000>};
const Curve curve065{bentToPlain<650>, bentFromPlain<650>};
const Curve curve1164{bentToPlain<1164>, bentFromPlain<1164>};

float normalisedToFactor(float place) {
    return std::pow(10.0, (place - 0.5) * 2);
}
float factorToNormalised(float factor) {
    return std::log10(factor) / 2 + 0.5;
}

std::string textInteger(float plain) {
    return printed("%d", integer(plain));
}
std::string textThreeDigits(float plain) {
    return printed("%03d", integer(plain));
}
std::string textTwoDigits(float plain) {
    return printed("%2d", integer(plain));
}
std::string textThreeDecimals(float plain) {
    return fixed(plain, 10, 3);
}
std::string textTwoDecimals(float plain) {
    return fixed(plain, 10, 2);
}
std::string textNarrowTwoDecimals(float plain) {
    return fixed(plain, 6, 2);
}
std::string textShortTwoDecimals(float plain) {
    return fixed(plain, 5, 2);
}
std::string textOneDecimal(float plain) {
    return fixed(plain, 5, 1);
}
std::string textTimesTen(float plain) {
    return fixed(plain * 10, 5, 2);
}
std::string textOneToTen(float plain) {
    return fixed(plain * 9 + 1, 5, 2);
}
std::string textThreeDecimalsOrEmpty(float plain) {
    constexpr float nothing = -54;
    // Only exactly -54 counts as nothing; -53.999 is still printed.
    return plain == nothing ? "[]" : textThreeDecimals(plain);
}

double leadingNumber(std::string_view text) {
    // from_chars takes a minus but no plus. "+-5" keeps its plus, and so reads as 0.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    double number = 0;
    // On failure the number stays 0. The fixed format ignores exponents, so "1e3" reads as 1.
    std::from_chars(text.data(), text.data() + text.size(), number, std::chars_format::fixed);
    return number;
}

std::optional<float> parsed(std::string_view typed) {
    std::string text(typed);
    std::erase(text, ' ');
    if (text.empty()) return std::nullopt;
    const std::size_t digits = text.find_first_not_of("+-0123456789.");
    if (digits != std::string::npos) {
        // The position of a unit here is its index in the factors, so both must keep the same
        // order.
        constexpr std::string_view units = "nmkM";
        constexpr double factors[] = {0.000001, 0.001, 1000, 1000000};
        const std::size_t unit = units.find(text[digits]);
        // A unit must be the last character and follow something: "5k" gives 5000, but "k" and
        // "5kHz" give none.
        if (digits == 0 || digits + 1 < text.size() || unit == units.npos) return std::nullopt;
        return leadingNumber(text) * factors[unit];
    }
    return leadingNumber(text);
}

} // namespace EffectValues
