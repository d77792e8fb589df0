#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>

namespace CMA {

// Texts in one block, each Width characters wide with its closing zeros, so that a list needs no pointer
// for every text and no work when the library loads.
template <std::size_t Count, std::size_t Width>
struct TextBlock {
    std::uint16_t zero = 0;
    char chars[Count * Width] = {};
};

// The texts that the display shows for the values of a parameter, or none: then it shows the number.
class DisplayTexts {
public:
    constexpr DisplayTexts() = default;

    template <std::size_t Count, std::size_t Width>
    constexpr DisplayTexts(const TextBlock<Count, Width>& block)
        : m_chars(block.chars), m_count(Count), m_width(Width), m_zero(block.zero) {}
    template <std::size_t Count, std::size_t Width>
    DisplayTexts(const TextBlock<Count, Width>&&) = delete;

    // Plain numbers around a centre of their own.
    static constexpr DisplayTexts numbersAround(std::uint16_t zero) {
        DisplayTexts texts;
        texts.m_zero = zero;
        return texts;
    }

    constexpr bool empty() const { return m_count == 0; }
    constexpr std::size_t size() const { return m_count; }

    // Ends with a zero like a literal; empty where the list has no text.
    constexpr std::string_view at(std::size_t index) const {
        return index < m_count ? std::string_view(m_chars + index * m_width) : std::string_view();
    }

    // The raw value that reads as zero or centre; 0 when the parameter has none.
    constexpr std::uint16_t zero() const { return m_zero; }

private:
    const char* m_chars = nullptr;
    std::uint16_t m_count = 0;
    std::uint16_t m_width = 0;
    std::uint16_t m_zero = 0;
};

} // namespace CMA
