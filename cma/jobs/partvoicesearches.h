#pragma once

#include "cma/jobs/performancecreator.h"
#include "cma/jobs/voicecomparisons.h"

namespace CMA {

// The search for a voice by category, for a part of a multi. What the tried voices change in the part comes
// back together with the voice that was selected before.
class SONORAK_TARNCMA_EXPORT MultiTryComparisonOfVoiceCtgrySrch : public VoiceTryComparisonOfCtgrySrch {
public:
    using VoiceTryComparisonOfCtgrySrch::VoiceTryComparisonOfCtgrySrch;

    // Bank select MSB and LSB, program, and part.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;

protected:
    void saveVoiceSelect(std::uint16_t part) override;
    void restoreVoiceSelect(std::uint16_t part, bool keepProgramChange) override;
    // The edit recall is for voice mode.
    void setRecallEnabled(bool) override {}
    void copyToRecallBuffer(const ContSrv::Data&, std::uint16_t) override {}

private:
    void select(std::uint16_t part, const ProgramSelection& voice);

    std::uint8_t m_savedEditState = 0;
    ContSrv::Data m_savedArpeggio;
};

// The same for a part of a performance, or for one that the performance creator adds.
class SONORAK_TARNCMA_EXPORT PerfTryComparisonOfVoiceCtgrySrch : public MultiTryComparisonOfVoiceCtgrySrch {
public:
    PerfTryComparisonOfVoiceCtgrySrch(JobTools* tools, std::uint32_t eventType)
        : MultiTryComparisonOfVoiceCtgrySrch(tools, eventType), m_creator(tools, eventType) {}

    // Bank select MSB and LSB, program, and for a split its point and the side of the voice.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;

protected:
    // `keepEdited`, the part that the user comes from (16 bits), and kind, origin and target part of the
    // creator.
    std::uint32_t beginComparison(EvtSrv::MemoryHolder& arg) override;
    // `goBack` and `withEdited`.
    std::uint32_t endComparison(EvtSrv::MemoryHolder& arg) override;

private:
    PerformanceCreator m_creator;
    std::uint8_t m_part = 0;
    bool m_isCreating = false;
};

} // namespace CMA
