/*
 * Tests the client side of the content server: finding, naming, listing, copying and removing
 * contents, and locating their data files. The fixture first writes the preset catalogues, then
 * starts an EditorInstance on the same root, and the cases talk to its client while they use its
 * server and store to prepare contents. Voice numbers from 0x3F8080 on belong to a multi and one
 * of its parts, as in 0x3F8283 for part 3 of multi 2; 0x3F3C00 plus a part is an alias for that
 * part of the current multi. The last cases cover a client without a server, the hooks for load
 * events, and clients bound to the life of their port manager.
 */
#include "contsrv/configuration.h"
#include "contsrv/tests/editorinstance.h"
#include "contsrv/workmanager.h"
#include "platform/environment.h"

namespace {

using namespace ContSrv;
using ModelSrv::ModelPartId_Void;

// The catalogue files of the presets, which are there before the server is.
struct Presets {
    Presets() {
        // The number before the colon is part of the stored name and comes back with it. The
        // second voice has no file name.
        write("voice.cfg",
              {{0x3F0000, "272:Grand", "grand.vce", 0, {}}, {0x3F0001, "272:Upright", "", 0, {}}});
        write("click_voice.cfg", {{0xFF0000, "0:Click", "click.vce", 0, {}}});
        // These numbers begin at 1, so the place in the table is one less than the number.
        write("arpeggio.cfg", {{1, "303:One", "one.arp", 0, {}}, {2, "303:Two", "two.arp", 0, {}}});
        write("song.cfg", {{0, "Demo", "demo.sng", 0, {}}});
    }
    static void write(const char* file, std::vector<_ContentInfo> records) {
        // The folder must lie under the root that the fixture gives to its EditorInstance, or the
        // server would not find the catalogues.
        Configuration(std::string("/WorkTest/preset/contents/") + file, OpenMode_Write)
            .setContentInfo(std::move(records));
    }
};

class ContentClient : public testing::Test {
protected:
    // The name starts as "-", which remains if the client finds nothing to put there.
    std::string nameOf(_ContType type, std::uint32_t number) {
        std::string name = "-";
        client.getContentName(type, number, name);
        return name;
    }
    std::string pathOf(_ContType type, std::uint32_t number) {
        std::string path = "-";
        client.getDataFilePath(type, number, path);
        return path;
    }
    // The names of a multi's first parts.
    std::string partsOf(std::uint32_t multi) {
        std::string names;
        for (std::uint32_t part = 0; part < 4; ++part) {
            std::string name;
            const auto result = client.getMixingVoiceName(ContType_Multi, multi, part, name);
            // A part without a voice gives no success and appears as "-", so the string keeps one
            // entry for each of the four parts.
            names += (result == ContRes_Success ? name : "-") + " ";
        }
        return names;
    }

