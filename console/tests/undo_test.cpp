/*
 * Checks undo and redo at two levels: with steps pushed straight into a console's memory, and with
 * steps that arise from mouse, wheel and key events on a dial. A step holds the values to go back
 * to, so a test sets the current value and pushes a buffer with the earlier one. The dial tests
 * start with pan at 40 and judge a gesture by what undo brings back.
 */
#include "console/tests/console.h"
#include "console/zentraqobject.h"
#include "widgets/cdial.h"
#include "widgets/tests/hand.h"

#include <QBuffer>
#include <QSignalSpy>
#include <QTest>
#include <QWheelEvent>

#include <gtest/gtest.h>

namespace {

constexpr ParameterAddress pan = kMultiPartParam8::kPan;

std::unique_ptr<QBuffer> stepOf(std::initializer_list<std::pair<ParameterAddress, int>> values) {
    auto records = std::make_unique<QBuffer>();
    records->open(QIODevice::WriteOnly);
    QDataStream stream(records.get());
    for (const auto& [address, value] : values) TParamInfoWriter({address, value, value}, stream);
    records->close();
    return records;
}
std::unique_ptr<QBuffer> stepOf(int value) {
    return stepOf({{pan, value}});
}

// Counting performs the steps, so the parameters end at the last step's values and the steps lie
// on the other side.
int steps(ZentraIMemAPI& console, bool undo) {
    int count = 0;
    while (console.MAPI_performUndoRedo(undo) == S_OK) ++count;
    return count;
}

TEST(Undo, TakesStepsBackAndForth) {
    Console console;
    QSignalSpy status(console->face(), &ZentraQObject::updateUndoRedoStatus);
    QSignalSpy performed(console->face(), &ZentraQObject::performedUndoRedo);
    console->set(pan, 20);
    console->MAPI_pushUndoObject(stepOf(10));
    // One signal, for undo becoming available; a push that leaves both availabilities as they were
    // sends none.
    EXPECT_EQ(status.size(), 1);
    EXPECT_EQ(console->canUndoRedo(true), S_OK);

    EXPECT_EQ(console->MAPI_performUndoRedo(true), S_OK);
    EXPECT_EQ(console->get(pan), 10);
    ASSERT_EQ(performed.size(), 1);
    EXPECT_TRUE(performed[0][0].toBool());
    EXPECT_EQ(console->MAPI_performUndoRedo(true), E_FAIL);
    EXPECT_EQ(console->MAPI_performUndoRedo(false), S_OK);
    EXPECT_EQ(console->get(pan), 20);

    console->MAPI_performUndoRedo(true);
    console->MAPI_pushUndoObject(stepOf(30));
    EXPECT_EQ(console->canUndoRedo(false), E_FAIL) << "a new edit ends what could be done again";
}

TEST(Undo, TellsWhatHasChangedOfAllThatAStepHolds) {
    Console console;
    QSignalSpy performed(console->face(), &ZentraQObject::performedUndoRedo);
    for (const int part : {0, 1, 2}) console->set(pan.at(part), 20);
    // Undo finds 20, 20, 20 and the step brings 20, 10, 20, so just index 1 changes; redo goes the
    // other way and again changes just that one.
    console->MAPI_pushUndoObject(stepOf({{pan, 20}, {pan.at(1), 10}, {pan.at(2), 20}}));
    for (const bool undo : {true, false}) {
        console->MAPI_performUndoRedo(undo);
        const auto told = performed.takeFirst()[1].value<QList<IMemAPI::TSingleBaseAddress>>();
        ASSERT_EQ(told.size(), 1);
        EXPECT_EQ(told[0].index, 1);
    }

    constexpr ParameterAddress effect = kMultiChorusParam16::kTypeIndex;
    console->set(effect, 1);
    console->MAPI_pushUndoObject(stepOf({{effect, 0}, {kMultiChorusParam16::kParameter1, 0}}));
    console->MAPI_performUndoRedo(true);
    EXPECT_EQ(performed.takeFirst()[1].value<QList<IMemAPI::TSingleBaseAddress>>().size(), 1)
        << "without an effect, its parameters mean nothing";
}

TEST(Undo, KeepsTheLastThousandDifferentSteps) {
    Console console;
    // The values alternate 6, 5, 6 and so on, so no step equals the one before it. The last, for i
    // = 1029, is 5, which makes the next push a repeat.
    for (int i = 0; i < 1030; ++i) EXPECT_TRUE(console->pushUndoBuffer(stepOf(i % 2 ? 5 : 6), true, true));
    EXPECT_FALSE(console->pushUndoBuffer(stepOf(5), true, true));
    // Of 1030 steps the oldest 6 were dropped; the repeat took the place of its equal and added
    // none.
    EXPECT_EQ(steps(*console, true), 1024);
    console->MAPI_flushUndoBuffers();
    EXPECT_EQ(console->canUndoRedo(false), E_FAIL);
}

class TurnedDial : public testing::Test {
protected:
    void SetUp() override {
        dial.setNamedAddress("FEkMultiPartParam8/kPan");
        dial.setUndoEnable(true);
        dial.resize(31, 31);
        console->assignProxyPart(&dial, 0);
        console->set(pan, 40);
        dial.show();
    }
    void wheel() {
        QWheelEvent event({15, 15}, dial.mapToGlobal(QPointF(15, 15)), {}, {0, 120}, Qt::NoButton,
                          Qt::NoModifier, Qt::NoScrollPhase, false);
        QCoreApplication::sendEvent(&dial, &event);
    }

