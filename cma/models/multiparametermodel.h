#pragma once

#include "cma/models/audioinputpartspecinterface.h"
#include "cma/models/categoryspecinterface.h"
#include "cma/models/custommodelroot.h"
#include "cma/models/effectnodes.h"
#include "cma/models/mastereqnode.h"
#include "cma/models/paramnode.h"
#include "cma/models/programselector.h"
#include "cma/tables/multitables.h"

namespace CMA {

struct MultiModelSpec {
    std::uint16_t partSum;
    std::uint16_t audioInputPartSum;
    std::uint16_t adInsertionSum;
};

using MultiCommonParam8SpecInterface = CategorySpecInterface<ParamSpecInterface<std::uint8_t>>;

// Shows a program with its place in the bank where there is room for it.
class SONORAK_TARNCMA_EXPORT PartVoiceSpecInterface : public ParamSpecInterface<std::uint8_t> {
public:
    PartVoiceSpecInterface() : ParamSpecInterface(multiPartVoiceParam8Spec) {}

    const char* textOfIndex(std::uint16_t i, std::uint8_t length, std::uint8_t format,
                            std::uint32_t k) override;
};

// The last output of a part is that of its voice, which is called "drum" where the part plays a drum voice.
class SONORAK_TARNCMA_EXPORT PartParam8SpecInterface : public ParamSpecInterface<std::uint8_t> {
public:
    explicit PartParam8SpecInterface(ModelSrv::ModelPart* voice)
        : ParamSpecInterface(multiPartParam8Spec), m_voice(voice) {}

    const char* textOfIndex(std::uint16_t i, std::uint8_t length, std::uint8_t format,
                            std::uint32_t k) override;

private:
    ModelSrv::ModelPart* m_voice;
};

// The multi as it is being edited, and in performance mode the performance. At most eight of its parts and
// the A/D input can have their insertion effect switched on; one more is switched off again.
class SONORAK_TARNCMA_EXPORT MultiParameterModel : public CustomModelRoot {
public:
    static constexpr std::uint16_t PerformancePartSum = 4;

    class SONORAK_TARNCMA_EXPORT CommonNode
        : public NamedParamNode<21, ModelParams<std::uint8_t>, MultiCommonParam8SpecInterface> {
    public:
        CommonNode(ModelSrv::ModelPart* parent, const char* name)
            : NamedParamNode(parent, name, multiCommonParam8Spec, performanceSubCategoryMaximum) {}

        void initialize(bool force) { NamedParamNode::initialize("Initialized Multi", force); }
    };

    class SONORAK_TARNCMA_EXPORT PartNode : public ModelSrv::ModelNode {
        PartVoiceSpecInterface m_voiceSpec;
        PartParam8SpecInterface m_param8Spec;

    public:
        class SONORAK_TARNCMA_EXPORT ExceptionalParam8 : public ModelParams<std::uint8_t> {
        public:
            using ModelParams::ModelParams;

            std::uint8_t defaultValue(std::uint16_t index) override;
            bool correctValue(std::uint8_t* value, std::uint16_t index) override;
        };

        PartNode(ModelSrv::ModelPart* parent, const char* name);

        void initialize(bool force);
        ProgramSelector programs(bool withMixingVoices);

        ModelParams<std::uint8_t> voice; // bank select MSB and LSB, program
        Param8Node eq;
        ExceptionalParam8 param8;
    };

    class SONORAK_TARNCMA_EXPORT AudioInputPartParam8 : public ModelParams<std::uint8_t> {
    public:
        using ModelParams::ModelParams;

        bool correctValue(std::uint8_t* value, std::uint16_t index) override;
    };
    using AudioInputPartNode = ParamNode<AudioInputPartParam8, AudioInputPartParam8SpecInterface>;

    MultiParameterModel(EvtSrv::EventPortManager* manager, const MultiModelSpec& spec);

    void initialize(bool force);
    // While off, the multi keeps its values whatever is written.
    void enableUpdate(bool enable);
    // Call it before a multi is loaded, or the switches of the old one take the room.
    void insertionSwitchAllOff();

    std::uint16_t getPartSum() { return parts.getElementSum(); }
    std::uint16_t getAudioInputPartSum() { return audioInputParts.getElementSum(); }
    std::uint16_t getInsertionEffectSum() { return adInsertion.blocks.getElementSum(); }

    // Places in the bank select tables. An index is 0xFFFF where there is none; `count` gets the number of
    // banks considered.
    static bool checkBankSelect(std::uint8_t msb, std::uint8_t lsb, bool withMixingVoices);
    static bool getBankSelectIndx(std::uint8_t msb, std::uint8_t lsb, std::uint16_t& index,
                                  std::uint16_t& count, bool withMixingVoices);
    static bool getBankSelectMsbLsb(std::uint8_t& msb, std::uint8_t& lsb, std::uint16_t index,
                                    bool withMixingVoices);
    static bool checkPerfBankSelect(std::uint8_t msb, std::uint8_t lsb);
    static bool getPerfBankSelectIndx(std::uint8_t msb, std::uint8_t lsb, std::uint16_t& index,
                                      std::uint16_t& count);
    static bool getPerfBankSelectMsbLsb(std::uint8_t& msb, std::uint8_t& lsb, std::uint16_t index);

    CommonNode common;
    ReverbNode reverb;
    ChorusNode chorus;
    ADInsertionNode adInsertion;
    MasterEqNode masterEq;
    MasterEffectNode masterEffect;
    ModelSrv::ModelNodeArray<PartNode, 0> parts;
    ModelSrv::ModelNodeArray<AudioInputPartNode, 0> audioInputParts;

private:
    template <typename Operation>
    void forEachInsertionSwitch(Operation operation);
    std::uint8_t correctInsertionSwitch(std::uint8_t stored, std::uint8_t wanted);
};

} // namespace CMA
