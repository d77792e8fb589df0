/*
 * Tries the libraries of voices, multis, arpeggios and waveforms in the main window while a
 * software instrument answers at the cable. A test opens a library, chooses entries with mouse or
 * keys, closes it with OK or Cancel, and then compares the editor's values with what the
 * instrument holds. open() has to come before button() and close(), as it finds the library they
 * work on. Choices travel to the instrument and back, so results are awaited. Tests that replace
 * the message dialog put the usual one back, because it is shared by the whole program.
 */
#include "addons/maineditor/mainwindow.h"
#include "addons/maineditor/tests/damagedcopies.h"
#include "base/ydebug.h"
#include "cma/tables/messages.h"
#include "console/waitingtime.h"
#include "console/zentraqobject.h"
#include "genericeditor/tests/pluginhost.h"
#include "host/memapi/editorstate.h"
#include "host/qtplugserver/hostplugin.h"
#include "utilities/dialogs.h"
#include "widgets/clibrarylist.h"
#include "widgets/cnameeditor.h"

#include <QAbstractButton>
#include <QApplication>
#include <QClipboard>
#include <QContextMenuEvent>
#include <QDropEvent>
#include <QMimeData>
#include <QSignalSpy>
#include <QTimer>

#include <random>

namespace {

using Address = ZentraEditorMidi::Address;

// The part on which the tests in multi mode work.
constexpr int voiceMode = EditorMode::Voice, multiMode = EditorMode::Multi, part = 2;
// The editor's number of the bank. In addresses of the instrument it is two higher, so bank 8 is
// 0x0A there.
constexpr int firstUserBank = 8;

// The libraries of the main window, with an instrument at the cable.
class Libraries : public PluginHost {
protected:
    void SetUp() override {
        // Comes before the editor starts, so that its first exchange with the instrument is
        // already quicker.
        shortenWaitingTimes(4);
        PluginHost::SetUp();
        main = static_cast<MainEditorIEditorExtensions*>(window());
        enter(multiMode);
    }
    void TearDown() override {
        // The factor outlives the fixture, so it goes back to 1 for whatever runs next.
        shortenWaitingTimes(1);
        PluginHost::TearDown();
    }

    // Waits for the window to follow the mode before it goes online. In multi mode it ends on the
    // part that the tests expect; voice mode has no part to choose.
    void enter(int mode) {
        console->set(kEditorState::kMode, mode);
        ASSERT_TRUE(QTest::qWaitFor([&] { return main->voiceMode() == (mode == voiceMode); }));
        goOnline();
        if (mode == multiMode) main->selectMultiPart(part);
    }
    // `slot` is that of the window, with its number if it has one.
    void open(const char* slot, int item = -1) {
        const bool called = item < 0 ? QMetaObject::invokeMethod(main, slot)
                                     : QMetaObject::invokeMethod(main, slot, Q_ARG(int, item));
        ASSERT_TRUE(called && main->isLibraryOpen()) << slot;
        // The list shows up a moment after the slot has run. Its parent is then kept as the
        // library, in which button() and close() look.
        ASSERT_TRUE(QTest::qWaitFor([&] { return shownList() != nullptr; }));
        library = shownList()->parentWidget();
    }
    void openVoices() {
        open("voiceLibrary");
        // itemOf() counts by bank, so the list has to be in that view before its results are used.
        button("buttonBank")->setChecked(true);
    }
    // The main window can have several lists, and the visible one is that of the open library. The
    // result is null while none is open, so list() needs an open one.
    CLibraryList* shownList() {
        for (auto* each : main->findChildren<CLibraryList*>())
            if (each->isVisible()) return each;
        return nullptr;
    }
    CLibraryList& list() { return *shownList(); }
    QAbstractButton* button(const char* name) { return library->findChild<QAbstractButton*>(name); }

    // An item of the voices by bank.
    int itemOf(int bank, int program) {
        // The item is the program plus the sizes of all banks before. If eight banks of 128 voices
        // come first, program 4 of bank 8 is item 1028. The bank has to exist, as the loop stops
        // at its key.
        int item = program;
        const auto banks = console->getVoiceNameList();
        for (auto each = banks.begin(); each.key() < bank; ++each) item += int(each->size());
        return item;
    }
    void click(int item) {
        list().selectItem(item); // opens its folder
        // Asked for after the selection, since opening the folder can move the rows.
        const QPoint place = list().itemRect(item).center();
        QTest::mouseClick(&list(), Qt::LeftButton, {}, place);
    }
    void close(const char* with) {
        button(with)->click();
        // The library slides out first, and the console may be busy longer with bringing things
        // back. Both are awaited, so the caller sees the final values.
        EXPECT_TRUE(QTest::qWaitFor([&] { return !main->isLibraryOpen() && library->isHidden(); }, 20000));
        EXPECT_TRUE(QTest::qWaitFor([&] { return !console->isMenuBarLocked(); }, 20000)) << "still waits";
    }

    void rename(int item, const QString& name) {
        list().selectItem(item);
        // Stands for the click that opens the input of a name. The editor for it is then found by
        // its focus, and Return stores the name.
        emit list().nameSelected(item);
        auto* editor = qobject_cast<CNameEditor*>(QApplication::focusWidget());
        ASSERT_NE(editor, nullptr);
        editor->setText(name);
        QTest::keyClick(editor, Qt::Key_Return);
    }
    // The selected voices, as a drag brings them.
    void copyTo(QMimeData& voices) {
        // Goes by way of the clipboard but takes the bytes along, so a later copy doesn't change
        // what is dropped.
        main->doCopy();
        const QMimeData* copied = QApplication::clipboard()->mimeData();
        const QString format = copied->formats().value(0);
        voices.setData(format, copied->data(format));
    }
    bool drop(const QMimeData& voices, int bank, int program) {
        // Selecting opens the folder of the target, without which its row has no place to drop on.
        // It also moves the current item.
        list().selectItem(itemOf(bank, program));
        return drop(voices, list().itemRect(itemOf(bank, program)).center());
    }
    bool drop(const QMimeData& voices, QPoint place) {
        // The list sees the same sequence as with a real drag: the entering first, then the drop.
        // The result tells whether the drop was accepted.
        QDragEnterEvent enter(place, Qt::CopyAction | Qt::MoveAction, &voices, Qt::LeftButton, {});
        QApplication::sendEvent(&list(), &enter);
        QDropEvent event(place, Qt::CopyAction | Qt::MoveAction, &voices, Qt::LeftButton, {});
        QApplication::sendEvent(&list(), &event);
        return event.isAccepted();
    }

    int editedPart() { return main->editedPart(); }
    // What the editor has; the instrument may be behind. voiceOfPart() tells what has arrived
    // there.
    int program() { return console->get(kMultiPartVoice::kProgramNumber.at(editedPart())); }
    // The voice that sounds lies at one address in voice mode and at one for each part in multi
    // mode. The result is raw data in which the tests look for names.
    std::string voiceOfPart() {
        return atInstrument(main->voiceMode() ? Address{0x0E, 0x0F, 0}
                                              : Address{0x0E, 0x30, std::uint8_t(part)});
    }
    QString name() {
        constexpr auto at = kVoiceCommon::kName;
        QString text;
        console->MAPI_getStringParam(at.block, at.param, static_cast<std::int16_t>(editedPart()), text);
        return text.trimmed();
    }
    void setName(const QString& name) {
        constexpr auto at = kVoiceCommon::kName;
        console->MAPI_setStringParam(at.block, at.param, static_cast<std::int16_t>(editedPart()), name);
    }

