/*
 * Reads effects and a master equaliser out of older records and writes them into the blocks of the
 * models. An effect first becomes an Effect: the Brevandi's values are taken as they stand, while
 * those of the other form pass through two tables, one giving the new type and a row number, the
 * other telling by that row where each parameter comes from. fillEffect then writes the result,
 * the type before the parameters. System effects and insertions are built on it, and the equaliser
 * is copied by mapping tables instead.
 */
#include "appcs/oldereffects.h"

#include "cma/tables/elements.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace ContSrv {

namespace {

constexpr std::size_t parameterSum = 16;
using Parameters = std::array<std::uint16_t, parameterSum>;

// What becomes of the parameters. They are numbered from 1 on, as on the instrument's display.
struct Change {
    // Keep takes the old parameter of the same number, Default the new type's own value. The rules
    // behind Zero read the parameter that "from" names; it counts from 1, so 0 is free to mean
    // that none is read.
    enum Rule : std::uint8_t { Keep, Default, Zero, Old, Frequency, Gain, Q, Percent };
    Rule rule = Keep;
    std::uint8_t from = 0;
};

constexpr Change K{}, D{Change::Default}, Z{Change::Zero};
constexpr Change O(std::uint8_t from) {
    return {Change::Old, from};
}
constexpr Change F(std::uint8_t from) {
    return {Change::Frequency, from};
}
constexpr Change G(std::uint8_t from) {
    return {Change::Gain, from};
}
constexpr Change Q(std::uint8_t from) {
    return {Change::Q, from};
}
constexpr Change P(std::uint8_t from) {
    return {Change::Percent, from};
}

// clang-format off
constexpr Change changes[][parameterSum] = {
//    1     2     3     4     5     6     7     8     9     10     11     12    13    14    15  16
    {K,    K,    K,    K,    K,    K,    K,    K,    K,    K,     K,     K,    K,    K,    K, K}, // the same effect
    {D,    D,    D,    D,    D,    D,    D,    D,    D,    D,     D,     D,    D,    D,    D, D}, // another one
    {K,    D,    O(2), O(3), O(4), K,    K,    K,    K,    K,     K,     K,    K,    K,    K, K}, // choruses
    {K,    O(3), O(2), O(5), D,    O(4), D,    D,    K,    K,     K,     K,    K,    K,    K, K}, // pitch change
    {F(6), G(1), D,    D,    D,    Q(4), F(2), G(3), D,    D,     D,     F(7), G(5), D,    K, K}, // equalisers
    {F(1), G(2), D,    D,    D,    D,    D,    D,    D,    D,     D,     F(3), G(4), D,    K, K},
    {K,    K,    K,    K,    K,    K,    K,    K,    K,    K,     K,     D,    D,    D,    Z, K}, // distortions
    {O(1), D,    D,    O(3), O(4), K,    D,    D,    D,    O(10), O(11), D,    D,    D,    Z, K},
    {P(6), D,    D,    D,    D,    O(1), O(2), O(3), O(4), O(10), D,     D,    D,    K,    K, K}, // with a delay
    {P(4), D,    D,    D,    D,    O(1), O(1), O(1), O(2), O(10), D,     D,    O(13), K,   K, K},
};

// The last number is a row of the table above and has to stay below 10. {11, 1, 13, 64, 3} turns
// type 11, 1 into 13, 64 by row 3, where parameter 2 comes from the old parameter 3 and parameter
// 5 gets the new type's value.
struct OldType {
    std::uint8_t oldMsb, oldLsb, msb, lsb, change;
};
// The rows are not sorted (1, 2 stands behind 1, 67), so the search has to be linear. If an old
// type were listed twice, the first row would win.
constexpr OldType effectTypeConversionTable[] = {
    {1, 0, 1, 2, 0}, {1, 1, 1, 2, 0}, {1, 16, 1, 18, 0}, {1, 17, 1, 18, 0}, {1, 18, 1, 18, 0},
    {1, 32, 1, 48, 0}, {1, 33, 1, 48, 0}, {1, 48, 1, 32, 1}, {1, 64, 1, 64, 0}, {1, 65, 1, 64, 0},
    {1, 66, 1, 64, 0}, {1, 67, 1, 64, 0}, {1, 2, 1, 1, 0}, {1, 19, 1, 17, 0}, {1, 49, 1, 32, 0},
    {1, 8, 1, 0, 0}, {1, 9, 1, 0, 0}, {1, 24, 1, 16, 0}, {1, 25, 1, 16, 0}, {1, 56, 1, 32, 1},
    {2, 0, 2, 80, 0}, {2, 16, 2, 64, 0}, {2, 24, 2, 72, 0}, {2, 32, 0, 0, 0}, {2, 48, 2, 0, 0},
    {2, 64, 2, 48, 0}, {2, 72, 2, 48, 1}, {2, 80, 2, 32, 0}, {2, 88, 2, 40, 0}, {2, 96, 2, 16, 0},
    {3, 0, 13, 80, 0}, {3, 1, 13, 80, 0}, {3, 16, 0, 0, 0}, {3, 32, 0, 0, 0},
    {4, 0, 0, 0, 0}, {4, 1, 0, 0, 0}, {4, 2, 0, 0, 0},
    {5, 0, 3, 16, 2}, {5, 1, 3, 16, 2}, {5, 2, 3, 16, 2}, {5, 8, 3, 16, 2}, {5, 9, 3, 0, 2},
    {5, 16, 3, 32, 0}, {5, 17, 3, 32, 0}, {5, 18, 3, 32, 0}, {5, 24, 3, 32, 0}, {5, 32, 3, 48, 0},
    {5, 48, 3, 64, 0},
    {6, 0, 4, 16, 1}, {6, 1, 4, 16, 1}, {6, 8, 4, 16, 1}, {6, 16, 4, 16, 0}, {6, 32, 4, 0, 0},
    {6, 33, 4, 0, 0}, {6, 34, 4, 0, 0}, {6, 80, 4, 32, 0}, {6, 96, 4, 48, 0},
    {7, 0, 5, 0, 1}, {7, 8, 5, 0, 1}, {7, 32, 5, 16, 0}, {7, 33, 5, 16, 0}, {7, 48, 5, 0, 0},
    {7, 49, 5, 0, 0}, {7, 80, 5, 32, 0}, {7, 96, 5, 48, 0},
    {8, 0, 6, 16, 0}, {8, 16, 6, 0, 1}, {8, 17, 6, 0, 0}, {8, 80, 6, 32, 1}, {8, 81, 6, 32, 1},
    {8, 82, 6, 32, 1}, {8, 83, 6, 32, 1}, {8, 96, 6, 32, 1}, {8, 97, 6, 32, 1}, {8, 98, 6, 32, 1},
    {8, 99, 6, 32, 1}, {8, 112, 6, 32, 1}, {8, 113, 6, 32, 1}, {8, 114, 6, 32, 0},
    {9, 0, 7, 32, 6}, {9, 1, 7, 32, 0}, {9, 16, 7, 48, 0}, {9, 32, 7, 32, 6}, {9, 48, 7, 32, 7},
    {9, 49, 7, 16, 0}, {9, 64, 7, 48, 8}, {9, 65, 7, 48, 8},
    {10, 0, 8, 16, 0}, {10, 32, 0, 0, 0}, {10, 64, 7, 48, 9}, {10, 65, 7, 48, 9}, {10, 80, 8, 32, 1},
    {10, 81, 8, 32, 1},
    {11, 0, 13, 64, 1}, {11, 1, 13, 64, 3},
    {12, 0, 10, 0, 1}, {12, 1, 10, 0, 1}, {12, 2, 10, 0, 1}, {12, 32, 10, 0, 0}, {12, 33, 10, 0, 0},
    {12, 16, 10, 16, 1}, {12, 17, 10, 16, 1}, {12, 18, 10, 16, 1}, {12, 48, 10, 16, 0},
    {12, 49, 10, 16, 0}, {12, 64, 10, 16, 1}, {12, 65, 10, 16, 1},
    {13, 0, 11, 0, 0}, {13, 16, 0, 0, 0}, {13, 32, 11, 16, 0}, {13, 48, 0, 0, 0}, {13, 80, 11, 32, 0},
    {14, 0, 0, 0, 0}, {14, 16, 12, 48, 0}, {14, 32, 12, 96, 0}, {14, 48, 0, 0, 0}, {14, 64, 12, 64, 0},
    {14, 80, 12, 80, 0},
    {15, 0, 13, 0, 4}, {15, 1, 13, 0, 5}, {15, 16, 13, 16, 0}, {15, 32, 0, 0, 0}, {15, 48, 0, 0, 0},
    {15, 64, 13, 32, 0}, {15, 80, 0, 0, 0}, {15, 96, 13, 48, 0}, {15, 112, 12, 0, 0},
    {15, 113, 12, 16, 0}, {15, 120, 12, 32, 0},
};
// clang-format on

// Of 61 steps between 20 Hz and 20 kHz, the next one among those of the new equaliser, which has twice as
// many and begins at 16 Hz.
constexpr int nearestFrequencyIndex(int old) {
    // A number beyond the old scale becomes the lowest step.
    if (old > 60) return 0;
    const bool roundedDown = old == 36 || old == 56; // 1.2 and 12 kHz
    // Step 0 becomes 4 and step 60 becomes 124. Step 36 becomes 75 and not 76, because its
    // neighbour below is nearer.
    return 2 * old + (roundedDown ? 3 : 4);
}

// Q was a number of tenths. Now it is one of 61 steps, twelve of which double it, from 0.50 on.
int nearestQIndex(int tenths) {
    int nearest = 0;
    double least = 1e9;
    for (int step = 0; step <= 60; ++step) {
        // Compared are values rounded to hundredths: step 0 is 0.50, step 12 is 1.00 and step 60
        // is 16.00.
        const double q = std::round(50 * std::exp2(step / 12.0)) / 100;
        // For 7 tenths, step 5 (0.67) is 0.03 away and step 6 (0.71) only 0.01, so 6 is the
        // result. A tie keeps the lower step, and values outside the scale end at 0 or 60.
        if (const double distance = std::abs(tenths / 10.0 - q); distance < least) {
            least = distance;
            nearest = step;
        }
    }
    return nearest;
}

// "own" is the old value under the same number, "standard" the one that the new type starts with.
int changed(Change change, const Parameters& old, int standard, int own) {
    const int value = change.from > 0 ? old[change.from - 1u] : 0;
    switch (change.rule) {
    case Change::Keep:
        return own;
    case Change::Default:
        return standard;
    case Change::Zero:
        return 0;
    case Change::Old:
        return value;
    case Change::Frequency:
        return nearestFrequencyIndex(value);
    case Change::Gain:
        // The old middle of 64 becomes 180, and each old step counts ten: 65 becomes 190.
        return (value - 64) * 10 + 180;
    case Change::Q:
        return nearestQIndex(value);
    case Change::Percent:
        // Scales 0 to 127 to 0 to 100, rounded to the nearest in whole numbers: 127 gives 25527 /
        // 254 = 100, and 64 gives 12927 / 254 = 50.
        return (value * 200 + 127) / 254;
    }
    return own;
}

struct Effect {
    std::uint16_t msb, lsb, preset;
    Parameters parameters;
};

// The type and its parameters, in two bytes of seven bits each.
Effect calvenneEffect(OlderRecord record, CMA::EffectParameterSpecTableInterface& spec) {
    // This form stores no preset, so it is always 0 here.
    Effect effect{record[0], record[1], 0, {}};
    for (std::size_t i = 0; i < parameterSum; ++i)
        effect.parameters[i] = pair(static_cast<int>(2 + 2 * i)).in(record);
    const auto* type = std::ranges::find_if(effectTypeConversionTable, [&](const OldType& old) {
        return old.oldMsb == effect.msb && old.oldLsb == effect.lsb;
    });
    // A type that the table doesn't know keeps its numbers and its parameters unchanged.
    if (type == std::end(effectTypeConversionTable)) return effect;
    effect.msb = type->msb;
    effect.lsb = type->lsb;
    // The copy is needed because rows exchange parameters. In row 3, parameter 2 takes the old 3
    // and parameter 3 the old 2; read in place, the second would find what the first has just
    // written.
    const auto old = effect.parameters;
    for (std::size_t i = 0; i < parameterSum; ++i) {
        const auto index = static_cast<std::uint16_t>(CMA::EffectParam16::Parameter1 + i);
        const auto standard = spec.templateValue(index, type->msb, type->lsb, 0);
        // 14 bits are what a record had room for.
        effect.parameters[i] = changed(changes[type->change][i], old, standard, old[i]) & 0x3FFF;
    }
    return effect;
}

// Words, the low byte first: the type, two that are read by nobody, the preset and the parameters.
Effect brevandiEffect(OlderRecord record) {
    Effect effect{word(0).in(record), word(2).in(record), word(8).in(record), {}};
    for (std::size_t i = 0; i < parameterSum; ++i)
        effect.parameters[i] = word(static_cast<int>(10 + 2 * i)).in(record);
    return effect;
}

} // namespace

