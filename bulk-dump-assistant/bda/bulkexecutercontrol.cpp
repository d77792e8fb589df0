#include "bulk-dump-assistant/bda/bulkexecutercontrol.h"
#include "base/ydebug.h"
#include "bulk-dump-assistant/bda/utilities.h"
#include "cma/jobtools/jobtools.h"
#include "cma/models/voiceparametermodel.h"
#include "syssrv/stmcsrv/states.h"

#include <algorithm>
#include <iterator>

namespace BDA {

namespace {

constexpr bool Edited = true;
// clang-format off
constexpr BulkProgram programs[] = {
    // mid            mids lows
    {0x00,              8, 128, BlockList::NormalVoice},         // PRE1 to PRE8
    {0x09,              1, 128, BlockList::NormalVoice},         // GM
    {0x0A,              4, 128, BlockList::NormalVoice},         // USR1 to USR4
    {0x0F,              1,   1, BlockList::NormalVoice, Edited},
    {0x20,              1,  64, BlockList::DrumVoice},           // PDR
    {0x21,              1,   1, BlockList::DrumVoice},           // GMDR
    {0x28,              1,  32, BlockList::DrumVoice},           // UDR
    {0x2F,              1,   1, BlockList::DrumVoice,   Edited},
    {Address_PartVoice, 1,  16, BlockList::PartVoice,   Edited},
    {0x31,              1,  16, BlockList::NormalVoice},         // mixing voices
    {0x40,              4, 128, BlockList::Performance},
    {0x4F,              1,   1, BlockList::Performance, Edited},
    {0x5F,              1,   1, BlockList::Multi,       Edited},
    {0x60,              1,  50, BlockList::Remote},
    {0x6F,              1,   1, BlockList::Remote,      Edited},
    {0x70,              1, 128, BlockList::Master},
    {0x7F,              1,   1, BlockList::Master,      Edited},
};
// clang-format on

} // namespace

const BulkProgram* findProgram(Address address) {
    const auto* program = std::ranges::find_if(programs, [&](const BulkProgram& each) {
        return address.mid >= each.mid && address.mid < each.mid + each.mids && address.low < each.lows;
    });
    return program == std::end(programs) ? nullptr : program;
}

void BulkExecuterHeader::setPartNumber() {
    const auto address = getAddress();
    m_state.partNumber = address.mid == Address_PartVoice ? address.low : 0;
}

std::uint32_t BulkExecuterHeader::setBulkDumpMessage(std::span<const std::uint8_t>) {
    auto& tools = *m_state.jobTools;
    auto* scratch = m_state.scratchModel;
    setPartNumber();
    const auto list = findProgram(getAddress())->list;
    const bool isPartVoice = list == BlockList::PartVoice;
    if (list == BlockList::Master) {
        tools.initTemporaryMasterModel(scratch);
    } else if (list == BlockList::Remote) {
        tools.initTemporaryRemoteModel(scratch);
    } else {
        const bool isVoice = isPartVoice || list == BlockList::NormalVoice || list == BlockList::DrumVoice;
        const auto voiceType = isPartVoice ? tools.getVoiceModel(m_state.partNumber)->getVoiceType()
                                           : list == BlockList::DrumVoice;
        if (voiceType > CMA::VoiceParameterModel::DrumVoice) {
            dumpErrorPlace();
            BSTD::YDebug::dumpError("Voice Type Error !!!\n");
            return BDAErr_Error;
        }
        if (isVoice)
            tools.initTemporaryVoiceModel(scratch, m_state.partNumber,
                                          voiceType == CMA::VoiceParameterModel::NormalVoice);
        tools.initTemporaryMultiModel(scratch, StmcSrv::StateTyp_Void);
        tools.initTemporaryArpeggioModel(scratch, isVoice && !isPartVoice, 0, true);
    }
    m_state.editBufferFlag = false;
    return 0;
}

std::uint32_t BulkExecuterHeader::readBlock(std::span<std::uint8_t>) {
    const auto address = getAddress();
    setPartNumber();
    const bool isEdited = findProgram(address)->isEdited;
    if (!isEdited) {
        const auto result =
            m_state.jobTools->loadForReceivedSysExBulk(m_state.scratchModel, address.mid, address.low);
        if (result != CMA::JOB::Result_Success) {
            dumpErrorPlace();
            BSTD::YDebug::dumpError("error : jobTools->loadForReceivedSysExBulk()! [ ret = %d]\n", result);
            return BDAErr_Error;
        }
    }
    m_state.editBufferFlag = isEdited;
    return 0;
}

std::uint32_t BulkExecuterFooter::setBulkDumpMessage(std::span<const std::uint8_t>) {
    const auto address = getAddress();
    const auto result =
        m_state.jobTools->storeForReceivedSysExBulk(m_state.scratchModel, address.mid, address.low);
    if (result == CMA::JOB::Result_Success) return BDAInfo_FooterDone;
    dumpErrorPlace();
    BSTD::YDebug::dumpError("error : jobTools->storeForReceivedSysExBulk()! [ret = %d]\n", result);
    return BDAErr_Error;
}

} // namespace BDA
