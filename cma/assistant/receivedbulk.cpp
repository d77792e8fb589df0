#include "cma/assistant/recevedmidictrlmanagementtool.h"
#include "cma/jobs/jobresults.h"
#include "cma/jobtools/jobtools.h"
#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"

#include <algorithm>
#include <iterator>

// A bulk dump is a header block, the blocks of one program and a footer block. Header and footer name the
// program, the dump's target, in two bytes: its kind or bank, and its number.

namespace CMA {

using namespace JOB;

namespace {

enum class Program : std::uint8_t {
    PresetVoice,
    StoredVoice,
    EditedVoice,
    PartVoice,
    StoredPerformance,
    EditedPerformance,
    EditedMulti,
    StoredRemote,
    EditedRemote,
    StoredMaster,
    EditedMaster,
};

// When a program can be received. Most can be at any time.
struct Conditions {
    std::uint32_t state = StmcSrv::StateTyp_Void;
    int voiceType = -1; // of the voice that is being edited
    bool notComparing = false;
};

struct BulkTarget {
    std::uint8_t firstHigh;
    std::uint8_t lastHigh;
    std::uint8_t lastMid;
    Program program;
    std::uint8_t bank = 0; // index of the first one in the table of banks
    Conditions conditions = {};
};

constexpr std::uint8_t NoTarget = RecevedMidiCtrlManagementTool::NoTarget;
constexpr std::uint8_t Target_NormalVoice = 0x0F;
constexpr std::uint8_t Target_DrumVoice = 0x2F;
constexpr std::uint8_t Target_PartVoice = 0x30;
constexpr std::uint8_t Target_MixingVoice = 0x31;
constexpr std::uint8_t Target_Performance = 0x4F;
constexpr std::uint8_t Target_Multi = 0x5F;
constexpr std::uint8_t Target_Master = 0x7F;

constexpr Conditions normalVoice{StmcSrv::StateTyp_GeneralVoice, VoiceParameterModel::NormalVoice, true};
constexpr Conditions drumVoice{StmcSrv::StateTyp_GeneralVoice, VoiceParameterModel::DrumVoice, true};
constexpr Conditions performance{StmcSrv::StateTyp_GeneralPerformance, -1, true};
constexpr Conditions multi{StmcSrv::StateTyp_GeneralMulti, -1, true};

// clang-format off
constexpr BulkTarget bulkTargets[] = {
    {0x00,               0x07,               0x7F, Program::PresetVoice,       0},
    {0x09,               0x09,               0x7F, Program::PresetVoice,       14},
    {0x0A,               0x0D,               0x7F, Program::StoredVoice,       8},
    {Target_NormalVoice, Target_NormalVoice, 0x00, Program::EditedVoice,       0, normalVoice},
    {0x20,               0x20,               0x3F, Program::PresetVoice,       12},
    {0x21,               0x21,               0x00, Program::PresetVoice,       15},
    {0x28,               0x28,               0x1F, Program::StoredVoice,       13},
    {Target_DrumVoice,   Target_DrumVoice,   0x00, Program::EditedVoice,       0, drumVoice},
    {Target_PartVoice,   Target_PartVoice,   0x0F, Program::PartVoice,         0, multi},
    {Target_MixingVoice, Target_MixingVoice, 0x0F, Program::StoredVoice,       16, {StmcSrv::StateTyp_GeneralMulti}},
    {0x40,               0x43,               0x7F, Program::StoredPerformance, 0},
    {Target_Performance, Target_Performance, 0x00, Program::EditedPerformance, 0, performance},
    {Target_Multi,       Target_Multi,       0x00, Program::EditedMulti,       0, multi},
    {0x60,               0x60,               0x31, Program::StoredRemote},
    {0x6F,               0x6F,               0x00, Program::EditedRemote},
    {0x70,               0x70,               0x7F, Program::StoredMaster},
    {Target_Master,      Target_Master,      0x00, Program::EditedMaster,      0, {StmcSrv::StateTyp_MasterOn}},
};

// The blocks of parameters by the high bytes of their addresses. Those of a program that is being edited are
// received under its conditions.
struct BulkBlock {
    std::uint8_t first;
    std::uint8_t last;
    std::uint8_t edited;     // the target that has conditions
    std::uint32_t otherwise; // the answer for others
};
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

const BulkTarget* findTarget(std::uint8_t high) {
    const auto* target = std::ranges::find_if(
        bulkTargets, [&](const BulkTarget& each) { return high >= each.firstHigh && high <= each.lastHigh; });
    return target == std::end(bulkTargets) ? nullptr : target;
}

const BulkBlock* findBlock(std::uint8_t high) {
    const auto* block = std::ranges::find_if(
        bulkBlocks, [&](const BulkBlock& each) { return high >= each.first && high <= each.last; });
    return block == std::end(bulkBlocks) ? nullptr : block;
}

std::uint32_t check(const Conditions& conditions, const JobTools& tools) {
    const bool isInState = conditions.state == StmcSrv::StateTyp_MasterOn
                               ? tools.isStateMaster()
                               : conditions.state == tools.currentState();
    if (conditions.state != StmcSrv::StateTyp_Void && !isInState) return Result_CurrentStateError;
    if (conditions.voiceType >= 0 && tools.getVoiceModel(0)->getVoiceType() != conditions.voiceType)
        return Result_VoiceTypeError;
    auto& common = tools.getAdditionalModel()->common.param8;
    const bool isComparing = common.value(ADD::CommonParam8::CompareStateFlag) != 0;
    return conditions.notComparing && isComparing ? Result_EditCompareModeError : Result_Success;
}

} // namespace

std::uint32_t JobTools::checkBulkCtrlTarget(std::uint8_t high, std::uint8_t mid) const {
    const auto* target = findTarget(high);
    if (!target) return Result_UnknownError;
    const auto result = check(target->conditions, *this);
    if (mid <= target->lastMid) return result;
    // A part that doesn't exist isn't being compared either.
    const bool isPart = target->program == Program::PartVoice && result == Result_EditCompareModeError;
    return result == Result_Success || isPart ? Result_IllegalContentsNumberError : result;
}

std::uint32_t JobTools::checkModeForReceivedSysExBulk(TemporaryCoreModel*, std::uint8_t high,
                                                      std::uint8_t mid, std::uint8_t low) {
    constexpr std::uint8_t Header = 0x0E;
    constexpr std::uint8_t Footer = 0x0F;
    const auto targetHigh = m_receivedControl->getBulkCtrlTargetHigh();
    const auto targetMid = m_receivedControl->getBulkCtrlTargetMid();
    if (high == Header) {
        m_receivedControl->setBulkCtrlTarget(mid, low);
        return checkBulkCtrlTarget(mid, low);
    }
    if (high == Footer) {
        m_receivedControl->clearBulkCtrlTarget();
        const auto result = checkBulkCtrlTarget(mid, low);
        const bool isSame = mid == targetHigh && low == targetMid;
        return result == Result_Success && !isSame ? Result_ArgumentError : result;
    }

    const auto* block = findBlock(high);
    if (!block) return Result_UnknownError;
    const bool isVoice = block->edited == Target_NormalVoice || block->edited == Target_DrumVoice;
    const bool isVoiceOfMulti =
        isVoice && (targetHigh == Target_PartVoice || targetHigh == Target_MixingVoice);
    if (targetHigh == NoTarget || (targetHigh != block->edited && !isVoiceOfMulti)) return block->otherwise;
    const auto result = check(findTarget(targetHigh)->conditions, *this);
    if (result != Result_Success || targetHigh != Target_MixingVoice) return result;
    return checkMixingVoiceStoreSpace(false);
}

std::uint32_t JobTools::loadForReceivedSysExBulk(TemporaryCoreModel* set, std::uint8_t high,
                                                 std::uint8_t mid) {
    if (const auto result = checkBulkCtrlTarget(high, mid); result != Result_Success) return result;
    const auto& target = *findTarget(high);
    const std::uint8_t bank = target.bank + high - target.firstHigh;
    switch (target.program) {
    case Program::PresetVoice:
    case Program::StoredVoice:
        return loadVoiceFromTemporaryModel(set, getVoiceContentNumber(bank, mid), 0);
    case Program::StoredPerformance:
        return loadMultiFromTemporaryModel(set, ContSrv::ContType_Performance,
                                           getPerfContentNumber(bank, mid));
    case Program::StoredRemote:
        return loadRemoteFromTemporaryModel(set, mid);
    case Program::StoredMaster:
        return loadMasterFromTemporaryModel(set, mid);
    default:
        return Result_DoNothing;
    }
}

std::uint32_t JobTools::storeForReceivedSysExBulk(TemporaryCoreModel* set, std::uint8_t high,
                                                  std::uint8_t mid) {
    constexpr std::uint32_t PerformanceParts = 4;
    constexpr std::uint32_t MultiParts = 16;
    if (const auto result = checkBulkCtrlTarget(high, mid); result != Result_Success) return result;
    const auto& target = *findTarget(high);
    const std::uint8_t bank = target.bank + high - target.firstHigh;
    switch (target.program) {
    case Program::PresetVoice:
        return Result_DoNothing;
    case Program::StoredVoice:
        return storeVoiceFromTemporaryModel(set, getVoiceContentNumber(bank, mid), 0);
    case Program::EditedVoice:
    case Program::PartVoice:
        return reflectVoiceFromTemporaryModel(set, mid);
    case Program::StoredPerformance:
        return storeMultiFromTemporaryModel(set, ContSrv::ContType_Performance,
                                            getPerfContentNumber(bank, mid), PerformanceParts);
    case Program::EditedPerformance:
        return reflectMultiFromTemporaryModel(set, PerformanceParts);
    case Program::EditedMulti:
        return reflectMultiFromTemporaryModel(set, MultiParts);
    case Program::StoredRemote:
        return storeRemoteFromTemporaryModel(set, mid);
    case Program::EditedRemote:
        return reflectRemoteFromTemporaryModel(set);
    case Program::StoredMaster:
        return storeMasterFromTemporaryModel(set, mid);
    case Program::EditedMaster:
        return reflectMasterFromTemporaryModel(set);
    }
    return Result_DoNothing;
}

} // namespace CMA
