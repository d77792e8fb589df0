#pragma once

#include <QByteArray>

#include <array>

// What edited programs are compared with, and the data of the mode that the editor isn't in.
struct CompareBuffers {
    // Both modes keep their images like this; that of one voice uses only the first.
    struct ModeData {
        bool present = false;
        QByteArray multi;
        QByteArray arpeggio;
        std::array<QByteArray, 16> voices;
        std::array<int, 16> voiceFlags{}; // which voices are edited
    };

    bool comparesMulti = false;
    bool comparesVoice = false;
    ModeData storedMulti;
    ModeData storedVoice;
};
