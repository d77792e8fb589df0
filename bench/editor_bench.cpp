// The editor as its user meets it: from the start of the program until the main window is painted, and from
// Ctrl+Down until the window shows the next part. An empty program is the yardstick of the first; for the
// second it is bindAndRepaintScreen of widgets_bench.
//
// Each round is a process of its own: this program once more, with the name of what it does.

#include "console/parameternames.h"
#include "host/app/editorhost.h"
#include "host/app/editorprogram.h"
#include "host/memapi/imemapi.h"
#include "instrument/instrumentcable.h"

#include <QElapsedTimer>
#include <QPainter>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>

#include <benchmark/benchmark.h>

#include <cstdio>
#include <functional>
#include <string_view>

#include <sys/resource.h>

namespace {

// Calls back when a widget of this class has been painted for the first time.
class FirstPaint : public QObject {
public:
    FirstPaint(const char* className, std::function<void()> then)
        : m_class(className), m_then(std::move(then)) {
        qApp->installEventFilter(this);
    }

protected:
    bool eventFilter(QObject* watched, QEvent* event) override {
        if (event->type() == QEvent::Paint && watched->inherits(m_class)) {
            qApp->removeEventFilter(this);
            QTimer::singleShot(0, this, m_then);
        }
        return false;
    }

private:
    const char* const m_class;
    const std::function<void()> m_then;
};

// The answer of a process to the one that measures: a number.
[[noreturn]] void answer(double number) {
    std::printf("%f\n", number);
    std::fflush(stdout);
    std::_Exit(0);
}

double megabytes() {
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    return static_cast<double>(usage.ru_maxrss) / 1024;
}

QWidget* editorWindow(EditorHost& host) {
    host.memAPI()->MAPI_setIndParam(kEditorState::kMode.block, kEditorState::kMode.param, 0, 1);
    QWidget* window = nullptr;
    for (QWidget* widget : QApplication::allWidgets())
        if (widget->inherits("MainEditorIEditorExtensions")) window = widget;
    QTest::qWait(1000);
    for (QWidget* widget : QApplication::allWidgets()) // it would take the keys
        if (widget->inherits("SyncDialog")) widget->close();
    QTest::qWait(100);
    return window;
}

// Opens a page beside the mixer.
void openPage(QWidget& window, const char* item) {
    QTest::mouseClick(window.findChild<QWidget*>(item), Qt::LeftButton);
    QCoreApplication::processEvents();
}

constexpr int rounds = 10;

double millisecondsForEachPart(EditorHost& host, const char* page = nullptr) {
    QWidget& window = *editorWindow(host);
    if (page) {
        openPage(window, page);
        QTest::qWait(1000); // it slides
    }
    constexpr int parts = 15;
    double longest = 0;
    QElapsedTimer time;
    for (int round = 0; round < rounds; ++round)
        for (const Qt::Key key : {Qt::Key_Down, Qt::Key_Up})
            for (int part = 0; part < parts; ++part) {
                time.start();
                QTest::keyClick(&window, key, Qt::ControlModifier);
                QCoreApplication::processEvents();
                // What is shown for the first time is drawn for the first time.
                if (round > 0) longest = std::max(longest, static_cast<double>(time.nsecsElapsed()) / 1e6);
            }
    return longest;
}

// Pages in turn, each made, bound and painted anew.
double millisecondsForEachPage(EditorHost& host) {
    QWidget& window = *editorWindow(host);
    openPage(window, "selectGeneral");
    QTest::qWait(1000);
    double longest = 0;
    QElapsedTimer time;
    for (int round = 0; round < rounds; ++round)
        for (const char* page : {"selectArpeggiator", "selectControlSet", "selectLFO", "selectGeneral",
                                 "selectElement1", "selectFilter", "selectAmplitude", "selectLFOEQ",
                                 "selectOscillatorPitch", "selectElementAll"}) {
            time.start();
            openPage(window, page);
            if (round > 0) longest = std::max(longest, static_cast<double>(time.nsecsElapsed()) / 1e6);
        }
    return longest;
}

// The extended mixer has some three hundred controls.
double millisecondsForMixer(bool onePicture) {
    QWidget* mixer = nullptr;
    for (QWidget* widget : QApplication::allWidgets())
        if (widget->objectName() == "MixerL" && widget->isVisible()) mixer = widget;
    QPixmap target(mixer->size()), picture = mixer->grab();
    QPainter painter(&target);
    constexpr int rounds = 200;
    QElapsedTimer time;
    time.start();
    for (int i = 0; i < rounds; ++i) onePicture ? painter.drawPixmap(0, 0, picture) : mixer->render(&painter);
    return static_cast<double>(time.nsecsElapsed()) / 1e6 / rounds;
}

int runAs(std::string_view role, int argc, char** argv) {
    const QTemporaryDir settings;
    qputenv("XDG_CONFIG_HOME", settings.path().toLocal8Bit());
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const EditorProgram program(argc, argv);
    if (role == "empty") {
        QWidget window;
        const FirstPaint painted("QWidget", [] { answer(megabytes()); });
        window.show();
        return QApplication::exec();
    }
    InstrumentCable cable;
    EditorHost host(cable.driver());
    const FirstPaint painted("MainEditorIEditorExtensions", [&] {
        if (role == "mixer" || role == "picture") answer(millisecondsForMixer(role == "picture"));
        if (role == "parts") answer(millisecondsForEachPart(host));
        if (role == "pages") answer(millisecondsForEachPage(host));
        if (role.starts_with("select")) answer(millisecondsForEachPart(host, role.data()));
        answer(megabytes());
    });
    return host.run();
}

double ask(const std::string& role) {
    double number = -1;
    std::FILE* process = popen(("/proc/" + std::to_string(getpid()) + "/exe --as " + role).c_str(), "r");
    if (!process) return number;
    if (std::fscanf(process, "%lf", &number) != 1) number = -1;
    pclose(process);
    return number;
}

void start(benchmark::State& state, const char* role) {
    double memory = 0;
    for (auto _ : state) memory = ask(role);
    if (memory < 0) state.SkipWithError("the program didn't show its window");
    state.counters["MB"] = memory;
}
BENCHMARK_CAPTURE(start, yardstickEmptyProgram, "empty")->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(start, editor, "editor")->UseRealTime()->Unit(benchmark::kMillisecond);

void repaint(benchmark::State& state, const char* role) {
    for (auto _ : state) state.SetIterationTime(ask(role) / 1000);
}
BENCHMARK_CAPTURE(repaint, yardstickOnePicture, "picture")
    ->UseManualTime()
    ->Iterations(1)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(repaint, mixer, "mixer")->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

// The longest of all, as that is what one notices.
void longest(benchmark::State& state, const char* role) {
    for (auto _ : state) state.SetIterationTime(ask(role) / 1000);
}
BENCHMARK_CAPTURE(longest, nextPart, "parts")->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(longest, nextPartWithLfo, "selectLFO")
    ->UseManualTime()
    ->Iterations(1)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(longest, nextPartWithOscillator, "selectElement1")
    ->UseManualTime()
    ->Iterations(1)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(longest, newPage, "pages")->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char* argv[]) {
    if (argc == 3 && std::string_view(argv[1]) == "--as") return runAs(argv[2], argc, argv);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
