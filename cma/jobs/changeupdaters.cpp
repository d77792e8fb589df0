#include "cma/jobs/changeupdaters.h"

#include "cma/tables/elements.h"
#include "syssrv/evtsrv/eventport.h"

namespace CMA {

namespace {

constexpr std::uint16_t ProgramNumber = ProgramSelector::ProgramNumber;
constexpr std::uint16_t MultiProgramNumber = 0; // also of demos

constexpr std::uint16_t WaveNumber = 0;

constexpr bool IsSelected = true;

// The program that a multi, demo or performance number asks for.
struct ReflectNumber {
    std::uint32_t number;
    bool isSelected;
};

// The number of the voice in the content server.
std::uint32_t voiceNumber(ModelParams<std::uint8_t>& selection, std::uint8_t program) {
    const std::uint32_t msb = selection.value(ProgramSelector::Msb);
    const std::uint32_t lsb = selection.value(ProgramSelector::Lsb);
    return msb << 16 | lsb << 8 | program;
}

ReflectWaveform waveformOf(ModelSrv::ModelPart* block, std::uint16_t number, std::uint8_t bank) {
    const auto part = static_cast<VoiceParameterModel*>(block->getRoot())->getPart();
    return {part, block->getParentNode()->getId(), number, bank};
}

} // namespace

void MultiChangeUpdater::trigger(ModelSrv::ModelPart*, std::uint8_t value, std::uint16_t index) {
    if (index == MultiProgramNumber) run(ReflectNumber{value, IsSelected});
}

PerformanceChangeUpdater::PerformanceChangeUpdater(AdditionalParameterModel& additional, JobReceiver& job)
    : JobTrigger(job), m_block(additional.performance.param8) {
    watch(m_block);
}

void PerformanceChangeUpdater::trigger(ModelSrv::ModelPart*, std::uint8_t value, std::uint16_t index) {
    if (index != ProgramNumber) return;
    const std::uint32_t bank = m_block.value(ProgramSelector::Lsb) - multiBankSelTable[0].lsb;
    run(ReflectNumber{bank * 128 + value, IsSelected});
}

MasterProgramChangeUpdater::MasterProgramChangeUpdater(MasterParameterModel& master,
                                                       AdditionalParameterModel& additional,
                                                       GeneralStateManagementTool& state)
    : m_block(master.common.param8), m_additional(additional), m_state(state) {
    watch(m_block);
}

void MasterProgramChangeUpdater::trigger(ModelSrv::ModelPart*, std::uint8_t value, std::uint16_t index) {
    if (index == MasterCommonParam8::ModeChange) changeMode(value);
    if (index == MasterCommonParam8::ProgramNumber) selectProgram(value);
}

void MasterProgramChangeUpdater::changeMode(std::uint8_t mode) {
    if (mode == 0) m_state.changeStateVoice(false);
    if (mode == 1) m_state.changeStatePerformance(false);
    if (mode == 3) m_state.changeStateMulti(false);
}

void MasterProgramChangeUpdater::selectProgram(std::uint8_t program) {
    if (m_state.isStateMulti()) return m_additional.multi.param8.writeAnyway(MultiProgramNumber, program);
    if (!m_state.isStateVoice() && !m_state.isStatePerformance()) return;
    auto& selection = m_state.isStateVoice() ? m_additional.voice.param8 : m_additional.performance.param8;
    const auto msb = m_block.value(MasterCommonParam8::BankMsb);
    const auto lsb = m_block.value(MasterCommonParam8::BankLsb);
    selection.writeAnyway(ProgramSelector::Msb, msb);
    selection.writeAnyway(ProgramSelector::Lsb, lsb);
    selection.writeAnyway(ProgramNumber, program);
}

ProgramChangeUpdater::ProgramChangeUpdater(AdditionalParameterModel& additional, JobReceiver& voiceReflect,
                                           GeneralStateManagementTool& state)
    : JobTrigger(voiceReflect), m_block(additional.voice.param8), m_state(state) {
    watch(m_block);
}

void ProgramChangeUpdater::setMmsEventPort(EvtSrv::EventPort* port, std::uint32_t clientIndex) {
    m_playerPort = port;
    m_playerClientIndex = clientIndex;
}

void ProgramChangeUpdater::trigger(ModelSrv::ModelPart*, std::uint8_t value, std::uint16_t index) {
    if (index != ProgramNumber || !m_state.isStateVoice()) return;
    const ReflectVoice request{voiceNumber(m_block, value), 0, IsSelected};
    if (!m_playerPort) return run(request);
    EvtSrv::MemoryHolder recorded;
    recorded.write(ReflectVoice::event);
    writeItems(recorded, request);
    recorded.rewind();
    m_playerPort->sendClientPort(m_playerClientIndex, EvtTyp_StopAll, &recorded, nullptr,
                                 EvtSrv::EvtBehave_Void);
}

PartProgramChangeUpdater::PartProgramChangeUpdater(MultiParameterModel& multi, JobReceiver& voiceReflect,
                                                   GeneralStateManagementTool& state)
    : JobTrigger(voiceReflect), m_state(state) {
    for (std::uint16_t i = 0; i < multi.getPartSum(); ++i) watch(multi.parts.getElement(i)->voice);
}

void PartProgramChangeUpdater::trigger(ModelSrv::ModelPart* part, std::uint8_t value, std::uint16_t index) {
    if (index != ProgramNumber || (!m_state.isStatePerformance() && !m_state.isStateMulti())) return;
    auto* node = static_cast<MultiParameterModel::PartNode*>(part->getParentNode());
    run(ReflectVoice{voiceNumber(node->voice, value), node->getId(), IsSelected});
}

WaveSelectChangeUpdater::WaveSelectChangeUpdater(VoiceParameterModelMap& voices, JobReceiver& waveformReflect)
    : JobTrigger(waveformReflect) {
    voices.forEachElement([&](auto& element) { watch(element.param8); });
}

void WaveSelectChangeUpdater::trigger(ModelSrv::ModelPart* part, std::uint8_t value, std::uint16_t index) {
    if (index != VoiceElementParam8::WaveSelect) return;
    auto* element = static_cast<VoiceParameterModel::ElementNode*>(part->getParentNode());
    run(waveformOf(part, element->param16.value(WaveNumber), value));
}

WaveNumberChangeUpdater::WaveNumberChangeUpdater(VoiceParameterModelMap& voices, JobReceiver& waveformReflect)
    : JobTrigger(waveformReflect) {
    voices.forEachElement([&](auto& element) { watch(element.param16); });
}

void WaveNumberChangeUpdater::trigger(ModelSrv::ModelPart* part, std::uint16_t value, std::uint16_t index) {
    auto* element = static_cast<VoiceParameterModel::ElementNode*>(part->getParentNode());
    run(waveformOf(part, value, element->param8.value(VoiceElementParam8::WaveSelect)));
}

MetronomeChangeUpdater::MetronomeChangeUpdater(SystemParameterModel& system, JobReceiver& metronomeReflect)
    : JobTrigger(metronomeReflect) {
    watch(system.sequencer.param8);
}

void MetronomeChangeUpdater::trigger(ModelSrv::ModelPart*, std::uint8_t value, std::uint16_t index) {
    if (index == SequencerParam8::ClickType)
        run(ReflectMetronome{VoiceParameterModel::MetronomePart, clickVoiceBank.msb, clickVoiceBank.lsb,
                             value});
}

} // namespace CMA
