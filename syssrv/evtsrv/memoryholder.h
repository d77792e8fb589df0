#pragma once

#include "syssrv/export.h"

#include <algorithm>
#include <bit>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <span>
#include <string_view>
#include <type_traits>

namespace EvtSrv {

// The buffer of every event, and the general serialisation buffer of the system: a 24-byte event header and
// a payload whose items each fill a multiple of 4 bytes, read and written at one cursor.
//
// Copies share one buffer and start reading at the first payload byte. A holder that shares its buffer gets
// one of its own before it changes the length of its data. Space behind the used end is always zero, and one
// more zero byte stands behind the capacity, so a text without terminator ends there.
//
// A holder and its copies belong to one thread at a time; another thread gets a duplicate().
class SONORAK_TARNSYSSRV_EXPORT MemoryHolder {
public:
    static constexpr std::uint32_t HeaderSize = 24;

    // Byte-order marks, in the first header byte.
    static constexpr std::uint8_t Endian_Native = 0;
    static constexpr std::uint8_t Endian_Big = 1;
    static constexpr std::uint8_t Endian_Little = 2;

    explicit MemoryHolder(std::uint32_t size = 1000) : MemoryHolder(Endian_Little, size) {}
    // With Endian_Big, readers swap what they take.
    MemoryHolder(std::uint8_t endian, std::uint32_t size);
    MemoryHolder(const MemoryHolder& other) { copyProperties(other); }
    MemoryHolder& operator=(const MemoryHolder& other);
    virtual ~MemoryHolder() { deleteProperties(); }

    // A holder with a buffer of its own and the same content; the caller owns it.
    MemoryHolder* duplicate() const;

    // Empties the holder. One that shares its buffer leaves it to the others.
    void clear();

    std::uint8_t getEndian() const { return m_buffer[0]; }
    void setEndian(std::uint8_t mark) { m_buffer[0] = mark; }
    bool isForeign() const { return getEndian() == Endian_Big; }
    // Which question of its sender an event is, or is the answer to; 0 where they aren't numbered. Whoever
    // answers late gives the reply the number of the question.
    std::uint8_t getQuestion() const { return m_buffer[1]; }
    void setQuestion(std::uint8_t number) { m_buffer[1] = number; }

    void rewind() { m_cursor = HeaderSize; }
    bool isEnd() const { return m_cursor == m_used; }
    // Origin 0 counts from the buffer's start, 1 from the cursor, 2 from the used end. The target lies within
    // the payload, or -1 is the answer and nothing moves.
    int seek(std::int32_t position, int origin);
    int seekSync(const MemoryHolder& other) { return seek(static_cast<std::int32_t>(other.m_cursor), 0); }
    // Cuts the data at this offset and goes on there; an offset outside the data changes nothing.
    std::uint32_t setCurrentOffset(std::uint32_t offset);
    std::uint32_t cursor() const { return m_cursor; }

    std::uint32_t getSize() const { return m_used - HeaderSize; }
    std::uint32_t getRestSize() const { return m_used - m_cursor; }
    std::uint32_t getSizeIncludeHeader() const { return m_used; }
    std::uint32_t getCapacity() const { return m_capacity; }
    // Makes room for this many bytes behind the cursor, so that writing them doesn't move the buffer.
    void reserve(std::uint32_t length);
    // Sets the payload's length, for a writer that fills the buffer through its pointer.
    void setUsed(std::uint32_t size);

    std::uint8_t* getHeaderPointer() { return m_buffer; }
    const std::uint8_t* getHeaderPointer() const { return m_buffer; }
    std::uint8_t* getPointer() { return m_buffer + HeaderSize; }
    const std::uint8_t* getPointer() const { return m_buffer + HeaderSize; }
    std::uint8_t* getEndPointer() { return m_buffer + m_used; }
    std::uint8_t* convertToPointer(std::uint32_t offset) { return m_buffer + offset; }

