/*
 * Sets up a complete editor inside a test: a server that keeps wave images in a map, a client that
 * records save progress, and helpers that store contents and turn them into text for comparison.
 * Contents are stored and read through the client's calls, so the text shows both the catalogue's
 * name and the file's bytes. Progress comes in as events, and a test can block until a save has
 * ended. Start and stop follow a fixed order, since server and client both work on the port
 * manager.
 */
#pragma once

#include "contsrv/saveloadjobs.h"
#include "contsrv/waveformdata.h"
#include "contsrv/work.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <gtest/gtest.h>

#include <condition_variable>
#include <mutex>
#include <optional>

// A content server with wave memory, whose voices name their waveform in their first byte. 0xFF is none.
class TestServer : public ContSrv::Server {
public:
    using Server::LoadWaveParameter;
    using Server::Parameter;
    using Server::SaveProjectParameter;
    using Server::SaveWaveParameter;
    using Server::Server;
    using Server::wakeupSaveLoadThread;

    // Calls stop() while the map and the overrides below still exist. After this body the map is
    // destroyed and virtual calls no longer reach this class.
    ~TestServer() override { stop(); }

    std::uint32_t exchangeWaveformNumber(ContSrv::Data& voice,
                                         const ContSrv::ProjectFile::WaveformNumbers& numbers) override {
        // The size is checked first because the first byte is read next. A number without an entry
        // stays as it is and still succeeds; with an entry from 1 to 3, a voice beginning with 1
        // then begins with 3. The result must fit into one byte.
        if (voice.getSize() == 0 || *voice.getData() == 0xFF) return ContSrv::ContRes_BadFileFormat;
        const auto found = numbers.find(*voice.getData());
        if (found != numbers.end()) *voice.getData() = static_cast<std::uint8_t>(found->second);
        return ContSrv::ContRes_Success;
    }
    std::uint32_t setWaveInfoToKeybank(ContSrv::WaveformData& waveform,
                                       const std::vector<ContSrv::ProjectFile::_WaveInfo>& waves) override {
        ContSrv::WaveformData::Keybank keybank;
        for (std::uint16_t i = 0; i < waves.size(); ++i) {
            // Wave i belongs to keybank i. The keybank is fetched before its id is replaced, so
            // that its other values survive being written back.
            waveform.getKeybank(keybank, i);
            keybank.waveIds[0] = waves[i].waveId;
            waveform.setKeybank(keybank, i);
        }
        return ContSrv::ContRes_Success;
    }
    std::uint32_t getWaveInfoFromKeybank(ContSrv::WaveformData& waveform,
                                         std::vector<ContSrv::ProjectFile::_WaveInfo>& waves) override {
        ContSrv::WaveformData::Keybank keybank;
        // The first index that has no keybank ends the loop, so the waves come out in keybank
        // order.
        for (std::uint16_t i = 0; waveform.getKeybank(keybank, i) == ContSrv::ContRes_Success; ++i)
            waves.push_back({keybank.sampleLength, keybank.waveIds[0], 0});
        return ContSrv::ContRes_Success;
    }
    std::uint32_t sendWaveImageToMemory(const void* block, std::uint32_t size, std::uint32_t waveId,
                                        std::uint32_t offset) override {
        // Replacing needs an image that reaches at least to the offset, otherwise the string
        // throws. getWaveId() provides that by giving the image its full size; an unknown id
        // starts as an empty image here and takes only offset 0.
        waves[waveId].replace(offset, size, static_cast<const char*>(block), size);
        return ContSrv::ContRes_Success;
    }
    std::uint32_t receiveWaveImageFromMemory(void* block, std::uint32_t size, std::uint32_t waveId,
                                             std::uint32_t offset) override {
        // Copies no more than the image has left, so the rest of a larger block stays untouched.
        // An offset behind the end throws.
        waves[waveId].copy(static_cast<char*>(block), size, offset);
        return ContSrv::ContRes_Success;
    }
    std::uint32_t getDimmSize() override { return 0x100000; }
    std::uint32_t getUnusedDimmSize() override { return 0x100000; }
    void clearDimm() override { waves.clear(); }
    std::uint32_t getWaveId(std::uint32_t size) override {
        // A full memory is answered with WaveId_Void, which a test can bring about by lowering
        // waveCapacity.
        if (waves.size() >= waveCapacity) return ContSrv::WaveId_Void;
        // The map is sorted, so its last key is the highest id in use: with 1 and 4 taken the next
        // is 5. Gaps are not filled, but the highest id is given again once it has been released.
        const auto id = waves.empty() ? 1 : waves.rbegin()->first + 1;
        waves[id].resize(size);
        return id;
    }
    void releaseWaveId(std::uint32_t waveId) override { waves.erase(waveId); }
    // Ends as its two numbers tell.
    std::uint32_t saveWaveImage(std::uint32_t, ContSrv::GenericWaveFile&, std::uint32_t sourceWaveform,
                                std::uint32_t keybankIndex, std::uint32_t& progress) override {
        // The keybank index comes back as the progress and the source waveform as the result, so a
        // test chooses both through its arguments.
        progress = keybankIndex;
        return sourceWaveform;
    }

