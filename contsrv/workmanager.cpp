#include "contsrv/workmanager.h"

namespace ContSrv {

WorkManager& WorkManager::master() {
    static WorkManager master;
    return master;
}

Work& WorkManager::getWork(EvtSrv::EventPortManager* manager) {
    auto& [lock, works] = master();
    const std::lock_guard guard(lock);
    // A port manager that goes takes the ports of its clients along. The next one may have its address.
    std::erase_if(works, [](const auto& entry) { return !entry.second->getEventPortManager(); });
    auto& work = works[manager];
    if (!work) work = std::make_unique<Work>(manager, nullptr);
    return *work;
}

} // namespace ContSrv
