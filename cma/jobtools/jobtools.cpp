#include "cma/jobtools/jobtools.h"

#include "cma/assistant/actionstatemanagementtool.h"
#include "cma/assistant/generalstatemanagementtool.h"
#include "cma/assistant/groupidmanagementtool.h"
#include "cma/assistant/sendmessagetools.h"
#include "cma/models/temporarycoremodel.h"
#include "cma/tables/elements.h"
#include "contsrv/data.h"

namespace CMA {

namespace {

constexpr std::uint16_t PartSum = 16;

} // namespace

JobTools::JobTools(CoreModel* coreModel, SendMessageTools* sendTools,
                   GeneralStateManagementTool* generalState, ActionStateManagementTool* actionState,
                   GroupIdManagementTool* groupId, RecevedMidiCtrlManagementTool* receivedControl,
                   ContSrv::Work* work, EvtSrv::EventPortManager* manager)
    : m_coreModel(coreModel), m_sendTools(sendTools), m_generalState(generalState),
      m_actionState(actionState), m_groupId(groupId), m_receivedControl(receivedControl), m_work(work),
      m_manager(manager), m_multiCompareBuffer(std::make_unique<ContSrv::Data>()) {
    for (std::uint16_t part = 0; part < PartSum; ++part)
        m_voiceCompareBuffers.push_back(std::make_unique<ContSrv::Data>());
}

JobTools::~JobTools() = default;

void JobTools::initMmsEventPort(EvtSrv::EventPort* port, std::uint32_t clientIndex) {
    m_playerPort = port;
    m_playerClientIndex = clientIndex;
}

MultiParameterModel* JobTools::getMultiModel() const {
    return m_coreModel->getMultiModel();
}
VoiceParameterModel* JobTools::getVoiceModel(std::uint16_t part) const {
    return m_coreModel->getVoiceModel(part);
}
VoiceParameterModelMap* JobTools::getVoiceModels() const {
    return m_coreModel->getVoiceModels();
}
VoiceParameterModel* JobTools::getMetronomeModel() const {
    return m_coreModel->getMetronomeModel();
}
WaveParameterModel* JobTools::getWaveformModel() const {
    return m_coreModel->getWaveformModel();
}
ArpeggioParameterModel* JobTools::getArpeggioModel() const {
    return m_coreModel->getArpeggioModel();
}
SystemParameterModel* JobTools::getSystemModel() const {
    return m_coreModel->getSystemModel();
}
MasterParameterModel* JobTools::getMasterModel() const {
    return m_coreModel->getMasterModel();
}
RemoteParameterModel* JobTools::getRemoteModel() const {
    return m_coreModel->getRemoteModel();
}
AdditionalParameterModel* JobTools::getAdditionalModel() const {
    return m_coreModel->getAdditionalModel();
}

ContSrv::Data* JobTools::getMultiCompareBuffer(bool rewind) {
    if (rewind) m_multiCompareBuffer->rewind();
    return m_multiCompareBuffer.get();
}
ContSrv::Data* JobTools::getVoiceCompareBuffer(std::uint16_t part, bool rewind) {
    if (part >= m_voiceCompareBuffers.size()) return nullptr;
    if (rewind) m_voiceCompareBuffers[part]->rewind();
    return m_voiceCompareBuffers[part].get();
}

void JobTools::suspendOutputMidi() {
    suspendOutputMidi(GroupId_Silent);
}
void JobTools::suspendOutputMidi(std::uint16_t groupId) {
    m_groupId->pushGroupId(groupId);
}
void JobTools::resumeOutputMidi() {
    m_groupId->popGroupId();
}
std::uint16_t JobTools::currentGroupId() const {
    return m_groupId->getGroupId();
}

std::uint32_t JobTools::currentState() const {
    return m_generalState->generalState();
}
bool JobTools::isStateVoice() const {
    return m_generalState->isStateVoice();
}
bool JobTools::isStatePerformance() const {
    return m_generalState->isStatePerformance();
}
bool JobTools::isStateMulti() const {
    return m_generalState->isStateMulti();
}
bool JobTools::isStateDemo() const {
    return m_generalState->isStateDemo();
}
bool JobTools::isStateMaster() const {
    return m_generalState->isStateMaster();
}
bool JobTools::isStateRemote() const {
    return m_generalState->isStateRemote();
}

void JobTools::changeStatus(std::uint32_t mask, bool on) {
    on ? m_actionState->setStatus(mask) : m_actionState->resetStatus(mask);
}
// What is left of the last transfer isn't part of the next one.
void JobTools::changeStatusSendTgiType(bool on) {
    changeStatus(ActionStatus_VoiceTransfer, on);
    m_sendTools->getTgiBuffer()->resetUsed();
    m_sendTools->getVoiceTgiBuffer()->resetUsed();
}
void JobTools::changeStatusSendTgiTypeToWaveform(bool on) {
    changeStatus(ActionStatus_WaveformTransfer, on);
    m_sendTools->getWaveformTgiBuffer()->resetUsed();
}
void JobTools::changeStatusReflectMasterExecut(bool on) {
    changeStatus(ActionStatus_ReflectMaster, on);
    m_coreModel->enableSystemCorrect(!on);
}
void JobTools::changeStatusReflectRemoteExecut(bool on) {
    changeStatus(ActionStatus_ReflectRemote, on);
    getAdditionalModel()->remote.param8.write(ADD::RemoteParam8::ReflectFlag, on);
}
void JobTools::changeStatusReflectMultiExecut(bool on) {
    changeStatus(ActionStatus_ReflectMulti, on);
}
void JobTools::changeStatusReflectVoiceExecut(bool on) {
    changeStatus(ActionStatus_ReflectVoice, on);
}
void JobTools::changeStatusReflectWaveformExecut(bool on) {
    changeStatus(ActionStatus_ReflectWaveform, on);
}

bool JobTools::isStatusSendTgiType() const {
    return m_actionState->isStatus(ActionStatus_VoiceTransfer);
}
bool JobTools::isStatusSendTgiTypeToWaveform() const {
    return m_actionState->isStatus(ActionStatus_WaveformTransfer);
}
bool JobTools::isStatusReflectMasterExecut() const {
    return m_actionState->isStatus(ActionStatus_ReflectMaster);
}
bool JobTools::isStatusReflectMultiExecut() const {
    return m_actionState->isStatus(ActionStatus_ReflectMulti);
}
bool JobTools::isStatusReflectVoiceExecut() const {
    return m_actionState->isStatus(ActionStatus_ReflectVoice);
}
bool JobTools::isStatusReflectWaveformExecut() const {
    return m_actionState->isStatus(ActionStatus_ReflectWaveform);
}

void JobTools::enableRemoteChangeFromParamUpdate(bool on) {
    m_coreModel->enableRemoteChange(on);
}
void JobTools::enableMasterProgramChangeFromParamUpdate(bool on) {
    m_coreModel->enableMasterProgramChange(on);
}
void JobTools::enablePerfChangeFromParamUpdate(bool on) {
    m_coreModel->enablePerformanceChange(on);
}
// Of all parts, as there is one updater for them.
void JobTools::enableProgramChangeFromParamUpdate(std::uint16_t, bool on) {
    m_coreModel->enableProgramChange(on);
    m_coreModel->enableVoiceCommonCorrect(on);
}
void JobTools::enableWaveformChangeFromParamUpdate(std::uint16_t, std::uint16_t, bool on) {
    m_coreModel->enableWaveformChange(on);
    m_coreModel->enableVoiceElementCorrect(on);
}
void JobTools::enableMetronomeChangeFromParamUpdate(bool on) {
    m_coreModel->enableMetronomeChange(on);
}
void JobTools::enableCurrentNumberParamCorrect(bool on) {
    m_coreModel->enableCurrentNumberCorrect(on);
}

} // namespace CMA
