/*
 * Tests two controls that choose one of a few named values: a knob with its names beside it, and a
 * cap that slides between two positions. Both fixtures bind the control to one parameter, then
 * compare the frame shown, the name marked and the value after presses and moves. The knob obeys
 * memory.knobMode; the slide must act alike in all modes. memory.writes counts what was written,
 * so tests set it to 0 before the action they measure.
 */
#include "widgets/cdial.h"
#include "widgets/cpixmapslider.h"
#include "widgets/tests/controltest.h"

#include <cmath>
#include <numbers>

namespace {

// A knob with the names of its four values at the right, 30 degrees from one to the next.
class SelectorTest : public ControlTest {
protected:
    void SetUp() override {
        memory.add("type", 1, 1, {0, 3, 1, {}, [](int) { return QString("Hi"); }});
        dial.setGeometry(0, 0, 65, 40);
        dial.setCombinedImage(strip(121, {27, 27}));
        dial.setnSubImages(121);
        dial.setCentre({18, 19});
        // Four values from 45 to 135 degrees lie at 45, 75, 105 and 135.
        dial.setMinimumDegree(45);
        dial.setMaximumDegree(135);
        dial.setNamePlaces(names);
        dial.setNamedAddress("type");
        bind();
        memory.writes = 0;
    }
    int type() { return memory.get("type"); }

    // Around the knob, clockwise from the top.
    static QPoint at(double degree) {
        // The sine gives x and the cosine y, so 0 degrees is the top and angles grow clockwise.
        // The radius of 17 puts the points just outside the image, which reaches 13 pixels from
        // the centre.
        const double angle = degree * std::numbers::pi / 180;
        return {18 + int(std::lround(17 * std::sin(angle))), 19 - int(std::lround(17 * std::cos(angle)))};
    }

    const QList<QRect> names{{40, 0, 25, 10}, {40, 10, 25, 10}, {40, 20, 25, 10}, {40, 30, 25, 10}};
    CDial dial{&window};
    Hand hand{dial};
};

TEST_F(SelectorTest, PointsToItsValueAndMarksItsName) {
    // 121 frames cover the full turn in steps of 3 degrees, with the top at frame 60. Value 0 at
    // 45 degrees is therefore frame 60 + 15 = 75, and each value adds 10.
    const struct {
        int value, frame;
        const char* marks;
    } cases[] = {{0, 75, "#..."}, {1, 85, ".#.."}, {3, 105, "...#"}};
    for (const auto& [value, frame, marks] : cases) {
        memory.set("type", value);
        EXPECT_EQ(rowShown(dial, {18, 19}), frame);
        EXPECT_EQ(marked(dial, names), marks);
    }
    EXPECT_EQ(rowShown(dial, {4, 19}), -1) << "beside the knob";
    dial.setCombinedImage(strip(121, {27, 27}, 2));
    dial.setnImageCategories(2);
    for (const int category : {0, 1}) {
        dial.setCurrentImage(category);
        // The value is still 3, so row 105 shows, as red 106. Green tells the two columns of the
        // strip apart.
        EXPECT_EQ(dial.grab().toImage().pixelColor(18, 19), QColor(106, 100 * category, 0));
    }

    // The same address now has ten values for four names, so none can be marked.
    memory.add("type", 1, 1, {0, 9, 1, {}});
    memory.set("type", 7);
    EXPECT_EQ(marked(dial, names), "....") << "there are more values than names";
}

TEST_F(SelectorTest, TurnsFromValueToValueAsTheUserTurnsKnobs) {
    // The order matters, as these numbers go into memory.knobMode.
    enum { jump, relative, linear };
    const struct {
        int mode;
        QPoint press;
        int pressed;
        QPoint move;
        int moved;
    } cases[] = {
        {jump, at(108), 2, at(70), 1},      {jump, at(20), 0, at(150), 3}, // a little beyond both ends
        {jump, at(270), 1, at(108), 1},                                    // where no value lies
        {relative, at(270), 1, at(305), 2}, {relative, at(270), 1, at(280), 1},
        {linear, {5, 19}, 1, {5, 11}, 2},   {linear, {5, 19}, 1, {5, 26}, 1},
    };
    // Jump takes the nearest value, so 108 degrees means 105 and gives 2. A press at 270 is too
    // far from them all, and the move after it does not count either. Relative adds the turn: 35
    // degrees make a step of 30, while 10 do not. Linear counts pixels: 8 upwards make a step, 7
    // downwards do not.
    for (const auto& [mode, press, pressed, move, moved] : cases) {
        memory.knobMode = mode;
        memory.set("type", 1);
        hand.press(press);
        EXPECT_EQ(type(), pressed) << mode << " at " << press.x();
        hand.move(move);
        EXPECT_EQ(type(), moved) << mode << " at " << press.x();
        hand.release(move);
    }
}

TEST_F(SelectorTest, APressOnANameChoosesItAndBeginsADragFromThere) {
    for (const int mode : {0, 1, 2}) {
        memory.knobMode = mode;
        memory.set("type", 1);
        memory.writes = 0;
        const QPoint name = names[3].center();
        hand.press(name);
        // A pixel of movement must neither change the value nor write it again.
        hand.move(name - QPoint(1, 1));
        EXPECT_EQ(type(), 3) << mode;
        EXPECT_EQ(memory.writes, 1) << mode;
        // From the knob, the middle of this name is at about 114 degrees. In relative mode, going
        // to 90 turns back 24 degrees, most of a step, and 3 becomes 2. In linear mode 8 pixels
        // down do the same.
        hand.move(mode == 2 ? name + QPoint(0, 8) : at(90));
        EXPECT_EQ(type(), 2) << mode;
        hand.release(name);
    }
}

// A cap in a slide, with a name on each side.
class SlideTest : public ControlTest {
protected:
    void SetUp() override {
        memory.add("meter", 1, 1, {0, 1, 0, {}, [](int value) { return QString(value ? "Gr" : "Vu"); }});
        slide.setGeometry(0, 0, 63, 21);
        slide.setOrientation(Qt::Horizontal);
        slide.setCombinedImage(strip(2, {28, 12}));
        slide.setnSubImages(2);
        // The middle of the slide is at x = 16 + 14 = 30 and y = 4 + 6 = 10, which is where the
        // two values meet in the tests below.
        slide.setSlide({16, 4, 28, 12});
        slide.setNamePlaces(names);
        slide.setNamedAddress("meter");
        bind();
    }
    // Sets the value first and the counter second, so that writes holds only what the mouse
    // caused.
    int valueAfter(QPoint press, QPoint release, int before = 0) {
        memory.set("meter", before);
        memory.writes = 0;
        hand.drag(press, release);
        return memory.get("meter");
    }

