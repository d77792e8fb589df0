#include "syssrv/stmcsrv/statemachinemanager.h"

#include "platform/environment.h"

#include <algorithm>
#include <utility>

namespace StmcSrv {

std::atomic<int> StateMachineManager::timeOutTime = timeOutVoid;

StateMachineManager::StateMachineManager(EvtSrv::EventPortManager* manager)
    : StateMachineBase(manager, StateTyp_Void) {
    if (timeOutTime == timeOutVoid) timeOutTime = environmentNumber("STMCSRV_TIMEOUT_TIME", timeOutDisable);
}

std::uint32_t StateMachineManager::changeState(std::uint32_t state, bool flag) {
    if (m_step != StateAct_Void) return StateRes_InTransition;
    m_ownChange = true;
    m_result = StateRes_Success;
    return checkAndCritical(state, flag);
}

std::uint32_t StateMachineManager::changeStateReserved(std::uint32_t state, bool flag) {
    if (m_step == StateAct_Void && state == StateTyp_Void) return StateRes_Success;
    const auto result = m_step == StateAct_Void ? changeState(state, flag) : StateRes_InTransition;
    if (result == StateRes_InTransition) m_reserved = Change{state, flag};
    return result;
}

std::uint32_t StateMachineManager::checkAndCritical(std::uint32_t state, bool flag) {
    m_target = state;
    for (auto& machine : m_machines) machine.inCriticalTerm = machine.selector & StateActSel_Critical;
    const auto ids = findMachines(
        [](const Machine& machine) { return machine.selector & (StateActSel_Critical | StateActSel_Check); });
    return runStep(StateAct_CheckAndCritical, ids, state, flag);
}

std::uint32_t StateMachineManager::exit(std::uint32_t state) {
    const auto ids = findMachines([](const Machine& machine) { return machine.selector & StateActSel_Exit; });
    for (auto& machine : m_machines) machine.select(state);
    return runStep(StateAct_Exit, ids, state, false);
}

std::uint32_t StateMachineManager::entry(std::uint32_t state) {
    m_state = state;
    for (auto& machine : m_machines) machine.waitsForEntry = false;
    return runStep(StateAct_Entry, findMachines([](const Machine& machine) { return machine.registered; }),
                   state, false);
}

std::uint32_t StateMachineManager::finishCritical() {
    const auto ids = findMachines([](const Machine& machine) { return machine.inCriticalTerm; });
    // A manager above may have left out the step that selects.
    for (auto& machine : m_machines) {
        machine.inCriticalTerm = false;
        machine.select(m_state);
    }
    return runStep(StateAct_FinishCritical, ids, StateTyp_Void, false);
}

template <typename Condition>
std::vector<std::uint32_t> StateMachineManager::findMachines(Condition condition) const {
    std::vector<std::uint32_t> ids;
    for (const auto& machine : m_machines)
        if (condition(machine)) ids.push_back(machine.id);
    return ids;
}

std::uint32_t StateMachineManager::runStep(std::uint32_t step, const std::vector<std::uint32_t>& ids,
                                           std::uint32_t state, bool flag) {
    m_step = step;
    m_inProgress = {OwnId};
    for (const auto id : ids) {
        const auto machine = std::ranges::find(m_machines, id, &Machine::id);
        if (machine == m_machines.end()) continue; // it has left meanwhile
        m_inProgress.push_back(id);
        const auto result =
            sendActionToMachine(getClientPortIndex(machine->name.c_str()), id, step, state, flag);
        // Within one process the result is that of the machine, which may need more time.
        if (result != StateRes_Success && result != StateRes_InProgress) stopWaitingFor(id);
    }
    stopWaitingFor(OwnId);
    if (m_inProgress.empty()) return finishChangeStateStep();
    if (timeOutTime != timeOutDisable) m_timeOutCount = 0;
    return StateRes_InProgress;
}

bool StateMachineManager::stopWaitingFor(std::uint32_t id) {
    const auto found = std::ranges::find(m_inProgress, id);
    if (found == m_inProgress.end()) return false;
    m_inProgress.erase(found);
    return true;
}

std::uint32_t StateMachineManager::finishChangeStateStep() {
    m_timeOutCount = timeOutStop;
    const auto finished = m_step;
    const bool denied = std::exchange(m_denied, false);

    if (m_ownChange && denied) {
        m_result = StateRes_DenyTransition;
        return finishCritical();
    }
    if (m_ownChange && finished == StateAct_CheckAndCritical) return exit(m_target);
    if (m_ownChange && finished == StateAct_Exit) return entry(m_target);
    if (finished == StateAct_Entry && !m_finishComesFromAbove) return finishCritical();

    // The manager above goes on within the answer, so the change has to be over before.
    const bool isEnd = finished == StateAct_FinishCritical;
    const bool wasOwn = m_ownChange;
    if (isEnd) {
        const auto late = findMachines([](const Machine& machine) { return machine.waitsForEntry; });
        if (!late.empty()) return enterLate(late);
        m_step = StateAct_Void;
        m_ownChange = false;
    }
    if (!wasOwn) resumeToManager(denied ? StateRes_DenyTransition : StateRes_Success);
    auto result = m_result;
    if (isEnd && m_reserved) {
        const auto next = *std::exchange(m_reserved, std::nullopt);
        result = changeStateReserved(next.state, next.flag);
    }
    return wasOwn ? result : StateRes_ResumedAlready;
}

// Machines that came during a change that was refused then haven't entered any state yet.
std::uint32_t StateMachineManager::enterLate(const std::vector<std::uint32_t>& ids) {
    for (auto& machine : m_machines) machine.waitsForEntry = false;
    return runStep(StateAct_Entry, ids, m_state, false);
}

std::uint32_t StateMachineManager::registerToManager(const char* serverName, const char* clientName) {
    // Every change that the manager above asks about has to tell its end, or this one would wait for it.
    for (auto& [state, object] : m_stateObjects)
        if (object.selector != StateActSel_Void) object.selector |= StateActSel_Critical;
    return StateMachineBase::registerToManager(serverName, clientName);
}

void StateMachineManager::join(std::uint32_t state) {
    changeStateReserved(convertState(state, false), false);
}

std::uint32_t StateMachineManager::receiveAction(const char* sender, std::uint32_t id, std::uint32_t action,
                                                 std::uint32_t state, bool flag) {
    sendDebugAction(StateAct_Debug_ReceiveAction, sender, action, state, flag);
    switch (action) {
    case StateAct_TimeOut:
        if (m_step == StateAct_Void) return StateRes_Success;
        m_inProgress.clear();
        return finishChangeStateStep();
    case StateAct_FinishProgress:
    case StateAct_DenyTransition:
        if (!stopWaitingFor(id)) return StateRes_Success; // nobody waits for this answer any more
        if (action == StateAct_DenyTransition) m_denied = true;
        return m_inProgress.empty() ? finishChangeStateStep() : StateRes_Success;
    case StateAct_CheckAndCritical:
        if (m_ownChange) break;
        m_finishComesFromAbove = true;
        return StateMachineBase::receiveAction(sender, id, action, state, flag);
    case StateAct_FinishCritical:
        m_finishComesFromAbove = false;
        [[fallthrough]];
    case StateAct_Exit:
    case StateAct_Entry:
        if (m_ownChange) break;
        [[fallthrough]];
    default:
        return StateMachineBase::receiveAction(sender, id, action, state, flag);
    }

    // The manager above has begun a change during one of this manager's own.
    const bool refuses = action == StateAct_CheckAndCritical && !flag;
    if (action == StateAct_Entry) changeStateReserved(convertState(state, false), true);
    m_pendingId = id;
    resumeToManager(refuses ? StateRes_DenyTransition : StateRes_Success);
    return StateRes_ResumedAlready;
}

std::uint32_t StateMachineManager::receiveMain(const char* sender, std::uint32_t eventType,
                                               EvtSrv::MemoryHolder* holder, EvtSrv::MemoryHolder* reply) {
    if (eventType == StateAct_Init) return registerMachine(sender, *holder, reply);
    return StateMachineBase::receiveMain(sender, eventType, holder, reply);
}

std::uint32_t StateMachineManager::registerMachine(const char* sender, EvtSrv::MemoryHolder& holder,
                                                   EvtSrv::MemoryHolder* reply) {
    if (reply) {
        reply->write(m_state);
        reply->write(m_step);
    }
    auto* machine = findMachine(sender);
    if (!machine) return EvtSrv::EvtRes_OutOfIndex;
    constexpr std::uint32_t EntrySize = 8;
    const auto count = holder.read<std::uint32_t>();
    if (count > holder.getRestSize() / EntrySize) return StateRes_UnknownError;
    for (std::uint32_t i = 0; i < count; ++i) {
        const auto state = holder.read<std::uint32_t>();
        machine->selectors[state] = holder.read<std::uint8_t>();
    }
    machine->registered = true;
    machine->waitsForEntry = m_step == StateAct_CheckAndCritical || m_step == StateAct_Exit;
    machine->select(machine->waitsForEntry ? m_target : m_state);
    return StateRes_Success;
}

std::uint32_t StateMachineManager::receiveConnection(const char* clientName, EvtSrv::MemoryHolder* holder,
                                                     EvtSrv::MemoryHolder* reply) {
    const auto result = EventPort::receiveConnection(clientName, holder, reply);
    if (getClientPortIndex(clientName) == EvtSrv::EvtPortIndex_Max) return result;
    std::erase_if(m_machines, [&](const Machine& machine) { return machine.name == clientName; });
    m_machines.push_back({.name = clientName, .id = m_nextId++});
    if (m_hasDebugMachine)
        report(StateAct_Debug_ChangeInfo_RegisterMachine, clientName);
    else if (m_machines.back().name == DebugMachineName)
        reportAll();
    return result;
}

void StateMachineManager::receiveDisconnection(const char* clientName, EvtSrv::MemoryHolder* holder) {
    EventPort::receiveDisconnection(clientName, holder);
    auto* machine = findMachine(clientName);
    if (!machine) return;
    const std::string name = clientName;
    const auto id = machine->id;
    m_machines.erase(m_machines.begin() + (machine - m_machines.data()));
    if (name == DebugMachineName) m_hasDebugMachine = false;
    if (stopWaitingFor(id) && m_inProgress.empty()) finishChangeStateStep();
    report(StateAct_Debug_ChangeInfo_DeregisterMachine, name.c_str());
}

void StateMachineManager::notifyDisconnectionFromServer(const char* serverName,
                                                        EvtSrv::MemoryHolder* holder) {
    StateMachineBase::notifyDisconnectionFromServer(serverName, holder);
    // Nobody else ends the change that the manager above has begun.
    m_finishComesFromAbove = false;
    if (m_step != StateAct_Void && !m_ownChange) finishCritical();
}

void StateMachineManager::finishActiveTerm(int elapsed) {
    if (m_timeOutCount == timeOutStop) return;
    m_timeOutCount += elapsed;
    if (m_timeOutCount <= timeOutTime) return;
    m_timeOutCount = timeOutStop;
    receiveAction("TimeOut", m_pendingId, StateAct_TimeOut, StateTyp_Void, true);
}

StateMachineManager::Machine* StateMachineManager::findMachine(std::string_view name) {
    const auto found = std::ranges::find(m_machines, name, &Machine::name);
    return found == m_machines.end() ? nullptr : &*found;
}

// What the debug machine hears first: all that is connected, and how far a change has come.
void StateMachineManager::reportAll() {
    m_hasDebugMachine = true;
    for (std::uint32_t i = 0; i < getServerPortsSum(); ++i)
        report(StateAct_Debug_CurrentInfo_RegisteredToManager, getServerPortName(i));
    for (std::uint32_t i = 0; i < getClientPortsSum(); ++i)
        report(StateAct_Debug_CurrentInfo_RegisteredMachine, getClientPortName(i));
    report(StateAct_Debug_CurrentInfo_CurrentAction, "", m_step);
    for (const auto& machine : m_machines)
        if (std::ranges::count(m_inProgress, machine.id) > 0)
            report(StateAct_Debug_CurrentInfo_WaitToFinishMachine, machine.name.c_str());
}

void StateMachineManager::report(std::uint32_t type, const char* name, std::uint32_t action) {
    sendDebugAction(type, name, action, StateTyp_Void, false);
}

} // namespace StmcSrv
