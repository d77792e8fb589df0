/*
 * Hands requests for the instrument on to m_sendTools and holds back those that don't fit the
 * moment. Store messages pass only while the current group id is GroupId_Edit, and change messages
 * only in the state they belong to. Copy, waveform and trigger requests pass without such a test.
 * Storing a voice does more: once the send tool reports success, the part's parameters and the
 * physical controllers are set up to suit the new voice, in one way for voice mode and in another
 * for the other states.
 */
#include "cma/assistant/groupidmanagementtool.h"
#include "cma/assistant/sendmessagetools.h"
#include "cma/jobtools/jobtools.h"
#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"

namespace CMA {

namespace {

using Voice = VoiceParameterModel;

// As the divisor of the scaling, it makes a performance level of 127 leave the part's level as it
// is.
constexpr std::uint8_t HighestSendLevel = 127;

} // namespace

// A performance has send levels of its own, by which it scales those of its parts.
std::uint8_t JobTools::getPartSendLevel(std::uint16_t part, std::uint16_t ofPart, std::uint16_t ofMulti) {
    auto& multi = *getMultiModel();
    const auto level = multi.parts.getElement(part)->param8.value(ofPart);
    // Outside performance state the level of the common block plays no role.
    if (!isStatePerformance()) return level;
    // The product is formed before the division, so only the end result is rounded down: 90 * 80 /
    // 127 gives 56.
    return static_cast<std::uint8_t>(multi.common.param8.value(ofMulti) * level / HighestSendLevel);
}
// Both indexes have to name the same send, one in the part's block and one in the common block of
// the multi.
std::uint8_t JobTools::getPartReverbSendLevel(std::uint16_t part) {
    return getPartSendLevel(part, MultiPartParam8::ReverbSend, MultiCommonParam8::ReverbSend);
}
std::uint8_t JobTools::getPartChorusSendLevel(std::uint16_t part) {
    return getPartSendLevel(part, MultiPartParam8::ChorusSend, MultiCommonParam8::ChorusSend);
}

// The instrument stores what the user stores, and nothing else.
void JobTools::sendSysExGeneralOperateStoreInformationMessage(std::uint8_t a, std::uint8_t b,
                                                              std::uint8_t c) {
    // Under another group id the request is dropped without a word to the caller. The other store
    // messages follow the same rule.
    if (currentGroupId() == GroupId_Edit)
        m_sendTools->sendSysExGeneralOperateStoreInformationMessage(a, b, c);
}
void JobTools::sendSysExGeneralOperateStoreSystem() {
    if (currentGroupId() == GroupId_Edit) m_sendTools->sendSysExGeneralOperateStoreSystem();
}
void JobTools::sendSysExGeneralOperateStoreMultiCurrent() {
    if (currentGroupId() == GroupId_Edit) m_sendTools->sendSysExGeneralOperateStoreMultiCurrent();
}
void JobTools::sendSysExGeneralOperateStoreMultiNumber(std::uint8_t number) {
    if (currentGroupId() == GroupId_Edit) m_sendTools->sendSysExGeneralOperateStoreMultiNumber(number);
}
// Unlike the stores above, this isn't tied to the group id.
void JobTools::sendSysExGeneralOperateCopyMixVoice(std::uint8_t number) {
    m_sendTools->sendSysExGeneralOperateCopyMixVoice(number);
}

void JobTools::sendSysExGeneralOperateChangeVoice() {
    if (isStateVoice()) m_sendTools->sendSysExGeneralOperateChangeVoice();
}
void JobTools::sendSysExGeneralOperateChangePerf() {
    if (isStatePerformance()) m_sendTools->sendSysExGeneralOperateChangePerf();
}
void JobTools::sendSysExGeneralOperateChangeMulti() {
    // Outside multi state the request is passed on as one for a demo, which tests the state again.
    // So a demo gets its own message, and a voice, performance or master gets none.
    if (!isStateMulti()) return sendSysExGeneralOperateChangeDemo();
    m_sendTools->sendSysExGeneralOperateChangeMulti();
}
void JobTools::sendSysExGeneralOperateChangeDemo() {
    if (isStateDemo()) m_sendTools->sendSysExGeneralOperateChangeDemo();
}
void JobTools::sendSysExGeneralOperateChangeMaster() {
    if (isStateMaster()) m_sendTools->sendSysExGeneralOperateChangeMaster();
}

// The part and its new voice come to agree once the tone generator has the voice.
void JobTools::storeTgBulkVoice(std::uint16_t part, std::uint8_t voiceType, bool) {
    // The call stands first in the condition, so the metronome's voice is stored too before the
    // method leaves. If the store fails, the part keeps its parameters.
    if (!m_sendTools->storeTgBulkVoice(part, voiceType) || part == Voice::MetronomePart) return;
    // A voice type that is neither of the two leaves the part's parameters alone, but the physical
    // controllers are still set up below.
    const bool isNormal = voiceType == Voice::NormalVoice;
    const bool isDrum = voiceType == Voice::DrumVoice;
    if (isStateVoice()) {
        if (isNormal) initPartParameterWithNormalVoiceChange(part);
        if (isDrum) initPartParameterWithDrumVoiceChange(part);
        // Voice mode ends here, so the reflect status below counts only for the other states.
        return initPhysicalControllerForVoiceMode(part);
    }
    // This status alone decides whether the part's parameters are rewritten or copied anew from
    // the voice.
    if (isStatusReflectMultiExecut()) {
        if (isNormal) rewritePartParamWithNormalVoiceChange(part);
        if (isDrum) rewritePartParamWithDrumVoiceChange(part);
    } else {
        if (isNormal) copyPartParamWithNormalVoiceChange(part);
        if (isDrum) copyPartParamWithDrumVoiceChange(part);
    }
    initPhysicalControllerForMultiMode(part);
}
// The type is read from the voice the part holds now, so that voice must be in the model before
// the call.
void JobTools::storeTgBulkVoice(std::uint16_t part, bool flag) {
    storeTgBulkVoice(part, getVoiceModel(part)->getVoiceType(), flag);
}

void JobTools::storeTgBulkWaveform(std::uint16_t a, std::uint16_t b) {
    m_sendTools->storeTgBulkWaveform(a, b);
}
void JobTools::storeTgPresetWaveform(std::uint16_t a, std::uint16_t b, std::uint16_t c) {
    m_sendTools->storeTgPresetWaveform(a, b, c);
}
void JobTools::storeTgUserWaveform(std::uint16_t a, std::uint16_t b, std::uint16_t) {
    m_sendTools->storeTgUserWaveform(a, b);
}
void JobTools::sendTgBulkWaveform(std::uint16_t part) {
    m_sendTools->sendTgiWaveformBuffer(part);
}
void JobTools::sendTgBulkUserWaveform(std::uint16_t a, std::uint16_t b, const std::uint8_t* data) {
    m_sendTools->sendTgBulkUserWaveform(a, b, data);
}
void JobTools::sendBulkTriggerToNormalVoice(std::uint16_t part) {
    m_sendTools->sendBulkTriggerToNormalVoice(part);
}
void JobTools::sendBulkTriggerToDrumVoice(std::uint16_t part) {
    m_sendTools->sendBulkTriggerToDrumVoice(part);
}

std::uint8_t JobTools::getNumberOfUsingInsUnit() const {
    return InsertionUnitManagementTool::UnitSum;
}
// True exactly when the management tool reports UnitSum units.
bool JobTools::checkNumberOfUsingInsUnit() const {
    return getNumberOfUsingInsUnit() == m_coreModel->getInsertionUnitManagementTool()->getUnitSum();
}

} // namespace CMA