    MainEditorIEditorExtensions* main = nullptr;
    // Set by open(), and null until then.
    QWidget* library = nullptr;
};

TEST_F(Libraries, AVoiceIsHeardAtOnceAndCancelBringsBackWhatWasThere) {
    for (const int mode : {multiMode, voiceMode}) {
        SCOPED_TRACE(mode);
        enter(mode);
        console->sendPartVoiceSelect(editedPart(), 63, firstUserBank, 4, true, false);
        // One value of the voice and one of the part, as a voice brings both along and Cancel has
        // to restore both.
        const ParameterAddress edits[] = {kVoiceCommonParam8::kVolume.at(editedPart()),
                                          kMultiPartParam8::kAssignableKnob1Value.at(editedPart())};
        for (const auto& edit : edits) console->set(edit, 21);
        main->screenShift(true);
        auto* typed = main->findChild<CNameEditor*>("voiceNameEdit");
        typed->setFocus();
        typed->selectAll();
        // No Return follows: the name is still being typed when the library opens, and has to be
        // taken over nevertheless.
        QTest::keyClicks(typed, "My Edit");
        console->usersWork().voiceStrays(editedPart()); // the instrument has another one there

        openVoices();
        EXPECT_EQ(list().currentItem(), itemOf(firstUserBank, 4));
        // Three voices in a row, so Cancel has to go back to the one before the first and not just
        // one step.
        for (const int chosen : {7, 9, 12}) {
            click(itemOf(firstUserBank, chosen));
            EXPECT_TRUE(QTest::qWaitFor([&] { return program() == chosen; }));
        }
        close("closeCancel");
        EXPECT_EQ(program(), 4);
        for (const auto& edit : edits) EXPECT_EQ(console->get(edit), 21);
        // The voice has to count as edited again, and the instrument has to have it with its typed
        // name, not merely the stored voice of program 4.
        EXPECT_EQ(console->get(kEditFlag::kVoice.at(editedPart())), 1);
        EXPECT_NE(voiceOfPart().find("My Edit"), std::string::npos);
        EXPECT_FALSE(console->usersWork().isVoicePlaced(editedPart()));
    }
}

// Nobody else has it any longer.
TEST_F(Libraries, AVoiceThatWasOverwrittenComesBackAsAnEditedOne) {
    const NS_Utilities::Dialogs usual = NS_Utilities::dialogs();
    // Agrees to whatever is asked, so the paste goes through. The usual dialogs are kept above and
    // put back at the end.
    NS_Utilities::dialogs().message = [](auto&&...) { return QMessageBox::Yes; };
    for (const bool wholeBank : {false, true}) {
        const auto choose = [&](int item) {
            list().selectItem(item);
            if (wholeBank) list().selectFolder(item);
        };
        // The bool counts as 0 or 1: the single voice is tried in bank 8 and the whole one in bank
        // 9, so the second round finds a bank that the first hasn't touched.
        console->sendPartVoiceSelect(part, 63, firstUserBank + wholeBank, 4, true, false);
        console->usersWork().chosen(UsersWork::Multi); // it is stored with that
        const QString before = name();
        EXPECT_EQ(console->get(kEditFlag::kVoice.at(part)), 0);
        openVoices();
        choose(itemOf(firstUserBank + 2, 6));
        main->doCopy();
        // Program 4 is the very place that the part's voice came from, so the paste replaces the
        // stored original.
        choose(itemOf(firstUserBank + wholeBank, 4));
        ASSERT_TRUE(main->canPaste());
        main->doPaste();
        close("closeCancel");
        EXPECT_EQ(name(), before);
        // The name is back, but no bank holds that voice now. It lives on in the part alone, hence
        // the mark as edited.
        EXPECT_EQ(console->get(kEditFlag::kVoice.at(part)), 1);
        EXPECT_TRUE(wholeBank || console->usersWork().isWithin(CSyncManager::Current));
    }
    NS_Utilities::dialogs() = usual;
}

// What was turned meanwhile stays the user's own.
TEST_F(Libraries, CancelLeavesAMultiUneditedThatWas) {
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"nothing", [] {}},
        {"another part's voice", [&] { console->set(kVoiceCommonParam8::kVolume.at(5), 12); }},
        {"a fader at the panel",
         [&] {
             // Comes from the instrument and not from the editor, so the test goes on when the
             // console has received the value.
             cable.instrument().operate({0x37, 0x05, 0x0E}, {12});
             EXPECT_TRUE(
                 QTest::qWaitFor([&] { return console->get(kMultiPartParam8::kVolume.at(5)) == 12; }, 5000));
         }},
    };
    for (const auto& [what, turn] : cases) {
        SCOPED_TRACE(what);
        // Compares pointers, not texts. That works because the entry of the table holds the same
        // pointer.
        const bool isTurned = what != cases[0].first;
        console->set(kEditFlag::kMulti, 0);
        console->usersWork().chosen(UsersWork::Multi);
        openVoices();
        click(itemOf(firstUserBank, 12));
        EXPECT_TRUE(QTest::qWaitFor([&] { return program() == 12; }));
        // Trying a voice counts as work of its own at first, and Cancel has to take that back when
        // nothing else was turned.
        EXPECT_TRUE(console->usersWork().isWithin(CSyncManager::Current));
        turn();
        close("closeCancel");
        // The flag and the record of the user's work both have to go back in the first case and
        // stay in the two others.
        EXPECT_EQ(console->get(kEditFlag::kMulti), isTurned);
        EXPECT_EQ(console->usersWork().isWithin(CSyncManager::Current), isTurned);
    }
}

// What was heard on the part before stays there.
TEST_F(Libraries, TheVoiceLibraryFollowsTheChosenPart) {
    openVoices();
    for (auto* voice : main->findChildren<CLabelDisplay*>("labelVoiceLibrary"))
        if (voice->isVisible()) {
            // A click on the label leaves the keyboard with the list, so the arrow keys go on
            // choosing voices.
            QTest::mouseClick(voice, Qt::LeftButton);
            EXPECT_TRUE(QTest::qWaitFor([&] { return list().hasFocus(); })) << "the arrow keys";
        }
    main->selectMultiPart(part);
    click(itemOf(firstUserBank, 12));
    EXPECT_TRUE(QTest::qWaitFor([&] { return program() == 12; }));
    main->partDown();
    EXPECT_EQ(main->currentPart(), part + 1);
    EXPECT_TRUE(main->isLibraryOpen());
    // Chooses for another part than the current one. The window has to go there, with the open
    // library and its selection.
    main->selectVoice(part + 4, firstUserBank, 13); // dropped there
    EXPECT_TRUE(QTest::qWaitFor([&] { return main->currentPart() == part + 4 && program() == 13; }));
    EXPECT_EQ(list().currentItem(), itemOf(firstUserBank, 13));
    close("closeCancel");
    // Cancel concerns the part that the library is at now; part 2 keeps the voice that was tried
    // on it before.
    EXPECT_NE(program(), 13);
    EXPECT_EQ(console->get(kMultiPartVoice::kProgramNumber.at(part)), 12);
}

