/*
 * Swaps the voice of a part for others and later brings the earlier one back. The edited voice is
 * serialised into a recall buffer, other voices are loaded, and at the end the buffer is loaded
 * again. Loading a voice also changes parameters of the part, so these are remembered separately
 * and written back after the voice. A filled buffer together with disabled model updates marks a
 * running comparison, and updates are enabled again before a voice is brought back. The category
 * search also saves the voice selection, and can hand an edited voice to JobVoiceRecall, which
 * keeps it for repeated recalls.
 */
#include "cma/jobs/voicecomparisons.h"

#include "cma/assistant/groupidmanagementtool.h"
#include "cma/jobs/modelfreeze.h"
#include "cma/jobs/switchscope.h"
#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"

namespace CMA {

namespace {

using EditState = AdditionalParameterModel::EditStateParam8;

// Takes a snapshot keyed by element index, from 0 to getElementSum() - 1.
PartValues valuesOf(ModelParams<std::uint8_t>& block) {
    PartValues values;
    for (std::uint16_t i = 0; i < block.getElementSum(); ++i) values[i] = block.value(i);
    return values;
}

// Writes just the elements in the map. A partial map, such as the changed values of a part, leaves
// the others alone.
void writeValues(ModelParams<std::uint8_t>& block, const PartValues& values) {
    for (const auto& [element, value] : values) block.write(element, value);
}

} // namespace

// Whoever changed the part's edit state freezes the models behind this. The state stays as it is, though the
// voice that is loaded isn't edited: a comparison can only lead back to the edited voice.
std::uint32_t VoiceRecallCompare::beginComparison(EvtSrv::MemoryHolder& arg) {
    const auto part = arg.read<std::uint16_t>();
    // A second start must not serialise again: the part now plays the compared voice, which would
    // replace the edited one in the buffer.
    if (isComparing(part)) return JOB::Result_Success;
    escapeEditedVoice(part);
    const auto result = reflectComparedVoice(getCurrentVoiceContentNumber(part), part);
    enableVoiceUpdates(*m_tools, part, true);
    return result;
}

std::uint32_t VoiceRecallCompare::endComparison(EvtSrv::MemoryHolder& arg) {
    const auto part = arg.read<std::uint16_t>();
    // Updates come back on before the recall, because the models have to accept the edited voice.
    enableVoiceUpdates(*m_tools, part, true);
    auto& buffer = getRecallBuffer(part);
    // With an empty buffer there is nothing to bring back, and the call still succeeds.
    if (buffer.getSize() > 0) recallEditedVoice(buffer, part);
    releaseRecallBuffer(part);
    return JOB::Result_Success;
}

bool VoiceRecallCompare::isComparing(std::uint16_t part) {
    // Both conditions are needed. A filled buffer with updates enabled means that a voice is kept
    // but the part isn't frozen on another one.
    return getRecallBuffer(part).getSize() > 0 && !getVceModel(part)->common.param8.isUpdateEnabled();
}

// The key is the part for comparisons and the voice type for JobVoiceRecall. Asking for an unknown
// key creates an empty buffer. Each call rewinds, so code that reads on after the voice data must
// hold on to the reference instead of calling this again.
ContSrv::Data& VoiceRecallCompare::getRecallBuffer(std::uint16_t key) {
    auto& buffer = m_recallBuffers[key];
    buffer.rewind();
    return buffer;
}

std::uint32_t VoiceRecallCompare::reflectComparedVoice(std::uint32_t contentNumber, std::uint16_t part) {
    std::uint32_t result = JOB::Result_Void;
    loadVoice(part, [&] { result = reflectVoiceContents(contentNumber, part, true); });
    return result;
}

void VoiceRecallCompare::recallVoiceFromBuffer(ContSrv::Data& buffer, std::uint16_t part) {
    const SwitchScope reflecting(*m_tools, &JobTools::changeStatusReflectVoiceExecut, true);
    const GroupIdScope scope(m_tools->getGroupIdTool(), GroupId_Mirror);
    recallVoiceData(&buffer, part);
    // The waveform files follow the voice, so they are reflected once its data is in the models.
    reflectWaveformFiles(part);
}

ContSrv::Data& VoiceRecallCompare::escapeEditedVoice(std::uint16_t part) {
    auto& buffer = getRecallBuffer(part);
    escapeVoiceData(&buffer, part);
    // Values left from an earlier comparison would win over new ones, since loadVoice doesn't
    // overwrite existing entries.
    m_changedPartValues.erase(part);
    return buffer;
}

void VoiceRecallCompare::recallEditedVoice(ContSrv::Data& buffer, std::uint16_t part) {
    // The recall goes through loadVoice too, so part parameters that only this load changes are
    // also recorded and put back below.
    loadVoice(part, [&] { recallVoiceFromBuffer(buffer, part); });
    const GroupIdScope scope(m_tools->getGroupIdTool(), GroupId_Mirror);
    writeValues(getMltModel()->parts.getElement(part)->param8, m_changedPartValues[part]);
    m_changedPartValues.erase(part);
}

// Compares the part's parameters before and after the load and records the old value of those that
// differ. try_emplace keeps the first record: if an element goes from 64 to 70 with one voice and
// to 80 with the next, 64 stays recorded and is what comes back.
template <typename Load>
void VoiceRecallCompare::loadVoice(std::uint16_t part, Load load) {
    auto& block = getMltModel()->parts.getElement(part)->param8;
    const auto before = valuesOf(block);
    load();
    for (const auto& [element, value] : before)
        if (block.value(element) != value) m_changedPartValues[part].try_emplace(element, value);
}

std::uint32_t VoiceTryComparison::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    // The reads consume the argument in sequence, three bytes and then the 16-bit part, so the
    // sender has to write them in this order.
    const auto msb = arg->read<std::uint8_t>();
    const auto lsb = arg->read<std::uint8_t>();
    const auto program = arg->read<std::uint8_t>();
    const auto part = arg->read<std::uint16_t>();
    // The part is frozen between candidates. It is opened for this load and frozen again
    // afterwards, even if the load reports an error.
    enableVoiceUpdates(*m_tools, part, true);
    const auto result = reflectComparedVoice(JobTools::getVoiceContentNumber(msb, lsb, program), part);
    enableVoiceUpdates(*m_tools, part, false);
    return result;
}

