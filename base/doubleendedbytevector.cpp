#include "base/doubleendedbytevector.h"

#include "base/ydebug.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>
#include <utility>

namespace BSTD {

DoubleEndedByteVector::DoubleEndedByteVector(std::uint32_t tailRoom) : DoubleEndedByteVector(0, tailRoom) {}

DoubleEndedByteVector::DoubleEndedByteVector(std::uint32_t headRoom, std::uint32_t tailRoom)
    : m_headRoom(headRoom ? headRoom : 12), m_tailRoom(tailRoom ? tailRoom : 100),
      m_storage(std::size_t{m_headRoom} + m_tailRoom), m_offset(m_headRoom) {}

DoubleEndedByteVector& DoubleEndedByteVector::operator=(const DoubleEndedByteVector& other) {
    if (this == &other) {
        YDebug::dumpError("自分に代入はできない!\n");
        return *this;
    }
    m_storage = other.m_storage;
    m_headRoom = other.m_headRoom;
    m_tailRoom = other.m_tailRoom;
    m_offset = other.m_offset;
    m_size = other.m_size;
    return *this;
}

void DoubleEndedByteVector::pop_front() {
    if (empty()) return;
    ++m_offset;
    --m_size;
}

void DoubleEndedByteVector::pop_back() {
    if (!empty()) --m_size;
}

void DoubleEndedByteVector::push_back(unsigned char value) {
    if (m_offset + m_size == m_storage.size()) {
        if (empty()) {
            m_offset = m_storage.size() - m_tailRoom;
        } else if (m_size < m_offset) {
            moveTo(m_offset - m_size);
        } else {
            reallocation(m_size);
        }
    }
    m_storage[m_offset + m_size++] = value;
}

void DoubleEndedByteVector::push_front(unsigned char value, std::uint32_t count) {
    while (count > 0) {
        if (m_offset == 0) {
            if (empty()) {
                m_offset = m_headRoom;
            } else if (m_size < m_storage.size() - m_size) {
                moveTo(m_size);
            } else {
                reallocation(m_size);
            }
        }
        const auto fitting = std::min<std::size_t>(count, m_offset);
        m_offset -= fitting;
        m_size += fitting;
        std::fill_n(begin(), fitting, value);
        count -= static_cast<std::uint32_t>(fitting);
    }
}

void DoubleEndedByteVector::resize(std::uint32_t size) {
    if (m_storage.size() < m_offset + size) {
        reallocation(size);
    } else {
        m_size = size;
    }
}

bool DoubleEndedByteVector::operator==(const DoubleEndedByteVector& other) const {
    return std::equal(begin(), end(), other.begin(), other.end());
}

void DoubleEndedByteVector::reallocation(std::size_t size) {
    std::vector<unsigned char> storage(m_headRoom + size + m_tailRoom);
    std::copy(begin(), end(), storage.begin() + m_headRoom);
    m_storage = std::move(storage);
    m_offset = m_headRoom;
    m_size = size;
}

void DoubleEndedByteVector::moveTo(std::size_t offset) {
    std::memmove(&m_storage[offset], &m_storage[m_offset], m_size);
    m_offset = offset;
}

std::size_t DoubleEndedByteVector::contentIndex(std::uint32_t index) const {
    if (index < m_size) return index;
    YDebug::dumpError("ByteStream subscript out of range\n");
    throw std::out_of_range("invalid DoubleEndedVector subscript");
}

std::size_t DoubleEndedByteVector::storagePosition(std::size_t position) const {
    if (position < m_storage.size()) return position;
    throw std::out_of_range("invalid vector<T> subscript");
}

} // namespace BSTD
