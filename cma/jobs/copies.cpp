/*
 * Writes chosen pieces of a stored program, or of the edited one itself, into the live models. A
 * stored source is first read into a temporary model, so a failed read returns before anything
 * live has changed; the block helpers then take a source CoreModel of either kind. Plain
 * parameters go over index by index with copyValues, larger nodes through Content::copy, and
 * arpeggio nodes while an ArpeggioScope is alive. CopyComparison keeps the edited multi at its
 * begin and freezes the models; its run restores that state before each copy, and its end restores
 * it for good.
 */
#include "cma/jobs/copies.h"

#include "cma/jobs/transfers.h"
#include "cma/jobtools/contentrecords.h"
#include "cma/models/temporarycoremodel.h"

#include <utility>

namespace CMA {

namespace {

using Block = ModelParams<std::uint8_t>;

// Stands in for a bank index beyond its table, so the table isn't read out of range and the later
// check of the bank gets a definite value.
constexpr BankSelect NoBank{0xFF, 0xFF};

// Both ends are included: first 3 and last 5 write three values, and equal ends write one. A last
// below first writes nothing.
void copyValues(Block& from, Block& to, std::uint16_t first, std::uint16_t last, bool force = false) {
    for (auto i = first; i <= last; ++i) to.write(i, from.value(i), force);
}

// The target gives the length, so the source needs at least as many elements. The target can't be
// empty, as 0 - 1 would become 0xFFFF for last.
void copyAll(Block& from, Block& to) {
    copyValues(from, to, 0, to.getElementSum() - 1, true);
}

void copySystemEffects(JobTools& tools, MultiParameterModel& from, const Effects& effects) {
    if (effects.reverb) Content::copy(tools, from.reverb, Content::reverb);
    if (effects.chorus) Content::copy(tools, from.chorus, Content::chorus);
}

// Takes the two nodes and not a multi, because they come from a stored multi in some copies and
// from the system model in copyEffects.
void copyMasterEffects(JobTools& tools, MasterEffectNode& effect, MasterEqNode& eq, const Effects& effects) {
    if (effects.masterEq) Content::copy(tools, eq, Content::masterEq);
    if (effects.masterEffect) Content::copy(tools, effect, Content::masterEffect);
}

// The A/D insertion belongs to its input.
void copyCommonBlock(JobTools& tools, CoreModel& from) {
    auto& source = *from.getMultiModel();
    auto& common = tools.getMultiModel()->common;
    common.name.setString(source.common.name.getString().c_str(), false);
    // Stops one short of the connect type, which copyAudioInputBlock copies together with the
    // insertion.
    copyValues(source.common.param8, common.param8, 0, MultiCommonParam8::AnalogInsertionConnectType - 1);
    constexpr Effects all{true, true, true, true};
    copySystemEffects(tools, source, all);
    copyMasterEffects(tools, source.masterEffect, source.masterEq, all);
    const Content::ArpeggioScope loading(*tools.getCoreModel());
    Content::copy(tools, from.getArpeggioModel()->common, Content::arpeggioCommon);
}

void copyPartBlock(JobTools& tools, CoreModel& from, std::uint16_t source, std::uint16_t target) {
    Content::copy(tools, *from.getMultiModel()->parts.getElement(source), Content::part, {target});
    // Written after the part was copied, so that it holds whatever channel the source part had: a
    // copy to part 5, counted from 0, receives on channel value 5.
    tools.getMultiModel()->parts.getElement(target)->param8.write(MultiPartParam8::ReceiveChannel,
                                                                  static_cast<std::uint8_t>(target));
    const Content::ArpeggioScope loading(*tools.getCoreModel());
    Content::copy(tools, *from.getArpeggioModel()->parts.getElement(source), Content::arpeggioPart, {target});
}

void copyAudioInputBlock(JobTools& tools, CoreModel& from, std::uint16_t source, std::uint16_t target) {
    constexpr auto ConnectType = MultiCommonParam8::AnalogInsertionConnectType;
    auto& multi = *from.getMultiModel();
    Content::copy(tools, *multi.audioInputParts.getElement(source), Content::audioInputPart, {target});
    // The insertion and its connect type go along just from the first input to the first. A copy
    // from input 0 to input 1 ends here with the input part alone.
    if (source != 0 || target != 0) return;
    tools.getMultiModel()->common.param8.write(ConnectType, multi.common.param8.value(ConnectType));
    Content::copy(tools, multi.adInsertion, Content::adInsertion);
}

// The blocks of a program: the common one, its parts, the A/D input with its insertion, and the other input.
// Parts and inputs can be copied to each other.
std::uint32_t copyBlock(JobTools& tools, CoreModel& from, std::uint32_t partSum, std::uint8_t source,
                        std::uint8_t target) {
    constexpr int Common = 0;
    constexpr int FirstPart = 1;
    // The live program sets the numbering for the source too, even if a stored one has fewer
    // parts. With 16 live parts, blocks 1 to 16 are the parts 0 to 15, and 17 and 18 are the
    // inputs 0 and 1.
    const int firstInput = FirstPart + programPartSum(tools);
    const auto isPart = [=](int block) { return block >= FirstPart && block < firstInput; };
    const auto isInput = [=](int block) { return block == firstInput || block == firstInput + 1; };
    // Source and target must be of the same sort. A source part must also exist in the program it
    // is read from: with partSum 4, source block 5 is part 4 and is refused, though block 5 may
    // well be a target.
    if (source == Common && target == Common)
        copyCommonBlock(tools, from);
    else if (isPart(source) && isPart(target) && source - FirstPart < static_cast<int>(partSum))
        copyPartBlock(tools, from, source - FirstPart, target - FirstPart);
    else if (isInput(source) && isInput(target))
        copyAudioInputBlock(tools, from, source - firstInput, target - firstInput);
    else
        return JOB::Result_ArgumentError;
    return JOB::Result_Success;
}

std::uint32_t copyEditedBlock(JobTools& tools, std::uint8_t source, std::uint8_t target) {
    // Source and target lie in the same live model here, so equal blocks would be copied onto
    // themselves.
    if (source == target) return JOB::Result_ArgumentError;
    return copyBlock(tools, *tools.getCoreModel(), programPartSum(tools), source, target);
}

std::uint32_t copyStoredBlock(JobTools& tools, ContSrv::_ContType type, std::uint32_t number,
                              std::uint8_t source, std::uint8_t target) {
    const auto stored = tools.createTemporaryModel();
    std::uint32_t partSum;
    // partSum has no value until the read succeeds, so it may be used only after this test.
    if (readMulti(tools, type, number, *stored, &partSum) != JOB::Result_Success)
        return JOB::Result_OpenContentsError;
    return copyBlock(tools, *stored, partSum, source, target);
}

// Reverb and chorus come from the stored voice, the master effect and EQ from the system model. If
// neither reverb nor chorus is wanted, bank and program are not looked at, and even NoBank gives
// success.
std::uint32_t copyEffects(JobTools& tools, BankSelect bank, std::uint8_t program, const Effects& effects) {
    if (effects.reverb || effects.chorus) {
        if (!ProgramBanks::ofVoices(false).contains(bank, program)) return JOB::Result_ArgumentError;
        const auto stored = tools.createTemporaryModel();
        if (readVoice(tools, contentNumberOf({bank.msb, bank.lsb, program}), *stored) != JOB::Result_Success)
            return JOB::Result_OpenContentsError;
        copySystemEffects(tools, *stored->getMultiModel(), effects);
    }
    auto& system = *tools.getSystemModel();
    copyMasterEffects(tools, system.masterEffect, system.masterEq, effects);
    return JOB::Result_Success;
}

// A part that the performance doesn't play leaves its place in the multi as it is.
void copyPlayedParts(JobTools& tools, CoreModel& from, std::uint16_t partSum, std::uint16_t target,
                     bool insertionSwitch) {
    using namespace MultiPartParam8;
    // Collected once, as the same parts are needed twice: for the multi first and for the arpeggio
    // afterwards.
    std::vector<std::uint16_t> played;
    for (std::uint16_t i = 0; i < partSum; ++i)
        if (from.getMultiModel()->parts.getElement(i)->param8.value(PartSwitch) != 0) played.push_back(i);

    for (const auto i : played) {
        auto& source = *from.getMultiModel()->parts.getElement(i);
        // The caller limits partSum to the room behind target, which keeps target + i within the
        // live parts.
        auto& part = *tools.getMultiModel()->parts.getElement(target + i);
        copyAll(source.voice, part.voice);
        copyAll(source.eq.param8, part.eq.param8);
        part.param8.write(PartSwitch, 1);
        // Not target + i: four parts copied from part 8 on all get channel value 8.
        part.param8.write(ReceiveChannel, static_cast<std::uint8_t>(target));
        copyValues(source.param8, part.param8, PartMode, FilterResonanceWidth);
        // Left out of the ranges around it, so that without the option the live part keeps its own
        // switch.
        if (insertionSwitch) copyValues(source.param8, part.param8, InsertionSwitch, InsertionSwitch, true);
        copyValues(source.param8, part.param8, SplitHiLo, AssignableKnob2Value);
    }
    const Content::ArpeggioScope loading(*tools.getCoreModel());
    auto& arpeggio = *from.getArpeggioModel();
    Content::copy(tools, arpeggio.common, Content::arpeggioCommon);
    for (const auto i : played)
        Content::copy(tools, *arpeggio.parts.getElement(i), Content::arpeggioPart,
                      {static_cast<std::uint16_t>(target + i)});
}

} // namespace

std::uint32_t copyPart(JobTools& tools, const CopyMixPart& copy) {
    const auto result = copy.fromStored ? copyStoredBlock(tools, ContSrv::ContType_Multi, copy.number,
                                                          copy.source, copy.target)
                                        : copyEditedBlock(tools, copy.source, copy.target);
    // Sent only when something was copied; a refused or unreadable source leaves the instrument
    // without a message.
    if (result == JOB::Result_Success) tools.sendSysExGeneralOperateChangeMulti();
    return result;
}

std::uint32_t copyPart(JobTools& tools, const CopyPerfPart& copy) {
    // The edited performance has no bank to check, so msb, lsb and number are ignored on this way.
    if (copy.fromEdited) return copyEditedBlock(tools, copy.source, copy.target);
    if (!ProgramBanks::ofPerformances().contains({copy.msb, copy.lsb}, copy.number))
        return JOB::Result_ArgumentError;
    return copyStoredBlock(tools, ContSrv::ContType_Performance,
                           JobTools::getPerfContentNumber(copy.msb, copy.lsb, copy.number), copy.source,
                           copy.target);
}

std::uint32_t copyVoice(JobTools& tools, const CopyMixVoice& copy) {
    const bool isBank = copy.bankIndex < std::size(voiceBankSelTable);
    return copyEffects(tools, isBank ? voiceBankSelTable[copy.bankIndex] : NoBank, copy.program,
                       copy.effects);
}

std::uint32_t copyVoice(JobTools& tools, const CopyPerfVoice& copy) {
    const auto& [chorus, reverb, masterEffect, masterEq] = copy.effects;
    // The four flags are tested alike, so the order of the names in the binding doesn't matter.
    // The copy for a multi has no such test and answers success when no effect is chosen.
    if (!chorus && !reverb && !masterEffect && !masterEq) return JOB::Result_DoNothing;
    return copyEffects(tools, {copy.msb, copy.lsb}, copy.program, copy.effects);
}

std::uint32_t copyPerformance(JobTools& tools, const CopyMixPerf& copy) {
    const bool isBank = copy.bankIndex < std::size(multiBankSelTable);
    const auto bank = isBank ? multiBankSelTable[copy.bankIndex] : NoBank;
    // The bank, the program and the first target part are checked before anything is read. The
    // part check also keeps the room computed below at 1 or more.
    if (!ProgramBanks::ofPerformances().contains(bank, copy.program) || copy.part >= programPartSum(tools))
        return JOB::Result_ArgumentError;
    const auto stored = tools.createTemporaryModel();
    const auto number = JobTools::getPerfContentNumber(copy.bankIndex, copy.program);
    std::uint32_t partSum;
    if (readMulti(tools, ContSrv::ContType_Performance, number, *stored, &partSum) != JOB::Result_Success)
        return JOB::Result_OpenContentsError;

    constexpr auto ConnectType = MultiCommonParam8::AnalogInsertionConnectType;
    auto& from = *stored->getMultiModel();
    auto& multi = *tools.getMultiModel();
    // The connect type goes along only with the insertion it belongs to.
    copyValues(from.common.param8, multi.common.param8, 0, copy.insertion ? ConnectType : ConnectType - 1);
    copySystemEffects(tools, from, copy.effects);
    copyMasterEffects(tools, from.masterEffect, from.masterEq, copy.effects);
    if (copy.insertion) Content::copy(tools, from.adInsertion, Content::adInsertion);
    // Must come before the parts and inputs are copied, which then set their own switches;
    // afterwards it would clear those as well.
    if (copy.insertionSwitch) tools.getMultiModel()->insertionSwitchAllOff();
    // With 16 live parts and copy.part 14 there is room for 2, so a performance of 4 parts gives
    // its parts 0 and 1 to the parts 14 and 15.
    copyPlayedParts(tools, *stored, std::min<std::uint16_t>(partSum, programPartSum(tools) - copy.part),
                    copy.part, copy.insertionSwitch);
    for (std::uint16_t i = 0; i < multi.getAudioInputPartSum(); ++i) {
        using namespace AudioInputPartParam8;
        auto& source = from.audioInputParts.getElement(i)->param8;
        auto& input = multi.audioInputParts.getElement(i)->param8;
        if (copy.insertion) copyValues(source, input, Mode, OutputSelect);
        if (copy.insertionSwitch) copyValues(source, input, InsertionSwitch, InsertionSwitch);
    }
    return JOB::Result_Success;
}

std::uint32_t CopyComparison::begin() {
    if (!m_edited.isEmpty()) return JOB::Result_Success; // it goes on, and what is heard now is a copy
    // Tested after m_edited, because a running comparison has itself stopped the model updates.
    // Here the freeze comes from something else.
    if (isMultiFrozen(m_tools)) return JOB::Result_EditCompareModeError;
    m_edited = keepMulti(m_tools, true);
    enableModelUpdates(m_tools, false);
    m_tools.setCompareStateFlag(true);
    return JOB::Result_Success;
}

std::uint32_t CopyComparison::end() {
    if (m_edited.isEmpty()) return JOB::Result_DoNothing;
    enableModelUpdates(m_tools, true);
    // Updates are on again by now, so the restore can write. The exchange empties m_edited
    // whatever the restore answers, and a second end gives Result_DoNothing.
    const auto result = restoreMultiAndState(m_tools, std::exchange(m_edited, {}));
    m_tools.setCompareStateFlag(false);
    return result;
}

} // namespace CMA