// Each click comes while the instrument still answers to the one before.
TEST_F(Libraries, OfManyQuickClicksOnASlowInstrumentTheLastIsHeardAndNoneAfterIt) {
    openVoices();
    cable.instrument().disturb(SoftwareInstrument::Fault::Slow);
    for (int i = 0; i <= 10; ++i)
        QTimer::singleShot(15 * i, [=, this] { click(itemOf(firstUserBank, 20 + i)); });
    EXPECT_TRUE(QTest::qWaitFor([&] { return program() == 30; }, 20000));
    // Time for late answers to the earlier clicks, which must not bring one of their programs
    // back.
    QTest::qWait(500);
    EXPECT_EQ(program(), 30);
    cable.instrument().disturb(SoftwareInstrument::Fault::None);
    QString name;
    console->getVoiceName(firstUserBank, 30, name);
    // The list's name has something before a colon, so the part after the last one is compared
    // with the instrument's data.
    EXPECT_NE(voiceOfPart().find(name.section(':', -1).toStdString()), std::string::npos);
}

TEST_F(Libraries, CancelBringsTheVoiceBackAlsoWhenTheInstrumentIsSilent) {
    setName("My Edit");
    const int before = program();
    openVoices();
    click(itemOf(firstUserBank, 12));
    EXPECT_TRUE(QTest::qWaitFor([&] { return program() == 12; }));
    // Nothing answers from here on, so each wait runs to its end; with the higher factor that is
    // over sooner.
    shortenWaitingTimes(20);
    cable.instrument().disturb(SoftwareInstrument::Fault::Silent);
    close("closeCancel");
    EXPECT_EQ(program(), before);
    EXPECT_EQ(name(), "My Edit");
}

TEST_F(Libraries, VoicesMoveWithinTheirBankAndAreCopiedElsewhere) {
    // The names without what stands before the colon, in the order of the programs, so that whole
    // banks can be compared.
    const auto names = [&](int bank) {
        QStringList found;
        for (const QString& each : console->getVoiceNameList()[bank].values()) found << each.section(':', -1);
        return found;
    };
    const QStringList first = names(firstUserBank), second = names(firstUserBank + 1);
    openVoices();
    list().selectItems({itemOf(firstUserBank, 3), itemOf(firstUserBank, 4)});
    main->doCopy();
    QMimeData voices;
    const QString format = QApplication::clipboard()->mimeData()->formats().value(0);
    // Kept apart from the clipboard, as one byte is changed further below to make the voices those
    // of another editor.
    QByteArray bytes = QApplication::clipboard()->mimeData()->data(format);
    voices.setData(format, bytes);
    const auto drop = [&](int bank, int program) { return Libraries::drop(voices, bank, program); };
    const auto instrumentHas = [&](int bank, int program, const QString& name) {
        const Address place{0x0C, static_cast<std::uint8_t>(bank + 2), static_cast<std::uint8_t>(program)};
        return atInstrument(place).find(name.toStdString()) != std::string::npos;
    };

    // Lists the programs with a star as text, such as "3 9 10 ", so that one comparison covers the
    // whole bank.
    const auto stars = [&] {
        std::string programs;
        for (int program = 0; program < 128; ++program) {
            bool isFavorite = false;
            console->isVoiceFavorite(firstUserBank, program, isFavorite);
            if (isFavorite) programs += std::to_string(program) + ' ';
        }
        return programs;
    };

    for (const int program : {4, 5, 10}) console->setVoiceFavorite(firstUserBank, program, true);
    EXPECT_FALSE(drop(firstUserBank, 4)) << "on itself";
    EXPECT_FALSE(drop(15, 4)) << "among drum voices";
    EXPECT_TRUE(drop(firstUserBank, 10));
    QStringList moved = first;
    // Voices 3 and 4 are dropped at 10. The first move puts 3 at place 9; the second takes 4,
    // which has slipped to place 3, and puts it there, so 3 ends at 8. They lie at 8 and 9 then,
    // right before the old 10.
    for (int i = 0; i < 2; ++i) moved.move(3, 9);
    EXPECT_TRUE(QTest::qWaitFor([&] { return names(firstUserBank) == moved && program() == 8; }, 20000));
    // The star of 4 has gone to 9 and that of 5 to 3, as two voices before it were taken out.
    // Number 10 hasn't moved.
    EXPECT_EQ(stars(), "3 9 10 ") << "they go with their voices";
    for (const int program : {3, 7, 8, 9}) EXPECT_TRUE(instrumentHas(firstUserBank, program, moved[program]));

    EXPECT_TRUE(drop(firstUserBank + 1, 126));
    QStringList copied = second;
    // In another bank the voices replace what lies there and their own bank keeps them. Places 126
    // and 127 are the last two, so both just fit.
    copied[126] = first[3];
    copied[127] = first[4];
    EXPECT_TRUE(QTest::qWaitFor([&] { return names(firstUserBank + 1) == copied; }, 20000));
    EXPECT_TRUE(QTest::qWaitFor([&] { return program() == 126; }, 20000));
    EXPECT_TRUE(instrumentHas(firstUserBank + 1, 127, first[4]));

    // Another editor's voices are copied also within their bank.
    bytes[0] = static_cast<char>(bytes[0] + 1);
    voices.setData(format, bytes);
    EXPECT_TRUE(drop(firstUserBank, 20));
    moved[20] = first[3];
    moved[21] = first[4];
    EXPECT_TRUE(QTest::qWaitFor([&] { return names(firstUserBank) == moved; }, 20000));

    list().selectItem(itemOf(firstUserBank, 40));
    EXPECT_TRUE(main->canPaste());
    // The clipboard still has the unchanged data of this editor. A paste copies even within the
    // bank, unlike a drop.
    main->doPaste();
    moved[40] = first[3];
    moved[41] = first[4];
    EXPECT_TRUE(QTest::qWaitFor([&] { return names(firstUserBank) == moved; }, 20000));

    // Among favourites alone, the second one would go to a place that one doesn't see.
    const int shown = itemOf(firstUserBank, 40);
    console->setVoiceFavorite(firstUserBank, 40, true);
    button("buttonRefresh")->click();
    for (const bool onlyFavorites : {true, false}) {
        button("buttonFavorite")->setChecked(onlyFavorites);
        // Voice 40 has a star and stays selectable in both views, so what differs is its neighbour
        // 41, where the second voice would go.
        list().selectItem(shown);
        ASSERT_EQ(list().currentItem(), shown);
        EXPECT_EQ(main->canPaste(), !onlyFavorites);
    }
    // Leaves a damaged copy on the clipboard, so whatever comes after has to copy again.
    expectNoDamagedCopyIsPasted(*main);

    // One that can't be read holds the others back.
    console->setContentData("272:Damaged", "damaged", firstUserBank, 60);
    list().selectItems({itemOf(firstUserBank, 59), itemOf(firstUserBank, 60)});
    main->doCopy();
    voices.setData(format, QApplication::clipboard()->mimeData()->data(format));
    EXPECT_FALSE(drop(firstUserBank, 70));
    moved[60] = "Damaged";
    EXPECT_EQ(names(firstUserBank), moved);
}

TEST_F(Libraries, ARenamedVoiceSoundsAsBeforeAndCancelBringsTheEditsBack) {
    const ParameterAddress volume = kVoiceCommonParam8::kVolume.at(part);
    console->set(volume, 21);
    openVoices();
    const int item = itemOf(firstUserBank, 12);
    // Renaming selects the voice as well, so it is tried at the same time and the edited one has
    // to come back at the end.
    rename(item, "Renamed");
    EXPECT_TRUE(
        QTest::qWaitFor([&] { return list().item(item).name == "Renamed" && program() == 12; }, 20000));
    EXPECT_TRUE(main->isLibraryOpen());
    // The new name has to reach both the stored voice and the one that sounds on the part.
    EXPECT_NE(atInstrument({0x0C, 0x0A, 12}).find("Renamed"), std::string::npos);
    EXPECT_NE(voiceOfPart().find("Renamed"), std::string::npos);
    close("closeCancel");
    EXPECT_EQ(console->get(volume), 21);
}

