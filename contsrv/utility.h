#pragma once

#include "contsrv/export.h"
#include "contsrv/results.h"

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace ContSrv {

struct dirent {
    const char* d_name; // valid until the next readdir
};

// The listing of a directory as it was when it was opened, with "." and "..".
class _DIR {
    friend class Utility;
    std::vector<std::string> m_names;
    std::size_t m_next = 0;
    dirent m_entry{};
};

struct FileStatus {
    bool isDirectory = false;
    bool isRegular = false;
    std::uint32_t permissions = 0; // as chmod takes them
    std::uint64_t size = 0;
};

// The content server's only way to the disk, where no contents are. Whatever the system's error was, a
// function answers the one code of its kind.
class SONORAK_TARNCONTSRV_EXPORT Utility {
public:
    static std::uint32_t getError(std::uint32_t code) { return code; }

    // The directory has exactly these permissions.
    static std::uint32_t mkdir(const std::string& path, std::uint32_t permissions);
    static std::uint32_t chmod(const std::string& path, std::uint32_t permissions);
    // Replaces a file of the new name.
    [[nodiscard]] static std::uint32_t rename(const std::string& from, const std::string& to);
    // Removes a file or an empty directory.
    static std::uint32_t remove(const std::string& path);
    static std::uint32_t stat(const std::string& path, FileStatus& status);
    // The target is replaced once the copy is whole.
    [[nodiscard]] static std::uint32_t copy(const std::string& from, const std::string& to);
    // The whole file, or a failure.
    static std::uint32_t read(const std::string& path, std::vector<std::byte>& bytes);
    // The file is replaced once the bytes are on the disk.
    [[nodiscard]] static std::uint32_t write(const std::string& path, std::span<const std::byte> bytes);
    // Makes an empty file, for its owner alone, beside the path, which becomes its name.
    static std::uint32_t mkstemp(std::string& path);

    static std::unique_ptr<_DIR> opendir(const std::string& path, std::uint32_t& result);
    static const dirent* readdir(_DIR* listing);

    // One whose second character isn't the colon behind a drive's letter.
    static bool isRelativePath(const std::string& path) { return path.size() >= 2 && path[1] != ':'; }
    static std::uint16_t getuid() { return 1000; }
    static std::uint16_t getgid() { return 1000; }

    // Shares and links are the instrument's alone.
    static std::uint32_t smbmount(const char* source, const char* target, const char* options) {
        return ContRes_MountError;
    }
    static std::uint32_t umount(const char* path) { return ContRes_MountError; }
    static std::uint32_t symlink(const char* from, const char* to) { return ContRes_SymlinkError; }
};

} // namespace ContSrv
