/*
 * Drives faders and two-handled sliders with a simulated mouse, wheel and keys, and checks what
 * arrives in the memory and on the screen. The fixtures register parameters, lay out the control
 * with one pixel for each value and then bind it; at() turns a value into the point to press.
 * Tests that depend on what a press does set memory.sliderMode first, and a new address takes
 * another bind(). Pictures are recognised by the row of the strip that shows.
 */
#include "widgets/cfader.h"
#include "widgets/cfloatingvalue.h"
#include "widgets/ctwinslider.h"
#include "widgets/tests/controltest.h"

#include <QSignalSpy>
#include <QTest>

namespace {

class FaderTest : public ControlTest {
protected:
    void SetUp() override {
        memory.add("level", 1, 1, {0, 127, 64, {}});
        // 1024 values share 127 pixels, about eight to each, so a value cannot be recovered from
        // its pixel.
        memory.add("fine", 1, 2, {0, 1023, 517, {}});
        fader.setGeometry(10, 20, 17, 146);
        fader.setThumbImage(strip(2, {11, 7}));
        fader.setnSubImages(2);
        fader.setEntireSliderSize({3, 3, 11, 140});
        fader.setSlideRange({3, 6, 11, 134}); // the thumb can go 127 pixels
        // Large values are at the top, so at() subtracts: 6 for the slide, 3 for half a thumb,
        // then 127 - value. The value 100 is at y = 36.
        fader.setFlipValues(true);
        fader.setNamedAddress("level");
        bind();
    }
    int level() { return memory.get("level"); }

    // The middle of the thumb at a value.
    static QPoint at(int value) { return {8, 6 + 3 + 127 - value}; }

