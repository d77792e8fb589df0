#pragma once

#include "contsrv/genericwavefile.h"

namespace ContSrv {

// A WAVE or AIFF file of the disk. Null when it can't be read. One that is written goes to the disk by its
// getDiskFile().
std::unique_ptr<GenericWaveFile> openSampleFile(const std::string& path, bool isWave, std::uint32_t openMode,
                                                std::uint32_t projectId, std::uint32_t& result);

} // namespace ContSrv
