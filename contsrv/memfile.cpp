#include "contsrv/memfile.h"

#include "contsrv/results.h"

namespace ContSrv {

MemFile::MemFile(Data* buffer, std::uint32_t openMode)
    : m_buffer(buffer), m_result(ContRes_Success), m_openMode(openMode) {}

std::uint32_t MemFile::fread(void* buffer, std::uint32_t size, std::uint32_t count) {
    const auto wanted = size * count;
    const auto taken =
        m_openMode == OpenMode_Read ? m_buffer->read(static_cast<std::uint8_t*>(buffer), wanted) : 0;
    m_result = m_openMode == OpenMode_Read && taken == wanted ? ContRes_Success : ContRes_ReadError;
    return taken;
}

std::uint32_t MemFile::fread(std::uint32_t* values, std::uint32_t count) {
    const auto taken = m_openMode == OpenMode_Read ? m_buffer->read(values, count) : 0;
    m_result = m_openMode == OpenMode_Read && taken == count ? ContRes_Success : ContRes_ReadError;
    return taken;
}

std::uint32_t MemFile::tmpwrite(const void* buffer, std::uint32_t size, std::uint32_t count) {
    const auto wanted = size * count;
    const auto written = m_buffer->write(static_cast<const std::uint8_t*>(buffer), wanted);
    m_result = written == wanted ? ContRes_Success : ContRes_WriteError;
    return written;
}

std::uint32_t MemFile::tmpwrite(std::uint32_t value) {
    const auto written = m_buffer->write(value);
    m_result = written == 1 ? ContRes_Success : ContRes_WriteError;
    return written;
}

int MemFile::fseek(std::int32_t offset, int whence) {
    const int moved = m_buffer->seek(offset, whence);
    m_result = moved == 0 ? ContRes_Success : ContRes_SeekError;
    return moved;
}

bool MemFile::requireData(std::uint32_t size) {
    const bool isThere = size <= m_buffer->getRestSize();
    if (!isThere) m_result = ContRes_ReadError;
    return isThere;
}

std::uint32_t MemFile::closeData(std::unique_ptr<Data> data) {
    if (!data) return ContRes_InvalidParameter;
    if (m_openMode == OpenMode_Read) return ContRes_Success;
    tmpwrite(data->getData(), 1, data->getSize());
    return m_result;
}

} // namespace ContSrv
