/*
 * Keeps the storage devices in one list and derives the name that each is shown by. A device makes
 * this name from its mount point, file system and label, at construction and again with a new
 * label. The manager owns the devices and looks them up by comparing strings; a pointer it hands
 * out ends with the removal of its device.
 */
#include "contsrv/storagedevice.h"

#include "contsrv/results.h"

#include <algorithm>

namespace ContSrv {

namespace {

constexpr const char* InternalDevice = "/dev/mtdblock7";

StorageDevice::_FileSystem fileSystemOf(std::string_view name) {
    if (name == "vfat") return StorageDevice::FileSystem_Vfat;
    if (name == "iso9660" || name == "mac_partition_map") return StorageDevice::FileSystem_Iso9660;
    if (name == "yaffs2") return StorageDevice::FileSystem_Yaffs2;
    return StorageDevice::FileSystem_None;
}

// "/media/usb0" gives "usb0"; without "/media/" the result is empty. The view points into the
// argument.
std::string_view mediaNameOf(std::string_view mountPoint) {
    constexpr std::string_view media = "/media/";
    const auto start = mountPoint.find(media);
    return start == mountPoint.npos ? "" : mountPoint.substr(start + media.size());
}

} // namespace

StorageDevice::StorageDevice(std::string devicePath, std::string mountPoint, std::string_view fileSystemName,
                             std::string_view label, bool removable)
    : m_devicePath(std::move(devicePath)), m_mountPoint(std::move(mountPoint)),
      m_fileSystem(fileSystemOf(fileSystemName)), m_removable(removable) {
    // Reads the mount point and the file system, so both must be set before. It refuses an
    // unformatted device, which gets its name here instead.
    if (setVolumeLabel(label) != ContRes_Success)
        m_displayName = "unformatted device (" + std::string(mediaNameOf(m_mountPoint)) + ")";
}

std::uint32_t StorageDevice::setVolumeLabel(std::string_view label) {
    if (m_fileSystem == FileSystem_None) return ContRes_DoNothing;
    // For an empty label, or one of blanks, find_last_not_of gives npos, and npos + 1 wraps to 0,
    // so nothing is left.
    m_label = label.substr(0, label.find_last_not_of(' ') + 1);
    const auto mediaName = mediaNameOf(m_mountPoint);
    if (mediaName.empty() && m_mountPoint.find("internal") != std::string::npos) {
        m_displayName = "internal";
    } else {
        // FAT has "NO NAME" for a missing label. "STICK" at "/media/usb0" becomes "STICK_usb0",
        // "NO NAME" just "usb0".
        m_displayName = m_label.empty() || m_label == "NO NAME" ? "" : m_label + "_";
        m_displayName += mediaName;
    }
    return ContRes_Success;
}

StorageDeviceManager::StorageDeviceManager(const std::string& mountRoot) {
    m_devices.push_back(
        std::make_unique<StorageDevice>(InternalDevice, mountRoot + "internal", "yaffs2", "", false));
}

StorageDevice* StorageDeviceManager::findDeviceByPath(std::string_view devicePath) const {
    const auto found = std::ranges::find(m_devices, devicePath, &StorageDevice::getDevicePath);
    return found == m_devices.end() ? nullptr : found->get();
}

StorageDevice* StorageDeviceManager::findDeviceByName(std::string_view displayName) const {
    const auto found = std::ranges::find(m_devices, displayName, &StorageDevice::getDisplayName);
    return found == m_devices.end() ? nullptr : found->get();
}

std::uint32_t StorageDeviceManager::addDevice(const std::string& devicePath, const std::string& mountPoint,
                                              std::string_view fileSystemName, std::string_view label) {
    // Without this, a path could be in the list twice, and findDeviceByPath would find the older
    // device.
    removeDevice(devicePath);
    m_devices.push_back(std::make_unique<StorageDevice>(devicePath, mountPoint, fileSystemName, label, true));
    return ContRes_Success;
}

std::uint32_t StorageDeviceManager::removeDevice(std::string_view devicePath) {
    const auto removed =
        std::erase_if(m_devices, [&](const auto& device) { return device->getDevicePath() == devicePath; });
    return removed > 0 ? ContRes_Success : ContRes_DoNothing;
}

std::uint32_t StorageDeviceManager::relabelDevice(std::string_view devicePath, std::string_view label) {
    auto* device = findDeviceByPath(devicePath);
    // The internal device isn't removable, so it keeps its label.
    return device && device->isRemovable() ? device->setVolumeLabel(label) : ContRes_DoNothing;
}

} // namespace ContSrv
