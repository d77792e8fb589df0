#pragma once

#include "cma/jobs/jobreceiver.h"

namespace CMA {

// Stores the live multi and makes it the current one. A store that fails changes neither the selection nor
// the mark that the multi is edited.
//
// It is complete only when the content server has answered, which it does while it is asked.
class SONORAK_TARNCMA_EXPORT JobMixStore : public JobReceiver {
public:
    using JobReceiver::JobReceiver;

    // The multi's number, and whether its mixing voices go along, whether it is to be selected, and, with 2,
    // the instrument to be told. The reply gets the result, as the job answers Result_Void where all went
    // well.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;

    void completeMixStore();

private:
    std::uint32_t storeMulti(bool copyMixingVoices);

    static constexpr std::uint8_t NoNumber = 0xFF;

    std::uint8_t m_number = NoNumber;
    bool m_select = false;
    bool m_notify = false;
};

class SONORAK_TARNCMA_EXPORT JobPerformanceStore : public JobReceiver {
public:
    using JobReceiver::JobReceiver;

    // Bank select MSB and LSB, number, and whether the performance is to be selected.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;
};

} // namespace CMA
