/*
 * Runs a content server and its client together and checks what becomes of the contents when they
 * are copied, removed, undone, saved, loaded or read again after a restart. The fixture stores a
 * known set of contents first, and many tests end by comparing a snapshot, contents(editor), with
 * that set, stored. Project files are written to and read from buffers in memory. Saves and loads
 * that go through the server's thread are queued as parameter objects; those tests wait for the
 * reported end or stop the server before they look at the results.
 */
#include "contsrv/tests/editorinstance.h"

#include "contsrv/configuration.h"
#include "contsrv/requests.h"
#include "contsrv/workmanager.h"
#include "syssrv/utilsrv/command.h"

#include <semaphore>

namespace {

using namespace ContSrv;

class ContentServer : public testing::Test {
protected:
    ContentServer() { storeContents(editor); }

    // The project works on the caller's buffer, which must outlive it. Only voices and multis go
    // in. This doesn't write the file yet: the buffer stays empty until writeVSFCubeFile or the
    // save job runs, and the data files of the contents are needed until then.
    std::unique_ptr<ProjectFile> newProject(Data& buffer, std::uint32_t projectId) {
        std::uint32_t result;
        auto project =
            std::make_unique<ProjectFile>(&buffer, OpenMode_Write, &*editor.server, projectId, result);
        for (const auto type : {ContType_Voice, ContType_Multi}) {
            std::vector<_ContentInfo> list;
            editor.server->getContentInfoList(type, list);
            project->saveContentData(type, list);
        }
        return project;
    }

    // Loads a project file from a string and gives the first failure of opening, checking, loading
    // the voices and loading the multis. Each step runs only if the one before it succeeded, so a
    // file that fails its check never reaches the contents.
    std::uint32_t load(const std::string& file) {
        Data data(OpenMode_Read, file.size());
        file.copy(reinterpret_cast<char*>(data.getData()), file.size());
        std::uint32_t result;
        ProjectFile project(&data, OpenMode_Read, &*editor.server, 1, result);
        if (result == ContRes_Success) result = project.checkData();
        std::vector<ProjectFile::EntryElement> voices;
        std::vector<ProjectFile::EntryElement> multis;
        project.getEntryList(voices, ContType_Voice, ContentNumber_All);
        project.getEntryList(multis, ContType_Multi, ContentNumber_All);
        if (result == ContRes_Success) result = project.loadVoiceData(voices, {});
        return result == ContRes_Success ? project.loadContentData(ContType_Multi, multis) : result;
    }

