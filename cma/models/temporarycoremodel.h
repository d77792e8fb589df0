#pragma once

#include "cma/models/coremodel.h"

#include <array>
#include <vector>

namespace CMA {

class VoiceTypeChangeUpdater;

// A private set of models in which a job builds or examines a program. Each is created when it is first asked
// for, and only the owner of the set finds it.
class SONORAK_TARNCMA_EXPORT TemporaryCoreModel : public CoreModel {
public:
    TemporaryCoreModel(EvtSrv::EventPortManager* manager, const CoreModelSpec& spec);
    ~TemporaryCoreModel() override;

    MultiParameterModel* getMultiModel() override;
    VoiceParameterModel* getVoiceModel(std::uint16_t part) override;
    VoiceParameterModelMap* getVoiceModels() override { return &m_voices; }
    VoiceParameterModel* getMetronomeModel() override;
    WaveParameterModel* getWaveformModel() override;
    ArpeggioParameterModel* getArpeggioModel() override;
    SystemParameterModel* getSystemModel() override;
    MasterParameterModel* getMasterModel() override;
    RemoteParameterModel* getRemoteModel() override;
    AdditionalParameterModel* getAdditionalModel() override;
    // Units are given to the parts of the multi whose insertion switch is on at the first call.
    InsertionUnitManagementTool* getInsertionUnitManagementTool() override;

    void enableVoiceTypeChange(bool enable) override;

    // Make the program, or a part's voice, the initial one. Those of voice and performance mode have the
    // insertion effects of their own parts, and that of the A/D input.
    MultiParameterModel& initializeMulti(std::uint32_t mode = StmcSrv::StateTyp_Void);
    VoiceParameterModel& initializeVoice(std::uint16_t part, std::uint8_t voiceType);
    ArpeggioParameterModel& initializeArpeggio();
    // That of a voice: only its part plays.
    ArpeggioParameterModel& initializeArpeggio(std::uint16_t part, std::uint8_t voiceType);

private:
    // What a model holds once it is initialized. Nobody hears these models, so from the second time on it is
    // put back as a whole.
    using InitialImage = std::vector<std::uint8_t>;

    template <typename Model, typename... Arguments>
    Model* create(ModelPtr<Model>& model, const Arguments&... arguments);

    EvtSrv::EventPortManager* m_manager;
    CoreModelSpec m_spec;
    VoiceParameterModelMap m_voices;
    std::unique_ptr<VoiceTypeChangeUpdater> m_voiceTypeChange;
    ModelPtr<MultiParameterModel> m_multi;
    ModelPtr<VoiceParameterModel> m_metronome;
    ModelPtr<WaveParameterModel> m_wave;
    ModelPtr<ArpeggioParameterModel> m_arpeggio;
    ModelPtr<SystemParameterModel> m_system;
    ModelPtr<MasterParameterModel> m_master;
    ModelPtr<RemoteParameterModel> m_remote;
    ModelPtr<AdditionalParameterModel> m_additional;
    std::unique_ptr<InsertionUnitManagementTool> m_insertionUnits;
    InitialImage m_initialMulti;
    std::array<InitialImage, 2> m_initialVoices; // by type
};

} // namespace CMA
