/*
 * Tests the dialog that stores the voice of a part. The fixture puts the editor into multi mode
 * with part 2 selected and counts the messages shown. open() gives the voice a name and chooses
 * place 3 of bank 8, and store() confirms with the Return key. The tests then look at the name in
 * the editor, the edit flag, the bytes at the instrument and whether the dialog has gone.
 */
#include "console/waitingtime.h"
#include "genericeditor/tests/pluginhost.h"
#include "host/memapi/editorstate.h"
#include "utilities/dialogs.h"
#include "widgets/clibrarylist.h"
#include "widgets/cnameeditor.h"
#include "widgets/conoffbutton.h"

#include <QTimer>

namespace {

constexpr int multiMode = EditorMode::Multi, part = 2, bank = 8, place = 3;

class StoreVoice : public PluginHost {
protected:
    void SetUp() override {
        PluginHost::SetUp();
        console->set(kEditorState::kMode, multiMode);
        console->set(kEditorState::kSelectPart, part);
        NS_Utilities::dialogs().message = [this](auto&&...) {
            ++messages;
            return QMessageBox::Ok;
        };
    }
    void TearDown() override {
        shortenWaitingTimes(1);
        NS_Utilities::dialogs() = usual;
        PluginHost::TearDown();
    }

    // A voice called so is to go to the place.
    void open(const char* name) {
        dialog = openFeature("{3372118D-DF1E-44F0-94AF-C0DCE4C1CD2D}", 4);
        ASSERT_TRUE(dialog);
        auto* list = dialog->findChild<CLibraryList*>();
        dialog->findChild<CNameEditor*>("storeNameEdit")->setText(name);
        // Has to be read before selectItem() replaces the dialog's own proposal.
        proposed = list->currentItem();
        list->selectItem(place);
        emit list->selectChanged();
        ASSERT_TRUE(dialog->findChild<COnOffButton*>("btnStore")->isVisible());
    }
    void store() { QTest::keyClick(dialog, Qt::Key_Return); }
    bool isClosed() {
        // The dialog is deleted when it closes, which clears the QPointer. That can take some
        // turns of the event loop, hence the wait.
        return QTest::qWaitFor([this] { return !dialog; });
    }
    bool isEdited() { return console->get(kEditFlag::kVoice.at(part)); }

    const NS_Utilities::Dialogs usual = NS_Utilities::dialogs();
    QPointer<QWidget> dialog;
    int messages = 0;
    int proposed = -1; // the place that the dialog opens with
};

// At the second time, the instrument has another one there than the editor.
TEST_F(StoreVoice, KeepsTheNamedVoiceOfThePartInTheChosenPlaceHereAndAtTheInstrument) {
    NS_Utilities::dialogs().message = [this](auto&&...) {
        ++messages;
        return QMessageBox::Yes;
    };
    // The first round is offline and ends by going online, so the second one meets the instrument.
    // By then the part plays program 3, which is why the dialog proposes that place.
    for (const char* name : {"Offline Voice", "Online Voice"}) {
        open(name);
        EXPECT_TRUE(isEdited());
        store();
        EXPECT_TRUE(isClosed());
        QString stored;
        EXPECT_EQ(console->getVoiceName(bank, place, stored), S_OK);
        EXPECT_TRUE(stored.endsWith(name)) << stored.toStdString();
        EXPECT_FALSE(isEdited());
        EXPECT_EQ(console->get(kMultiPartVoice::kProgramNumber.at(part)), place);
        if (console->get(kEditorState::kOnline) != OnlineState::Synchronised) goOnline();
    }
    EXPECT_EQ(proposed, place) << "its own";
    // Only the round online asks.
    EXPECT_EQ(messages, 1);
    EXPECT_NE(atInstrument({0x0C, 0x0A, place}).find("Online Voice"), std::string::npos);
}

TEST_F(StoreVoice, SaysSoWhenTheInstrumentIsSilentAndCanBeTriedAgain) {
    goOnline();
    open("Mine");
    cable.instrument().disturb(SoftwareInstrument::Fault::Silent);
    // Shortened after going online, so that just the wait for the silent instrument runs out
    // early. The normal times come back before the second attempt, which needs a real answer.
    shortenWaitingTimes(20);
    store();
    EXPECT_EQ(messages, 1);
    ASSERT_TRUE(dialog);
    EXPECT_TRUE(dialog->isVisible());
    EXPECT_TRUE(isEdited());

    shortenWaitingTimes(1);
    cable.instrument().disturb(SoftwareInstrument::Fault::None);
    store();
    EXPECT_TRUE(isClosed());
    EXPECT_FALSE(isEdited());
    EXPECT_NE(atInstrument({0x0C, 0x0A, place}).find("Mine"), std::string::npos);
}

TEST_F(StoreVoice, AsksBeforeItReplacesAVoiceThatTheEditorHasNotSeen) {
    goOnline();
    storeUnseen(2, bank, place);
    for (const auto answer : {QMessageBox::No, QMessageBox::Yes}) {
        const bool replaces = answer == QMessageBox::Yes;
        // The sixth argument is the default button. It has to be No, so that a hasty Return
        // doesn't replace a voice.
        NS_Utilities::dialogs().message = [&](auto&&, auto&&, auto&&, auto&&, auto&&, auto usual) {
            ++messages;
            EXPECT_EQ(usual, QMessageBox::No);
            return answer;
        };
        messages = 0;
        open("Mine");
        store();
        EXPECT_EQ(messages, 1);
        // After Yes the dialog may be hidden but not yet deleted; both count as closed.
        EXPECT_EQ(!dialog || dialog->isHidden(), replaces);
        QString stored;
        console->getVoiceName(bank, place, stored);
        EXPECT_EQ(stored.endsWith("Mine"), replaces);
        EXPECT_EQ(atInstrument({0x0C, 0x0A, place}).find("Mine") != std::string::npos, replaces);
        if (replaces) continue;
        // After No it is still open and has to go before the next round opens another.
        dialog->close();
        EXPECT_TRUE(isClosed());
    }
}

TEST_F(StoreVoice, OpensWithTheKeysInItsList) {
    open("Mine");
    auto* list = dialog->findChild<CLibraryList*>();
    ASSERT_EQ(QApplication::focusWidget(), list);
    QTest::keyClick(list, Qt::Key_Down);
    EXPECT_EQ(list->currentItem(), place + 1);
    dialog->close();
}

// While it waits for the instrument, somebody changes the mode there.
TEST_F(StoreVoice, LeavesTheVoiceOfAnotherModeAsItIs) {
    goOnline();
    open("Mine");
    const auto setMode = [&](std::uint8_t mode) { cable.instrument().operate(CMA::Messages::Mode, {mode}); };
    // Slow answers keep store() waiting long enough for the timer to fire after 20 ms, in the
    // middle of the transfer.
    cable.instrument().disturb(SoftwareInstrument::Fault::Slow);
    QTimer::singleShot(20, [&] { setMode(0); });
    store();
    cable.instrument().disturb(SoftwareInstrument::Fault::None);
    EXPECT_TRUE(isClosed());
    EXPECT_TRUE(QTest::qWaitFor([&] { return console->isVoiceMode() && console->isReady(); }, 20000));
    goOnline();
    // The lock must be released although the transfer was interrupted.
    EXPECT_FALSE(console->isMenuBarLocked());
}

} // namespace
