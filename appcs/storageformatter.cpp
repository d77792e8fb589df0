/*
 * Formats a device by running programs one after the other through m_run, which returns a
 * program's output, or nothing when it failed. Flash is unmounted, erased and mounted; for the
 * rest the sector size is asked first, because mkfs.vfat needs it, and the name is registered
 * last.
 */
#include "appcs/storageformatter.h"

#include "contsrv/results.h"

#include <string_view>

namespace ContSrv {

std::uint32_t StorageFormatter::format(const std::string& device, const std::string& mountPoint,
                                       const std::string& volumeLabel,
                                       StorageDevice::_FileSystem fileSystem) const {
    if (device.empty()) return ContRes_InvalidParameter;
    if (fileSystem == StorageDevice::FileSystem_Yaffs2) return formatFlash(device, mountPoint);

    const auto output = m_run({"/usr/bin/veltrix/sectorsize", device});
    if (!output) return ContRes_BadDisk;
    // Keeps only the leading digits, so "4096\n" becomes "4096". Output that starts with anything
    // else leaves nothing and ends as a bad disk.
    const auto sectorSize = output->substr(0, output->find_first_not_of("0123456789"));
    if (sectorSize.empty()) return ContRes_BadDisk;
    Command makeFileSystem = {"/sbin/mkfs.vfat", "-F", "32", "-I", "-S", sectorSize};
    if (!volumeLabel.empty()) makeFileSystem.insert(makeFileSystem.end(), {"-n", volumeLabel});
    makeFileSystem.push_back(device);
    if (const auto result = run(makeFileSystem); result != ContRes_Success) return result;

    constexpr std::string_view media = "/media/";
    const auto name = mountPoint.starts_with(media) ? mountPoint.substr(media.size()) : mountPoint;
    return run({"/usr/bin/veltrix/autofs-register", device, name});
}

std::uint32_t StorageFormatter::formatFlash(std::string device, const std::string& mountPoint) const {
    m_run({"/bin/umount", mountPoint}); // one that needs this often isn't mounted
    // It is erased through the device below its blocks.
    constexpr std::string_view blocks = "mtdblock", flash = "mtd";
    // /dev/mtdblock3 becomes /dev/mtd3; a name without the word is used as it is.
    if (const auto found = device.find(blocks); found != device.npos)
        device.replace(found, blocks.size(), flash);
    const auto result = run({"/usr/sbin/flash_eraseall", device});
    return result == ContRes_Success ? run({"/bin/mount", mountPoint}) : result;
}

std::uint32_t StorageFormatter::run(const Command& command) const {
    // This asks whether there is an output, not what is in it: a program that prints nothing still
    // succeeds.
    return m_run(command) ? ContRes_Success : ContRes_BadDisk;
}

} // namespace ContSrv
