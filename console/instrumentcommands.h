#pragma once

#include "console/zentraimemapi.h"

#include <QPointer>

#include <array>

// What the commands to the instrument wait for, and the editor's state for add-ons.
struct InstrumentCommands {
    struct Callback {
        ZentraIMemAPI::NoteCallback function = nullptr;
        QPointer<QObject> receiver;
    };

    std::array<std::atomic<bool>, ZentraIMemAPI::partCount> waitsForVoice{};
    int menuBarLocks = 0;
    bool modal = false;
    Callback noteOn;
    Callback noteOff;
};
