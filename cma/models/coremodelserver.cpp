#include "cma/models/coremodelserver.h"

#include "cma/updaters/changeupdaters.h"
#include "cma/updaters/correctupdaters.h"

namespace CMA {

namespace {

constexpr const char* voiceModelNames[] = {
    "Model_VoiceParameterPart1",  "Model_VoiceParameterPart2",  "Model_VoiceParameterPart3",
    "Model_VoiceParameterPart4",  "Model_VoiceParameterPart5",  "Model_VoiceParameterPart6",
    "Model_VoiceParameterPart7",  "Model_VoiceParameterPart8",  "Model_VoiceParameterPart9",
    "Model_VoiceParameterPart10", "Model_VoiceParameterPart11", "Model_VoiceParameterPart12",
    "Model_VoiceParameterPart13", "Model_VoiceParameterPart14", "Model_VoiceParameterPart15",
    "Model_VoiceParameterPart16",
};

constexpr DependentCorrectUpdater::Dependence categoryDependences[] = {{0, 1}}; // the sub-category
constexpr DependentCorrectUpdater::Dependence masterEqDependences[] = {{3, 1}}; // shape, frequency
constexpr DependentCorrectUpdater::Dependence systemDependences[] = {
    {39, 40}, {42, 43}, {46, 47}}; // bank, program

template <typename Updater>
void switchUpdater(const std::unique_ptr<Updater>& updater, bool enable) {
    if (updater) updater->enable(enable);
}

template <typename Updater, typename... Arguments>
void create(std::unique_ptr<Updater>& updater, Arguments&&... arguments) {
    if (!updater) updater = std::make_unique<Updater>(arguments...);
}

} // namespace

CoreModelServer::CoreModelServer(EvtSrv::EventPortManager* manager, const CoreModelSpec& spec)
    : m_multi(new MultiParameterModel(manager, spec.multi)), m_voices(manager, spec.voice, true),
      m_wave(new WaveParameterModel(manager, spec.wave)), m_arpeggio(new ArpeggioParameterModel(manager)),
      m_system(new SystemParameterModel(manager, spec.system)),
      m_master(new MasterParameterModel(manager, spec.master)),
      m_remote(new RemoteParameterModel(manager, spec.remote)),
      m_additional(new AdditionalParameterModel(manager)) {
    constexpr auto metronomePart = VoiceParameterModel::MetronomePart;
    m_voices.add(
        ModelPtr<VoiceParameterModel>(new VoiceParameterModel(manager, metronomePart, spec.metronome)));
    start(spec.localOnly);
    m_system->initialize(true);
    switchInsertionsOn();
    m_additional->initialize(false);
}

CoreModelServer::~CoreModelServer() = default;

void CoreModelServer::start(bool localOnly) {
    const auto startModel = [&](ModelSrv::ModelRoot& model, const char* name) {
        localOnly ? model.startAsLocalServer(name, false) : model.startAsServer(name, false, nullptr);
    };
    startModel(*m_multi, "Model_MultiParameter");
    localOnly ? m_voices.startAsLocalServer(voiceModelNames, false)
              : m_voices.startAsServer(voiceModelNames, false);
    startModel(*getMetronomeModel(), "Model_MetronomeParameter");
    startModel(*m_wave, "Model_WaveParameter");
    startModel(*m_arpeggio, "Model_ArpeggioParameter");
    startModel(*m_system, "Model_SystemParameter");
    startModel(*m_master, "Model_MasterParameter");
    startModel(*m_remote, "Model_RemoteParameter");
    startModel(*m_additional, "Model_AdditionalParameter");
}

void CoreModelServer::switchInsertionsOn() {
    constexpr auto InsertionSwitch = MultiParameterModel::PartNode::ExceptionalParam8::InsertionSwitch;
    m_multi->insertionSwitchAllOff();
    std::uint8_t unit = 0;
    for (std::uint16_t part = 0; part < m_multi->getPartSum(); ++part) {
        auto& block = m_multi->parts.getElement(part)->param8;
        block.writeDefault(InsertionSwitch, true);
        if (block.value(InsertionSwitch) == 1) m_insertionUnits.setUnitPart(unit++, part);
    }
}

void CoreModelServer::enableRemoteChange(bool enable) {
    switchUpdater(m_remoteChange, enable);
}

void CoreModelServer::enableMasterChange(bool enable) {
    switchUpdater(m_masterChange, enable);
}

void CoreModelServer::enableMasterProgramChange(bool enable) {
    switchUpdater(m_masterProgramChange, enable);
}

void CoreModelServer::enablePerformanceChange(bool enable) {
    switchUpdater(m_performanceChange, enable);
}

void CoreModelServer::enableMultiChange(bool enable) {
    switchUpdater(m_multiChange, enable);
    switchUpdater(m_multiCommonCorrect, enable);
    switchUpdater(m_multiPartCorrect, enable);
}

void CoreModelServer::enableDemoChange(bool enable) {
    switchUpdater(m_demoChange, enable);
}

void CoreModelServer::enableProgramChange(bool enable) {
    switchUpdater(m_programChange, enable);
    switchUpdater(m_partProgramChange, enable);
    switchUpdater(m_voiceCommonCorrect, enable);
}

void CoreModelServer::enableWaveformChange(bool enable) {
    switchUpdater(m_waveSelectChange, enable);
    switchUpdater(m_waveNumberChange, enable);
}

void CoreModelServer::enableVoiceTypeChange(bool enable) {
    switchUpdater(m_voiceTypeChange, enable);
}

void CoreModelServer::enableMetronomeChange(bool enable) {
    switchUpdater(m_metronomeChange, enable);
}

void CoreModelServer::enableMultiCommonCorrect(bool enable) {
    switchUpdater(m_multiCommonCorrect, enable);
    switchUpdater(m_masterEqCorrect, enable);
}

void CoreModelServer::enableMultiPartCorrect(bool enable) {
    switchUpdater(m_multiPartCorrect, enable);
}

void CoreModelServer::enableVoiceCommonCorrect(bool enable) {
    switchUpdater(m_voiceCommonCorrect, enable);
}

void CoreModelServer::enableVoiceElementCorrect(bool enable) {
    switchUpdater(m_voiceElementCorrect, enable);
}

void CoreModelServer::enableSystemCorrect(bool enable) {
    switchUpdater(m_masterEqCorrect, enable);
    switchUpdater(m_systemCorrect, enable);
}

void CoreModelServer::enableCurrentNumberCorrect(bool enable) {
    for (const auto& updater : m_currentNumberCorrects) updater->enable(enable);
}

void CoreModelServer::createCorrectUpdaters(GeneralStateManagementTool& state,
                                            GroupIdManagementTool& groupId) {
    if (m_voiceTypeChange) return;
    create(m_voiceTypeChange, m_voices);
    create(m_voiceCommonCorrect, categoryDependences);
    for (std::uint16_t part = 0; part < m_voices.getPartSum(); ++part)
        m_voiceCommonCorrect->watch(m_voices.parts(part)->common.param8);
    create(m_voiceElementCorrect, m_voices);
    create(m_multiCommonCorrect, categoryDependences);
    m_multiCommonCorrect->watch(m_multi->common.param8);
    create(m_multiPartCorrect, *m_multi, m_voices, state, groupId);
    create(m_masterEqCorrect, masterEqDependences);
    m_masterEqCorrect->watch(m_multi->masterEq.param8);
    m_masterEqCorrect->watch(m_system->masterEq.param8);
    create(m_systemCorrect, systemDependences);
    m_systemCorrect->watch(m_system->system.param8);

    const auto followProgramNumber = [&](ModelParams<std::uint8_t>& block, std::uint16_t programNumber) {
        m_currentNumberCorrects.push_back(
            std::make_unique<CurrentNumberCorrectUpdater>(block, programNumber));
    };
    followProgramNumber(m_additional->voice.param8, ProgramSelector::ProgramNumber);
    followProgramNumber(m_additional->multi.param8, 0);
    followProgramNumber(m_additional->performance.param8, ProgramSelector::ProgramNumber);
    followProgramNumber(m_additional->master.param8, 0);
}

void CoreModelServer::createRemoteChangeUpdater(JobReceiver& remoteReflect) {
    create(m_remoteChange, m_additional->remote.param8, remoteReflect);
}

void CoreModelServer::createMasterChangeUpdaters(JobReceiver& masterReflect,
                                                 GeneralStateManagementTool& state) {
    create(m_masterChange, m_additional->master.param8, masterReflect);
    create(m_masterProgramChange, *m_master, *m_additional, state);
}

void CoreModelServer::createPerformanceChangeUpdater(JobReceiver& performanceReflect) {
    create(m_performanceChange, *m_additional, performanceReflect);
}

void CoreModelServer::createMultiChangeUpdater(JobReceiver& multiReflect) {
    create(m_multiChange, m_additional->multi.param8, multiReflect);
}

void CoreModelServer::createDemoChangeUpdater(JobReceiver& demoReflect) {
    create(m_demoChange, m_additional->demo.param8, demoReflect);
}

void CoreModelServer::createProgramChangeUpdaters(JobReceiver& voiceReflect,
                                                  GeneralStateManagementTool& state) {
    create(m_programChange, *m_additional, voiceReflect, state);
    create(m_partProgramChange, *m_multi, voiceReflect, state);
}

void CoreModelServer::createWaveSelectChangeUpdater(JobReceiver& waveformReflect) {
    create(m_waveSelectChange, m_voices, waveformReflect);
}

void CoreModelServer::createWaveNumberChangeUpdater(JobReceiver& waveformReflect) {
    create(m_waveNumberChange, m_voices, waveformReflect);
}

void CoreModelServer::createMetronomeChangeUpdater(JobReceiver& metronomeReflect) {
    create(m_metronomeChange, *m_system, metronomeReflect);
}

void CoreModelServer::setMmsEventPort(EvtSrv::EventPort* port, std::uint32_t clientIndex) {
    if (m_programChange) m_programChange->setMmsEventPort(port, clientIndex);
}

} // namespace CMA
