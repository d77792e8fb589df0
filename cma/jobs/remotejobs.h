#pragma once

#include "cma/jobs/jobreceiver.h"

namespace ContSrv {
class Data;
}

namespace CMA {

// Loads a stored remote template, or the initial one where none is stored.
class SONORAK_TARNCMA_EXPORT RemoteReflect : public JobReceiver {
public:
    explicit RemoteReflect(JobTools* tools, std::uint32_t eventType = EvtTyp_ReflectOfRemote)
        : JobReceiver(tools, eventType) {}

    // The template's number.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;

    std::uint32_t reflectRemote(std::uint8_t number);
    // The stored template of that number. With `makeInitial`, the initial one stands in for a missing one.
    std::uint32_t getRemoteData(std::uint32_t number, ContSrv::Data& out, bool makeInitial);
    // False when the data is cut, which changes nothing.
    bool recallRemoteData(ContSrv::Data* data);
};

// Stores the live remote template and makes it the current one. A store that fails changes nothing.
class SONORAK_TARNCMA_EXPORT JobRemoteStore : public JobReceiver {
public:
    using JobReceiver::JobReceiver;

    // The template's number, and whether it is to become the instrument's.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;

    std::uint32_t storeRemoteContent(std::uint32_t number);
};

} // namespace CMA
