/*
 * Draws over a bank of sixteen sliders with a simulated mouse and checks the values that reach the
 * memory, the signal that carries the whole list, and the pictures. The fixture names its
 * parameters "0" to "15", which are also their parameter numbers, sets them to 100 and binds the
 * bank to all of them. at() needs the same layout as the setters in SetUp, so the two must change
 * together.
 */
#include "widgets/cpluralsliders.h"
#include "widgets/tests/controltest.h"

#include <QSignalSpy>

#include <set>

namespace {

class StepsTest : public ControlTest {
protected:
    void SetUp() override {
        QStringList names;
        for (int i = 0; i < 16; ++i) {
            names << QString::number(i);
            memory.add(names.last(), 1, static_cast<std::int16_t>(i), {0, 127, 100, {}});
        }
        bank.resize(465, 133);
        // The first slider starts at 9 and is 11 wide, so its middle is at 14. With a gap of 18
        // the next one follows 29 pixels further on.
        bank.setStartSliderPoint({9, 0});
        bank.setSliderRect({0, 0, 11, 133});
        bank.setSliderInterval(18);
        bank.setSliderRange({0, 4, 11, 127});
        bank.setKnobSlider({0, 0, 11, 7});
        bank.setFlipValues(true);
        bank.setNamedAddress(names.join(';'));
        bind();
    }
    // The middle of a thumb.
    static QPoint at(int slider, int value) { return {14 + 29 * slider, 3 + 127 - value}; }
    QList<int> values(int count = 16) {
        QList<int> all;
        for (int i = 0; i < count; ++i) all << memory.get(QString::number(i));
        return all;
    }

