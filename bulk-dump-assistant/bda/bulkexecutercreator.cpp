/*
 * Builds the table that maps block addresses to the executers that read and write them, and owns
 * those executers. The fixed rows for names, favourites, file dumps and the screen come first,
 * then addParameters appends rows made from the parameter blocks of CMA. The executers work on the
 * one transfer state kept here.
 */
#include "bulk-dump-assistant/bda/bulkexecutercreator.h"
#include "bulk-dump-assistant/bda/bulkexecutercontrol.h"
#include "bulk-dump-assistant/bda/bulkexecutereditor.h"
#include "bulk-dump-assistant/bda/bulkexecuterfavorite.h"
#include "bulk-dump-assistant/bda/bulkexecuterfiledump.h"
#include "bulk-dump-assistant/bda/bulkexecuterparameters.h"
#include "bulk-dump-assistant/bda/bulkexecuterscreencap.h"

namespace BDA {

// The executers live on the heap, so the plain pointers in the table stay valid when the vector
// that owns them grows.
template <typename Executer, typename... Arguments>
BulkExecuter* BulkExecuterCreator::create(const Arguments&... arguments) {
    return m_executers.emplace_back(std::make_unique<Executer>(m_state, arguments...)).get();
}

// The state is declared before the header and the footer, so it exists when they take their
// reference to it. The executers keep that reference, so the creator must not be moved once it is
// built.
BulkExecuterCreator::BulkExecuterCreator(CMA::JobTools* tools, CMA::TemporaryCoreModel* scratchModel,
                                         ContSrv::Work* work)
    : m_state{tools, scratchModel, work}, m_header(std::make_unique<BulkExecuterHeader>(m_state)),
      m_footer(std::make_unique<BulkExecuterFooter>(m_state)) {
    // Makes a new executer for each row, as the number of voices is also the block's length.
    const auto favorites = [&](std::uint8_t voices) { return create<BulkExecuterFavorite>(voices); };
    // One executer serves the file dump rows and their end markers, because it buffers what
    // arrives under the various addresses until a marker comes. With one executer a row, the
    // marker would find nothing to write.
    auto* fileDump = create<BulkExecuterFileDump>();
    // clang-format off
    m_kinds = {
    //   list                  first             mids lows
        {BlockList::Editor,    {0x70, 0x10, 0x00},  1,  16, create<BulkExecuterEditor>(arpNames)},
        {BlockList::Editor,    {0x70, 0x20, 0x00},  1,  64, create<BulkExecuterEditor>(waveNames)},
        {BlockList::Editor,    {0x70, 0x30, 0x00},  1,   1, create<BulkExecuterEditor>(multiNames)},

        {BlockList::Favorite,  {0x71, 0x00, 0x00},  8,   1, favorites(128)},
        {BlockList::Favorite,  {0x71, 0x09, 0x00},  1,   1, favorites(128)},
        {BlockList::Favorite,  {0x71, 0x0A, 0x00},  4,   1, favorites(128)},
        {BlockList::Favorite,  {0x71, 0x20, 0x00},  1,   1, favorites(64)},
        {BlockList::Favorite,  {0x71, 0x21, 0x00},  1,   1, favorites(1)},
        {BlockList::Favorite,  {0x71, 0x28, 0x00},  1,   1, favorites(32)},

        {BlockList::FileDump,  {0x0C, 0x00, 0x00},  8, 128, fileDump},
        {BlockList::FileDump,  {0x0C, 0x09, 0x00},  1, 128, fileDump},
        {BlockList::FileDump,  {0x0C, 0x0A, 0x00},  4, 128, fileDump},
        {BlockList::FileDump,  {0x0C, 0x10, 0x00}, 16, 128, fileDump}, // mixing voices of all multis
        {BlockList::FileDump,  {0x0C, 0x20, 0x00},  1,  64, fileDump},
        {BlockList::FileDump,  {0x0C, 0x21, 0x00},  1,   1, fileDump},
        {BlockList::FileDump,  {0x0C, 0x28, 0x00},  1,  32, fileDump},
        {BlockList::FileDump,  {0x0C, 0x31, 0x00},  1,  16, fileDump}, // mixing voices of the current multi
        {BlockList::FileDump,  {0x0C, 0x50, 0x00},  1, 128, fileDump}, // multis
        {BlockList::FileDump,  {0x0C, 0x7F, 0x00},  1,   1, fileDump}, // the system
        {BlockList::FileDump,  {0x11, 0x00, 0x00},  2,   1, fileDump}, // end markers

        {BlockList::ScreenCap, {0x51, 0x00, 0x00},  1,   1, create<BulkExecuterScreenCap>()},
    };
    // clang-format on
    addParameters();
}

// Where two kinds are about the same lists of several elements, those of an element follow each other.
void BulkExecuterCreator::addParameters() {
    // The block that was last given a row. Skipped blocks don't count, so they don't separate two
    // kinds that alternate.
    const CMA::ParameterBlock* last = nullptr;
    for (const auto& block : CMA::parameterBlocks()) {
        if (block.dumpSum == 0) continue;
        // Counts on from System, so CMA::Program must keep the order of BlockList: a program with
        // the value 4 gives 5 + 4 = 9, which is Multi.
        const auto list = static_cast<BlockList>(static_cast<std::uint8_t>(BlockList::System) +
                                                 static_cast<std::uint8_t>(block.program));
        // Kinds A and B with two elements are meant to go out as A0 B0 A1 B1. A block that is
        // there once has nothing to alternate with. The first field stands for the whole block, so
        // a block with several elements needs at least one field.
        const bool alternates = last && last->program == block.program && block.dumpSum > 1 &&
                                last->fields.front().list == block.fields.front().list;
        // The elements are counted in the middle byte and the low byte stays 0, so a block at mid
        // 10 with a sum of 8 takes the mids 10 to 17.
        m_kinds.push_back({list,
                           {block.high, block.mid, 0},
                           block.dumpSum,
                           1,
                           create<BulkExecuterParameters>(std::cref(block)),
                           alternates});
        last = &block;
    }
}

} // namespace BDA
