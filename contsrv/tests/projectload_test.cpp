/*
 * Runs saves and loads of project files through a server with real directories, as its clients see
 * them. A Workplace sets up an editor, its storage folder and a Browser, the client that records
 * progress. Requests are answered at once, but the work is done on another thread, so tests call
 * wait() for the end of each accepted request. Ends are queued, so an end that isn't taken would
 * be mistaken for that of the next request. Several tests lock the manager to hold the work back
 * while they cancel, queue or disconnect.
 */
#include "contsrv/storage.h"
#include "contsrv/tests/editorinstance.h"
#include "contsrv/utility.h"

#include <filesystem>
#include <fstream>
#include <random>
#include <thread>

namespace {

using namespace ContSrv;

namespace fs = std::filesystem;

// Follows loads and saves.
class Browser : public Storage {
public:
    // What the last report of a load or save said, comparable as a whole. Saves have no content
    // number and leave 0.
    struct End {
        std::uint32_t progress;
        std::uint32_t result;
        std::uint32_t contentNumber;
        bool operator==(const End&) const = default;
    };

    using Storage::Storage;

    void progressLoad(std::uint32_t, std::uint32_t progress, std::uint32_t result,
                      std::uint32_t contentNumber) override {
        add(progress, {progress, result, contentNumber});
    }
    void progressSave(std::uint32_t, std::uint32_t progress, std::uint32_t result) override {
        // Noted before add() takes the mutex, so a test that comes back from wait() sees the value
        // that belongs to that end.
        hadFile = fs::exists(watched);
        add(progress, {progress, result, 0});
    }

    // The end of the next load or save.
    End wait() {
        std::unique_lock lock(m_mutex);
        m_changed.wait(lock, [&] { return !m_ends.empty(); });
        const auto end = m_ends.front();
        m_ends.pop_front();
        return end;
    }

    std::vector<std::uint32_t> progress;
    fs::path watched;
    bool hadFile = false; // at the last progress

private:
    // Called from the thread that reports, while the test may be waiting. The error and cancel
    // ends are not below ProgressValue_End, so one comparison catches all ways to finish.
    void add(std::uint32_t value, End end) {
        const std::lock_guard lock(m_mutex);
        progress.push_back(value);
        if (value >= ProgressValue_End) m_ends.push_back(end);
        m_changed.notify_all();
    }

    std::mutex m_mutex;
    std::condition_variable m_changed;
    std::deque<End> m_ends;
};

// The end of a load of many contents; one that fills a single place names its number instead of
// Void.
constexpr Browser::End Success{ProgressValue_End, ContRes_Success, ContentNumber_Void};

// An editor whose storage directory exists.
struct Workplace : EditorInstance {
    // The process id keeps test programs that run side by side out of each other's folders.
    // Remains of an earlier process with the same id are removed before the storage folder is
    // made, and the browser connects last.
    explicit Workplace(const std::string& name, ContSrv::Capacities room = capacities)
        : EditorInstance((fs::temp_directory_path() / (name + std::to_string(getpid()))).string(), room),
          directory(root + "/user/contents/storage/") {
        fs::remove_all(root);
        fs::create_directories(directory);
        browser.emplace(&manager, false);
    }
    ~Workplace() {
        // The server stops first, so that no load or save is still at work when the browser and
        // the folder go away.
        server->stop();
        browser.reset();
        fs::remove_all(root);
    }

    // Needs a request that is accepted. Failures that only show while writing are passed as the
    // expected end.
    void save(const char* path, _SaveType type, Browser::End end = {ProgressValue_End, ContRes_Success, 0}) {
        std::uint32_t id;
        EXPECT_EQ(browser->saveContent(path, type, id), ContRes_Success);
        EXPECT_EQ(browser->wait(), end);
    }
    // Copies the file into this editor's own storage, because projects are opened by a name within
    // it. The name is the same each time, so a second call replaces the file.
    std::uint32_t open(const fs::path& from) {
        fs::copy_file(from, directory + "opened.K2A", fs::copy_options::overwrite_existing);
        return browser->openProject("opened.K2A");
    }
    void load(std::uint32_t project, _LoadType type, std::uint32_t source = ContentNumber_All,
              std::uint32_t destination = ContentNumber_All, Browser::End end = Success) {
        // Checks both answers, the immediate one and the end. For a load that is refused at once,
        // call loadContent directly.
        EXPECT_EQ(browser->loadContent(project, type, source, destination), ContRes_Success) << type;
        EXPECT_EQ(browser->wait(), end) << type;
    }

