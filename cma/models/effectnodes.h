/*
 * Builds the model nodes of effect units. A unit's param16 block has a spec that derives type,
 * category, preset and parameters from a written bank select, and SystemEffectNode adds a param8
 * block with a fixed table. The reverb, chorus, master and insertion nodes only choose the family
 * and table, so the behaviour sits in the two base classes and the spec.
 */
#pragma once

#include "cma/models/effectparameterspectableinterface.h"
#include "cma/models/modelparams.h"
#include "syssrv/modelsrv/modelnodearray.h"

namespace CMA {

// An effect unit.
class SONORAK_TARNCMA_EXPORT EffectNodeBase : public ModelSrv::ModelNode {
    // Declared ahead of param16, which is given its address, so it is built first and destroyed
    // last.
    EffectParameterSpecTableInterface m_param16Spec;

public:
    // The spec keeps a reference to the family, which therefore has to outlive the node.
    EffectNodeBase(ModelSrv::ModelPart* parent, const char* name, const EffectFamily& family)
        : ModelNode(parent, name), m_param16Spec(family), param16(this, "param16", &m_param16Spec) {}

    void initialize(bool force);

    EffectNodeParams param16;
};

// An effect unit with parameters that don't depend on the effect, such as its way back into the mix.
class SONORAK_TARNCMA_EXPORT SystemEffectNode : public EffectNodeBase {
    ParamSpecInterface<std::uint8_t> m_param8Spec;

public:
    SystemEffectNode(ModelSrv::ModelPart* parent, const char* name, const EffectFamily& family,
                     std::span<const ParamSpec8> table)
        : EffectNodeBase(parent, name, family), m_param8Spec(table), param8(this, "param8", &m_param8Spec) {}

    // Fills param8 first, then hands over to the base, whose bank select write brings param16 into
    // line.
    void initialize(bool force);
    void enableUpdate(bool enable) {
        param16.enableUpdate(enable);
        param8.enableUpdate(enable);
    }

    ModelParams<std::uint8_t> param8;
};

class SONORAK_TARNCMA_EXPORT ReverbNode : public SystemEffectNode {
public:
    ReverbNode(ModelSrv::ModelPart* parent, const char* name)
        : SystemEffectNode(parent, name, reverbFamily, effectReverbParam8Spec) {}
};

class SONORAK_TARNCMA_EXPORT ChorusNode : public SystemEffectNode {
public:
    ChorusNode(ModelSrv::ModelPart* parent, const char* name)
        : SystemEffectNode(parent, name, chorusFamily, effectChorusParam8Spec) {}
};

class SONORAK_TARNCMA_EXPORT MasterEffectNode : public SystemEffectNode {
public:
    MasterEffectNode(ModelSrv::ModelPart* parent, const char* name)
        : SystemEffectNode(parent, name, masterEffectFamily, effectMasterParam8Spec) {}
};

// One of the insertion units of a voice or of the A/D input.
class SONORAK_TARNCMA_EXPORT BlockNode : public EffectNodeBase {
public:
    BlockNode(ModelSrv::ModelPart* parent, const char* name)
        : EffectNodeBase(parent, name, insertionFamily) {}
};

using BlockNodeArray = ModelSrv::ModelNodeArray<BlockNode, 0>;

// Passes both calls on to the units one by one. Updates are switched for param16 alone, as a
// BlockNode adds no param8.
class SONORAK_TARNCMA_EXPORT ADInsertionNode : public ModelSrv::ModelNode {
public:
    ADInsertionNode(ModelSrv::ModelPart* parent, const char* name, std::uint16_t blockSum)
        : ModelNode(parent, name), blocks(this, "blocks", blockSum) {}

    void initialize(bool force);
    void enableUpdate(bool enable);

    BlockNodeArray blocks;
};

} // namespace CMA
