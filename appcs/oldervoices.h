#pragma once

#include "appcs/mapping.h"
#include "contsrv/data.h"

namespace CMA {
class TemporaryCoreModel;
}

namespace ContSrv {

enum class OlderVoice : std::uint8_t {
    Calvenne,
    Drayk,
    Drum, // of both
    Brevandi,
    BrevandiRack,
    Sample, // a waveform that the Calvenne plays as a voice: its number and its name
};

// Appends the voice in the form of this instrument. The models are for the conversion to work in. A voice on
// a waveform of the user keeps it only where there are such waveforms. Of a record that is cut or too long
// nothing is written.
[[nodiscard]] std::uint32_t convertVoice(OlderVoice kind, OlderRecord record, Data& voice,
                                         CMA::TemporaryCoreModel& models, bool hasUserWaveforms);

} // namespace ContSrv
