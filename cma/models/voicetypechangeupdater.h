#pragma once

#include "cma/models/triggerupdater.h"
#include "cma/models/voiceparametermodelmap.h"
#include "cma/tables/elements.h"

namespace CMA {

// Gives a voice as many elements as its new type has.
class VoiceTypeChangeUpdater : public TriggerUpdater<std::uint8_t> {
public:
    explicit VoiceTypeChangeUpdater(VoiceParameterModelMap& voices) {
        for (const auto& [part, voice] : voices.models()) watch(voice->common.type);
    }

protected:
    void trigger(ModelSrv::ModelPart* part, std::uint8_t, std::uint16_t) override {
        static_cast<VoiceParameterModel*>(part->getRoot())
            ->common.param8.writeDefault(VoiceCommonParam8::NumberOfElement, false);
    }
};

} // namespace CMA