    Console console;
    CDial dial{nullptr};
};

TEST_F(TurnedDial, IsOneStepForADragAndForABurstOfTheWheel) {
    QTest::mousePress(&dial, Qt::LeftButton, {}, {15, 15});
    // Of these 14 moves, the first to change the value uses up the snapshot taken at the press, so
    // the later ones add no step.
    for (int y = 14; y > 0; --y) QTest::mouseMove(&dial, {15, y});
    QTest::mouseRelease(&dial, Qt::LeftButton, {}, {15, 0});
    EXPECT_NE(console->get(pan), 40);
    console->MAPI_performUndoRedo(true);
    EXPECT_EQ(console->get(pan), 40);

    console->MAPI_flushUndoBuffers();
    for (int i = 0; i < 3; ++i) wheel();
    EXPECT_NE(console->get(pan), 40);
    // Ends the burst, so the three notches before it are one step and the notch after it is
    // another.
    console->face()->newUndoAction();
    wheel();
    EXPECT_EQ(steps(*console, true), 2);
    EXPECT_EQ(console->get(pan), 40);
}

// The second press may be the first that this control gets.
TEST_F(TurnedDial, IsAStepForEachPressOfADoubleClick) {
    Hand hand(dial);
    hand.click({3, 15});
    const int first = console->get(pan);
    // The first press has used its snapshot; only one taken at this press can bring back the value
    // between the two.
    hand.pressAgain({28, 15});
    hand.release({28, 15});
    ASSERT_TRUE(first != 40 && console->get(pan) != first);
    for (const int value : {first, 40}) {
        console->MAPI_performUndoRedo(true);
        EXPECT_EQ(console->get(pan), value);
    }
}

TEST_F(TurnedDial, IsTakenBackFurtherWhenControlIsPressedAgain) {
    for (int edit = 0; edit < 2; ++edit) {
        wheel();
        console->face()->newUndoAction();
    }
    for (const auto& [undo, value] : {std::pair(true, 41), {true, 40}, {false, 41}, {false, 42}}) {
        // The key press snapshots the dial. Were its burst to go on past the undo, the 42 held
        // since the first press would differ from the 41 found at the second, become a step and
        // clear redo.
        QTest::keyPress(&dial, Qt::Key_Control);
        console->MAPI_performUndoRedo(undo);
        EXPECT_EQ(console->get(pan), value);
    }
}

TEST_F(TurnedDial, GetsItsDefaultByAClickWithControl) {
    QTest::mouseClick(&dial, Qt::LeftButton, Qt::ControlModifier, {15, 15});
    EXPECT_EQ(console->get(pan), console->MAPI_getIndParamDefault(pan.block, pan.param, 0));
    console->MAPI_performUndoRedo(true);
    EXPECT_EQ(console->get(pan), 40);
}

} // namespace
