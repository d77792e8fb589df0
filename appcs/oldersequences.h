#pragma once

#include "appcs/mapping.h"
#include "contsrv/data.h"

// Arpeggios, patterns and songs of the Calvenne generation.
namespace ContSrv {

// Append the content in the form of this instrument. Of a bad one nothing is written.
[[nodiscard]] std::uint32_t convertArpeggio(OlderRecord record, Data& arpeggio);
[[nodiscard]] std::uint32_t convertPattern(OlderRecord record, Data& pattern);
[[nodiscard]] std::uint32_t convertSong(OlderRecord record, Data& song);

} // namespace ContSrv
