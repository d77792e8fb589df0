/*
 * Stores parameter values as places from 0 to 1 for each preset, and converts them to plain values
 * and texts according to the kind of parameter. Lists divide the range into equal slots, switches
 * split it in half, and continuous parameters use their curve, if they have one. Indexes are
 * checked on the way in, and NaN is turned into 0 before it can be stored.
 */
#include "addons/effects/yparameterstorage.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <utility>

namespace {

// Positions of a list that has `step` for each.
float placeOf(double position, float step) {
    // The middle of a slot survives rounding on the way back: with a step of 0.25, position 1
    // becomes 0.375, and 0.375 / 0.25 is cut to 1.
    return std::clamp(static_cast<float>((position + 0.5) * step), 0.0f, 1.0f);
}
int positionAt(float place, float step) {
    // Adding 0.5 rounds the number of slots, as 1 / step may fall just short of a whole number.
    // Place 1 would be one slot too far, so the clamp below returns it to the last.
    const int last = static_cast<int>(1 / step + 0.5) - 1;
    return std::clamp(static_cast<int>(place / step), 0, std::max(last, 0));
}

// What is no number counts as 0.
float number(float value) {
    return std::isnan(value) ? 0 : value;
}

float whole(float plain) {
    return std::isfinite(plain) ? std::trunc(plain) : 0;
}

} // namespace

YParameterStorage::YParameterStorage(std::vector<Parameter> parameters, const std::vector<Preset>& presets)
    : m_parameters(std::move(parameters)) {
    // Lists must have their steps before the presets are read, because fromPlain needs them to
    // find a place.
    for (Parameter& each : m_parameters) {
        if (each.names.empty()) continue;
        each.minimum = 0;
        each.maximum = static_cast<float>(each.names.size() - 1);
        each.step = 1.0f / static_cast<float>(each.names.size());
    }
    for (const Preset& preset : presets) {
        Values values{preset.name, std::vector<float>(m_parameters.size()), {}};
        // Parameters beyond the values of a preset stay at place 0, and surplus values are
        // ignored.
        for (int i = 0; i < std::min<int>(parameterCount(), static_cast<int>(preset.values.size())); ++i)
            values.current[i] = fromPlain(i, preset.values[i]);
        values.byDefault = values.current;
        m_presets.push_back(std::move(values));
    }
}

bool YParameterStorage::setRange(int index, float minimum, float maximum) {
    // Written as a negation so that NaN is refused too.
    if (!has(index) || !(minimum < maximum)) return false;
    Parameter& parameter = m_parameters[index];
    // Counts both ends: 0 to 3 has four positions, and so a step of 0.25.
    const float step = 1 / (maximum - minimum + 1);
    const auto wanted = std::tie(minimum, maximum, step);
    const auto own = std::tie(parameter.minimum, parameter.maximum, parameter.step);
    // The step is compared as well. A parameter from 0 to 1 with step 0 changes when given the
    // same range, since its step becomes 0.5.
    if (own == wanted) return false;
    std::tie(parameter.minimum, parameter.maximum, parameter.step) = wanted;
    return true;
}

void YParameterStorage::setCurrentPreset(int preset) {
    // Any other number leaves the selection alone, so it stays a valid index as long as there are
    // presets.
    if (preset >= 0 && preset < presetCount()) m_current = preset;
}

const std::string& YParameterStorage::presetName() const {
    // Static, because the caller gets a reference that must outlive this call.
    static const std::string none;
    return m_presets.empty() ? none : m_presets[m_current].name;
}

void YParameterStorage::setPresetName(std::string name) {
    if (!m_presets.empty()) m_presets[m_current].name = std::move(name);
}

float YParameterStorage::value(int index) const {
    return has(index) && !m_presets.empty() ? m_presets[m_current].current[index] : 0;
}

float YParameterStorage::defaultValue(int index) const {
    return has(index) && !m_presets.empty() ? m_presets[m_current].byDefault[index] : 0;
}

void YParameterStorage::setValue(int index, float value) {
    if (has(index) && !m_presets.empty()) m_presets[m_current].current[index] = number(value);
}

void YParameterStorage::setDefaultValue(int index, float value) {
    if (has(index) && !m_presets.empty()) m_presets[m_current].byDefault[index] = number(value);
}

float YParameterStorage::stepOf(const Parameter& parameter) const {
    // Never returning 0 matters for lists, where positionAt divides by the step.
    return parameter.step == 0 ? 0.01f : parameter.step;
}

float YParameterStorage::toPlain(int index, float value) const {
    if (!has(index)) return value;
    value = number(value);
    const Parameter& parameter = m_parameters[index];
    switch (parameter.kind) {
    case Kind::list:
        return static_cast<float>(positionAt(value, stepOf(parameter)));
    case Kind::onOrOff:
        return value < 0.5f ? 0 : 1;
    case Kind::continuous:
        break;
    }
    // Without a curve the place itself is the plain value, and the range plays no part.
    return parameter.curve ? parameter.curve->toPlain(value, parameter.minimum, parameter.maximum) : value;
}

float YParameterStorage::fromPlain(int index, float plain) const {
    if (!has(index)) return plain;
    plain = number(plain);
    const Parameter& parameter = m_parameters[index];
    switch (parameter.kind) {
    case Kind::list:
        return placeOf(whole(plain), stepOf(parameter));
    case Kind::onOrOff:
        return plain == 0 ? 0 : 1;
    case Kind::continuous:
        break;
    }
    // A logarithmic curve has no place for 0 and less.
    return parameter.curve ? number(parameter.curve->fromPlain(plain, parameter.minimum, parameter.maximum))
                           : plain;
}

float YParameterStorage::stepBy(int index, float value, int steps) const {
    if (!has(index)) return value;
    value = number(value);
    const Parameter& parameter = m_parameters[index];
    const float step = stepOf(parameter);
    switch (parameter.kind) {
    case Kind::list:
        // The ends hold instead of wrapping: one step past the last of four names gives 1.125,
        // which is limited to 1 and still reads as position 3.
        return placeOf(positionAt(value, step) + steps, step);
    case Kind::onOrOff:
        // The direction alone decides, whatever the value was; no steps at all also means off.
        return steps > 0 ? 1 : 0;
    case Kind::continuous:
        break;
    }
    return std::clamp(value + step * static_cast<float>(steps), 0.0f, 1.0f);
}

std::string YParameterStorage::text(int index, float plain) const {
    if (!has(index)) return {};
    const Parameter& parameter = m_parameters[index];
    if (parameter.kind == Kind::continuous) return parameter.text ? parameter.text(plain) : std::string();
    const float position = parameter.kind == Kind::onOrOff ? float(plain != 0) : whole(plain);
    // Checked while still a float, because casting a negative one to an unsigned index is
    // undefined.
    const bool named = position >= 0 && position < static_cast<float>(parameter.names.size());
    return named ? parameter.names[static_cast<std::size_t>(position)] : std::string();
}
