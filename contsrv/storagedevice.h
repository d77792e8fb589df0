#pragma once

#include "contsrv/export.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace ContSrv {

class SONORAK_TARNCONTSRV_EXPORT StorageDevice {
public:
    enum _FileSystem : std::uint32_t {
        FileSystem_None = 0, // not formatted, or unknown
        FileSystem_Vfat = 1,
        FileSystem_Iso9660 = 2,
        FileSystem_Yaffs2 = 3,
    };

    StorageDevice(std::string devicePath, std::string mountPoint, std::string_view fileSystemName,
                  std::string_view label, bool removable);

    const std::string& getDisplayName() const { return m_displayName; }
    const std::string& getDevicePath() const { return m_devicePath; }
    const std::string& getMountPoint() const { return m_mountPoint; }
    const std::string& getVolumeLabel() const { return m_label; }
    _FileSystem getFileSystem() const { return m_fileSystem; }
    bool isRemovable() const { return m_removable; }

    // Only a formatted device has a label. It makes the display name.
    std::uint32_t setVolumeLabel(std::string_view label);

private:
    std::string m_displayName;
    std::string m_devicePath;
    std::string m_mountPoint;
    std::string m_label;
    _FileSystem m_fileSystem;
    bool m_removable;
};

// The storage devices that the content server knows: the internal one, and those that came later.
class SONORAK_TARNCONTSRV_EXPORT StorageDeviceManager {
public:
    explicit StorageDeviceManager(const std::string& mountRoot);

    const std::vector<std::unique_ptr<StorageDevice>>& getDevices() const { return m_devices; }
    // Null when there is none.
    StorageDevice* findDeviceByPath(std::string_view devicePath) const;
    StorageDevice* findDeviceByName(std::string_view displayName) const;

    // Replaces a device of this path.
    std::uint32_t addDevice(const std::string& devicePath, const std::string& mountPoint,
                            std::string_view fileSystemName, std::string_view label);
    std::uint32_t removeDevice(std::string_view devicePath);
    std::uint32_t relabelDevice(std::string_view devicePath, std::string_view label);

private:
    std::vector<std::unique_ptr<StorageDevice>> m_devices;
};

} // namespace ContSrv
