// An editor file of the Drayk with all its voices, which become voices of this instrument, beside the least
// that this costs: the same voices read into bare models.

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

constexpr std::uint32_t voiceSum = 256, drumVoiceSum = 32;

void require(bool isDone) {
    if (!isDone) throw std::runtime_error("a step of the benchmark failed");
}

OlderFiles::Record draykFile() {
    OlderFiles::Contents contents;
    auto voice = OlderFiles::draykVoice("Voice");
    for (std::size_t i = 53; i < voice.size(); ++i)
        if (voice[i] == 0) voice[i] = static_cast<std::uint8_t>(i % 64);
    for (std::uint32_t i = 0; i < voiceSum; ++i)
        contents.add("NVC", "Voice", i < 128 ? i : 0x90000 + i % 128, voice);
    for (std::uint32_t i = 0; i < drumVoiceSum; ++i)
        contents.add("DVC", "Kit", i, OlderFiles::drumVoice("Kit"));
    return OlderFiles::calvenneFile(contents);
}

class Editor {
public:
    Editor() {
        const std::lock_guard lock(m_manager);
        m_server.emplace(&m_manager, Capacities{.normalVoices = 512}, "/bench/preset", "/bench/user", true,
                         ClavierType_88);
    }
    ~Editor() {
        m_server->stop();
        const std::lock_guard lock(m_manager);
        m_server.reset();
    }

    template <typename Take>
    void convertAll(const OlderFiles::Record& file, Take take) {
        Data bytes;
        bytes.write(file.data(), static_cast<std::uint32_t>(file.size()));
        std::uint32_t result = ContRes_Void;
        CalvenneProjectFile project(&bytes, &*m_server, 1, result);
        std::vector<ProjectFile::EntryElement> entries;
        project.getEntryList(entries, ContType_Voice, ContentNumber_All);
        require(result == ContRes_Success && entries.size() == voiceSum + drumVoiceSum);
        for (const auto& entry : entries) {
            Data voice;
            require(project.convert(ContType_Voice, entry, voice) == ContRes_Success);
            take(std::move(voice));
        }
    }

private:
    EvtSrv::EventPortManager m_manager;
    std::optional<StationServer> m_server;
};

void yardstickReadIntoModels(benchmark::State& state) {
    std::vector<Data> voices;
    Editor().convertAll(draykFile(), [&](Data&& voice) { voices.push_back(voice); });
    EvtSrv::EventPortManager manager;
    CMA::TemporaryCoreModel models(&manager, CMA::instrumentModelSpec);
    for (auto _ : state)
        for (auto& voice : voices) {
            voice.rewind();
            require(CMA::Content::readVoice(models, voice, 0) == CMA::JOB::Result_Success);
        }
}
BENCHMARK(yardstickReadIntoModels)->Unit(benchmark::kMillisecond);

void openAndConvert(benchmark::State& state) {
    const auto file = draykFile();
    Editor editor;
    const AllocationsPerRound allocations(state);
    for (auto _ : state)
        editor.convertAll(file, [](const Data& voice) { benchmark::DoNotOptimize(voice.getData()); });
}
BENCHMARK(openAndConvert)->Unit(benchmark::kMillisecond);

} // namespace