    CFader fader{&window};
    Hand hand{fader};
};

TEST_F(FaderTest, APressBesideTheThumbDoesWhatTheUserChose) {
    struct Case {
        CSlider::SliderMode mode;
        int afterPress, afterMove;
    };
    // The thumb is at 64 and the press at 100. Jump brings the thumb to the mouse, touch ignores
    // the press and the drag after it, and relative adds only the distance moved: 64 + 10 = 74.
    for (const auto& [mode, afterPress, afterMove] :
         {Case{CSlider::jump, 100, 110}, Case{CSlider::touch, 64, 64}, Case{CSlider::relative, 64, 74}}) {
        memory.sliderMode = mode;
        memory.set("level", 64);
        hand.press(at(100));
        EXPECT_EQ(level(), afterPress) << mode;
        hand.move(at(110));
        EXPECT_EQ(level(), afterMove) << mode;
        hand.release(at(110));
        if (mode == CSlider::relative) {
            EXPECT_EQ(QCursor::pos(), fader.mapToGlobal(at(100))) << "back where it was pressed";
        }
        // The button is up, so this move must not count in any mode.
        hand.move(at(20));
        EXPECT_EQ(level(), afterMove) << mode;
    }
}

TEST_F(FaderTest, TheThumbFollowsADragAndWaitsBeyondItsEnds) {
    memory.sliderMode = CSlider::touch;
    // Two pixels below the middle is still on the thumb, which reaches three. The drag keeps this
    // offset, so the next move has it too, while its 30 pixels sideways do not matter.
    hand.press(at(64) + QPoint(0, 2));
    hand.move(at(90) + QPoint(30, 2));
    EXPECT_EQ(level(), 90);
    hand.move(at(150));
    EXPECT_EQ(level(), 127);
    // Without the offset of the press this amounts to 132, still beyond the end. The thumb does
    // not turn back until the mouse is where it would hold it again.
    hand.move(at(130));
    EXPECT_EQ(level(), 127);
    hand.move(at(120) + QPoint(0, 2));
    EXPECT_EQ(level(), 120);
}

TEST_F(FaderTest, ShiftMovesAQuarterAsFar) {
    Hand fine(fader, Qt::ShiftModifier);
    fine.press(at(100)); // jumps only without Shift
    // 40 pixels count as 10, added to the 64 that the press left alone.
    fine.move(at(100 + 40));
    EXPECT_EQ(level(), 74);
    // From 64 to 127 it is 63 steps, or 4 * 63 pixels. Moves beyond that hold the value at 127,
    // and at 4 * 60 pixels it is 64 + 60 = 124, because the distance still counts from the press.
    fine.move(at(100 + 4 * 63 + 20));
    fine.move(at(100 + 4 * 63 + 1));
    EXPECT_EQ(level(), 127);
    fine.move(at(100 + 4 * 60));
    EXPECT_EQ(level(), 124);
    fine.release(at(0));
    EXPECT_EQ(level(), 124);
}

TEST_F(FaderTest, APressOnTheThumbAloneChangesNothing) {
    fader.setNamedAddress("fine");
    bind();
    const QPoint thumb(8, 6 + 3 + fader.positionFromValue(517));
    // Makes sure that the test can fail: if the pixel gave back 517, a press that wrote the value
    // of its pixel would go unnoticed.
    ASSERT_NE(fader.valueFromPosition(fader.positionFromValue(517)), 517);
    hand.drag(thumb, thumb + QPoint(5, 0));
    EXPECT_EQ(memory.get("fine"), 517);
}

TEST_F(FaderTest, WalksToTheMouse) {
    memory.sliderMode = CSlider::ramp;
    hand.press(at(80));
    // The first step comes with the press itself. The others need the event loop, and by then the
    // goal has moved from 80 to 67.
    EXPECT_EQ(level(), 65);
    hand.move(at(67));
    EXPECT_TRUE(QTest::qWaitFor([&] { return level() == 67; }));
}

TEST_F(FaderTest, TakesWheelAndKeys) {
    hand.wheel(120);
    EXPECT_EQ(level(), 74);
    // A notch is 120 and counts 10 here, so two of them backwards lead from 74 to 54. The keys
    // then make 54 + 1 + 1 + 10 - 1 = 65.
    hand.wheel(-240);
    EXPECT_EQ(level(), 54);
    for (const int key : {Qt::Key_Up, Qt::Key_Right, Qt::Key_PageUp, Qt::Key_Down}) hand.key(key);
    EXPECT_EQ(level(), 65);
    hand.key(Qt::Key_End);
    EXPECT_EQ(level(), 127);
}

TEST_F(FaderTest, TheWheelCanGoStepByStepWhileKeysTurnPages) {
    fader.setStepsSingly(true);
    hand.wheel(120);
    EXPECT_EQ(level(), 65);
    hand.key(Qt::Key_PageUp);
    EXPECT_EQ(level(), 75);
    hand.key(Qt::Key_PageDown);
    hand.wheel(-240);
    EXPECT_EQ(level(), 63);
}

TEST_F(FaderTest, TellsWhereItsThumbIsBeforeItsValue) {
    QStringList told;
    // Both signals write to one list, so that the comparison covers their order as well. Positions
    // count from the top: 127 - 100 = 27.
    QObject::connect(&fader, &CSlider::changePos, [&](int position) { told << QString::number(position); });
    QObject::connect(&fader, &CFader::valueChanged, [&](int value) { told << QString("=%1").arg(value); });
    memory.set("level", 100);
    EXPECT_EQ(told, QStringList({"27", "=100"}));
}

TEST_F(FaderTest, TheMiddlePixelCanBeTheMiddleValue) {
    memory.add("pan", 1, 3, {-64, 63, 0, {}});
    // 83 - 7 leaves 76 pixels of travel, with 38 in the middle. Half of 127 is 63.5, which falls
    // to 63 for level and to -1 for pan unless the centre is asked for.
    fader.setSlideRange({3, 6, 11, 83});
    for (const auto& [name, middle] : {std::pair{"level", 64}, std::pair{"pan", 0}}) {
        fader.setNamedAddress(name);
        bind();
        fader.setStopCenterAbsolutely(false);
        EXPECT_EQ(fader.valueFromPosition(38), middle - 1);
        fader.setStopCenterAbsolutely(true);
        EXPECT_EQ(fader.valueFromPosition(38), middle);
    }
}

TEST_F(FaderTest, MovesAsFarAsTheMemoryMeasuresIt) {
    memory.measuresFaders = true;
    memory.sliderMode = CSlider::touch;
    // The value 40 now has its thumb at pixel 20, or the press would miss it in touch mode. Ten
    // pixels are then worth 20.
    memory.set("level", 40);
    hand.drag(at(20), at(30));
    EXPECT_EQ(level(), 60);
}

TEST_F(FaderTest, WithoutItsOwnLookItPagesAndHasTickMarks) {
    CSlider slider(Qt::Horizontal, &window);
    slider.setPageStep(10);
    slider.resize(200, 30);
    const QImage plain = slider.grab().toImage();
    slider.setTickInterval(10);
    slider.setTickmarks(CSlider::Below);
    EXPECT_NE(slider.grab().toImage(), plain);

    // The slider itself remembers that the button is down, so press and release can come from
    // different temporary hands.
    Hand(slider).press({150, 15});
    EXPECT_EQ(slider.value(), 10);
    EXPECT_TRUE(QTest::qWaitFor([&] { return slider.value() >= 30; })) << "while the button is held";
    Hand(slider).release({150, 15});
    Hand(slider).click({0, 15});
    EXPECT_EQ(slider.value() % 10, 0);
    EXPECT_LT(slider.value(), 99);
}

TEST_F(FaderTest, ShowsItsThumbOrOneFrameForEachPosition) {
    EXPECT_EQ(rowShown(fader, at(64)), 0);
    // Six pixels above the middle is beyond the thumb, where no row of the strip shows.
    EXPECT_EQ(rowShown(fader, at(70)), -1);
    fader.setEnabled(false);
    EXPECT_EQ(rowShown(fader, at(64)), 1);
    fader.setEnabled(true);

    fader.setOrientation(Qt::Horizontal);
    fader.setFlipValues(false);
    fader.setEntireSliderSize({1, 3, 10, 9});
    fader.setStripPixmap(strip(128, {10, 9}));
    for (const int value : {0, 1, 64, 127}) {
        memory.set("level", value);
        EXPECT_EQ(rowShown(fader), value);
    }
    // With equal ends there is no range to divide by, and the first frame is expected.
    memory.add("fixed", 1, 4, {3, 3, 3, {}});
    fader.setNamedAddress("fixed");
    bind();
    EXPECT_EQ(rowShown(fader), 0);
}

// Where the plate of a floating value begins, -1 while there is none.
int plateStart(CFloatingValue& value) {
    if (value.isHidden()) return -1;
    // Looks along one row for the first dark pixel, so what lies beside the plate must be lighter
    // than 40. If nothing is dark, the result is the whole width.
    const QImage face = value.grab().toImage();
    int x = 0;
    while (x < face.width() && face.pixelColor(x, 5).lightness() > 40) ++x;
    return x;
}

TEST_F(FaderTest, ItsValueFloatsAlongWithTheThumbUntilAMomentAfterADrag) {
    memory.sliderMode = CSlider::touch;
    CFloatingValue value(&window);
    value.setGeometry(40, 0, 89, 11);
    // The plate can travel 89 - 27 = 62 pixels, so the value 64 puts it at 64 * 62 / 127, about
    // 31.
    value.setValueWidth(27);
    value.setForegroundColor(Qt::white);
    value.setNamedAddress("level");
    value.follow(fader);
    bind();
    QEnterEvent enter(at(64), at(64), at(64));
    QEvent leave(QEvent::Leave);
    EXPECT_EQ(plateStart(value), -1);

    QApplication::sendEvent(&fader, &enter);
    const struct { int level, start; } places[] = {{0, 0}, {64, 31}, {127, 62}};
    for (const auto& [level, start] : places) {
        memory.set("level", level);
        EXPECT_EQ(plateStart(value), start);
    }
    // No drag has taken place yet, so the value goes at once.
    QApplication::sendEvent(&fader, &leave);
    EXPECT_EQ(plateStart(value), -1);

    // The level is 127 from the loop above, so this press meets the thumb.
    hand.press(at(127));
    hand.move(at(0));
    EXPECT_EQ(plateStart(value), 0);
    hand.release(at(0));
    QApplication::sendEvent(&fader, &leave);
    EXPECT_EQ(plateStart(value), 0) << "one may still read it";
    EXPECT_TRUE(QTest::qWaitFor([&] { return value.isHidden(); }, 2000));
}

class RangeTest : public ControlTest {
protected:
    void SetUp() override {
        memory.add("low", 1, 1, {0, 127, 20, {}});
        memory.add("high", 1, 2, {0, 127, 100, {}});
        range.setGeometry(0, 0, 146, 17);
        range.setSliderImage(strip(1, {7, 11}));
        range.setMoveDomain({6, 3, 134, 11}); // a pixel for each value
        range.setEntireSliderSize({3, 3, 140, 11});
        range.setFillColor(Qt::blue);
        range.setFillColorAlpha(255);
        range.setFillRect({0, 0, 0, 7});
        range.setNamedAddress("high");
        range.setLowAddress("low");
        range.setHighAddress("high");
        bind();
        memory.writes = 0;
    }
    QList<int> limits() { return {memory.get("low"), memory.get("high")}; }
    static QPoint at(int value) { return {6 + 3 + value, 8}; }
    std::string filled() {
        // Takes one sample below, two between and one above the ends set at first, so 20 to 100
        // gives ".##.".
        const QImage face = range.grab().toImage();
        std::string parts;
        for (const int value : {5, 35, 80, 122})
            parts += face.pixelColor(at(value).x(), 4) == Qt::blue ? '#' : '.';
        return parts;
    }

