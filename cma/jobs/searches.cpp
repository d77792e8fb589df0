#include "cma/jobs/searches.h"

#include "cma/jobs/modelfreeze.h"
#include "cma/jobs/switchedoff.h"
#include "cma/jobtools/contentrecords.h"
#include "cma/updaters/sendmessagetools.h"

#include <utility>

namespace CMA {

namespace {

using EditState = AdditionalParameterModel::EditStateParam8;

ProgramSelection selectionOfVoiceMode(ModelParams<std::uint8_t>& block) {
    return {block.value(ProgramSelector::Msb), block.value(ProgramSelector::Lsb),
            block.value(ProgramSelector::CurrentNumber)};
}

} // namespace

std::uint32_t VoiceSearch::begin(std::uint16_t part, bool keepEdited) {
    if (isMultiFrozen(m_tools)) return JOB::Result_EditCompareModeError;
    auto& additional = *m_tools.getAdditionalModel();
    Before before{};
    if (keepEdited &&
        additional.parts.getElement(part)->param8.value(EditState::ModeEditCompare) == EditState::Edited)
        before.editedVoice = keepVoice(m_tools, part);
    before.voiceType = m_tools.getVoiceModel(part)->getVoiceType();
    before.partValues = valuesOf(m_tools.getMultiModel()->parts.getElement(part)->param8);
    before.selection = m_recall ? selectionOfVoiceMode(additional.voice.param8) : currentVoice(m_tools, part);
    before.editState = additional.common.param8.value(EditState::ModeEditCompare);
    Content::write(before.arpeggio, *m_tools.getCoreModel(), Content::arpeggioPart, {part});
    m_before[part] = std::move(before);
    if (m_recall) m_recall->enable(false);
    return JOB::Result_Success;
}

std::uint32_t VoiceSearch::tryVoice(std::uint16_t part, const ProgramSelection& voice) {
    if (isMultiFrozen(m_tools)) return JOB::Result_EditCompareModeError;
    {
        const SwitchedOff silent(*m_tools.getCoreModel(), &CoreModel::enableProgramChange);
        const GroupIdScope scope(m_tools.getGroupIdTool(), GroupId_Answer);
        select(part, voice);
    }
    m_tools.setMultiEdited(true);
    loadVoice(m_tools, part, contentNumberOf(voice), LoadFor::Selection);
    return JOB::Result_Success;
}

std::uint32_t VoiceSearch::end(std::uint16_t part, bool goBack, bool withEdited) {
    if (auto found = m_before.extract(part)) {
        auto& before = found.mapped();
        const bool isEditedKept = before.editedVoice.getSize() > 0;
        if (goBack) {
            const bool isEditedWanted = withEdited && isEditedKept;
            restoreSelection(part, before, !isEditedWanted);
            if (isEditedWanted) {
                restoreVoice(m_tools, part, before.editedVoice);
                m_tools.setVoiceEdited(part, true);
            }
            const GroupIdScope scope(m_tools.getGroupIdTool(), GroupId_Answer);
            writeValues(m_tools.getMultiModel()->parts.getElement(part)->param8, before.partValues);
        } else if (isEditedKept && m_recall) {
            m_recall->keep(before.editedVoice, before.voiceType);
        }
    }
    if (m_recall) m_recall->enable(true);
    return JOB::Result_Success;
}

ModelParams<std::uint8_t>& VoiceSearch::selectionOf(std::uint16_t part) {
    return m_recall ? m_tools.getAdditionalModel()->voice.param8
                    : m_tools.getMultiModel()->parts.getElement(part)->voice;
}

// The instrument gets all of it, as it takes the bank only with a program.
void VoiceSearch::select(std::uint16_t part, const ProgramSelection& voice) {
    auto& selection = selectionOf(part);
    selection.writeAnyway(ProgramSelector::Msb, voice.msb);
    selection.writeAnyway(ProgramSelector::Lsb, voice.lsb);
    selection.writeAnyway(ProgramSelector::ProgramNumber, voice.program);
}

// With `load`, the stored voice comes with its selection.
void VoiceSearch::restoreSelection(std::uint16_t part, Before& before, bool load) {
    const GroupIdScope scope(m_tools.getGroupIdTool(), GroupId_Answer);
    auto& models = *m_tools.getCoreModel();
    models.enableProgramChange(load);
    select(part, before.selection);
    if (!load && m_recall) m_tools.sendSysExGeneralOperateChangeVoice();
    if (!load && !m_recall && m_tools.isStateMulti())
        m_tools.getSendMessageTools()->sendSysExGeneralOperateCopyMixVoice(static_cast<std::uint8_t>(part));
    models.enableProgramChange(true);
    if (m_recall) return;
    before.arpeggio.rewind();
    Content::readNode(before.arpeggio, *m_tools.getArpeggioModel()->parts.getElement(part), false);
    m_tools.getAdditionalModel()->common.param8.write(EditState::ModeEditCompare, before.editState);
}

std::uint32_t PerformanceSearch::begin(bool keepEdited) {
    if (isMultiFrozen(m_tools)) return JOB::Result_EditCompareModeError;
    m_isOn = true;
    const auto editState = m_tools.getAdditionalModel()->common.param8.value(EditState::ModeEditCompare);
    m_edited = keepEdited && editState == EditState::Edited ? keepMulti(m_tools, true) : EditedMulti{};
    m_selected = selectedPerformance(m_tools);
    m_recall.enable(false);
    return JOB::Result_Success;
}

std::uint32_t PerformanceSearch::end(bool goBack, bool withEdited) {
    m_isOn = false;
    const auto edited = std::exchange(m_edited, {});
    if (!goBack) {
        if (!edited.isEmpty()) m_recall.keep(edited);
    } else if (m_tools.isStatePerformance() && withEdited && !edited.isEmpty()) {
        selectPerformance(m_tools, m_selected, ProgramSelector::CurrentNumber);
        restoreMultiAndState(m_tools, edited);
    } else if (m_tools.isStatePerformance()) {
        selectPerformance(m_tools, m_selected, ProgramSelector::ProgramNumber);
        loadPerformance(m_tools, m_selected);
    }
    m_recall.enable(true);
    return JOB::Result_Success;
}

std::uint32_t PerformanceVoiceSearch::begin(const BeginPerfVoiceSearch& request) {
    if (!m_tools.isStatePerformance()) return JOB::Result_CurrentStateError;
    if (isMultiFrozen(m_tools)) return JOB::Result_EditCompareModeError;
    if (request.targetPart >= AdditionalParameterModel::PartSum ||
        request.creation > PerformanceCreator::Kind_Drum)
        return JOB::Result_ArgumentError;
    m_part = request.userPart;
    m_isCreating = request.creation != PerformanceCreator::Kind_None;
    if (!m_isCreating) return m_search.begin(m_part, request.keepEdited);
    m_creator.begin(static_cast<PerformanceCreator::Kind>(request.creation), request.origin,
                    static_cast<std::uint8_t>(m_part), request.targetPart, request.keepEdited);
    return JOB::Result_Success;
}

std::uint32_t PerformanceVoiceSearch::tryVoice(const ReflectFoundPerfVoice& request) {
    if (isMultiFrozen(m_tools)) return JOB::Result_EditCompareModeError;
    const ProgramSelection voice{request.msb, request.lsb, request.program};
    if (m_isCreating) return m_creator.tryVoice(voice, request.splitPoint, request.splitSide);
    const GroupIdScope scope(m_tools.getGroupIdTool(), GroupId_Silent);
    const auto result = selectVoice(m_tools, m_part, voice, false);
    if (result == JOB::Result_Success) loadCurrentVoice(m_tools, m_part, LoadFor::Selection);
    return result;
}

std::uint32_t PerformanceVoiceSearch::end(bool goBack, bool withEdited) {
    m_creator.stopSplit();
    if (!m_tools.isStatePerformance()) return JOB::Result_CurrentStateError;
    if (std::exchange(m_isCreating, false)) return m_creator.end(goBack, withEdited);
    return m_search.end(m_part, goBack, withEdited);
}

} // namespace CMA