    EditorInstance editor{"/ContentServerTest"};
};

TEST_F(ContentServer, KeepsContentsOverARestart) {
    EXPECT_EQ(contents(editor), stored);
    // The snapshot doesn't show this flag, so it is read on its own after the restart.
    editor.client->setContentFavoriteFlag(ContType_Voice, Voice2, true);
    editor.stop();
    editor.start();
    EXPECT_EQ(contents(editor), stored);
    _ContentInfo organ;
    editor.client->getContentInformation(ContType_Voice, Voice2, organ);
    EXPECT_EQ(organ.favoriteFlag, 1);
}

TEST_F(ContentServer, NumbersVoicesForGood) {
    std::vector<_ContentInfo> list;
    editor.server->getContentInfoList(ContType_Voice, list);
    std::vector<std::uint32_t> numbers;
    for (const auto& info : list) numbers.push_back(info.contentNumber);
    // Voices that were never stored, such as 0x3F0803, are listed too.
    EXPECT_EQ(numbers, (std::vector<std::uint32_t>{0x3F0800, 0x3F0801, 0x3F0802, 0x3F0803, 0x3F2800, 0x3F2801,
                                                   Multi1Part1}));
    // A removed voice of this kind keeps its number and turns into an initialized one, while the
    // voice of a multi's part below gives up its entry, so its number has no id any more.
    EXPECT_EQ(editor.client->removeContent(ContType_Voice, Voice1), ContRes_Success);
    EXPECT_EQ(editor.content(ContType_Voice, Voice1), "272:Initialized Voice -");
    EXPECT_EQ(editor.client->removeContent(ContType_Voice, Multi1Part1), ContRes_Success);
    EXPECT_EQ(editor.server->getContentId(ContType_Voice, Multi1Part1), ModelSrv::ModelPartId_Void);
}

TEST_F(ContentServer, CopiesOntoOtherNumbers) {
    const struct {
        _ContType type;
        std::uint32_t from, to;
    } copies[] = {
        {ContType_Voice, Voice1, Voice2}, {ContType_Voice, Multi1Part1, Multi1Part1 + 1},
        {ContType_Multi, 1, 2},           {ContType_Performance, 2, 0},
        {ContType_Arpeggio, 3, 1},
    };
    // The original is read before the copy, so a copy that changed its source would show as well.
    // No target in the table is the source of another row, which lets the last loop compare both
    // sides again after the restart.
    for (const auto& [type, from, to] : copies) {
        const auto original = editor.content(type, from);
        EXPECT_EQ(editor.client->copyContent(type, from, to), ContRes_Success) << type;
        EXPECT_EQ(editor.content(type, to), original);
        EXPECT_EQ(editor.content(type, from), original);
    }
    editor.stop();
    editor.start();
    for (const auto& [type, from, to] : copies)
        EXPECT_EQ(editor.content(type, to), editor.content(type, from));
}

TEST_F(ContentServer, TakesBackWhatAProgramHasRenamed) {
    // Builds the event for a rename: type, number, name and flag, in the order in which the
    // request takes them.
    const auto rename = [](const char* name) {
        EvtSrv::MemoryHolder event;
        event.write(ContType_Voice);
        event.write(Voice1);
        event.writeString(name);
        event.write<std::uint8_t>(true);
        return event;
    };
    EventListener program(&editor.manager);
    program.connectAs("program");
    UtilSrv::CommandManager history;
    // The command holds two events, one to do and one to undo, and executeToAdd already sends the
    // first. The redo sends that same event once more. A rename leaves the voice's data alone, so
    // "\1piano" stays throughout.
    EXPECT_TRUE(history.executeToAdd(std::make_unique<UtilSrv::EventServerCommand>(
        &program, Request_RenameContent, rename("272:Grand"), Request_RenameContent, rename("272:Piano"),
        std::make_unique<EvtSrv::MemoryHolder>())));
    EXPECT_EQ(editor.content(ContType_Voice, Voice1), "272:Grand \1piano");
    EXPECT_EQ(history.undo(), UtilSrv::UtilRes_Success);
    EXPECT_EQ(editor.content(ContType_Voice, Voice1), "272:Piano \1piano");
    EXPECT_EQ(history.redo(), UtilSrv::UtilRes_Success);
    EXPECT_EQ(editor.content(ContType_Voice, Voice1), "272:Grand \1piano");
}

TEST_F(ContentServer, LosesNothingByACopyThatCannotBeMade) {
    // Source and target are the same here. A copy that cleared its target first would destroy the
    // very data it is about to read.
    for (const auto& [type, number] : {std::pair{ContType_Voice, Voice1},
                                       {ContType_Voice, Multi1Part1},
                                       {ContType_Multi, 1u},
                                       {ContType_Performance, 2u},
                                       {ContType_Arpeggio, 3u}})
        EXPECT_EQ(editor.client->copyContent(type, number, number), ContRes_Success) << type;
    // A voice that was never stored, and contents that aren't there.
    EXPECT_EQ(editor.client->copyContent(ContType_Voice, 0x3F0803, Voice1), ContRes_OpenError);
    EXPECT_EQ(editor.client->sendCopyContentSync(ContType_Voice, Multi1Part1 + 5, Voice1), ContRes_DoNothing);
    // The failures differ by what is missing: OpenError for a listed voice without data, DoNothing
    // for a number without an entry, EmptyContent for a multi that holds nothing. The last copy
    // has a good source, but a target number that is refused.
    EXPECT_EQ(editor.client->copyContent(ContType_Multi, 0, 1), ContRes_EmptyContent);
    EXPECT_EQ(editor.client->copyContent(ContType_Multi, 1, 4), ContRes_DoNothing);
    EXPECT_EQ(contents(editor), stored);
}

TEST_F(ContentServer, TellsWhenTheCatalogueIsFull) {
    // Together with Multi1Part1, which is stored already, these seven copies make eight mixing
    // voices. The ninth finds no room, whether it comes from a normal voice, from another mixing
    // voice or by giving a name to a new number.
    for (std::uint32_t part = 1; part < 8; ++part)
        EXPECT_EQ(editor.client->copyContent(ContType_Voice, Voice1, Multi1Part1 + part), ContRes_Success);
    EXPECT_EQ(editor.client->copyContent(ContType_Voice, Voice1, Multi1Part1 + 8), ContRes_MixingVoiceFull);
    EXPECT_EQ(editor.client->copyContent(ContType_Voice, Multi1Part1, Multi1Part1 + 8),
              ContRes_MixingVoiceFull);
    EXPECT_NE(editor.client->setContentName(ContType_Voice, Multi1Part1 + 8, "272:One more", true),
              ContRes_Success);
    // The snapshot doesn't cover the seven extra parts, so it has to be the same as before.
    EXPECT_EQ(contents(editor), stored);
    // Room that is taken already can be taken again.
    EXPECT_EQ(editor.client->copyContent(ContType_Voice, Voice2, Multi1Part1 + 1), ContRes_Success);
    // Copies the overwritten part back to Voice1, which shows that the part really holds the organ
    // now and not the piano from the loop.
    EXPECT_EQ(editor.client->copyContent(ContType_Voice, Multi1Part1 + 1, Voice1), ContRes_Success);
    EXPECT_EQ(editor.content(ContType_Voice, Voice1), "272:Organ \1organ");
}

// Without room for songs, a request for all songs covers none, and the voices of multis must not
// be swept away as if they belonged to a song. The capacities have to be set before the editor is
// built, so this test makes its own editor instead of using the fixture.
TEST(ContentServerWithoutSongs, KeepsTheVoicesOfMultisThatSongsWouldOwn) {
    auto capacities = EditorInstance::capacities;
    capacities.songs = 0;
    EditorInstance editor("/ContentServerTest", capacities);
    editor.store(ContType_Voice, Multi1Part1, "272:Mixed", "mixed");
    editor.client->removeContent(ContType_Song, ContentNumber_All);
    editor.client->moveContentToUndo(ContType_Song, ContentNumber_All);
    EXPECT_EQ(editor.content(ContType_Voice, Multi1Part1), "272:Mixed mixed");
}

// A song with a companion file, a mixing voice and a sample voice, which plays a waveform with one image.
class Songs : public ContentServer {
protected:
    static constexpr std::uint32_t MixingVoice = SongMixingVoice;
    static constexpr std::uint32_t SampleVoice = SongSampleVoice;

