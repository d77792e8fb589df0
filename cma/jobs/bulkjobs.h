#pragma once

#include "cma/jobs/jobreceiver.h"

namespace CMA {

// Requests for bulk dumps. Whoever can ask the instrument for them derives from these and puts its jobs into
// the assistant's list.
template <std::uint32_t EventType>
class JobBulkBase : public JobReceiver {
public:
    explicit JobBulkBase(JobTools* tools) : JobReceiver(tools, EventType) {}

    std::uint32_t execEvent(EvtSrv::MemoryHolder*, EvtSrv::MemoryHolder*) override { return requestBulk(); }

protected:
    virtual std::uint32_t requestBulk() { return JOB::Result_Void; }
};

using JobSystemBulkBase = JobBulkBase<EvtTyp_JobSystemBulk>;
using JobMixBulkBase = JobBulkBase<EvtTyp_JobMixBulk>;
using JobNormalVoiceBulkBase = JobBulkBase<EvtTyp_JobNormalVoiceBulk>;
using JobDrumVoiceBulkBase = JobBulkBase<EvtTyp_JobDrumVoiceBulk>;
using JobPerformanceBulkBase = JobBulkBase<EvtTyp_JobPerfBulk>;
using JobMasterBulkBase = JobBulkBase<EvtTyp_JobMasterBulk>;
using JobRemoteBulkBase = JobBulkBase<EvtTyp_JobRemoteBulk>;
using JobAllBulkBase = JobBulkBase<EvtTyp_JobAllBulk>;

} // namespace CMA
