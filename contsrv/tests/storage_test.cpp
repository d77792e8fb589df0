/*
 * Drives a storage client against a server in the same process and checks the returned codes, the
 * files on disk and the notifications. The fixture builds a directory tree under the temporary
 * directory, then the server, then the client. Calls go from the client to the server, whose
 * device functions are replaced by ones with fixed answers, and the client double turns what it
 * hears into short texts that take() hands out. Where a test compares outcomes of work that may
 * still be running, it calls server->stop() before take(), so that the list is complete.
 */
#include "contsrv/storage.h"

#include "contsrv/messagereceiver.h"
#include "contsrv/tests/editorinstance.h"
#include "contsrv/utility.h"

#include <filesystem>
#include <fstream>

namespace {

using namespace ContSrv;

namespace fs = std::filesystem;

// Keeps what it hears of, an entry for each event.
class TestStorage : public Storage {
public:
    using Storage::Storage;

    // This notification carries no result, so success is passed in to keep add() from appending "
    // failed".
    void changedStorageDevice() override { add("changed", ContRes_Success); }
    void receiveHostList(const std::vector<std::string>& list, std::uint32_t result) override {
        add("hosts", result, list);
    }
    void receiveSharedDirectoryList(const std::vector<std::string>& list, std::uint32_t result) override {
        add("shares", result, list);
    }
    void finishStorageDeviceFormat(std::uint32_t result) override { add("format", result); }
    void finishRemoveDirectory(std::uint32_t result) override { add("remove", result); }
    void finishNetworkSetup(std::uint32_t result) override { add("network", result); }
    void finishMountSharedDirectory(std::uint32_t result) override { add("mount", result); }
    void finishUnmountSharedDirectory(std::uint32_t result) override { add("unmount", result); }
    void finishCopyProject(std::uint32_t result) override { add("copy", result); }

    std::vector<std::string> take() {
        const std::lock_guard lock(mutex);
        // The exchange leaves the list empty, so each call returns just the events since the one
        // before. The mutex keeps an event that arrives meanwhile from being lost.
        return std::exchange(events, {});
    }

private:
    void add(std::string event, std::uint32_t result, const std::vector<std::string>& list = {}) {
        const std::lock_guard lock(mutex);
        // The texts come before the result: a host list of attic and studio becomes "hosts attic
        // studio", and a refused share list ends in " failed".
        for (const auto& text : list) event += " " + text;
        events.push_back(event + (result == ContRes_Success ? "" : " failed"));
    }

    std::mutex mutex;
    std::vector<std::string> events;
};

using Events = std::vector<std::string>;

// What the instrument's server knows of its surroundings.
class DeviceServer : public TestServer {
public:
    using TestServer::TestServer;

    std::uint32_t getHostList(std::vector<std::string>& hosts) override {
        hosts = {"attic", "studio"};
        return ContRes_Success;
    }
    std::uint32_t getSharedDirectoryList(const char* host, const char* user, const char* password,
                                         std::vector<std::string>& shares) override {
        // Joins the three arguments, so "studio", "me", "secret" come back as "studiomesecret" and
        // show that each one arrived in its place. A list is filled in although the result is a
        // failure, to see that both reach the client.
        shares = {std::string(host) + user + password};
        return ContRes_LoginFailure;
    }
    std::uint32_t mountSharedDirectory(const char* host, const char* share, const char* mountRoot,
                                       const char* user, const char* password) override {
        // Stands in for a mount with a plain directory whose name holds the login and the share,
        // with A as the separator. mountRoot is joined as it is and has to bring its own final
        // slash.
        const auto directory =
            std::string(mountRoot) + "__smbA" + user + "A" + password + "A" + host + "A" + share;
        return Utility::mkdir(directory, 0700);
    }
    std::uint32_t remountSharedDirectory(const char* mountPoint) override {
        // The failure returned below shows which client calls pass the server's code on and which
        // do not.
        remounted.push_back(fs::path(mountPoint).filename());
        return ContRes_MountError;
    }
    std::uint32_t getStorageDeviceCapacity(const char* path, std::uint32_t& total,
                                           std::uint32_t& used) override {
        // An existing path leaves 70 free of 100, a missing one the full 100, so the difference
        // tells whether the server was given a real directory.
        total = 100;
        used = fs::exists(path) ? 30 : 0;
        return ContRes_Success;
    }
    std::uint32_t executeStorageDeviceFormat(const char* device, const char* mountPoint, const char*,
                                             StorageDevice::_FileSystem) override {
        // Success depends on the device path and on a mount point being given, so a format that
        // ends well proves that the client's display name was resolved to the right device.
        return mountPoint && device == std::string_view("/dev/sda1") ? ContRes_Success : ContRes_BadDisk;
    }

