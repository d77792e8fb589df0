#pragma once

#include "bulk-dump-assistant/bda/bulkresults.h"
#include "bulk-dump-assistant/bda/utilities.h"
#include "bulk-dump-assistant/export.h"

#include <cstdint>
#include <set>
#include <span>
#include <vector>

namespace CMA {
class JobTools;
class TemporaryCoreModel;
} // namespace CMA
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

    // Whether a footer is all that the program still lacks, compared with how it would be sent. Only then may
    // it replace one of the user's.
    bool endsWholeProgram(Address footer) const { return toCome.size() == 1 && toCome.front() == footer; }

    std::vector<Address> toCome = {}; // of the program that is being received, up to its footer
    // What came damaged or was refused since the last end marker, until it comes again.
    std::set<Address> missingFileDumps = {};
};

// Where a block stands: its address, and its number among the blocks of its kind.
struct BulkPlace {
    Address address;
    std::uint8_t index = 0;
};

inline constexpr const char* WrongLength = "Wrong data length. (%s): Correct = [%02x], Data = [%02x]\n";

// Knows one kind of block: how its bytes go into the models or the stored contents, and how they come out.
class SONORAK_TARNBDA_EXPORT BulkExecuter {
public:
    BulkExecuter(BulkTransferState& state, std::uint32_t dataSize) : m_state(state), m_dataSize(dataSize) {}
    BulkExecuter(const BulkExecuter&) = delete;
    BulkExecuter& operator=(const BulkExecuter&) = delete;
    virtual ~BulkExecuter() = default;

    std::uint32_t getDataSize() const { return m_dataSize; } // 0 for blocks without a length of their own

    // Applies the data of a received block. What is refused changes nothing.
    virtual std::uint32_t setBulkDumpMessage(const BulkPlace& place, std::span<const std::uint8_t> data) {
        return BDAErr_Error;
    }
    // Replaces the messages by those that the block is sent with.
    virtual std::uint32_t getBulkDumpMessage(const BulkPlace& place, std::vector<BulkMessage>& messages);

protected:
    // Fills the data, which is all 0, of the block's one message.
    virtual std::uint32_t readBlock(const BulkPlace& place, std::span<std::uint8_t> data) {
        return BDAErr_Error;
    }

    // Reports data of another length than the block has.
    std::uint32_t refuseLength(std::size_t length, const char* label, const char* format = WrongLength) const;

    // A message around data that is all 0 yet, and its completion. There is none while the device is off.
    std::uint32_t writeBulkHeader(BulkMessage& message, Address address, std::uint32_t size) const;
    static void writeBulkFooter(BulkMessage& message);

    BulkTransferState& m_state;

private:
    std::uint32_t m_dataSize;
};

} // namespace BDA
