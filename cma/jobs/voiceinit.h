#pragma once

#include "cma/jobs/jobreceiver.h"

#include <span>

namespace CMA {

class JobTools;

// Gives the voice of a part the values of the initial voice of that type.
void initializeVoice(JobTools& tools, std::uint16_t part, std::uint8_t voiceType);

// The same for what is selected. The rest keeps its values, and the instrument gets them again.
//
// As jobs, for the user, they initialise the voice of voice mode.
class SONORAK_TARNCMA_EXPORT JobVoiceInitNormal : public JobReceiver {
public:
    explicit JobVoiceInitNormal(JobTools& tools) : JobReceiver(EvtTyp_JobVoiceInit_Normal), m_tools(tools) {}

    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;

    std::uint32_t initialize(std::uint16_t part, bool all, bool waves, bool common, std::uint8_t elementMask);

private:
    JobTools& m_tools;
};

class SONORAK_TARNCMA_EXPORT JobVoiceInitDrum : public JobReceiver {
public:
    explicit JobVoiceInitDrum(JobTools& tools) : JobReceiver(EvtTyp_JobVoiceInit_Drum), m_tools(tools) {}

    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;

    // With `all`, the waves of all keys are initialised too.
    std::uint32_t initialize(std::uint16_t part, bool all, bool waves, bool common,
                             std::span<const bool> keys);

private:
    JobTools& m_tools;
};

} // namespace CMA
