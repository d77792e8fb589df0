/*
 * Checks the file helpers on a real directory, the packing of share logins into directory names,
 * and the naming and bookkeeping of storage devices. The disk tests each get a fresh directory
 * from their fixture and compare result codes as well as what is left in it. The other tests work
 * on made-up paths and need no files.
 */
#include "contsrv/netpath.h"
#include "contsrv/storagedevice.h"
#include "contsrv/utility.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <set>

namespace {

using namespace ContSrv;

class DiskUtility : public testing::Test {
protected:
    // mkstemp() writes the unique name it found back into root and creates a file there. That file
    // is removed so that a directory can take over the name. The final slash lets the tests append
    // names directly.
    DiskUtility() {
        root = std::filesystem::temp_directory_path() / "x";
        EXPECT_EQ(Utility::mkstemp(root), ContRes_Success);
        EXPECT_EQ(Utility::remove(root), ContRes_Success);
        EXPECT_EQ(Utility::mkdir(root, 0700), ContRes_Success);
        root += '/';
    }
    ~DiskUtility() override { std::filesystem::remove_all(root); }

    void write(const std::string& name, const std::string& bytes) { std::ofstream(root + name) << bytes; }
    std::string read(const std::string& name) {
        std::ifstream file(root + name);
        // "-" marks a missing file, so it can be told from an empty one.
        return file ? std::string(std::istreambuf_iterator(file), {}) : "-";
    }
    std::set<std::string> list() {
        std::uint32_t result = ContRes_Void;
        std::set<std::string> names;
        // If opening fails, the listing is null, readdir() answers null for it, and the set stays
        // empty. Otherwise even an empty directory yields "." and "..".
        const auto listing = Utility::opendir(root, result);
        while (const auto* entry = Utility::readdir(listing.get())) names.insert(entry->d_name);
        return names;
    }

