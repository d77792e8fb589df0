/*
 * Runs one set of tests against a content server in another thread or process, once for each way
 * of reaching it. The test program starts itself again under a role to be the station, the server
 * or a second client; these processes get their settings from the environment, which therefore has
 * to be complete before they start. The fixture brings up the server and then its own port
 * manager, locked for the length of a test. The outcome of loads, saves and copies is seen by
 * receiving events until the client has recorded it.
 */
#include "appcs/stationserver.h"
#include "contsrv/file.h"
#include "contsrv/storage.h"
#include "platform/environment.h"
#include "platform/tests/childprocess.h"
#include "platform/tests/freeport.h"
#include "syssrv/tests/station.h"
#include "syssrv/utilsrv/launcher.h"

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <memory>
#include <mutex>
#include <optional>
#include <thread>

#include <sys/prctl.h>

// A program that browses, loads and saves contents of a server which runs elsewhere.
namespace ContSrv {

namespace {

namespace fs = std::filesystem;

struct Way {
    const char* name;
    std::uint32_t flags; // of the port managers at both ends
};

void PrintTo(const Way& way, std::ostream* out) {
    *out << way.name;
}

// The flags are bits that switch ways off, so clearing one in the full set leaves just that way
// open.
constexpr std::uint32_t only(std::uint32_t disabled) {
    return EvtSrv::ConBehave_UseNothing & ~disabled;
}

constexpr std::uint32_t TcpOnly = EvtSrv::ConBehave_DisableUdp | EvtSrv::ConBehave_DisableIPv6;

const Way ways[] = {
    {"Thread", only(EvtSrv::ConBehave_DisableOtherThread)},
    {"MailSlot", only(EvtSrv::ConBehave_DisableOtherProcess)},
    {"Tcp", only(EvtSrv::ConBehave_DisableOverNetwork) | TcpOnly},
    // The station itself is reached by TCP.
    {"Relay", only(EvtSrv::ConBehave_DisableCgcp | EvtSrv::ConBehave_DisableOverNetwork) | TcpOnly},
};

// The content server in a launcher, with a loop of its own.
class LaunchedServer {
public:
    explicit LaunchedServer(std::uint32_t flags) : m_manager(flags) {
        m_manager.addAppInvoker(
            std::make_unique<UtilSrv::LauncherDynamicAppInvoker>("libtarnappcs", 0, nullptr));
        m_starter.emplace(UtilSrv::LauncherStarter::Managers{&m_manager}, nullptr);
        m_starter->loop();
    }
    void end() { m_starter->exitLoop(); }

private:
    UtilSrv::LauncherApplicationManager m_manager;
    std::optional<UtilSrv::LauncherStarter> m_starter;
};

class Browser : public Storage {
public:
    using Storage::Storage;

    void progressLoad(std::uint32_t, std::uint32_t value, std::uint32_t result, std::uint32_t) override {
        progress.push_back(value);
        last = result;
    }
    // Saves go into the same record as loads, so a test has to finish one before it starts the
    // other, or their values mix.
    void progressSave(std::uint32_t id, std::uint32_t value, std::uint32_t result) override {
        progressLoad(id, value, result, 0);
    }
    void finishCopyProject(std::uint32_t result) override { copied = result; }

