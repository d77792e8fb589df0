#pragma once

#include "addons/effects/export.h"

#include <optional>
#include <string>
#include <string_view>

// How the values of an effect's parameters are spread over a control, and how they are written and read.
namespace EffectValues {

// Between a plain value of a range and its place on a control, from 0 to 1.
struct Curve {
    float (*toPlain)(float place, float minimum, float maximum);
    float (*fromPlain)(float plain, float minimum, float maximum);
};

SONORAK_EFFECTS_EXPORT extern const Curve linear, rounded, logarithmic, curve065, curve1164;

// Between a place on a control and a factor from 0.1 to 10 around 1.
SONORAK_EFFECTS_EXPORT float normalisedToFactor(float place);
SONORAK_EFFECTS_EXPORT float factorToNormalised(float factor);

using Text = std::string (*)(float plain);

SONORAK_EFFECTS_EXPORT std::string textInteger(float plain);
SONORAK_EFFECTS_EXPORT std::string textThreeDigits(float plain);
SONORAK_EFFECTS_EXPORT std::string textTwoDigits(float plain);
SONORAK_EFFECTS_EXPORT std::string textThreeDecimals(float plain);
SONORAK_EFFECTS_EXPORT std::string textTwoDecimals(float plain);
SONORAK_EFFECTS_EXPORT std::string textNarrowTwoDecimals(float plain);
SONORAK_EFFECTS_EXPORT std::string textShortTwoDecimals(float plain);
SONORAK_EFFECTS_EXPORT std::string textOneDecimal(float plain);
SONORAK_EFFECTS_EXPORT std::string textTimesTen(float plain);
SONORAK_EFFECTS_EXPORT std::string textOneToTen(float plain);
SONORAK_EFFECTS_EXPORT std::string textThreeDecimalsOrEmpty(float plain);

// The number that a text begins with, in every language with a point; 0 for any other text.
SONORAK_EFFECTS_EXPORT double leadingNumber(std::string_view text);

// A typed number, with a unit behind it: M, k, m or n, which is a millionth. None for anything else.
SONORAK_EFFECTS_EXPORT std::optional<float> parsed(std::string_view text);

} // namespace EffectValues
