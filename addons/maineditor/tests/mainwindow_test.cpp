/*
 * Opens the editor page in a test host and checks that the window and the console behind it agree
 * on the chosen part, on copies, comparisons and saved state. Steps go in as console values, key
 * presses, clicks or slots called by name, and results are read back from the console or the
 * window. A change made in the console reaches the window through the event loop, so a step that
 * builds on one waits for the window first. Comparisons are toggled: one call shows the stored
 * values, the next call of the same slot brings the edits back.
 */
#include "addons/maineditor/mainwindow.h"
#include "addons/maineditor/tests/damagedcopies.h"
#include "console/parameternames.h"
#include "genericeditor/tests/pluginhost.h"
#include "host/memapi/editorstate.h"
#include "widgets/cnameeditor.h"
#include "widgets/cradiobutton.h"
#include "widgets/tests/hand.h"

#include <QClipboard>
#include <QLabel>
#include <QMimeData>

namespace {

constexpr int multiMode = EditorMode::Multi;

// Fixture that starts in multi mode. The window pointer holds for one opening of the page: a test
// that deactivates and reopens the page has to fetch it again through window().
class MainWindow : public PluginHost {
protected:
    // The mode is set before the window is fetched, and the assertion expects multi mode at once,
    // without waiting. The tests count on this, since parts can be chosen in that mode.
    void SetUp() override {
        PluginHost::SetUp();
        console->set(kEditorState::kMode, multiMode);
        main = static_cast<MainEditorIEditorExtensions*>(window());
        ASSERT_FALSE(main->voiceMode());
    }
    // The slot is looked up by name at run time, so a renamed slot fails here and not in the
    // build. It must take no arguments. Called from the window's own thread it runs directly, so
    // its effects can be checked on return.
    void call(const char* slot) { ASSERT_TRUE(QMetaObject::invokeMethod(main, slot)); }
    // Chooses by way of the console, as the instrument does, and returns when the window has
    // followed. Without the wait, a following Ctrl+Down would still count from the old part.
    void selectPart(int part) {
        console->set(kPartSoloParam8::kCurrentSelectPart, part);
        ASSERT_TRUE(QTest::qWaitFor([&] { return main->currentPart() == part; }));
    }
    void press(int key) { QTest::keyClick(main, Qt::Key(key), Qt::ControlModifier); }

