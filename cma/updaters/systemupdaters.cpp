/*
 * Handles the system settings that need more than a plain message. A changed byte arrives in
 * update, which settles the side effects of that setting first and then passes the value on for
 * sending. The drawUp methods give a value the form that the tone generator expects where this
 * differs from the stored one.
 */
#include "cma/updaters/systemupdaters.h"

#include "cma/assistant/sendmessagetools.h"

namespace CMA {

namespace {

// What a controller of the instrument sends.
constexpr std::uint16_t controlNumbers[] = {
    SystemParam8::RbControlNumber,         SystemParam8::Assign1ControlNumber,
    SystemParam8::Assign2ControlNumber,    SystemParam8::BcControlNumber,
    SystemParam8::AssignableSwitch1Assign, SystemParam8::AssignableSwitch2Assign,
};
constexpr std::uint8_t ControlNumber_Sustain = 64;

} // namespace

void SystemParam8ConvertUpdater::update(ModelSrv::ModelPart* part, const std::uint8_t& value,
                                        std::uint16_t index) {
    if (index == SystemParam8::AnalogInsertionConnectType) updateToAdInputInsertionConnectType(value);
    const bool isControlNumber = std::ranges::find(controlNumbers, index) != std::end(controlNumbers);
    // This acts on a change to 64, not on one away from it: assigning 65 afterwards releases
    // nothing.
    if (isControlNumber && value == ControlNumber_Sustain) releaseSustain();
    sendMessageToNormal(part, value, index);
}

// The new controller stands where it stands, so what a pedal held before would never end.
void SystemParam8ConvertUpdater::releaseSustain() {
    // One channel for each part that can play. Another state, such as the demo, gives 0, and the
    // loop sends nothing.
    const int channelSum = isStateVoice() ? 1 : isStatePerformance() ? 4 : isStateMulti() ? 16 : 0;
    for (int channel = 0; channel < channelSum; ++channel)
        m_assistant->getSendMessageTools()->sendTgiSustainOff(static_cast<std::uint8_t>(channel));
}

bool SystemParam8ConvertUpdater::drawUpTgIParameterCode(ModelSrv::ModelPart* part, const std::uint8_t& value,
                                                        std::uint16_t index) {
    // The tone generator gets this switch the other way round: 0 becomes 1, and any other value
    // becomes 0.
    const bool isInverted = index == SystemParam8::FootSwitchSustainPedalSelect;
    return MarkingUpdater::drawUpTgIParameterCode(part, isInverted ? std::uint8_t{value == 0} : value, index);
}

bool SystemMicroTuningParam8ConvertUpdater::drawUpTgIParameterCode(ModelSrv::ModelPart* part,
                                                                   const std::uint8_t& value, std::uint16_t) {
    const auto tuning = static_cast<std::uint8_t>(getParentNodeId(part));
    // The stored byte has its zero at 128. Flipping the top bit turns 129 into 1, 128 into 0 and
    // 127 into FF, which is -1 as a signed byte.
    m_tgBuffer->addParameInterface({0, 0, tuning}, std::uint32_t{value ^ 0x80u}); // signed
    return true;
}

} // namespace CMA
