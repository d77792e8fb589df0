/*
 * Moves values between the bytes of a dump block and the models, in both directions, by a table
 * whose rows say which bytes hold which parameters and how they are encoded. Both public functions
 * go through forEachElement, which finds the list or leaf for a run of rows and passes it on;
 * overloads of moveTo and moveFrom then treat numbers and text differently. The data must cover
 * every row. For moveToData it should start as zeros, because numbers are merged into it and short
 * texts leave the rest as it was.
 */
#include "bulk-dump-assistant/bda/bulkblockfields.h"

#include <cstring>

namespace BDA {

namespace {

// A text row must be shorter than this, so that a zero is left to end the text.
constexpr std::uint32_t LongestText = 32;

// The first byte is the most significant. With 7 bits, no shift and a mask of 0x7F, the bytes 1
// and 2 give 1 * 128 + 2 = 130.
std::uint32_t valueIn(std::span<const std::uint8_t> bytes, Encoding encoding) {
    std::uint32_t value = 0;
    for (const auto byte : bytes) value = value << encoding.bits | (byte >> encoding.shift & encoding.mask());
    return value;
}

// The reverse of valueIn, from the last byte to the first: 130 gives 2, then 1. The bits are added
// with OR, so fields can share a byte, but old bits are not cleared.
void putValue(std::span<std::uint8_t> bytes, Encoding encoding, std::uint32_t value) {
    for (auto i = bytes.size(); i-- > 0; value >>= encoding.bits)
        bytes[i] |= static_cast<std::uint8_t>((value & encoding.mask()) << encoding.shift);
}

template <typename T>
void moveTo(CMA::ModelParams<T>& list, ModelSrv::ModelRoot* root, const BlockField& field,
            std::span<const std::uint8_t> bytes) {
    // A row can stand for several parameters in succession, each with this many bytes.
    const std::uint32_t width = field.encoding.bytes;
    for (std::uint16_t i = 0; i < field.count; ++i) {
        const auto value = static_cast<T>(valueIn(bytes.subspan(i * width, width), field.encoding));
        list.setToServer(&value, field.parameter + i, root, true);
    }
}
void moveTo(ModelSrv::ModelPart& leaf, ModelSrv::ModelRoot* root, const BlockField&,
            std::span<const std::uint8_t> bytes) {
    char text[LongestText] = {};
    // Copies up to the first zero, or everything if there is none. The rest of the buffer is zero
    // already.
    std::copy(bytes.begin(), std::ranges::find(bytes, 0), text);
    leaf.setToServer(text, ModelSrv::ModelPartIndex_All, root, true);
}

template <typename T>
void moveFrom(CMA::ModelParams<T>& list, const BlockField& field, std::span<std::uint8_t> bytes) {
    const std::uint32_t width = field.encoding.bytes;
    for (std::uint16_t i = 0; i < field.count; ++i)
        putValue(bytes.subspan(i * width, width), field.encoding, list.value(field.parameter + i));
}
void moveFrom(ModelSrv::ModelPart& leaf, const BlockField&, std::span<std::uint8_t> bytes) {
    char text[LongestText] = {};
    leaf.getFromServer(text, ModelSrv::ModelPartIndex_All, leaf.getRoot(), false);
    // Stops at the field's size even if the text is longer, and then writes no zero after it.
    std::copy_n(text, strnlen(text, bytes.size()), bytes.begin());
}

// Most rows are about the same list as the one before: it is looked up once for all of them.
template <typename Operation>
void forEachElement(BlockFields fields, const BlockModels& models, Operation operation) {
    for (auto first = fields.begin(); first != fields.end();) {
        // Only neighbours are grouped. Rows about A, A, B, A give three lookups, which is slower
        // than sorted rows but just as correct.
        const auto last = std::find_if(first, fields.end(),
                                       [&](const auto& each) { return each.element != first->element; });
        // The variant holds one callable for each type of list. Applied to the models it returns
        // the list itself, which the operation takes by reference.
        std::visit([&](auto element) { operation(element(models), BlockFields(first, last)); },
                   first->element);
        first = last;
    }
}

} // namespace

void moveToModels(BlockFields fields, const BlockModels& models, std::span<const std::uint8_t> data) {
    forEachElement(fields, models, [&](auto& element, BlockFields rows) {
        // The same root serves the whole run, since its rows share one element.
        auto* root = element.getRoot();
        for (const auto& row : rows) moveTo(element, root, row, data.subspan(row.byte, row.size()));
    });
}

void moveToData(BlockFields fields, const BlockModels& models, std::span<std::uint8_t> data) {
    forEachElement(fields, models, [&](auto& element, BlockFields rows) {
        for (const auto& row : rows) moveFrom(element, row, data.subspan(row.byte, row.size()));
    });
}

} // namespace BDA