    // The order of these members matters: the catalogues have to be written before the server
    // starts, and the reference to the client needs the finished editor.
    Presets presets;
    EditorInstance editor{"/WorkTest"};
    TestClient& client = *editor.client;
};

TEST_F(ContentClient, FindsContentsOfTheUserAndPresets) {
    editor.store(ContType_Voice, 0x3F8283, "272:Part", "part");
    client.setCurrentMultiNumber(ContType_Multi, 2);
    auto& model = *client.getModelRoot();
    // The place is an index into the user's configuration if the table stays null, otherwise into
    // the preset table that is returned. In the user's voices four normal ones and two drums come
    // first, so the only stored voice of a multi is at place 6. The number is also an output: an
    // alias becomes the real number, and arpeggio 2 becomes its place, 1.
    const struct {
        _ContType type;
        std::uint32_t number;
        std::uint16_t place;
        PresetContentsTable* table;
        std::uint32_t resolved;
    } cases[] = {
        {ContType_Voice, 0x3F3C03, 6, nullptr, 0x3F8283},
        {ContType_Voice, 0x3F0803, 3, nullptr, 0x3F0803},
        {ContType_Voice, 0x3F0001, 1, &model.presetVoices, 0x3F0001},
        {ContType_Voice, 0xFF0000, 0, &model.clickVoices, 0xFF0000},
        {ContType_Voice, 0xFF0001, ModelPartId_Void, nullptr, 0xFF0001},
        {ContType_Voice, ContentNumber_Void, ModelPartId_Void, nullptr, ContentNumber_Void},
        {ContType_PresetArpeggio, 2, 1, &model.presetArpeggios, 1},
        {ContType_PresetArpeggio, 0, ModelPartId_Void, nullptr, 0},
        {ContType_PresetSongMixing, 0, 0, &model.presetSongs, 0},
        {ContType_PresetSong, 1, ModelPartId_Void, nullptr, 1},
        {ContType_Multi, 3, 3, nullptr, 3},
        {ContType_Multi, 4, ModelPartId_Void, nullptr, 4},
    };
    for (const auto& c : cases) {
        auto number = c.number;
        PresetContentsTable* table = nullptr;
        EXPECT_EQ(client.getContentId(c.type, number, &table), c.place) << c.type << " " << c.number;
        EXPECT_EQ(table, c.table);
        EXPECT_EQ(number, c.resolved);
        // getContentId may have rewritten the number, so the second call starts from the original
        // again.
        number = c.number;
        if (c.table) {
            // Without a pointer for the table a preset has to count as not found, as its place
            // would otherwise be taken for one in the user's configuration.
            EXPECT_EQ(client.getContentId(c.type, number, nullptr), ModelPartId_Void);
        }
    }
}

TEST_F(ContentClient, NamesWhatIsEmptyAsUsersSeeIt) {
    EXPECT_EQ(nameOf(ContType_Voice, 0x3F0001), "272:Upright");
    // The bank decides on the name of an empty voice: 0x3F28 holds drums.
    EXPECT_EQ(nameOf(ContType_Voice, 0x3F2801), "272:Initialized Drum");
    EXPECT_EQ(nameOf(ContType_Voice, 0x3F8080), "272:Initialized Voice");
    EXPECT_EQ(nameOf(ContType_Multi, 1), "Initialized Multi");
    // The instance has multis 0 to 3. Number 4 does not exist, which is different from being
    // empty, so it gets no name.
    EXPECT_EQ(nameOf(ContType_Multi, 4), "-");
    // The old values show that an empty content still fills in the structure: the number, a file
    // name made from it, and no related files.
    _ContentInfo info{1, "old", "old", 1, {"old"}};
    EXPECT_EQ(client.getContentInformation(ContType_Voice, 0x3F8080, info), ContRes_EmptyContent);
    EXPECT_EQ(info.contentNumber, 0x3F8080);
    EXPECT_EQ(info.fileName, "3F8080-Voice.vce");
    EXPECT_TRUE(info.relatedFiles.empty());

    std::string name = "272:Init:Piano";
    // Prefixes up to the last colon are replaced. A pair of categories becomes 16 times the first
    // plus the second, here 3 * 16 + 2 = 50, and a pair whose first is void is left out.
    Work::addCategoryString(name, 3, 2, ContentNumber_Void, 0);
    EXPECT_EQ(name, "50:Piano");
    // A void second category counts as 0: 1 * 16 + 0 and 2 * 16 + 3 give 16 and 35.
    Work::addCategoryString(name, 1, ContentNumber_Void, 2, 3);
    EXPECT_EQ(name, "16:35:Piano");
}

TEST_F(ContentClient, ListsTheCurrentOwnersVoicesUnderTheirAliases) {
    editor.store(ContType_Voice, 0x3F8181, "272:Second", "2");
    editor.store(ContType_Voice, 0x3F8281, "272:Third", "3");
    client.setCurrentMultiNumber(ContType_Multi, 2);
    std::vector<_ContentInfo> list;
    EXPECT_EQ(client.getContentInfoList(ContType_Voice, list), ContRes_Success);
    std::vector<std::uint32_t> numbers;
    for (const auto& info : list) numbers.push_back(info.contentNumber);
    // Presets come first, then the user's voices and drums, even the empty ones. Of the multis'
    // voices just the one of current multi 2 follows, as 0x3F3C01; the one of multi 1 is missing,
    // as are the click voice and the empty parts.
    EXPECT_EQ(numbers, (std::vector<std::uint32_t>{0x3F0000, 0x3F0001, 0x3F0800, 0x3F0801, 0x3F0802, 0x3F0803,
                                                   0x3F2800, 0x3F2801, 0x3F3C01}));
    EXPECT_EQ(list.back().contentName, "272:Third");
}

TEST_F(ContentClient, TellsItsUsersWhichConfigurationHasChanged) {
    // One context serves two kinds of callback: note records the change, leave deregisters the
    // context while the client is still going through its list.
    struct User {
        std::vector<_ContType> types;
        Work& client;
    } user{{}, client};
    const auto note = [](_ContType type, void* context) {
        static_cast<User*>(context)->types.push_back(type);
    };
    const auto leave = [](_ContType, void* context) {
        static_cast<User*>(context)->client.deregisterCallbackFunction(context);
    };
    std::vector<_ContType> others;
    client.registerCallbackFunction(note, &user);
    client.registerCallbackFunction(leave, &user);
    // This registration comes after leave and has the same context, so it must no longer be called
    // in the round in which leave runs. That is why types ends up with one entry instead of two.
    client.registerCallbackFunction(note, &user);
    // Another context, registered behind those that vanish, must not be skipped in that round and
    // still hears of the next change.
    client.registerCallbackFunction(
        [](_ContType type, void* context) { static_cast<std::vector<_ContType>*>(context)->push_back(type); },
        &others);
    // The last argument decides whether users are told; this change has to go unnoticed.
    client.setContentName(ContType_Multi, 1, "Unannounced", false);
    client.setContentName(ContType_Multi, 1, "Stage", true);
    client.setContentName(ContType_Voice, 0x3F8080, "272:New", true);
    EXPECT_EQ(user.types, std::vector{ContType_Multi});
    EXPECT_EQ(others, (std::vector{ContType_Multi, ContType_Voice}));
    EXPECT_EQ(nameOf(ContType_Voice, 0x3F8080), "272:New");
}

TEST_F(ContentClient, CopiesAllPartsOfAMulti) {
    editor.store(ContType_Voice, 0x3F8080, "A", "a");
    editor.store(ContType_Voice, 0x3F8081, "B", "b");
    editor.store(ContType_Voice, 0x3F8182, "C", "c");
    const auto copyAll = [&](_ContType toType, std::uint32_t to) {
        return client.copyMixingVoice(ContType_Multi, 0, ContentNumber_All, toType, to, ContentNumber_All);
    };
    // Part 2 of multi 1 had voice C. The source has none there, so the copy leaves that part empty
    // instead of keeping the old voice.
    EXPECT_EQ(copyAll(ContType_Multi, 1), ContRes_Success);
    EXPECT_EQ(partsOf(1), "A B - - ");
    // The data file is copied along with the name.
    EXPECT_EQ(editor.content(ContType_Voice, 0x3F8181), "B b");
    EXPECT_EQ(copyAll(ContType_Multi, 4), ContRes_DoNothing);

    // All eight are used, and only the voices that a multi loses make room.
    for (std::uint32_t part = 1; part < 5; ++part) editor.store(ContType_Voice, 0x3F8280 + part, "D", "d");
    // Multi 3 has no voices to give up, so there is no room for the two it would receive.
    EXPECT_EQ(copyAll(ContType_Multi, 3), ContRes_MixingVoiceFull);
    // These copies need no further place although none is free, and must leave A and B in multi 0.
    // If the target were cleared before the source is read, multi 0 would lose them.
    for (const auto type : {ContType_Multi, ContType_Song}) EXPECT_EQ(copyAll(type, 0), ContRes_Success);
    EXPECT_EQ(partsOf(0), "A B - - ");
    // The four D voices go and two arrive, so the number in use falls from eight to six.
    EXPECT_EQ(copyAll(ContType_Multi, 2), ContRes_Success);
    EXPECT_EQ(partsOf(2), "A B - - ");

    EXPECT_EQ(client.removeMixingVoice(ContType_Multi, 2, 0), ContRes_Success);
    EXPECT_EQ(partsOf(2), "- B - - ");
    EXPECT_EQ(client.removeMixingVoice(ContType_Multi, 1, ContentNumber_All), ContRes_Success);
    // The first call has emptied the multi, so nothing is left to remove.
    EXPECT_EQ(client.removeMixingVoice(ContType_Multi, 1, ContentNumber_All), ContRes_DoNothing);
    EXPECT_EQ(partsOf(1), "- - - - ");
    std::uint32_t used;
    std::uint32_t capacity;
    EXPECT_EQ(client.getMixingVoiceSumSync(used, capacity), ContRes_Success);
    // From the six, one went with part 0 of multi 2 and two with multi 1.
    EXPECT_EQ(std::pair(used, capacity), std::pair(3u, 8u));
}

TEST_F(ContentClient, RemovesOnlyContentsOfTheUser) {
    editor.store(ContType_Voice, 0x3F0801, "272:Mine", "mine");
    editor.store(ContType_Voice, 0x3F8080, "272:Part", "part");
    // The list goes in with a preset, an alias, a part without a voice and a voice of the user. It
    // comes back with what was removed: the alias as its real number 0x3F8080, since multi 0 is
    // current, and 0x3F0801.
    std::vector<std::uint32_t> numbers{0x3F0000, 0x3F3C00, 0x3F8085, 0x3F0801};
    EXPECT_EQ(client.removeContents(ContType_Voice, numbers, false), ContRes_Success);
    EXPECT_EQ(numbers, (std::vector<std::uint32_t>{0x3F8080, 0x3F0801}));
    // The place itself remains, with the name of an empty voice and no data file.
    EXPECT_EQ(editor.content(ContType_Voice, 0x3F0801), "272:Initialized Voice -");
    EXPECT_EQ(nameOf(ContType_Voice, 0x3F0000), "272:Grand");
    EXPECT_EQ(client.removeContent(ContType_Voice, 0x3F0000), ContRes_DoNothing);
    // Removing all multis at once is not offered here; the number for all is refused.
    EXPECT_EQ(client.removeContent(ContType_Multi, ContentNumber_All), ContRes_DoNothing);
}

TEST_F(ContentClient, RemovesScratchFilesAlone) {
    for (const auto type : {ContType_System, ContType_Multi})
        for (const auto number : {0u, ContentNumber_Temporary}) {
            // For each type a regular file and its temporary twin are created side by side, so a
            // removal that takes the wrong one, or both, is noticed.
            const auto path = pathOf(type, number);
            File::setFile(path, "x", 1);
            EXPECT_TRUE(File::exists(path));
        }
    EXPECT_EQ(client.removeContent(ContType_System, ContentNumber_Temporary), ContRes_Success);
    EXPECT_EQ(client.removeContent(ContType_Multi, ContentNumber_Temporary), ContRes_Success);
    EXPECT_TRUE(File::exists("/WorkTest/user/contents/current/system.sys"));
    EXPECT_TRUE(File::exists("/WorkTest/user/contents/current/template/000-Template.mlt"));
    EXPECT_FALSE(File::exists("/WorkTest/user/contents/current/tmp_system.sys"));
    EXPECT_FALSE(File::exists("/WorkTest/user/contents/current/template/999-Template.mlt"));
}

TEST_F(ContentClient, KnowsWhereDataFilesAre) {
    const std::string user = "/WorkTest/user/contents/current/";
    const std::string preset = "/WorkTest/preset/contents/";
    // The alias is resolved before the name is built: multi 0 is current, so the file bears the
    // number 3F8081.
    EXPECT_EQ(pathOf(ContType_Voice, 0x3F3C01), user + "voice/3F8081-Voice.vce");
    EXPECT_EQ(pathOf(ContType_Voice, 0x3F0000), preset + "voice/grand.vce");
    // Arpeggio 2 is the second entry of its catalogue, and its file name is taken from there.
    EXPECT_EQ(pathOf(ContType_PresetArpeggio, 2), preset + "arpeggio/two.arp");
    // A preset song's mixing has no entry of its own; its path is that of demo.sng with another
    // extension.
    EXPECT_EQ(pathOf(ContType_PresetSongMixing, 0), preset + "song/demo.smt");
    EXPECT_EQ(pathOf(ContType_Waveform, 0), user + "waveform/0000-Waveform.wfm");
    EXPECT_EQ(pathOf(ContType_Arpeggio, 4), "-");

    const auto grand = preset + "voice/grand.vce";
    // The catalogue lists the file, but it is not on the disk yet, so there is nothing to open.
    EXPECT_FALSE(client.openDataFile(grand.c_str(), OpenMode_Read));
    File::setFixedFile(grand, "grand", 5);
    EXPECT_TRUE(client.openDataFile(grand.c_str(), OpenMode_Read));
    EXPECT_FALSE(client.openDataFile(grand.c_str(), OpenMode_Write));
    EXPECT_FALSE(client.openDataFile(grand.c_str(), OpenMode_ReadWrite));
    // The refused attempts to write must not have cut the file short.
    EXPECT_EQ(File::filesize(grand), 5);
}

TEST_F(ContentClient, GivesBackADataFileAfterAnEdit) {
    editor.store(ContType_Multi, 1, "Stage", "before");
    const auto stage = pathOf(ContType_Multi, 1);
    const auto fresh = pathOf(ContType_Multi, 2);
    // One file exists before the backup and the other does not. Both backups succeed, and
    // restoring the second means removing the file that the edit created.
    for (const auto& path : {stage, fresh}) {
        EXPECT_EQ(client.createBackupDataFile(path.c_str()), ContRes_Success);
        File::setFile(path, "edited", 6);
        EXPECT_EQ(client.restoreBackupDataFile(path.c_str()), ContRes_Success);
    }
    EXPECT_EQ(editor.content(ContType_Multi, 1), "Stage before");
    EXPECT_FALSE(File::exists(fresh));
}

TEST_F(ContentClient, ReadsTheKeybanksOfAWaveform) {
    // The server chooses the number of the new waveform, which has to be 1, as the file is opened
    // under that number next.
    _ContentInfo info{ContentNumber_Unused, "0:Bell", {}, 0, {}};
    std::uint32_t result;
    editor.server->addContentInformation(ContType_Waveform, info, result);
    auto file = client.openWaveformFile(1, OpenMode_Write);
    // Stops the test here, since the file is dereferenced in the next line.
    ASSERT_TRUE(file);
    auto data = file->openWaveformData();
    WaveformData::Keybank keybank;
    keybank.noteHigh = 64;
    keybank.centerNote = 60;
    keybank.sampleBlockCount = 2;
    keybank.sampleRate = 44100;
    // Needs more than 16 bits, so a shortened length would show in the list.
    keybank.sampleLength = 0x12345;
    keybank.flags = 2;
    data->addKeybank(keybank);
    // The data has to go back into the file before the file itself goes back to the client.
    file->closeWaveformData(std::move(data));
    EXPECT_EQ(client.closeWaveformFile(std::move(file)), ContRes_Success);

    // Three old entries have to give way to the single keybank that was stored.
    std::vector<_KeybankListElement> list(3);
    EXPECT_EQ(client.getKeybankList(1, list), ContRes_Success);
    ASSERT_EQ(list.size(), 1);
    EXPECT_EQ(std::tuple(list[0].highestKey, list[0].centerKey, list[0].sampleBlockCount),
              std::tuple(64, 60, 2));
    EXPECT_EQ(std::tuple(list[0].sampleRate, list[0].sampleLength), std::tuple(44100u, 0x12345u));
    // The flags are bits: 2 has the lowest one clear and the second one set.
    EXPECT_EQ(std::tuple(list[0].firstFlag, list[0].secondFlag), std::tuple(false, true));
    EXPECT_EQ(client.getKeybankList(2, list), ContRes_EmptyContent);
    // A failure also empties the list, so the entry of the previous call does not remain.
    EXPECT_TRUE(list.empty());
}

TEST_F(ContentClient, AnswersFailuresWithoutAServer) {
    // The client stays alive after its server is gone and has to answer by itself from here on.
    editor.server.reset();
    std::uint32_t used = 0;
    std::uint32_t capacity = 0;
    EXPECT_EQ(client.getMixingVoiceSumSync(used, capacity), ContRes_DoNothing);
    EXPECT_EQ(client.getLoadSaveFlag(), 0);

    // One attempt without a pause, set before lonely is created, keeps the test from waiting for a
    // server that will not come.
    setEnvironmentVariable("EVTSRV_CONNECT_RETRY_TIMES", "1");
    setEnvironmentVariable("EVTSRV_CONNECT_RETRY_SLEEP_TIME", "0");
    EvtSrv::EventPortManager manager;
    Work lonely(&manager, nullptr);
    std::string text;
    std::vector<_ContentInfo> list;
    EXPECT_EQ(lonely.getContentName(ContType_Voice, 0x3F0800, text), ContRes_ModelError);
    EXPECT_EQ(lonely.getContentInfoList(ContType_Voice, list), ContRes_ModelError);
    EXPECT_EQ(lonely.setContentName(ContType_Voice, 0x3F0800, "Name", true), ContRes_ModelError);
    EXPECT_EQ(lonely.requestOverWriteConfig(ContType_Voice), ContRes_DoNothing);
}

TEST(ContentClientHooks, HearOfLoads) {
    // Each hook appends what it receives to one string, so that order, arguments and number of
    // calls can be compared at once.
    struct Client : Work {
        using Work::Work;
        void postLoadSystem(const char* path, _LoadSystemType type) override {
            heard += std::string(path) + " " + std::to_string(type) + ",";
        }
        void postLoadArpeggio() override { heard += "arpeggio,"; }
        void loadPatternFromSmf(std::uint32_t portIndex, std::uint32_t projectId, const char* path,
                                std::uint32_t a, std::uint32_t b) override {
            heard += std::to_string(portIndex) + std::to_string(projectId) + path + std::to_string(a) +
                     std::to_string(b);
        }
        std::string heard;
    };
    EditorInstance editor("/HookTest");
    Client client(&editor.manager, cmsName);
    EXPECT_EQ(client.heard, "");
    // Looks up the port by the client's name and sends the event there. The comparison at the end
    // does not wait, so the hooks have to run before the sending returns.
    const auto send = [&](std::uint32_t event, EvtSrv::MemoryHolder data) {
        const auto index = editor.server->getClientNumber(cmsName);
        editor.server->sendClientPort(index, event, &data, nullptr, EvtSrv::EvtBehave_Void);
    };
    EvtSrv::MemoryHolder system;
    // The event carries just the kind of load; the path that the hook receives is added by the
    // client.
    system.write<std::uint32_t>(LoadSystemType_Selected);
    send(EvtTyp_PostLoadSystem, system);
    send(EvtTyp_PostLoadArpeggio, EvtSrv::MemoryHolder());
    EvtSrv::MemoryHolder pattern;
    // Values are read in the order in which they are written: port, project, path and two numbers.
    // They are distinct, so "12/a.mid34" would show a swap.
    pattern.write(1u);
    pattern.write(2u);
    pattern.writeString("/a.mid");
    pattern.write(3u);
    pattern.write(4u);
    send(EvtTyp_LoadPatternFromSmf, pattern);
    EXPECT_EQ(client.heard, "/HookTest/user/contents/current/system.sys 1,arpeggio,12/a.mid34");
}

TEST(ContentClients, LiveAsLongAsTheirPortManager) {
    std::optional<EvtSrv::EventPortManager> manager;
    for (const char* root : {"/First", "/Second"}) {
        // The new manager is built in the same storage and so has the address of the old one. A
        // client kept by address alone would still answer for /First in the second round, which
        // the check of the path would reveal.
        manager.emplace();
        Server server(&*manager, EditorInstance::capacities, root, root, true);
        auto& client = WorkManager::getWork(&*manager);
        // Asking twice for the same manager gives the same client.
        EXPECT_EQ(&WorkManager::getWork(&*manager), &client);
        std::string path;
        EXPECT_EQ(client.getDataFilePath(ContType_Multi, 1, path), ContRes_Success);
        EXPECT_TRUE(path.starts_with(root));
        EXPECT_EQ(client.requestOverWriteConfig(ContType_Multi), ContRes_Success);
        manager.reset();
        // The reference is still used after the manager is gone: the client has to notice this and
        // do nothing, although the server object still exists.
        EXPECT_EQ(client.requestOverWriteConfig(ContType_Multi), ContRes_DoNothing);
    }
}

} // namespace
