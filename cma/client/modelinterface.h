#pragma once

#include "cma/client/clientinterface.h"
#include "cma/jobs/eventtypes.h"

namespace CMA {

// The same client for callers that have their flags as numbers.
class SONORAK_TARNCMA_EXPORT ModelInterface : public ClientInterface {
public:
    using ClientInterface::ClientInterface;

    std::uint32_t jobVoiceInitNormal(std::uint8_t all, std::uint8_t waves, std::uint8_t common,
                                     std::uint8_t elementMask) {
        return all ? ClientInterface::jobVoiceInitNormal() : initNormalVoice(waves, common, elementMask);
    }
    std::uint32_t jobVoiceInitDrum(std::uint8_t all, std::uint8_t waves, std::uint8_t common,
                                   std::uint8_t oneKey, std::uint8_t key) {
        return all ? ClientInterface::jobVoiceInitDrum()
                   : ClientInterface::jobVoiceInitDrum(waves, common, oneKey, key);
    }
    std::uint32_t jobMixInit(std::uint8_t all, std::uint8_t gm, std::uint8_t common, std::uint16_t partMask,
                             std::uint8_t audioInputMask) {
        return request(false, EvtTyp_JobMixInit, 1, all, gm, common, partMask, audioInputMask);
    }
};

} // namespace CMA
