#include "contsrv/riffwavefile.h"

#include "base/bytereader.h"
#include "base/bytewriter.h"

#include <algorithm>
#include <array>
#include <limits>
#include <utility>

namespace ContSrv {

namespace {

// No chunk tells anything further behind.
constexpr std::uint32_t LongestBody = 1024;
constexpr std::uint32_t ChunkHeaderSize = 8;
constexpr std::uint32_t FormTypeSize = 4;
// Frames that the instrument needs behind the end of a loop to play it smoothly.
constexpr std::uint32_t LoopTail = 3;

std::endian orderOf(const RiffFormat& format) {
    return format.endian == Endian::Big ? std::endian::big : std::endian::little;
}

// Fine tunes go from 32 to 95, half a tone in all. 64 is in tune.
constexpr std::int32_t LowestFineTune = 32;
constexpr std::int32_t LastTuneStep = 63;

constexpr std::int32_t detuneOf(std::int32_t step) {
    return step * 100 / LastTuneStep - 50;
}

} // namespace

RiffWaveFile::RiffWaveFile(std::string path, std::uint32_t openMode, std::uint32_t projectId,
                           const RiffFormat& format)
    : GenericWaveFile(std::move(path), openMode, projectId), m_format(format) {
    if (openMode == OpenMode_Read) parse();
}

void RiffWaveFile::parse() {
    char header[ChunkHeaderSize + FormTypeSize];
    if (fread(header, sizeof header, 1) != 1) return;
    while (parseChunk()) {
    }
    m_result = ContRes_Success;
}

bool RiffWaveFile::parseChunk() {
    std::array<std::byte, ChunkHeaderSize> header;
    if (fread(header.data(), header.size(), 1) != 1) return false;
    BSTD::ByteReader reader(header, orderOf(m_format));
    const auto* format = findFormat(reader.text(4));
    const auto size = reader.u32();
    if (size > std::numeric_limits<std::int32_t>::max()) return false;

    const auto position = ftell();
    if (format && !m_chunks.contains(format->id)) {
        const bool isImage = format->id == m_format.imageChunkId;
        const auto bodySize = static_cast<std::uint32_t>(format->body.size());
        const auto length = isImage ? bodySize : std::min(size, LongestBody);
        if (length > size) return false;
        Chunk chunk{size, {format->body.begin(), format->body.end()}};
        chunk.body.resize(std::max(length, bodySize));
        if (fread(chunk.body.data(), 1, length) != length) return false;
        // An image that is cut short stays: whoever reads it has to know.
        if (isImage) m_imagePosition = ftell();
        m_chunks.emplace(format->id, std::move(chunk));
    }
    return fseek(position, 0) == 0 && fseek(static_cast<std::int32_t>(size), 1) == 0 &&
           (size % 2 == 0 || skipPadding());
}

// Behind an odd size stands a zero, but not in the files of every program.
bool RiffWaveFile::skipPadding() {
    char next;
    return fread(&next, 1, 1) == 1 && (next == 0 || fseek(-1, 1) == 0);
}

std::uint32_t RiffWaveFile::getImageSize() {
    const auto* image = findChunk(m_format.imageChunkId);
    return image ? image->size - static_cast<std::uint32_t>(image->body.size()) : 0;
}

bool RiffWaveFile::needsLoopTail() {
    return getLoopType() == LoopType_Forward &&
           std::uint64_t{getLoopEndPoint()} + LoopTail > getSampleLength();
}

std::uint32_t RiffWaveFile::getImageSizeInMemory() {
    const auto tail = needsLoopTail() ? LoopTail * 2 * getSampleBlockCount() : 0;
    return getImageSize() + tail;
}

void RiffWaveFile::setSampleLength(std::uint32_t frames) {
    if (!findChunk(m_format.imageChunkId))
        provideChunk(m_format.imageChunkId).size += getImageBufferSize(frames);
}

bool RiffWaveFile::isLoadableFormat() {
    const auto channels = get(m_format.channels);
    return get(m_format.bitsPerSample) == 16 && (channels == 1 || channels == 2);
}

std::uint8_t RiffWaveFile::getNoteLow() {
    return static_cast<std::uint8_t>(get(m_format.noteLow));
}

std::uint8_t RiffWaveFile::getNoteHigh() {
    return static_cast<std::uint8_t>(get(m_format.noteHigh));
}

std::uint8_t RiffWaveFile::getVelocityLow() {
    return static_cast<std::uint8_t>(get(m_format.velocityLow));
}

std::uint8_t RiffWaveFile::getVelocityHigh() {
    return static_cast<std::uint8_t>(get(m_format.velocityHigh));
}

// Each step of the volume is 0.75 dB.
std::uint8_t RiffWaveFile::getVolume() {
    return static_cast<std::uint8_t>(std::clamp((getSigned(m_format.gain) * 4 + 127 * 3) / 3, 0, 127));
}

std::uint8_t RiffWaveFile::getCenterNote() {
    return static_cast<std::uint8_t>(get(m_format.centerNote));
}

std::uint8_t RiffWaveFile::getFineTune() {
    const auto cents = getSigned(m_format.detune);
    std::int32_t step = 0;
    while (step < LastTuneStep && detuneOf(step + 1) <= cents) ++step;
    return static_cast<std::uint8_t>(LowestFineTune + step);
}

std::uint16_t RiffWaveFile::getSampleBlockCount() {
    return static_cast<std::uint16_t>(get(m_format.channels));
}

std::uint16_t RiffWaveFile::getBitsPerSample() {
    return static_cast<std::uint16_t>(get(m_format.bitsPerSample));
}

std::uint32_t RiffWaveFile::getLoopStartPoint() {
    return hasLoopPoints() ? get(m_format.loopStart) : 0;
}

std::uint32_t RiffWaveFile::getLoopEndPoint() {
    return hasLoopPoints() ? get(m_format.loopEnd) : getSampleLength();
}

void RiffWaveFile::setNoteLow(std::uint8_t note) {
    set(m_format.noteLow, note);
}

void RiffWaveFile::setNoteHigh(std::uint8_t note) {
    set(m_format.noteHigh, note);
}

void RiffWaveFile::setVelocityLow(std::uint8_t velocity) {
    set(m_format.velocityLow, velocity);
}

void RiffWaveFile::setVelocityHigh(std::uint8_t velocity) {
    set(m_format.velocityHigh, velocity);
}

void RiffWaveFile::setVolume(std::uint8_t volume) {
    set(m_format.gain, static_cast<std::uint32_t>((volume - 127) * 3 / 4));
}

void RiffWaveFile::setCenterNote(std::uint8_t note) {
    set(m_format.centerNote, note);
}

void RiffWaveFile::setFineTune(std::uint8_t tune) {
    const auto step = std::clamp(tune - LowestFineTune, 0, LastTuneStep);
    set(m_format.detune, static_cast<std::uint32_t>(detuneOf(step)));
}

void RiffWaveFile::setSampleBlockCount(std::uint16_t count) {
    set(m_format.channels, count);
}

void RiffWaveFile::setBitsPerSample(std::uint16_t bits) {
    set(m_format.bitsPerSample, bits);
}

void RiffWaveFile::setLoopStartPoint(std::uint32_t frame) {
    set(m_format.loopStart, frame);
}

void RiffWaveFile::setLoopEndPoint(std::uint32_t frame) {
    set(m_format.loopEnd, frame);
}

std::uint32_t RiffWaveFile::readDataBeforeImage() {
    if (m_imagePosition < 0) return ContRes_BadFileFormat;
    return fseek(m_imagePosition, 0) == 0 ? ContRes_Success : getResult();
}

std::uint32_t RiffWaveFile::writeDataBeforeImage() {
    std::uint32_t size = FormTypeSize;
    for (const auto& [id, chunk] : m_chunks) size += ChunkHeaderSize + chunk.size;
    BSTD::ByteWriter header(orderOf(m_format));
    header.text(m_format.headerId).u32(size).text(m_format.formType);
    if (fseek(0, 0) != 0 || fwrite(header.view().data(), header.size(), 1) != 1) return getResult();
    const auto result = writeChunks(true);
    m_imagePosition = ftell();
    return result;
}

std::uint32_t RiffWaveFile::writeDataAfterImage() {
    return writeChunks(false);
}

// Writes those up to the image, or those behind it.
std::uint32_t RiffWaveFile::writeChunks(bool untilImage) {
    const auto isImage = [this](const ChunkFormat& format) { return format.id == m_format.imageChunkId; };
    const auto behindImage = std::ranges::find_if(m_format.chunks, isImage) + 1;
    const std::span formats = untilImage ? std::span(m_format.chunks.begin(), behindImage)
                                         : std::span(behindImage, m_format.chunks.end());
    for (const auto& format : formats) {
        const auto* chunk = findChunk(format.id);
        if (!chunk) return ContRes_DoNothing;
        const auto length = std::min<std::size_t>(chunk->size, chunk->body.size());
        BSTD::ByteWriter bytes(orderOf(m_format));
        bytes.text(format.id).u32(chunk->size).bytes(std::as_bytes(std::span(chunk->body).first(length)));
        if (fwrite(bytes.view().data(), bytes.size(), 1) != 1) return getResult();
    }
    return ContRes_Success;
}

std::uint32_t RiffWaveFile::finalize() {
    if (getReadWriteRemainSize() == 0) return ContRes_Success;
    provideChunk(m_format.imageChunkId).size -= endImage();
    if (const auto result = writeDataBeforeImage(); result != ContRes_Success) return result;
    return fseek(static_cast<std::int32_t>(getImageSize()), 1) == 0 ? writeDataAfterImage() : getResult();
}

const ChunkFormat* RiffWaveFile::findFormat(std::string_view id) const {
    const auto found = std::ranges::find(m_format.chunks, id, &ChunkFormat::id);
    return found == m_format.chunks.end() ? nullptr : &*found;
}

const RiffWaveFile::Chunk* RiffWaveFile::findChunk(std::string_view id) const {
    const auto found = m_chunks.find(id);
    return found == m_chunks.end() ? nullptr : &found->second;
}

RiffWaveFile::Chunk& RiffWaveFile::provideChunk(std::string_view id) {
    const auto& format = *findFormat(id);
    return m_chunks.try_emplace(format.id, Chunk{format.size, {format.body.begin(), format.body.end()}})
        .first->second;
}

std::uint32_t RiffWaveFile::get(ChunkField field) const {
    const auto* chunk = findChunk(field.chunkId);
    const std::span body = chunk ? std::span(chunk->body) : findFormat(field.chunkId)->body;
    BSTD::ByteReader reader(std::as_bytes(body.subspan(field.offset)), orderOf(m_format));
    return field.width == 1 ? reader.u8() : field.width == 2 ? reader.u16() : reader.u32();
}

void RiffWaveFile::set(ChunkField field, std::uint32_t value) {
    auto* target = provideChunk(field.chunkId).body.data() + field.offset;
    for (std::uint32_t i = 0; i < field.width; ++i)
        target[m_format.endian == Endian::Little ? i : field.width - 1 - i] =
            static_cast<std::uint8_t>(value >> 8 * i);
}

std::int32_t RiffWaveFile::getSigned(ChunkField field) const {
    const auto unusedBits = 32 - 8 * field.width;
    return static_cast<std::int32_t>(get(field) << unusedBits) >> unusedBits;
}

} // namespace ContSrv
