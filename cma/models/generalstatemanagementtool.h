#pragma once

#include "cma/export.h"
#include "syssrv/stmcsrv/results.h"
#include "syssrv/stmcsrv/states.h"

#include <cstdint>

namespace EvtSrv {
class EventPortManager;
}
namespace StmcSrv {
class StateMachine;
}

namespace CMA {

// The modes as messages name them.
enum class ModeNumber : std::uint8_t { Voice = 0, Performance = 1, Master = 4, Multi = 5, Demo = 6 };

// The instrument's current mode, and whether master and remote are on. All start as GeneralMain, which is
// none of the modes.
//
// The changeState operations ask a state machine for the change. Without one they answer UnknownError and
// nothing changes: then only the assistant changes the mode.
class SONORAK_TARNCMA_EXPORT GeneralStateManagementTool {
public:
    GeneralStateManagementTool(EvtSrv::EventPortManager* manager, StmcSrv::StateMachine* general,
                               StmcSrv::StateMachine* master, StmcSrv::StateMachine* remote,
                               std::uint32_t state)
        : m_generalMachine(general), m_masterMachine(master), m_remoteMachine(remote), m_generalState(state) {
    }
    virtual ~GeneralStateManagementTool() = default;

    bool isStateVoice() const { return m_generalState == StmcSrv::StateTyp_GeneralVoice; }
    bool isStatePerformance() const { return m_generalState == StmcSrv::StateTyp_GeneralPerformance; }
    bool isStateMulti() const { return m_generalState == StmcSrv::StateTyp_GeneralMulti; }
    bool isStateDemo() const { return m_generalState == StmcSrv::StateTyp_GeneralDemo; }
    bool isStateMaster() const { return m_masterState == StmcSrv::StateTyp_MasterOn; }
    bool isStateRemote() const { return m_remoteState == StmcSrv::StateTyp_RemoteOn; }

    // How many parts the mode plays.
    std::uint16_t partSum() const {
        if (isStateVoice()) return 1;
        if (isStatePerformance()) return 4;
        return isStateMulti() || isStateDemo() ? 16 : 0;
    }

    std::uint32_t changeStateVoice(bool flag) {
        return ask(m_generalMachine, StmcSrv::StateTyp_GeneralVoice, flag);
    }
    std::uint32_t changeStatePerformance(bool flag) {
        return ask(m_generalMachine, StmcSrv::StateTyp_GeneralPerformance, flag);
    }
    std::uint32_t changeStateMulti(bool flag) {
        return ask(m_generalMachine, StmcSrv::StateTyp_GeneralMulti, flag);
    }
    std::uint32_t changeStateDemo(bool flag) {
        return ask(m_generalMachine, StmcSrv::StateTyp_GeneralDemo, flag);
    }
    std::uint32_t changeStateMasterOn(bool flag) {
        return ask(m_masterMachine, StmcSrv::StateTyp_MasterOn, flag);
    }
    // Keeps the mode to return to, for changeCacheStateToManager().
    std::uint32_t changeStateMasterOff(std::uint32_t returnState, bool flag);
    std::uint32_t changeStateRemoteOff(bool flag) {
        return ask(m_remoteMachine, StmcSrv::StateTyp_RemoteOff, flag);
    }
    // Asks for the mode that was to follow master, once.
    std::uint32_t changeCacheStateToManager();

    std::uint32_t generalState() const { return m_generalState; }
    std::uint32_t masterState() const { return m_masterState; }
    std::uint32_t remoteState() const { return m_remoteState; }
    std::uint32_t audioState() const { return m_audioState; }
    std::uint32_t runningState() const { return m_runningState; }
    void setGeneralState(std::uint32_t state) { m_generalState = state; }
    void setMasterState(std::uint32_t state) { m_masterState = state; }
    void setRemoteState(std::uint32_t state) { m_remoteState = state; }
    void setAudioState(std::uint32_t state) { m_audioState = state; }
    void setRunningState(std::uint32_t state) { m_runningState = state; }

private:
    static std::uint32_t ask(StmcSrv::StateMachine* machine, std::uint32_t state, bool flag);

    StmcSrv::StateMachine* m_generalMachine;
    StmcSrv::StateMachine* m_masterMachine;
    StmcSrv::StateMachine* m_remoteMachine;
    std::uint32_t m_generalState;
    std::uint32_t m_masterState = StmcSrv::StateTyp_GeneralMain;
    std::uint32_t m_remoteState = StmcSrv::StateTyp_GeneralMain;
    std::uint32_t m_audioState = StmcSrv::StateTyp_GeneralMain;
    std::uint32_t m_runningState = StmcSrv::StateTyp_GeneralMain;
    std::uint32_t m_cachedState = StmcSrv::StateTyp_Void;
};

} // namespace CMA
