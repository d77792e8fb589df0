// What a musician does in an evening, with Return in Online Sync whenever it is offered. Nobody's stored work
// is lost.

#include "addons/sync/tests/offer.h"
#include "host/qtplugserver/hostplugin.h"

namespace {

// Stands where other calls take a bank such as 3 or 8, so the edited multi's own voices are read
// and written like those of a bank.
constexpr int mixing = ZentraIMemAPI::mixingVoices;
// Must stay equal to the index 2 from which offer.h builds volumeOfPart, or the fader messages and
// the checks would concern different parts.
constexpr std::uint8_t part = 2;
constexpr const char* storeAddOn = "{3372118D-DF1E-44F0-94AF-C0DCE4C1CD2D}";
constexpr int storeVoice = 4;

// Acts of the user for the tests below: choose() and storeWith() work at the instrument, rename()
// and store() in the editor, plug() on the cable between them.
class Evening : public Offer {
protected:
    // The first voice that the edited multi has of its own.
    QByteArray ownVoice() {
        QByteArray voice;
        console->getContentData(voice, mixing, 0);
        return voice;
    }
    // At the panel. The editor reads it.
    QByteArray choose(std::uint8_t multi) {
        atPanel({0x64, 0x04, 0x00, multi});
        // ownVoice() has to wait for this, as the multi's data come by way of other threads; read
        // sooner, it could still give the previous multi's voice.
        EXPECT_TRUE(settles());
        return ownVoice();
    }
    // A multi gets the voice of one of its parts as its own.
    QByteArray storeWith(std::uint8_t multi, std::uint8_t part) {
        choose(multi);
        atPanel({0x70, 0x00, 0x00, part, 0x3C, 0});
        atPanel({0x70, 0x00, 0x09, multi});
        EXPECT_TRUE(settles());
        return ownVoice();
    }
    void rename(const ParameterAddress& name, const char* text) {
        console->MAPI_setStringParam(name.block, name.param, name.index, text);
    }
    void plug(bool in) {
        // The cable changes before the notice, so that whoever looks at the ports because of it
        // finds their new state.
        cable.setPlugged(in);
        object->notify({hostPortsChanged});
    }
    // By Return in the dialog that stores a voice, in the first of the user's banks.
    void store(int place) {
        console->set(kEditorState::kSelectPart, part);
        // If Return closes and deletes the dialog, the QPointer becomes null, on which the check
        // before close() relies.
        const QPointer dialog = openFeature(storeAddOn, storeVoice);
        auto* list = dialog->findChild<CLibraryList*>();
        list->selectItem(place);
        // Emitted by hand, so that the dialog hears of the choice whether or not selectItem()
        // tells it.
        emit list->selectChanged();
        press(dialog, Qt::Key_Return);
        if (dialog) dialog->close();
    }
};

// Each act meets the edited multi 5. Afterwards both it and multi 0 must have their own voices,
// which come from different parts, 2 and 4, so that a mix-up shows.
TEST_F(Evening, MultisKeepTheVoicesThatTheyHaveOfTheirOwn) {
    synchronise();
    const QByteArray ofFirst = storeWith(0, 4), ofSixth = storeWith(5, part);
    ASSERT_FALSE(ofFirst.isEmpty() || ofSixth.isEmpty() || ofFirst == ofSixth);
    const std::pair<const char*, std::function<void()>> acts[] = {
        {"switched off and on",
         [&] {
             switchOff();
             atPanel({0x64, 0x04, 0x00, 0}); // as it begins
             switchOn();
             synchronise();
         }},
        {"opened",
         [&] {
             EXPECT_EQ(document().DSL_saveAs(nullptr, 0), S_OK);
             // Takes the editor away from multi 5, so that only the document can bring its voice
             // back.
             choose(0);
             EXPECT_EQ(document().DSL_load(nullptr, 0), S_OK);
             console->startOnlineSync(false, false);
             synchronise();
         }},
        {"stored", [&] { EXPECT_EQ(console->sendStoreCommandAndWait(7), S_OK); }},
    };
    for (const auto& [what, act] : acts) {
        SCOPED_TRACE(what);
        EXPECT_TRUE(choose(5) == ofSixth);
        // Makes the multi the user's work; one that is only chosen doesn't count as such.
        console->set(volumeOfPart, 11);
        act();
        EXPECT_TRUE(settles());
        // Read without choose(), which would make the instrument send the multi again and so hide
        // a loss in the editor.
        EXPECT_TRUE(ownVoice() == ofSixth);
        EXPECT_TRUE(choose(0) == ofFirst);
    }
    EXPECT_TRUE(choose(7) == ofSixth) << "it was stored there, too";
}

// The editor, which isn't in step, doesn't follow.
TEST_F(Evening, AnotherMultiMayHaveOtherVoicesOfItsOwn) {
    const std::function<void()> acts[] = {
        [&] {
            atPanel({0x64, 0x04, 0x00, 7});
        },
        [&] { console->MAPI_MPNotify({hostMessagesLost}); }, // the plug was loose for a moment
    };
    for (const auto& act : acts) {
        synchronise();
        // Shows that the editor is sure of the voice at first; otherwise the wait below could
        // succeed on an earlier doubt.
        EXPECT_FALSE(console->mayVoiceDiffer(mixing, 0));
        console->set(kEditorState::kOnline, OnlineState::Found);
        act();
        EXPECT_TRUE(QTest::qWaitFor([&] { return console->usersWork().mayDiffer(0x3F3C00); }, 5000));
        // Brings the dialog for which synchronise() waits in the next pass. For the first pass
        // SetUp() has provided it.
        console->startOnlineSync(false, false);
    }
}

TEST_F(Evening, AVoiceIsKeptThoughThePlugComesLooseWhileItIsStored) {
    synchronise();
    // Set after the first synchronisation, which thus leaves the banks out; the one after the
    // loose plug has to carry the voice over.
    preferences().setValue(Preferences::synchronisesVoices, 1);
    storeUnseen(5, 8, 3); // so that the user is asked
    // The plug is pulled while the question is open, and the answer is still Yes, so the store
    // goes on without a connection.
    NS_Utilities::dialogs().message = [this](auto&&...) {
        plug(false);
        return QMessageBox::Yes;
    };
    rename(kVoiceCommon::kName.at(part), "Mine");
    store(3);
    // The plug goes in again only once the editor has noticed the loss, since synchronise() needs
    // the dialog that a new connection brings.
    ASSERT_TRUE(QTest::qWaitFor([this] { return console->get(kEditorState::kOnline) == 0; }, 20000));
    plug(true);
    synchronise();
    QString name;
    console->getVoiceName(8, 3, name);
    EXPECT_TRUE(name.endsWith("Mine")) << name.toStdString();
}

TEST_F(Evening, AMultiKeepsItsVoicesThoughThePlugComesLooseBeforeTheyFollowIt) {
    synchronise();
    const QByteArray ofSixth = storeWith(5, part);
    console->set(volumeOfPart, 11);
    switchOff();
    atPanel({0x64, 0x04, 0x00, 0}); // as it begins
    switchOn();
    synchronise();
    ASSERT_TRUE(ownVoice() == ofSixth);
    ASSERT_EQ(console->get(kEditFlag::kMulti), 1);
    // It is in again just before a transfer ends for which they wait.
    ASSERT_TRUE(console->takeReadyFlag());
    // The ready flag is taken, so the editor hears of this store and drops its mark, but whatever
    // needs the flag has to wait.
    atPanel({0x70, 0x00, 0x09, 7});
    ASSERT_TRUE(QTest::qWaitFor([this] { return console->get(kEditFlag::kMulti) == 0; }, 20000));
    QApplication::processEvents();
    console->set(kEditorState::kOnline, OnlineState::Offline);
    // Sleeps instead of using qWaitFor(), which would process events and let this thread begin
    // with the synchronisation too early. With at least a millisecond a turn, it gives up after 20
    // seconds or somewhat more.
    for (int i = 0; i < 20000 && console->get(kEditorState::kOnline) == OnlineState::Offline; ++i)
        QThread::msleep(1);
    QThread::msleep(100); // the synchronisation is on its way to this thread
    console->setReadyFlag();
    synchronise();
    EXPECT_TRUE(ownVoice() == ofSixth);
}

// Only where it has another voice than the editor has shown.
TEST_F(Evening, TheEditorAsksBeforeItReplacesAVoiceInTheInstrument) {
    QStringList questions;
    // Replaces the handler from SetUp(), which would say Yes; this one collects the questions and
    // declines.
    NS_Utilities::dialogs().message = [&](auto&&, auto&&, auto&&, const QString& question, auto&&...) {
        questions += question;
        return QMessageBox::No;
    };
    synchronise();
    switchOff();
    store(3); // at home, without it
    // Place 4 changes in the instrument only, while place 3 was changed in the editor only. Of the
    // two, just the former may lead to a question, and only when the user stores there.
    storeUnseen(5, 8, 4);
    switchOn();
    synchronise();
    store(20);
    EXPECT_EQ(questions, QStringList());
    store(4);
    // ASSERT rather than EXPECT, since an empty list has no questions[0].
    ASSERT_EQ(questions.size(), 1);
    EXPECT_TRUE(questions[0].startsWith("The Sonorak has \"")) << questions[0].toStdString();
    EXPECT_TRUE(questions[0].endsWith("\" there. Replace it?")) << questions[0].toStdString();
}

TEST_F(Evening, TheSettingsOfVoiceModeStayThoughOthersAreEdited) {
    // Done before the first synchronisation, so that the editor reads the 30 and doesn't have it
    // as an edit.
    atPanel({0x00, 0x20, 0x01, 30});
    synchronise();
    console->set(masterVolume, 13);
    console->set(kEditorState::kMode, EditorMode::Voice);
    synchronise();
    // The block is read from 0x00 on, so the byte set at 0x01 is the second one, at(1). Both sides
    // are checked, as either could have overwritten the other.
    EXPECT_EQ(atInstrument({0x00, 0x20, 0x00}).at(1), 30);
    EXPECT_EQ(console->get(kMultiMasterEqParam8::kEqFrequency1), 30);
}

// It is chosen while the dialog still says that all is complete.
TEST_F(Evening, APerformanceAtTheInstrumentIsLeftAlone) {
    constexpr int performance = 1;
    QObject once;
    QObject::connect(console->autoSyncManager(), &CSyncManager::syncAbort, &once, [&] {
        atPanel({0x0A, 0x00, 0x01, performance});
    });
    ASSERT_TRUE(dialogOpens());
    // The spy counts from here. The first wait needs the end of the running synchronisation; a
    // second signal within two seconds would mean that another one had begun.
    QSignalSpy ends(console->autoSyncManager(), &CSyncManager::syncAbort);
    press(dialog(), Qt::Key_Return);
    ASSERT_TRUE(ends.wait(20000));
    EXPECT_FALSE(ends.wait(2000)) << "it begins anew";
    EXPECT_EQ(console->get(kEditorState::kModeOnHardwareSide), performance);
}

// Nobody has asked about it, as the editor was in voice mode.
TEST_F(Evening, AMultiIsKeptThoughTheInstrumentHasGoneBackToItUnseen) {
    synchronise();
    console->set(volumeOfPart, 11);
    atPanel({0x0A, 0x00, 0x01, EditorMode::Voice});
    ASSERT_TRUE(dialogOpens());
    EXPECT_EQ(groupsIn(dialog()), asStored);
    // Silenced directly and not by switchOff(), which would wait until the editor notices. Here it
    // must not learn that the mode changes back.
    cable.instrument().disturb(SoftwareInstrument::Fault::Silent);
    atPanel({0x0A, 0x00, 0x01, EditorMode::Multi});
    switchOn();
    // The dialog still shows the offer for voice mode. Return must not carry that out on the
    // edited multi, but lead to an offer that keeps it.
    press(dialog(), Qt::Key_Return);
    ASSERT_TRUE(QTest::qWaitFor([&] { return dialog() && groupsIn(dialog()) == keepsCurrent; }, 20000));
    synchronise();
    EXPECT_EQ(console->get(volumeOfPart), 11);
}

TEST_F(Evening, AMultiThatIsOnlyChosenIsNotEdited) {
    synchronise();
    const std::initializer_list<std::uint8_t> before[] = {
        {0x64, 0x00, 0x00, 1, 4}, {0x64, 0x01, 0x00, 1, 3}, {0x64, 0x03, 0x00, 6}};
    // What the first message changes is gone with the choice of multi 7, so neither the mark M nor
    // the record of the user's work may keep it.
    for (const auto& act : before) {
        atPanel(act);
        atPanel({0x64, 0x04, 0x00, 7});
        EXPECT_TRUE(settles());
        EXPECT_EQ(marks(), "F");
        EXPECT_FALSE(console->usersWork().isWithin(CSyncManager::Current));
    }
}

// Where another one was stored meanwhile.
TEST_F(Evening, AStoredMultiIsTheInstruments) {
    synchronise();
    choose(5);
    console->set(volumeOfPart, 11);
    console->set(masterVolume, 13);
    EXPECT_EQ(console->sendStoreCommandAndWait(5), S_OK);
    EXPECT_EQ(console->sendStoreSystemCommand(), S_OK);
    EXPECT_TRUE(settles());
    switchOff();
    atPanel({0x37, 0x02, 0x0E, 12});
    // Multi 5 now has 12 in the instrument and 11 in the editor. The 11 was stored and is no open
    // edit, so 12 wins.
    atPanel({0x70, 0x00, 0x09, 5});
    switchOn();
    ASSERT_TRUE(dialogOpens());
    EXPECT_EQ(groupsIn(dialog()), asStored);
    synchronise();
    EXPECT_EQ(console->get(volumeOfPart), 12);

    EXPECT_EQ(console->sendStoreCommandAndWait(5), S_OK);
    EXPECT_TRUE(settles());
    switchOff();
    // Set after the store and with the instrument silent, so it is an edit again that the editor
    // alone has, and 13 must stay.
    console->set(volumeOfPart, 13);
    atPanel({0x64, 0x04, 0x00, 0});
    switchOn();
    synchronise();
    EXPECT_EQ(console->get(volumeOfPart), 13) << "edited since";
}

// One part plays a voice that the player has stored some day. The editor has another one there, as the banks
// don't travel.
TEST_F(Evening, AStoredMultiIsTheInstrumentsAlsoWithVoicesThatTheEditorLacks) {
    std::uint8_t low = 1; // of the bank, and then of the program
    storeUnseen(5, 8, 3);
    synchronise();
    choose(5);
    // The address moves on with each value: 0x3F goes to 1, 8 to 2 and 3 to 3. That selects the
    // voice which storeUnseen() has put into the instrument.
    for (const std::uint8_t value : {0x3F, 8, 3}) atPanel({0x37, part, low++, value});
    EXPECT_TRUE(settles());
    QTest::qWait(1000); // then the editor looks at it
    EXPECT_TRUE(settles());
    EXPECT_FALSE(console->isVoiceStored(part));
    EXPECT_EQ(marks(), "FM");
    EXPECT_EQ(console->sendStoreCommandAndWait(5), S_OK);
    EXPECT_TRUE(settles());
    EXPECT_FALSE(console->usersWork().isWithin(CSyncManager::Current));
}

// The user has switched off that they go there.
TEST_F(Evening, EditsStayThatTheInstrumentHasNotGotWhenItStores) {
    synchronise();
    choose(5);
    console->set(volumeOfPart, 11);
    switchOff();
    // Changed while the instrument is silent, so that the very next synchronisation leaves the
    // current data out.
    preferences().setValue(Preferences::synchronisesCurrent, 0);
    switchOn();
    synchronise();
    // The instrument stores the state that it has itself, so the command must not end the editor's
    // record of unsaved work.
    EXPECT_EQ(console->sendStoreCommandAndWait(5), S_OK);
    EXPECT_TRUE(settles());
    EXPECT_TRUE(console->usersWork().isWithin(CSyncManager::Current));
}

// The instrument begins with its first multi, which would take their place.
TEST_F(Evening, DocumentsAndOwnVoicesStayThoughTheirMultiWasStored) {
    const auto name = [this] {
        QString text;
        const auto address = kVoiceCommon::kName.at(part);
        console->MAPI_getStringParam(address.block, address.param, address.index, text);
        return text.toStdString();
    };
    synchronise();
    for (const bool isDocument : {false, true}) {
        SCOPED_TRACE(isDocument);
        // The passes use different programs, so that a name left over from the first can't satisfy
        // the second.
        const int program = isDocument ? 17 : 18;
        switchOff();
        QByteArray voice;
        console->getContentData(voice, 3, program);
        if (!isDocument) console->setContentData("Mine", voice, 8, 3); // the instrument has another one there
        // Without a document this selects bank 8, program 3, where "Mine" was just put; with one,
        // bank 3, program 17.
        console->sendPartVoiceSelect(part, 63, isDocument ? 3 : 8, isDocument ? program : 3, true, false);
        const std::string before = name();
        if (isDocument) {
            EXPECT_EQ(document().DSL_saveAs(nullptr, 0), S_OK);
        }
        switchOn();
        synchronise();
        EXPECT_EQ(console->sendStoreCommandAndWait(5), S_OK);
        EXPECT_TRUE(settles());
        switchOff();
        atPanel({0x64, 0x04, 0x00, 0});
        switchOn();
        synchronise();
        EXPECT_EQ(name(), before);
    }
}

// While the editor stays open, also in the other mode.
TEST_F(Evening, AMultiHasNoPlaceWhereThePlayerHasStoredAnotherOne) {
    const auto goTo = [this](std::uint8_t mode) {
        atPanel({0x0A, 0x00, 0x01, mode});
        synchronise();
    };
    // Once its new name has come.
    const auto losesPlug = [this] {
        // Destroyed when the lambda returns, which ends the connection, so the synchronisation
        // that follows isn't interrupted too.
        QObject once;
        QObject::connect(console->autoSyncManager(), &CSyncManager::syncNext, &once, [this](auto feature) {
            if (feature == CSyncManager::SyncFeature_CurrentData) console->MAPI_MPNotify({hostMessagesLost});
        });
        ASSERT_TRUE(dialogOpens());
        press(dialog(), Qt::Key_Return);
        EXPECT_TRUE(QTest::qWaitFor([this] { return !console->autoSyncManager()->isRunning(); }, 20000));
    };
    synchronise();
    choose(9);
    rename(kMultiCommonName::kName, "Gig");
    EXPECT_EQ(console->sendStoreCommandAndWait(9), S_OK);
    enum { Kept, Replaced, ReplacedAndPlugLost, ReplacedInVoiceMode };
    // The enumerator is also the number of the multi. Replaced, for instance, is 1: multi 1 is
    // edited, and then multi 9 is stored over it at the panel.
    for (const std::uint8_t act : {Kept, Replaced, ReplacedAndPlugLost, ReplacedInVoiceMode}) {
        SCOPED_TRACE(act);
        choose(act);
        console->set(volumeOfPart, 11);
        if (act == ReplacedInVoiceMode) goTo(EditorMode::Voice);
        switchOff();
        // The choice and the store need multi mode. The instrument leaves it again before it is
        // switched on, so the editor finds it in voice mode.
        if (act == ReplacedInVoiceMode) atPanel({0x0A, 0x00, 0x01, EditorMode::Multi});
        atPanel({0x64, 0x04, 0x00, 9});
        if (act != Kept) atPanel({0x70, 0x00, 0x09, act});
        if (act == ReplacedInVoiceMode) atPanel({0x0A, 0x00, 0x01, EditorMode::Voice});
        switchOn();
        if (act == ReplacedAndPlugLost) losesPlug();
        synchronise();
        if (act == ReplacedInVoiceMode) goTo(EditorMode::Multi);
        EXPECT_EQ(console->get(volumeOfPart), 11);
        // The edits stay in each case. Just the place is given up, as -1, lest a later store there
        // overwrite the player's multi; Kept expects its own number, 0.
        EXPECT_EQ(console->usersWork().placeOfMulti(), act == Kept ? act : -1);
    }
}

TEST_F(Evening, ARenamedMultiKeepsItsPlaceThoughTheInstrumentFallsSilentAtReturn) {
    synchronise();
    choose(5);
    rename(kMultiCommonName::kName, "Gig");
    switchOff();
    switchOn();
    ASSERT_TRUE(dialogOpens());
    cable.instrument().disturb(SoftwareInstrument::Fault::Silent);
    press(dialog(), Qt::Key_Return);
    // Waits for the start first, as the next wait could otherwise succeed before anything has run.
    // synchronise() wouldn't do, since it insists on a completed synchronisation.
    ASSERT_TRUE(QTest::qWaitFor([this] { return console->autoSyncManager()->isRunning(); }, 20000));
    ASSERT_TRUE(QTest::qWaitFor([this] { return !console->autoSyncManager()->isRunning(); }, 20000));
    EXPECT_EQ(console->usersWork().placeOfMulti(), 5);
}

// The player turns a fader, or chooses another one.
TEST_F(Evening, AMultiHasItsPlaceThoughSomethingIsDoneWhileVoicesCome) {
    // The lambda below acts when the voices' turn comes, and SetUp() has switched them off.
    preferences().setValue(Preferences::synchronisesVoices, 1);
    synchronise();
    choose(9);
    rename(kMultiCommonName::kName, "Gig");
    EXPECT_EQ(console->sendStoreCommandAndWait(9), S_OK);
    const std::vector<std::uint8_t> fader{0x37, part, 0x0E, 12}, choice{0x64, 0x04, 0x00, 9};
    for (const auto& act : {fader, choice}) {
        choose(5);
        switchOff();
        // In the pass with the fader, multi 9 is chosen beforehand and only the fader moves during
        // the synchronisation; in the other, the choice itself falls into it.
        if (act == fader) cable.instrument().operate(choice);
        switchOn();
        QObject once;
        QObject::connect(console->autoSyncManager(), &CSyncManager::syncNext, &once, [&](auto feature) {
            if (feature == CSyncManager::SyncFeature_AllVoices) cable.instrument().operate(act);
        });
        synchronise();
        EXPECT_TRUE(settles());
        EXPECT_EQ(console->usersWork().placeOfMulti(), 9);
    }
}

// Their marks are out.
TEST_F(Evening, EditedVoicesOfAMultiStayThoughItWasStored) {
    const ParameterAddress volume = kVoiceCommonParam8::kVolume.at(2);
    synchronise();
    for (const bool isOpened : {false, true}) {
        SCOPED_TRACE(isOpened);
        choose(5);
        console->set(volume, 11);
        EXPECT_EQ(document().DSL_saveAs(nullptr, 0), S_OK);
        if (isOpened) {
            EXPECT_EQ(document().DSL_load(nullptr, 0), S_OK);
            console->startOnlineSync(false, false);
            synchronise();
        }
        // With no mark lit, the editor can't tell by the marks that the 11 in the voice is missing
        // from the stored multi.
        EXPECT_EQ(marks(), "");
        EXPECT_EQ(console->sendStoreCommandAndWait(5), S_OK);
        EXPECT_TRUE(settles());
        switchOff();
        // Away and back, so that the instrument has multi 5 as stored and not as it was last
        // edited.
        atPanel({0x64, 0x04, 0x00, 0});
        atPanel({0x64, 0x04, 0x00, 5});
        switchOn();
        synchronise();
        EXPECT_EQ(console->get(volume), 11);
    }
}

// The plug came loose after the notice.
TEST_F(Evening, VoicesOfAStoredMultiStayThoughTheyWereLostOnTheirWay) {
    synchronise();
    storeWith(5, part);
    switchOff();
    QByteArray other;
    console->getContentData(other, 3, 17);
    // If both were equal, the last check would pass whichever voice had won.
    ASSERT_NE(other, ownVoice());
    console->setContentData("Mine", other, mixing, 0);
    // These two calls bring about by hand the state that a lost transfer leaves. The number is the
    // one for which mayDiffer() is asked further above.
    console->usersWork().chosen(UsersWork::Multi);
    console->usersWork().voiceKept(0x3F3C00);
    switchOn();
    synchronise();
    EXPECT_TRUE(ownVoice() == other);
}

TEST_F(Evening, WhatWasntSentIsntStored) {
    synchronise();
    console->set(volumeOfPart, 11);
    console->set(masterVolume, 13);
    EXPECT_EQ(document().DSL_saveAs(nullptr, 0), S_OK);
    // The document has 11 and 13. These edits give the instrument 12 and 14, and opening the
    // document brings the old values back in the editor alone.
    console->set(volumeOfPart, 12);
    console->set(masterVolume, 14);
    EXPECT_EQ(document().DSL_load(nullptr, 0), S_OK);
    console->startOnlineSync(false, false);
    ASSERT_TRUE(dialogOpens());
    // Both groups are on from SetUp(), so the clicks switch them off and the two sides stay
    // different.
    dialog()->findChild<COnOffButton*>("btnMaster")->click();
    dialog()->findChild<COnOffButton*>("btnCurrent")->click();
    synchronise();
    // The instrument stores its 12 and 14. The editor must not take its own 11 and 13 for stored,
    // or the next synchronisation would replace them.
    EXPECT_EQ(console->sendStoreCommandAndWait(7), S_OK);
    EXPECT_EQ(console->sendStoreSystemCommand(), S_OK);
    EXPECT_TRUE(settles());
    switchOff();
    switchOn();
    synchronise();
    EXPECT_EQ(console->get(volumeOfPart), 11);
    EXPECT_EQ(console->get(masterVolume), 13);
}

// A program that was sent has the number of another one, which a new editor reads with it.
TEST_F(Evening, StoreProposesTheOwnPlaceOnly) {
    // Gives the place that the dialog has selected on opening, or -1 for none.
    const auto proposed = [&](int feature, int ofPart = part) {
        console->set(kEditorState::kSelectPart, ofPart);
        const QPointer dialog = openFeature(storeAddOn, feature);
        const int place = dialog->findChild<CLibraryList*>()->currentItem();
        dialog->close();
        // Waits until the old dialog is deleted, so that the next call can't meet it.
        EXPECT_TRUE(QTest::qWaitFor([&] { return !dialog; }));
        return place;
    };
    const auto renameBoth = [&] {
        rename(kMultiCommonName::kName, "Mine");
        rename(kVoiceCommon::kName.at(part), "Mine");
    };
    synchronise();
    choose(5);
    store(3);
    EXPECT_EQ(proposed(storeVoice), 3);
    EXPECT_EQ(proposed(storeMixing), 5);
    renameBoth();
    EXPECT_EQ(proposed(storeVoice), 3) << "renamed";
    EXPECT_EQ(proposed(storeMixing), 5) << "renamed";
    EXPECT_EQ(document().DSL_saveAs(nullptr, 0), S_OK);
    EXPECT_EQ(proposed(storeVoice), 3) << "saved";
    EXPECT_EQ(proposed(storeMixing), 5) << "saved";
    switchOff();
    atPanel({0x64, 0x04, 0x00, 0});
    switchOn();
    synchronise(); // the instrument gets it, at its first one
    EXPECT_EQ(proposed(storeVoice), 3) << "sent";
    EXPECT_EQ(proposed(storeMixing), 5) << "sent";
    // The editor now reads back from the instrument what it had sent. The numbers read with it
    // belong to other programs, hence no place is proposed.
    document().DSL_newSession();
    synchronise();
    EXPECT_EQ(proposed(storeVoice), -1) << "read";
    EXPECT_EQ(proposed(storeMixing), -1) << "read";
    console->set(volumeOfPart, 12);
    // Goes to voice mode and back. The 12 shows that the multi has survived this, but it must not
    // have gained a place on the way.
    for (const int mode : {EditorMode::Voice, EditorMode::Multi}) {
        console->set(kEditorState::kMode, mode);
        synchronise();
    }
    EXPECT_EQ(console->get(volumeOfPart), 12);
    EXPECT_EQ(proposed(storeVoice), -1) << "after another mode";
    EXPECT_EQ(proposed(storeMixing), -1) << "after another mode";
    store(4);
    EXPECT_EQ(proposed(storeVoice), 4) << "stored";
    renameBoth();
    EXPECT_EQ(proposed(storeVoice), 4) << "stored and renamed";
    EXPECT_EQ(console->sendStoreCommandAndWait(9), S_OK);
    EXPECT_TRUE(settles());
    EXPECT_EQ(proposed(storeMixing), 9) << "stored";
    choose(7);
    EXPECT_EQ(proposed(storeMixing), 7) << "chosen";

    console->set(kEditorState::kMode, EditorMode::Voice);
    synchronise();
    // Selects program 6 for part 0, so the proposals below are asked for part 0 and not for the
    // default part.
    console->sendPartVoiceSelect(0, 63, 8, 6, true, false);
    rename(kVoiceCommon::kName, "Mine");
    EXPECT_EQ(proposed(storeVoice, 0), 6) << "a single voice, renamed";
    document().DSL_newSession();
    synchronise();
    EXPECT_TRUE(console->isVoiceMode());
    EXPECT_EQ(proposed(storeVoice, 0), -1) << "a single voice, read";
}

TEST_F(Evening, VoicesSayWhetherTheyStay) {
    synchronise();
    EXPECT_EQ(document().DSL_saveAs(nullptr, 0), S_OK);
    EXPECT_EQ(document().DSL_load(nullptr, 0), S_OK);
    console->startOnlineSync(false, false);
    ASSERT_TRUE(dialogOpens());
    // The voices are off from SetUp(), so this click switches them on, and the next one sets their
    // direction.
    dialog()->findChild<COnOffButton*>("btnVoice")->click();
    dialog()->findChild<CRadioButton*>("btnVoicePC")->click();
    EXPECT_EQ(textOfVoices(), "Sonorak > PC");
}

// ... turned for the multi, which is at stake nowhere.
TEST_F(Evening, AnArrowCountsForItsModeOnly) {
    synchronise();
    switchOff();
    switchOn();
    ASSERT_TRUE(dialogOpens());
    dialog()->findChild<CRadioButton*>("btnCurrentSonorak")->click();
    EXPECT_EQ(groupsIn(dialog()), keepsCurrent);
    atPanel({0x0A, 0x00, 0x01, EditorMode::Voice});
    // The message takes a moment to arrive. The arrow turned for the multi must then no longer
    // count, so the dialog is back at asStored.
    EXPECT_TRUE(QTest::qWaitFor([&] { return groupsIn(dialog()) == asStored; }));
}

} // namespace
