/*
 * Reads from the preferences what each group is to do in a synchronisation, and corrects that by
 * whose work the data are, so that a caller can see whether the two agree.
 */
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
    const auto data = static_cast<CSyncManager::Group>(group);
    const UsersWork& work = memAPI.usersWork();
    const bool isOwn = group == CSyncManager::Voice ? work.isAll(data) : work.isWithin(data);
    // Own work wins over a stored toEditor of true; otherwise a stored false holds only for known
    // data.
    choice.toEditor = !isOwn && (choice.toEditor || !work.isKnown(data));
    // Switched off here, they also pass areOfferedAsStored(), whatever is stored.
    if (group == CSyncManager::Voice && !choice.toEditor) choice.isOn = false;
    return choice;
}

bool SyncChoice::areOfferedAsStored(ZentraIMemAPI& memAPI) {
    return std::ranges::all_of(std::array{CSyncManager::Global, CSyncManager::Current, CSyncManager::Voice},
                               [&](int group) {
                                   const SyncChoice choice = offered(memAPI, group);
                                   return !choice.isOn || choice == stored(memAPI, group);
                               });
}
