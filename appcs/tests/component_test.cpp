/*
 * Starts the content server through a launcher, as the library libtarnappcs, and talks to it as a
 * client over the manager's event ports. Each round has its own arguments, manager and starter, so
 * that a server begins anew with each command line.
 */
#include "contsrv/interface.h"
#include "contsrv/results.h"
#include "platform/environment.h"
#include "syssrv/utilsrv/launcher.h"

#include <gtest/gtest.h>

#include <mutex>

namespace ContSrv {

namespace {

TEST(ContentServerComponent, RunsInALauncher) {
    setEnvironmentVariable("BREVANDI_EDITOR_PRESET", "/ComponentTest/preset");
    // The storage directory expected below is made from this path, so it has to be set before the
    // server starts.
    setEnvironmentVariable("BREVANDI_EDITOR_USER", "/ComponentTest/user");
    const struct {
        std::vector<std::string> arguments;
        std::uint8_t clavierType;
    } components[] = {{{"--start-local", "--k88", "--k76"}, 0}, {{"--k88"}, 1}, {{"--other"}, 0}};
    for (auto [arguments, clavierType] : components) {
        std::vector<char*> texts;
        // The pointers lead into the loop's own copy of the arguments, which outlives the manager
        // and the starter.
        for (auto& argument : arguments) texts.push_back(argument.data());
        UtilSrv::LauncherApplicationManager manager;
        manager.addAppInvoker(std::make_unique<UtilSrv::LauncherDynamicAppInvoker>(
            "libtarnappcs", static_cast<int>(texts.size()), texts.data()));
        UtilSrv::LauncherStarter starter({&manager}, nullptr);
        starter.loop();
        {
            // The lock is declared before the client, so the client is destroyed while the ports
            // are still locked. The block ends before exitLoop().
            const std::lock_guard lock(*manager.getEventPortManager());
            Interface client(manager.getEventPortManager(), "Port_Client");
            std::string directory;
            EXPECT_EQ(client.getStorageDirectory(directory), ContRes_Success);
            EXPECT_EQ(directory, "/ComponentTest/user/contents/storage/");
            EXPECT_EQ(client.getCapacities().remotes, 50);
            // No case expects 9, so a call that leaves the value alone is noticed.
            std::uint8_t type = 9;
            client.getClavierType(type);
            EXPECT_EQ(type, clavierType);
        }
        starter.exitLoop();
    }
    unsetEnvironmentVariable("BREVANDI_EDITOR_PRESET");
    unsetEnvironmentVariable("BREVANDI_EDITOR_USER");
}

} // namespace

} // namespace ContSrv
