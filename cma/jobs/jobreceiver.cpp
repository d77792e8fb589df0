/*
 * Passes an event of the right type on by the kind byte that leads its argument; an event without
 * argument counts as the main operation.
 */
#include "cma/jobs/jobreceiver.h"

namespace CMA {

std::uint32_t JobReceiver::receiveEvent(std::uint32_t eventType, EvtSrv::MemoryHolder* arg,
                                        EvtSrv::MemoryHolder* ret) {
    if (eventType != m_eventType) return JOB::Result_DoNothing;
    if (!arg) return execEvent(nullptr, ret);
    const auto kind = arg->read<std::uint8_t>();
    return kind <= JOB::Kind_Main ? execEvent(arg, ret) : execOther(arg, ret, kind);
}

} // namespace CMA