    std::vector<std::uint32_t> progress;
    std::uint32_t last = ContRes_Void;
    std::uint32_t copied = ContRes_Void;
};

// A program that loads a project again and again until it is stopped, wherever it is then.
void loadForEver(std::uint32_t flags, const std::atomic<bool>& stop) {
    EvtSrv::EventPortManager manager(flags);
    const std::lock_guard lock(manager);
    Browser client(&manager, false);
    const auto project = client.openProject("a.K2A");
    // The flag is read on each round and not only after a full load, so the end can come in the
    // middle of one.
    while (!stop) {
        if (client.progress.empty() || client.progress.back() >= ProgressValue_End)
            client.loadContent(project, LoadType_AllWithoutSystem, ContentNumber_All, ContentNumber_All);
        manager.receiveEvent(1);
    }
}

class RemoteServer : public testing::TestWithParam<Way> {
protected:
    // The variables come first, because a started process inherits them. Nothing here checks that
    // the server is up yet; the high number of connection retries bridges that time.
    RemoteServer() {
        fs::remove_all(root);
        fs::create_directories(directory);
        for (const char* variable : {"EVTSRV_STOP_THREAD", "EVTSRV_STOP_FIFO", "EVTSRV_STOP_SOCKET"})
            unsetEnvironmentVariable(variable);
        setEnvironmentVariable("EVTSRV_CONNECT_RETRY_TIMES", "1000");
        setEnvironmentVariable("EVTSRV_CONNECT_RETRY_SLEEP_TIME", "10");
        setEnvironmentVariable("EVTSRV_SYNC_TIME_OUT_TIME", "10000");
        setEnvironmentVariable("BREVANDI_EDITOR_PRESET", (root / "preset").string());
        setEnvironmentVariable("BREVANDI_EDITOR_USER", (root / "user").string());
        addAddresses();
        start();
        manager.emplace(GetParam().flags);
        manager->lock();
    }
    ~RemoteServer() override {
        // The client has to go while its manager still exists and is locked; the server ends last.
        client.reset();
        manager->unlock();
        manager.reset();
        end();
        File::remove(root.string() + "*");
        fs::remove_all(root);
    }

    static bool isInProcess() { return !(GetParam().flags & EvtSrv::ConBehave_DisableOtherThread); }
    static std::vector<std::string> programOf(const char* role) {
        return {fs::read_symlink("/proc/self/exe").string(), role, std::to_string(GetParam().flags)};
    }
    // Over the network, names are found by variables. Through a station, only its own is.
    void addAddresses() {
        const bool hasStation = !(GetParam().flags & EvtSrv::ConBehave_DisableCgcp);
        const std::string stationName = EvtSrv::CgcpBroker::CgcpStationName;
        for (const std::string name :
             {Interface::PortName, ContentsServiceModel::Name, stationName.c_str()}) {
            // Tests of one run share the environment, so what an earlier way has set is removed
            // first. Then either the station alone gets an address or the other two names do.
            unsetEnvironmentVariable("EVTSRV_SOCKET_ADDRESS_" + name);
            if (hasStation != (name == stationName)) continue;
            setEnvironmentVariable("EVTSRV_SOCKET_ADDRESS_" + name, "127.0.0.1");
            setEnvironmentVariable("EVTSRV_SOCKET_PORT_" + name, serverPort);
        }
        if (hasStation) station = startAt(serverPort, "--station");
    }
    static std::unique_ptr<ChildProcess> startAt(const std::string& port, const char* role) {
        // This port is meant for the new process, which inherits it at its start. Afterwards the
        // variable gets another free port, so that the manager of this program does not claim the
        // same one.
        setEnvironmentVariable("EVTSRV_SOCKET_PORT", port);
        auto process = std::make_unique<ChildProcess>(programOf(role));
        setEnvironmentVariable("EVTSRV_SOCKET_PORT", freePort());
        return process;
    }
    void start() {
        if (isInProcess())
            server.emplace(GetParam().flags);
        else
            process = startAt(station ? freePort() : serverPort, "--content-server");
    }
    void end() {
        process.reset();
        if (server) server->end();
        server.reset();
    }

    // A project file with one voice and one multi.
    void writeProject(const fs::path& path) {
        EvtSrv::EventPortManager other(EvtSrv::ConBehave_UseNothing &
                                       ~EvtSrv::ConBehave_DisableSameAddressArea);
        const std::lock_guard lock(other);
        StationServer maker(&other, Capacities{.multis = 4, .normalVoices = 4}, "/Maker/preset",
                            "/Maker/user", true, ClavierType_76);
        std::uint32_t result;
        const auto project = maker.createProjectFile(path.c_str(), OpenMode_Write, 1, result);
        std::string voices;
        maker.getWorkDirectory(voices, ContType_Voice);
        File::setFile(voices + "a.vce", "piano", 5);
        // The tests find this voice in slot 1, and the multi below in slot 2.
        project->saveContentData(ContType_Voice, {{0x3F0801, "272:Piano", "a.vce", 0, {}}});
        project->saveContentData(ContType_Multi, {{2, "Stage", "none.mlt", 0, {}}});
        EXPECT_EQ(project->writeVSFCubeFile(), ContRes_Success);
        maker.stop();
        File::remove("/Maker*");
    }

