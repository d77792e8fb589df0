/*
 * Carries out the events that arrive at the port by offering them to the jobs, first the quiet
 * ones, then those added from outside, then those whose progress is shown. The first job that
 * answers anything but Result_DoNothing ends the search. Its result goes to the front of the
 * answer, while the return value only tells whether a job took the event.
 */
#include "base/ydebug.h"
#include "cma/assistant/assistant.h"
#include "cma/jobs/jobs.h"
#include "cma/models/additionalparametermodel.h"
#include "cma/tables/elements.h"

#include <algorithm>

namespace CMA {

namespace {

// Asks each job until one knows the event. Jobs may be asked for others meanwhile.
template <typename Receivers>
std::uint32_t execute(const Receivers& receivers, std::uint32_t eventType, EvtSrv::MemoryHolder* arg,
                      EvtSrv::MemoryHolder* ret) {
    // Goes by index and asks for the size each time, because a job may add to the list while it
    // runs, which would make iterators invalid.
    for (std::size_t i = 0; i < receivers.size(); ++i) {
        const auto result = receivers[i]->receiveEvent(eventType, arg, ret);
        if (result != JOB::Result_DoNothing) return result;
    }
    return JOB::Result_DoNothing;
}

} // namespace

std::uint32_t Assistant::receiveMain(const char*, std::uint32_t eventType, EvtSrv::MemoryHolder* arg,
                                     EvtSrv::MemoryHolder* ret) {
    // Holds the first place in the answer, so that the jobs write behind it. The real result
    // replaces it after the rewind below.
    if (ret) ret->write(JOB::Result_Void); // the jobs append what else they answer
    auto result = execute(m_jobs->quiet(), eventType, arg, ret);
    if (result == JOB::Result_DoNothing) result = execute(m_bulkReceivers, eventType, arg, ret);
    if (result == JOB::Result_DoNothing) {
        reportProgress(JobProgress::Started);
        result = execute(m_jobs->shown(), eventType, arg, ret);
        if (result == JOB::Result_Success) {
            reportProgress(JobProgress::Succeeded);
        } else if (EvtSrv::isFailure(result)) {
            BSTD::YDebug::dumpError("%s:%d [%s] ", "assistantjobs.cpp", __LINE__,
                                    "CMA::Assistant::receiveMain");
            BSTD::YDebug::dumpError("The event(job) Unknown error. \n");
            reportProgress(JobProgress::Failed);
        }
    }
    // No job took the event, so the answer keeps Result_Void.
    if (result == JOB::Result_DoNothing) return EvtSrv::EvtRes_DoNothing;
    if (ret) {
        ret->rewind();
        ret->write(result);
    }
    return EvtSrv::EvtRes_Success;
}

void Assistant::reportProgress(JobProgress progress) {
    auto* additional = getAdditionalModel();
    additional->dialogResult.param8.writeAnyway(ADD::DialogResultParam8::Execute,
                                                static_cast<std::uint8_t>(progress));
    additional->flush(0);
}

// Looks through the shown jobs before the added ones, while receiveMain asks them the other way
// round. The two agree as long as no event is in both lists.
JobReceiver* Assistant::findJob(std::uint32_t eventType) const {
    const auto isWanted = [=](const auto& job) { return job->getEventType() == eventType; };
    for (const auto* jobs : {&m_jobs->quiet(), &m_jobs->shown()})
        if (const auto job = std::ranges::find_if(*jobs, isWanted); job != jobs->end()) return job->get();
    const auto job = std::ranges::find_if(m_bulkReceivers, isWanted);
    return job == m_bulkReceivers.end() ? nullptr : *job;
}

bool Assistant::getJobReceiver(std::uint32_t eventType, std::vector<JobReceiver*>& out) const {
    auto* receiver = findJob(eventType);
    // Appends to what the caller already has in the list, and leaves it alone if there is no job.
    if (receiver) out.push_back(receiver);
    return receiver != nullptr;
}

} // namespace CMA
