/*
 * Fits WAV files into RiffWaveFile. The tables tell it the chunks with their sizes and bodies, and
 * the offset and width of each value. The methods handle the sample rate, the loop in the "smpl"
 * chunk and the header values that follow from the size of a frame.
 */
#include "contsrv/wavfile.h"

#include <utility>

namespace ContSrv {

namespace {

constexpr std::uint8_t Pcm = 1;
constexpr std::uint32_t SamplerSize = 36;
// One loop record of 24 bytes behind the 36 fixed ones.
constexpr std::uint32_t SamplerSizeWithLoop = 60;

constexpr std::uint8_t formatBody[16] = {Pcm};
constexpr std::uint8_t instrumentBody[8] = {60, 0, 0, 0, 127, 0, 127};
constexpr std::uint8_t samplerBody[SamplerSizeWithLoop] = {};

constexpr ChunkFormat chunks[] = {
    {"fmt ", sizeof formatBody, formatBody},
    {"data", 0, {}},
    {"inst", sizeof instrumentBody, instrumentBody},
    {"smpl", SamplerSize, samplerBody},
};

constexpr RiffFormat format = {
    .headerId = "RIFF",
    .formType = "WAVE",
    .imageChunkId = "data",
    .endian = Endian::Little,
    .chunks = chunks,
    .channels = {"fmt ", 2, 2},
    .bitsPerSample = {"fmt ", 14, 2},
    .centerNote = {"inst", 0, 1},
    .detune = {"inst", 1, 1},
    .gain = {"inst", 2, 1},
    .noteLow = {"inst", 3, 1},
    .noteHigh = {"inst", 4, 1},
    .velocityLow = {"inst", 5, 1},
    .velocityHigh = {"inst", 6, 1},
    .loopStart = {"smpl", 44, 4},
    .loopEnd = {"smpl", 48, 4},
};

constexpr ChunkField formatTag = {"fmt ", 0, 2};
constexpr ChunkField samplesPerSecond = {"fmt ", 4, 4};
constexpr ChunkField averageBytesPerSecond = {"fmt ", 8, 4};
constexpr ChunkField blockAlign = {"fmt ", 12, 2};
constexpr ChunkField loopSum = {"smpl", 28, 4}; // the first one counts
constexpr ChunkField loopType = {"smpl", 40, 4};

constexpr std::uint32_t Forward = 0;

} // namespace

WavFile::WavFile(std::string path, std::uint32_t openMode, std::uint32_t projectId)
    : RiffWaveFile(std::move(path), openMode, projectId, format) {}

// The tag must be PCM before the base class is asked, so floating point data, tagged 3, is
// refused.
bool WavFile::isLoadableFormat() {
    return get(formatTag) == Pcm && RiffWaveFile::isLoadableFormat();
}

std::uint32_t WavFile::getSampleRate() {
    return get(samplesPerSecond);
}

bool WavFile::hasLoopPoints() const {
    const auto* sampler = findChunk("smpl");
    // The size is checked as well as the count, because the fields of the first loop lie behind
    // byte 36 and a shorter chunk doesn't have them.
    return sampler && sampler->size >= SamplerSizeWithLoop && get(loopSum) != 0;
}

GenericWaveFile::LoopType WavFile::getLoopType() {
    // Other kinds of loop, such as a ping-pong loop, count as none.
    return hasLoopPoints() && get(loopType) == Forward ? LoopType_Forward : LoopType_None;
}

std::uint32_t WavFile::getSampleLength() {
    const auto frameSize = getImageBufferSize(1);
    // Length is in frames: with 4 bytes for a frame of 16-bit stereo, an image of 4000 bytes has
    // 1000. A frame size of 0 would divide by zero.
    return frameSize == 0 ? 0 : getImageSize() / frameSize;
}

void WavFile::setSampleRate(std::uint32_t rate) {
    set(samplesPerSecond, rate);
}

void WavFile::setLoopType(LoopType type) {
    const bool isLooped = type == LoopType_Forward;
    set(loopSum, isLooped);
    set(loopType, Forward);
    // The loop record belongs to the chunk only while there is a loop. A type other than forward
    // ends up as no loop.
    provideChunk("smpl").size = isLooped ? SamplerSizeWithLoop : SamplerSize;
}

std::uint32_t WavFile::writeDataBeforeImage() {
    // Both values are derived just before writing, so it doesn't matter in which order channels,
    // bits and rate were set. 44100 frames of 4 bytes make 176400 bytes per second.
    const auto frameSize = getImageBufferSize(1);
    set(blockAlign, frameSize);
    set(averageBytesPerSecond, frameSize * getSampleRate());
    return RiffWaveFile::writeDataBeforeImage();
}

} // namespace ContSrv
