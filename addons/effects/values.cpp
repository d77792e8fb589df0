#include "addons/effects/values.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <limits>

namespace EffectValues {
namespace {

std::int16_t integer(double value) {
    using Limits = std::numeric_limits<std::int16_t>;
    if (std::isnan(value)) return 0;
    return static_cast<std::int16_t>(std::clamp<double>(value, Limits::min(), Limits::max()));
}

template <class Value>
std::string printed(const char* format, Value value) {
    char text[64];
    return {text, static_cast<std::size_t>(std::snprintf(text, sizeof text, format, value))};
}

float linearToPlain(float place, float minimum, float maximum) {
    return minimum + (maximum - minimum) * place;
}
float linearFromPlain(float plain, float minimum, float maximum) {
    return (plain - minimum) / (maximum - minimum);
}
// Half a value goes away from zero.
float roundedToPlain(float place, float minimum, float maximum) {
    if (place == 0) return std::trunc(minimum);
    return integer(std::round(linearToPlain(place, minimum, maximum)));
}

// The place is bent before it is taken for the exponent.
template <int thousandths>
float bentToPlain(float place, float minimum, float maximum) {
    const float bent = std::pow(place, thousandths / 1000.0);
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
    return printed("%10.3f", plain);
}
std::string textTwoDecimals(float plain) {
    return printed("%10.2f", plain);
}
std::string textNarrowTwoDecimals(float plain) {
    return printed("%6.2f", plain);
}
std::string textShortTwoDecimals(float plain) {
    return printed("%5.2f", plain);
}
std::string textOneDecimal(float plain) {
    return printed("%5.1f", plain);
}
std::string textTimesTen(float plain) {
    return printed("%5.2f", plain * 10);
}
std::string textOneToTen(float plain) {
    return printed("%5.2f", plain * 9 + 1);
}
std::string textThreeDecimalsOrEmpty(float plain) {
    constexpr float nothing = -54;
    return plain == nothing ? "[]" : textThreeDecimals(plain);
}

std::optional<float> parsed(std::string_view typed) {
    std::string text(typed);
    std::erase(text, ' ');
    if (text.empty()) return std::nullopt;
    const std::size_t digits = text.find_first_not_of("+-0123456789.");
    if (digits != std::string::npos) {
        constexpr std::string_view units = "nmkM";
        constexpr double factors[] = {0.000001, 0.001, 1000, 1000000};
        const std::size_t unit = units.find(text[digits]);
        if (digits == 0 || digits + 1 < text.size() || unit == units.npos) return std::nullopt;
        return std::strtod(text.c_str(), nullptr) * factors[unit];
    }
    return std::strtod(text.c_str(), nullptr);
}

} // namespace EffectValues
