/*
 * Turns single audio files into waveforms and back, with a server, a client and a Work object in
 * one process on one port manager. Work plays the other program that leaves a sample in the
 * storage folder. The client has the server load or save it and waits until the end is reported;
 * Work then looks at the names, keybanks and files that came of it. Requests refused at once
 * report no end, so the tests do not wait for them.
 */
#include "appcs/stationserver.h"
#include "contsrv/storage.h"
#include "contsrv/wavfile.h"
#include "contsrv/work.h"
#include "platform/environment.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <gtest/gtest.h>

#include <condition_variable>
#include <filesystem>
#include <mutex>
#include <optional>

namespace ContSrv {

namespace {

namespace fs = std::filesystem;

// Reports may arrive on another thread than the test's, so the result is handed over under a
// mutex. There is room for one result and wait() takes it out again, so each load or save has to
// be waited for before the next one starts.
class Client : public Storage {
public:
    using Storage::Storage;

    void progressLoad(std::uint32_t, std::uint32_t progress, std::uint32_t result, std::uint32_t) override {
        end(progress, result);
    }
    void progressSave(std::uint32_t, std::uint32_t progress, std::uint32_t result) override {
        end(progress, result);
    }
    std::uint32_t wait() {
        std::unique_lock lock(m_mutex);
        // The predicate also covers a result that came before the wait began. There is no time
        // limit: without a result this blocks for good.
        m_changed.wait(lock, [&] { return m_result != ContRes_Void; });
        return std::exchange(m_result, ContRes_Void);
    }

private:
    void end(std::uint32_t progress, std::uint32_t result) {
        if (progress < ProgressValue_End) return;
        const std::lock_guard lock(m_mutex);
        m_result = result;
        m_changed.notify_all();
    }

    std::mutex m_mutex;
    std::condition_variable m_changed;
    std::uint32_t m_result = ContRes_Void;
};

class SampleFiles : public testing::Test {
protected:
    SampleFiles() {
        fs::remove_all(root);
        fs::create_directories(directory);
        const std::lock_guard lock(manager);
        server.emplace(&manager, Capacities{.multis = 1, .normalVoices = 1, .waveforms = 3},
                       (root / "preset").c_str(), (root / "user").c_str(), true, ClavierType_88);
        client.emplace(&manager, false);
        work.emplace(&manager, "Port_Work");
    }
    ~SampleFiles() override {
        // Stopped before the lock is taken; the three objects then go under the lock, in the
        // reverse order of their making.
        server->stop();
        const std::lock_guard lock(manager);
        work.reset();
        client.reset();
        server.reset();
        File::remove(root.string() + "*");
        fs::remove_all(root);
    }

    // As an audio program leaves it there.
    std::string writeSample(std::uint16_t channels) {
        std::string path;
        std::uint32_t result;
        // Given a folder, Work picks the name itself: 000.wav at first, and 001.wav while that one
        // exists.
        auto file = work->createWaveFile("./", path, result);
        if (!file) return {};
        file->setSampleBlockCount(channels);
        file->setBitsPerSample(16);
        file->setSampleRate(48000);
        file->setNoteLow(36);
        file->setNoteHigh(71);
        file->setCenterNote(50);
        file->setFineTune(70);
        file->setLoopType(GenericWaveFile::LoopType_Forward);
        file->setLoopStartPoint(10);
        file->setLoopEndPoint(90);
        file->setSampleLength(100);
        file->initImageReadWrite();
        // A hundred samples of 16 bits for each channel: 200 bytes for mono, 400 for stereo.
        std::vector<std::uint16_t> samples(100 * channels, 7);
        auto size = static_cast<std::uint32_t>(samples.size() * 2);
        EXPECT_EQ(file->writeImage(samples.data(), size, Endian::Little), ContRes_Success);
        // False keeps the file; true would delete it on closing.
        EXPECT_EQ(work->closeWaveFile(std::move(file), false), ContRes_Success);
        return fs::path(path).filename();
    }

