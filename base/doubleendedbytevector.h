#pragma once

#include "base/export.h"

#include <cstddef>
#include <cstdint>
#include <vector>

namespace BSTD {

// Bytes with room at both ends, so that headers go in front of a message and data behind it without
// moving the message each time.
class SONORAK_TARNBSTD_EXPORT DoubleEndedByteVector {
public:
    using value_type = unsigned char;
    using iterator = std::vector<unsigned char>::iterator;
    using const_iterator = std::vector<unsigned char>::const_iterator;

    // The rooms are free bytes in front and behind; 0 stands for 12 and 100.
    explicit DoubleEndedByteVector(std::uint32_t tailRoom = 0);
    DoubleEndedByteVector(std::uint32_t headRoom, std::uint32_t tailRoom);
    DoubleEndedByteVector(const DoubleEndedByteVector&) = default;
    DoubleEndedByteVector& operator=(const DoubleEndedByteVector& other);
    virtual ~DoubleEndedByteVector() = default;

    bool empty() const { return m_size == 0; }
    std::uint32_t size() const { return static_cast<std::uint32_t>(m_size); }

    void clear() { m_size = 0; }
    void pop_front();
    void pop_back();
    void push_back(unsigned char value);
    void push_front(unsigned char value, std::uint32_t count = 1);

    // Bytes that come in from behind are zero only in new storage.
    void resize(std::uint32_t size);

    // Throw std::out_of_range for an index behind the last byte.
    unsigned char& at(std::uint32_t index) { return m_storage[m_offset + contentIndex(index)]; }
    const unsigned char& at(std::uint32_t index) const { return m_storage[m_offset + contentIndex(index)]; }
    unsigned char& operator[](std::uint32_t index) { return at(index); }
    const unsigned char& operator[](std::uint32_t index) const { return at(index); }

    // For vectors that are not empty.
    unsigned char& front() { return m_storage[storagePosition(m_offset)]; }
    const unsigned char& front() const { return m_storage[storagePosition(m_offset)]; }
    unsigned char& back() { return m_storage[storagePosition(m_offset + m_size - 1)]; }
    const unsigned char& back() const { return m_storage[storagePosition(m_offset + m_size - 1)]; }

    iterator begin() { return m_storage.begin() + m_offset; }
    const_iterator begin() const { return m_storage.begin() + m_offset; }
    iterator end() { return begin() + m_size; }
    const_iterator end() const { return begin() + m_size; }

    bool operator==(const DoubleEndedByteVector& other) const;

private:
    void reallocation(std::size_t size);
    void moveTo(std::size_t offset);
    // Answer what they are given, or throw when nothing stands there.
    std::size_t contentIndex(std::uint32_t index) const;
    std::size_t storagePosition(std::size_t position) const;

    std::uint32_t m_headRoom;
    std::uint32_t m_tailRoom;
    std::vector<unsigned char> m_storage;
    std::size_t m_offset;
    std::size_t m_size = 0;
};

} // namespace BSTD
