#pragma once

#include "factory/export.h"

#include <cstdint>
#include <string>

// What the instrument has from the start: the preset voices, templates, arpeggios and waveforms, and the
// voices that fill the user's banks until there are others.
namespace Factory {

// Enters the presets into the content store, under "<root>/Preset". They can only be read.
SONORAK_FACTORY_EXPORT void registerPresets(const std::string& root);
// Gives the user's area under "<root>/UserTemplate" the voices and the catalogue that it starts with, in the
// place of those that have the same names.
SONORAK_FACTORY_EXPORT void registerUserArea(const std::string& root);

// The content number of the voice that belongs to a preset arpeggio. These are numbered from 1 on; any other
// number gives ContSrv::ContentNumber_Void.
SONORAK_FACTORY_EXPORT std::uint32_t voiceOfArpeggio(std::uint32_t arpeggio);

} // namespace Factory
