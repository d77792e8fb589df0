/*
 * Turns a dial and its large popup with mouse, wheel and keys, and checks the parameter that they
 * edit. The dial covers 300 degrees with a gap at the bottom, and memory.knobMode chooses how a
 * drag counts: left alone, the value jumps to the angle of the mouse, 1 adds the angle it travels
 * and 2 the straight distance. The popup tests need an active window because the popup takes and
 * returns the focus, and they wait for it to vanish, which may come after the signal that it has
 * closed.
 */
#include "host/memapi/ieditorextensions.h"
#include "widgets/cdial.h"
#include "widgets/cpopupdial.h"
#include "widgets/tests/controltest.h"

#include <QSignalSpy>
#include <QTest>

namespace {

class DialTest : public ControlTest {
protected:
    void SetUp() override {
        memory.add("level", 1, 1, {0, 127, 64, {}});
        memory.add("other", 1, 2, {0, 10, 3, {}});
        dial.setGeometry(100, 100, 30, 30);
        dial.setCombinedImage(strip(121, {30, 30}));
        dial.setnSubImages(121);
        dial.setNamedAddress("level");
        // The unknown name and the repeated one are there on purpose: copying has to skip the
        // first and write the second twice.
        dial.setUndoNamedAddressList("other;unknown;other");
        bind();
    }
    int level() { return memory.get("level"); }

