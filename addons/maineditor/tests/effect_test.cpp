/*
 * Drives the effect screens of the main window with a software instrument at the cable, and
 * compares what is visible with what the console holds. The fixture switches to multi mode, waits
 * until the editor is synchronised, learns the chorus types and opens the effect screen, so the
 * tests begin there. They change values through the console, at the instrument or by clicks. The
 * page and the window of an add-on follow such a change later, so checks often poll with qWaitFor
 * instead of looking once. Widgets are found by object name among those that are visible.
 */
#include "addons/maineditor/mainwindow.h"
#include "console/parameternames.h"
#include "genericeditor/tests/pluginhost.h"
#include "host/memapi/editorstate.h"
#include "widgets/cexpress.h"
#include "widgets/clabeldisplay.h"
#include "widgets/cnameeditor.h"
#include "widgets/conoffbutton.h"
#include "widgets/cpopupdial.h"
#include "widgets/ctextslider.h"
#include "widgets/cvpopup.h"
#include "widgets/rangecontrol.h"

#include <QApplication>
#include <QRandomGenerator>

#include <functional>

namespace {

// These go into kEditorState::kMode as they are.
constexpr int singleVoice = 0, multi = 5;
// The order counts: the values are compared with effectPage() and handed to effectSelect() as
// plain numbers from 0 to 4.
enum Page { insertionA, insertionB, chorus, reverb, vocoder };
constexpr int compressor = 32, autoWah = 35; // two insertion effects that have a panel of an add-on
constexpr int vocoderConnection = 3;

// For the insertion effects of a part, block 0 is A and block 1 is B.
ParameterAddress inBlock(const ParameterAddress& parameter, int part, int block) {
    return parameter.at(part).of(block);
}

// Gives the tests a running editor on its effect screen, and helpers that find widgets anew on
// each call, because pages and add-on windows come and go.
class EffectScreens : public PluginHost {
protected:
    ComPtr<IMPInitialise> makePlugin() const override {
        // Relative to the folder of the test program, so the working directory doesn't matter.
        const QString addOns = QCoreApplication::applicationDirPath() + "/../effectwindows";
        return ComPtr<IMPInitialise>::adopt(new CompIMPInitialise(addOns));
    }
    void SetUp() override {
        PluginHost::SetUp();
        console->set(kEditorState::kMode, multi);
        // The editor goes online by itself, and forgets its history then.
        ASSERT_TRUE(QTest::qWaitFor(
            [&] { return console->get(kEditorState::kOnline) == OnlineState::Synchronised; }, 20000));
        main = static_cast<MainEditorIEditorExtensions*>(window());
        // Selecting each index from 0 to 9 makes the console show the two bytes that stand for it,
        // which operateChorusType() sends later. The chorus is left at type 9.
        for (int type = 0; type < 10; ++type) {
            console->set(kMultiChorusParam16::kTypeIndex, type);
            chorusTypes.push_back({std::uint8_t(console->get(kMultiChorusParam16::kTypeMsb)),
                                   std::uint8_t(console->get(kMultiChorusParam16::kTypeLsb))});
        }
        call("editMode");
        ASSERT_TRUE(QTest::qWaitFor([&] { return shown("selectEffect"); })) << "it slides";
        QTest::mouseClick(shown("selectEffect"), Qt::LeftButton);
        ASSERT_EQ(main->shownEditor()->objectName(), "EffectSuperClass");
    }

    // The slot is found by its name at run time, so a wrong name fails here. A failed ASSERT
    // leaves only this helper; the test itself goes on.
    void call(const char* slot) { ASSERT_TRUE(QMetaObject::invokeMethod(main, slot)); }
    // Sets the part as the instrument would and waits until the window has followed, so that the
    // next lines work on the new part.
    void selectPart(int part) {
        console->set(kPartSoloParam8::kCurrentSelectPart, part);
        ASSERT_TRUE(QTest::qWaitFor([&] { return main->currentPart() == part; }));
    }
    int openPage() { return main->shownEditor()->effectPage(); }

