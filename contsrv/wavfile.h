/*
 * Declares the WAV kind of RiffWaveFile, which overrides how rate, length and loop are read or
 * set, and completes the header values that depend on them before the image is written.
 */
#pragma once

#include "contsrv/riffwavefile.h"

namespace ContSrv {

class SONORAK_TARNCONTSRV_EXPORT WavFile : public RiffWaveFile {
public:
    WavFile(std::string path, std::uint32_t openMode, std::uint32_t projectId);

    bool isLoadableFormat() override;

    std::uint32_t getSampleRate() override;
    LoopType getLoopType() override;
    std::uint32_t getSampleLength() override;

    void setSampleRate(std::uint32_t rate) override;
    void setLoopType(LoopType type) override;

    std::uint32_t writeDataBeforeImage() override;

protected:
    bool hasLoopPoints() const override;
};

} // namespace ContSrv
