#pragma once

#include "widgets/export.h"

#include <array>

// How loud a reverb is while it builds up and dies away, as a graph shows it.

enum class ReverbRoom { hall, room };

// Values of the effect's parameters.
struct ReverbSettings {
    int time = 0;         // up to 69
    int initialDelay = 0; // up to 127
    int roomSize = 0;     // up to 31
    int decay = 0;        // up to 63
};

// What a room has from the start.
SONORAK_WIDGETS_EXPORT ReverbSettings presetOf(ReverbRoom room);

// From 0 to 1 at sixty moments of the first four seconds, one of them where the reverb is loudest. Settings
// beyond their ranges count as the nearest within.
SONORAK_WIDGETS_EXPORT std::array<double, 60> reverbEnvelope(ReverbRoom room, const ReverbSettings& settings);
