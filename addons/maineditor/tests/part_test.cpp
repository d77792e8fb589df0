/*
 * Checks the screens that edit a part: which controls they show, what they are bound to, and how
 * copy, paste and undo work from them. A test opens a screen by clicking its item in the tree and
 * then looks up controls by name within the shown screen. Values are set or read in the console,
 * and the screens follow through the event loop, hence the waits. Pages of an element are opened
 * after an element has been chosen.
 */
#include "addons/maineditor/ceditor.h"
#include "addons/maineditor/mainwindow.h"
#include "console/parameternames.h"
#include "genericeditor/tests/pluginhost.h"
#include "widgets/cexpress.h"
#include "widgets/ckeyboard.h"
#include "widgets/clabeldisplay.h"
#include "widgets/cpluralbuttons.h"
#include "widgets/cpopupdial.h"
#include "widgets/cradiobutton.h"
#include "widgets/cvpopup.h"
#include "widgets/tests/hand.h"

#include <QApplication>

namespace {

constexpr int singleVoice = 0, multi = 5;

// Fixture in multi mode. Its helpers work on the screen shown at the moment of the call, so the
// result of a lookup belongs to that screen and is fetched again after another one is opened.
class PartScreens : public PluginHost {
protected:
    void SetUp() override {
        PluginHost::SetUp();
        console->set(kEditorState::kMode, multi);
        main = static_cast<MainEditorIEditorExtensions*>(window());
    }
    // The click acts at once, so the editor returned is the one that the item has opened. The item
    // must exist in the tree, as the lookup isn't checked.
    CEditor& open(const char* item) {
        main->findChild<CRadioButton*>(item)->click();
        return *main->shownEditor();
    }
    void selectPart(int part) {
        console->set(kPartSoloParam8::kCurrentSelectPart, part);
        ASSERT_TRUE(QTest::qWaitFor([&] { return main->currentPart() == part; }));
    }
    template <class Control = QWidget>
    Control* control(const char* name) {
        // Searches the shown screen alone, because the same name can also occur on others. Gives
        // null if the control isn't there or has another type.
        return main->shownEditor()->findChild<Control*>(name);
    }
    // Asks whether the control would be seen if its screen were, so the answer doesn't depend on
    // whether the window is open that far. A missing control counts as not shown.
    bool shows(const char* name) { return control(name) && control(name)->isVisibleTo(main->shownEditor()); }

    MainEditorIEditorExtensions* main = nullptr;
};

// The order counts: selectElement3 stands before the pages that belong to an element, so that
// these have one to show.
constexpr const char* items[] = {
    "selectGeneral",   "selectArpeggiator",     "selectControlSet", "selectLFO",
    "selectElement3",  "selectOscillatorPitch", "selectFilter",     "selectFilterScale",
    "selectAmplitude", "selectAmplitudeScale",  "selectLFOEQ",      "selectElementAll"};

TEST_F(PartScreens, FindAllTheirParametersInBothModes) {
    for (const int mode : {multi, singleVoice}) {
        console->set(kEditorState::kMode, mode);
        ASSERT_TRUE(QTest::qWaitFor([&] { return main->voiceMode() == (mode == singleVoice); }));
        for (const char* item : items) {
            CEditor& screen = open(item);
            for (const QObject* object : screen.findChildren<QObject*>()) {
                // Proxies without a named address have nothing to find and are passed over. A name
                // that is given but leads to no binding is the failure looked for, such as one
                // that the console doesn't know.
                const auto* proxy = dynamic_cast<const TMemProxy*>(object);
                EXPECT_FALSE(proxy && !proxy->namedAddress().isEmpty() && !proxy->isBound())
                    << item << ": " << qPrintable(proxy->namedAddress());
            }
        }
    }
}

// Captions and fields are part of the pages that lie behind the controls.
TEST_F(PartScreens, LookTheSameWheneverTheyAreOpened) {
    // The picture behind the controls, without the controls themselves.
    const auto page = [](const CEditor& screen) { return screen.backgroundPixmap().toImage(); };
    main->editMode();
    for (const int mode : {multi, singleVoice}) {
        console->set(kEditorState::kMode, mode);
        ASSERT_TRUE(QTest::qWaitFor([&] { return main->voiceMode() == (mode == singleVoice); }));
        // Several rounds bring each screen back after all the others have been shown, so something
        // left over from an earlier opening would be noticed.
        for (int time = 1; time <= 3; ++time)
            for (const char* item : items) {
                CEditor& screen = open(item);
                const QImage opened = page(screen);
                // Shows and hides the controls once more with nothing changed. The page must come
                // out the same, pixel by pixel, or captions would pile up or vanish over time.
                screen.widgetShowHide();
                EXPECT_EQ(opened, page(screen)) << item << ", time " << time << ", mode " << mode;
            }
    }
}

TEST_F(PartScreens, ShowOnlyWhatTheVoiceHas) {
    open("selectGeneral");
    EXPECT_TRUE(shows("detune"));
    console->set(kVoiceCommonParam8::kMicroTuningScale, 1);
    EXPECT_TRUE(QTest::qWaitFor([&] { return shows("microTuningRoot"); }));
    console->set(kMultiPartParam8::kOutputSelect, 1);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !shows("choSend"); }));

    // The filter page belongs to an element, so one is chosen first.
    open("selectElement1");
    open("selectFilter");
    struct Type {
        int number;
        bool resonance, distance, hpf;
    };
    // The types cover the combinations that matter: 0 has resonance alone, 5 the high-pass
    // controls, 13 resonance with distance, and 18 none of them.
    for (const auto& [type, resonance, distance, hpf] : {Type{0, true, false, false},
                                                         {5, false, false, true},
                                                         {13, true, true, false},
                                                         {18, false, false, false}}) {
        control<CVPopup>("filterType")->setValue(type);
        // Checked without a wait: choosing the type has to rearrange the page before setValue()
        // returns.
        EXPECT_EQ(shows("filterResonance"), resonance) << type;
        EXPECT_EQ(shows("resonanseWidth"), resonance) << type << ", its caption";
        EXPECT_EQ(shows("filterDistance"), distance) << type;
        EXPECT_EQ(shows("hpfCutoffFrequency"), hpf) << type;
    }
    console->set(kEditorState::kMode, singleVoice);
    open("selectPartCommon");
    open("selectGeneral");
    // Back in voice mode the controls that belong to a part have to go. The send hidden by the
    // output setting above returns, since that setting is the part's and not the voice's.
    EXPECT_TRUE(QTest::qWaitFor([&] { return !shows("detune") && shows("choSend"); }));
}

