/*
 * Checks how waveforms of an older project format are read, where the project lies in one file and
 * its sound in a second one beside it. Small builders put together keybank headers, the sound file
 * and a project that points into it. The fixture either hands bare headers to the server's
 * converter or stores both files and opens the project. Loading the sound is a separate, later
 * step: the entry lists are fetched, wave ids are filled in, and the samples then turn up among
 * the server's images under those ids.
 */
#include "appcs/tests/olderfiles.h"
#include "appcs/tests/serverwithmemory.h"
#include "contsrv/waveformdata.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <optional>
#include <random>

namespace ContSrv {

namespace {

using OlderFiles::Record;

// The header of a keybank: addresses have a hexadecimal digit in each byte.
Record& digits(Record& keybank, std::size_t offset, std::uint32_t value) {
    // Goes from the last byte to the first, four bits at a time, so the highest digit ends up in
    // front: 0x12 becomes 0, 0, 0, 0, 0, 0, 1, 2.
    for (std::size_t i = 8; i-- > 0; value >>= 4) keybank[offset + i] = value & 0xF;
    return keybank;
}
Record keybank(std::uint32_t loopStart = 0x12, std::uint32_t loopLength = 8, std::uint32_t length = 8) {
    Record header(64);
    header.put(0, {0, 60, 1, 0}).put(32, {0, 1, 0, 100, 0, 127, 64, 64}).put(58, {70});
    digits(header, 14, loopLength);
    digits(header, 40, loopStart);
    return digits(header, 48, length);
}

// The file with the sound: waveforms of keybanks, each a header and its samples.
using Keybanks = std::vector<std::pair<Record, Record>>;
Record soundFile(const std::vector<Keybanks>& waveforms) {
    // A head of 512 bytes, a slot of 16 for each waveform and a closing 0xFFFFFFFF; the keybanks
    // are appended behind it. With two waveforms the first keybank begins at 512 + 32 + 4 = 548.
    Record file(512 + 16 * waveforms.size() + 4);
    file.text(48, "VSFC").put32(file.size() - 4, 0xFFFFFFFF);
    std::size_t slot = 512;
    for (const auto& keybanks : waveforms) {
        // The size so far is the place of the waveform's first keybank, so the slot has to be
        // filled before anything is appended.
        file.put32(slot, static_cast<std::uint32_t>(file.size()));
        file.put32(slot + 4, static_cast<std::uint32_t>(keybanks.size()));
        slot += 16;
        for (const auto& [header, samples] : keybanks) {
            file.append32(static_cast<std::uint32_t>(samples.size())).append(Record(12)).append(header);
            // Samples are padded to a multiple of 16: 5001 bytes get 7 more, while the outer
            // remainder keeps 48 from getting 16.
            file.append(samples).append(Record((16 - samples.size() % 16) % 16));
        }
    }
    return file;
}

// A project whose waveforms have these places in the file with the sound.
Record projectFile(const std::vector<std::uint32_t>& places) {
    OlderFiles::Contents contents;
    Record data(28);
    for (std::uint32_t i = 0; i < places.size(); ++i) {
        contents.add("WFM", "000:Wave " + std::to_string(i), i);
        // An entry takes 64 bytes: its id at the start, its place in the sound file 32 bytes
        // later.
        data.append32(OlderFiles::Contents::FirstId + i).append(Record(28));
        data.append32(places[i]).append(Record(28));
    }
    return OlderFiles::calvenneFile(contents.setData("WFM", data), OlderFiles::Calvenne);
}

class OlderWaveforms : public testing::Test {
protected:
    OlderWaveforms() {
        const std::lock_guard lock(manager);
        server.emplace(&manager, Capacities{.multis = 1, .normalVoices = 1, .waveforms = 5},
                       "/OlderWaves/Preset", "/OlderWaves/User", true, ClavierType_76);
    }
    // The project goes before the server that made it. The server is stopped before the lock is
    // taken, but destroyed, as it was built, with the manager locked.
    ~OlderWaveforms() override {
        project.reset();
        server->stop();
        const std::lock_guard lock(manager);
        server.reset();
        File::remove("/OlderWaves/*");
    }

    // The table begins with a zero and the number of keybanks in a single byte, so at most 255
    // headers can be counted; no samples follow them.
    std::uint32_t convert(const std::vector<Record>& keybanks, WaveformData& waveform) {
        Data table;
        table.write(std::array{std::uint8_t{0}, static_cast<std::uint8_t>(keybanks.size())}.data(), 2);
        for (const auto& keybank : keybanks) table.write(keybank.data(), keybank.size());
        return server->convertWaveformFromCalvenne(table, waveform);
    }
    static void store(const char* path, const Record& file) {
        File::setFile(path, file.data(), static_cast<std::uint32_t>(file.size()));
    }
    std::uint32_t open(const Record& file, const Record& sound) {
        store("/OlderWaves/old.l7a", file);
        store("/OlderWaves/old.l8a", sound);
        return open();
    }
    std::uint32_t open() {
        std::uint32_t result = ContRes_Void;
        project = server->createProjectFile("/OlderWaves/old.l7a", OpenMode_Read, 1, result);
        return result;
    }

