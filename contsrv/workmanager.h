#pragma once

#include "contsrv/work.h"

#include <map>
#include <mutex>

namespace ContSrv {

// Keeps the content client of each port manager for the code that has none of its own. Any thread may ask.
class SONORAK_TARNCONTSRV_EXPORT WorkManager {
public:
    // The client lives as long as its port manager.
    static Work& getWork(EvtSrv::EventPortManager* manager);

private:
    static WorkManager& master();

    std::mutex m_lock;
    std::map<EvtSrv::EventPortManager*, std::unique_ptr<Work>> m_works;
};

} // namespace ContSrv
