// 400 voices on their way from the content store to a file on the disk and back, beside the least that this
// costs: one copy of the bytes, and one write or read.

#include "bench/allocations.h"
#include "contsrv/file.h"
#include "contsrv/results.h"
#include "contsrv/server.h"
#include "contsrv/utility.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <cstdio>
#include <cstring>
#include <filesystem>
#include <optional>
#include <stdexcept>

namespace {

using namespace ContSrv;

// 400 of these are 670,400 bytes, the bulk of what is copied and written.
constexpr std::uint32_t VoiceSize = 1676;

void require(bool isDone) {
    if (!isDone) throw std::runtime_error("a step of the benchmark failed");
}

// A file in the temporary directory that exists as long as this object. Writing replaces its whole
// content.
class Document {
public:
    Document() : m_path(std::filesystem::temp_directory_path() / "x") {
        require(Utility::mkstemp(m_path) == ContRes_Success);
    }
    ~Document() { Utility::remove(m_path); }

    // Without a buffer in stdio the bytes go to the system straight from the caller's memory,
    // which saves a copy. setbuf has to come before the first write. Closing is checked too, as it
    // can report a late error.
    void write(const void* bytes, std::size_t size) {
        auto* file = std::fopen(m_path.c_str(), "wb");
        std::setbuf(file, nullptr);
        require(std::fwrite(bytes, 1, size, file) == size && std::fclose(file) == 0);
    }
    // The size must not exceed that of the file: a short read counts as a failure.
    void read(void* bytes, std::size_t size) {
        auto* file = std::fopen(m_path.c_str(), "rb");
        std::setbuf(file, nullptr);
        require(std::fread(bytes, 1, size, file) == size && std::fclose(file) == 0);
    }

private:
    std::string m_path;
};

// A content server with 400 voices.
struct Editor {
    Editor() {
        // The server is built while the manager is locked; the rest of the setup goes on without
        // the lock.
        manager.lock();
        server.emplace(&manager, Capacities{.normalVoices = 512}, "/bench/preset", "/bench/user", true);
        manager.unlock();
        std::string directory;
        server->getWorkDirectory(directory, ContType_Voice);
        std::vector<_ContentInfo> all;
        server->getContentInfoList(ContType_Voice, all);
        // The list must have at least 400 entries, or the range would run past its end. The server
        // is made for 512 normal voices.
        voices.assign(all.begin(), all.begin() + 400);
        const std::string data(VoiceSize, 'v');
        for (auto& voice : voices) {
            voice.contentName = "272:Some voice's name";
            // Each voice needs a file of its own in the work directory, as the content that is
            // saved later.
            File::setFile(directory + voice.fileName, data.data(), VoiceSize);
        }
    }
    ~Editor() {
        // The server goes first, and only then the files it worked with.
        server.reset();
        File::remove("/bench/*");
    }

    // The project file is bound to the buffer, which must outlive it and has the finished bytes
    // after writeVSFCubeFile.
    void save(Data& buffer) {
        std::uint32_t result = ContRes_Void;
        ProjectFile file(&buffer, OpenMode_Write, &*server, 1, result);
        file.saveContentData(ContType_Voice, voices);
        require(file.writeVSFCubeFile() == ContRes_Success);
    }
    void load(Data& buffer) {
        std::uint32_t result = ContRes_Void;
        ProjectFile file(&buffer, OpenMode_Read, &*server, 1, result);
        std::vector<ProjectFile::EntryElement> entries;
        file.getEntryList(entries, ContType_Voice, ContentNumber_All);
        // The count is checked first, so that an incomplete list is not loaded at all.
        require(entries.size() == 400 && file.loadContentData(ContType_Voice, entries) == ContRes_Success);
    }

    // Declared before the server, which keeps to it until it is destroyed.
    EvtSrv::EventPortManager manager{EvtSrv::ConBehave_DirectOnly};
    std::optional<Server> server;
    std::vector<_ContentInfo> voices;
};

// The temporary editor deletes everything under /bench when it goes. Call this before making
// another editor, whose files would otherwise be deleted with it. The bytes are copied out, as the
// buffer ends here too.
std::vector<char> projectFile() {
    Data buffer;
    Editor().save(buffer);
    const auto* bytes = reinterpret_cast<const char*>(buffer.getData());
    return {bytes, bytes + buffer.getSize()};
}

void yardstickCopyAndWrite(benchmark::State& state) {
    const auto bytes = projectFile();
    Document document;
    for (auto _ : state) {
        // The one copy that the yardstick stands for, with its allocation.
        std::vector<char> copy(bytes);
        document.write(copy.data(), copy.size());
    }
}
BENCHMARK(yardstickCopyAndWrite);

void writeProjectFile(benchmark::State& state) {
    Editor editor;
    Document document;
    const AllocationsPerRound allocations(state);
    for (auto _ : state) {
        // New in each round, so the allocations for its growth are counted.
        Data buffer;
        editor.save(buffer);
        document.write(buffer.getData(), buffer.getSize());
    }
}
BENCHMARK(writeProjectFile);

void yardstickReadAndCopy(benchmark::State& state) {
    // Not const, because the loop copies into it what it has read.
    auto bytes = projectFile();
    Document document;
    document.write(bytes.data(), bytes.size());
    for (auto _ : state) {
        std::vector<char> read(bytes.size());
        document.read(read.data(), read.size());
        std::memcpy(bytes.data(), read.data(), read.size());
        benchmark::DoNotOptimize(bytes.data());
    }
}
BENCHMARK(yardstickReadAndCopy);

void readProjectFile(benchmark::State& state) {
    const auto bytes = projectFile();
    Editor editor;
    Document document;
    document.write(bytes.data(), bytes.size());
    const AllocationsPerRound allocations(state);
    for (auto _ : state) {
        // Given its full size at once, so the file is read straight into it and needs no second
        // copy before loading.
        Data buffer(OpenMode_Read, static_cast<std::uint32_t>(bytes.size()));
        document.read(buffer.getData(), buffer.getSize());
        editor.load(buffer);
    }
}
BENCHMARK(readProjectFile);

} // namespace
