/*
 * Copies parts, effects or a whole performance into the multi or performance being edited.
 * execEvent() checks mode, argument and freeze, then leaves the reading of the argument to the
 * job's copy(). A stored source is loaded into a temporary model first and its nodes are copied
 * from there, so a failed load returns before that copying starts. Between begin and end, m_edited
 * holds the program to go back to, and whether it is empty tells the job's own comparison from
 * that of another job.
 */
#include "cma/jobs/multicopies.h"

#include "cma/jobs/copynode.h"
#include "cma/jobs/modelfreeze.h"
#include "cma/models/temporarycoremodel.h"
#include "cma/tables/elements.h"

#include <utility>

namespace CMA {

namespace {

using Block = ModelParams<std::uint8_t>;

// Stands in for an index past the end of a bank table, so that the check against ProgramBanks can
// refuse it and the table isn't read out of range.
constexpr BankSelect NoBank{0xFF, 0xFF};

void copyValues(Block& from, Block& to, std::uint16_t first, std::uint16_t last, bool force = false) {
    // The last index is included: equal bounds copy a single value, and ConnectType - 1 as the
    // upper one stops just before ConnectType.
    for (auto i = first; i <= last; ++i) to.write(i, from.value(i), force);
}

void copyAll(Block& from, Block& to) {
    copyValues(from, to, 0, to.getElementSum() - 1, true);
}

} // namespace

std::uint32_t MultiCopyBase::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    if (currentState() != m_mode) return JOB::Result_CurrentStateError;
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    if (!isMultiFrozen(*m_tools)) return copy(*arg);
    // The models are frozen but this job holds nothing, so another comparison is running and its
    // program must not be changed.
    if (m_edited.isEmpty()) return JOB::Result_EditCompareModeError;
    const ThawScope thaw(*m_tools);
    // m_edited is only read here, so it serves the next copy too. If part 1 was copied to part 2
    // and the next copy goes from 1 to 3, part 2 has its old contents back before that. The thaw
    // has to come first, and it lasts until copy() has returned.
    recallEditedMultiAndState(m_edited);
    return copy(*arg);
}

// A begin during the comparison keeps what was copied last.
std::uint32_t MultiCopyBase::beginComparison(EvtSrv::MemoryHolder&) {
    if (isMultiFrozen(*m_tools) && m_edited.isEmpty()) return JOB::Result_EditCompareModeError;
    escapeEditedMulti(m_edited, true);
    enableModelUpdates(*m_tools, false);
    m_tools->setCompareStateFlag(true);
    return JOB::Result_Success;
}

std::uint32_t MultiCopyBase::endComparison(EvtSrv::MemoryHolder&) {
    if (m_edited.isEmpty()) return JOB::Result_DoNothing;
    enableModelUpdates(*m_tools, true);
    // Updates are on again by now, so the recall reaches the models. The exchange makes a second
    // end return Result_DoNothing.
    const auto result = recallEditedMultiAndState(std::exchange(m_edited, {}));
    m_tools->setCompareStateFlag(false);
    return result;
}

std::uint32_t MultiCopyBase::copyEditedBlock(std::uint8_t source, std::uint8_t target) {
    // This also rules out the common block for a copy within the edited program, as it can only be
    // copied to itself.
    if (source == target) return JOB::Result_ArgumentError;
    return copyMultiPartData(*m_tools->getCoreModel(), currentPartSum(), source, target);
}

std::uint32_t MultiCopyBase::copyStoredBlock(ContSrv::_ContType type, std::uint32_t number,
                                             std::uint8_t source, std::uint8_t target) {
    // The pointer owns the temporary model for the length of the call. Source and target may be
    // equal here, as they lie in different programs.
    const std::unique_ptr<TemporaryCoreModel> stored(m_tools->createTemporaryModel());
    std::uint32_t partSum;
    const auto result = m_tools->loadMultiFromTemporaryModel(stored.get(), type, number, &partSum);
    if (result != JOB::Result_Success) return JOB::Result_OpenContentsError;
    return copyMultiPartData(*stored, partSum, source, target);
}