// They lie under the shield that ends the input everywhere else, and close the library only afterwards.
TEST_F(Libraries, CancelAndTheCrossGiveUpANameThatIsTyped) {
    openVoices();
    const int item = itemOf(firstUserBank, 12);
    // OK comes last because it stores the name. In an earlier place it would make the check of the
    // others pass without any input being taken over.
    for (const char* clicked : {"closeCancel", "closeButton", "closeOK"}) {
        SCOPED_TRACE(clicked);
        list().selectItem(item);
        emit list().nameSelected(item);
        auto* editor = qobject_cast<CNameEditor*>(QApplication::focusWidget());
        ASSERT_NE(editor, nullptr);
        QTest::keyClicks(editor, "Renamed");
        QWidget* top = library->window();
        // Sent to the window at the button's position, not to the button itself, so it meets
        // whatever lies on top, as a real click would.
        QTest::mouseClick(top->windowHandle(), Qt::LeftButton, {},
                          button(clicked)->mapTo(top, button(clicked)->rect().center()));
        EXPECT_FALSE(editor->isVisible());
        // The first click merely ends the input; the library is closed by the one after the loop.
        EXPECT_TRUE(main->isLibraryOpen());
        // Where nothing is to be stored, this waits the full half second before it says so.
        const bool isStored = QTest::qWaitFor([&] { return list().item(item).name == "Renamed"; }, 500);
        EXPECT_EQ(isStored, clicked == QByteArray("closeOK"));
    }
    close("closeCancel");
}

// The steps back belong to the voice that one heard before.
TEST_F(Libraries, StepsBackStayUnlessAVoiceIsChosen) {
    // OK leaves voice 12 on the part, so the rounds with Cancel choose 13; choosing 12 again would
    // change nothing.
    for (const auto& [end, voice] : {std::pair("closeOK", 12), std::pair("closeCancel", 13)})
        for (const bool chooses : {false, true}) {
            SCOPED_TRACE(testing::Message() << end << ' ' << chooses);
            // Makes a step that can be undone, without touching the voice itself.
            main->switchElement(1);
            ASSERT_TRUE(main->canUndo());
            openVoices();
            if (chooses) {
                click(itemOf(firstUserBank, voice));
                EXPECT_TRUE(QTest::qWaitFor([&] { return program() == voice; }));
            }
            close(end);
            // Even with Cancel the steps are gone once a voice was chosen, though the old voice is
            // back.
            EXPECT_EQ(main->canUndo(), !chooses);
        }
}

TEST_F(Libraries, TheUserIsAskedOnceBeforeVoicesReplaceOthersThatTheEditorHasNotSeen) {
    const NS_Utilities::Dialogs usual = NS_Utilities::dialogs();
    openVoices();
    list().selectItems({itemOf(firstUserBank + 1, 3), itemOf(firstUserBank + 1, 4)});
    QMimeData voices;
    copyTo(voices);
    const std::pair<const char*, std::function<void(int)>> cases[] = {
        {"renamed", [&](int program) { rename(itemOf(firstUserBank, program), "Mine"); }},
        {"pasted",
         [&](int program) {
             list().selectItem(itemOf(firstUserBank, program));
             main->doPaste();
         }},
        {"dropped", [&](int program) { EXPECT_TRUE(drop(voices, firstUserBank, program)); }},
    };
    int place = 20;
    // Records the transfers that the editor waits for, which tells whether something was sent
    // after the answer.
    QSignalSpy programs(console->face(), &ZentraQObject::waitBulk);
    // Each of the two answers meets each of the three ways to store, so six rounds in all.
    for (const auto answer : {QMessageBox::No, QMessageBox::Yes})
        for (const auto& [what, store] : cases) {
            SCOPED_TRACE(testing::Message() << what << ' ' << answer);
            int questions = 0;
            NS_Utilities::dialogs().message = [&](auto&&...) {
                ++questions;
                return answer;
            };
            // The rounds work at 23, 26, 29 and so on up to 38. Each needs two neighbouring
            // places, so none meets what another has stored.
            place += 3;
            for (const int each : {place, place + 1})
                storeUnseen(5, firstUserBank, static_cast<std::uint8_t>(each));
            programs.clear();
            store(place);
            // What is heard then is what the editor shows.
            const bool isSent = answer == QMessageBox::No;
            // After No, a transfer is expected that brings the voice of the editor to the part;
            // after Yes, none. The choice moves to the new place in either case.
            EXPECT_TRUE(QTest::qWaitFor(
                [&] { return program() == place && programs.isEmpty() != isSent && console->isReady(); },
                20000));
            // Two voices are pasted or dropped, but there is one question for both.
            EXPECT_EQ(questions, 1);
            EXPECT_NE(voiceOfPart().find(name().toStdString()), std::string::npos);
            const Address stored{0x0C, 0x0A, static_cast<std::uint8_t>(place)};
            // The stored place has the editor's voice after Yes, and still its own after No.
            EXPECT_EQ(atInstrument(stored).find(name().toStdString()) != std::string::npos,
                      answer == QMessageBox::Yes);
        }
    NS_Utilities::dialogs() = usual;
    close("closeOK");
}

TEST_F(Libraries, StarsMoveInTheInstrumentOnlyWithTheirVoices) {
    const NS_Utilities::Dialogs usual = NS_Utilities::dialogs();
    const auto stars = [this] { return atInstrument({0x71, 0x0A, 0}); };
    openVoices();
    console->setVoiceFavorite(firstUserBank, 4, true);
    list().selectItem(itemOf(firstUserBank, 4));
    QMimeData voices;
    copyTo(voices);
    const std::string before = stars();
    for (const auto answer : {QMessageBox::No, QMessageBox::Yes}) {
        bool isAsked = false;
        NS_Utilities::dialogs().message = [&](auto&&...) {
            isAsked = true;
            return answer;
        };
        // Place 7 lies between the old place 4 and the target, so the move would shift a voice
        // that the editor doesn't know, and the user is asked.
        storeUnseen(5, firstUserBank, 7);
        EXPECT_TRUE(drop(voices, firstUserBank, 10));
        // Dropped before 10, the voice ends at 9, as its own place closes behind it.
        EXPECT_TRUE(QTest::qWaitFor([&] { return isAsked && program() == 9 && console->isReady(); }, 20000));
        // Stars that moved without their voices would then mark the wrong ones in the instrument.
        EXPECT_EQ(stars() == before, answer == QMessageBox::No);
    }
    NS_Utilities::dialogs() = usual;
}

// The multi's own voices go then, and no others.
TEST_F(Libraries, AStoreAtThePanelDoesNotAnswerForTheUser) {
    const NS_Utilities::Dialogs usual = NS_Utilities::dialogs();
    bool isAsked = false;
    NS_Utilities::dialogs().message = [&](auto&&...) {
        isAsked = true;
        // The message arrives while the question is still open, and is worked off before the
        // answer is given. It must not count as a yes for the bank's voice.
        cable.instrument().operate(CMA::Messages::MultiStored, {7});
        EXPECT_TRUE(QTest::qWaitFor(
            [&] { return !console->mayVoiceDiffer(ZentraIMemAPI::mixingVoices, 0) && console->isReady(); },
            20000));
        return QMessageBox::No;
    };
    storeUnseen(5, firstUserBank, 20);
    console->usersWork().setVoicesOfMultiShared(false); // as after the multi was sent
    openVoices();
    rename(itemOf(firstUserBank, 20), "Mine");
    EXPECT_TRUE(QTest::qWaitFor([&] { return program() == 20 && console->isReady(); }, 20000));
    EXPECT_TRUE(isAsked);
    // The answer was No, so the new name stays in the editor.
    EXPECT_EQ(atInstrument({0x0C, 0x0A, 20}).find("Mine"), std::string::npos);
    NS_Utilities::dialogs() = usual;
}

