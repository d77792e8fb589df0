/*
 * Checks how a state machine manager leads its machines through a change of mode: first the
 * checks, then the exits, then the entries. Everything shares one port manager in one process, and
 * Components a and b write each step into one log that takeLog() empties. A test sets onCheck and
 * onEntry to refuse a step or to leave it open; an open one goes on with resumeToManager(), when
 * the machine leaves, or when finishActiveTerm() passes the time-out. Components stay outside
 * until they join().
 */
#include "syssrv/evtsrv/eventportmanager.h"
#include "syssrv/stmcsrv/statemachinemanager.h"

#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace StmcSrv {

namespace {

using Log = std::vector<std::string>;
constexpr auto Voice = StateTyp_GeneralVoice;
constexpr auto Multi = StateTyp_GeneralMulti;
constexpr auto Demo = StateTyp_GeneralDemo;

// A component that reacts to the general mode. It writes down what it is asked.
class Component {
public:
    Component(EvtSrv::EventPortManager& ports, Log& log, std::string name,
              std::uint8_t selector = StateActSel_All)
        : machine(&ports, nullptr), m_log(log), m_name(std::move(name)) {
        for (const auto state : {StateTyp_Void, Voice, Multi, Demo})
            machine.registerStateObject(state, std::make_unique<Mode>(*this), selector);
    }
    std::uint32_t join(const char* manager = StateMachine_GeneralManager) {
        return machine.registerToManager(manager, m_name.c_str());
    }

    StateMachine machine;
    // The answers to the next check and entry.
    std::uint32_t onCheck = StateRes_Success, onEntry = StateRes_Success;
    std::function<void()> during;

private:
    // Only check and entry take their answers from the component; exit succeeds each time. check
    // and exit are told the mode to come, so leaving Voice for Multi is logged as "exit
    // GeneralMulti".
    class Mode : public State {
    public:
        explicit Mode(Component& component) : m_component(component) {}
        std::uint32_t check(StateMachine*, std::uint32_t state) override {
            return m_component.note("check", state, m_component.onCheck);
        }
        std::uint32_t exit(StateMachine*, std::uint32_t state) override {
            return m_component.note("exit", state, StateRes_Success);
        }
        std::uint32_t entry(StateMachine* machine, std::uint32_t) override {
            return m_component.note("entry", machine->getState(), m_component.onEntry);
        }

    private:
        Component& m_component;
    };

    // The answer is copied at the call, before during() runs; what during() changes in the
    // component counts from the next step on.
    std::uint32_t note(const char* step, std::uint32_t state, std::uint32_t answer) {
        m_log.push_back(m_name + " " + step + " " + cvn_get_state_message(state));
        if (during) during();
        return answer;
    }

    Log& m_log;
    std::string m_name;
};

class Bystander : public EvtSrv::EventPort {
public:
    using EventPort::EventPort;
    std::uint32_t receiveMain(const char*, std::uint32_t, EvtSrv::MemoryHolder*,
                              EvtSrv::MemoryHolder*) override {
        ++events;
        return EvtSrv::EvtRes_Success;
    }
    int events = 0;
};

class StateMachines : public testing::Test {
protected:
    StateMachines() {
        // This is shared by all managers in the process, and one test sets it to 500, so each test
        // of this fixture starts by switching it off.
        StateMachineManager::timeOutTime = StateMachineManager::timeOutDisable;
        general.makePublic(StateMachine_GeneralManager, nullptr);
    }
    Log takeLog() { return std::exchange(log, {}); }

