/*
 * Checks where the keys of a piano lie, which notes the mouse plays on them, and how keys stand
 * for drums that can be selected and switched. The fixture sets up a piano with parameters and a
 * drum keyboard without them, both sized like the keys in the first test. Signals are written down
 * as "+note:velocity" and "-note", and heard() returns and clears this record.
 */
#include "widgets/ckeyboard.h"
#include "widgets/tests/controltest.h"

#include <QSignalSpy>
#include <QTest>

#include <thread>

namespace {

// An octave of 91 pixels is seven white keys of 13.
constexpr PianoKeys keys{21, 108, 91, {13, 55}, {10, 32}};

TEST(PianoKeys, HaveTheirPlaces) {
    struct Case {
        int note;
        QRect upper, lower;
    };
    // A white key has a narrow part between the black ones and a full part below; a black key has
    // no lower part. Neighbours share a column at the top: note 21 covers 0 to 8, and note 22
    // begins at 8.
    const Case cases[] = {
        {21, {0, 0, 9, 32}, {0, 32, 13, 23}},   {22, {8, 0, 10, 32}, {}},
        {23, {17, 0, 9, 32}, {13, 32, 13, 23}}, {24, {26, 0, 9, 32}, {26, 32, 13, 23}},
        {26, {43, 0, 5, 32}, {39, 32, 13, 23}}, {108, {663, 0, 13, 32}, {663, 32, 13, 23}},
    };
    for (const auto& [note, upper, lower] : cases) {
        EXPECT_EQ(keys.key(note).upper, upper) << note;
        EXPECT_EQ(keys.key(note).lower, lower) << note;
    }
    // noteAt() needs a point on a key. noteOver() passes to the next key a little later, as (9,
    // 31) shows, and still finds a key for a point below the keyboard.
    const std::tuple<QPoint, int, int> points[] = {
        {{0, 0}, 21, 21},   {{9, 31}, 22, 21},  {{10, 31}, 22, 22},  {{10, 40}, 21, 21},
        {{26, 54}, 24, 23}, {{30, 80}, -1, 24}, {{700, 10}, -1, -1},
    };
    for (const auto& [point, at, over] : points) {
        EXPECT_EQ(keys.noteAt(point), at) << point.x() << ", " << point.y();
        EXPECT_EQ(keys.noteOver(point), over) << point.x() << ", " << point.y();
    }
}

class KeyboardTest : public ControlTest {
protected:
    KeyboardTest() {
        for (CKeyboard* keyboard : {&piano, static_cast<CKeyboard*>(&drums)}) {
            keyboard->resize(677, 59);
            keyboard->setNoteNumMin(21);
            keyboard->setNoteNumMax(108);
            keyboard->setOctaveWidth(91);
            keyboard->setWhiteKeySize({13, 55});
            keyboard->setBlackKeySize({10, 32});
            keyboard->setPushKeyColor(Qt::red);
            QObject::connect(keyboard, &CKeyboard::keyOn, [this](int note, int velocity) {
                played << QString("+%1:%2").arg(note).arg(velocity);
            });
            QObject::connect(keyboard, &CKeyboard::keyOff,
                             [this](int note) { played << QString("-%1").arg(note); });
        }
        // The range 0 to 72 makes 73 drums, which lie on notes 24 to 96.
        memory.add("selected", 1, 1, {0, 72, 0, {}});
        memory.add("on", 1, 2, {0, 1, 0, {}});
        piano.setElementNamedAddress("selected");
        piano.setNamedAddress("on");
        bind();
        // Each key on a drum of its own, as for a part.
        for (CSimpleNotifier* notifier : piano.findChildren<CSimpleNotifier*>())
            if (notifier->namedAddress() == "on") memory.MAPI_assignServerChannel(notifier, drumCount++);
    }
    // This takes the middle of the lower part, so it suits white keys; that of a black key is
    // empty.
    static QPoint at(int note, int y = 50) { return {keys.key(note).lower.center().x(), y}; }
    QString heard() { return std::exchange(played, {}).join(' '); }
    bool isHeld(int note) { return piano.grab().toImage().pixelColor(at(note)) == Qt::red; }
    // Beyond notes 24 to 96 the state can be -1, which would count as on here.
    QList<int> drumsOn(const CKeyboard& keyboard) {
        QList<int> on;
        for (int note = 24; note <= 96; ++note)
            if (keyboard.getElementOnOffStateValue(note)) on << note;
        return on;
    }