    std::map<std::uint32_t, std::string> waves; // by id
    std::size_t waveCapacity = 100;
};

// A client that keeps the progress of loads and saves.
class TestClient : public ContSrv::Work {
public:
    struct Progress {
        std::uint32_t projectId;
        std::uint32_t value;
        std::uint32_t result;
        bool operator==(const Progress&) const = default;
    };

    using Work::Work;

    std::uint32_t receiveMain(const char* sender, std::uint32_t event, EvtSrv::MemoryHolder* data,
                              EvtSrv::MemoryHolder* reply) override {
        if (event != ContSrv::EvtTyp_ProgressSave) return Work::receiveMain(sender, event, data, reply);
        const std::lock_guard lock(m_mutex);
        // The values inside braces are evaluated from left to right, so the three reads take
        // project, value and result in the order in which they lie in the event.
        m_progress.push_back(
            {data->read<std::uint32_t>(), data->read<std::uint32_t>(), data->read<std::uint32_t>()});
        m_changed.notify_all();
        return EvtSrv::EvtRes_Success;
    }

    // Waits until a save has ended and answers with what.
    Progress waitForEnd(std::uint32_t projectId) {
        std::unique_lock lock(m_mutex);
        Progress end{};
        // Looks through the whole record, so an end that came before this call is found as well.
        // If a project has ended more than once, the last recorded end is returned. There is no
        // time limit: without an end the test hangs.
        m_changed.wait(lock, [&] {
            for (const auto& progress : m_progress)
                if (progress.projectId == projectId && progress.value >= ContSrv::ProgressValue_End)
                    end = progress;
            return end.value > 0;
        });
        return end;
    }

private:
    std::mutex m_mutex;
    std::condition_variable m_changed;
    std::vector<Progress> m_progress;
};

// Any other client: keeps the types of the events that it gets and their first items.
class EventListener : public EvtSrv::EventPort {
public:
    using EventPort::EventPort;

    std::uint32_t receiveMain(const char*, std::uint32_t event, EvtSrv::MemoryHolder* data,
                              EvtSrv::MemoryHolder*) override {
        // Takes the first 32-bit item out of the event, so each event sent here must carry data.
        events.emplace_back(event, data->read<std::uint32_t>());
        return EvtSrv::EvtRes_Success;
    }
    std::uint32_t connectAs(const char* name) {
        return connect(ContSrv::Interface::PortName, name, nullptr, nullptr, EvtSrv::ConBehave_Void);
    }

    std::vector<std::pair<std::uint32_t, std::uint32_t>> events;
};

// The low byte is 0x80 or more for a mixing voice and less for a sample voice. Songs lie 0x100
// apart, so the third song's mixing voice is 0x3F8281.
inline constexpr std::uint32_t SongMixingVoice = 0x3F8081; // of the first song
inline constexpr std::uint32_t SongSampleVoice = 0x3F8001;

// What one editor has of the content services: a port manager, a server and a client.
struct EditorInstance {
    // Tests rely on these numbers for slots and for what is full. Mixing voices begin at slot 4 +
    // 2 = 6 and sample voices at 6 + 8 = 14, so another count of voices shifts them.
    static constexpr ContSrv::Capacities capacities{.multis = 4,
                                                    .masters = 4,
                                                    .performances = 4,
                                                    .normalVoices = 4,
                                                    .drumVoices = 2,
                                                    .mixingVoices = 8,
                                                    .sampleVoices = 4,
                                                    .waveforms = 6,
                                                    .arpeggios = 4,
                                                    .patterns = 3,
                                                    .songs = 3,
                                                    .remotes = 4};

    explicit EditorInstance(std::string root, ContSrv::Capacities room = capacities)
        : root(std::move(root)), room(room) {
        start();
    }
    ~EditorInstance() {
        // Server and client go first, so that neither still uses the files being removed. The star
        // takes all that lies below root, so two editors alive at once need different roots unless
        // they are to share files.
        stop();
        ContSrv::File::remove(root + "/*");
    }

    void start() {
        // The server comes first, so that it is there when the client is made.
        server.emplace(&manager, room, (root + "/preset").c_str(), (root + "/user").c_str(), true);
        client.emplace(&manager, "Port_Editor");
    }
    void stop() {
        // Comes before the lock: a server thread that needed the manager in order to finish could
        // not get it while it is held here. The server must exist, and the destructor calls stop()
        // too, so a test that stops the editor has to start it again.
        server->stop();
        const std::lock_guard lock(manager);
        client.reset();
        server.reset();
    }

