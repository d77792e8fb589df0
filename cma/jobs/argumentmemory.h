#pragma once

#include "cma/export.h"
#include "syssrv/evtsrv/memoryholder.h"

#include <cstdint>

namespace CMA::JOB {

// What a job is asked for: its main operation, or another one, whose meaning is the job's.
enum Kind : std::uint8_t {
    Kind_Main = 1,  // 0 too
    Kind_End = 2,   // or recall what was kept
    Kind_Begin = 3, // or keep the edited program
};

// The arguments of a job, each written as an item of its own behind the kind. Rewind it before it is sent.
class SONORAK_TARNCMA_EXPORT ArgumentMemory : public EvtSrv::MemoryHolder {
public:
    explicit ArgumentMemory(std::uint8_t kind = Kind_Main) : MemoryHolder(1000) {
        if (kind != 0) write(kind);
    }
};

} // namespace CMA::JOB
