// From Ctrl+Down until the effect screen has been painted for the next part. The panels of two effects take
// turns, or all parts have an effect with dials only. The yardstick is the painting of the window alone.

#include "addons/effectpanels/ostraeditor.h"
#include "addons/maineditor/effect/effectconnection.h"
#include "console/parameternames.h"
#include "console/zentraimemapi.h"
#include "genericeditor/compimpinitialise.h"
#include "genericeditor/comserver.h"
#include "genericeditor/cuserinterfaceserver.h"
#include "host/app/editorprogram.h"
#include "host/memapi/editorstate.h"
#include "host/transport/midihost.h"
#include "instrument/instrumentcable.h"
#include "platform/classobject.h"

#include <QElapsedTimer>
#include <QTemporaryDir>
#include <QTest>

#include <benchmark/benchmark.h>

namespace {

// Drives the real editor page in an offscreen window, with keys and mouse clicks as a user would.
// main() opens one screen, which the benchmarks share through a global pointer, so each finds the
// parts and types that the one before it has left. Those that step through the parts therefore
// first give every part its effect type and go back to the first part. Others time a single panel
// or diagram apart from the page.
constexpr int parts = 8; // that can have insertion effects
constexpr int withDials = 5, compressor = 32, autoWah = 35;

// The editor with its effect screen open.
class EffectScreen {
public:
    // The order matters: the classes are registered before the page is created, the editor is
    // initialised before the page gets it, and the frame exists before the page is activated in
    // it. The waits run the event loop, without which nothing that is queued or timed would
    // happen.
    EffectScreen() {
        DllRegisterServer();
        const QString addOns = QCoreApplication::applicationDirPath() + "/../effectwindows";
        m_editor = ComPtr<CompIMPInitialise>::adopt(new CompIMPInitialise(addOns));
        createInstance(CLSID_SonorakEditorPage, IID_IPropertyPage, m_page.out());
        std::uint32_t flags = 0;
        m_editor->initialise(static_cast<IMPPortList*>(m_midi.get()), m_midi.get(), &flags);
        m_frame.resize(1014, 679);
        m_frame.show();
        IUnknown* const objects[] = {static_cast<IMPInitialise*>(m_editor.get())};
        m_page->SetObjects(objects);
        m_page->Activate(m_frame.winId(), {0, 0, 1014, 679});
        m_page->Show(true);
        console = dynamic_cast<ZentraIMemAPI*>(m_editor->memAPI());
        console->set(kEditorState::kMode, EditorMode::Multi);
        QTest::qWait(5000); // it goes online
        // The window is made inside the page, so it is looked up by class name among all widgets.
        for (QWidget* widget : QApplication::allWidgets())
            if (widget->inherits("MainEditorIEditorExtensions")) window = widget;
        QMetaObject::invokeMethod(window, "editMode");
        QTest::qWait(1000);
        QTest::mouseClick(window->findChild<QWidget*>("selectEffect"), Qt::LeftButton);
    }
    // The page goes before the editor that it was given is uninitialised. The frame in which it
    // was shown is a member and is destroyed only after this body.
    ~EffectScreen() {
        m_page->Deactivate();
        m_page.reset();
        m_editor->uninitialise();
    }

    // Parts 0, 2, 4 and 6 get the even type, the others the odd one. With two different types each
    // step to a neighbour changes the panel; with equal types it only changes the values. Ends at
    // part 0, where the steps of showNextPart() begin.
    void giveParts(int evenType, int oddType) {
        for (int part = 0; part < parts; ++part) {
            console->set(kVoiceInsertionParam8::kConnectType.at(part), 0);
            console->set(kVoiceInsertionBlockParam16::kTypeIndex.at(part), part % 2 ? oddType : evenType);
        }
        console->set(kPartSoloParam8::kCurrentSelectPart, 0);
        QTest::qWait(1500);
        QTest::mouseClick(window->findChild<QWidget*>("selectInsertionEffectA"), Qt::LeftButton);
    }

