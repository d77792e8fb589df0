#pragma once

#include "cma/models/custommodelroot.h"
#include "cma/models/paramnode.h"
#include "cma/tables/mastertables.h"
#include "syssrv/modelsrv/modelnodearray.h"

namespace CMA {

struct MasterModelSpec {
    std::uint16_t zoneSum;
};

// The master program as it is being edited: what it calls up, and the zones that it divides the keyboard
// into.
class SONORAK_TARNCMA_EXPORT MasterParameterModel : public CustomModelRoot {
public:
    class SONORAK_TARNCMA_EXPORT CommonNode : public NamedParamNode<21> {
    public:
        CommonNode(ModelSrv::ModelPart* parent, const char* name)
            : NamedParamNode(parent, name, masterCommonParam8Spec) {}

        void initialize(bool force) { NamedParamNode::initialize("Initialized Master", force); }
    };

    // The first zone plays from the start.
    class SONORAK_TARNCMA_EXPORT ZoneParam8 : public ModelParams<std::uint8_t> {
    public:
        using ModelParams::ModelParams;

        std::uint8_t defaultValue(std::uint16_t index) override;
    };
    using ZoneNode = ParamNode<ZoneParam8>;

    MasterParameterModel(EvtSrv::EventPortManager* manager, const MasterModelSpec& spec)
        : CustomModelRoot(manager), common(this, "common"),
          zone(this, "zone", spec.zoneSum, masterZoneParam8Spec) {}

    void initialize(bool force);
    // While on, raw values go to the sender of a block only, and the model keeps its own.
    void enableReflect(bool enable);
    // While off, the model keeps its values whatever is written.
    void enableUpdate(bool enable);

    std::uint16_t getZoneSum() { return zone.getElementSum(); }

    CommonNode common;
    ModelSrv::ModelNodeArray<ZoneNode, 0> zone;
};

} // namespace CMA
