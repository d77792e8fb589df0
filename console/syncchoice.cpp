#include "console/syncchoice.h"

#include "console/userswork.h"
#include "console/zentraimemapi.h"

#include <algorithm>

SyncChoice SyncChoice::stored(ZentraIMemAPI& memAPI, int group) {
    const auto& [isOn, toEditor] = syncPreferences[group];
    return {memAPI.preference(isOn).value_or(0) != 0, memAPI.preference(toEditor).value_or(0) != 0};
}

SyncChoice SyncChoice::offered(ZentraIMemAPI& memAPI, int group) {
    SyncChoice choice = stored(memAPI, group);
    if (!choice.toEditor || !memAPI.usersWork().isWithin(static_cast<CSyncManager::Group>(group)))
        return choice;
    (group == CSyncManager::Voice ? choice.isOn : choice.toEditor) = false;
    return choice;
}

bool SyncChoice::areOfferedAsStored(ZentraIMemAPI& memAPI) {
    return std::ranges::all_of(std::array{CSyncManager::Global, CSyncManager::Current, CSyncManager::Voice},
                               [&](int group) {
                                   const SyncChoice choice = stored(memAPI, group);
                                   return !choice.isOn || choice == offered(memAPI, group);
                               });
}