// Which has others than the editor, and is being asked for the chosen ones.
TEST_F(Libraries, ClearedFavouritesLeaveTheVoicesOfTheInstrumentAsTheyAre) {
    constexpr std::uint8_t first = 20, sum = 4;
    for (std::uint8_t i = 0; i < sum; ++i) storeUnseen(5, firstUserBank, first + i);
    console->usersWork().storedAtInstrument(0x3F0800);
    openVoices();
    // Parts 2 to 5 each choose one of the four places, which makes the editor ask the instrument
    // for these voices.
    for (int i = 0; i < sum; ++i)
        console->sendPartVoiceSelect(part + i, 63, firstUserBank, first + i, true, false);
    // Keeps the reading going long enough for the favourites to be cleared in the middle of it.
    cable.instrument().disturb(SoftwareInstrument::Fault::Slow);
    ASSERT_TRUE(QTest::qWaitFor([&] { return console->isReading(); }, 20000));
    QMetaObject::invokeMethod(library, "doClearAllFavorites");
    cable.instrument().disturb(SoftwareInstrument::Fault::None);
    EXPECT_TRUE(QTest::qWaitFor([&] { return console->isReady(); }, 20000));
    QString name;
    // The last of the four is looked at, place 23. The editor's name there must not turn up in the
    // instrument, as clearing stars is no reason to send voices.
    console->getVoiceName(firstUserBank, first + sum - 1, name);
    EXPECT_EQ(atInstrument({0x0C, 0x0A, first + sum - 1}).find(name.section(':', -1).toStdString()),
              std::string::npos);
}

TEST_F(Libraries, TheUserIsToldThatTheInstrumentHasNotTakenAVoice) {
    const NS_Utilities::Dialogs usual = NS_Utilities::dialogs();
    QStringList texts;
    // The fourth argument is the text of the message; the others don't matter here.
    NS_Utilities::dialogs().message = [&](auto&&, auto&&, auto&&, const QString& text, auto&&...) {
        texts << text;
        // The instrument answers until the first question is put and falls silent from then on, so
        // the transfer after Yes fails and a second message has to follow.
        cable.instrument().disturb(SoftwareInstrument::Fault::Silent);
        return QMessageBox::Yes;
    };
    storeUnseen(5, firstUserBank, 20);
    openVoices();
    rename(itemOf(firstUserBank, 20), "Mine");
    EXPECT_TRUE(QTest::qWaitFor([&] { return texts.size() == 2; }, 20000));
    EXPECT_TRUE(texts.last().startsWith("The editor has stored the voices, but")) << qPrintable(texts.last());
    NS_Utilities::dialogs() = usual;
}

// Once for both, as the instrument may have others there, too.
TEST_F(Libraries, AWholeBankIsOnlyReplacedWhenTheUserSaysSo) {
    const NS_Utilities::Dialogs usual = NS_Utilities::dialogs();
    // Marks the bank as one in which editor and instrument may differ.
    console->usersWork().edited(UsersWork::FirstBank);
    openVoices();
    list().allClose();
    // Holds while all folders are closed: each row is 13 pixels high, so bank 8 is clicked at a
    // height of 34 + 104 = 138.
    const auto folderOf = [](int bank) { return QPoint(60, 34 + 13 * bank); };
    QMimeData voices;
    const auto copy = [&](int bank) {
        // A click on the folder takes the whole bank, so the copy holds all its voices.
        QTest::mouseClick(&list(), Qt::LeftButton, {}, folderOf(bank));
        main->doCopy();
        const QString format = QApplication::clipboard()->mimeData()->formats().value(0);
        voices.setData(format, QApplication::clipboard()->mimeData()->data(format));
    };
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"pasted",
         [&] {
             QTest::mouseClick(&list(), Qt::LeftButton, {}, folderOf(firstUserBank));
             main->doPaste();
         }},
        {"dropped", [&] { EXPECT_TRUE(drop(voices, folderOf(firstUserBank))); }},
    };
    // Bank 0 is pasted and bank 1 dropped, so the second case brings names that the first has not
    // left there.
    int source = 0;
    for (const auto& [what, store] : cases) {
        copy(source);
        const auto names = console->getVoiceNameList();
        // No comes before Yes, since the target still has to have its old names for the check
        // after it.
        for (const auto answer : {QMessageBox::No, QMessageBox::Yes}) {
            SCOPED_TRACE(testing::Message() << what << ' ' << answer);
            QStringList questions;
            NS_Utilities::dialogs().message = [&](auto&&, auto&&, auto&&, const QString& text, auto&&...) {
                questions << text;
                return answer;
            };
            store();
            EXPECT_TRUE(QTest::qWaitFor([&] { return !questions.isEmpty() && console->isReady(); }, 20000));
            // Joined with a bar, so a second question would show up in the comparison.
            EXPECT_EQ(questions.join('|').toStdString(), "Replace all voices of Normal User 1?");
            const int now = answer == QMessageBox::Yes ? source : firstUserBank;
            EXPECT_TRUE(console->getVoiceNameList()[firstUserBank] == names[now]);
            const std::string last = names[now].last().section(':', -1).toStdString();
            // Program 127 is the last of the bank: once it is right, the transfer has got to its
            // end, or the old bank is whole.
            EXPECT_NE(atInstrument({0x0C, 0x0A, 127}).find(last), std::string::npos);
        }
        ++source;
    }
    NS_Utilities::dialogs() = usual;
    close("closeOK");
}

// The transfer that follows the choice of such a voice would end the input.
TEST_F(Libraries, ANameCanBeTypedAlsoWhereTheInstrumentMayHaveAnotherVoice) {
    console->usersWork().edited(UsersWork::FirstBank);
    storeUnseen(2, firstUserBank, 3);
    openVoices();
    const int item = itemOf(firstUserBank, 3);
    // The neighbour is selected first, so the first click below chooses the voice and the second
    // one is on a voice already chosen.
    list().selectItem(item + 1);
    const auto clickName = [&] {
        QTest::mouseClick(&list(), Qt::LeftButton, {}, list().itemRect(item).center());
    };
    QSignalSpy programs(console->face(), &ZentraQObject::waitBulk);
    clickName();
    // The first click makes the editor send the voice. The second has to wait for the end of it,
    // or the input would be closed again.
    EXPECT_TRUE(QTest::qWaitFor([&] { return !programs.isEmpty() && console->isReady(); }, 20000));
    clickName();
    EXPECT_TRUE(QTest::qWaitFor([] { return qobject_cast<CNameEditor*>(QApplication::focusWidget()); }));
    // Two intervals of a double click later the input still has to be there, so neither a late
    // click nor a late transfer has ended it.
    QTest::qWait(2 * QApplication::doubleClickInterval());
    auto* name = qobject_cast<CNameEditor*>(QApplication::focusWidget());
    ASSERT_NE(name, nullptr);
    QTest::keyClick(name, Qt::Key_Escape);
    close("closeOK");
}

