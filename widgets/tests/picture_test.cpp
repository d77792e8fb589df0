/*
 * Tests a slider and a scroll bar that are drawn from pictures. The slider is bound to a parameter
 * and is checked through the memory, its picture and its signal. The scroll bar stands alone: its
 * parts are measured through its style, and then the mouse is used on the places that follow from
 * these measures.
 */
#include "widgets/cpixmapslider.h"
#include "widgets/cscrollbar.h"
#include "widgets/tests/controltest.h"

#include <QSignalSpy>
#include <QStyleOptionSlider>

namespace {

class PictureSliderTest : public ControlTest {};

TEST_F(PictureSliderTest, ADragIsWorthWhatTheRangeNeeds) {
    struct Case {
        int maximum;
        Qt::KeyboardModifier modifier;
        int value;
    };
    // The drag is 16 pixels up. A step takes 8 pixels in a range of 8, 4 in one of 16, and one in
    // a range of 127. A range of 16383 moves 10 steps a pixel, or one with Shift.
    const Case cases[] = {{8, Qt::NoModifier, 2},
                          {16, Qt::NoModifier, 4},
                          {127, Qt::NoModifier, 16},
                          {16383, Qt::NoModifier, 160},
                          {16383, Qt::ShiftModifier, 16}};
    for (const auto& [maximum, modifier, value] : cases) {
        memory.add("value", 1, 1, {0, maximum, 0, {}});
        memory.set("value", 0);
        CPixmapSlider slider(&window);
        slider.resize(28, 17);
        slider.setNamedAddress("value");
        bind();
        Hand hand(slider, modifier);
        // It ends above the slider, which must go on following the mouse there.
        hand.drag({5, 5}, {5, -11});
        EXPECT_EQ(memory.get("value"), value) << maximum;
    }
}

TEST_F(PictureSliderTest, ShowsAPictureForEachValue) {
    memory.add("curve", 1, 1, {1, 5, 2, {}});
    CPixmapSlider slider(&window);
    slider.resize(10, 10);
    slider.setCombinedImage(strip(5));
    slider.setnSubImages(5);
    slider.setNamedAddress("curve");
    QSignalSpy texts(&slider, qOverload<const QString&>(&CPixmapSlider::valueChanged));
    bind();
    // Pictures count from 0 and the values from 1, so 2 shows the second picture, row 1.
    EXPECT_EQ(rowShown(slider), 1);
    memory.set("curve", 5);
    EXPECT_EQ(rowShown(slider), 4);
    memory.set("curve", 5);
    // One from the binding and one from each of the two sets.
    EXPECT_EQ(texts.size(), 3) << "also when the value is the same";
    EXPECT_EQ(texts.last().first(), "5");
}

class ScrollBarTest : public ControlTest {
protected:
    ScrollBarTest() {
        // Two buttons of 12 pixels leave a groove of 100, so pixels of the groove read as percent.
        bar.resize(13, 124);
        bar.setScrollUpImage(strip(2, {13, 12}));
        bar.setScrollDownImage(strip(2, {13, 12}));
        bar.setHandleUpperImage(strip(1, {13, 3}));
        bar.setHandleCenterImage(strip(1, {13, 7}));
        bar.setHandleLowerImage(strip(1, {13, 3}));
        bar.setRange(0, 100);
        bar.setPageStep(100);
    }
    // The option is filled from the bar's present range and value, so a place has to be asked for
    // again after each change.
    QRect place(QStyle::SubControl part) {
        class Bar : public CScrollBar {
        public:
            using CScrollBar::initStyleOption;
        };
        QStyleOptionSlider option;
        static_cast<Bar&>(bar).initStyleOption(&option);
        return bar.style()->subControlRect(QStyle::CC_ScrollBar, &option, part, &bar);
    }

    CScrollBar bar{&window};
    Hand hand{bar};
};

TEST_F(ScrollBarTest, ItsHandleIsAsLongAsWhatIsSeen) {
    EXPECT_EQ(place(QStyle::SC_ScrollBarGroove), QRect(0, 12, 13, 100));
    // The handle's share is the page over range and page: 100 * 100 / (100 + 100) = 50. At value
    // 50 it has gone half of the remaining 50 pixels, to 12 + 25 = 37.
    EXPECT_EQ(place(QStyle::SC_ScrollBarSlider), QRect(0, 12, 13, 50));
    bar.setValue(50);
    EXPECT_EQ(place(QStyle::SC_ScrollBarSlider), QRect(0, 37, 13, 50));
    EXPECT_EQ(place(QStyle::SC_ScrollBarSubPage), QRect(0, 12, 13, 25));
    bar.setRange(0, 100000);
    bar.setValue(100000);
    // The three pieces are 3 + 7 + 3 = 13 high, and at the end the handle begins at 112 - 13 = 99.
    EXPECT_EQ(place(QStyle::SC_ScrollBarSlider), QRect(0, 99, 13, 13)) << "never shorter than its pieces";
    bar.setRange(0, 0);
    for (const auto part :
         {QStyle::SC_ScrollBarSlider, QStyle::SC_ScrollBarGroove, QStyle::SC_ScrollBarSubLine})
        EXPECT_TRUE(place(part).isEmpty());
}

TEST_F(ScrollBarTest, TheMouseScrollsByLinesPagesAndTheHandle) {
    hand.press({6, 118});
    EXPECT_EQ(rowShown(bar, {6, 118}), 1) << "the button is pressed";
    hand.release({6, 118});
    EXPECT_EQ(bar.value(), 1);
    EXPECT_EQ(rowShown(bar, {6, 118}), 0);
    hand.click({6, 5});
    EXPECT_EQ(bar.value(), 0);
    // 25 of the 50 pixels that the handle can travel are half of the range.
    hand.drag({6, 20}, {6, 45});
    EXPECT_EQ(bar.value(), 50);
    // The handle now covers 37 to 86, so this is below it. A page of 100 from 50 is cut off at the
    // end, and the next click, above the handle, goes back to 0.
    hand.click({6, 100});
    EXPECT_EQ(bar.value(), 100);
    hand.click({6, 20});
    EXPECT_EQ(bar.value(), 0);
}

} // namespace
