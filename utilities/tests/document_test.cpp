/*
 * Runs the file commands of TDocuSaveLoad on real files in a temporary folder, with a small
 * document as the content and the dialogs replaced by functions that take their answers from
 * queues. A test fills the queues, calls a command and compares the result, the document's state,
 * the bytes on disk and what the dialogs were given. The replacements sit in the shared object
 * that dialogs() returns, so the fixture puts the original back after a test. Failing and killed
 * saves come from a file size limit, user ids and folder rights, which ties these tests to a POSIX
 * system.
 */
#include "utilities/dialogs.h"
#include "utilities/inlineeditors.h"
#include "utilities/tdocusaveload.h"

#include <QDir>
#include <QDirIterator>
#include <QTemporaryDir>
#include <QTest>

#include <gmock/gmock.h>

#include <csignal>
#include <deque>

#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

namespace {

using namespace testing;
using NS_Utilities::dialogs;

// A document of one text, saved as it is, with a second kind of file.
class TextDocument : public NS_Utilities::TDocuSaveLoad {
public:
    TextDocument() {
        // The order of these calls fixes the kinds: .abc becomes kind 0, the document's own, and
        // .old becomes kind 1.
        DSL_registerExtension(".abc", "Texts");
        DSL_registerExtension(".old", "Older texts");
    }

    QString DSL_moduleName() override { return "Texts"; }
    void DSL_newSession() override {
        // S_OK alone goes on, so after a cancel or a failed save the content stays. The erase has
        // to come after the question, which still needs the document's name.
        if (DSL_discardCurrentDocument(nullptr, 0) != S_OK) return;
        text.clear();
        DSL_eraseCurrentDocument(0);
    }
    HRESULT DSL_saveViaStream(QDataStream& stream, int kind) override {
        savedKind = kind;
        // The bytes go straight to the device, without the length that QDataStream puts before a
        // QByteArray, so a file equals its text. They are written before saveResult is answered: a
        // failure set by a test comes after the content has gone out.
        const HRESULT written = stream.device()->write(text) == text.size() ? S_OK : E_FAIL;
        return saveResult != S_OK ? saveResult : written;
    }
    HRESULT DSL_loadViaStream(QDataStream& stream, int kind) override {
        loadedKind = kind;
        // The text is replaced before the result is known. A file that starts with "bad" therefore
        // fails with the old content already gone, so the answer can't be S_FALSE.
        text = stream.device()->readAll();
        return text.startsWith("bad") ? E_FAIL : S_OK;
    }
    HRESULT DSL_loadTest(QDataStream& stream, int) override {
        // Reads to the end, so DSL_loadViaStream() gets the content only if the file is put back
        // to its start or opened again in between. An empty file passes.
        const QByteArray file = stream.device()->readAll();
        return file.startsWith("foreign") || file.startsWith('\0') ? E_FAIL : S_OK;
    }
    void DSL_eraseCurrentDocument(int) override {
        m_dirty = m_saved = false;
        m_name.clear();
    }
    void DSL_updateDocumentStatus(QString& path) override {
        m_name = path;
        m_saved = true;
        m_dirty = false;
    }
    const char* DSL_hostAppName() override { return "Test"; }

    // Has to come after DSL_updateDocumentStatus() in a test, since that clears the dirty mark
    // again.
    void edit(const QByteArray& changed) {
        text = changed;
        DSL_setDocumentDirty(true);
    }
    QString name() { return DSL_documentName(); }

