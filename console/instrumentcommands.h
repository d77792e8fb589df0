#pragma once

#include "console/reply.h"
#include "console/zentraimemapi.h"

#include <QElapsedTimer>
#include <QPointer>

#include <array>

// What the commands to the instrument wait for, and the editor's state for add-ons.
struct InstrumentCommands {
    struct VoiceSelect {
        Reply reply;
        QElapsedTimer sinceOwnChoice; // not valid when the console has chosen none
    };
    struct Callback {
        ZentraIMemAPI::NoteCallback function = nullptr;
        QPointer<QObject> receiver;
    };

    std::array<VoiceSelect, ZentraIMemAPI::partCount> voiceSelects;
    Reply store;
    Reply multiChosen;
    Reply voicesSent;
    Reply voicesSeen;

    int menuBarLocks = 0;
    std::atomic<bool> modal = false;
    std::mutex callbacksLock;
    Callback noteOn;
    Callback noteOff;
};
