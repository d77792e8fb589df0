// What the user makes is in the document's file, and no other file takes it away.

#include "appcs/stationserver.h"
#include "appcs/tests/olderfiles.h"
#include "cma/assistant/assistant.h"
#include "cma/client/modelinterface.h"
#include "cma/models/additionalparametermodel.h"
#include "cma/models/multiparametermodel.h"
#include "cma/tables/elements.h"
#include "console/tests/console.h"
#include "console/tests/testhost.h"
#include "console/zentraassistant.h"
#include "console/zentraqobject.h"
#include "contsrv/work.h"
#include "host/memapi/editorstate.h"
#include "utilities/dialogs.h"

#include <gtest/gtest.h>

#include <QBuffer>
#include <QTemporaryDir>
#include <QTest>

#include <functional>

namespace {

using NS_Utilities::dialogs;

// The first two belong to part 7. of() moves the block instead of the index, so the last one is
// key C of the eighth micro tuning.
constexpr ParameterAddress volume = kMultiPartParam8::kVolume.at(7);
constexpr ParameterAddress cutoff = kVoiceElementParam8::kFilterCutoffFrequency.at(7);
constexpr ParameterAddress tuning = kSystemMicroTuningParam8::kKeyC.of(7);

// Stands in for the user: the dialogs are replaced by functions that answer from the members below
// and note what they were asked. save() and open() only set the file name that the dialog then
// gives back, so the console goes its whole way through them.
class Documents : public testing::Test {
protected:
    void SetUp() override {
        dialogs().message = [this](QWidget*, QMessageBox::Icon, const QString&, const QString& text,
                                   QMessageBox::StandardButtons buttons, QMessageBox::StandardButton) {
            said << text;
            return buttons & QMessageBox::No ? QMessageBox::No : QMessageBox::Ok;
        };
        // The filter is made of the last four characters: "made.K2E" gives "(*.K2E)".
        dialogs().saveFileName = dialogs().openFileName = [this](QWidget*, const QString&, const QString&,
                                                                 const QString&, QString* filter) {
            *filter = "(*" + chosen.right(4) + ")";
            return chosen;
        };
        dialogs().item = [this](QWidget*, const QString&, const QStringList& items) {
            offered = items;
            // An index outside the list, such as -1, gives a null string, as if the user had
            // cancelled.
            return items.value(chosenItem);
        };
    }
    // The functions are global and hold this test, so they mustn't outlive it.
    void TearDown() override { dialogs() = original; }

    QString path(const QString& name) const { return folder.path() + "/" + name; }
    HRESULT save(Console& console, const QString& name) {
        chosen = path(name);
        return console->face()->DSL_saveAs(nullptr, 0);
    }
    HRESULT open(Console& console, const QString& name) {
        chosen = path(name);
        return console->face()->DSL_load(nullptr, 0);
    }
    QByteArray read(const QString& name) {
        QFile file(path(name));
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }
    void write(const QString& name, const QByteArray& bytes) {
        QFile file(path(name));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(bytes);
    }
    // All stored programs, as the instrument saves them.
    void writeAllData(Console& console, const QString& name) {
        using namespace ContSrv;
        auto& server = *console->assistant()->server();
        Data buffer;
        std::uint32_t result;
        ProjectFile file(&buffer, OpenMode_Write, &server, 1, result);
        for (const auto type : {ContType_Voice, ContType_Multi}) {
            std::vector<_ContentInfo> contents;
            server.getContentInfoList(type, contents);
            file.saveContentData(type, contents);
        }
        ASSERT_EQ(file.writeVSFCubeFile(), ContRes_Success);
        write(name, QByteArray(reinterpret_cast<const char*>(buffer.getData()), buffer.getSize()));
    }
    static void storeMulti(Console& console, int number) {
        CMA::ModelInterface client(console->assistant()->manager(), nullptr);
        client.storeMix(static_cast<std::uint8_t>(number), true);
    }

