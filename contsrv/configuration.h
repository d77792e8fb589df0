#pragma once

#include "contsrv/contenttypes.h"
#include "contsrv/file.h"

#include <string>
#include <vector>

namespace ContSrv {

// The file that lists the contents of one type. All numbers are big-endian, texts end with their terminators:
//
//   "PChd", 4, count of records
//   "Entr", length of the rest, content number, u8 favourite flag, content name, file name, related files
//
// Opening a file that was there reads it. One that can't be read whole has no records; getResult() tells why.
class SONORAK_TARNCONTSRV_EXPORT Configuration : public File {
public:
    Configuration(std::string path, std::uint32_t openMode);

    const std::vector<_ContentInfo>& getContentInfo() const { return m_records; }
    // Writes the file. Records without number are left out.
    std::uint32_t setContentInfo(std::vector<_ContentInfo> records);

private:
    void readConfigurationFile();

    std::vector<_ContentInfo> m_records;
};

// How many records a configuration file announces; 0 when there is no such file.
SONORAK_TARNCONTSRV_EXPORT std::uint16_t getConfigurationEntrySum(const std::string& path);

} // namespace ContSrv
