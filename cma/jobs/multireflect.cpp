/*
 * Turns events into loads: each job reads its arguments in a fixed order and hands them to
 * MultiRecallBase. A program can come in one event, or in steps: a common job first, then a part
 * job for each part, and at last AllPartsDone. The performance jobs refuse to run outside
 * performance mode. The lookup at the end works on a temporary model and leaves the live ones
 * alone.
 */
#include "cma/jobs/multireflect.h"

#include "cma/jobs/modelfreeze.h"
#include "cma/jobtools/jobtools.h"
#include "cma/models/temporarycoremodel.h"

namespace CMA {

// The sender has to write the type, the number and the flag byte in just this order. Success
// doesn't mean that the number was stored, as the load falls back to an initial program.
std::uint32_t MultiReflect::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    const auto type = arg->read<ContSrv::_ContType>();
    const auto number = arg->read<std::uint32_t>();
    const bool withRecall = arg->read<std::uint8_t>() != 0;
    reflectMultiContents(type, number, withRecall);
    return JOB::Result_Success;
}

std::uint32_t MultiReflectAtPreStore::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    const auto number = arg->read<std::uint32_t>();
    // The number becomes current before the load starts. withRecall is fixed to true, so an edited
    // multi goes to the edit recall first.
    m_tools->setCurrentMultiNumber(number);
    reflectMultiContents(ContSrv::ContType_Multi, number, true);
    return JOB::Result_Success;
}

std::uint32_t MultiCommonReflect::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    const auto number = arg->read<std::uint32_t>();
    // Read only to get past it. Without this, withRecall would take the value of the unused byte.
    arg->read<std::uint8_t>();
    const bool withRecall = arg->read<std::uint8_t>() != 0;
    reflectMultiCommonBlock(ContSrv::ContType_Multi, number, withRecall);
    return JOB::Result_Success;
}

std::uint32_t DemoCommonReflect::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    const auto number = arg->read<std::uint32_t>();
    const bool withRecall = arg->read<std::uint8_t>() != 0;
    reflectMultiCommonBlock(ContSrv::ContType_PresetSongMixing, number, withRecall);
    return JOB::Result_Success;
}

std::uint32_t MultiPartReflect::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    const auto part = arg->read<std::uint8_t>();
    // Has to be tested before the range check, which would refuse 16. While comparing, the
    // instrument isn't told, and the job still succeeds.
    if (part == AllPartsDone) {
        if (isStateCompare()) return JOB::Result_Success;
        m_tools->sendSysExGeneralOperateChangeMulti();
        m_tools->sendSysExGeneralOperateChangePerf();
        return JOB::Result_Success;
    }
    // The limit follows the current mode, so a part that is valid in a multi can be refused in a
    // performance.
    if (part >= currentPartSum()) return JOB::Result_ArgumentError;
    // reflectPartVoice() doesn't thaw the models itself; a whole load does that around all its
    // parts.
    const ThawScope thaw(*m_tools);
    reflectPartVoice(part);
    return JOB::Result_Success;
}

std::uint32_t PerformanceReflect::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    // The mode is checked before the argument, so outside performance mode a null argument gives
    // Result_CurrentStateError too.
    if (!isStatePerformance()) return JOB::Result_CurrentStateError;
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    reflectPerformance(readSelection(*arg));
    return JOB::Result_Success;
}

std::uint32_t PerformanceCommonReflect::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    if (!isStatePerformance()) return JOB::Result_CurrentStateError;
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    // Asks for the recall, so an edited performance is kept here, whereas PerformanceReflect
    // replaces it without keeping it.
    reflectMultiCommonBlock(ContSrv::ContType_Performance, contentNumberOf(readSelection(*arg)), true);
    return JOB::Result_Success;
}

std::uint32_t PerformancePartReflect::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) {
    // AllPartsDone works here as well, since the base handles it after the check of the mode.
    return isStatePerformance() ? MultiPartReflect::execEvent(arg, ret) : JOB::Result_CurrentStateError;
}

std::uint32_t GetVceContNumberFromMltCont::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) {
    if (!arg || !ret) return JOB::Result_NoneArgumentBufferError;
    const auto type = arg->read<ContSrv::_ContType>();
    const auto number = arg->read<std::uint32_t>();
    const auto part = arg->read<std::uint16_t>();
    // Written to the reply even when the lookup fails, so the caller finds ContentNumber_Void
    // there and not an old value.
    std::uint32_t voice = ContSrv::ContentNumber_Void;
    const auto result = getVoiceContentNumberOfPart(type, number, part, voice);
    ret->write(voice);
    return result;
}

std::uint32_t GetVceContNumberFromMltCont::getVoiceContentNumberOfPart(ContSrv::_ContType type,
                                                                       std::uint32_t number,
                                                                       std::uint16_t part,
                                                                       std::uint32_t& out) {
    if (type != ContSrv::ContType_Multi && type != ContSrv::ContType_Performance &&
        type != ContSrv::ContType_PresetTemplate)
        return JOB::Result_ArgumentError;
    // The stored program is loaded into a model of its own, which is deleted on each way out.
    const std::unique_ptr<TemporaryCoreModel> stored(m_tools->createTemporaryModel());
    std::uint32_t partSum;
    const auto result = m_tools->loadMultiFromTemporaryModel(stored.get(), type, number, &partSum);
    if (result != JOB::Result_Success) return JOB::Result_OpenContentsError;
    // The limit is that of the stored program and not of the current mode, so a performance can be
    // asked about from multi mode.
    if (part >= partSum) return JOB::Result_ArgumentError;
    auto& voice = stored->getMultiModel()->parts.getElement(part)->voice;
    out =
        JobTools::getVoiceContentNumber(voice.value(ProgramSelector::Msb), voice.value(ProgramSelector::Lsb),
                                        voice.value(ProgramSelector::ProgramNumber));
    return JOB::Result_Success;
}

} // namespace CMA
