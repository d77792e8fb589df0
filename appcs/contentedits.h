#pragma once

#include "appcs/export.h"
#include "contsrv/data.h"

#include <map>
#include <string_view>

// Edits of stored voices and multis. They change the bytes that they are about and no others, as models would
// correct what they know otherwise.
namespace ContSrv {

// Gives the elements that play a waveform of the user the number that the map has for theirs. Data that ends
// too soon is answered with a failure, once the elements in front have their numbers.
[[nodiscard]] SONORAK_TARNAPPCS_EXPORT std::uint32_t
exchangeVoiceWaveformNumbers(Data& voice, const std::map<std::uint32_t, std::uint32_t>& waveforms);

// Keeps the first 20 characters. Data without a name stays as it is: ContRes_BadFileFormat.
SONORAK_TARNAPPCS_EXPORT std::uint32_t renameProgram(Data& voiceOrMulti, std::string_view name);

// Whether a part of the multi plays a voice of one of the user's banks.
[[nodiscard]] SONORAK_TARNAPPCS_EXPORT bool hasUserVoiceInMulti(const Data& multi);

} // namespace ContSrv
