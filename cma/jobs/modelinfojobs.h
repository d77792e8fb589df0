#pragma once

#include "cma/jobs/jobreceiver.h"

namespace CMA {

class CoreModel;

// Tell how large a live model is, for a client that makes a copy of it. The reply gets each count as an item
// of 16 bits.
namespace ModelCounts {
using Counts = std::vector<std::uint16_t>;
Counts ofMulti(CoreModel& models);  // parts, audio-input parts, insertion effects
Counts ofVoices(CoreModel& models); // parts, elements, insertion blocks
Counts ofWave(CoreModel& models);   // parts, elements, keybanks
Counts ofSystem(CoreModel& models); // audio-input parts, micro tunings, quick setups
Counts ofMaster(CoreModel& models); // zones
Counts ofRemote(CoreModel& models); // controllers
} // namespace ModelCounts

template <ModelCounts::Counts (*countsOf)(CoreModel&)>
class GetModelInfo : public JobReceiver {
public:
    using JobReceiver::JobReceiver;

    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;
};

using GetMultiModelInfo = GetModelInfo<ModelCounts::ofMulti>;
using GetVoiceModelInfo = GetModelInfo<ModelCounts::ofVoices>;
using GetWaveModelInfo = GetModelInfo<ModelCounts::ofWave>;
using GetSystemModelInfo = GetModelInfo<ModelCounts::ofSystem>;
using GetMasterModelInfo = GetModelInfo<ModelCounts::ofMaster>;
using GetRemoteModelInfo = GetModelInfo<ModelCounts::ofRemote>;

} // namespace CMA
