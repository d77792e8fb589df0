#pragma once

#include "cma/client/clientinterface.h"

namespace CMA {

// The same client for callers that have their flags as numbers.
class SONORAK_TARNCMA_EXPORT ModelInterface : public ClientInterface {
public:
    using ClientInterface::ClientInterface;

    std::uint32_t jobVoiceInitNormal(std::uint8_t all, std::uint8_t waves, std::uint8_t common,
                                     std::uint8_t elementMask) {
        if (all) return ClientInterface::jobVoiceInitNormal();
        return ask(InitNormalVoice{false, waves != 0, common != 0, elementMask});
    }
    std::uint32_t jobVoiceInitDrum(std::uint8_t all, std::uint8_t waves, std::uint8_t common,
                                   std::uint8_t oneKey, std::uint8_t key) {
        return all ? ClientInterface::jobVoiceInitDrum()
                   : ClientInterface::jobVoiceInitDrum(waves, common, oneKey, key);
    }
    std::uint32_t jobMixInit(std::uint8_t all, std::uint8_t gm, std::uint8_t common, std::uint16_t partMask,
                             std::uint8_t audioInputMask) {
        return tell(InitMix{all != 0, gm != 0, common != 0, partMask, audioInputMask});
    }
};

} // namespace CMA
