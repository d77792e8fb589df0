#pragma once

#include "addons/effects/yeffect.h"
#include "platform/guid.h"

namespace CMA {
struct EffectParameterSpecTable;
}

// One of the instrument's modelled effects, as its panel edits it.
struct SONORAK_EFFECTS_EXPORT OstraEffect {
    struct Parameter {
        const char* name;
        int slot; // of the instrument's effect; -1 for one that only the editor has
        YParameterStorage::Kind kind = YParameterStorage::Kind::continuous;
        const char* label = "";
    };
    struct Preset {
        const char* name;
        std::span<const float> values;
    };

    const char* name;
    GUID feature; // the id of its add-on
    const CMA::EffectParameterSpecTable& type;
    std::span<const Parameter> parameters;
    std::span<const Preset> presets;
    int meters = 0, meterSteps = 0; // the instrument tells a level as a number of steps

    int parameterWithSlot(int slot) const; // -1 when there is none
    // A meter's place from 0 to 1, in the middle of its step.
    float meterToNormalised(int level) const;
};

namespace OstraEffects {

SONORAK_EFFECTS_EXPORT extern const OstraEffect touchWah, autoWah, pedalWah, compressor, phaserMono,
    phaserStereo, flanger, reverbHall, reverbRoom, equaliser;

// With a core that lets sound through, as the instrument makes the effect, and shows the followed controller
// on the meters.
SONORAK_EFFECTS_EXPORT std::unique_ptr<YEffect> make(const OstraEffect& effect);

} // namespace OstraEffects