    MainEditorIEditorExtensions* main = nullptr;
};

TEST_F(MainWindow, GoesFromPartToPartWithTheKeysAndWithTheInstrument) {
    selectPart(14);
    // Parts count from 0 to 15. From 14 the first press gives 15, and the second has to stay there
    // instead of wrapping to 0 or running past the end.
    for (const int expected : {15, 15}) {
        press(Qt::Key_Down);
        EXPECT_EQ(console->get(kPartSoloParam8::kCurrentSelectPart), expected);
        EXPECT_EQ(main->currentPart(), expected);
    }
    press(Qt::Key_Up);
    EXPECT_EQ(main->currentPart(), 14);
}

TEST_F(MainWindow, HasNothingToSaveForOneWhoOnlyLooksAround) {
    // A bound button would edit its parameter when clicked, so only the unbound ones count as
    // looking around. Visibility is asked just before each click, because an earlier click may
    // have changed what is shown.
    for (CRadioButton* button : main->findChildren<CRadioButton*>())
        if (button->isVisible() && !button->isBound()) QTest::mouseClick(button, Qt::LeftButton);
    // Guards the check after it: an edit flag of 0 would mean little if the clicks had not reached
    // the parts at all.
    EXPECT_EQ(main->currentPart(), 15);
    EXPECT_EQ(console->get(kEditFlag::kAll), 0);
}

// Mixer, tree and the knobs beside the keys, however it is chosen.
TEST_F(MainWindow, EditsTheChosenPartEverywhere) {
    // The index in the address that a control is bound to is the part it edits. TMemProxy is a
    // base beside QWidget, so the cast between the two needs dynamic_cast.
    const auto editedBy = [&](const char* control) {
        return dynamic_cast<TMemProxy*>(main->findChild<QWidget*>(control))->binding.address.index;
    };
    // Several mixers share the name and the visible one counts. Its first direct radio button
    // belongs to no part, hence the shift by one: part 9 is found at position 10.
    const auto isChosenInMixer = [&](int part) {
        const auto mixers = main->findChildren<QWidget*>("MixerL");
        const QWidget* seen = *std::ranges::find_if(mixers, &QWidget::isVisible);
        return seen->findChildren<CRadioButton*>(Qt::FindDirectChildrenOnly)[part + 1]->isChecked();
    };
    const auto goTo = [&](int mode) {
        console->set(kEditorState::kMode, mode);
        ASSERT_TRUE(QTest::qWaitFor([&] { return main->voiceMode() == (mode == EditorMode::Voice); }));
    };
    // The rows build on each other and must keep their order. Ctrl+Down gives 5 because the row
    // before left part 4, and returning to multi mode gives 9 because the mixer had chosen it
    // before voice mode, where the index is 0.
    const struct {
        const char* by;
        int part;
        std::function<void()> choose;
    } ways[] = {
        {"the instrument", 4, [&] { selectPart(4); }},       {"a key", 5, [&] { press(Qt::Key_Down); }},
        {"the mixer", 9, [&] { main->selectMultiPart(9); }}, {"the mode", 0, [&] { goTo(0); }},
        {"the other mode", 9, [&] { goTo(multiMode); }},
    };
    for (const auto& [by, part, choose] : ways) {
        SCOPED_TRACE(by);
        choose();
        for (const char* control : {"noteShift", "elementSwitchNormal", "dialCutoff"})
            EXPECT_EQ(editedBy(control), part) << control;
        // The console's own record of the selected part has to follow as well, also when the
        // choice began in the window.
        EXPECT_EQ(console->get(kEditorState::kSelectPart), part);
        EXPECT_TRUE(isChosenInMixer(part));
    }
}

// Without Return before.
TEST_F(MainWindow, StoresWhatIsBeingTypedWhenTheUserGoesOn) {
    constexpr int part = 2, copyItem = 4;
    // The key goes to the widget that has the focus, here the field being typed in, and not to the
    // window. The widget is looked up when the returned function runs, as the field has no focus
    // yet while the table is built.
    const auto with = [](Qt::Key key) {
        return [=] { QTest::keyClick(QApplication::focusWidget(), key, Qt::ControlModifier); };
    };
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"to the next part", with(Qt::Key_Down)},
        {"to the part before", with(Qt::Key_Up)},
        {"to the stored voice", with(Qt::Key_P)},
        {"to the stored multi", with(Qt::Key_M)},
        {"copying", [&] { editAction(copyItem)->trigger(); }},
    };
    cable.setPlugged(false); // an instrument would bring a dialog after a while
    main->screenShift(true);
    // Counts up twice in each pass, so no value comes back: the first pass sets 51 and types 52,
    // the next sets 53 and types 54, and the tenth types 70. A value left by an earlier pass can't
    // satisfy a later check.
    int typed = 50;
    for (const auto& [goes, goOn] : ways)
        for (const bool isName : {true, false}) {
            SCOPED_TRACE(testing::Message() << goes << ' ' << isName);
            selectPart(part);
            // Gives the volume a value other than the one about to be typed, so the final check
            // passes only if the typed text has arrived.
            console->set(kVoiceCommonParam8::kVolume.at(part), ++typed);
            main->updateMenuEnable(true);
            auto* field = main->shownEditor()->findChild<QWidget*>(isName ? "voiceNameEdit" : "textVolume");
            if (isName)
                field->setFocus();
            else
                Hand(*field).pressAgain({5, 5});
            // The name field takes the focus directly, while the volume is pressed first. Both
            // have to end in a line edit with the focus; for another widget the cast gives null
            // and the test stops.
            auto* line = qobject_cast<QLineEdit*>(QApplication::focusWidget());
            ASSERT_NE(line, nullptr);
            line->selectAll();
            QTest::keyClicks(line, QString::number(++typed));
            goOn();
            // Going to the stored voice or multi starts a comparison, during which the console
            // holds stored values. It is ended here so that the edited values are read below.
            main->cancelCompare();
            QString name;
            // Reads from the part in which the text was typed, although the window may have moved
            // to part 3 or 1 by now. Text that landed in the newly chosen part would fail the
            // check. The name is typed as digits too, so toInt() can compare it.
            console->MAPI_getStringParam(kVoiceCommon::kName.block, kVoiceCommon::kName.param, part, name);
            EXPECT_EQ(isName ? name.toInt() : console->get(kVoiceCommonParam8::kVolume.at(part)), typed);
        }
}

