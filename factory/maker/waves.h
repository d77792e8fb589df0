#pragma once

#include "contsrv/contenttypes.h"
#include "factory/invented/waves.h"

#include <vector>

namespace Factory {

struct WaveRange {
    std::uint16_t first;
    std::uint16_t count;
};
WaveRange wavesOf(invented::WaveCategory category);
// Of the drum piece with this index.
WaveRange wavesOfPiece(std::size_t piece);

std::vector<ContSrv::_ContentInfo> makeWaveforms();

} // namespace Factory
