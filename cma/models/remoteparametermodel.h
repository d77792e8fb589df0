#pragma once

#include "cma/models/custommodelroot.h"
#include "cma/models/modelparams.h"
#include "cma/models/paramspecinterface.h"
#include "cma/tables/remotetables.h"
#include "syssrv/modelsrv/modelnodearray.h"

namespace CMA {

struct RemoteModelSpec {
    std::uint16_t controllerSum;
};

// The template, as it is being edited, by which the instrument's knobs and sliders control a program on the
// computer.
class SONORAK_TARNCMA_EXPORT RemoteParameterModel : public CustomModelRoot {
public:
    class SONORAK_TARNCMA_EXPORT CommonNode : public ModelSrv::ModelNode {
        ParamSpecInterface<std::uint8_t> m_param8Spec{remoteCommonParam8Spec};

    public:
        CommonNode(ModelSrv::ModelPart* parent, const char* name);

        void initialize(bool force);

        ModelLeafStr<14> templateName;
        ModelLeafStr<13> vstiName; // of the controlled program
        ModelParams<std::uint8_t> param8;
    };

    class SONORAK_TARNCMA_EXPORT ControllerNode : public ModelSrv::ModelNode {
        ParamSpecInterface<std::uint8_t> m_param8Spec{remoteControllerParam8Spec};

    public:
        ControllerNode(ModelSrv::ModelPart* parent, const char* name);

        void initialize(bool force);

        ModelLeafStr<16> parameterName;
        ModelLeafStr<10> parameterId;
        ModelParams<std::uint8_t> param8;
    };

    RemoteParameterModel(EvtSrv::EventPortManager* manager, const RemoteModelSpec& spec)
        : CustomModelRoot(manager), common(this, "common"),
          controllers(this, "controllers", spec.controllerSum) {}

    void initialize(bool force);
    // While on, raw values go to the sender of a block only, and the model keeps its own.
    void enableReflect(bool enable);
    // While off, the parameters keep their values whatever is written; the texts don't.
    void enableUpdate(bool enable);

    std::uint16_t getControllerSum() { return controllers.getElementSum(); }

    CommonNode common;
    ModelSrv::ModelNodeArray<ControllerNode, 0> controllers;
};

} // namespace CMA
