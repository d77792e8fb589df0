#pragma once

#include "console/csyncmanager.h"
#include "console/export.h"
#include "host/memapi/preferences.h"

class ZentraIMemAPI;

// Whether going online transfers the data of a group, and whether those of the instrument come to the editor.
// The groups are Global, Current and Voice.
struct SONORAK_CONSOLE_EXPORT SyncChoice {
    bool isOn = false, toEditor = false;

    bool operator==(const SyncChoice&) const = default;

    static SyncChoice stored(ZentraIMemAPI& memAPI, int group);
    // What a synchronisation begins with. The user's own work goes to the instrument, and so does what both
    // ends have had since the document began, if that is the stored choice. All else comes from there. Stored
    // voices never go without being told to, as the instrument's would be lost.
    static SyncChoice offered(ZentraIMemAPI& memAPI, int group);
    // Whether all that is switched on is offered as it is stored.
    static bool areOfferedAsStored(ZentraIMemAPI& memAPI);
};

// The preferences with the choice for each group.
struct SyncPreferences {
    int isOn, toEditor;
};
inline constexpr SyncPreferences syncPreferences[] = {
    {Preferences::synchronisesMaster, Preferences::masterToEditor},
    {Preferences::synchronisesCurrent, Preferences::currentToEditor},
    {Preferences::synchronisesVoices, Preferences::voicesToEditor},
};
