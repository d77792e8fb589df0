/*
 * Copies bytes in and out in up to two pieces, one to the storage's end and the rest from its
 * start.
 */
#include "utilities/circularbuffer.h"

#include <algorithm>

CircularBuffer::CircularBuffer(std::int32_t size) : m_storage(new unsigned char[size]), m_size(size) {}

std::int32_t CircularBuffer::write(const unsigned char* data, std::int32_t length) {
    length = std::min(length, space());
    const std::int32_t head = m_head;
    // With size 8, head 6 and length 5, two bytes go to the end, three to the start, and the head
    // becomes 3.
    const std::int32_t first = std::min(length, m_size - head);
    std::copy_n(data, first, &m_storage[head]);
    std::copy_n(data + first, length - first, &m_storage[0]);
    m_head = moved(head, length);
    // Raised last, so that the reader sees bytes counted only after they are in place.
    m_count += length;
    return length;
}

std::int32_t CircularBuffer::read(unsigned char* data, std::int32_t length) {
    length = std::min(length, avail());
    const std::int32_t tail = m_tail;
    const std::int32_t first = std::min(length, m_size - tail);
    if (data) {
        std::copy_n(&m_storage[tail], first, data);
        std::copy_n(&m_storage[0], length - first, data + first);
    }
    m_tail = moved(tail, length);
    // Lowered last: until then the writer cannot take this space.
    m_count -= length;
    return length;
}

unsigned char* CircularBuffer::contiguous(std::int32_t length) {
    const std::int32_t tail = m_tail;
    return length > avail() || length > m_size - tail ? nullptr : &m_storage[tail];
}
