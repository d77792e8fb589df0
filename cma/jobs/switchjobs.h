#pragma once

#include "cma/jobs/jobreceiver.h"

namespace CMA {

// Switches the insertion effects of all parts off.
class SONORAK_TARNCMA_EXPORT ExecInsEffAllOff : public JobReceiver {
public:
    using JobReceiver::JobReceiver;

    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;
};

// Switches the arpeggios of all parts off.
class SONORAK_TARNCMA_EXPORT ExecArpSwAllOff : public JobReceiver {
public:
    using JobReceiver::JobReceiver;

    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;
};

} // namespace CMA
