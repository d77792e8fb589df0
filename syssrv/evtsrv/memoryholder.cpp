/*
 * Keeps an event in a zeroed buffer whose head, just before the bytes, counts the holders that use
 * it. Copying a holder shares the buffer; cut, setUsed and clear first move to a separate one
 * while it is shared. Bytes past m_used have to be zero, because growing exposes them as they are
 * and freeBuffer wipes only the used part before it keeps a buffer for reuse.
 */
#include "syssrv/evtsrv/memoryholder.h"

#include <cstdlib>
#include <limits>
#include <new>

#include <sanitizer/asan_interface.h>

namespace EvtSrv {

// Events come and go by the thousand, nearly all in holders of the usual size: each thread keeps a few such
// buffers, zeroed, for the next ones. The address check takes them for freed meanwhile.
struct SpareBuffers {
    // Matches a holder made with size 1000, as the constructor adds the header. Buffers of another
    // capacity go straight back to the heap.
    static constexpr std::uint32_t Capacity = 1000 + MemoryHolder::HeaderSize;

    MemoryHolder::BufferHead* heads[16];
    std::size_t count;
    bool closed; // the thread ends: holders that outlive this free their buffers at once
};

namespace {

// Has no destructor, so it can still be used while the thread's other objects are destroyed;
// SpareBuffersEnd does the emptying.
[[gnu::tls_model("initial-exec")]] constinit thread_local SpareBuffers spares{};

struct SpareBuffersEnd {
    ~SpareBuffersEnd() {
        spares.closed = true;
        while (spares.count > 0) std::free(spares.heads[--spares.count]);
    }
};

} // namespace

std::uint8_t* MemoryHolder::newBuffer(std::uint32_t capacity) {
    const bool useSpare = capacity == SpareBuffers::Capacity && spares.count > 0;
    // The extra byte lies beyond the capacity, so a zero follows even a full buffer.
    auto* head =
        useSpare ? spares.heads[--spares.count]
                 : static_cast<BufferHead*>(std::calloc(1, sizeof(BufferHead) + std::size_t{capacity} + 1));
    if (!head) throw std::bad_alloc();
    auto* buffer = reinterpret_cast<std::uint8_t*>(head + 1);
    if (useSpare) ASAN_UNPOISON_MEMORY_REGION(buffer, capacity + 1);
    head->useCount = 1;
    head->capacity = capacity;
    return buffer;
}

// Needs used to cover every byte written, or the next holder would start with remains of this
// event.
void MemoryHolder::freeBuffer(std::uint8_t* buffer, std::uint32_t used) {
    auto& head = headOf(buffer);
    if (head.capacity != SpareBuffers::Capacity || spares.closed || spares.count == std::size(spares.heads)) {
        std::free(&head);
        return;
    }
    // Made when a thread first keeps a buffer, which registers the emptying at the thread's end.
    thread_local const SpareBuffersEnd end;
    std::memset(buffer, 0, used);
    ASAN_POISON_MEMORY_REGION(buffer, head.capacity + 1);
    spares.heads[spares.count++] = &head;
}

MemoryHolder::MemoryHolder(std::uint8_t endian, std::uint32_t size) {
    // Keeps the sum with the header from wrapping around in 32 bits.
    if (size > std::numeric_limits<std::int32_t>::max()) throw std::bad_alloc();
    m_capacity = m_growthStep = size + HeaderSize;
    allocProperties();
    setEndian(endian);
}

MemoryHolder& MemoryHolder::operator=(const MemoryHolder& other) {
    if (this == &other) {
        rewind();
        return *this;
    }
    // If both share one buffer already, its count is at least 2, so letting go here does not free
    // what is copied next.
    deleteProperties();
    copyProperties(other);
    return *this;
}

void MemoryHolder::copyProperties(const MemoryHolder& other) {
    m_buffer = other.m_buffer;
    m_used = other.m_used;
    m_capacity = other.m_capacity;
    m_growthStep = other.m_growthStep;
    ++headOf(m_buffer).useCount;
    rewind();
}

void MemoryHolder::deleteProperties() {
    if (--headOf(m_buffer).useCount == 0) freeBuffer(m_buffer, m_used);
}

void MemoryHolder::allocProperties() {
    m_buffer = newBuffer(m_capacity);
}

// Unlike a copy, this has its own buffer from the start. The caller owns the result.
MemoryHolder* MemoryHolder::duplicate() const {
    auto* copy = new MemoryHolder(getEndian(), getSize());
    std::memcpy(copy->m_buffer, m_buffer, m_used);
    copy->m_used = m_used;
    return copy;
}

void MemoryHolder::clear() {
    if (isShared()) {
        // Read before the old buffer is let go, since the new one starts zeroed. Taking a fresh
        // buffer also saves copying content that would be wiped.
        const auto mark = getEndian();
        deleteProperties();
        m_capacity = m_growthStep;
        allocProperties();
        setEndian(mark);
        m_used = HeaderSize;
    } else {
        cut(HeaderSize);
    }
    rewind();
}

// Origins are 0 for the start, 1 for the cursor and 2 for the end. Positions count the header, so
// the lowest valid one is HeaderSize; a refused target leaves the cursor alone.
int MemoryHolder::seek(std::int32_t position, int origin) {
    std::int64_t target = position;
    if (origin == 1)
        target += m_cursor;
    else if (origin == 2)
        target += m_used;
    else if (origin != 0)
        return -1;
    if (target < HeaderSize || target > m_used) return -1;
    m_cursor = static_cast<std::uint32_t>(target);
    return 0;
}

// Drops everything from the offset on. An offset out of range changes nothing and answers the
// present cursor.
std::uint32_t MemoryHolder::setCurrentOffset(std::uint32_t offset) {
    if (offset < HeaderSize || offset > m_used) return m_cursor;
    cut(offset);
    return m_cursor = offset;
}

// Makes room counted from the cursor, not from the end of the content, and leaves m_used as it is.
void MemoryHolder::reserve(std::uint32_t length) {
    const std::uint64_t end = std::uint64_t{m_cursor} + length;
    if (end > std::numeric_limits<std::int32_t>::max()) throw std::bad_alloc();
    if (end > m_capacity) moveTo(static_cast<std::uint32_t>(end));
}

// The size excludes the header. Growth shows zeros, and a cursor beyond the new end is pulled
// back.
void MemoryHolder::setUsed(std::uint32_t size) {
    const auto end = size + HeaderSize;
    if (end <= m_used) {
        cut(end);
    } else {
        if (end > m_capacity || isShared()) moveTo(std::max(end, m_capacity));
        m_used = end;
    }
    m_cursor = std::min(m_cursor, m_used);
}

void MemoryHolder::extend(std::uint64_t end) {
    if (end > std::numeric_limits<std::int32_t>::max()) throw std::bad_alloc();
    auto capacity = m_capacity;
    if (end > capacity) {
        // Rounds up to whole steps: with capacity and step 100, an end of 250 gives 249 / 100 = 2
        // steps, so 300.
        const auto steps = (end - capacity + m_growthStep - 1) / m_growthStep;
        capacity = static_cast<std::uint32_t>(capacity + steps * m_growthStep);
    }
    moveTo(capacity);
    m_used = static_cast<std::uint32_t>(end);
}

// The end must not exceed m_used, or the length to wipe would wrap around.
void MemoryHolder::cut(std::uint32_t end) {
    if (end == m_used) return;
    if (isShared()) moveTo(m_capacity);
    std::memset(m_buffer + end, 0, m_used - end);
    m_used = end;
}

// Needs a capacity of at least m_used. The old buffer is released last because that may free it,
// and if allocation throws the holder is unchanged.
void MemoryHolder::moveTo(std::uint32_t capacity) {
    auto* buffer = newBuffer(capacity);
    std::memcpy(buffer, m_buffer, m_used);
    deleteProperties();
    m_buffer = buffer;
    m_capacity = capacity;
}

// The offset from counts the other's header and must not exceed its m_used. The length is fixed
// before room is made, so a holder can be appended to itself.
void MemoryHolder::append(const MemoryHolder& other, std::uint32_t from) {
    const auto length = other.m_used - from;
    const auto offset = getCurrentOffset(length);
    std::memmove(m_buffer + offset, other.m_buffer + from, length);
}

// The count includes the closing zero: "abc" is announced as 4.
void MemoryHolder::writeText(std::string_view text) {
    write(static_cast<std::uint32_t>(text.size() + 1));
    const auto offset = getCurrentOffset(static_cast<std::uint32_t>(text.size() + 1));
    std::memcpy(m_buffer + offset, text.data(), text.size());
    m_buffer[offset + text.size()] = 0;
}

// Also accepts text without a closing zero, as writeString leaves it.
std::string_view MemoryHolder::readText() {
    const auto counted = takeCounted();
    return counted.ends_with('\0') ? counted.substr(0, counted.size() - 1) : counted;
}

void MemoryHolder::writeString(std::string_view text) {
    write(static_cast<std::uint32_t>(text.size()));
    const auto offset = getCurrentOffset(static_cast<std::uint32_t>(text.size()));
    std::memcpy(m_buffer + offset, text.data(), text.size());
}

std::string_view MemoryHolder::readString() {
    return takeCounted();
}

std::string_view MemoryHolder::takeCounted() {
    const auto announced = read<std::uint32_t>();
    // A count larger than what is left is cut down, so the view stays within the content. It
    // points into the buffer and must not outlive it.
    const auto count = std::min(announced, getRestSize());
    const std::string_view taken(reinterpret_cast<const char*>(m_buffer + m_cursor), count);
    // Skips padding to a multiple of 4, so 5 bytes move the cursor by 8, but not past the end.
    m_cursor = std::min(m_cursor + ((count + 3) & ~3u), m_used);
    return taken;
}

} // namespace EvtSrv