    CPluralSliders bank{&window};
    Hand hand{bank};
};

TEST_F(StepsTest, ADragDrawsACurveAcrossTheSliders) {
    QSignalSpy told(&bank, &CPluralSliders::sliderValueChanged);
    hand.press(at(1, 20));
    hand.move(at(1, 30));
    // The mouse jumps from slider 1 at 30 to slider 5 at 70. The sliders between lie on the
    // straight line: 40, 50, 60.
    hand.move(at(5, 70)); // over three of them at once
    hand.release(at(5, 70));
    hand.move(at(7, 0));
    EXPECT_EQ(values(8), QList<int>({100, 30, 40, 50, 60, 70, 100, 100}));
    EXPECT_EQ(told.last().first().value<QList<int>>(), values());

    // These presses are at the far left and right, beyond the outer sliders, and 50 pixels below
    // or above the range. They count for the nearest slider and its nearest limit.
    hand.drag(at(0, 0) - QPoint(14, -50), at(0, 0) - QPoint(14, -50));
    hand.drag(at(15, 127) + QPoint(14, -50), at(15, 127) + QPoint(14, -50));
    EXPECT_EQ(values().first(), 0);
    EXPECT_EQ(values().last(), 127);
}

TEST_F(StepsTest, ShiftDrawsALineWhenTheMouseIsReleased) {
    Hand line(bank, Qt::ShiftModifier);
    line.press(at(4, 40));
    // Nothing is written during the drag, and the height of 90 is forgotten. The line goes from
    // the press to the release: 40 at slider 4 to 80 at slider 0, 10 more for each.
    line.move(at(0, 90));
    EXPECT_EQ(values(5), QList<int>(5, 100));
    line.release(at(0, 80));
    EXPECT_EQ(values(6), QList<int>({80, 70, 60, 50, 40, 100}));

    // This drag ends on the slider where it began, so there is no line to draw and slider 1 keeps
    // its 70.
    line.drag(at(1, 0), at(1, 0) + QPoint(5, 0));
    line.press(at(1, 0));
    // Letting go of Shift before the button gives up the line.
    line.key(Qt::Key_Shift); // released again
    line.release(at(4, 0));
    EXPECT_EQ(values(6), QList<int>({80, 70, 60, 50, 40, 100}));
}

TEST_F(StepsTest, WheelAndKeysSetTheSliderThatTheMouseHasSet) {
    // No slider has been set by the mouse yet, so the key has nothing to act on.
    hand.key(Qt::Key_Up);
    EXPECT_EQ(values(), QList<int>(16, 100));
    hand.click(at(2, 50));
    // Passing over slider 9 without a button does not choose it. The keys still go to slider 2: 50
    // + 1 + 1 + 10 - 1 = 61.
    hand.move(at(9, 50));
    for (const int key : {Qt::Key_Up, Qt::Key_Right, Qt::Key_PageUp, Qt::Key_Left}) hand.key(key);
    EXPECT_EQ(values(3).last(), 61);
    // The wheel moves a single step for each notch here, 100 to 102, and makes slider 3 the one
    // for the keys that follow.
    hand.wheel(240, at(3, 0));
    hand.key(Qt::Key_Down);
    EXPECT_EQ(values(4).last(), 101);
    hand.key(Qt::Key_Home);
    EXPECT_EQ(values(4).last(), 0);
}

TEST_F(StepsTest, APressAndTheWheelActOnNoSliderButTheOneUnderThem) {
    // Sliders 6 and 7 are gone, and the press must not fall to slider 3 as the nearest.
    bank.setSliderCount(4);
    hand.drag(at(6, 10), at(7, 10));
    hand.wheel(120, at(6, 10));
    EXPECT_EQ(values(), QList<int>(16, 100));
    hand.wheel(120, at(3, 10));
    EXPECT_EQ(values(4).last(), 101);
}

TEST_F(StepsTest, AThumbAtTheMinimumIsWhole) {
    bank.setIsDrawAuxiliaryLine(false);
    // Each of the seven rows is one pixel high, so the last line of the bank, y = 132, tells
    // whether the bottom row of the thumb is still visible.
    bank.setSliderImage(strip(7, {11, 1}));
    memory.set("0", 0);
    EXPECT_EQ(rowShown(bank, {14, 132}), 6);
}

TEST_F(StepsTest, TellsTheValuesThatABindingBrings) {
    QSignalSpy told(&bank, &CPluralSliders::sliderValueChanged);
    // The parameter is changed for channel 3 before the bank is bound to it, so the signal has to
    // come from the binding.
    memory.MAPI_setIndParam(1, 5, 3, 15, 0, IMemAPI::postChange); // that of channel 3
    memory.MAPI_assignServer(&window, 3);
    ASSERT_FALSE(told.isEmpty());
    EXPECT_EQ(told.last().first().value<QList<int>>().at(5), 15);
}

TEST_F(StepsTest, TemplatesSetAllStepsAtOnce) {
    struct Case {
        void (CPluralSliders::*slot)();
        int steps; // as a choice
        QList<int> values;
    };
    // The choice is not the number of steps: 1 gives 3 steps, 4 gives 8, 5 gives 12. A saw spreads
    // 0 to 127 evenly over them and rounds, so step 1 of 12 is 127 / 11, or 12. Sliders after the
    // last step keep its value.
    const Case cases[] = {
        {&CPluralSliders::sliderAll63, 0, QList<int>(16, 127)},
        {&CPluralSliders::sliderDefault, 0, QList<int>(16, 64)},
        {&CPluralSliders::sliderAllMinus64, 0, QList<int>(16, 0)},
        {&CPluralSliders::sliderSawup, 1, QList<int>({0, 64}) + QList<int>(14, 127)},
        {&CPluralSliders::sliderSawup,
         5,
         {0, 12, 23, 35, 46, 58, 69, 81, 92, 104, 115, 127, 127, 127, 127, 127}},
        {&CPluralSliders::sliderSawdown, 4, QList<int>({127, 109, 91, 73, 54, 36, 18}) + QList<int>(9, 0)},
        {&CPluralSliders::sliderEvenstep,
         6,
         {127, 0, 127, 0, 127, 0, 127, 0, 127, 0, 127, 0, 127, 0, 127, 0}},
        {&CPluralSliders::sliderOddstep, 6, {0, 127, 0, 127, 0, 127, 0, 127, 0, 127, 0, 127, 0, 127, 0, 127}},
    };
    for (const auto& [slot, steps, expected] : cases) {
        bank.sliderStepChange(steps);
        (bank.*slot)();
        EXPECT_EQ(values(), expected) << &expected - &cases[0].values;
    }
    // The templates above ran before undo was enabled and must have left no step.
    EXPECT_EQ(memory.undoSteps, 0);
    bank.setUndoEnable(true);
    bank.sliderRandom();
    EXPECT_EQ(memory.undoSteps, 1);
    const QList<int> random = values();
    // Random values can repeat, so more than three different ones among sixteen is all that is
    // asked.
    EXPECT_GT(std::set<int>(random.begin(), random.end()).size(), 3);
}

TEST_F(StepsTest, FollowsItsParametersAndCopiesThem) {
    QSignalSpy told(&bank, &CPluralSliders::sliderValueChanged);
    memory.set("3", 7);
    EXPECT_EQ(told.last().first().value<QList<int>>().at(3), 7);
    told.clear();
    // Two requests in a row are answered later, from the event loop, with a single signal.
    bank.valueChange(true);
    bank.valueChange(true);
    EXPECT_TRUE(told.isEmpty());
    EXPECT_TRUE(told.wait());
    EXPECT_EQ(told.size(), 1);

    QByteArray bytes;
    QDataStream out(&bytes, QIODevice::WriteOnly);
    bank.copyParameters(out);
    QDataStream in(bytes);
    for (const int value : values()) EXPECT_EQ(TParamInfoReader(in).info.value, value);
}

} // namespace