std::uint32_t VoiceTryComparison::beginComparison(EvtSrv::MemoryHolder& arg) {
    const auto part = arg.read<std::uint16_t>();
    if (isComparing(part)) return JOB::Result_Success;
    auto& buffer = escapeEditedVoice(part);
    // The edit state is appended behind the voice data, as 32 bits. endComparison reads it back
    // from the same place.
    buffer.write(
        std::uint32_t{getAddModel()->parts.getElement(part)->param8.value(EditState::ModeEditCompare)});
    // No other voice is loaded yet: the part is just frozen, and execEvent brings the candidates.
    enableVoiceUpdates(*m_tools, part, false);
    m_tools->setCompareStateFlag(true);
    return JOB::Result_Success;
}

std::uint32_t VoiceTryComparison::endComparison(EvtSrv::MemoryHolder& arg) {
    const auto part = arg.read<std::uint16_t>();
    enableVoiceUpdates(*m_tools, part, true);
    auto& buffer = getRecallBuffer(part);
    if (buffer.getSize() > 0) {
        recallEditedVoice(buffer, part);
        std::uint32_t editState = EditState::Unedited;
        // The recall has consumed the voice data, so the buffer now stands at the appended edit
        // state. It is written after the load, which therefore can't change it.
        buffer.read(&editState);
        getAddModel()->parts.getElement(part)->param8.write(EditState::ModeEditCompare,
                                                            static_cast<std::uint8_t>(editState));
    }
    releaseRecallBuffer(part);
    m_tools->setCompareStateFlag(false);
    return JOB::Result_Success;
}

std::uint32_t VoiceTryComparisonOfCtgrySrch::beginComparison(EvtSrv::MemoryHolder& arg) {
    const auto part = arg.read<std::uint16_t>();
    beginSearch(part, arg.read<std::uint8_t>() != 0);
    return JOB::Result_Success;
}

void VoiceTryComparisonOfCtgrySrch::beginSearch(std::uint16_t part, bool keepEdited) {
    auto& state = getAddModel()->parts.getElement(part)->param8;
    if (keepEdited) {
        // An unedited voice needs no copy, as its selection is enough to load it again. The empty
        // buffer later tells endSearch that nothing was edited.
        if (state.value(EditState::ModeEditCompare) == EditState::Edited)
            escapeVoiceData(&getRecallBuffer(part), part);
        m_savedVoiceType = getVceModel(part)->getVoiceType();
    }
    // The whole block is saved here, not just what changes, because the candidates aren't loaded
    // through loadVoice.
    m_savedPartValues = valuesOf(getMltModel()->parts.getElement(part)->param8);
    saveVoiceSelect(part);
    setRecallEnabled(false);
}

std::uint32_t VoiceTryComparisonOfCtgrySrch::endComparison(EvtSrv::MemoryHolder& arg) {
    const auto part = arg.read<std::uint16_t>();
    const bool goBack = arg.read<std::uint8_t>() != 0;
    endSearch(part, goBack, arg.read<std::uint8_t>() != 0);
    return JOB::Result_Success;
}

