#pragma once

#include "contsrv/export.h"
#include "syssrv/evtsrv/memoryholder.h"

#include <cstdint>

namespace ContSrv {

inline constexpr std::uint32_t OpenMode_Read = 0;
inline constexpr std::uint32_t OpenMode_ReadWrite = 1;
inline constexpr std::uint32_t OpenMode_Write = 2;

// The bytes of one content while they are read or built: an event buffer whose numbers are big-endian and
// whose items stand back to back. Offsets count from the first byte behind the buffer's header.
//
// Reads take only whole items that are there and answer how many. Writes answer how many they wrote: all, or
// none into a buffer opened for reading. What is written through a pointer is not held back.
class SONORAK_TARNCONTSRV_EXPORT Data : public EvtSrv::MemoryHolder {
public:
    // As a count of characters: the whole text with its terminator.
    static constexpr std::uint32_t WholeText = 0xFFFFFFFF;

    Data() : Data(OpenMode_Write, 1000) {}
    // Unless it is opened for writing, the buffer already has `size` bytes, which the caller fills.
    Data(std::uint32_t openMode, std::uint32_t size);

    std::uint32_t getOpenMode() const { return m_openMode; }

    int seek(std::int32_t offset, int whence);
    std::int32_t tell() const { return static_cast<std::int32_t>(cursor() - HeaderSize); }

    std::uint8_t* getData() { return getPointer(); }
    const std::uint8_t* getData() const { return getPointer(); }
    // The next bytes, to read or to fill them; valid until the buffer grows.
    std::uint8_t* getCurrentPointer(std::uint32_t length) { return currentPointer(length); }
    // The text at the cursor, which goes behind its terminator. The data's end ends a text too.
    const char* getStringPointer();

    bool clear();

    std::uint32_t read(std::uint8_t* values, std::uint32_t count);
    std::uint32_t read(std::uint16_t* values, std::uint32_t count);
    std::uint32_t read(std::uint32_t* values, std::uint32_t count = 1);

    std::uint32_t write(const std::uint8_t* values, std::uint32_t count);
    std::uint32_t write(const std::uint16_t* values, std::uint32_t count);
    std::uint32_t write(const std::uint32_t* values, std::uint32_t count);
    std::uint32_t write(std::uint32_t value) { return write(&value, 1); }
    std::uint32_t write(const char* text, std::uint32_t count);
    // A variable-length quantity of MIDI files. Answers its length.
    std::uint32_t writeVarData(std::uint32_t value);

private:
    std::uint32_t m_openMode;
};

} // namespace ContSrv