    template <class Control = QWidget>
    Control* shown(const QString& name) {
        // Several pages can have a widget of the same name; the visible one is meant. Without one
        // the result is null, which some tests expect.
        for (auto* each : main->findChildren<Control*>(name))
            if (each->isVisible()) return each;
        return nullptr;
    }
    QList<QWidget*> addOnWindows() {
        QList<QWidget*> all;
        // Searches the whole application and not just the main window, so a window that was left
        // behind elsewhere is counted, too.
        for (QWidget* each : QApplication::allWidgets())
            if (each->objectName() == "OstraEditor") all << each;
        return all;
    }
    bool opens(Page page) {
        return QTest::qWaitFor([&] { return openPage() == page; });
    }
    // The open page follows a moment after the type, and brings the window of an add-on for some.
    bool bringsWindow() {
        // Exactly one is asked for: a window that the effect before has left makes this fail just
        // as a missing one does. The list is fetched anew at each poll, as windows may be deleted
        // in between.
        return QTest::qWaitFor([&] {
            const QList<QWidget*> all = addOnWindows();
            return all.size() == 1 && all.front()->isVisible();
        });
    }
    // In the page or in the window in it, whose first value is changed.
    void changeFirstParameter(int value) {
        auto* text = shown<CTextSlider>("value1");
        if (!text) text = shown<CTextSlider>("effectTextParam1");
        ASSERT_NE(text, nullptr);
        text->setValue(value);
    }

    // At the instrument.
    void operateChorusType(int type) {
        // The type must be from 0 to 9, as SetUp recorded no others. The instrument gets the two
        // bytes, not the index.
        const auto [msb, lsb] = chorusTypes[type];
        cable.instrument().operate(std::array<std::uint8_t, 5>{0x36, 0x02, 0x00, msb, lsb});
    }

