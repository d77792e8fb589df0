/*
 * Checks the mixer by clicking, dragging and reading pixels at fixed places, with the console and
 * a simulated instrument behind it. The fixture finds the visible mixer among several of the same
 * name, and a helper turns a part number into the rectangle of its row. Clicks go to whichever
 * widget lies at the point, so the tests depend on the layout as much as on the reactions. Some
 * undo tests pause between edits, because edits that follow closely are joined into one step.
 */
#include "addons/maineditor/mainwindow.h"
#include "console/parameternames.h"
#include "genericeditor/tests/pluginhost.h"
#include "host/memapi/editorstate.h"
#include "widgets/cexpress.h"
#include "widgets/ckeyboard.h"
#include "widgets/clabeldisplay.h"
#include "widgets/cvpopup.h"
#include "widgets/tests/hand.h"

#include <QClipboard>
#include <QMimeData>

namespace {

constexpr int voiceMode = EditorMode::Voice, multiMode = EditorMode::Multi;

class Mixers : public PluginHost {
protected:
    void SetUp() override {
        PluginHost::SetUp();
        console->set(kEditorState::kMode, multiMode);
        main = static_cast<MainEditorIEditorExtensions*>(window());
        for (QWidget* each : main->findChildren<QWidget*>("MixerL"))
            if (each->isVisible()) mixer = each;
        ASSERT_NE(mixer, nullptr);
    }
    // Rows are 27 pixels high and start at 70. Part 5 begins at 70 + 27 * 5 = 205, and part 15
    // ends just above 502, where the tabs follow. A change of the layout has to be repeated here.
    QRect rowOf(int part) { return {2, 70 + 27 * part, 801, 27}; }
    // Reads one pixel of the drawn mixer, 5 to the right of and 16 below the corner of the row:
    // for part 1 that is (7, 113).
    QColor lightOf(int part) {
        return mixer->grab().toImage().pixelColor(rowOf(part).left() + 5, rowOf(part).top() + 16);
    }
    void playNote(int status, int note) {
        // A MIDI message of three bytes: status with the channel in its lower half, note and
        // velocity. The callers pass 0x90 to start a note and 0x80 to end it, so channel 3 gives
        // 0x93 and 0x83.
        const std::uint8_t message[] = {static_cast<std::uint8_t>(status), static_cast<std::uint8_t>(note),
                                        100};
        cable.instrument().operate(message);
        cable.instrument().finish();
    }

    // On what lies there in the mixer that is seen.
    void click(QPoint at) {
        // Looked up again for each click, as a change of tab shows another mixer than the one
        // found during set-up.
        QWidget* seen = mixer;
        for (QWidget* each : main->findChildren<QWidget*>("MixerL"))
            if (each->isVisible()) seen = each;
        QWidget* hit = seen->childAt(at);
        // Where no child lies, the mixer itself gets the click. The point is then translated into
        // the coordinates of the widget that was hit.
        if (!hit) hit = seen;
        QTest::mouseClick(hit, Qt::LeftButton, {}, hit->mapFrom(seen, at));
    }

