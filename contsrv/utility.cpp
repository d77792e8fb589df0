/*
 * Wraps std::filesystem and the file streams and turns their failures into ContRes codes. copy and
 * write don't write to the target directly: replaceFile has the bytes put into a new file that
 * mkstemp makes in the same directory, sets its permissions and renames it over the target, or
 * removes it if writing or renaming fails. opendir collects the names of a directory in one go,
 * and readdir hands them out one by one, with its position kept in the listing.
 */
#include "contsrv/utility.h"

#include "platform/temporaryfile.h"

#include <filesystem>
#include <fstream>
#include <limits>

namespace ContSrv {

namespace {

namespace fs = std::filesystem;

// Drops one closing slash, so "/a/b/" becomes "/a/b". A lone "/" stays the root instead of turning
// into an empty path.
fs::path withoutSlash(std::string path) {
    if (path.size() > 1 && path.ends_with('/')) path.pop_back();
    return path;
}

bool setPermissions(const fs::path& path, std::uint32_t permissions) {
    std::error_code error;
    // The mask drops bits beyond the permissions, such as the file type in a mode: 0100644 becomes
    // 0644.
    fs::permissions(path, static_cast<fs::perms>(permissions) & fs::perms::mask, error);
    return !error;
}

std::uint32_t copyBytes(const std::string& from, const std::string& to) {
    std::ifstream source(from, std::ios::binary);
    std::ofstream target(to, std::ios::binary | std::ios::trunc);
    if (!source || !target) return ContRes_OpenError;
    char block[4096];
    // The last, short read sets the stream to failed but still delivers bytes, so gcount decides:
    // 10000 bytes come as 4096, 4096 and 1808, and the read after that counts 0.
    while (source.read(block, sizeof block), source.gcount() > 0)
        if (!target.write(block, source.gcount())) return ContRes_WriteError;
    if (!source.eof()) return ContRes_ReadError;
    // Closing flushes what is still buffered, so a full disk may show only here.
    target.close();
    return target ? ContRes_Success : ContRes_WriteError;
}

// Writes beside the file, which nobody finds half written so.
template <typename Write>
std::uint32_t replaceFile(const std::string& path, std::uint32_t permissions, Write write) {
    auto part = path;
    // part goes in as the target's path and comes back as the new file's name. A rename within one
    // directory can replace the target in a single step.
    if (Utility::mkstemp(part) != ContRes_Success) return ContRes_OpenError;
    auto result = write(part);
    if (result == ContRes_Success) {
        setPermissions(part, permissions);
        result = Utility::rename(part, path) == ContRes_Success ? ContRes_Success : ContRes_OpenError;
    }
    if (result != ContRes_Success) Utility::remove(part);
    return result;
}

} // namespace

std::uint32_t Utility::mkdir(const std::string& path, std::uint32_t permissions) {
    std::error_code error;
    const bool isNew = fs::create_directory(path, error);
    // create_directory answers false without an error for a directory that exists, so that is a
    // failure too. The permissions are set afterwards because the umask may take bits from a new
    // directory.
    return isNew && setPermissions(path, permissions) ? ContRes_Success : ContRes_MakeDirError;
}

std::uint32_t Utility::chmod(const std::string& path, std::uint32_t permissions) {
    return setPermissions(withoutSlash(path), permissions) ? ContRes_Success : ContRes_ChmodError;
}

std::uint32_t Utility::rename(const std::string& from, const std::string& to) {
    std::error_code error;
    fs::rename(from, to, error);
    return error ? ContRes_RenameError : ContRes_Success;
}

std::uint32_t Utility::remove(const std::string& path) {
    std::error_code error;
    return fs::remove(withoutSlash(path), error) ? ContRes_Success : ContRes_RemoveError;
}

std::uint32_t Utility::stat(const std::string& path, FileStatus& status) {
    std::error_code error;
    const auto file = withoutSlash(path);
    const auto found = fs::status(file, error);
    // A missing file leaves status as the caller filled it, which write relies on.
    if (!fs::exists(found)) return ContRes_StatError;
    status = {.isDirectory = fs::is_directory(found),
              .isRegular = fs::is_regular_file(found),
              .permissions = static_cast<std::uint32_t>(found.permissions())};
    if (status.isRegular) status.size = fs::file_size(file, error);
    return error ? ContRes_StatError : ContRes_Success;
}

std::uint32_t Utility::copy(const std::string& from, const std::string& to) {
    std::error_code error;
    // A file copied onto itself needs no work. If the target doesn't exist yet, equivalent answers
    // false and the copy goes on.
    if (fs::equivalent(from, to, error)) return ContRes_Success;
    return replaceFile(to, static_cast<std::uint32_t>(fs::status(from, error).permissions()),
                       [&](const std::string& part) { return copyBytes(from, part); });
}

std::uint32_t Utility::read(const std::string& path, std::vector<std::byte>& bytes) {
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    if (!file) return ContRes_OpenError;
    const auto size = static_cast<std::streamoff>(file.tellg());
    // The file was opened at its end, so the position is its size, or -1 if that can't be told.
    if (size < 0 || size > std::numeric_limits<std::int32_t>::max()) return ContRes_ReadError;
    bytes.resize(static_cast<std::size_t>(size));
    file.seekg(0);
    file.read(reinterpret_cast<char*>(bytes.data()), size);
    return file ? ContRes_Success : ContRes_ReadError;
}

std::uint32_t Utility::write(const std::string& path, std::span<const std::byte> bytes) {
    // 0644 is for a new file. For an existing one stat fills in the present permissions, so they
    // survive the replacement.
    FileStatus old{.permissions = 0644};
    stat(path, old);
    return replaceFile(path, old.permissions, [&](const std::string& part) {
        std::ofstream file(part, std::ios::binary);
        file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
        file.close();
        return file ? ContRes_Success : ContRes_WriteError;
    });
}

std::uint32_t Utility::mkstemp(std::string& path) {
    // Cuts behind the last slash, so "/a/b" gives "/a/". Without a slash rfind answers npos, npos
    // + 1 wraps to 0 and the directory is empty.
    const auto made = makeTemporaryFile(path.substr(0, path.rfind('/') + 1));
    if (made.empty()) return ContRes_OpenError;
    path = made;
    return ContRes_Success;
}

std::unique_ptr<_DIR> Utility::opendir(const std::string& path, std::uint32_t& result) {
    std::error_code error;
    fs::directory_iterator entry(path, error);
    if (error) {
        result = ContRes_OpenError;
        return nullptr;
    }
    auto listing = std::make_unique<_DIR>();
    // directory_iterator leaves these two out.
    listing->m_names = {".", ".."};
    for (; !error && entry != fs::directory_iterator(); entry.increment(error))
        listing->m_names.push_back(entry->path().filename());
    return listing;
}

const dirent* Utility::readdir(_DIR* listing) {
    if (!listing || listing->m_next == listing->m_names.size()) return nullptr;
    // The name points into the listing's own strings, so the listing must outlive it.
    listing->m_entry.d_name = listing->m_names[listing->m_next++].c_str();
    return &listing->m_entry;
}

} // namespace ContSrv
