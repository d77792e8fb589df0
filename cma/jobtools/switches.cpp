/*
 * Switches off insertion, arpeggio, mute, solo and assignable functions by writing 0 into the
 * models, and resets the controllers around a program change. Both forms of
 * changeoverControllerReset begin with sendControllerReset. If they are called to restore, they
 * stop there; otherwise they also reset the tuning and the assignable switches, for one part or
 * for several.
 */
#include "cma/assistant/groupidmanagementtool.h"
#include "cma/assistant/sendmessagetools.h"
#include "cma/jobtools/jobtools.h"
#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"

namespace CMA {

namespace {

constexpr std::uint16_t PartSum = AdditionalParameterModel::PartSum;

} // namespace

void JobTools::turnoffAllInsertionSwitch() {
    getMultiModel()->insertionSwitchAllOff();
}

void JobTools::turnoffAllArpeggioSwitch() {
    // The multi sets the number of parts here, while the mute switches below go by the constant of
    // the additional model.
    for (std::uint16_t part = 0; part < getMultiModel()->getPartSum(); ++part)
        getArpeggioModel()->parts.getElement(part)->param8.write(ArpeggioPartParam8::Switch, 0);
}

void JobTools::turnoffMultiMuteSoloSwitch() {
    auto& additional = *getAdditionalModel();
    for (std::uint16_t part = 0; part < PartSum; ++part)
        additional.parts.getElement(part)->param8.write(ADD::PartParam8::PartMuteSwitch, 0);
    // Muting is a switch of each part, but solo is a single parameter in the common block.
    additional.common.param8.write(ADD::CommonParam8::PartSoloSwitch, 0);
}

void JobTools::turnoffVoiceMuteSoloSwitch(std::uint16_t part) {
    constexpr std::uint16_t ElementMuteSwitch = 0;
    auto& node = *getAdditionalModel()->parts.getElement(part);
    // Within a part, too, solo is one parameter and muting is one for each element.
    node.param8.write(ADD::PartParam8::ElementSoloSwitch, 0);
    for (std::uint16_t i = 0; i < AdditionalParameterModel::ElementSum; ++i)
        node.elements.getElement(i)->param8.write(ElementMuteSwitch, 0);
}

void JobTools::turnoffAssignableFuncSwitch(std::uint16_t part) {
    auto& block = getAdditionalModel()->parts.getElement(part)->param8;
    block.write(ADD::PartParam8::AssignableSwitch1, 0);
    block.write(ADD::PartParam8::AssignableSwitch2, 0);
}

void JobTools::turnoffAssignableFuncSwitch() {
    // Reaches parts 0 to 4 only.
    for (std::uint16_t part = 0; part < 5; ++part) turnoffAssignableFuncSwitch(part);
}

// While a program is loaded, the instrument resets its controllers whatever the user has set.
void JobTools::changeoverControllerReset(std::uint16_t part, bool restore) {
    // Holds until the method returns, so the writes of the assignable switches fall under the
    // mirror group id too.
    const GroupIdScope scope(*m_groupId, GroupId_Mirror);
    sendControllerReset(restore);
    if (restore) return;
    m_sendTools->sendTgiTuningReset(static_cast<std::uint8_t>(part));
    turnoffAssignableFuncSwitch(part);
}

// This form leaves the group id as it is and resets the tuning of all parts with one call.
void JobTools::changeoverControllerReset(bool restore) {
    sendControllerReset(restore);
    if (restore) return;
    m_sendTools->sendTgiTuningResetAll();
    turnoffAssignableFuncSwitch();
}

void JobTools::sendControllerReset(bool restore) {
    constexpr std::uint8_t Reset = 1;
    auto& block = getSystemModel()->system.param8;
    // Restoring resends the setting the system block holds; the reset passes 1 in its place.
    restore ? block.resend(SystemParam8::ControllerReset) : block.pass(SystemParam8::ControllerReset, Reset);
}

} // namespace CMA
