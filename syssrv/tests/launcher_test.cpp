#include "platform/environment.h"
#include "platform/module.h"
#include "syssrv/evtsrv/eventport.h"
#include "syssrv/utilsrv/launcher.h"
#include "syssrv/utilsrv/measure.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <mutex>
#include <string>
#include <thread>

#include <unistd.h>

namespace {

using namespace UtilSrv;

// Runs a test in an empty folder.
class InFolder : public testing::Test {
protected:
    InFolder() {
        std::filesystem::create_directories(folder);
        std::filesystem::current_path(folder);
    }
    ~InFolder() override {
        std::filesystem::current_path(before);
        std::filesystem::remove_all(folder);
    }
    const std::filesystem::path before = std::filesystem::current_path();
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("launcher_test-" + std::to_string(processId()));
};

TEST_F(InFolder, SettingsComeFromAFileOfTheUsersOwn) {
    std::ofstream("mine.ini") << "[OTHER]\nSONORAK_A=1\n[SYSTEM SERVICE]\r\n;SONORAK_A=2\r\n"
                              << "SONORAK_A = 3=4\r\nEVTSRV_CONNECT_RETRY_TIMES=7\n=5\n[END]\nSONORAK_A=6";
    std::filesystem::create_symlink("mine.ini", "okr.ini");
    unsetEnvironmentVariable("SONORAK_A");
    ApplicationManager{};
    EXPECT_EQ(environmentVariable("SONORAK_A"), std::nullopt) << "anybody may have put the link there";

    std::filesystem::rename("mine.ini", "okr.ini");
    const auto before = environmentVariable("EVTSRV_CONNECT_RETRY_TIMES");
    const bool isRoot = ::geteuid() == 0;
    if (isRoot && ::chown("okr.ini", 1, -1) == 0) {
        ApplicationManager{};
        EXPECT_EQ(environmentVariable("SONORAK_A"), std::nullopt) << "it is somebody else's";
        ASSERT_EQ(::chown("okr.ini", 0, -1), 0);
    }
    ApplicationManager manager;
    EXPECT_EQ(environmentVariable("SONORAK_A"), "3=4");
    EXPECT_EQ(manager.getEventPortManager()->getConnectRetryTimes(), 7);
    setEnvironmentVariable("EVTSRV_CONNECT_RETRY_TIMES", before.value_or("10"));
}

class CountingTimer : public Timer {
public:
    using Timer::Timer;
    void expire(std::int32_t counted) override {
        times.push_back(counted);
        if (stopsItself) stop();
    }
    std::vector<std::int32_t> times;
    bool stopsItself = false;
};

TEST(ApplicationLoop, GivesTurnsUntilNobodyWantsOne) {
    class Turns : public Application {
    public:
        using Application::Application;
        bool loopBack() override { return --turns > 0; }
        int turns = 6;
    };
    ApplicationManager manager(EvtSrv::ConBehave_Default | 0xE);
    Turns application(&manager), other(&manager);
    other.turns = 1;
    CountingTimer once(application.getTimerManager(), 10), timer(application.getTimerManager(), 5);
    once.stopsItself = true;
    CountingTimer idle(application.getTimerManager(), 1);
    once.start();
    timer.start();
    timer.start();
    manager.loop(2, true);
    EXPECT_EQ(application.turns, 0);
    EXPECT_EQ(other.turns, 0);
    EXPECT_EQ(once.times, std::vector{10});
    EXPECT_EQ(timer.times, (std::vector{6, 6}));
    EXPECT_TRUE(idle.times.empty());
}

class Launcher : public testing::Test {
protected:
    static constexpr std::uint32_t Flags = EvtSrv::ConBehave_Default | 0xE;
};

TEST_F(Launcher, RunsComponentsOfLibrariesAndOfTheProgram) {
    std::string text;
    char* argument = reinterpret_cast<char*>(&text);
    LauncherApplicationManager first(Flags), second(Flags);
    first.addAppInvoker(std::make_unique<LauncherDynamicAppInvoker>("launchercomponent", 1, &argument));
    first.addAppInvoker(std::make_unique<LauncherStaticAppInvoker>(
        "static", 1, &argument,
        [](int, char** arguments, ApplicationManager*) -> void* {
            *reinterpret_cast<std::string*>(*arguments) += "static ";
            return *arguments;
        },
        [](void* text) { *static_cast<std::string*>(text) += "over "; }));
    {
        LauncherStarter starter({&first, &second}, nullptr);
        starter.loop();
        starter.exitLoop(); // at once
        EXPECT_EQ(text, "start static over end ");
        starter.loop(); // ended by the starter
    }
    EXPECT_EQ(text, "start static over end start static over end ");
}

TEST_F(Launcher, LetsComponentsEndThatWaitForThreadsOfTheirOwn) {
    LauncherApplicationManager manager(Flags);
    manager.addAppInvoker(std::make_unique<LauncherStaticAppInvoker>(
        "waiting", 0, nullptr,
        [](int, char**, ApplicationManager* manager) -> void* { return manager->getEventPortManager(); },
        [](void* ports) {
            std::thread([&] {
                const std::lock_guard lock(*static_cast<EvtSrv::EventPortManager*>(ports));
            }).join();
        }));
    LauncherStarter starter({&manager}, nullptr);
    starter.loop();
    starter.exitLoop();
}

TEST_F(Launcher, GivesItsManagersThePortFinderOfALibrary) {
    const auto folder = moduleDirectory(reinterpret_cast<const void*>(&measureObject));
    PortFinderLoader loader((folder / "launchercomponent.so").c_str());
    LauncherApplicationManager manager(Flags);
    const auto* ports = manager.getEventPortManager();
    {
        const LauncherStarter starter({&manager}, &loader);
        EXPECT_NE(ports->getPortFinder(EvtSrv::CarrierKind_Socket), nullptr);
        EXPECT_EQ(ports->getPortFinder(EvtSrv::CarrierKind_Cgcp), nullptr);
    }
    EXPECT_EQ(ports->getPortFinder(EvtSrv::CarrierKind_Socket), nullptr);
}

TEST_F(Launcher, GoesOnWithoutWhatIsMissing) {
    LauncherDynamicAppInvoker missing("no such component", 0, nullptr);
    EXPECT_EQ(missing.getHandle(), nullptr);
    missing.init(nullptr);
    missing.fin();
    PortFinderLoader loader("no such library");
    EXPECT_EQ(loader.createPortFinder(), nullptr);
}

} // namespace
