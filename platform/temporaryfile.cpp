#include "platform/temporaryfile.h"

#include <cstdlib>
#include <string>

#include <sys/stat.h>
#include <unistd.h>

std::filesystem::path meetingFolder() {
    const char* ofSession = std::getenv("XDG_RUNTIME_DIR");
    const auto folder = ofSession && *ofSession ? std::filesystem::path(ofSession)
                                                : std::filesystem::temp_directory_path() /
                                                      ("sonorak-" + std::to_string(geteuid()));
    mkdir(folder.c_str(), S_IRWXU);
    // Anybody may have made it before.
    struct stat status {};
    const bool isOwn = lstat(folder.c_str(), &status) == 0 && S_ISDIR(status.st_mode) &&
                       status.st_uid == geteuid() && (status.st_mode & (S_IRWXG | S_IRWXO)) == 0;
    return isOwn ? folder : std::filesystem::path();
}

std::filesystem::path makeTemporaryFile(const std::filesystem::path& directory) {
    std::string path = directory / "XXXXXX";
    const int file = mkstemp(path.data());
    if (file < 0) return {};
    close(file);
    return path;
}
