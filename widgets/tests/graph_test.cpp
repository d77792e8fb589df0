/*
 * Drags the points of graph editors with a simulated mouse and checks which parameters change, or
 * looks at the pixels drawn. A graph gets the addresses of its parameters, MAPI_assignServer()
 * ties them to the memory, and a grab draws the graph before the mouse comes. GraphTest covers the
 * common base on a scale of one pixel per step. GraphEditorsTest builds the real editors on
 * numbered parameters, and its drag() writes the changes as a short text.
 */
#include "widgets/ccommonlfo.h"
#include "widgets/cenvelopeedit.h"
#include "widgets/cfilteredit.h"
#include "widgets/creverbgraph.h"
#include "widgets/cscalegraph.h"
#include "widgets/handling.h"
#include "widgets/tests/controltest.h"

namespace {

// Its points stand where their values say, in a graph of 100 by 100.
class Graph : public CGraphEdit {
public:
    explicit Graph(QWidget* parent) : CGraphEdit(parent) { resize(100, 100); }

    // Both numbers are places in the list of addresses, counted from 0; -1 leaves the axis without
    // a parameter.
    void addPoint(int x, int y) {
        AddPoint(x, y);
        getValues();
    }
    const GraphPoint& point(int index) { return points()[index]; }
    QString text(int index) {
        QString text;
        createValueText(point(index), text);
        return text;
    }
    using CGraphEdit::findPoint;
    using CGraphEdit::isEditable;
};

class GraphTest : public testing::Test {
protected:
    void SetUp() override {
        memory.add("time", 1, 1, {0, 100, 30, {}});
        // The limits 10 and 90 do not stretch the axis: level 50 stands at y 100 - 50 in the
        // graph.
        memory.add("level", 1, 2, {10, 90, 50, {}});
        graph.setNamedAddress("time;level");
    }
    void bind() {
        memory.MAPI_assignServer(&window, 0);
        graph.grab();
    }
    int time() { return memory.get("time"); }
    int level() { return memory.get("level"); }