    CDial dial{&window};
    // The two bottom points lie in the gap, a pixel to either side of its middle, so a tiny move
    // crosses from one end of the dial to the other.
    const QPoint centre{15, 15}, top{15, 0}, right{30, 15}, bottomLeft{14, 30}, bottomRight{16, 30};
};

TEST_F(DialTest, ShowsTheFrameOfItsValue) {
    // 121 frames make 120 steps, so 64 of 127 comes to 60.47 and shows frame 60.
    const struct { int value, frame; } cases[] = {{0, 0}, {64, 60}, {127, 120}};
    for (const auto& [value, frame] : cases) {
        memory.set("level", value);
        EXPECT_EQ(rowShown(dial), frame);
    }
    dial.setInverted(true);
    EXPECT_EQ(rowShown(dial), 0);
    dial.setInverted(false);
    dial.setDisabledImageIndex(0);
    EXPECT_EQ(rowShown(dial), 120);
    dial.setEnabled(false);
    EXPECT_EQ(rowShown(dial), 0);
    dial.setEnabled(true);
    // A range from 5 to 5 has no length to take a share of, so the frame needs a rule of its own.
    memory.add("level", 1, 1, {5, 5, 5, {}});
    memory.set("level", 5);
    EXPECT_EQ(rowShown(dial), 1) << "the first that shows a value";
}

TEST_F(DialTest, TellsTheValueThatTheMemoryMadeOfItsOwnLast) {
    QSignalSpy told(&dial, &CDial::valueChanged);
    // The range shrinks after bind(), and the memory cuts 120 down to 100. Earlier signals may
    // tell something else, but the last has to tell 100.
    memory.add("level", 1, 1, {0, 100, 64, {}});
    dial.setValue(120);
    EXPECT_EQ(dial.value(), 100);
    EXPECT_TRUE(QTest::qWaitFor([&] { return told.last().first() == 100; }));
}

TEST_F(DialTest, JumpsToTheMouseAndStopsAtItsEnds) {
    Hand hand(dial);
    hand.press(right);
    EXPECT_EQ(level(), 102); // 240 of 300 degrees
    hand.move(bottomRight);
    EXPECT_EQ(level(), 127);
    hand.move(bottomLeft);
    EXPECT_EQ(level(), 127) << "not to the other end";
    hand.move(bottomRight);
    hand.move(top);
    EXPECT_EQ(level(), 64);
    hand.release(top);
    // A new press has no earlier position that holds it at 127, so the same point now gives the
    // low end.
    hand.click(bottomLeft);
    EXPECT_EQ(level(), 0);
    hand.press(centre);
    hand.move(top);
    EXPECT_EQ(level(), 64);
}

TEST_F(DialTest, TurnsAsFarAsTheMouseGoesAroundIt) {
    memory.knobMode = 1;
    Hand hand(dial);
    hand.press(top);
    EXPECT_EQ(level(), 64);
    hand.move(right);
    EXPECT_EQ(level(), 102);
    hand.release(right);
    EXPECT_EQ(memory.writes, 1);

    Hand finely(dial, Qt::ShiftModifier);
    finely.press(right);
    // A quarter of 90 degrees is 22.5 of 300, or about 9.5 of 127, which takes 102 down to 92.
    finely.move(top);
    EXPECT_EQ(level(), 92); // a quarter of 90 degrees
}

TEST_F(DialTest, TurnsWithAStraightDragAndReactsAtOnceAtTheEnds) {
    memory.knobMode = 2;
    Hand hand(dial);
    hand.press({5, 5});
    hand.move({15, 5});
    EXPECT_EQ(level(), 74);
    EXPECT_EQ(dial.cursor().shape(), Qt::BlankCursor);
    hand.move({45, 5});
    EXPECT_EQ(level(), 104);
    const QPoint middle(14, 14); // where the pointer is held
    EXPECT_EQ(QCursor::pos(), dial.mapToGlobal(middle));
    const QPointF before(45, 5); // comes late, from before the pointer was moved
    // Measured from the middle, this old position would look like a new move of 31 pixels to the
    // right and 9 up.
    QMouseEvent late(QEvent::MouseMove, before, dial.mapToGlobal(before), Qt::NoButton, Qt::LeftButton, {});
    QApplication::sendEvent(&dial, &late);
    EXPECT_EQ(level(), 104);
    hand.move(middle - QPoint(0, 100));
    EXPECT_EQ(level(), 127);
    // The 100 pixels before would have led to 204, but what lies beyond 127 is dropped, so two
    // pixels down give 125 at once.
    hand.move(middle + QPoint(0, 2));
    EXPECT_EQ(level(), 125);
    hand.release(middle);
    EXPECT_EQ(QCursor::pos(), dial.mapToGlobal(QPoint(5, 5)));
    EXPECT_EQ(dial.cursor().shape(), Qt::ArrowCursor);
}

TEST_F(DialTest, TakesTheWheelInPiecesAndKeys) {
    Hand hand(dial);
    hand.wheel(120);
    EXPECT_EQ(level(), 65);
    for (int i = 0; i < 3; ++i) hand.wheel(-80);
    EXPECT_EQ(level(), 63);
    // The 0 must not lose what has been gathered: 100 + 19 is one short of the 120 for a step, and
    // the 1 below completes it.
    for (const int angle : {100, 0, 19}) hand.wheel(angle); // 0 ends a gesture, or is a sideways turn
    EXPECT_EQ(level(), 63);
    hand.wheel(1);
    EXPECT_EQ(level(), 64);
    for (const int key : {Qt::Key_Up, Qt::Key_Right, Qt::Key_PageUp}) hand.key(key);
    EXPECT_EQ(level(), 76);
}

TEST_F(DialTest, CopiesItsCompanionsAndTellsTheText) {
    QSignalSpy texts(&dial, &CDial::textualValueChange);
    memory.set("level", 7);
    EXPECT_EQ(texts.last().first(), "7");

    QByteArray bytes;
    QDataStream out(&bytes, QIODevice::WriteOnly);
    dial.copyParameters(out);
    QDataStream in(bytes);
    for (const int value : {7, 3, 3}) EXPECT_EQ(TParamInfoReader(in).info.value, value);
    EXPECT_FALSE(TParamInfoReader(in).ok);
    dial.reset2AltDefaults();
    EXPECT_EQ(level(), 64);
}

TEST_F(DialTest, ShowsWhatTheMemoryMadeOfItsValue) {
    memory.add("level", 1, 1, {0, 50, 20, {}});
    dial.setValue(80);
    EXPECT_EQ(dial.value(), 50);
    // A single write shows that the dial takes over the 50 without sending it back.
    EXPECT_EQ(memory.writes, 1);
}

// Takes the keyboard from controls that the wheel has turned.
class EditorWindow : public QWidget, public IEditorExtensions {
public:
    HRESULT saveState(QVariant*) override { return E_NOTIMPL; }
    HRESULT restoreState(QVariant*) override { return E_NOTIMPL; }
    HRESULT setMemAPI(IMemAPI*) override { return E_NOTIMPL; }
    HRESULT reserved3() override { return E_NOTIMPL; }
    HRESULT ownerAddOn(IGenericEditorPluginInterface**) override { return E_NOTIMPL; }
};

class PopupDialTest : public ControlTest {
protected:
    void SetUp() override {
        memory.guideMode = true;
        memory.add("level", 1, 1, {0, 127, 64, {}, [](int value) { return QString("%1Hz").arg(value); }});
        window.resize(300, 300);
        dial.setGeometry(10, 100, 30, 30);
        dial.setPopupImage(strip(121, {90, 90}));
        dial.setnSubImages(121);
        dial.setPopupLabelRect({20, 70, 50, 12});
        dial.setReplaceBefore("Hz$");
        dial.setNamedAddress("level");
        bind();
        window.show();
        ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
    }
    // The large dial is a sibling of the small one and stays as a hidden child once it has been
    // opened. Before that this gives null, so waitFor() needs an earlier opening.
    CDial* large() {
        for (CDial* child : window.findChildren<CDial*>(Qt::FindDirectChildrenOnly))
            if (child != &dial) return child;
        return nullptr;
    }
    bool waitFor(bool open) {
        return QTest::qWaitFor([&] { return large()->isVisible() == open; });
    }

