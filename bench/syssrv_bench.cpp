// An event, a write and a large model, beside the least that any such thing costs: a virtual call that copies
// its payload.

#include "bench/allocations.h"
#include "syssrv/evtsrv/eventportmanager.h"
#include "syssrv/modelsrv/modelleaves.h"
#include "syssrv/modelsrv/modelnodearray.h"

#include <malloc.h>

namespace {

using namespace ModelSrv;

// The payload is taken by value: each call allocates a vector and copies the bytes, as a receiver
// with its own copy would need.
class Receiver {
public:
    virtual ~Receiver() = default;
    virtual void receive(std::vector<std::uint8_t> payload) { benchmark::DoNotOptimize(payload.data()); }
};

void yardstickCallWithCopy(benchmark::State& state) {
    const auto receiver = std::make_unique<Receiver>();
    // Eight bytes, as many as the two numbers of synchronousEvent.
    const std::vector<std::uint8_t> payload(8);
    auto* target = receiver.get();
    // Hides from the compiler where the pointer comes from, so that it cannot turn the virtual
    // call into a direct one.
    benchmark::DoNotOptimize(target);
    const AllocationsPerRound allocations(state);
    for (auto _ : state) target->receive(payload);
}
BENCHMARK(yardstickCallWithCopy);

// Takes two numbers from the event and answers with the sum of all it has received so far: 3, 6, 9
// for events of 1 and 2.
class CountingPort : public EvtSrv::EventPort {
public:
    using EventPort::EventPort;
    std::uint32_t receiveMain(const char*, std::uint32_t, MemoryHolder* holder,
                              MemoryHolder* reply) override {
        m_sum += holder->read<std::uint32_t>() + holder->read<std::uint32_t>();
        reply->write(m_sum);
        return EvtSrv::EvtRes_Success;
    }

private:
    std::uint32_t m_sum = 0;
};

void synchronousEvent(benchmark::State& state) {
    EvtSrv::EventPortManager manager{EvtSrv::ConBehave_DirectOnly};
    CountingPort server(&manager);
    CountingPort client(&manager);
    // The name must be public before the client can connect to it.
    server.makePublic("server", nullptr);
    client.connect("server", "client", nullptr, nullptr, 0);
    MemoryHolder event;
    MemoryHolder reply;
    const AllocationsPerRound allocations(state);
    for (auto _ : state) {
        // Both holders are used again in each round. Cleared, they carry only this round's
        // numbers, and their memory need not be new.
        event.clear();
        reply.clear();
        event.write(std::uint32_t{1});
        event.write(std::uint32_t{2});
        client.sendServerPort(1, &event, &reply, EvtSrv::EvtBehave_Void);
        // Read right after the call, which relies on the server having answered before
        // sendServerPort returned.
        benchmark::DoNotOptimize(reply.read<std::uint32_t>());
    }
}
BENCHMARK(synchronousEvent);

// Adds up the values and not just the calls, so a wrong value shows as well as a missing one.
class Counter : public ModelUpdater<std::uint8_t> {
public:
    void update(ModelPart*, const std::uint8_t& value, std::uint16_t) override { sum += value; }
    std::uint32_t sum = 0;
};

struct SmallModel : ModelRoot {
    using ModelRoot::ModelRoot;
    // Stops the model while its leaf still exists.
    ~SmallModel() override { stop(true); }
    ModelLeaf<std::uint8_t> volume{this, "volume"};
};

void writeWithUpdaterAndClient(benchmark::State& state) {
    EvtSrv::EventPortManager manager{EvtSrv::ConBehave_DirectOnly};
    SmallModel server(&manager);
    SmallModel client(&manager);
    // The server takes the name first; the client then finds it by the same name.
    server.startAsServer("model", false, nullptr);
    client.startAsClient("model", ModelRoot::CachePeriod_Stop, 0);
    auto* ofServer = new Counter;
    auto* ofClient = new Counter;
    server.volume.addUpdater(ofServer, false, ModelPartIndex_All);
    client.volume.addUpdater(ofClient, false, ModelPartIndex_All);
    std::uint8_t value = 0;
    const AllocationsPerRound allocations(state);
    for (auto _ : state) {
        // Wraps from 255 to 0, so each write is a change.
        ++value;
        server.volume.setValue(&value, false);
    }
    // Only the server's leaf is written. The client's sum can keep up only if each change reaches
    // it.
    if (ofServer->sum != ofClient->sum) state.SkipWithError("the client missed a change");
}
BENCHMARK(writeWithUpdaterAndClient);

struct Element : ModelNode {
    using ModelNode::ModelNode;
    // 141 of eight bits and one of sixteen make the 142 parameters of an element.
    ModelLeaves<std::uint8_t, 141> param8{this, "param8"};
    ModelLeaves<std::uint16_t, 1> param16{this, "param16"};
};

struct Voice : ModelRoot {
    using ModelRoot::ModelRoot;
    ~Voice() override { stop(true); }
    ModelNodeArray<Element, 0> elements{this, "elements", 73};
};

// 16 voices of 73 elements with 142 parameters each.
void buildAndDropAllVoices(benchmark::State& state) {
    EvtSrv::EventPortManager manager{EvtSrv::ConBehave_DirectOnly};
    // Bytes in use on the heap, divided by 2^20 for MiB.
    const auto heapInUse = [] { return static_cast<double>(mallinfo2().uordblks) / (1 << 20); };
    const auto before = heapInUse();
    for (auto _ : state) {
        // Declared within the round, so dropping the voices is timed too.
        std::vector<std::unique_ptr<Voice>> voices;
        for (int i = 0; i < 16; ++i) {
            voices.push_back(std::make_unique<Voice>(&manager));
            voices.back()->start(false);
        }
        // Taken while all 16 voices are alive. The manager was there before the first measurement
        // and is not included. The value of the last round remains.
        state.counters["MiB"] = heapInUse() - before;
    }
}
BENCHMARK(buildAndDropAllVoices)->Unit(benchmark::kMillisecond);

} // namespace
