#pragma once

#include "cma/export.h"
#include "cma/models/actionstatemanagementtool.h"
#include "cma/models/deviceidmanagementtool.h"
#include "cma/models/generalstatemanagementtool.h"
#include "cma/models/groupidmanagementtool.h"

namespace CMA {

class CoreModel;
class ReceivedMidiCtrlManagementTool;
class SendMessageBridge;
class SendMessageTools;
struct BankSelects;

// What those who send and receive have to know: the live models, what the instrument does, and the ways to
// it.
struct SONORAK_TARNCMA_EXPORT InstrumentLink {
    // Whether a change is sent, and marks its program as edited. Both depend on the context in which it
    // happens, and on what is going on.
    bool sendsNow() const;
    bool marksNow() const;
    // The part whose voice the messages about voices mean.
    std::uint8_t receivePart() const;

    CoreModel& models;
    GeneralStateManagementTool& mode;
    GroupIdManagementTool& context;
    ActionStateManagementTool& actions;
    const DeviceIdManagementTool& device;
    SendMessageTools& tools;
    SendMessageBridge& bridge;
    const ReceivedMidiCtrlManagementTool& received;
    BankSelects& bankSelects; // that wait for their program numbers
};

} // namespace CMA
