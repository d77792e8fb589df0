#pragma once

#include "cma/jobs/jobreceiver.h"

namespace ContSrv {
class Data;
}

namespace CMA {

// Loads the system settings after the content server has loaded their file. Its event asks for nothing.
class SONORAK_TARNCMA_EXPORT SystemReflect : public JobReceiver {
public:
    using JobReceiver::JobReceiver;

    // A file that can't be read leaves the initial settings. The voice of the click comes with them.
    void loadSystemFile(const char* path);

private:
    std::uint32_t reflectSystemFile(const char* path);
    bool recallSystemData(ContSrv::Data& data);
};

// Stores the system settings.
class SONORAK_TARNCMA_EXPORT SystemStore : public JobReceiver {
public:
    using JobReceiver::JobReceiver;

    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;

    std::uint32_t storeSystemContent();
};

} // namespace CMA
