#pragma once

#include "appcs/export.h"
#include "contsrv/storagedevice.h"
#include "platform/process.h"

#include <functional>
#include <string>
#include <vector>

namespace ContSrv {

// Makes a new file system on a storage device of the instrument.
class SONORAK_TARNAPPCS_EXPORT StorageFormatter {
public:
    using Command = std::vector<std::string>; // the program and its arguments
    using Run = std::function<std::optional<std::string>(const Command&)>;

    explicit StorageFormatter(Run run = runProgram) : m_run(std::move(run)) {}

    // The flash is mounted again; others get a FAT32 file system and are mounted when they are used. The
    // first program that fails ends it with ContRes_BadDisk.
    std::uint32_t format(const std::string& device, const std::string& mountPoint,
                         const std::string& volumeLabel, StorageDevice::_FileSystem fileSystem) const;

private:
    std::uint32_t formatFlash(std::string device, const std::string& mountPoint) const;
    std::uint32_t run(const Command& command) const;

    Run m_run;
};

} // namespace ContSrv
