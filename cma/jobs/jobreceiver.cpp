#include "cma/jobs/jobreceiver.h"

#include "syssrv/evtsrv/memoryholder.h"

namespace CMA {

std::uint32_t JobReceiver::receiveEvent(std::uint32_t eventType, EvtSrv::MemoryHolder* arg,
                                        EvtSrv::MemoryHolder* ret) {
    if (eventType != m_eventType) return JOB::Result_DoNothing;
    if (!arg) return execEvent(nullptr, ret);
    const auto kind = arg->read<std::uint8_t>();
    return kind <= 1 ? execEvent(arg, ret) : execOther(arg, ret, kind);
}

JobReceiver* JobReceiver::getSubReceiver(std::uint32_t eventType) const {
    for (auto* receiver : m_subReceivers) {
        if (receiver->m_eventType == eventType) return receiver;
        if (auto* found = receiver->getSubReceiver(eventType)) return found;
    }
    return nullptr;
}

std::uint32_t JobReceiver::execSubEvent(std::uint32_t eventType, EvtSrv::MemoryHolder* arg,
                                        EvtSrv::MemoryHolder* ret) {
    auto* receiver = getSubReceiver(eventType);
    if (!receiver) return JOB::Result_Void;
    if (arg) arg->rewind();
    return receiver->receiveEvent(eventType, arg, ret);
}

} // namespace CMA
