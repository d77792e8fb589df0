#pragma once

#include "cma/jobs/comparison.h"
#include "cma/jobs/multirecallbase.h"
#include "cma/models/multiparametermodel.h"

namespace CMA {

class CoreModel;

// Copies something into the edited multi or performance. During a comparison, each copy starts from the
// program as it was at the begin, which comes back at the end.
class SONORAK_TARNCMA_EXPORT MultiCopyBase : public Comparison<MultiRecallBase> {
public:
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;

protected:
    // What is copied belongs to this mode.
    MultiCopyBase(JobTools* tools, std::uint32_t eventType, std::uint32_t mode)
        : Comparison(tools, eventType), m_mode(mode) {}

    std::uint32_t beginComparison(EvtSrv::MemoryHolder& arg) override;
    std::uint32_t endComparison(EvtSrv::MemoryHolder& arg) override;

    virtual std::uint32_t copy(EvtSrv::MemoryHolder& arg) = 0;

    // The blocks of a program: the common one, its parts, the A/D input with its insertion, and the other
    // input. Parts and inputs can be copied to each other.
    std::uint32_t copyEditedBlock(std::uint8_t source, std::uint8_t target);
    std::uint32_t copyStoredBlock(ContSrv::_ContType type, std::uint32_t number, std::uint8_t source,
                                  std::uint8_t target);

    struct Effects {
        bool any() const { return chorus || reverb || masterEffect || masterEq; }

        bool chorus;
        bool reverb;
        bool masterEffect;
        bool masterEq;
    };
    static Effects readEffects(EvtSrv::MemoryHolder& arg);
    void copySystemEffects(MultiParameterModel& from, const Effects& effects);
    void copyMasterEffects(MasterEffectNode& effect, MasterEqNode& eq, const Effects& effects);
    // Those that a stored voice sounds with in voice mode.
    std::uint32_t copyVoiceEffects(BankSelect bank, std::uint8_t program, const Effects& effects);

private:
    std::uint32_t copyMultiPartData(CoreModel& from, std::uint32_t partSum, std::uint8_t source,
                                    std::uint8_t target);
    void recallMultiCommonBlock(CoreModel& from);
    void copyPartData(CoreModel& from, std::uint16_t source, std::uint16_t target);
    void copyAudioInputPartData(CoreModel& from, std::uint16_t source, std::uint16_t target);

    std::uint32_t m_mode;
    EditedMulti m_edited;
};

class SONORAK_TARNCMA_EXPORT JobMixCopyPart : public MultiCopyBase {
public:
    JobMixCopyPart(JobTools* tools, std::uint32_t eventType);

protected:
    // Whether from a stored multi, its number, and the two blocks.
    std::uint32_t copy(EvtSrv::MemoryHolder& arg) override;
};

class SONORAK_TARNCMA_EXPORT JobPerformanceCopyPart : public MultiCopyBase {
public:
    JobPerformanceCopyPart(JobTools* tools, std::uint32_t eventType);

protected:
    // Whether from the edited performance, bank select MSB and LSB and number of a stored one, and the two
    // blocks.
    std::uint32_t copy(EvtSrv::MemoryHolder& arg) override;
};

class SONORAK_TARNCMA_EXPORT JobMixCopyVoice : public MultiCopyBase {
public:
    JobMixCopyVoice(JobTools* tools, std::uint32_t eventType);

protected:
    // Index of the voice's bank, program, and a flag for each of the effects.
    std::uint32_t copy(EvtSrv::MemoryHolder& arg) override;
};

class SONORAK_TARNCMA_EXPORT JobPerformanceCopyVoice : public MultiCopyBase {
public:
    JobPerformanceCopyVoice(JobTools* tools, std::uint32_t eventType);

protected:
    // Bank select MSB and LSB, program, and a flag for each of the effects.
    std::uint32_t copy(EvtSrv::MemoryHolder& arg) override;
};

// Copies a whole performance into a multi. The parts that it plays get one receive channel, as they play
// together.
class SONORAK_TARNCMA_EXPORT JobMixCopyPerf : public MultiCopyBase {
public:
    JobMixCopyPerf(JobTools* tools, std::uint32_t eventType);

protected:
    // Index of the performance's bank, program, a flag for each of the effects, for the A/D insertion and for
    // the insertion switches, and the first of the parts to copy to (16 bits). There may be no room for all.
    std::uint32_t copy(EvtSrv::MemoryHolder& arg) override;

private:
    // A part that the performance doesn't play leaves its place in the multi as it is.
    void copyParts(CoreModel& from, std::uint16_t partSum, std::uint16_t target, bool insertionSwitch);
};

} // namespace CMA
