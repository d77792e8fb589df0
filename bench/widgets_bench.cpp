// What it takes to draw a whole screen with all its controls, beside one picture of the same size.

#include "art/fonts.h"
#include "utilities/text.h"
#include "widgets/cbgframe.h"
#include "widgets/forms/ui_partcommongeneral.h"
#include "widgets/tests/showroom.h"

#include <QApplication>

#include <benchmark/benchmark.h>

namespace {

struct GeneralScreen {
    GeneralScreen() {
        ui.setupUi(&frame);
        NS_Utilities::adjustFont(&frame);
        Showroom::furnish(memory, Forms::PartCommonGeneral);
        memory.MAPI_assignServer(&frame, 0);
        frame.show();
        target = frame.grab();
    }
    PlainMemory memory;
    CBgFrame frame{nullptr};
    Ui_PartCommonGeneral ui;
    QPixmap target;
};

void yardstickOnePicture(benchmark::State& state) {
    GeneralScreen screen;
    const QPixmap picture = screen.target.copy();
    QPainter painter(&screen.target);
    for (auto _ : state) painter.drawPixmap(0, 0, picture);
}
BENCHMARK(yardstickOnePicture)->Unit(benchmark::kMillisecond);

void repaintScreen(benchmark::State& state) {
    GeneralScreen screen;
    for (auto _ : state) screen.frame.render(&screen.target);
}
BENCHMARK(repaintScreen)->Unit(benchmark::kMillisecond);

// As after another voice has been selected: each control gets a new value and draws itself anew.
void bindAndRepaintScreen(benchmark::State& state) {
    GeneralScreen screen;
    for (auto _ : state) {
        screen.memory.MAPI_assignServer(&screen.frame, 0);
        screen.frame.render(&screen.target);
    }
}
BENCHMARK(bindAndRepaintScreen)->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char** argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    Art::registerFonts();
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