    CPopupDial dial{&window};
};

TEST_F(PopupDialTest, OpensALargeDialOverItselfThatEditsTheSameParameter) {
    QSignalSpy opened(&dial, &CPopupDial::popupOpened), closed(&dial, &CPopupDial::popupClosed);
    Hand hand(dial);
    hand.press({15, 0});
    ASSERT_TRUE(large());
    EXPECT_EQ(opened.size(), 1);
    // The small dial's middle is at (25, 115), so 90 pixels around it would begin at x -20; they
    // are moved right to 0.
    EXPECT_EQ(large()->geometry(), QRect(0, 70, 90, 90)) << "all of it within the window";
    EXPECT_TRUE(large()->hasFocus());
    EXPECT_EQ(memory.get("level"), 64);
    hand.move({30, 15});
    EXPECT_EQ(memory.get("level"), 102);
    hand.release({30, 15});
    EXPECT_EQ(closed.size(), 0) << "the mouse is still on the large one";

    Hand(*large()).click({45, 0});
    EXPECT_EQ(memory.get("level"), 64);
    EXPECT_EQ(dial.value(), 64);
    EXPECT_EQ(dial.popupLabelText(), "64");
    memory.set("level", 9);
    EXPECT_EQ(large()->value(), 9);

    Hand(*large()).move({2, 2}); // outside of its circle
    EXPECT_EQ(closed.size(), 1);
    EXPECT_TRUE(waitFor(false));
    EXPECT_TRUE(dial.hasFocus());
}

TEST_F(PopupDialTest, ClosesWithKeysAndWithItsDial) {
    for (const int key : {Qt::Key_Escape, Qt::Key_Return}) {
        dial.popupAction(true);
        Hand(*large()).key(key);
        EXPECT_TRUE(waitFor(false));
    }
    dial.popupAction(true);
    dial.hide();
    EXPECT_TRUE(waitFor(false));
}

// The dial is hidden before any release comes, so hiding itself has to end the drag and give the
// pointer back, whichever of the two dials is being turned.
TEST_F(PopupDialTest, HidingTheDialEndsADragAndClosesTheLargeOne) {
    memory.knobMode = 2;
    for (const bool inLargeOne : {false, true}) {
        dial.popupAction(true);
        CDial& dragged = inLargeOne ? *large() : dial;
        Hand hand(dragged);
        hand.press({15, 15});
        hand.move({15, 5});
        EXPECT_EQ(dragged.cursor().shape(), Qt::BlankCursor);
        dial.hide();
        EXPECT_TRUE(waitFor(false));
        EXPECT_NE(dragged.cursor().shape(), Qt::BlankCursor);
        dial.show();
    }
}

TEST_F(PopupDialTest, TheWheelTurnsTheLargeDialOnAndOn) {
    EditorWindow editor;
    editor.resize(300, 300);
    dial.setParent(&editor);
    editor.show();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&editor));
    Hand(dial).wheel(120);
    EXPECT_TRUE(editor.hasFocus());
    dial.popupAction(true);
    CDial* large = editor.findChildren<CDial*>(Qt::FindDirectChildrenOnly).last();
    Hand(*large).wheel(120);
    EXPECT_TRUE(large->hasFocus()) << "without the keyboard it closes";
    EXPECT_EQ(memory.get("level"), 66);
    // The editor would delete the dial as its child although it is a member of the fixture, so it
    // goes back to the window first.
    dial.setParent(&window);
}

// One look at large() covers both clicks, since a popup opened by the first would still be there,
// hidden. The second click does turn the small dial.
TEST_F(PopupDialTest, StaysClosedWhenTheUserWantsNoGuideOrTheRightButtonIsPressed) {
    Hand(dial).click({15, 15}, Qt::RightButton);
    memory.guideMode = false;
    Hand(dial).click({30, 15});
    EXPECT_FALSE(large());
    EXPECT_EQ(memory.get("level"), 102);
}

} // namespace
