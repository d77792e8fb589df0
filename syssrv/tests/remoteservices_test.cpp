/*
 * Tests streams and modes across a process border by starting this same program a second time.
 * With --sound, main runs playStream or followModes, which loop until the process is killed;
 * without it, the tests run and drive their own side through runUntil. The child tells what it has
 * heard, or its current mode, through the port "Port_Answers", which askSound questions. Both
 * sides use the same flags and the runtime folder that main sets up before the first test.
 */
#include "platform/environment.h"
#include "platform/tests/childprocess.h"
#include "syssrv/evtsrv/eventportmanager.h"
#include "syssrv/stmcsrv/statemachinemanager.h"
#include "syssrv/strmsrv/patcher.h"
#include "syssrv/strmsrv/streamportmidi.h"

#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <mutex>
#include <optional>
#include <string>

#include <sys/prctl.h>

// Streams and modes between a keyboard, which is the test, and a sound in a process of its own.
namespace {

using namespace EvtSrv;

constexpr std::uint16_t Keyboard = 10, Voice = 27;

// The sound: it tells who asks what it has heard.
class Sound : public StrmSrv::StreamPortMIDI {
public:
    using StreamPortMIDI::StreamPortMIDI;
    void receiveNoteOn(Byte note, Byte, Group) override { heard += "on " + std::to_string(note) + " "; }
    void receiveNoteOff(Byte note, Byte, Group) override { heard += "off " + std::to_string(note) + " "; }
    std::string heard;
};

// The text is made anew for each question. The functions passed in refer to locals of the caller,
// which must outlive the port.
class Answers : public EventPort {
public:
    Answers(EventPortManager* manager, std::function<std::string()> text) : EventPort(manager), m_text(text) {
        makePublic("Port_Answers", nullptr);
    }
    std::uint32_t receiveMain(const char*, std::uint32_t, MemoryHolder*, MemoryHolder* reply) override {
        reply->writeText(m_text());
        return EvtRes_Success;
    }

private:
    std::function<std::string()> m_text;
};

constexpr std::uint32_t Flags =
    ConBehave_Default | ConBehave_DisableOtherThread | ConBehave_DisableOverNetwork;

void run(EventPortManager& manager) {
    manager.receiveEvent(5);
    manager.finishActiveTerm(5);
}

void playStream(EventPortManager& manager) {
    Sound sound(&manager);
    // Public before the group is added, so a test that has seen the group can already ask.
    Answers answers(&manager, [&] { return sound.heard; });
    StrmSrv::Patcher patcher(&manager, 0);
    patcher.addGroup(true, Voice, {&sound}, false);
    for (;;) run(manager);
}

void followModes(EventPortManager& manager) {
    using namespace StmcSrv;
    StateMachine machine(&manager, nullptr);
    for (const auto state : {StateTyp_Void, StateTyp_GeneralVoice})
        machine.registerStateObject(state, nullptr, StateActSel_All);
    Answers answers(&manager, [&] { return cvn_get_state_message(machine.getState()); });
    machine.registerToManager(StateMachine_GeneralManager, "sound");
    for (;;) run(manager);
}

class RemoteServices : public testing::Test {
protected:
    // The variables are set before the port manager is built. The lock is held for the whole test
    // and given back in the destructor, before the members go; sound goes first, then manager.
    RemoteServices() {
        unsetEnvironmentVariable("EVTSRV_STOP_FIFO");
        setEnvironmentVariable("EVTSRV_CONNECT_RETRY_TIMES", "1000");
        setEnvironmentVariable("EVTSRV_CONNECT_RETRY_SLEEP_TIME", "10");
        setEnvironmentVariable("EVTSRV_SYNC_TIME_OUT_TIME", "10000");
        manager.emplace(Flags);
        manager->lock();
    }
    ~RemoteServices() override { manager->unlock(); }

    // Runs the keyboard's events until something has happened.
    template <typename Condition>
    bool runUntil(Condition condition) {
        // The condition is tried before the clock, so it's called at least once, and a change that
        // never comes ends in false after 20 seconds.
        const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!condition()) {
            if (std::chrono::steady_clock::now() > deadline) return false;
            run(*manager);
        }
        return true;
    }
    void startSound(const char* work) {
        // A second call replaces the process object of the first. The link is resolved to the path
        // of this very program.
        sound.emplace(
            std::vector<std::string>{std::filesystem::read_symlink("/proc/self/exe"), "--sound", work});
    }
    std::string askSound() {
        EventPort port(&*manager);
        EXPECT_EQ(port.connect("Port_Answers", nullptr, nullptr, nullptr, ConBehave_Void), EvtRes_Success);
        MemoryHolder reply;
        EXPECT_EQ(port.sendServerPort(0, 1, nullptr, &reply, EvtBehave_Void), EvtRes_Success);
        return std::string(reply.readText());
    }

    std::optional<EventPortManager> manager;
    std::optional<ChildProcess> sound;
};

