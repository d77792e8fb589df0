#pragma once

#include "bulk-dump-assistant/bda/bulkblockfields.h"
#include "bulk-dump-assistant/bda/bulkresults.h"
#include "bulk-dump-assistant/bda/utilities.h"
#include "bulk-dump-assistant/export.h"

#include <cstdint>
#include <set>
#include <span>
#include <vector>

namespace CMA {
class TemporaryCoreModel;
}
namespace ContSrv {
class Work;
}

namespace BDA {

using BulkMessage = std::vector<std::uint8_t>;

// What the executers of an assistant share. The header of a dump decides which models its blocks are about:
// the edited ones, or the scratch set, in which a dump is collected and a stored program is sent.
struct SONORAK_TARNBDA_EXPORT BulkTransferState {
    CMA::JobTools* jobTools;
    CMA::TemporaryCoreModel* scratchModel;
    ContSrv::Work* work;
    std::uint8_t partNumber = 0; // whose voice travels
    bool editBufferFlag = false; // on the edited models

    // What came damaged or was refused, until it comes again. Without it, nothing of the user's is replaced.
    std::set<Address> missingBlocks = {};    // of the program that is being received
    std::set<Address> missingFileDumps = {}; // since the last end marker

    // Those of BlockModel_... that are asked for.
    BlockModels selectModels(std::uint8_t models) const;
};

// Knows one kind of block: how its bytes go into the models or the stored contents, and how they come out.
class SONORAK_TARNBDA_EXPORT BulkExecuter {
public:
    BulkExecuter(BulkTransferState& state, std::uint32_t dataSize) : m_state(state), m_dataSize(dataSize) {}
    BulkExecuter(const BulkExecuter&) = delete;
    BulkExecuter& operator=(const BulkExecuter&) = delete;
    virtual ~BulkExecuter() = default;

    // The block to work on, which is told before every use.
    void setBlockInfo(Address address, std::uint8_t index) {
        m_address = address;
        m_index = index;
    }
    Address getAddress() const { return m_address; }
    std::uint8_t getIndex() const { return m_index; }        // among the blocks of its kind
    std::uint32_t getDataSize() const { return m_dataSize; } // 0 for blocks without a length of their own

    // Applies the data of a received block. What is refused changes nothing.
    virtual std::uint32_t setBulkDumpMessage(std::span<const std::uint8_t> data) { return BDAErr_Error; }
    // Replaces the messages by those that the block is sent with.
    virtual std::uint32_t getBulkDumpMessage(std::vector<BulkMessage>& messages);

protected:
    // Fills the data, which is all 0, of the block's one message.
    virtual std::uint32_t readBlock(std::span<std::uint8_t> data) { return BDAErr_Error; }

    // Reports data of another length than the block has.
    std::uint32_t refuseLength(std::size_t length, const char* label, const char* format = WrongLength) const;

    // A message around data that is all 0 yet, and its completion. There is none while the device is off.
    std::uint32_t writeBulkHeader(BulkMessage& message, Address address, std::uint32_t size) const;
    static void writeBulkFooter(BulkMessage& message);

    BulkTransferState& m_state;

private:
    std::uint32_t m_dataSize;
    Address m_address{0, 0, 0};
    std::uint8_t m_index = 0;
};

// The executer of a block that a layout describes.
class SONORAK_TARNBDA_EXPORT BulkLayoutExecuter : public BulkExecuter {
public:
    BulkLayoutExecuter(BulkTransferState& state, const BlockLayout& layout)
        : BulkExecuter(state, layout.size), m_layout(layout) {}

    std::uint32_t setBulkDumpMessage(std::span<const std::uint8_t> data) override;

protected:
    std::uint32_t readBlock(std::span<std::uint8_t> data) override;

    // Moves data that is as long as it must be. Override it for what a table can't say.
    virtual void writeFields(const BlockModels& models, std::span<const std::uint8_t> data) {
        moveToModels(m_layout.fields, models, data);
    }

private:
    // False when one that the block needs doesn't exist.
    bool selectModels(BlockModels& models) const;
    std::uint32_t done() const { return m_layout.models == BlockModel_System ? BDAInfo_SystemDone : 0; }

    const BlockLayout& m_layout;
};

// Gives a kind of block a type of its own, which is made from the state alone.
template <const auto& Description, typename Base = BulkLayoutExecuter>
class BulkExecuterOf : public Base {
public:
    explicit BulkExecuterOf(BulkTransferState& state) : Base(state, Description) {}
};

} // namespace BDA
