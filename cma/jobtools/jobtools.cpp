/*
 * Makes scratch models, keeps the edit and compare marks, turns switches off around the loading of
 * programs, and sends mode messages. The marks and most switches live in the additional model,
 * which these methods share. VoiceTransferScope brackets a voice transfer by setting a status and
 * resetting both tone generator buffers at its start, and undoing the status and resetting them
 * again at its end.
 */
#include "cma/jobtools/jobtools.h"

#include "cma/models/actionstatemanagementtool.h"
#include "cma/models/temporarycoremodel.h"
#include "cma/tables/elements.h"
#include "cma/updaters/sendmessagetools.h"

namespace CMA {

// The sizes are read from the live models at the time of the call. With equal counts, a part or
// element index that is valid in one set is valid in the other, and nodes can be copied between
// them one for one.
std::unique_ptr<TemporaryCoreModel> JobTools::createTemporaryModel() {
    auto& multi = *getMultiModel();
    const auto& voices = *m_coreModel->getVoiceModels();
    auto& wave = *m_coreModel->getWaveformModel();
    auto& system = *getSystemModel();
    CoreModelSpec spec;
    spec.multi = {multi.getPartSum(), multi.getAudioInputPartSum(), multi.getInsertionEffectSum()};
    spec.voice = {voices.getPartSum(), voices.getInsBlockSum(), voices.getElementSum()};
    spec.wave = {wave.getPartSum(), wave.getElementSum(), wave.getKeybankSum()};
    spec.system.audioInputPartSum = system.getAudioInputPartSum();
    spec.system.microTuningSum = system.getMicroTuningSum();
    spec.master = {getMasterModel()->getZoneSum()};
    spec.remote = {getRemoteModel()->getControllerSum()};
    return std::make_unique<TemporaryCoreModel>(m_manager, spec);
}

bool JobTools::isComparing() const {
    return getAdditionalModel()->common.param8.value(ADD::CommonParam8::CompareStateFlag) != 0;
}
void JobTools::setCompareStateFlag(bool comparing) {
    getAdditionalModel()->common.param8.write(ADD::CommonParam8::CompareStateFlag, comparing);
}

void JobTools::setMultiEdited(bool edited) {
    getAdditionalModel()->common.param8.write(ADD::CommonParam8::ModeEditCompare, edited);
}
void JobTools::setVoiceEdited(std::uint16_t part, bool edited) {
    getAdditionalModel()->parts.getElement(part)->param8.write(ADD::PartParam8::ModeEditCompare, edited);
}
void JobTools::setMasterEdited(bool edited) {
    getAdditionalModel()->master.param8.write(ADD::MasterParam8::ModeEdit, edited);
}
void JobTools::setRemoteEdited(bool edited) {
    getAdditionalModel()->remote.param8.write(ADD::RemoteParam8::ModeEdit, edited);
}

// The count comes from the multi but indexes the arpeggio's parts, so the arpeggio model needs at
// least as many parts as the multi.
void JobTools::turnoffAllArpeggioSwitch() {
    for (std::uint16_t part = 0; part < getMultiModel()->getPartSum(); ++part)
        getArpeggioModel()->parts.getElement(part)->param8.write(ArpeggioPartParam8::Switch, 0);
}

void JobTools::turnoffMultiMuteSoloSwitch() {
    auto& additional = *getAdditionalModel();
    for (std::uint16_t part = 0; part < AdditionalParameterModel::PartSum; ++part)
        additional.parts.getElement(part)->param8.write(ADD::PartParam8::PartMuteSwitch, 0);
    // Solo is a single value for the whole multi, unlike mute, which each part has for itself;
    // that is why it is written once, outside the loop.
    additional.common.param8.write(ADD::CommonParam8::PartSoloSwitch, 0);
}

// The same split one level down: solo is one value for the part, and mute one for each of its
// elements. Other parts aren't touched.
void JobTools::turnoffVoiceMuteSoloSwitch(std::uint16_t part) {
    auto& node = *getAdditionalModel()->parts.getElement(part);
    node.param8.write(ADD::PartParam8::ElementSoloSwitch, 0);
    for (std::uint16_t i = 0; i < AdditionalParameterModel::ElementSum; ++i)
        node.elements.getElement(i)->param8.write(ADD::ElementParam8::ElementMuteSwitch, 0);
}

void JobTools::turnoffAssignableFuncSwitch(std::uint16_t part) {
    auto& block = getAdditionalModel()->parts.getElement(part)->param8;
    block.write(ADD::PartParam8::AssignableSwitch1, 0);
    block.write(ADD::PartParam8::AssignableSwitch2, 0);
}

// Called with false before a load and with true after it. The second call only resends the
// setting: the assignable switches that the first one turned off stay off.
void JobTools::changeoverControllerReset(bool restore) {
    constexpr std::uint8_t Reset = 1;
    constexpr std::uint16_t ControlledParts = 5;
    auto& block = getSystemModel()->system.param8;
    if (restore) return block.resend(SystemParam8::ControllerReset);
    block.pass(SystemParam8::ControllerReset, Reset);
    m_sendTools->sendTgiTuningResetAll();
    // Only parts 0 to 4 are covered, whatever the number of parts in the multi.
    for (std::uint16_t part = 0; part < ControlledParts; ++part) turnoffAssignableFuncSwitch(part);
}

// Outside its own mode this does nothing, so callers needn't check the state first.
void JobTools::sendSysExGeneralOperateChangeVoice() {
    if (isStateVoice()) m_sendTools->sendSysExGeneralOperateChangeVoice();
}
void JobTools::sendSysExGeneralOperateChangePerf() {
    if (isStatePerformance()) m_sendTools->sendSysExGeneralOperateChangePerf();
}
void JobTools::sendSysExGeneralOperateChangeMulti() {
    if (isStateMulti()) m_sendTools->sendSysExGeneralOperateChangeMulti();
    if (isStateDemo()) m_sendTools->sendSysExGeneralOperateChangeDemo();
}
void JobTools::sendSysExGeneralOperateChangeMaster() {
    if (isStateMaster()) m_sendTools->sendSysExGeneralOperateChangeMaster();
}

// Only a reference to the tools is kept, so they have to outlive the scope.
VoiceTransferScope::VoiceTransferScope(JobTools& tools) : m_tools(tools) {
    tools.getActionStateTool().setStatus(ActionStatus_VoiceTransfer);
    tools.getSendMessageTools()->getTgiBuffer()->resetUsed();
    tools.getSendMessageTools()->getVoiceTgiBuffer()->resetUsed();
}

// Runs on every way out of the block, including an early return, so the status can't stay set
// after a transfer that was given up.
VoiceTransferScope::~VoiceTransferScope() {
    m_tools.getActionStateTool().resetStatus(ActionStatus_VoiceTransfer);
    m_tools.getSendMessageTools()->getTgiBuffer()->resetUsed();
    m_tools.getSendMessageTools()->getVoiceTgiBuffer()->resetUsed();
}

} // namespace CMA