    const QList<QRect> names{{0, 3, 14, 14}, {46, 3, 17, 14}};
    CPixmapSlider slide{&window};
    Hand hand{slide};
};

TEST_F(SlideTest, ShowsItsCapAndNames) {
    for (const int value : {0, 1}) {
        memory.set("meter", value);
        EXPECT_EQ(rowShown(slide, {20, 10}), value);
        EXPECT_EQ(marked(slide, names), value ? ".#" : "#.");
    }
    // From here on, names is a picture and hides the places of the same name. Texts in other
    // letter case must give the same picture.
    const QImage names = slide.grab().toImage();
    memory.add("meter", 1, 1, {0, 1, 0, {}, [](int value) { return QString(value ? "GR" : "VU"); }});
    slide.updateFace();
    EXPECT_EQ(slide.grab().toImage(), names) << "in capitals";
}

TEST_F(SlideTest, TheValueUnderThePointerCountsWhateverTheUserChose) {
    for (const int mode : {0, 1, 2, 3}) {
        // Both modes are set because the slide must follow neither.
        memory.sliderMode = memory.knobMode = mode;
        EXPECT_EQ(valueAfter({31, 10}, {31, 10}), 1);
        EXPECT_EQ(valueAfter({29, 10}, {29, 10}, 1), 0);
        EXPECT_EQ(valueAfter({20, 10}, {60, 30}), 1);
        EXPECT_EQ(valueAfter(names[1].center(), names[1].center()), 1);
        // The press on the name has written once, and its release must not write again.
        EXPECT_EQ(memory.writes, 1);
    }
    // Now y decides: 12 is below the middle at 10, which means 1, and 0 once the appearance is
    // inverted.
    slide.setOrientation(Qt::Vertical);
    EXPECT_EQ(valueAfter({30, 12}, {30, 12}), 1);
    slide.setInvertedAppearance(true);
    EXPECT_EQ(valueAfter({30, 12}, {30, 12}, 1), 0);
}

TEST_F(SlideTest, AClickBetweenTwoPositionsChoosesTheOther) {
    // The gap of 3 covers x = 29 to 31 around the middle. A click there changes to the other
    // value, whichever was set; 28 and 32 still choose their own side.
    slide.setToggleGap(3);
    for (const int before : {0, 1}) {
        EXPECT_EQ(valueAfter({28, 10}, {28, 10}, before), 0);
        for (const int x : {29, 30, 31}) EXPECT_EQ(valueAfter({x, 10}, {x, 10}, before), !before);
        EXPECT_EQ(valueAfter({32, 10}, {32, 10}, before), 1);
    }
    EXPECT_EQ(valueAfter({20, 10}, {40, 10}), 1);
    EXPECT_EQ(memory.writes, 1) << "when the other position is reached";

    // The press went elsewhere: with Ctrl, it brings the default.
    hand.release({30, 10});
    // x = 30 lies in the gap, where a click would have changed 1 to 0. A release without a press
    // must not count as one.
    EXPECT_EQ(memory.get("meter"), 1);
}

} // namespace
