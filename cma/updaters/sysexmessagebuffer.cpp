/*
 * Writes a message byte by byte behind a space of 8 bytes, and fills that space in last, when the
 * length is known. A header begins the buffer anew, data is appended at the cursor, and finish()
 * closes the message and completes the record. messageOf() goes the other way and finds the
 * message in a finished buffer.
 */
#include "cma/updaters/sysexmessagebuffer.h"

#include <array>

namespace CMA {

namespace {

constexpr std::array<std::uint8_t, 7> DefaultHeader{0xF0, 0x7D, 0x1F, 0x7F, 0x0D, 0x00, 0x00};

} // namespace

// A template has to supply 7 bytes, since that many are copied whatever areaSize says.
SysExMessageBuffer::SysExMessageBuffer(const std::uint8_t* header, std::uint8_t areaSize)
    : MemoryHolder(RecordSize + std::max<std::uint32_t>(areaSize, DefaultHeader.size())),
      m_commandLength(areaSize) {
    begin({header ? header : DefaultHeader.data(), DefaultHeader.size()});
}

void SysExMessageBuffer::begin(std::span<const std::uint8_t> header) {
    clear();
    // Leaves room for the record, so that the header lands right behind it. The data offset is
    // taken after the header, which keeps header bytes out of getDataLength().
    getCurrentOffset(RecordSize);
    std::copy(header.begin(), header.end(), currentPointer(static_cast<std::uint32_t>(header.size())));
    m_dataOffset = cursor();
}

void SysExMessageBuffer::setHeader(std::uint8_t device, std::uint8_t high, std::uint8_t mid,
                                   std::uint8_t low) {
    begin(std::array<std::uint8_t, 8>{0xF0, 0x7D, device, 0x7F, 0x0D, high, mid, low});
}

void SysExMessageBuffer::setHeader(std::uint8_t device, std::uint8_t count, std::uint8_t high,
                                   std::uint8_t mid, std::uint8_t low) {
    begin(std::array<std::uint8_t, 10>{0xF0, 0x7D, device, 0x7F, 0x0D, 0x00, count, high, mid, low});
}

void SysExMessageBuffer::setData(std::uint32_t value, std::uint8_t size) {
    if (size > 4) return;
    // For 300 in 2 bytes the shifts are 7 and 0, which gives 02 2C. Bits beyond size times 7 are
    // dropped. Size 0 starts at -7 and appends nothing.
    for (int shift = 7 * (size - 1); shift >= 0; shift -= 7)
        setData(static_cast<std::uint8_t>(value >> shift & 0x7F));
}

// A parameter change with 2 data bytes has 8 + 2 + 1 = 11 bytes, and its record says 13. A second
// call would append another F7, so begin a new message first.
void SysExMessageBuffer::finish(std::uint16_t kind) {
    setData(std::uint8_t{0xF7});
    m_commandLength = cursor() - HeaderSize - RecordSize;
    addMIDIData(kind);
}

void SysExMessageBuffer::setRecord(std::uint32_t length, std::uint16_t kind) {
    std::memcpy(getPointer(), &length, sizeof length);
    std::memcpy(getPointer() + sizeof length, &kind, sizeof kind);
}

std::span<const std::uint8_t> SysExMessageBuffer::messageOf(const EvtSrv::MemoryHolder& holder) {
    if (holder.getSize() < RecordSize) return {};
    std::uint32_t length;
    std::memcpy(&length, holder.getPointer(), sizeof length);
    // Lengths below 2 are refused first, because the unsigned subtraction would wrap round to a
    // huge number. The result points into the holder and is valid only while its memory stays as
    // it is.
    if (length < 2 || length - 2 > holder.getSize() - RecordSize) return {};
    return {holder.getPointer() + RecordSize, length - 2};
}

} // namespace CMA