    // ports comes first because the others are built on it, and so it goes last. The log likewise
    // stands before the components that keep a reference to it.
    EvtSrv::EventPortManager ports;
    Log log;
    StateMachineManager general{&ports};
    Component a{ports, log, "a"}, b{ports, log, "b"};
};

TEST_F(StateMachines, ChangeTogetherStepByStep) {
    EXPECT_EQ(general.changeState(Voice, false), StateRes_Success) << "nobody to ask";
    EXPECT_EQ(a.join(), StateRes_Success);
    EXPECT_EQ(b.join(), StateRes_Success);
    EXPECT_EQ(a.machine.getState(), Voice);
    takeLog();

    EXPECT_EQ(a.machine.changeStateToManager(Multi, false), StateRes_Success);
    EXPECT_EQ(takeLog(), (Log{"a check GeneralMulti", "b check GeneralMulti", "a exit GeneralMulti",
                              "b exit GeneralMulti", "a entry GeneralMulti", "b entry GeneralMulti"}));
    EXPECT_EQ(general.getState(), Multi);

    EXPECT_EQ(general.changeState(Demo, true), StateRes_Success);
    EXPECT_EQ(takeLog().front(), "a exit GeneralDemo") << "nobody is asked";
    EXPECT_EQ(general.changeStateReserved(StateTyp_Void, false), StateRes_Success);
    EXPECT_EQ(general.getState(), Demo);
}

TEST_F(StateMachines, TakePartAsTheirSelectorsSay) {
    Component c(ports, log, "c", StateActSel_Exit), d(ports, log, "d", StateActSel_Void);
    for (auto* component : {&c, &d}) component->join();
    takeLog();
    general.changeState(Voice, false);
    // a and b haven't joined. StateActSel_Exit leaves out the check but not the entry, and with
    // StateActSel_Void the entry is all that remains.
    EXPECT_EQ(takeLog(), (Log{"c exit GeneralVoice", "c entry GeneralVoice", "d entry GeneralVoice"}));
}

TEST_F(StateMachines, ThatRefuseKeepTheMode) {
    a.join();
    b.join();
    general.changeState(Voice, false);
    a.onCheck = StateRes_DenyTransition;
    takeLog();
    // One refusal is enough, but b is still asked after a has said no. Nobody has exited by then,
    // so Voice stays without anything to undo.
    EXPECT_EQ(general.changeState(Multi, false), StateRes_DenyTransition);
    EXPECT_EQ(takeLog(), (Log{"a check GeneralMulti", "b check GeneralMulti"}));
    EXPECT_EQ(general.getState(), Voice);
    a.onCheck = StateRes_Success;
    EXPECT_EQ(general.changeState(Multi, false), StateRes_Success);
}

TEST_F(StateMachines, HoldOtherPortsMeanwhile) {
    Bystander server(&ports), client(&ports);
    server.makePublic("bystander", nullptr);
    client.connect("bystander", nullptr, nullptr, nullptr, EvtSrv::ConBehave_Void);
    a.join();
    b.join();
    // a goes through check, exit and entry, so this sends three events. Each must wait while the
    // machines are in the change, and all three arrive before changeState returns.
    a.during = [&] {
        client.sendServerPort(1, nullptr, nullptr, EvtSrv::EvtBehave_Void);
        EXPECT_EQ(server.events, 0);
    };
    EXPECT_EQ(general.changeState(Voice, false), StateRes_Success);
    EXPECT_EQ(server.events, 3) << "they come when the change is over";
    EXPECT_FALSE(server.isHold());

    // A machine that leaves, or loses its manager, lets go.
    a.during = nullptr;
    a.onCheck = b.onCheck = StateRes_InProgress;
    EXPECT_EQ(general.changeState(Multi, false), StateRes_InProgress);
    EXPECT_TRUE(server.isHold());
    a.machine.deregisterToManager();
    general.makeLocal(nullptr);
    EXPECT_FALSE(server.isHold());
}

// A machine holds the others in one mode and is only asked in the other one.
TEST_F(StateMachines, LetOtherPortsGoInEveryMode) {
    Bystander other(&ports);
    StateMachineManager below(&ports);
    below.makePublic("below", nullptr);
    StateMachine machine(&ports, nullptr);
    // The selectors differ between the modes, so what is held on the way into one must be let go
    // though the other's selector doesn't ask for it.
    for (auto* each : std::initializer_list<StateMachineBase*>{&below, &machine}) {
        each->registerStateObject(Voice, nullptr, StateActSel_Check);
        each->registerStateObject(Multi, nullptr, StateActSel_Critical);
    }
    general.changeState(Voice, false);
    below.registerToManager(StateMachine_GeneralManager, "below");
    machine.registerToManager("below", "machine");
    for (const auto state : {Multi, Voice, Multi}) {
        EXPECT_EQ(general.changeState(state, false), StateRes_Success);
        EXPECT_EQ(machine.getState(), state);
        EXPECT_FALSE(other.isHold()) << cvn_get_state_message(state);
    }

    // It leaves in Multi, the mode that holds, and comes back to a manager in Voice.
    machine.deregisterToManager();
    general.changeState(Voice, false);
    machine.registerToManager("below", "machine");
    EXPECT_EQ(machine.getState(), Voice);
    EXPECT_FALSE(other.isHold()) << "after it has come back";
}

TEST_F(StateMachines, ThatNeedTimeAreWaitedFor) {
    a.join();
    b.join();
    a.onCheck = StateRes_InProgress;
    b.onEntry = StateRes_InProgress;
    EXPECT_EQ(general.changeState(Voice, false), StateRes_InProgress);
    EXPECT_EQ(general.changeState(Demo, false), StateRes_InTransition);
    // Both calls return StateRes_InTransition like the refused changeState, but these are kept,
    // and the later one replaces the earlier: Multi wins over Demo.
    EXPECT_EQ(b.machine.changeStateReservedToManager(Demo, false), StateRes_InTransition);
    EXPECT_EQ(b.machine.changeStateReservedToManager(Multi, false), StateRes_InTransition);
    b.machine.resumeToManager(StateRes_DenyTransition); // nobody waits for it
    EXPECT_EQ(general.getState(), StateTyp_Void);

    // The last check is in, so the change moves on to the entries. The manager's state is Voice
    // from here, though b hasn't finished entering.
    a.machine.resumeToManager(StateRes_Success);
    EXPECT_EQ(general.getState(), Voice);
    // Answers are set back first, because b's resume ends this change and starts the one to Multi
    // within the same call.
    a.onCheck = b.onEntry = StateRes_Success;
    b.machine.resumeToManager(StateRes_Success);
    EXPECT_EQ(general.getState(), Multi) << "the last one that was asked for follows";

    a.onCheck = StateRes_InProgress;
    EXPECT_EQ(general.changeState(Demo, false), StateRes_InProgress);
    a.machine.deregisterToManager();
    EXPECT_EQ(general.getState(), Demo) << "who leaves isn't waited for";
}

TEST_F(StateMachines, ThatStaySilentDelayAChangeForTheTimeOutOnly) {
    a.join();
    a.onCheck = StateRes_InProgress;
    general.changeState(Voice, false);
    ports.finishActiveTerm(100000);
    EXPECT_EQ(general.getState(), StateTyp_Void) << "without a time-out";
    a.machine.resumeToManager(StateRes_Success);

    StateMachineManager::timeOutTime = 500;
    general.changeState(Multi, false);
    // Exactly 500 isn't over the limit; one more, 501 in all, is, and the change goes on without
    // a's answer.
    ports.finishActiveTerm(500);
    EXPECT_EQ(general.getState(), Voice);
    ports.finishActiveTerm(1);
    EXPECT_EQ(general.getState(), Multi);
}

TEST_F(StateMachines, ThatComeDuringAChangeEnterWithTheOthers) {
    // First round: Void to Voice with success. Second round: Voice to Multi, which is denied. Both
    // end in Voice, so b must enter that mode whether the change went through or not.
    for (const auto answer : {StateRes_Success, StateRes_DenyTransition}) {
        a.join();
        a.onCheck = StateRes_InProgress;
        general.changeState(general.getState() == Voice ? Multi : Voice, false);
        b.join();
        takeLog();
        a.machine.resumeToManager(answer);
        EXPECT_EQ(b.machine.getState(), Voice);
        EXPECT_EQ(log.back(), "b entry GeneralVoice");
        a.machine.deregisterToManager();
        b.machine.deregisterToManager();
    }
}

TEST_F(StateMachines, FollowAManagerAboveTheirOwn) {
    StateMachineManager below(&ports);
    below.makePublic("below", nullptr);
    // Leaving Voice, below is asked too and passes the question on to a, so a's answer decides for
    // general.
    below.registerStateObject(Voice, nullptr, StateActSel_Check);
    general.changeState(Voice, false);
    a.join("below");
    EXPECT_EQ(below.registerToManager(StateMachine_GeneralManager, "below"), StateRes_Success);
    EXPECT_EQ(a.machine.getState(), Voice);

    a.onCheck = StateRes_DenyTransition;
    EXPECT_EQ(general.changeState(Multi, false), StateRes_DenyTransition);
    a.onCheck = StateRes_InProgress;
    EXPECT_EQ(general.changeState(Multi, false), StateRes_InProgress);
    // The reservation lies with below, not with general. When the shared change to Multi is over,
    // below goes on to Demo alone and the two differ.
    EXPECT_EQ(a.machine.changeStateReservedToManager(Demo, true), StateRes_InTransition);
    a.machine.resumeToManager(StateRes_Success);
    EXPECT_EQ(general.getState(), Multi);
    EXPECT_EQ(below.getState(), Demo) << "its own change follows";

    // Two changes at once: the manager below ends its own and then follows.
    EXPECT_EQ(below.changeState(Voice, false), StateRes_InProgress);
    // below is still on its way to Voice, waiting for a. general may go there too, is refused
    // Demo, and gets Multi by force; below catches up with Multi after a has answered.
    EXPECT_EQ(general.changeState(Voice, false), StateRes_Success);
    EXPECT_EQ(general.changeState(Demo, false), StateRes_DenyTransition);
    EXPECT_EQ(general.changeState(Multi, true), StateRes_Success);
    a.onCheck = StateRes_Success;
    a.machine.resumeToManager(StateRes_Success);
    EXPECT_EQ(a.machine.getState(), Multi);
}

TEST_F(StateMachines, TellADebugMachineWhatTheyDo) {
    class Debugger : public EvtSrv::EventPort {
    public:
        using EventPort::EventPort;
        std::uint32_t receiveMain(const char*, std::uint32_t type, EvtSrv::MemoryHolder* holder,
                                  EvtSrv::MemoryHolder*) override {
            // Reading moves through the holder, so the two numbers that aren't needed must be read
            // to get to the name.
            const auto* action = cvn_get_action_message(holder->read<std::uint32_t>());
            holder->read<std::uint32_t>();
            holder->read<std::uint8_t>();
            log.push_back(std::string(cvn_get_action_message(type)) + " " + action + " " +
                          std::string(holder->readString()));
            return EvtSrv::EvtRes_Success;
        }
        Log log;
    } debugger(&ports);
    a.join();
    a.onCheck = StateRes_InProgress;
    general.changeState(Voice, false);
    // Connecting in mid-change brings a picture of the present: who is registered, the debugger
    // included, which action runs, and who is waited for.
    debugger.connect(StateMachine_GeneralManager, DebugMachineName, nullptr, nullptr, EvtSrv::ConBehave_Void);
    EXPECT_EQ(std::exchange(debugger.log, {}),
              (Log{"RegisteredMachine Void a", "RegisteredMachine Void DebugMachine",
                   "CurrentAction CheckAndCritical ", "WaitToFinishMachine Void a"}));
    b.join();
    a.machine.resumeToManager(StateRes_Success);
    EXPECT_EQ(general.getState(), Voice) << "a debug machine has nothing to answer";
    // RegisterMachine reports an arrival as it happens; RegisteredMachine above listed those
    // already there.
    EXPECT_EQ(debugger.log.front(), "RegisterMachine Void b");
    EXPECT_EQ(debugger.log[1], "ReceiveAction FinishProgress a");
    EXPECT_EQ(debugger.log.back(), "SendAction FinishCritical a");
    a.machine.deregisterToManager();
    EXPECT_EQ(debugger.log.back(), "DeregisterMachine Void a");
}

} // namespace

} // namespace StmcSrv
