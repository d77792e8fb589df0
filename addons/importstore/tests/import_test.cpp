/*
 * Drives the import dialog end to end, against the editor's memory and a software instrument.
 * Usually a test writes the editor's own contents to a temporary document with save(), lets open()
 * load it into the dialog, and moves voices with import(). It then compares names in the editor
 * with the bytes at the instrument. The fixture swaps the shared file and message dialogs for
 * lambdas, so nothing waits for a user and a test can count or answer the questions. save() has to
 * come before open(), which clicks the file button at once.
 */
#include "console/waitingtime.h"
#include "genericeditor/tests/pluginhost.h"
#include "host/memapi/editorstate.h"
#include "host/memapi/iprefsquery.h"
#include "host/memapi/preferences.h"
#include "utilities/dialogs.h"
#include "utilities/tdocusaveload.h"
#include "widgets/clibrarylist.h"
#include "widgets/conoffbutton.h"
#include "widgets/cradiobutton.h"

#include <QFile>
#include <QStackedWidget>
#include <QTemporaryDir>
#include <QTest>

namespace {

// Item n at the start of the list of places is program n of this bank, so name(126) reads what
// went to place 126. The instrument keeps the bank under 0x0C 0x0A.
constexpr int bank = 8;

class PaintCounter : public QObject {
public:
    // The filter needs no removal: Qt drops it when either object is destroyed, so a counter can
    // live on the stack of a test.
    explicit PaintCounter(QWidget& widget) { widget.installEventFilter(this); }
    int paints = 0;

private:
    bool eventFilter(QObject*, QEvent* event) override {
        // Adds 1 for a paint event and 0 for another one. Returning false lets the widget handle
        // the event as usual.
        paints += event->type() == QEvent::Paint;
        return false;
    }
};

// The dialog, with a document of the user's voices in it.
class Importing : public PluginHost {
protected:
    void SetUp() override {
        PluginHost::SetUp();
        NS_Utilities::dialogs().openFileName = [this](auto&&...) { return folder.filePath("voices.K2E"); };
        // Keeps the text of the last message and answers Yes, so a question doesn't stop an import
        // unless the test puts in its own answer.
        NS_Utilities::dialogs().message = [this](auto&&, auto&&, auto&&, const QString& text, auto&&...) {
            message = text;
            return QMessageBox::Yes;
        };
    }
    void TearDown() override {
        // dialogs() hands out shared state, and the lambdas hold this fixture's pointer. Left in
        // place, they would be called after the fixture is gone.
        NS_Utilities::dialogs() = usual;
        shortenWaitingTimes(1);
        PluginHost::TearDown();
    }

    void save() {
        QFile file(folder.filePath("voices.K2E"));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        QDataStream stream(&file);
        auto* document = dynamic_cast<NS_Utilities::TDocuSaveLoad*>(console->MAPI_qself());
        // A failed ASSERT leaves only this helper, not the test that called it. On return the
        // QFile is closed, so open() finds the whole document on disk.
        ASSERT_GE(document->DSL_saveViaStream(stream, 0), 0);
    }
    void open() {
        dialog = openFeature("{3372118D-DF1E-44F0-94AF-C0DCE4C1CD2D}", 1);
        ASSERT_TRUE(dialog);
        button("btnFileOpen")->click();
        button("buttonBank")->setChecked(true);
        // The stack shows the bank view only after buttonBank is checked, so the list has to be
        // fetched after that. The list of places is the last one found in the dialog, and the
        // check below makes sure that the two differ.
        voices = static_cast<CLibraryList*>(dialog->findChild<QStackedWidget*>()->currentWidget());
        places = dialog->findChildren<CLibraryList*>().last();
        ASSERT_NE(voices, places);
    }
    QAbstractButton* button(const char* name) { return dialog->findChild<QAbstractButton*>(name); }
    void import(const QList<int>& items, int place) {
        voices->selectItems(items);
        places->selectItem(place);
        emit places->selectChanged();
        // The button stays hidden until a place is chosen, which the first test checks before it
        // imports anything.
        ASSERT_TRUE(button("btnImport")->isVisible());
        button("btnImport")->click();
    }
    QString name(int program) {
        QString found;
        EXPECT_EQ(console->getVoiceName(bank, program, found), S_OK);
        return found;
    }

