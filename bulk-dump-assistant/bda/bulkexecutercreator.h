#pragma once

#include "bulk-dump-assistant/bda/bulkexecuter.h"

#include <memory>

namespace BDA {

// The blocks that belong together. Those of a program travel between its header and its footer.
enum class BlockList : std::uint8_t {
    System,
    Editor,
    Favorite,
    FileDump,
    ScreenCap,
    NormalVoice, // from here on, programs
    DrumVoice,
    PartVoice, // one of the two before
    Multi,
    Performance,
    Master,
    Remote,
};

// Blocks that differ in their place alone: their middle bytes, or their low bytes, follow each other.
struct BlockKind {
    BlockList list;
    Address first;
    std::uint8_t mids;
    std::uint8_t lows;
    std::unique_ptr<BulkExecuter> (*create)(BulkTransferState&); // null: the executer of the kind before
    bool alternates = false; // with the blocks of the kind before it when all are sent

    constexpr bool isOfProgram() const { return list >= BlockList::NormalVoice; }
    constexpr bool contains(Address address) const {
        return address.high == first.high && address.mid >= first.mid && address.mid < first.mid + mids &&
               address.low >= first.low && address.low < first.low + lows;
    }
};

// The kinds of blocks and their executers, in the order in which the blocks of a program are sent.
class BulkExecuterCreator {
public:
    BulkExecuterCreator(CMA::JobTools* tools, CMA::TemporaryCoreModel* scratchModel, ContSrv::Work* work);

    static std::span<const BlockKind> kinds();
    BulkExecuter* executerOf(const BlockKind& kind) const { return m_executers[&kind - kinds().data()]; }
    BulkExecuter* getHeader() const { return m_header.get(); }
    BulkExecuter* getFooter() const { return m_footer.get(); }
    // Where it is kept that this block is missing.
    std::set<Address>& missingLike(Address address);

private:
    BulkTransferState m_state;
    std::unique_ptr<BulkExecuter> m_header;
    std::unique_ptr<BulkExecuter> m_footer;
    std::vector<std::unique_ptr<BulkExecuter>> m_owned;
    std::vector<BulkExecuter*> m_executers; // of each kind
};

} // namespace BDA