    MainEditorIEditorExtensions* main = nullptr;
    std::vector<std::array<std::uint8_t, 2>> chorusTypes; // as the instrument has them
};

TEST_F(EffectScreens, OpenTheEffectWhoseControlsAreClicked) {
    const struct {
        const char* control;
        Page page;
    } clicks[] = {{"dialReverbPan", reverb},
                  {"selectChorus", chorus},
                  {"insertionEffectBPreset", insertionB},
                  {"dialChorusReturn", chorus},
                  {"selectInsertionEffectA", insertionA},
                  {"reverbType", reverb}};
    // No two neighbours in the table lead to the same page, so from the second click on, one that
    // does nothing is noticed.
    for (const auto& [control, page] : clicks) {
        QTest::mouseClick(shown(control), Qt::LeftButton, {}, {3, 5});
        EXPECT_EQ(openPage(), page) << control;
    }
    // Flipping the lowest bit makes 64 into 65 and 65 into 64, so the value changes whatever it
    // was, and the multi differs from before when the comparison starts.
    console->set(kMultiChorusParam8::kReturn, console->get(kMultiChorusParam8::kReturn) ^ 1);
    call("doMultiCompare");
    ASSERT_TRUE(main->isComparing());
    QTest::mouseClick(shown("selectChorus"), Qt::LeftButton);
    EXPECT_EQ(openPage(), chorus);
}

TEST_F(EffectScreens, ShowTheWindowOfTheLastPartAfterABurst) {
    constexpr int lastPart = 7; // that can have insertion effects
    for (int part = 0; part <= lastPart; ++part) {
        console->set(kMultiPartParam8::kInsertionSwitch.at(part), 1);
        console->set(kVoiceInsertionParam8::kConnectType.at(part), 0);
        // Odd parts get the compressor and even ones the auto wah, so each step to the next part
        // has to exchange one add-on's window for another's. Part 7 ends with the compressor.
        console->set(inBlock(kVoiceInsertionBlockParam16::kTypeIndex, part, 0),
                     part % 2 ? compressor : autoWah);
    }
    selectPart(0);
    for (int part = 1; part <= lastPart; ++part) {
        // Seven presses lead from part 0 to part 7. The windows are counted without waiting, so
        // neither two at once nor a gap between them passes.
        QTest::keyClick(main, Qt::Key_Down, Qt::ControlModifier);
        EXPECT_EQ(addOnWindows().size(), 1) << part;
    }
    QTest::qWait(50); // nothing that is still on its way takes it away
    ASSERT_TRUE(bringsWindow());
    const auto first = inBlock(kVoiceInsertionBlockParam16::kParameter1, lastPart, 0);
    // One more than the present value, which the range of the parameter has to allow.
    const int value = console->get(first) + 1;
    changeFirstParameter(value);
    // Shows that the window is bound to part 7 and not to one that the burst went past.
    EXPECT_EQ(console->get(first), value);

    // The chorus still has type 9 from SetUp, which brings no add-on, so the window has to be gone
    // as soon as the page has changed.
    QTest::mouseClick(shown("selectChorus"), Qt::LeftButton);
    EXPECT_EQ(addOnWindows().size(), 0);
}

TEST_F(EffectScreens, BringAnEffectBackWithAllThatWasSet) {
    const auto type = inBlock(kVoiceInsertionBlockParam16::kTypeIndex, 0, 0);
    console->set(type, compressor);
    const auto first = inBlock(kVoiceInsertionBlockParam16::kParameter1, 0, 0);
    const int value = console->get(first) + 1;
    // Differs from what the type brings along, so the undo below can't pass by merely loading the
    // effect afresh.
    console->set(first, value);
    ASSERT_TRUE(bringsWindow());
    // Both lists edit the same type. The second round starts from what the undo of the first one
    // brought back.
    for (const char* list : {"insertionEffectAType", "effectType"}) {
        auto* types = shown<CVPopup>(list);
        QTest::keyClick(types, Qt::Key_Down);
        EXPECT_TRUE(QTest::qWaitFor([&] { return addOnWindows().isEmpty(); })) << list;
        ASSERT_NE(console->get(type), compressor) << list;
        // A single step has to return the type, its changed parameter and the window.
        call("doUndo");
        EXPECT_TRUE(bringsWindow()) << list;
        EXPECT_EQ(console->get(type), compressor) << list;
        EXPECT_EQ(console->get(first), value) << list;
    }
}

TEST_F(EffectScreens, DeleteAWindowThatIsClosed) {
    console->set(inBlock(kVoiceInsertionBlockParam16::kTypeIndex, 0, 0), compressor);
    ASSERT_TRUE(bringsWindow());
    // A QPointer turns null when its object is deleted, which tells a deleted window from one that
    // is merely hidden. The deletion may come later than close(), hence the wait.
    const QPointer window = addOnWindows().front();
    window->close();
    EXPECT_TRUE(QTest::qWaitFor([&] { return !window; }));
}

TEST_F(EffectScreens, HaveNoFieldOrCaptionWithoutItsControl) {
    QWidget* screen = main->shownEditor();
    // An area is bare when all its pixels have the colour of its top left one; a caption, a dial
    // or a frame inside it breaks that.
    const auto isBare = [&](const QRect& area) {
        const QImage image = screen->grab(area).toImage();
        for (int y = 0; y < image.height(); ++y)
            for (int x = 0; x < image.width(); ++x)
                if (image.pixel(x, y) != image.pixel(0, 0)) return false;
        return true;
    };
    // Indices of two insertion types: one without parameters, and one whose dials the page draws
    // itself.
    constexpr int thru = 0, withDials = 5;
    // Positions and sizes in pixels of the effect screen. They have to move along when its layout
    // changes.
    constexpr QRect dials(136, 354, 370, 178), insertionSend(226, 94, 48, 30), partSend(226, 62, 48, 30);
    EXPECT_TRUE(isBare(insertionSend)) << "which only drum keys have";
    EXPECT_FALSE(isBare(partSend));
    // Going there and back covers both the dials that vanish and the dials that return.
    for (const int type : {withDials, thru, withDials}) {
        console->set(inBlock(kVoiceInsertionBlockParam16::kTypeIndex, 0, 0), type);
        EXPECT_TRUE(QTest::qWaitFor([&] { return isBare(dials) == (type == thru); }));
    }
}

TEST_F(EffectScreens, FollowThePartToTheVocoderAndBack) {
    const auto connection = kVoiceInsertionParam8::kConnectType.at(0);
    const int before = console->get(connection);
    console->set(connection, vocoderConnection);
    EXPECT_TRUE(opens(vocoder));
    EXPECT_FALSE(shown("selectInsertionEffectA"));
    EXPECT_TRUE(shown("selectVocoder"));

    // The switches of all parts lie there while a part has no insertion effects.
    console->set(kMultiPartParam8::kInsertionSwitch, 0);
    // Now the part has neither insertion effects nor the vocoder, so the page falls back to the
    // chorus, and the titles of both are gone.
    console->set(connection, before);
    EXPECT_TRUE(opens(chorus));
    for (const char* title : {"selectInsertionEffectA", "selectVocoder"}) EXPECT_FALSE(shown(title)) << title;
    console->set(kMultiPartParam8::kInsertionSwitch, 1);
    console->set(connection, vocoderConnection);
    ASSERT_TRUE(opens(vocoder));
    // Chosen by hand this time, while before it was opened by the connection. The page still has
    // to give way when the vocoder goes.
    main->shownEditor()->effectSelect(vocoder);
    console->set(connection, before);
    EXPECT_TRUE(opens(insertionA));
}

TEST_F(EffectScreens, ReturnToTheChosenPageWithAPartThatHasIt) {
    // The choice has to survive a part that can't show it: part 1 has no insertion effects and
    // shows the chorus, and part 2 then shows B again.
    QTest::mouseClick(shown("selectInsertionEffectB"), Qt::LeftButton);
    console->set(kMultiPartParam8::kInsertionSwitch.at(1), 0);
    console->set(kMultiPartParam8::kInsertionSwitch.at(2), 1);
    for (const auto& [part, page] : {std::pair(1, chorus), {2, insertionB}}) {
        selectPart(part);
        EXPECT_TRUE(opens(page)) << part;
    }
}

TEST_F(EffectScreens, CopyBothInsertionsButNothingThatOneDoesNotSee) {
    console->set(kVoiceInsertionParam8::kConnectType.at(1), 1);
    // What is copied has to arrive at part 2; what is kept has to stay there as it was before the
    // paste.
    std::vector<std::pair<ParameterAddress, int>> copied, kept;
    for (int block : {0, 1}) {
        copied.push_back(
            {inBlock(kVoiceInsertionBlockParam16::kTypeIndex, 1, block), block ? autoWah : compressor});
        copied.push_back({inBlock(kVoiceInsertionBlockParam16::kParameter3, 1, block), 5 + block});
    }
    copied.push_back({kVoiceElementParam8::kInsertionEffectSwitch.at(1).of(2), 2});
    for (auto& [at, value] : copied) {
        console->set(at, value);
        // Reading back matters, as the comparison after the paste needs the value that the console
        // accepted and not the one that was asked for.
        value = console->get(at); // within its range
    }
    // Both belong to part 2, the target, and the copy from part 1 must not touch them.
    kept.push_back({kMultiPartParam8::kOutputSelect.at(2), 1});
    kept.push_back({kVoiceElementParam8::kInsertionEffectSwitch.at(2).of(20), 1});
    for (const auto& [at, value] : kept) console->set(at, value);

    selectPart(1);
    QTest::mouseClick(main->findChild<QWidget*>("selectEffect"), Qt::LeftButton);
    ASSERT_TRUE(main->canCopy());
    call("doCopy");
    selectPart(2);
    ASSERT_TRUE(main->canPaste());
    call("doPaste");
    for (auto [at, value] : copied) {
        // The same address at the target part. The pair is a copy, so the list itself stays as it
        // is.
        at.index = 2;
        EXPECT_EQ(console->get(at), value) << at.block << ' ' << at.param;
    }
    for (const auto& [at, value] : kept) EXPECT_EQ(console->get(at), value) << at.block << ' ' << at.param;
}

// Whatever changes, at whichever side and however fast: in the end the open page shows the effect that is
// there.
TEST_F(EffectScreens, AgreeWithTheInstrumentAfterAStorm) {
    // The fixed seed gives the same series of random numbers at each run, though the timing of the
    // answers can still vary.
    QRandomGenerator random(7);
    const auto below = [&](int end) { return random.bounded(end); };
    for (int change = 0; change < 400; ++change) {
        const int part = main->currentPart();
        const auto type = inBlock(kVoiceInsertionBlockParam16::kTypeIndex, part, below(2));
        switch (below(13)) {
        case 0:
            console->set(kPartSoloParam8::kCurrentSelectPart, below(16));
            break;
        case 1:
            QTest::keyClick(main, below(2) ? Qt::Key_Down : Qt::Key_Up, Qt::ControlModifier);
            break;
        case 2:
            if (CEditor* screen = main->shownEditor()) screen->effectSelect(below(5));
            break;
        case 3:
        case 4:
            console->set(type, below(2) ? compressor : autoWah);
            break;
        case 5:
            // below() leaves out its end, so the one added here lets the highest type come up,
            // too.
            console->set(type, below(console->MAPI_getIndParamMax(type.block, type.param, type.index) + 1));
            break;
        case 6:
            console->set(kVoiceInsertionParam8::kConnectType.at(part), below(4));
            break;
        case 7:
            console->set(kMultiPartParam8::kInsertionSwitch.at(part), below(2));
            break;
        case 8:
            console->set(kEditorState::kSelectElement, below(8));
            break;
        case 9:
            // A mode change comes up in one of 65 steps on average, about six times in 400, which
            // leaves time for the other changes in between. The same holds for case 12.
            if (below(5) == 0) console->set(kEditorState::kMode, below(2) ? singleVoice : multi);
            break;
        case 10:
            console->set(kVoiceCommon::kType.at(part), below(2));
            break;
        case 11:
            operateChorusType(below(10));
            break;
        case 12:
            if (below(5) == 0) call(main->isExpanded() ? "mixerMode" : "editMode");
            break;
        }
        // Events run after about a third of the changes, so several pile up before the window can
        // react.
        if (below(3) == 0) QCoreApplication::processEvents();
    }
    // The window may be sliding, and the instrument on its way to another mode.
    do {
        // An answer that is still under way can switch the mode back, so it is set again until the
        // window stays in multi mode.
        console->set(kEditorState::kMode, multi);
        QTest::qWait(1500);
    } while (main->voiceMode());
    call("editMode");
    main->selectMultiPart(3, true);
    QTest::mouseClick(main->findChild<QWidget*>("selectEffect"), Qt::LeftButton);
    QTest::qWait(2000);
    for (const auto& [title, list, type] :
         {std::tuple("selectInsertionEffectA", "insertionEffectAType",
                     inBlock(kVoiceInsertionBlockParam16::kTypeIndex, 3, 0)),
          {"selectInsertionEffectB", "insertionEffectBType",
           inBlock(kVoiceInsertionBlockParam16::kTypeIndex, 3, 1)},
          {"selectChorus", "chorusType", kMultiChorusParam16::kTypeIndex}}) {
        if (!shown(title)) continue; // the part has the vocoder, or no insertion effects
        QTest::mouseClick(shown(title), Qt::LeftButton);
        // The console's value is the reference; the list of the page and the one in the diagram
        // both have to show it.
        const int shownType = console->get(type);
        EXPECT_EQ(shown<CVPopup>("effectType")->value(), shownType) << title;
        EXPECT_EQ(shown<CVPopup>(list)->value(), shownType) << title;
        // The types that bring the window of an add-on. The list has to grow when an add-on with a
        // panel for another type joins.
        constexpr int insertionPanels[] = {17, 21, 22, compressor, autoWah, 36, 37, 48},
                      chorusPanels[] = {16, 19, 20};
        // Each type stands once in its list, so the count is 0 or 1 and can be compared with the
        // number of windows.
        const bool hasWindow = type == kMultiChorusParam16::kTypeIndex
                                   ? std::ranges::count(chorusPanels, shownType)
                                   : std::ranges::count(insertionPanels, shownType);
        EXPECT_EQ(addOnWindows().size(), hasWindow) << title;
        // The page's own field for parameters and the window of an add-on exclude each other.
        EXPECT_EQ(shown("effectParamBackground") == nullptr, hasWindow) << title;
    }

    // Bound anew, the diagram is the same.
    QWidget* diagram = shown("EffectConnection");
    ASSERT_NE(diagram, nullptr);
    const QImage before = diagram->grab().toImage();
    selectPart(5);
    selectPart(3);
    EXPECT_EQ(diagram->grab().toImage(), before);
}

// In every block that can have it, and in the middle of the room for parameters.
TEST_F(EffectScreens, BringThePanelOfEachModelledEffect) {
    // Returns an action for later, as the table below is built before any page is opened. The name
    // is captured by value, since the parameter is gone by then.
    const auto click = [this](const char* button) {
        return [this, button] {
            ASSERT_TRUE(QTest::qWaitFor([&] { return shown(button); })) << button;
            QTest::mouseClick(shown(button), Qt::LeftButton);
        };
    };
    const std::vector<int> insertionTypes{17, 21, 22, compressor, autoWah, 36, 37, 48};
    const auto part = [](int block) { return inBlock(kVoiceInsertionBlockParam16::kTypeIndex, 0, block); };
    // For each block: how to reach its page, where its type lies, and which types bring a panel
    // there.
    const struct {
        std::function<void()> open;
        ParameterAddress type;
        std::vector<int> types;
    } blocks[] = {
        {click("selectInsertionEffectA"), part(0), insertionTypes},
        {click("selectInsertionEffectB"), part(1), insertionTypes},
        {click("selectChorus"), kMultiChorusParam16::kTypeIndex, {16, 19, 20}},
        {click("selectReverb"), kMultiReverbParam16::kTypeIndex, {1, 4}},
        {[&] {
             call("selectMultiCommon");
             click("selectMultiMasterFXEQ")();
         },
         kMultiMasterEffectParam16::kTypeIndex,
         {2}},
        {[&] {
             // Eight at most have insertion effects.
             console->set(kMultiPartParam8::kInsertionSwitch.at(7), 0);
             // Part 7 has given up its place above, so that the audio input can have insertion
             // effects.
             console->set(kMultiAudioInputPartParam8::kInsertionSwitch, 1);
             main->selectADTessnet(0);
             click("selectInsertionEffectA")();
         },
         kMultiInsertionBlockParam16::kTypeIndex, insertionTypes},
    };
    for (const auto& [open, typeAt, types] : blocks) {
        open();
        for (const int type : types) {
            SCOPED_TRACE(testing::Message() << "block " << typeAt.block << ", type " << type);
            console->set(typeAt, type);
            ASSERT_TRUE(QTest::qWaitFor([&] { return shown<CVPopup>("effectType")->value() == type; }));
            ASSERT_TRUE(bringsWindow());
            const QWidget* panel = addOnWindows().front();
            // The distance between the centres of panel and parent, both in the parent's
            // coordinates. Up to two pixels are allowed, such as one in each direction, which
            // rounding can cause.
            const QPoint middle = panel->geometry().center() - panel->parentWidget()->rect().center();
            EXPECT_LE(middle.manhattanLength(), 2);

            ParameterAddress second = typeAt;
            // The second parameter is taken to lie at the same distance from the type in each of
            // the blocks, so the distance in the chorus block serves for all.
            second.param += kMultiChorusParam16::kParameter2.param - kMultiChorusParam16::kTypeIndex.param;
            RangeControl* control = nullptr;
            for (auto* each : panel->findChildren<RangeControl*>())
                if (each->namedAddress().endsWith("/kParameter2")) control = each;
            ASSERT_NE(control, nullptr);
            EXPECT_EQ(control->value(), console->get(second));
            // Goes to the other end of the range, so that the value changes even when it stands at
            // the maximum already.
            const int moved =
                control->value() == control->maximum() ? control->minimum() : control->maximum();
            control->setValue(moved);
            EXPECT_EQ(console->get(second), moved);
        }
    }
}

// Above its type lies the page that belongs to it.
TEST_F(EffectScreens, ShowAnotherTypeThatTheInstrumentHas) {
    QTest::mouseClick(shown("selectChorus"), Qt::LeftButton);
    const auto firstName = [&] {
        return shown("effectParamBackground")->findChild<CExpress*>("effectTitleParam1")->text();
    };
    std::map<int, QString> names;
    // Type 5 comes twice, and its second title replaces the first one. If the page kept the title
    // of type 2, both names would be the same and the test would fail.
    for (const int type : {5, 2, 5}) {
        operateChorusType(type);
        ASSERT_TRUE(QTest::qWaitFor([&] { return shown<CVPopup>("effectType")->value() == type; }));
        ASSERT_TRUE(QTest::qWaitFor([&] { return shown("effectParamBackground"); }));
        EXPECT_EQ(shown<CVPopup>("effectType")->value(), type);
        names[type] = firstName();
    }
    EXPECT_NE(names[2], names[5]);
}

TEST_F(EffectScreens, GiveAPedalAnotherControllerByName) {
    call("selectMultiCommon");
    QTest::mouseClick(main->findChild<QWidget*>("selectControllerAssign"), Qt::LeftButton);
    auto* pedal = shown<CVPopup>("selectFC1");
    ASSERT_NE(pedal, nullptr);
    // The place of the label in the list is the value of the popup; the controller's number is
    // another one, 64 here, which MIDI gives to the sustain pedal.
    pedal->setValue(int(pedal->labels().split(';').indexOf("Sustain Pedal")));
    EXPECT_EQ(console->get(kSystemParam8::kFc1ControlNumber), 64);
    EXPECT_EQ(shown<CTextSlider>("textFC1")->value(), 64);
    EXPECT_EQ(shown<CVPopup>("selectFS")->labels().section(';', -1), "Octave Reset");
}

TEST_F(EffectScreens, GiveAMicroTuningBackThatWasInitialised) {
    call("selectMultiCommon");
    QTest::mouseClick(main->findChild<QWidget*>("selectMicroTuning"), Qt::LeftButton);
    ASSERT_NE(shown("listMicroTuningNumber"), nullptr);
    // Counted from 0, so this is the tuning that is called number 5 when it is initialised.
    shown<CVPopup>("listMicroTuningNumber")->setValue(4);
    QTest::qWait(20);
    auto* name = shown<CNameEditor>("editMicroTuningName");
    name->setText("Slendro");
    const auto keyD = kSystemMicroTuningParam8::kKeyD.of(4);
    // Away from 128, the value after initialising, so that both the reset and the undo can be
    // seen.
    shown<CTextSlider>("textD")->setValue(150);
    ASSERT_EQ(console->get(keyD), 150);
    QTest::mouseClick(shown("btnMicrotuningInit"), Qt::LeftButton);
    QTest::qWait(20);
    EXPECT_EQ(console->get(keyD), 128);
    EXPECT_EQ(name->text(), "Init Tuning 5");
    // One step has to bring back the key and the name together.
    call("doUndo");
    QTest::qWait(20);
    EXPECT_EQ(console->get(keyD), 150);
    EXPECT_EQ(name->text(), "Slendro");
}

} // namespace
