#pragma once

#include "cma/export.h"
#include "syssrv/evtsrv/memoryholder.h"

#include <cstdint>
#include <span>

namespace CMA {

// What kind of message a buffer hands over.
inline constexpr std::uint16_t MessageKind_Channel = 8;
inline constexpr std::uint16_t MessageKind_SystemExclusive = 9;

// Builds one message to the instrument. The buffer's payload is what the send bridge takes:
//
//   0  length of the message and 2, 32 bits
//   4  kind of the message, 16 bits
//   8  the message, F0 to F7
//
// One buffer serves many senders: hand a message over before anything else is written through a model.
class SONORAK_TARNCMA_EXPORT SysExMessageBuffer : public EvtSrv::MemoryHolder {
public:
    // A template of 7 header bytes, or null for F0 7D 1F 7F 0D 00 00.
    SysExMessageBuffer(const std::uint8_t* header, std::uint8_t areaSize);
    SysExMessageBuffer() : SysExMessageBuffer(nullptr, 0) {}

    // Begin a parameter change or a bulk dump:
    //
    //   F0 7D device 7F 0D hh mm ll
    //   F0 7D device 7F 0D 00 count hh mm ll
    void setHeader(std::uint8_t device, std::uint8_t high, std::uint8_t mid, std::uint8_t low);
    void setHeader(std::uint8_t device, std::uint8_t count, std::uint8_t high, std::uint8_t mid,
                   std::uint8_t low);
    // Begin with these bytes instead.
    void setMessage(std::span<const std::uint8_t> bytes) { begin(bytes); }
    // 1 to 4 bytes of 7 bits, the highest first; other sizes append nothing.
    void setData(std::uint32_t value, std::uint8_t size);
    void setData(std::uint16_t value) { setData(value, 2); }
    // One byte as it is.
    void setData(std::uint8_t byte) { *currentPointer(1) = byte; }
    void setReserved(std::uint8_t byte) { setData(byte); }
    void setFooter() {}

    // Complete the record in front of the message, whose length is the command length or follows from a bulk
    // dump's count.
    void addMIDIData(std::uint16_t kind) { setRecord(m_commandLength + 2, kind); }
    void addMIDIDataBulk(std::uint8_t count, std::uint16_t kind) { setRecord(count + 14u, kind); }
    // Appends F7 and completes the record.
    void finish(std::uint16_t kind);

    std::uint32_t getCommandLength() const { return m_commandLength; }
    void setCommandLength(std::uint32_t length) { m_commandLength = length; }
    std::uint32_t getDataLength() const { return cursor() - m_dataOffset; }
    std::uint8_t* getMessageTopAddress() { return getPointer(); }
    std::uint8_t* getCommandTopAddress() { return getPointer() + RecordSize; }
    std::uint8_t* getSysExTopPointer() { return getCommandTopAddress(); }

    // The message that a finished buffer holds; empty when its record doesn't fit its content.
    static std::span<const std::uint8_t> messageOf(const EvtSrv::MemoryHolder& holder);

private:
    static constexpr std::uint32_t RecordSize = 8;

    void begin(std::span<const std::uint8_t> header);
    void setRecord(std::uint32_t length, std::uint16_t kind);

    std::uint32_t m_commandLength = 0;
    std::uint32_t m_dataOffset = HeaderSize + RecordSize;
};

} // namespace CMA
