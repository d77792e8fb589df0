#pragma once

#include "addons/addon.h"
#include "addons/effectpanels/export.h"
#include "addons/effects/ostraeffects.h"
#include "widgets/creverbgraph.h"

namespace Forms {
struct Form;
}

// A value that doesn't count at some values of two others. All three are slots of the effect.
struct Dependence {
    int slot;
    int first, second;
    bool (*counts)(int first, int second);
};

// The panel of a modelled effect.
struct EffectPanel {
    // Where the instrument can have the effect.
    enum Block { insertion, chorus, reverb, inputInsertion, master };

    const OstraEffect& effect;
    const Forms::Form& form;
    std::span<const Block> blocks; // one feature for each, in this order
    const Dependence* dependence = nullptr;
    int notInChorus = -1;                         // a slot that a send effect lacks
    int background = 0;                           // of the form
    CReverbGraph::Room room = CReverbGraph::hall; // of a reverb
};

namespace Panels {

SONORAK_EFFECTPANELS_EXPORT extern const EffectPanel touchWah, autoWah, pedalWah, compressor, phaserMono,
    phaserStereo, flanger, reverbHall, reverbRoom, equaliser;

inline constexpr const EffectPanel* all[] = {&touchWah,     &autoWah, &pedalWah,   &compressor, &phaserMono,
                                             &phaserStereo, &flanger, &reverbHall, &reverbRoom, &equaliser};

// The add-on that opens a panel.
SONORAK_EFFECTPANELS_EXPORT IGenericEditorPluginInterface* makeAddOn(const EffectPanel& panel);

} // namespace Panels