TEST_F(PartScreens, NameTheTuningThatIsInUse) {
    open("selectGeneral");
    constexpr int secondOfUser = 14;
    console->set(kVoiceCommonParam8::kMicroTuningScale, secondOfUser);
    const auto renamed = [&] {
        const QString name = "My Scale";
        // Scale 14 is the second of the user's, which has index 1 among the names, so the user's
        // scales begin at 13.
        const ParameterAddress at = kSystemMicroTuning::kName.of(1);
        // The scale is already chosen when its name changes, so the label has to react to the name
        // and can't rely on a new choice.
        console->MAPI_setStringParam(at.block, at.param, at.index, name);
        return QTest::qWaitFor(
            [&] { return control<CLabelDisplay>("labelMicroTuningName")->text() == name; });
    };
    EXPECT_TRUE(renamed());
}

TEST_F(PartScreens, FollowTheChosenArpeggio) {
    main->editMode();
    CEditor& screen = open("selectArpeggiator");
    ASSERT_TRUE(QTest::qWaitFor([&] { return screen.isVisible(); }));
    // The user's arpeggios begin at 8192, so this value is shown as number 1 of the bank "User".
    console->set(kArpeggioPartParam16::kAssignTypeSf1, 8192);
    console->set(kArpeggioPartParam8::kAssignVelocityRateOffsetSf1, 140);
    EXPECT_TRUE(QTest::qWaitFor([&] { return control<CExpress>("labelBank")->text() == "User"; }));
    EXPECT_EQ(control<CExpress>("labelNumber")->text(), "1");
    main->doCopy();
    control<CRadioButton>("btnArp4")->click();
    // The index counts from 0: the fourth button gives 3. The paste below must go there and not to
    // the slot that was copied.
    ASSERT_EQ(console->get(kArpeggioCommonParam8::kIndex), 3);
    EXPECT_TRUE(QTest::qWaitFor([&] { return control<CExpress>("labelBank")->text() == "Preset"; }));
    const auto type = kArpeggioPartParam16::kAssignTypeSf4;
    const auto velocity = kArpeggioPartParam8::kAssignVelocityRateOffsetSf4;
    const int typeBefore = console->get(type), velocityBefore = console->get(velocity);
    main->doPaste();
    EXPECT_EQ(console->get(type), 8192);
    EXPECT_EQ(console->get(velocity), 140);
    // One undo has to take back both values, because the paste was one action.
    main->doUndo();
    EXPECT_EQ(console->get(type), typeBefore);
    EXPECT_EQ(console->get(velocity), velocityBefore);
}

