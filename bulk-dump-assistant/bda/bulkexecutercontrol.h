#pragma once

#include "bulk-dump-assistant/bda/bulkexecutercreator.h"

namespace BDA {

// The programs that travel as a series of blocks: a header 0E mm ll, the blocks of the program, and a footer
// 0F mm ll, where mm ll name the program.
struct BulkProgram {
    std::uint8_t mid;
    std::uint8_t mids;
    std::uint8_t lows;
    BlockList list;
    bool isEdited = false; // not a stored one
};
inline constexpr std::uint8_t Address_Header = 0x0E;
inline constexpr std::uint8_t Address_Footer = 0x0F;
inline constexpr std::uint8_t Address_PartVoice = 0x30;

// Null for an address that names none.
const BulkProgram* findProgram(Address address);

inline bool isRemote(Address address) {
    const auto* program = findProgram(address);
    return program && program->list == BlockList::Remote;
}
inline bool isEdited(Address address) {
    const auto* program = findProgram(address);
    return program && program->isEdited;
}

// Opens a series: a received one is collected in the scratch models, which start as an initial program, and
// one that is sent is read from the edited models, or loaded into the scratch models first.
class BulkExecuterHeader : public BulkExecuter {
public:
    explicit BulkExecuterHeader(BulkTransferState& state) : BulkExecuter(state, 0) {}

    std::uint32_t setBulkDumpMessage(std::span<const std::uint8_t> data) override;

protected:
    std::uint32_t readBlock(std::span<std::uint8_t> data) override;

private:
    void setPartNumber();
};

// Closes a series: a received program is stored, or becomes the edited one.
class BulkExecuterFooter : public BulkExecuter {
public:
    explicit BulkExecuterFooter(BulkTransferState& state) : BulkExecuter(state, 0) {}

    std::uint32_t setBulkDumpMessage(std::span<const std::uint8_t> data) override;

protected:
    std::uint32_t readBlock(std::span<std::uint8_t> data) override { return 0; }
};

} // namespace BDA