    Songs() {
        editor.storeSong();
        editor.store(ContType_Song, 1, "Old", "old");
        // The mixing voices of two songs lie 0x100 apart, so this one belongs to song 1. That song
        // has no sample voice, which is why the text in old ends with an initialized one.
        editor.store(ContType_Voice, MixingVoice + 0x100, "272:Old bass", "old");
    }
    std::string song(std::uint32_t number) { return editor.song(number); }
    // Song, mixing voice and sample voice, each as name and data. The sample voice's data starts
    // with the number of the waveform it plays, "\1" here.
    static constexpr const char* hit = "Hit notes,272:Bass bass,272:Waveform 0001 \1noise";
    static constexpr const char* old = "Old old,272:Old bass old,272:Initialized Voice -";

    // Bound once, to the server that the editor has at construction. The test that stops and
    // starts the editor goes through editor.server instead.
    TestServer& server = *editor.server;
};

TEST_F(Songs, AreCopiedWithAllThatTheyOwnAndBroughtBack) {
    EXPECT_EQ(editor.client->copyContent(ContType_Song, 0, 1), ContRes_Success);
    EXPECT_EQ(song(0), hit);
    // The copy gets a waveform of its own. Number 1 stays with song 0, so the new one is 2, and
    // both the name and the reference in the voice's data have to follow; with "\1" left there,
    // both songs would play the same waveform.
    EXPECT_EQ(song(1), "Hit notes,272:Bass bass,272:Waveform 0002 \2noise");
    EXPECT_EQ(File::filesize(editor.root + "/user/contents/current/song/001-Song.smt"), 3u);
    // The image is copied too, not shared: two of them, with 5000 bytes each.
    EXPECT_EQ(server.waves, (std::map<std::uint32_t, std::string>{{1, std::string(5000, 'w')},
                                                                  {2, std::string(5000, 'w')}}));
    std::vector<_KeybankListElement> keybanks;
    EXPECT_EQ(editor.client->getKeybankList(2, keybanks), ContRes_Success);
    ASSERT_EQ(keybanks.size(), 1u);
    EXPECT_EQ(keybanks[0].sampleLength, 5000u);

    // The copy has put aside what song 1 held before, so undo brings back the old song with its
    // voices and doesn't touch song 0.
    EXPECT_EQ(editor.client->executeUndoContent(ContType_Song, 1), ContRes_Success);
    EXPECT_EQ(song(1), old);
    EXPECT_EQ(song(0), hit);
    // Moving to undo empties the songs, which leaves neither name nor data, and one undo for all
    // numbers restores both songs.
    EXPECT_EQ(editor.client->moveContentToUndo(ContType_Song, ContentNumber_All), ContRes_Success);
    EXPECT_EQ(editor.content(ContType_Song, 0), " -");
    EXPECT_EQ(editor.client->executeUndoContent(ContType_Song, ContentNumber_All), ContRes_Success);
    EXPECT_EQ(song(0), hit);
    EXPECT_EQ(song(1), old);
}

TEST_F(Songs, LoseTheirVoicesForGoodToOneThatHasNone) {
    // Song 2 has neither a mixing voice nor a sample voice. Its copy has to remove the bass that
    // song 1 owns, or the old voice would go on under the new song.
    editor.store(ContType_Song, 2, "Bare", "bare");
    EXPECT_EQ(editor.client->copyContent(ContType_Song, 2, 1), ContRes_Success);
    // Reads the catalogues from their files again, so a voice that was removed in memory alone
    // would come back here.
    server.reloadAllConfiguration();
    EXPECT_EQ(song(1), "Bare bare,272:Initialized Voice -,272:Initialized Voice -");
}

TEST_F(Songs, LoseTheirSampleVoicesForGoodWithARestart) {
    editor.stop();
    editor.start();
    // The mixing voice survives the restart and the sample voice doesn't. Reading the files once
    // more shows that no entry of it is left there either.
    editor.server->reloadAllConfiguration();
    EXPECT_EQ(song(0), "Hit notes,272:Bass bass,272:Initialized Voice -");
}

TEST_F(Songs, StayWhenACopyCannotBeMade) {
    // One image is there already, so the second one that the copy needs doesn't fit. The capacity
    // goes up again afterwards, so that the next cases fail for their own reasons.
    server.waveCapacity = 1;
    EXPECT_EQ(editor.client->copyContent(ContType_Song, 0, 1), ContRes_WaveMemoryFull);
    server.waveCapacity = 100;
    EXPECT_EQ(editor.client->copyContent(ContType_Song, 0, 3), ContRes_DoNothing);
    EXPECT_EQ(editor.client->copyContent(ContType_Song, 2, 1), ContRes_EmptyContent);
    // Gives song 0 a second mixing voice that has a name but no data, so the copy fails while it
    // reads the source's voices. The voice must go again before the next case, which would
    // otherwise end with the same OpenError.
    editor.client->setContentName(ContType_Voice, MixingVoice + 1, "272:Without data", true);
    EXPECT_EQ(editor.client->copyContent(ContType_Song, 0, 1), ContRes_OpenError);
    EXPECT_EQ(editor.client->removeContent(ContType_Voice, MixingVoice + 1), ContRes_Success);
    // Number 1 belongs to song 0's sample voice. With 2 to 5 taken as well, there is no number
    // left for the copy's waveform.
    for (std::uint32_t number = 2; number <= 5; ++number)
        editor.client->setContentName(ContType_Waveform, number, "0:Taken", true);
    EXPECT_EQ(editor.client->copyContent(ContType_Song, 0, 1), ContRes_WaveformFull);
    EXPECT_EQ(song(0), hit);
    EXPECT_EQ(song(1), old);
    // A copy that failed halfway must not leave an image behind.
    EXPECT_EQ(server.waves.size(), 1u);
}

TEST_F(Songs, AreRemovedWithAllThatTheyOwn) {
    EXPECT_EQ(editor.client->removeContent(ContType_Song, 0), ContRes_Success);
    EXPECT_EQ(song(0), " -,272:Initialized Voice -,272:Initialized Voice -");
    // The companion file goes with its song, while song 1 keeps its voices.
    EXPECT_FALSE(File::exists(editor.root + "/user/contents/current/song/000-Song.smt"));
    EXPECT_EQ(song(1), old);
    EXPECT_EQ(editor.client->removeContent(ContType_Waveform, 1), ContRes_Success);
    EXPECT_TRUE(server.waves.empty());
}

TEST_F(ContentServer, ReportsHowASaveEnds) {
    Data whole;
    Data failed;
    const auto port = editor.server->getClientNumber("Port_Editor");
    // The job takes over the project, but the buffer stays with the test. The progress goes to the
    // client whose number is given here.
    editor.server->wakeupSaveLoadThread(
        std::make_unique<TestServer::SaveProjectParameter>(port, newProject(whole, 1)));
    EXPECT_EQ(editor.client->waitForEnd(1), (TestClient::Progress{1, ProgressValue_End, ContRes_Success}));

    auto project = newProject(failed, 2);
    std::string path;
    editor.client->getDataFilePath(ContType_Voice, Voice2, path);
    // Takes away the data of a voice that the project already lists, so the save starts and then
    // fails. The file gets its name back only after the end was reported, or the save could still
    // find it.
    File::rename(path, path + "~");
    editor.server->wakeupSaveLoadThread(
        std::make_unique<TestServer::SaveProjectParameter>(port, std::move(project)));
    const auto end = editor.client->waitForEnd(2);
    // Which error comes isn't fixed, only that there is one.
    EXPECT_EQ(end.value, ProgressValue_ErrorEnd);
    EXPECT_NE(end.result, ContRes_Success);
    File::rename(path + "~", path);
    // The thread works on buffers that are local to this test, so it has to stop before they are
    // read and before they go away. Of the failed save, nothing may be left in its buffer.
    editor.server->stop();
    EXPECT_EQ(failed.getSize(), 0u);
    EXPECT_EQ(contents(editor), stored);
}

// Holds the save/load thread until it is let go.
struct Obstacle : TestServer::Parameter {
    explicit Obstacle(std::binary_semaphore& release) : Parameter(0), release(release) {}
    // No test uses 99 for a project of its own, so neither cancel(1) nor waitForEnd(1) can mean
    // this job.
    std::uint32_t getProjectId() const override { return 99; }
    void run(Server& server) override {
        // Blocks the thread, so jobs queued behind this one surely wait. The test has to release
        // it before it stops the server, as the thread can't get past this line otherwise.
        release.acquire();
        server.sendLoadProgress(clientPortIndex, getProjectId(), ProgressValue_End, ContRes_Success,
                                ContentNumber_Void, true);
    }
    std::binary_semaphore& release;
};

TEST_F(ContentServer, CancelsASaveThatWaits) {
    // One holder carries the project's id there and the result back.
    const auto cancel = [&](std::uint32_t projectId) {
        EvtSrv::MemoryHolder holder;
        holder.write(projectId);
        editor.client->sendServerPort(Request_CancelSave, &holder, &holder, EvtSrv::EvtBehave_Void);
        return holder.read<std::uint32_t>();
    };
    std::binary_semaphore release(0);
    Data buffer;
    const auto port = editor.server->getClientNumber("Port_Editor");
    // Must be queued first. Without it the save might be over before the cancel arrives, and the
    // result would depend on timing.
    editor.server->wakeupSaveLoadThread(std::make_unique<Obstacle>(release));
    editor.server->wakeupSaveLoadThread(
        std::make_unique<TestServer::SaveProjectParameter>(port, newProject(buffer, 1)));
    EXPECT_EQ(editor.client->getLoadSaveFlag(), 1);
    // Project 2 was never queued. Project 1 is still waiting, so it can be cancelled, although its
    // end is reported only once the thread gets to it.
    EXPECT_EQ(cancel(2), ContRes_DoNothing);
    EXPECT_EQ(cancel(1), ContRes_Success);
    release.release();
    EXPECT_EQ(editor.client->waitForEnd(1).value, ProgressValue_CancelEnd);
    editor.server->stop();
    // The cancelled save never wrote to its buffer. After its end the flag is down and the id is
    // unknown, so a second cancel does nothing.
    EXPECT_EQ(buffer.getSize(), 0u);
    EXPECT_EQ(editor.client->getLoadSaveFlag(), 0);
    EXPECT_EQ(cancel(1), ContRes_DoNothing);
}

TEST_F(ContentServer, FinishesTheSavesOfAClientThatHasLeft) {
    std::binary_semaphore release(0);
    Data buffer;
    const auto port = editor.server->getClientNumber("Port_Editor");
    editor.server->wakeupSaveLoadThread(std::make_unique<Obstacle>(release));
    editor.server->wakeupSaveLoadThread(
        std::make_unique<TestServer::SaveProjectParameter>(port, newProject(buffer, 1)));
    // The client goes while its save still waits. The job must not depend on the client it reports
    // to: once released, it runs to its end before the server has stopped, and the buffer is
    // filled.
    editor.client.reset();
    release.release();
    editor.server->stop();
    EXPECT_GT(buffer.getSize(), 0u);
    // A new client of the same name must not inherit a flag that says a save is still running.
    editor.client.emplace(&editor.manager, "Port_Editor");
    EXPECT_EQ(editor.client->getLoadSaveFlag(), 0);
    EXPECT_EQ(contents(editor), stored);
}

TEST_F(ContentServer, KeepsOnlyWholeSampleFiles) {
    // Opens the file for writing right away, so it may exist before the job runs; the job has to
    // remove it if the save doesn't end well.
    const auto file = [&](const char* name) {
        return std::make_unique<GenericWaveFile>(editor.root + name, OpenMode_Write, 1);
    };
    const auto save = [&](const char* name, std::uint32_t result, std::uint32_t progress) {
        editor.server->wakeupSaveLoadThread(
            std::make_unique<TestServer::SaveWaveParameter>(0, file(name), result, progress));
    };
    EventListener instrument(&editor.manager);
    instrument.connectAs(cmsName);
    save("/whole.wav", ContRes_Success, ProgressValue_End);
    // The result is a success here, too. It is the progress value that tells a cancelled save from
    // a whole one, so the result alone can't decide whether the file stays.
    save("/cancelled.wav", ContRes_Success, ProgressValue_CancelEnd);
    save("/failed.wav", ContRes_WmdReadError, ProgressValue_ErrorEnd);
    editor.server->wakeupSaveLoadThread(
        std::make_unique<TestServer::LoadWaveParameter>(0, file("/loaded.wav"), 1, WaveId_Void, 1, 0, 0));
    // Lets the queued jobs finish first, so the files are in their final state and the load's
    // event has arrived.
    editor.server->stop();
    EXPECT_TRUE(File::exists(editor.root + "/whole.wav"));
    EXPECT_FALSE(File::exists(editor.root + "/cancelled.wav"));
    EXPECT_FALSE(File::exists(editor.root + "/failed.wav"));
    EXPECT_EQ(instrument.events.back().first, EvtTyp_PostLoadWaveform);
}

TEST_F(ContentServer, LoadsAWholeProjectFileOrNothingOfIt) {
    Data buffer;
    ASSERT_EQ(newProject(buffer, 1)->writeVSFCubeFile(), ContRes_Success);
    const std::string file(reinterpret_cast<const char*>(buffer.getData()), buffer.getSize());
    // Changes a voice and a multi after the file was written. If a load took in even a part of the
    // file, the snapshot would differ from now.
    editor.store(ContType_Voice, Voice1, "272:Newer", "\1newer");
    editor.store(ContType_Multi, 1, "Other", "other");
    const auto now = contents(editor);

    // Cuts the file at each length from 0 up to one byte short. ASSERT ends the test at the first
    // wrong length, as the later ones would build on changed contents.
    for (std::size_t length = 0; length < file.size(); ++length) {
        ASSERT_NE(load(file.substr(0, length)), ContRes_Success) << length;
        ASSERT_EQ(contents(editor), now) << length;
    }
    auto foreign = file;
    foreign[0] = 'X';
    EXPECT_EQ(load(foreign), ContRes_BadFileFormat);
    EXPECT_EQ(contents(editor), now);
    // The whole file comes last and brings back the contents from before the two changes, which
    // shows that the failures above were due to the cuts.
    EXPECT_EQ(load(file), ContRes_Success);
    EXPECT_EQ(contents(editor), stored);
}

TEST_F(ContentServer, LeavesNoOldDataToAContentThatIsLoadedWithoutAny) {
    // Puts a multi with a name but no data, and a voice without either, into the project. Both get
    // data again after it is written, and loading must clear that data, or "Bare" would play what
    // "Full" left.
    editor.client->setContentName(ContType_Multi, 2, "Bare", true);
    editor.client->removeContent(ContType_Voice, Voice2);
    Data buffer;
    ASSERT_EQ(newProject(buffer, 1)->writeVSFCubeFile(), ContRes_Success);
    editor.store(ContType_Multi, 2, "Full", "full");
    editor.store(ContType_Voice, Voice2, "272:Organ", "\1organ");
    EXPECT_EQ(load({reinterpret_cast<const char*>(buffer.getData()), buffer.getSize()}), ContRes_Success);
    EXPECT_EQ(editor.content(ContType_Multi, 2), "Bare -");
    EXPECT_EQ(editor.content(ContType_Voice, Voice2), "272:Initialized Voice -");
}

TEST_F(ContentServer, SurvivesAnyWrongByteOfAProjectFile) {
    Data buffer;
    ASSERT_EQ(newProject(buffer, 1)->writeVSFCubeFile(), ContRes_Success);
    const std::string file(reinterpret_cast<const char*>(buffer.getData()), buffer.getSize());
    // Tries three values for each byte in turn. The result of the load isn't checked, as some
    // changes still leave a file that can be read. What counts is that the load returns and leaves
    // the types alone that the file doesn't hold.
    for (std::size_t i = 0; i < file.size(); ++i) {
        for (const char wrong : {'\0', '\x7F', '\xFF'}) {
            auto hostile = file;
            hostile[i] = wrong;
            load(hostile);
        }
        // The file holds none of these.
        ASSERT_EQ(editor.content(ContType_Performance, 2), "112:Duo duo") << i;
        ASSERT_EQ(editor.content(ContType_Arpeggio, 3), "303:Up up") << i;
    }
    // The loads above may have changed voices and multis, so the good file has to restore them
    // before the snapshot is compared.
    EXPECT_EQ(load(file), ContRes_Success);
    EXPECT_EQ(contents(editor), stored);
}

TEST_F(ContentServer, KeepsTwoEditorsOfAProcessApart) {
    // Twice, as the next one may lie where the last one was.
    for (int i = 0; i < 2; ++i) {
        // This directory's name begins with the whole name of the first editor's, so a comparison
        // by prefix would mix them up.
        EditorInstance second("/ContentServerTest1");
        second.store(ContType_Voice, Voice1, "272:Second", "\1second");
        EXPECT_EQ(second.content(ContType_Voice, Voice2), "272:Initialized Voice -");
        // The work is looked up by its event manager. It has to be the second editor's work that
        // removes the voices; the first editor's contents are checked after the loop.
        EXPECT_EQ(WorkManager::getWork(&second.manager).removeContent(ContType_Voice, ContentNumber_All),
                  ContRes_Success);
        EXPECT_EQ(second.content(ContType_Voice, Voice1), "272:Initialized Voice -");
    }
    EXPECT_EQ(contents(editor), stored);
}

TEST_F(ContentServer, ReloadsWhatItsConfigurationFilesHold) {
    const auto path = editor.root + "/user/contents/current/arpeggio.cfg";
    // The second has no place in the table, and none of the third.
    Configuration(path, OpenMode_Write)
        .setContentInfo({{2, "303:Down", "002-Arpeggio.arp", 0, {}},
                         {0x10003, "303:Nowhere", "65539-Arpeggio.arp", 0, {}},
                         {3, "303:Up", "003-Arpeggio.arp", 0, {}}});
    editor.server->reloadAllConfiguration();
    // Record 2 has no data file, so there is a name but no data. The record 0x10003 is skipped,
    // not cut to 16 bits, which would make it 3.
    EXPECT_EQ(editor.content(ContType_Arpeggio, 2), "303:Down -");
    EXPECT_EQ(contents(editor), stored);

    // Overwrites the first 16 bytes: ID, length, a count of 7 and the first record's ID. The file
    // now claims more records than it holds. Reloading it fails, and the catalogue in memory stays
    // as it was.
    File(path, OpenMode_ReadWrite).fwrite("PChd\0\0\0\4\0\0\0\7Entr", 1, 16);
    editor.server->reloadAllConfiguration();
    EXPECT_EQ(contents(editor), stored);
    editor.stop();
    editor.start();
    // After the restart there is no older catalogue to fall back on, so the names are gone. The
    // data is found by number and is still there for 3.
    EXPECT_EQ(editor.content(ContType_Arpeggio, 0), "303: -");
    EXPECT_EQ(editor.content(ContType_Arpeggio, 3), "303: up");
}

TEST_F(ContentServer, KeepsTheFavoritesAmongThePresets) {
    const auto favorite = [&](std::uint32_t number) {
        _ContentInfo info;
        editor.client->getContentInformation(ContType_Voice, number, info);
        return info.favoriteFlag;
    };
    Configuration(editor.root + "/preset/contents/voice.cfg", OpenMode_Write)
        .setContentInfo(
            {{0x3F0000, "0:Grand", "Grand.vce", 0, {}}, {0x3F0001, "1:Upright", "Upright.vce", 0, {}}});
    // The presets are read at the start, so the new file needs a restart.
    editor.stop();
    editor.start();
    EXPECT_EQ(editor.client->setContentFavoriteFlag(ContType_Voice, 0x3F0001, true), ContRes_Success);
    editor.stop();
    editor.start();
    EXPECT_EQ(favorite(0x3F0000), 0);
    EXPECT_EQ(favorite(0x3F0001), 1);
    // This file of a single byte sets the favorite flag of the first preset and not that of the
    // second. The reload has to replace both flags in memory, also the one that was set before.
    File(editor.root + "/user/contents/current/favorite.fvt", OpenMode_Write).fwrite("\1", 1, 1);
    editor.server->reloadAllConfiguration();
    EXPECT_EQ(favorite(0x3F0000), 1);
    EXPECT_EQ(favorite(0x3F0001), 0);
}

using Events = std::vector<std::pair<std::uint32_t, std::uint32_t>>;

TEST_F(ContentServer, GreetsTheClientsThatHearOfLoads) {
    EventListener instrument(&editor.manager);
    EventListener sequencer(&editor.manager);
    EXPECT_EQ(instrument.connectAs(cmsName), EvtSrv::EvtRes_Success);
    EXPECT_EQ(sequencer.connectAs(mmsName), EvtSrv::EvtRes_Success);
    // Connecting under one of these names is enough to get the events; no load takes place here.
    EXPECT_EQ(instrument.events, (Events{{EvtTyp_PostLoadSystem, 0}}));
    EXPECT_EQ(sequencer.events, (Events{{EvtTyp_PostLoadSongChain, 0}, {EvtTyp_PostLoadSeqChain, 0}}));

    editor.client->requestOverWriteConfig(ContType_Multi, true);
    editor.client->requestOverWriteConfig(ContType_Master, false);
    // The call with false posts nothing to this client, so the multi's event is still the last
    // one.
    EXPECT_EQ(instrument.events.back(),
              (std::pair{EvtTyp_OverwrittenConfiguration, std::uint32_t{ContType_Multi}}));
}

TEST_F(ContentServer, AnswersByNumber) {
    EventListener client(&editor.manager);
    client.connectAs("Port_Other");
    // Sends 32-bit items and gives back the result of sending, followed by the words of the reply.
    // The holder serves both ways.
    const auto request = [&](std::uint32_t number, std::initializer_list<std::uint32_t> items) {
        EvtSrv::MemoryHolder holder;
        for (const auto item : items) holder.write(item);
        const auto result = client.sendServerPort(number, &holder, &holder, EvtSrv::EvtBehave_Void);
        std::vector<std::uint32_t> reply{result};
        while (!holder.isEnd()) reply.push_back(holder.read<std::uint32_t>());
        return reply;
    };
    using Reply = std::vector<std::uint32_t>;
    // The rows run in this order on one server. The last sample voice is read, set and read again,
    // and the rows that remove contents come at the end, behind those that ask for them.
    const struct {
        std::uint32_t number;
        std::initializer_list<std::uint32_t> items;
        Reply reply; // behind EvtRes_Success
    } requests[] = {
        {Request_LastSampleVoice, {}, {0xFFFFFFFF}},
        {Request_SetLastSampleVoice, {7}, {7}},
        {Request_LastSampleVoice, {}, {7}},
        {Request_CopyContent, {ContType_System, 0, 1}, {ContRes_DoNothing}},
        {Request_MoveContentToUndo, {ContType_Voice, Voice1}, {ContRes_DoNothing}},
        {Request_SetCurrentMultiNumber, {ContType_Multi, 1}, {ContRes_Success}},
        {Request_SetCurrentMultiNumber, {ContType_Arpeggio, 1}, {ContRes_DoNothing}},
        {Request_GetSequencerVoiceSum, {}, {ContRes_Success, 0, 1}},
        {Request_KeybankList, {3}, {ContRes_EmptyContent, 0, 0}},
        {Request_KeybankList, {9}, {ContRes_DoNothing, 0, 0}},
        {Request_ContentsSize, {ContType_Arpeggio}, {ContRes_Success, 1, 1024}},
        {Request_ContentsSize, {ContType_System}, {ContRes_DoNothing, 0, 0}},
        // Without an end to the numbers.
        {Request_RemoveContents, {ContType_Multi, 0, 1, 3}, {ContRes_Success}},
        {Request_RemoveContent, {ContType_Arpeggio, 3}, {ContRes_Success}},
    };
    // Bound by value, as each expected reply gets the result of sending put in front.
    for (auto [number, items, reply] : requests) {
        reply.insert(reply.begin(), EvtSrv::EvtRes_Success);
        EXPECT_EQ(request(number, items), reply) << number;
    }
    EXPECT_EQ(editor.content(ContType_Multi, 1), "Initialized Multi -");
    // For a number that the server doesn't handle, it is the sending itself that gives DoNothing.
    EXPECT_EQ(request(19, {})[0], EvtSrv::EvtRes_DoNothing);
    EXPECT_EQ(request(101, {})[0], EvtSrv::EvtRes_DoNothing);

    // Drops the events from connecting and from the requests above. These two requests are
    // answered by events, so only the order of those is compared.
    client.events.clear();
    request(Request_ReflectNetworkSetup, {1});
    request(Request_CheckCopyVoiceInMultiStore, {});
    EXPECT_EQ(client.events,
              (Events{{EvtTyp_FinishNetworkSetup, ContRes_Success}, {EvtTyp_PostCopyVoiceInMultiStore, 0}}));
}

} // namespace
