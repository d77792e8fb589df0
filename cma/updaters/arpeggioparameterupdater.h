#pragma once

#include "cma/models/additionalparametermodel.h"
#include "cma/updaters/sysexspecinterfaces.h"
#include "cma/updaters/updatertosendmeassage.h"

namespace CMA {

// In voice mode an arpeggio belongs to the voice, so its part is marked; otherwise it belongs to the multi or
// performance.
template <typename T>
class SONORAK_TARNCMA_EXPORT ArpeggioUpdaterToSendMIDIMeassage : public UpdaterToSendMIDIMeassage<T> {
public:
    using UpdaterToSendMIDIMeassage<T>::UpdaterToSendMIDIMeassage;

    void execEditFlag(ModelSrv::ModelPart*, std::uint16_t) override {
        using EditState = AdditionalParameterModel::EditStateParam8;
        auto* additional = this->getAddModel();
        EditState& edited =
            this->isStateVoice() ? additional->parts.getElement(0)->param8 : additional->common.param8;
        edited.write(EditState::ModeEditCompare, EditState::Edited);
    }
};

// Sends what changes in the arpeggios, from its construction on.
class SONORAK_TARNCMA_EXPORT ArpeggioParameterUpdater {
public:
    ArpeggioParameterUpdater(Assistant* assistant, SysExMessageBuffer* sysExBuffer);

private:
    CommonParamsSysExSpecIFaceTableForAllMode<std::uint8_t> m_common8Spec;
    CommonParamsSysExSpecIFaceTableForAllMode<std::uint16_t> m_common16Spec;
    PartParamsSysExSpecIFaceTableForAllMode<std::uint8_t> m_part8Spec;
    PartParamsSysExSpecIFaceTableForAllMode<std::uint16_t> m_part16Spec;

    ArpeggioUpdaterToSendMIDIMeassage<std::uint8_t> m_common8;
    ArpeggioUpdaterToSendMIDIMeassage<std::uint16_t> m_common16;
    ArpeggioUpdaterToSendMIDIMeassage<std::uint8_t> m_part8;
    ArpeggioUpdaterToSendMIDIMeassage<std::uint16_t> m_part16;
};

} // namespace CMA