    QByteArray text;
    HRESULT saveResult = S_OK;
    // -1 is no kind, so a save or load that never reached the content can't pass for kind 0.
    int savedKind = -1;
    int loadedKind = -1;
};

// Answers the dialogs from a list and keeps what they said.
class Document : public Test {
protected:
    void SetUp() override {
        dialogs().message = [this](QWidget*, QMessageBox::Icon, const QString& title, const QString& text,
                                   QMessageBox::StandardButtons buttons, QMessageBox::StandardButton) {
            shown << title + ": " + text;
            // A box with nothing but Ok is a notice and uses up no answer; a question takes the
            // next one.
            return buttons == QMessageBox::Ok ? QMessageBox::Ok : next(buttonAnswers);
        };
        // An empty path stands for a cancelled dialog. filterAnswer is handed back at each call
        // and stays in force until a test changes it.
        const auto file = [this](QWidget*, const QString&, const QString& start, const QString& filter,
                                 QString* selected) {
            starts << start;
            filters << filter;
            *selected = filterAnswer;
            return next(fileAnswers);
        };
        dialogs().saveFileName = dialogs().openFileName = file;
        document.DSL_setWorkingDirectry(path(""));
    }
    void TearDown() override {
        // The replacements capture this fixture and must not outlive it. An answer that is left
        // over means that an expected dialog never came.
        dialogs() = original;
        EXPECT_TRUE(fileAnswers.empty() && buttonAnswers.empty()) << "a dialog was not opened";
    }

    template <typename T>
    static T next(std::deque<T>& answers) {
        if (answers.empty()) {
            ADD_FAILURE() << "an unexpected dialog";
            return {};
        }
        T answer = answers.front();
        answers.pop_front();
        return answer;
    }

