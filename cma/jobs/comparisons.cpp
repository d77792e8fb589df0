#include "cma/jobs/comparisons.h"

#include "cma/jobs/modelfreeze.h"
#include "cma/jobs/switchedoff.h"
#include "cma/models/groupidmanagementtool.h"

#include <utility>

namespace CMA {

namespace {

using EditState = AdditionalParameterModel::EditStateParam8;

ModelParams<std::uint8_t>& partBlock(JobTools& tools, std::uint16_t part) {
    return tools.getMultiModel()->parts.getElement(part)->param8;
}

} // namespace

PartValues valuesOf(ModelParams<std::uint8_t>& block) {
    PartValues values;
    for (std::uint16_t i = 0; i < block.getElementSum(); ++i) values[i] = block.value(i);
    return values;
}

void writeValues(ModelParams<std::uint8_t>& block, const PartValues& values) {
    for (const auto& [element, value] : values) block.write(element, value);
}

std::uint32_t VoiceComparison::begin(std::uint16_t part) {
    if (isComparing(part)) return JOB::Result_Success;
    keep(part);
    load(part, [&] { loadCurrentVoice(m_tools, part, LoadFor::Selection); });
    enableVoiceUpdates(m_tools, part, true);
    return JOB::Result_Success;
}

std::uint32_t VoiceComparison::end(std::uint16_t part) {
    enableVoiceUpdates(m_tools, part, true);
    restore(part);
    m_kept.erase(part);
    return JOB::Result_Success;
}

std::uint32_t VoiceComparison::beginTrial(std::uint16_t part) {
    if (isComparing(part)) return JOB::Result_Success;
    keep(part);
    enableVoiceUpdates(m_tools, part, false);
    m_tools.setCompareStateFlag(true);
    return JOB::Result_Success;
}

std::uint32_t VoiceComparison::tryVoice(std::uint16_t part, const ProgramSelection& voice) {
    enableVoiceUpdates(m_tools, part, true);
    load(part, [&] { loadVoice(m_tools, part, contentNumberOf(voice), LoadFor::Trial); });
    enableVoiceUpdates(m_tools, part, false);
    return JOB::Result_Success;
}

std::uint32_t VoiceComparison::endTrial(std::uint16_t part) {
    enableVoiceUpdates(m_tools, part, true);
    restore(part);
    if (const auto kept = m_kept.extract(part))
        m_tools.getAdditionalModel()->parts.getElement(part)->param8.write(EditState::ModeEditCompare,
                                                                           kept.mapped().editState);
    m_tools.setCompareStateFlag(false);
    return JOB::Result_Success;
}

bool VoiceComparison::isComparing(std::uint16_t part) {
    return m_kept.contains(part) && !m_tools.getVoiceModel(part)->common.param8.isUpdateEnabled();
}

void VoiceComparison::keep(std::uint16_t part) {
    auto& state = m_tools.getAdditionalModel()->parts.getElement(part)->param8;
    m_kept[part] = {keepVoice(m_tools, part), state.value(EditState::ModeEditCompare), {}};
}

void VoiceComparison::restore(std::uint16_t part) {
    if (!m_kept.contains(part)) return;
    load(part, [&] { restoreVoice(m_tools, part, m_kept[part].voice); });
    const GroupIdScope scope(m_tools.getGroupIdTool(), GroupId_Mirror);
    writeValues(partBlock(m_tools, part), m_kept[part].changed);
}

// Remembers which of the part's parameters have changed.
template <typename Load>
void VoiceComparison::load(std::uint16_t part, Load load) {
    auto& block = partBlock(m_tools, part);
    const auto before = valuesOf(block);
    load();
    const auto kept = m_kept.find(part);
    if (kept == m_kept.end()) return;
    for (const auto& [element, value] : before)
        if (block.value(element) != value) kept->second.changed.try_emplace(element, value);
}

std::uint32_t MultiComparison::begin() {
    if (isMultiFrozen(m_tools)) return JOB::Result_EditCompareModeError;
    m_edited = keepMulti(m_tools, true);
    if (m_tools.isStatePerformance()) {
        const auto performance = selectedPerformance(m_tools);
        if (ProgramBanks::ofPerformances().contains({performance.msb, performance.lsb}, performance.program))
            loadPerformance(m_tools, performance);
    } else {
        const auto number = m_tools.getAdditionalModel()->multi.param8.value(ADD::MultiParam8::CurrentNumber);
        loadMulti(m_tools, ContSrv::ContType_Multi, number, LoadFor::Return);
    }
    enableModelUpdates(m_tools, false);
    return JOB::Result_Success;
}

std::uint32_t MultiComparison::end() {
    enableModelUpdates(m_tools, true);
    return restoreMulti(m_tools, std::exchange(m_edited, {}));
}

bool MultiTrial::isOfMultis() const {
    return m_mode == StmcSrv::StateTyp_GeneralMulti;
}

std::uint32_t MultiTrial::begin() {
    if (m_hasBegun) return JOB::Result_Success;
    if (isMultiFrozen(m_tools)) return JOB::Result_EditCompareModeError;
    m_hasBegun = true;
    if (m_tools.currentState() == m_mode) m_edited = keepMulti(m_tools, true);
    m_selected = selectedPerformance(m_tools);
    enableModelUpdates(m_tools, false);
    m_tools.setCompareStateFlag(true);
    return JOB::Result_Success;
}

std::uint32_t MultiTrial::tryProgram(const ProgramSelection& program) {
    auto& additional = *m_tools.getAdditionalModel();
    auto& node = isOfMultis() ? additional.multi : additional.performance;
    if (storedValue<std::uint8_t>(node.tryComparison, 0) == 1) begin();
    const SwitchedOff correct(*m_tools.getCoreModel(), &CoreModel::enableCurrentNumberCorrect);
    const ThawScope thaw(m_tools);
    if (isOfMultis()) {
        additional.multi.param8.writeAnyway(ADD::MultiParam8::ProgramNumber, program.program);
        if (!m_hasBegun) return JOB::Result_Success;
        setCurrentMulti(m_tools, program.program);
        loadMulti(m_tools, ContSrv::ContType_Multi, program.program, LoadFor::Return);
    } else {
        selectPerformance(m_tools, program, ProgramSelector::ProgramNumber);
        if (m_hasBegun) loadPerformance(m_tools, program);
    }
    return JOB::Result_Success;
}

std::uint32_t MultiTrial::end() {
    if (!std::exchange(m_hasBegun, false)) return JOB::Result_Success;
    enableModelUpdates(m_tools, true);
    if (!m_edited.isEmpty()) {
        if (isOfMultis())
            setCurrentMulti(
                m_tools, m_tools.getAdditionalModel()->multi.param8.value(ADD::MultiParam8::CurrentNumber));
        else
            selectPerformance(m_tools, m_selected, ProgramSelector::CurrentNumber);
    }
    restoreMultiAndState(m_tools, std::exchange(m_edited, {}));
    m_tools.setCompareStateFlag(false);
    return JOB::Result_Success;
}

} // namespace CMA
