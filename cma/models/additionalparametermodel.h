#pragma once

#include "cma/models/custommodelroot.h"
#include "cma/models/paramnode.h"
#include "cma/models/programselector.h"
#include "cma/tables/additionaltables.h"
#include "syssrv/modelsrv/modelnodearray.h"

namespace CMA {

// The state of the editor beside the parameters of the instrument: what is selected, edited, compared, muted
// and bypassed.
class SONORAK_TARNCMA_EXPORT AdditionalParameterModel : public CustomModelRoot {
public:
    static constexpr std::uint16_t PartSum = 16;
    static constexpr std::uint16_t ElementSum = 8;

    // The block of the multi and of each part that knows whether its program is edited. A program can be
    // compared with the stored one only after it was edited, and is edited again afterwards.
    class SONORAK_TARNCMA_EXPORT EditStateParam8 : public ModelParams<std::uint8_t> {
    public:
        enum EditState : std::uint8_t { Unedited, Edited, Comparing };
        static constexpr std::uint16_t ModeEditCompare = 2;

        using ModelParams::ModelParams;

        void initialize(bool force);
        bool correctValue(std::uint8_t* value, std::uint16_t index) override;
    };
    using CommonNode = ParamNode<EditStateParam8>;

    class SONORAK_TARNCMA_EXPORT PartNode : public CommonNode {
    public:
        PartNode(ModelSrv::ModelPart* parent, const char* name)
            : CommonNode(parent, name, ADD::partParam8Spec),
              elements(this, "elements", ElementSum, ADD::elementParam8Spec) {}

        void initialize(bool force);

        ModelSrv::ModelNodeArray<Param8Node, ElementSum> elements;
    };

    // The program that is selected in voice mode.
    class SONORAK_TARNCMA_EXPORT VoiceNode : public Param8Node {
    public:
        VoiceNode(ModelSrv::ModelPart* parent, const char* name)
            : Param8Node(parent, name, ADD::voiceParam8Spec) {}

        ProgramSelector programs();
    };

    // Asks for the comparison with 1 and ends it with 0.
    class SONORAK_TARNCMA_EXPORT ComparableNode : public Param8Node {
    public:
        ComparableNode(ModelSrv::ModelPart* parent, const char* name, std::span<const ParamSpec8> table)
            : Param8Node(parent, name, table), tryComparison(this, "Try Comparison") {}

        void initialize(bool force);

        ModelSrv::ModelLeafLimit<std::uint8_t, 0, 1> tryComparison;
    };

    class SONORAK_TARNCMA_EXPORT PerformanceNode : public ComparableNode {
    public:
        PerformanceNode(ModelSrv::ModelPart* parent, const char* name)
            : ComparableNode(parent, name, ADD::perfParam8Spec) {}

        ProgramSelector programs();
    };

    // The panels of the modelled effects, and the effects whose level meters they show.
    class SONORAK_TARNCMA_EXPORT OstraNode : public Param8Node {
    public:
        OstraNode(ModelSrv::ModelPart* parent, const char* name)
            : Param8Node(parent, name, ADD::ostraParam8Spec),
              monitor(this, "monitor", 2, ADD::ostraMonitorParam8Spec) {}

        void initialize(bool force);

        ModelSrv::ModelNodeArray<Param8Node, 2> monitor;
    };

    class SONORAK_TARNCMA_EXPORT TempoNode : public Param8Node {
        ParamSpecInterface<std::uint16_t> m_param16Spec{ADD::tempoParam16Spec};

    public:
        TempoNode(ModelSrv::ModelPart* parent, const char* name)
            : Param8Node(parent, name, ADD::tempoParam8Spec), param16(this, "param16", &m_param16Spec) {}

        void initialize(bool force);

        ModelParams<std::uint16_t> param16; // "Internal Tempo"
    };

    explicit AdditionalParameterModel(EvtSrv::EventPortManager* manager);

    void initialize(bool force);

    CommonNode common;
    ModelSrv::ModelNodeArray<PartNode, PartSum> parts;
    VoiceNode voice;
    PerformanceNode performance;
    ComparableNode multi;
    Param8Node demo;
    Param8Node master;
    Param8Node remote;
    Param8Node utility;
    Param8Node system;
    OstraNode ostra;
    Param8Node bypass;
    Param8Node dialogResult;
    TempoNode tempo;
    Param8Node favorite;
};

} // namespace CMA