TEST_F(MainWindow, TellsWhatTheControlUnderThePointerEditsAlsoInTheNextPart) {
    selectPart(2);
    dynamic_cast<TMemProxy*>(main->findChild<QWidget*>("noteShift"))->showInformation();
    const auto* information = main->findChild<QLabel*>("info");
    // The text counts parts from 1, so index 2 reads "Part3". Only the first line is compared, as
    // the lines after it describe the parameter.
    EXPECT_EQ(information->text().section('\n', 0, 0), "Multi - Part3");
    // The pointer has not moved and showInformation() isn't called again: the window itself has to
    // refresh the text for the new part.
    press(Qt::Key_Down);
    EXPECT_EQ(information->text().section('\n', 0, 0), "Multi - Part4");

    auto* name = main->findChild<CNameEditor*>("voiceNameEdit");
    name->showInformation();
    name->setText("Renamed");
    EXPECT_TRUE(QTest::qWaitFor([&] { return information->text() == "Part4\nVoice Name\n  Renamed\n"; }));
}

TEST_F(MainWindow, CopiesAPartWithItsVoice) {
    selectPart(1);
    // Two different numbers tell the two levels apart: 77 belongs to the part in the multi, 78 to
    // the voice it plays. A paste has to bring both.
    console->set(kMultiPartParam8::kVolume.at(1), 77);
    console->set(kVoiceCommonParam8::kVolume.at(1), 78);
    // Decides what doCopy takes: with the focus on the mixer it is the whole part, not the item
    // chosen in the tree.
    main->setCopyFocus(CopyFocus::mixer);
    call("doCopy");
    selectPart(6);
    ASSERT_TRUE(main->canPaste());
    call("doPaste");
    EXPECT_EQ(console->get(kMultiPartParam8::kVolume.at(6)), 77);
    EXPECT_EQ(console->get(kEditFlag::kVoice.at(6)), 1) << "the voice is stored nowhere";
    EXPECT_EQ(console->get(kVoiceCommonParam8::kVolume.at(6)), 78);
    console->set(kVoiceCommonParam8::kVolume.at(6), 21);
    // The voice was pasted with volume 78 and then edited to 21. The first call shows 78, the
    // state as pasted, and the second brings 21 back.
    for (const int heard : {78, 21}) {
        call("doVoiceCompare");
        EXPECT_EQ(console->get(kVoiceCommonParam8::kVolume.at(6)), heard) << "it compares with the copy";
    }
    // Part 3 has not been edited, so its voice can be found among the stored ones. Pasting it over
    // the edited voice of part 6 must therefore clear the edit flag.
    selectPart(3);
    call("doCopy");
    selectPart(6);
    call("doPaste");
    EXPECT_EQ(console->get(kEditFlag::kVoice.at(6)), 0);
    expectNoDamagedCopyIsPasted(*main);
}