    std::vector<std::string> remounted;
};

class StorageClient : public testing::Test {
protected:
    StorageClient() {
        fs::remove_all(root);
        fs::create_directories(storageDirectory);
        const std::lock_guard lock(manager);
        // The server is built before the client that talks to it, and both while the manager is
        // locked.
        server.emplace(&manager, EditorInstance::capacities, (root / "preset").c_str(),
                       (root / "user").c_str(), true);
        client.emplace(&manager, false);
    }
    // Stops the server before taking the manager's lock, then destroys the client ahead of the
    // server. The lock is released at the end of the body, before the manager itself is destroyed
    // as a member.
    ~StorageClient() override {
        server->stop();
        const std::lock_guard lock(manager);
        client.reset();
        server.reset();
        File::remove(root.string() + "*");
        fs::remove_all(root);
    }

    // The content of a file is the name it was written under, so its size is known and read() can
    // tell after a rename or copy which file the bytes came from.
    void write(const std::string& name) { std::ofstream(storageDirectory / name) << name; }
    std::string read(const std::string& name) {
        std::ifstream file(storageDirectory / name);
        // A missing file reads as an empty string, which the cleanup test uses to see that a file
        // is gone.
        return {std::istreambuf_iterator<char>(file), {}};
    }
    std::string list(const char* directory = nullptr) {
        std::vector<_FileListElement> entries;
        EXPECT_EQ(client->getFileList(entries, directory), ContRes_Success);
        // The set sorts the entries, so the expected text does not depend on the order in which
        // the directory is read.
        std::set<std::string> names;
        for (const auto& entry : entries)
            names.insert(entry.name + ":" + std::to_string(entry.kind) + ":" + std::to_string(entry.size));
        std::string text;
        for (const auto& name : names) text += name + " ";
        return text;
    }

