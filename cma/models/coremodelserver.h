#pragma once

#include "cma/models/coremodel.h"

namespace EvtSrv {
class EventPort;
}

namespace CMA {

class CurrentNumberCorrectUpdater;
class DependentCorrectUpdater;
class GeneralStateManagementTool;
class GroupIdManagementTool;
class JobReceiver;
class MasterProgramChangeUpdater;
class MetronomeChangeUpdater;
class MultiChangeUpdater;
class MultiPartCorrectUpdater;
class NumberChangeUpdater;
class PartProgramChangeUpdater;
class PerformanceChangeUpdater;
class ProgramChangeUpdater;
class VoiceElementCorrectUpdater;
class VoiceTypeChangeUpdater;
class WaveNumberChangeUpdater;
class WaveSelectChangeUpdater;

// The live models, each served under its name from the start. System and additional model start initialised;
// the others hold zeros until a program is loaded.
//
// The updaters that keep the models consistent come later, so that those of the instrument's messages are the
// first on every block. Creating them again changes nothing. They use the jobs and tools until the server
// goes.
class SONORAK_TARNCMA_EXPORT CoreModelServer : public CoreModel {
public:
    CoreModelServer(EvtSrv::EventPortManager* manager, const CoreModelSpec& spec);
    ~CoreModelServer() override;

    MultiParameterModel* getMultiModel() override { return m_multi.get(); }
    VoiceParameterModel* getVoiceModel(std::uint16_t part) override { return m_voices.parts(part); }
    VoiceParameterModelMap* getVoiceModels() override { return &m_voices; }
    VoiceParameterModel* getMetronomeModel() override {
        return m_voices.parts(VoiceParameterModel::MetronomePart);
    }
    WaveParameterModel* getWaveformModel() override { return m_wave.get(); }
    ArpeggioParameterModel* getArpeggioModel() override { return m_arpeggio.get(); }
    SystemParameterModel* getSystemModel() override { return m_system.get(); }
    MasterParameterModel* getMasterModel() override { return m_master.get(); }
    RemoteParameterModel* getRemoteModel() override { return m_remote.get(); }
    AdditionalParameterModel* getAdditionalModel() override { return m_additional.get(); }
    InsertionUnitManagementTool* getInsertionUnitManagementTool() override { return &m_insertionUnits; }

    void enableRemoteChange(bool enable) override;
    void enableMasterChange(bool enable) override;
    void enableMasterProgramChange(bool enable) override;
    void enablePerformanceChange(bool enable) override;
    void enableMultiChange(bool enable) override;
    void enableDemoChange(bool enable) override;
    void enableProgramChange(bool enable) override;
    void enableWaveformChange(bool enable) override;
    void enableVoiceTypeChange(bool enable) override;
    void enableMetronomeChange(bool enable) override;
    void enableMultiCommonCorrect(bool enable) override;
    void enableMultiPartCorrect(bool enable) override;
    void enableVoiceCommonCorrect(bool enable) override;
    void enableVoiceElementCorrect(bool enable) override;
    void enableSystemCorrect(bool enable) override;
    void enableCurrentNumberCorrect(bool enable) override;

    void createCorrectUpdaters(GeneralStateManagementTool& state, GroupIdManagementTool& groupId);
    void createRemoteChangeUpdater(JobReceiver& remoteReflect);
    void createMasterChangeUpdaters(JobReceiver& masterReflect, GeneralStateManagementTool& state);
    void createPerformanceChangeUpdater(JobReceiver& performanceReflect);
    void createMultiChangeUpdater(JobReceiver& multiReflect);
    void createDemoChangeUpdater(JobReceiver& demoReflect);
    void createProgramChangeUpdaters(JobReceiver& voiceReflect, GeneralStateManagementTool& state);
    void createWaveSelectChangeUpdater(JobReceiver& waveformReflect);
    void createWaveNumberChangeUpdater(JobReceiver& waveformReflect);
    void createMetronomeChangeUpdater(JobReceiver& metronomeReflect);
    // Where the player client is connected, it loads the voices of voice mode from then on.
    void setMmsEventPort(EvtSrv::EventPort* port, std::uint32_t clientIndex);

private:
    void start(bool localOnly);
    void switchInsertionsOn();

    ModelPtr<MultiParameterModel> m_multi;
    VoiceParameterModelMap m_voices; // and that of the metronome
    ModelPtr<WaveParameterModel> m_wave;
    ModelPtr<ArpeggioParameterModel> m_arpeggio;
    ModelPtr<SystemParameterModel> m_system;
    ModelPtr<MasterParameterModel> m_master;
    ModelPtr<RemoteParameterModel> m_remote;
    ModelPtr<AdditionalParameterModel> m_additional;
    InsertionUnitManagementTool m_insertionUnits;

    std::unique_ptr<NumberChangeUpdater> m_remoteChange;
    std::unique_ptr<NumberChangeUpdater> m_masterChange;
    std::unique_ptr<MasterProgramChangeUpdater> m_masterProgramChange;
    std::unique_ptr<PerformanceChangeUpdater> m_performanceChange;
    std::unique_ptr<MultiChangeUpdater> m_multiChange;
    std::unique_ptr<MultiChangeUpdater> m_demoChange;
    std::unique_ptr<ProgramChangeUpdater> m_programChange;
    std::unique_ptr<PartProgramChangeUpdater> m_partProgramChange;
    std::unique_ptr<WaveSelectChangeUpdater> m_waveSelectChange;
    std::unique_ptr<WaveNumberChangeUpdater> m_waveNumberChange;
    std::unique_ptr<VoiceTypeChangeUpdater> m_voiceTypeChange;
    std::unique_ptr<MetronomeChangeUpdater> m_metronomeChange;
    std::unique_ptr<DependentCorrectUpdater> m_voiceCommonCorrect;
    std::unique_ptr<VoiceElementCorrectUpdater> m_voiceElementCorrect;
    std::unique_ptr<DependentCorrectUpdater> m_multiCommonCorrect;
    std::unique_ptr<MultiPartCorrectUpdater> m_multiPartCorrect;
    std::unique_ptr<DependentCorrectUpdater> m_masterEqCorrect;
    std::unique_ptr<DependentCorrectUpdater> m_systemCorrect;
    std::vector<std::unique_ptr<CurrentNumberCorrectUpdater>> m_currentNumberCorrects;
};

} // namespace CMA