std::uint32_t MultiCopyBase::copyMultiPartData(CoreModel& from, std::uint32_t partSum, std::uint8_t source,
                                               std::uint8_t target) {
    constexpr int Common = 0;
    constexpr int FirstPart = 1;
    // Blocks are numbered by the part count of the current mode, for the source as well as the
    // target. With 4 parts, 0 is the common block, 1 to 4 are the parts, and 5 and 6 the two
    // inputs.
    const int firstInput = FirstPart + currentPartSum();
    const auto isPart = [=](int block) { return block >= FirstPart && block < firstInput; };
    const auto isInput = [=](int block) { return block == firstInput || block == firstInput + 1; };
    // partSum is what the source really has. If that is 4 while the current mode has 16 parts,
    // source block 5 means index 4 and is refused. Blocks of different kinds end in the error too.
    if (source == Common && target == Common)
        recallMultiCommonBlock(from);
    else if (isPart(source) && isPart(target) && source - FirstPart < static_cast<int>(partSum))
        copyPartData(from, source - FirstPart, target - FirstPart);
    else if (isInput(source) && isInput(target))
        copyAudioInputPartData(from, source - firstInput, target - firstInput);
    else
        return JOB::Result_ArgumentError;
    return JOB::Result_Success;
}

// The A/D insertion belongs to its input.
void MultiCopyBase::recallMultiCommonBlock(CoreModel& from) {
    auto& source = *from.getMultiModel();
    auto& common = getMltModel()->common;
    common.name.setString(source.common.name.getString().c_str(), false);
    // Stops before the connect type, which copyAudioInputPartData() copies together with the
    // insertion.
    copyValues(source.common.param8, common.param8, 0, MultiCommonParam8::AnalogInsertionConnectType - 1);
    constexpr Effects all{true, true, true, true};
    copySystemEffects(source, all);
    copyMasterEffects(source.masterEffect, source.masterEq, all);
    m_tools->startDeserializeDataToArpeggio();
    copyNode(*m_tools, from.getArpeggioModel()->common, &JobTools::deserializeDataToArpeggioCommonNode);
    m_tools->finishDeserializeDataToArpeggio();
}

void MultiCopyBase::copyPartData(CoreModel& from, std::uint16_t source, std::uint16_t target) {
    copyNode(*m_tools, *from.getMultiModel()->parts.getElement(source),
             &JobTools::deserializeDataToMultiPartNode, target);
    // Has to follow the copy of the node, which brings the source's channel along. A part copied
    // from index 2 to index 5 receives on 5.
    getMltModel()->parts.getElement(target)->param8.write(MultiPartParam8::ReceiveChannel,
                                                          static_cast<std::uint8_t>(target));
    m_tools->startDeserializeDataToArpeggio();
    copyNode(*m_tools, *from.getArpeggioModel()->parts.getElement(source),
             &JobTools::deserializeDataToArpeggioPartNode, target);
    m_tools->finishDeserializeDataToArpeggio();
}

void MultiCopyBase::copyAudioInputPartData(CoreModel& from, std::uint16_t source, std::uint16_t target) {
    constexpr auto ConnectType = MultiCommonParam8::AnalogInsertionConnectType;
    auto& multi = *from.getMultiModel();
    copyNode(*m_tools, *multi.audioInputParts.getElement(source),
             &JobTools::deserializeDataToMultiAudioInputPartNode, target);
    // The insertion and its connect type go along only from first input to first input. Within the
    // edited program source and target differ, so such a copy always ends here.
    if (source != 0 || target != 0) return;
    getMltModel()->common.param8.write(ConnectType, multi.common.param8.value(ConnectType));
    copyNode(*m_tools, multi.adInsertion, &JobTools::deserializeDataToMultiInsertionNode);
}

MultiCopyBase::Effects MultiCopyBase::readEffects(EvtSrv::MemoryHolder& arg) {
    Effects effects;
    // The order of this list is the order of the bytes in the argument: chorus comes before
    // reverb, and the master effect before the master EQ.
    for (auto* flag : {&effects.chorus, &effects.reverb, &effects.masterEffect, &effects.masterEq})
        *flag = arg.read<std::uint8_t>() != 0;
    return effects;
}

void MultiCopyBase::copySystemEffects(MultiParameterModel& from, const Effects& effects) {
    if (effects.reverb) copyNode(*m_tools, from.reverb, &JobTools::deserializeDataToMultiReverbNode, 0);
    if (effects.chorus) copyNode(*m_tools, from.chorus, &JobTools::deserializeDataToMultiChorusNode, 0);
}

void MultiCopyBase::copyMasterEffects(MasterEffectNode& effect, MasterEqNode& eq, const Effects& effects) {
    if (effects.masterEq) copyNode(*m_tools, eq, &JobTools::deserializeDataToMultiMasterEqNode);
    if (effects.masterEffect) copyNode(*m_tools, effect, &JobTools::deserializeDataToMultiMasterEffectNode);
}

