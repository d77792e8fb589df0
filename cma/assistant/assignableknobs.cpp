/*
 * Passes on turns of the two assignable knobs as control changes. The constructor watches the knob
 * values of every part, both in its voice and in the multi; a change counts just on the side that
 * the current state uses.
 */
#include "cma/assistant/assignableknobs.h"

#include "cma/assistant/assistant.h"
#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"

namespace CMA {

namespace {

// Then a knob's value is announced, but nobody has turned it: a program is being loaded, or the value follows
// a control change.
constexpr auto notTurned =
    ActionStatus_ReflectAny | ActionStatus_ResetControllers | ActionStatus_AssignControl;

} // namespace

AssignableKnobs::AssignableKnobs(Assistant& assistant) {
    const auto watch = [&](ModelParams<std::uint8_t>& block, std::uint8_t part, std::uint16_t firstKnob,
                           bool isOfVoice) {
        // This lambda outlives the constructor, so it copies its settings; the assistant is held
        // by reference and must live as long as the watches can fire.
        m_watches.add(block, [=, &assistant](std::uint16_t index, std::uint8_t value) {
            if (index < firstKnob || index > firstKnob + 1 || assistant.isStateVoice() != isOfVoice) return;
            if (assistant.getActionStateTool().isStatus(notTurned)) return;
            // The knobs' control numbers stand side by side, so index - firstKnob, 0 or 1, picks
            // the right one; with number 0 nothing is sent.
            const auto control = assistant.getSystemModel()->system.param8.value(
                SystemParam8::Assign1ControlNumber + index - firstKnob);
            if (control != 0) assistant.receiveControlChange(control, value, GroupId_Edit, part);
        });
    };
    for (std::uint8_t part = 0; part < assistant.getMultiModel()->getPartSum(); ++part) {
        watch(assistant.getVoiceModel(part)->common.param8, part, VoiceCommonParam8::AssignableKnob1Value,
              true);
        watch(assistant.getMultiModel()->parts.getElement(part)->param8, part,
              MultiPartParam8::AssignableKnob1Value, false);
    }
}

} // namespace CMA