    // Copied when the fixture is constructed, before SetUp() replaces the functions.
    const NS_Utilities::Dialogs usual = NS_Utilities::dialogs();
    QTemporaryDir folder;
    QString message;
    QPointer<QWidget> dialog;
    CLibraryList* voices = nullptr;
    CLibraryList* places = nullptr;
};

TEST_F(Importing, VoicesOfADocumentGoToTheUsersBanksAndToTheInstrument) {
    save();
    // Three voices go to place 126, but the bank ends at 127: from 5, voice 5 lands in 126, voice
    // 6 in 127, and voice 7 is dropped. The first round runs offline and asks nothing. The second
    // one is online and has to ask about the two voices that it replaces.
    for (const int from : {5, 25}) {
        message.clear();
        open();
        ASSERT_GT(voices->itemCount(), 300);
        EXPECT_FALSE(button("btnImport")->isVisible());
        // Read before the import, as source and target lie in the same bank.
        const QString first = name(from), second = name(from + 1);
        import({from, from + 1, from + 2}, 126);
        EXPECT_EQ(name(126), first);
        EXPECT_EQ(name(127), second) << "the run ends with the bank";
        EXPECT_EQ(message, from == 5 ? "" : "The Sonorak has 2 other voices there. Replace them?");
        dialog->close();
        if (console->get(kEditorState::kOnline) != OnlineState::Synchronised)
            goOnline();
        else
            EXPECT_NE(atInstrument({0x0C, 0x0A, 127}).find(second.section(':', -1).toStdString()),
                      std::string::npos);
    }
}

TEST_F(Importing, AsksOnceBeforeVoicesReplaceOthersThatTheEditorHasNotSeen) {
    save();
    goOnline();
    // Each answer gets its own pair of places, 30 and 31 for No, 20 and 21 for Yes. So the second
    // round also meets voices that the editor doesn't know.
    for (const int place : {20, 21, 30, 31}) storeUnseen(2, bank, static_cast<std::uint8_t>(place));
    open();
    for (const auto answer : {QMessageBox::No, QMessageBox::Yes}) {
        int questions = 0;
        NS_Utilities::dialogs().message = [&](auto&&...) {
            ++questions;
            return answer;
        };
        const std::uint8_t place = answer == QMessageBox::Yes ? 20 : 30;
        import({5, 6}, place);
        EXPECT_EQ(questions, 1);
        // The editor takes the voice with either answer. No only spares the one at the instrument.
        EXPECT_EQ(name(place), name(5));
        const std::string stored = name(5).section(':', -1).toStdString();
        EXPECT_EQ(atInstrument({0x0C, 0x0A, place}).find(stored) != std::string::npos,
                  answer == QMessageBox::Yes);
    }
    dialog->close();
}

// Once for both, as the instrument may have others there, too.
TEST_F(Importing, AWholeBankIsOnlyReplacedWhenTheUserSaysSo) {
    // Bank 8 fills places 0 to 127, so item 128 is program 0 of the next bank. selectFolder() gets
    // an item here to tell which folder is meant.
    constexpr int next = bank + 1, inNext = 128;
    save();
    goOnline();
    storeUnseen(2, next, 20);
    open();
    // Taken once, before both rounds: after No the next bank must still have its own names, after
    // Yes those of the first bank.
    const auto names = console->getVoiceNameList();
    for (const auto answer : {QMessageBox::No, QMessageBox::Yes}) {
        QStringList questions;
        NS_Utilities::dialogs().message = [&](auto&&, auto&&, auto&&, const QString& text, auto&&...) {
            questions << text;
            return answer;
        };
        voices->selectFolder(0);
        places->selectFolder(inNext);
        emit places->selectChanged();
        button("btnImport")->click();
        // Joining the questions checks their number and text together; a second one would show up
        // after a bar.
        EXPECT_EQ(questions.join('|').toStdString(), "Replace all voices of Normal User 2?");
        const bool isReplaced = answer == QMessageBox::Yes;
        EXPECT_TRUE(console->getVoiceNameList()[next] == names[isReplaced ? bank : next]);
        const std::string last = names[bank].last().section(':', -1).toStdString();
        EXPECT_EQ(atInstrument({0x0C, 0x0B, 127}).find(last) != std::string::npos, isReplaced);
        console->wakeMidiReceiveThread(); // that has come here, too
    }
    dialog->close();
}

TEST_F(Importing, BeginsWhereTheLastDocumentWasSaved) {
    NS_Utilities::dialogs().saveFileName = [this](auto&&...) { return folder.filePath("mine.K2E"); };
    QMenu* file = nullptr;
    object->userInterface().menu("&File", &file);
    ASSERT_TRUE(file);
    for (QAction* action : file->actions())
        if (action->text().startsWith("Save &As")) action->trigger();
    EXPECT_TRUE(QTest::qWaitFor([&] { return QFile::exists(folder.filePath("mine.K2E")); }));
    // The file can exist before the command has finished, so the preference gets a little more
    // time to follow.
    QTest::qWait(100);
    EXPECT_EQ(console->MAPI_prefs()->text(Preferences::workingDirectory).toStdString(),
              folder.path().toStdString() + '/');
}

// The file is read when it is opened, and not again.
TEST_F(Importing, ADamagedVoiceTakesThePlaceOfNone) {
    save();
    QFile file(folder.filePath("voices.K2E"));
    ASSERT_TRUE(file.open(QIODevice::ReadWrite));
    QByteArray document = file.readAll(), damaged, before, after;
    // The voice's raw bytes also appear in the document, which gives the position to damage.
    // Flipping one bit of the first byte is enough.
    console->getContentData(damaged, bank, 5);
    const qsizetype at = document.indexOf(damaged);
    ASSERT_GT(at, 0);
    // readAll() has left the position at the end of the file.
    file.seek(at);
    file.putChar(static_cast<char>(document[at] ^ 0x40));
    file.close();
    open();
    file.remove();
    console->getContentData(before, bank, 7);
    import({5}, 7);
    console->getContentData(after, bank, 7);
    EXPECT_EQ(after, before);
    EXPECT_TRUE(message.contains("can't be imported")) << message.toStdString();
    import({6}, 7);
    EXPECT_EQ(name(7), name(6));
    dialog->close();
}

TEST_F(Importing, VoicesAppearInTheirPlacesAtOnce) {
    save();
    open();
    import({5}, 7);
    QTest::qWait(100); // the places were chosen, too
    // import() has clicked the button once already. Counting starts after the wait, so that the
    // paints of that first import don't hide a missing one after the second click.
    const PaintCounter counter(*places);
    button("btnImport")->click();
    EXPECT_TRUE(QTest::qWaitFor([&] { return counter.paints > 0; }, 1000));
    EXPECT_EQ(places->item(7).name, places->item(5).name);
    dialog->close();
}

TEST_F(Importing, TheKeysGoToTheViewThatIsShown) {
    save();
    open();
    // open() leaves the bank view on, so beginning with the category makes both clicks really
    // change the view.
    for (const char* view : {"buttonCategory", "buttonBank"}) {
        QTest::mouseClick(button(view), Qt::LeftButton, {}, {10, 7});
        auto* list = qobject_cast<CLibraryList*>(QApplication::focusWidget());
        ASSERT_TRUE(list && list->isVisible()) << view;
        EXPECT_EQ(list == voices, view == QByteArray("buttonBank"));
        list->allOpen();
        for (int i = 0; i < 2; ++i) QTest::keyClick(list, Qt::Key_Down);
        EXPECT_GE(list->currentItem(), 0);
    }
    dialog->close();
}

TEST_F(Importing, AVoiceOfAMultiIsImportedLikeOthers) {
    // In multi mode the last place of the list is program 15 of bank 16, which the instrument
    // keeps under 0x0C 0x31 0x0F.
    constexpr int mixingVoices = 16, multiMode = EditorMode::Multi;
    console->set(kEditorState::kMode, multiMode);
    save();
    goOnline();
    open();
    import({5}, places->itemCount() - 1);
    QString stored;
    EXPECT_EQ(console->getVoiceName(mixingVoices, 15, stored), S_OK);
    EXPECT_EQ(stored, name(5));
    EXPECT_NE(atInstrument({0x0C, 0x31, 15}).find(stored.section(':', -1).toStdString()), std::string::npos);
    dialog->close();
}

TEST_F(Importing, TellsWhenTheInstrumentHasTakenNothing) {
    save();
    shortenWaitingTimes(4);
    goOnline();
    open();
    // Silent only from here on, as going online and opening the dialog need answers.
    cable.instrument().disturb(SoftwareInstrument::Fault::Silent);
    import({5}, 126);
    EXPECT_TRUE(message.contains("the instrument")) << message.toStdString();
    EXPECT_EQ(name(126), name(5)) << "the editor has it";
    ASSERT_TRUE(dialog);
    dialog->close();
}

TEST_F(Importing, NamesAFileThatCantBeRead) {
    // Without save(), the path that the file dialog returns leads to no file.
    open();
    EXPECT_TRUE(message.contains("voices.K2E")) << message.toStdString();
    EXPECT_EQ(voices->itemCount(), 0);
    dialog->close();
}

} // namespace
