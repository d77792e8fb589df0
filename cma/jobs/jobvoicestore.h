#pragma once

#include "cma/jobs/voicerecallbase.h"

namespace CMA {

// Stores the voice of the first part and selects it. A store that fails changes nothing.
class SONORAK_TARNCMA_EXPORT JobVoiceStore : public VoiceRecallBase {
public:
    using VoiceRecallBase::VoiceRecallBase;

    // Bank select MSB and LSB, program, and whether the voice is to be loaded then.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;

protected:
    // With its name, its categories and the user's waveforms that it plays.
    std::uint32_t storeVoiceFile(std::uint32_t contentNumber, std::uint16_t part);
    // The voice can be stored, and is about to be.
    virtual void prepareVoice(std::uint16_t part) {}

private:
    void writeVoice(ContSrv::Data& content, std::uint16_t part);
    void setRelatedUserWaveforms(std::uint32_t contentNumber, std::uint16_t part);
};

// Stores the voice of any part of a multi, as it sounds there: with the part's settings.
class SONORAK_TARNCMA_EXPORT JobMixVoiceStore : public JobVoiceStore {
public:
    using JobVoiceStore::JobVoiceStore;

    // Part, bank select MSB and LSB, and program.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;

protected:
    void prepareVoice(std::uint16_t part) override;

private:
    std::uint32_t checkTarget(std::uint32_t contentNumber, std::uint16_t bankIndex, std::uint8_t voiceType);
    void markOtherParts(std::uint32_t contentNumber, std::uint16_t storedPart);
};

} // namespace CMA