// Going back with the edited voice restores the selection without loading its stored voice, then
// recalls the buffer. Going back otherwise loads the stored voice through the selection. Staying
// with the found voice passes a kept edited voice on to the edit recall, and does nothing more to
// the voice if none was kept.
void VoiceTryComparisonOfCtgrySrch::endSearch(std::uint16_t part, bool goBack, bool withEdited) {
    auto& buffer = getRecallBuffer(part);
    const bool isEditedKept = buffer.getSize() > 0;
    if (goBack && withEdited && isEditedKept) {
        restoreVoiceSelect(part, false);
        recallVoiceFromBuffer(buffer, part);
        m_tools->setEditFlagToVoice(part);
    } else if (goBack) {
        restoreVoiceSelect(part, true);
    } else if (isEditedKept) {
        copyToRecallBuffer(buffer, part);
    }
    // This comes after the voice is back, since loading it changes these parameters again.
    if (goBack) {
        const GroupIdScope scope(m_tools->getGroupIdTool(), GroupId_Answer);
        writeValues(getMltModel()->parts.getElement(part)->param8, m_savedPartValues);
    }
    setRecallEnabled(true);
    releaseRecallBuffer(part);
}

// The selection lies in one block for the voice, not in one for each part, so the part is not used
// here.
void VoiceTryComparisonOfCtgrySrch::saveVoiceSelect(std::uint16_t) {
    auto& selection = getAddModel()->voice.param8;
    m_savedSelect = {selection.value(ProgramSelector::Msb), selection.value(ProgramSelector::Lsb),
                     selection.value(ProgramSelector::CurrentNumber)};
}

void VoiceTryComparisonOfCtgrySrch::restoreVoiceSelect(std::uint16_t part, bool keepProgramChange) {
    m_tools->enableProgramChangeFromParamUpdate(part, keepProgramChange);
    {
        const GroupIdScope scope(m_tools->getGroupIdTool(), GroupId_Answer);
        auto& selection = getAddModel()->voice.param8;
        // Bank before program is the MIDI order, in which a bank select takes effect with the
        // program change that follows.
        selection.write(ProgramSelector::Msb, m_savedSelect.msb, true);
        selection.write(ProgramSelector::Lsb, m_savedSelect.lsb, true);
        selection.write(ProgramSelector::ProgramNumber, m_savedSelect.program, true);
        // Without a program change the instrument is told of the voice by this message instead.
        if (!keepProgramChange) m_tools->sendSysExGeneralOperateChangeVoice();
    }
    // Program changes are enabled again whichever way the selection was restored.
    m_tools->enableProgramChangeFromParamUpdate(part, true);
}

void VoiceTryComparisonOfCtgrySrch::setRecallEnabled(bool enable) {
    JOB::ArgumentMemory arg;
    arg.write<std::uint8_t>(enable);
    // JobVoiceRecall::execEvent reads this byte. It refuses outside voice mode, and the search
    // goes on regardless of the result.
    execSubEvent(EvtTyp_JobVoiceRecall, &arg, nullptr);
}

void VoiceTryComparisonOfCtgrySrch::copyToRecallBuffer(const ContSrv::Data& buffer, std::uint16_t) {
    // The type saved at the start is used, because the model may by now hold a found voice of
    // another type. Without a receiver, nothing is kept.
    if (auto* recall = static_cast<JobVoiceRecall*>(getSubReceiver(EvtTyp_JobVoiceRecall)))
        recall->keep(buffer, m_savedVoiceType);
}

std::uint32_t JobVoiceRecall::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    if (!isStateVoice()) return JOB::Result_CurrentStateError;
    m_isEnabled = arg->read<std::uint8_t>() != 0;
    return JOB::Result_Success;
}

// Doesn't depend on m_isEnabled: the search passes its voice on while the recall is still
// disabled.
void JobVoiceRecall::keep(const ContSrv::Data& voice, std::uint8_t voiceType) {
    auto& buffer = getRecallBuffer(voiceType);
    // Clearing first keeps the tail of a longer, older voice from remaining behind a shorter one.
    buffer.clear();
    buffer.write(voice.getData(), voice.getSize());
}

std::uint32_t JobVoiceRecall::beginComparison(EvtSrv::MemoryHolder&) {
    if (!m_isEnabled) return JOB::Result_CurrentStateError;
    // Voice mode uses part 0, and the buffer is chosen by voice type, so voices of different types
    // don't replace each other.
    escapeVoiceData(&getRecallBuffer(getVceModel(0)->getVoiceType()), 0);
    return JOB::Result_Success;
}

std::uint32_t JobVoiceRecall::endComparison(EvtSrv::MemoryHolder&) {
    if (!m_isEnabled) return JOB::Result_CurrentStateError;
    if (isMultiFrozen(*m_tools)) return JOB::Result_EditCompareModeError;
    // The type of the present voice selects the buffer, so what comes back is the last voice kept
    // for that same type. The buffer isn't released afterwards, which allows another recall.
    auto& buffer = getRecallBuffer(getVceModel(0)->getVoiceType());
    if (buffer.getSize() == 0) return JOB::Result_Success;
    recallVoiceFromBuffer(buffer, 0);
    m_tools->setEditFlagToVoice(0);
    // recallVoiceFromBuffer changes the models without telling the instrument, so the message is
    // sent here.
    m_tools->sendSysExGeneralOperateChangeVoice();
    return JOB::Result_Success;
}

} // namespace CMA
