#pragma once

#include "cma/jobs/jobreceiver.h"

namespace CMA {

// Gives the tone generator the waveform that an element of a voice plays. An element whose waveform of the
// user is missing has no keybanks.
class SONORAK_TARNCMA_EXPORT WaveformReflect : public JobReceiver {
public:
    using JobReceiver::JobReceiver;

    // Part, element, waveform and bank.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;

    void reflectWaveform(std::uint16_t waveform, std::uint8_t bank, std::uint16_t part,
                         std::uint16_t element);
    // Result_OpenContentsError when the user has no such waveform.
    std::uint32_t reflectUserWaveformFile(std::uint16_t waveform);
    void setKeybankTotalCount(std::uint16_t part, std::uint16_t element, std::uint16_t count);

protected:
    enum Bank : std::uint8_t { Bank_Preset, Bank_User };
};

// Does so again for all elements with waveforms of the user, when these have changed.
class SONORAK_TARNCMA_EXPORT UserWaveformReload : public WaveformReflect {
public:
    using WaveformReflect::WaveformReflect;

    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;

    // Of the parts that the current mode plays.
    void reloadUserWaveforms();

private:
    void reloadUserWaveformsOfPart(std::uint16_t part);
};

} // namespace CMA