TEST_F(RemoteServices, KeysAreHeardThereAndReleased) {
    class Patch : public StrmSrv::Patcher {
    public:
        using Patcher::Patcher;
        // Adding the bool counts sinks only: the keyboard's own source group leaves the number at
        // 0, the sound's makes it 1.
        void notifyAddGroup(bool sink, std::uint16_t, std::uint16_t) override { sounds += sink; }
        int sounds = 0;
    } patch(&*manager, 0, {{Keyboard, 1}}, {{Voice, 1}});
    StrmSrv::StreamPortMIDI keys(&*manager);
    patch.addGroup(false, Keyboard, {&keys}, false);
    const auto isHeard = [&] { return keys.getServerPortsSum() == 1; };

    startSound("stream");
    ASSERT_TRUE(runUntil([&] { return patch.sounds == 1; }));
    EXPECT_EQ(patch.connect(Keyboard, 0, Voice, 0), StrmSrv::StrmRes_Success);
    ASSERT_TRUE(runUntil(isHeard));
    keys.sendNoteOn(60, 100, 0);
    keys.sendNoteOn(61, 100, 0);
    keys.sendNoteOff(61, 100, 0);
    EXPECT_EQ(askSound(), "on 60 on 61 off 61 ");
    // Note 61 was released by its key, 60 wasn't. Ending the connection must add "off 60" once, so
    // that no note hangs.
    EXPECT_EQ(patch.disconnect(Keyboard, 0, Voice, 0), StrmSrv::StrmRes_Success);
    EXPECT_TRUE(runUntil([&] { return !isHeard(); }));
    EXPECT_EQ(askSound(), "on 60 on 61 off 61 off 60 ");

    EXPECT_EQ(patch.connect(Keyboard, 0, Voice, 0), StrmSrv::StrmRes_Success);
    ASSERT_TRUE(runUntil(isHeard));
    // A killed process can't say goodbye, yet the source must lose its port. The new process is
    // joined without another connect() and starts with an empty record, so it knows only note 62.
    sound->kill();
    EXPECT_TRUE(runUntil([&] { return !isHeard(); }));
    startSound("stream");
    ASSERT_TRUE(runUntil(isHeard)) << "a new one takes the place";
    keys.sendNoteOn(62, 100, 0);
    EXPECT_EQ(askSound(), "on 62 ");
}

TEST_F(RemoteServices, ModesChangeWhereAllAgree) {
    using namespace StmcSrv;
    class Manager : public StateMachineManager {
    public:
        using StateMachineManager::StateMachineManager;
        std::uint32_t receiveMain(const char* sender, std::uint32_t eventType, MemoryHolder* event,
                                  MemoryHolder* reply) override {
            // Latches the first StateAct_Init that comes in, the sign that the machine in the
            // other process has arrived, and leaves the handling to the base class.
            hasMachine = hasMachine || eventType == StateAct_Init;
            return StateMachineManager::receiveMain(sender, eventType, event, reply);
        }
        bool hasMachine = false;
    } general(&*manager);
    general.makePublic(StateMachine_GeneralManager, nullptr);
    startSound("modes");
    ASSERT_TRUE(runUntil([&] { return general.hasMachine; }));
    EXPECT_EQ(askSound(), "Void");
    EXPECT_EQ(general.changeState(StateTyp_GeneralVoice, false), StateRes_InProgress);
    EXPECT_EQ(general.changeState(StateTyp_GeneralMulti, false), StateRes_InTransition);
    // Reserving StateTyp_Void asks for no change; it returns success as soon as none is running,
    // which makes it a poll.
    const auto isOver = [&] { return general.changeStateReserved(StateTyp_Void, false) == StateRes_Success; };
    EXPECT_TRUE(runUntil(isOver));
    EXPECT_EQ(askSound(), "GeneralVoice");

    EXPECT_EQ(general.changeState(StateTyp_GeneralMulti, false), StateRes_InProgress);
    sound->kill();
    EXPECT_TRUE(runUntil(isOver)) << "without the machine that has gone";
    EXPECT_EQ(general.getState(), StateTyp_GeneralMulti);
}

} // namespace

int main(int argc, char** argv) {
    // The child leaves here for a loop that doesn't return, so it never gets to the tests. The
    // kernel kills it when its parent dies, even after a crash.
    if (argc == 3 && std::string(argv[1]) == "--sound") {
        ::prctl(PR_SET_PDEATHSIG, SIGKILL);
        EventPortManager manager(Flags);
        const std::lock_guard lock(manager);
        (argv[2] == std::string("stream") ? playStream : followModes)(manager);
    }
    testing::InitGoogleTest(&argc, argv);
    // mkdtemp writes the final name into this array, so it can't be a constant, and the same array
    // names the folder to remove.
    char folder[] = "/tmp/remoteservices-XXXXXX"; // where the two meet
    setEnvironmentVariable("XDG_RUNTIME_DIR", ::mkdtemp(folder));
    const int result = RUN_ALL_TESTS();
    std::filesystem::remove_all(folder);
    return result;
}
