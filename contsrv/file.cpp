#include "contsrv/file.h"

#include "contsrv/results.h"

#include <algorithm>
#include <cstring>
#include <functional>
#include <span>
#include <unordered_map>
#include <vector>

namespace ContSrv {

struct StoredFile {
    std::span<const std::byte> bytes() const { return isFixed ? fixed : std::span(own); }

    std::vector<std::byte> own;
    std::span<const std::byte> fixed;
    bool isFixed = false;
    bool isRemoved = false;
};

namespace {

struct PathHash : std::hash<std::string_view> {
    using is_transparent = void;
};

using Files = std::unordered_map<std::string, std::shared_ptr<StoredFile>, PathHash, std::equal_to<>>;

struct Store {
    std::recursive_mutex mutex;
    Files virtualFiles;
    Files virtualFixedFiles;
};

Store& store() {
    static Store instance;
    return instance;
}

std::shared_ptr<StoredFile> find(const Files& files, std::string_view path) {
    const auto found = files.find(path);
    return found == files.end() ? nullptr : found->second;
}

// What reading the path reads.
std::shared_ptr<StoredFile> find(std::string_view path) {
    auto file = find(store().virtualFiles, path);
    return file ? file : find(store().virtualFixedFiles, path);
}

// The path's writable file, new and empty if it has none.
std::shared_ptr<StoredFile> provide(std::string_view path) {
    if (auto file = find(store().virtualFiles, path)) return file;
    return store().virtualFiles.emplace(path, std::make_shared<StoredFile>()).first->second;
}

std::span<const std::byte> bytesAt(const void* bytes, std::uint32_t length) {
    return {static_cast<const std::byte*>(bytes), length};
}

void assign(StoredFile& file, std::span<const std::byte> bytes) {
    file.own.assign(bytes.begin(), bytes.end());
}

// Who has the file open keeps its own bytes, but a caller's bytes may be gone from now on.
void markRemoved(StoredFile& file) {
    file.isRemoved = true;
    file.fixed = {};
}

void removeFrom(Files& files, std::string_view path) {
    const auto found = files.find(path);
    if (found == files.end()) return;
    markRemoved(*found->second);
    files.erase(found);
}

std::size_t removeBeginningWith(Files& files, std::string_view text) {
    return std::erase_if(files, [text](const auto& entry) {
        const bool matches = entry.first.starts_with(text);
        if (matches) markRemoved(*entry.second);
        return matches;
    });
}

} // namespace

std::unique_lock<std::recursive_mutex> File::lockStore() {
    return std::unique_lock(store().mutex);
}

bool File::setFile(std::string_view path, const void* bytes, std::uint32_t length) {
    const auto lock = lockStore();
    assign(*provide(path), bytesAt(bytes, length));
    removeFrom(store().virtualFixedFiles, path);
    return true;
}

bool File::setFixedFile(std::string_view path, const void* bytes, std::uint32_t length) {
    const auto lock = lockStore();
    if (!find(store().virtualFixedFiles, path)) {
        const StoredFile file{.own = {}, .fixed = bytesAt(bytes, length), .isFixed = true};
        store().virtualFixedFiles.emplace(path, std::make_shared<StoredFile>(file));
    }
    removeFrom(store().virtualFiles, path);
    return true;
}

bool File::exists(std::string_view path) {
    const auto lock = lockStore();
    return find(path) != nullptr;
}

std::uint32_t File::filesize(std::string_view path) {
    const auto lock = lockStore();
    const auto file = find(path);
    return file ? static_cast<std::uint32_t>(file->bytes().size()) : 0;
}

bool File::remove(std::string_view path) {
    if (path.empty()) return false;
    const auto lock = lockStore();
    auto& [mutex, files, fixedFiles] = store();
    if (path.ends_with('*')) {
        path.remove_suffix(1);
        return removeBeginningWith(files, path) + removeBeginningWith(fixedFiles, path) > 0;
    }
    removeFrom(files, path);
    removeFrom(fixedFiles, path);
    return true;
}

bool File::rename(std::string_view from, std::string_view to) {
    const auto lock = lockStore();
    const auto file = find(from);
    if (!file || find(to)) return false;
    auto& files = file->isFixed ? store().virtualFixedFiles : store().virtualFiles;
    files.emplace(to, file);
    files.erase(files.find(from));
    return true;
}

bool File::copy(std::string_view from, std::string_view to) {
    const auto lock = lockStore();
    const auto file = find(from);
    if (!file) return false;
    if (from != to) assign(*provide(to), file->bytes());
    return true;
}

File::File(std::string path, std::uint32_t openMode)
    : m_result(ContRes_Success), m_path(std::move(path)), m_openMode(openMode) {
    const auto lock = lockStore();
    if (openMode == OpenMode_Read) {
        m_file = find(m_path);
    } else if (openMode == OpenMode_ReadWrite || openMode == OpenMode_Write) {
        m_isNew = openMode == OpenMode_Write || !find(store().virtualFiles, m_path);
        m_file = provide(m_path);
        if (m_isNew) m_file->own.clear();
    }
    if (!m_file) m_result = ContRes_OpenError;
}

std::uint32_t File::getSize() const {
    const auto lock = lockStore();
    return m_file ? static_cast<std::uint32_t>(m_file->bytes().size()) : 0;
}

bool File::requireOpen() {
    if (!m_file) m_result = ContRes_InvalidParameter;
    return m_file != nullptr;
}

bool File::isWritable() const {
    return m_file && !m_file->isFixed && !m_file->isRemoved;
}

std::int32_t File::ftell() {
    if (!requireOpen()) return -1;
    return static_cast<std::int32_t>(m_position);
}

int File::fseek(std::int32_t offset, int whence) {
    if (!requireOpen()) return -1;
    const std::int64_t size = getSize();
    const std::int64_t starts[] = {0, static_cast<std::int64_t>(m_position), size};
    const auto target = whence < 0 || whence > 2 ? -1 : starts[whence] + offset;
    if (target < 0 || target > size) {
        m_result = ContRes_BadFileFormat;
        return -1;
    }
    m_position = static_cast<std::size_t>(target);
    return 0;
}

int File::eof() {
    if (!requireOpen()) return -1;
    return m_position >= getSize() ? -1 : 0;
}

std::uint32_t File::fread(void* buffer, std::uint32_t size, std::uint32_t count) {
    if (!requireOpen()) return 0;
    const auto lock = lockStore();
    const auto bytes = m_file->bytes();
    // Another user may have shortened the file.
    const auto rest = bytes.subspan(std::min(m_position, bytes.size()));
    const auto wanted = std::uint64_t{size} * count;
    m_result = wanted > rest.size() ? ContRes_BadFileFormat : ContRes_Success;
    const auto taken = rest.first(std::min<std::uint64_t>(wanted, rest.size()));
    std::copy_n(taken.data(), taken.size(), static_cast<std::byte*>(buffer));
    m_position += taken.size();
    return size == 0 ? 0 : static_cast<std::uint32_t>(taken.size() / size);
}

std::uint32_t File::fwrite(const void* buffer, std::uint32_t size, std::uint32_t count) {
    const auto lock = lockStore();
    if (!isWritable()) {
        m_result = ContRes_InvalidParameter;
        return 0;
    }
    const auto length = std::size_t{size} * count;
    auto& bytes = m_file->own;
    bytes.resize(std::max(bytes.size(), m_position + length));
    if (length > 0) std::memcpy(bytes.data() + m_position, buffer, length);
    m_position += length;
    m_result = ContRes_Success;
    return count;
}

std::uint32_t File::replace(const void* bytes, std::uint32_t length) {
    const auto lock = lockStore();
    if (!isWritable()) return ContRes_InvalidParameter;
    assign(*m_file, bytesAt(bytes, length));
    m_position = length;
    return ContRes_Success;
}

std::uint32_t DataFile::closeData(std::unique_ptr<Data> data) {
    if (!data) return ContRes_InvalidParameter;
    if (getOpenMode() == OpenMode_Read) return ContRes_Success;
    return replace(data->getData(), data->getSize());
}

} // namespace ContSrv
