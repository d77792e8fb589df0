#pragma once

#include "cma/export.h"
#include "syssrv/evtsrv/memoryholder.h"

#include <cstdint>

namespace CMA::JOB {

// The arguments of a job, each written as an item of its own behind the kind. Kinds 0 and 1 ask for the job's
// main operation; the meaning of 2 (end, recall) and 3 (begin, keep) is the job's. Rewind it before it is
// sent.
class SONORAK_TARNCMA_EXPORT ArgumentMemory : public EvtSrv::MemoryHolder {
public:
    explicit ArgumentMemory(std::uint8_t kind = 1) : MemoryHolder(1000) {
        if (kind != 0) write(kind);
    }
};

} // namespace CMA::JOB
