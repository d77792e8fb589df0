#pragma once

#include "contsrv/data.h"
#include "contsrv/export.h"

#include <cstddef>
#include <cstdint>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <utility>

namespace ContSrv {

struct StoredFile;

// A file of the content store, which holds every content of the process in memory as bytes under a path.
// Paths are compared as they stand.
//
// The store's files are writable, with bytes of their own, or fixed: bytes of the caller that are only read
// and stay valid as long as the file. A path may have both; then the writable one counts. Any thread may use
// the store. A writable file that is removed while it is open can still be read, but takes no more writes.
//
// A failed operation leaves its reason in getResult().
class SONORAK_TARNCONTSRV_EXPORT File {
public:
    // Gives the path a writable file with a copy of the bytes, and that one alone.
    static bool setFile(std::string_view path, const void* bytes, std::uint32_t length);
    // Gives the path a fixed file alone. One that it has already stays as it is.
    static bool setFixedFile(std::string_view path, const void* bytes, std::uint32_t length);
    static bool exists(std::string_view path);
    static std::uint32_t filesize(std::string_view path);
    // "text*" removes every file whose path begins with the text, and tells whether there was one.
    static bool remove(std::string_view path);
    // Refuses to replace another file.
    static bool rename(std::string_view from, std::string_view to);
    // Gives `to` a writable file with the bytes of `from`, which must exist.
    static bool copy(std::string_view from, std::string_view to);

    // To be read, a file must exist. The other modes make a writable one where there is none, and
    // OpenMode_Write empties it.
    File(std::string path, std::uint32_t openMode);
    virtual ~File() = default;

    const std::string& getFilename() const { return m_path; }
    std::uint32_t getOpenMode() const { return m_openMode; }
    std::uint32_t getResult() const { return m_result; }
    // Whether opening the file made or emptied it.
    bool isNewFile() const { return m_isNew; }

    std::int32_t ftell();
    // The target lies within the file, or -1 is the answer and nothing moves.
    int fseek(std::int32_t offset, int whence);
    // -1 at the end of the file, else 0.
    int eof();
    // Answer the number of whole items.
    std::uint32_t fread(void* buffer, std::uint32_t size, std::uint32_t count);
    std::uint32_t fwrite(const void* buffer, std::uint32_t size, std::uint32_t count);

protected:
    // Holds the store still while several operations belong together.
    static std::unique_lock<std::recursive_mutex> lockStore();

    std::uint32_t getSize() const;
    // Makes these bytes the whole content.
    std::uint32_t replace(const void* bytes, std::uint32_t length);

    std::uint32_t m_result;

private:
    bool requireOpen();
    bool isWritable() const;

    std::string m_path;
    std::uint32_t m_openMode;
    std::size_t m_position = 0;
    std::shared_ptr<StoredFile> m_file;
    bool m_isNew = false;
};

// A file that is read and written as one buffer.
class SONORAK_TARNCONTSRV_EXPORT DataFile : public File {
public:
    explicit DataFile(std::string path, std::uint32_t openMode = OpenMode_Write)
        : File(std::move(path), openMode) {}

    // The whole file, or null. A file opened for writing gives an empty buffer.
    std::unique_ptr<Data> openData() { return openBuffer<Data>(); }
    // Makes the buffer the file's content, unless the file was opened to be read.
    [[nodiscard]] std::uint32_t closeData(std::unique_ptr<Data> data);

protected:
    template <typename Buffer>
    std::unique_ptr<Buffer> openBuffer() {
        const auto lock = lockStore();
        if (fseek(0, 0) != 0) return nullptr;
        auto buffer = std::make_unique<Buffer>(getOpenMode(), getSize());
        if (getOpenMode() != OpenMode_Write) fread(buffer->getData(), 1, getSize());
        return buffer;
    }
};

// A text file of the instrument's own system, which doesn't exist beside the editor: it never opens.
class SONORAK_TARNCONTSRV_EXPORT TextFile : public File {
public:
    static constexpr std::uint32_t OpenMode_Never = 0xFFFFFFFF;

    TextFile(std::string path, std::uint32_t openMode) : File(std::move(path), OpenMode_Never) {}

    // The next line; null when there is none.
    char* fgetc(char* buffer, std::uint32_t length) { return nullptr; }
};

} // namespace ContSrv