    CTwinSlider range{&window};
    Hand hand{range};
};

TEST_F(RangeTest, TheMouseMovesTheHandleThatIsNearer) {
    EXPECT_EQ(filled(), ".##.");
    hand.drag(at(20), at(30));
    EXPECT_EQ(limits(), QList<int>({30, 100}));
    hand.drag(at(120), at(110));
    EXPECT_EQ(limits(), QList<int>({30, 110}));
    // Low passes high without pushing it along. The fill then runs from 118 up and from 110 down,
    // which takes in all four samples.
    hand.drag(at(30), at(118)); // a range around the ends
    EXPECT_EQ(limits(), QList<int>({118, 110}));
    EXPECT_EQ(filled(), "####");
    hand.drag(at(110), at(60));
    EXPECT_EQ(filled(), "##.#");

    hand.drag(at(60), at(118)); // onto the other one: the last one moved stays in the hand
    hand.drag(at(118), at(90));
    EXPECT_EQ(limits(), QList<int>({118, 90}));
    hand.drag({70, 1}, {80, 1});
    EXPECT_EQ(limits(), QList<int>({118, 90})) << "beside the slider";
}

TEST_F(RangeTest, TheWheelKeepsItsHandleUntilTheMouseMoves) {
    // Seven notches of 10 take low from 20 to 90. At 110 high is nearer: the wheel brings it to
    // 110, and the key takes 1 off the same handle.
    for (int i = 0; i < 7; ++i) hand.wheel(120, at(25));
    EXPECT_EQ(limits(), QList<int>({90, 100}));
    hand.move(at(110));
    hand.wheel(120, at(110));
    hand.key(Qt::Key_Left);
    EXPECT_EQ(limits(), QList<int>({90, 109}));
}

TEST_F(RangeTest, CopiesAndResetsBothEnds) {
    memory.set("low", 5);
    memory.set("high", 7);
    QByteArray bytes;
    QDataStream out(&bytes, QIODevice::WriteOnly);
    range.copyParameters(out);
    QDataStream in(bytes);
    // Each reader takes one record as it is built, so low was written first and nothing is left
    // for the third.
    EXPECT_EQ(TParamInfoReader(in).info.value, 5);
    EXPECT_EQ(TParamInfoReader(in).info.value, 7);
    EXPECT_FALSE(TParamInfoReader(in).ok);
    // "high" is both the named address and that of the upper end, but counts once.
    EXPECT_EQ(range.getAddressList().size(), 2);

    range.reset2defaults();
    EXPECT_EQ(limits(), QList<int>({20, 100}));
}

TEST_F(RangeTest, AHandleFollowsTheHiddenMouse) {
    memory.sliderMode = CSlider::relative;
    hand.press(at(50));
    // Low at 20 is nearer to 50 than high at 100. It moves by the ten pixels to 30 and does not
    // jump to the mouse.
    hand.move(at(50) + QPoint(10, 0));
    EXPECT_EQ(range.cursor().shape(), Qt::BlankCursor);
    EXPECT_EQ(limits(), QList<int>({30, 100}));
    hand.release(at(50));
    EXPECT_NE(range.cursor().shape(), Qt::BlankCursor);
    EXPECT_EQ(QCursor::pos(), range.mapToGlobal(at(50)));
}

} // namespace