    // The process id keeps test processes that run at the same time apart. storageDirectory is
    // initialised from this member and has to stay below it.
    const fs::path root = fs::temp_directory_path() / ("storage_test" + std::to_string(getpid()));
    const fs::path storageDirectory = root / "user/contents/storage";
    // Declared before the server and the client because both hold its address, and members are
    // destroyed in reverse order.
    EvtSrv::EventPortManager manager;
    std::optional<DeviceServer> server;
    std::optional<TestStorage> client;
};

TEST_F(StorageClient, BrowsesDirectories) {
    const auto here = storageDirectory.string() + "/";
    EXPECT_EQ(client->makeDirectory("usb", 0), ContRes_Success);
    EXPECT_EQ(client->makeDirectory("usb/songs", 0), ContRes_Success);
    EXPECT_EQ(client->makeDirectory("usb", 0), ContRes_MakeDirError);
    for (const auto* name : {"a.K2a", "b.k2v", "c.K2E", "d.K2C", "take.WAV", "e.aif", "f.mid", "note.txt"})
        write(name);
    // Each entry is name:kind:size. The kind follows the extension whatever its case, directories
    // have size 0, and note.txt is left out because its extension is not a known one.
    EXPECT_EQ(list(), "a.K2a:1:5 b.k2v:2:5 c.K2E:7:5 d.K2C:8:5 e.aif:10:5 f.mid:11:5 take.WAV:9:8 usb:12:0 ");
    // A parent entry is missing one level below the storage directory and appears from the second
    // level on.
    EXPECT_EQ(list("usb"), "songs:12:0 ");
    EXPECT_EQ(list("usb/songs"), "..:12:0 ");
    // A missing directory gives an empty list, and list() also expects success for it.
    EXPECT_EQ(list("nowhere"), "");

    // The steps build on each other: each starts in the directory the one before left. A failed
    // step must not move the client, and a leading slash counts as relative, so "/songs//" from
    // usb/ leads to usb/songs/.
    const struct {
        const char* path;
        std::uint32_t result;
        std::string directory; // from then on
    } steps[] = {
        {"usb", ContRes_Success, here + "usb/"},
        {".", ContRes_Success, here + "usb/"},
        {"./songs/../songs/.", ContRes_Success, here + "usb/songs/"},
        {"nowhere", ContRes_StatError, here + "usb/songs/"},
        {"./..", ContRes_Success, here + "usb/"},
        {"/songs//", ContRes_Success, here + "usb/songs/"},
        {"../..", ContRes_Success, here},
        {nullptr, ContRes_IllegalFileName, here},
    };
    for (const auto& [path, result, directory] : steps) {
        std::string current;
        EXPECT_EQ(client->changeDirectory(path), result);
        client->getCurrentDirectory(current);
        EXPECT_EQ(current, directory);
    }
}

TEST_F(StorageClient, StaysWithinTheStorageDirectoryWhenToldTo) {
    TestStorage confined(&manager, true);
    // "../storages" begins with the name of the storage directory and must still be refused, so
    // comparing bare prefixes would not do. "a/../../x" goes down one level and up two, which ends
    // outside.
    for (const auto* path : {"..", "../x", "a/../../x", "C:/x", "../storages"})
        EXPECT_EQ(confined.changeDirectory(path), ContRes_IllegalFileName) << path;
    // Leaving and coming back is allowed, since the place where the path ends is what counts.
    EXPECT_EQ(confined.changeDirectory("../storage"), ContRes_Success);
    EXPECT_EQ(client->changeDirectory(".."), ContRes_Success);
}

TEST_F(StorageClient, TreatsProjectsOfTwoFilesAsOne) {
    for (const auto* name : {"a.R7A", "a.R8A", "b.R8A", "alone.R7V", "x.K2A", "x.K3A", "w.l7w", "w.l8w"})
        write(name);
    // Moves both halves: b.R8A existed already and is replaced by the content of a.R8A, as the
    // next check shows.
    EXPECT_EQ(client->renameProject("a.R7A", "b.R7A"), ContRes_Success);
    EXPECT_EQ(read("b.R7A") + read("b.R8A"), "a.R7Aa.R8A");
    EXPECT_EQ(client->copyProject("b.R7A", "c.R7A"), ContRes_Success);
    EXPECT_EQ(read("c.R7A") + read("c.R8A"), "a.R7Aa.R8A");
    // A project whose second file is absent can still be renamed.
    EXPECT_EQ(client->renameProject("alone.R7V", "b.R7V"), ContRes_Success);
    for (const auto* name : {"b.R7A", "b.R7V", "x.K2A", "w.l7w"})
        EXPECT_EQ(client->removeProject(name), ContRes_Success);
    // One copy and four removals are announced; the two renames leave no event.
    EXPECT_EQ(client->take(), (Events{"copy", "remove", "remove", "remove", "remove"}));
    for (const auto* name : {"b.R8A", "w.l8w"}) EXPECT_FALSE(fs::exists(storageDirectory / name)) << name;
    // K2A and K3A are no pair, so removing x.K2A leaves x.K3A alone.
    EXPECT_TRUE(fs::exists(storageDirectory / "x.K3A"));
}

TEST_F(StorageClient, LosesNoFileToItselfOrToAnErrand) {
    write("a.K2A");
    write("b.K2A");
    EXPECT_EQ(client->renameProject("a.K2A", "a.K2A"), ContRes_Success);
    EXPECT_EQ(client->copyProject("a.K2A", "a.K2A"), ContRes_Success);
    // A copy from a missing source has to fail before the existing target is touched; the contents
    // are compared below.
    EXPECT_NE(client->copyProject("none.K2A", "b.K2A"), ContRes_Success);
    EXPECT_EQ(client->renameProject("none.K2A", "b.K2A"), ContRes_RenameError);
    EXPECT_EQ(read("a.K2A") + read("b.K2A"), "a.K2Ab.K2A");
    client->take();
    client->removeProject("none.K2A");
    // Both refusals come without an event, so only the failed removal above is heard.
    EXPECT_EQ(client->removeDirectory("."), ContRes_IllegalFileName);
    EXPECT_EQ(client->makeDirectory("..", 0), ContRes_IllegalFileName);
    EXPECT_EQ(client->take(), (Events{"remove failed"}));
}

TEST_F(StorageClient, HearsOfDevicesThatComeAndGo) {
    // Sends the raw request, a verb and then device path, mount point, file system and label,
    // where trailing texts may be left out. Returns the names the client lists afterwards.
    const auto change = [&](std::initializer_list<const char*> texts) {
        EvtSrv::MemoryHolder request;
        for (const auto* text : texts) request.writeString(text);
        client->sendServerPort(Request_ChangeStorageDevice, &request, nullptr, EvtSrv::EvtBehave_Void);
        Events names;
        EXPECT_EQ(client->requestStorageDeviceList(names), ContRes_Success);
        return names;
    };
    struct Receiver : MessageReceiver {
        using MessageReceiver::MessageReceiver;
        void updateMessageId(std::uint16_t id) override { ids.push_back(id); }
        std::vector<std::uint16_t> ids;
    } receiver(&manager);
    TestStorage other(&manager, false);

    const auto usb = (root / "media/usb1").string();
    EXPECT_EQ(change({"connect", "/dev/sda1", usb.c_str(), "vfat", "DATA  "}),
              (Events{"internal", "DATA_usb1"}));
    EXPECT_EQ(change({"connect", "/dev/sdb1", usb.c_str()}),
              (Events{"internal", "DATA_usb1", "unformatted device (usb1)"}));
    // A device without a mount point adds no name to the list, yet the change is announced, as the
    // three events of the other client show.
    EXPECT_EQ(change({"connect", "/dev/sdc1"}).size(), 3u);
    EXPECT_EQ(other.take().size(), 3u);

    EXPECT_EQ(client->formatStorageDevice("", "NEW", "DATA_usb1"), ContRes_Success);
    // An unknown display name starts nothing, so a single "format" event follows.
    EXPECT_EQ(client->formatStorageDevice("", "NEW", "none"), ContRes_DoNothing);
    server->stop();
    EXPECT_EQ(client->take(), (Events{"changed", "changed", "changed", "format"}));
    // The format gave /dev/sda1 its new label, so DATA_usb1 is now listed as NEW_usb1.
    EXPECT_EQ(change({"disconnect", "/dev/sdb1"}), (Events{"internal", "NEW_usb1"}));
    other.take();
    // An empty device path is ignored: no client is told of a change.
    change({"connect", ""});
    EXPECT_TRUE(other.take().empty());
    EXPECT_EQ(receiver.ids, (std::vector<std::uint16_t>{2, 2, 2, 2, 1}));
}

TEST_F(StorageClient, FindsSharesAndMeasuresDevices) {
    client->requestHostList();
    client->requestSharedDirectoryList("studio", "me", "secret");
    EXPECT_EQ(client->mountSharedDirectory("studio", "takes", "me", ""), ContRes_Success);
    // The call reports success, while the outcome comes later as an event and is a failure, since
    // the share is a plain directory here.
    EXPECT_EQ(client->unmountSharedDirectory("studio", "takes"), ContRes_Success);
    EXPECT_EQ(client->reflectNetworkSetup(), ContRes_Success);
    server->stop();
    auto events = client->take();
    // Sorted because the test does not rely on the order in which the jobs finish.
    std::ranges::sort(events);
    EXPECT_EQ(events, (Events{"hosts attic studio", "mount", "network", "shares studiomesecret failed",
                              "unmount failed"}));

    // The user is "me" and the password is empty, hence two separators in a row.
    const std::string share = "__smbAmeAAstudioAtakes";
    EXPECT_EQ(client->remountSharedDirectory(share.c_str()), ContRes_MountError);
    // A name that is not a packed share succeeds without reaching the server, so remounted holds
    // two entries: one from the call above, one from the call for all shares.
    EXPECT_EQ(client->remountSharedDirectory("usb"), ContRes_Success);
    EXPECT_EQ(client->remountAllSharedDirectory(), ContRes_Success);
    EXPECT_EQ(server->remounted, (Events{share, share}));
    EXPECT_EQ(client->unmountAllSharedDirectory(), ContRes_MountError);

    std::uint32_t total = 0;
    std::uint32_t used = 0;
    EXPECT_EQ(client->getStorageDeviceCapacity("internal", total, used), ContRes_StatError);
    fs::create_directory(storageDirectory / "internal");
    EXPECT_EQ(client->getStorageDeviceCapacity("internal", total, used), ContRes_Success);
    EXPECT_EQ(total - used, 70u);
}

TEST_F(StorageClient, IsLeftWithWhatACleanupKeeps) {
    const auto here = storageDirectory.string() + "/";
    for (const auto* folder : {"internal", "usb", "usb/empty"}) fs::create_directory(here + folder);
    // The files named a have no project extension and count as temporary; the b.K2A files do not.
    for (const auto* name : {"internal/a", "internal/b.K2A", "usb/a", "usb/b.K2A"}) write(name);
    // With false the file in internal stays; with true it goes as well.
    EXPECT_EQ(Server::removeTemporaryFile(here, false), ContRes_Success);
    EXPECT_EQ(read("internal/a"), "internal/a");
    EXPECT_EQ(Server::removeTemporaryFile(here, true), ContRes_Success);
    EXPECT_EQ(read("internal/a") + read("usb/a"), "");
    // usb/empty blocks the removal of usb, but the files beside it are already gone by the time
    // the error is returned.
    EXPECT_EQ(Server::removeAllStorage(here), ContRes_RemoveError) << "directories in directories stay";
    EXPECT_EQ(read("usb/b.K2A"), "");
    fs::remove(here + "usb/empty");
    EXPECT_EQ(Server::removeAllStorage(here), ContRes_Success);
    // Once the nested directory is away, usb is removed completely, while internal keeps its
    // project.
    EXPECT_EQ(list(), "internal:12:0 ");
    EXPECT_EQ(read("internal/b.K2A"), "internal/b.K2A");
    EXPECT_EQ(Server::removeAllFile(here + "none/", true), ContRes_OpenError);
}

} // namespace