    // Reserve the next bytes at the cursor, whether to write or to read them. What they answer is valid until
    // the next operation that reserves.
    std::uint32_t getCurrentOffset(std::uint32_t length) { return currentOffset(aligned(length)); }
    std::uint8_t* getCurrentPointer(std::uint32_t length) {
        return convertToPointer(getCurrentOffset(length));
    }

    // Append the other's payload, or what it has from its cursor on.
    void concatenate(const MemoryHolder& other) { append(other, HeaderSize); }
    void concatenateRest(const MemoryHolder& other) { append(other, other.m_cursor); }
    MemoryHolder& operator+=(const MemoryHolder& other) {
        concatenate(other);
        return *this;
    }

    // One item of 8, 16 or 32 bits.
    template <typename T>
    void write(T value) {
        static_assert(std::is_trivially_copyable_v<T> && sizeof(T) <= 4);
        const auto offset = getCurrentOffset(sizeof(T));
        std::memcpy(m_buffer + offset, &value, sizeof(T));
    }
    template <typename T>
    T read() {
        static_assert(std::is_trivially_copyable_v<T> && sizeof(T) <= 4);
        T value{};
        if (getRestSize() < sizeof(T)) {
            m_cursor = m_used;
            return value;
        }
        std::memcpy(&value, m_buffer + m_cursor, sizeof(T));
        m_cursor = std::min(m_cursor + 4, m_used);
        return isForeign() ? swapped(value) : value;
    }

    // A text with its terminator, counted with it.
    void writeText(std::string_view text);
    std::string_view readText();
    // Bytes, or a text without terminator, behind their count.
    void writeString(std::string_view text);
    std::string_view readString();

    // What lies between the cursor and the used end, for a bounded reader.
    std::span<const std::byte> rest() const {
        return std::as_bytes(std::span(m_buffer + m_cursor, getRestSize()));
    }

    template <typename T>
    static T swapped(T value) {
        if constexpr (sizeof(T) == 2)
            return std::bit_cast<T>(__builtin_bswap16(std::bit_cast<std::uint16_t>(value)));
        else if constexpr (sizeof(T) == 4)
            return std::bit_cast<T>(__builtin_bswap32(std::bit_cast<std::uint32_t>(value)));
        else
            return value;
    }

protected:
    // As getCurrentOffset and getCurrentPointer, for exactly this many bytes.
    std::uint32_t currentOffset(std::uint32_t length) {
        const auto offset = m_cursor;
        const auto end = std::uint64_t{m_cursor} + length;
        if (end > m_used) {
            if (end <= m_capacity && !isShared())
                m_used = static_cast<std::uint32_t>(end);
            else
                extend(end);
        }
        m_cursor = static_cast<std::uint32_t>(end);
        return offset;
    }
    std::uint8_t* currentPointer(std::uint32_t length) { return convertToPointer(currentOffset(length)); }

    void copyProperties(const MemoryHolder& other);
    void deleteProperties();
    void allocProperties();

private:
    // What stands in front of every buffer. The buffer itself is aligned for any item.
    struct alignas(16) BufferHead {
        std::uint32_t useCount;
        std::uint32_t capacity;
    };
    friend struct SpareBuffers;

    static BufferHead& headOf(std::uint8_t* buffer) { return reinterpret_cast<BufferHead*>(buffer)[-1]; }
    bool isShared() const { return headOf(m_buffer).useCount > 1; }
    static constexpr std::uint32_t aligned(std::uint32_t length) {
        return length > 0xFFFFFFFC ? length : (length + 3) & ~3u;
    }

    static std::uint8_t* newBuffer(std::uint32_t capacity);
    static void freeBuffer(std::uint8_t* buffer, std::uint32_t used);
    void extend(std::uint64_t end);
    void cut(std::uint32_t end);
    void moveTo(std::uint32_t capacity);
    void append(const MemoryHolder& other, std::uint32_t from);
    std::string_view takeCounted();

    std::uint8_t* m_buffer = nullptr;
    std::uint32_t m_cursor = HeaderSize;
    std::uint32_t m_used = HeaderSize;
    std::uint32_t m_capacity = 0;
    std::uint32_t m_growthStep = 0;
};

} // namespace EvtSrv