    // Stores a content as its editors do.
    void store(ContSrv::_ContType type, std::uint32_t number, const char* name, std::string_view bytes) {
        std::string path;
        EXPECT_EQ(client->getDataFilePath(type, number, path), ContSrv::ContRes_Success);
        auto file = client->openDataFile(path.c_str(), ContSrv::OpenMode_Write);
        auto data = file->openData();
        data->write(bytes.data(), bytes.size());
        // The buffer goes back to its file before the file goes back to the client. A failed
        // expectation does not end the method, so later steps still run.
        EXPECT_EQ(file->closeData(std::move(data)), ContSrv::ContRes_Success);
        EXPECT_EQ(client->closeDataFile(std::move(file), type), ContSrv::ContRes_Success);
        EXPECT_EQ(client->setContentName(type, number, name, true), ContSrv::ContRes_Success);
    }
    // The name and the bytes of a content; "-" for what isn't there.
    std::string content(ContSrv::_ContType type, std::uint32_t number) {
        // The results are not looked at: a name that isn't found leaves the dash, and a file that
        // can't be opened gives the second one. Nothing at all reads as "- -".
        std::string text = "-";
        client->getContentName(type, number, text);
        std::string path;
        client->getDataFilePath(type, number, path);
        const auto file = client->openDataFile(path.c_str(), ContSrv::OpenMode_Read);
        const auto data = file ? file->openData() : nullptr;
        return text + " " +
               (data ? std::string(reinterpret_cast<char*>(data->getData()), data->getSize()) : "-");
    }

    // The first song, with two voices and the waveform that one of them plays.
    void storeSong() {
        using namespace ContSrv;
        // Puts the image straight into the server under id 1, with the same 5000 bytes that the
        // keybank below states as its sample length.
        server->waves[1] = std::string(5000, 'w');
        EXPECT_EQ(client->setContentName(ContType_Waveform, 1, "0:Noise", true), ContRes_Success);
        auto file = client->openWaveformFile(1, OpenMode_Write);
        auto waveform = file->openWaveformData();
        WaveformData::Keybank keybank;
        keybank.sampleLength = 5000;
        keybank.waveIds[0] = 1;
        waveform->addKeybank(keybank);
        file->closeWaveformData(std::move(waveform));

        store(ContType_Voice, SongMixingVoice, "272:Bass", "bass");
        // The first byte, 1, names the waveform stored above, which is where
        // exchangeWaveformNumber() looks for it.
        store(ContType_Voice, SongSampleVoice, "272:Waveform 0001", "\1noise");
        std::vector<std::uint32_t> waveforms{1};
        EXPECT_EQ(client->setRelatedWaveformFiles(SongSampleVoice, waveforms, true), ContRes_Success);
        store(ContType_Song, 0, "Hit", "notes");
        // Written past the client, under the name that song 0 has for its mixing. The length 3
        // leaves out the terminator.
        File::setFile(root + "/user/contents/current/song/000-Song.smt", "mix", 3);
    }
    // A song with its voices.
    std::string song(std::uint32_t number) {
        // Song 1, for example, is looked up with the voices 0x3F8181 and 0x3F8101.
        return content(ContSrv::ContType_Song, number) + "," +
               content(ContSrv::ContType_Voice, SongMixingVoice + 0x100 * number) + "," +
               content(ContSrv::ContType_Voice, SongSampleVoice + 0x100 * number);
    }

    std::string root;
    ContSrv::Capacities room;
    // Declared before server and client, so that it is destroyed after them.
    EvtSrv::EventPortManager manager;
    std::optional<TestServer> server;
    std::optional<TestClient> client;
};

// Some contents of each kind, to be put into an editor and found again.
inline constexpr std::uint32_t Voice1 = 0x3F0801, Voice2 = 0x3F0802, Multi1Part1 = 0x3F8180;
// All three voices name waveform 1 in their first byte, and the mixed one, 0x3F8180, is a voice of
// multi 1.
inline void storeContents(EditorInstance& editor) {
    using namespace ContSrv;
    editor.store(ContType_Voice, Voice1, "272:Piano", "\1piano");
    editor.store(ContType_Voice, Voice2, "272:Organ", "\1organ");
    editor.store(ContType_Voice, Multi1Part1, "272:Mixed", "\1mixed");
    editor.store(ContType_Multi, 1, "Stage", "stage");
    editor.store(ContType_Performance, 2, "112:Duo", "duo");
    editor.store(ContType_Arpeggio, 3, "303:Up", "up");
}
inline std::string contents(EditorInstance& from) {
    using namespace ContSrv;
    return from.content(ContType_Voice, Voice1) + "," + from.content(ContType_Voice, Voice2) + "," +
           from.content(ContType_Voice, Multi1Part1) + "," + from.content(ContType_Multi, 1) + "," +
           from.content(ContType_Performance, 2) + "," + from.content(ContType_Arpeggio, 3);
}
// What contents() gives when everything is found unchanged. It has to follow the names, bytes and
// order used in the two functions above. A waveform renumbered on the way would show as another
// first byte.
inline constexpr char stored[] =
    "272:Piano \1piano,272:Organ \1organ,272:Mixed \1mixed,Stage stage,112:Duo duo,303:Up up";
