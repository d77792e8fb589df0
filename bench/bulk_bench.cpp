// A whole normal voice on its way between two back ends, beside the least that its dumps take: plain appends
// of the same bytes, and their checksums. A cable needs 0.32 ms for each of the 2,000 bytes.

#include "base/ydebug.h"
#include "bench/allocations.h"
#include "bulk-dump-assistant/bda/bulkdumpassistant.h"
#include "cma/assistant/assistant.h"
#include "cma/models/coremodelserver.h"
#include "cma/updaters/sendmessagebridge.h"
#include "contsrv/file.h"
#include "contsrv/server.h"
#include "syssrv/evtsrv/eventportmanager.h"
#include "syssrv/stmcsrv/states.h"

#include <mutex>
#include <optional>

namespace {

using Message = std::vector<std::uint8_t>;

// Sets up a full back end without hardware and measures the path of a voice's dumps through it. A
// request goes into the bulk assistant, whose answers come out at the nested bridge, which keeps
// them while a flag is set and otherwise drops them. One benchmark times that answering; another
// feeds the kept messages to a second back end with a root of its own. The yardstick rebuilds the
// same messages byte by byte.
class BackEnd {
    class Bridge : public BDA::BulkDumpBridge {
    public:
        using BulkDumpBridge::BulkDumpBridge;
        void send(std::span<const std::uint8_t> message, BDA::DevicePortNum) override {
            // The span doesn't own its bytes, so what is to outlive the call is copied. With the
            // flag off nothing is stored, and a long run of requests doesn't grow the list.
            if (keepsMessages) messages.emplace_back(message.begin(), message.end());
            benchmark::DoNotOptimize(message.data());
        }

        bool keepsMessages = false;
        std::vector<Message> messages;
    };

public:
    explicit BackEnd(const std::string& root) : m_root(root) {
        BSTD::YDebug::setErrorMode(false); // the catalogues of the presets are missing
        const std::lock_guard lock(m_manager);
        m_server.emplace(&m_manager, ContSrv::Capacities{.multis = 128, .normalVoices = 512},
                         (root + "/Preset").c_str(), (root + "/User").c_str(), true);
        m_assistant.emplace(&m_manager, CMA::instrumentModelSpec, &m_sender, nullptr, nullptr, nullptr,
                            false);
        m_assistant->changeState(StmcSrv::StateTyp_GeneralVoice, 0);
        m_bulk.emplace(&m_manager, m_assistant->getBulkReceiver(), m_assistant->getJobTools(),
                       m_assistant->getWork());
        m_bridge.emplace(&*m_bulk);
    }
    // The parts go while the manager is locked, as they were made, and in the reverse order of
    // their making. That is why they are optionals: as plain members they would be destroyed after
    // the body, when the lock is already released.
    ~BackEnd() {
        m_server->stop();
        const std::lock_guard lock(m_manager);
        m_bulk.reset();
        m_assistant.reset();
        m_server.reset();
        ContSrv::File::remove(m_root + "/*");
    }

    void receive(std::span<const std::uint8_t> message) {
        m_bulk->receiveBulkDump(message, BDA::DevicePort_Instrument);
    }
    void requestVoice() {
        constexpr std::uint8_t request[] = {0xF0, 0x7D, 0x20, 0x7F, 0x0D, 0x0E, 0x0F, 0x00, 0xF7};
        receive(request);
    }
    // The whole answer has to arrive before requestVoice() returns, since the flag is cleared
    // right after it. Moving the list out leaves it empty, so a second call doesn't return the
    // first answer again.
    std::vector<Message> voice() {
        m_bridge->keepsMessages = true;
        requestVoice();
        m_bridge->keepsMessages = false;
        return std::move(m_bridge->messages);
    }

private:
    std::string m_root;
    EvtSrv::EventPortManager m_manager;
    CMA::SendMessageBridge m_sender;
    std::optional<ContSrv::Server> m_server;
    std::optional<CMA::Assistant> m_assistant;
    std::optional<BDA::BulkDumpAssistant> m_bulk;
    std::optional<Bridge> m_bridge;
};

void yardstickAppendsAndCheckSum(benchmark::State& state) {
    // The temporary back end is gone after this line; the messages own their bytes.
    const auto voice = BackEnd("/Sender").voice();
    const AllocationsPerRound allocations(state);
    for (auto _ : state) {
        for (const auto& message : voice) {
            Message built;
            unsigned sum = 0;
            // Leaves out the last two bytes, which are built below. Written as i + 2 < size, it
            // can't wrap around for a message shorter than two bytes.
            for (std::size_t i = 0; i + 2 < message.size(); ++i) {
                built.push_back(message[i]);
                if (i >= 5) sum += message[i];
            }
            // The low seven bits of sum and checksum together give zero: for a sum of 133 this is
            // 123, and 256 & 0x7F is 0.
            built.push_back(-sum & 0x7F);
            built.push_back(0xF7);
            benchmark::DoNotOptimize(built.data());
        }
    }
}
BENCHMARK(yardstickAppendsAndCheckSum);

void answerARequestForAVoice(benchmark::State& state) {
    BackEnd sender("/Sender");
    const AllocationsPerRound allocations(state);
    for (auto _ : state) sender.requestVoice();
    state.counters["messages"] = static_cast<double>(sender.voice().size());
}
BENCHMARK(answerARequestForAVoice);

void applyAVoice(benchmark::State& state) {
    const auto voice = BackEnd("/Sender").voice();
    BackEnd receiver("/Receiver");
    // Declared after the receiver and so destroyed before it: the receiver's teardown isn't
    // counted.
    const AllocationsPerRound allocations(state);
    for (auto _ : state)
        for (const auto& message : voice) receiver.receive(message);
}
BENCHMARK(applyAVoice);

} // namespace
