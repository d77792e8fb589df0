/*
 * Drags the handles of three kinds of equaliser curve and checks the frequency, gain and Q
 * parameters behind them. A test makes its own curve and hands it to setUp() with the addresses in
 * the order that this kind takes; setUp() adds the parameters and binds the window. After that,
 * handle() turns a frequency and a gain into the point to press.
 */
#include "widgets/c2bandeqcurve.h"
#include "widgets/c3bandeqcurve.h"
#include "widgets/cmastereqcurve.h"
#include "widgets/tests/controltest.h"

#include <QSignalSpy>

namespace {

class EqTest : public ControlTest {
protected:
    // Frequencies from 0 to 254 and gains from 40 to 88, in a graph in which each has a pixel of its own.
    template <class Curve>
    void setUp(Curve& curve, int bands, const QString& addresses) {
        for (int i = 0; i < bands; ++i) {
            memory.add(QString("f%1").arg(i), 1, 10 + i, {4, 250, 50 * (i + 1), {}});
            memory.add(QString("g%1").arg(i), 1, 20 + i, {40, 88, 64, {}});
            memory.add(QString("s%1").arg(i), 1, 30 + i, {0, 1, 0, {}});
        }
        memory.add("q", 1, 40, {0, 31, 10, {}});
        curve.resize(300, 100);
        // Column 10 is frequency 0 and row 50 is gain 64. The graph reaches 40 to either side, but
        // the real gain of 20 stops a drag at 84, short of the parameter's 88.
        curve.setGraphArea({10, 10, 255, 81});
        curve.setBandCount(bands);
        curve.setGainMin(-40);
        curve.setGainMax(40);
        curve.setRealgainMin(-20);
        curve.setRealgainMax(20);
        curve.setHandleImage(strip(2 * bands, {7, 7}));
        curve.setnHandleImages(bands);
        curve.setNamedAddress(addresses);
        bind();
    }
    static QPoint handle(int frequency, int gain = 64) { return {10 + frequency, 50 + 64 - gain}; }
};

TEST_F(EqTest, ADragSetsFrequencyAndGainOfABand) {
    C3BandEqCurve curve(&window);
    setUp(curve, 3, "q;f0;g0;f1;g1;f2;g2");
    Hand hand(curve);
    // The press is two pixels to the right of the handle's middle. The drag has to keep that
    // distance, or the first move would already make the frequency 102.
    hand.press(handle(100) + QPoint(2, 1));
    hand.move(handle(100) + QPoint(2, 1));
    EXPECT_EQ(memory.get("f1"), 100) << "nobody has moved it";
    hand.move(handle(110) + QPoint(2, 1 - 6));
    EXPECT_EQ(memory.get("f1"), 110);
    EXPECT_EQ(memory.get("g1"), 70);
    hand.move(handle(400) - QPoint(0, 60));
    EXPECT_EQ(memory.get("f1"), 250);
    EXPECT_EQ(memory.get("g1"), 84) << "as far as the graph lets it, not the parameter";
    hand.release(handle(400));
    EXPECT_EQ(curve.getCurrentBand(), -1);
    EXPECT_EQ(memory.get("f0"), 50);

    Hand(curve, Qt::ControlModifier).drag(handle(50), handle(60));
    EXPECT_EQ(memory.get("f0"), 50);
}

TEST_F(EqTest, HasHandlesWithoutAPictureOfThem) {
    C3BandEqCurve curve(&window);
    setUp(curve, 3, "q;f0;g0;f1;g1;f2;g2");
    // A null picture has no size, so neither the drawing nor the area that takes the mouse can
    // depend on it.
    curve.setHandleImage({});
    const QColor ring = curve.grab().toImage().pixelColor(handle(100) - QPoint(0, 3));
    EXPECT_GT(ring.green(), ring.red() + 50);
    Hand(curve).drag(handle(100), handle(110));
    EXPECT_EQ(memory.get("f1"), 110);
}

TEST_F(EqTest, ShiftKeepsTheDragToOneOfThemAndAltSetsTheQ) {
    C3BandEqCurve curve(&window);
    setUp(curve, 3, "q;f0;g0;f1;g1;f2;g2");
    // With 3 pixels both ways the gain wins; the next drag, 4 across and 3 down, goes to the
    // frequency.
    Hand(curve, Qt::ShiftModifier).drag(handle(50), handle(50) + QPoint(3, -3));
    EXPECT_EQ(memory.get("f0"), 50);
    EXPECT_EQ(memory.get("g0"), 67);
    Hand(curve, Qt::ShiftModifier).drag(handle(150), handle(150) + QPoint(4, 3));
    EXPECT_EQ(memory.get("f2"), 154);
    EXPECT_EQ(memory.get("g2"), 64);
    // Two pixels make one step of Q, so 6 upwards take it from 10 to 13.
    Hand(curve, Qt::AltModifier).drag(handle(100), handle(100) - QPoint(0, 6));
    EXPECT_EQ(memory.get("q"), 13);
    Hand(curve, Qt::AltModifier).drag(handle(154), handle(154) - QPoint(0, 6));
    EXPECT_EQ(memory.get("q"), 13) << "a shelf has none";
}

TEST_F(EqTest, StandsForTheParametersOfTheBandUnderTheMouse) {
    C3BandEqCurve curve(&window);
    setUp(curve, 3, "q;f0;g0;f1;g1;f2;g2");
    QSignalSpy marks(&curve, &CEqCurve::mouseOnHandle);
    const struct {
        QPoint mouse;
        int band;
        qsizetype addresses;
    } cases[] = {{handle(50), 0, 2}, {handle(100), 1, 3}, {handle(10), -1, 0}};
    for (const auto& [mouse, band, addresses] : cases) {
        Hand(curve).move(mouse);
        EXPECT_EQ(curve.getAddressList().size(), addresses);
        // Grabbing paints the curve, and the signal is expected by then.
        curve.grab();
        EXPECT_EQ(marks.last().first(), band);
    }
    curve.setSpotlight(2);
    marks.clear();
    curve.grab();
    EXPECT_EQ(marks.size(), 0);

    memory.set("f0", 60);
    memory.set("f1", 120);
    // With the mouse on band 0 the reset leaves f1 at 120, while copying still writes all seven
    // parameters in the order of their addresses.
    Hand(curve).move(handle(60));
    curve.reset2defaults();
    EXPECT_EQ(memory.get("f0"), 50);
    EXPECT_EQ(memory.get("f1"), 120);
    QByteArray bytes;
    QDataStream out(&bytes, QIODevice::WriteOnly);
    curve.copyParameters(out);
    QDataStream in(bytes);
    for (const int value : {10, 50, 64, 120, 64, 150, 64}) EXPECT_EQ(TParamInfoReader(in).info.value, value);
}

TEST_F(EqTest, TheTypeOfATwoBandEqualiserDecidesWhatTheMouseCanDo) {
    C2BandEqCurve curve(&window);
    setUp(curve, 2, "q;f0;g0;f1;g1");
    curve.setCustomMinMax(true, 45, 60);
    const struct {
        int type;
        bool first, second, q;
    } cases[] = {
        {0, true, true, false}, {1, true, false, true}, {2, false, false, false}, {5, false, false, false}};
    for (const auto& [type, first, second, q] : cases) {
        // The drags begin at 50 and 100, so what the case before has moved is put back first. The
        // custom limits stop the first band at 60, while the second reaches 200.
        curve.setTypeParameter(type);
        for (const char* name : {"f0", "f1"}) memory.set(name, name[1] == '0' ? 50 : 100);
        memory.set("q", 10);
        Hand(curve, Qt::AltModifier).drag(handle(50), handle(50) - QPoint(0, 2));
        EXPECT_EQ(memory.get("q"), q ? 11 : 10);
        Hand(curve).drag(handle(50), handle(200));
        EXPECT_EQ(memory.get("f0"), first ? 60 : 50);
        Hand(curve).drag(handle(100), handle(200));
        EXPECT_EQ(memory.get("f1"), second ? 200 : 100);
    }
}

TEST_F(EqTest, AnOuterBandOfTheMasterEqualiserHasAQUnlessItIsAShelf) {
    CMasterEqCurve curve(&window);
    // A band takes four addresses: gain, frequency, Q and shape. The middle band leaves its shape
    // empty, and one Q serves all three.
    setUp(curve, 3, "g0;f0;q;s0;g1;f1;q;;g2;f2;q;s2");
    for (const int shape : {0, 1}) {
        memory.set("s0", shape);
        Hand(curve).move(handle(50));
        EXPECT_EQ(curve.getAddressList().size(), 2 + shape);
    }
}

TEST_F(EqTest, AQHasAWidth) {
    // The width does not grow evenly: from Q 1 to 6 it gains 16, from 6 to 7 just 1, and 115 and
    // 120 share 42. The three-band curve has a scale of its own, on which 0 already gives 17.
    const std::pair<int, int> master[] = {{1, 0},   {6, 16},  {7, 17},   {12, 22}, {13, 23},
                                          {14, 23}, {21, 27}, {115, 42}, {120, 42}};
    for (const auto& [q, width] : master) EXPECT_EQ(CMasterEqCurve::widthOf(q), width) << q;
    const std::pair<int, int> three[] = {{0, 17}, {2, 18}, {16, 29}, {31, 40}};
    for (const auto& [q, width] : three) EXPECT_EQ(C3BandEqCurve::widthOf(q), width) << q;
}

} // namespace
