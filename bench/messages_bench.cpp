// A parameter change on its way from the model to the bridge that hands it to the instrument, beside the
// least that a program with signals spends on such a thing: one direct signal to one slot that keeps 12
// bytes.

#include "base/ydebug.h"
#include "bench/allocations.h"
#include "cma/assistant/assistant.h"
#include "cma/models/coremodelserver.h"
#include "cma/models/voiceparametermodel.h"
#include "cma/tables/elements.h"
#include "cma/updaters/sendmessagebridge.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <QByteArray>
#include <QObject>

#include <mutex>

namespace {

using namespace CMA;

// What arrives, up to a megabyte of it.
class Record {
public:
    // The 256 bytes beyond the limit take the last message, so appending doesn't allocate during
    // the rounds as long as no message is longer than that.
    Record() { m_bytes.reserve(Size + 256); }

    void append(const char* bytes, qsizetype size) {
        // Checked before the append: the record may pass the limit by one message and starts anew
        // with the next. resize(0) keeps the reserved memory, where a fresh array would have to
        // allocate again.
        if (m_bytes.size() > Size) m_bytes.resize(0);
        m_bytes.append(bytes, size);
    }

private:
    static constexpr qsizetype Size = 1 << 20;

    QByteArray m_bytes;
};

class Knob : public QObject {
    Q_OBJECT
signals:
    void turned(const char* message);
};

class Receiver : public QObject {
    Q_OBJECT
public slots:
    // Reads 12 bytes whatever the pointer leads to, so a sender has to provide at least that many.
    void receive(const char* message) { m_record.append(message, 12); }

private:
    Record m_record;
};

void yardstickSignalAndSlot(benchmark::State& state) {
    Knob knob;
    Receiver receiver;
    // A direct connection runs the slot inside the emit, so each round includes the storing of the
    // bytes.
    QObject::connect(&knob, &Knob::turned, &receiver, &Receiver::receive, Qt::DirectConnection);
    constexpr char message[12] = {};
    const AllocationsPerRound allocations(state);
    for (auto _ : state) emit knob.turned(message);
}
BENCHMARK(yardstickSignalAndSlot);

class RecordingBridge : public SendMessageBridge {
public:
    // Ends the path of a change: the bytes are copied into the record, as the yardstick's slot
    // does, and the message is counted. Despite its name, m_sum is a number of messages, not of
    // bytes.
    void sendMIDICommonMessage(EvtSrv::MemoryHolder& message, std::uint16_t) override {
        const auto bytes = SysExMessageBuffer::messageOf(message);
        m_record.append(reinterpret_cast<const char*>(bytes.data()), static_cast<qsizetype>(bytes.size()));
        ++m_sum;
    }
    std::uint64_t sum() const { return m_sum; }

private:
    Record m_record;
    std::uint64_t m_sum = 0;
};

using Block = ModelParams<std::uint8_t>;

// Builds an assistant with the recording bridge, brings it into the given mode and then writes one
// parameter again and again. The block is looked up once, after the models are initialised, so the
// rounds contain the write and what follows from it, but no search for the model.
void writeAndSend(benchmark::State& state, std::uint32_t mode, std::uint16_t index,
                  Block& (*blockOf)(Assistant&)) {
    BSTD::YDebug::setErrorMode(false); // there is no content server
    EvtSrv::EventPortManager manager{EvtSrv::ConBehave_DirectOnly};
    // Held throughout, and released only after the assistant and the bridge are destroyed, as they
    // are declared later.
    const std::lock_guard lock(manager);
    RecordingBridge bridge;
    Assistant assistant(&manager, instrumentModelSpec, &bridge, nullptr, nullptr, nullptr, false);
    assistant.getVoiceModel(0)->initialize(VoiceParameterModel::NormalVoice);
    assistant.getMultiModel()->initialize(false);
    assistant.changeState(mode, 0);

    auto& block = blockOf(assistant);
    std::uint8_t value = 0;
    // Messages from the initialising and the change of state are subtracted by this.
    const auto before = bridge.sum();
    {
        // The inner scope ends the counting before the messages figure is entered, which may
        // itself allocate.
        const AllocationsPerRound allocations(state);
        // Flips between 1 and 0, so every write is a change from the one before.
        for (auto _ : state) block.write(index, value ^= 1);
    }
    state.counters["messages"] =
        static_cast<double>(bridge.sum() - before) / static_cast<double>(state.iterations());
}

void voiceParameter(benchmark::State& state) {
    writeAndSend(state, StmcSrv::StateTyp_GeneralVoice, VoiceCommonParam8::Volume,
                 [](Assistant& assistant) -> Block& { return assistant.getVoiceModel(0)->common.param8; });
}
BENCHMARK(voiceParameter);

// Takes the same way as voiceParameter, but in the multi mode and with the block of the element at
// index 5 of the parts.
void multiPartParameter(benchmark::State& state) {
    writeAndSend(state, StmcSrv::StateTyp_GeneralMulti, MultiPartParam8::Volume,
                 [](Assistant& assistant) -> Block& {
                     return assistant.getMultiModel()->parts.getElement(5)->param8;
                 });
}
BENCHMARK(multiPartParameter);

} // namespace

#include "messages_bench.moc"
