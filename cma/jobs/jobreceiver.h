#pragma once

#include "cma/export.h"
#include "cma/jobs/requests.h"

namespace CMA {

// An operation on whole programs, asked for by an event of one type at the assistant's port. It answers one
// of the results of CMA::JOB.
class SONORAK_TARNCMA_EXPORT JobReceiver {
public:
    explicit JobReceiver(std::uint32_t eventType) : m_eventType(eventType) {}
    virtual ~JobReceiver() = default;

    // The main operation. The holder is read from behind the kind; either holder may be null.
    virtual std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) {
        return JOB::Result_Void;
    }
    // The operation of another kind.
    virtual std::uint32_t execOther(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret, std::uint8_t kind) {
        return JOB::Result_Void;
    }

    // Result_DoNothing when the event is not this job's.
    std::uint32_t receiveEvent(std::uint32_t eventType, EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret);
    std::uint32_t getEventType() const { return m_eventType; }

private:
    std::uint32_t m_eventType;
};

} // namespace CMA
