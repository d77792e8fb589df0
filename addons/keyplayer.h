#pragma once

#include "addons/export.h"
#include "host/memapi/imemapi.h"

#include <optional>

class ZentraIMemAPI;

// Plays the current part with the keys of a keyboard on the screen, one note at a time, with the velocity
// that the user prefers.
class SONORAK_ADDONS_EXPORT KeyPlayer {
public:
    explicit KeyPlayer(ZentraIMemAPI& memAPI);
    ~KeyPlayer() { release(); }
    KeyPlayer(const KeyPlayer&) = delete;
    KeyPlayer& operator=(const KeyPlayer&) = delete;

    void keyOn(int key, int velocity);
    void keyOff(int key, int velocity);
    void release() {
        if (m_held) keyOff(*m_held, 0);
    }

private:
    int channelOfPart() const;
    void send(int status, int key, int velocity);

    const MemAPIPointer m_memAPI;
    std::optional<int> m_held;
    int m_channel = 0; // of the last note
};
