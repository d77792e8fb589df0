/*
 * Tests how storage is formatted, how shares are browsed and which folders a mount leaves behind.
 * The formatter and the browser are given functions in place of running programs: these record
 * each command and answer with prepared output or a failure, and the tests compare the records and
 * the results. The server at the end works on a real folder below the temporary one.
 */
#include "appcs/netbrowser.h"
#include "appcs/stationserver.h"
#include "appcs/storageformatter.h"
#include "contsrv/results.h"
#include "platform/environment.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <optional>

namespace ContSrv {

namespace {

using Commands = std::vector<std::string>;

TEST(StorageFormatter, EndsWithTheFirstProgramThatFails) {
    // The runner answers each command with "512", and this sector size returns as the -S argument
    // of mkfs.vfat.
    const std::string sectors = "/usr/bin/veltrix/sectorsize /dev/sda",
                      make = "/sbin/mkfs.vfat -F 32 -I -S 512 ";
    const std::string reg = "/usr/bin/veltrix/autofs-register /dev/sda usb",
                      unmount = "/bin/umount /media/usb";
    const std::string erase = "/usr/sbin/flash_eraseall /dev/mtd3", mount = "/bin/mount /media/usb";
    // A failing program ends the list of commands, with one exception: after a failed umount the
    // flash is still erased and mounted, and the result is a success. Without a device nothing
    // runs at all. FileSystem_None is formatted as vfat, and /dev/mtdblock3 is erased under the
    // name /dev/mtd3.
    const struct {
        // failing is searched for in the program's path only. "/mount" needs its slash, because
        // "mount" alone would also be found in /bin/umount.
        const char *device, *label, *failing;
        StorageDevice::_FileSystem fileSystem;
        std::uint32_t result;
        Commands commands;
    } cases[] = {
        {"/dev/sda",
         "",
         "none",
         StorageDevice::FileSystem_Vfat,
         ContRes_Success,
         {sectors, make + "/dev/sda", reg}},
        {"/dev/sda",
         "A; B",
         "none",
         StorageDevice::FileSystem_None,
         ContRes_Success,
         {sectors, make + "-n 'A; B' /dev/sda", reg}},
        {"/dev/sda", "", "sectorsize", StorageDevice::FileSystem_Vfat, ContRes_BadDisk, {sectors}},
        {"/dev/sda",
         "",
         "mkfs",
         StorageDevice::FileSystem_Vfat,
         ContRes_BadDisk,
         {sectors, make + "/dev/sda"}},
        {"/dev/sda",
         "",
         "autofs",
         StorageDevice::FileSystem_Vfat,
         ContRes_BadDisk,
         {sectors, make + "/dev/sda", reg}},
        {"/dev/mtdblock3",
         "",
         "umount",
         StorageDevice::FileSystem_Yaffs2,
         ContRes_Success,
         {unmount, erase, mount}},
        {"/dev/mtdblock3", "", "erase", StorageDevice::FileSystem_Yaffs2, ContRes_BadDisk, {unmount, erase}},
        {"/dev/mtdblock3",
         "",
         "/mount",
         StorageDevice::FileSystem_Yaffs2,
         ContRes_BadDisk,
         {unmount, erase, mount}},
        {"", "", "none", StorageDevice::FileSystem_Vfat, ContRes_InvalidParameter, {}},
    };
    for (const auto& [device, label, failing, fileSystem, result, commands] : cases) {
        Commands run;
        const StorageFormatter formatter([&](const StorageFormatter::Command& command) {
            std::string text;
            for (const auto& argument : command) {
                // Quotes show that an argument with blanks came as one: the label "A; B" is a
                // single argument, not two or a second command.
                const bool hasBlank = argument.find(' ') != argument.npos;
                text += (text.empty() ? "" : " ") + (hasBlank ? "'" + argument + "'" : argument);
            }
            run.push_back(text);
            // No value stands for a program that failed.
            return command[0].find(failing) == std::string::npos ? std::optional<std::string>("512\n")
                                                                 : std::nullopt;
        });
        EXPECT_EQ(formatter.format(device, "/media/usb", label, fileSystem), result) << failing;
        EXPECT_EQ(run, commands);
    }
}

// Points TEMP at a folder of its own, and expects that folder to be empty after each test. So a
// command that leaves its output file behind makes the test fail.
class NetBrowsing : public testing::Test {
protected:
    NetBrowsing() {
        std::filesystem::create_directories(directory);
        setEnvironmentVariable("TEMP", directory);
    }
    ~NetBrowsing() override {
        unsetEnvironmentVariable("TEMP");
        EXPECT_TRUE(std::filesystem::is_empty(directory)) << "no output stays behind";
        std::filesystem::remove_all(directory);
    }

