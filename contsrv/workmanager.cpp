#include "contsrv/workmanager.h"

namespace ContSrv {

WorkManager& WorkManager::master() {
    static WorkManager master;
    return master;
}

Work& WorkManager::getWork(EvtSrv::EventPortManager* manager) {
    auto& [lock, works] = master();
    const std::lock_guard guard(lock);
    auto& work = works[manager];
    // A port manager takes its clients' ports along when it goes, and the next one may get its address.
    if (!work || !work->getEventPortManager()) work = std::make_unique<Work>(manager, nullptr);
    return *work;
}

} // namespace ContSrv
