#pragma once

#include "cma/jobtools/jobtools.h"
#include "cma/models/programselector.h"
#include "cma/tables/elements.h"
#include "contsrv/data.h"

// The voices of the parts, as whole programs.
//
// In voice mode, a voice has its own reverb, chorus, part EQ and arpeggio. Elsewhere these belong to the
// multi, except for the arpeggio of the part, which can follow the voice.
namespace CMA {

// What a program is loaded for.
enum class LoadFor : std::uint8_t {
    Selection, // it takes the place of another: solo, mute and assignable switches go off
    Return,    // it comes back, or along with another program: they stay
    Trial,     // as a selection, but for a while: the marks of edited programs stay
};

// What the mode selects for a part; the bank select and program 0 in none.
ProgramSelection currentVoice(JobTools& tools, std::uint16_t part);
std::uint32_t contentNumberOf(const ProgramSelection& voice);
// Selects a voice there. With `load`, that loads it. Result_ArgumentError when there is no such place.
std::uint32_t selectVoice(JobTools& tools, std::uint16_t part, const ProgramSelection& voice, bool load);

// Loads a stored voice into a part, or an initial one where none is stored. "Program Change Begins" and
// "Program Change Finish" are announced around it.
SONORAK_TARNCMA_EXPORT void loadVoice(JobTools& tools, std::uint16_t part, std::uint32_t contentNumber,
                                      LoadFor purpose);
// The voice that the part selects.
void loadCurrentVoice(JobTools& tools, std::uint16_t part, LoadFor purpose);
// The voice that plays the click. One that is missing leaves the voice as it is.
std::uint32_t loadClickVoice(JobTools& tools, std::uint32_t contentNumber);
std::uint32_t loadClickVoice(JobTools& tools); // of the click type that the system has set

// The bytes of a part's voice, as they are stored, and the part that gets them back. The records that don't
// belong to the voice now are those of another voice's data, or else empty; they are read over again. The
// instrument doesn't hear of what comes back.
ContSrv::Data keepVoice(JobTools& tools, std::uint16_t part, ContSrv::Data* otherVoice = nullptr);
void restoreVoice(JobTools& tools, std::uint16_t part, ContSrv::Data data);
// Of a stored voice, or of an initial one where it is missing or cut.
ContSrv::Data readStoredVoice(JobTools& tools, std::uint32_t contentNumber);
// Whether a part plays its voice as that is stored. The effects and arpeggios of parts don't count.
SONORAK_TARNCMA_EXPORT bool isVoiceStored(JobTools& tools, std::uint16_t part);

// Whether a new voice brings the part its arpeggio.
bool isArpeggioOfVoice(JobTools& tools, std::uint16_t part);
bool isProgramChange(JobTools& tools); // from outside, which leaves the arpeggio alone
// The elements that the voice plays.
std::uint16_t usedElementSum(VoiceParameterModel& voice);

// Give the tone generator the waveforms that the elements of a voice play. An element whose waveform of the
// user is missing has no keybanks.
enum WaveBank : std::uint8_t { WaveBank_Preset, WaveBank_User };
void loadWaveform(JobTools& tools, std::uint16_t part, std::uint16_t element, std::uint16_t waveform,
                  std::uint8_t bank);
void loadWaveforms(JobTools& tools, std::uint16_t part);
// Again for all elements with waveforms of the user, when these have changed.
void reloadUserWaveforms(JobTools& tools);

} // namespace CMA