    EvtSrv::EventPortManager manager;
    std::optional<ServerWithMemory> server;
    std::unique_ptr<ProjectFile> project;
};

TEST_F(OlderWaveforms, KeybanksKeepTheirKeysLoudnessAndTuning) {
    auto old = keybank();
    old.put(4, {11}).put(56, {12}).put(60, {3}).put(30, {0x01, 0x3E}).put(32, {0x20});
    digits(digits(old, 6, 2), 22, 0xABCDEF01);
    WaveformData waveform;
    ASSERT_EQ(convert({old}, waveform), ContRes_Success);
    WaveformData::Keybank now;
    ASSERT_EQ(waveform.getKeybank(now, 0), ContRes_Success);
    const std::vector<std::uint8_t> bytes(waveform.getData() + 4, waveform.getData() + 4 + 32);
    EXPECT_EQ(bytes,
              (std::vector<std::uint8_t>{1,  100, 1, 127,  127, 70, 3, 0, 60, 64, 64, 1, 11, 12, 2, 1,
                                         31, 0,   0, 0xFF, 0,   0,  0, 0, 0,  0,  0,  0, 0,  0,  0, 0}));
    EXPECT_EQ(now.sampleRate, 44100u);
    EXPECT_EQ(now.reserved36, 0x10u);
    EXPECT_EQ(now.loopStartPoint, 0x12u);
    EXPECT_EQ(now.loopEndPoint, 0x1Au);
    EXPECT_EQ(now.sampleLength, 0x1Au);
    EXPECT_EQ(now.waveAddresses, (std::array{0xABCDEF01, 0u}));

    // Attenuation runs against volume: 63 gives 0 and 0 gives 127. At the same 48000 Hz, a first
    // rate byte of 66 instead of 65 raises the coarse tune from 64 to 65; a rate of {127, 0} still
    // gives 48000, with the coarse tune at 125.
    const struct {
        int attenuation, pitch[2], rate[2];
        std::uint32_t volume, sampleRate, coarse, fine;
    } cases[] = {
        {63, {1, 0}, {65, 123}, 0, 48000, 64, 64},  {62, {1, 0}, {28, 63}, 3, 5512, 64, 64},
        {0, {1, 0}, {66, 123}, 127, 48000, 65, 64}, {0, {1, 20}, {28, 60}, 127, 5513, 64, 72},
        {0, {0, 0}, {127, 0}, 127, 48000, 125, 67}, {0, {1, 127}, {64, 70}, 127, 44100, 65, 2},
    };
    for (const auto& [attenuation, pitch, rate, volume, sampleRate, coarse, fine] : cases) {
        old.put(0, {attenuation}).put(2, {pitch[0], pitch[1]}).put(38, {rate[0], rate[1]});
        WaveformData waveform;
        ASSERT_EQ(convert({old}, waveform), ContRes_Success);
        waveform.getKeybank(now, 0);
        EXPECT_EQ(now.volume, volume);
        EXPECT_EQ(now.sampleRate, sampleRate);
        EXPECT_EQ(now.coarseTune, coarse) << rate[0];
        EXPECT_EQ(now.fineTune, fine) << rate[0];
    }
}

TEST_F(OlderWaveforms, StereoKeybanksAreMadeOfTwo) {
    auto left = keybank(), right = keybank();
    // A 1 in byte 59 marks half of a pair. Both halves become one keybank with two addresses, so
    // three headers make two keybanks. A half at the end of the table has no partner, and the
    // conversion fails.
    digits(left.put(59, {1}), 22, 5);
    digits(right.put(59, {1}), 22, 6);
    WaveformData waveform;
    ASSERT_EQ(convert({left, right, keybank()}, waveform), ContRes_Success);
    ASSERT_EQ(waveform.getKeybankSum(), 2);
    WaveformData::Keybank now;
    waveform.getKeybank(now, 0);
    EXPECT_EQ(now.sampleBlockCount, 2);
    EXPECT_EQ(now.pan, 64);
    EXPECT_EQ(now.waveAddresses, (std::array{5u, 6u}));
    EXPECT_EQ(convert({keybank(), left}, waveform), ContRes_BadFileFormat);
}

TEST_F(OlderWaveforms, ComeWithTheirSoundOutOfTheFileBesideTheProject) {
    Record samples(5001);
    for (std::size_t i = 0; i < samples.size(); ++i) samples[i] = static_cast<std::uint8_t>(i * 7);
    auto silent = keybank();
    silent.put(31, {0x40});
    const auto sound =
        soundFile({{}, {{keybank(), samples}, {silent, Record(40)}, {keybank(0, 90, 93), {1, 2, 3}}}});
    // The project's first waveform names place 1, with three keybanks, and its second names place
    // 0, with none.
    ASSERT_EQ(open(projectFile({1, 0}), sound), ContRes_Success);
    EXPECT_EQ(project->checkData(), ContRes_Success);
    std::vector<ProjectFile::EntryElement> waveforms, images;
    project->getEntryList(waveforms, ContType_Waveform, ContentNumber_All);
    project->getEntryList(images, ContType_WaveImage, ContentNumber_All);
    ASSERT_EQ(images.size(), 2u);
    ASSERT_EQ(images[0].waves.size(), 3u);
    EXPECT_EQ(images[0].waves[0].imageSize, 5007u);
    for (std::uint32_t i = 0; i < 3; ++i) images[0].waves[i].waveId = 20 + i;
    ASSERT_EQ(project->loadWaveData(waveforms, images), ContRes_Success);

    // Little-endian now; the loop's first samples follow its end.
    auto expected = samples;
    for (std::size_t i = 0; i + 1 < samples.size(); i += 2) std::swap(expected[i], expected[i + 1]);
    // Loop points count samples of two bytes: 0x12 to 0x1A are the bytes 0x24 to 0x34, and three
    // samples from the start are repeated there.
    std::copy_n(expected.begin() + 0x24, 6, expected.begin() + 0x34);
    EXPECT_EQ(server->images[20], std::string(expected.begin(), expected.end()));
    // Byte 31 made this keybank silent, so its 40 bytes are not loaded. It is missing from the
    // converted waveform too, which is why index 1 has id 22 below.
    EXPECT_FALSE(server->images.contains(21));
    EXPECT_EQ(server->images[22], "\2\1\3");

    std::string path;
    ASSERT_EQ(server->getWaveformFileName(waveforms[0].contentNumber, path), ContRes_Success);
    const auto waveform = WaveformFile(path, OpenMode_Read).openWaveformData();
    ASSERT_EQ(waveform->getKeybankSum(), 2);
    WaveformData::Keybank now;
    waveform->getKeybank(now, 1);
    EXPECT_EQ(now.waveIds[0], 22u);
}

TEST_F(OlderWaveforms, WithoutTheirWholeSoundAreRefused) {
    const Keybanks sounds = {{keybank(), Record(100)}};
    const auto whole = soundFile({sounds, sounds});
    ASSERT_EQ(open(projectFile({0, 1}), whole), ContRes_Success);
    EXPECT_EQ(open(projectFile({0, 2}), whole), ContRes_BadFileFormat) << "no such waveform";
    EXPECT_EQ(open(projectFile(std::vector<std::uint32_t>(9, 0)), whole), ContRes_BadFileFormat) << "shared";
    // The whole file has 932 bytes and 7 * 133 is 931, so the last round lacks a single byte of
    // padding and must fail as well.
    for (std::size_t length = 0; length < whole.size(); length += 7)
        EXPECT_NE(open(projectFile({0, 1}), Record(whole.begin(), whole.begin() + length)), ContRes_Success)
            << length;
    for (const auto size : {0x7FFFFFFFu, 0xFFFFFFF0u, 0xFFFFFFFFu}) {
        auto hostile = whole;
        // With two waveforms, 512 + 36 = 548 is the size field of the first keybank; 512 + 4 below
        // is the count of keybanks in the first slot.
        EXPECT_NE(open(projectFile({0}), hostile.put32(512 + 36, size)), ContRes_Success);
        hostile = whole;
        EXPECT_NE(open(projectFile({0}), hostile.put32(512 + 4, size)), ContRes_Success);
    }
    File::remove("/OlderWaves/old.l8a");
    EXPECT_EQ(open(), ContRes_FileNotFound);
}

// A run of its own takes more of them, by SONORAK_MUTATIONS.
TEST_F(OlderWaveforms, SurviveAnyDamage) {
    const char* wanted = std::getenv("SONORAK_MUTATIONS");
    auto stereo = keybank();
    const auto whole =
        soundFile({{{keybank(), Record(100)}, {stereo.put(59, {1}), Record(9)}, {keybank(), Record(9)}}});
    // The fixed seed repeats the same damage on each run.
    std::mt19937 random(1);
    for (auto i = wanted ? std::atoi(wanted) : 500; i > 0; --i) {
        auto sound = whole;
        // One to four bytes behind the head are changed, about a third of them to 0xFF, which
        // favours very large sizes and counts.
        for (auto changes = 1 + random() % 4; changes > 0; --changes)
            sound[512 + random() % (sound.size() - 512)] =
                static_cast<std::uint8_t>(random() % 3 ? random() : 0xFF);
        // Being refused is a valid outcome. A project that opens has to get through the later
        // steps too, without an image larger than the sound file.
        if (open(projectFile({0}), sound) != ContRes_Success) continue;
        project->checkData();
        std::vector<ProjectFile::EntryElement> waveforms, images;
        project->getEntryList(waveforms, ContType_Waveform, ContentNumber_All);
        project->getEntryList(images, ContType_WaveImage, ContentNumber_All);
        project->loadWaveData(waveforms, images);
        for (const auto& [id, image] : server->images) ASSERT_LE(image.size(), sound.size());
    }
}

} // namespace

} // namespace ContSrv
