#include "syssrv/stmcsrv/statemachine.h"

#include <string>
#include <utility>

namespace StmcSrv {

namespace {

EvtSrv::MemoryHolder actionEvent(std::uint32_t id, std::uint32_t state, bool flag) {
    EvtSrv::MemoryHolder event;
    event.write(id);
    event.write(state);
    event.write<std::uint8_t>(flag);
    return event;
}

} // namespace

StateMachineBase::StateMachineBase(EvtSrv::EventPortManager* manager, std::uint32_t state)
    : EventPort(manager), m_state(state) {
    disableSuspend();
}

StateMachineBase::~StateMachineBase() {
    resume();
}

void StateMachineBase::registerStateObject(std::uint32_t state, std::unique_ptr<State> object,
                                           std::uint8_t selector) {
    m_stateObjects.try_emplace(state, std::move(object), selector);
}

std::unique_ptr<State> StateMachineBase::deregisterStateObject(std::uint32_t state) {
    auto entry = m_stateObjects.extract(state);
    return entry ? std::move(entry.mapped().object) : nullptr;
}

std::uint32_t StateMachineBase::registerToManager(const char* serverName, const char* clientName) {
    const std::string server = serverName ? serverName : getManagerName();
    const auto connected = connect(server.c_str(), clientName, nullptr, nullptr, EvtSrv::ConBehave_Void);
    if (connected != StateRes_Success) return connected;

    EvtSrv::MemoryHolder states;
    states.write(static_cast<std::uint32_t>(m_stateObjects.size()));
    for (const auto& [state, object] : m_stateObjects) {
        states.write(state);
        states.write(object.selector);
    }
    EvtSrv::MemoryHolder reply;
    const auto result = sendServerPort(getServerPortIndex(server.c_str()), StateAct_Init, &states, &reply,
                                       EvtSrv::EvtBehave_Void);
    if (result != StateRes_Success) return result;
    const auto state = reply.read<std::uint32_t>();
    const auto step = reply.read<std::uint32_t>();
    // A change that hasn't come to its entry yet will bring the new state.
    if (step != StateAct_CheckAndCritical && step != StateAct_Exit) join(state);
    return result;
}

void StateMachineBase::join(std::uint32_t state) {
    const auto selector = selectorOf(state);
    const auto own = convertState(state, false);
    if (selector & StateActSel_Critical) hold();
    const bool asks = selector & (StateActSel_Critical | StateActSel_Check);
    if (!asks || checkAndCritical(own, false) != StateRes_DenyTransition) entry(own);
    if (asks) finishCritical(); // the state that it comes with may be critical
}

std::uint32_t StateMachineBase::deregisterToManager() {
    resume();
    return disconnect(nullptr, nullptr);
}

std::uint32_t StateMachineBase::changeStateToManager(std::uint32_t state, bool flag) {
    return sendActionToManager(m_pendingId, StateAct_ChangeState, state, flag);
}

std::uint32_t StateMachineBase::changeStateReservedToManager(std::uint32_t state, bool flag) {
    return sendActionToManager(m_pendingId, StateAct_ChangeStateReserved, state, flag);
}

void StateMachineBase::resumeToManager(std::uint32_t result) {
    const auto id = std::exchange(m_pendingId, MachineId_Max);
    sendActionToManager(
        id, result == StateRes_DenyTransition ? StateAct_DenyTransition : StateAct_FinishProgress, 0, false);
}

std::uint32_t StateMachineBase::receiveMain(const char* sender, std::uint32_t eventType,
                                            EvtSrv::MemoryHolder* holder, EvtSrv::MemoryHolder*) {
    const auto id = holder->read<std::uint32_t>();
    const auto state = holder->read<std::uint32_t>();
    const bool flag = holder->read<std::uint8_t>();
    return receiveAction(sender, id, eventType, state, flag);
}

std::uint32_t StateMachineBase::receiveAction(const char* sender, std::uint32_t id, std::uint32_t action,
                                              std::uint32_t state, bool flag) {
    if (action == StateAct_ChangeState || action == StateAct_ChangeStateReserved) {
        const bool reserved = action == StateAct_ChangeStateReserved;
        const std::string name = sender; // the sender may leave during the change
        const auto wanted = convertState(state, true);
        const auto result = reserved ? changeStateReserved(wanted, flag) : changeState(wanted, flag);
        if (result == StateRes_DenyTransition)
            sendDebugAction(StateAct_Debug_Result_DenyChangeState, name.c_str(), action, state, flag);
        if (result == StateRes_InTransition)
            sendDebugAction(reserved ? StateAct_Debug_Result_InChangeStateReserved
                                     : StateAct_Debug_Result_InChangeState,
                            name.c_str(), action, state, flag);
        return result;
    }

    m_pendingId = id;
    auto result = StateRes_DoNothing;
    switch (action) {
    case StateAct_CheckAndCritical:
        result = checkAndCritical(convertState(state, false), flag);
        break;
    case StateAct_Exit:
        result = exit(convertState(state, false));
        break;
    case StateAct_Entry:
        result = entry(convertState(state, false));
        break;
    case StateAct_FinishCritical:
        result = finishCritical();
        break;
    }
    if (result != StateRes_InProgress && result != StateRes_ResumedAlready) resumeToManager(result);
    return result;
}

void StateMachineBase::notifyDisconnectionFromServer(const char* serverName, EvtSrv::MemoryHolder* holder) {
    EventPort::notifyDisconnectionFromServer(serverName, holder);
    m_pendingId = MachineId_Max;
    resume();
}

std::uint8_t StateMachineBase::selectorOf(std::uint32_t state) const {
    const auto found = m_stateObjects.find(state);
    return found == m_stateObjects.end() ? StateActSel_Void : found->second.selector;
}

void StateMachineBase::suspendOther(bool& check) {
    const auto selector = selectorOf(m_state);
    if (selector & StateActSel_Critical) hold();
    if (selector & StateActSel_Check) check = true;
}

void StateMachineBase::hold() {
    if (!std::exchange(m_suspended, true)) EventPort::suspendOther();
}

void StateMachineBase::resume() {
    if (std::exchange(m_suspended, false)) EventPort::resume();
}

std::uint32_t StateMachineBase::sendActionToManager(std::uint32_t id, std::uint32_t action,
                                                    std::uint32_t state, bool flag) {
    auto event = actionEvent(id, state, flag);
    return sendServerPort(action, &event, nullptr, EvtSrv::EvtBehave_Void);
}

std::uint32_t StateMachineBase::sendActionToMachine(std::uint32_t clientIndex, std::uint32_t id,
                                                    std::uint32_t action, std::uint32_t state, bool flag) {
    const std::string name = getClientPortName(clientIndex);
    auto event = actionEvent(id, state, flag);
    const auto result = sendClientPort(clientIndex, action, &event, nullptr, EvtSrv::EvtBehave_Void);
    sendDebugAction(StateAct_Debug_SendAction, name.c_str(), action, state, flag);
    return result;
}

void StateMachineBase::sendDebugAction(std::uint32_t report, const char* name, std::uint32_t action,
                                       std::uint32_t state, bool flag) {
    if (!m_hasDebugMachine) return;
    EvtSrv::MemoryHolder event;
    event.write(action);
    event.write(state);
    event.write<std::uint8_t>(flag);
    event.writeString(name);
    // It listens even while a machine holds the other ports.
    sendClientPort(getClientPortIndex(DebugMachineName), report, &event, nullptr,
                   EvtSrv::EvtBehave_BypassSuspend);
}

std::uint32_t StateMachine::checkAndCritical(std::uint32_t state, bool force) {
    bool check = false;
    suspendOther(check);
    return check && !force && m_object ? m_object->check(this, state) : StateRes_Success;
}

std::uint32_t StateMachine::exit(std::uint32_t state) {
    return m_object ? m_object->exit(this, state) : StateRes_Success;
}

std::uint32_t StateMachine::entry(std::uint32_t state) {
    m_object = getStateObject(state, m_object);
    const auto previous = std::exchange(m_state, state);
    return m_object ? m_object->entry(this, previous) : StateRes_Success;
}

std::uint32_t StateMachine::finishCritical() {
    resume();
    return StateRes_Success;
}

State* StateMachine::getStateObject(std::uint32_t state, State* current) {
    if (current)
        if (auto* object = current->getStateObject(state, current)) return object;
    const auto found = m_stateObjects.find(state);
    return found == m_stateObjects.end() ? nullptr : found->second.object.get();
}

std::unique_ptr<State> StateMachine::deregisterStateObject(std::uint32_t state) {
    auto object = StateMachineBase::deregisterStateObject(state);
    if (object && object.get() == m_object) m_object = nullptr;
    return object;
}

} // namespace StmcSrv
