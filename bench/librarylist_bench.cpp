// The longest list of the editor, with all folders open: what is slower than a frame of 16 ms is seen.

#include "widgets/clibrarylist.h"

#include <QPainter>

#include <benchmark/benchmark.h>

namespace {

// Fills a list with thousands of generated entries in 18 categories and times what makes it paint
// anew: scrolling, refilling and searching. Each benchmark has a list of its own, which has been
// painted once before the clock starts. The rounds render into the pixmap of that first painting,
// and the yardstick copies a finished picture into it.
constexpr int arpeggios = 6779;

struct OpenList {
    OpenList() {
        list.resize(476, 461);
        fill();
        list.allOpen();
        list.show();
        // Besides the first painting this gives a pixmap of the right size for the rounds.
        target = list.grab();
    }
    void fill() {
        list.clearItems();
        // The remainder spreads neighbours over the categories: 0 to 10 get 377 entries each, 11
        // to 17 get 376.
        for (int i = 0; i < arpeggios; ++i)
            list.addItem(QString("Category %1").arg(i % 18),
                         {QString("Arpeggio Name %1").arg(i), {"Pattern", "Preset", QString::number(i)}});
        list.finishItems();
    }
    CLibraryList list{nullptr,
                      {{"Category/Name", 135, Qt::AlignLeft},
                       {"Sub", 73, Qt::AlignHCenter},
                       {"Bank", 73, Qt::AlignHCenter},
                       {"No.", 24, Qt::AlignRight}},
                      {.sortColumn = 1}};
    QPixmap target;
};

void yardstickOnePictureOfTheList(benchmark::State& state) {
    OpenList open;
    // A picture of its own, so that the source isn't the pixmap being painted on.
    const QPixmap picture = open.target.copy();
    QPainter painter(&open.target);
    for (auto _ : state) painter.drawPixmap(0, 0, picture);
}
BENCHMARK(yardstickOnePictureOfTheList)->Unit(benchmark::kMillisecond);

void scrollAndRepaintList(benchmark::State& state) {
    OpenList open;
    int row = 0;
    for (auto _ : state) {
        open.list.setScrollOffset(++row % 6000);
        open.list.render(&open.target);
    }
}
BENCHMARK(scrollAndRepaintList)->Unit(benchmark::kMillisecond);

void fillAndRepaintList(benchmark::State& state) {
    OpenList open;
    for (auto _ : state) {
        open.fill();
        open.list.render(&open.target);
    }
}
BENCHMARK(fillAndRepaintList)->Unit(benchmark::kMillisecond);

void typeIntoSearchAndRepaintList(benchmark::State& state) {
    OpenList open;
    const QString word = "name 12";
    qsizetype typed = 0;
    for (auto _ : state) {
        // Takes one letter more each time, "n", "na" and so on to all seven, then starts again
        // with one: 7 % 7 + 1 is 1.
        open.list.search(word.first(typed = typed % word.size() + 1));
        open.list.render(&open.target);
    }
}
BENCHMARK(typeIntoSearchAndRepaintList)->Unit(benchmark::kMillisecond);

} // namespace
