/*
 * Sends loads and saves of sample files through the server's save and load thread, then checks the
 * waveforms, the images and what is left after a failure. Each of these jobs goes through run(),
 * which wraps it, hands it over and blocks until it has ended. Meanwhile the client collects the
 * progress that the job reports, and may answer it with a request to cancel. The images land in
 * the strings of ServerWithMemory, from where a later save takes them again.
 */
#include "appcs/genericwavesaveloader.h"
#include "appcs/tests/serverwithmemory.h"
#include "contsrv/aiffile.h"
#include "contsrv/saveloadjobs.h"
#include "contsrv/waveformdata.h"
#include "contsrv/wavfile.h"
#include "contsrv/work.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <gtest/gtest.h>

#include <numeric>
#include <optional>
#include <semaphore>

namespace ContSrv {

namespace {

const std::string root = "/StationWavesTest";

// Lets the test wait for another job.
struct AwaitedJob : ServerWithMemory::Parameter {
    // The base is initialised first, so the port index is read before the job is moved into the
    // member. Inside the parentheses both names mean the arguments.
    AwaitedJob(std::unique_ptr<Parameter> job, std::binary_semaphore& done)
        : Parameter(job->clientPortIndex), job(std::move(job)), done(done) {}
    std::uint32_t getProjectId() const override { return job->getProjectId(); }
    void run(Server& server) override {
        job->run(server);
        // Released only after the whole job has run, so whoever waits sees its final state.
        done.release();
    }

    std::unique_ptr<Parameter> job;
    std::binary_semaphore& done;
};

// Keeps the progress, and cancels as soon as a project has come this far.
class Client : public Work {
public:
    using Work::Work;

    // The two progress events are read here, and other events go on to Work. Their data hold the
    // project id, the progress, for a load also the content number, and last the result. The reads
    // must keep this order, because each one moves on in the data.
    std::uint32_t receiveMain(const char* sender, std::uint32_t event, EvtSrv::MemoryHolder* data,
                              EvtSrv::MemoryHolder* reply) override {
        if (event != EvtTyp_ProgressSave && event != EvtTyp_ProgressLoad)
            return Work::receiveMain(sender, event, data, reply);
        EvtSrv::MemoryHolder id;
        id.write(data->read<std::uint32_t>());
        progress.push_back(data->read<std::uint32_t>());
        if (event == EvtTyp_ProgressLoad) number = data->read<std::uint32_t>();
        result = data->read<std::uint32_t>();
        // With cancelAt at ProgressValue_End the two conditions exclude each other, so nothing is
        // cancelled. With 300, the first progress of at least 300 that is still below the end
        // sends the request.
        if (progress.back() >= cancelAt && progress.back() < ProgressValue_End)
            sendServerPort(Request_CancelSave, &id, reply, EvtSrv::EvtBehave_Void);
        return EvtSrv::EvtRes_Success;
    }

    std::vector<std::uint32_t> progress;
    std::uint32_t number = 0;
    std::uint32_t result = 0;
    std::uint32_t cancelAt = ProgressValue_End;
};

class StationServerWaves : public testing::Test {
protected:
    StationServerWaves() {
        const std::lock_guard lock(manager);
        // Room for three waveforms: the tests use 1 and 2 as valid numbers and 99 as one that has
        // no place.
        server.emplace(&manager, Capacities{.multis = 1, .normalVoices = 1, .waveforms = 3},
                       (root + "/preset").c_str(), (root + "/user").c_str(), true, ClavierType_88);
        client.emplace(&manager, "Port_Editor");
    }
    ~StationServerWaves() override {
        // The server stops before the client goes, because a running job still reports to the
        // client's port.
        server->stop();
        const std::lock_guard lock(manager);
        client.reset();
        server.reset();
        File::remove(root + "/*");
    }

    static std::string read(const std::string& path) {
        std::string bytes(File::filesize(path), 0);
        File(path, OpenMode_Read).fread(bytes.data(), 1, bytes.size());
        return bytes;
    }