// Another multi has another voice of its own in the same place.
TEST_F(MainWindow, CopiesAPartAsItIsAlsoIntoAnotherMulti) {
    constexpr int mixing = ZentraIMemAPI::mixingVoices;
    constexpr ParameterAddress portamento = kMultiPartParam8::kPortamentoTime;
    goOnline();
    // Copies the content of a stored voice into place 0 of the multi's own voices. A second call
    // with another program replaces the voice there, which stands in for changing to another
    // multi.
    const auto storeOwn = [&](int program) {
        QByteArray voice;
        console->getContentData(voice, 8, program);
        console->setContentData("272:Own", voice, mixing, 0);
    };
    storeOwn(20);
    console->sendPartVoiceSelect(1, 63, 60, 0, true, false);
    console->set(portamento.at(1), 77);
    main->setCopyFocus(CopyFocus::mixer);
    // The value 77 is handed on from part to part: 1 to 2, 2 to 3, 3 to 4. In the last pass the
    // own voice is replaced between copying and pasting, so the place no longer holds what was
    // copied. The voice must then arrive as an edit, with the flag at 1; in the passes before, it
    // stays 0.
    for (const int part : {1, 2, 3}) {
        selectPart(part);
        call("doCopy");
        selectPart(part + 1);
        if (part == 3) storeOwn(21);
        call("doPaste");
        // The console may be busy for a while after a paste when it is online, so the results are
        // read once it is ready. The limit is 20 seconds instead of the 5 that qWaitFor allows by
        // default.
        EXPECT_TRUE(QTest::qWaitFor([&] { return console->isReady(); }, 20000));
        EXPECT_EQ(console->get(portamento.at(part + 1)), 77);
        EXPECT_EQ(console->get(kEditFlag::kVoice.at(part + 1)), part == 3);
    }
}

TEST_F(MainWindow, CopiesTheItemThatTheTreeHasChosen) {
    selectPart(1);
    console->set(kMultiPartParam8::kPortamentoTime.at(1), 77);
    // The click alone has to make the tree the source of the copy; setCopyFocus is left out on
    // purpose.
    QTest::mouseClick(main->findChild<QWidget*>("selectGeneral"), Qt::LeftButton);
    ASSERT_TRUE(main->canCopy());
    call("doCopy");
    selectPart(2);
    ASSERT_TRUE(main->canPaste());
    call("doPaste");
    EXPECT_EQ(console->get(kMultiPartParam8::kPortamentoTime.at(2)), 77);
    expectNoDamagedCopyIsPasted(*main);
}

TEST_F(MainWindow, CopiesWhatTheArrowKeysHaveGoneToInTheTree) {
    selectPart(1);
    QTest::mouseClick(main->findChild<QWidget*>("selectGeneral"), Qt::LeftButton);
    // Tells which item was copied from the name of the clipboard's first format: one that ends in
    // "part-common-general" gives "common-general". With no format the result is an empty string,
    // which matches none of the expected names.
    const auto copiedAfter = [&](Qt::Key key) {
        QTest::keyClick(QApplication::focusWidget(), key);
        call("doCopy");
        return QApplication::clipboard()->mimeData()->formats().value(0).section("part-", 1).toStdString();
    };
    EXPECT_EQ(copiedAfter(Qt::Key_Left), "common");
    EXPECT_EQ(copiedAfter(Qt::Key_Right), "common-general");
    QTest::mouseClick(main->findChild<QWidget*>("selectFilter"), Qt::LeftButton);
    // Right and the Left after it leave the same item to be copied. It takes a second Left to
    // reach the group above it.
    EXPECT_EQ(copiedAfter(Qt::Key_Right), "element-filter-type-feg");
    EXPECT_EQ(copiedAfter(Qt::Key_Left), "element-filter-type-feg");
    EXPECT_EQ(copiedAfter(Qt::Key_Left), "element");
}

TEST_F(MainWindow, OpensTheItemWhoseMenuIsAskedForAndStaysAsWideAsItIs) {
    auto* item = main->findChild<QWidget*>("selectLFO");
    QStringList entries;
    // Queued before the event is sent, because the call that opens the menu doesn't return until
    // the menu is closed. The lambda runs inside the menu's event loop, collects the entries and
    // closes the menu.
    QTimer::singleShot(0, [&] {
        QWidget* menu = QApplication::activePopupWidget();
        ASSERT_NE(menu, nullptr);
        for (const QAction* action : menu->actions()) entries << action->text();
        QTest::qWait(20);
        menu->close();
    });
    QContextMenuEvent event(QContextMenuEvent::Mouse, {5, 5}, item->mapToGlobal(QPoint(5, 5)));
    QApplication::sendEvent(item, &event);
    EXPECT_TRUE(entries.contains("&Copy"));
    EXPECT_EQ(main->shownEditor()->objectName(), "PartCommonLFO");
    // A widening would need the event loop to show itself, so it gets some time here as well as
    // while the menu is open.
    QTest::qWait(20);
    EXPECT_FALSE(main->isExpanded());
}

