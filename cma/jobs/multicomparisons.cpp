/*
 * Sets the program being edited aside while stored ones are loaded, and brings it back afterwards.
 * A begin copies the edited data into an EditedMulti before anything is loaded over it, and the
 * end recalls it from there. The comparing and trying jobs also freeze model updates in between,
 * so their end has to thaw them before the recall. The recall jobs keep their copy for later
 * without a freeze, and the category search passes its copy on to the performance recall unless it
 * goes back.
 */
#include "cma/jobs/multicomparisons.h"

#include "cma/jobs/modelfreeze.h"
#include "cma/jobs/switchscope.h"
#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"

#include <utility>

namespace CMA {

// Whoever changed the edit state freezes the models behind this.
template <typename Reflect>
std::uint32_t RecallCompare<Reflect>::beginComparison(EvtSrv::MemoryHolder&) {
    if (isMultiFrozen(*this->m_tools)) return JOB::Result_EditCompareModeError;
    this->escapeEditedMulti(m_edited, true);
    reflectCurrentProgram();
    // Comes last, as the stored program still has to get into the models before their updates
    // stop.
    enableModelUpdates(*this->m_tools, false);
    return JOB::Result_Success;
}

template <typename Reflect>
std::uint32_t RecallCompare<Reflect>::endComparison(EvtSrv::MemoryHolder&) {
    enableModelUpdates(*this->m_tools, true);
    return this->recallEditedMulti(std::exchange(m_edited, {}));
}

template <typename Reflect>
void RecallCompare<Reflect>::reflectCurrentProgram() {
    auto& additional = *this->getAddModel();
    if (this->isStatePerformance()) {
        const auto performance = this->selectedPerformance();
        // A selection outside the performance banks has nothing to load: the models keep the
        // edited data, and the begin still freezes them and succeeds.
        if (!ProgramBanks::ofPerformances().contains({performance.msb, performance.lsb}, performance.program))
            return;
        this->reflectPerformance(performance);
    } else {
        this->reflectMultiContents(ContSrv::ContType_Multi,
                                   additional.multi.param8.value(ADD::MultiParam8::CurrentNumber), false);
    }
}

// The member definitions are in this source file, so any further Reflect type has to be
// instantiated here to link.
template class RecallCompare<MultiReflect>;
template class RecallCompare<PerformanceReflect>;

std::uint32_t JobMixRecall::beginComparison(EvtSrv::MemoryHolder&) {
    escapeEditedMulti(m_edited, false);
    return JOB::Result_Success;
}

std::uint32_t JobMixRecall::endComparison(EvtSrv::MemoryHolder&) {
    if (isMultiFrozen(*m_tools)) return JOB::Result_EditCompareModeError;
    // Handed over without being emptied, so the next recall finds it again. The edit flag and the
    // message follow only a recall that succeeded.
    if (recallEditedMulti(m_edited) != JOB::Result_Success) return JOB::Result_Success;
    m_tools->setEditFlagToMulti();
    m_tools->sendSysExGeneralOperateChangeMulti();
    return JOB::Result_Success;
}

std::uint32_t JobPerformanceRecall::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    if (!isStateVoice()) return JOB::Result_CurrentStateError;
    m_isEnabled = arg->read<std::uint8_t>() != 0;
    return JOB::Result_Success;
}

std::uint32_t JobPerformanceRecall::beginComparison(EvtSrv::MemoryHolder& arg) {
    return m_isEnabled ? JobMixRecall::beginComparison(arg) : JOB::Result_CurrentStateError;
}

std::uint32_t JobPerformanceRecall::endComparison(EvtSrv::MemoryHolder& arg) {
    return m_isEnabled ? JobMixRecall::endComparison(arg) : JOB::Result_CurrentStateError;
}

std::uint32_t TryComparison::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    // The begin doesn't read arg, so select() still finds its first byte there. Its result is
    // dropped: after a refusal m_hasBegun stays false, and select() names the program without
    // loading it.
    if (storedValue<std::uint8_t>(node().tryComparison, 0) == 1) beginComparison(*arg);
    const SwitchScope correct(*m_tools, &JobTools::enableCurrentNumberParamCorrect, false);
    // Lifts the freeze for this one selection. It has to follow the begin, which tests for a
    // freeze and sets its own.
    const ThawScope thaw(*m_tools);
    select(*arg, m_hasBegun);
    return JOB::Result_Success;
}

