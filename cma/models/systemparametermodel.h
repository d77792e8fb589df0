/*
 * Declares the tree of settings that are independent of the mode, and the rules that its plain
 * tables can't express. Most nodes pair a block with a table through ParamNode or NamedParamNode.
 * Two things differ: the system block checks a program against its neighbouring bank, and a quick
 * setup's defaults depend on which setup it is. Construct the model with its sizes first, then
 * call initialize.
 */
#pragma once

#include "cma/models/audioinputpartspecinterface.h"
#include "cma/models/custommodelroot.h"
#include "cma/models/effectnodes.h"
#include "cma/models/mastereqnode.h"
#include "cma/models/paramnode.h"
#include "cma/tables/systemtables.h"

namespace CMA {

// Read by the constructor only. Three numbers size arrays; adInsertionSum goes to the single
// ADInsertionNode instead.
struct SystemModelSpec {
    std::uint16_t audioInputPartSum;
    std::uint16_t adInsertionSum;
    std::uint16_t microTuningSum;
    std::uint16_t quickSetupSum;
};

// The performance creator has only programs that the bank in front of them has.
class SONORAK_TARNCMA_EXPORT SystemParam8SpecInterface : public ParamSpecInterface<std::uint8_t> {
public:
    SystemParam8SpecInterface() : ParamSpecInterface(systemParam8Spec) {}

    // Keeps a pointer without owning the leaves, so that correct can read the bank beside a
    // program.
    void attachLeaves(ModelSrv::ModelParameters<std::uint8_t>* leaves) override { m_leaves = leaves; }
    bool correct(ModelSrv::ModelPart* owner, std::uint16_t i, std::uint8_t& value) override;

private:
    // Null until attachLeaves is called, and correct allows for that.
    ModelSrv::ModelParameters<std::uint8_t>* m_leaves = nullptr;
};

// The instrument's settings that hold in every mode.
class SONORAK_TARNCMA_EXPORT SystemParameterModel : public CustomModelRoot {
public:
    class SONORAK_TARNCMA_EXPORT SystemNode : public ModelSrv::ModelNode {
        // Both descriptions stand before the blocks, which take their addresses: members are
        // constructed in this order and destroyed in reverse, so a description outlives its block.
        SystemParam8SpecInterface m_param8Spec;
        ParamSpecInterface<std::uint16_t> m_param16Spec{systemParam16Spec};

    public:
        SystemNode(ModelSrv::ModelPart* parent, const char* name);

        void initialize(bool force);

        ModelSrv::ModelLeafString<257> autoloadPath;
        ModelParams<std::uint8_t> param8;
        ModelParams<std::uint16_t> param16; // "Master Tune"
    };

    using AudioInputPartNode = ParamNode<ModelParams<std::uint8_t>, AudioInputPartParam8SpecInterface>;

    // The name has room for 20 characters.
    class SONORAK_TARNCMA_EXPORT MicroTuningNode : public NamedParamNode<21> {
    public:
        MicroTuningNode(ModelSrv::ModelPart* parent, const char* name)
            : NamedParamNode(parent, name, systemMicroTuningParam8Spec) {}

        void initialize(bool force);
    };

    // Each quick setup starts as another one.
    class SONORAK_TARNCMA_EXPORT QuickSetupParam8 : public ModelParams<std::uint8_t> {
    public:
        using ModelParams::ModelParams;

        // Finds its row by the id of the parent node, so this block must hang directly below a
        // quick setup.
        std::uint8_t defaultValue(std::uint16_t index) override;
    };
    class SONORAK_TARNCMA_EXPORT QuickSetupNode : public NamedParamNode<9, QuickSetupParam8> {
    public:
        QuickSetupNode(ModelSrv::ModelPart* parent, const char* name)
            : NamedParamNode(parent, name, systemQuickSetupParam8Spec) {}

        // Eight blanks, the full length of the name. This overload hides the inherited one that
        // takes a text.
        void initialize(bool force) { NamedParamNode::initialize("        ", force); }
    };

    SystemParameterModel(EvtSrv::EventPortManager* manager, const SystemModelSpec& spec);

    void initialize(bool force);

    // Asked of the array itself, so it can't differ from the number of elements there.
    std::uint16_t getAudioInputPartSum() { return audioInputParts.getElementSum(); }
    std::uint16_t getMicroTuningSum() { return microTunings.getElementSum(); }
    std::uint16_t getQuickSetupSum() { return quickSetups.getElementSum(); }

    SystemNode system;
    ModelSrv::ModelNodeArray<AudioInputPartNode, 0> audioInputParts;
    ADInsertionNode adInsertion;
    MasterEqNode masterEq;
    MasterEffectNode masterEffect;
    ModelSrv::ModelNodeArray<MicroTuningNode, 0> microTunings;
    Param8Node sequencer;
    ModelSrv::ModelNodeArray<QuickSetupNode, 0> quickSetups;
    Param8Node remote;
};

} // namespace CMA
