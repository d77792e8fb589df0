/*
 * Tests a spin button and a popup list that are bound to parameters in a test memory. Each fixture
 * adds its parameters, gives the control its pictures and address and then calls bind(); after
 * that the tests act through Hand and read the result from the memory. The popup is a widget of
 * its own, so most of its tests open it first and send events to it in its own coordinates. Steps
 * that come from timers are awaited, not counted.
 */
#include "widgets/cspinbutton.h"
#include "widgets/cvpopup.h"
#include "widgets/tests/controltest.h"

#include <QSignalSpy>
#include <QTest>

namespace {

class SpinTest : public ControlTest {
protected:
    void SetUp() override {
        // The range is 0 to 20 and the value starts at 10, which leaves room for steps both ways.
        memory.add("level", 1, 1, {0, 20, 10, {}});
        spin.resize(20, 20);
        spin.setCombinedImage(strip(3, {20, 20}));
        spin.setNamedAddress("level");
        bind();
    }
    CSpinButton spin{&window};
    Hand hand{spin};
};

TEST_F(SpinTest, StepsByMouseWheelAndKeysInTheDirectionOfTheUsersChoice) {
    for (const int mode : {0, 1, 2, 3}) {
        memory.spinButtonMode = mode;
        // Modes 2 and 3 turn the direction round, for the wheel and the keys as well as for the
        // arrows. In mode 2 the value goes from 10 to 9, then to 6, and the lower arrow brings it
        // to 7.
        const int up = mode < 2 ? 1 : -1;
        memory.set("level", 10);
        hand.click({10, 2});
        EXPECT_EQ(memory.get("level"), 10 + up);
        EXPECT_EQ(rowShown(spin), 1) << "the upper arrow is lit";
        hand.wheel(120);
        hand.key(Qt::Key_Up);
        hand.key(Qt::Key_Right);
        EXPECT_EQ(memory.get("level"), 10 + 4 * up);
        hand.click({10, 18});
        EXPECT_EQ(memory.get("level"), 10 + 3 * up);
    }
}

TEST_F(SpinTest, StopsAtItsEndsOrLoops) {
    QSignalSpy clicks(&spin, &CSpinButton::clicked);
    memory.set("level", 20);
    // At the end the value stays and no arrow lights up, but the click is still reported.
    hand.click({10, 2});
    EXPECT_EQ(memory.get("level"), 20);
    EXPECT_EQ(rowShown(spin), 0);
    EXPECT_EQ(clicks.size(), 1);
    memory.set("level", 15);
    // A page is 10 steps. Without the loop 15 + 10 is cut to 20; with it, a page down from 0 goes
    // round the 21 values: 0 - 10 + 21 = 11.
    hand.key(Qt::Key_PageUp);
    EXPECT_EQ(memory.get("level"), 20);
    spin.setLoop(true);
    hand.click({10, 2});
    EXPECT_EQ(memory.get("level"), 0);
    hand.key(Qt::Key_PageDown);
    EXPECT_EQ(memory.get("level"), 11);
}

// A single click would go from 20 to 0 with the loop set, but the repetition of a held arrow must
// stop at 20 and let the light go out. Moving to the other arrow without letting go starts it
// again downwards.
TEST_F(SpinTest, GoesOnWhileAnArrowIsHeldButDoesNotLoop) {
    spin.setLoop(true);
    memory.set("level", 18);
    hand.press({10, 2});
    EXPECT_TRUE(QTest::qWaitFor([&] { return memory.get("level") == 20; }));
    EXPECT_TRUE(QTest::qWaitFor([&] { return rowShown(spin) == 0; })) << "there is nowhere to go";
    hand.move({10, 18});
    EXPECT_TRUE(QTest::qWaitFor([&] { return memory.get("level") < 20; }));
    hand.release({10, 18});
}

TEST_F(SpinTest, AnArrowGoesOutWhenTheMouseHasLetItGo) {
    hand.press({10, 2});
    QTest::qWait(150); // the light of the step has had its time, the next step has not come
    hand.release({10, 2});
    EXPECT_TRUE(QTest::qWaitFor([&] { return rowShown(spin) == 0; }));
}

class ListTest : public ControlTest {
protected:
    void SetUp() override {
        // The function gives the text of a value, which the list shows as long as no fitting
        // labels are set.
        memory.add("type", 1, 1, {1, 20, 10, {}, [](int value) { return QString("type %1").arg(value); }});
        memory.add("other", 1, 2, {0, 9, 5, {}});
        window.resize(300, 300);
        list.setGeometry(100, 150, 117, 17);
        list.setSelectRect({0, 3, 100, 11});
        list.setSpinRect({100, 0, 17, 17});
        list.setSpinImage(strip(3, {17, 17}, 2));
        // Relative to the list, so the popup begins 50 pixels to its left and 78 above it.
        list.setPopupGeometry({-50, -78, 170, 173});
        list.setNamedAddress("type");
        // Escape has to restore this parameter too, although the list does not show it.
        list.setUndoNamedAddressList("other");
        bind();
        window.show();
        ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
    }
    // Presses without releasing, as the press alone opens the list. The release is left to the
    // caller. Gives null if no popup has come up.
    QWidget* open() {
        Hand(list).press({20, 8});
        return list.findChild<QWidget*>({}, Qt::FindDirectChildrenOnly) ? QApplication::activePopupWidget()
                                                                        : nullptr;
    }
    // The middle of a row, counted from the current one.
    static QPoint row(int distance) { return {60, 86 + 12 * distance}; }