    ZentraIMemAPI* console = nullptr;
    QWidget* window = nullptr;

private:
    InstrumentCable m_cable;
    // Uses the cable's driver, so the cable has to be declared before it.
    const ComPtr<MidiHost> m_midi = MidiHost::create(m_cable.driver());
    QWidget m_frame;
    ComPtr<CompIMPInitialise> m_editor;
    ComPtr<IPropertyPage> m_page;
};

// Null until main() has opened the screen. The benchmarks are registered before that, but read it
// only when they run.
EffectScreen* screen = nullptr;

void yardstickPaintWindow(benchmark::State& state) {
    for (auto _ : state) screen->window->repaint();
}
BENCHMARK(yardstickPaintWindow)->Unit(benchmark::kMillisecond);

void showNextPart(benchmark::State& state, int evenType, int oddType) {
    screen->giveParts(evenType, oddType);
    // Different types are those whose panels come from add-ons. Without this check a missing
    // add-on would give a good time for an empty screen.
    if (evenType != oddType && !screen->window->findChild<QWidget*>("OstraEditor"))
        state.SkipWithError("no add-on has opened its window");
    double longest = 0;
    int step = 0;
    const auto press = [&] {
        // Seven steps down, then seven up: step / 7 is 0 for steps 0 to 6 and 1 for 7 to 13. The
        // selection thus stays within parts 0 to 7, and the 14 presses of the warm-up end at part
        // 0, from where the timed ones go down again.
        QTest::keyClick(screen->window, step++ / (parts - 1) % 2 ? Qt::Key_Up : Qt::Key_Down,
                        Qt::ControlModifier);
        QCoreApplication::processEvents();
    };
    while (step < 2 * (parts - 1)) press(); // what is shown for the first time is drawn for the first time
    QElapsedTimer time;
    for (auto _ : state) {
        time.start();
        press();
        longest = std::max(longest, static_cast<double>(time.nsecsElapsed()) / 1e6);
    }
    // The benchmark's own time is a mean, in which a single slow step would be lost.
    state.counters["longest"] = longest;
}
BENCHMARK_CAPTURE(showNextPart, dials, withDials, withDials)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(showNextPart, addOnWindows, compressor, autoWah)->Unit(benchmark::kMillisecond);

// Made, bound and painted, as when its type is chosen.
void openEqualiser(benchmark::State& state) {
    // Set once outside the loop, so a round holds the making, binding, painting and destruction of
    // the panel, but no change of type.
    screen->console->set(kVoiceInsertionBlockParam16::kTypeIndex, 48);
    for (auto _ : state) {
        OstraEditor panel(Panels::equaliser, EffectPanel::insertion);
        panel.setMemAPI(screen->console);
        screen->console->assignProxyChannel(&panel, 0, 0, -1);
        benchmark::DoNotOptimize(panel.grab());
    }
}
BENCHMARK(openEqualiser)->Unit(benchmark::kMillisecond);

void paintDiagram(benchmark::State& state) {
    EffectConnection diagram;
    diagram.show();
    if (!QTest::qWaitForWindowExposed(&diagram)) return state.SkipWithError("it isn't shown");
    for (auto _ : state) {
        diagram.changeRoute([](EffectRoute& route) {
            route.kind = EffectRoute::normalVoice;
            // Goes on from 127 to 0, so the route differs in each round and the diagram has
            // something new to show. repaint() paints at once, within the round.
            route.chorusReturn = (route.chorusReturn + 1) % 128;
        });
        diagram.repaint();
    }
}
BENCHMARK(paintDiagram)->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char** argv) {
    const QTemporaryDir settings;
    // Both variables must be set before the application is made, as Qt chooses its platform then.
    // The temporary directory keeps the user's own settings out of the run and is removed at the
    // end.
    qputenv("XDG_CONFIG_HOME", settings.path().toLocal8Bit());
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const EditorProgram program(argc, argv);
    benchmark::Initialize(&argc, argv);
    EffectScreen opened;
    screen = &opened;
    benchmark::RunSpecifiedBenchmarks();
}