    // Answers the progress that the load ended with.
    std::uint32_t load(std::unique_ptr<GenericWaveFile> file, std::uint32_t waveform,
                       std::uint32_t key = ContentNumber_All) {
        // 7 and 8 are the wave ids for the two channels. The tests find the first channel in
        // images[7], and both numbers in the keybank's addresses.
        return run(std::make_unique<ServerWithMemory::LoadWaveParameter>(
            server->getClientPortIndex("Port_Editor"), std::move(file), 7, 8, waveform, key, 0));
    }
    std::uint32_t save(std::unique_ptr<GenericWaveFile> file, std::uint32_t waveform, std::uint32_t keybank) {
        return run(std::make_unique<ServerWithMemory::SaveWaveParameter>(
            server->getClientPortIndex("Port_Editor"), std::move(file), waveform, keybank));
    }
    // Answers the last progress that the job reported. The old progress is cleared before the job
    // is handed over, since the job may report at once. The semaphore lives on this stack, which
    // is why the function can't return before the job has released it. Progress must never go
    // back, and the client's flag for loading and saving must be 0 again at the end.
    std::uint32_t run(std::unique_ptr<ServerWithMemory::Parameter> job) {
        client->progress.clear();
        std::binary_semaphore done(0);
        server->wakeupSaveLoadThread(std::make_unique<AwaitedJob>(std::move(job), done));
        done.acquire();
        EXPECT_EQ(client->getLoadSaveFlag(), 0);
        EXPECT_TRUE(std::ranges::is_sorted(client->progress));
        return client->progress.back();
    }

