#pragma once

#include "addons/effects/values.h"

#include <functional>
#include <vector>

// The parameters of an effect with their ranges, texts and presets. A value is kept as a place from 0 to 1 of
// its range, so that it stays there when the range changes; each preset keeps its own, also when they are
// edited. What isn't there reads as 0, and nothing is written there.
class SONORAK_EFFECTS_EXPORT YParameterStorage {
public:
    enum class Kind {
        continuous,
        list,    // of names; a plain value is a position
        onOrOff, // its names are those for 0 and 1
    };

    struct Parameter {
        std::string name{}, label{}; // the label is a unit, such as "Hz"
        Kind kind = Kind::continuous;
        float minimum = 0, maximum = 1;
        float step = 0; // of keys and wheel; 0: a hundredth
        const EffectValues::Curve* curve = nullptr;
        std::function<std::string(float plain)> text{};
        std::vector<std::string> names{}; // of a list, which they give its range
        int flags = 0;                    // the caller's
    };
    struct Preset {
        std::string name;
        std::vector<float> values; // plain
    };

    YParameterStorage() = default;
    YParameterStorage(std::vector<Parameter> parameters, const std::vector<Preset>& presets);

    int parameterCount() const { return static_cast<int>(m_parameters.size()); }
    const Parameter& parameter(int index) const { return m_parameters.at(index); }
    // False when it had this range already, or when there is nothing between the two.
    bool setRange(int index, float minimum, float maximum);

    int presetCount() const { return static_cast<int>(m_presets.size()); }
    int currentPreset() const { return m_current; }
    void setCurrentPreset(int preset);
    const std::string& presetName() const;
    void setPresetName(std::string name);

    // Of the current preset: as it is now, and as the preset came.
    float value(int index) const;
    float defaultValue(int index) const;
    void setValue(int index, float value);
    void setDefaultValue(int index, float value);
    float plainValue(int index) const { return toPlain(index, value(index)); }

    float toPlain(int index, float value) const;
    float fromPlain(int index, float plain) const;
    float stepBy(int index, float value, int steps) const;

    std::string text(int index, float plain) const;

private:
    struct Values {
        std::string name;
        std::vector<float> current, byDefault;
    };

    bool has(int index) const { return index >= 0 && index < parameterCount(); }
    float stepOf(const Parameter& parameter) const;

    std::vector<Parameter> m_parameters;
    std::vector<Values> m_presets;
    int m_current = 0;
};
