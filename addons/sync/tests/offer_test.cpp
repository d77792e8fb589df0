// What Online Sync does to the user's work when he only presses Return.

#include "addons/sync/tests/offer.h"
#include "host/qtplugserver/hostplugin.h"

namespace {

// The instrument is switched off and on, and the user presses Return.
TEST_F(Offer, NeverReplacesTheUsersWork) {
    // Each row makes one kind of edit. The rest says what the dialog must offer once the
    // instrument has been off and on, which parameter must come through Return unchanged, and
    // which marks stand before and after it.
    const struct {
        const char* what;
        std::function<void()> edit;
        Groups offered;
        ParameterAddress parameter;
        const char* marks; // before and afterwards
    } cases[] = {
        {"nothing", [] {}, asStored, volumeOfPart, ""},
        {"a multi", [&] { console->set(volumeOfPart, 11); }, keepsCurrent, volumeOfPart, "FM"},
        {"at the panel",
         [&] {
             // A value turned at the instrument is the user's work as much as one set in the
             // editor, so the offer and the marks are those of the row above.
             atPanel({0x37, 0x02, 0x0E, 12});
         },
         keepsCurrent, volumeOfPart, "FM"},
        {"another multi",
         [&] {
             // A multi that is only chosen, not edited, puts nothing at stake. The document has
             // changed, hence F, but there is no M, and the stored directions stay.
             atPanel({0x64, 0x04, 0x00, 0x07});
         },
         asStored, volumeOfPart, "F"},
        {"settings",
         [&] { console->set(masterVolume, 13); },
         {ToInstrument, ToEditor, Off},
         masterVolume,
         "FG"},
        {"a document",
         [&] {
             console->set(volumeOfPart, 14);
             // 14 goes into the document, and loading brings it back over the 15. So 14 has to
             // survive, without a mark, as the document is again what was saved.
             EXPECT_EQ(document().DSL_saveAs(nullptr, 0), S_OK);
             console->set(volumeOfPart, 15);
             EXPECT_EQ(document().DSL_load(nullptr, 0), S_OK);
         },
         {ToInstrument, ToInstrument, Off},
         volumeOfPart,
         ""},
    };
    synchronise();
    for (const auto& [what, edit, offered, parameter, expected] : cases) {
        SCOPED_TRACE(what);
        QTest::qWait(400); // what the instrument reports just after a synchronisation is its echo
        edit();
        EXPECT_TRUE(settles());
        EXPECT_EQ(marks(), expected);
        const int value = console->get(parameter);
        switchOff();
        switchOn();
        ASSERT_TRUE(dialogOpens());
        EXPECT_EQ(groupsIn(dialog()), offered);
        synchronise();
        EXPECT_EQ(console->get(parameter), value);
        EXPECT_EQ(marks(), expected);
        // The row of the settings, for one, offers ToInstrument although 1, to the editor, is
        // stored. Such an offer must not find its way into the preferences.
        for (const auto& [isOn, toEditor] : syncPreferences)
            EXPECT_EQ(preference(toEditor), 1) << "shown, not stored";

        // A new document holds nothing of the user's, so the stored directions return. The
        // transfer after it puts both ends in step for the next row.
        document().DSL_newSession();
        ASSERT_TRUE(dialogOpens());
        EXPECT_EQ(groupsIn(dialog()), asStored) << "of a new document";
        synchronise();
    }
}

TEST_F(Offer, KnowsWhatIsBeingTyped) {
    synchronise();
    switchOff();
    frame.activateWindow();
    QTest::mouseClick(window()->findChild<QWidget*>("selectGeneral"), Qt::LeftButton);
    auto* name = window()->findChild<CNameEditor*>("voiceNameEdit");
    name->setFocus();
    QTest::keyClicks(name, "Mine");
    // The keys alone mark nothing, as the text is still in the field. By the time the dialog is
    // open it must have been taken over, or Return would replace the name.
    EXPECT_EQ(marks(), "");
    switchOn();
    ASSERT_TRUE(dialogOpens());
    EXPECT_EQ(groupsIn(dialog()), keepsCurrent);
    // The number is the index that the field is bound to. An index of 2 would give FV2.
    EXPECT_EQ(marks(), "FV" + std::to_string(name->binding.address.index));
}

// Then the program of the new mode would be replaced. After a pause, the instrument may be in another mode,
// and the editor would follow it.
TEST_F(Offer, FollowsTheModeOfTheInstrument) {
    const auto changeMode = [this](std::uint8_t mode) { atPanel({0x0A, 0x00, 0x01, mode}); };
    synchronise();
    // The edit belongs to the multi. While the instrument is in Voice mode, a transfer to the
    // editor doesn't reach it, and the stored directions stand. Once the instrument goes over to
    // Multi the same edit is at stake, and the open dialog has to turn its offer round.
    console->set(volumeOfPart, 11);
    console->set(kEditorState::kMode, EditorMode::Voice);
    ASSERT_TRUE(dialogOpens());
    EXPECT_EQ(groupsIn(dialog()), asStored);
    changeMode(EditorMode::Multi); // while the dialog is open
    EXPECT_TRUE(QTest::qWaitFor([&] { return groupsIn(dialog()) == keepsCurrent; }));
    changeMode(EditorMode::Voice);
    EXPECT_TRUE(QTest::qWaitFor([&] { return groupsIn(dialog()) == asStored; }));
    synchronise();
    switchOff();
    switchOn();
    ASSERT_TRUE(dialogOpens());
    EXPECT_EQ(groupsIn(dialog()), keepsCurrent);
    synchronise();
    changeMode(EditorMode::Multi);
    ASSERT_TRUE(dialogOpens());
    EXPECT_EQ(groupsIn(dialog()), keepsCurrent);
    synchronise();
    // Three transfers have run since the value was set, and none may have replaced it.
    EXPECT_EQ(console->get(volumeOfPart), 11);
}

TEST_F(Offer, WaitsForATransferThatIsInItsWay) {
    synchronise();
    // Holding the ready flag plays the part of a transfer under way. The dialog must hold back
    // until the flag is given back below, although the console already wants to synchronise.
    ASSERT_TRUE(console->takeReadyFlag());
    atPanel({0x0A, 0x00, 0x01, EditorMode::Voice});
    EXPECT_TRUE(QTest::qWaitFor([this] { return console->isSynchronising(); }));
    EXPECT_FALSE(dialog());
    console->setReadyFlag();
    EXPECT_TRUE(dialogOpens());
}

// The player changes the mode in the moment in which the success is shown.
TEST_F(Offer, WaitsWhereTheOtherModeHasWorkOfTheUsers) {
    const auto changeMode = [this](std::uint8_t mode) {
        cable.instrument().operate(CMA::Messages::Mode, {mode});
    };
    // The state of the bar is told by its picture. The one taken before Return shows it waiting, a
    // different one that the transfer has got on, and the same one again that the dialog is back
    // at its offer.
    const auto bar = [&] { return dialog()->findChild<CExpress*>("lblFront")->backgroundPixmap().toImage(); };
    synchronise();
    // First without an edited multi, then with one that the user gives up in the dialog. Either
    // way the edited voice of the other mode must survive.
    for (const bool givesMultiUp : {false, true}) {
        SCOPED_TRACE(givesMultiUp);
        if (givesMultiUp) console->set(volumeOfPart, 11);
        changeMode(EditorMode::Voice);
        synchronise();
        console->set(volumeOfVoice, 11);
        changeMode(EditorMode::Multi);
        ASSERT_TRUE(dialogOpens());
        EXPECT_EQ(groupsIn(dialog()), givesMultiUp ? keepsCurrent : asStored);
        dialog()->findChild<CRadioButton*>("btnCurrentPC")->click();
        const QImage waits = bar();
        // syncAbort also reports a transfer that has reached its end. The instrument changes to
        // Voice right then, and the dialog must make a new offer instead of closing.
        const auto ended = QObject::connect(console->autoSyncManager(), &CSyncManager::syncAbort, dialog(),
                                            [&] { changeMode(EditorMode::Voice); });
        press(dialog(), Qt::Key_Return);
        ASSERT_TRUE(QTest::qWaitFor([&] { return bar() != waits; }));
        EXPECT_TRUE(QTest::qWaitFor([&] { return bar() == waits; }, 20000));
        // Otherwise the next transfer would change the mode once more when it ends.
        QObject::disconnect(ended);
        QTest::qWait(100); // it would start by itself now
        ASSERT_TRUE(dialog());
        EXPECT_TRUE(dialog()->findChild<QWidget*>("btnStart")->isVisible());
        // btnCurrentPC was clicked for the multi. It doesn't count for the voice, which has an
        // edit of its own.
        EXPECT_EQ(groupsIn(dialog()), keepsCurrent);
        synchronise();
        EXPECT_EQ(console->get(volumeOfVoice), 11);
        changeMode(EditorMode::Multi);
        synchronise();
    }
}

TEST_F(Offer, LeavesVoicesThatWereLostOnTheirWay) {
    synchronise();
    preferences().setValue(Preferences::synchronisesVoices, 1);
    // Counts all voices as received, without a transfer. The voice stored next is then what sets
    // the two ends apart.
    console->usersWork().synchronised(CSyncManager::SyncFeature_AllVoices,
                                      ZentraEditorMidi::SyncDirection::Receive);
    QByteArray voice;
    console->getContentData(voice, 3, 17);
    EXPECT_EQ(console->setContentData("Mine", voice, 8, 3), S_OK);
    // The editor has accepted the voice, but sending it fails without the cable. It exists in the
    // editor alone, and the transfer after the reconnection must not replace it.
    cable.setPlugged(false);
    EXPECT_NE(console->startBulkSender(), S_OK);
    object->notify({hostPortsChanged});
    ASSERT_TRUE(QTest::qWaitFor([this] { return console->get(kEditorState::kOnline) == 0; }, 20000));
    cable.setPlugged(true);
    object->notify({hostPortsChanged});
    synchronise();
    QString name;
    console->getVoiceName(8, 3, name);
    EXPECT_TRUE(name.endsWith("Mine")) << name.toStdString();
}

// A voice's mark goes with the multi in which it was edited. V2, for the part with index 2,
// disappears when another multi is chosen at the panel, while F stays, as the document has
// changed.
TEST_F(Offer, PutsTheMarksOfAnotherMultisVoicesOut) {
    synchronise();
    QTest::qWait(400);
    console->set(kVoiceCommonParam8::kVolume.at(2), 11);
    EXPECT_EQ(marks(), "FV2");
    atPanel({0x64, 0x04, 0x00, 0x07});
    EXPECT_TRUE(settles());
    EXPECT_EQ(marks(), "F");
}

// Each mode has an edit of its own, volumeOfVoice and volumeOfPart. Giving up the one in the
// dialog must not give up the other.
TEST_F(Offer, ForgetsWhatWasTurnedForTheOtherMode) {
    const auto changeMode = [this](std::uint8_t mode) {
        cable.instrument().operate(CMA::Messages::Mode, {mode});
    };
    synchronise();
    changeMode(EditorMode::Voice);
    synchronise();
    console->set(volumeOfVoice, 11);
    changeMode(EditorMode::Multi);
    synchronise();
    console->set(volumeOfPart, 11);
    switchOff();
    switchOn();
    ASSERT_TRUE(dialogOpens());
    EXPECT_EQ(groupsIn(dialog()), keepsCurrent) << "multi";
    dialog()->findChild<CRadioButton*>("btnCurrentPC")->click();
    EXPECT_EQ(groupsIn(dialog()), asStored) << "multi given up";
    changeMode(EditorMode::Voice);
    // A fixed pause, as the dialog has to stay open through the change of mode. A wait for the new
    // offer alone could end before the dialog closed.
    QTest::qWait(2000);
    ASSERT_TRUE(dialog());
    EXPECT_EQ(console->get(kEditorState::kModeOnHardwareSide), int(EditorMode::Voice));
    EXPECT_EQ(groupsIn(dialog()), keepsCurrent) << "voice";
    synchronise();
    console->set(kEditorState::kMode, EditorMode::Voice);
    EXPECT_TRUE(QTest::qWaitFor([this] { return console->isVoiceMode(); }));
    EXPECT_EQ(console->get(volumeOfVoice), 11);
}

// A voice stored while the instrument is off exists only in the editor. Return must leave it there
// and keep the doubt about its bank; it is sent only when the user chooses so.
TEST_F(Offer, LeavesVoicesThatWereStoredOffline) {
    synchronise();
    preferences().setValue(Preferences::synchronisesVoices, 1);
    QByteArray voice, stored;
    console->getContentData(voice, 3, 17);
    switchOff();
    EXPECT_EQ(console->setContentData("Mine", voice, 8, 3), S_OK);
    switchOn();
    ASSERT_TRUE(dialogOpens());
    // The third group is that of the voices. It reads ToEditor, but the text tells only of a
    // difference, and the voice at 8, 3 must stay as it is.
    EXPECT_EQ(groupsIn(dialog()), (Groups{ToEditor, ToEditor, ToEditor}));
    EXPECT_EQ(textOfVoices(), "Banks may differ");
    synchronise();
    console->getContentData(stored, 8, 3);
    EXPECT_EQ(stored, voice);
    EXPECT_TRUE(console->mayVoiceDiffer(8, 3));
    EXPECT_FALSE(console->mayVoiceDiffer(9, 3)) << "another bank";

    // The user sends them. From then on the instrument keeps them.
    switchOff();
    switchOn();
    ASSERT_TRUE(dialogOpens());
    dialog()->findChild<CRadioButton*>("btnVoiceSonorak")->click();
    EXPECT_EQ(groupsIn(dialog()), (Groups{ToEditor, ToEditor, ToInstrument}));
    EXPECT_EQ(textOfVoices(), "PC > Sonorak");
    synchronise();
    // The last number is the program, 3, under which the voice was stored. Finding the name there
    // shows that the voice has really arrived.
    EXPECT_NE(atInstrument({0x0C, 0x0A, 0x03}).find("Mine"), std::string::npos);
    switchOff();
    switchOn();
    ASSERT_TRUE(dialogOpens());
    EXPECT_EQ(groupsIn(dialog()), (Groups{ToEditor, ToEditor, ToEditor}));

    // The same for a voice in bank 15, after the transfer to the instrument has settled the
    // earlier difference.
    console->getContentData(voice, 14, 17);
    switchOff();
    EXPECT_EQ(console->setContentData("Drums", voice, 15, 3), S_OK);
    switchOn();
    synchronise();
    console->getContentData(stored, 15, 3);
    EXPECT_EQ(stored, voice);
}

// What the instrument has stored there would be gone for good.
TEST_F(Offer, AsksBeforeBanksReplaceOtherOnes) {
    int asked = 0;
    bool agrees = false;
    // Takes the place of the message box: it counts the questions and answers with what agrees
    // holds at that moment.
    NS_Utilities::dialogs().message = [&](auto&&...) {
        ++asked;
        return agrees ? QMessageBox::Yes : QMessageBox::No;
    };
    synchronise();
    // The second row runs when the bank of the first is already known to match. It must ask all
    // the same, because of the others.
    const struct {
        const char* what;
        int feature;
        std::function<void(QWidget*)> choose;
    } cases[] = {
        {"a bank", dataSync,
         [](QWidget* shown) { shown->findChild<CPluralButtons*>("btnsNormalUserBank")->setOn(true, 1); }},
        {"all of them", onlineSync,
         [](QWidget* shown) {
             shown->findChild<COnOffButton*>("btnVoice")->setChecked(true);
             shown->findChild<CRadioButton*>("btnVoiceSonorak")->click();
         }},
    };
    for (const auto& [what, feature, choose] : cases) {
        SCOPED_TRACE(what);
        // The first round answers No, which must leave the console ready and the dialog usable,
        // and then Yes. After that transfer both ends have the same, so in the second round Return
        // starts without a question: asked is 1, then 0.
        for (const bool isKnown : {false, true}) {
            const QPointer shown = openFeature(syncAddOn, feature);
            ASSERT_TRUE(shown);
            choose(shown);
            asked = 0;
            agrees = false;
            press(shown, Qt::Key_Return);
            EXPECT_EQ(asked, !isKnown);
            if (!isKnown) {
                EXPECT_TRUE(console->isReady());
                agrees = true;
                press(shown, Qt::Key_Return);
            }
            // The dialog closes by itself, which clears the QPointer. The next round needs the
            // console ready as well.
            EXPECT_TRUE(QTest::qWaitFor([&] { return !shown && console->isReady(); }, 60000));
        }
    }
}

// The editor follows what is stored at the panel only while it is in step.
TEST_F(Offer, TellsThatVoicesWereStoredInTheInstrument) {
    const auto storeAtPanel = [&](std::uint8_t bank) {
        cable.instrument().operate(CMA::Messages::VoiceStored, {2, bank, 5});
        cable.instrument().finish();
    };
    preferences().setValue(Preferences::synchronisesVoices, 1);
    ASSERT_TRUE(dialogOpens());
    bool isStored = false;
    QObject once;
    QObject::connect(console->autoSyncManager(), &CSyncManager::syncProgress, &once, [&](int percent) {
        // percent is tested first, so isStored is set only when 60 is reached. From then on
        // std::exchange() returns true, and later steps store nothing more.
        if (percent >= 60 && !std::exchange(isStored, true)) storeAtPanel(8); // while all of them come
    });
    synchronise();
    EXPECT_TRUE(isStored);
    EXPECT_EQ(console->get(kMultiPartVoice::kProgramNumber.at(2)), 5);
    // A voice stored in the middle of the transfer may have missed it. It has to be in the editor
    // by now, so that no bank is left in doubt.
    EXPECT_FALSE(console->usersWork().mayVoicesDiffer(CSyncManager::Voice));

    preferences().setValue(Preferences::synchronisesVoices, 0);
    // Puts the console back before the synchronisation, so that storeAtPanel(9) happens while the
    // ends are out of step.
    console->set(kEditorState::kOnline, OnlineState::Found);
    console->startOnlineSync(false, false);
    ASSERT_TRUE(dialogOpens());
    EXPECT_EQ(textOfVoices(), "Sonorak > PC");
    storeAtPanel(9);
    synchronise();
    // Bank 8 is known from the first transfer. Bank 9 was changed while the dialog waited, and
    // voices weren't transferred, so the doubt stays there and the next dialog tells of it.
    EXPECT_FALSE(console->mayVoiceDiffer(8, 5));
    EXPECT_TRUE(console->mayVoiceDiffer(9, 5));
    console->startOnlineSync(false, false);
    ASSERT_TRUE(dialogOpens());
    EXPECT_EQ(textOfVoices(), "Banks may differ");
}

// The bank has come already, and the multi hasn't.
TEST_F(Offer, BringsWhatThePlayerStoresMeanwhile) {
    preferences().setValue(Preferences::synchronisesVoices, 1);
    ASSERT_TRUE(dialogOpens());
    bool isStored = false;
    QObject once;
    QObject::connect(console->autoSyncManager(), &CSyncManager::syncProgress, &once, [&](int percent) {
        // Below 90 this returns before isStored is touched. The first step at 90 or more does the
        // storing, and no other.
        if (percent < 90 || std::exchange(isStored, true)) return;
        cable.instrument().operate(CMA::Messages::MultiNumber, {7});
        cable.instrument().operate(CMA::Messages::VoiceStored, {2, 8, 5});
    });
    synchronise();
    EXPECT_TRUE(isStored);
    EXPECT_TRUE(settles());
    EXPECT_FALSE(console->mayVoiceDiffer(8, 5));
    QString name;
    console->getVoiceName(8, 5, name);
    // section(':', -1) keeps what follows the last colon, so "x:Name" would give "Name". The
    // instrument's own data must contain that name.
    EXPECT_NE(atInstrument({0x0C, 0x0A, 5}).find(name.section(':', -1).toStdString()), std::string::npos);
}

// What he turns for once must not replace all that he has stored in the instrument at the next start, when
// the editor begins with voices of its own.
TEST_F(Offer, CountsForThisTimeAndSendsNothingThatIsNew) {
    // With 1 the user turns the arrows to the instrument himself; with 0 the preferences point
    // there already. Either way a new document is first offered ToEditor, as it has nothing worth
    // sending, and the stored value stays what it was.
    for (const int stored : {1, 0}) { // to the editor
        SCOPED_TRACE(stored);
        for (const auto& [isOn, toEditor] : syncPreferences) {
            preferences().setValue(isOn, 1);
            preferences().setValue(toEditor, stored);
        }
        document().DSL_newSession();
        ASSERT_TRUE(dialogOpens());
        EXPECT_EQ(groupsIn(dialog()), (Groups{ToEditor, ToEditor, ToEditor}));
        if (stored) {
            for (const char* arrow : {"btnMasterSonorak", "btnCurrentSonorak", "btnVoiceSonorak"})
                dialog()->findChild<CRadioButton*>(arrow)->click();
        }
        synchronise();
        for (const auto& [isOn, toEditor] : syncPreferences) EXPECT_EQ(preference(toEditor), stored);

        // Both ends have the same now. Stored voices still don't go by themselves.
        switchOff();
        switchOn();
        ASSERT_TRUE(dialogOpens());
        EXPECT_EQ(groupsIn(dialog()), (stored ? Groups{ToEditor, ToEditor, ToEditor}
                                              : Groups{ToInstrument, ToInstrument, ToEditor}));
        EXPECT_EQ(textOfVoices(), "Sonorak > PC");
    }
}

// Its data come to nothing, whatever is on its way.
TEST_F(Offer, DoesNotReplaceADocumentThatIsOpenedMeanwhile) {
    preferences().setValue(Preferences::synchronisesVoices, 1);
    synchronise();
    console->set(volumeOfPart, 11);
    EXPECT_EQ(document().DSL_saveAs(nullptr, 0), S_OK);
    // Opens the dialog and turns the current group to the editor, so that a transfer would replace
    // the multi. 0 ends there; any other value starts the transfer and waits until it has come
    // that far.
    const auto startAt = [&](int percent) {
        console->set(kEditorState::kOnline, OnlineState::Found);
        console->startOnlineSync(false, false);
        ASSERT_TRUE(dialogOpens());
        dialog()->findChild<CRadioButton*>("btnCurrentPC")->click();
        if (percent == 0) return;
        press(dialog(), Qt::Key_Return);
        int progress = 0;
        const auto counted = QObject::connect(console->autoSyncManager(), &CSyncManager::syncProgress,
                                              [&](int now) { progress = now; });
        EXPECT_TRUE(QTest::qWaitFor([&] { return progress >= percent; }, 20000));
        QObject::disconnect(counted);
    };
    const struct {
        const char* what;
        std::function<void()> begin;
    } cases[] = {
        {"a line is turned", [&] { startAt(0); }},
        {"the multi comes", [&] { startAt(10); }},
        {"voices come", [&] { startAt(50); }},
        {"a chosen multi is read",
         [&] {
             shortenWaitingTimes(1); // or each pause of a slow instrument would be its silence
             QObject once;
             // The instrument turns slow just when waitBulk is emitted. The direct connection does
             // this within the signal, so the reading is still going on when the document is
             // opened.
             QObject::connect(
                 console->face(), &ZentraQObject::waitBulk, &once,
                 [&] { cable.instrument().disturb(SoftwareInstrument::Fault::Slow); }, Qt::DirectConnection);
             cable.instrument().operate(CMA::Messages::MultiNumber, {7});
             EXPECT_TRUE(QTest::qWaitFor([&] { return console->isReading(); }));
         }},
    };
    for (const auto& [what, begin] : cases) {
        SCOPED_TRACE(what);
        QTest::qWait(400); // what the instrument reports just after a synchronisation is its echo
        begin();
        const QPointer open = dialog();
        QByteArray opened, later;
        EXPECT_EQ(document().DSL_load(nullptr, 0), S_OK);
        // The document is taken down right after loading and again when the instrument has
        // delivered what was on its way. Both must be equal to the byte. Loading itself has to end
        // the transfer: the console is ready without a wait.
        EXPECT_TRUE(console->saveDocumentData(opened));
        EXPECT_TRUE(console->isReady());
        switchOn();
        cable.instrument().finish();
        QTest::qWait(300);
        EXPECT_TRUE(console->saveDocumentData(later));
        EXPECT_EQ(later, opened);
        EXPECT_EQ(console->get(volumeOfPart), 11);
        EXPECT_EQ(marks(), "");
        if (!open) console->startOnlineSync(false, false);
        ASSERT_TRUE(dialogOpens());
        // The line turned to the editor was meant for the earlier state. The loaded document goes
        // to the instrument.
        EXPECT_EQ(groupsIn(dialog()), (Groups{ToInstrument, ToInstrument, Off}));
        synchronise();
    }
}

// First the banks, as multis play voices from there. Then the multi is stored.
TEST_F(Offer, BringsABackupBackForGood) {
    constexpr int place = 5, bank = 8, lsb = 8, program = 3;
    // Joins the data of seventeen addresses, one and then one for each of the 16 parts, so that a
    // single comparison covers them all.
    const auto played = [this] {
        std::string programs = atInstrument({0x0E, 0x5F, 0x00});
        for (std::uint8_t part = 0; part < 16; ++part) programs += atInstrument({0x0E, 0x30, part});
        return programs;
    };
    preferences().setValue(Preferences::synchronisesVoices, 1);
    synchronise();
    QByteArray voice;
    console->getContentData(voice, 3, 17);
    EXPECT_EQ(console->setContentData("Mine", voice, bank, program), S_OK);
    EXPECT_EQ(console->startBulkSender(), S_OK);
    EXPECT_EQ(console->sendPartVoiceSelect(2, 63, lsb, program, true, false), S_OK);
    console->set(volumeOfPart, 11);
    EXPECT_EQ(document().DSL_saveAs(nullptr, 0), S_OK);
    const std::string saved = played();

    // The instrument is as it comes from the factory.
    document().DSL_newSession();
    ASSERT_TRUE(dialogOpens());
    // A new document is offered ToEditor. These arrows send its mix and voices instead, so that
    // "Mine" and the edited multi are lost in the instrument.
    for (const char* arrow : {"btnCurrentSonorak", "btnVoiceSonorak"})
        dialog()->findChild<CRadioButton*>(arrow)->click();
    synchronise();
    EXPECT_EQ(console->sendStoreCommandAndWait(place), S_OK);
    // Without these two checks the last comparison could succeed although nothing had been brought
    // back.
    EXPECT_EQ(atInstrument({0x0C, 0x0A, program}).find("Mine"), std::string::npos);
    EXPECT_FALSE(played() == saved);

    EXPECT_EQ(document().DSL_load(nullptr, 0), S_OK);
    console->startOnlineSync(false, false);
    ASSERT_TRUE(dialogOpens());
    // For a loaded document the voices are offered as Off, so the user has to switch them on.
    dialog()->findChild<COnOffButton*>("btnVoice")->click();
    synchronise();
    EXPECT_EQ(console->sendStoreCommandAndWait(place), S_OK);

    switchOff();
    // Going to multi 0 and back to 5 makes the instrument take up what it has stored, so the
    // comparison covers the stored multi, not just what was sent last.
    for (const std::uint8_t multi : {0, place}) atPanel({0x64, 0x04, 0x00, multi});
    switchOn();
    EXPECT_TRUE(played() == saved);
}

// Return in the dialog that stores a multi must not replace another one. The instrument begins with its first
// when it is switched on, and goes on with what the user has edited.
TEST_F(Offer, LeavesAMultiItsPlace) {
    // Tells which place the dialog proposes, or -1 for none. Each call also checks that storing is
    // offered only where there is a place.
    const auto chosenPlace = [this] {
        const QPointer store = openFeature("{3372118D-DF1E-44F0-94AF-C0DCE4C1CD2D}", storeMixing);
        const int place = store->findChild<CLibraryList*>()->currentItem();
        EXPECT_EQ(store->findChild<COnOffButton*>("btnStore")->isVisible(), place >= 0);
        store->close();
        return place;
    };
    synchronise();
    atPanel({0x64, 0x04, 0x00, 7});
    EXPECT_TRUE(settles());
    EXPECT_EQ(marks(), "F");
    EXPECT_EQ(chosenPlace(), 7);
    console->set(volumeOfPart, 11);
    switchOff();
    // The instrument is at multi 0 now, while the edited one belongs to 7. Proposing 0 after the
    // transfer would let Return replace the first multi.
    atPanel({0x64, 0x04, 0x00, 0});
    switchOn();
    synchronise();
    EXPECT_EQ(chosenPlace(), 7);

    EXPECT_EQ(document().DSL_saveAs(nullptr, 0), S_OK);
    EXPECT_EQ(document().DSL_load(nullptr, 0), S_OK);
    console->startOnlineSync(false, false);
    synchronise();
    EXPECT_EQ(chosenPlace(), -1) << "a document's multi may belong anywhere";
    EXPECT_EQ(console->sendStoreCommandAndWait(9), S_OK);
    EXPECT_TRUE(QTest::qWaitFor([&] { return chosenPlace() == 9; }));
}

// Where nothing of the user's is at stake. Otherwise the dialog waits for him.
TEST_F(Offer, StartsByItselfIfTheUserWantsThat) {
    preferences().setValue(Preferences::startsAtOnce, 1);
    synchronise(); // the first time he is asked
    switchOff();
    switchOn();
    // No key is pressed here. With nothing edited since the last transfer, this one runs by
    // itself.
    EXPECT_TRUE(isOnline());
    console->set(volumeOfPart, 11);
    switchOff();
    switchOn();
    ASSERT_TRUE(dialogOpens());
    QTest::qWait(300);
    EXPECT_TRUE(dialog()->findChild<QWidget*>("btnStart")->isVisible());
    EXPECT_FALSE(console->isSynchronised());
    EXPECT_EQ(console->get(volumeOfPart), 11);
}

// The host restores a project while the dialog is open. Setup shows the preferences themselves.
TEST_F(Offer, FollowsTheHost) {
    preferences().setValue(Preferences::synchronisesVoices, 1);
    QByteArray project;
    QDataStream saved(&project, QIODevice::WriteOnly);
    // Saved before the master group is switched off below, so that restoring it changes what the
    // open dialog shows.
    ASSERT_EQ(console->MAPI_saveViaStream(saved), S_OK);
    preferences().setValue(Preferences::synchronisesMaster, 0);
    console->startOnlineSync(false, false);
    ASSERT_TRUE(dialogOpens());
    EXPECT_EQ(groupsIn(dialog()), (Groups{Off, ToEditor, ToEditor}));
    QDataStream restored(project);
    ASSERT_EQ(console->MAPI_loadViaStream(restored), S_OK);
    EXPECT_TRUE(QTest::qWaitFor([&] {
        return groupsIn(dialog()) == Groups{ToInstrument, ToInstrument, Off};
    }));
    press(dialog(), Qt::Key_Escape);
    const QPointer settings = openFeature(syncAddOn, setup);
    ASSERT_TRUE(settings);
    // The offer made for the project doesn't show up in Setup. The master group is on again, as it
    // was when the project was saved.
    EXPECT_EQ(groupsIn(settings), (Groups{ToEditor, ToEditor, ToEditor}));
    press(settings, Qt::Key_Return);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !settings; }));
}

