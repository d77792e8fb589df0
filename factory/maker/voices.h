#pragma once

#include "contsrv/contenttypes.h"
#include "factory/invented/voicekinds.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Factory {

struct Voice {
    std::uint32_t number; // bank select MSB and LSB, and program
    invented::Category main;
    std::uint8_t sub;
    std::string_view sound; // empty for a drum voice
    std::string name;
    std::uint16_t arpeggio = 0; // the first of those that the voice starts with, and how many
    std::uint16_t arpeggios = 0;

    bool isDrum() const { return sound.empty(); }
    // It is filed as one that does.
    bool playsArpeggio() const;
};

// A record of a catalogue, where a name has its category in front. Arpeggios and waveforms have no files:
// their data never leaves the instrument.
ContSrv::_ContentInfo makeRecord(std::uint32_t number, unsigned main, unsigned sub, const std::string& name,
                                 const std::string& fileName = {});

struct Voices {
    std::vector<Voice> presets;
    std::vector<Voice> users;
};
Voices makeVoices();

} // namespace Factory