    CKeyboard piano{&window};
    CDrumKeyboard drums{&window};
    QStringList played;
    int drumCount = 0;
};

TEST_F(KeyboardTest, TheMousePlaysEachKeyThatItCrosses) {
    Hand hand(piano);
    hand.press(at(60));
    EXPECT_TRUE(isHeld(60));
    hand.move(at(60, 45));
    hand.move(at(62));
    hand.move({300, 200});
    // The height sets the velocity: y 16 gives 65 where y 50 gives 127. Moving up on the held key
    // does not play it again.
    hand.move(at(64, 16));
    hand.release(at(64, 0));
    EXPECT_EQ(heard(), "+60:127 -60 +62:127 -62 +64:65 -64");
    EXPECT_FALSE(isHeld(64));
    hand.press(at(60), Qt::RightButton);
    EXPECT_EQ(heard(), "");

    window.show();
    hand.press(at(60));
    window.hide();
    EXPECT_EQ(heard(), "+60:127 -60") << "no note goes on unseen";

    window.show();
    hand.press(at(60));
    QEvent dialogOpens(QEvent::WindowDeactivate);
    // A QWidget passes this event on to its visible children, so the window has to be shown first.
    QApplication::sendEvent(&window, &dialogOpens);
    EXPECT_EQ(heard(), "+60:127 -60") << "nor behind a dialog";
}

TEST_F(KeyboardTest, ShowsReceivedNotesFromAnotherThread) {
    QSignalSpy repaints(&piano, &CKeyboard::emitRecieveNoteOn);
    std::thread([&] {
        for (const int note : {60, 64, 67, 200, -1, 67}) piano.receiveNoteOn(0, note, 100);
    }).join();
    // The spy records in the thread that emits, hence the join() before its size is read. Later
    // notes ask for no repaint while one is waiting; after processEvents() note 72 asks for the
    // second.
    EXPECT_EQ(repaints.size(), 1) << "one repaint shows them all";
    QApplication::processEvents();
    for (const int note : {60, 64, 67}) EXPECT_TRUE(isHeld(note)) << note;
    std::thread([&] { piano.receiveNoteOff(0, 64, 0); }).join();
    QApplication::processEvents();
    EXPECT_FALSE(isHeld(64));
    piano.receiveNoteOn(0, 72, 100);
    EXPECT_EQ(repaints.size(), 2);
    piano.allNoteOff();
    EXPECT_FALSE(isHeld(60));
}

TEST_F(KeyboardTest, SelectsDrumsByMouseAndByReceivedNotes) {
    piano.setDrumMode(true);
    Hand(piano).click(at(60));
    EXPECT_EQ(piano.getSelectElementValue(), 60);
    // Drums count from note 24: 60 - 24 = 36.
    EXPECT_EQ(memory.get("selected"), 36);
    Hand(piano).click(at(101)); // no drum
    EXPECT_EQ(piano.getSelectElementValue(), 60);
    piano.receiveNoteOn(0, 62, 100);
    piano.receiveNoteOn(0, 64, 100);
    // A received note selects its drum later, from the event loop, and the last one wins.
    EXPECT_TRUE(QTest::qWaitFor([&] { return piano.getSelectElementValue() == 64; }));
    EXPECT_EQ(piano.convertNoteToElement(100), 76);
    EXPECT_EQ(piano.convertNoteToElement(109), -1);
}

TEST_F(KeyboardTest, AShiftDragSwitchesTheDrumsOnItsWay) {
    EXPECT_EQ(drumCount, 73);
    piano.setDrumMode(true);
    QSignalSpy changes(&piano, &CKeyboard::elementOnOffChanged);
    Hand shift(piano, Qt::ShiftModifier);
    // The hand sends a single move from 60 to 67, so the keyboard itself has to find the keys
    // between. At y 50 the way leads below the black ones.
    shift.drag(at(60), at(67));
    EXPECT_EQ(drumsOn(piano), QList<int>({60, 62, 64, 65, 67}));
    EXPECT_EQ(changes.size(), 5);
    // The first key decides for the whole drag: 67 was on, so everything on the way goes off.
    shift.drag(at(67), at(64));
    EXPECT_EQ(drumsOn(piano), QList<int>({60, 62}));
    shift.drag(at(60, 10), at(21, 10));
    EXPECT_EQ(drumsOn(piano), QList<int>({62})) << "the first one was on, the others stay off";
    EXPECT_EQ(heard(), "");

    // In compare mode a shift click switches nothing and plays the key instead.
    piano.setCompareMode(true);
    shift.click(at(72));
    EXPECT_EQ(drumsOn(piano), QList<int>({62}));
    EXPECT_EQ(heard(), "+72:127 -72");
}

TEST_F(KeyboardTest, ADrumKeyboardPlaysAndSwitchesAtOnce) {
    Hand(drums).drag(at(24), at(26));
    EXPECT_EQ(heard(), "+24:127 -24 +26:127 -26");
    EXPECT_EQ(drumsOn(drums), QList<int>({24, 26}));
    drums.allOnOff(true);
    EXPECT_EQ(drumsOn(drums).size(), 73);
    // Element 72 is the last drum, on note 72 + 24 = 96. Note 97 has none and gives -1.
    drums.setElementOnOff(72, false);
    EXPECT_EQ(drums.getElementOnOffStateValue(96), 0);
    EXPECT_EQ(drums.getElementOnOffStateValue(97), -1);
}

} // namespace
