#pragma once

#include "cma/models/categoryspecinterface.h"
#include "cma/models/custommodelroot.h"
#include "cma/models/effectnodes.h"
#include "cma/models/paramnode.h"
#include "cma/tables/voicetables.h"

namespace CMA {

struct VoiceModelSpec {
    std::uint16_t partSum;
    std::uint16_t insertionSum;
    std::uint16_t elementSum;
};

class SONORAK_TARNCMA_EXPORT CommonParam8SpecInterface
    : public CategorySpecInterface<ParamSpecTableInterface<std::uint8_t>> {
public:
    CommonParam8SpecInterface()
        : CategorySpecInterface(voiceCommonParam8SpecTable, voiceSubCategoryMaximum) {}

    std::uint32_t valueCount(std::uint16_t i) override;
};

class SONORAK_TARNCMA_EXPORT ElementParam8SpecInterface : public ParamSpecTableInterface<std::uint8_t> {
public:
    ElementParam8SpecInterface() : ParamSpecTableInterface(voiceElementParam8SpecTable) {}

    const char* textOfIndex(std::uint16_t i, std::uint8_t length, std::uint8_t format,
                            std::uint32_t k) override;
};

// The voice of a part as it is being edited: a normal voice, or a drum voice, whose elements are keys. The
// voice type selects what the parameters are; changing it alone changes no other parameter.
class SONORAK_TARNCMA_EXPORT VoiceParameterModel : public CustomModelRoot {
public:
    static constexpr std::uint8_t NormalVoice = 0;
    static constexpr std::uint8_t DrumVoice = 1;
    static constexpr std::uint16_t NormalElementSum = 8; // a drum voice has all elements
    static constexpr std::uint16_t MetronomePart = 16;

    class SONORAK_TARNCMA_EXPORT CommonNode : public ModelSrv::ModelNode {
        CommonParam8SpecInterface m_param8Spec;

    public:
        CommonNode(ModelSrv::ModelPart* parent, const char* name);

        void initialize(std::uint8_t voiceType, bool force);

        ModelLeafStr<21> name;
        ModelSrv::ModelLeafLimit<std::uint8_t, 0, 1> type;
        ModelParams<std::uint8_t> param8;
    };

    class SONORAK_TARNCMA_EXPORT InsertionNode : public ModelSrv::ModelNode {
        ParamSpecTableInterface<std::uint8_t> m_param8Spec;
        EffectParameterSpecTableInterface m_param16Spec;

    public:
        InsertionNode(ModelSrv::ModelPart* parent, const char* name, std::uint16_t blockSum,
                      ModelSrv::ModelPart* voiceType);

        void initialize(bool force);

        ModelParams<std::uint8_t> param8;
        EffectNodeParams param16; // the vocoder
        BlockNodeArray blocks;
    };

    class SONORAK_TARNCMA_EXPORT ElementNode : public ModelSrv::ModelNode {
    public:
        // Keeps the break points of a scaling curve in order and the EQ frequency in the range of its type.
        class SONORAK_TARNCMA_EXPORT ExceptionalParam8 : public ModelParams<std::uint8_t> {
        public:
            using ModelParams::ModelParams;

            // Off while a whole element is written, whose parameters agree only at the end.
            void changeCorrectType(bool correct) { m_correcting = correct; }

            std::uint8_t defaultValue(std::uint16_t index) override;
            bool correctValue(std::uint8_t* value, std::uint16_t index) override;

        private:
            int correctBreakPoint(int value, std::uint16_t index, std::uint16_t first);

            bool m_correcting = true;
        };

        ElementNode(ModelSrv::ModelPart* parent, const char* name, ElementParam8SpecInterface& param8Spec,
                    ParamSpecTableInterface<std::uint16_t>& param16Spec);

        void initialize(bool force);

        ExceptionalParam8 param8;
        ModelParams<std::uint16_t> param16;
    };

    class SONORAK_TARNCMA_EXPORT AuditionNode : public ModelSrv::ModelNode {
        ParamSpecTableInterface<std::uint8_t> m_param8Spec;
        ParamSpecTableInterface<std::uint16_t> m_param16Spec;

    public:
        AuditionNode(ModelSrv::ModelPart* parent, const char* name);

        void initialize(bool force);

        ModelParams<std::uint8_t> param8;
        ModelParams<std::uint16_t> param16;
    };

    VoiceParameterModel(EvtSrv::EventPortManager* manager, std::uint16_t part, const VoiceModelSpec& spec);

    // Makes it the initial voice of the type.
    void initialize(std::uint8_t voiceType, bool force = false);
    // While off, the voice keeps its values whatever is written, but for its type.
    void enableUpdate(bool enable);

    std::uint16_t getPart() const { return m_part; }
    std::uint16_t getElementSum() override { return elements.getElementSum(); }
    // How many of them a voice of the type has.
    std::uint16_t getElementSumOf(std::uint8_t voiceType);
    // A type that there isn't, as a damaged file may hold it, counts as that of a normal voice.
    std::uint8_t getVoiceType() {
        return storedValue<std::uint8_t>(common.type, 0) == DrumVoice ? DrumVoice : NormalVoice;
    }

private:
    std::uint16_t m_part;
    ElementParam8SpecInterface m_elementParam8Spec;
    ParamSpecTableInterface<std::uint16_t> m_elementParam16Spec{voiceElementParam16SpecTable};

public:
    CommonNode common;
    InsertionNode insertion;
    ModelSrv::ModelNodeArray<ElementNode, 0> elements;
    AuditionNode audition;
};

} // namespace CMA
