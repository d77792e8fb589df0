#include "cma/jobs/voicereflect.h"

#include "cma/assistant/groupidmanagementtool.h"
#include "cma/jobs/argumentmemory.h"
#include "cma/jobs/jobvoiceinit.h"
#include "cma/jobs/switchscope.h"
#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"
#include "contsrv/data.h"

namespace CMA {

std::uint32_t VoiceReflect::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    const auto contentNumber = arg->read<std::uint32_t>();
    const auto part = arg->read<std::uint16_t>();
    const bool withRecall = arg->read<std::uint8_t>() != 0;
    return reflectVoiceContents(contentNumber, part, withRecall);
}

std::uint32_t VoiceReflect::reflectVoiceContents(std::uint32_t contentNumber, std::uint16_t part,
                                                 bool withRecall) {
    preReflect(part, withRecall);
    {
        const SwitchScope reflecting(*m_tools, &JobTools::changeStatusReflectVoiceExecut, true);
        if (reflectVoiceFile(contentNumber, part) != JOB::Result_Success)
            JobVoiceInitBase(m_tools, getEventType()).initializeVoice(part, traceVoiceType(contentNumber));
        reflectWaveformFiles(part);
        if (!keepsEditMarks()) m_tools->clearEditFlagToVoice(part);
    }
    announce(part, ADD::PartParam8::ProgramChangeFinish);
    return JOB::Result_Success;
}

std::uint32_t VoiceReflect::reflectVoiceFile(std::uint32_t contentNumber, std::uint16_t part) {
    ContSrv::Data content;
    const auto result = getVoiceData(contentNumber, content, false);
    if (result == JOB::Result_Success) recallVoiceData(&content, part);
    return result;
}

void VoiceReflect::preReflect(std::uint16_t part, bool withRecall) {
    constexpr std::uint8_t Reset = 1;
    const GroupIdScope scope(m_tools->getGroupIdTool(), GroupId_Mirror);
    announce(part, ADD::PartParam8::ProgramChangeBegins);
    if (!withRecall) return;
    keepEditedVoice(part);
    if (getSysModel()->system.param8.value(SystemParam8::ControllerReset) == Reset)
        m_tools->turnoffAssignableFuncSwitch(part);
    m_tools->turnoffVoiceMuteSoloSwitch(part);
}

void VoiceReflect::keepEditedVoice(std::uint16_t part) {
    using EditState = AdditionalParameterModel::EditStateParam8;
    auto& firstPart = getAddModel()->parts.getElement(0)->param8;
    if (!isStateVoice() || isStateMaster() ||
        firstPart.value(EditState::ModeEditCompare) != EditState::Edited)
        return;
    JOB::ArgumentMemory arg(JOB::Kind_Begin);
    arg.write(part);
    execSubEvent(EvtTyp_JobVoiceRecall, &arg, nullptr);
}

// Neither parameter has another value than the one that it has: being written is what it tells.
void VoiceReflect::announce(std::uint16_t part, std::uint16_t element) {
    auto& block = getAddModel()->parts.getElement(part)->param8;
    block.write(element, block.value(element), true);
}

} // namespace CMA