TEST_F(PartScreens, LeaveTheTempoToAnotherClock) {
    constexpr int own = 0, midi = 1, automatic = 2;
    open("selectArpeggiator");
    // The tempo can be set here unless another clock leads. With sync on automatic, that depends
    // on whether MIDI is playing; with online at 1 instead of 2, the dial stays even for MIDI
    // sync.
    const struct {
        int online, sync, isMidiPlaying;
        bool canBeSet;
    } cases[] = {{2, own, 1, true},
                 {2, midi, 0, false},
                 {2, automatic, 0, true},
                 {2, automatic, 1, false},
                 {1, midi, 1, true}};
    for (const auto& [online, sync, isMidiPlaying, canBeSet] : cases) {
        console->set(kEditorState::kOnline, online);
        console->set(kSystemSeqParam8::kMidiSync, sync);
        console->set(kEditorState::kTempoInternalExternal, isMidiPlaying);
        // A fixed pause, since the expected state may already be there before the change has
        // arrived. Waiting for it would then succeed too early.
        QTest::qWait(20);
        EXPECT_EQ(shows("dialTempo"), canBeSet) << online << sync << isMidiPlaying;
        EXPECT_EQ(shows("labelTempoExternal"), !canBeSet) << online << sync << isMidiPlaying;
    }
}

TEST_F(PartScreens, BringOnlyWhatBelongsToThemIntoAnotherPart) {
    constexpr int from = 0, to = 2;
    const auto wave = [](int part) { return kVoiceElementParam16::kWaveNumber.at(part); };
    const auto output = [](int part) { return kMultiPartParam8::kOutputSelect.at(part); };
    const auto effect = [](int part) { return kVoiceInsertionBlockParam16::kTypeIndex.at(part); };
    const ParameterAddress followsArpeggio = kMultiPartParam8::kArpTypeToVoiceSwitch.at(to);
    console->set(followsArpeggio, 1);
    selectPart(from);
    // The source differs from the target in four places. Of these a page may bring only its own,
    // so the output and the effect serve to show that nothing more is copied.
    console->set(wave(from), 123);
    console->set(output(from), 3);
    console->set(effect(from), 30);
    console->set(kVoiceCommonParam8::kLfoSpeed.at(from), 21);
    open("selectElement1");
    const int effectBefore = console->get(effect(to));
    const struct {
        const char* item;
        // Holds the address in the target part; copied.at(from) below leads to the same parameter
        // in the source.
        ParameterAddress copied;
    } pages[] = {{"selectOscillatorPitch", wave(to)}, {"selectLFO", kVoiceCommonParam8::kLfoSpeed.at(to)}};
    for (const auto& [item, copied] : pages) {
        selectPart(from);
        open(item);
        main->doCopy();
        selectPart(to);
        open(item);
        main->doPaste();
        EXPECT_EQ(console->get(copied), console->get(copied.at(from))) << item;
        EXPECT_NE(console->get(output(to)), 3) << item;
        EXPECT_EQ(console->get(effect(to)), effectBefore) << item;
        // This switch was turned on in the target before the first paste and has to survive both
        // of them.
        EXPECT_EQ(console->get(followsArpeggio), 1) << item;
    }
}

TEST_F(PartScreens, LeaveOutWhatADrumVoiceLacks) {
    constexpr int drumBank = 13;
    console->selectPartVoice(0, drumBank, 0);
    ASSERT_TRUE(QTest::qWaitFor([&] { return main->drumVoice(); }));
    open("selectDrumKey");
    open("selectOscillatorPitch");
    EXPECT_TRUE(shows("alternateGroup"));
    EXPECT_FALSE(shows("PEGFrame"));
    open("selectAmplitude");
    // The page stays but loses single controls: the attack remains while the release goes.
    EXPECT_TRUE(shows("aegAttackTime"));
    EXPECT_FALSE(shows("aegReleaseTime"));
    open("selectLFOEQ");
    EXPECT_FALSE(shows("LFOFrame"));
    const QImage page = main->shownEditor()->grab().toImage();
    // A spot where the frame would be must look like the bare edge of the page at the same height.
    EXPECT_EQ(page.pixel(100, 100), page.pixel(0, 100)) << "a frame without an LFO in it";
}

TEST_F(PartScreens, KeepUpWithABurstOfParts) {
    for (const char* item : {"selectLFO", "selectControlSet"}) {
        open(item);
        selectPart(0);
        // The keys follow without a pause, so the screen gets no time to settle on the parts in
        // between. It must still end on part 9.
        for (int part = 1; part <= 9; ++part) QTest::keyClick(main, Qt::Key_Down, Qt::ControlModifier);
        // Set for part 9 after the burst: a dial still bound to an earlier part would not show 33.
        console->set(kVoiceCommonParam8::kLfoSpeed.at(9), 33);
        console->set(kVoiceCommonParam8::kControllerSet1Depth.at(9), 33);
        const char* dial = item == items[3] ? "lfoSpeed" : "controllerSetDepth1";
        EXPECT_TRUE(QTest::qWaitFor([&] { return control<CPopupDial>(dial)->value() == 33; })) << item;
    }
}

