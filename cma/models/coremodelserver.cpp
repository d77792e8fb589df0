#include "cma/models/coremodelserver.h"

#include "cma/models/modelnames.h"
#include "cma/tables/elements.h"
#include "cma/updaters/changeupdaters.h"
#include "cma/updaters/correctupdaters.h"

namespace CMA {

namespace {

// Where a program number stands in a block: behind a bank select, or alone.
constexpr std::uint16_t bankedProgramNumber = ProgramSelector::ProgramNumber;
constexpr std::uint16_t plainProgramNumber = 0;

using Dependence = DependentCorrectUpdater::Dependence;

constexpr Dependence voiceDependences[] = {
    {VoiceCommonParam8::VoiceCategory1Main, VoiceCommonParam8::VoiceCategory1Sub},
};
constexpr Dependence multiDependences[] = {
    {MultiCommonParam8::PerformanceCategoryMain, MultiCommonParam8::PerformanceCategorySub},
};
constexpr Dependence masterEqDependences[] = {
    {MasterEqParam8::EqShape1, MasterEqParam8::EqFrequency1},
};
constexpr Dependence systemDependences[] = {
    {SystemParam8::PerformanceCreatorLayerVoiceBank, SystemParam8::PerformanceCreatorLayerVoiceProgram},
    {SystemParam8::PerformanceCreatorSplitVoiceBank, SystemParam8::PerformanceCreatorSplitVoiceProgram},
    {SystemParam8::PerformanceCreatorDrumVoiceBank, SystemParam8::PerformanceCreatorDrumVoiceProgram},
};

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
    startModel(*m_multi, ModelName::Multi);
    localOnly ? m_voices.startAsLocalServer(ModelName::Voices, false)
              : m_voices.startAsServer(ModelName::Voices, false);
    startModel(*getMetronomeModel(), ModelName::Metronome);
    startModel(*m_wave, ModelName::Wave);
    startModel(*m_arpeggio, ModelName::Arpeggio);
    startModel(*m_system, ModelName::System);
    startModel(*m_master, ModelName::Master);
    startModel(*m_remote, ModelName::Remote);
    startModel(*m_additional, ModelName::Additional);
}

void CoreModelServer::switchInsertionsOn() {
    using MultiPartParam8::InsertionSwitch;
    m_multi->insertionSwitchAllOff();
    std::uint8_t unit = 0;
    for (std::uint16_t part = 0; part < m_multi->getPartSum(); ++part) {
        auto& block = m_multi->parts.getElement(part)->param8;
        block.writeDefault(InsertionSwitch, true);
        if (block.value(InsertionSwitch) == 1) m_insertionUnits.setUnitPart(unit++, part);
    }
}

void CoreModelServer::enable(std::initializer_list<Updater> updaters, bool on) {
    for (const auto updater : updaters)
        if (m_updaters[updater]) m_updaters[updater]->enable(on);
}

template <typename Class, typename... Arguments>
Class& CoreModelServer::create(Updater updater, Arguments&... arguments) {
    if (!m_updaters[updater]) m_updaters[updater] = std::make_unique<Class>(arguments...);
    return static_cast<Class&>(*m_updaters[updater]);
}

void CoreModelServer::createCorrectUpdaters(GeneralStateManagementTool& state,
                                            GroupIdManagementTool& groupId) {
    if (m_updaters[VoiceTypeChange]) return;
    create<VoiceTypeChangeUpdater>(VoiceTypeChange, m_voices);
    auto& voiceCommon = create<DependentCorrectUpdater>(VoiceCommonCorrect, voiceDependences);
    for (std::uint16_t part = 0; part < m_voices.getPartSum(); ++part)
        voiceCommon.watch(m_voices.parts(part)->common.param8);
    create<VoiceElementCorrectUpdater>(VoiceElementCorrect, m_voices);
    create<DependentCorrectUpdater>(MultiCommonCorrect, multiDependences).watch(m_multi->common.param8);
    create<MultiPartCorrectUpdater>(MultiPartCorrect, *m_multi, m_voices, state, groupId);
    auto& masterEq = create<DependentCorrectUpdater>(MasterEqCorrect, masterEqDependences);
    masterEq.watch(m_multi->masterEq.param8);
    masterEq.watch(m_system->masterEq.param8);
    create<DependentCorrectUpdater>(SystemCorrect, systemDependences).watch(m_system->system.param8);

    create<CurrentNumberCorrectUpdater>(AddVoiceCorrect, m_additional->voice.param8, bankedProgramNumber);
    create<CurrentNumberCorrectUpdater>(AddMultiCorrect, m_additional->multi.param8, plainProgramNumber);
    create<CurrentNumberCorrectUpdater>(AddPerformanceCorrect, m_additional->performance.param8,
                                        bankedProgramNumber);
    create<CurrentNumberCorrectUpdater>(AddMasterCorrect, m_additional->master.param8, plainProgramNumber);
}

void CoreModelServer::createRemoteChangeUpdater(JobReceiver& remoteReflect) {
    create<NumberChangeUpdater>(RemoteChange, m_additional->remote.param8, remoteReflect);
}

void CoreModelServer::createMasterChangeUpdaters(JobReceiver& masterReflect,
                                                 GeneralStateManagementTool& state) {
    create<NumberChangeUpdater>(MasterChange, m_additional->master.param8, masterReflect);
    create<MasterProgramChangeUpdater>(MasterProgramChange, *m_master, *m_additional, state);
}

void CoreModelServer::createPerformanceChangeUpdater(JobReceiver& performanceReflect) {
    create<PerformanceChangeUpdater>(PerformanceChange, *m_additional, performanceReflect);
}

void CoreModelServer::createMultiChangeUpdater(JobReceiver& multiReflect) {
    create<MultiChangeUpdater>(MultiChange, m_additional->multi.param8, multiReflect);
}

void CoreModelServer::createDemoChangeUpdater(JobReceiver& demoReflect) {
    create<MultiChangeUpdater>(DemoChange, m_additional->demo.param8, demoReflect);
}

void CoreModelServer::createProgramChangeUpdaters(JobReceiver& voiceReflect,
                                                  GeneralStateManagementTool& state) {
    create<ProgramChangeUpdater>(ProgramChange, *m_additional, voiceReflect, state);
    create<PartProgramChangeUpdater>(PartProgramChange, *m_multi, voiceReflect, state);
}

void CoreModelServer::createWaveSelectChangeUpdater(JobReceiver& waveformReflect) {
    create<WaveSelectChangeUpdater>(WaveSelectChange, m_voices, waveformReflect);
}

void CoreModelServer::createWaveNumberChangeUpdater(JobReceiver& waveformReflect) {
    create<WaveNumberChangeUpdater>(WaveNumberChange, m_voices, waveformReflect);
}

void CoreModelServer::createMetronomeChangeUpdater(JobReceiver& metronomeReflect) {
    create<MetronomeChangeUpdater>(MetronomeChange, *m_system, metronomeReflect);
}

void CoreModelServer::setMmsEventPort(EvtSrv::EventPort* port, std::uint32_t clientIndex) {
    if (auto* updater = m_updaters[ProgramChange].get())
        static_cast<ProgramChangeUpdater*>(updater)->setMmsEventPort(port, clientIndex);
}

} // namespace CMA