TEST_F(MainWindow, GoesToThePartThatTheInstrumentHasChosenWhenAComparisonHasEnded) {
    selectPart(2);
    console->set(kVoiceCommonParam8::kVolume.at(2), 21);
    call("doVoiceCompare");
    ASSERT_TRUE(main->isComparing());
    console->set(kPartSoloParam8::kCurrentSelectPart, 7);
    // Nothing is supposed to happen here, so there is no condition to wait for. A fixed pause
    // gives the window the chance to follow to part 7, which it must not do before the comparison
    // ends.
    QTest::qWait(50);
    EXPECT_EQ(main->currentPart(), 2);
    call("doVoiceCompare");
    EXPECT_EQ(main->currentPart(), 7);
}

TEST_F(MainWindow, GoesOnComparingAVoiceWhenAnotherPartGetsOne) {
    const ParameterAddress volume = kVoiceCommonParam8::kVolume.at(2);
    selectPart(2);
    console->set(volume, 21);
    call("doVoiceCompare");
    // If the stored volume were 21 as well, the last check could not tell the edit from the stored
    // voice.
    ASSERT_NE(console->get(volume), 21);
    console->sendPartVoiceSelect(5, 63, 8, 12, true, false);
    EXPECT_TRUE(main->isComparing());
    call("doVoiceCompare");
    EXPECT_EQ(console->get(volume), 21);
}

TEST_F(MainWindow, KeepsWhatIsChosenInEachTab) {
    // Goes to the other tab and back again, then asks for the selection. With the part tab shown
    // the loop runs false, true; with the other tab shown it runs true, false, so it ends where it
    // began.
    const auto isKept = [&](Selection chosen) {
        const bool ofParts = main->showsPartTab();
        for (const bool parts : {!ofParts, ofParts})
            parts ? main->selectPartTab() : main->selectADTessnetTab();
        return main->selection() == chosen;
    };
    main->selectMultiPart(4);
    EXPECT_TRUE(isKept(Selection::part));
    main->selectMultiCommon();
    EXPECT_TRUE(isKept(Selection::multiCommon));
    main->selectADTessnetTab();
    main->selectADTessnet(1);
    EXPECT_TRUE(isKept(Selection::audioInput));
    main->selectMultiCommon();
    EXPECT_TRUE(isKept(Selection::multiCommon));
}

TEST_F(MainWindow, TheWheelOverADrumKeysNameGoesToTheNextKey) {
    constexpr int drumBank = 40;
    selectPart(1);
    console->sendPartVoiceSelect(1, 63, drumBank, 0, true, false);
    auto* name = main->findChild<QWidget*>("selectDrumKey");
    // The key's name is hidden until the drum voice has arrived in the window, and a wheel turn
    // before that would meet a hidden widget.
    ASSERT_TRUE(QTest::qWaitFor([&] { return !name->isHidden(); }));
    const int before = console->get(kEditorState::kSelectElement);
    // A turn of 120 is one notch of a wheel in Qt's units, and one notch moves on by one key.
    Hand(*name).wheel(120);
    EXPECT_EQ(console->get(kEditorState::kSelectElement), before + 1);
}

TEST_F(MainWindow, InitialisesADrumKeyWithItsWaveformOnlyWhenAskedTo) {
    constexpr int drumBank = 40, part = 1;
    selectPart(part);
    console->sendPartVoiceSelect(part, 63, drumBank, 0, true, false);
    ASSERT_TRUE(QTest::qWaitFor([&] { return main->drumVoice(); }));
    const int key = console->get(kEditorState::kSelectElement);
    const ParameterAddress pan = kVoiceElementParam8::kPan.at(part).of(key);
    const ParameterAddress wave = kVoiceElementParam16::kWaveNumber.at(part).of(key);
    for (const auto& [slot, withWave] :
         {std::pair("doDrumInitializekey", false), {"doDrumInitializeKeyWithWav", true}}) {
        // Both values are set anew in each pass, as the slot before has already reset the pan. The
        // pan must change either way; the wave may leave 123 only with the second slot.
        console->set(pan, 11);
        console->set(wave, 123);
        call(slot);
        EXPECT_NE(console->get(pan), 11) << slot;
        EXPECT_EQ(console->get(wave) != 123, withWave) << slot;
    }
}

