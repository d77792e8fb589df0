#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string_view>

// Tables of the instrument's parameter addresses and data sizes, written as its documentation writes them and
// read by the compiler. A table with too few or too many entries doesn't compile.
namespace CMA {

// Where the instrument keeps a parameter. No parameter has a high byte above 7F: such an address stands for
// none.
struct SysExAddress {
    std::uint8_t high = 0xFF;
    std::uint8_t mid = 0;
    std::uint8_t low = 0;

    constexpr bool exists() const { return high <= 0x7F; }
    friend constexpr auto operator<=>(const SysExAddress&, const SysExAddress&) = default;
};

namespace notation {

// Reads the items of a table, which are separated by blanks.
class Reader {
public:
    constexpr explicit Reader(std::string_view text) : m_rest(text) {}

    constexpr std::string_view next() {
        while (m_rest.starts_with(' ')) m_rest.remove_prefix(1);
        const auto item = m_rest.substr(0, m_rest.find(' '));
        m_rest.remove_prefix(item.size());
        return item;
    }

    static constexpr unsigned number(std::string_view digits, unsigned base) {
        if (digits.empty()) throw "a number is missing";
        unsigned value = 0;
        for (const char c : digits) {
            const unsigned digit = c >= '0' && c <= '9'   ? c - '0'
                                   : c >= 'A' && c <= 'F' ? c - 'A' + 10
                                                          : base;
            if (digit >= base) throw "not a digit";
            value = value * base + digit;
        }
        return value;
    }

    // "1E*3" is 1E three times.
    static constexpr unsigned takeCount(std::string_view& item) {
        const auto star = item.find('*');
        if (star == std::string_view::npos) return 1;
        const auto count = number(item.substr(star + 1), 10);
        item = item.substr(0, star);
        return count;
    }

private:
    std::string_view m_rest;
};

} // namespace notation

// "40 00: 18 19 - 1E*2 1F-26": behind the high and the middle byte stand the low bytes, one a parameter. A
// dash alone is a parameter without address.
template <std::size_t N>
consteval std::array<SysExAddress, N> addresses(std::string_view text) {
    std::array<SysExAddress, N> table{};
    std::size_t filled = 0;
    const auto add = [&](SysExAddress address) {
        if (filled == N) throw "too many addresses";
        table[filled++] = address;
    };
    notation::Reader reader(text);
    SysExAddress block;
    for (auto item = reader.next(); !item.empty(); item = reader.next()) {
        auto low = item;
        const auto count = notation::Reader::takeCount(low);
        if (low == "-") {
            for (unsigned i = 0; i < count; ++i) add({});
        } else if (const auto dash = low.find('-'); dash != std::string_view::npos) {
            const auto first = notation::Reader::number(low.substr(0, dash), 16);
            const auto last = notation::Reader::number(low.substr(dash + 1), 16);
            if (last < first) throw "a range runs backwards";
            for (auto byte = first; byte <= last; ++byte)
                add({block.high, block.mid, static_cast<std::uint8_t>(byte)});
        } else if (notation::Reader ahead = reader; ahead.next().ends_with(':')) {
            const auto mid = reader.next();
            block.high = static_cast<std::uint8_t>(notation::Reader::number(low, 16));
            block.mid =
                static_cast<std::uint8_t>(notation::Reader::number(mid.substr(0, mid.size() - 1), 16));
        } else {
            const auto byte = static_cast<std::uint8_t>(notation::Reader::number(low, 16));
            for (unsigned i = 0; i < count; ++i) add({block.high, block.mid, byte});
        }
    }
    if (filled != N) throw "too few addresses";
    return table;
}

// "1*26 0*2 2": how many data bytes each parameter has.
template <std::size_t N>
consteval std::array<std::uint8_t, N> dataSizes(std::string_view text) {
    std::array<std::uint8_t, N> table{};
    std::size_t filled = 0;
    notation::Reader reader(text);
    for (auto item = reader.next(); !item.empty(); item = reader.next()) {
        const auto count = notation::Reader::takeCount(item);
        const auto size = notation::Reader::number(item, 10);
        if (size > 4) throw "no parameter has more than 4 data bytes";
        for (unsigned i = 0; i < count; ++i) {
            if (filled == N) throw "too many sizes";
            table[filled++] = static_cast<std::uint8_t>(size);
        }
    }
    if (filled != N) throw "too few sizes";
    return table;
}

} // namespace CMA