    MainEditorIEditorExtensions* main = nullptr;
    QWidget* mixer = nullptr;
};

TEST_F(Mixers, ChooseAPartWhereverItsRowIsClicked) {
    for (const QPoint inRow : {QPoint(15, 16), QPoint(70, 25), QPoint(795, 24)}) {
        // Two parts by turns make each click change the choice. With a single part, a click that
        // missed would go unnoticed after the first.
        for (const int part : {4, 11}) {
            click(rowOf(part).topLeft() + inRow);
            EXPECT_EQ(main->currentPart(), part) << inRow.x();
        }
    }
}

TEST_F(Mixers, CopyThePartWhoseRowIsClickedAlsoWhenItIsChosenAlready) {
    for (const CopyFocus before : {CopyFocus::tree, CopyFocus::screen}) {
        // Replaces whatever was copied before, so the format found at the end can only come from
        // this pass.
        QApplication::clipboard()->setText("something else");
        main->setCopyFocus(before);
        // The click doesn't change the part, yet it must still move the copy focus from the tree
        // or screen to the mixer.
        click(rowOf(main->currentPart()).topLeft() + QPoint(15, 16));
        main->doCopy();
        EXPECT_TRUE(QApplication::clipboard()->mimeData()->hasFormat("application/x-veltrix-sonorak-part"));
    }
}

TEST_F(Mixers, ChangeNothingWhileProgramsAreCompared) {
    constexpr int mute = 41, insertion = 435, ground = 797;
    constexpr QPoint button(15, 16), audioTab(200, 512);
    click(rowOf(2).topLeft() + button);
    // One edit in the voice and one in the multi, so that both kinds of comparison have something
    // to compare.
    console->set(kVoiceCommonParam8::kVolume.at(2), 77);
    console->set(kMultiPartParam8::kVolume.at(2), 78);
    // Gathers what the clicks could change into one array: two switches of part 6, the chosen
    // part, the selection and the tab. One comparison then covers them all.
    const auto state = [&] {
        return std::array{console->get(kMultiPartParam8::kInsertionSwitch.at(6)),
                          console->get(kPartMuteParam8::kMuteSwitch.at(6)), main->currentPart(),
                          static_cast<int>(main->selection()), static_cast<int>(main->showsPartTab())};
    };
    main->doVoiceCompare();
    ASSERT_TRUE(main->isComparing());
    auto before = state();
    // While a voice is compared, a row takes no click at all, neither on its switches nor on the
    // spots that would choose the part. The tab is refused too.
    for (const int x : {button.x(), mute, insertion, ground}) click(rowOf(6).topLeft() + QPoint(x, 16));
    click(audioTab);
    EXPECT_EQ(state(), before);
    main->doVoiceCompare();

    main->doMultiCompare();
    ASSERT_TRUE(main->isComparing());
    click(rowOf(6).topLeft() + button);
    // A multi comparison still lets parts be chosen, by click and by key: the click gives 6, then
    // the keys give 5, 6 and 7.
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Up);
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Down);
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Down);
    EXPECT_EQ(main->currentPart(), 7) << "the parts can still be seen";
    // Taken again, since the part has changed legitimately. The switches must still refuse the
    // clicks that follow.
    before = state();
    for (const int x : {mute, insertion, ground}) click(rowOf(6).topLeft() + QPoint(x, 16));
    EXPECT_EQ(state(), before);
    click(audioTab);
    EXPECT_FALSE(main->showsPartTab());
    before = state();
    for (const int x : {button.x(), ground}) click(QPoint(x, 18 + 16));
    EXPECT_EQ(state(), before);
    main->doMultiCompare();
}

TEST_F(Mixers, AreUndoneOneDragAndOneBurstOfTheWheelAtATime) {
    const ParameterAddress volume = kMultiPartParam8::kVolume.at(0);
    const int before = console->get(volume);
    auto* fader = mixer->findChild<QWidget*>("MixerPartLBar")->findChild<QWidget*>("sliderLevel");
    Hand hand(*fader);
    hand.press({40, 8});
    // Many small moves have to count as one edit, so a single undo must take back the whole drag
    // and not its last pixel.
    for (int x = 39; x > 10; --x) hand.move({x, 8});
    hand.release({10, 8});
    const int dragged = console->get(volume);
    ASSERT_NE(dragged, before);
    // The pause separates the wheel from the drag. The one after the wheel closes the burst before
    // anything is undone.
    QTest::qWait(1000);
    for (int i = 0; i < 5; ++i) hand.wheel(120, {10, 8});
    ASSERT_NE(console->get(volume), dragged);
    QTest::qWait(1000);
    // The first undo takes back all five notches together, the second the whole drag.
    for (const int expected : {dragged, before}) {
        main->doUndo();
        EXPECT_EQ(console->get(volume), expected);
    }
}

TEST_F(Mixers, MuteAndSoloPartsAndTakeItBack) {
    constexpr QPoint muteAll(43, 64);
    // Writes the state as text, which makes a failure easy to read: part 2 muted gives
    // "--m-------------", and a solo adds its part, as in " solo 5".
    const auto state = [&] {
        std::string muted;
        for (int part = 0; part < 16; ++part)
            muted += console->get(kPartMuteParam8::kMuteSwitch.at(part)) ? 'm' : '-';
        const bool isSolo = console->get(kPartSoloParam8::kSoloSwitch) != 0;
        return muted +
               (isSolo ? " solo " + std::to_string(console->get(kPartSoloParam8::kCurrentSelectPart)) : "");
    };
    // The clicks build on one another, so their order matters. Pressing the common button mutes
    // all parts when none is muted, but clears the mutes when a single part has one, and it also
    // ends a solo.
    const struct {
        QPoint at;
        std::string after;
    } clicks[] = {
        {muteAll, "mmmmmmmmmmmmmmmm"},
        {muteAll, "----------------"},
        {rowOf(2).topLeft() + QPoint(41, 16), "--m-------------"},
        {muteAll, "----------------"},
        {rowOf(5).topLeft() + QPoint(56, 16), "---------------- solo 5"},
        {rowOf(7).topLeft() + QPoint(56, 16), "---------------- solo 7"},
        {muteAll, "----------------"},
    };
    for (const auto& [at, after] : clicks) {
        const std::string before = state();
        click(at);
        EXPECT_EQ(state(), after);
        QTest::qWait(10);
        // Undo and redo together leave the state as the click made it, which the next row of the
        // table starts from.
        main->doUndo();
        EXPECT_EQ(state(), before) << "undone: " << after;
        main->doRedo();
        EXPECT_EQ(state(), after) << "done again";
    }
}

