#pragma once

#include "cma/models/modelparams.h"
#include "cma/models/paramspecinterface.h"

namespace CMA {

// A node with the block "param8", described by a table of its own. Nodes with rules of their own name the
// block's or the description's class.
template <typename Block = ModelParams<std::uint8_t>, typename Spec = ParamSpecInterface<std::uint8_t>>
class SONORAK_TARNCMA_EXPORT ParamNode : public ModelSrv::ModelNode {
    Spec m_param8Spec;

public:
    template <typename... Description>
    ParamNode(ModelSrv::ModelPart* parent, const char* name, const Description&... description)
        : ModelNode(parent, name), m_param8Spec(description...), param8(this, "param8", &m_param8Spec) {}

    void initialize(bool force) { param8.initialize(force); }
    void enableUpdate(bool enable) { param8.enableUpdate(enable); }

    Block param8;
};

using Param8Node = ParamNode<>;

// The same with a name of N - 1 characters in front.
template <std::uint32_t N, typename Block = ModelParams<std::uint8_t>,
          typename Spec = ParamSpecInterface<std::uint8_t>>
class SONORAK_TARNCMA_EXPORT NamedParamNode : public ModelSrv::ModelNode {
    Spec m_param8Spec;

public:
    template <typename... Description>
    NamedParamNode(ModelSrv::ModelPart* parent, const char* nodeName, const Description&... description)
        : ModelNode(parent, nodeName), m_param8Spec(description...), name(this, "name"),
          param8(this, "param8", &m_param8Spec) {}

    void enableUpdate(bool enable) {
        name.enableUpdate(enable);
        param8.enableUpdate(enable);
    }

    ModelLeafStr<N> name;
    Block param8;

protected:
    void initialize(const char* text, bool force) {
        name.setString(text, force);
        param8.initialize(force);
    }
};

} // namespace CMA
