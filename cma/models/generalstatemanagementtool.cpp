/*
 * Passes requests for a mode to the state machines, and holds the mode to return to from
 * changeStateMasterOff() until changeCacheStateToManager() uses it up.
 */
#include "cma/models/generalstatemanagementtool.h"

#include "syssrv/stmcsrv/statemachine.h"

#include <utility>

namespace CMA {

std::uint32_t GeneralStateManagementTool::ask(StmcSrv::StateMachine* machine, std::uint32_t state,
                                              bool flag) {
    return machine ? machine->changeStateReservedToManager(state, flag) : StmcSrv::StateRes_UnknownError;
}

std::uint32_t GeneralStateManagementTool::changeStateMasterOff(std::uint32_t returnState, bool flag) {
    if (m_masterMachine) m_cachedState = returnState;
    return ask(m_masterMachine, StmcSrv::StateTyp_MasterOff, flag);
}

std::uint32_t GeneralStateManagementTool::changeCacheStateToManager() {
    // Emptied before the request is made, so a second call answers DoNothing, and a refused
    // request isn't repeated.
    switch (const auto state = std::exchange(m_cachedState, StmcSrv::StateTyp_Void)) {
    case StmcSrv::StateTyp_GeneralVoice:
    case StmcSrv::StateTyp_GeneralPerformance:
    case StmcSrv::StateTyp_GeneralMulti:
    case StmcSrv::StateTyp_GeneralDemo:
        return ask(m_generalMachine, state, true);
    default:
        return StmcSrv::StateRes_DoNothing;
    }
}

} // namespace CMA
