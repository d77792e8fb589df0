#pragma once

#include "contsrv/export.h"

#include <cstdint>
#include <string>

namespace ContSrv {

// A project or sample file of the disk while it is used. Who reads or writes it opens the content store, so
// it lies there meanwhile, under a path of its own that ends with its name.
class SONORAK_TARNCONTSRV_EXPORT DiskFile {
public:
    explicit DiskFile(const std::string& path);
    DiskFile(const DiskFile&) = delete;
    DiskFile& operator=(const DiskFile&) = delete;
    ~DiskFile();

    const std::string& getPath() const { return m_path; }
    const std::string& getStorePath() const { return m_storePath; }

    // Puts the file into the store, and with it the other one of a project that is two files.
    std::uint32_t load();
    // Writes what the store has to the disk, in place of the old file.
    std::uint32_t save() const;

private:
    std::string m_path;
    std::string m_storePath;
};

// The projects of some older instruments are two files, which travel together. Gives the extension of the
// second one, by that of the first.
SONORAK_TARNCONTSRV_EXPORT bool getPairFileExtension(const std::string& path, std::string& extension);
// The path from its last dot on becomes the extension.
SONORAK_TARNCONTSRV_EXPORT void changeFileExtension(std::string& path, const std::string& extension);

} // namespace ContSrv
