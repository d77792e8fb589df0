/*
 * Handles the header and the footer that enclose a program's blocks, working on the transfer state
 * that the executers share. A received header resets the scratch models to an initial program of
 * the right kind, the blocks after it fill them, and a received footer stores the result. When a
 * stored program is sent, the header loads it into the same scratch models first. The header also
 * leaves the part number and the edit buffer flag in the state, so it has to be handled before the
 * blocks that it announces.
 */
#include "bulk-dump-assistant/bda/bulkexecutercontrol.h"
#include "base/ydebug.h"
#include "bulk-dump-assistant/bda/utilities.h"
#include "cma/jobtools/jobtools.h"
#include "cma/models/programselector.h"
#include "cma/models/temporarycoremodel.h"
#include "syssrv/stmcsrv/states.h"

namespace BDA {

// For a stored voice the bank tells whether it is a drum voice, for an edited one the voice type
// among the target's conditions. The part's voice stays undecided here because its type depends on
// the part.
BlockList blocksOf(const CMA::BulkTarget& program, std::uint8_t mid) {
    using enum CMA::BulkProgram;
    const auto voice = [](bool isDrum) { return isDrum ? BlockList::DrumVoice : BlockList::NormalVoice; };
    switch (program.program) {
    case PresetVoice:
    case StoredVoice:
        return voice(CMA::isDrumVoiceBank(CMA::voiceBankSelTable[program.bankOf(mid)]));
    case EditedVoice:
        return voice(program.conditions.voiceType == CMA::VoiceParameterModel::DrumVoice);
    case PartVoice:
        return BlockList::PartVoice;
    case StoredPerformance:
    case EditedPerformance:
        return BlockList::Performance;
    case EditedMulti:
        return BlockList::Multi;
    case StoredRemote:
    case EditedRemote:
        return BlockList::Remote;
    case StoredMaster:
    case EditedMaster:
        break;
    }
    return BlockList::Master;
}

// The target is used without a test, so mid has to be one that findBulkTarget knows.
std::uint32_t voiceContentNumber(std::uint8_t mid, std::uint8_t low) {
    return CMA::JobTools::getVoiceContentNumber(CMA::findBulkTarget(mid)->bankOf(mid), low);
}

void BulkExecuterHeader::setPartNumber(Address address) {
    m_state.partNumber = address.mid == CMA::Target_PartVoice ? address.low : 0;
}

// The address has to name a program. The part number is set first because initVoice reads it from
// the state. A part's voice takes the type that the part's voice has at present, as its address
// doesn't tell a normal voice from a drum voice.
std::uint32_t BulkExecuterHeader::setBulkDumpMessage(const BulkPlace& place, std::span<const std::uint8_t>) {
    setPartNumber(place.address);
    switch (blocksOf(*findProgram(place.address), place.address.mid)) {
    case BlockList::Master:
        m_state.scratchModel->getMasterModel()->initialize(false);
        break;
    case BlockList::Remote:
        m_state.scratchModel->getRemoteModel()->initialize(false);
        break;
    case BlockList::NormalVoice:
        initVoice(CMA::VoiceParameterModel::NormalVoice);
        initMulti(true);
        break;
    case BlockList::DrumVoice:
        initVoice(CMA::VoiceParameterModel::DrumVoice);
        initMulti(true);
        break;
    case BlockList::PartVoice:
        initVoice(m_state.jobTools->getVoiceModel(m_state.partNumber)->getVoiceType());
        initMulti(false);
        break;
    default:
        initMulti(false);
    }
    m_state.editBufferFlag = false;
    return 0;
}

void BulkExecuterHeader::initVoice(std::uint8_t voiceType) {
    m_state.scratchModel->initializeVoice(m_state.partNumber, voiceType);
}

void BulkExecuterHeader::initMulti(bool withOnePart) {
    m_state.scratchModel->initializeMulti();
    if (withOnePart)
        m_state.scratchModel->initializeArpeggio(0, CMA::VoiceParameterModel::NormalVoice);
    else
        m_state.scratchModel->initializeArpeggio();
}

// An edited program needs no loading. If loading fails, the edit buffer flag keeps its former
// value, as it is set after the load.
std::uint32_t BulkExecuterHeader::readBlock(const BulkPlace& place, std::span<std::uint8_t>) {
    const auto address = place.address;
    setPartNumber(place.address);
    const bool isEdited = findProgram(address)->isEdited();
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

// The check comes before the store, so with two addresses still to come, a footer is refused and
// the stored program stays as it was.
std::uint32_t BulkExecuterFooter::setBulkDumpMessage(const BulkPlace& place, std::span<const std::uint8_t>) {
    const auto address = place.address;
    if (!m_state.endsWholeProgram(address)) {
        dumpErrorPlace();
        BSTD::YDebug::dumpError("error : a block of the program is missing !\n");
        return BDAErr_Error;
    }
    const auto result =
        m_state.jobTools->storeForReceivedSysExBulk(m_state.scratchModel, address.mid, address.low);
    if (result == CMA::JOB::Result_Success) return BDAInfo_FooterDone;
    dumpErrorPlace();
    BSTD::YDebug::dumpError("error : jobTools->storeForReceivedSysExBulk()! [ret = %d]\n", result);
    return BDAErr_Error;
}

} // namespace BDA
