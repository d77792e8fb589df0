/*
 * Reads and edits a table of keybanks in place, in the bytes that Data holds. offsetOf gives the
 * place of a record and visitFields its layout, and the count in the first two bytes is checked
 * together with the size of the data before a record is touched. Inserting and removing shift the
 * records behind the index and keep count and used size in step.
 */
#include "contsrv/waveformdata.h"

#include "base/bytereader.h"
#include "base/bytewriter.h"
#include "contsrv/results.h"

#include <algorithm>

namespace ContSrv {

namespace {

constexpr std::uint32_t CommonSize = 4;
// visitFields walks 32 fields of one byte and 9 of four: 32 + 36 = 68.
constexpr std::uint32_t KeybankSize = 68;

// offsetOf(3) is 4 + 3 * 68 = 208, which is also where a table of three records ends.
constexpr std::uint32_t offsetOf(std::uint32_t index) {
    return CommonSize + index * KeybankSize;
}

// Hands every number of the record to the visitor, in the order of the file.
template <typename Keybank, typename Visitor>
void visitFields(Keybank& k, Visitor visit) {
    // Reading and writing share this one list, so their order can't differ. The comma fold visits
    // from left to right.
    const auto visitAll = [&](auto&... fields) { (visit(fields), ...); };
    visitAll(k.noteLow, k.noteHigh, k.velocityLow, k.velocityHigh, k.volume, k.pan, k.flags, k.reserved7);
    visitAll(k.centerNote, k.coarseTune, k.fineTune, k.sampleBlockCount);
    for (auto& field : k.reserved12) visit(field);
    visit(k.loopType);
    for (auto& field : k.reserved16) visit(field);
    visitAll(k.sampleRate, k.reserved36, k.loopStartPoint, k.loopEndPoint, k.sampleLength);
    visitAll(k.waveAddresses[0], k.waveAddresses[1], k.waveIds[0], k.waveIds[1]);
}

} // namespace

WaveformData::WaveformData(std::uint32_t openMode, std::uint32_t size) : Data(openMode, size) {
    if (openMode == OpenMode_Write || (openMode == OpenMode_ReadWrite && size == 0)) setUsed(CommonSize);
}

std::uint16_t WaveformData::getKeybankSum() const {
    return getCommon(0);
}

std::uint16_t WaveformData::getFreeKeybankSum() const {
    // A count above 256 is cut to 256, so the answer is 0 instead of a wrapped difference.
    return MaxOfKeybankSum - std::min(getKeybankSum(), MaxOfKeybankSum);
}

std::uint16_t WaveformData::getPitchOffsetTableNumber() const {
    return getCommon(2);
}

std::uint32_t WaveformData::setPitchOffsetTableNumber(std::uint16_t number) {
    return setCommon(2, number);
}

std::uint32_t WaveformData::getKeybank(Keybank& keybank, std::uint16_t index) const {
    if (const auto result = findKeybank(index); result != ContRes_Success) return result;
    const std::span record(getData() + offsetOf(index), KeybankSize);
    BSTD::ByteReader reader(std::as_bytes(record), std::endian::little);
    // The size of the field picks the width to read; the fields are either one byte or four.
    visitFields(keybank, [&reader](auto& field) { field = sizeof field == 1 ? reader.u8() : reader.u32(); });
    return ContRes_Success;
}

std::uint32_t WaveformData::setKeybank(const Keybank& keybank, std::uint16_t index) {
    if (const auto result = findKeybank(index); result != ContRes_Success) return result;
    BSTD::ByteWriter record(std::endian::little);
    visitFields(keybank, [&record](const auto& field) {
        sizeof field == 1 ? record.u8(static_cast<std::uint8_t>(field)) : record.u32(field);
    });
    std::ranges::copy(record.view(), reinterpret_cast<std::byte*>(getData() + offsetOf(index)));
    return ContRes_Success;
}

std::uint32_t WaveformData::insertKeybank(const Keybank& keybank, std::uint16_t index) {
    const auto sum = getKeybankSum();
    // An index equal to the count is allowed and appends.
    if (sum >= MaxOfKeybankSum || index > sum) return ContRes_DoNothing;
    if (getSize() < offsetOf(sum)) return ContRes_SeekError;
    if (getOpenMode() == OpenMode_Read) return ContRes_WriteError;
    setUsed(offsetOf(sum + 1));
    auto* records = getData();
    // The ranges overlap and the target lies higher, so the copy runs from the end. With three
    // records and index 1, bytes 72 to 207 move to 140 to 275.
    std::copy_backward(records + offsetOf(index), records + offsetOf(sum), records + offsetOf(sum + 1));
    // The count has to rise first, since setKeybank refuses an index that isn't below it.
    setCommon(0, sum + 1);
    return setKeybank(keybank, index);
}

std::uint32_t WaveformData::removeKeybank(std::uint16_t index) {
    const auto sum = getKeybankSum();
    if (index >= sum) return ContRes_DoNothing;
    if (getSize() < offsetOf(sum)) return ContRes_SeekError;
    auto* records = getData();
    // Here the target lies lower, so copying forwards is right. For the last record there is
    // nothing to move.
    std::copy(records + offsetOf(index + 1), records + offsetOf(sum), records + offsetOf(index));
    setCommon(0, sum - 1);
    setUsed(offsetOf(sum - 1));
    return ContRes_Success;
}

std::uint32_t WaveformData::findKeybank(std::uint16_t index) const {
    if (index >= getKeybankSum()) return ContRes_DoNothing;
    // index + 1 gives the end of the record, so data that stops inside it is refused even though
    // the count includes it.
    return getSize() < offsetOf(index + 1) ? ContRes_SeekError : ContRes_Success;
}

std::uint16_t WaveformData::getCommon(std::uint32_t offset) const {
    // The low byte comes first: 0x2C, 0x01 is 300. Without the four common bytes the answer is 0,
    // which reads as no keybanks.
    return getSize() < CommonSize ? 0 : getData()[offset] | getData()[offset + 1] << 8;
}

std::uint32_t WaveformData::setCommon(std::uint32_t offset, std::uint16_t value) {
    if (getSize() < CommonSize) return ContRes_SeekError;
    getData()[offset] = static_cast<std::uint8_t>(value);
    getData()[offset + 1] = static_cast<std::uint8_t>(value >> 8);
    return ContRes_Success;
}

} // namespace ContSrv
