#pragma once

#include "bulk-dump-assistant/bda/bulkexecuter.h"

#include <memory>

namespace BDA {

// The blocks that belong together. Those of a program travel between its header and its footer. From the
// system on, they are parameters, in the order of CMA::Program.
enum class BlockList : std::uint8_t {
    Editor,
    Favorite,
    FileDump,
    ScreenCap,
    PartVoice, // a normal voice or a drum voice
    System,
    Remote,
    Master,
    Performance,
    Multi,
    NormalVoice,
    DrumVoice,
};

// Blocks that differ in their place alone: their middle bytes, or their low bytes, follow each other.
struct BlockKind {
    bool isOfProgram() const { return list > BlockList::System; }
    bool contains(Address address) const {
        return address.high == first.high && address.mid >= first.mid && address.mid < first.mid + mids &&
               address.low >= first.low && address.low < first.low + lows;
    }

    BlockList list;
    Address first;
    std::uint8_t mids;
    std::uint8_t lows;
    BulkExecuter* executer;
    bool alternates = false; // with the blocks of the kind before it when all are sent
};

// The kinds of blocks and their executers, in the order in which the blocks of a program are sent.
class BulkExecuterCreator {
public:
    BulkExecuterCreator(CMA::JobTools* tools, CMA::TemporaryCoreModel* scratchModel, ContSrv::Work* work);

    std::span<const BlockKind> kinds() const { return m_kinds; }
    BulkExecuter* getHeader() const { return m_header.get(); }
    BulkExecuter* getFooter() const { return m_footer.get(); }
    BulkTransferState& state() { return m_state; }

private:
    BulkTransferState m_state;
    std::unique_ptr<BulkExecuter> m_header;
    std::unique_ptr<BulkExecuter> m_footer;
    template <typename Executer, typename... Arguments>
    BulkExecuter* create(const Arguments&... arguments);
    void addParameters();

    std::vector<std::unique_ptr<BulkExecuter>> m_executers;
    std::vector<BlockKind> m_kinds;
};

} // namespace BDA