std::uint32_t MultiCopyBase::copyVoiceEffects(BankSelect bank, std::uint8_t program, const Effects& effects) {
    if (effects.reverb || effects.chorus) {
        // Bank and program matter only for reverb and chorus, as the master effects come from the
        // system model below. With just those two flags set, even NoBank gets through. A failure
        // in this block leaves the master effects uncopied as well.
        if (!ProgramBanks::ofVoices(false).contains(bank, program)) return JOB::Result_ArgumentError;
        const std::unique_ptr<TemporaryCoreModel> stored(m_tools->createTemporaryModel());
        const auto number = JobTools::getVoiceContentNumber(bank.msb, bank.lsb, program);
        const auto result = m_tools->loadVoiceFromTemporaryModel(stored.get(), number, 0);
        if (result != JOB::Result_Success) return JOB::Result_OpenContentsError;
        copySystemEffects(*stored->getMultiModel(), effects);
    }
    copyMasterEffects(getSysModel()->masterEffect, getSysModel()->masterEq, effects);
    return JOB::Result_Success;
}

JobMixCopyPart::JobMixCopyPart(JobTools* tools, std::uint32_t eventType)
    : MultiCopyBase(tools, eventType, StmcSrv::StateTyp_GeneralMulti) {}

std::uint32_t JobMixCopyPart::copy(EvtSrv::MemoryHolder& arg) {
    const bool fromStored = arg.read<std::uint8_t>() != 0;
    const auto number = arg.read<std::uint8_t>();
    const auto source = arg.read<std::uint8_t>();
    const auto target = arg.read<std::uint8_t>();
    const auto result = fromStored ? copyStoredBlock(ContSrv::ContType_Multi, number, source, target)
                                   : copyEditedBlock(source, target);
    if (result == JOB::Result_Success) m_tools->sendSysExGeneralOperateChangeMulti();
    return result;
}

JobPerformanceCopyPart::JobPerformanceCopyPart(JobTools* tools, std::uint32_t eventType)
    : MultiCopyBase(tools, eventType, StmcSrv::StateTyp_GeneralPerformance) {}

std::uint32_t JobPerformanceCopyPart::copy(EvtSrv::MemoryHolder& arg) {
    // The flag has the opposite sense of the one in JobMixCopyPart: 1 means the edited program
    // here and a stored one there. Bank and number are read in either case to keep the later bytes
    // in place, but checked only for a stored source.
    const bool fromEdited = arg.read<std::uint8_t>() != 0;
    const auto msb = arg.read<std::uint8_t>();
    const auto lsb = arg.read<std::uint8_t>();
    const auto number = arg.read<std::uint8_t>();
    const auto source = arg.read<std::uint8_t>();
    const auto target = arg.read<std::uint8_t>();
    if (fromEdited) return copyEditedBlock(source, target);
    if (!ProgramBanks::ofPerformances().contains({msb, lsb}, number)) return JOB::Result_ArgumentError;
    return copyStoredBlock(ContSrv::ContType_Performance, JobTools::getPerfContentNumber(msb, lsb, number),
                           source, target);
}

JobMixCopyVoice::JobMixCopyVoice(JobTools* tools, std::uint32_t eventType)
    : MultiCopyBase(tools, eventType, StmcSrv::StateTyp_GeneralMulti) {}

std::uint32_t JobMixCopyVoice::copy(EvtSrv::MemoryHolder& arg) {
    const auto bankIndex = arg.read<std::uint8_t>();
    const auto program = arg.read<std::uint8_t>();
    const auto bank = bankIndex < std::size(voiceBankSelTable) ? voiceBankSelTable[bankIndex] : NoBank;
    // Bank index and program are read in statements of their own, because the order in which
    // function arguments are evaluated isn't fixed. This call may hold only one read.
    return copyVoiceEffects(bank, program, readEffects(arg));
}

JobPerformanceCopyVoice::JobPerformanceCopyVoice(JobTools* tools, std::uint32_t eventType)
    : MultiCopyBase(tools, eventType, StmcSrv::StateTyp_GeneralPerformance) {}

std::uint32_t JobPerformanceCopyVoice::copy(EvtSrv::MemoryHolder& arg) {
    const auto msb = arg.read<std::uint8_t>();
    const auto lsb = arg.read<std::uint8_t>();
    const auto program = arg.read<std::uint8_t>();
    const auto effects = readEffects(arg);
    return effects.any() ? copyVoiceEffects({msb, lsb}, program, effects) : JOB::Result_DoNothing;
}

JobMixCopyPerf::JobMixCopyPerf(JobTools* tools, std::uint32_t eventType)
    : MultiCopyBase(tools, eventType, StmcSrv::StateTyp_GeneralMulti) {}