TEST_F(Mixers, ShowThePartWhoseNotesSoundAndNothingAfterThem) {
    // Taken before any note sounds. It serves as the unlit colour for part 3 as well.
    const QColor dark = lightOf(1);
    // The channel is asked for because a part listens on the one set in the multi, which need not
    // equal its number.
    const auto channelOf = [&](int part) { return console->get(kMultiPartParam8::kReceiveChannel.at(part)); };
    for (const int note : {60, 64, 67}) playNote(0x90 | channelOf(1), note);
    playNote(0x90 | channelOf(3), 60);
    EXPECT_TRUE(QTest::qWaitFor([&] { return lightOf(1) != dark && lightOf(3) != dark; }));
    // Ends the only note of part 3. Part 1 still holds three and must stay lit, so the lights are
    // known to be kept apart.
    playNote(0x80 | channelOf(3), 60);
    EXPECT_TRUE(QTest::qWaitFor([&] { return lightOf(3) == dark; }));
    EXPECT_NE(lightOf(1), dark);
    // No message ends the notes of part 1, so its light can only go out because the change of the
    // modal state clears them.
    console->setModalState(true); // as when a dialog opens
    console->setModalState(false);
    EXPECT_TRUE(QTest::qWaitFor([&] { return lightOf(1) == dark; }));
}

TEST_F(Mixers, PlayThePartThatIsShown) {
    auto* keys = main->findChild<CKeyboard*>("keyboardInstrument");
    QTest::mousePress(keys, Qt::LeftButton, {}, {300, 50});
    // The picture is taken while the button is still held, as the key is drawn differently only
    // during that time.
    EXPECT_TRUE(keys->grab().toImage().pixelColor(300, 50) != QColor(214, 216, 219));
    QTest::mouseRelease(keys, Qt::LeftButton, {}, {300, 50});
}

TEST_F(Mixers, BringAnEffectBackWithItsTemplateAndAllParameters) {
    // Reads the template and the 16 parameters, whose numbers follow one another from kParameter1
    // on: 17 values in all.
    const auto effect = [&] {
        std::vector<int> values{console->get(kMultiReverbParam16::kTemplateNumber)};
        for (int i = 0; i < 16; ++i) {
            ParameterAddress at = kMultiReverbParam16::kParameter1;
            at.param += i;
            values.push_back(console->get(at));
        }
        return values;
    };
    console->set(kMultiReverbParam16::kTemplateNumber, 2);
    // Changed by hand after the template was chosen. Undo has to bring this 7 back too, and
    // loading the template again would not do that.
    console->set(kMultiReverbParam16::kParameter1, 7);
    const std::vector<int> before = effect();
    auto* types = mixer->findChild<CVPopup*>("reverbType");
    QWidget* arrows = types->childAt(types->width() - 8, 5);
    ASSERT_NE(arrows, nullptr);
    // The two heights hit the two arrows. The second is tried only if the first changed nothing,
    // as happens at the end of the list.
    for (const int y : {5, 12}) // it may be at one end
        if (effect() == before) QTest::mouseClick(arrows, Qt::LeftButton, {}, {8, y});
    ASSERT_NE(effect(), before);
    QTest::qWait(10);
    main->doUndo();
    EXPECT_EQ(effect(), before);
}

