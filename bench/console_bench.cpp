// A console from its start, and an edit until its message stands at the MIDI port. The yardsticks beside
// which they count are the registration of all parameters and a queued signal.

#include "bench/allocations.h"
#include "console/zentraimemapi.h"
#include "host/transport/tmiditransport.h"

#include <QCoreApplication>

#include <memory>

namespace {

struct Releaser {
    void operator()(ZentraIMemAPI* console) const { console->Release(); }
};
using Console = std::unique_ptr<ZentraIMemAPI, Releaser>;

void startApplication() {
    static int count = 0;
    static QCoreApplication* application = QCoreApplication::instance();
    if (!application) application = new QCoreApplication(count, nullptr);
}

void startConsole(benchmark::State& state) {
    startApplication();
    for (auto _ : state) {
        Console console(new ZentraIMemAPI);
        state.PauseTiming();
        console.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(startConsole)->Unit(benchmark::kMillisecond);

struct Port final : TMIDIProxyInOut {
    int readMIDI(int, const std::uint8_t*, bool, bool) override { return 0; }
    bool writeMIDI(int length, const std::uint8_t* bytes) override {
        written += length > 9 && bytes[2] == 0x10;
        return true;
    }
    QUuid portId(int) const override { return {}; }
    HRESULT bindPorts(const QUuid*, int) override { return S_OK; }
    void setAcceptsChannelMessages(bool) override {}
    bool acceptsChannelMessages() const override { return false; }

    int written = 0;
};

void editWhileOnline(benchmark::State& state) {
    startApplication();
    Port port;
    const Console console(new ZentraIMemAPI);
    console->MAPI_associate(&port, nullptr, 1, nullptr);
    console->set(kEditorState::kOnline, 2);
    port.written = 0;
    const AllocationsPerRound allocations(state);
    int value = 0;
    for (auto _ : state) console->set(kMultiPartParam8::kVolume.at(3), ++value & 0x7F);
    if (port.written != state.iterations()) state.SkipWithError("a message was lost");
    console->MAPI_associate(nullptr, nullptr, 1, nullptr);
}
BENCHMARK(editWhileOnline);

} // namespace