// The instrument may leave for a mode that the editor doesn't know between the two.
TEST_F(MainWindow, IsNotCoveredForAProgramThatCannotGo) {
    // From here on the console counts as busy. If the program can't be sent, sendEditedProgram()
    // has to end that state itself, or the window would go on waiting.
    main->waitBulk(true);
    EXPECT_FALSE(console->isReady());
    console->sendEditedProgram();
    EXPECT_TRUE(console->isReady());
}

TEST_F(MainWindow, MeansTheSingleVoiceInVoiceMode) {
    constexpr int initPart = 2, storeVoice = 4;
    const ParameterAddress name = kVoiceCommon::kName, volume = kVoiceCommonParam8::kVolume;
    selectPart(3);
    // Kept to show at the end that the edits made in voice mode have not reached the voice of the
    // part. In voice mode the same addresses are used with index 0.
    const int ofPart = console->get(volume.at(3));
    console->set(kEditorState::kMode, EditorMode::Voice);
    ASSERT_TRUE(QTest::qWaitFor([&] { return main->voiceMode(); }));
    console->MAPI_setStringParam(name.block, name.param, 0, "Seen");
    console->set(volume, 11);

    const QPointer store = openFeature("{3372118D-DF1E-44F0-94AF-C0DCE4C1CD2D}", storeVoice);
    EXPECT_EQ(store->findChild<CNameEditor*>("storeNameEdit")->text(), "Seen");
    QTest::keyClick(store, Qt::Key_Escape);
    const QPointer init = openFeature("{E3D8C25A-D22E-4F31-BC92-EB36645B1D80}", initPart);
    QTest::keyClick(init, Qt::Key_Return);
    EXPECT_NE(console->get(volume), 11);

    // Left open on purpose. QPointer turns null when the dialog is deleted, which is how the wait
    // below sees that the change of mode has closed it.
    const QPointer left = openFeature("{E3D8C25A-D22E-4F31-BC92-EB36645B1D80}", initPart);

    console->set(kEditorState::kMode, multiMode);
    ASSERT_TRUE(QTest::qWaitFor([&] { return !main->voiceMode() && !left; }))
        << "it means another voice there";
    EXPECT_EQ(console->get(kEditorState::kSelectPart), 3);
    EXPECT_EQ(console->get(volume.at(3)), ofPart);
}

TEST_F(MainWindow, OpensAtItsPlaceAgainAndAsNewWithADamagedOne) {
    selectPart(5);
    call("editMode");
    QVariant saved;
    main->saveState(&saved);
    selectPart(0);
    call("mixerMode");
    main->restoreState(&saved);
    EXPECT_EQ(main->currentPart(), 5);
    EXPECT_TRUE(main->isExpanded());

    // Saves with one tab shown, changes to the other and restores. The second pass leaves the
    // state of the part tab in saved, with part 5 chosen, and the damaged copies are made from
    // that.
    for (const bool parts : {false, true}) {
        parts ? main->selectPartTab() : main->selectADTessnetTab();
        main->saveState(&saved);
        parts ? main->selectADTessnetTab() : main->selectPartTab();
        main->restoreState(&saved);
        EXPECT_EQ(main->showsPartTab(), parts);
    }

    const QByteArray whole = saved.toByteArray();
    // Overwrites one field of four bytes at a time with 0x7F7F7F7F, far above any valid part or
    // input, and leaves the rest whole. Part 5 must remain in each case: it is both the saved part
    // and the one already chosen.
    for (qsizetype field = 0; field < whole.size(); field += 4) {
        SCOPED_TRACE(field);
        QVariant damaged = QByteArray(whole).replace(field, 4, QByteArray(4, '\x7F'));
        main->restoreState(&damaged);
        EXPECT_EQ(main->currentPart(), 5);
        EXPECT_LE(main->currentAudioInput(), 1);
    }
    // One byte short, the state has to be refused as a whole. Part 3 is chosen first, so a partial
    // restore would be seen as a jump to 5.
    QVariant cut = whole.chopped(1);
    selectPart(3);
    main->restoreState(&cut);
    EXPECT_EQ(main->currentPart(), 3);
}

