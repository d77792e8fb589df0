// From a write to the widget that shows it, beside the least that news for the GUI thread cost in Qt: a
// queued signal with the same four numbers.

#include "bench/allocations.h"
#include "modelservice/tests/instrument.h"

#include <QCoreApplication>

#include <thread>

namespace {

// Constructed on the first call only; later calls find it there. QCoreApplication keeps a
// reference to the argument count, so that one is static too and lives as long.
void startApplication() {
    static int count = 0;
    static QCoreApplication application(count, nullptr);
}

// Sender and receiver are the same object, and the connection is queued. An emit therefore only
// posts an event, and the lambda runs later, in sendPostedEvents on the thread that owns the
// object.
class Signal : public QObject {
    Q_OBJECT

public:
    // The counter is held by reference and must outlive this object.
    explicit Signal(int& told) {
        startApplication();
        // Only values above zero count. The benchmarks send 1, so one delivery adds one.
        const auto count = [&told](int, int, int, int value) { told += value > 0; };
        connect(this, &Signal::changed, this, count, Qt::QueuedConnection);
    }
signals:
    void changed(int block, int param, int index, int value);
};

// Counts calls and ignores what they carry, so that the cost measured is that of getting here.
struct Observer final : TMemProxyBasic {
    void process(const std::uint8_t*, int, std::uint32_t) override { ++told; }
    int told = 0;
};

void yardstickQueuedSignal(benchmark::State& state) {
    int told = 0;
    Signal signal(told);
    const AllocationsPerRound allocations(state);
    for (auto _ : state) {
        emit signal.changed(1, 3, 0, 1);
        QCoreApplication::sendPostedEvents();
    }
    // One signal is sent and drained in each round, so the two counts must agree.
    if (told != state.iterations()) state.SkipWithError("a signal was lost");
}
BENCHMARK(yardstickQueuedSignal);

// The widget is told before the write returns.
void writeOnTheGuiThread(benchmark::State& state) {
    startApplication();
    InstrumentMemory memory;
    Observer observer;
    // The key has the parameter last, {1, 0, 3}, while the write below has it second, (1, 3, 0).
    // Both mean parameter 3 at index 0 of block 1.
    memory.MAPI_registerObserver(&observer, IMemAPI::observerKey({1, 0, 3}), nullptr);
    const AllocationsPerRound allocations(state);
    int value = 0;
    // The increment comes before the mask: 1, 2 and so on to 127, then 0. No write repeats the
    // value before it.
    for (auto _ : state) memory.MAPI_setIndParam(1, 3, 0, ++value & 0x7F);
    // The loop handles no events, so the counts agree only if the observer was called within the
    // write.
    if (observer.told != state.iterations()) state.SkipWithError("a change was lost");
}
BENCHMARK(writeOnTheGuiThread);

// Also 100 leaves times 100 writes in writesOfAnotherThread.
constexpr int burst = 10'000;

void yardstickSignalsOfAnotherThread(benchmark::State& state) {
    int told = 0;
    Signal signal(told);
    for (auto _ : state) {
        // The thread is joined before the queue is drained, so the whole burst is waiting by then
        // and the counter is touched on one thread only. Starting the thread is part of the time.
        std::thread([&] {
            for (int i = 0; i < burst; ++i) emit signal.changed(1, 3, 0, 1);
        }).join();
        QCoreApplication::sendPostedEvents();
    }
    // Divided by the rounds: 10,000 if no signal is lost or merged.
    state.counters["told"] = benchmark::Counter(told, benchmark::Counter::kAvgIterations);
}
BENCHMARK(yardstickSignalsOfAnotherThread)->Unit(benchmark::kMicrosecond)->UseRealTime();

// As many parameters as the voices of 16 parts have, with 73 elements of 142 parameters each.
struct Voices : ModelSrv::ModelRoot {
    // 16 * 73 * 142 makes 165,856 leaves.
    static constexpr std::int16_t partSum = 16, elementSum = 73, paramSum = 142;
    using Element = ModelSrv::ModelLeaves<std::uint8_t, paramSum>;