TEST_F(Offer, AndItsDataAreNoEdits) {
    synchronise();
    EXPECT_EQ(marks(), "");
    EXPECT_FALSE(document().DSL_documentDirty()) << "closing asks nothing";

    // The user gives up what he has edited.
    const auto giveUp = [this] {
        console->set(kEditorState::kOnline, OnlineState::Found);
        console->startOnlineSync(false, false);
        ASSERT_TRUE(dialogOpens());
        for (const char* direction : {"btnMasterPC", "btnCurrentPC"})
            dialog()->findChild<CRadioButton*>(direction)->click();
        synchronise();
    };
    console->set(masterVolume, 11);
    console->set(volumeOfPart, 11);
    console->set(volumeOfVoice.at(3), 11);
    // Each edit has its mark: G for the master volume, M for that of the part, V3 for the voice of
    // the part with index 3. Giving them up leaves F alone, as the document has still changed.
    EXPECT_EQ(marks(), "FGMV3");
    giveUp();
    EXPECT_EQ(marks(), "F");

    // The instrument's data come into a document that has a file.
    EXPECT_EQ(document().DSL_saveAs(nullptr, 0), S_OK);
    EXPECT_EQ(marks(), "");
    giveUp();
    EXPECT_EQ(marks(), "") << "they are the same";
    console->set(kEditorState::kOnline, OnlineState::Found);
    // Turned while out of step, the value comes with the next transfer. It differs from the saved
    // document, hence F, but it is no edit to be kept, hence no M.
    atPanel({0x37, 0x02, 0x0E, 12});
    giveUp();
    EXPECT_EQ(marks(), "F");

    // Without a dialog, the user goes on meanwhile.
    EXPECT_EQ(document().DSL_saveAs(nullptr, 0), S_OK);
    ASSERT_TRUE(console->autoSyncManager()->startAutomatically());
    QTest::qWait(20);
    // An edit made after the transfer would prove nothing. Made during it, the 13 must be marked
    // as the user's work.
    ASSERT_FALSE(console->isReady());
    console->set(volumeOfPart, 13);
    EXPECT_TRUE(isOnline());
    EXPECT_EQ(marks(), "FM");
}

} // namespace
