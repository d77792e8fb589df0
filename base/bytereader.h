#pragma once

#include <bit>
#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>

namespace BSTD {

// Reads big- or little-endian values from bytes that came from outside. Once a read does not fit,
// the reader is spent: it answers zeros and empty views, and ok() stays false.
class ByteReader {
public:
    explicit ByteReader(std::span<const std::byte> bytes, std::endian order = std::endian::big)
        : m_rest(bytes), m_order(order) {}

    std::uint8_t u8() { return static_cast<std::uint8_t>(number(1)); }
    std::uint16_t u16() { return static_cast<std::uint16_t>(number(2)); }
    std::uint32_t u32() { return number(4); }

    std::span<const std::byte> bytes(std::size_t length) {
        if (length > m_rest.size()) {
            m_ok = false;
            m_rest = {};
        }
        if (!m_ok) return {};
        const auto taken = m_rest.first(length);
        m_rest = m_rest.subspan(length);
        return taken;
    }

    std::string_view text(std::size_t length) {
        const auto taken = bytes(length);
        return {reinterpret_cast<const char*>(taken.data()), taken.size()};
    }

    // The text up to its terminator, which is passed too. Without a terminator the reader is spent.
    std::string_view terminatedText() {
        const std::string_view rest(reinterpret_cast<const char*>(m_rest.data()), m_rest.size());
        const auto length = rest.find('\0');
        const auto taken = text(length == rest.npos ? length : length + 1);
        return taken.substr(0, taken.empty() ? 0 : length);
    }

    // A reader of the next `length` bytes alone. It is spent from the start when they are not there.
    ByteReader part(std::size_t length) {
        ByteReader reader(bytes(length), m_order);
        reader.m_ok = m_ok;
        return reader;
    }

    void skip(std::size_t length) { bytes(length); }

    std::span<const std::byte> rest() const { return m_rest; }
    std::size_t left() const { return m_rest.size(); }
    bool ok() const { return m_ok; }

private:
    std::uint32_t number(std::size_t width) {
        std::uint32_t value = 0;
        const auto taken = bytes(width);
        for (std::size_t i = 0; i < taken.size(); ++i) {
            const auto byte = std::to_integer<std::uint32_t>(taken[i]);
            value |= byte << 8 * (m_order == std::endian::big ? width - 1 - i : i);
        }
        return value;
    }

    std::span<const std::byte> m_rest;
    std::endian m_order;
    bool m_ok = true;
};

} // namespace BSTD