    std::string root;
};

TEST_F(DiskUtility, MakesListsExaminesAndRemoves) {
    // Under a mask of 022 a bare mkdir would leave 0755, so the check for 0777 below needs the
    // helper to set the permissions itself.
    EXPECT_EQ(Utility::mkdir(root + "folder", 0777), ContRes_Success);
    write("file", "12345");
    EXPECT_EQ(list(), (std::set<std::string>{".", "..", "file", "folder"}));

    FileStatus status;
    EXPECT_EQ(Utility::stat(root + "folder/", status), ContRes_Success);
    EXPECT_TRUE(status.isDirectory);
    EXPECT_EQ(status.permissions, 0777u); // whatever the process's mask is
    EXPECT_EQ(Utility::chmod(root + "file", 0600), ContRes_Success);
    EXPECT_EQ(Utility::stat(root + "file", status), ContRes_Success);
    EXPECT_TRUE(status.isRegular);
    EXPECT_EQ(status.permissions, 0600u);
    EXPECT_EQ(status.size, 5u);

    // The refused removal must leave the contents alone, as the next two removals still find them.
    EXPECT_EQ(Utility::remove(root), ContRes_RemoveError); // not empty
    EXPECT_EQ(Utility::remove(root + "folder/"), ContRes_Success);
    EXPECT_EQ(Utility::remove(root + "file"), ContRes_Success);
    EXPECT_EQ(list().size(), 2u);
}

TEST_F(DiskUtility, AnswersEachFailureWithItsCode) {
    write("file", "");
    // Starts with a value other than the expected one, so the check after opendir() proves that
    // the code was written.
    std::uint32_t result = ContRes_Void;
    FileStatus status;
    std::string path = root + "none/x";
    EXPECT_EQ(Utility::mkdir(root, 0700), ContRes_MakeDirError);
    EXPECT_EQ(Utility::chmod(root + "none", 0700), ContRes_ChmodError);
    EXPECT_EQ(Utility::rename(root + "none", root + "file"), ContRes_RenameError);
    EXPECT_EQ(Utility::remove(root + "none"), ContRes_RemoveError);
    EXPECT_EQ(Utility::stat(root + "none", status), ContRes_StatError);
    EXPECT_EQ(Utility::mkstemp(path), ContRes_OpenError);
    // A failed mkstemp() must leave the caller's path as it was.
    EXPECT_EQ(path, root + "none/x");
    EXPECT_EQ(Utility::opendir(root + "none", result), nullptr);
    EXPECT_EQ(result, ContRes_OpenError);
    EXPECT_EQ(Utility::readdir(nullptr), nullptr);
    EXPECT_EQ(Utility::copy(root + "none", root + "file"), ContRes_OpenError);
    EXPECT_EQ(Utility::copy(root + "file", root + "none/x"), ContRes_OpenError);
    // None of the failed calls may leave a partial or temporary file behind.
    EXPECT_EQ(list(), (std::set<std::string>{".", "..", "file"}));
}

TEST_F(DiskUtility, ReplacesFilesWholeOrNotAtAll) {
    const std::string large(10000, 'l');
    write("large", large);
    write("old", "old");
    EXPECT_EQ(Utility::copy(root + "large", root + "old"), ContRes_Success);
    // Copies the file onto itself under a second spelling that goes up and back into the same
    // directory. Comparing path texts would not notice this, and all 10000 bytes must survive.
    EXPECT_EQ(
        Utility::copy(root + "old",
                      root + "../" + std::filesystem::path(root).parent_path().filename().string() + "/old"),
        ContRes_Success);
    EXPECT_EQ(read("old"), large);

    write("old", "old");
    // Reading from a directory fails, and the target has to keep its old content.
    EXPECT_EQ(Utility::copy(root, root + "old"), ContRes_ReadError);
    EXPECT_EQ(read("old"), "old");
    EXPECT_EQ(Utility::rename(root + "large", root + "old"), ContRes_Success);
    EXPECT_EQ(read("old"), large);
    // large is gone through the rename, and no temporary file remains.
    EXPECT_EQ(list(), (std::set<std::string>{".", "..", "old"}));
}

TEST(Netpath, PacksFourTextsIntoOneName) {
    std::string name = "/mnt/";
    // The packed name is appended to what the string already holds. The first letter after "__smb"
    // is the separator, here A, because none of the four texts contains it.
    EXPECT_EQ(Netpath::generate("user", "x", "host", "dir/sub", name), 0);
    EXPECT_EQ(name, "/mnt/__smbAuserAxAhostAdir/sub");
    EXPECT_EQ(Netpath::is_netpath(name), 1);
    std::string fields[4];
    EXPECT_EQ(Netpath::parse(name, fields[0], fields[1], fields[2], fields[3]), 0);
    EXPECT_EQ(fields[0] + ' ' + fields[1] + ' ' + fields[2] + ' ' + fields[3], "user x host dir/sub");
    std::string shown;
    // The text for display keeps the leading path, the host and the share, but leaves out the user
    // and the second text.
    EXPECT_EQ(Netpath::to_dispstr(name, shown), 0);
    EXPECT_EQ(shown, "/mnt/host_dir/sub");

    std::string other;
    // A occurs in ANNA, so B becomes the separator: B, ANNA, B, B, B, CC, where the two empty
    // texts lie between neighbouring Bs.
    EXPECT_EQ(Netpath::generate("ANNA", "", "", "CC", other), 0);
    EXPECT_EQ(other, "__smbBANNABBBCC");
    // Together the first two texts use up all 26 capital letters. No separator is left, so the
    // call fails and the output keeps its former value.
    EXPECT_EQ(Netpath::generate("ABCDEFGHIJKLM", "NOPQRSTUVWXYZ", "", "", other), -1);
    EXPECT_EQ(other, "__smbBANNABBBCC");
}

TEST(Netpath, RefusesOtherPaths) {
    std::string fields[4];
    // The third path ends before a separator, and the last has only two of the four fields.
    for (const char* path : {"", "/mnt/local", "/mnt/__smb", "__smbAuserAx"})
        EXPECT_EQ(Netpath::parse(path, fields[0], fields[1], fields[2], fields[3]), -1) << path;
    std::string shown = "before";
    // An empty path leaves the output untouched, while a path that is no packed name is copied to
    // it although -1 is returned.
    EXPECT_EQ(Netpath::to_dispstr("", shown), -1);
    EXPECT_EQ(shown, "before");
    EXPECT_EQ(Netpath::to_dispstr("/mnt/local", shown), -1);
    EXPECT_EQ(shown, "/mnt/local");
    // With the prefix and a separator but no fields, the result is 0 and the path is shown
    // unchanged.
    EXPECT_EQ(Netpath::to_dispstr("/mnt/__smbA", shown), 0);
    EXPECT_EQ(shown, "/mnt/__smbA");
}

TEST(StorageDevices, AreNamedAfterLabelAndMedium) {
    // "NO NAME" and an empty label both count as none, and trailing spaces are cut. Without a file
    // system the label is ignored and the device is called unformatted.
    struct {
        const char *mountPoint, *fileSystem, *label, *name;
    } cases[] = {
        {"/x/media/usb1", "vfat", "NO NAME", "usb1"},
        {"/x/media/usb1", "vfat", "DATA  ", "DATA_usb1"},
        {"/x/media/usb1", "iso9660", "", "usb1"},
        {"/x/media/usb1", "", "DATA", "unformatted device (usb1)"},
        {"/x/internal", "yaffs2", "", "internal"},
    };
    for (const auto& [mountPoint, fileSystem, label, name] : cases)
        EXPECT_EQ(StorageDevice("/dev/x", mountPoint, fileSystem, label, true).getDisplayName(), name);
}

TEST(StorageDevices, ComeGoAndAreRelabelled) {
    StorageDeviceManager manager("/user/storage/");
    // The internal device is there from the start, without addDevice(), and its label cannot be
    // changed.
    const auto* internal = manager.findDeviceByName("internal");
    ASSERT_TRUE(internal);
    EXPECT_EQ(internal->getMountPoint(), "/user/storage/internal");
    EXPECT_EQ(internal->getFileSystem(), StorageDevice::FileSystem_Yaffs2);
    EXPECT_EQ(manager.relabelDevice(internal->getDevicePath(), "mine"), ContRes_DoNothing);

    manager.addDevice("/dev/a", "/x/media/a", "vfat", "OLD");
    // Adding the same device path again replaces the entry, so the count is two: internal and
    // /dev/a with its newer label.
    manager.addDevice("/dev/a", "/x/media/a", "vfat", "NEW");
    EXPECT_EQ(manager.getDevices().size(), 2u);
    EXPECT_EQ(manager.findDeviceByName("NEW_a"), manager.findDeviceByPath("/dev/a"));
    EXPECT_EQ(manager.relabelDevice("/dev/a", "NEWER"), ContRes_Success);
    EXPECT_TRUE(manager.findDeviceByName("NEWER_a"));
    EXPECT_EQ(manager.removeDevice("/dev/a"), ContRes_Success);
    // A device that is already gone gives ContRes_DoNothing, for a second removal as for a new
    // label.
    EXPECT_EQ(manager.removeDevice("/dev/a"), ContRes_DoNothing);
    EXPECT_EQ(manager.relabelDevice("/dev/a", "NEWER"), ContRes_DoNothing);
}

} // namespace
