// All voices of the user, from the first request to the instrument until the last one is stored. The
// yardstick passes the same requests and dumps between two back ends on one thread.

#include "console/bulktypes.h"
#include "console/czentrabulkassistant.h"
#include "console/tests/console.h"
#include "console/tests/testhost.h"
#include "console/zentraassistant.h"
#include "host/memapi/editorstate.h"
#include "instrument/instrumentcable.h"

#include <QCoreApplication>
#include <QThread>

#include <benchmark/benchmark.h>

namespace {

using ZentraEditorMidi::Address;
using ZentraEditorMidi::MessageKind;

// The place of the voice that is asked for last: once it is filled, the transfer counts as
// complete.
constexpr int lastBank = 15, lastProgram = 31;

// Uses an application that exists already. One made here is never deleted, and its argument count
// is static because Qt keeps a reference to it.
void startApplication() {
    static int count = 0;
    static QCoreApplication* application = QCoreApplication::instance();
    if (!application) application = new QCoreApplication(count, nullptr);
}

// An empty voice counts as missing. Both benchmarks empty this place before a round, so a voice
// from the round before cannot end the next one early.
bool hasLastVoice(ZentraIMemAPI& console) {
    QByteArray voice;
    return console.getContentData(voice, lastBank, lastProgram) == S_OK && !voice.isEmpty();
}

void receiveAllVoices(benchmark::State& state) {
    startApplication();
    InstrumentCable cable;
    const Console console;
    const TestHost host(*console, *cable.driver());
    // The editor and the instrument have to agree before a bulk request makes sense. This happens
    // once, outside the time.
    while (console->get(kEditorState::kOnline) != OnlineState::Synchronised)
        QCoreApplication::processEvents();
    for (auto _ : state) {
        state.PauseTiming();
        console->setContentData("", {}, lastBank, lastProgram);
        while (!console->takeReadyFlag()) QCoreApplication::processEvents();
        state.ResumeTiming();
        // The drum bank is queued last, because the end is recognised by its last voice.
        for (const int type : {Bulk::BulkType_UserBank1, Bulk::BulkType_UserBank2, Bulk::BulkType_UserBank3,
                               Bulk::BulkType_UserBank4, Bulk::BulkType_UserDrum})
            console->queueBulkType(type);
        console->receiveQueuedBulk();
        // Events must be handled here for the transfer to go on. The pause of 100 microseconds
        // keeps the loop from using a whole core, and the end can be noticed that much late.
        while (!hasLastVoice(*console)) {
            QCoreApplication::processEvents();
            QThread::usleep(100);
        }
        state.PauseTiming();
        // Ends the bulk and sets the ready flag, which the wait at the start of the next round
        // takes. None of this is timed.
        console->wakeMidiReceiveThread();
        console->stopBulk();
        console->setReadyFlag();
        state.ResumeTiming();
    }
}
BENCHMARK(receiveAllVoices)->Unit(benchmark::kMillisecond)->UseRealTime();

// The way out of the one back end leads into the other.
struct Wire final : TMIDIProxyInOut {
    explicit Wire(ZentraIMemAPI& receiver) : receiver(receiver) {}

    int readMIDI(int, const std::uint8_t*, bool, bool) override { return 0; }
    bool writeMIDI(int length, const std::uint8_t* bytes) override {
        // The dump reaches the receiver within the sender's own call, with no queue or thread
        // between them. While the wire is off, messages are dropped but still reported as written.
        if (isOn) receiver.assistant()->bulk().receiveBulk({bytes, static_cast<std::size_t>(length)});
        return true;
    }
    QUuid portId(int) const override { return {}; }
    HRESULT bindPorts(const QUuid*, int) override { return S_OK; }
    void setAcceptsChannelMessages(bool) override {}
    bool acceptsChannelMessages() const override { return false; }

    ZentraIMemAPI& receiver;
    // Off at first, so nothing that is sent while the back ends are set up gets through.
    bool isOn = false;
};

void yardstickTwoBackEnds(benchmark::State& state) {
    startApplication();
    const Console sender, receiver;
    TestPreferences preferences;
    Wire wire(*receiver);
    sender->MAPI_associate(&wire, &preferences, 1, nullptr);
    for (auto _ : state) {
        state.PauseTiming();
        receiver->setContentData("", {}, lastBank, lastProgram);
        state.ResumeTiming();
        // Both back ends are locked for the whole round, since this thread works in each of them
        // in turn.
        const MemAPILock lock(*sender);
        const MemAPILock otherLock(*receiver);
        wire.isOn = true;
        // A request goes to the sender, whose answer comes through the wire to the receiver. A
        // dump goes to the receiver directly.
        const auto pass = [&](MessageKind kind, Address address) {
            (kind == MessageKind::BulkDump ? receiver : sender)
                ->assistant()
                ->bulk()
                .receiveBulk(ZentraEditorMidi::makeMessage(kind, 0, address));
        };
        // Four banks of 128 and one of 32 are 544 voices. With one more request after each bank,
        // 549 requests go to the sender.
        for (const std::uint8_t bank : {0x0A, 0x0B, 0x0C, 0x0D, 0x28}) {
            const int programs = bank == 0x28 ? 32 : 128;
            for (std::uint8_t program = 0; program < programs; ++program)
                pass(MessageKind::BulkDumpRequest, {0x0C, bank, program});
            pass(MessageKind::BulkDumpRequest, {0x71, bank, 0x00});
        }
        pass(MessageKind::BulkDump, {0x11, 0x00, 0x00});
        wire.isOn = false;
        if (!hasLastVoice(*receiver)) state.SkipWithError("a voice was lost");
    }
    // The sender is declared before the wire and the preferences and so outlives them. It has to
    // let go of both here.
    sender->MAPI_associate(nullptr, nullptr, 1, nullptr);
}
BENCHMARK(yardstickTwoBackEnds)->Unit(benchmark::kMillisecond);

} // namespace
