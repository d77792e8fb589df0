// All models of the instrument, created, initialised and destroyed, beside the plain memory for their values.

#include "bench/allocations.h"
#include "cma/models/coremodelserver.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <malloc.h>

#include <array>
#include <vector>

namespace {

using namespace CMA;

// Compares the cost of complete model sets in time, allocations and heap with byte vectors of the
// same sizes. The sizes are asked from a real set of models, which is gone before the yardstick
// measures. The heap figure is the difference between the bytes in use while a set is alive and
// those before the first round. The last benchmark leaves the models in place and times a single
// write.
double heapMiB() {
    return static_cast<double>(mallinfo2().uordblks) / (1 << 20);
}

// The voices are left out because they are kept by part in a collection; callers go through that
// separately.
std::array<ModelSrv::ModelRoot*, 7> modelsBesideVoices(CoreModel& models) {
    return {models.getMultiModel(),     models.getWaveformModel(), models.getArpeggioModel(),
            models.getSystemModel(),    models.getMasterModel(),   models.getRemoteModel(),
            models.getAdditionalModel()};
}

// Returns one size for each model, first the seven beside the voices and then the voices. The
// manager and the models are local, so none of their memory is left when the caller takes its
// baseline.
std::vector<std::uint32_t> memorySizes() {
    EvtSrv::EventPortManager manager{EvtSrv::ConBehave_DirectOnly};
    CoreModelServer models(&manager, instrumentModelSpec);
    std::vector<std::uint32_t> sizes;
    for (auto* model : modelsBesideVoices(models))
        sizes.push_back(model->getMemorySize(ModelSrv::ModelPartIndex_All));
    for (const auto& [part, voice] : models.getVoiceModels()->models())
        sizes.push_back(voice->getMemorySize(ModelSrv::ModelPartIndex_All));
    return sizes;
}

void initialize(CoreModel& models) {
    models.getMultiModel()->initialize(false);
    models.getArpeggioModel()->initialize(false, false, true);
    models.getSystemModel()->initialize(false);
    models.getMasterModel()->initialize(false);
    models.getRemoteModel()->initialize(false);
    models.getAdditionalModel()->initialize(false);
    for (const auto& [part, voice] : models.getVoiceModels()->models())
        voice->initialize(VoiceParameterModel::DrumVoice);
}

void yardstickPlainMemory(benchmark::State& state) {
    const auto sizes = memorySizes();
    // Taken after the sizes are stored, so that their own vector belongs to the baseline and not
    // to the result.
    const auto before = heapMiB();
    const AllocationsPerRound allocations(state);
    for (auto _ : state) {
        std::vector<std::vector<std::uint8_t>> memory;
        // One block for each model, filled with 64: the memory is written to, not merely reserved.
        for (const auto size : sizes) memory.emplace_back(size, std::uint8_t{64});
        benchmark::DoNotOptimize(memory.data());
        // Read while the blocks are alive; after the round they are freed. Each round overwrites
        // the figure, so that of the last one is reported.
        state.counters["MiB"] = heapMiB() - before;
    }
}
BENCHMARK(yardstickPlainMemory)->Unit(benchmark::kMillisecond);

void createAndDestroyAllModels(benchmark::State& state) {
    // Outlives all rounds: the manager is in neither the times nor the MiB.
    EvtSrv::EventPortManager manager{EvtSrv::ConBehave_DirectOnly};
    const auto before = heapMiB();
    const AllocationsPerRound allocations(state);
    for (auto _ : state) {
        // Destroyed at the end of the round with the clock running, so the time covers both making
        // and freeing.
        CoreModelServer models(&manager, instrumentModelSpec);
        state.counters["MiB"] = heapMiB() - before;
    }
}
BENCHMARK(createAndDestroyAllModels)->Unit(benchmark::kMillisecond);

// With drum voices, which have the most to initialise.
void createInitializeAndDestroyAllModels(benchmark::State& state) {
    EvtSrv::EventPortManager manager{EvtSrv::ConBehave_DirectOnly};
    const auto before = heapMiB();
    const AllocationsPerRound allocations(state);
    for (auto _ : state) {
        CoreModelServer models(&manager, instrumentModelSpec);
        // Comes before the heap is read, so the figure includes what the models take when they are
        // initialised.
        initialize(models);
        state.counters["MiB"] = heapMiB() - before;
    }
}
BENCHMARK(createInitializeAndDestroyAllModels)->Unit(benchmark::kMillisecond);

void writeOneParameter(benchmark::State& state) {
    EvtSrv::EventPortManager manager{EvtSrv::ConBehave_DirectOnly};
    CoreModelServer models(&manager, instrumentModelSpec);
    auto& block = models.getVoiceModel(0)->elements.getElement(0)->param8;
    std::uint8_t value = 0;
    const AllocationsPerRound allocations(state);
    // Counts 1 to 127 and then 0, so no write repeats the value before it. The reference to the
    // block is taken once and holds because the models live until the end.
    for (auto _ : state) block.write(37, value = (value + 1) & 127);
}
BENCHMARK(writeOneParameter);

} // namespace