    PlainMemory memory;
    QWidget window;
    Graph graph{&window};
};

TEST_F(GraphTest, APointFollowsTheMouseWithinItsRanges) {
    graph.addPoint(0, 1);
    bind();
    Hand hand(graph);
    hand.press({31, 51}); // the point stands at 30, 50
    // The press missed the point by (1, 1), and this distance is kept: the mouse at (41, 31) puts
    // the point at (40, 30), which is time 40 and level 100 - 30 = 70.
    hand.move({41, 31});
    EXPECT_EQ(time(), 40);
    EXPECT_EQ(level(), 70);

    hand.move({121, 51}); // beyond the longest time, and not yet back
    EXPECT_EQ(time(), 100);
    // The way beyond the limit has to be gone back first: 111 stands for 110 and still gives 100,
    // and 91 gives 90.
    hand.move({111, 51});
    EXPECT_EQ(time(), 100);
    hand.move({91, 51});
    EXPECT_EQ(time(), 90);
    hand.release({91, 51});
    hand.move({31, 51});
    EXPECT_EQ(time(), 90);

    // A change in the memory reaches the point without a call of getValues().
    memory.set("level", 20);
    EXPECT_EQ(graph.point(0).y.value, 20);
    EXPECT_EQ(graph.text(0), "90,20");
}

TEST_F(GraphTest, AnAxisWithoutAParameterStays) {
    graph.addPoint(0, -1);
    bind();
    graph.grab();
    // An axis without a parameter has the value 0, so the handle lies at the bottom, and the 40
    // pixels upwards have no effect.
    Hand(graph).drag({30, 100}, {40, 60});
    EXPECT_EQ(time(), 40);
    EXPECT_EQ(graph.point(0).y.value, 0);
    EXPECT_EQ(graph.text(0), "40");
}

TEST_F(GraphTest, ADisabledGraphCanNotBeDragged) {
    graph.addPoint(0, 1);
    bind();
    graph.setEnabled(false);
    EXPECT_FALSE(graph.isEditable());
    Hand(graph).drag({30, 50}, {40, 40});
    EXPECT_EQ(time(), 30);
}

TEST_F(GraphTest, NoPointCoversAValue) {
    graph.addPoint(0, 1);
    const CGraphEdit::Axis fixed{.minimum = 40, .maximum = 40, .value = 40};
    // This point can not move, as its ranges are empty. Its handle lies around pixel (40, 60) and
    // covers (38, 58), until the mouse over the first point brings up a value that has to lie
    // above the handle.
    graph.AddPoint({fixed, fixed});
    graph.setHandleColor(Qt::white);
    bind();
    const auto cornerOfOther = [&] { return graph.grab().toImage().pixelColor(38, 58); };
    EXPECT_EQ(cornerOfOther(), QColor(Qt::white));
    Hand(graph).move({30, 50});
    EXPECT_NE(cornerOfOther(), QColor(Qt::white));
}

TEST_F(GraphTest, CopiesAndResetsAllItsParameters) {
    graph.addPoint(0, 1);
    bind();
    Hand(graph).drag({30, 50}, {40, 40});
    QByteArray bytes;
    QDataStream out(&bytes, QIODevice::WriteOnly);
    graph.copyParameters(out);
    QDataStream in(bytes);
    EXPECT_EQ(TParamInfoReader(in).info.value, 40);
    EXPECT_EQ(TParamInfoReader(in).info.value, 60);
    // Time and level come in the order of their addresses, and the failing third read shows that
    // nothing follows them.
    EXPECT_FALSE(TParamInfoReader(in).ok);

    graph.reset2defaults();
    EXPECT_EQ(time(), 30);
    EXPECT_EQ(graph.point(0).y.value, 50);
}

// Graphs of 302 by 80 pixels on parameters that stand in the middle of 0 to 100.
class GraphEditorsTest : public ControlTest {
protected:
    template <class Graph>
    std::unique_ptr<Graph> make(int parameters, std::function<void(Graph&)> prepare = {}) {
        auto graph = std::make_unique<Graph>(&window);
        graph->resize(302, 80);
        QStringList names;
        for (int i = 0; i < parameters; ++i) {
            names << QString::number(i);
            memory.add(names.last(), 1, static_cast<std::int16_t>(i), {0, 100, 50, {}});
        }
        // This comes before the address, so that a graph knows its type when its parameters
        // arrive.
        if (prepare) prepare(*graph);
        graph->setNamedAddress(names.join(';'));
        bind();
        graph->grab();
        return graph;
    }
    // Which parameters a drag by two pixels to the right and three up changes, and by how much.
    QString drag(QWidget& graph, QPoint from) {
        QList<int> before;
        for (int i = 0; memory.has(QString::number(i)); ++i) before << memory.get(QString::number(i));
        // The two ways differ in length, so that a change tells its direction: in "0:2 1:3"
        // parameter 0 follows the way to the right and parameter 1 the way up.
        Hand(graph).drag(from, from + QPoint(2, -3));
        QStringList changes;
        for (int i = 0; i < before.size(); ++i) {
            const QString name = QString::number(i);
            const int change = memory.get(name) - before[i];
            if (change) changes << QString("%1:%2").arg(name).arg(change);
            // The old value comes back, so that the next drag finds the handles in their places.
            memory.set(name, before[i]);
        }
        graph.grab();
        return changes.join(' ');
    }
};

TEST_F(GraphEditorsTest, EachPointOfAnEnvelopeSetsItsParameters) {
    struct Case {
        CEnvelopeEdit::EnvType type;
        int parameters;
        std::vector<std::pair<QPoint, const char*>> points;
    };
    // Some handles move in one direction alone: the amplitude's at x 2 takes just the way up, the
    // one at x 171 just the way to the right. With 5 parameters in place of 6, neither tested
    // place of the drum envelope can be dragged.
    const Case cases[] = {
        {CEnvelopeEdit::pitch,
         10,
         {{{27, 39}, "0:2 1:3"},
          {{52, 39}, "2:2 3:3"},
          {{102, 39}, "6:2 7:3"},
          {{172, 39}, "8:2 9:3"},
          {{200, 39}, ""}}},
        {CEnvelopeEdit::amplitude,
         10,
         {{{2, 39}, "0:3"}, {{33, 39}, "1:2 2:3"}, {{95, 39}, "5:2 6:3"}, {{171, 76}, "8:2"}}},
        {CEnvelopeEdit::drumAmplitude, 6, {{{33, 2}, "1:2"}, {{64, 39}, "3:2 4:3"}, {{95, 76}, "5:2"}}},
        {CEnvelopeEdit::drumAmplitude, 5, {{{33, 2}, ""}, {{64, 39}, ""}}},
    };
    for (const auto& [type, parameters, points] : cases) {
        const auto graph =
            make<CEnvelopeEdit>(parameters, [&](CEnvelopeEdit& graph) { graph.setEnvelopeType(type); });
        for (const auto& [at, changes] : points)
            EXPECT_EQ(drag(*graph, at), changes) << type << " at " << at.x();
    }
}

TEST_F(GraphEditorsTest, TheHalfDamperSwitchChoosesTheAmplitudeEnvelope) {
    const auto envelope = make<CEnvelopeEdit>(
        10, [](CEnvelopeEdit& graph) { graph.setEnvelopeType(CEnvelopeEdit::amplitude); });
    // Parameter 9 stands at 50, which counts as on, so asking for amplitude gives the type with a
    // sixth point. At 0 that point goes without another call.
    EXPECT_EQ(envelope->envelopeType(), CEnvelopeEdit::amplitudeHalfDamper);
    EXPECT_EQ(envelope->NumPoints(), 6);
    memory.set("9", 0);
    EXPECT_EQ(envelope->NumPoints(), 5);
    memory.set("9", 1);
    envelope->setEnvelopeType(CEnvelopeEdit::amplitude);
    EXPECT_EQ(envelope->NumPoints(), 6);
}

TEST_F(GraphEditorsTest, TheHandlesOfAFilterGoWithItsType) {
    struct Case {
        int type;
        const char *cutoff, *distance;
    };
    // The upper handle sets parameter 0 by height and parameter 1 sideways. The lower one sets
    // parameter 2 and is there for two of these types.
    const Case cases[] = {{FilterResponse::Lpf24D, "0:3 1:2", ""},
                          {FilterResponse::Lpf6, "", ""},
                          {FilterResponse::DualBEF, "0:3 1:2", "2:2"},
                          {FilterResponse::Lpf12_Bpf6, "0:3 1:2", "2:2"},
                          {FilterResponse::Thru, "", ""}};
    const auto filter = make<CFilterEdit>(3);
    for (const auto& [type, cutoff, distance] : cases) {
        filter->setType(type);
        filter->grab();
        EXPECT_EQ(drag(*filter, {60, 26}), cutoff) << type;
        EXPECT_EQ(drag(*filter, {60, 76}), distance) << type;
    }
    filter->setType(FilterResponse::Lpf6);
    filter->grab();
    EXPECT_EQ(drag(*filter, {60, 40}), "1:2") << "it has no resonance";
}

TEST_F(GraphEditorsTest, ABreakPointComesToTheMouseAndStopsAtItsNeighbours) {
    const auto graph = make<CScaleGraph>(4);
    memory.set("0", 20);
    memory.set("2", 21);
    graph->setCrossCursorPixmap(strip(16, {9, 9}));
    graph->setCrossCursorPixmapCount(16);
    graph->grab();
    // The colour of a picture in the strip tells its number, so red less 1 is the picture that the
    // cursor shows. toImageNo() makes the same number out of four directions.
    const auto openWays = [&] { return graph->cursor().pixmap().toImage().pixelColor(4, 4).red() - 1; };
    Hand hand(*graph);
    hand.press({61, 39});
    EXPECT_EQ(openWays(), toImageNo(true, true, false, true)) << "the next one is on the next key";
    hand.move({148, 29});
    EXPECT_EQ(memory.get("0"), 50);
    // The mouse went up from 39 to 29, which makes 50 + 10.
    EXPECT_EQ(memory.get("1"), 60);
    EXPECT_EQ(openWays(), toImageNo(true, true, true, true));
    hand.release({148, 29});
    graph->grab();
    // The drag ends far beyond the left edge. Parameter 0 stops at 0, and parameter 1 stays, as
    // the height does not change.
    hand.drag({148, 31}, {-50, 31}); // with what remains of the way up
    EXPECT_EQ(memory.get("0"), 0);
    EXPECT_EQ(memory.get("1"), 60);
}

TEST_F(GraphEditorsTest, AnEndlessHoldTakesTheFadeOutFromAnLfo) {
    const auto lfo = make<CCommonLFO>(4);
    // A quarter of the width is 74 pixels, and a value of 50 takes half of it, 37. This puts the
    // hold handle at 2 + 111 = 113 and the fade-out handle at 2 + 148 = 150.
    const int step = (302 - 6) / 4 / 2; // a handle's way at 50
    const QPoint hold(2 + 3 * step, 20), fadeOut(2 + 4 * step, 40);
    EXPECT_EQ(drag(*lfo, fadeOut), "3:2");
    Hand hand(*lfo);
    hand.press(hold);
    // 50 + 50 reaches 100, where the hold has no end and the fade-out loses its point. At 90 the
    // point is back within the same drag, and 70 pixels stop at 100 again.
    hand.move(hold + QPoint(50, 0));
    EXPECT_EQ(lfo->NumPoints(), 3);
    hand.move(hold + QPoint(40, 0));
    EXPECT_EQ(lfo->NumPoints(), 4);
    hand.move(hold + QPoint(70, 0));
    hand.release(hold + QPoint(70, 0));
    EXPECT_EQ(lfo->NumPoints(), 3);

    memory.set("3", 7);
    // The fade-out has no point at this moment, and its parameter still has to be reset.
    lfo->reset2defaults();
    EXPECT_EQ(lfo->NumPoints(), 4);
    EXPECT_EQ(memory.get("3"), 50);

    memory.add("2", 1, 2, {0, 100, 100, {}}); // by default it holds for ever
    lfo->getValues();
    lfo->reset2defaults();
    EXPECT_EQ(lfo->NumPoints(), 3);
}

TEST_F(GraphEditorsTest, APointThatGoesInTheMiddleOfADragIsNotDraggedWhenItComesBack) {
    const auto lfo = make<CCommonLFO>(4);
    const QPoint fadeOut(2 + 4 * ((302 - 6) / 4 / 2), 40);
    Hand hand(*lfo);
    hand.press(fadeOut);
    // The point goes while the mouse holds it, so the release no longer finds it. The drag has to
    // end all the same, or the later move would change parameter 3.
    memory.set("2", 100);
    hand.release(fadeOut);
    memory.set("2", 50);
    hand.move(fadeOut + QPoint(20, 0));
    EXPECT_EQ(memory.get("3"), 50);
}

TEST_F(GraphEditorsTest, AnLfoShowsTheWaveThatItsControlsChoose) {
    const auto lfo = make<CCommonLFO>(4);
    // The first two stretches take no room and the hold has no end, so the wave begins at the left
    // edge and fills the graph.
    for (const auto& [name, value] : {std::pair{"0", 0}, std::pair{"1", 0}, std::pair{"2", 100}})
        memory.set(name, value);
    // Whether the wave is high, in the middle or low, every 16 pixels.
    const auto shown = [&] {
        const QImage face = lfo->grab().toImage();
        std::string levels;
        // The columns are 10, 26, 42 and 58. In a cycle of 32 pixels they lie half a cycle apart,
        // hence "+-+-".
        for (int x = 10; x < 70; x += 16) {
            const auto hasWave = [&](int y) { return face.pixelColor(x, y) == QColor(204, 102, 0); };
            levels += hasWave(20) ? '+' : hasWave(40) ? '0' : hasWave(60) ? '-' : '.';
        }
        return levels;
    };
    EXPECT_EQ(shown(), "....");
    lfo->changeInterval(16); // 32 pixels for a cycle
    lfo->changeWave(6);
    EXPECT_EQ(shown(), "+-+-");
    lfo->changePhase(3);
    EXPECT_EQ(shown(), "-+-+");
    lfo->changePlaymode(1);
    // The wave now runs through a single cycle and then keeps its last level.
    EXPECT_EQ(shown(), "-+++");
    lfo->changePlaymode(0);
    lfo->changePhase(0);

    lfo->changeTempoSpeed(4);
    lfo->changeTempoSpeed(25);
    EXPECT_EQ(shown(), "+-+-");
    lfo->changeTempoSpeed(5); // 16 pixels
    lfo->changePhase(1);
    lfo->setTempoSyncState(true);
    // The interval must not count while the tempo rules. In cycles of 16 pixels the four columns
    // meet the same place of the wave and give equal signs; 32 pixels would make them alternate.
    lfo->changeInterval(16);
    EXPECT_EQ(shown(), "----");
    lfo->setTempoSyncState(false);
    lfo->changeInterval(0);
    EXPECT_EQ(shown(), "....");

    lfo->changeInterval(16);
    lfo->changePhase(0);
    lfo->changeWave(12);
    lfo->userStep(1);
    lfo->userValues({127, 63, 0});
    // Three steps share the 42.7 pixels, 14.2 for each. Counted from the left edge at 2, the
    // columns lie 8, 24, 40 and 56 pixels in, which is in steps 0, 1 and 2 and again in step 0 of
    // the next cycle.
    lfo->changeInterval(11); // 42.7 pixels
    EXPECT_EQ(shown(), "+0-+");
    memory.set("0", 50);
    // A delay of 50 covers 37 pixels, up to about 39. It hides the wave without shifting it, so
    // the last two signs are the same as before.
    EXPECT_EQ(shown(), "..-+") << "after the delay";
}

using ReverbGraphTest = ControlTest;

TEST_F(ReverbGraphTest, DrawsAConnectedLineOfDots) {
    CReverbGraph graph(&window);
    graph.resize(272, 40);
    const auto lit = [&](int column) {
        QList<QRect> dots;
        for (int level = 0; level < 9; ++level) dots << QRect(28 + 4 * column, 36 - 4 * level, 1, 1);
        return marked(graph, dots);
    };
    // Column 0 spans levels 2 to 4, column 1 goes on with 5 to 7 and column 2 with 8, so the line
    // has no gaps.
    EXPECT_EQ(lit(0), "..###....");
    EXPECT_EQ(lit(1), ".....###.");
    EXPECT_EQ(lit(2), "........#");
    EXPECT_EQ(lit(59), "#........");
    graph.setParameter(2, 127);
    EXPECT_EQ(lit(0), "#........");
    // The graph still has to draw after slots such as -1 and 16.
    for (const int slot : {1, 3, 4, 6, 7, -1, 16}) graph.setParameter(slot, 5);
    graph.setRoom(CReverbGraph::room);
    EXPECT_EQ(lit(0), "........#");
}

} // namespace
