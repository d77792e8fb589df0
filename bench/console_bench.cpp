// A console from its start, an edit until its message stands at the MIDI port, and a document that is opened.
// The yardsticks beside which they count are the registration of all parameters, a queued signal, and the
// document's images given to bare models.

#include "bench/allocations.h"
#include "cma/models/coremodelserver.h"
#include "console/zentraimemapi.h"
#include "host/memapi/editorstate.h"
#include "host/transport/tmiditransport.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <QCoreApplication>

#include <memory>
#include <vector>

namespace {

// Times the console as a whole, with consoles held by a pointer that releases them instead of
// deleting them. An edit is followed to a port that counts the messages it is given, and documents
// are loaded in turn from two prepared states. The same states are also kept as separate images,
// which the yardstick writes straight into models without a console. Whatever makes a console
// first makes sure that there is a Qt application.
struct Releaser {
    void operator()(ZentraIMemAPI* console) const { console->Release(); }
};
using Console = std::unique_ptr<ZentraIMemAPI, Releaser>;

// Makes the application once and keeps it until the process ends; one that exists already is used.
// The count is static because QCoreApplication keeps a reference to it, which must stay valid as
// long as the application lives.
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
        // Released here by hand, while the clock stands still. Left to the end of the scope, the
        // release would come after ResumeTiming() and be timed.
        console.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(startConsole)->Unit(benchmark::kMillisecond);

struct Port final : TMIDIProxyInOut {
    int readMIDI(int, const std::uint8_t*, bool, bool) override { return 0; }
    bool writeMIDI(int length, const std::uint8_t* bytes) override {
        // Adds one for a message of more than 9 bytes whose third byte is 0x10, and nothing for
        // others, though they are accepted too. The length is tested first, so a short message is
        // never read beyond its end.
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
    console->set(kEditorState::kOnline, OnlineState::Synchronised);
    // Forgets what was written while the console was connected and went online, so that the count
    // can be compared with the rounds.
    port.written = 0;
    const AllocationsPerRound allocations(state);
    int value = 0;
    // The values run 1, 2 ... 127, 0, 1: no edit repeats the one before it. The check below
    // expects exactly one counted message for each edit, written by the time the loop ends.
    for (auto _ : state) console->set(kMultiPartParam8::kVolume.at(3), ++value & 0x7F);
    if (port.written != state.iterations()) state.SkipWithError("a message was lost");
    console->MAPI_associate(nullptr, nullptr, 1, nullptr);
}
BENCHMARK(editWhileOnline);

// Two documents with other voices in all parts, so that each changes what the other has left.
struct Documents {
    using Images = std::vector<QByteArray>; // of the multi, the arpeggio and the voices

    Documents() {
        startApplication();
        for (const int program : {3, 40}) {
            const Console console(new ZentraIMemAPI);
            for (int part = 0; part < ZentraIMemAPI::partCount; ++part) {
                console->sendPartVoiceSelect(part, 63, part % 8, program, false, false);
                console->set(kMultiPartParam8::kVolume.at(part), program);
            }
            // The reference is good only until the next emplace_back, which may move the elements;
            // it isn't used beyond this round.
            Images& own = images.emplace_back(2 + ZentraIMemAPI::partCount);
            console->getMultiCommonData(own[0]);
            console->getArpeggioData(own[1]);
            for (int part = 0; part < ZentraIMemAPI::partCount; ++part)
                console->getPartVoiceData(own[2 + part], part);
            console->saveDocumentData(files.emplace_back());
        }
    }

    std::vector<QByteArray> files;
    std::vector<Images> images;
};

void openDocument(benchmark::State& state) {
    const Documents documents;
    const Console console(new ZentraIMemAPI);
    std::size_t next = 0;
    // Begins with the second document and then alternates, so no round loads what is already
    // there.
    for (auto _ : state)
        if (!console->loadDocumentData(documents.files[++next % 2])) state.SkipWithError("it was refused");
}
BENCHMARK(openDocument)->Unit(benchmark::kMillisecond);

void yardstickImagesToBareModels(benchmark::State& state) {
    const Documents documents;
    EvtSrv::EventPortManager manager{EvtSrv::ConBehave_DirectOnly};
    CMA::CoreModelServer models(&manager, CMA::instrumentModelSpec);
    // The order must be that of Documents::Images, as targets and images are paired by index:
    // multi, arpeggio, then the voice of part 0 at index 2.
    std::vector<ModelSrv::ModelPart*> targets{models.getMultiModel(), models.getArpeggioModel()};
    for (std::uint16_t part = 0; part < ZentraIMemAPI::partCount; ++part)
        targets.push_back(models.getVoiceModel(part));
    std::size_t next = 0;
    for (auto _ : state) {
        const auto& images = documents.images[++next % 2];
        for (std::size_t i = 0; i < targets.size(); ++i)
            targets[i]->setMemoryImage(images[i].data(), static_cast<std::uint32_t>(images[i].size()), false,
                                       ModelSrv::ModelPartIndex_All);
    }
}
BENCHMARK(yardstickImagesToBareModels)->Unit(benchmark::kMillisecond);

} // namespace