    const fs::path root = fs::temp_directory_path() / ("samplefiles_test" + std::to_string(processId()));
    const fs::path directory = root / "user/contents/storage";
    EvtSrv::EventPortManager manager;
    std::optional<StationServer> server;
    std::optional<Client> client;
    std::optional<Work> work;
};

TEST_F(SampleFiles, BecomeWaveformsAndComeBackSilent) {
    for (const std::uint16_t channels : {1, 2}) {
        const auto sample = writeSample(channels);
        std::uint32_t id;
        ASSERT_EQ(client->loadGenericFormat(sample.c_str(), LoadType_Wave, id, 1, ContentNumber_All, 0),
                  ContRes_Success);
        ASSERT_EQ(client->wait(), ContRes_Success);
        std::string name;
        work->getContentName(ContType_Waveform, 1, name);
        EXPECT_EQ(name, sample);
        std::vector<_KeybankListElement> keybanks;
        ASSERT_EQ(work->getKeybankList(1, keybanks), ContRes_Success);
        ASSERT_EQ(keybanks.size(), 1u);
        EXPECT_EQ(keybanks[0].centerKey, 50);
        EXPECT_EQ(keybanks[0].sampleLength, 100u);

        for (const auto& [saved, type] : {std::pair{"out.wav", SaveType_Wave}, {"out.AIF", SaveType_Aiff}}) {
            ASSERT_EQ(client->saveGenericFormat(saved, type, id, 1, 0), ContRes_Success);
            ASSERT_EQ(client->wait(), ContRes_Success);
            std::uint32_t result;
            const auto file = work->openWaveFile(saved, result);
            ASSERT_TRUE(file) << saved;
            EXPECT_TRUE(file->isLoadableFormat());
            EXPECT_EQ(file->getSampleBlockCount(), channels);
            EXPECT_EQ(file->getSampleRate(), 48000u);
            EXPECT_EQ(file->getCenterNote(), 50);
            EXPECT_EQ(file->getFineTune(), 70);
            EXPECT_EQ(file->getLoopStartPoint(), 10u);
            EXPECT_EQ(file->getLoopEndPoint(), 90u);
            file->initImageReadWrite();
            // Filled with 1 beforehand, so the zeros expected below must have been read from the
            // file. The 7s that were loaded do not come back, because this server saves silence of
            // the right length.
            std::vector<std::uint16_t> samples(100 * channels, 1);
            std::uint32_t size = 200 * channels;
            EXPECT_EQ(file->readImage(samples.data(), size, Endian::Little), ContRes_Success);
            EXPECT_EQ(samples, std::vector<std::uint16_t>(100 * channels, 0));
        }
        // Frees slot 1, into which the second round loads its stereo sample.
        work->removeContent(ContType_Waveform, 1);
    }
}

TEST_F(SampleFiles, AreRefusedWithoutTrouble) {
    std::uint32_t id;
    std::uint32_t result;
    std::string path;
    EXPECT_EQ(client->loadGenericFormat("none.wav", LoadType_Wave, id, 1, 0, 0), ContRes_OpenError);
    EXPECT_EQ(client->loadGenericFormat("a.mid", LoadType_Song, id, 1, 0, 0), ContRes_DoNothing);
    // The request is accepted although slot 2 is empty; the error only comes as the result of the
    // save. Afterwards no load or save may be flagged as running, and no file may be left in the
    // folder.
    EXPECT_EQ(client->saveGenericFormat("a.wav", SaveType_Wave, id, 2, 0), ContRes_Success);
    EXPECT_EQ(client->wait(), ContRes_EmptyContent);
    EXPECT_EQ(work->getLoadSaveFlag(), 0);
    EXPECT_TRUE(fs::is_empty(directory));

    const struct {
        const char* path;
        std::uint32_t result;
    } files[] = {{nullptr, ContRes_IllegalFileName},
                 {"none.wav", ContRes_StatError},
                 {"../storage", ContRes_IllegalFileName}};
    for (const auto& [name, expected] : files) {
        EXPECT_FALSE(work->openWaveFile(name, result));
        EXPECT_EQ(result, expected);
    }
    const auto sample = writeSample(1);
    EXPECT_EQ(sample, "000.wav");
    // The path has to name a folder, so the name of an existing file is refused.
    EXPECT_FALSE(work->createWaveFile(sample.c_str(), path, result));
    EXPECT_EQ(result, ContRes_NotDirectory);
    EXPECT_FALSE(work->createWaveFile(std::string(248, 'a').c_str(), path, result));
    EXPECT_EQ(result, ContRes_FileNameTooLong);
    EXPECT_FALSE(work->createGenericWaveFile("a.aiff", OpenMode_Write, result));
    EXPECT_EQ(result, ContRes_IllegalFileName);

    auto second = work->createWaveFile("./", path, result);
    EXPECT_TRUE(path.ends_with("/001.wav"));
    // True deletes the file on closing, even one that was opened for reading as in the next line,
    // so the folder is empty at the end.
    EXPECT_EQ(work->closeWaveFile(std::move(second), true), ContRes_Success);
    EXPECT_EQ(work->closeWaveFile(work->openWaveFile("000.wav", result), true), ContRes_Success);
    EXPECT_EQ(work->closeWaveFile(nullptr, true), ContRes_DoNothing);
    EXPECT_TRUE(fs::is_empty(directory));
}

} // namespace

} // namespace ContSrv
