// The edited program beside the one that it was, and the programs of both modes.

#include "console/comparebuffers.h"
#include "console/tests/console.h"
#include "console/tests/testhost.h"
#include "console/zentraqobject.h"
#include "host/memapi/editorstate.h"
#include "instrument/instrumentcable.h"

#include <gtest/gtest.h>

#include <QBuffer>
#include <QSignalSpy>
#include <QTest>

namespace {

// The volume belongs to the multi and the cutoff to the voice in part 7, so a test can tell which
// of the two a comparison takes back.
constexpr ParameterAddress volume = kMultiPartParam8::kVolume.at(7);
constexpr ParameterAddress cutoff = kVoiceElementParam8::kFilterCutoffFrequency.at(7);
constexpr ParameterAddress voiceFlag = kEditFlag::kVoice.at(7);

// edit() notes what was there, and the two checks hold the console against these notes, so what a
// test sets directly is outside them.
class Compare : public testing::Test {
protected:
    void edit(const ParameterAddress& at) {
        before.push_back({at, console->get(at)});
        // Flipping the lowest bit gives a neighbour: 100 becomes 101, and 101 becomes 100. An
        // address may be edited once in a test; after a second time its two notes contradict each
        // other, and neither check can hold.
        console->set(at, console->get(at) ^ 1);
    }
    void addUndoStep() {
        auto step = std::make_unique<QBuffer>();
        step->setData("step");
        console->MAPI_pushUndoObject(std::move(step));
    }
    bool isEdited() const {
        return std::ranges::all_of(
            before, [&](const auto& each) { return console->get(each.first) == (each.second ^ 1); });
    }
    bool isAsBefore() const {
        return std::ranges::all_of(before,
                                   [&](const auto& each) { return console->get(each.first) == each.second; });
    }