    ShellCommand::Run writes(const std::string& text, int status = 0) {
        return
            [=, this](const ShellCommand::Command& command, ShellCommand::Capture, const std::string& path) {
                commands.push_back(command);
                EXPECT_EQ(std::filesystem::status(path).permissions(),
                          std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
                std::ofstream(path) << text;
                return status;
            };
    }

    // Initialised before the constructor's body sets TEMP, so the path doesn't depend on that
    // setting.
    const std::filesystem::path directory =
        std::filesystem::temp_directory_path() / ("netbrowsing" + std::to_string(processId()));
    std::vector<ShellCommand::Command> commands;
};

TEST_F(NetBrowsing, CommandsRunOnceAndKeepTheirOutput) {
    const ShellCommand::Command list = {"list", "-a; b"};
    ShellCommand command(list, writes("text", 3));
    // The second call must answer from what the first one kept, since only one command may be
    // recorded. A status other than 0 doesn't discard the output.
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(command.execute(ShellCommand::Capture::Output), "text");
        EXPECT_EQ(command.getStatus(), 3);
    }
    EXPECT_EQ(commands, (std::vector<ShellCommand::Command>{list}));
    ShellCommand unheard({"list"});
    EXPECT_EQ(unheard.execute(ShellCommand::Capture::Nothing), std::nullopt);
}

TEST_F(NetBrowsing, RemembersWhoCouldLogIn) {
    auto run = writes("\\\\STUDIO    The studio\n\\\\HALL\nThe command succeeded\n");
    // Looks up run at each call, so assigning another function to it changes what the browser gets
    // to read next.
    SambaBrowser browser([&](const auto&... arguments) { return run(arguments...); });
    std::vector<std::string> hosts, shares;
    browser.collectHostList(hosts);
    EXPECT_EQ(hosts, Commands{"STUDIO"});
    // The status is 0, but the output has no line with a disk, and the login counts as failed.
    EXPECT_EQ(browser.collectSharedDirectoryList("STAGE", "", "", shares), ContRes_LoginFailure);

    // "Early" stands in the seventh line and isn't taken for a share, though its type is Disk; the
    // lines after it are, except for the printer.
    run = writes("0\n1\n2\n3\n4\n5\nEarly Disk\nTakes   Disk\nPrinter  Print\nSongs Disk\n");
    EXPECT_EQ(browser.collectSharedDirectoryList("STAGE", "me", "secret", shares), ContRes_Success);
    EXPECT_EQ(shares, (Commands{"Takes", "Songs"}));
    EXPECT_EQ(commands.back(), (Commands{"net", "view", "STAGE"})) << "without the password";
    EXPECT_EQ(browser.collectSharedDirectoryList("STAGE", "you", "other", shares), ContRes_Success);
    // The later login as "you" succeeded too, but the account that was remembered first stays.
    EXPECT_EQ(browser.findAccount("STAGE")->user, "me");
    browser.collectSharedDirectoryList("LONG", std::string(300, 'u'), "", shares);
    browser.collectSharedDirectoryList("LATE", "u", "", shares);
    // LATE got the same output as the others, but after the user name of 300 characters its
    // account isn't kept.
    EXPECT_FALSE(browser.findAccount("LATE"));
    browser.collectHostList(hosts);
    // The output in use now lists shares and no hosts, so these two names come from the remembered
    // accounts.
    EXPECT_EQ(hosts, (Commands{"LONG", "STAGE"}));

    // An empty output with status 1 is a failed login as well, and makes the browser forget the
    // account it had.
    run = writes("", 1);
    EXPECT_EQ(browser.collectSharedDirectoryList("STAGE", "", "", shares), ContRes_LoginFailure);
    EXPECT_FALSE(browser.findAccount("STAGE"));
}

TEST(StationServerStorage, MakesNoMoreThanTheMountPointOfAShare) {
    const auto root = std::filesystem::temp_directory_path() /
                      ("stationserverstorage_test" + std::to_string(processId())) / "media";
    std::filesystem::create_directories(root);
    const auto mountRoot = root.string() + "/";
    EvtSrv::EventPortManager manager;
    std::optional<StationServer> server;
    {
        const std::lock_guard lock(manager);
        server.emplace(&manager, Capacities{}, "/StorageTest/Preset", "/StorageTest/User", true,
                       ClavierType_76);
    }
    std::vector<std::string> hosts, shares;
    EXPECT_EQ(server->getHostList(hosts), ContRes_Success);
    EXPECT_TRUE(hosts.empty());
    EXPECT_EQ(server->getSharedDirectoryList("studio", "me", "secret", shares), ContRes_DoNothing);

    EXPECT_EQ(server->mountSharedDirectory("studio", "takes", mountRoot.c_str(), "me", "secret"),
              ContRes_Success);
    // The folder's name is made of the user, the host and the share, with "A" between them; the
    // password isn't part of it.
    const auto mountPoint = mountRoot + "__smbAmeAAstudioAtakes";
    EXPECT_EQ(std::filesystem::status(mountPoint).permissions(), std::filesystem::perms::owner_all);
    EXPECT_EQ(server->unmountSharedDirectory("studio", "takes", mountRoot.c_str()), ContRes_DoNothing);
    EXPECT_EQ(server->remountSharedDirectory(mountPoint.c_str()), ContRes_DoNothing);
    // This share's name would lead out of the mount root, and must be refused.
    EXPECT_NE(server->mountSharedDirectory("studio", "/../../out", mountRoot.c_str(), "", ""),
              ContRes_Success);
    // By now the folder of the first mount must be gone too, although the unmount answered
    // ContRes_DoNothing.
    EXPECT_TRUE(std::filesystem::is_empty(root));
    server->stop();
    const std::lock_guard lock(manager);
    server.reset();
    // root is the "media" folder inside the one made for this test, so its parent is removed.
    std::filesystem::remove_all(root.parent_path());
}

} // namespace

} // namespace ContSrv
