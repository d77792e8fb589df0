#pragma once

#include "contsrv/data.h"
#include "contsrv/export.h"

#include <cstdint>
#include <memory>

namespace ContSrv {

// A file-like view of a buffer that belongs to the caller. A failure leaves its reason in getResult().
class SONORAK_TARNCONTSRV_EXPORT MemFile {
public:
    MemFile(Data* buffer, std::uint32_t openMode);

    // Answer the number of bytes that were read or written.
    std::uint32_t fread(void* buffer, std::uint32_t size, std::uint32_t count);
    std::uint32_t tmpwrite(const void* buffer, std::uint32_t size, std::uint32_t count);
    // Numbers are big-endian. Answer how many were read or written.
    std::uint32_t fread(std::uint32_t* values, std::uint32_t count);
    std::uint32_t tmpwrite(std::uint32_t value);

    int fseek(std::int32_t offset, int whence);
    std::int32_t ftell() const { return m_buffer->tell(); }

    // A copy of the next bytes, to be edited freely, while reading goes on behind them; null when they are
    // not all there. When writing, an empty buffer with room for them.
    template <typename Buffer = Data>
    std::unique_ptr<Buffer> openData(std::uint32_t size) {
        if (m_openMode != OpenMode_Read) return std::make_unique<Buffer>(m_openMode, size);
        if (!requireData(size)) return nullptr;
        auto data = std::make_unique<Buffer>(OpenMode_ReadWrite, size);
        fread(data->getData(), 1, size);
        return data;
    }
    // Writes the buffer's bytes, unless the file is read.
    [[nodiscard]] std::uint32_t closeData(std::unique_ptr<Data> data);

    std::uint32_t getResult() const { return m_result; }
    bool isNewFile() const { return m_openMode == OpenMode_Write; }

protected:
    bool requireData(std::uint32_t size);

    Data* m_buffer;
    std::uint32_t m_result;
    std::uint32_t m_openMode;
};

} // namespace ContSrv
