#pragma once

#include "bulk-dump-assistant/bda/bulkexecutercreator.h"
#include "cma/assistant/bulktargets.h"

namespace BDA {

// A program travels as a series of blocks: a header 0E mm ll, the blocks of the program, and a footer
// 0F mm ll. What mm ll stand for is told in cma/assistant/bulktargets.h.
inline constexpr std::uint8_t Address_Header = 0x0E;
inline constexpr std::uint8_t Address_Footer = 0x0F;
inline constexpr std::uint8_t Address_FileDump = 0x0C;
inline constexpr std::uint8_t Address_FileDumpEnd = 0x11;

// Null for an address that names no program.
constexpr const CMA::BulkTarget* findProgram(Address address) {
    const auto* target = CMA::findBulkTarget(address.mid);
    return target && address.low <= target->lastLow ? target : nullptr;
}

// The blocks that a program travels in. Those of a part's voice depend on the voice.
BlockList blocksOf(const CMA::BulkTarget& program, std::uint8_t mid);

// Of the stored voice that this address would name behind a header.
std::uint32_t voiceContentNumber(std::uint8_t mid, std::uint8_t low);

// Opens a series: a received one is collected in the scratch models, which start as an initial program, and
// one that is sent is read from the edited models, or loaded into the scratch models first.
class BulkExecuterHeader : public BulkExecuter {
public:
    explicit BulkExecuterHeader(BulkTransferState& state) : BulkExecuter(state, 0) {}

    std::uint32_t setBulkDumpMessage(const BulkPlace& place, std::span<const std::uint8_t> data) override;

protected:
    std::uint32_t readBlock(const BulkPlace& place, std::span<std::uint8_t> data) override;

private:
    void setPartNumber(Address address);
    void initVoice(std::uint8_t voiceType);
    void initMulti(bool withOnePart); // its arpeggios too
};

// Closes a series: a received program is stored, or becomes the edited one.
class BulkExecuterFooter : public BulkExecuter {
public:
    explicit BulkExecuterFooter(BulkTransferState& state) : BulkExecuter(state, 0) {}

    std::uint32_t setBulkDumpMessage(const BulkPlace& place, std::span<const std::uint8_t> data) override;

protected:
    std::uint32_t readBlock(const BulkPlace& place, std::span<std::uint8_t> data) override { return 0; }
};

} // namespace BDA