// Others that come while one is tried stay: those of another multi, and of a project that the host opens.
TEST_F(Libraries, AnEditedVoiceComesBackWhileThePartHasTheOneThatIsTried) {
    // Leaves the part with an edited voice in the background, a library open and program 12 on
    // trial. Each section below then lets something else happen before the library is closed.
    const auto tryAnother = [&] {
        console->sendPartVoiceSelect(editedPart(), 63, firstUserBank, 4, true, false);
        setName("My Edit");
        openVoices();
        click(itemOf(firstUserBank, 12));
        EXPECT_TRUE(QTest::qWaitFor([&] { return program() == 12; }));
    };
    QByteArray project;
    console->sendPartVoiceSelect(part, 63, firstUserBank, 30, true, false);
    // Saved with program 30 on the part, to be loaded further below while another voice is on
    // trial.
    ASSERT_TRUE(console->saveDocumentData(project));
    const QString ofProject = name();

    tryAnother();
    // Another multi brings its own voice to the part. Cancel must not put the edited one of the
    // old multi in its place.
    cable.instrument().operate(CMA::Messages::MultiNumber, {7});
    EXPECT_TRUE(QTest::qWaitFor([&] { return program() != 12 && console->isReady(); }, 20000));
    const QString ofMulti = name();
    close("closeCancel");
    main->selectMultiPart(part);
    EXPECT_EQ(name(), ofMulti);

    // The player stores the one that is tried.
    tryAnother();
    bool isStored = false;
    QObject once;
    // The connection ends with the object named as its context, so the flag isn't touched after
    // this test.
    QObject::connect(console->face(), &ZentraQObject::voiceStored, &once, [&] { isStored = true; });
    cable.instrument().operate(CMA::Messages::VoiceStored, {part, firstUserBank, 20});
    EXPECT_TRUE(QTest::qWaitFor([&] { return isStored && console->isReady(); }, 20000));
    close("closeCancel");
    // Storing the voice on trial doesn't make it the chosen one: Cancel still goes back to the
    // edited one.
    EXPECT_EQ(name(), "My Edit");

    tryAnother();
    ASSERT_TRUE(console->loadDocumentData(project));
    // Loading leaves the library open, but what Cancel would bring back belongs to the time before
    // the project.
    EXPECT_TRUE(main->isLibraryOpen());
    close("closeCancel");
    main->selectMultiPart(part);
    EXPECT_EQ(name(), ofProject);

    for (const int mode : {multiMode, voiceMode}) {
        SCOPED_TRACE(mode);
        enter(mode);
        tryAnother();
        console->setOnlineSyncSuppressed(false);
        console->MAPI_MPNotify({hostMessagesLost}); // the instrument's next answer offers a synchronisation
        // The library closes by itself here, and has to give the edited voice back first, so that
        // the synchronisation deals with that one.
        EXPECT_TRUE(QTest::qWaitFor([&] { return !main->isLibraryOpen(); }, 20000));
        EXPECT_EQ(name(), "My Edit");
        EXPECT_EQ(program(), 4);
        EXPECT_EQ(console->get(kEditFlag::kVoice.at(editedPart())), 1);
        EXPECT_TRUE(console->usersWork().isWithin(CSyncManager::Current))
            << "it is offered to the instrument";

        // There and back, in the editor.
        enter(mode);
        tryAnother();
        // The sum of both modes less the present one is the other, so this goes to the other mode
        // and back again.
        for (const int next : {voiceMode + multiMode - mode, mode}) {
            console->set(kEditorState::kMode, next);
            EXPECT_TRUE(QTest::qWaitFor([&] { return main->voiceMode() == (next == voiceMode); }));
        }
        // The change of mode may have left another part selected, while name() reads the edited
        // one.
        if (mode == multiMode) main->selectMultiPart(part);
        EXPECT_EQ(name(), "My Edit");
    }
}

// As the library has nothing to bring back.
TEST_F(Libraries, AChosenVoiceStaysWhenTheLibraryClosesByItself) {
    console->sendPartVoiceSelect(part, 63, firstUserBank, 4, true, false);
    // The first round has an untouched voice, the second an initialised one that counts as edited
    // and would be lost.
    for (const bool isInitialised : {false, true}) {
        if (isInitialised) {
            EXPECT_EQ(console->initializePartVoice(part, false, false, false, 1), S_OK);
        }
        EXPECT_EQ(console->get(kEditFlag::kVoice.at(part)), isInitialised);
        EXPECT_TRUE(QTest::qWaitFor([&] { return console->isReady(); }, 20000));
        openVoices();
        click(itemOf(firstUserBank, 12));
        EXPECT_TRUE(QTest::qWaitFor([&] { return program() == 12; }));
        // Closes the library without the user's answer, in place of the button.
        main->cancelLibrary();
        // An untouched voice can be chosen again, so the new one stays; an edited one has to come
        // back.
        EXPECT_EQ(program(), isInitialised ? 4 : 12);
        console->sendPartVoiceSelect(part, 63, firstUserBank, 4, true, false);
    }
}

// A knob that a voice has set goes back, too, and leaves alone what it controls.
TEST_F(Libraries, CancelTurnsNoKnob) {
    constexpr int volumeControl = 7;
    const ParameterAddress volume = kMultiPartParam8::kVolume.at(part);
    const ParameterAddress knob = kMultiPartParam8::kAssignableKnob1Value.at(part);
    // Gives the pedal and the knob the same controller number, that of the volume. If the knob
    // were turned back as by hand, the volume would leave its 99.
    for (const auto& controller : {kSystemParam8::kFc1ControlNumber, kSystemParam8::kAssign1ControlNumber})
        console->set(controller, volumeControl);
    console->set(kMultiPartParam8::kVoiceToArpTypeSwitch.at(part), 1); // its parameters come with a voice
    console->set(knob, 21);
    console->set(volume, 99);
    openVoices();
    click(itemOf(firstUserBank, 7));
    // Waits until the tried voice has really changed the knob, as Cancel would otherwise have
    // nothing to restore.
    EXPECT_TRUE(QTest::qWaitFor([&] { return console->get(knob) != 21; }));
    close("closeCancel");
    EXPECT_EQ(console->get(knob), 21);
    EXPECT_EQ(console->get(volume), 99);
}

// Some arpeggios bring a voice of their own.
TEST_F(Libraries, AnArpeggioThatIsOnlyTriedTakesNothingAway) {
    // Lets an arpeggio exchange the voice of the part, so trying one puts the edited voice at
    // risk.
    console->set(kMultiPartParam8::kArpTypeToVoiceSwitch.at(part), 1);
    const ParameterAddress type = kArpeggioPartParam16::kAssignTypeSf1.at(part);
    const int before = console->get(type);
    const auto tryAnother = [&] {
        setName("My Edit");
        open("arpeggioLibrary", 0);
        QTest::keyClick(&list(), Qt::Key_Down);
        // Both have to change, the arpeggio and the voice that it brings.
        EXPECT_TRUE(QTest::qWaitFor([&] { return console->get(type) != before && name() != "My Edit"; }));
    };
    tryAnother();
    main->cancelLibrary(); // as a dialog does that opens
    EXPECT_EQ(name(), "My Edit");
    EXPECT_EQ(console->get(type), before);
    EXPECT_TRUE(QTest::qWaitFor([&] { return console->isReady(); }, 20000));

    tryAnother();
    cable.instrument().operate(CMA::Messages::MultiNumber, {7});
    EXPECT_TRUE(QTest::qWaitFor([&] { return !main->isLibraryOpen() && console->isReady(); }, 20000));
    // The new multi has closed the library, and its voice stays; the edited one belonged to the
    // multi before.
    EXPECT_NE(name(), "My Edit");
}

