/*
 * Translates between parameters and their places in the instrument's addressed data blocks. The
 * blocks table is the only part kept by hand; from it and the layouts, the compiler derives one
 * index by address and another by program, list and parameter number. findParameter uses the
 * second to get from a parameter to its byte, while findAddress uses the first to get from a
 * received address to a field and the number of the part, zone or key. Both return pointers into
 * these constant tables, or an empty place when nothing matches. sharedFields then gives the other
 * fields in the same byte.
 */
#include "cma/tables/parameterblocks.h"

#include "cma/tables/layouts/masterlayouts.h"
#include "cma/tables/layouts/multilayouts.h"
#include "cma/tables/layouts/systemlayouts.h"
#include "cma/tables/layouts/voicelayouts.h"

#include <algorithm>
#include <array>

namespace CMA {

namespace {

using namespace layout;

// clang-format off
constexpr ParameterBlock blocks[] = {
//   program               address    sum size  layout                     label
    {Program::System,      0x00, 0x00,  1,  65, system::common,            "System Common"},
    {Program::System,      0x00, 0x03,  1,  35, system::insertionA,        "System AD Ins AB"},
    {Program::System,      0x00, 0x04,  1,  35, system::insertionB,        "System AD Ins AB"},
    {Program::System,      0x00, 0x05,  1,  22, system::sequencers,        "Seq"},
    {Program::System,      0x00, 0x06,  1,   5, system::remotes,           "Remote"},
    {Program::System,      0x00, 0x20,  1,  20, system::eq,                "System MEQ"},
    {Program::System,      0x00, 0x21,  1,  36, system::masterUnit,        "System MEF"},
    {Program::System,      0x00, 0x30,  8,  24, system::tunings,           "Micro Tuning"},
    {Program::System,      0x00, 0x40,  1,   8, system::audioInputs,       "System AD"},
    {Program::System,      0x00, 0x50,  8,  20, system::tuningNames,       "Micro Tuning Name"},
    {Program::System,      0x00, 0x60,  3,  12, system::quickSetups,       "User Quick Setup"},

    {Program::Remote,      0x01, 0x00,  1,  27, remote::commons,           "Remote Common"},
    {Program::Remote,      0x01, 0x10, 12,  26, remote::controllers,       "Remote Controller"},

    {Program::Performance, 0x30, 0x00,  1,  81, multi::performanceCommon,  "Multi Common"},
    {Program::Performance, 0x30, 0x01,  1,  37, voice::reverb,             "normal Voice Common Rev"},
    {Program::Performance, 0x30, 0x02,  1,  38, voice::chorus,             "normal Voice Common"},
    {Program::Performance, 0x30, 0x03,  1,  35, multi::insertionA,         "normal Voice Ins AB"},
    {Program::Performance, 0x30, 0x04,  1,  35, multi::insertionB,         "normal Voice Ins AB"},
    {Program::Performance, 0x30, 0x10,  1,  20, multi::eq,                 "Multi Common MEQ"},
    {Program::Performance, 0x30, 0x11,  1,  36, multi::masterUnit,         "Multi Common MEF"},
    {Program::Performance, 0x30, 0x30,  1,  13, multi::arpeggio,           "Multi Common Arp"},
    {Program::Performance, 0x31, 0x00,  4,  63, multi::performancePart,    "Multi Common"},
    {Program::Performance, 0x34, 0x00,  4,  66, multi::partArpeggio,       "Multi Part Arp"},
    {Program::Performance, 0x35, 0x40,  2,   8, multi::audioInputs,        "Multi Part AD", 1},

    {Program::Master,      0x33, 0x00,  1,  32, master::commons,           "Master Common"},
    {Program::Master,      0x32, 0x00,  4,  16, master::zones,             "Master Zone"},

    {Program::Multi,       0x36, 0x00,  1,  81, multi::multiCommon,        "Multi Common"},
    {Program::Multi,       0x36, 0x01,  1,  37, voice::reverb,             "normal Voice Common Rev"},
    {Program::Multi,       0x36, 0x02,  1,  38, voice::chorus,             "normal Voice Common"},
    {Program::Multi,       0x36, 0x03,  1,  35, multi::insertionA,         "normal Voice Ins AB"},
    {Program::Multi,       0x36, 0x04,  1,  35, multi::insertionB,         "normal Voice Ins AB"},
    {Program::Multi,       0x36, 0x10,  1,  20, multi::eq,                 "Multi Common MEQ"},
    {Program::Multi,       0x36, 0x11,  1,  36, multi::masterUnit,         "Multi Common MEF"},
    {Program::Multi,       0x36, 0x30,  1,  13, multi::arpeggio,           "Multi Common Arp"},
    {Program::Multi,       0x37, 0x00, 16,  63, multi::multiPart,          "Multi Part"},
    {Program::Multi,       0x38, 0x00, 16,  66, multi::partArpeggio,       "Multi Part Arp"},
    {Program::Multi,       0x39, 0x40,  1,   8, multi::audioInputs,        "Multi Part AD"},

    {Program::NormalVoice, 0x40, 0x00,  1,  82, voice::normalCommon,       "Voice Common"},
    {Program::NormalVoice, 0x40, 0x01,  1,  37, voice::reverb,             "normal Voice Common Rev"},
    {Program::NormalVoice, 0x40, 0x02,  1,  38, voice::chorus,             "normal Voice Common"},
    {Program::NormalVoice, 0x40, 0x03,  1,  35, voice::insertionA,         "normal Voice Ins AB"},
    {Program::NormalVoice, 0x40, 0x04,  1,  35, voice::insertionB,         "normal Voice Ins AB"},
    {Program::NormalVoice, 0x40, 0x05,  1,  67, voice::vocoder,            "normal Voice Ins L"},
    {Program::NormalVoice, 0x40, 0x06,  1,  69, voice::controllersAndLfo,  "Voice Common Ctrl"},
    {Program::NormalVoice, 0x40, 0x07,  1,   4, voice::auditionFields,     "",              0},
    {Program::NormalVoice, 0x40, 0x30,  1,  79, voice::arpeggio,           "normal Voice Arp"},
    {Program::NormalVoice, 0x41, 0x00,  8,  95, voice::oscillator,         "normal Voice Elm Osc"},
    {Program::NormalVoice, 0x42, 0x00,  8,  70, voice::filter,             "normal Voice Elm Filter"},

    {Program::DrumVoice,   0x46, 0x00,  1,  74, voice::drumCommon,         "Voice Common"},
    {Program::DrumVoice,   0x46, 0x01,  1,  37, voice::reverb,             "normal Voice Common Rev"},
    {Program::DrumVoice,   0x46, 0x02,  1,  38, voice::chorus,             "normal Voice Common"},
    {Program::DrumVoice,   0x46, 0x03,  1,  35, voice::insertionA,         "normal Voice Ins AB"},
    {Program::DrumVoice,   0x46, 0x04,  1,  35, voice::insertionB,         "normal Voice Ins AB"},
    {Program::DrumVoice,   0x46, 0x05,  1,  67, voice::vocoder,            "normal Voice Ins L"},
    {Program::DrumVoice,   0x46, 0x07,  1,   4, voice::auditionFields,     "",              0},
    {Program::DrumVoice,   0x46, 0x08,  1,  30, voice::controllers,        "Voice Common Ctrl"},
    {Program::DrumVoice,   0x46, 0x30,  1,  79, voice::arpeggio,           "normal Voice Arp"},
    {Program::DrumVoice,   0x47, 0x00, 73,  47, voice::drumKey,            "Drum Voice Key"},
};
// clang-format on

// The fields stand in the order of their bytes, within the block and clear of each other. Those that share
// bytes cover the same ones.
constexpr bool isSound(const ParameterBlock& block) {
    // One bit for each bit already claimed by fields that begin at the current byte; a field that
    // begins elsewhere starts it afresh.
    std::uint32_t taken = 0; // of the bits of the current bytes
    // No field begins at 0x100, so the first one never counts as shared, and an end of 0 lets it
    // begin at byte 0.
    std::uint32_t first = 0x100, end = 0;
    for (const auto& field : block.fields) {
        const auto width = field.encoding.width;
        // A field of width 3 from bit 4 claims 7 << 4 = 0x70, which goes together with one of
        // width 4 from bit 0, 0x0F. Width 0, or 32 and more, claims every bit from its first one
        // up; the test also avoids shifting by 32, which is undefined for a 32-bit number.
        const auto bits = (width > 0 && width < 32 ? (1u << width) - 1 : ~0u) << field.encoding.first;
        const auto fieldEnd = field.byte + field.size();
        const bool isShared = field.byte == first;
        // After a field in bytes 4 and 5, the next may begin at 6 or later, or again at 4 if its
        // bits are free and it ends at 6 as well. Beginning at 5 fails. Gaps between fields are
        // allowed.
        if (isShared ? taken & bits || fieldEnd != end : field.byte < end) return false;
        taken = isShared ? taken | bits : bits;
        first = field.byte;
        end = fieldEnd;
        if (end > block.size) return false;
    }
    return true;
}
static_assert(std::ranges::all_of(blocks, isSound));

// The first block of each high byte.
constexpr auto firstBlocks = [] {
    std::array<std::uint8_t, 256> all;
    // The number of blocks stands for "none". Added to the start of the table it gives the end, so
    // a search from there finds nothing without a special case. It has to fit into a byte.
    all.fill(std::size(blocks));
    // Runs backwards so that the earliest row with a high byte is written last and stays.
    for (auto b = std::size(blocks); b-- > 0;) all[blocks[b].high] = static_cast<std::uint8_t>(b);
    return all;
}();

// For each byte of each block, the rows that begin there, or else before it.
struct Rows {
    // Index of the first field in the block's layout, followed by how many begin at the same byte.
    // A sum of 0 means that no field begins at or before the byte.
    std::uint8_t first = 0;
    std::uint8_t sum = 0;
};
// With fields at bytes 0, 2 and 2, bytes 0 and 1 get {0, 1} and byte 2 gets {1, 2}. The 128 places
// cover each value of a seven-bit address byte, and those beyond the block's size keep a sum of 0.
constexpr auto rowsOfBytes = [] {
    std::array<std::array<Rows, 128>, std::size(blocks)> all{};
    for (std::size_t b = 0; b < std::size(blocks); ++b) {
        const auto fields = blocks[b].fields;
        Rows rows;
        for (std::uint8_t byte = 0; byte < blocks[b].size; ++byte) {
            // The first field not yet passed. This works only because isSound has made sure that
            // the fields stand in the order of their bytes.
            const std::uint8_t next = rows.first + rows.sum;
            std::uint8_t sum = 0;
            while (next + sum < fields.size() && fields[next + sum].byte == byte) ++sum;
            // Where nothing begins, the previous rows are kept, so that the later bytes of a
            // longer field still lead to it.
            if (sum > 0) rows = {next, sum};
            all[b][byte] = rows;
        }
    }
    return all;
}();

// One entry for each parameter of each program, those of a list one after the other.
struct Entry {
    // 0xFF marks a parameter number that no field covers, so no block may have that index.
    std::uint8_t block = 0xFF;
    std::uint8_t field = 0;
    std::uint8_t byte = 0;
};

// Numbers each pair of program and list without gaps. The list has to be below ParameterListSum,
// or the key would run into the next program.
constexpr std::size_t keyOf(Program program, ParameterList list) {
    return static_cast<std::size_t>(program) * ParameterListSum + static_cast<std::size_t>(list);
}

using ListEnds = std::array<std::uint16_t, ProgramSum * ParameterListSum + 1>;

// First collects the length of each list one place further on, then adds them up. Lengths 3, 0 and
// 2 become the starts 0, 3, 3 and 5: a list ends where the next begins, and the last number is the
// total.
constexpr ListEnds listStarts = [] {
    ListEnds starts{};
    for (const auto& block : blocks)
        for (const auto& field : block.fields) {
            auto& count = starts[keyOf(block.program, field.list) + 1];
            // A list may be spread over several fields and blocks in any order, so its length
            // comes from the highest parameter number rather than from adding the counts.
            count = std::max<std::uint16_t>(count, field.parameter + field.count);
        }
    for (std::size_t i = 1; i < starts.size(); ++i) starts[i] += starts[i - 1];
    return starts;
}();

// A field may hold several parameters in a row. One with parameter 10, count 3, byte 4 and two
// bytes each fills the entries of 10, 11 and 12 with bytes 4, 6 and 8. Numbers that no field
// covers keep the 0xFF.
constexpr auto entries = [] {
    std::array<Entry, listStarts.back()> all{};
    for (std::uint8_t b = 0; b < std::size(blocks); ++b)
        for (std::uint8_t f = 0; f < blocks[b].fields.size(); ++f) {
            const auto& field = blocks[b].fields[f];
            for (std::uint8_t i = 0; i < field.count; ++i)
                all[listStarts[keyOf(blocks[b].program, field.list)] + field.parameter + i] = {
                    b, f, static_cast<std::uint8_t>(field.byte + i * field.encoding.bytes)};
        }
    return all;
}();

} // namespace

std::span<const ParameterBlock> parameterBlocks() {
    return blocks;
}

ParameterPlace findParameter(Program program, ParameterList list, std::uint16_t parameter) {
    const auto key = keyOf(program, list);
    const auto i = listStarts[key] + parameter;
    // The first test keeps a number that is too high from reaching the entries of the next list,
    // the second catches gaps within the list. The order matters, since the entry may be read only
    // once the index is known to be in range.
    if (i >= listStarts[key + 1] || entries[i].block == 0xFF) return {};
    const auto& block = blocks[entries[i].block];
    // The byte is that of the parameter itself, which lies after the field's own byte when the
    // field holds several.
    return {&block, &block.fields[entries[i].field], entries[i].byte};
}

// For address 00 33 05 the search starts at the first row with high byte 0x00 and stops at the
// tunings, which cover mid 0x30 to 0x37, so number becomes 3. The caller should use number only if
// a place is returned.
ParameterPlace findAddress(SysExAddress address, std::uint8_t& number) {
    const auto* first = blocks + firstBlocks[address.high];
    const auto* block = std::find_if(first, std::end(blocks), [&](const ParameterBlock& each) {
        return each.high == address.high && address.mid >= each.mid && address.mid < each.mid + each.sum;
    });
    // The size test also keeps the index into rowsOfBytes below 128.
    if (block == std::end(blocks) || address.low >= block->size) return {};
    number = address.mid - block->mid;
    const auto rows = rowsOfBytes[block - blocks][address.low];
    // The byte lies before the first field of the block.
    if (rows.sum == 0) return {};
    // Of several fields sharing the byte, this is the first; sharedFields gives them all. The
    // address may also point into the middle of a field, so the byte returned can differ from the
    // field's own.
    return {block, &block->fields[rows.first], address.low};
}

// The block has to be the one in the table, as obtained from parameterBlocks or a lookup, and not
// a copy: its index is worked out from its position in memory. The field must belong to that
// block, and is itself part of the result.
BlockFields sharedFields(const ParameterBlock& block, const BlockField& field) {
    const auto rows = rowsOfBytes[&block - blocks][field.byte];
    return block.fields.subspan(rows.first, rows.sum);
}

} // namespace CMA
