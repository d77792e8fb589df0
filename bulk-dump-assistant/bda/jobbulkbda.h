#pragma once

#include "bulk-dump-assistant/bda/bulkdumpassistant.h"
#include "cma/jobs/bulkjobs.h"

namespace BDA {

// Sends an edited program to the instrument.
template <typename Base, std::uint8_t HeaderMid>
class JobBulkBDA : public Base {
public:
    JobBulkBDA(BulkDumpAssistant* assistant, CMA::JobTools* tools) : Base(tools), m_assistant(assistant) {}

protected:
    std::uint32_t requestBulk() override { return m_assistant->sendEditedProgram(HeaderMid); }

private:
    BulkDumpAssistant* m_assistant;
};

using JobNormalVoiceBulkBDA = JobBulkBDA<CMA::JobNormalVoiceBulkBase, 0x0F>;
using JobDrumVoiceBulkBDA = JobBulkBDA<CMA::JobDrumVoiceBulkBase, 0x2F>;
using JobPerformanceBulkBDA = JobBulkBDA<CMA::JobPerformanceBulkBase, 0x4F>;
using JobMixBulkBDA = JobBulkBDA<CMA::JobMixBulkBase, 0x5F>;
using JobMasterBulkBDA = JobBulkBDA<CMA::JobMasterBulkBase, 0x7F>;

} // namespace BDA
