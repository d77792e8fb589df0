/*
 * Tests the writing and reading of WAVE and AIFF files, mostly with one set of cases that runs for
 * both formats through their common base class. A case gets a writer from create, hands samples to
 * writeImage and judges the outcome twice: by the raw bytes on disk, through stored and u32At, and
 * by a second object opened on the same path. Damaged and foreign files are put together as byte
 * strings and placed there with store. Because one path serves all of this, the steps of a case
 * depend on their order. The plain tests at the end run without the fixture and remove the file
 * themselves.
 */
#include "base/bytewriter.h"
#include "contsrv/aiffile.h"
#include "contsrv/wavfile.h"

#include <gtest/gtest.h>

#include <functional>
#include <numeric>
#include <string>
#include <vector>

namespace {

using namespace ContSrv;

const std::string path = "/wavefile/sample";

struct Kind {
    const char* name;
    std::function<std::unique_ptr<RiffWaveFile>(std::uint32_t openMode)> open;
    std::uint32_t fileSize;      // of 1000 frames, mono, with a loop
    std::uint32_t imagePosition; // of the first sample
};

// Of the 2128 bytes 2000 are samples, which leaves 44 before them and 84 after; for AIFF it is 54
// and 70. The cases derive the sizes they expect from these numbers.
const Kind wave = {"WAVE", [](auto mode) { return std::make_unique<WavFile>(path, mode, 1); }, 2128, 44};
const Kind aiff = {"AIFF", [](auto mode) { return std::make_unique<AifFile>(path, mode, 1); }, 2124, 54};

class WaveFiles : public testing::TestWithParam<Kind> {
protected:
    ~WaveFiles() override { File::remove("/wavefile/*"); }

