#include "bulk-dump-assistant/bda/bulkexecutercreator.h"
#include "bulk-dump-assistant/bda/bulkexecutercontrol.h"
#include "bulk-dump-assistant/bda/bulkexecutereditor.h"
#include "bulk-dump-assistant/bda/bulkexecuterfavorite.h"
#include "bulk-dump-assistant/bda/bulkexecuterfiledump.h"
#include "bulk-dump-assistant/bda/bulkexecuterscreencap.h"
#include "bulk-dump-assistant/bda/bulkexecutervoice.h"

namespace BDA {

namespace {

template <typename Executer>
std::unique_ptr<BulkExecuter> create(BulkTransferState& state) {
    return std::make_unique<Executer>(state);
}

template <>
std::unique_ptr<BulkExecuter> create<BulkExecuter>(BulkTransferState& state) {
    return std::make_unique<BulkExecuter>(state, 0);
}
constexpr auto pending = create<BulkExecuter>;

template <std::uint8_t Voices>
std::unique_ptr<BulkExecuter> createFavorite(BulkTransferState& state) {
    return std::make_unique<BulkExecuterFavorite>(state, Voices);
}

constexpr bool Alternates = true;
// clang-format off
constexpr BlockKind blockKinds[] = {
    //                       first             mids lows
    {BlockList::System,      {0x00, 0x00, 0x00},  1,   1, pending},
    {BlockList::System,      {0x00, 0x03, 0x00},  1,   1, pending},
    {BlockList::System,      {0x00, 0x04, 0x00},  1,   1, pending},
    {BlockList::System,      {0x00, 0x05, 0x00},  1,   1, pending},
    {BlockList::System,      {0x00, 0x06, 0x00},  1,   1, pending},
    {BlockList::System,      {0x00, 0x20, 0x00},  1,   1, pending},
    {BlockList::System,      {0x00, 0x21, 0x00},  1,   1, pending},
    {BlockList::System,      {0x00, 0x30, 0x00},  8,   1, pending}, // micro tunings
    {BlockList::System,      {0x00, 0x40, 0x00},  1,   1, pending},
    {BlockList::System,      {0x00, 0x50, 0x00},  8,   1, pending}, // their names
    {BlockList::System,      {0x00, 0x60, 0x00},  3,   1, pending}, // quick setups

    {BlockList::Editor,      {0x70, 0x10, 0x00},  1,  16, create<BulkExecuterEditorArpName>},
    {BlockList::Editor,      {0x70, 0x20, 0x00},  1,  64, create<BulkExecuterEditorWaveName>},
    {BlockList::Editor,      {0x70, 0x30, 0x00},  1,   1, create<BulkExecuterEditorMultiName>},

    {BlockList::Favorite,    {0x71, 0x00, 0x00},  8,   1, createFavorite<128>},
    {BlockList::Favorite,    {0x71, 0x09, 0x00},  1,   1, createFavorite<128>},
    {BlockList::Favorite,    {0x71, 0x0A, 0x00},  4,   1, createFavorite<128>},
    {BlockList::Favorite,    {0x71, 0x20, 0x00},  1,   1, createFavorite<64>},
    {BlockList::Favorite,    {0x71, 0x21, 0x00},  1,   1, createFavorite<1>},
    {BlockList::Favorite,    {0x71, 0x28, 0x00},  1,   1, createFavorite<32>},

    {BlockList::FileDump,    {0x0C, 0x00, 0x00},  8, 128, create<BulkExecuterFileDump>},
    {BlockList::FileDump,    {0x0C, 0x09, 0x00},  1, 128, nullptr},
    {BlockList::FileDump,    {0x0C, 0x0A, 0x00},  4, 128, nullptr},
    {BlockList::FileDump,    {0x0C, 0x10, 0x00}, 16, 128, nullptr}, // mixing voices of all multis
    {BlockList::FileDump,    {0x0C, 0x20, 0x00},  1,  64, nullptr},
    {BlockList::FileDump,    {0x0C, 0x21, 0x00},  1,   1, nullptr},
    {BlockList::FileDump,    {0x0C, 0x28, 0x00},  1,  32, nullptr},
    {BlockList::FileDump,    {0x0C, 0x31, 0x00},  1,  16, nullptr}, // mixing voices of the current multi
    {BlockList::FileDump,    {0x0C, 0x50, 0x00},  1, 128, nullptr}, // multis
    {BlockList::FileDump,    {0x0C, 0x7F, 0x00},  1,   1, nullptr}, // the system
    {BlockList::FileDump,    {0x11, 0x00, 0x00},  2,   1, nullptr}, // end markers

    {BlockList::ScreenCap,   {0x51, 0x00, 0x00},  1,   1, create<BulkExecuterScreenCap>},

    {BlockList::Remote,      {0x01, 0x00, 0x00},  1,   1, pending},
    {BlockList::Remote,      {0x01, 0x10, 0x00}, 12,   1, pending}, // controllers

    {BlockList::Performance, {0x30, 0x00, 0x00},  1,   1, pending},
    {BlockList::Performance, {0x30, 0x01, 0x00},  1,   1, create<BulkExecuterVoiceCommonRev>},
    {BlockList::Performance, {0x30, 0x02, 0x00},  1,   1, create<BulkExecuterVoiceCommonCho>},
    {BlockList::Performance, {0x30, 0x03, 0x00},  1,   1, pending},
    {BlockList::Performance, {0x30, 0x04, 0x00},  1,   1, pending},
    {BlockList::Performance, {0x30, 0x10, 0x00},  1,   1, pending},
    {BlockList::Performance, {0x30, 0x11, 0x00},  1,   1, pending},
    {BlockList::Performance, {0x30, 0x30, 0x00},  1,   1, pending},
    {BlockList::Performance, {0x31, 0x00, 0x00},  4,   1, pending}, // parts
    {BlockList::Performance, {0x34, 0x00, 0x00},  4,   1, pending},
    {BlockList::Performance, {0x35, 0x40, 0x00},  1,   1, pending},

    {BlockList::Master,      {0x33, 0x00, 0x00},  1,   1, pending},
    {BlockList::Master,      {0x32, 0x00, 0x00},  4,   1, pending}, // zones

    {BlockList::Multi,       {0x36, 0x00, 0x00},  1,   1, pending},
    {BlockList::Multi,       {0x36, 0x01, 0x00},  1,   1, create<BulkExecuterVoiceCommonRev>},
    {BlockList::Multi,       {0x36, 0x02, 0x00},  1,   1, create<BulkExecuterVoiceCommonCho>},
    {BlockList::Multi,       {0x36, 0x03, 0x00},  1,   1, pending},
    {BlockList::Multi,       {0x36, 0x04, 0x00},  1,   1, pending},
    {BlockList::Multi,       {0x36, 0x10, 0x00},  1,   1, pending},
    {BlockList::Multi,       {0x36, 0x11, 0x00},  1,   1, pending},
    {BlockList::Multi,       {0x36, 0x30, 0x00},  1,   1, pending},
    {BlockList::Multi,       {0x37, 0x00, 0x00}, 16,   1, pending}, // parts
    {BlockList::Multi,       {0x38, 0x00, 0x00}, 16,   1, pending},
    {BlockList::Multi,       {0x39, 0x40, 0x00},  1,   1, pending},

    {BlockList::NormalVoice, {0x40, 0x00, 0x00},  1,   1, create<BulkExecuterVoiceCommon<normalVoiceCommon>>},
    {BlockList::NormalVoice, {0x40, 0x01, 0x00},  1,   1, create<BulkExecuterVoiceCommonRev>},
    {BlockList::NormalVoice, {0x40, 0x02, 0x00},  1,   1, create<BulkExecuterVoiceCommonCho>},
    {BlockList::NormalVoice, {0x40, 0x03, 0x00},  1,   1, create<BulkExecuterVoiceCommonInsAB<insertionA>>},
    {BlockList::NormalVoice, {0x40, 0x04, 0x00},  1,   1, create<BulkExecuterVoiceCommonInsAB<insertionB>>},
    {BlockList::NormalVoice, {0x40, 0x05, 0x00},  1,   1, create<BulkExecuterVoiceCommonInsL>},
    {BlockList::NormalVoice, {0x40, 0x06, 0x00},  1,   1, create<BulkExecuterVoiceCommonCtrl<normalVoiceController>>},
    {BlockList::NormalVoice, {0x40, 0x30, 0x00},  1,   1, create<BulkExecuterVoiceCommonArp>},
    {BlockList::NormalVoice, {0x41, 0x00, 0x00},  8,   1, create<BulkExecuterNormalVoiceElmOsc>}, // elements
    {BlockList::NormalVoice, {0x42, 0x00, 0x00},  8,   1, create<BulkExecuterNormalVoiceElmFilter>, Alternates},

    {BlockList::DrumVoice,   {0x46, 0x00, 0x00},  1,   1, create<BulkExecuterVoiceCommon<drumVoiceCommon>>},
    {BlockList::DrumVoice,   {0x46, 0x01, 0x00},  1,   1, create<BulkExecuterVoiceCommonRev>},
    {BlockList::DrumVoice,   {0x46, 0x02, 0x00},  1,   1, create<BulkExecuterVoiceCommonCho>},
    {BlockList::DrumVoice,   {0x46, 0x03, 0x00},  1,   1, create<BulkExecuterVoiceCommonInsAB<insertionA>>},
    {BlockList::DrumVoice,   {0x46, 0x04, 0x00},  1,   1, create<BulkExecuterVoiceCommonInsAB<insertionB>>},
    {BlockList::DrumVoice,   {0x46, 0x05, 0x00},  1,   1, create<BulkExecuterVoiceCommonInsL>},
    {BlockList::DrumVoice,   {0x46, 0x08, 0x00},  1,   1, create<BulkExecuterVoiceCommonCtrl<drumVoiceController>>},
    {BlockList::DrumVoice,   {0x46, 0x30, 0x00},  1,   1, create<BulkExecuterVoiceCommonArp>},
    {BlockList::DrumVoice,   {0x47, 0x00, 0x00}, 73,   1, create<BulkExecuterDrumVoiceKey>}, // keys
};
// clang-format on

} // namespace

std::span<const BlockKind> BulkExecuterCreator::kinds() {
    return blockKinds;
}

BulkExecuterCreator::BulkExecuterCreator(CMA::JobTools* tools, CMA::TemporaryCoreModel* scratchModel,
                                         ContSrv::Work* work)
    : m_state{tools, scratchModel, work}, m_header(create<BulkExecuterHeader>(m_state)),
      m_footer(create<BulkExecuterFooter>(m_state)) {
    for (const auto& kind : blockKinds) {
        if (kind.create) m_owned.push_back(kind.create(m_state));
        m_executers.push_back(m_owned.back().get());
    }
}

} // namespace BDA
