#pragma once

#include "utilities/export.h"

#include <atomic>
#include <cstdint>
#include <memory>
#include <mutex>

// A ring of bytes. One writer and one reader may work at the same time; where there are more of either, they
// hold the buffer's lock.
class SONORAK_UTILITIES_EXPORT CircularBuffer {
public:
    explicit CircularBuffer(std::int32_t size);

    void lock() const { m_lock.lock(); }
    void unlock() const { m_lock.unlock(); }

    std::int32_t avail() const { return m_count; }
    std::int32_t head() const { return m_head; }
    std::int32_t tail() const { return m_tail; }
    std::int32_t size() const { return m_size; }
    std::int32_t space() const { return m_size - m_count; }

    // Both move as much as there is room for, or as is held, and answer how much that was. Reading to no
    // destination drops the bytes.
    std::int32_t write(const unsigned char* data, std::int32_t length);
    std::int32_t read(unsigned char* data, std::int32_t length);

    // The next bytes to read, where they lie: null unless that many are held in one piece. They stay in the
    // buffer.
    unsigned char* contiguous(std::int32_t length);

private:
    std::int32_t moved(std::int32_t position, std::int32_t length) const {
        return position + length < m_size ? position + length : position + length - m_size;
    }

    std::atomic<std::int32_t> m_head = 0;
    std::atomic<std::int32_t> m_tail = 0;
    std::atomic<std::int32_t> m_count = 0;
    std::unique_ptr<unsigned char[]> m_storage;
    std::int32_t m_size;
    mutable std::recursive_mutex m_lock;
};
