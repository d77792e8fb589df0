#pragma once

#include <bit>
#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>
#include <utility>
#include <vector>

namespace BSTD {

// Builds bytes that leave the process, value by value: the counterpart of ByteReader.
class ByteWriter {
public:
    explicit ByteWriter(std::endian order = std::endian::big) : m_order(order) {}

    ByteWriter& u8(std::uint8_t value) { return number(value, 1); }
    ByteWriter& u16(std::uint16_t value) { return number(value, 2); }
    ByteWriter& u32(std::uint32_t value) { return number(value, 4); }

    ByteWriter& bytes(std::span<const std::byte> bytes) {
        m_bytes.insert(m_bytes.end(), bytes.begin(), bytes.end());
        return *this;
    }
    ByteWriter& text(std::string_view text) { return bytes(std::as_bytes(std::span(text))); }
    ByteWriter& terminatedText(std::string_view value) { return text(value).u8(0); }
    ByteWriter& fill(std::size_t count, std::byte value = {}) {
        m_bytes.insert(m_bytes.end(), count, value);
        return *this;
    }

    // Writes a number again that was written before what it tells was known, such as a length.
    void replaceU32(std::size_t position, std::uint32_t value) { store(position, value, 4); }

    std::size_t size() const { return m_bytes.size(); }
    std::span<const std::byte> view() const { return m_bytes; }
    std::vector<std::byte> take() { return std::move(m_bytes); }

private:
    ByteWriter& number(std::uint32_t value, std::size_t width) {
        m_bytes.resize(m_bytes.size() + width);
        store(m_bytes.size() - width, value, width);
        return *this;
    }

    void store(std::size_t position, std::uint32_t value, std::size_t width) {
        for (std::size_t i = 0; i < width; ++i)
            m_bytes.at(position + i) =
                static_cast<std::byte>(value >> 8 * (m_order == std::endian::big ? width - 1 - i : i));
    }

    std::vector<std::byte> m_bytes;
    std::endian m_order;
};

} // namespace BSTD
