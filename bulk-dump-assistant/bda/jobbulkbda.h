/*
 * Ties one event type to one kind of program: when the event arrives, the assistant sends the
 * program that the stored header mid names.
 */
#pragma once

#include "bulk-dump-assistant/bda/bulkdumpassistant.h"
#include "cma/jobs/jobreceiver.h"

namespace BDA {

// Sends an edited program to the instrument.
class JobBulkBDA : public CMA::JobReceiver {
public:
    JobBulkBDA(BulkDumpAssistant& assistant, std::uint32_t eventType, std::uint8_t headerMid)
        : JobReceiver(eventType), m_assistant(assistant), m_headerMid(headerMid) {}

    // Neither holder is used; the outcome is the return value alone.
    std::uint32_t execEvent(EvtSrv::MemoryHolder*, EvtSrv::MemoryHolder*) override {
        return m_assistant.sendEditedProgram(m_headerMid);
    }

private:
    // Not owned, so it must outlive the job.
    BulkDumpAssistant& m_assistant;
    std::uint8_t m_headerMid;
};

} // namespace BDA