TEST_F(MainWindow, ComparesWithWhatIsStoredAndBringsTheEditsBack) {
    const ParameterAddress volume = kMultiPartParam8::kVolume.at(2);
    const int stored = console->get(volume);
    // Flipping the lowest bit gives a neighbouring value that surely differs and stays in range:
    // 100 becomes 101, and 127 becomes 126.
    console->set(volume, stored ^ 1);
    ASSERT_TRUE(main->canMixingCompare());
    call("doMultiCompare");
    EXPECT_TRUE(main->isComparing());
    EXPECT_EQ(console->get(volume), stored);
    // While the stored values are shown, undo and store would act on them instead of on the edits,
    // so both are off.
    EXPECT_FALSE(main->canUndo());
    EXPECT_FALSE(main->canStoreMixing());
    call("doMultiCompare");
    EXPECT_FALSE(main->isComparing());
    EXPECT_EQ(console->get(volume), stored ^ 1);
}

// The keys had the fader before, and "Please wait" shows for a moment.
TEST_F(MainWindow, TakesNoKeysForWhatItCompares) {
    selectPart(2);
    console->set(kMultiPartParam8::kPan.at(2), 11);
    for (const ParameterAddress address : {kMultiPartParam8::kVolume.at(2), kSystemParam8::kMasterVolume}) {
        const auto levels = main->findChildren<QWidget*>("sliderLevel");
        // Many faders share the name, so the one wanted is known by its whole address and by being
        // visible. The same parameter may also have a fader on a page that is hidden.
        const auto found = std::ranges::find_if(levels, [&](QWidget* each) {
            const auto& at = dynamic_cast<TMemProxy*>(each)->binding.address;
            return each->isVisible() && at.block == address.block && at.param == address.param &&
                   at.index == address.index;
        });
        ASSERT_NE(found, levels.end());
        QWidget* const control = *found;
        // The focus is given before the comparison starts, because starting it is what must keep
        // the keys away from the fader.
        control->setFocus();
        call("doMultiCompare");
        ASSERT_TRUE(main->isComparing());
        const int compared = console->get(address);
        // Up and Down alone would cancel out. The second Down leaves a trace if the keys get
        // through: with steps of one, 100 would go to 101, 100 and 99.
        for (const Qt::Key key : {Qt::Key_Up, Qt::Key_Down, Qt::Key_Down}) QTest::keyClick(control, key);
        EXPECT_EQ(console->get(address), compared);
        call("doMultiCompare");
    }
}

TEST_F(MainWindow, EndsACompareWhenItIsHidden) {
    const ParameterAddress volume = kMultiPartParam8::kVolume.at(2);
    const int edited = console->get(volume) ^ 1;
    console->set(volume, edited);
    call("doMultiCompare");
    ASSERT_TRUE(main->isComparing());
    // Nothing ends the comparison here but the hiding itself. The edits must be back in the
    // console as soon as the call returns.
    page->Show(false);
    EXPECT_EQ(console->get(volume), edited);
}

TEST_F(MainWindow, EndsCleanlyInTheMiddleOfASlide) {
    for (const char* slot : {"editMode", "mixerMode"}) {
        call(slot);
        // Long enough for the slide to start and too short for it to finish, so the page is
        // deactivated while it is moving.
        QTest::qWait(30);
        page->Deactivate();
        openPage();
        main = static_cast<MainEditorIEditorExtensions*>(window());
        // A key press shows that the reopened window responds and that nothing left over from the
        // old one interferes.
        press(Qt::Key_Down);
    }
}

} // namespace
