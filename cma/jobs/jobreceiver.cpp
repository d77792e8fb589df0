#include "cma/jobs/jobreceiver.h"

#include "cma/jobtools/jobtools.h"
#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"
#include "syssrv/evtsrv/memoryholder.h"

namespace CMA {

std::uint32_t JobReceiver::receiveEvent(std::uint32_t eventType, EvtSrv::MemoryHolder* arg,
                                        EvtSrv::MemoryHolder* ret) {
    if (eventType != m_eventType) return JOB::Result_DoNothing;
    if (!arg) return execEvent(nullptr, ret);
    const auto kind = arg->read<std::uint8_t>();
    return kind <= 1 ? execEvent(arg, ret) : execOther(arg, ret, kind);
}

JobReceiver* JobReceiver::getSubReceiver(std::uint32_t eventType) const {
    for (auto* receiver : m_subReceivers) {
        if (receiver->m_eventType == eventType) return receiver;
        if (auto* found = receiver->getSubReceiver(eventType)) return found;
    }
    return nullptr;
}

std::uint32_t JobReceiver::execSubEvent(std::uint32_t eventType, EvtSrv::MemoryHolder* arg,
                                        EvtSrv::MemoryHolder* ret) {
    auto* receiver = getSubReceiver(eventType);
    if (!receiver) return JOB::Result_Void;
    if (arg) arg->rewind();
    return receiver->receiveEvent(eventType, arg, ret);
}

AdditionalParameterModel* JobReceiver::getAddModel() const {
    return m_tools->getAdditionalModel();
}
SystemParameterModel* JobReceiver::getSysModel() const {
    return m_tools->getSystemModel();
}
MultiParameterModel* JobReceiver::getMltModel() const {
    return m_tools->getMultiModel();
}
ArpeggioParameterModel* JobReceiver::getArpModel() const {
    return m_tools->getArpeggioModel();
}
VoiceParameterModel* JobReceiver::getVceModel(std::uint16_t part) const {
    return m_tools->getVoiceModel(part);
}
MasterParameterModel* JobReceiver::getMstModel() const {
    return m_tools->getMasterModel();
}
RemoteParameterModel* JobReceiver::getRmtModel() const {
    return m_tools->getRemoteModel();
}
WaveParameterModel* JobReceiver::getWvfModel() const {
    return m_tools->getWaveformModel();
}
VoiceParameterModel* JobReceiver::getMtrModel() const {
    return m_tools->getMetronomeModel();
}

std::uint32_t JobReceiver::currentState() const {
    return m_tools->currentState();
}
bool JobReceiver::isStateVoice() const {
    return m_tools->isStateVoice();
}
bool JobReceiver::isStatePerformance() const {
    return m_tools->isStatePerformance();
}
bool JobReceiver::isStateMulti() const {
    return m_tools->isStateMulti();
}
bool JobReceiver::isStateDemo() const {
    return m_tools->isStateDemo();
}
bool JobReceiver::isStateMaster() const {
    return m_tools->isStateMaster();
}
bool JobReceiver::isStateRemote() const {
    return m_tools->isStateRemote();
}
bool JobReceiver::isStateCompare() const {
    return getAddModel()->common.param8.value(ADD::CommonParam8::CompareStateFlag) != 0;
}

// Null in a mode that has no voices.
ModelParams<std::uint8_t>* JobReceiver::voiceSelection(std::uint16_t part) const {
    if (isStateVoice()) return &getAddModel()->voice.param8;
    const bool hasParts = isStatePerformance() || isStateMulti() || isStateDemo();
    return hasParts ? &getMltModel()->parts.getElement(part)->voice : nullptr;
}

std::uint32_t JobReceiver::getCurrentVoiceContentNumber(std::uint16_t part, std::uint8_t& msb,
                                                        std::uint8_t& lsb, std::uint8_t& program) const {
    msb = lsb = program = 0;
    auto* selection = voiceSelection(part);
    if (!selection) return JOB::Result_CurrentStateError;
    msb = selection->value(ProgramSelector::Msb);
    lsb = selection->value(ProgramSelector::Lsb);
    program =
        selection->value(isStateVoice() ? ProgramSelector::CurrentNumber : ProgramSelector::ProgramNumber);
    return JOB::Result_Success;
}

std::uint32_t JobReceiver::getCurrentVoiceContentNumber(std::uint16_t part) const {
    std::uint8_t msb;
    std::uint8_t lsb;
    std::uint8_t program;
    getCurrentVoiceContentNumber(part, msb, lsb, program);
    return JobTools::getVoiceContentNumber(msb, lsb, program);
}

std::uint32_t JobReceiver::setCurrentVoiceContentNumber(std::uint16_t part, std::uint8_t msb,
                                                        std::uint8_t lsb, std::uint8_t program,
                                                        bool keepProgramChange) {
    if (!ProgramBanks::ofVoices(isStateMulti()).contains({msb, lsb}, program))
        return JOB::Result_ArgumentError;
    if (!keepProgramChange) m_tools->enableProgramChangeFromParamUpdate(part, false);
    if (auto* selection = voiceSelection(part)) {
        const bool force = isStateVoice();
        selection->write(ProgramSelector::Msb, msb, force);
        selection->write(ProgramSelector::Lsb, lsb, force);
        selection->write(isStateVoice() ? ProgramSelector::CurrentNumber : ProgramSelector::ProgramNumber,
                         program, force);
    }
    if (!keepProgramChange) m_tools->enableProgramChangeFromParamUpdate(part, true);
    return JOB::Result_Success;
}

} // namespace CMA