    CVPopup list{&window};
};

TEST_F(ListTest, ShowsTheTextsOfTheParameterOrItsLabels) {
    QSignalSpy items(&list, qOverload<const QString&>(&CVPopup::valueChanged));
    EXPECT_EQ(list.text(), "type 10");
    // Three labels do not fit 20 values, so they are ignored for now. They are kept, and count
    // once the range is 1 to 3.
    list.setLabels("a;;c");
    EXPECT_EQ(list.text(), "type 10") << "one label for each value, or none";
    memory.add("type", 1, 1, {1, 3, 3, {}});
    memory.set("type", 3);
    EXPECT_EQ(list.text(), "c");
    memory.set("type", 2);
    // An empty label is a text too and must be passed on.
    EXPECT_EQ(items.last().first(), "");

    CVPopup plain(&window);
    // Without a parameter the labels make the range: three of them give 0 to 2.
    plain.setLabels("x;y;z");
    EXPECT_EQ(plain.maximum(), 2);
    plain.setValue(1);
    EXPECT_EQ(plain.text(), "y");
    plain.setLabels("");
    EXPECT_EQ(plain.maximum(), 0);
}

TEST_F(ListTest, ItsLettersAreWholeWhileItHasTheKeys) {
    list.setLabels("");
    list.setText("gpqy");
    // Two pixels at either side are left out, where the sign of the focus may be drawn. Inside,
    // nothing may change, or it would cut the tails of these letters.
    const auto text = [&] { return list.grab(list.selectRect().adjusted(2, 0, -2, 0)).toImage(); };
    window.setFocus();
    const QImage before = text();
    const QImage around = list.grab().toImage();
    list.setFocus();
    EXPECT_NE(list.grab().toImage(), around) << "one sees that it has them";
    EXPECT_EQ(text(), before);
}

TEST_F(ListTest, AClickOnARowChoosesItAndClosesTheList) {
    QSignalSpy chosen(&list, &CVPopup::selected);
    QWidget* popup = open();
    ASSERT_TRUE(popup);
    Hand hand(*popup);
    hand.release(row(0)); // of the press that opened it
    EXPECT_TRUE(popup->isVisible());
    // Three rows below the current value of 10, hence 13.
    hand.click(row(3));
    EXPECT_FALSE(popup->isVisible());
    EXPECT_EQ(memory.get("type"), 13);
    EXPECT_EQ(chosen.last().first(), 13);

    ASSERT_TRUE(open());
    // The same popup widget serves again, so the hand made for the first opening still works.
    hand.press(row(1));
    hand.release(row(2));
    EXPECT_TRUE(popup->isVisible()) << "pressed one row and released another";
    EXPECT_EQ(memory.get("type"), 13);
}

// The second press finds another row under the pointer then.
TEST_F(ListTest, ADoubleClickChoosesNothingAlsoWhereTheScreenIsTooLowForTheList) {
    window.move(0, 0);
    // The popup would begin at 20 - 78 = -58, above the screen, so it cannot lie with its current
    // row over the text.
    list.move(100, 20);
    // Sent to the window and not to a widget, so that Qt itself finds who gets the second press
    // once the popup is open.
    QTest::mouseDClick(window.windowHandle(), Qt::LeftButton, {}, list.geometry().center());
    EXPECT_TRUE(list.isPopupOpened());
    EXPECT_EQ(memory.get("type"), 10);
}

TEST_F(ListTest, EscapeBringsBackAllThatTheListHasChanged) {
    Hand hand(*open());
    hand.wheel(120, row(0));
    memory.set("other", 8);
    EXPECT_EQ(memory.get("type"), 11);
    hand.key(Qt::Key_Escape);
    EXPECT_FALSE(list.isPopupOpened());
    EXPECT_EQ(memory.get("type"), 10);
    EXPECT_EQ(memory.get("other"), 5);

    memory.set("type", 4);
    // What was stored when the list opened must not be brought back after it has closed.
    Hand(list).key(Qt::Key_Escape);
    EXPECT_EQ(memory.get("type"), 4) << "the list is long closed";
}

TEST_F(ListTest, TheMouseOnAnArrowScrollsAsOneStepOfTheHistory) {
    Hand hand(*open());
    hand.move({60, 170}); // below the last row
    // Two steps are awaited, so that one step in the history cannot come from a single change.
    EXPECT_TRUE(QTest::qWaitFor([&] { return memory.get("type") == 12; }));
    hand.move({5, 5});
    EXPECT_EQ(memory.undoSteps, 1);
    hand.key(Qt::Key_Return);
    EXPECT_FALSE(list.isPopupOpened());
}

TEST_F(ListTest, TheListStopsWhenTheMouseGoesFromAnArrowToTheSpin) {
    QWidget* popup = open();
    Hand(*popup).move({60, 170});
    EXPECT_TRUE(QTest::qWaitFor([&] { return memory.get("type") == 11; }));
    QWidget* spin = popup->findChild<CSpinButton*>();
    // The spin is a child of the popup and lies on it. Entering it must end the scrolling that the
    // arrow has started.
    QEnterEvent enter({5, 5}, spin->mapTo(popup, QPointF(5, 5)), spin->mapToGlobal(QPointF(5, 5)));
    QApplication::sendEvent(spin, &enter);
    QTest::qWait(150); // longer than from one step to the next
    EXPECT_EQ(memory.get("type"), 11);
}

TEST_F(ListTest, TellsTheValueThatABindingBrings) {
    memory.MAPI_setIndParam(1, 1, 3, 15, 0, IMemAPI::postChange); // that of channel 3
    QSignalSpy numbers(&list, qOverload<int>(&CVPopup::valueChanged));
    memory.MAPI_assignServer(&window, 3);
    // Taking another channel sends its value just once.
    ASSERT_EQ(numbers.size(), 1);
    EXPECT_EQ(numbers.last().first(), 15);
}

TEST_F(ListTest, ClosesWhenItsControlIsHiddenOrGetsAnotherParameter) {
    open();
    memory.MAPI_assignServer(&window, 3);
    EXPECT_FALSE(list.isPopupOpened());
    open();
    list.hide();
    EXPECT_FALSE(list.isPopupOpened());
}

TEST_F(ListTest, CategoriesLeadToTheirFirstItem) {
    CVPopup effects(&window);
    effects.setSelectRect({0, 3, 100, 11});
    effects.setPopupGeometry({-50, -78, 170, 173});
    effects.setCategoryWidth(40);
    // A label is split at its first colon, so "Reverb:Hall:large" is "Hall:large" in the category
    // Reverb. Equal categories are joined only where they are neighbours, which makes Delay appear
    // twice.
    effects.setCategorySplit(":");
    QSignalSpy categories(&effects, &CVPopup::categoryChanged);
    effects.setLabels("Delay:Long;Delay:Short;Reverb:Hall:large;Delay:Tape");
    effects.setValue(2);
    EXPECT_EQ(effects.text(), "Hall:large");

    effects.openConfirm();
    Hand hand(*QApplication::activePopupWidget());
    // x = 20 is within the 40 pixels of the categories. This is the category of the current item,
    // so the value stays at 2; the row below it leads to item 3.
    hand.click({20, 86}); // the middle one of Delay, Reverb, Delay
    EXPECT_EQ(effects.value(), 2);
    hand.click({20, 98});
    EXPECT_EQ(effects.value(), 3);
    EXPECT_TRUE(effects.isPopupOpened());
    // Over a category, above it and near the right edge, the wheel must not change the value.
    for (const QPoint beside : {QPoint(20, 86), QPoint(20, 20), QPoint(160, 86)}) hand.wheel(120, beside);
    EXPECT_EQ(effects.value(), 3);
    hand.wheel(120, row(0));
    EXPECT_NE(effects.value(), 3);
    effects.popupClose();
}

TEST_F(ListTest, AnEmptyListCanBeOpened) {
    CVPopup empty(&window);
    empty.setSelectRect({0, 3, 100, 11});
    empty.setPopupGeometry({-50, -78, 170, 173});
    empty.openConfirm();
    Hand hand(*QApplication::activePopupWidget());
    // There is no row to hit, step to or paint. The popup has to stay open through all this, since
    // it is asked for again below.
    hand.click(row(0));
    hand.wheel(120, row(0));
    hand.key(Qt::Key_Down);
    QApplication::activePopupWidget()->grab();
    hand.key(Qt::Key_Escape);
    EXPECT_FALSE(empty.isPopupOpened());
}

TEST_F(ListTest, TheSpinBesideTheTextStepsWithoutTheList) {
    // The spin begins at x = 100, so this point is (8, 2) in it, on the upper arrow.
    Hand(*list.childAt(108, 2)).click({8, 2});
    EXPECT_EQ(memory.get("type"), 11);
    Hand(list).wheel(-120);
    Hand(list).key(Qt::Key_Down);
    EXPECT_EQ(memory.get("type"), 9);
    EXPECT_FALSE(list.isPopupOpened());
}

} // namespace
