#include "appcs/stationserver.h"
#include "platform/environment.h"
#include "syssrv/utilsrv/applicationmanager.h"

#include <mutex>
#include <string_view>

// The content server as a component of the launcher. Its presets and the user's contents lie below the
// folders that two variables name.
//
//   --start-local   only this process finds the catalogue
//   --k76, --k88    the instrument's keys; the last one counts

extern "C" SONORAK_TARNAPPCS_EXPORT void* libtarnappcs_init(int count, char** arguments,
                                                            UtilSrv::ApplicationManager* manager) {
    bool isLocal = false;
    auto clavierType = ContSrv::ClavierType_76;
    for (const std::string_view argument : std::span(arguments, count)) {
        if (argument == "--start-local") isLocal = true;
        if (argument == "--k76") clavierType = ContSrv::ClavierType_76;
        if (argument == "--k88") clavierType = ContSrv::ClavierType_88;
    }
    const auto root = [](const char* variable) { return environmentVariable(variable).value_or(""); };
    auto capacities = ContSrv::instrumentCapacities;
    capacities.remotes = 50;
    auto* portManager = manager->getEventPortManager();
    const std::lock_guard lock(*portManager);
    return new ContSrv::StationServer(portManager, capacities, root("BREVANDI_EDITOR_PRESET").c_str(),
                                      root("BREVANDI_EDITOR_USER").c_str(), isLocal, clavierType);
}

extern "C" SONORAK_TARNAPPCS_EXPORT void libtarnappcs_fin(void* handle) {
    auto* server = static_cast<ContSrv::StationServer*>(handle);
    if (!server) return;
    server->stop(); // its thread may need the lock to end
    const std::lock_guard lock(*server->getEventPortManager());
    delete server;
}
