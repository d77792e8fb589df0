#pragma once

#include "cma/models/custommodelroot.h"
#include "cma/models/paramnode.h"
#include "cma/tables/arpeggiotables.h"
#include "syssrv/modelsrv/modelnodearray.h"

namespace CMA {

class SONORAK_TARNCMA_EXPORT ArpeggioParameterModel : public CustomModelRoot {
public:
    static constexpr std::uint16_t PartSum = 16;

    class SONORAK_TARNCMA_EXPORT CommonNode : public ModelSrv::ModelNode {
        ParamSpecInterface<std::uint8_t> m_param8Spec{arpeggioCommonParam8Spec};
        ParamSpecInterface<std::uint16_t> m_param16Spec{arpeggioCommonParam16Spec};

    public:
        CommonNode(ModelSrv::ModelPart* parent, const char* name);

        void initialize(bool force);

        ModelParams<std::uint8_t> param8;
        ModelParams<std::uint16_t> param16; // "Tempo"
    };

    class SONORAK_TARNCMA_EXPORT PartNode : public ModelSrv::ModelNode {
        ParamSpecInterface<std::uint16_t> m_param16Spec{normalArpeggioPartParam16Spec};
        ParamSpecInterface<std::uint8_t> m_param8Spec{arpeggioPartParam8Spec};

    public:
        // Counts in the model's "Counter" how many parts have their arpeggio switched on, up to its maximum.
        class SONORAK_TARNCMA_EXPORT ExceptionalParam8 : public ModelParams<std::uint8_t> {
        public:
            using ModelParams::ModelParams;

            std::uint8_t defaultValue(std::uint16_t index) override;
            bool correctValue(std::uint8_t* value, std::uint16_t index) override;
        };

        PartNode(ModelSrv::ModelPart* parent, const char* name);

        // The arpeggios of a drum voice differ from those of a normal voice.
        void initialize(std::uint8_t voiceType, bool force);

        ModelParams<std::uint16_t> param16; // the types of the five arpeggios
        ExceptionalParam8 param8;
    };

    explicit ArpeggioParameterModel(EvtSrv::EventPortManager* manager);

    // With `drumPart10`, the tenth part gets the arpeggios of a drum voice. Without the flags, only "Counter"
    // is reset of them.
    void initialize(bool drumPart10, bool force, bool withFlags);
    // While off, all but the edit flag keeps its values whatever is written.
    void enableUpdate(bool enable);

    std::uint16_t getPartSum() const { return PartSum; }

    CommonNode common;
    ModelSrv::ModelNodeArray<PartNode, PartSum> parts;
    Param8Node commonFlag; // "Reflect" and "Counter"
    ModelSrv::ModelNodeArray<Param8Node, PartSum> partsFlag;
    ModelSrv::ModelLeafLimit<std::uint8_t, 0, 1> editFlag;
};

} // namespace CMA