TEST_F(Mixers, ShowAVoiceThatIsChosenRenamedOrEditedAtOnce) {
    constexpr int part = 4;
    // A spot where no other control covers the row, so childAt() gives the row itself and its
    // labels can be found below it.
    QWidget* row = mixer->childAt(rowOf(part).topLeft() + QPoint(797, 20));
    const auto name = [&] { return row->findChild<CExpress*>("labelVoiceName")->text(); };
    // The colour of the spot that marks an edited voice. It is compared with the colour at the
    // start, so no colour has to be written down here.
    const auto mark = [&] {
        return mixer->grab().toImage().pixelColor(rowOf(part).left() + 28, rowOf(part).top() + 10);
    };
    const QString first = name();
    const QColor unmarked = mark();
    console->set(kMultiPartVoice::kProgramNumber.at(part), 5);
    EXPECT_TRUE(QTest::qWaitFor([&] { return name() != first; }));
    // Choosing another voice isn't an edit, so the mark must not appear yet.
    EXPECT_EQ(mark(), unmarked);
    constexpr int organ = 2;
    console->set(kVoiceCommonParam8::kVoiceCategory1Main.at(part), organ);
    EXPECT_TRUE(QTest::qWaitFor([&] { return row->findChild<CExpress*>("labelCategory")->text() == "Or"; }));

    // Renaming changes the voice itself: the label follows and the row gets its mark.
    const ParameterAddress at = kVoiceCommon::kName.at(part);
    console->MAPI_setStringParam(at.block, at.param, at.index, "Renamed");
    EXPECT_TRUE(QTest::qWaitFor([&] { return name() == "Renamed"; }));
    EXPECT_TRUE(QTest::qWaitFor([&] { return mark() != unmarked; }));
}

TEST_F(Mixers, TellInTheirModeWhoseVoiceItIs) {
    const auto* information = main->findChild<QLabel*>("info");
    // Voice mode comes twice, so the way back from multi mode is checked as well as the start.
    for (const auto& [mode, title] :
         {std::pair(voiceMode, "Voice"), {multiMode, "Part1"}, {voiceMode, "Voice"}}) {
        console->set(kEditorState::kMode, mode);
        ASSERT_TRUE(QTest::qWaitFor([&] { return main->voiceMode() == (mode == voiceMode); }));
        // More than one label has this name. The first visible one is asked, because the hidden
        // ones belong to the other mode.
        for (auto* voice : main->findChildren<CLabelDisplay*>("labelVoiceLibrary")) {
            if (!voice->isVisible()) continue;
            voice->showInformation();
            EXPECT_EQ(information->text().section('\n', 0, 0), title);
            break;
        }
    }
}

TEST_F(Mixers, TakeOneVoiceOfTheirOwnWindowAndNothingElse) {
    // Builds the drag data field by field: window at byte 0, folder flag at 4, count at 12, bank
    // at 16 and program at 20. The result tells whether the row accepts it.
    const auto offer = [&](std::uint32_t window, std::uint8_t isFolder, std::int32_t count, std::int32_t bank,
                           std::int32_t program, int size) {
        // At least 32 bytes are reserved so that all fields can be written even for a short offer.
        // The data is cut to the wanted size only when it is handed over.
        QByteArray bytes(std::max(size, 32), '\0');
        std::memcpy(bytes.data(), &window, 4);
        bytes[4] = static_cast<char>(isFolder);
        std::memcpy(bytes.data() + 12, &count, 4);
        std::memcpy(bytes.data() + 16, &bank, 4);
        std::memcpy(bytes.data() + 20, &program, 4);
        QMimeData data;
        data.setData("application/x-veltrix-sonorak-voice", bytes.first(size));
        QWidget* row = mixer->findChild<QWidget*>("MixerPartLBar");
        QDragEnterEvent enter({10, 10}, Qt::CopyAction, &data, Qt::LeftButton, {});
        // Refused beforehand, so that an accepted event can only be the work of the row.
        enter.ignore();
        QApplication::sendEvent(row, &enter);
        return enter.isAccepted();
    };
    const std::uint32_t own = main->dragId();
    EXPECT_TRUE(offer(own, 0, 1, 3, 127, 40));
    // Each offer from here on departs from the accepted one in what the row must notice: another
    // window, a folder, two voices, a bank or program out of range. The last has 23 bytes, one too
    // few for the program, which ends at byte 24.
    EXPECT_FALSE(offer(own + 1, 0, 1, 3, 127, 40));
    EXPECT_FALSE(offer(own, 1, 1, 3, 127, 40));
    EXPECT_FALSE(offer(own, 0, 2, 3, 127, 40));
    EXPECT_FALSE(offer(own, 0, 1, 17, 0, 40));
    EXPECT_FALSE(offer(own, 0, 1, 3, 128, 40));
    EXPECT_FALSE(offer(own, 0, 1, 3, 0, 23));
}

} // namespace