std::uint32_t TryComparison::beginComparison(EvtSrv::MemoryHolder&) {
    // Tested before the freeze, since the job's own freeze would otherwise make a repeated begin
    // fail.
    if (m_hasBegun) return JOB::Result_Success;
    if (isMultiFrozen(*m_tools)) return JOB::Result_EditCompareModeError;
    m_hasBegun = true;
    // In another mode nothing is set aside, and the empty m_edited then tells the end to leave the
    // selection alone.
    if (isOwnState()) escapeEditedMulti(m_edited, true);
    rememberSelection();
    enableModelUpdates(*m_tools, false);
    m_tools->setCompareStateFlag(true);
    return JOB::Result_Success;
}

std::uint32_t TryComparison::endComparison(EvtSrv::MemoryHolder&) {
    if (!std::exchange(m_hasBegun, false)) return JOB::Result_Success;
    enableModelUpdates(*m_tools, true);
    if (!m_edited.isEmpty()) restoreSelection();
    recallEditedMultiAndState(std::exchange(m_edited, {}));
    m_tools->setCompareStateFlag(false);
    return JOB::Result_Success;
}

void MultiTryComparison::select(EvtSrv::MemoryHolder& arg, bool load) {
    const auto number = arg.read<std::uint8_t>();
    getAddModel()->multi.param8.write(ADD::MultiParam8::ProgramNumber, number, true);
    if (!load) return;
    m_tools->setCurrentMultiNumber(number); // it has mixing voices of its own
    reflectMultiContents(ContSrv::ContType_Multi, number, false);
}

void MultiTryComparison::restoreSelection() {
    m_tools->setCurrentMultiNumber(getAddModel()->multi.param8.value(ADD::MultiParam8::CurrentNumber));
}

void PerfTryComparison::select(EvtSrv::MemoryHolder& arg, bool load) {
    const auto selection = readSelection(arg);
    selectPerformance(selection, ProgramSelector::ProgramNumber);
    if (load) reflectPerformance(selection);
}

void PerfTryComparison::rememberSelection() {
    m_saved = selectedPerformance();
}

void PerfTryComparison::restoreSelection() {
    selectPerformance(m_saved, ProgramSelector::CurrentNumber);
}

std::uint32_t PerfTryComparisonOfCtgrySrch::beginComparison(EvtSrv::MemoryHolder& arg) {
    const bool keepEdited = arg.read<std::uint8_t>() != 0;
    const auto editState = getAddModel()->common.param8.value(ADD::CommonParam8::ModeEditCompare);
    // Drops what an earlier search may have left, so a non-empty m_edited at the end comes from
    // this begin.
    m_edited = {};
    if (keepEdited && editState == AdditionalParameterModel::EditStateParam8::Edited)
        escapeEditedMulti(m_edited, true);
    m_saved = selectedPerformance();
    enableEditRecall(false);
    return JOB::Result_Success;
}

std::uint32_t PerfTryComparisonOfCtgrySrch::endComparison(EvtSrv::MemoryHolder& arg) {
    // Going back with withEdited 1 and a kept program recalls the edited one; with withEdited 0,
    // or nothing kept, the stored performance is loaded again. Outside performance mode, going
    // back restores nothing.
    const bool goBack = arg.read<std::uint8_t>() != 0;
    const bool withEdited = arg.read<std::uint8_t>() != 0;
    const auto edited = std::exchange(m_edited, {});
    if (!goBack) {
        handOverToEditRecall(edited);
    } else if (isStatePerformance() && withEdited && !edited.isEmpty()) {
        selectPerformance(m_saved, ProgramSelector::CurrentNumber);
        recallEditedMultiAndState(edited);
    } else if (isStatePerformance()) {
        selectPerformance(m_saved, ProgramSelector::ProgramNumber);
        reflectPerformance(m_saved);
    }
    enableEditRecall(true);
    return JOB::Result_Success;
}

void PerfTryComparisonOfCtgrySrch::handOverToEditRecall(const EditedMulti& edited) {
    // The cast is unchecked, so the receiver of this event type has to be a JobPerformanceRecall.
    // An empty program isn't passed on, as it would replace the one kept there.
    auto* recall = static_cast<JobPerformanceRecall*>(getSubReceiver(EvtTyp_JobPerfRecall));
    if (recall && !edited.isEmpty()) recall->keep(edited);
}

// The performances that are found on the way are not to be kept for it.
void PerfTryComparisonOfCtgrySrch::enableEditRecall(bool enable) {
    JOB::ArgumentMemory arg;
    arg.write<std::uint8_t>(enable);
    execSubEvent(EvtTyp_JobPerfRecall, &arg, nullptr);
}

} // namespace CMA