    template <typename Condition>
    bool receiveUntil(Condition condition) {
        // The condition is checked before the clock, so one that already holds succeeds without an
        // event. After 20 seconds the wait fails instead of holding up the run.
        const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!condition()) {
            if (std::chrono::steady_clock::now() > deadline) return false;
            manager->receiveEvent(5);
        }
        return true;
    }
    // The result of the load or save that runs.
    std::uint32_t finish() {
        EXPECT_TRUE(receiveUntil(
            [&] { return !client->progress.empty() && client->progress.back() >= ProgressValue_End; }));
        EXPECT_GT(client->progress.size(), 3u);
        EXPECT_TRUE(std::ranges::is_sorted(client->progress));
        // Otherwise the end value of a load would satisfy the wait for the save that follows it.
        client->progress.clear();
        return client->last;
    }

    std::string nameOf(_ContType type, std::uint16_t slot) {
        std::string name;
        client->getContentName(type, slot, name);
        return name;
    }

    const fs::path root = fs::temp_directory_path() / ("remoteserver_test" + std::to_string(processId()));
    const fs::path directory = root / "user/contents/storage";
    const std::string serverPort = freePort();
    // end() leaves the station alone, so a restarted server is reached through the same one.
    std::unique_ptr<ChildProcess> station, process;
    std::optional<LaunchedServer> server;
    std::optional<EvtSrv::EventPortManager> manager;
    std::optional<Browser> client;
};

TEST_P(RemoteServer, LoadsAndSavesForAnotherProgram) {
    writeProject(directory / "a.K2A");
    std::string project = "a.K2A";
    for (int round = 0; round < 2; ++round) {
        client.emplace(&*manager, true);
        std::vector<_FileListElement> files;
        ASSERT_EQ(client->getFileList(files, nullptr), ContRes_Success);
        // One project in the first round; in the second there is also b.K2A, saved by the first.
        EXPECT_EQ(files.size(), round + 1u);
        EXPECT_EQ(nameOf(ContType_Voice, 1), "272:Initialized Voice");

        const auto id = client->openProject(project.c_str());
        std::vector<_ContentListElement> contents;
        EXPECT_EQ(client->requestContentsList(id, ContType_Multi, contents), ContRes_Success);
        ASSERT_EQ(contents.size(), 1u);
        EXPECT_EQ(contents[0].name, "Stage");
        ASSERT_EQ(client->loadContent(id, LoadType_AllWithoutSystem, ContentNumber_All, ContentNumber_All),
                  ContRes_Success);
        EXPECT_EQ(finish(), ContRes_Success);
        EXPECT_EQ(nameOf(ContType_Voice, 1), "272:Piano");
        EXPECT_EQ(nameOf(ContType_Multi, 2), "Stage");
        EXPECT_EQ(client->closeProject(id), ContRes_Success);

        // A fresh server gets what this one has saved.
        std::uint32_t saved;
        project = "b.K2A";
        ASSERT_EQ(client->saveContent(project.c_str(), SaveType_All, saved), ContRes_Success);
        EXPECT_EQ(finish(), ContRes_Success);
        if (round > 0) break;
        end();
        // Clears what the old server kept under the user folder, so that the second round has to
        // get its names from the saved project.
        File::remove((root / "user").string() + "*");
        start();
        receiveUntil([&] { return client->getServerPortsSum() == 0; });
        client.reset();
    }
}

TEST_P(RemoteServer, TellsOfCopiesLater) {
    // A single letter is enough, as a copy does not need a valid project. Success of the call
    // below only says that the copy was accepted; its result comes later through
    // finishCopyProject.
    std::ofstream(directory / "a.K2A") << "a";
    client.emplace(&*manager, false);
    EXPECT_EQ(client->copyProject("a.K2A", "b.K2A"), ContRes_Success);
    EXPECT_TRUE(receiveUntil([&] { return client->copied != ContRes_Void; }));
    EXPECT_EQ(client->copied, ContRes_Success);
    EXPECT_TRUE(fs::exists(directory / "b.K2A"));
}

TEST_P(RemoteServer, MayGoWhileItLoads) {
    writeProject(directory / "a.K2A");
    client.emplace(&*manager, false);
    const auto id = client->openProject("a.K2A");
    EXPECT_EQ(client->loadContent(id, LoadType_AllWithoutSystem, ContentNumber_All, ContentNumber_All),
              ContRes_Success);
    // The server ends right after the load was requested. The project id it gave is worthless from
    // then on, and a new client has to open the project again from the new server.
    end();
    EXPECT_TRUE(receiveUntil([&] { return client->getServerPortsSum() == 0; }));
    EXPECT_NE(client->closeProject(id), ContRes_Success);
    client.reset();
    start();
    client.emplace(&*manager, false);
    EXPECT_NE(client->openProject("a.K2A"), ProjectId_Void);
}

TEST_P(RemoteServer, ServesOthersWhenAProgramGoesInTheMiddle) {
    writeProject(directory / "a.K2A");
    client.emplace(&*manager, false);
    // The server itself is asked, because the load belongs to another client and is not in this
    // one's record.
    const auto isLoading = [&] {
        EvtSrv::MemoryHolder reply;
        client->sendServerPort(Request_LoadSaveFlag, nullptr, &reply, EvtSrv::EvtBehave_Void);
        return reply.read<std::uint8_t>() != 0;
    };
    {
        std::atomic<bool> stop = false;
        std::optional<ChildProcess> other;
        std::thread thread;
        if (isInProcess())
            thread = std::thread(loadForEver, GetParam().flags, std::cref(stop));
        else
            other.emplace(programOf("--client"));
        // An ASSERT would return from here and destroy a joinable thread, which terminates the
        // program. For the same reason the thread is joined inside the block, while the flag it
        // reads still exists.
        EXPECT_TRUE(receiveUntil(isLoading));
        other.reset();
        stop = true;
        if (thread.joinable()) thread.join();
    }
    EXPECT_TRUE(receiveUntil([&] { return !isLoading(); }));
    EXPECT_EQ(nameOf(ContType_Voice, 1), "272:Piano");
    EXPECT_NE(client->openProject("a.K2A"), ProjectId_Void);
}

INSTANTIATE_TEST_SUITE_P(Over, RemoteServer, testing::ValuesIn(ways),
                         [](const auto& info) { return std::string(info.param.name); });

} // namespace

} // namespace ContSrv

