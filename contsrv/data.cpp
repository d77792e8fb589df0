#include "contsrv/data.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <iterator>

namespace ContSrv {

namespace {

template <typename T>
T bigEndian(T value) {
    return std::endian::native == std::endian::big ? value : EvtSrv::MemoryHolder::swapped(value);
}

template <typename T>
std::uint32_t readNumbers(Data& data, T* values, std::uint32_t count) {
    count = data.read(reinterpret_cast<std::uint8_t*>(values),
                      std::min<std::uint32_t>(count, data.getRestSize() / sizeof(T)) * sizeof(T)) /
            sizeof(T);
    std::transform(values, values + count, values, bigEndian<T>);
    return count;
}

template <typename T>
std::uint32_t writeNumbers(Data& data, const T* values, std::uint32_t count) {
    if (data.getOpenMode() == OpenMode_Read) return 0;
    auto* target = data.getCurrentPointer(count * sizeof(T));
    for (std::uint32_t i = 0; i < count; ++i, target += sizeof(T)) {
        const T value = bigEndian(values[i]);
        std::memcpy(target, &value, sizeof(T));
    }
    return count;
}

} // namespace

Data::Data(std::uint32_t openMode, std::uint32_t size) : MemoryHolder(size), m_openMode(openMode) {
    if (openMode != OpenMode_Write) setUsed(size);
}

int Data::seek(std::int32_t offset, int whence) {
    if (whence != 0) return MemoryHolder::seek(offset, whence);
    return offset < 0 || static_cast<std::uint32_t>(offset) > getSize()
               ? -1
               : MemoryHolder::seek(offset + static_cast<std::int32_t>(HeaderSize), 0);
}

const char* Data::getStringPointer() {
    const auto length = std::strlen(reinterpret_cast<const char*>(getPointer() + tell())) + 1;
    return reinterpret_cast<const char*>(getCurrentPointer(std::min<std::uint32_t>(length, getRestSize())));
}

bool Data::clear() {
    if (m_openMode == OpenMode_Read) return false;
    MemoryHolder::clear();
    return true;
}

std::uint32_t Data::read(std::uint8_t* values, std::uint32_t count) {
    count = std::min(count, getRestSize());
    std::copy_n(getCurrentPointer(count), count, values);
    return count;
}

std::uint32_t Data::read(std::uint16_t* values, std::uint32_t count) {
    return readNumbers(*this, values, count);
}

std::uint32_t Data::read(std::uint32_t* values, std::uint32_t count) {
    return readNumbers(*this, values, count);
}

std::uint32_t Data::write(const std::uint8_t* values, std::uint32_t count) {
    if (m_openMode == OpenMode_Read) return 0;
    std::copy_n(values, count, getCurrentPointer(count));
    return count;
}

std::uint32_t Data::write(const std::uint16_t* values, std::uint32_t count) {
    return writeNumbers(*this, values, count);
}

std::uint32_t Data::write(const std::uint32_t* values, std::uint32_t count) {
    return writeNumbers(*this, values, count);
}

std::uint32_t Data::write(const char* text, std::uint32_t count) {
    if (count == WholeText) count = static_cast<std::uint32_t>(std::strlen(text) + 1);
    return write(reinterpret_cast<const std::uint8_t*>(text), count);
}

std::uint32_t Data::writeVarData(std::uint32_t value) {
    std::uint8_t bytes[5];
    auto* first = std::end(bytes);
    *--first = value & 0x7F;
    while (value >>= 7) *--first = 0x80 | (value & 0x7F);
    return write(first, static_cast<std::uint32_t>(std::end(bytes) - first));
}

} // namespace ContSrv