void fillEffect(CMA::EffectNodeBase& unit, OlderRecord record, EffectForm form) {
    using namespace CMA::EffectParam16;
    auto& block = unit.param16;
    // The cast isn't checked at run time: the unit's block must have a table of effect parameters
    // as its spec.
    auto& spec = static_cast<CMA::EffectParameterSpecTableInterface&>(*block.getSpec());
    const auto effect = form == EffectForm::Brevandi ? brevandiEffect(record) : calvenneEffect(record, spec);
    block.write(TypeMsb, effect.msb);
    block.writeAnyway(TypeLsb, effect.lsb); // this one brings the type's own values
    block.write(TemplateNumber, effect.preset);
    // The parameters have to come last, or the values that arrive with the type would replace
    // them.
    for (std::size_t i = 0; i < parameterSum; ++i)
        block.write(static_cast<std::uint16_t>(Parameter1 + i), effect.parameters[i]);
}

void fillSystemEffect(CMA::SystemEffectNode& unit, OlderRecord record, EffectForm form) {
    fillEffect(unit, record, form);
    // The bytes behind the effect start at 34 (two of type, 32 of parameters) or at 44. The record
    // must hold one for each element of param8, as the index isn't checked.
    const auto wayBack = record.subspan(form == EffectForm::Brevandi ? 44 : 34);
    for (std::uint16_t i = 0; i < unit.param8.getElementSum(); ++i) unit.param8.write(i, wayBack[i]);
}

