/*
 * Answers, from the current context and the running actions, whether a change is sent or marked,
 * and which part voice messages mean.
 */
#include "cma/updaters/instrumentlink.h"

#include "cma/models/receivedmidictrlmanagementtool.h"

namespace CMA {

bool InstrumentLink::sendsNow() const {
    const auto id = context.getGroupId();
    return !actions.isStatus(ActionStatus_ReflectAny | ActionStatus_VoiceTransfer) &&
           id >= GroupId_FirstOwn && id != GroupId_Silent && id != GroupId_Mirror;
}

// Less strict than sendsNow: a change in the silent context isn't sent but still marks its
// program. The answer context is excluded here by name.
bool InstrumentLink::marksNow() const {
    const auto id = context.getGroupId();
    return !actions.isStatus(ActionStatus_ReflectAny | ActionStatus_VoiceTransfer) && id != GroupId_Mirror &&
           id != GroupId_Answer;
}

std::uint8_t InstrumentLink::receivePart() const {
    return mode.isStateVoice() ? std::uint8_t{0} : static_cast<std::uint8_t>(received.getPartSetControl());
}

} // namespace CMA
