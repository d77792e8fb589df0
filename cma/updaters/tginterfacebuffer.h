#pragma once

#include "cma/export.h"
#include "syssrv/evtsrv/memoryholder.h"

#include <array>
#include <cstdint>

namespace CMA {

// Collects commands to the tone generator: records of four code bytes and a value of four bytes.
class SONORAK_TARNCMA_EXPORT TGInterfaceBuffer : public EvtSrv::MemoryHolder {
public:
    using Bytes = std::array<std::uint8_t, 4>;
    static constexpr std::uint32_t RecordSize = 8;

    explicit TGInterfaceBuffer(std::uint32_t capacity = 1000) : MemoryHolder(capacity) {}
    explicit TGInterfaceBuffer(const MemoryHolder& holder) : MemoryHolder(holder) {}

    std::uint32_t getBulkSize() const { return getSize() / RecordSize; }
    void resetUsed() { clear(); }
    static void setParamCode(std::uint8_t* record, const Bytes& code) {
        std::memcpy(record, code.data(), code.size());
    }
    static void setParamData(std::uint8_t* record, const Bytes& value) {
        std::memcpy(record + 4, value.data(), value.size());
    }

    // The value's bytes stand highest first, behind zeros.
    void addParameterInterface(const Bytes& code, const Bytes& value);
    void addParameterInterface(const Bytes& code, std::uint32_t value);
    // 14 bits in two bytes.
    void addParameterInterfaceType2(const Bytes& code, std::uint16_t value);
    // One byte for each half-byte.
    void addParameterInterfaceType3(const Bytes& code, std::uint16_t value);
    void addEffectParameterInterface(const Bytes& code, std::uint16_t value, bool flag) {
        addParameterInterfaceType2(code, flag ? value | 0x4000 : value);
    }
};

} // namespace CMA
