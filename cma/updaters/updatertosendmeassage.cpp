/*
 * Sends a changed name as one message per position before marking the edit, and passes knob values
 * on under their assigned controller number.
 */
#include "cma/updaters/updatertosendmeassage.h"

#include "cma/models/systemparametermodel.h"

namespace CMA {

void StringUpdaterToSendMIDIMeassage::update(ModelSrv::ModelPart* part, const char* text,
                                             std::uint16_t index) {
    if (isTgiBulkExecut()) return;
    if (isEnebleSendMidiMessage()) sendText(part, text);
    if (isEnebleExecEditFlag()) execEditFlag(part, index);
}

void StringUpdaterToSendMIDIMeassage::sendText(ModelSrv::ModelPart* part, const char* text) {
    // The pointer stops at the terminator, so a shorter name overwrites old characters: "AB" in
    // four positions goes out as 65, 66, 0, 0. Longer text is cut off.
    for (std::uint16_t position = 0; position < m_spec.parameterSum(); ++position)
        sendMidiMessage(part, static_cast<std::uint8_t>(*text ? *text++ : 0), position);
}

void receiveAssignableKnob(Assistant& assistant, std::uint16_t controlNumberParameter, std::uint8_t value,
                           std::uint8_t part) {
    if (assistant.getActionStateTool().isStatus(ActionStatus_AssignControl)) return;
    const auto number = assistant.getSystemModel()->system.param8.value(controlNumberParameter);
    // 0 means unassigned, so no knob can reach controller 0.
    if (number != 0) assistant.receiveControlChange(number, value, GroupId_Edit, part);
}

} // namespace CMA
