#pragma once

#include "contsrv/genericwavefile.h"
#include "contsrv/server.h"

#include <array>
#include <cstdint>

namespace ContSrv {

// Moves one image between a sample file and wave memory, whose samples are little-endian. The client hears of
// the way after every block, and may cancel it: then the result is that of the blocks so far.
class GenericWaveSaveLoader {
public:
    static constexpr std::uint32_t SampleLength_Max = 0xFFFFFF; // in frames

    // A wave id for each channel; a mono file needs but the first one.
    GenericWaveSaveLoader(Server& server, std::uint32_t clientPortIndex, GenericWaveFile& file,
                          std::array<std::uint32_t, 2> waveIds);

    // Their progress ends with this value.
    std::uint32_t saveImage(std::uint32_t progressSpan);
    std::uint32_t loadImage(std::uint32_t progressSpan);

    bool wasCancelled() const { return m_isCancelled; }

private:
    bool isCancelled() { return m_isCancelled = m_server.getCancelFlag(m_file.getProjectId()); }
    std::uint32_t repeatLoopStart();
    std::uint32_t getProgress(std::uint32_t span) const;

    Server& m_server;
    std::uint32_t m_clientPortIndex;
    GenericWaveFile& m_file;
    std::array<std::uint32_t, 2> m_waveIds;
    std::uint32_t m_channels;
    bool m_isCancelled = false;
};

} // namespace ContSrv
