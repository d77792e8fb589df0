#pragma once

#include "cma/models/modelparams.h"

#include <algorithm>
#include <cstdint>
#include <span>

// Where the parameters of a block lie in the records of older instruments. A table has a row for each
// parameter and a column for each kind of record:
//
//   constexpr Mapping<2> places[] = {
//       {Pan,          {11,        12}},        // a byte
//       {ReceivePan,   {bit(32, 1), none}},     // keeps its value with records of the second kind
//       {OutputSelect, {23,        fixed(0)}},
//   };
//   fill(node.param8, places, 0, record);
//
// The rows are written in their order, which matters: some parameters bound or reset others.
namespace ContSrv {

using OlderRecord = std::span<const std::uint8_t>;

// One value of a record. A number stands for the byte at this offset.
struct Source {
    enum Form : std::uint8_t { None, Fixed, Byte, Bit, SevenBits, FourBits, Word };
    using Conversion = std::uint16_t (*)(std::uint16_t);

    constexpr Source(int offset) : offset(static_cast<std::uint16_t>(offset)), form(Byte) {}
    constexpr Source(Form form, int offset, int operand = 0, Conversion conversion = nullptr)
        : offset(static_cast<std::uint16_t>(offset)), operand(static_cast<std::uint16_t>(operand)),
          form(form), conversion(conversion) {}

    // How many bytes a record must have.
    constexpr std::size_t end() const { return form <= Fixed ? 0 : offset + (form >= SevenBits ? 2u : 1u); }

    constexpr std::uint16_t in(OlderRecord record) const {
        const auto value = raw(record);
        return conversion ? conversion(value) : value;
    }

    std::uint16_t offset;
    std::uint16_t operand = 0;
    Form form;
    Conversion conversion = nullptr;

private:
    constexpr std::uint16_t raw(OlderRecord record) const {
        switch (form) {
        case None:
        case Fixed:
            return operand;
        case Byte:
            return record[offset];
        case Bit:
            return record[offset] >> operand & 1;
        case SevenBits:
            return (record[offset] & 0x7F) << 7 | (record[offset + 1] & 0x7F);
        case FourBits:
            return (record[offset] & 0x0F) << 4 | (record[offset + 1] & 0x0F);
        case Word:
            return static_cast<std::uint16_t>(record[offset] | record[offset + 1] << 8);
        }
        return 0;
    }
};

inline constexpr Source none{Source::None, 0}; // the parameter keeps its value
constexpr Source fixed(int value) {
    return {Source::Fixed, 0, value};
}
constexpr Source bit(int offset, int bit) {
    return {Source::Bit, offset, bit};
}
// Two bytes of seven or four bits, the high ones first. A parameter of eight bits takes the low ones.
constexpr Source pair(int offset) {
    return {Source::SevenBits, offset};
}
constexpr Source nibbles(int offset) {
    return {Source::FourBits, offset};
}
// Two bytes, the low one first.
constexpr Source word(int offset) {
    return {Source::Word, offset};
}
// Gives what the conversion makes of the value.
constexpr Source through(Source::Conversion conversion, Source source) {
    source.conversion = conversion;
    return source;
}

// An output; those that this instrument lacks become the first one.
constexpr Source output(int offset) {
    constexpr auto known = [](std::uint16_t output) -> std::uint16_t {
        return (output >= 9 && output <= 15) || (output >= 66 && output <= 79) ? 0 : output;
    };
    return through(known, offset);
}
// What the knobs do, in the numbers of the Calvenne generation and of the Brevandi.
constexpr Source knobs(int offset) {
    constexpr auto function = [](std::uint16_t old) -> std::uint16_t {
        return old == 1 ? 1 : old == 3 ? 2 : old == 4 ? 3 : 0;
    };
    return through(function, offset);
}
constexpr Source brevandiKnobs(int offset) {
    constexpr auto function = [](std::uint16_t old) -> std::uint16_t {
        return old == 1 ? 2 : old == 3 || old == 4 ? 3 : old == 6 ? 1 : 0;
    };
    return through(function, offset);
}

template <std::size_t Columns>
struct Mapping {
    std::uint16_t parameter;
    Source sources[Columns];
};

// How many bytes the records of a column must have. Whoever fills a block has checked them.
template <std::size_t Columns, std::size_t Rows>
constexpr std::size_t recordLength(const Mapping<Columns> (&table)[Rows], std::size_t column) {
    std::size_t length = 0;
    for (const auto& row : table) length = std::max(length, row.sources[column].end());
    return length;
}

template <typename T, std::size_t Columns>
void fill(CMA::ModelParams<T>& block, const Mapping<Columns>& row, std::size_t column, OlderRecord record) {
    const auto& source = row.sources[column];
    if (source.form != Source::None) block.write(row.parameter, static_cast<T>(source.in(record)));
}

template <typename T, std::size_t Columns, std::size_t Rows>
void fill(CMA::ModelParams<T>& block, const Mapping<Columns> (&table)[Rows], std::size_t column,
          OlderRecord record) {
    for (const auto& row : table) fill(block, row, column, record);
}

} // namespace ContSrv