TEST_F(PartScreens, UndoARandomWaveWithItsSlope) {
    open("selectLFO");
    const ParameterAddress slope = kVoiceCommonParam8::kUserWaveSlope;
    const ParameterAddress step = kVoiceCommonParam8::kUserWaveStepValue1;
    int slopeBefore = 0, stepBefore = 0;
    const auto isOther = [&] {
        return console->get(slope) != slopeBefore && console->get(step) != stepBefore;
    };
    int clicks = 0;
    do {
        // Read again before each click, because undo takes back the last click alone. A random
        // wave may happen to repeat the slope or the first step, so the button is pressed until
        // both differ, at most 100 times.
        slopeBefore = console->get(slope);
        stepBefore = console->get(step);
        control<QAbstractButton>("templateRandom")->click();
    } while (!isOther() && ++clicks < 100);
    EXPECT_TRUE(isOther());
    main->doUndo();
    EXPECT_EQ(console->get(slope), slopeBefore);
    EXPECT_EQ(console->get(step), stepBefore);
}

// Each is the last edit, and one step back: the edit before it stays.
TEST_F(PartScreens, UndoTheSwitchesOfElementsAndDrums) {
    const ParameterAddress before = kVoiceCommonParam8::kVolume;
    const auto clickOn = [&](const char* name) {
        QTest::mouseClick(control(name), Qt::LeftButton, {}, control(name)->rect().center());
    };
    // Notes the value, makes the edit and undoes it. The volume must still be 77 afterwards; if
    // the edit had stored no step of its own, undo would take back the edit before it instead.
    const auto expectUndone = [&](const char* what, const ParameterAddress& parameter, auto edit) {
        SCOPED_TRACE(what);
        const int value = console->get(parameter);
        edit();
        EXPECT_NE(console->get(parameter), value);
        main->doUndo();
        EXPECT_EQ(console->get(parameter), value);
        EXPECT_EQ(console->get(before), 77);
    };
    // Makes the earlier edit as a step of its own: the old value is saved for undo first, then 77
    // is set.
    const auto editBefore = [&] {
        saveForUndo(*console, {before});
        console->set(before, 77);
    };
    main->editMode();
    editBefore();
    open("selectElement1");
    CEditor& screen = open("selectOscillatorPitch");
    ASSERT_TRUE(QTest::qWaitFor([&] { return screen.isVisible(); }));
    const ParameterAddress output = kVoiceElementParam8::kInsertionEffectSwitch.of(0);
    // Starts from an output that neither button stands for, so that both clicks are real changes.
    // The wait makes sure that the buttons show it before they are pressed.
    console->set(output, 0);
    ASSERT_TRUE(QTest::qWaitFor([&] { return control<CRadioButton>("btnElementOutThru")->isChecked(); }));
    for (const char* button : {"btnElementOutA", "btnElementOutB"})
        expectUndone(button, output, [&] { clickOn(button); });
    // The keys count elements from 1, the address from 0: Ctrl+2 switches the element with index
    // 1.
    expectUndone("Ctrl+2", kVoiceElementParam8::kElementAssign.of(1),
                 [&] { QTest::keyClick(main, Qt::Key_2, Qt::ControlModifier); });

    constexpr int drumBank = 13;
    console->selectPartVoice(0, drumBank, 0);
    auto* keyboard = main->findChild<CKeyboard*>("keyboardInstrument");
    ASSERT_TRUE(QTest::qWaitFor([&] { return main->drumVoice() && keyboard->isDrumMode(); }));
    // The new voice has a volume of its own, so the earlier edit is made once more for the checks
    // on drum keys.
    editBefore();
    expectUndone("keyboard", kVoiceElementParam8::kElementAssign.of(21), [&] {
        Hand hand(*keyboard, Qt::ShiftModifier);
        // Drum keys are counted from the lowest one, so the note 21 above it belongs to the
        // element with index 21.
        const int note = keyboard->drumKeyMin() + 21;
        QPoint at(0, 45);
        while (keyboard->getKeyFromPosCalcWidthArea(at) != note) at.rx()++;
        hand.drag(at, at + QPoint(60, 0));
    });
    open("selectEffect");
    // The button switches whichever key is selected by now, so the index is asked for and not
    // assumed.
    const int selected = console->get(kEditorState::kSelectElement);
    expectUndone("btnElementSw", kVoiceElementParam8::kElementAssign.of(selected),
                 [&] { clickOn("btnElementSw"); });
}

} // namespace
