// An editor file of the Drayk with all its voices, which become voices of this instrument, beside the least
// that this costs: the same voices read into bare models. Then files of half a megabyte at the most that cost
// more than others: nobody should wait two seconds for one, or miss 100 MB.

#include "appcs/calvenneprojectfile.h"
#include "appcs/stationserver.h"
#include "appcs/tests/olderfiles.h"
#include "bench/allocations.h"
#include "cma/jobtools/contentdata.h"
#include "cma/models/temporarycoremodel.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <optional>
#include <stdexcept>

namespace {

using namespace ContSrv;

// draykFile writes this many and convertAll expects just as many, 288 together.
constexpr std::uint32_t voiceSum = 256, drumVoiceSum = 32;

// Throws, so that a step that failed early cannot pass for a fast one.
void require(bool isDone) {
    if (!isDone) throw std::runtime_error("a step of the benchmark failed");
}

OlderFiles::Record draykFile() {
    OlderFiles::Contents contents;
    auto voice = OlderFiles::draykVoice("Voice");
    // Zero bytes from 53 on get a value below 64 that depends on their place: byte 70 becomes 6.
    // Bytes that are already set stay, and so do zeros at multiples of 64.
    for (std::size_t i = 53; i < voice.size(); ++i)
        if (voice[i] == 0) voice[i] = static_cast<std::uint8_t>(i % 64);
    // The first 128 voices are numbered 0 to 127, the others 0x90000 to 0x9007F.
    for (std::uint32_t i = 0; i < voiceSum; ++i)
        contents.add("NVC", "Voice", i < 128 ? i : 0x90000 + i % 128, voice);
    for (std::uint32_t i = 0; i < drumVoiceSum; ++i)
        contents.add("DVC", "Kit", i, OlderFiles::drumVoice("Kit"));
    return OlderFiles::calvenneFile(contents);
}

// Each bank is small and unfolds to 128 voices.
OlderFiles::Record fileOfSampleVoices() {
    // Two kinds of 64 banks are 128 records of 256 bytes, only 32 KiB, yet they unfold to 128 *
    // 128 = 16,384 voices.
    OlderFiles::Contents contents;
    for (const auto* kind : {"PPT", "PST"})
        for (std::uint32_t bank = 0; bank < 64; ++bank) contents.add(kind, "", bank, OlderFiles::Record(256));
    return OlderFiles::calvenneFile(contents, OlderFiles::Calvenne);
}
OlderFiles::Record fileOfMultis() {
    OlderFiles::Contents contents;
    // 330 * 1483 = 489,390 bytes, just below half a megabyte.
    for (std::uint32_t i = 0; i < 330; ++i) contents.add("MLT", "", i, OlderFiles::Record(1483, 1));
    return OlderFiles::calvenneFile(contents, OlderFiles::Calvenne);
}
// A song that changes its tempo with every tick.
OlderFiles::Record fileOfTempos() {
    // 512,000 bytes of events between a head of 128 bytes and a tail of 52.
    constexpr std::size_t first = 128, size = 4000 * 128;
    OlderFiles::Record song(first + size + 52);
    // 4000 is 0x0FA0 and goes in with its high byte first: 0x0F, 0xA0.
    song.put(86, {4000 >> 8, 4000 & 0xFF});
    // Four bytes each make 128,000 groups. The last one gets another first byte below.
    for (std::size_t i = first; i < first + size; i += 4) song.put(i, {0x81, 0xF5, 1, 1});
    song[first + size - 4] = 0xF2;
    OlderFiles::Contents contents;
    return OlderFiles::calvenneFile(contents.add("SNG", "", 0, song), OlderFiles::Calvenne);
}

// Owns a content server and opens a file against it anew for each call, so that no state of a
// project survives from one round to the next.
class Editor {
public:
    // The server is optional so that it can be built in the body, once the manager is locked.
    Editor() {
        const std::lock_guard lock(m_manager);
        m_server.emplace(&m_manager, Capacities{.normalVoices = 512}, "/bench/preset", "/bench/user", true,
                         ClavierType_88);
    }
    ~Editor() {
        // Stopped before the lock is taken; only the destruction happens under it.
        m_server->stop();
        const std::lock_guard lock(m_manager);
        m_server.reset();
    }

    // Converts one entry at a time and hands each voice over as an rvalue. The count is checked
    // first, since a file that was read only in part would look cheap.
    template <typename Take>
    void convertAll(const OlderFiles::Record& file, Take take) {
        open(file, [&](CalvenneProjectFile& project) {
            std::vector<ProjectFile::EntryElement> entries;
            project.getEntryList(entries, ContType_Voice, ContentNumber_All);
            require(entries.size() == voiceSum + drumVoiceSum);
            for (const auto& entry : entries) {
                // New for each entry, because the one before may have been moved from.
                Data voice;
                require(project.convert(ContType_Voice, entry, voice) == ContRes_Success);
                take(std::move(voice));
            }
        });
    }

    // As before each load.
    void check(const OlderFiles::Record& file) {
        open(file, [](CalvenneProjectFile& project) { require(project.checkData() == ContRes_Success); });
    }

private:
    // Copies the file into a Data object first, so this copy is in the time of each round. The
    // project holds pointers to those bytes and to the server and is valid only within the
    // callback.
    template <typename Use>
    void open(const OlderFiles::Record& file, Use use) {
        Data bytes;
        bytes.write(file.data(), static_cast<std::uint32_t>(file.size()));
        // The constructor reports through this variable, which has to be checked before the
        // project is used.
        std::uint32_t result = ContRes_Void;
        CalvenneProjectFile project(&bytes, &*m_server, 1, result);
        require(result == ContRes_Success);
        use(project);
    }

    // Declared before the server, which gets a pointer to it, and so destroyed after it.
    EvtSrv::EventPortManager m_manager;
    std::optional<StationServer> m_server;
};

void yardstickReadIntoModels(benchmark::State& state) {
    std::vector<Data> voices;
    // The conversion happens here, before the loop. The temporary editor is gone by the end of the
    // line, and only the voices remain.
    Editor().convertAll(draykFile(), [&](Data&& voice) { voices.push_back(voice); });
    EvtSrv::EventPortManager manager;
    CMA::TemporaryCoreModel models(&manager, CMA::instrumentModelSpec);
    for (auto _ : state)
        for (auto& voice : voices) {
            // Reading moves the position in the data. Without this the second round would start
            // where the first one stopped.
            voice.rewind();
            require(CMA::Content::readVoice(models, voice, 0) == CMA::JOB::Result_Success);
        }
}
BENCHMARK(yardstickReadIntoModels)->Unit(benchmark::kMillisecond);

void openAndConvert(benchmark::State& state) {
    const auto file = draykFile();
    Editor editor;
    const AllocationsPerRound allocations(state);
    // Opening the file is timed along with the conversion; building it and the server is not.
    for (auto _ : state)
        editor.convertAll(file, [](const Data& voice) { benchmark::DoNotOptimize(voice.getData()); });
}
BENCHMARK(openAndConvert)->Unit(benchmark::kMillisecond);

// The file is made once, before the loop. The maker comes as a function pointer, so that each
// BENCHMARK_CAPTURE below can name its own.
void openAndCheck(benchmark::State& state, OlderFiles::Record (*make)()) {
    const auto file = make();
    Editor editor;
    for (auto _ : state) editor.check(file);
}
BENCHMARK_CAPTURE(openAndCheck, sampleVoices, fileOfSampleVoices)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(openAndCheck, multis, fileOfMultis)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(openAndCheck, tempos, fileOfTempos)->Unit(benchmark::kMillisecond);

} // namespace