// While the instrument still answers to the ones that were tried.
TEST_F(Libraries, CancelBringsTheArpeggioBackAlsoOnASlowInstrument) {
    enter(voiceMode);
    const ParameterAddress type = kArpeggioPartParam16::kAssignTypeSf1;
    const int before = console->get(type);
    open("arpeggioLibrary", 0);
    // Back to the usual waiting times, so that the slow answers are still expected when Cancel
    // comes.
    shortenWaitingTimes(1);
    cable.instrument().disturb(SoftwareInstrument::Fault::Slow);
    for (int i = 0; i < 3; ++i) QTest::keyClick(&list(), Qt::Key_Down);
    // Clicked directly, as close() would wait for the answers that have to be outstanding here.
    button("closeCancel")->click();
    cable.instrument().disturb(SoftwareInstrument::Fault::None);
    // Lets the instrument give the rest of its answers and wakes the editor for them. None of them
    // may replace the arpeggio that Cancel brought back.
    cable.instrument().finish();
    console->wakeMidiReceiveThread();
    EXPECT_EQ(console->get(type), before);
}

TEST_F(Libraries, CancelLeavesAVoiceAsItIsThatCameWhileAWaveformWasTried) {
    enter(voiceMode);
    open("waveLibrary", 1);
    QTest::keyClick(&list(), Qt::Key_Down);
    const QString before = name();
    // The player chooses another voice, so the waveform that Cancel remembers belongs to one that
    // is gone.
    cable.instrument().operate(CMA::Messages::VoiceProgram, {5});
    EXPECT_TRUE(QTest::qWaitFor([&] { return name() != before; }));
    const QString chosen = name();
    close("closeCancel");
    EXPECT_EQ(name(), chosen);
}

TEST_F(Libraries, AnAcceptedWaveformIsOneStepBack) {
    const ParameterAddress wave = kVoiceElementParam16::kWaveNumber.at(part).of(1);
    const int before = console->get(wave);
    // Cancel comes first, as the value from the beginning has to be there again for the second
    // round.
    for (const char* end : {"closeCancel", "closeOK"}) {
        open("waveLibrary", 1);
        // Three waveforms are tried, but the undo at the end has to go back past all of them in
        // one step.
        for (int i = 0; i < 3; ++i) QTest::keyClick(&list(), Qt::Key_Down);
        const int chosen = console->get(wave);
        EXPECT_NE(chosen, before);
        close(end);
        EXPECT_EQ(console->get(wave), end == QByteArray("closeOK") ? chosen : before);
    }
    ASSERT_TRUE(main->canUndo());
    main->doUndo();
    EXPECT_EQ(console->get(wave), before);
}

TEST_F(Libraries, TheArrowKeysMoveInTheListThatIsShown) {
    const std::pair<const char*, int> libraries[] = {
        {"voiceLibrary", -1}, {"arpeggioLibrary", 0}, {"waveLibrary", 0}};
    // Without at least one star the view of the favourites would be empty, and the End key would
    // find nothing.
    console->setVoiceFavorite(firstUserBank, 3, true);
    for (const auto& [slot, item] : libraries) {
        SCOPED_TRACE(slot);
        open(slot, item);
        for (const char* pressed : {"buttonBank", "buttonCategory", "buttonFavorite", "buttonRefresh"}) {
            // Not each library has all four buttons.
            if (!button(pressed)->isVisible()) continue;
            SCOPED_TRACE(pressed);
            // Takes the keyboard away from the list, so that the click has to bring it back.
            library->findChild<QWidget*>("searchWord")->setFocus();
            QTest::mouseClick(button(pressed), Qt::LeftButton, {}, {10, 8});
            EXPECT_TRUE(QTest::qWaitFor([&] { return QApplication::focusWidget() == &list(); }, 20000));
            QTest::keyClick(&list(), Qt::Key_End);
            // The End key may land on a voice or on a folder; either shows that the list got it.
            EXPECT_TRUE(list().currentItem() >= 0 || list().currentEntry() >= 0);
        }
        close("closeCancel");
    }
    EXPECT_FALSE(main->voiceMode());
}

TEST_F(Libraries, FavouritesStayAmongThemselvesInTheOtherView) {
    openVoices();
    console->setVoiceFavorite(firstUserBank, 40, true);
    button("buttonRefresh")->click();
    // An item that the view leaves out can't become the current one, even with all folders open,
    // so the comparison tells whether it is there.
    const auto shown = [&](int program) {
        list().allOpen();
        list().selectItem(itemOf(firstUserBank, program));
        return list().currentItem() == itemOf(firstUserBank, program);
    };
    std::string seen;
    for (const bool on : {false, true}) {
        // The filter is set in the view by category, and looked at in the view by bank.
        button("buttonCategory")->setChecked(true);
        button("buttonFavorite")->setChecked(on);
        button("buttonBank")->setChecked(true);
        seen += shown(40) ? '1' : '0';
        seen += shown(41) ? '1' : '0';
    }
    // Two digits for each round, for 40 and 41. Without the filter both are there, hence 11; with
    // it just the one with a star, hence 10.
    EXPECT_EQ(seen, "1110");
}

TEST_F(Libraries, ReturnInASearchPlaysTheFirstHitAndThenKeepsIt) {
    openVoices();
    auto* field = library->findChild<CNameEditor*>("searchWord");
    field->setFocus();
    // Calls the base class directly and so goes past the setText() of CNameEditor.
    field->QLineEdit::setText("no such voice");
    QTest::keyClick(field, Qt::Key_Return);
    EXPECT_TRUE(main->isLibraryOpen());
    QString name;
    console->getVoiceName(firstUserBank + 1, 77, name);
    field->QLineEdit::setText(name.section(':', -1));
    // The first Return plays the hit and leaves the library open; the second, in the list, accepts
    // it and closes.
    QTest::keyClick(field, Qt::Key_Return);
    EXPECT_TRUE(QTest::qWaitFor([&] { return program() == 77; }));
    EXPECT_TRUE(main->isLibraryOpen());
    QTest::keyClick(&list(), Qt::Key_Return);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !main->isLibraryOpen(); }));
    EXPECT_EQ(program(), 77);
    openVoices();
    EXPECT_EQ(field->text(), "") << "the next search begins anew";
}

TEST_F(Libraries, MenusGreyWhatCantBeDone) {
    const auto greyAt = [&](const QPoint& place) {
        QStringList grey;
        // The menu runs its own event loop inside sendEvent(), so the reading has to be queued
        // before. It runs once the menu is up, and closing the menu lets sendEvent() return.
        QTimer::singleShot(0, [&] {
            auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
            if (!menu) return;
            for (const QAction* action : menu->actions())
                if (!action->isSeparator() && !action->isEnabled()) grey << action->text().remove('&');
            menu->close();
        });
        QContextMenuEvent event(QContextMenuEvent::Mouse, place, list().mapToGlobal(place));
        QApplication::sendEvent(&list(), &event);
        return grey.join(", ").toStdString();
    };
    // An empty clipboard is what makes Paste grey in the lists below.
    QApplication::clipboard()->clear();
    openVoices();
    list().selectItem(itemOf(firstUserBank, 3));
    // Bank is grey because it is the view that is shown already; in the other view it is Category.
    EXPECT_EQ(greyAt(list().itemRect(itemOf(firstUserBank, 3)).center()), "Bank, Paste");
    list().selectItem(itemOf(0, 3));
    EXPECT_EQ(greyAt(list().itemRect(itemOf(0, 3)).center()), "Bank, Paste, Rename") << "a preset";
    button("buttonCategory")->click();
    // With nothing selected, Copy and Rename have nothing to work on.
    list().release();
    EXPECT_EQ(greyAt({5, 5}), "Category, Copy, Paste, Rename");
    close("closeCancel");
    open("waveLibrary", 0);
    EXPECT_EQ(greyAt({5, 5}), "Category");
    close("closeCancel");
    open("multiLibrary");
    EXPECT_EQ(greyAt({5, 5}), "");
}

