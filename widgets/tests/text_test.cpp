/*
 * Drives a text slider and a value label as a user would, with drags, double clicks and typed
 * text, and checks what reaches the parameter memory. Both fixtures register a parameter "level"
 * from 0 to 127 with the default 64 and own the widget that follows it. A slider test that needs
 * another range or other texts registers "level" again through use(); drag() or type() then acts
 * on the slider, and memory.get() tells what arrived.
 */
#include "widgets/clabeldisplay.h"
#include "widgets/ctextslider.h"
#include "widgets/tests/controltest.h"

#include <QLineEdit>
#include <QSignalSpy>
#include <QTest>

namespace {

class TextSliderTest : public ControlTest {
protected:
    void SetUp() override {
        memory.add("level", 1, 1, {0, 127, 64, {}});
        slider.resize(50, 13);
        slider.setNamedAddress("level");
        slider.setEditable(true);
        window.show();
        ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
    }
    // Makes the minimum the default as well, so that a following drag counts from there. Binding
    // again lets the slider take up the new range and texts.
    void use(int minimum, int maximum, std::function<QString(int)> text) {
        memory.add("level", 1, 1, {minimum, maximum, minimum, {}, std::move(text)});
        bind();
    }
    // Since y grows downwards, 6 - up lies above the press point. The release is back at that
    // point but does not undo the drag: the value read is the one reached at the top.
    int drag(int up, Qt::KeyboardModifiers modifiers = {}) {
        Hand hand(slider, modifiers);
        hand.press({25, 6});
        hand.move({25, 6 - up});
        hand.release({25, 6});
        return memory.get("level");
    }
    // Needs an editable slider, as SetUp leaves it. The keys replace what the box showed on
    // opening; an empty text presses none, so that Return confirms the box as it was.
    void type(const char* text) {
        QTest::mouseDClick(&slider, Qt::LeftButton);
        auto* box = slider.findChild<QLineEdit*>();
        QTest::keyClicks(box, text);
        QTest::keyClick(box, Qt::Key_Return);
    }
    QString text(int value) {
        QString text;
        slider.stringForValue(value, text);
        return text;
    }
    // As a member of the derived fixture it is destroyed before its parent window, which therefore
    // does not delete it a second time.
    CTextSlider slider{&window};
};

TEST_F(TextSliderTest, ADragReachesEveryValueOfASmallRangeAndAllOfALargeOne) {
    // Every drag starts at 0. With a maximum of 127 a pixel is one value, with 32 it takes two
    // pixels, and with 8 all ten pixels give just 1. With 2000 a pixel passes ten values, so ten
    // pixels give 100, and Shift cuts that to a tenth.
    const struct {
        int maximum, up, value;
        Qt::KeyboardModifiers modifiers;
    } cases[] = {
        {127, 10, 10, {}}, {8, 10, 1, {}},      {16, 10, 2, {}},
        {32, 10, 5, {}},   {2000, 10, 100, {}}, {2000, 10, 10, Qt::ShiftModifier},
    };
    for (const auto& [maximum, up, value, modifiers] : cases) {
        use(0, maximum, [](int value) { return QString::number(value); });
        EXPECT_EQ(drag(up, modifiers), value) << maximum;
    }
}

TEST_F(TextSliderTest, ShiftCanSlowTheHandDownInTheMiddleOfADrag) {
    bind();
    slider.setMagnification(0.25);
    window.move(100, 100); // far from the edges of the screen, where the pointer would be held
    Hand hand(slider);
    hand.press({25, 6});
    // From 64, ten pixels give 74, and pressing Shift on the spot adds nothing. The next 8 pixels
    // count a quarter each, which gives 76. Releasing Shift must not jump to 82, where an unslowed
    // drag would be; 2 more pixels give 78.
    const struct {
        Qt::KeyboardModifiers keys;
        int up, value;
    } moves[] = {
        {{}, 10, 74}, {Qt::ShiftModifier, 10, 74}, {Qt::ShiftModifier, 18, 76}, {{}, 18, 76}, {{}, 20, 78}};
    for (const auto& [keys, up, value] : moves) {
        hand.holdKeys(keys);
        hand.move({25, 6 - up});
        EXPECT_EQ(memory.get("level"), value) << up;
    }
}

TEST_F(TextSliderTest, ASecondDragMayFollowAtOnceWhereADoubleClickMeansNothing) {
    bind();
    slider.setEditable(false);
    Hand hand(slider);
    // With editing off, the second press starts a drag like a first one: from 6 to -4 is 10 pixels
    // up, so 64 becomes 74.
    hand.pressAgain({25, 6});
    hand.move({25, -4});
    EXPECT_EQ(memory.get("level"), 74);
}

TEST_F(TextSliderTest, ADragGoesOnAtTheEdgeOfTheScreen) {
    const QPoint middle(24, 6);
    // Leaves the slider so close to the bottom of the screen that the pointer has hardly any room
    // to go down.
    window.move(0, window.screen()->geometry().bottom() - 8);
    Hand hand(slider);
    hand.press(middle);
    hand.move(middle + QPoint(0, 4));
    // The pointer is put back where it was pressed, so the edge cannot stop the drag.
    EXPECT_EQ(QCursor::pos(), slider.mapToGlobal(middle)) << "with room for the next movement";
}

TEST_F(TextSliderTest, TextsCanBeReplaced) {
    use(0, 9, [](int value) { return QString("%1.5kHz").arg(value); });
    // Cuts the match out of the text, so 2.5kHz becomes 2.5k. The k has to stay, because
    // setConvertK makes 2500 of 2.5 by it.
    slider.setReplaceBefore("Hz$");
    slider.setMatchLabel("off");
    EXPECT_EQ(text(0), "off");
    EXPECT_EQ(text(2), "2.5k");
    EXPECT_EQ(slider.editValue(2), 2.5);
    slider.setConvertK(true);
    EXPECT_EQ(slider.editValue(2), 2500);

    // With no parameter behind it, the slider formats the bare number; texts from setTexts then
    // win over the format.
    CTextSlider unbound(&window);
    unbound.setFormatLabel("%.1f dB");
    QString text;
    unbound.stringForValue(3, text);
    EXPECT_EQ(text, "3.0 dB");
    unbound.setTexts([](int value) { return QString("%1 Hz").arg(value); });
    unbound.stringForValue(3, text);
    EXPECT_EQ(text, "3 Hz");
}

TEST_F(TextSliderTest, ATypedNumberSetsTheNearestValue) {
    // The texts are 10, 20, 40 and 80. 35 is 5 away from 40 but 15 from 20, so value 2 is chosen,
    // and 100 ends at the last text, 80.
    use(0, 3, [](int value) { return QString::number(10 << value); });
    type("35");
    EXPECT_EQ(memory.get("level"), 2);
    EXPECT_EQ(memory.undoSteps, 1);
    type("100");
    EXPECT_EQ(memory.get("level"), 3);
    type("80");
    EXPECT_EQ(memory.undoSteps, 2) << "nothing has changed";

    // No text holds a number here, so the range settings alone decide: 2.57 times 10, less 5, is
    // 20.7, and the fraction is dropped.
    use(0, 127, [](int) { return QString("x"); });
    slider.setUseTableId(false);
    slider.setRangeDiv(10);
    slider.setRangeOffset(5);
    type("2.57");
    EXPECT_EQ(memory.get("level"), 20);
}

TEST_F(TextSliderTest, ATypedTextSetsTheValueThatHasIt) {
    static constexpr const char* notes[] = {"C -2", "C#-2", "D -2"};
    use(0, 2, [](int value) { return QString(notes[value]); });
    slider.setEditType(CTextSlider::editString);
    slider.setEditStrRule("[A-G# \\-0-8]*");
    slider.setEvaluateRemove("[ ]");
    slider.setCaseSensitivity(Qt::CaseInsensitive);
    // Compared without spaces and case, this finds "D -2". The next text keeps to the rule for the
    // keys but names no value, so the edit closes and the value stays.
    type("d-2");
    EXPECT_EQ(memory.get("level"), 2);
    type("E-2");
    EXPECT_EQ(memory.get("level"), 2);
    EXPECT_FALSE(slider.isEditing());
}

TEST_F(TextSliderTest, AValueThatIsOnlyLookedAtStays) {
    static constexpr const char* texts[] = {"1.00kHz", "16.0kHz", "hold"};
    // Return with nothing typed has to keep the value in each edit type, even for "hold", which
    // has no number to read back. Nor may it add an undo step.
    for (const auto type : {CTextSlider::editNumber, CTextSlider::editString, CTextSlider::editShown}) {
        CTextSlider looked(&window);
        looked.setEditable(true);
        looked.setEditType(type);
        looked.setNamedAddress("level");
        use(0, 2, [](int value) { return QString(texts[value]); });
        for (const int value : {0, 1, 2}) {
            memory.set("level", value);
            QTest::mouseDClick(&looked, Qt::LeftButton);
            QTest::keyClick(looked.findChild<QLineEdit*>(), Qt::Key_Return);
            EXPECT_FALSE(looked.isEditing());
            EXPECT_EQ(memory.get("level"), value) << texts[value];
        }
    }
    EXPECT_EQ(memory.undoSteps, 0);
}

TEST_F(TextSliderTest, AValueCanBeTypedAsItIsShown) {
    slider.setEditType(CTextSlider::editShown);
    slider.setFormatLabel("%g");
    slider.setConvertK(true);
    // A text equal to a shown one chooses it, so "8th" gives 1 and not the 0 of "8th.". Otherwise
    // numbers are compared with their units: 4900Hz is nearest to 4.95kHz, and the comma in "7,9
    // kHz" is a decimal sign. An L counts as negative, so -1 finds L1.
    const struct {
        QStringList texts;
        const char* typed;
        int value;
    } cases[] = {
        {{"thru", "500Hz", "4.95kHz", "8.00kHz"}, "4.95kHz", 2},
        {{"thru", "500Hz", "4.95kHz", "8.00kHz"}, "4.95k", 2},
        {{"thru", "500Hz", "4.95kHz", "8.00kHz"}, "8000", 3},
        {{"thru", "500Hz", "4.95kHz", "8.00kHz"}, "8k", 3},
        {{"thru", "500Hz", "4.95kHz", "8.00kHz"}, "4900Hz", 2},
        {{"thru", "500Hz", "4.95kHz", "8.00kHz"}, "7,9 kHz", 3},
        {{"thru", "500Hz", "4.95kHz", "8.00kHz"}, "4,9k", 2},
        {{"thru", "500Hz", "4.95kHz", "8.00kHz"}, "Thru", 0},
        {{"L2", "L1", "C", "R1", "R2"}, "R2", 4},
        {{"L2", "L1", "C", "R1", "R2"}, "-1", 1},
        {{"8th.", "8th", "16th", "1s"}, "8th", 1},
        {{"-2dB", "-1dB", "+0dB", "+1dB"}, "1", 3},
        // These change nothing.
        {{"up", "mono", "stereo"}, "1", 1},
        {{"up", "mono", "stereo"}, "mon", 1},
        {{"up", "mono", "stereo"}, "", 1},
        {{"10Hz", "20Hz", "30Hz"}, "nan", 1},
        {{"10Hz", "20Hz", "30Hz"}, "3e1", 1},
        {{"10Hz", "20Hz", "30Hz"}, "30dB", 1},
        {{"10Hz", "20Hz", "30Hz"}, "1,0,0", 1},
    };
    for (const auto& [texts, typed, value] : cases) {
        // Captured by value, because the function is handed on to the memory and may outlive this
        // row.
        use(0, texts.size() - 1, [texts = texts](int value) { return texts[value]; });
        // A refused text then shows as an unchanged 1.
        memory.set("level", 1);
        type(typed);
        EXPECT_EQ(memory.get("level"), value) << typed;
    }
    slider.setUseTableId(false);
    slider.setRangeOffset(-64);
    // With the offset of -64, value 2 counts as -62. The last number typed is too large for an int
    // and has to end at the maximum.
    use(1, 127, [](int value) { return value < 64 ? QString("L%1").arg(64 - value) : QString("R"); });
    // The first pair spells out the type that the bare braces after it take.
    for (const auto& [typed, value] : {std::pair("L63", 1), {"-62", 2}, {"99999999999", 127}}) {
        type(typed);
        EXPECT_EQ(memory.get("level"), value) << typed;
    }
}

// Or the system would make two clicks of a double click.
TEST_F(TextSliderTest, AClickLeavesThePointerWhereItIs) {
    // One pixel each way from the press.
    const QPoint moved(4, 2);
    Hand hand(slider);
    hand.press({3, 3});
    hand.move(moved);
    EXPECT_EQ(QCursor::pos(), slider.mapToGlobal(moved));
    hand.release(moved);
    EXPECT_EQ(QCursor::pos(), slider.mapToGlobal(moved));
}

TEST_F(TextSliderTest, AChangeFromElsewhereEndsTheEdit) {
    bind();
    QTest::mouseDClick(&slider, Qt::LeftButton);
    EXPECT_TRUE(slider.isEditing());
    // The new value wins: the box is hidden but still exists, and its old 64 is not written over
    // the 3.
    memory.set("level", 3);
    EXPECT_FALSE(slider.isEditing());
    EXPECT_TRUE(slider.findChild<QLineEdit*>()->isHidden());
    EXPECT_EQ(memory.get("level"), 3);
}

// The label gets no address in SetUp, since some tests give it texts of their own.
class LabelTest : public ControlTest {
protected:
    void SetUp() override {
        memory.add("level", 1, 1, {0, 127, 64, {}});
        label.resize(50, 40);
    }
    CLabelDisplay label{&window};
};

TEST_F(LabelTest, ShowsItsParameterAndEditsItOnlyWhereItMay) {
    label.setNamedAddress("level");
    bind();
    memory.set("level", 3);
    EXPECT_EQ(label.text(), "3");
    // Ignored while the label is not editable, so the 3 stays.
    label.reset2defaults();
    EXPECT_EQ(memory.get("level"), 3);
    label.setEditable(true);
    label.reset2defaults();
    EXPECT_EQ(memory.get("level"), 64);

    QSignalSpy numbers(&label, &CLabelDisplay::valueChanged);
    QTest::mouseDClick(&label, Qt::LeftButton);
    auto* box = label.findChild<QLineEdit*>();
    EXPECT_EQ(box->text(), "64.0");
    box->setText("7.5");
    QTest::keyClick(box, Qt::Key_Return);
    // If no signal came, value() yields an empty entry, and the check fails without reading past
    // the end.
    EXPECT_EQ(numbers.value(0).value(0), 7.5);
    EXPECT_EQ(memory.get("level"), 64) << "the screen decides";
}

TEST_F(LabelTest, ReturnsToItsOwnTextAfterAnotherOne) {
    label.setText("own");
    label.altDisplayBegin();
    label.altDisplayBegin();
    label.setText("other");
    label.altDisplayEnd();
    label.altDisplayEnd();
    // Ending the other display does not restore the old text at once; that happens later, while
    // the event loop runs, hence the wait.
    EXPECT_EQ(label.text(), "other");
    EXPECT_TRUE(QTest::qWaitFor([&] { return label.text() == "own"; }));
    // An end without a begin must not disturb the texts set afterwards.
    label.altDisplayEnd();
    label.setTextNoUnit("12dB");
    EXPECT_EQ(label.text(), "12");
}

TEST_F(LabelTest, DrawsAsManyLinesAsItsTextHas) {
    label.setForegroundColor(Qt::black);
    label.setAlignment(Qt::AlignLeft | Qt::AlignTop);
    label.setText("I\nI");
    // Searches the label from y down to its lower edge at 40 for a dark pixel. The loops use the
    // image's own size, which differs from the widget's on a scaled screen.
    const auto hasInkBelow = [&](int y) {
        const QImage image = label.grab({0, y, 50, 40 - y}).toImage();
        for (int row = 0; row < image.height(); ++row)
            for (int column = 0; column < image.width(); ++column)
                if (image.pixelColor(column, row).lightness() < 100) return true;
        return false;
    };
    label.setText("I{I");
    // Where a second line starts with a line space of 2. Until that is set, nothing is drawn this
    // far down; afterwards the part behind the brace is.
    const int secondLine = QFontMetrics(label.font()).height() + 2;
    EXPECT_FALSE(hasInkBelow(secondLine));
    label.setLineSpace(2);
    EXPECT_TRUE(hasInkBelow(secondLine));
}

} // namespace
