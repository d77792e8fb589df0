/*
 * Moves whole multis and performances between the store, the live models and EditedMulti
 * snapshots. A load reads stored content into the live models, or initializes them where that
 * fails, and then gives each part its voice. Around a load that isn't a whole performance,
 * switches go off before and the part switches are passed as 0 after, until the voices arrive.
 * Snapshots hold the serialized program and the voices of edited parts only, so a recall takes the
 * other voices from the store. Scopes for action status and group id mark the writes that belong
 * to a load.
 */
#include "cma/jobs/multirecallbase.h"

#include "cma/assistant/actionstatemanagementtool.h"
#include "cma/assistant/groupidmanagementtool.h"
#include "cma/jobs/argumentmemory.h"
#include "cma/jobs/modelfreeze.h"
#include "cma/jobs/multiinit.h"
#include "cma/jobs/storedcontent.h"
#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"

namespace CMA {

namespace {

using EditState = AdditionalParameterModel::EditStateParam8;

constexpr std::uint16_t PartSum = AdditionalParameterModel::PartSum;

} // namespace

// Consumes three bytes in the order MSB, LSB, program, so a caller reads what precedes them before
// and what follows them after this call.
ProgramSelection readSelection(EvtSrv::MemoryHolder& arg) {
    const auto msb = arg.read<std::uint8_t>();
    const auto lsb = arg.read<std::uint8_t>();
    return {msb, lsb, arg.read<std::uint8_t>()};
}

std::uint16_t MultiRecallBase::currentPartSum() const {
    return isStatePerformance() ? MultiParameterModel::PerformancePartSum : PartSum;
}

// The number comes from CurrentNumber. To be read back here, a selection has to be written with
// that element in selectPerformance().
ProgramSelection MultiRecallBase::selectedPerformance() const {
    auto& block = getAddModel()->performance.param8;
    return {block.value(ProgramSelector::Msb), block.value(ProgramSelector::Lsb),
            block.value(ProgramSelector::CurrentNumber)};
}

// The bank is written first, so the block already holds the whole bank when the number arrives.
void MultiRecallBase::selectPerformance(const ProgramSelection& selection, ProgramSelector::Element number) {
    auto& block = getAddModel()->performance.param8;
    block.write(ProgramSelector::Msb, selection.msb, true);
    block.write(ProgramSelector::Lsb, selection.lsb, true);
    block.write(number, selection.program, true);
}

std::uint32_t MultiRecallBase::contentNumberOf(const ProgramSelection& performance) {
    return JobTools::getPerfContentNumber(performance.msb, performance.lsb, performance.program);
}

void MultiRecallBase::reflectPerformance(const ProgramSelection& performance) {
    reflectMultiContents(ContSrv::ContType_Performance, contentNumberOf(performance), false);
}

// A whole performance needs nothing switched off around it.
void MultiRecallBase::reflectMultiContents(ContSrv::_ContType type, std::uint32_t number, bool withRecall) {
    // Lasts to the end of the method, because the voices at the bottom have to reach frozen models
    // as well as the program.
    const ThawScope thaw(*m_tools);
    if (type == ContSrv::ContType_Performance) {
        // withRecall has no effect on this path: no edited program is kept, and mute and solo stay
        // as they are.
        loadMultiContents(type, number);
    } else {
        preReflectMulti(withRecall);
        loadMultiContents(type, number);
        postReflectMulti();
    }
    // Where the marks are kept, the program still counts as edited after the load.
    if (!keepsEditMarks()) m_tools->clearEditFlagToMulti();
    // Runs over PartSum parts for a performance too, although it has fewer. For a multi this is
    // also what ends the silence that postReflectMulti() began.
    for (std::uint16_t part = 0; part < PartSum; ++part) reflectPartVoice(part);
}

void MultiRecallBase::reflectMultiCommonBlock(ContSrv::_ContType type, std::uint32_t number,
                                              bool withRecall) {
    // Performances take the switching steps here too, unlike in reflectMultiContents(). The parts
    // stay silent until reflectPartVoice() has run for each of them.
    const ThawScope thaw(*m_tools);
    preReflectMulti(withRecall);
    loadMultiContents(type, number);
    postReflectMulti();
    if (!isStateCompare()) m_tools->clearEditFlagToMulti();
}

// Finds the voice through the bank and number that the part holds in the live models, so the
// program has to be loaded first. The switch is sent again last, when the voice is in place.
void MultiRecallBase::reflectPartVoice(std::uint16_t part) {
    const ActionStatusScope reflecting(m_tools->getActionStateTool(), ActionStatus_ReflectMulti);
    reflectVoiceContents(getCurrentVoiceContentNumber(part), part, true);
    getMltModel()->parts.getElement(part)->param8.resend(MultiPartParam8::PartSwitch);
}

// Reports no failure: a number without content and content that can't be deserialized both end in
// the initial program. Callers therefore can't tell a stored program from an initial one.
void MultiRecallBase::loadMultiContents(ContSrv::_ContType type, std::uint32_t number) {
    const ActionStatusScope reflecting(m_tools->getActionStateTool(), ActionStatus_ReflectMulti);
    ContSrv::Data content;
    std::uint32_t partSum;
    if (readContent(*m_tools, type, number, content) &&
        m_tools->deserializeMultiDataToTemporaryModel(m_tools->getCoreModel(), &content, partSum) ==
            JOB::Result_Success)
        return;
    // Only the fallback needs this scope here, as a successful load has already returned. Each
    // type except Performance, such as the mixing of a preset song, falls back to the initial
    // multi.
    const GroupIdScope scope(m_tools->getGroupIdTool(), GroupId_Mirror);
    if (type == ContSrv::ContType_Performance)
        JobPerformanceInit(m_tools, getEventType()).initializeAll();
    else
        JobMixInit(m_tools, getEventType()).initializeAll();
}

void MultiRecallBase::preReflectMulti(bool withRecall) {
    {
        // The edited program is kept before the switches go off, or the copy would have them off
        // too. The block ends the scope before the writes to mute, solo and the selected part.
        const GroupIdScope scope(m_tools->getGroupIdTool(), GroupId_Mirror);
        if (withRecall) keepEditedMulti();
        m_tools->turnoffAllInsertionSwitch();
        m_tools->turnoffAllArpeggioSwitch();
    }
    if (!withRecall) return;
    m_tools->turnoffMultiMuteSoloSwitch();
    if (isStateMulti() && !isStateCompare())
        getAddModel()->common.param8.write(ADD::CommonParam8::CurrentSelectPart, 0);
}

void MultiRecallBase::keepEditedMulti() {
    const auto editState = getAddModel()->common.param8.value(EditState::ModeEditCompare);
    // Comparing, master mode and an unedited program leave nothing to keep. Otherwise the recall
    // job of the current mode gets Kind_Begin and takes the copy.
    if (isStateCompare() || isStateMaster() || editState != EditState::Edited) return;
    JOB::ArgumentMemory arg(JOB::Kind_Begin);
    if (isStateMulti()) execSubEvent(EvtTyp_JobMixRecall, &arg, nullptr);
    if (isStatePerformance()) execSubEvent(EvtTyp_JobPerfRecall, &arg, nullptr);
}

// The tone generator keeps the parts silent until each has its voice.
void MultiRecallBase::postReflectMulti() {
    const GroupIdScope scope(m_tools->getGroupIdTool(), GroupId_Mirror);
    for (std::uint16_t part = 0; part < PartSum; ++part)
        getMltModel()->parts.getElement(part)->param8.pass(MultiPartParam8::PartSwitch, 0);
}

void MultiRecallBase::escapeEditedMulti(EditedMulti& edited, bool withVoices) {
    auto& additional = *getAddModel();
    const auto partSum = currentPartSum();
    // Clears a snapshot that is used again, so that voices of an earlier program don't stay in the
    // map.
    edited = {};
    edited.editState = additional.common.param8.value(EditState::ModeEditCompare);
    m_tools->serializeMultiDataFromTemporaryModel(m_tools->getCoreModel(), &edited.program, partSum);
    for (std::uint16_t part = 0; withVoices && part < partSum; ++part) {
        auto& state = additional.parts.getElement(part)->param8;
        // If only part 2 is edited, the map gets the single key 2, and the recall loads the other
        // parts by their selected numbers.
        if (state.value(EditState::ModeEditCompare) == EditState::Edited)
            escapeVoiceData(&edited.voices[part], part);
    }
}

std::uint32_t MultiRecallBase::recallEditedMulti(const EditedMulti& edited) {
    if (edited.isEmpty()) return JOB::Result_DoNothing;
    const ActionStatusScope reflecting(m_tools->getActionStateTool(), ActionStatus_ReflectMulti);
    const GroupIdScope scope(m_tools->getGroupIdTool(), GroupId_Mirror);
    ContSrv::Data program = edited.program;
    std::uint32_t partSum;
    m_tools->deserializeMultiDataToTemporaryModel(m_tools->getCoreModel(), &program, partSum);
    for (std::uint16_t part = 0; part < partSum; ++part) {
        const auto voice = edited.voices.find(part);
        if (voice == edited.voices.end()) {
            // The number is looked up in the program that was just deserialized, so the program
            // has to come before the voices.
            reflectVoiceContents(getCurrentVoiceContentNumber(part), part, false);
            continue;
        }
        ContSrv::Data data = voice->second;
        recallVoiceData(&data, part);
        reflectWaveformFiles(part);
        // The voice came from the snapshot and not from the store, so the part has to count as
        // edited again.
        m_tools->setEditFlagToVoice(part);
    }
    return JOB::Result_Success;
}

std::uint32_t MultiRecallBase::recallEditedMultiAndState(const EditedMulti& edited) {
    const auto result = recallEditedMulti(edited);
    // With an empty snapshot the result is Result_DoNothing, and the present mark stays.
    if (result == JOB::Result_Success)
        getAddModel()->common.param8.write(EditState::ModeEditCompare, edited.editState);
    return result;
}

} // namespace CMA
