/*
 * Appends records to the buffer, each with four code bytes and a value brought into four bytes in
 * one of three ways.
 */
#include "cma/updaters/tginterfacebuffer.h"

namespace CMA {

namespace {

constexpr std::uint8_t byteOf(std::uint32_t value, int shift) {
    return static_cast<std::uint8_t>(value >> shift);
}

} // namespace

void TGInterfaceBuffer::addParameterInterface(const Bytes& code, const Bytes& value) {
    auto* record = getCurrentPointer(RecordSize);
    setParamCode(record, code);
    setParamData(record, value);
}

void TGInterfaceBuffer::addParameterInterface(const Bytes& code, std::uint32_t value) {
    addParameterInterface(code,
                          Bytes{byteOf(value, 24), byteOf(value, 16), byteOf(value, 8), byteOf(value, 0)});
}

// For example, 300 gives 0, 0, 2, 44. Bit 14, if set, lands in the top bit of the third byte.
void TGInterfaceBuffer::addParameterInterfaceType2(const Bytes& code, std::uint16_t value) {
    addParameterInterface(code, Bytes{0, 0, byteOf(value, 7), static_cast<std::uint8_t>(value & 0x7F)});
}

// For example, 0x1234 gives 1, 2, 3, 4.
void TGInterfaceBuffer::addParameterInterfaceType3(const Bytes& code, std::uint16_t value) {
    const auto half = [&](int shift) { return static_cast<std::uint8_t>(value >> shift & 0x0F); };
    addParameterInterface(code, Bytes{half(12), half(8), half(4), half(0)});
}

} // namespace CMA
