/*
 * Reads and writes AIFF samples by giving RiffWaveFile a big-endian chunk layout, and overrides
 * what the layout alone doesn't cover: the 80-bit rate, loop type, frame count and loop markers.
 */
#pragma once

#include "contsrv/riffwavefile.h"

namespace ContSrv {

class SONORAK_TARNCONTSRV_EXPORT AifFile : public RiffWaveFile {
public:
    AifFile(std::string path, std::uint32_t openMode, std::uint32_t projectId);

    std::uint32_t finalize() override;

    std::uint32_t getSampleRate() override;
    LoopType getLoopType() override;
    std::uint32_t getSampleLength() override;

    void setSampleRate(std::uint32_t rate) override;
    void setLoopType(LoopType type) override;
    void setSampleLength(std::uint32_t frames) override;

protected:
    bool hasLoopPoints() const override;

private:
    void arrangeMarkers();
};

} // namespace ContSrv
