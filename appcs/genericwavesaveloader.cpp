/*
 * Copies 16-bit samples in blocks between a file, where the channels are interleaved, and wave
 * memory, where each channel has a wave id of its own. Both directions call initImageReadWrite
 * before the first block and keep one byte offset into wave memory for the channels together. What
 * the file has left drives the progress that the client gets. A load that comes to the end of the
 * file may then add a few samples behind the loop.
 */
#include "appcs/genericwavesaveloader.h"

#include <vector>

namespace ContSrv {

namespace {

constexpr std::uint32_t SampleSize = 2;
constexpr std::uint32_t BlockLength = 1024; // in frames
constexpr std::uint32_t LoopTailLength = 3;

using Samples = std::vector<std::uint16_t>;

} // namespace

// A block count other than two is handled as mono, so m_channels is 1 or 2 and never leads beyond
// m_waveIds.
GenericWaveSaveLoader::GenericWaveSaveLoader(Server& server, std::uint32_t clientPortIndex,
                                             GenericWaveFile& file, std::array<std::uint32_t, 2> waveIds)
    : m_server(server), m_clientPortIndex(clientPortIndex), m_file(file), m_waveIds(waveIds),
      m_channels(file.getSampleBlockCount() == 2 ? 2 : 1) {}

std::uint32_t GenericWaveSaveLoader::saveImage(std::uint32_t progressSpan) {
    if (m_file.getSampleLength() > SampleLength_Max) return ContRes_WaveImageTooLong;
    m_file.initImageReadWrite();
    Samples channel(BlockLength), frames(BlockLength * m_channels);
    std::uint32_t offset = 0;
    do { // a file without sound has to be written, too
        // A cancelled run ends with success as well; only wasCancelled tells it from a finished
        // one.
        if (isCancelled()) return ContRes_Success;
        for (std::uint32_t c = 0; c < m_channels; ++c) {
            const auto result = m_server.receiveWaveImageFromMemory(channel.data(), BlockLength * SampleSize,
                                                                    m_waveIds[c], offset);
            if (result != ContRes_Success) return result;
            // In stereo, frame 3 fills places 6 and 7.
            for (std::uint32_t i = 0; i < BlockLength; ++i) frames[i * m_channels + c] = channel[i];
        }
        std::uint32_t size = static_cast<std::uint32_t>(frames.size()) * SampleSize;
        const auto result = m_file.writeImage(frames.data(), size, Endian::Little);
        if (result != ContRes_Success) return result;
        // Counts the bytes of one channel, so a block adds 2048 in mono and stereo alike.
        offset += BlockLength * SampleSize;
        m_server.sendSaveProgress(m_clientPortIndex, m_file.getProjectId(), getProgress(progressSpan),
                                  ContRes_Success, true);
    } while (m_file.getReadWriteRemainSize() > 0);
    return ContRes_Success;
}

std::uint32_t GenericWaveSaveLoader::loadImage(std::uint32_t progressSpan) {
    if (m_file.getSampleLength() > SampleLength_Max) return ContRes_WaveImageTooLong;
    m_file.initImageReadWrite();
    Samples channel(BlockLength), frames(BlockLength * m_channels);
    std::uint32_t offset = 0;
    while (!isCancelled()) {
        std::uint32_t size = static_cast<std::uint32_t>(frames.size()) * SampleSize;
        auto result = m_file.readImage(frames.data(), size, Endian::Little);
        if (result != ContRes_Success) return result;
        // The loop tail has to wait for the end of the file, as it is read back from wave memory.
        // A cancelled load doesn't come here and gets none.
        if (size == 0) return m_file.needsLoopTail() ? repeatLoopStart() : ContRes_Success;
        // Frames for each channel: 400 bytes of stereo make 100.
        const auto length = size / SampleSize / m_channels;
        for (std::uint32_t c = 0; c < m_channels; ++c) {
            for (std::uint32_t i = 0; i < length; ++i) channel[i] = frames[i * m_channels + c];
            result =
                m_server.sendWaveImageToMemory(channel.data(), length * SampleSize, m_waveIds[c], offset);
            if (result != ContRes_Success) return result;
        }
        offset += length * SampleSize;
        m_server.sendLoadProgress(m_clientPortIndex, m_file.getProjectId(), getProgress(progressSpan),
                                  ContRes_Success, ContentNumber_Void, true);
    }
    return ContRes_Success;
}

// Who plays a loop smoothly looks at the samples behind its end.
std::uint32_t GenericWaveSaveLoader::repeatLoopStart() {
    const auto start = m_file.getLoopStartPoint();
    const auto end = m_file.getLoopEndPoint();
    // Loop points that don't fit the sample are no failure; memory just gets no tail.
    if (start > end || end > m_file.getSampleLength()) return ContRes_Success;
    for (std::uint32_t c = 0; c < m_channels; ++c) {
        std::array<std::uint16_t, LoopTailLength> tail{};
        // With a loop from 100 to 500, the six bytes at offset 200 are copied to offset 1000.
        auto result =
            m_server.receiveWaveImageFromMemory(tail.data(), sizeof tail, m_waveIds[c], start * SampleSize);
        if (result == ContRes_Success)
            result = m_server.sendWaveImageToMemory(tail.data(), sizeof tail, m_waveIds[c], end * SampleSize);
        if (result != ContRes_Success) return result;
    }
    return ContRes_Success;
}

std::uint32_t GenericWaveSaveLoader::getProgress(std::uint32_t span) const {
    const std::uint64_t total = m_file.getImageSize();
    const auto remaining = m_file.getReadWriteRemainSize();
    // Keeps the division from a total of zero and the subtraction from wrapping around.
    if (total == 0 || remaining > total) return span;
    // Multiplies in 64 bits before it divides, so nothing is lost: of 8192 with 6144 left, a span
    // of 100 gives 25.
    return static_cast<std::uint32_t>((total - remaining) * span / total);
}

} // namespace ContSrv
