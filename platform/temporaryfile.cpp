#include "platform/temporaryfile.h"

#include <cstdlib>
#include <string>
#include <unistd.h>

std::filesystem::path makeTemporaryFile(const std::filesystem::path& directory) {
    std::string path = directory / "XXXXXX";
    const int file = mkstemp(path.data());
    if (file < 0) return {};
    close(file);
    return path;
}
