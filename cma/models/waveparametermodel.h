/*
 * Declares a tree of parameter blocks that runs from parts through elements to keybanks, with its
 * dimensions fixed by a spec at construction. Each node builds its children in its own constructor
 * and passes itself as their parent, while the spec travels down until the keybank count is used
 * up. Beside the tree stand three leaves that tell which part, element and keybank are current.
 */
#pragma once

#include "cma/models/custommodelroot.h"
#include "cma/models/modelparams.h"
#include "cma/models/paramspecinterface.h"
#include "cma/tables/wavetables.h"
#include "syssrv/modelsrv/modelnodearray.h"

namespace CMA {

struct WaveformModelSpec {
    std::uint16_t partSum;
    std::uint16_t elementSum;
    std::uint16_t keybankSum;
};

// The user waveforms as the tone generator sees them, and the one that is being worked on.
class SONORAK_TARNCMA_EXPORT WaveParameterModel : public CustomModelRoot {
public:
    class SONORAK_TARNCMA_EXPORT CommonNode : public ModelSrv::ModelNode {
        // Declared ahead of param16, which gets its address; members are built in the order of
        // their declaration.
        ParamSpecInterface<std::uint16_t> m_param16Spec{waveCommonParam16Spec};

    public:
        CommonNode(ModelSrv::ModelPart* parent, const char* name)
            : ModelNode(parent, name), param16(this, "param16", &m_param16Spec) {}

        ModelParams<std::uint16_t> param16;
    };

    class SONORAK_TARNCMA_EXPORT KeybankNode : public ModelSrv::ModelNode {
        // Each node has its own three specs, one per value width. They precede the blocks that
        // point to them and are destroyed after them.
        ParamSpecInterface<std::uint8_t> m_param8Spec{waveKeybankParam8Spec};
        ParamSpecInterface<std::uint16_t> m_param16Spec{waveKeybankParam16Spec};
        ParamSpecInterface<std::uint32_t> m_param32Spec{waveKeybankParam32Spec};

    public:
        KeybankNode(ModelSrv::ModelPart* parent, const char* name)
            : ModelNode(parent, name), param8(this, "param8", &m_param8Spec),
              param16(this, "param16", &m_param16Spec), param32(this, "param32", &m_param32Spec) {}

        ModelParams<std::uint8_t> param8;
        ModelParams<std::uint16_t> param16;
        ModelParams<std::uint32_t> param32;
    };

    class SONORAK_TARNCMA_EXPORT ElementNode : public ModelSrv::ModelNode {
    public:
        // The keybank count ends here as the size of the array; a KeybankNode needs no more than
        // parent and name.
        ElementNode(ModelSrv::ModelPart* parent, const char* name, std::uint16_t keybankSum)
            : ModelNode(parent, name), common(this, "common"), keybanks(this, "keybanks", keybankSum) {}

        CommonNode common;
        ModelSrv::ModelNodeArray<KeybankNode, 0> keybanks;
    };

    class SONORAK_TARNCMA_EXPORT PartNode : public ModelSrv::ModelNode {
    public:
        // The first number sizes the array, and the second goes on to the constructor of each
        // ElementNode in it.
        PartNode(ModelSrv::ModelPart* parent, const char* name, const WaveformModelSpec& spec)
            : ModelNode(parent, name), elements(this, "elements", spec.elementSum, spec.keybankSum) {}

        ModelSrv::ModelNodeArray<ElementNode, 0> elements;
    };

    WaveParameterModel(EvtSrv::EventPortManager* manager, const WaveformModelSpec& spec);

    // The values come with the waveforms.
    void initialize() {}
    // While on, raw values go to the sender of a block only, and the model keeps its own.
    void enableReflect(bool enable);
    // While off, the model keeps its values whatever is written.
    void enableUpdate(bool enable);

    std::uint16_t getPartSum() const { return m_spec.partSum; }
    std::uint16_t getElementSum() override { return m_spec.elementSum; }
    std::uint16_t getKeybankSum() const { return m_spec.keybankSum; }
    std::uint16_t getCurrentPart() { return storedValue<std::uint8_t>(currentPart, 0); }
    std::uint16_t getCurrentElement() { return storedValue<std::uint8_t>(currentElement, 0); }
    std::uint16_t getCurrentKeybank() { return storedValue<std::uint16_t>(currentKeybank, 0); }
    void setCurrentPart(std::uint16_t part);
    void setCurrentElement(std::uint16_t element);
    void setCurrentKeybank(std::uint16_t keybank) { currentKeybank.setValue(&keybank, false); }

private:
    template <typename Operation>
    void forEachBlock(Operation operation);

    // Has to stay ahead of parts, because the constructor sizes that array from this copy and
    // hands it on to the part nodes.
    WaveformModelSpec m_spec;

public:
    ModelSrv::ModelNodeArray<PartNode, 0> parts;
    // Part and element are kept in 8 bits, hence the casts in their setters; the keybank has 16
    // and is stored without one.
    ModelSrv::ModelLeaf<std::uint8_t> currentPart;
    ModelSrv::ModelLeaf<std::uint8_t> currentElement;
    ModelSrv::ModelLeaf<std::uint16_t> currentKeybank;
};

} // namespace CMA
