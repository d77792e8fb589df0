/*
 * Moves the image of a sample file block by block and swaps the bytes where buffer and file differ
 * in order. m_remaining is the shared state: initImageReadWrite sets it to the image size and each
 * block lowers it. While it is still the full size, readImage and writeImage deal with the data
 * before the image first; when writeImage brings it to 0, the data after the image follows.
 * seekImage sets it to match the new position.
 */
#include "contsrv/genericwavefile.h"

#include <algorithm>
#include <cstddef>

namespace ContSrv {

std::uint32_t Endian::reverse(void* buffer, std::uint32_t width, std::uint32_t count) {
    if (width != 1 && width != 2 && width != 4) return ContRes_DoNothing;
    auto* value = static_cast<std::byte*>(buffer);
    for (; count > 0; --count, value += width) std::reverse(value, value + width);
    return ContRes_Success;
}

// Leaves in `size` what can be moved now, and answers how many bytes a sample has.
std::uint32_t GenericWaveFile::takeWholeSamples(std::uint32_t& size) {
    const auto width = getImageOneSampleSize();
    // The width is that of one channel, so a block may end inside a frame. With 16 bits, 1001
    // bytes become 1000.
    size = width == 0 ? 0 : std::min(size, m_remaining) / width * width;
    return width;
}

std::uint32_t GenericWaveFile::readImage(void* buffer, std::uint32_t& size, Endian::Type order) {
    if (isFirstImage()) {
        if (const auto result = readDataBeforeImage(); result != ContRes_Success) {
            size = 0;
            return result;
        }
    }
    return readImageForPlay(buffer, size, order);
}

std::uint32_t GenericWaveFile::readImageForPlay(void* buffer, std::uint32_t& size, Endian::Type order) {
    const auto width = takeWholeSamples(size);
    if (size == 0) return width == 0 ? ContRes_DoNothing : ContRes_Success;
    if (fread(buffer, 1, size) != size) {
        size = 0;
        return getResult();
    }
    m_remaining -= size;
    return order == getEndian() ? ContRes_Success : Endian::reverse(buffer, width, size / width);
}

std::uint32_t GenericWaveFile::writeImage(void* buffer, std::uint32_t& size, Endian::Type order) {
    const bool isFirst = isFirstImage();
    const auto width = takeWholeSamples(size);
    const auto wanted = std::exchange(size, 0);
    if (width == 0) return ContRes_DoNothing;
    // An empty image comes through here with nothing wanted, and still gets the data before and
    // after it written.
    if (isFirst) {
        if (const auto result = writeDataBeforeImage(); result != ContRes_Success) return result;
    } else if (wanted == 0) {
        return ContRes_Success;
    }
    if (order != getEndian()) {
        if (const auto result = Endian::reverse(buffer, width, wanted / width); result != ContRes_Success)
            return result;
    }
    if (fwrite(buffer, 1, wanted) != wanted) return getResult();
    size = wanted;
    m_remaining -= wanted;
    return m_remaining == 0 ? writeDataAfterImage() : ContRes_Success;
}

std::uint32_t GenericWaveFile::seekImage(std::uint32_t frames) {
    if (const auto result = readDataBeforeImage(); result != ContRes_Success) return result;
    // The frames are limited before they are multiplied: 0x40000000 frames of 4 bytes would wrap
    // to 0 in 32 bits.
    const auto offset = std::min(getImageBufferSize(std::min(frames, getSampleLength())), getImageSize());
    if (fseek(static_cast<std::int32_t>(offset), 1) != 0) return getResult();
    m_remaining = getImageSize() - offset;
    return ContRes_Success;
}

} // namespace ContSrv