int main(int argc, char** argv) {
    // Roles of a process started by a test. The kernel kills it when its parent ends, so none
    // stays behind after a crash. The content server has no check of its own: its role falls
    // through to the last lines.
    if (argc == 3 && std::string_view(argv[1]).starts_with("--")) {
        ::prctl(PR_SET_PDEATHSIG, SIGKILL);
        const auto flags = static_cast<std::uint32_t>(std::strtoul(argv[2], nullptr, 10));
        if (std::string_view(argv[1]) == "--station") Station::run(flags | EvtSrv::ConBehave_DisableCgcp);
        // The false becomes a temporary flag that nothing can set, so this client loads until it
        // is killed.
        if (std::string_view(argv[1]) == "--client") ContSrv::loadForEver(flags, false);
        ContSrv::LaunchedServer server(flags);
        for (;;) ::pause();
    }
    testing::InitGoogleTest(&argc, argv);
    char folder[] = "/tmp/remoteserver-XXXXXX";
    // mkdtemp writes the chosen name into the array, which is why the same array serves for the
    // removal below. The variable is set before the tests run, so that started processes inherit
    // it.
    setEnvironmentVariable("XDG_RUNTIME_DIR", ::mkdtemp(folder)); // where processes find each other
    const int result = RUN_ALL_TESTS();
    std::filesystem::remove_all(folder);
    return result;
}
