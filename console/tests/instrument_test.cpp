// The editor and its instrument at work on the same programs.

#include "console/tests/console.h"
#include "console/tests/testhost.h"
#include "console/zentraqobject.h"
#include "host/memapi/editorstate.h"
#include "instrument/instrumentcable.h"
#include "widgets/cbgframe.h"
#include "widgets/cdial.h"
#include "widgets/cnameeditor.h"
#include "widgets/cvpopup.h"
#include "widgets/forms/ui_partcommongeneral.h"

#include <gtest/gtest.h>

#include <QSignalSpy>
#include <QTest>

// A part's screen on a console that is joined to an instrument by a cable. The order of the
// members matters: the host needs the console and the cable's driver, so it comes after both and
// goes before them. The constructor's body runs when all of them exist.
class AtTheInstrument : public testing::Test {
protected:
    AtTheInstrument() {
        ui.setupUi(&screen);
        console->assignProxyPart(&screen, part);
        console->set(kEditorState::kOnline, OnlineState::Synchronised);
    }

    // What the screen has to show of a voice: its category and its name.
    QStringList voiceAt(int bank, int program) {
        // The entry consists of fields with colons between them. The first is a category code, of
        // which a sixteenth is the main category, and the last is the name: a code of 35 gives
        // main category 2.
        QString entry, category;
        EXPECT_EQ(console->getVoiceName(bank, program, entry), S_OK);
        const int code = entry.section(':', 0, 0).toInt();
        console->getMainCategoryName(code / 16, category);
        return {category, entry.section(':', -1)};
    }
    QStringList shown() { return {ui.category1->text(), ui.voiceNameEdit->text()}; }

    static constexpr int part = 3;
    InstrumentCable cable;
    Console console;
    const TestHost host{*console, *cable.driver()};
    CBgFrame screen;
    Ui::PartCommonGeneral ui;
};

TEST_F(AtTheInstrument, AnotherVoiceIsShownAtOnceWhereverItIsChosen) {
    const auto before = shown();
    EXPECT_EQ(console->sendPartVoiceSelect(part, 63, 2, 10, true, false), S_OK);
    EXPECT_TRUE(QTest::qWaitFor([&] { return shown() == voiceAt(2, 10); }));
    // Without this, the wait above would also succeed if the screen had shown that voice from the
    // start.
    EXPECT_NE(shown(), before);
    EXPECT_EQ(console->get(kEditFlag::kVoice.at(part)), 0);

    QSignalSpy changed(console->face(), &ZentraQObject::voiceChanged);
    // Bank MSB 63, bank LSB 32 and program 7, each as a change of its own. The console counts this
    // bank as 14, which is why the screen is compared with voiceAt(14, 7).
    constexpr std::uint8_t selection[][4] = {
        {0x37, part, 0x01, 63}, {0x37, part, 0x02, 32}, {0x37, part, 0x03, 7}};
    for (const auto& bytes : selection) cable.instrument().operate(bytes);
    EXPECT_TRUE(QTest::qWaitFor([&] { return shown() == voiceAt(14, 7); }));
    EXPECT_FALSE(changed.isEmpty());
    EXPECT_EQ(console->get(kVoiceCommon::kType.at(part)), 1);
}

// What was edited belongs to the voice that has gone. One that an arpeggio brings goes again with that.
TEST_F(AtTheInstrument, AnotherVoiceHasNothingToTakeBack) {
    CDial volume(nullptr), type(nullptr);
    volume.setNamedAddress("FEkVoiceCommonParam8/kVolume");
    type.setNamedAddress("FEkArpeggioPartParam16/kAssignTypeSf1");
    for (CDial* dial : {&volume, &type}) console->assignProxyPart(dial, part);
    // Saving for undo has to come first, while the old value is still there. Afterwards the
    // instrument finishes and events run for 100 ms, so that its answers are in before the next
    // check.
    const auto turn = [&](CDial& dial, int value) {
        console->MAPI_save4undo(&dial);
        dial.setValue(value);
        cable.instrument().finish();
        QTest::qWait(100);
    };
    turn(volume, 50);
    EXPECT_EQ(console->canUndoRedo(true), S_OK);
    cable.instrument().operate(std::array<std::uint8_t, 4>{0x37, part, 0x03, 9});
    EXPECT_TRUE(QTest::qWaitFor([&] { return console->canUndoRedo(true) != S_OK; }));

    // From now on a new arpeggio type changes the voice too. That voice must not clear the undo
    // step of the turn that brought it, unlike the one chosen at the instrument above.
    console->set(kMultiPartParam8::kArpTypeToVoiceSwitch.at(part), 1);
    const auto before = shown();
    turn(type, 5000);
    EXPECT_NE(shown(), before);
    EXPECT_EQ(console->canUndoRedo(true), S_OK);
}

// The editor waits for one only where an arpeggio brings it.
TEST_F(AtTheInstrument, AVoiceThatIsChosenAfterAnArpeggioIsShown) {
    constexpr int ofUser = 8192, ofFactory = 5000;
    console->set(kMultiPartParam8::kArpTypeToVoiceSwitch.at(part), 1);
    std::uint8_t program = 9;
    // In neither round is the screen to wait for a voice from the arpeggio: the first has one of
    // the user, the second a factory one while program changes aren't received. The program goes
    // on to 10 and then 11, so the second round can't succeed with what the first has left on the
    // screen.
    for (const auto& [arpeggio, receives] : {std::pair(ofUser, 1), {ofFactory, 0}}) {
        console->set(kMultiPartParam8::kReceiveProgramChange.at(part), receives);
        console->set(kArpeggioPartParam16::kAssignTypeSf1.at(part), arpeggio);
        cable.instrument().operate({0x37, part, 0x03}, {++program});
        EXPECT_TRUE(QTest::qWaitFor([&] { return shown() == voiceAt(0, program); })) << arpeggio;
    }
}
