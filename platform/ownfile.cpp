#include "platform/ownfile.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

std::optional<std::string> readOwnFile(const std::filesystem::path& path) {
    const int file = ::open(path.c_str(), O_RDONLY | O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC);
    if (file < 0) return std::nullopt;
    struct stat status {};
    std::optional<std::string> content;
    if (::fstat(file, &status) == 0 && S_ISREG(status.st_mode) && status.st_uid == ::geteuid()) {
        content.emplace(static_cast<std::size_t>(status.st_size), '\0');
        const auto length = ::read(file, content->data(), content->size());
        content->resize(length > 0 ? static_cast<std::size_t>(length) : 0);
    }
    ::close(file);
    return content;
}
