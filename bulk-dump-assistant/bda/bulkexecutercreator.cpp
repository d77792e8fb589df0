#include "bulk-dump-assistant/bda/bulkexecutercreator.h"
#include "bulk-dump-assistant/bda/bulkexecutercontrol.h"
#include "bulk-dump-assistant/bda/bulkexecutereditor.h"
#include "bulk-dump-assistant/bda/bulkexecuterfavorite.h"
#include "bulk-dump-assistant/bda/bulkexecuterfiledump.h"
#include "bulk-dump-assistant/bda/bulkexecutermaster.h"
#include "bulk-dump-assistant/bda/bulkexecutermulti.h"
#include "bulk-dump-assistant/bda/bulkexecuterremote.h"
#include "bulk-dump-assistant/bda/bulkexecuterscreencap.h"
#include "bulk-dump-assistant/bda/bulkexecutersystem.h"
#include "bulk-dump-assistant/bda/bulkexecutervoice.h"

namespace BDA {

namespace {

template <typename Executer>
std::unique_ptr<BulkExecuter> create(BulkTransferState& state) {
    return std::make_unique<Executer>(state);
}

template <std::uint8_t Voices>
std::unique_ptr<BulkExecuter> createFavorite(BulkTransferState& state) {
    return std::make_unique<BulkExecuterFavorite>(state, Voices);
}

constexpr bool Alternates = true;
// clang-format off
constexpr BlockKind blockKinds[] = {
    //                       first             mids lows
    {BlockList::System,      {0x00, 0x00, 0x00},  1,   1, create<BulkExecuterSystemCommon>},
    {BlockList::System,      {0x00, 0x03, 0x00},  1,   1, create<BulkExecuterSystemAdInsAB<systemInsertionA>>},
    {BlockList::System,      {0x00, 0x04, 0x00},  1,   1, create<BulkExecuterSystemAdInsAB<systemInsertionB>>},
    {BlockList::System,      {0x00, 0x05, 0x00},  1,   1, create<BulkExecuterSystemSeq>},
    {BlockList::System,      {0x00, 0x06, 0x00},  1,   1, create<BulkExecuterSystemRemote>},
    {BlockList::System,      {0x00, 0x20, 0x00},  1,   1, create<BulkExecuterSystemMeq>},
    {BlockList::System,      {0x00, 0x21, 0x00},  1,   1, create<BulkExecuterSystemMef>},
    {BlockList::System,      {0x00, 0x30, 0x00},  8,   1, create<BulkExecuterSystemMicroTuning>},
    {BlockList::System,      {0x00, 0x40, 0x00},  1,   1, create<BulkExecuterSystemAd>},
    {BlockList::System,      {0x00, 0x50, 0x00},  8,   1, create<BulkExecuterSystemMicroTuningName>},
    {BlockList::System,      {0x00, 0x60, 0x00},  3,   1, create<BulkExecuterSystemUserQuickSetup>},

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

    {BlockList::Remote,      {0x01, 0x00, 0x00},  1,   1, create<BulkExecuterRemoteCommon>},
    {BlockList::Remote,      {0x01, 0x10, 0x00}, 12,   1, create<BulkExecuterRemoteController>},

    {BlockList::Performance, {0x30, 0x00, 0x00},  1,   1, create<BulkExecuterPerfCommon>},
    {BlockList::Performance, {0x30, 0x01, 0x00},  1,   1, create<BulkExecuterVoiceCommonRev>},
    {BlockList::Performance, {0x30, 0x02, 0x00},  1,   1, create<BulkExecuterVoiceCommonCho>},
    {BlockList::Performance, {0x30, 0x03, 0x00},  1,   1, create<BulkExecuterMultiCommonInsAB<audioInputInsertionA>>},
    {BlockList::Performance, {0x30, 0x04, 0x00},  1,   1, create<BulkExecuterMultiCommonInsAB<audioInputInsertionB>>},
    {BlockList::Performance, {0x30, 0x10, 0x00},  1,   1, create<BulkExecuterMultiCommonMeq>},
    {BlockList::Performance, {0x30, 0x11, 0x00},  1,   1, create<BulkExecuterMultiCommonMef>},
    {BlockList::Performance, {0x30, 0x30, 0x00},  1,   1, create<BulkExecuterMultiCommonArp>},
    {BlockList::Performance, {0x31, 0x00, 0x00},  4,   1, create<BulkExecuterPerfPart>},
    {BlockList::Performance, {0x34, 0x00, 0x00},  4,   1, create<BulkExecuterMultiPartArp>},
    {BlockList::Performance, {0x35, 0x40, 0x00},  1,   1, create<BulkExecuterMultiPartAd>},

    {BlockList::Master,      {0x33, 0x00, 0x00},  1,   1, create<BulkExecuterMasterCommon>},
    {BlockList::Master,      {0x32, 0x00, 0x00},  4,   1, create<BulkExecuterMasterZone>},

    {BlockList::Multi,       {0x36, 0x00, 0x00},  1,   1, create<BulkExecuterMultiCommon>},
    {BlockList::Multi,       {0x36, 0x01, 0x00},  1,   1, create<BulkExecuterVoiceCommonRev>},
    {BlockList::Multi,       {0x36, 0x02, 0x00},  1,   1, create<BulkExecuterVoiceCommonCho>},
    {BlockList::Multi,       {0x36, 0x03, 0x00},  1,   1, create<BulkExecuterMultiCommonInsAB<audioInputInsertionA>>},
    {BlockList::Multi,       {0x36, 0x04, 0x00},  1,   1, create<BulkExecuterMultiCommonInsAB<audioInputInsertionB>>},
    {BlockList::Multi,       {0x36, 0x10, 0x00},  1,   1, create<BulkExecuterMultiCommonMeq>},
    {BlockList::Multi,       {0x36, 0x11, 0x00},  1,   1, create<BulkExecuterMultiCommonMef>},
    {BlockList::Multi,       {0x36, 0x30, 0x00},  1,   1, create<BulkExecuterMultiCommonArp>},
    {BlockList::Multi,       {0x37, 0x00, 0x00}, 16,   1, create<BulkExecuterMultiPart>},
    {BlockList::Multi,       {0x38, 0x00, 0x00}, 16,   1, create<BulkExecuterMultiPartArp>},
    {BlockList::Multi,       {0x39, 0x40, 0x00},  1,   1, create<BulkExecuterMultiPartAd>},

    {BlockList::NormalVoice, {0x40, 0x00, 0x00},  1,   1, create<BulkExecuterVoiceCommon<normalVoiceCommon>>},
    {BlockList::NormalVoice, {0x40, 0x01, 0x00},  1,   1, create<BulkExecuterVoiceCommonRev>},
    {BlockList::NormalVoice, {0x40, 0x02, 0x00},  1,   1, create<BulkExecuterVoiceCommonCho>},
    {BlockList::NormalVoice, {0x40, 0x03, 0x00},  1,   1, create<BulkExecuterVoiceCommonInsAB<insertionA>>},
    {BlockList::NormalVoice, {0x40, 0x04, 0x00},  1,   1, create<BulkExecuterVoiceCommonInsAB<insertionB>>},
    {BlockList::NormalVoice, {0x40, 0x05, 0x00},  1,   1, create<BulkExecuterVoiceCommonInsL>},
    {BlockList::NormalVoice, {0x40, 0x06, 0x00},  1,   1, create<BulkExecuterVoiceCommonCtrl<normalVoiceController>>},
    {BlockList::NormalVoice, {0x40, 0x30, 0x00},  1,   1, create<BulkExecuterVoiceCommonArp>},
    {BlockList::NormalVoice, {0x41, 0x00, 0x00},  8,   1, create<BulkExecuterNormalVoiceElmOsc>},
    {BlockList::NormalVoice, {0x42, 0x00, 0x00},  8,   1, create<BulkExecuterNormalVoiceElmFilter>, Alternates},

    {BlockList::DrumVoice,   {0x46, 0x00, 0x00},  1,   1, create<BulkExecuterVoiceCommon<drumVoiceCommon>>},
    {BlockList::DrumVoice,   {0x46, 0x01, 0x00},  1,   1, create<BulkExecuterVoiceCommonRev>},
    {BlockList::DrumVoice,   {0x46, 0x02, 0x00},  1,   1, create<BulkExecuterVoiceCommonCho>},
    {BlockList::DrumVoice,   {0x46, 0x03, 0x00},  1,   1, create<BulkExecuterVoiceCommonInsAB<insertionA>>},
    {BlockList::DrumVoice,   {0x46, 0x04, 0x00},  1,   1, create<BulkExecuterVoiceCommonInsAB<insertionB>>},
    {BlockList::DrumVoice,   {0x46, 0x05, 0x00},  1,   1, create<BulkExecuterVoiceCommonInsL>},
    {BlockList::DrumVoice,   {0x46, 0x08, 0x00},  1,   1, create<BulkExecuterVoiceCommonCtrl<drumVoiceController>>},
    {BlockList::DrumVoice,   {0x46, 0x30, 0x00},  1,   1, create<BulkExecuterVoiceCommonArp>},
    {BlockList::DrumVoice,   {0x47, 0x00, 0x00}, 73,   1, create<BulkExecuterDrumVoiceKey>},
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

std::set<Address>& BulkExecuterCreator::missingLike(Address address) {
    return address.high == Address_FileDump ? m_state.missingFileDumps : m_state.missingBlocks;
}

} // namespace BDA
