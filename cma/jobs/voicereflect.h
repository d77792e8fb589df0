#pragma once

#include "cma/jobs/voicerecallbase.h"

namespace CMA {

// Loads a stored voice into a part, or an initial one where none is stored.
class SONORAK_TARNCMA_EXPORT VoiceReflect : public VoiceRecallBase {
public:
    explicit VoiceReflect(JobTools* tools, std::uint32_t eventType = EvtTyp_ReflectOfVoice)
        : VoiceRecallBase(tools, eventType) {}

    // Content number, part and `withRecall`.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;

    // "Program Change Begins" and "Program Change Finish" are announced around it. With `withRecall`, an
    // edited voice is kept for the edit recall, and mute, solo and assignable switches are switched off.
    std::uint32_t reflectVoiceContents(std::uint32_t contentNumber, std::uint16_t part, bool withRecall);
    // Result_OpenContentsError when there is no such voice, or only a part of one: nothing has changed then.
    std::uint32_t reflectVoiceFile(std::uint32_t contentNumber, std::uint16_t part);

protected:
    // What is loaded only for a while leaves the marks of edited programs alone.
    bool keepsEditMarks() const {
        return getEventType() == EvtTyp_TryComparisonOfVoice ||
               getEventType() == EvtTyp_ReflectOfMultiAtPreStore;
    }

private:
    void preReflect(std::uint16_t part, bool withRecall);
    void keepEditedVoice(std::uint16_t part);
    void announce(std::uint16_t part, std::uint16_t element);
};

} // namespace CMA
