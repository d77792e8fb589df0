/*
 * Resets the edited multi or performance, either whole or by a selection of common block, parts
 * and audio inputs. Each job turns its argument into a Selection for initializeEditedMulti(),
 * which refuses while the models are frozen. Otherwise it resets the models and only then loads
 * the voices that the reset parts now select. Performances differ in their part parameters, for
 * which initializePartParameters() is the hook.
 */
#include "cma/jobs/multiinit.h"

#include "cma/assistant/actionstatemanagementtool.h"
#include "cma/assistant/groupidmanagementtool.h"
#include "cma/jobs/modelfreeze.h"
#include "cma/jobs/voicereflect.h"
#include "cma/jobtools/jobtools.h"
#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"
#include "syssrv/evtsrv/memoryholder.h"

namespace CMA {

namespace {

constexpr std::uint16_t PartSum = AdditionalParameterModel::PartSum;

template <typename Operation>
void forEachBit(std::uint32_t mask, Operation operation) {
    // Bits from PartSum upwards are ignored. A mask of 5, binary 101, runs the operation for parts
    // 0 and 2.
    for (std::uint16_t i = 0; i < PartSum; ++i)
        if (mask >> i & 1) operation(i);
}

BankSelect gmBankOf(std::uint16_t part) {
    // Counted from 0, so this is the tenth part, the one that GM uses for drums.
    constexpr std::uint16_t DrumPart = 9;
    return voiceBankSelTable[part == DrumPart ? 15 : 14];
}

} // namespace

void MultiInitBase::initializeAll(bool gm) {
    m_tools->turnoffAllInsertionSwitch();
    m_tools->turnoffAllArpeggioSwitch();
    auto selection = everything();
    selection.gm = gm;
    initializeMulti(selection);
}

std::uint32_t MultiInitBase::initializeEditedMulti(const Selection& selection, bool all) {
    if (isMultiFrozen(*m_tools)) return JOB::Result_EditCompareModeError;
    // Both scopes last until the return, so they cover the loading of the voices as well as the
    // reset.
    const ActionStatusScope reflecting(m_tools->getActionStateTool(), ActionStatus_ReflectMulti);
    const GroupIdScope scope(m_tools->getGroupIdTool(), GroupId_Mirror);
    // With all set, only gm counts from the selection; the voices to load are then chosen by
    // everything() too.
    all ? initializeAll(selection.gm) : initializeMulti(selection);
    forEachBit(all ? everything().parts : selection.parts, [this](std::uint16_t part) {
        VoiceReflect(m_tools).reflectVoiceContents(getCurrentVoiceContentNumber(part), part, false);
    });
    m_tools->setEditFlagToMulti();
    return JOB::Result_Success;
}

// The switches of all parts go off first, as those that go on need the room.
void MultiInitBase::initializeMulti(const Selection& selection) {
    if (selection.common) initializeMultiCommon(selection.gm);
    forEachBit(selection.parts, [this](std::uint16_t part) {
        getMltModel()->parts.getElement(part)->param8.write(MultiPartParam8::InsertionSwitch, 0);
        getArpModel()->parts.getElement(part)->param8.write(ArpeggioPartParam8::Switch, 0);
    });
    forEachBit(selection.parts, [&](std::uint16_t part) { initializeMultiPart(part, selection.gm); });
    // Only bits 0 and 1 count, one for each of the two inputs.
    forEachBit(selection.audioInputParts & 3, [this](std::uint16_t i) { initializeAudioInputPart(i); });
}

void MultiInitBase::initializeMultiCommon(bool gm) {
    auto& multi = *getMltModel();
    multi.common.param8.initialize(true);
    multi.common.name.setString(gm ? "GM" : initialMultiName(), true);
    multi.reverb.initialize(true);
    multi.chorus.initialize(true);
    multi.masterEq.initialize(true);
    multi.masterEffect.initialize(true);
    m_tools->startDeserializeDataToArpeggio();
    getArpModel()->common.initialize(true);
    m_tools->finishDeserializeDataToArpeggio();
}

void MultiInitBase::initializeMultiPart(std::uint16_t part, bool gm) {
    auto& node = *getMltModel()->parts.getElement(part);
    // Keeps the writes to the voice block from causing program changes one by one.
    // initializeEditedMulti() loads each voice once at the end, whereas initializeAll() by itself
    // loads none.
    m_tools->enableProgramChangeFromParamUpdate(part, false);
    node.voice.initialize(true);
    if (gm) {
        // Has to follow the reset of the voice block, which would undo it. The program number
        // stays at its initial value.
        node.voice.write(ProgramSelector::Msb, gmBankOf(part).msb, true);
        node.voice.write(ProgramSelector::Lsb, gmBankOf(part).lsb, true);
    }
    m_tools->enableProgramChangeFromParamUpdate(part, true);
    node.eq.initialize(true);
    initializePartParameters(part, node.param8);

    auto& arpeggio = *getArpModel();
    m_tools->startDeserializeDataToArpeggio();
    arpeggio.parts.getElement(part)->initialize(VoiceParameterModel::NormalVoice, true);
    arpeggio.partsFlag.getElement(part)->initialize(true);
    m_tools->finishDeserializeDataToArpeggio();
}

void MultiInitBase::initializePartParameters(std::uint16_t, ModelParams<std::uint8_t>& block) const {
    block.initialize(true);
}

void MultiInitBase::initializeAudioInputPart(std::uint16_t index) {
    auto& block = getMltModel()->audioInputParts.getElement(index)->param8;
    block.initialize(true);
    // Written after the reset, which would otherwise decide the switch outside multi mode too.
    if (!isStateMulti()) block.write(AudioInputPartParam8::InsertionSwitch, 1, true);
    if (index == 0) getMltModel()->adInsertion.initialize(true);
}

std::uint32_t JobMixInit::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    const bool all = arg->read<std::uint8_t>() != 0;
    Selection selection;
    selection.gm = arg->read<std::uint8_t>() != 0;
    selection.common = arg->read<std::uint8_t>() != 0;
    selection.parts = arg->read<std::uint16_t>();
    selection.audioInputParts = arg->read<std::uint8_t>();
    const auto result = initializeEditedMulti(selection, all);
    if (result != JOB::Result_Success) return result;
    // Only a full GM reset removes the mixing voices of the current multi; a partial or plain one
    // leaves them. It comes after the result check, so a refused reset removes nothing.
    if (all && selection.gm)
        m_tools->removeMixingVoice(ContSrv::ContType_Multi,
                                   getAddModel()->multi.param8.value(ADD::MultiParam8::CurrentNumber),
                                   ContSrv::ContentNumber_All);
    m_tools->sendSysExGeneralOperateChangeMulti();
    return result;
}

std::uint32_t JobPerformanceInit::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    if (!isStatePerformance()) return JOB::Result_CurrentStateError;
    const bool all = arg->read<std::uint8_t>() != 0;
    Selection selection;
    selection.common = arg->read<std::uint8_t>() != 0;
    // One byte for each part is gathered into the mask: flags 1, 0, 1 for the first three parts
    // set bits 0 and 2, which gives 5.
    for (std::uint16_t part = 0; part < MultiParameterModel::PerformancePartSum; ++part)
        selection.parts |= (arg->read<std::uint8_t>() != 0) << part;
    // A single flag gives 0 or 1, so a selection can reach the first input but not the second.
    selection.audioInputParts = arg->read<std::uint8_t>() != 0;
    return initializeEditedMulti(selection, all);
}

void JobPerformanceInit::initializePartParameters(std::uint16_t part,
                                                  ModelParams<std::uint8_t>& block) const {
    MultiInitBase::initializePartParameters(part, block);
    // Follows the base reset, which would overwrite it. Only the first part is left switched on.
    block.write(MultiPartParam8::PartSwitch, part == 0, true);
}

} // namespace CMA
