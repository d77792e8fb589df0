#pragma once

#include "cma/models/additionalparametermodel.h"
#include "cma/models/arpeggioparametermodel.h"
#include "cma/models/insertionunitmanagementtool.h"
#include "cma/models/masterparametermodel.h"
#include "cma/models/multiparametermodel.h"
#include "cma/models/remoteparametermodel.h"
#include "cma/models/systemparametermodel.h"
#include "cma/models/voiceparametermodelmap.h"
#include "cma/models/waveparametermodel.h"
#include "syssrv/stmcsrv/states.h"

namespace CMA {

// How large the models are.
struct CoreModelSpec {
    MultiModelSpec multi{.partSum = 1, .audioInputPartSum = 1, .adInsertionSum = 2};
    VoiceModelSpec voice{.partSum = 1, .insertionSum = 2, .elementSum = 1}; // 73 elements for drum keys
    VoiceModelSpec metronome{.partSum = 1, .insertionSum = 2, .elementSum = 1};
    WaveformModelSpec wave{.partSum = 1, .elementSum = 1, .keybankSum = 1};
    SystemModelSpec system{
        .audioInputPartSum = 1, .adInsertionSum = 2, .microTuningSum = 1, .quickSetupSum = 1};
    MasterModelSpec master{.zoneSum = 4};
    RemoteModelSpec remote{.controllerSum = 12};
    bool localOnly = false; // the models are found within this process only
};

// As large as the instrument, for the editor's own process.
inline constexpr CoreModelSpec instrumentModelSpec{
    .multi{.partSum = 16, .audioInputPartSum = 2, .adInsertionSum = 2},
    .voice{.partSum = 16, .insertionSum = 2, .elementSum = 73},
    .system{.audioInputPartSum = 2, .adInsertionSum = 2, .microTuningSum = 8, .quickSetupSum = 3},
    .localOnly = true};

// All parameter models of one instrument.
//
// The switches turn groups of updaters off and on that answer a change with a change elsewhere. They are
// flags, not counters; a set that lacks such updaters ignores them.
class SONORAK_TARNCMA_EXPORT CoreModel {
public:
    virtual ~CoreModel() = default;

    virtual MultiParameterModel* getMultiModel() = 0;
    virtual VoiceParameterModel* getVoiceModel(std::uint16_t part) = 0;
    virtual VoiceParameterModelMap* getVoiceModels() = 0;
    virtual VoiceParameterModel* getMetronomeModel() = 0;
    virtual WaveParameterModel* getWaveformModel() = 0;
    virtual ArpeggioParameterModel* getArpeggioModel() = 0;
    virtual SystemParameterModel* getSystemModel() = 0;
    virtual MasterParameterModel* getMasterModel() = 0;
    virtual RemoteParameterModel* getRemoteModel() = 0;
    virtual AdditionalParameterModel* getAdditionalModel() = 0;
    virtual InsertionUnitManagementTool* getInsertionUnitManagementTool() = 0;

    virtual void enableRemoteChange(bool enable) {}
    virtual void enableMasterChange(bool enable) {}
    virtual void enableMasterProgramChange(bool enable) {}
    virtual void enablePerformanceChange(bool enable) {}
    virtual void enableMultiChange(bool enable) {}
    virtual void enableDemoChange(bool enable) {}
    virtual void enableProgramChange(bool enable) {}
    virtual void enableWaveformChange(bool enable) {}
    virtual void enableVoiceTypeChange(bool enable) {}
    virtual void enableMetronomeChange(bool enable) {}
    virtual void enableMultiCommonCorrect(bool enable) {}
    virtual void enableMultiPartCorrect(bool enable) {}
    virtual void enableVoiceCommonCorrect(bool enable) {}
    virtual void enableVoiceElementCorrect(bool enable) {}
    virtual void enableSystemCorrect(bool enable) {}
    virtual void enableCurrentNumberCorrect(bool enable) {}

    // The mode that the set's owner works in.
    void setCurrentState(std::uint32_t state) { m_currentState = state; }
    std::uint32_t currentState() const { return m_currentState; }

private:
    std::uint32_t m_currentState = StmcSrv::StateTyp_Void;
};

} // namespace CMA