    // The strings are made here once, so that registerAt can be timed without building them. The
    // groups begin with 10 to 82, the names end with 0 to 141.
    explicit Voices(EvtSrv::EventPortManager* manager) : ModelRoot(manager) {
        start(false);
        for (int i = 0; i < elementSum; ++i) groups.push_back(std::to_string(10 + i) + "kVoiceElementParam8");
        for (int i = 0; i < paramSum; ++i) names.push_back("kVoiceElementParameter" + std::to_string(i));
    }
    // Stopped here, while the elements still exist; the base class's destructor would run after
    // they are gone.
    ~Voices() override { stop(true); }

    void registerAt(ModelServiceIMemAPI& memory) {
        forEach([&](std::int16_t part, std::int16_t element, std::int16_t param) {
            // The elements of all parts lie in one array: element 5 of part 2 is at 2 * 73 + 5 =
            // 151. Its block is 67 + 5 = 72 for each part, and the part serves as the index.
            memory.addAssistantMap(groups[element], names[param], firstBlock + element, param, part,
                                   elements.getElement(part * elementSum + element), param);
        });
    }
    // The parameter changes fastest, then the element, then the part. Registering and reading
    // share this order.
    template <typename Operation>
    static void forEach(Operation operation) {
        for (std::int16_t part = 0; part < partSum; ++part)
            for (std::int16_t element = 0; element < elementSum; ++element)
                for (std::int16_t param = 0; param < paramSum; ++param) operation(part, element, param);
    }

    static constexpr std::int16_t firstBlock = 67;
    ModelSrv::ModelNodeArray<Element, 0> elements{this, "elements", partSum* elementSum};
    std::vector<std::string> groups, names;
};

// Every value of 100 leaves is written 100 times; the widgets hear of the last.
void writesOfAnotherThread(benchmark::State& state) {
    startApplication();
    EvtSrv::EventPortManager manager{EvtSrv::ConBehave_DirectOnly};
    Voices voices(&manager);
    InstrumentMemory memory;
    // The memory is declared after the voices and so destroyed before them: the leaves outlive
    // their registration.
    voices.registerAt(memory);
    Observer observer;
    for (std::int16_t param = 0; param < 100; ++param)
        memory.MAPI_registerObserver(&observer, IMemAPI::observerKey({Voices::firstBlock, 0, param}),
                                     nullptr);
    int value = 0;
    for (auto _ : state) {
        std::thread([&] {
            // The division comes before the mask, so a leaf gets a value one higher each time its
            // turn comes: leaf 0 gets 0, 1, 2 and so on, modulo 128. The counter runs on across
            // rounds; the second starts at 10001 / 100 = 100.
            for (int i = 0; i < burst; ++i)
                memory.MAPI_setIndParam(Voices::firstBlock, i % 100, 0, ++value / 100 & 0x7F);
        }).join();
        QCoreApplication::sendPostedEvents();
    }
    // 100 means one call for each leaf and round, 10,000 one for each write.
    state.counters["told"] = benchmark::Counter(observer.told, benchmark::Counter::kAvgIterations);
}
BENCHMARK(writesOfAnotherThread)->Unit(benchmark::kMicrosecond)->UseRealTime();

// The model is built once, outside the time. The memory is new in each round, so its destruction
// is timed as well.
void registerAllParameters(benchmark::State& state) {
    EvtSrv::EventPortManager manager{EvtSrv::ConBehave_DirectOnly};
    Voices voices(&manager);
    for (auto _ : state) {
        InstrumentMemory memory;
        voices.registerAt(memory);
        benchmark::DoNotOptimize(memory.MAPI_getNumElements());
    }
}
BENCHMARK(registerAllParameters)->Unit(benchmark::kMillisecond);

void readAllParameters(benchmark::State& state) {
    EvtSrv::EventPortManager manager{EvtSrv::ConBehave_DirectOnly};
    Voices voices(&manager);
    InstrumentMemory memory;
    voices.registerAt(memory);
    for (auto _ : state)
        Voices::forEach([&](std::int16_t part, std::int16_t element, std::int16_t param) {
            // The part goes in as the index, as it was registered.
            benchmark::DoNotOptimize(memory.MAPI_getIndParam(Voices::firstBlock + element, param, part));
        });
}
BENCHMARK(readAllParameters)->Unit(benchmark::kMillisecond);

} // namespace

#include "modelservice_bench.moc"
