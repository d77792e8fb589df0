/*
 * Drives on/off buttons, radio buttons and a column of small buttons in one widget, and checks
 * them against the parameters of a small memory. A fixture adds parameters, gives the controls
 * their addresses and calls bind() last, which connects the window to that memory. From there the
 * tests work both ways: a Hand presses or moves and the memory is read, or memory.set() changes a
 * value and the control's state or picture is looked at.
 */
#include "widgets/conoffbutton.h"
#include "widgets/cpluralbuttons.h"
#include "widgets/cradiobutton.h"
#include "widgets/tests/controltest.h"

#include <QLineEdit>
#include <QSignalSpy>
#include <QTest>

namespace {

class OnOffTest : public ControlTest {
protected:
    void SetUp() override {
        memory.add("switch", 1, 1, {0, 9, 0, {}});
        button.resize(20, 20);
        button.setCombinedImage(strip(2));
        button.setnSubImages(2);
        button.setNamedAddress("switch");
        bind();
    }
    COnOffButton button{&window};
    Hand hand{button};
};

// A clip value of 5 makes 4 the on value, one less than itself, while 0 leaves it at 1. Inverted
// logic exchanges the two, so on is then written as 0.
TEST_F(OnOffTest, WritesAndShowsTheValueThatStandsForOn) {
    const struct {
        int clipValue;
        bool inverted;
        int off, on;
    } cases[] = {{0, false, 0, 1}, {5, false, 0, 4}, {5, true, 4, 0}};
    // With a clip value, a second click would leave the button on without this, as the next test
    // shows.
    button.setHasOffState(true);
    for (const auto& [clipValue, inverted, off, on] : cases) {
        button.setBoolClipValue(clipValue);
        button.setInvertedLogic(inverted);
        memory.set("switch", off);
        EXPECT_FALSE(button.isChecked());
        for (const int value : {on, off}) {
            hand.click({5, 5});
            EXPECT_EQ(memory.get("switch"), value);
        }
        memory.set("switch", on);
        EXPECT_TRUE(button.isChecked());
    }
}

// The clip value 4 makes the first click write 3, and the second changes nothing. A 2 set from
// elsewhere shows as off, and the button must not write over it.
TEST_F(OnOffTest, OneOfSeveralForAParameterCanNotBeSwitchedOff) {
    button.setBoolClipValue(4);
    hand.click({5, 5});
    EXPECT_EQ(memory.get("switch"), 3);
    hand.click({5, 5});
    EXPECT_EQ(memory.get("switch"), 3);
    memory.set("switch", 2);
    EXPECT_FALSE(button.isChecked());
    EXPECT_EQ(memory.get("switch"), 2);
}

// By default the press changes just the picture and the release the state. With buttonPush the
// press switches, and the release after it must not switch back.
TEST_F(OnOffTest, SwitchesWhenItIsToldTo) {
    hand.press({5, 5});
    EXPECT_FALSE(button.isChecked());
    EXPECT_EQ(rowShown(button), 1) << "it looks pressed";
    hand.release({5, 5});
    EXPECT_TRUE(button.isChecked());
    button.setOffStateTrigger(COnOffButton::buttonPush);
    hand.press({5, 5});
    EXPECT_FALSE(button.isChecked());
    hand.release({5, 5});
    EXPECT_FALSE(button.isChecked());
}

TEST_F(OnOffTest, AllOfItTakesTheMouse) {
    button.setWidgetPicDrawPoint({10, 10});
    hand.click({5, 5});
    EXPECT_TRUE(button.isChecked());
    EXPECT_TRUE(QTest::qWaitFor([&] { return rowShown(button, {15, 15}) == 1; }));
    button.setDisabledUI(true);
    hand.click({15, 15});
    EXPECT_TRUE(button.isChecked());
}

// Rows 1, 2 and 3 serve on, pressed and disabled, and the columns are the categories. The last
// colour proves both choices: red 4 is row 3 plus one, green 100 is column 1.
TEST_F(OnOffTest, ShowsItsPicturesByStateAndCategory) {
    button.setCombinedImage(strip(4, {10, 10}, 2));
    button.setnSubImages(4);
    button.setnImageCategories(2);
    hand.press({5, 5});
    EXPECT_EQ(rowShown(button), 2);
    hand.release({5, 5});
    EXPECT_EQ(rowShown(button), 2) << "for a moment longer";
    EXPECT_TRUE(QTest::qWaitFor([&] { return rowShown(button) == 1; }));
    button.setEnabled(false);
    EXPECT_EQ(rowShown(button), 3);
    button.setCurrentImage(1);
    EXPECT_EQ(button.grab().toImage().pixelColor(5, 5), QColor(4, 100, 0));
}

// Two rows leave none for a disabled button, so it has to turn its usual row grey: red equal to
// blue, yet clearly brighter for on than for off.
TEST_F(OnOffTest, IsGreyWhenItIsDisabledButSaysThatItIsOn) {
    QPixmap picture(20, 40);
    picture.fill(Qt::black);
    QPainter(&picture).fillRect(0, 20, 20, 20, QColor(255, 153, 0));
    button.setCombinedImage(picture);
    button.setnImageCategories(0);
    const auto shown = [&] {
        // Without the window background in the flags, a half transparent picture is seen against
        // black and not brightened by the window's colour.
        QImage face(20, 20, QImage::Format_ARGB32);
        face.fill(Qt::black);
        button.render(&face, {}, {}, QWidget::DrawChildren);
        return face.pixelColor(10, 10);
    };
    button.setEnabled(false);
    const QColor off = shown();
    memory.set("switch", 1);
    EXPECT_GT(shown().red(), off.red() + 50);
    EXPECT_EQ(shown().red(), shown().blue());
}

TEST_F(OnOffTest, WithoutAParameterItIsAPlainButton) {
    COnOffButton command(&window);
    command.resize(20, 20);
    command.setCheckable(false);
    QSignalSpy clicks(&command, &QPushButton::clicked);
    Hand(command).click({5, 5});
    EXPECT_EQ(clicks.size(), 1);
}

class RadioTest : public ControlTest {
protected:
    void SetUp() override {
        memory.add("wave", 1, 1, {0, 9, 3, {}});
        for (int i = 0; i < 3; ++i) {
            buttons[i].setGeometry(0, 20 * i, 20, 20);
            buttons[i].setOnValue(i);
            buttons[i].setNamedAddress("wave");
        }
        bind();
    }
    // Gives the index of the button that is on, -1 for none and 99 for more than one, so an
    // expected index also proves the others off.
    int buttonOn() {
        int on = -1;
        for (int i = 0; i < 3; ++i)
            if (buttons[i].isChecked()) on = on < 0 ? i : 99;
        return on;
    }
    CRadioButton buttons[3]{CRadioButton(&window), CRadioButton(&window), CRadioButton(&window)};
};

TEST_F(RadioTest, TheButtonOfTheParametersValueIsOn) {
    EXPECT_EQ(buttonOn(), -1);
    // The count for button 1 stays at one through the repeated click and through the values 2 and
    // 7, which come from the memory and not from a click on it.
    QSignalSpy changes(&buttons[1], &CRadioButton::valueChanged);
    Hand(buttons[1]).click({5, 5});
    EXPECT_EQ(memory.get("wave"), 1);
    EXPECT_EQ(buttonOn(), 1);
    EXPECT_EQ(changes.size(), 1);

    Hand(buttons[1]).click({5, 5});
    EXPECT_EQ(buttonOn(), 1);
    memory.set("wave", 2);
    EXPECT_EQ(buttonOn(), 2);
    memory.set("wave", 7);
    EXPECT_EQ(buttonOn(), -1) << "no button stands for it";
    EXPECT_EQ(memory.get("wave"), 7);
    EXPECT_EQ(changes.size(), 1);

    memory.set("wave", 1);
    changes.clear();
    Hand(buttons[0]).click({5, 5});
    EXPECT_EQ(buttonOn(), 0);
    EXPECT_TRUE(changes.isEmpty()) << "it has only been switched off";
}

TEST_F(RadioTest, TheOnlyOneStaysOnWhenItIsClicked) {
    QWidget box(&window);
    CRadioButton only(&box);
    for (int click = 0; click < 2; ++click) {
        only.click();
        EXPECT_TRUE(only.isChecked());
    }
}

TEST_F(RadioTest, SwitchesAtThePressWithinItsRectangleAndNotByTheSpaceBar) {
    buttons[0].setOnTrigger(CRadioButton::buttonPush);
    buttons[0].setRadioDrawWidgetRect({0, 10, 20, 10});
    Hand(buttons[0]).press({5, 5});
    Hand(buttons[0]).key(Qt::Key_Space);
    EXPECT_EQ(buttonOn(), -1);
    Hand(buttons[0]).press({5, 15});
    EXPECT_EQ(buttonOn(), 0);
}

// The rectangle is the middle 10 by 10 pixels. The edge points lie in the button but outside of
// it, one on each side, so entering the widget is not enough: the memory has to be told at the
// rectangle's border.
TEST_F(RadioTest, TellsAboutItselfWhereverThePointerComesFrom) {
    buttons[1].setRadioDrawWidgetRect({5, 5, 10, 10});
    window.show();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
    const auto informedAt = [&](QPoint at) {
        QTest::mouseMove(window.windowHandle(), buttons[1].pos() + at);
        return memory.informedAbout;
    };
    for (const QPoint edge : {QPoint(10, 1), {10, 18}, {1, 10}, {18, 10}}) {
        EXPECT_EQ(informedAt(edge), nullptr);
        EXPECT_EQ(informedAt({10, 10}), &buttons[1]);
    }
}

// Qt passes the focus on when the widget that has it is hidden, and a radio button must not be the
// one to receive it.
TEST_F(RadioTest, GetsNoKeysWhenAnotherControlIsHidden) {
    QLineEdit field(&window);
    window.show();
    window.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
    Hand(buttons[0]).click({5, 5});
    buttons[0].setFocus();
    field.setFocus();
    field.hide();
    for (CRadioButton& button : buttons) EXPECT_FALSE(button.hasFocus());
}

TEST_F(RadioTest, DrawsARowOfItsStripWhereItBelongs) {
    const struct { int rows, off, on; } cases[] = {{1, -1, -1}, {2, 0, 1}, {3, 1, 0}};
    buttons[0].setAlignment(Qt::AlignRight | Qt::AlignBottom);
    for (const auto& [rows, off, on] : cases) {
        buttons[0].setnSubImages(rows);
        buttons[0].setCombinedImage(strip(rows));
        memory.set("wave", 7);
        // Aligned to the lower right, the picture leaves (5, 5) bare, so this reading is the
        // measure for a place with nothing drawn.
        const int empty = rowShown(buttons[0], {5, 5});
        EXPECT_EQ(rowShown(buttons[0], {15, 15}), off < 0 ? empty : off);
        memory.set("wave", 0);
        EXPECT_EQ(rowShown(buttons[0], {15, 15}), on < 0 ? empty : on);
    }
}

class PluralTest : public ControlTest {
protected:
    void SetUp() override {
        QStringList names;
        for (int i = 0; i < 8; ++i) {
            names << QString::number(i);
            memory.add(names.last(), 1, i, {0, 1, 0, {}});
        }
        buttons.resize(20, 300);
        buttons.setButtonImage(strip(2));
        buttons.setSubImages(2);
        buttons.setButtonCount(8);
        buttons.setStartButtonPoint({3, 3});
        buttons.setButtonInterval(18);
        buttons.setNamedAddress(names.join(';'));
        bind();
    }
    // A picture 10 high and a gap of 18 repeat the buttons every 28 pixels from (3, 3), so button
    // 2 has its middle at 8 + 56 = 64.
    static QPoint middle(int button) { return {8, 8 + 28 * button}; }
    QString shown() {
        QString states;
        for (int i = 0; i < 8; ++i) {
            states += QString::number(memory.get(QString::number(i)));
            EXPECT_EQ(rowShown(buttons, middle(i)), memory.get(QString::number(i)));
        }
        return states;
    }
    CPluralButtons buttons{&window};
};

// The press turns button 2 on, and that state goes to the buttons on the way, also to those
// skipped between two mouse events. Going back toggles nothing, and a move far below still reaches
// 7. Buttons 2 to 7 have then changed once each: six signals.
TEST_F(PluralTest, ADragGivesAllThatItPassesTheStateOfTheFirst) {
    QSignalSpy changes(&buttons, &CPluralButtons::onOffChanged);
    Hand hand(buttons);
    hand.press(middle(2));
    hand.move(middle(6));
    hand.move(middle(4));
    EXPECT_EQ(shown(), "00111110");
    hand.move({8, 1000});
    hand.release({8, 1000});
    EXPECT_EQ(shown(), "00111111");
    EXPECT_EQ(changes.size(), 6);
    hand.drag(middle(3), middle(0));
    EXPECT_EQ(shown(), "00001111");
    hand.drag({8, 20}, middle(5)); // between two buttons
    EXPECT_EQ(shown(), "00001111");
    hand.press(middle(0));
    Hand(buttons).move(middle(2)); // a dialog has got the release
    EXPECT_EQ(shown(), "10001111");
}

// Hovering is enough to choose the parameter that the widget stands for, but setAllButtonOn()
// still writes all eight.
TEST_F(PluralTest, FollowsItsParametersAndStandsForTheOneUnderTheMouse) {
    memory.set("1", 1);
    EXPECT_EQ(shown(), "01000000");
    Hand(buttons).move(middle(5));
    EXPECT_EQ(buttons.getAddressList().value(0).param, 5);
    buttons.setAllButtonOn(true);
    EXPECT_EQ(shown(), "11111111");
}

} // namespace
