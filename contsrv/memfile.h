#pragma once

#include "contsrv/data.h"
#include "contsrv/export.h"

#include <cstdint>
#include <memory>

namespace ContSrv {

// A file-like view of a buffer that belongs to the caller. A failed operation leaves its reason in
// getResult().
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

    // The next bytes as a buffer of their own, behind which reading goes on; null when they are not all
    // there. When writing: an empty buffer with room for them.
    std::unique_ptr<Data> openData(std::uint32_t size);
    // Writes the buffer's bytes, unless the file is read.
    std::uint32_t closeData(std::unique_ptr<Data> data);

    std::uint32_t getResult() const { return m_result; }
    bool isNewFile() const { return m_openMode == OpenMode_Write; }

protected:
    Data* m_buffer;
    std::uint32_t m_result;
    std::uint32_t m_openMode;
};

} // namespace ContSrv
