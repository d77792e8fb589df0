/*
 * Keeps the last edited voice, multi or performance and writes it back into the live models on
 * request. keepIfEdited is for the moment before a load replaces the program; keep and recall
 * answer an error while recalls are disabled. A recall leaves the kept data in place, so it can be
 * repeated.
 */
#include "cma/jobs/editrecalls.h"

#include "cma/jobs/modelfreeze.h"
#include "cma/models/coremodel.h"
#include "cma/models/groupidmanagementtool.h"

namespace CMA {

namespace {

using EditState = AdditionalParameterModel::EditStateParam8;

// Comparing is a different value, so a program under comparison doesn't count as edited here.
bool isEdited(EditState& state) {
    return state.value(EditState::ModeEditCompare) == EditState::Edited;
}

} // namespace

std::uint32_t VoiceRecall::enable(bool on) {
    if (!m_tools.isStateVoice()) return JOB::Result_CurrentStateError;
    m_isEnabled = on;
    return JOB::Result_Success;
}

std::uint32_t VoiceRecall::keep() {
    if (!m_isEnabled) return JOB::Result_CurrentStateError;
    keep(keepVoice(m_tools, 0), m_tools.getVoiceModel(0)->getVoiceType());
    return JOB::Result_Success;
}

void VoiceRecall::keepIfEdited() {
    if (!m_tools.isStateVoice() || m_tools.isStateMaster() ||
        !isEdited(m_tools.getAdditionalModel()->parts.getElement(0)->param8))
        return;
    const GroupIdScope scope(m_tools.getGroupIdTool(), GroupId_Mirror);
    keep();
}

std::uint32_t VoiceRecall::recall() {
    if (!m_isEnabled) return JOB::Result_CurrentStateError;
    if (isMultiFrozen(m_tools)) return JOB::Result_EditCompareModeError;
    // The type of the voice that is live now picks the slot, not the type that was kept last. An
    // empty slot changes nothing and still gives success.
    const auto& voice = m_voices[m_tools.getVoiceModel(0)->getVoiceType()];
    if (voice.getSize() == 0) return JOB::Result_Success;
    restoreVoice(m_tools, 0, voice);
    m_tools.setVoiceEdited(0, true);
    m_tools.sendSysExGeneralOperateChangeVoice();
    return JOB::Result_Success;
}

std::uint32_t MultiRecall::enable(bool on) {
    if (!m_tools.isStateVoice()) return JOB::Result_CurrentStateError;
    m_isEnabled = on;
    return JOB::Result_Success;
}

std::uint32_t MultiRecall::keep() {
    if (!m_isEnabled) return JOB::Result_CurrentStateError;
    m_edited = keepMulti(m_tools, false);
    return JOB::Result_Success;
}

void MultiRecall::keepIfEdited() {
    if (m_tools.currentState() != m_mode || m_tools.isComparing() || m_tools.isStateMaster() ||
        !isEdited(m_tools.getAdditionalModel()->common.param8))
        return;
    const GroupIdScope scope(m_tools.getGroupIdTool(), GroupId_Mirror);
    keep();
}

std::uint32_t MultiRecall::recall() {
    if (!m_isEnabled) return JOB::Result_CurrentStateError;
    if (isMultiFrozen(m_tools)) return JOB::Result_EditCompareModeError;
    // The edited mark and the message follow only a restore that worked; otherwise the live
    // program stays unmarked.
    if (restoreMulti(m_tools, m_edited) != JOB::Result_Success) return JOB::Result_Success;
    m_tools.setMultiEdited(true);
    m_tools.sendSysExGeneralOperateChangeMulti();
    return JOB::Result_Success;
}

} // namespace CMA