    Console console;
    std::vector<std::pair<ParameterAddress, int>> before;
};

TEST_F(Compare, PlaysTheMultiAsItWasAndBringsTheEditedOneBack) {
    edit(volume);
    edit(cutoff);
    EXPECT_EQ(console->setMultiCompare(true), S_OK);
    EXPECT_TRUE(isAsBefore());
    EXPECT_EQ(console->get(voiceFlag), 0);
    EXPECT_EQ(console->setVoiceCompare(3, true), E_FAIL) << "one at a time";
    EXPECT_EQ(console->setMultiCompare(false), S_OK);
    EXPECT_TRUE(isEdited());
    EXPECT_EQ(console->get(voiceFlag), 1);
}

TEST_F(Compare, OfAVoiceLeavesTheOthersAndEndsWithoutAWayBackWhenItIsCancelled) {
    edit(cutoff);
    // Set without a note: a comparison of the voice alone has to leave it at 11.
    console->set(volume, 11);
    EXPECT_EQ(console->setVoiceCompare(7, true), S_OK);
    EXPECT_TRUE(isAsBefore());
    EXPECT_EQ(console->get(volume), 11);
    EXPECT_EQ(console->setVoiceCompare(7, false), S_OK);
    EXPECT_TRUE(isEdited());

    // Nothing is being compared yet, and S_FALSE says so.
    EXPECT_EQ(console->cancelVoiceCompare(7), S_FALSE);
    console->setVoiceCompare(7, true);
    EXPECT_EQ(console->cancelVoiceCompare(7), S_OK);
    // The cancelled comparison has dropped the edited voice, so ending it succeeds but brings
    // nothing back.
    EXPECT_EQ(console->setVoiceCompare(7, false), S_OK);
    EXPECT_TRUE(isAsBefore());
}

TEST_F(Compare, ThatFailsMidwayChangesNothing) {
    edit(cutoff);
    // Data that are no voice make the comparison fail after it has begun, when updates could have
    // stayed off.
    console->setPartCompareData("no voice", 7);
    EXPECT_EQ(console->setVoiceCompare(7, true), E_FAIL);
    EXPECT_TRUE(isEdited());
    EXPECT_TRUE(console->MAPI_isUpdatesEnabled());
    EXPECT_EQ(console->cancelVoiceCompare(7), S_FALSE);
}

TEST_F(Compare, WorksForASingleVoiceWithWhatItTakesFromTheMulti) {
    console->switchEditorMode(EditorMode::Voice);
    // Without at() the index is 0, the part that setVoiceCompare() is given below.
    edit(kMultiPartParam8::kVolume);
    edit(kMultiReverbParam8::kReturn);
    edit(kVoiceElementParam8::kPan);
    EXPECT_EQ(console->setMultiCompare(true), E_FAIL) << "there is no multi";
    EXPECT_EQ(console->setVoiceCompare(0, true), S_OK);
    EXPECT_TRUE(isAsBefore());
    EXPECT_EQ(console->setVoiceCompare(0, false), S_OK);
    EXPECT_TRUE(isEdited());
}

TEST_F(Compare, EndsWhenTheModeChangesAndBothModesKeepTheirPrograms) {
    edit(volume);
    edit(cutoff);
    console->setMultiCompare(true);
    QSignalSpy cancelled(console->face(), &ZentraQObject::cancelCompare);
    addUndoStep();
    // The change of mode comes in the midst of a comparison: it has to end it, say so once, and
    // drop the undo step.
    console->set(kEditorState::kMode, EditorMode::Voice);
    EXPECT_TRUE(console->isVoiceMode());
    EXPECT_EQ(console->canUndoRedo(true), E_FAIL);
    EXPECT_EQ(cancelled.size(), 1);
    console->set(kMultiPartParam8::kPan, 33);
    console->set(kVoiceCommonParam8::kVolume, 12);
    EXPECT_EQ(console->get(kEditFlag::kVoice), 1);

    console->set(kEditorState::kMode, EditorMode::Multi);
    EXPECT_TRUE(isEdited());
    EXPECT_EQ(console->get(voiceFlag), 1);
    EXPECT_EQ(console->get(kEditFlag::kVoice), 0);
    // What the multi was before the edits has survived the stay in the other mode.
    EXPECT_EQ(console->setMultiCompare(true), S_OK);
    EXPECT_TRUE(isAsBefore());
    console->setMultiCompare(false);

    console->set(kEditorState::kMode, EditorMode::Voice);
    EXPECT_EQ(console->get(kMultiPartParam8::kPan), 33);
    EXPECT_EQ(console->get(kVoiceCommonParam8::kVolume), 12);
    EXPECT_EQ(console->get(kEditFlag::kVoice), 1);
    EXPECT_TRUE(console->switchEditorMode(EditorMode::Voice));
    EXPECT_EQ(console->get(kEditFlag::kVoice), 1) << "it was there already";
}

TEST_F(Compare, GoesByTheMultiThatTheInstrumentHasSent) {
    InstrumentCable cable;
    const TestHost host(*console, *cable.driver());
    const auto received = kMultiPartParam8::kVolume.at(2);
    // The order matters: 99 is set while synchronised, so the instrument has it too, and the edit
    // of the volume after the next change of state stays in the editor.
    console->set(kEditorState::kOnline, OnlineState::Synchronised);
    console->set(received, 99);
    console->set(kEditorState::kOnline, OnlineState::Found); // what follows the instrument doesn't hear
    addUndoStep();
    edit(volume);
    console->setMultiCompare(true);

    QSignalSpy cancelled(console->face(), &ZentraQObject::cancelCompare);
    console->queueBulkType(Bulk::BulkType_Mixing);
    console->receiveQueuedBulk();
    // The multi that arrives ends the comparison and is from then on the one to compare with:
    // after the 3, the comparison plays 99.
    ASSERT_TRUE(QTest::qWaitFor([&] { return !cancelled.isEmpty(); }, 20000));
    EXPECT_EQ(console->canUndoRedo(true), E_FAIL);
    EXPECT_EQ(console->setMultiCompare(false), S_OK);
    EXPECT_EQ(console->get(received), 99) << "the one before doesn't come back";
    console->set(received, 3);
    console->setMultiCompare(true);
    EXPECT_EQ(console->get(received), 99);
}

} // namespace
