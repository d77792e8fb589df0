/*
 * Decides whether the parts of a received bulk dump are accepted, and moves whole programs between
 * the stored contents, the edited ones and a temporary set of models. A dump is framed by a header
 * and a footer that name its target by a middle and a low byte. The header's target is kept in
 * m_receivedControl, and the parameter blocks in between are judged by it. Loading and storing
 * repeat the check of the target and then choose the job by the kind of program.
 */
#include "cma/assistant/bulktargets.h"
#include "cma/jobs/transfers.h"
#include "cma/jobtools/jobtools.h"
#include "cma/models/receivedmidictrlmanagementtool.h"
#include "cma/models/temporarycoremodel.h"
#include "cma/tables/elements.h"

#include <algorithm>
#include <iterator>

namespace CMA {

using namespace JOB;

namespace {

constexpr std::uint8_t NoTarget = ReceivedMidiCtrlManagementTool::NoTarget;

// clang-format off
// The blocks of parameters by the high bytes of their addresses. Those of a program that is being edited are
// received under its conditions.
struct BulkBlock {
    // Both ends of the range belong to the block.
    std::uint8_t first;
    std::uint8_t last;
    std::uint8_t edited;     // the target that has conditions
    std::uint32_t otherwise; // the answer for others
};
// High bytes in the gaps, such as 0x02, have no block and are answered with Result_UnknownError.
// The ranges don't overlap, so the order of the rows doesn't affect the search.
constexpr BulkBlock bulkBlocks[] = {
    {0x00, 0x01, NoTarget,           Result_Success},
    {0x0A, 0x0A, NoTarget,           Result_DoNothing},
    {0x0C, 0x0C, NoTarget,           Result_Success},
    {0x0D, 0x0D, NoTarget,           Result_DoNothing},
    {0x11, 0x11, NoTarget,           Result_Success},
    {0x30, 0x31, Target_Performance, Result_Success},
    {0x32, 0x33, Target_Master,      Result_Success},
    {0x34, 0x35, Target_Performance, Result_Success},
    {0x36, 0x39, Target_Multi,       Result_UnknownError},
    {0x40, 0x42, Target_NormalVoice, Result_Success},
    {0x46, 0x47, Target_DrumVoice,   Result_Success},
    {0x51, 0x51, NoTarget,           Result_Success},
    {0x61, 0x65, NoTarget,           Result_DoNothing},
    {0x70, 0x71, NoTarget,           Result_Success},
};
// clang-format on

const BulkBlock* findBlock(std::uint8_t high) {
    const auto* block = std::ranges::find_if(
        bulkBlocks, [&](const BulkBlock& each) { return high >= each.first && high <= each.last; });
    return block == std::end(bulkBlocks) ? nullptr : block;
}

// The first condition that fails gives the answer: the state, then the type of voice, then
// comparing. StateTyp_Void and a negative voice type leave their condition open. StateTyp_MasterOn
// is asked through isStateMaster() instead of being compared with the current state.
std::uint32_t check(const BulkConditions& conditions, const JobTools& tools) {
    const bool isInState = conditions.state == StmcSrv::StateTyp_MasterOn
                               ? tools.isStateMaster()
                               : conditions.state == tools.currentState();
    if (conditions.state != StmcSrv::StateTyp_Void && !isInState) return Result_CurrentStateError;
    if (conditions.voiceType >= 0 && tools.getVoiceModel(0)->getVoiceType() != conditions.voiceType)
        return Result_VoiceTypeError;
    return conditions.notComparing && tools.isComparing() ? Result_EditCompareModeError : Result_Success;
}

} // namespace

// An error of the conditions comes before one of the low byte. With a lastLow of 15, a low byte of
// 16 gives Result_IllegalContentsNumberError if the conditions hold, but Result_CurrentStateError
// in the wrong state.
std::uint32_t JobTools::checkBulkCtrlTarget(std::uint8_t mid, std::uint8_t low) const {
    const auto* target = findBulkTarget(mid);
    if (!target) return Result_UnknownError;
    const auto result = check(target->conditions, *this);
    if (low <= target->lastLow) return result;
    // A part that doesn't exist isn't being compared either.
    const bool isPart = target->program == BulkProgram::PartVoice && result == Result_EditCompareModeError;
    return result == Result_Success || isPart ? Result_IllegalContentsNumberError : result;
}

// Handles the three stages of a dump by the high byte: header, footer, and the blocks between
// them. The middle and low bytes matter for the first two; a block is judged by its high byte and
// the target that the header left.
std::uint32_t JobTools::checkModeForReceivedSysExBulk(TemporaryCoreModel*, std::uint8_t high,
                                                      std::uint8_t mid, std::uint8_t low) {
    constexpr std::uint8_t Header = 0x0E;
    constexpr std::uint8_t Footer = 0x0F;
    // Copied before anything changes, because the footer clears the kept target and still has to
    // be compared with it.
    const auto targetMid = m_receivedControl->getBulkCtrlTargetMid();
    const auto targetLow = m_receivedControl->getBulkCtrlTargetLow();
    if (high == Header) {
        // The target is kept even if the check below refuses it, so the blocks that follow are
        // judged by this header and not by an earlier one.
        m_receivedControl->setBulkCtrlTarget(mid, low);
        return checkBulkCtrlTarget(mid, low);
    }
    if (high == Footer) {
        // Cleared before the check, so the dump is over whatever the footer's answer is.
        m_receivedControl->clearBulkCtrlTarget();
        const auto result = checkBulkCtrlTarget(mid, low);
        const bool isSame = mid == targetMid && low == targetLow;
        // A footer that differs from its header is reported only if its own target is in order;
        // otherwise the error of the check stands.
        return result == Result_Success && !isSame ? Result_ArgumentError : result;
    }

    const auto* block = findBlock(high);
    if (!block) return Result_UnknownError;
    // The parts and the mixing voices of a multi use the same blocks as the edited voice. Block
    // 0x40 is therefore checked under the conditions of Target_PartVoice if the header named that
    // target, although the table names Target_NormalVoice.
    const bool isVoice = block->edited == Target_NormalVoice || block->edited == Target_DrumVoice;
    const bool isVoiceOfMulti = isVoice && (targetMid == Target_PartVoice || targetMid == Target_MixingVoice);
    // Without a header, or with one for another target, the table's fixed answer applies: 0x30
    // gives Result_Success and 0x36 gives Result_UnknownError. Past this line the target is the
    // block's own or a voice of a multi, and the next line relies on findBulkTarget() knowing it.
    if (targetMid == NoTarget || (targetMid != block->edited && !isVoiceOfMulti)) return block->otherwise;
    const auto result = check(findBulkTarget(targetMid)->conditions, *this);
    if (result != Result_Success || targetMid != Target_MixingVoice) return result;
    // A mixing voice also has to find room, so this answer replaces the success of the conditions.
    return checkMixingVoiceStoreSpace(false);
}

// Fills the set from what is stored. Edited programs have no case here and give Result_DoNothing,
// leaving the set as it was.
std::uint32_t JobTools::loadForReceivedSysExBulk(TemporaryCoreModel* set, std::uint8_t mid,
                                                 std::uint8_t low) {
    // A successful check also means that findBulkTarget() has an entry, which makes the
    // dereference below valid.
    if (const auto result = checkBulkCtrlTarget(mid, low); result != Result_Success) return result;
    const auto& target = *findBulkTarget(mid);
    const auto bank = target.bankOf(mid);
    switch (target.program) {
    case BulkProgram::PresetVoice:
    case BulkProgram::StoredVoice:
        return readVoice(*this, getVoiceContentNumber(bank, low), *set);
    case BulkProgram::StoredPerformance:
        return readMulti(*this, ContSrv::ContType_Performance, getPerfContentNumber(bank, low), *set);
    case BulkProgram::StoredRemote:
        return readRemote(*this, low, *set);
    case BulkProgram::StoredMaster:
        return readMaster(*this, low, *set);
    default:
        return Result_DoNothing;
    }
}

// Takes the set over as the target's new contents, either in the store or as the program being
// edited. The set has to exist, as it is passed on by reference.
std::uint32_t JobTools::storeForReceivedSysExBulk(TemporaryCoreModel* set, std::uint8_t mid,
                                                  std::uint8_t low) {
    if (const auto result = checkBulkCtrlTarget(mid, low); result != Result_Success) return result;
    const auto& target = *findBulkTarget(mid);
    const auto bank = target.bankOf(mid);
    switch (target.program) {
    // Preset voices can be loaded but not overwritten.
    case BulkProgram::PresetVoice:
        return Result_DoNothing;
    case BulkProgram::StoredVoice:
        return storeVoice(*this, *set, 0, getVoiceContentNumber(bank, low));
    // Both kinds hand the low byte on to editVoice(), while the stored voices turn it into a
    // content number together with the bank.
    case BulkProgram::EditedVoice:
    case BulkProgram::PartVoice:
        return editVoice(*this, *set, low);
    case BulkProgram::StoredPerformance:
        return storeMulti(*this, *set, ContSrv::ContType_Performance, getPerfContentNumber(bank, low),
                          MultiParameterModel::PerformancePartSum);
    // The edit job is the same for a performance and a multi; the number of parts tells them
    // apart.
    case BulkProgram::EditedPerformance:
        return editMulti(*this, *set, MultiParameterModel::PerformancePartSum);
    case BulkProgram::EditedMulti:
        return editMulti(*this, *set, AdditionalParameterModel::PartSum);
    case BulkProgram::StoredRemote:
        return storeRemote(*this, *set, low);
    case BulkProgram::EditedRemote:
        return editRemote(*this, *set);
    case BulkProgram::StoredMaster:
        return storeMaster(*this, *set, low);
    case BulkProgram::EditedMaster:
        return editMaster(*this, *set);
    }
    return Result_DoNothing;
}

} // namespace CMA