    QString path(const QString& name) const { return folder.path() + "/" + name; }
    void put(const QString& name, const QByteArray& content) {
        QFile file(path(name));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(content);
    }
    QByteArray content(const QString& name) {
        QFile file(path(name));
        return file.open(QIODevice::ReadOnly) ? file.readAll() : "(none)";
    }
    // Only the first bytes fit, and that shows when the file is closed.
    HRESULT saveOnFullDisk(void (*whenFull)(int) = SIG_IGN) {
        rlimit unlimited;
        getrlimit(RLIMIT_FSIZE, &unlimited);
        const auto handler = std::signal(SIGXFSZ, whenFull);
        // The soft limit of 20 bytes holds for the whole process, so it is set just around the
        // save. The hard limit stays, because an unprivileged process could not raise it again.
        // With SIGXFSZ ignored, a write beyond the limit is an ordinary error; with SIG_DFL it
        // ends the process.
        const rlimit full{20, unlimited.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
        const HRESULT result = document.DSL_save(nullptr, 0);
        setrlimit(RLIMIT_FSIZE, &unlimited);
        std::signal(SIGXFSZ, handler);
        return result;
    }
    // Hidden files are listed too, so that temporary files with a leading dot show up.
    QStringList files() const { return QDir(folder.path()).entryList(QDir::Files | QDir::Hidden); }

    NS_Utilities::Dialogs original = dialogs();
    QTemporaryDir folder;
    TextDocument document;
    std::deque<QString> fileAnswers;
    std::deque<QMessageBox::StandardButton> buttonAnswers;
    QString filterAnswer;
    QStringList shown, starts, filters;
};

TEST_F(Document, AnUntitledDocumentAsksForItsFileOnceAndThenSavesWithoutAsking) {
    document.edit("one");
    // The dots in the folder and in the name are no registered extension, so .abc is added to the
    // whole name: first.txt becomes first.txt.abc.
    fileAnswers = {path("my.songs/first.txt")};
    ASSERT_TRUE(QDir(folder.path()).mkdir("my.songs"));
    EXPECT_EQ(document.DSL_save(nullptr, 0), S_OK);
    EXPECT_EQ(starts, QStringList(path("Untitled 1")));
    EXPECT_EQ(filters, QStringList("Texts (*.abc)"));
    EXPECT_EQ(content("my.songs/first.txt.abc"), "one");
    EXPECT_EQ(document.DSL_getWorkingDirectry(), path("my.songs/"));
    EXPECT_FALSE(document.DSL_documentDirty());

    // No answer is queued for this save, so a second file dialog would fail the test.
    document.edit("two");
    EXPECT_EQ(document.DSL_save(nullptr, 0), S_OK);
    EXPECT_EQ(content("my.songs/first.txt.abc"), "two");
}

TEST_F(Document, TheExtensionBelongsToTheKindThatTheFilterNames) {
    // The filter decides the kind, and an empty one means kind 0. Another kind's extension is
    // exchanged, b.old to b.abc, while a fitting one is kept whatever its case, as in c.ABC. The
    // ".1" of "Song 1.1" is not registered and stays; if it were cut, both songs would become
    // "Song 1.abc" and the second would ask about overwriting. The last case relies on the one
    // before it, whose name the document keeps.
    const struct {
        const char* chosen;
        const char* filter;
        const char* written;
        int kind;
    } cases[] = {
        {"a", "", "a.abc", 0},
        {"b.old", "Texts (*.abc)", "b.abc", 0},
        {"Song 1.1", "Texts (*.abc)", "Song 1.1.abc", 0},
        {"Song 1.2", "Texts (*.abc)", "Song 1.2.abc", 0},
        {"c.ABC", "Texts (*.abc)", "c.ABC", 0},
        {"d.abc", "Older texts (*.OLD)", "d.old", 1},
    };
    document.edit("text");
    for (const auto& [chosen, filter, written, kind] : cases) {
        fileAnswers = {path(chosen)};
        filterAnswer = filter;
        EXPECT_EQ(document.DSL_saveAs(nullptr, 0), S_OK);
        EXPECT_EQ(content(written), "text") << written;
        EXPECT_EQ(document.savedKind, kind);
        EXPECT_TRUE(document.DSL_documentSaved());
        EXPECT_EQ(document.name(),
                  path(kind == 0 ? written : "c.ABC")); // another kind is not the document's own
    }
}

TEST_F(Document, AnExistingFileIsOverwrittenOnlyWhenTheUserSaysSo) {
    put("taken.abc", "old");
    document.edit("new");
    // Each No brings the file dialog back with the same proposal, and the empty path ends the
    // third round. The question is about taken.abc, so the extension is added before the check for
    // an existing file.
    fileAnswers = {path("taken"), path("taken"), ""};
    buttonAnswers = {QMessageBox::No, QMessageBox::No};
    EXPECT_EQ(document.DSL_save(nullptr, 0), E_ABORT);
    EXPECT_EQ(content("taken.abc"), "old");
    EXPECT_EQ(starts, QStringList(3, path("Untitled 1")));
    EXPECT_THAT(shown.value(0).toStdString(), HasSubstr("A file called " + path("taken.abc").toStdString()));

    fileAnswers = {path("taken")};
    buttonAnswers = {QMessageBox::Yes};
    EXPECT_EQ(document.DSL_save(nullptr, 0), S_OK);
    EXPECT_EQ(content("taken.abc"), "new");

    ASSERT_TRUE(QDir(folder.path()).mkdir("folder.abc")); // can't be replaced, whoever runs this
    fileAnswers = {path("folder")};
    buttonAnswers = {QMessageBox::Yes};
    EXPECT_EQ(document.DSL_saveAs(nullptr, 0), E_FAIL);
    EXPECT_EQ(shown.last(), "Texts: Document \"" + path("folder.abc") + "\" not saved.");
}

// In bytes, and with what the name has while the file is written.
TEST_F(Document, ANameMayBeAsLongAsTheSystemTakesIt) {
    const QString letter = QStringLiteral("\u66F2"), longest = letter.repeated(81); // 3 bytes each
    document.edit("long");
    // 81 letters make 243 bytes, and 247 with ".abc". The "x" makes it 248, which is refused
    // although common file systems take 255, because the name used during the write is longer. The
    // refusal brings the file dialog back for the second answer.
    fileAnswers = {path(longest + "x"), path(longest)};
    EXPECT_EQ(document.DSL_save(nullptr, 0), S_OK);
    EXPECT_EQ(content(longest + ".abc"), "long");
    EXPECT_EQ(shown, QStringList("Texts: The name is too long for a file."));
}

TEST_F(Document, AFailedSaveSaysSoAndLeavesTheOldFile) {
    put("song.abc", "old");
    QString file = path("song.abc");
    const QString failed = "Texts: '" + file + "' save operation failed.\n";

    // Ties the document to the file, so that DSL_save() writes without a file dialog.
    document.DSL_updateDocumentStatus(file);
    document.edit("half");
    document.saveResult = E_INVALIDARG;
    EXPECT_EQ(document.DSL_save(nullptr, 0), E_INVALIDARG);
    EXPECT_EQ(shown.last(), failed);
    EXPECT_TRUE(document.DSL_documentDirty());
    EXPECT_FALSE(document.DSL_documentSaved());

    document.saveResult = S_OK;
    // The failed save has untied the document, so it is tied again; otherwise this save would ask
    // for a file.
    document.DSL_updateDocumentStatus(file);
    document.edit(QByteArray(5000, 'n'));
    EXPECT_EQ(saveOnFullDisk(), E_FAIL);
    EXPECT_EQ(shown.last(), failed);
    EXPECT_TRUE(document.DSL_documentDirty());

    EXPECT_EQ(content("song.abc"), "old");
    // The list includes hidden files, so it also shows that no temporary file is left behind.
    EXPECT_EQ(files(), QStringList("song.abc"));

    QString nowhere = path("missing/song.abc");
    // This clears the dirty mark, and the save still tries to write: DSL_save() does not skip an
    // unchanged document.
    document.DSL_updateDocumentStatus(nowhere);
    EXPECT_EQ(document.DSL_save(nullptr, 0), E_FAIL);
    EXPECT_THAT(shown.last().toStdString(),
                HasSubstr("Could not open '" + nowhere.toStdString() + "' for writing"));
}

TEST_F(Document, AFileInAFolderThatTakesNoNewOneIsWrittenOver) {
    put("song.abc", "a longer old text");
    // The file may be written but the folder takes no new entry, so a temporary file beside it is
    // impossible and the save has to write over the old content.
    ASSERT_EQ(chmod(path("song.abc").toLocal8Bit(), 0666), 0);
    ASSERT_EQ(chmod(folder.path().toLocal8Bit(), 0555), 0);
    const uid_t user = geteuid();
    const uid_t other = user == 0 ? 65534 : user; // nothing is closed to root
    const QTemporaryDir copies;
    ASSERT_EQ(chmod(copies.path().toLocal8Bit(), 0777), 0);
    // On Linux, Qt derives the place for application data from this variable. The copy of the old
    // content is expected below this folder, which is open to all because the user id changes
    // next.
    qputenv("XDG_DATA_HOME", copies.path().toLocal8Bit());
    // Changes just the effective user, so that a test started as root can return to root at the
    // end.
    ASSERT_EQ(seteuid(other), 0);

    QString file = path("song.abc");
    document.DSL_updateDocumentStatus(file);
    document.edit("new");
    document.saveResult = E_FAIL;
    EXPECT_EQ(document.DSL_save(nullptr, 0), E_FAIL);
    EXPECT_EQ(content("song.abc"), "a longer old text");
    document.saveResult = S_OK;
    // Each length exceeds the limit of 20 bytes, while the old text has 17 and can still be
    // written back under it.
    for (const int length : {30, 5000, 50000}) {
        document.DSL_updateDocumentStatus(file);
        document.edit(QByteArray(length, 'n'));
        EXPECT_EQ(saveOnFullDisk(), E_FAIL);
        EXPECT_EQ(content("song.abc"), "a longer old text") << length;
    }

    const auto killWhileSaving = [&] {
        document.DSL_updateDocumentStatus(file);
        document.edit(QByteArray(5000, 'n'));
        // EXPECT_EXIT runs the save in a child process, so the signal ends the child and the test
        // goes on with its own document and limits. What stays on disk is the half-written file.
        EXPECT_EXIT(saveOnFullDisk(SIG_DFL), KilledBySignal(SIGXFSZ), "");
        EXPECT_TRUE(content("song.abc").endsWith("nnn"));
    };
    // Tying the document first clears the dirty mark, so the load asks nothing about changes. The
    // file is compared too: opening has to repair it on disk and not just give the document the
    // old text.
    const auto expectWhenOpened = [&](const QByteArray& text) {
        document.DSL_updateDocumentStatus(file);
        fileAnswers = {file};
        EXPECT_EQ(document.DSL_load(nullptr, 0), S_OK);
        EXPECT_EQ(document.text, text);
        EXPECT_EQ(content("song.abc"), text);
    };
    // The second save starts from a file that is already broken, and the copy must go on holding
    // the first text instead of the remains. After the third kill the file is replaced from
    // outside, so the next save has to copy "a backup" and drop the older copy.
    killWhileSaving();
    killWhileSaving();
    expectWhenOpened("a longer old text");
    killWhileSaving();
    put("song.abc", "a backup");
    killWhileSaving();
    expectWhenOpened("a backup");

    document.edit("new");
    EXPECT_EQ(document.DSL_save(nullptr, 0), S_OK);
    EXPECT_EQ(content("song.abc"), "new");
    // A save that succeeds leaves no copy, or a later load could bring back outdated content.
    EXPECT_FALSE(QDirIterator(copies.path(), QDir::Files, QDirIterator::Subdirectories).hasNext());

    ASSERT_EQ(seteuid(user), 0);
    // With its write permission back, the temporary folder can be emptied and removed.
    chmod(folder.path().toLocal8Bit(), 0755);
}

TEST_F(Document, ASaveKeepsTheFilesRightsAndRemovesWhatAKilledOneHasLeft) {
    // The two names with ".saving" are what a killed save leaves and have to go. The others merely
    // resemble them and belong to the user, so they stay.
    for (const char* name :
         {"song.abc", "song.abc.backup", ".song.abc", ".song.abc.saving", ".song.abc.saving.AbCdEf"})
        put(name, "old");
    const auto rights = QFile::ReadOwner | QFile::WriteOwner | QFile::ReadGroup;
    QFile::setPermissions(path("song.abc"), rights);
    ASSERT_TRUE(QFile::link(path("song.abc"), path("inner.abc")));
    ASSERT_TRUE(QFile::link(path("inner.abc"), path("link.abc")));
    // Saving goes through two links, link.abc to inner.abc to song.abc. Replacing the link itself
    // would leave song.abc with the old content.
    QString link = path("link.abc");
    document.DSL_updateDocumentStatus(link);
    document.edit("new");
    EXPECT_EQ(document.DSL_save(nullptr, 0), S_OK);
    EXPECT_EQ(content("song.abc"), "new");
    for (const QString& each : {link, path("inner.abc")}) EXPECT_TRUE(QFileInfo(each).isSymLink());
    // The mask leaves out the bits 0x0700, which tell the current user's rights and are reported
    // in addition to those that were set. What remains is 0x6040.
    EXPECT_EQ(QFile::permissions(path("song.abc")) & 0x7077, rights);
    EXPECT_EQ(files(), QStringList({".song.abc", "inner.abc", "link.abc", "song.abc", "song.abc.backup"}));
}

TEST_F(Document, ACancelledSaveLeavesADocumentTiedToItsFileOrToNone) {
    fileAnswers = {path("first"), ""};
    document.DSL_save(nullptr, 0);
    EXPECT_EQ(document.DSL_saveAs(nullptr, 0), E_ABORT);
    EXPECT_TRUE(document.DSL_documentSaved());
    EXPECT_EQ(document.name(), path("first.abc"));

    // The document was saved and not changed since, so the new session asks nothing.
    document.DSL_newSession();
    document.edit("untitled");
    fileAnswers = {""};
    EXPECT_EQ(document.DSL_save(nullptr, 0), E_ABORT);
    EXPECT_FALSE(document.DSL_documentSaved());
    // The first save used up "Untitled 1" for its proposal. Asking for the name twice shows that
    // the number moves on once for a document, not at each call.
    EXPECT_EQ(document.name(), "Untitled 2");
    EXPECT_EQ(document.name(), "Untitled 2");
}

TEST_F(Document, OpeningAsksAboutChangesFirst) {
    put("other.abc", "other");
    const struct {
        QMessageBox::StandardButton answer;
        std::deque<QString> files;
        HRESULT result;
        const char* text;
        bool dirty;
    } cases[] = {
        {QMessageBox::Cancel, {}, E_ABORT, "edited", true},
        {QMessageBox::No, {""}, E_ABORT, "edited", true},
        {QMessageBox::No, {path("other.abc")}, S_OK, "other", false},
        {QMessageBox::Yes, {""}, E_ABORT, "edited", true},                // in the save dialog
        {QMessageBox::Yes, {path("mine"), ""}, E_ABORT, "edited", false}, // in the open dialog
        {QMessageBox::Yes, {path("mine2"), path("other.abc")}, S_OK, "other", false},
    };
    for (const auto& [answer, files, result, text, dirty] : cases) {
        // Takes the name away, so each round has its own untitled number. With one message in a
        // round, that number equals shown.size(). The names mine and mine2 differ because an
        // existing file would bring one more question.
        document.DSL_eraseCurrentDocument(0);
        document.edit("edited");
        buttonAnswers = {answer};
        fileAnswers = files;
        EXPECT_EQ(document.DSL_load(nullptr, 0), result);
        EXPECT_EQ(document.text, text);
        EXPECT_EQ(document.DSL_documentDirty(), dirty);
        EXPECT_EQ(shown.last(), QString("Save Changes...: Save changes to Untitled %1?").arg(shown.size()));
    }
    EXPECT_EQ(content("mine2.abc"), "edited");
    EXPECT_EQ(filters.last(), "Texts (*.abc);;Older texts (*.old)");
}

TEST_F(Document, HasWhatIsStillBeingTyped) {
    // The field is declared after its parent and so destroyed before it, which keeps the window
    // from deleting an object on the stack.
    QWidget window, field(&window), another;
    NS_Utilities::CStrEdit editor(&field, nullptr);
    QObject::connect(&editor, &NS_Utilities::CStrEdit::stringProposed,
                     [this](const QString& typed) { document.edit(typed.toUtf8()); });
    const auto activate = [](QWidget& each) {
        each.show();
        each.activateWindow();
        ASSERT_TRUE(QTest::qWaitForWindowActive(&each));
    };
    QString file = path("song.abc");
    // The typed text reaches the document when the edit ends, so a command has to end it before it
    // looks at the dirty mark. In "stay" the question alone shows that this happened: the answer
    // is No, the file stays "old" and the document dirty.
    const struct {
        const char* typed;
        std::function<void()> command;
        std::deque<QMessageBox::StandardButton> answers;
        std::deque<QString> files;
        const char* saved;
    } cases[] = {
        {"save", [&] { document.DSL_save(nullptr, 0); }, {}, {}, "save"},
        {"as", [&] { document.DSL_saveAs(nullptr, 0); }, {QMessageBox::Yes}, {file}, "as"},
        {"new", [&] { document.DSL_newSession(); }, {QMessageBox::Yes}, {}, "new"},
        {"open", [&] { document.DSL_load(nullptr, 0); }, {QMessageBox::Yes}, {""}, "open"},
        {"stay", [&] { document.DSL_load(nullptr, 0); }, {QMessageBox::No}, {""}, "old"},
    };
    // The commands run once with the edited window active and once with another one.
    for (QWidget* active : {&window, &another}) {
        for (const auto& [typed, command, answers, files, saved] : cases) {
            SCOPED_TRACE(typed);
            put("song.abc", "old");
            document.DSL_updateDocumentStatus(file);
            activate(window);
            editor.doEdit("old", {});
            QTest::keyClicks(QApplication::focusWidget(), typed);
            activate(*active);
            buttonAnswers = answers;
            fileAnswers = files;
            command();
            EXPECT_EQ(content("song.abc"), saved);
            EXPECT_EQ(document.DSL_documentDirty(), saved == QByteArray("old"));
        }
    }
}

TEST_F(Document, AFileThatIsRefusedLeavesTheDocumentAlone) {
    document.edit("mine");
    put("foreign.abc", "foreign");
    const struct {
        const char* file;
        QString message;
    } cases[] = {
        {"foreign.abc", "Texts: Different Kinds of Data!"},
        {"none.abc",
         "Texts: Could not open '" + path("none.abc") + "' for reading:\nNo such file or directory."},
    };
    for (const auto& [file, message] : cases) {
        // No gives up the changes, yet they must survive when the chosen file can't be loaded.
        buttonAnswers = {QMessageBox::No};
        fileAnswers = {path(file)};
        EXPECT_EQ(document.DSL_load(nullptr, 0), E_FAIL);
        EXPECT_EQ(shown.last(), message);
        EXPECT_EQ(document.text, "mine");
        EXPECT_TRUE(document.DSL_documentDirty());
    }
}

TEST_F(Document, OnlyTheFirstKindBecomesTheDocumentsFile) {
    put("tune.old", "tune");
    put("bad.abc", "bad");
    // The extension .old wins over the filter here, so the file is loaded as kind 1.
    filterAnswer = "Texts (*.abc)"; // the name was typed
    fileAnswers = {path("tune.old")};
    EXPECT_EQ(document.DSL_load(nullptr, 0), S_OK);
    EXPECT_EQ(document.loadedKind, 1);
    EXPECT_FALSE(document.DSL_documentSaved());
    EXPECT_EQ(document.name(), "Untitled 1");

    filterAnswer.clear();
    // No button is queued: loading the other kind has left the document clean, so nothing is asked
    // before this load.
    fileAnswers = {path("bad.abc")};
    EXPECT_EQ(document.DSL_load(nullptr, 0), E_FAIL);
    EXPECT_TRUE(document.DSL_documentDirty());
    EXPECT_FALSE(document.DSL_documentSaved());
}

TEST_F(Document, OpenBeginsInTheFolderOfTheLastFile) {
    ASSERT_TRUE(QDir(folder.path()).mkdir("songs"));
    put("songs/song.abc", "song");
    fileAnswers = {path("songs/song.abc"), ""};
    EXPECT_EQ(document.DSL_load(nullptr, 0), S_OK);
    EXPECT_EQ(document.DSL_load(nullptr, 0), E_ABORT);
    EXPECT_EQ(starts, QStringList({path(""), path("songs/")}));
}

TEST_F(Document, TheWorkingDirectoryIsAnExistingFolderWithASlash) {
    EXPECT_EQ(document.DSL_getWorkingDirectry(), path(""));
    // An unusable path does not leave the former folder in force; the fallback takes its place.
    // Set again, the fallback comes back unchanged because it ends with "/".
    for (const QString& unusable : {QString(), QString("relative/file"), path("missing/file")}) {
        document.DSL_setWorkingDirectry(unusable);
        const QString fallback = document.DSL_getWorkingDirectry();
        EXPECT_TRUE(QDir(fallback).exists() && fallback.endsWith('/')) << fallback.toStdString();
        EXPECT_NE(fallback, path(""));
        document.DSL_setWorkingDirectry(fallback);
        EXPECT_EQ(document.DSL_getWorkingDirectry(), fallback);
    }
}

TEST_F(Document, AHeaderTellsItsKindAndWhetherItsVersionIsReadable) {
    // Empty parts don't count: without the one after Editor, the version is the second part and
    // Voice the fourth.
    const QString header = "Editor;;%1;x;Voice;more";
    EXPECT_TRUE(document.DSL_checkFileFormat(QString("Voice"), header.arg(1)));
    EXPECT_FALSE(document.DSL_checkFileFormat(QString("voice"), header.arg(1)));
    EXPECT_FALSE(document.DSL_checkFileFormat(QString("Voice"), "Editor;1;Voice"));
    // For a reader of 1.5, the file 1.6 is too new, while 0.9 and 2.0 differ in the whole number.
    for (const auto& [version, readable] :
         {std::pair{"1.3", true}, {"1.5", true}, {"1.6", false}, {"0.9", false}, {"2.0", false}})
        EXPECT_EQ(document.DSL_checkFileFormat(1.5f, header.arg(version)), readable) << version;
    // As a double, 1.3f is about 1.29999995 and less than 1.3, so the comparison must not find the
    // reader's own version too new. The 1.5 above is exact and would not show this.
    EXPECT_TRUE(document.DSL_checkFileFormat(1.3f, header.arg("1.3")));
}

} // namespace
