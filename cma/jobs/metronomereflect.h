#pragma once

#include "cma/jobs/voicerecallbase.h"

namespace CMA {

// Loads the voice that plays the click. One that is missing leaves the voice as it is.
class SONORAK_TARNCMA_EXPORT MetronomeReflect : public VoiceRecallBase {
public:
    explicit MetronomeReflect(JobTools* tools, std::uint32_t eventType = EvtTyp_ReflectOfMetronome)
        : VoiceRecallBase(tools, eventType) {}

    // Part, bank select MSB and LSB, and program.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;

    std::uint32_t reflectVoiceWithWaveformFiles(std::uint32_t contentNumber, std::uint16_t part);
    // Of the click type that the system has set.
    std::uint32_t reflectClickVoice();

private:
    void recallMetronomeVoiceData(ContSrv::Data* data, std::uint16_t part);
};

} // namespace CMA
