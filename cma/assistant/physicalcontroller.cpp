/*
 * Reads the settings of the instrument's assignable controllers and carries out a value that
 * arrives for one of them. A fixed table ties each controller to its control number in the
 * system's parameters and to its receive switch in a part. A value is first checked against the
 * current mode and the part's switches, then sent to the tone generator as a control change. Knobs
 * and assignable switches also write their new position into the models.
 */
#include "cma/assistant/physicalcontroller.h"

#include "cma/assistant/assistant.h"
#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"

namespace CMA {

std::span<const PhysicalController> PhysicalController::all() {
    using Part = MultiPartParam8::Element;
    using System = SystemParam8::Element;
    // clang-format off
    static constexpr PhysicalController controllers[] = {
        {FootControl1,         FootControl, System::Fc1ControlNumber,        Part::ReceiveFc1},
        {FootControl2,         FootControl, System::Fc2ControlNumber,        Part::ReceiveFc2},
        {FootSwitchAssignable, FootSwitch,  System::FsAssign,                Part::ReceiveFs},
        {Ribbon,               Free,        System::RbControlNumber,         Part::ReceiveRb},
        {Assign1Control,       Free,        System::Assign1ControlNumber,    Part::ReceiveAssignableKnob1},
        {Assign2Control,       Free,        System::Assign2ControlNumber,    Part::ReceiveAssignableKnob2},
        {AssignableSwitch1,    Free,        System::AssignableSwitch1Assign, Part::ReceiveAssignableSwitch1},
        {AssignableSwitch2,    Free,        System::AssignableSwitch2Assign, Part::ReceiveAssignableSwitch2},
        {BreathControl,        Free,        System::BcControlNumber,         Part::ReceiveBc},
    };
    // clang-format on
    return controllers;
}

// An assignment above 95 reads as off here: 95 gives 95, but 96 gives 0.
std::uint8_t PhysicalController::getControlNumber(const Assistant& assistant) const {
    constexpr std::uint8_t LastControlNumber = 95; // what follows are functions of the instrument's panel
    const auto number = assistant.getSystemModel()->system.param8.value(controlNumber);
    return number <= LastControlNumber ? number : 0;
}

// The channel is used both as the part's index and as the low bits of the status byte, so it has
// to stay within 0 to 15.
std::uint32_t PhysicalController::execControl(Assistant& assistant, std::uint8_t value,
                                              std::uint16_t groupWord, std::uint8_t channel) const {
    // The status is held until the method returns, so it covers both the sending and the writing
    // of the knob's value.
    const bool isKnob = id == Assign1Control || id == Assign2Control;
    // The knob's new value isn't to come back as another control change.
    const ActionStatusScope scope(assistant.getActionStateTool(), isKnob ? ActionStatus_AssignControl : 0);
    // This comes before the check of reception, so the switch's position is stored even when the
    // part ignores the controller and the answer is ModelRes_DoNothing.
    if (id == AssignableSwitch1 || id == AssignableSwitch2) showSwitch(assistant, value, channel);
    if (!isReceived(assistant, channel)) return ModelSrv::ModelRes_DoNothing;

    // The controller's id takes the place of the control number; channel 3 gives the status byte
    // 0xB3.
    assistant.sendToTg(Assistant::tgiMidiCommandOfPhyController(), 0xB0 | channel, id, value);
    if (isKnob && groupWord != GroupId_Edit) showKnob(assistant, value, channel);
    return ModelSrv::ModelRes_Success;
}

// In the voice mode the switches of the parts don't count. Otherwise the part has to receive
// control changes in general and this controller in particular.
bool PhysicalController::isReceived(const Assistant& assistant, std::uint8_t channel) const {
    if (assistant.isStateVoice()) return true;
    auto& part = assistant.getMultiModel()->parts.getElement(channel)->param8;
    return part.value(MultiPartParam8::ReceiveControlChange) != 0 && part.value(receiveSwitch) != 0;
}

// The value belongs to the voice's common block only for channel 0 in the voice mode; in all other
// cases it goes to the part of the multi.
void PhysicalController::showKnob(Assistant& assistant, std::uint8_t value, std::uint8_t channel) const {
    const bool first = id == Assign1Control;
    if (assistant.isStateVoice() && channel == 0) {
        const auto knob =
            first ? VoiceCommonParam8::AssignableKnob1Value : VoiceCommonParam8::AssignableKnob2Value;
        assistant.getVoiceModel(0)->common.param8.writeAnyway(knob, value);
    } else {
        const auto knob =
            first ? MultiPartParam8::AssignableKnob1Value : MultiPartParam8::AssignableKnob2Value;
        assistant.getMultiModel()->parts.getElement(channel)->param8.writeAnyway(knob, value);
    }
}

// The switch is stored as on or off, split at the middle of the range: 63 gives 0 and 64 gives 1.
void PhysicalController::showSwitch(Assistant& assistant, std::uint8_t value, std::uint8_t channel) const {
    const auto element =
        id == AssignableSwitch1 ? ADD::PartParam8::AssignableSwitch1 : ADD::PartParam8::AssignableSwitch2;
    assistant.getAdditionalModel()->parts.getElement(channel)->param8.writeAnyway(element, value >= 64);
}

} // namespace CMA
