#pragma once

#include "cma/jobs/argumentmemory.h"
#include "cma/jobs/jobreceiver.h"

namespace CMA {

// A job that lets the user hear something else and then brings back what was edited. JOB::Kind_Begin keeps
// that, JOB::Kind_End recalls it; the main operation is that of the job below.
template <typename Job>
class SONORAK_TARNCMA_EXPORT Comparison : public Job {
public:
    using Job::Job;

    std::uint32_t execOther(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*, std::uint8_t kind) override {
        if (!arg) return JOB::Result_NoneArgumentBufferError;
        if (kind == JOB::Kind_Begin) return beginComparison(*arg);
        if (kind == JOB::Kind_End) return endComparison(*arg);
        return JOB::Result_ArgumentError;
    }

protected:
    virtual std::uint32_t beginComparison(EvtSrv::MemoryHolder& arg) = 0;
    virtual std::uint32_t endComparison(EvtSrv::MemoryHolder& arg) = 0;
};

} // namespace CMA
