#pragma once

#include "syssrv/evtsrv/eventport.h"
#include "syssrv/stmcsrv/results.h"
#include "syssrv/stmcsrv/states.h"

#include <cstdint>
#include <map>
#include <memory>

// Components that change a mode together. Each has a state machine, a client of the manager that keeps the
// mode. A change comes to the machines in four steps, and each step ends when all have answered: they agree
// and hold other ports where they must (CheckAndCritical), leave the old state (Exit), enter the new one
// (Entry) and let the ports go (FinishCritical). A machine that refuses the first step keeps the mode as it
// is.
//
// An action event has the machine's id, a state of 32 bits and a flag of 8. The flag of a change forces it:
// then nobody is asked.
namespace StmcSrv {

class StateMachine;

// What a component does in one state. An operation that needs more time answers StateRes_InProgress, and
// later calls the machine's resumeToManager().
class SONORAK_TARNSYSSRV_EXPORT State {
public:
    virtual ~State() = default;
    // StateRes_DenyTransition keeps the mode.
    virtual std::uint32_t check(StateMachine* machine, std::uint32_t newState) { return StateRes_Success; }
    virtual std::uint32_t exit(StateMachine* machine, std::uint32_t newState) { return StateRes_Success; }
    virtual std::uint32_t entry(StateMachine* machine, std::uint32_t previous) { return StateRes_Success; }
    // Another object for the next state than the registered one.
    virtual State* getStateObject(std::uint32_t state, State* current) { return nullptr; }
};

// The machine's side of the protocol. Machines and managers are never held themselves, or a change would wait
// for its own end.
class SONORAK_TARNSYSSRV_EXPORT StateMachineBase : public EvtSrv::EventPort {
public:
    StateMachineBase(EvtSrv::EventPortManager* manager, std::uint32_t state);
    ~StateMachineBase() override;

    std::uint32_t getState() const { return m_state; }

    // The selector's bits (StateActSel_...) say in which steps the machine takes part when it leaves the
    // state. The first object of a state stays.
    void registerStateObject(std::uint32_t state, std::unique_ptr<State> object, std::uint8_t selector);
    virtual std::unique_ptr<State> deregisterStateObject(std::uint32_t state);

    // Connects to a manager, by default to getManagerName(), and enters its state.
    virtual std::uint32_t registerToManager(const char* serverName, const char* clientName);
    std::uint32_t deregisterToManager();

    // Ask the manager for a change. One that is reserved waits for the change under way.
    std::uint32_t changeStateToManager(std::uint32_t state, bool flag);
    std::uint32_t changeStateReservedToManager(std::uint32_t state, bool flag);
    // The late answer to a step.
    void resumeToManager(std::uint32_t result);

    // The four steps.
    virtual std::uint32_t checkAndCritical(std::uint32_t state, bool force) = 0;
    virtual std::uint32_t exit(std::uint32_t state) = 0;
    virtual std::uint32_t entry(std::uint32_t state) = 0;
    virtual std::uint32_t finishCritical() = 0;

    virtual std::uint32_t changeState(std::uint32_t, bool) { return StateRes_DoNothing; }
    virtual std::uint32_t changeStateReserved(std::uint32_t, bool) { return StateRes_DoNothing; }
    // Between the manager's states and the machine's own; a request comes from a machine.
    virtual std::uint32_t convertState(std::uint32_t state, bool request) { return state; }
    virtual const char* getManagerName() { return ""; }
    virtual std::uint32_t receiveAction(const char* sender, std::uint32_t id, std::uint32_t action,
                                        std::uint32_t state, bool flag);

    using EventPort::getServerPortName;
    const char* getServerPortName() override { return getManagerName(); }
    std::uint32_t receiveMain(const char* sender, std::uint32_t eventType, EvtSrv::MemoryHolder* holder,
                              EvtSrv::MemoryHolder* reply) override;
    void notifyDisconnectionFromServer(const char* serverName, EvtSrv::MemoryHolder* holder) override;

protected:
    struct StateObject {
        std::unique_ptr<State> object;
        std::uint8_t selector;
    };

    // Enters the state that the manager had when the machine came.
    virtual void join(std::uint32_t state);
    std::uint8_t selectorOf(std::uint32_t state) const;
    // Holds all other ports of the process where the current state is critical, and tells whether it has to
    // be asked before it is left.
    void suspendOther(bool& check);
    void resume();

    std::uint32_t sendActionToManager(std::uint32_t id, std::uint32_t action, std::uint32_t state, bool flag);
    std::uint32_t sendActionToMachine(std::uint32_t clientIndex, std::uint32_t id, std::uint32_t action,
                                      std::uint32_t state, bool flag);
    // To the debug machine, which only a manager has.
    void sendDebugAction(std::uint32_t report, const char* name, std::uint32_t action, std::uint32_t state,
                         bool flag);

    std::uint32_t m_state;
    std::uint32_t m_pendingId = MachineId_Max; // of the step that isn't answered yet
    bool m_hasDebugMachine = false;
    std::map<std::uint32_t, StateObject> m_stateObjects;

private:
    void hold();

    bool m_suspended = false;
};

// A machine whose states are objects.
class SONORAK_TARNSYSSRV_EXPORT StateMachine : public StateMachineBase {
public:
    // The object of the time before the first state stays the caller's.
    StateMachine(EvtSrv::EventPortManager* manager, State* object)
        : StateMachineBase(manager, StateTyp_Void), m_object(object) {}

    std::uint32_t checkAndCritical(std::uint32_t state, bool force) override;
    std::uint32_t exit(std::uint32_t state) override;
    std::uint32_t entry(std::uint32_t state) override;
    std::uint32_t finishCritical() override;
    std::unique_ptr<State> deregisterStateObject(std::uint32_t state) override;
    virtual State* getStateObject(std::uint32_t state, State* current);

private:
    State* m_object;
};

} // namespace StmcSrv