    // Copied while the test is constructed, before SetUp() replaces the functions.
    const NS_Utilities::Dialogs original = dialogs();
    const QTemporaryDir folder;
    QString chosen;
    int chosenItem = 0;
    QStringList said, offered;
};

// What the user has made in both modes.
struct Work {
    int volume, cutoff, tuning, pan, ofVoice;
    bool isFavorite;
    QByteArray voice, mixingVoice;
    QString voiceName;
    bool operator==(const Work&) const = default;
};
// An address gives the value of the mode that the console is in, so this goes through both modes
// and then back to the first. The comparison of two results therefore also covers the program that
// isn't shown.
Work workIn(Console& console) {
    // Zeroed, so that a getter that fills nothing in can't make two equal consoles differ.
    Work work{};
    const bool wasVoiceMode = console->isVoiceMode();
    console->set(kEditorState::kMode, EditorMode::Multi);
    work.volume = console->get(volume);
    work.cutoff = console->get(cutoff);
    work.tuning = console->get(tuning);
    console->isVoiceFavorite(0, 5, work.isFavorite);
    console->getContentData(work.voice, 9, 40);
    console->getContentData(work.mixingVoice, 16, 3);
    console->getVoiceName(9, 40, work.voiceName);
    console->set(kEditorState::kMode, EditorMode::Voice);
    work.pan = console->get(kMultiPartParam8::kPan);
    work.ofVoice = console->get(kVoiceCommonParam8::kVolume);
    console->set(kEditorState::kMode, wasVoiceMode ? 0 : 5);
    return work;
}

TEST_F(Documents, BringBackWhatWasMadeInBothModes) {
    Console console;
    const Work initial = workIn(console);
    console->clearStoredModeData();
    console->set(cutoff, 77);
    console->selectPartVoice(7, 9, 40);
    console->selectPartVoice(7, 16, 3);
    console->set(volume, 11);
    // The cutoff changes once more after the voice has gone to both places, so the document has to
    // bring 78 as an edit besides the stored voices.
    console->set(cutoff, 78);
    console->set(tuning, 3);
    console->setVoiceFavorite(0, 5, true);
    console->set(kEditorState::kMode, EditorMode::Voice);
    console->set(kMultiPartParam8::kPan, 33);
    console->set(kVoiceCommonParam8::kVolume, 12);
    const Work made = workIn(console);
    EXPECT_TRUE(console->face()->DSL_documentDirty());
    ASSERT_EQ(save(console, "made.K2E"), S_OK);
    EXPECT_FALSE(console->face()->DSL_documentDirty());
    EXPECT_EQ(console->get(kEditFlag::kVoice), 0);

    console->face()->DSL_newSession();
    EXPECT_TRUE(console->isVoiceMode());
    const Work fresh = workIn(console);
    EXPECT_EQ(fresh, initial);
    // The other mode, so that only the document can bring back the voice mode.
    console->set(kEditorState::kMode, EditorMode::Multi);
    EXPECT_EQ(open(console, "made.K2E"), S_OK);
    EXPECT_TRUE(console->isVoiceMode());
    EXPECT_EQ(console->get(kEditorState::kMode), 0);
    EXPECT_FALSE(console->face()->DSL_documentDirty());
    EXPECT_EQ(workIn(console), made);

    Console another;
    EXPECT_EQ(open(another, "made.K2E"), S_OK);
    EXPECT_EQ(workIn(another), made);
}

// The console announces nothing while it reads what was changed at the instrument.
TEST_F(Documents, LeaveTheEditorInTheModeThatItShows) {
    Console console;
    console->set(kEditorState::kMode, EditorMode::Voice);
    ASSERT_EQ(save(console, "voice.K2E"), S_OK);
    console->set(kEditorState::kMode, EditorMode::Multi);
    {
        const SuspendedUpdates reading(*console);
        EXPECT_EQ(open(console, "voice.K2E"), S_OK);
        // Both changes of mode happen while announcements are held back: the document brings the
        // voice mode, and the later report of the instrument has to win.
        console->set(kEditorState::kMode, EditorMode::Multi); // as the instrument reports it
    }
    // The editor may follow only with events that come after the scope, so they are served here.
    EXPECT_TRUE(QTest::qWaitFor([&] { return !console->isVoiceMode(); }));
    EXPECT_EQ(console->get(kEditorState::kMode), 5);
}

// Also where nothing else is edited.
TEST_F(Documents, ChangeWithTheVoicesThatAreStored) {
    Console console;
    QByteArray preset;
    console->getContentData(preset, 0, 5);
    // Part 2 plays bank 8, program 3, the place that is overwritten below.
    console->sendPartVoiceSelect(2, 63, 8, 3, false, false);
    const std::map<QString, std::function<void()>> steps{
        {"pasted.K2E", [&] { console->setContentData("1:Other", preset, 8, 3); }},
        {"stored.K2E", [&] { console->selectPartVoice(4, 8, 40); }},
    };
    for (const auto& [name, store] : steps) {
        save(console, name);
        EXPECT_FALSE(console->face()->DSL_documentDirty());
        store();
        EXPECT_TRUE(console->face()->DSL_documentDirty());
    }
    console->face()->clearAllEditFlags();

    // A part whose voice is overwritten has all that is left of it.
    const auto editedParts = [&] {
        QList<int> parts;
        for (int part = 0; part < 16; ++part)
            if (console->get(kEditFlag::kVoice.at(part))) parts << part;
        return parts;
    };
    // The same voice under another name leaves the part as it was. Once the place is emptied, the
    // part alone still has the voice, and so counts as edited.
    console->setContentData("1:Same", preset, 8, 3);
    EXPECT_EQ(editedParts(), QList<int>());
    console->setContentData("1:None", {}, 8, 3);
    EXPECT_EQ(editedParts(), QList<int>{2});
}

TEST_F(Documents, CountAsSavedOnlyWhenTheHostHasTakenThemWhole) {
    // A device of the host that takes at most room bytes of each write, and lets something happen
    // while the document is being written.
    struct Storage : QBuffer {
        qint64 writeData(const char* bytes, qint64 size) override {
            if (meanwhile) meanwhile();
            return QBuffer::writeData(bytes, std::min(size, room));
        }
        qint64 room = 1000;
        std::function<void()> meanwhile;
    } storage;
    storage.open(QIODevice::WriteOnly);
    QDataStream stream(&storage);
    Console console;
    TestPreferences preferences;
    console->MAPI_associate(nullptr, &preferences, 0, nullptr);
    console->set(volume, 11);
    // 1000 bytes of a larger write are taken, which has to count as a failure and not as a shorter
    // document.
    EXPECT_EQ(console->MAPI_saveViaStream(stream), E_FAIL);
    EXPECT_TRUE(console->face()->DSL_documentDirty());
    storage.room = 100'000'000;
    // Each write raises the volume, so the last value can't be in the file, and the document has
    // to stay dirty though the save succeeds.
    storage.meanwhile = [&] { console->set(volume, console->get(volume) + 1); };
    EXPECT_EQ(console->MAPI_saveViaStream(stream), S_OK);
    EXPECT_TRUE(console->face()->DSL_documentDirty()) << "it lacks what was edited meanwhile";
    storage.meanwhile = {};
    EXPECT_EQ(console->MAPI_saveViaStream(stream), S_OK);
    EXPECT_FALSE(console->face()->DSL_documentDirty());
    console->MAPI_associate(nullptr, nullptr, 0, nullptr);
}

TEST_F(Documents, SaveTheEditedProgramAlsoDuringAComparison) {
    Console console;
    const int before = console->get(volume);
    console->set(volume, 11);
    // The console plays the volume from before now, yet the file has to get the 11, and the
    // console shows 11 again after the save.
    console->setMultiCompare(true);
    save(console, "edited.K2E");
    EXPECT_EQ(console->get(volume), 11);
    // Saving makes the edited program the one to compare with, so both sides are 11.
    console->setMultiCompare(true);
    EXPECT_EQ(console->get(volume), 11) << "it counts as saved";
    console->set(volume, before);
    open(console, "edited.K2E");
    EXPECT_EQ(console->get(volume), 11);
}

TEST_F(Documents, KeepAllInsertionSwitchesAndTheOwnDeviceNumber) {
    Console console;
    const auto switches = kMultiPartParam8::kInsertionSwitch;
    const auto ofInput = kMultiAudioInputPartParam8::kInsertionSwitch;
    // One digit for each of the 16 parts and a last one for the audio input.
    const auto insertions = [&] {
        QString on;
        for (int part = 0; part < 16; ++part) on += console->get(switches.at(part)) ? '1' : '0';
        return on + (console->get(ofInput) ? '1' : '0');
    };
    console->face()->clearInsEffArpSw();
    console->set(ofInput, 1);
    for (int part = 9; part < 16; ++part) console->set(switches.at(part), 1);
    // Parts 0 to 8 are off; 9 to 15 and the input are on: nine zeros and eight ones.
    EXPECT_EQ(insertions(), "00000000011111111");
    console->set(kSystemParam8::kDeviceNumber, 3);
    save(console, "switches.K2E");
    console->face()->clearInsEffArpSw();
    // The opposite pattern, so that opening has to switch parts off as well as on.
    for (int part = 0; part < 8; ++part) console->set(switches.at(part), 1);
    console->set(kSystemParam8::kDeviceNumber, 5);
    EXPECT_EQ(open(console, "switches.K2E"), S_OK);
    EXPECT_EQ(insertions(), "00000000011111111");
    // The file was saved with 3, but the number belongs to the console that opens it.
    EXPECT_EQ(console->get(kSystemParam8::kDeviceNumber), 5);
}

// A peak can't be as low as a shelf.
TEST_F(Documents, BringLowFrequenciesWhateverTheShapeWas) {
    constexpr ParameterAddress shape = kMultiMasterEqParam8::kEqShape1;
    constexpr ParameterAddress frequency = kMultiMasterEqParam8::kEqFrequency1;
    Console console;
    console->set(shape, 0);
    console->set(frequency, 0);
    const int lowest = console->get(frequency);
    save(console, "low.K2E");
    console->set(shape, 1);
    EXPECT_GT(console->get(frequency), lowest);
    // The shape is 1 now. If the frequency were brought before the shape, it would be held to the
    // limit of the peak and come out too high.
    EXPECT_EQ(open(console, "low.K2E"), S_OK);
    EXPECT_EQ(console->get(shape), 0);
    EXPECT_EQ(console->get(frequency), lowest);
}

TEST_F(Documents, ThatAreDamagedOrForeignChangeNothing) {
    Console console;
    save(console, "mine.K2E");
    // A whole document, from which damaged ones are made below.
    const QByteArray sound = read("mine.K2E");
    console->set(cutoff, 77);
    console->selectPartVoice(7, 9, 40);
    console->set(volume, 11);
    const Work before = workIn(console);
    auto step = std::make_unique<QBuffer>();
    step->setData("step");
    console->MAPI_pushUndoObject(std::move(step));

    // Replaces the last occurrence, and reports when there is none, as the case would then test an
    // undamaged file.
    const auto replaced = [&](const QByteArray& from, const QByteArray& to) {
        QByteArray bytes = sound;
        const qsizetype at = bytes.lastIndexOf(from);
        EXPECT_GE(at, 0);
        return bytes.replace(at, from.size(), to);
    };
    const auto big = [](quint32 value) {
        QByteArray bytes;
        QDataStream(&bytes, QIODevice::WriteOnly) << value;
        return bytes;
    };
    QByteArray exchanged = sound;
    // Exchanges the two names by way of a third, as with two replacements alone both would end up
    // the same. The length stays, so the damage shows only in what the settings hold.
    exchanged.replace("EQM", "XYZ").replace("FXM", "EQM").replace("XYZ", "FXM");
    const QByteArray mode = "DEDT" + big(13) + big(1) + "Data" + big(1);
    // Parts count from 0 to 15, so a voice for part 16 leaves the last part without one. 5 is the
    // multi mode, and 3 is none.
    const struct {
        const char* what;
        QByteArray bytes;
    } cases[] = {
        {"empty", {}},
        {"foreign", "RIFF....WAVE"},
        {"cut", sound.chopped(1)},
        {"without a part's voice", replaced(big(15) + '\0' + "VoiceModel", big(16) + '\0' + "VoiceModel")},
        {"in no mode", replaced(mode + '\x05', mode + '\x03')},
        {"with settings of another size", exchanged},
    };
    const QStringList kinds{"K2E", "K2A", "N6E"};
    for (const auto& [what, bytes] : cases) {
        for (const QString& kind : kinds) {
            // Of the six cases the last three keep the length. They run as two kinds and the first
            // three as three, 15 runs in all.
            if (kind == "K2A" && bytes.size() == sound.size()) continue; // it has no models
            SCOPED_TRACE(what + (" as " + kind).toStdString());
            said.clear();
            write("bad." + kind, bytes);
            EXPECT_EQ(open(console, "bad." + kind), E_FAIL);
            // value() gives an empty text where there was no second message, so the test fails
            // instead of crashing.
            EXPECT_EQ(said.value(1), "Different Kinds of Data!");
            EXPECT_FALSE(console->loadDocumentData(bytes));
        }
    }
    for (const QString& kind : kinds) {
        QFile larger(path("larger." + kind)); // than any memory
        // 0x100000200 is 4 GiB and 512 bytes: cut to 32 bits, the length would look like 512.
        // Nothing is written, only the length is set.
        ASSERT_TRUE(larger.open(QIODevice::WriteOnly) && larger.resize(0x100000200));
        EXPECT_EQ(open(console, "larger." + kind), E_FAIL);
        QMap<std::uint32_t, QString> names;
        EXPECT_EQ(console->readImportFileEntries(larger.fileName(), names), E_FAIL);
    }
    // After all these failures the undo step, the state of the document and the programs of both
    // modes are as before.
    EXPECT_EQ(console->canUndoRedo(true), S_OK);
    EXPECT_TRUE(console->face()->DSL_documentSaved());
    EXPECT_TRUE(console->face()->DSL_documentDirty());
    EXPECT_EQ(workIn(console), before);

    // A voice without a place is left out.
    said.clear();
    // 0xFFFFFFFF is the number of no place, while the rest of the document is good.
    write("more.K2E", replaced(big(0x3F0810), big(0xFFFFFFFF)));
    EXPECT_EQ(open(console, "more.K2E"), S_OK);
    QTest::qWait(1);
    EXPECT_EQ(said.value(1), "Some voices of the document found no place, and were left out.");
}

TEST_F(Documents, ThatWereSavedWhileTheInstrumentComparedCanBeEdited) {
    using EditState = CMA::AdditionalParameterModel::EditStateParam8;
    Console console, another;
    auto& additional = *console->assistant()->instrument()->getAdditionalModel();
    // Comparing comes last, so that is what the file holds, for the multi and for part 7.
    for (const auto state : {EditState::Edited, EditState::Comparing}) {
        additional.common.param8.write(EditState::ModeEditCompare, state);
        additional.parts.getElement(7)->param8.write(EditState::ModeEditCompare, state);
    }
    save(console, "comparing.K2E");
    EXPECT_EQ(open(another, "comparing.K2E"), S_OK);
    for (const auto& edited : {volume, cutoff}) {
        another->set(edited, 71);
        EXPECT_EQ(another->get(edited), 71);
    }
}

TEST_F(Documents, WithAllDataGiveTheChosenMulti) {
    using ContSrv::ContType_Multi;
    Console instrument;
    instrument->set(cutoff, 78);
    instrument->selectPartVoice(7, 16, 3); // one that belongs to the multi
    instrument->set(volume, 11);
    // Number 11 has the volume 11 and the cutoff 78; number 30 gets the volume 12, so a wrong
    // choice would show.
    storeMulti(instrument, 11);
    instrument->assistant()->setMultiName(11, "Twelfth", true);
    instrument->set(volume, 12);
    storeMulti(instrument, 30);
    instrument->set(cutoff, 77);
    instrument->selectPartVoice(7, 9, 40);
    const auto countVoicesOfMultis = [](Console& console) {
        std::uint32_t used = 0, capacity = 0;
        console->assistant()->work()->getMixingVoiceSum(ContType_Multi, ContSrv::ContentNumber_All, used,
                                                        capacity);
        return used;
    };
    auto& work = *instrument->assistant()->work();
    work.removeMixingVoice(ContType_Multi, 0, 3);
    // Fills the places for voices of multis to the last, with those of multis from 40 on: i / 16
    // gives 40 for the first sixteen, then 41. The rounds have to raise the count, or the loop
    // wouldn't end.
    for (std::uint32_t i = 0; countVoicesOfMultis(instrument) < ContSrv::instrumentCapacities.mixingVoices;
         ++i)
        work.setContentName(ContSrv::ContType_Voice,
                            work.getMixingVoiceNumber(ContType_Multi, 40 + i / 16, i), "Other", false);
    writeAllData(instrument, "all.K2A");

    Console console;
    // Stored here and not in the file, so it has to be gone once the file is open.
    storeMulti(console, 99);
    console->set(kEditorState::kMode, EditorMode::Voice);
    save(console, "mine.K2E");
    console->set(kMultiPartParam8::kPan, 33);
    // No choice: the opening is given up, and the voice mode, the edit and the document stay.
    chosenItem = -1;
    EXPECT_EQ(open(console, "all.K2A"), S_FALSE);
    EXPECT_TRUE(console->isVoiceMode());
    EXPECT_EQ(console->get(kMultiPartParam8::kPan), 33);
    EXPECT_TRUE(console->face()->DSL_documentSaved());
    EXPECT_TRUE(console->face()->DSL_documentDirty());

    // The list of the first attempt still stands in offered. It counts from 1, so multi 11 is 12
    // there.
    chosenItem = static_cast<int>(offered.indexOf("12 : Twelfth"));
    EXPECT_EQ(open(console, "all.K2A"), S_OK) << offered.join(", ").toStdString();
    EXPECT_FALSE(console->isVoiceMode());
    EXPECT_EQ(console->get(volume), 11);
    EXPECT_EQ(console->get(cutoff), 78);
    EXPECT_EQ(countVoicesOfMultis(console), 1) << "those of other multis stay in the file";
    EXPECT_FALSE(console->getMultiNameList().contains(99));
    EXPECT_TRUE(console->getMultiNameList().contains(30));
    EXPECT_FALSE(console->face()->DSL_documentSaved());
    EXPECT_TRUE(console->face()->DSL_documentDirty()) << "it is in no document yet";
    QByteArray voice, ofInstrument;
    for (const auto& [bank, program] : {std::pair(9, 40), std::pair(16, 3)}) {
        console->getContentData(voice, bank, program);
        instrument->getContentData(ofInstrument, bank, program);
        EXPECT_EQ(voice, ofInstrument) << bank;
    }
    console->set(volume, 50);
    // The multi that was opened is the one to compare with, so 50 gives way to 11.
    console->setMultiCompare(true);
    EXPECT_EQ(console->get(volume), 11);
}

TEST_F(Documents, GiveTheirVoicesToOthers) {
    Console console;
    console->set(cutoff, 77);
    console->selectPartVoice(7, 9, 40);
    console->setContentData("", {}, 8, 3);
    save(console, "voices.K2E");
    QByteArray expected, voice = "untouched";
    console->getContentData(expected, 9, 40);
    QString name;
    console->getVoiceName(9, 40, name);

    QMap<std::uint32_t, QString> names;
    EXPECT_EQ(console->readImportFileEntries(path("voices.K2E"), names), S_OK);
    // 0x3F0928 is bank 63 and 9 with program 40, which is 0x28. The name in the file may have
    // spaces at its ends.
    EXPECT_EQ(names.value(0x3F0928).trimmed(), name);
    // Such an entry doesn't exist, and the failure must leave the caller's data alone.
    EXPECT_EQ(console->extractImportFileEntry(path("voices.K2E"), 0x3F0000, voice), E_FAIL);
    EXPECT_EQ(voice, "untouched");
    EXPECT_EQ(console->extractImportFileEntry(path("voices.K2E"), 0x3F0928, voice), S_OK);
    EXPECT_EQ(voice, expected);

    // The same bytes under other names. The ending may be all in capitals or all in small letters,
    // but not mixed, and needs nothing before it. The last three endings are those of older files,
    // whose contents look different.
    const QByteArray file = read("voices.K2E");
    const struct {
        const char* name;
        HRESULT result;
    } cases[] = {{"a.k2e", S_OK}, {"a.K2A", S_OK},   {"a.K2V", S_OK},   {"a.K2e", E_FAIL},
                 {".K2E", S_OK},  {"a.R7E", E_FAIL}, {"a.N6E", E_FAIL}, {"a.k0v", E_FAIL}};
    for (const auto& [other, result] : cases) {
        write(other, file);
        EXPECT_EQ(console->readImportFileEntries(path(other), names), result) << other;
    }
}

QByteArray bytesOf(const OlderFiles::Record& record) {
    return {reinterpret_cast<const char*>(record.data()), static_cast<qsizetype>(record.size())};
}

TEST_F(Documents, TakeOverVoicesOfOlderInstruments) {
    using OlderFiles::Contents;
    // The older formats keep the cutoff at different places, 71 and 43; the 90 has to arrive in
    // the same parameter from both.
    auto voice = OlderFiles::draykVoice("Warm");
    voice.put(12, {4, 3}).put(71, {90});
    OlderFiles::BrevandiVoice later("Warm");
    later.common.put(28, {15, 1}).put(43, {90});
    // The first has another number and a plain name, and still has to appear as 0x3F0905 and
    // "241:Warm", like the second.
    const auto drayk = Contents().add("NVC", "Warm", 0x90005, voice);
    auto brevandi = Contents().add("VCE", "241:Warm", 0x3F0905, later.write());
    const struct {
        const char* name;
        OlderFiles::Record bytes;
    } files[] = {
        {"a.R7E", OlderFiles::calvenneFile(drayk)},
        {"b.R7E", OlderFiles::calvenneFile(drayk, OlderFiles::Calvenne)}, // whatever model it names
        {"c.R7E", OlderFiles::calvenneFile(drayk, OlderFiles::LorvanTovren)},
        {"d.R7E", OlderFiles::calvenneFile(drayk, "Q0101")},
        {"a.N6E", OlderFiles::multiPartFile(drayk, {})},
        {"a.K0E", OlderFiles::brevandiFile(brevandi)},
        {"a.K1E", OlderFiles::brevandiFile(brevandi, OlderFiles::BrevandiRack)},
        {"a.k0v", OlderFiles::brevandiFile(brevandi, OlderFiles::Brevandi110)},
    };
    Console console;
    for (const auto& [name, bytes] : files) {
        SCOPED_TRACE(name);
        write(name, bytesOf(bytes));
        QMap<std::uint32_t, QString> names;
        EXPECT_EQ(console->readImportFileEntries(path(name), names), S_OK);
        EXPECT_EQ(names, (QMap<std::uint32_t, QString>{{0x3F0905, "241:Warm"}}));
        QByteArray data;
        EXPECT_EQ(console->extractImportFileEntry(path(name), 0x3F0906, data), E_FAIL);
        ASSERT_EQ(console->extractImportFileEntry(path(name), 0x3F0905, data), S_OK);
        console->setContentData("241:Warm", data, 8, 17);
        console->set(kMultiPartVoice::kProgramNumber.at(0), 0); // so that the next one is loaded anew
        console->set(kMultiPartVoice::kBankSelectLsb.at(0), 8);
        console->set(kMultiPartVoice::kProgramNumber.at(0), 17);
        EXPECT_EQ(console->get(kVoiceCommonParam8::kCutoffFrequency.at(0)), 90);

        write(name, bytesOf(bytes).first(400));
        EXPECT_EQ(console->readImportFileEntries(path(name), names), E_FAIL);
    }
    brevandi.add("VCE", "1:Initial", 0x3F0800);
    write("b.K0E", bytesOf(OlderFiles::brevandiFile(brevandi)));
    QString before, after;
    console->getVoiceName(8, 0, before);
    // The entry has no data: it is found, but gives an empty voice. The "x" shows that the result
    // is really written.
    QByteArray data = "x";
    EXPECT_EQ(console->extractImportFileEntry(path("b.K0E"), 0x3F0800, data), S_OK);
    EXPECT_EQ(data, QByteArray());
    console->getVoiceName(8, 0, after);
    EXPECT_EQ(before, after) << "looking at a file changes nothing here";
}

TEST_F(Documents, OfTheDraykOpenWithTheirVoicesPartsAndArpeggio) {
    auto voice = OlderFiles::draykVoice("Mine");
    OlderFiles::Contents voices;
    voices.add("NVC", "Mine", 5, voice.put(71, {90})).add("DVC", "Kit", 2, OlderFiles::drumVoice("Kit"));
    OlderFiles::Record multi(1614);
    // The parts take 58 bytes each from 365 on, so part 7 begins at 365 + 406 = 771, and the 44 at
    // 784 is its volume.
    constexpr int part = 365 + 58 * 7;
    multi.put(20, {0, 25, 1})
        .put(42, {0, 0, 0, 25})
        .put(part, {63, 6, 5})
        .put(part + 13, {44})
        .put(part + 31, {2});
    write("old.N6E", bytesOf(OlderFiles::multiPartFile(voices, multi)));
    // Asked of both consoles: the one that converts the old file, and one that opens what the
    // first has saved.
    const auto expectAll = [](Console& console) {
        EXPECT_FALSE(console->isVoiceMode());
        EXPECT_EQ(console->get(volume), 44);
        EXPECT_EQ(console->get(kMultiPartVoice::kBankSelectLsb.at(7)), 8);
        EXPECT_EQ(console->get(kVoiceCommonParam8::kCutoffFrequency.at(7)), 90);
        EXPECT_EQ(console->get(kArpeggioPartParam16::kAssignTypeSf2.at(7)), 5949);
        EXPECT_EQ(console->get(kArpeggioCommonParam8::kIndex), 1);
        QString name;
        int bank;
        console->bankIndexFromBankSelect(63, 40, bank);
        console->getVoiceName(bank, 2, name);
        EXPECT_EQ(name, "5:Kit");
    };
    Console console, again;
    ASSERT_EQ(open(console, "old.N6E"), S_OK);
    expectAll(console);
    save(console, "new.K2E");
    ASSERT_EQ(open(again, "new.K2E"), S_OK);
    expectAll(again);
}

// Older documents have a multi with an equaliser of its own, also where they are those of a single voice.
TEST_F(Documents, GiveTheEqualiserOfAMultiToItsParts) {
    constexpr ParameterAddress gain = kMultiPartEqParam8::kEqHighGain.at(7);
    Console console, another;
    auto& common = console->assistant()->instrument()->getMultiModel()->common.param8;
    console->set(kEditorState::kMode, EditorMode::Multi);
    // Written straight into the model, past the console, as an older document would have it.
    common.write(CMA::MultiCommonParam8::EqHighGain, 54);
    console->set(gain, 70);
    // In the voice mode the multi is the program that isn't shown, and the document has to carry
    // it all the same.
    console->set(kEditorState::kMode, EditorMode::Voice);
    save(console, "voice.K2E");
    ASSERT_EQ(open(another, "voice.K2E"), S_OK);
    another->set(kEditorState::kMode, EditorMode::Multi);
    // The 54 of the whole multi has lowered the part's 70 to 60.
    EXPECT_EQ(another->get(gain), 60);
}

TEST_F(Documents, KeepWhatIsThereWhenAnOlderOneIsBad) {
    Console console;
    // Uses the very place that the good voice of the file, number 3, would go to.
    console->selectPartVoice(0, 8, 3);
    console->set(volume, 33);
    const bool wasVoiceMode = console->isVoiceMode();
    QByteArray before, after;
    console->getContentData(before, 8, 3);
    OlderFiles::Contents voices;
    // The good voice comes first, so the failure is met only after something has been read.
    // Nothing of it may stay.
    voices.add("NVC", "Good", 3, OlderFiles::draykVoice("Good"))
        .add("NVC", "Cut", 4, OlderFiles::Record(100));
    write("bad.N6E", bytesOf(OlderFiles::multiPartFile(voices, {})));
    EXPECT_NE(open(console, "bad.N6E"), S_OK);
    console->getContentData(after, 8, 3);
    EXPECT_EQ(before, after);
    EXPECT_EQ(console->get(volume), 33);
    EXPECT_EQ(console->isVoiceMode(), wasVoiceMode);
}

} // namespace