// Unless the musician has chosen another one in the editor.
TEST_F(Libraries, AfterwardsTheWindowGoesToThePartThatTheInstrumentHasChosen) {
    const auto chosenAtInstrument = [&](int other) {
        console->set(kPartSoloParam8::kCurrentSelectPart, other);
        // Time in which the window could follow by mistake; it has to stay at its part while the
        // library is open.
        QTest::qWait(50);
        EXPECT_EQ(main->currentPart(), part);
    };
    open("waveLibrary", 0);
    chosenAtInstrument(7);
    close("closeOK");
    EXPECT_TRUE(QTest::qWaitFor([&] { return main->currentPart() == 7; })) << "when it has slid out";

    main->selectMultiPart(part);
    open("waveLibrary", 0);
    chosenAtInstrument(8);
    // The musician's own choice closes the library and wins over part 8, which would otherwise
    // have its turn when the library has gone.
    main->selectMultiPart(9);
    EXPECT_FALSE(main->isLibraryOpen());
    // Long enough for the library to slide out, after which the postponed change would come.
    QTest::qWait(500);
    EXPECT_EQ(main->currentPart(), 9);
    EXPECT_EQ(console->get(kPartSoloParam8::kCurrentSelectPart), 9);
}

TEST_F(Libraries, AMultiThatIsChosenWithTheKeysPlays) {
    const auto multi = [&] { return console->get(kMultiParam8::kCurrentNumber); };
    const int before = multi();
    open("multiLibrary");
    for (int i = 0; i < 3; ++i) QTest::keyClick(&list(), Qt::Key_Down);
    QTest::keyClick(&list(), Qt::Key_Return);
    // Three steps down from the multi that plays lead to the number three higher, so the list has
    // to begin at the present one.
    EXPECT_TRUE(QTest::qWaitFor([&] { return multi() == before + 3; }, 20000));
}

// Also while they wait for the instrument. The environment can ask for more of it: LIBRARIES=100.
TEST_F(Libraries, OverwriteNothingWhateverMusicianAndInstrumentDoMeanwhile) {
    // Reads the content of four banks, 512 voices, so that a single byte that was overwritten
    // shows in the comparison at the end.
    const auto stored = [&] {
        QByteArrayList voices;
        for (int bank = firstUserBank; bank < firstUserBank + 4; ++bank)
            for (int program = 0; program < 128; ++program)
                console->getContentData(voices.emplaceBack(), bank, program);
        return voices;
    };
    const QByteArrayList before = stored();
    const NS_Utilities::Dialogs usual = NS_Utilities::dialogs();
    NS_Utilities::dialogs().message = [](auto&&...) { return QMessageBox::Ok; };
    BSTD::YDebug::setErrorMode(false);
    shortenWaitingTimes(20);

    // Seeded anew at each run, so each one tries another series.
    std::mt19937 random(std::random_device{}());
    const auto below = [&](int limit) { return static_cast<int>(random() % static_cast<unsigned>(limit)); };
    const auto press = [&](Qt::Key key) {
        // Keys go to whatever has the focus at the time, a dialog or the input of a name included;
        // without a focus they are dropped.
        if (QWidget* focus = QApplication::focusWidget()) QTest::keyClick(focus, key);
    };
    const std::function<void()> ofMusician[] = {
        [&] { main->voiceLibrary(); },
        [&] { main->multiLibrary(); },
        [&] { main->arpeggioLibrary(below(5)); },
        [&] { main->waveLibrary(below(8)); },
        [&] {
            // A click somewhere in the visible list, which may hit a folder, a voice or empty
            // space.
            if (CLibraryList* list = shownList())
                QTest::mouseClick(list, Qt::LeftButton, {}, {60, 30 + below(400)});
        },
        [&] {
            constexpr const char* names[] = {"closeOK", "closeCancel", "buttonBank", "buttonCategory"};
            const QByteArray name = names[below(std::size(names))];
            if (CLibraryList* list = shownList())
                if (auto* found = list->parentWidget()->findChild<QAbstractButton*>(name)) found->click();
        },
        [&] { main->selectMultiPart(below(16)); },
        [&] { console->set(kEditorState::kMode, below(2) * multiMode); },
    };
    const std::function<void()> ofOthers[] = {
        [&] {
            constexpr Qt::Key keys[] = {Qt::Key_Down,   Qt::Key_Down, Qt::Key_Right, Qt::Key_PageDown,
                                        Qt::Key_Return, Qt::Key_Up,   Qt::Key_Escape};
            press(keys[below(std::size(keys))]);
        },
        [&] { console->set(kPartSoloParam8::kCurrentSelectPart, below(16)); },
        [&] {
            cable.instrument().operate(CMA::Messages::Mode,
                                       {static_cast<std::uint8_t>(below(2) * multiMode)});
        },
        [&] { cable.instrument().disturb(static_cast<SoftwareInstrument::Fault>(below(3)), below(20)); },
        [&] {
            // The editor learns of the cable through the message that follows, so both belong
            // together.
            cable.setPlugged(below(2));
            object->notify({hostPortsChanged});
        },
    };
    QTimer timer;
    QObject::connect(&timer, &QTimer::timeout, [&] {
        // While the menu bar is locked the musician can't reach the window, so the others act
        // alone; otherwise it is one side or the other at random.
        if (console->isMenuBarLocked() || below(2)) // a dialog covers the window
            ofOthers[below(std::size(ofOthers))]();
        else
            ofMusician[below(std::size(ofMusician))]();
    });
    timer.start(10);
    // Two seconds without the variable, as a missing one counts as 0 and is raised to 1. A value
    // of 100 gives 200 seconds.
    QTest::qWait(2000 * std::max(qEnvironmentVariableIntValue("LIBRARIES"), 1));
    timer.stop();

    // Instrument, cable and waiting times are put in order again before the result is judged, so
    // the console can get ready at all.
    cable.instrument().disturb(SoftwareInstrument::Fault::None);
    cable.setPlugged(true);
    object->notify({hostPortsChanged});
    BSTD::YDebug::setErrorMode(true);
    shortenWaitingTimes(4);
    EXPECT_TRUE(QTest::qWaitFor(
        [&] {
            // Dialogs for synchronising can still turn up during the wait, and each would keep the
            // console locked, so they are dismissed at every poll.
            for (QWidget* each : QApplication::allWidgets())
                if (each->isVisible() && each->inherits("SyncDialog")) QTest::keyClick(each, Qt::Key_Escape);
            return console->isReady() && !console->isMenuBarLocked();
        },
        30000));
    NS_Utilities::dialogs() = usual;
    EXPECT_EQ(stored(), before);
    // The library may have been left open by the storm. Afterwards a voice still has to be chosen
    // and accepted as usual.
    main->cancelLibrary();
    enter(multiMode);
    openVoices();
    click(itemOf(firstUserBank, 12));
    EXPECT_TRUE(QTest::qWaitFor([&] { return program() == 12; }, 20000));
    close("closeOK");
}

} // namespace