std::uint32_t JobMixCopyPerf::copy(EvtSrv::MemoryHolder& arg) {
    const auto bankIndex = arg.read<std::uint8_t>();
    const auto program = arg.read<std::uint8_t>();
    const auto effects = readEffects(arg);
    const bool insertion = arg.read<std::uint8_t>() != 0;
    const bool insertionSwitch = arg.read<std::uint8_t>() != 0;
    const auto target = arg.read<std::uint16_t>();
    const auto bank = bankIndex < std::size(multiBankSelTable) ? multiBankSelTable[bankIndex] : NoBank;
    // Refusing a target past the last part also keeps the subtraction for copyParts() above zero.
    if (!ProgramBanks::ofPerformances().contains(bank, program) || target >= currentPartSum())
        return JOB::Result_ArgumentError;

    const std::unique_ptr<TemporaryCoreModel> stored(m_tools->createTemporaryModel());
    const auto number = JobTools::getPerfContentNumber(bankIndex, program);
    std::uint32_t partSum;
    const auto result =
        m_tools->loadMultiFromTemporaryModel(stored.get(), ContSrv::ContType_Performance, number, &partSum);
    if (result != JOB::Result_Success) return JOB::Result_OpenContentsError;

    constexpr auto ConnectType = MultiCommonParam8::AnalogInsertionConnectType;
    auto& from = *stored->getMultiModel();
    auto& multi = *getMltModel();
    // The upper bound is included, so with the insertion its connect type comes along, and without
    // it the multi keeps its own.
    copyValues(from.common.param8, multi.common.param8, 0, insertion ? ConnectType : ConnectType - 1);
    copySystemEffects(from, effects);
    copyMasterEffects(from.masterEffect, from.masterEq, effects);
    if (insertion) copyNode(*m_tools, from.adInsertion, &JobTools::deserializeDataToMultiInsertionNode);
    // Has to come before copyParts() and the input loop, or it would turn off the switches they
    // have just copied.
    if (insertionSwitch) m_tools->turnoffAllInsertionSwitch();
    // Cuts off the parts that don't fit. For a performance of 4 parts, a multi of 16 and target
    // 14, min(4, 2) leaves the first two.
    copyParts(*stored, std::min<std::uint16_t>(partSum, currentPartSum() - target), target, insertionSwitch);
    for (std::uint16_t i = 0; i < multi.getAudioInputPartSum(); ++i) {
        using namespace AudioInputPartParam8;
        auto& source = from.audioInputParts.getElement(i)->param8;
        auto& input = multi.audioInputParts.getElement(i)->param8;
        if (insertion) copyValues(source, input, Mode, OutputSelect);
        if (insertionSwitch) copyValues(source, input, InsertionSwitch, InsertionSwitch);
    }
    return JOB::Result_Success;
}

void JobMixCopyPerf::copyParts(CoreModel& from, std::uint16_t partSum, std::uint16_t target,
                               bool insertionSwitch) {
    using namespace MultiPartParam8;
    std::vector<std::uint16_t> played;
    for (std::uint16_t i = 0; i < partSum; ++i)
        if (from.getMultiModel()->parts.getElement(i)->param8.value(PartSwitch) != 0) played.push_back(i);

    for (const auto i : played) {
        auto& source = *from.getMultiModel()->parts.getElement(i);
        // Parts keep their distance from the target, yet all receive on the target's channel. With
        // target 8 and parts 0 and 2 played, multi parts 8 and 10 are written, both with channel
        // 8.
        auto& part = *getMltModel()->parts.getElement(target + i);
        copyAll(source.voice, part.voice);
        copyAll(source.eq.param8, part.eq.param8);
        part.param8.write(PartSwitch, 1);
        part.param8.write(ReceiveChannel, static_cast<std::uint8_t>(target));
        copyValues(source.param8, part.param8, PartMode, FilterResonanceWidth);
        if (insertionSwitch) copyValues(source.param8, part.param8, InsertionSwitch, InsertionSwitch, true);
        copyValues(source.param8, part.param8, SplitHiLo, AssignableKnob2Value);
    }
    m_tools->startDeserializeDataToArpeggio();
    auto& arpeggio = *from.getArpeggioModel();
    // Copied even if the performance plays none of the parts that fit.
    copyNode(*m_tools, arpeggio.common, &JobTools::deserializeDataToArpeggioCommonNode);
    for (const auto i : played)
        copyNode(*m_tools, *arpeggio.parts.getElement(i), &JobTools::deserializeDataToArpeggioPartNode,
                 target + i);
    m_tools->finishDeserializeDataToArpeggio();
}

} // namespace CMA
