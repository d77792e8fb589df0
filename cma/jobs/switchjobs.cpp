/*
 * Each of the two jobs hands its request to a single call of the job tools and answers success
 * without looking at the arguments.
 */
#include "cma/jobs/switchjobs.h"

#include "cma/jobtools/jobtools.h"

namespace CMA {

std::uint32_t ExecInsEffAllOff::execEvent(EvtSrv::MemoryHolder*, EvtSrv::MemoryHolder*) {
    m_tools->turnoffAllInsertionSwitch();
    return JOB::Result_Success;
}

std::uint32_t ExecArpSwAllOff::execEvent(EvtSrv::MemoryHolder*, EvtSrv::MemoryHolder*) {
    m_tools->turnoffAllArpeggioSwitch();
    return JOB::Result_Success;
}

} // namespace CMA
