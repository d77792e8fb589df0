/*
 * Brings a sample file from the disk to its store path and opens it there as WAVE or AIFF.
 */
#include "contsrv/samplefile.h"

#include "contsrv/aiffile.h"
#include "contsrv/wavfile.h"

namespace ContSrv {

std::unique_ptr<GenericWaveFile> openSampleFile(const std::string& path, bool isWave, std::uint32_t openMode,
                                                std::uint32_t projectId, std::uint32_t& result) {
    auto disk = std::make_unique<DiskFile>(path);
    // Writing skips the load, as the file need not exist yet.
    result = openMode == OpenMode_Write ? ContRes_Success : disk->load();
    if (result != ContRes_Success) return nullptr;
    std::unique_ptr<GenericWaveFile> file;
    if (isWave)
        file = std::make_unique<WavFile>(disk->getStorePath(), openMode, projectId);
    else
        file = std::make_unique<AifFile>(disk->getStorePath(), openMode, projectId);
    // The path is read above, before `disk` is given away here.
    file->keepDiskFile(std::move(disk));
    result = file->getResult();
    return result == ContRes_Success ? std::move(file) : nullptr;
}

} // namespace ContSrv