    EvtSrv::EventPortManager manager;
    std::optional<ServerWithMemory> server;
    std::optional<Client> client;
};

// Writes a 16-bit file whose samples count up from 1, so that each position in an image can be
// recognised by its value. In stereo the channels alternate: the first gets 1, 3, 5 and the second
// 2, 4, 6. The loop runs from frame 4 to the end, and the notes are 0 to 127 around 50, which the
// keybank tests expect to find again.
template <typename FileType>
std::string writeSample(const std::string& path, std::uint16_t channels, std::uint32_t frames) {
    FileType file(path, OpenMode_Write, 1);
    file.setSampleBlockCount(channels);
    file.setBitsPerSample(16);
    file.setSampleRate(48000);
    file.setNoteLow(0);
    file.setNoteHigh(127);
    file.setCenterNote(50);
    file.setLoopType(GenericWaveFile::LoopType_Forward);
    file.setLoopStartPoint(4);
    file.setLoopEndPoint(frames);
    file.setSampleLength(frames);
    file.initImageReadWrite();
    std::vector<std::uint16_t> samples(channels * frames);
    std::iota(samples.begin(), samples.end(), std::uint16_t{1});
    auto size = static_cast<std::uint32_t>(samples.size() * 2);
    EXPECT_EQ(file.writeImage(samples.data(), size, Endian::Little), ContRes_Success);
    return path;
}

TEST_F(StationServerWaves, MoveASampleFileIntoAWaveformAndOut) {
    for (const std::uint16_t channels : {1, 2}) {
        const auto wave = writeSample<WavFile>(root + "/kick.wav", channels, 5000);
        const auto aiff = writeSample<AifFile>(root + "/kick.aif", channels, 5000);
        // Images only grow, so those of the mono round would otherwise still be there in the
        // stereo round.
        server->images.clear();
        EXPECT_EQ(load(std::make_unique<WavFile>(wave, OpenMode_Read, 1), 2), ProgressValue_End);
        EXPECT_EQ(client->number, 2u);
        std::string name;
        client->getContentName(ContType_Waveform, 2, name);
        EXPECT_EQ(name, "kick.wav");
        // The loop's first samples follow its end.
        const auto& image = server->images[7];
        // One channel has 5000 samples of 2 bytes, and 3 more samples follow: 10000 + 6 bytes. The
        // size is the same in stereo, since each channel has its own image.
        ASSERT_EQ(image.size(), 10006u);
        // The loop starts at frame 4, which is byte 8, so the 6 bytes from there are repeated
        // after byte 10000.
        EXPECT_EQ(image.substr(10000), image.substr(8, 6));
        // Byte 2 is the low byte of the channel's second sample: 2 in mono, and 3 in stereo, where
        // the second channel has taken the 2.
        EXPECT_EQ(image[2], 1 + channels);

        EXPECT_EQ(save(std::make_unique<WavFile>(root + "/out.wav", OpenMode_Write, 2), 2, 0),
                  ProgressValue_End);
        EXPECT_EQ(read(root + "/out.wav"), read(wave));
        EXPECT_EQ(save(std::make_unique<AifFile>(root + "/out.aif", OpenMode_Write, 2), 2, 0),
                  ProgressValue_End);
        // In stereo the samples alone take 20000 bytes, so there the comparison ends among them.
        EXPECT_EQ(read(root + "/out.aif").substr(0, 10054), read(aiff).substr(0, 10054));
        // Frees the number for the next round; a load into an existing waveform would add a
        // keybank to it.
        client->removeContent(ContType_Waveform, 2);
    }
}

TEST_F(StationServerWaves, PutTheNewestKeybankFirst) {
    const auto sample = writeSample<WavFile>(root + "/a.wav", 2, 10);
    // The first load takes its notes from the file, the second sets all three to 36.
    for (const std::uint32_t key : {ContentNumber_All, 36u})
        EXPECT_EQ(load(std::make_unique<WavFile>(sample, OpenMode_Read, 1), 1, key), ProgressValue_End);
    std::string path;
    ASSERT_EQ(server->getWaveformFileName(1, path), ContRes_Success);
    const auto waveform = WaveformFile(path, OpenMode_ReadWrite).openWaveformData();
    // Key 36 was loaded last and is expected at index 0, before the keybank with the file's own
    // notes.
    const std::uint8_t notes[2][3] = {{36, 36, 36}, {0, 127, 50}};
    for (std::uint16_t i = 0; i < 2; ++i) {
        WaveformData::Keybank keybank;
        ASSERT_EQ(waveform->getKeybank(keybank, i), ContRes_Success);
        EXPECT_EQ(keybank.noteLow, notes[i][0]);
        EXPECT_EQ(keybank.noteHigh, notes[i][1]);
        EXPECT_EQ(keybank.centerNote, notes[i][2]);
        EXPECT_EQ(keybank.sampleRate, 48000u);
        EXPECT_EQ(keybank.waveAddresses, (std::array{7u, 8u}));
    }

    std::vector<ProjectFile::_WaveInfo> waves;
    EXPECT_EQ(server->getWaveInfoFromKeybank(*waveform, waves), ContRes_Success);
    // Two keybanks with two channels each give four entries, keybank by keybank. So waves[3] is
    // the second channel of keybank 1, and its new id must turn up in waveIds[1] there.
    ASSERT_EQ(waves.size(), 4u);
    EXPECT_EQ(waves[1].waveId, 8u);
    waves[3].waveId = 9;
    EXPECT_EQ(server->setWaveInfoToKeybank(*waveform, waves), ContRes_Success);
    WaveformData::Keybank keybank;
    waveform->getKeybank(keybank, 1);
    EXPECT_EQ(keybank.waveIds[1], 9u);
    waves.pop_back(); // half a stereo sound
    EXPECT_EQ(server->setWaveInfoToKeybank(*waveform, waves), ContRes_BadFileFormat);
    // Five entries are one too many for the two stereo keybanks, as three were one too few.
    waves.resize(5);
    EXPECT_EQ(server->setWaveInfoToKeybank(*waveform, waves), ContRes_BadFileFormat);
}

TEST_F(StationServerWaves, LeaveNothingOfALoadThatFailsOrIsCancelled) {
    const auto sample = writeSample<WavFile>(root + "/a.wav", 1, 9000);
    const auto bytes = read(sample);
    // After a failed load the client must have been told the result and no content number, and
    // waveform 1 must have no file.
    const auto expectNothing = [&](std::uint32_t result) {
        EXPECT_EQ(client->result, result);
        EXPECT_EQ(client->number, ContentNumber_Void);
        std::string path;
        EXPECT_NE(server->getWaveformFileName(1, path), ContRes_Success);
    };
    client->cancelAt = 300;
    // A cancel isn't an error: the result stays ContRes_Success, and only the progress tells that
    // the load was broken off.
    EXPECT_EQ(load(std::make_unique<WavFile>(sample, OpenMode_Read, 1), 1), ProgressValue_CancelEnd);
    expectNothing(ContRes_Success);
    client->cancelAt = ProgressValue_End;
    // Cuts the file to 9000 bytes, although its 9000 samples of 2 bytes need 18000, so its header
    // promises more than is there.
    File::setFile(sample, bytes.data(), 9000);
    EXPECT_EQ(load(std::make_unique<WavFile>(sample, OpenMode_Read, 1), 1), ProgressValue_ErrorEnd);
    expectNothing(ContRes_BadFileFormat);
    AifFile longest(root + "/long.aif", OpenMode_Write, 1);
    // One sample over the limit is enough to be refused. No samples are written, and the server is
    // called directly instead of through the thread.
    longest.setSampleLength(GenericWaveSaveLoader::SampleLength_Max + 1);
    EXPECT_EQ(server->loadWaveImage(0, longest, 1, 1, 1, ContentNumber_All, 0), ContRes_WaveImageTooLong);
    // The file is still cut here, yet the result is about the waveform's number, so this is found
    // out before the missing samples.
    EXPECT_EQ(load(std::make_unique<WavFile>(sample, OpenMode_Read, 1), 99), ProgressValue_ErrorEnd);
    expectNothing(ContRes_WaveformFull);

    // A waveform that was there keeps its keybanks.
    File::setFile(sample, bytes.data(), bytes.size());
    EXPECT_EQ(load(std::make_unique<WavFile>(sample, OpenMode_Read, 1), 1), ProgressValue_End);
    std::string path;
    ASSERT_EQ(server->getWaveformFileName(1, path), ContRes_Success);
    const auto waveform = read(path);
    // A second load would add a keybank to the file; cancelled, it must leave every byte as it
    // was.
    client->cancelAt = 300;
    EXPECT_EQ(load(std::make_unique<WavFile>(sample, OpenMode_Read, 1), 1), ProgressValue_CancelEnd);
    EXPECT_EQ(read(path), waveform);
}

TEST_F(StationServerWaves, LeaveNoFileOfASaveThatFailsOrIsCancelled) {
    load(std::make_unique<WavFile>(writeSample<WavFile>(root + "/a.wav", 1, 9000), OpenMode_Read, 1), 1);
    const struct {
        // The first save is cancelled on its way. Then come a keybank and a waveform that don't
        // exist, since the one load made only keybank 0 of waveform 1, and last a number beyond
        // the server's three waveforms, which has a result of its own.
        std::uint32_t waveform, keybank, cancelAt, progress, result;
    } saves[] = {{1, 0, 300, ProgressValue_CancelEnd, ContRes_Success},
                 {1, 1, ProgressValue_End, ProgressValue_ErrorEnd, ContRes_EmptyContent},
                 {2, 0, ProgressValue_End, ProgressValue_ErrorEnd, ContRes_EmptyContent},
                 {99, 0, ProgressValue_End, ProgressValue_ErrorEnd, ContRes_DoNothing}};
    for (const auto& [waveform, keybank, cancelAt, progress, result] : saves) {
        client->cancelAt = cancelAt;
        EXPECT_EQ(save(std::make_unique<WavFile>(root + "/out.wav", OpenMode_Write, 1), waveform, keybank),
                  progress);
        EXPECT_EQ(client->result, result);
        // The file was opened for writing before the job ran, so a job that ends early has to see
        // to it that none remains.
        EXPECT_FALSE(File::exists(root + "/out.wav"));
    }
}

} // namespace

} // namespace ContSrv