    std::string directory;
    std::optional<Browser> browser;
};

class ProjectLoads : public testing::Test {
protected:
    // The editor is complete by now, as members are set up before the constructor body runs.
    ProjectLoads() { storeContents(editor); }

    Workplace editor{"projectload_test"};
};

TEST_F(ProjectLoads, BringEverythingToAFreshServer) {
    editor.browser->watched = editor.directory + "all.K2A";
    editor.save("all.K2A", SaveType_All);
    // The file must already be under its final name when the last progress is told, since a client
    // may open it right then.
    EXPECT_TRUE(editor.browser->hadFile);

    Workplace fresh("projectload_fresh");
    // Place 1 is empty in the file, which has its arpeggio in place 3. A full load has to clear it
    // rather than leave the older content.
    fresh.store(ContType_Arpeggio, 1, "303:Older", "older");
    const auto project = fresh.open(editor.browser->watched);
    std::vector<_ContentListElement> list;
    EXPECT_EQ(fresh.browser->requestContentsList(project, ContType_Arpeggio, list), ContRes_Success);
    // Only the arpeggio that is in use gets listed, not the empty places.
    ASSERT_EQ(list.size(), 1u);
    EXPECT_EQ(list[0].name + std::to_string(list[0].contentNumber), "303:Up3");
    fresh.load(project, LoadType_AllWithoutSystem);
    EXPECT_EQ(contents(fresh), stored);
    EXPECT_EQ(fresh.content(ContType_Arpeggio, 1), "303: -");
    EXPECT_EQ(fresh.browser->closeProject(project), ContRes_Success);
    EXPECT_EQ(fresh.browser->closeProject(project), ContRes_DoNothing);
    // After a restart the contents have to be the same, which shows that the load reached the
    // files and not just the memory.
    fresh.stop();
    fresh.start();
    EXPECT_EQ(contents(fresh), stored);
}

TEST_F(ProjectLoads, TakeSingleContentsAndBanks) {
    editor.save("all.K2A", SaveType_All);
    const auto project = editor.browser->openProject("all.K2A");
    // The end names the place that was filled. For Unused the server picks a free one, here 0.
    editor.load(project, LoadType_Multi, 1, 2, {ProgressValue_End, ContRes_Success, 2});
    editor.load(project, LoadType_Multi, 1, ContentNumber_Unused, {ProgressValue_End, ContRes_Success, 0});
    editor.load(project, LoadType_Voice, Voice1, Voice2, {ProgressValue_End, ContRes_Success, Voice2});
    EXPECT_EQ(editor.content(ContType_Multi, 2) + editor.content(ContType_Multi, 0),
              "Stage stageStage stage");
    EXPECT_EQ(editor.content(ContType_Voice, Voice2), "272:Piano \1piano");
    editor.load(project, LoadType_Voice, ContentNumber_Bank1, ContentNumber_Bank1);
    EXPECT_EQ(contents(editor), stored);

    // These requests are refused straight away, so there is no end to wait for. Among them are a
    // multi the file doesn't have, one content for all places, a whole bank for one voice, and a
    // type number that isn't known.
    const struct {
        _LoadType type;
        std::uint32_t source, destination, result;
    } refused[] = {
        {LoadType_Multi, 3, 1, ContRes_DoNothing},
        {LoadType_Multi, 1, ContentNumber_All, ContRes_DoNothing},
        {LoadType_Voice, ContentNumber_Bank1, Voice1, ContRes_InvalidParameter},
        {LoadType_Remote, ContentNumber_All, ContentNumber_All, ContRes_DoNothing},
        {LoadType_Waveform, ContentNumber_All, ContentNumber_All, ContRes_DoNothing},
        {_LoadType(20), 0, 0, ContRes_DoNothing},
    };
    for (const auto& [type, source, destination, result] : refused)
        EXPECT_EQ(editor.browser->loadContent(project, type, source, destination), result) << type;
    // No project was opened under 99.
    EXPECT_EQ(editor.browser->loadContent(99, LoadType_Multi, 1, 1), ContRes_DoNothing);
    EXPECT_EQ(contents(editor), stored);
}

// There is no flash to be formatted beside the editor.
TEST_F(ProjectLoads, BringBackWhatTheFactoryHasStored) {
    // The two answer a missing file differently. Demo data fails at once, while factory data is
    // accepted and fails in the end that follows.
    EXPECT_EQ(editor.browser->loadDemoData(LoadType_AllWithoutSystem), ContRes_OpenError);
    EXPECT_EQ(editor.browser->loadFactoryData(LoadType_AllWithoutSystem), ContRes_Success);
    EXPECT_EQ(editor.browser->wait(),
              (Browser::End{ProgressValue_ErrorEnd, ContRes_OpenError, ContentNumber_All}));
    editor.save("all.K2A", SaveType_All);
    fs::create_directories(editor.root + "/preset/contents");
    // What was just saved becomes the factory's file. The multi is changed afterwards, so that the
    // load has something to bring back.
    fs::rename(editor.directory + "all.K2A", editor.root + "/preset/contents/Factory.K2A");
    editor.store(ContType_Multi, 1, "Newer", "newer");
    EXPECT_EQ(editor.browser->loadFactoryData(LoadType_AllWithoutSystem), ContRes_Success);
    EXPECT_EQ(editor.browser->wait(), Success);
    EXPECT_EQ(contents(editor), stored);
}

TEST_F(ProjectLoads, LoseNothingToADamagedFile) {
    editor.save("voices.K2V", SaveType_Voice);
    std::ifstream stream(editor.directory + "voices.K2V", std::ios::binary);
    const std::string file(std::istreambuf_iterator<char>(stream), {});
    // Makes the store differ from the file. Otherwise a partly loaded file would go unnoticed, as
    // it would bring the same voice.
    editor.store(ContType_Voice, Voice1, "272:Newer", "\1newer");
    const auto now = contents(editor);
    // Stays below the full size, so each file tried is really cut. Steps of 7 bytes hit headers,
    // records and data at different points without trying each length.
    for (std::size_t length = 0; length < file.size(); length += 7) {
        // The stream is a temporary, so the file is closed and complete before it is opened in the
        // next statement.
        std::ofstream(editor.directory + "cut.K2V", std::ios::binary) << file.substr(0, length);
        const auto project = editor.browser->openProject("cut.K2V");
        // Many cuts are already noticed on opening, and then there is no project to load from.
        if (project == ProjectId_Void) continue;
        const auto loaded =
            editor.browser->loadContent(project, LoadType_Voice, ContentNumber_All, ContentNumber_All);
        // A cut may also be found before the load starts or during it. If it was accepted, it has
        // to end with an error, and in either case the store must be as before.
        if (loaded == ContRes_Success) {
            EXPECT_EQ(editor.browser->wait().progress, ProgressValue_ErrorEnd);
        }
        ASSERT_EQ(contents(editor), now) << length;
    }
    // A file that isn't there, a path that leads out of the folder and an ending that is not a
    // project's.
    for (const auto* path : {"none.K2A", "../storage", "voices.txt"})
        EXPECT_EQ(editor.browser->openProject(path), ProjectId_Void);
}

TEST_F(ProjectLoads, LeaveTheOldFileToASaveThatFailsOrIsCancelled) {
    editor.save("a.K2A", SaveType_Arpeggio);
    const auto size = fs::file_size(editor.directory + "a.K2A");
    std::uint32_t id;
    {
        // Without the lock the save could finish before the cancel arrives, and the old file would
        // be replaced.
        const std::lock_guard lock(editor.manager); // keeps the save waiting
        EXPECT_EQ(editor.browser->saveContent("a.K2A", SaveType_All, id), ContRes_Success);
        EXPECT_EQ(editor.browser->cancelSaveContent(id), ContRes_Success);
    }
    EXPECT_EQ(editor.browser->wait().progress, ProgressValue_CancelEnd);
    EXPECT_EQ(fs::file_size(editor.directory + "a.K2A"), size);
    // A missing folder isn't created. The request is accepted and fails when the file is opened,
    // unlike the bad names below, which are refused at once.
    editor.save("nowhere/a.K2A", SaveType_All, {ProgressValue_ErrorEnd, ContRes_OpenError, 0});
    EXPECT_EQ(editor.browser->saveContent("a.txt", SaveType_All, id), ContRes_IllegalFileName);
    fs::create_directory(editor.directory + "folder.K2A");
    EXPECT_EQ(editor.browser->saveContent("folder.K2A", SaveType_All, id), ContRes_IllegalFileName);
    // Just a.K2A and the folder are left, so the cancelled and failed saves left no unfinished
    // files behind.
    EXPECT_EQ(std::distance(fs::directory_iterator(editor.directory), {}), 2);
}

TEST_F(ProjectLoads, WaitForEachOther) {
    editor.save("all.K2A", SaveType_All);
    const auto project = editor.browser->openProject("all.K2A");
    const auto start = [&](std::uint32_t destination) {
        EXPECT_EQ(editor.browser->loadContent(project, LoadType_Multi, 1, destination), ContRes_Success);
    };
    {
        // All three loads are queued while the manager is locked, so the cancel meets the first
        // one before it could do anything.
        const std::lock_guard lock(editor.manager);
        start(1);
        EXPECT_EQ(editor.browser->cancelLoadContent(project), ContRes_Success);
        start(ContentNumber_Unused);
        start(ContentNumber_Unused);
        // The project can't be closed while loads that read from it are pending. It succeeds
        // below, once all three have ended.
        EXPECT_EQ(editor.browser->closeProject(project), ContRes_CloseError);
    }
    EXPECT_EQ(editor.browser->wait().progress, ProgressValue_CancelEnd);
    // Free places are chosen one load after the other. The first takes 0, and the second finds 0
    // and 1 in use and takes 2.
    EXPECT_EQ(editor.browser->wait().contentNumber, 0u);
    EXPECT_EQ(editor.browser->wait().contentNumber, 2u);
    EXPECT_EQ(editor.browser->closeProject(project), ContRes_Success);
    EXPECT_EQ(contents(editor), stored);
}

TEST_F(ProjectLoads, AreFinishedForAClientThatHasLeft) {
    editor.save("all.K2A", SaveType_All);
    const auto project = editor.browser->openProject("all.K2A");
    editor.store(ContType_Multi, 1, "Newer", "newer");
    {
        const std::lock_guard lock(editor.manager);
        EXPECT_EQ(editor.browser->loadContent(project, LoadType_Multi, 1, 1), ContRes_Success);
        // The client leaves between the request and the work, which the lock makes certain.
        editor.browser.reset();
    }
    while (editor.client->getLoadSaveFlag()) std::this_thread::yield();
    EXPECT_EQ(contents(editor), stored);
    editor.browser.emplace(&editor.manager, false);
    EXPECT_EQ(editor.browser->closeProject(project), ContRes_DoNothing) << "nobody else knows the file";
}

// Clients have places, and move up when one leaves.
TEST_F(ProjectLoads, TellTheirClientWhereverItStands) {
    std::optional<Storage> before(std::in_place, &editor.manager, false);
    // Replacing the browser puts it behind "before", so the places are: before, browser, behind.
    editor.browser.emplace(&editor.manager, false);
    const Browser behind(&editor.manager, false);
    std::uint32_t id;
    {
        const std::lock_guard lock(editor.manager);
        EXPECT_EQ(editor.browser->saveContent("a.K2A", SaveType_All, id), ContRes_Success);
        // The browser moves up while its save is pending, and "behind" gets the place it had.
        // Reports sent to the old place would now arrive at the wrong client, which the last check
        // would show.
        before.reset();
    }
    EXPECT_EQ(editor.browser->wait().progress, ProgressValue_End);
    EXPECT_TRUE(behind.progress.empty());
}

TEST_F(ProjectLoads, TellHowFarTheyAre) {
    editor.save("all.K2A", SaveType_All);
    const auto project = editor.browser->openProject("all.K2A");
    // Drops what the save reported, so that only the load is compared.
    editor.browser->progress.clear();
    editor.load(project, LoadType_Arpeggio);
    EXPECT_EQ(editor.browser->progress, (std::vector<std::uint32_t>{250, 500, 750, 1000}));
    // A full catalogue.
    Workplace small("projectload_small",
                    {.multis = 1, .normalVoices = 4, .drumVoices = 2, .waveforms = 1, .arpeggios = 1});
    const auto same = small.open(editor.directory + "all.K2A");
    small.load(same, LoadType_Arpeggio, ContentNumber_All, ContentNumber_All,
               {ProgressValue_End, ContRes_DoNothing, ContentNumber_Void});
    // Here the lack of room is noticed before any work begins, and the answer names what is full.
    EXPECT_EQ(small.browser->loadContent(same, LoadType_Waveform, 1, 1), ContRes_WaveformFull);
    EXPECT_EQ(small.browser->loadContent(same, LoadType_All, 0, 0), ContRes_MixingVoiceFull);
}

// Requests of a client that is out of its mind, within the folder of the test.
TEST(AnyRequest, IsAnsweredOrIgnored) {
    Workplace editor("anyrequest_test");
    editor.storeSong();
    editor.save("a.K2A", SaveType_All);
    ASSERT_NE(editor.browser->openProject("a.K2A"), ProjectId_Void);
    const auto before = fs::current_path();
    // Random requests may carry relative names such as "b.K2A" or "a.wav". From here they end up
    // in the folder that is removed after the test.
    fs::current_path(editor.directory);
    // A fixed seed gives the same requests on each run of a build, so a failure can be repeated.
    std::mt19937 random(1);
    // Small numbers, ids with a special meaning and the values on both sides of the sign bit, so
    // that many requests are nearly valid and get past the first checks.
    const std::uint32_t numbers[] = {0,
                                     1,
                                     2,
                                     3,
                                     7,
                                     8,
                                     9,
                                     10,
                                     12,
                                     17,
                                     21,
                                     42,
                                     43,
                                     300,
                                     SongSampleVoice,
                                     ContentNumber_Temporary,
                                     0x7FFFFFFF,
                                     0x80000000,
                                     ContentNumber_BankDrum,
                                     ContentNumber_Bank4,
                                     ContentNumber_Bank1,
                                     ContentNumber_Unused,
                                     ContentNumber_All,
                                     ContentNumber_Void};
    const char* texts[] = {"", ".", "a.K2A", "b.K2A", "a.wav", "b.aif", "internal", "none/a.K2V", "connect"};
    for (int round = 0; round < 6000; ++round) {
        EvtSrv::MemoryHolder request;
        // Up to five items of random kind, so the server meets requests that are empty, too short,
        // too long or of the wrong type.
        for (auto items = random() % 6; items > 0; --items) {
            if (random() % 3 == 0)
                request.writeString(texts[random() % std::size(texts)]);
            else
                request.write(numbers[random() % std::size(numbers)]);
        }
        EvtSrv::MemoryHolder reply;
        // Half of the requests offer no reply to write into, including those that would normally
        // have an answer.
        editor.browser->sendServerPort(random() % 102, &request, random() % 2 == 0 ? nullptr : &reply,
                                       EvtSrv::EvtBehave_Void);
    }
    // Finishes work that is still going on, so the flag below is final. The directory is changed
    // back before the Workplace removes the folder, which would otherwise be the current one.
    editor.server->stop();
    fs::current_path(before);
    EXPECT_EQ(editor.client->getLoadSaveFlag(), 0);
    // The editor must still be usable after all this, whatever the requests did to its contents.
    editor.store(ContType_Voice, Voice1, "272:Piano", "\1piano");
    EXPECT_EQ(editor.content(ContType_Voice, Voice1), "272:Piano \1piano");
}

TEST(SongLoads, BringTheVoicesAndTheirWaveforms) {
    Workplace editor("songload_test");
    editor.storeSong();
    editor.store(ContType_Song, 1, "Old", "old");
    // Voices of song 1 lie 0x100 behind those of song 0, so this is the mixing voice that song(1)
    // shows.
    editor.store(ContType_Voice, SongMixingVoice + 0x100, "272:Old bass", "old");
    editor.save("songs.K2A", SaveType_Song);
    const auto project = editor.browser->openProject("songs.K2A");

    // To another place, where the waveform gets another number.
    editor.load(project, LoadType_Song, 0, 2, {ProgressValue_End, ContRes_Success, 2});
    // Waveform 1 is still there, so the copy becomes number 2. The voice follows it, both in its
    // name and in the first byte of its data.
    EXPECT_EQ(editor.song(2), "Hit notes,272:Bass bass,272:Waveform 0002 \2noise");
    EXPECT_EQ(File::filesize(editor.root + "/user/contents/current/song/002-Song.smt"), 3u);
    EXPECT_EQ(editor.server->waves.size(), 2u);
    // Song 1 has no sample voice of its own, so the one that song 0 had is reset instead of
    // staying with the new song.
    editor.load(project, LoadType_Song, 1, 0, {ProgressValue_End, ContRes_Success, 0});
    EXPECT_EQ(editor.song(0), "Old old,272:Old bass old,272:Initialized Voice -");
    EXPECT_EQ(editor.song(1), "Old old,272:Old bass old,272:Initialized Voice -");

    // 600 * 1024 = 614400 bytes. There isn't room for this song twice, so loading it to place 2 is
    // refused, but it can replace itself at place 1.
    editor.store(ContType_Song, 1, "Long", std::string(600 * 1024, 'n'));
    editor.save("long.K2A", SaveType_Song);
    const auto longSong = editor.browser->openProject("long.K2A");
    EXPECT_EQ(editor.browser->loadContent(longSong, LoadType_Song, 1, 2), ContRes_SequencerMemoryFull);
    editor.load(longSong, LoadType_Song, 1, 1, {ProgressValue_End, ContRes_Success, 1});

    // The first byte, which was \2 for the copied waveform above, is 255 now. The load only finds
    // out at the voices, after it was accepted.
    editor.store(ContType_Voice, SongSampleVoice + 0x100, "272:Bad", "\377bad");
    editor.save("bad.K2A", SaveType_Song);
    editor.store(ContType_Song, 2, "Mine", "mine");
    const auto now = editor.song(2);
    // Place 2 was refused for the long song with LoadType_Song. This type gets past that, so the
    // load goes on to the bad voice. It then has to leave song 2 and its voices as they were.
    editor.load(editor.browser->openProject("bad.K2A"), LoadType_SongOfAnySize, 1, 2,
                {ProgressValue_ErrorEnd, ContRes_BadFileFormat, ContentNumber_Void});
    EXPECT_TRUE(editor.song(2) == now); // it would be a long message

    // There is only room for multis, whose voices have the same numbers.
    Workplace other("songload_other", instrumentCapacities);
    // On this editor the number belongs to a voice of a multi. Loading a song's voice to it would
    // overwrite that one, so the check at the end matters as much as the refusals.
    other.store(ContType_Voice, SongMixingVoice, "272:Mine", "mine");
    const auto same = other.open(editor.directory + "songs.K2A");
    for (const auto type : {LoadType_Song, LoadType_Pattern, LoadType_SongsAndPatterns})
        EXPECT_EQ(other.browser->loadContent(same, type, 0, 0), ContRes_DoNothing);
    EXPECT_EQ(other.content(ContType_Voice, SongMixingVoice), "272:Mine mine");
}

TEST(SongLoads, ReplaceWaveformsOnlyWhenThereIsRoomForAll) {
    Workplace editor("waveload_test");
    editor.storeSong();
    editor.save("all.K2A", SaveType_All);
    const auto project = editor.browser->openProject("all.K2A");
    editor.load(project, LoadType_Waveform, 1, ContentNumber_Unused, {ProgressValue_End, ContRes_Success, 2});
    EXPECT_EQ(editor.content(ContType_Waveform, 2).substr(0, 7), "0:Noise");
    // The loaded copy has an image of its own and doesn't share that of waveform 1.
    EXPECT_EQ(editor.server->waves.size(), 2u);
    editor.load(project, LoadType_AllWithoutSystem);
    // The full load clears place 2, and the image of the waveform that was there goes with it.
    EXPECT_EQ(editor.server->waves.size(), 1u);
    EXPECT_EQ(editor.content(ContType_Waveform, 2), "0: -");

    // The single place is taken by the image in use. Loading waveform 1 over itself needs room for
    // the new image while the old one is kept, so it fails and the old waveform stays complete.
    editor.server->waveCapacity = 1;
    const auto now = editor.content(ContType_Waveform, 1);
    editor.load(project, LoadType_Waveform, 1, 1,
                {ProgressValue_ErrorEnd, ContRes_WaveMemoryFull, ContentNumber_Void});
    EXPECT_EQ(editor.content(ContType_Waveform, 1), now);
    EXPECT_EQ(editor.server->waves.size(), 1u);
}

} // namespace
