#include "contsrv/aiffile.h"

#include "base/bytereader.h"

#include <bit>
#include <utility>

namespace ContSrv {

namespace {

constexpr std::uint8_t commonBody[18] = {};
constexpr std::uint8_t soundBody[8] = {}; // offset and block size
constexpr std::uint8_t instrumentBody[20] = {64, 0, 0, 127, 1, 127, 0, 127, 0, 0, 0, 1, 0, 2};
// Their count, then for each marker u16 number, u32 frame, and its name: length, letters, an even size in
// all.
constexpr std::uint8_t markerBody[34] = {
    0, 2,                                                           //
    0, 1, 0, 0, 0, 0, 8, 'b', 'e', 'g', ' ', 'l', 'o', 'o', 'p', 0, //
    0, 2, 0, 0, 0, 0, 8, 'e', 'n', 'd', ' ', 'l', 'o', 'o', 'p', 0, //
};

constexpr ChunkFormat chunks[] = {
    {"COMM", sizeof commonBody, commonBody},
    {"SSND", sizeof soundBody, soundBody},
    {"INST", sizeof instrumentBody, instrumentBody},
    {"MARK", sizeof markerBody, markerBody},
};

constexpr RiffFormat format = {
    .headerId = "FORM",
    .formType = "AIFF",
    .imageChunkId = "SSND",
    .endian = Endian::Big,
    .chunks = chunks,
    .channels = {"COMM", 0, 2},
    .bitsPerSample = {"COMM", 6, 2},
    .centerNote = {"INST", 0, 1},
    .detune = {"INST", 1, 1},
    .gain = {"INST", 6, 2},
    .noteLow = {"INST", 2, 1},
    .noteHigh = {"INST", 3, 1},
    .velocityLow = {"INST", 4, 1},
    .velocityHigh = {"INST", 5, 1},
    .loopStart = {"MARK", 4, 4},
    .loopEnd = {"MARK", 20, 4},
};

constexpr ChunkField sampleFrames = {"COMM", 2, 4};
// A number of 80 bits: the mantissa's first bit stands for 2 to the power of the exponent less 3FFF.
constexpr ChunkField rateExponent = {"COMM", 8, 2};
constexpr ChunkField rateMantissa = {"COMM", 10, 4}; // the rest is less than a hertz
constexpr ChunkField sustainLoopPlayMode = {"INST", 8, 2};
constexpr ChunkField markerSum = {"MARK", 0, 2};

constexpr std::uint32_t ExponentOf32Bits = 0x401E;
constexpr std::uint32_t ExponentOf16Bits = 0x400E;

} // namespace

AifFile::AifFile(std::string path, std::uint32_t openMode, std::uint32_t projectId)
    : RiffWaveFile(std::move(path), openMode, projectId, format) {
    if (openMode == OpenMode_Read && findChunk("MARK")) arrangeMarkers();
}

// Names of any length give the markers any place. Puts the frames of the first two where ours have them.
void AifFile::arrangeMarkers() {
    const auto& chunk = provideChunk("MARK");
    const auto body = chunk.body;
    BSTD::ByteReader reader(
        std::as_bytes(std::span(body)).first(std::min<std::size_t>(chunk.size, body.size())));
    const auto sum = reader.u16();
    std::uint32_t frames[2] = {};
    for (auto& frame : frames) {
        reader.skip(2);
        frame = reader.u32();
        const auto nameLength = reader.u8();
        reader.skip(nameLength);
        if (nameLength % 2 == 0 && reader.left() > 0) reader.skip(1);
    }
    set(markerSum, reader.ok() ? sum : 0);
    set(format.loopStart, frames[0]);
    set(format.loopEnd, frames[1]);
}

bool AifFile::hasLoopPoints() const {
    return findChunk("MARK") && get(markerSum) >= 2;
}

std::uint32_t AifFile::finalize() {
    const auto frameSize = getImageBufferSize(1);
    if (getReadWriteRemainSize() > 0 && frameSize > 0) set(sampleFrames, getCurrentPosition() / frameSize);
    return RiffWaveFile::finalize();
}

std::uint32_t AifFile::getSampleRate() {
    // Only the exponent's low byte tells something for rates that there are.
    const auto shift = static_cast<int>(ExponentOf32Bits & 0xFF) - static_cast<int>(get(rateExponent) & 0xFF);
    return shift < 0 || shift > 31 ? 0 : get(rateMantissa) >> shift;
}

void AifFile::setSampleRate(std::uint32_t rate) {
    // Up to 16 bits, the mantissa has always been written as the rate itself.
    const auto shift = rate <= 0xFFFF ? 16 : std::countl_zero(rate);
    set(rateExponent, rate <= 0xFFFF ? ExponentOf16Bits : ExponentOf32Bits - shift);
    set(rateMantissa, rate << shift);
}

GenericWaveFile::LoopType AifFile::getLoopType() {
    switch (get(sustainLoopPlayMode)) {
    case 1:
        return LoopType_Forward;
    case 2:
        return LoopType_ForwardBackward;
    default:
        return LoopType_None;
    }
}

void AifFile::setLoopType(LoopType type) {
    set(sustainLoopPlayMode, type == LoopType_Forward ? 1 : type == LoopType_ForwardBackward ? 2 : 0);
}

std::uint32_t AifFile::getSampleLength() {
    return get(sampleFrames);
}

void AifFile::setSampleLength(std::uint32_t frames) {
    set(sampleFrames, frames);
    RiffWaveFile::setSampleLength(frames);
}

} // namespace ContSrv