void fillInsertions(CMA::BlockNodeArray& units, OlderRecord first, EffectForm form) {
    // The Brevandi's parameters end at byte 42, but its units stand 44 bytes apart.
    const std::size_t distance = form == EffectForm::Brevandi ? 44 : 34;
    for (std::uint16_t i = 0; i < units.getElementSum(); ++i)
        fillEffect(*units.getElement(i), first.subspan(i * distance), form);
}

namespace {

using namespace CMA::MasterEqParam8;

// The older instruments had shapes for all bands.
constexpr Mapping<2> shapes[] = {
    {EqGain1, {0, 0}},   {EqQ1, {2, 2}},    {EqShape1, {3, 3}},   {EqGain2, {4, 4}},   {EqQ2, {6, 6}},
    {EqShape2, {7, 7}},  {EqGain3, {8, 8}}, {EqQ3, {10, 10}},     {EqGain4, {12, 11}}, {EqQ4, {14, 13}},
    {EqGain5, {16, 14}}, {EqQ5, {18, 16}},  {EqShape5, {19, 17}},
};
// Kept apart from the other bands' values because they are written in a different mode. In the
// first column each band takes four bytes; in the second, bands 3 and 4 take three, so the offsets
// differ from band 4 on.
constexpr Mapping<2> frequencies[] = {
    {EqFrequency1, {1, 1}},   {EqFrequency2, {5, 5}},   {EqFrequency3, {9, 9}},
    {EqFrequency4, {13, 12}}, {EqFrequency5, {17, 15}},
};

} // namespace

void fillMasterEq(CMA::MasterEqNode& equaliser, OlderRecord bands, EffectForm form) {
    // The order of EffectForm is the order of the columns, so neither can change alone.
    const auto column = static_cast<std::size_t>(form);
    fill(equaliser.param8, shapes, column, bands);
    equaliser.param8.changeCorrectType(false); // a stored frequency stays as it is
    fill(equaliser.param8, frequencies, column, bands);
    // Correction is on after this call, whatever it was before.
    equaliser.param8.changeCorrectType(true);
}

} // namespace ContSrv