    // Returns a writer that is ready for writeImage: initImageReadWrite comes last, when format,
    // length and loop are set. The values differ from one another, so that fields mixed up on
    // their way to the disk and back show. With no frames the loop end wraps to 0xFFFFFFFF.
    std::unique_ptr<RiffWaveFile> create(std::uint16_t channels, std::uint32_t frames) {
        auto file = GetParam().open(OpenMode_Write);
        file->setSampleBlockCount(channels);
        file->setBitsPerSample(16);
        file->setSampleRate(44100);
        file->setNoteLow(12);
        file->setNoteHigh(99);
        file->setVelocityLow(3);
        file->setVelocityHigh(120);
        file->setVolume(93);
        file->setCenterNote(65);
        file->setFineTune(40);
        file->setLoopType(GenericWaveFile::LoopType_Forward);
        file->setLoopStartPoint(20);
        file->setLoopEndPoint(frames - 1);
        file->setSampleLength(frames);
        file->initImageReadWrite();
        return file;
    }
};

// Reads the file anew on each call, even while a writer still has it open, so it shows what has
// reached the disk by then.
std::string stored() {
    std::string bytes(File::filesize(path), 0);
    File(path, OpenMode_Read).fread(bytes.data(), 1, bytes.size());
    return bytes;
}

void store(std::string_view bytes) {
    File::setFile(path, bytes.data(), bytes.size());
}

// The bytes are copied out because the position need not be aligned. They are turned round for
// big-endian files alone, so the host is taken to be little-endian.
std::uint32_t u32At(std::size_t position, Endian::Type order) {
    std::uint32_t value;
    std::memcpy(&value, stored().data() + position, 4);
    if (order == Endian::Big) Endian::reverse(&value, 4, 1);
    return value;
}

// Reads the image to its end, in blocks that don't divide it.
std::vector<std::uint16_t> readSamples(GenericWaveFile& file, Endian::Type order) {
    std::vector<std::uint16_t> samples, block(7);
    file.initImageReadWrite();
    for (;;) {
        // The request is one byte larger than the block and is renewed each time, as readImage
        // replaces it with the number of bytes delivered. The odd byte has to be rounded off: 15
        // bytes would overrun the 14 of the block and split a sample.
        std::uint32_t size = 2 * 7 + 1;
        EXPECT_EQ(file.readImage(block.data(), size, order), ContRes_Success);
        // The end of the image is a success with size 0, not an error.
        if (size == 0) return samples;
        samples.insert(samples.end(), block.begin(), block.begin() + size / 2);
    }
}

TEST_P(WaveFiles, AreWrittenInBlocksAndReadBackSampleBySampleInBothByteOrders) {
    for (const auto order : {Endian::Little, Endian::Big}) {
        for (const std::uint16_t channels : {1, 2}) {
            std::vector<std::uint16_t> samples(1000 * channels);
            // This start keeps the two bytes of each block's first sample different: in steps of
            // 512 they are 0xFA01, 0xFC01, 0xFE01 and, after the wrap at 16 bits, 0x0001. A swap
            // of the bytes can therefore be seen below.
            std::iota(samples.begin(), samples.end(), std::uint16_t{0xFA01});
            auto file = create(channels, 1000);
            for (std::size_t i = 0; i < samples.size(); i += 512) {
                // A copy is written, since writeImage may swap bytes in the caller's buffer and
                // samples is still needed for the comparison after reading.
                std::vector<std::uint16_t> block(samples.begin() + i, samples.end());
                block.resize(512); // the last one offers more than there is
                // The size goes in as bytes offered and comes back as bytes taken. The second mono
                // block offers 1024, but only 488 samples are left, so 976 come back.
                std::uint32_t size = 1024;
                EXPECT_EQ(file->writeImage(block.data(), size, order), ContRes_Success);
                EXPECT_EQ(size, std::min<std::size_t>(512, samples.size() - i) * 2);
                // The buffer comes back changed exactly when its byte order is not that of the
                // file.
                EXPECT_EQ(block[0] == samples[i], order == file->getEndian());
            }
            // The writer is still open and finalize has not been called, so the last block itself
            // must have completed the file.
            const auto whole = stored();
            std::uint32_t size = 1024;
            // A full file takes nothing more, says so with size 0 and leaves the caller's samples
            // unswapped, which the comparison after reading relies on.
            EXPECT_EQ(file->writeImage(samples.data(), size, order), ContRes_Success);
            EXPECT_EQ(size, 0u);
            EXPECT_EQ(stored(), whole);
            EXPECT_EQ(whole.size(), GetParam().fileSize + 2000 * (channels - 1));
            // The size field of the container leaves out the 8 bytes of its own id and size.
            EXPECT_EQ(u32At(4, file->getEndian()), whole.size() - 8);

            auto read = GetParam().open(OpenMode_Read);
            EXPECT_EQ(read->getResult(), ContRes_Success);
            EXPECT_TRUE(read->isLoadableFormat());
            EXPECT_EQ(readSamples(*read, order), samples);
            EXPECT_EQ(read->getSampleBlockCount(), channels);
            EXPECT_EQ(read->getSampleRate(), 44100u);
            EXPECT_EQ(read->getSampleLength(), 1000u);
            EXPECT_EQ(read->getNoteLow(), 12);
            EXPECT_EQ(read->getNoteHigh(), 99);
            EXPECT_EQ(read->getVelocityLow(), 3);
            EXPECT_EQ(read->getVelocityHigh(), 120);
            EXPECT_EQ(read->getVolume(), 93);
            EXPECT_EQ(read->getCenterNote(), 65);
            EXPECT_EQ(read->getFineTune(), 40);
            EXPECT_EQ(read->getLoopType(), GenericWaveFile::LoopType_Forward);
            EXPECT_EQ(read->getLoopStartPoint(), 20u);
            EXPECT_EQ(read->getLoopEndPoint(), 999u);
            // In memory each channel needs 6 bytes, or three 16-bit samples, more than in the
            // file: 2006 for mono and 4012 for stereo.
            EXPECT_EQ(read->getImageSizeInMemory(), (2000u + 6) * channels);
        }
    }
}

TEST_P(WaveFiles, ArePlayedFromAnyFrameOn) {
    std::vector<std::uint16_t> samples(200);
    std::iota(samples.begin(), samples.end(), std::uint16_t{0});
    auto block = samples;
    std::uint32_t size = 400;
    // The writer is a temporary and is gone at the end of this statement, before the file is
    // opened for reading.
    create(2, 100)->writeImage(block.data(), size, Endian::Little);

    auto file = GetParam().open(OpenMode_Read);
    // Frame 98 of 100 stereo frames begins at byte 392 and sample 196. Two frames are left, so the
    // request for 400 bytes gets 8.
    EXPECT_EQ(file->seekImage(98), ContRes_Success);
    EXPECT_EQ(file->getCurrentPosition(), 98u * 4);
    size = 400;
    EXPECT_EQ(file->readImageForPlay(block.data(), size, Endian::Little), ContRes_Success);
    EXPECT_EQ(size, 8u);
    EXPECT_EQ(block[0], samples[196]);
    // A frame beyond the end counts as the end. Four times this number does not fit into 32 bits,
    // so the limit must hold before or despite the multiplication.
    EXPECT_EQ(file->seekImage(0xFFFFFFFF), ContRes_Success);
    EXPECT_EQ(file->getReadWriteRemainSize(), 0u);
}

TEST_P(WaveFiles, ThatEndEarlyAreMadeWhole) {
    std::vector<std::uint16_t> samples(300, 0x1234);
    std::uint32_t size = 600;
    auto file = create(1, 1000);
    // Only 300 of the 1000 announced frames are written. finalize then has to correct length and
    // sizes: 700 missing frames make the file 1400 bytes shorter.
    EXPECT_EQ(file->writeImage(samples.data(), size, file->getEndian()), ContRes_Success);
    EXPECT_EQ(file->finalize(), ContRes_Success);
    // A second call has to leave the finished file as it is.
    EXPECT_EQ(file->finalize(), ContRes_Success);
    EXPECT_EQ(stored().size(), GetParam().fileSize - 1400);
    EXPECT_EQ(u32At(4, file->getEndian()), stored().size() - 8);

    auto read = GetParam().open(OpenMode_Read);
    EXPECT_EQ(read->getSampleLength(), 300u);
    EXPECT_EQ(read->getLoopStartPoint(), 20u);
    EXPECT_EQ(readSamples(*read, read->getEndian()), samples);
}

TEST_P(WaveFiles, WithoutSoundAreWhole) {
    std::uint32_t size = 100;
    std::uint16_t samples[50];
    // With a length of 0 nothing is taken, yet the chunks around the samples are written: 128
    // bytes for WAVE and 124 for AIFF.
    EXPECT_EQ(create(1, 0)->writeImage(samples, size, Endian::Little), ContRes_Success);
    EXPECT_EQ(size, 0u);
    EXPECT_EQ(stored().size(), GetParam().fileSize - 2000);
}

TEST_P(WaveFiles, ThatAreDamagedNeverPassForGoodOnes) {
    std::vector<std::uint16_t> samples(1000, 0x1234);
    std::uint32_t size = 2000;
    auto file = create(1, 1000);
    const auto order = file->getEndian();
    EXPECT_EQ(file->writeImage(samples.data(), size, order), ContRes_Success);
    const auto whole = stored();

    // Opens the file afresh and asks for its whole image in one read. A failure to open is
    // returned at once. A failure to read must also set the size to 0, or a caller could take old
    // buffer contents for sound.
    const auto readFirstBlock = [&] {
        const auto file = GetParam().open(OpenMode_Read);
        if (file->getResult() != ContRes_Success) return file->getResult();
        std::uint32_t size = 2000;
        file->initImageReadWrite();
        const auto result = file->readImage(samples.data(), size, order);
        EXPECT_EQ(size, result == ContRes_Success ? 2000u : 0u);
        return result;
    };
    EXPECT_EQ(readFirstBlock(), ContRes_Success);
    const auto dataPosition = GetParam().imagePosition;
    // The cuts leave nothing, one byte less than the 12 of the container header, a piece of the
    // first chunk, one byte less than all that precedes the samples, no samples, and all but the
    // last byte.
    for (const auto length : {0u, 11u, 30u, dataPosition - 1, dataPosition, dataPosition + 1999}) {
        store(std::string_view(whole).substr(0, length));
        EXPECT_NE(readFirstBlock(), ContRes_Success) << length;
    }
    // Chunks that would lead backwards.
    for (const auto position : {std::size_t{16}, whole.find(order == Endian::Little ? "data" : "SSND") + 4}) {
        auto hostile = whole;
        // This is the offset of the most significant byte, so position + 3 - sign is the least
        // significant one. The size becomes 0xFFFFFFF8, which is -8 if signed; with the 8 bytes of
        // the chunk header added, a reader that wraps at 32 bits would stay on the same chunk
        // forever.
        const auto sign = order == Endian::Little ? 3 : 0;
        hostile.replace(position, 4, "\xFF\xFF\xFF\xFF");
        hostile[position + 3 - sign] = '\xF8';
        store(hostile);
        EXPECT_EQ(readFirstBlock(), ContRes_BadFileFormat) << position;
    }
}

TEST_P(WaveFiles, LackChunksThatWereNeverSet) {
    auto file = GetParam().open(OpenMode_Write);
    std::uint16_t sample = 0;
    std::uint32_t size = 2;
    EXPECT_EQ(file->writeImage(&sample, size, Endian::Big), ContRes_DoNothing);
    file->setSampleBlockCount(1);
    file->setBitsPerSample(16);
    file->setSampleLength(1);
    file->initImageReadWrite();
    size = 2;
    // Channels, bits and length are known now, but the sample rate is still not set, and the write
    // is refused as before.
    EXPECT_EQ(file->writeImage(&sample, size, Endian::Big), ContRes_DoNothing);

    // Twelve bytes without a chunk open successfully for both formats, so success alone does not
    // mean that there is sound to load; isLoadableFormat has to be asked too. The getters then
    // give their defaults.
    store("RIFF????????");
    auto read = GetParam().open(OpenMode_Read);
    EXPECT_EQ(read->getResult(), ContRes_Success);
    EXPECT_FALSE(read->isLoadableFormat());
    EXPECT_EQ(read->getVolume(), 127);
    EXPECT_EQ(read->getFineTune(), 64);
    EXPECT_EQ(read->getLoopType(), GenericWaveFile::LoopType_None);
    EXPECT_EQ(read->getSampleLength(), 0u);
}

// The generated name becomes the last part of the test's name, as in
// All/WaveFiles.WithoutSoundAreWhole/AIFF.
INSTANTIATE_TEST_SUITE_P(All, WaveFiles, testing::Values(wave, aiff),
                         [](const auto& kind) { return kind.param.name; });

using BSTD::ByteWriter;

TEST(WavFile, ReadsWhatOtherProgramsWrite) {
    // Chunks of odd length are followed by a padding byte in one round and by none in the other;
    // the next chunk has to be found either way.
    for (const bool isPadded : {true, false}) {
        ByteWriter bytes(std::endian::little);
        bytes.text("RIFF").u32(0).text("WAVE").text("LIST").u32(3).text("abc").fill(isPadded);
        bytes.text("fmt ").u32(18).u16(1).u16(1).u32(96000).u32(192000).u16(2).u16(16).u16(0);
        // The second byte is a signed detune in cents: 0xCE is -50, and 64 - 50 * 64 / 100 gives
        // the fine tune of 32.
        bytes.text("inst").u32(7).u8(61).u8(0xCE).u8(0xFD).u8(1).u8(2).u8(3).u8(4).fill(isPadded);
        bytes.text("smpl").u32(36 + 48).fill(28).u32(2).u32(0);
        // Both loops take 24 bytes, which adds up to the 48 in the chunk size. The first one
        // counts, with 11 and 12 rather than 101 and 102.
        for (const std::uint32_t loop : {10, 100}) bytes.u32(loop).u32(0).u32(loop + 1).u32(loop + 2).fill(8);
        // A second format chunk behind the samples must not displace the first.
        bytes.text("data").u32(4).u16(0x1122).u16(0x3344).text("fmt ").u32(16).fill(16);
        store({reinterpret_cast<const char*>(bytes.view().data()), bytes.size()});

        WavFile file(path, OpenMode_Read, 1);
        EXPECT_TRUE(file.isLoadableFormat());
        EXPECT_EQ(file.getSampleRate(), 96000u);
        EXPECT_EQ(file.getCenterNote(), 61);
        EXPECT_EQ(file.getFineTune(), 32);
        EXPECT_EQ(file.getVolume(), 123);
        EXPECT_EQ(file.getVelocityHigh(), 4);
        EXPECT_EQ(file.getLoopType(), GenericWaveFile::LoopType_Forward);
        EXPECT_EQ(file.getLoopStartPoint(), 11u);
        EXPECT_EQ(file.getLoopEndPoint(), 12u);
        EXPECT_EQ(readSamples(file, Endian::Little), (std::vector<std::uint16_t>{0x1122, 0x3344}));
    }
    File::remove(path);
}

TEST(AifFile, FindsMarkersBehindNamesOfAnyLength) {
    for (const std::string name : {"", "a", "ab", "beg loop", "beginning", "the beginning of the loop"}) {
        for (const std::uint16_t markers : {1, 2, 3}) {
            ByteWriter marks;
            marks.u16(markers);
            // With markers at 3 the chunk announces one more than it holds, and the first two
            // still have to be found. A name and its length byte are filled up to an even size:
            // "ab" takes 1 + 2 + 1 bytes, "a" takes 1 + 1.
            for (std::uint16_t i = 1; i <= std::min<int>(markers, 2); ++i)
                marks.u16(i).u32(i * 100).u8(name.size()).text(name).fill(name.size() % 2 == 0);
            ByteWriter bytes;
            bytes.text("FORM").u32(0).text("AIFF").text("COMM").u32(18).u16(1).u32(500).u16(16).fill(10);
            bytes.text("MARK").u32(marks.size()).bytes(marks.view()).text("SSND").u32(1008).fill(1008);
            store({reinterpret_cast<const char*>(bytes.view().data()), bytes.size()});
            AifFile file(path, OpenMode_Read, 1);
            // One marker makes no loop, so the points span the whole sound, from 0 to its 500
            // frames.
            EXPECT_EQ(file.getLoopStartPoint(), markers < 2 ? 0u : 100u) << name;
            EXPECT_EQ(file.getLoopEndPoint(), markers < 2 ? 500u : 200u) << name;
            EXPECT_EQ(file.getImageSize(), 1000u);
        }
    }
    File::remove(path);
}

TEST(AifFile, KeepsEveryRate) {
    for (const auto rate : {1u, 8000u, 44100u, 65535u, 65536u, 88200u, 96000u, 192000u, 0xFFFFFFFFu}) {
        AifFile file(path, OpenMode_Write, 1);
        // Another rate is set first, so that anything it leaves behind in the 10-byte field of the
        // format would spoil the next one.
        file.setSampleRate(192000);
        file.setSampleRate(rate);
        EXPECT_EQ(file.getSampleRate(), rate);
    }
    File::remove(path);
}

} // namespace
