#pragma once

#include "syssrv/stmcsrv/statemachine.h"

#include <atomic>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace StmcSrv {

// Keeps the state of one family of modes, and leads its machines through each change. It is public under a
// name such as StateMachine_GeneralManager.
//
// A manager may have a manager above it, which then leads its changes. What comes from there during a change
// of its own is refused where it can be, and else follows.
class SONORAK_TARNSYSSRV_EXPORT StateMachineManager : public StateMachineBase {
public:
    static constexpr int timeOutVoid = -1;
    static constexpr int timeOutStop = -2;
    static constexpr int timeOutDisable = -3;
    // The milliseconds after which a step goes on without the missing answers. The first manager reads them
    // from the variable STMCSRV_TIMEOUT_TIME; where that isn't set, steps wait.
    static std::atomic<int> timeOutTime;

    explicit StateMachineManager(EvtSrv::EventPortManager* manager);

    // StateRes_InProgress, while machines have to answer, StateRes_InTransition during another change, and
    // StateRes_DenyTransition when a machine has refused.
    std::uint32_t changeState(std::uint32_t state, bool flag) override;
    // During a change, the last one that is asked for follows it.
    std::uint32_t changeStateReserved(std::uint32_t state, bool flag) override;

    std::uint32_t checkAndCritical(std::uint32_t state, bool flag) override;
    std::uint32_t exit(std::uint32_t state) override;
    std::uint32_t entry(std::uint32_t state) override;
    std::uint32_t finishCritical() override;

    std::uint32_t registerToManager(const char* serverName, const char* clientName) override;
    std::uint32_t receiveAction(const char* sender, std::uint32_t id, std::uint32_t action,
                                std::uint32_t state, bool flag) override;
    std::uint32_t receiveMain(const char* sender, std::uint32_t eventType, EvtSrv::MemoryHolder* holder,
                              EvtSrv::MemoryHolder* reply) override;
    std::uint32_t receiveConnection(const char* clientName, EvtSrv::MemoryHolder* holder,
                                    EvtSrv::MemoryHolder* reply) override;
    void receiveDisconnection(const char* clientName, EvtSrv::MemoryHolder* holder) override;
    void notifyDisconnectionFromServer(const char* serverName, EvtSrv::MemoryHolder* holder) override;
    void finishActiveTerm(int elapsed) override;

protected:
    // Goes on to the next step, or ends the change.
    virtual std::uint32_t finishChangeStateStep();
    void join(std::uint32_t state) override;

private:
    static constexpr std::uint32_t OwnId = 0; // keeps a step open while the machines hear of it

    struct Machine {
        std::string name;
        std::uint32_t id;
        bool registered = false;
        std::uint8_t selector = StateActSel_Void; // for the state that it is in, or about to enter
        bool inCriticalTerm = false;
        bool waitsForEntry = false; // came during a change
        std::map<std::uint32_t, std::uint8_t> selectors{};

        void select(std::uint32_t state) {
            const auto found = selectors.find(state);
            selector = found == selectors.end() ? StateActSel_Void : found->second;
        }
    };
    struct Change {
        std::uint32_t state;
        bool flag;
    };

    template <typename Condition>
    std::vector<std::uint32_t> findMachines(Condition condition) const;
    std::uint32_t runStep(std::uint32_t step, const std::vector<std::uint32_t>& ids, std::uint32_t state,
                          bool flag);
    std::uint32_t enterLate(const std::vector<std::uint32_t>& ids);
    Machine* findMachine(std::string_view name);
    bool stopWaitingFor(std::uint32_t id);
    std::uint32_t registerMachine(const char* sender, EvtSrv::MemoryHolder& holder,
                                  EvtSrv::MemoryHolder* reply);
    void reportAll();
    void report(std::uint32_t type, const char* name, std::uint32_t action = StateAct_Void);

    bool m_ownChange = false; // not led by the manager above
    bool m_finishComesFromAbove = false;
    bool m_denied = false;
    std::uint32_t m_result = StateRes_Success; // of the own change
    std::uint32_t m_target = StateTyp_Void;
    std::uint32_t m_step = StateAct_Void;
    std::optional<Change> m_reserved;
    std::uint32_t m_nextId = 1;
    std::vector<std::uint32_t> m_inProgress; // the ids whose answer the step waits for
    std::vector<Machine> m_machines;
    int m_timeOutCount = timeOutStop;
};

} // namespace StmcSrv
