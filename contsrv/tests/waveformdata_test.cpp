/*
 * Tests the waveform record list, both in memory and as stored through WaveformFile. A waveform is
 * a 4-byte header, with the number of keybanks and a pitch offset table number, followed by
 * records of 68 bytes. The cases check the exact bytes, the shifting of records on insertion and
 * removal, the limit of 256, and a count that does not match the memory behind it. The helpers
 * keybank and notesOf belong together: one marks a record at both ends, the other checks the marks
 * and returns the order as a string.
 */
#include "contsrv/results.h"
#include "contsrv/waveformdata.h"

#include <gtest/gtest.h>

#include <string>

namespace {

using namespace ContSrv;

const std::string path = "/waveform/0001-Waveform.wfm";

// The note goes into the first byte of the record and into the last field, so a record that was
// moved by a wrong distance or only in part is noticed.
WaveformData::Keybank keybank(std::uint8_t note) {
    WaveformData::Keybank keybank;
    keybank.noteLow = note;
    keybank.waveIds[1] = 0x01020300u + note;
    return keybank;
}

// The lowest notes of the keybanks, one after another.
std::string notesOf(const WaveformData& waveform) {
    std::string notes;
    WaveformData::Keybank keybank;
    // The walk ends at the first index that is refused, so the string also shows how many keybanks
    // there are.
    for (std::uint16_t i = 0; waveform.getKeybank(keybank, i) == ContRes_Success; ++i) {
        EXPECT_EQ(keybank.waveIds[1], 0x01020300u + keybank.noteLow);
        notes += static_cast<char>(keybank.noteLow);
    }
    return notes;
}

TEST(WaveformData, IsStoredToTheByte) {
    WaveformData::Keybank record;
    // The fields are numbered in the order of their bytes, from 1 to 68, so each byte of the
    // stored record tells its own offset plus one.
    std::uint8_t next = 1;
    for (auto* field : {&record.noteLow, &record.noteHigh, &record.velocityLow, &record.velocityHigh,
                        &record.volume, &record.pan, &record.flags, &record.reserved7, &record.centerNote,
                        &record.coarseTune, &record.fineTune, &record.sampleBlockCount})
        *field = next++;
    for (auto& field : record.reserved12) field = next++;
    record.loopType = next++;
    for (auto& field : record.reserved16) field = next++;
    // The four bytes of a field count up from the lowest: sampleRate, at offset 32, becomes
    // 0x24232221 and is stored as 33, 34, 35, 36.
    for (auto* field : {&record.sampleRate, &record.reserved36, &record.loopStartPoint, &record.loopEndPoint,
                        &record.sampleLength, &record.waveAddresses[0], &record.waveAddresses[1],
                        &record.waveIds[0], &record.waveIds[1]}) {
        *field = next | (next + 1) << 8 | (next + 2) << 16 | (next + 3) << 24;
        next += 4;
    }
    {
        // The block ends the life of this file object before the path is opened again for reading.
        // The changes are made on the data and reach the file when it is handed back to
        // closeWaveformData.
        WaveformFile file(path, OpenMode_ReadWrite);
        auto data = file.openWaveformData();
        EXPECT_EQ(data->getFreeKeybankSum(), 256);
        EXPECT_EQ(data->addKeybank(record), ContRes_Success);
        EXPECT_EQ(data->setPitchOffsetTableNumber(0x0203), ContRes_Success);
        EXPECT_EQ(file.closeWaveformData(std::move(data)), ContRes_Success);
    }
    // One keybank and the table number 0x0203, both with the low byte first. The length is given
    // because the text contains a zero byte.
    std::string expected("\1\0\3\2", 4);
    for (char i = 1; i <= 68; ++i) expected += i;
    WaveformFile file(path, OpenMode_Read);
    const auto data = file.openWaveformData();
    EXPECT_EQ(std::string(reinterpret_cast<char*>(data->getData()), data->getSize()), expected);
    EXPECT_EQ(data->getPitchOffsetTableNumber(), 0x0203);
    // Data opened for reading refuses changes, and the refused keybank must not be counted either.
    EXPECT_EQ(data->addKeybank(record), ContRes_WriteError);
    EXPECT_EQ(data->getKeybankSum(), 1);
    File::remove(path);
}

TEST(WaveformData, InsertsAndRemovesKeybanksAnywhere) {
    WaveformData waveform;
    for (const char note : {'a', 'b', 'c'}) EXPECT_EQ(waveform.addKeybank(keybank(note)), ContRes_Success);
    EXPECT_EQ(waveform.insertKeybank(keybank('r'), 0), ContRes_Success);
    EXPECT_EQ(waveform.insertKeybank(keybank('s'), 2), ContRes_Success);
    // Index 5 equals the number of keybanks at this point, so the insertion appends.
    EXPECT_EQ(waveform.insertKeybank(keybank('t'), 5), ContRes_Success);
    EXPECT_EQ(notesOf(waveform), "rasbct");
    // From the back, front and middle: "rasbct" becomes "rasbc", "asbc" and "abc", before the last
    // one is replaced by x.
    EXPECT_EQ(waveform.removeKeybank(5), ContRes_Success);
    EXPECT_EQ(waveform.removeKeybank(0), ContRes_Success);
    EXPECT_EQ(waveform.removeKeybank(1), ContRes_Success);
    EXPECT_EQ(waveform.setKeybank(keybank('x'), 2), ContRes_Success);
    EXPECT_EQ(notesOf(waveform), "abx");
    EXPECT_EQ(waveform.getSize(), 4u + 3 * 68);

    WaveformData::Keybank untouched = keybank('u');
    // Index 3 is the first without a keybank. An insertion there would still append, so 4 is the
    // first index it refuses.
    EXPECT_EQ(waveform.getKeybank(untouched, 3), ContRes_DoNothing);
    EXPECT_EQ(waveform.setKeybank(untouched, 3), ContRes_DoNothing);
    EXPECT_EQ(waveform.insertKeybank(untouched, 4), ContRes_DoNothing);
    EXPECT_EQ(waveform.removeKeybank(3), ContRes_DoNothing);
    EXPECT_EQ(untouched.noteLow, 'u');
}

TEST(WaveformData, TakesNoMoreThan256Keybanks) {
    WaveformData waveform;
    for (int i = 0; i < 256; ++i) EXPECT_EQ(waveform.addKeybank(keybank(1)), ContRes_Success);
    EXPECT_EQ(waveform.getFreeKeybankSum(), 0);
    EXPECT_EQ(waveform.addKeybank(keybank(2)), ContRes_DoNothing);
    // The limit holds for an insertion at the front too, where no new index would give it away.
    EXPECT_EQ(waveform.insertKeybank(keybank(2), 0), ContRes_DoNothing);
}

TEST(WaveformData, ThatAnnouncesMoreThanItHoldsIsNeverReadBeyondItsEnd) {
    // There is room for the header and one keybank, but the count is set to 3. Index 1 lies within
    // the count and beyond the memory, hence a seek error instead of the refusal for an index that
    // is too high.
    WaveformData waveform(OpenMode_ReadWrite, 4 + 68);
    waveform.getData()[0] = 3;
    WaveformData::Keybank keybank;
    EXPECT_EQ(waveform.getKeybank(keybank, 0), ContRes_Success);
    EXPECT_EQ(waveform.getKeybank(keybank, 1), ContRes_SeekError);
    EXPECT_EQ(waveform.addKeybank(keybank), ContRes_SeekError);
    // Removing the first keybank would have to move up the two that are announced behind it, so it
    // fails as well.
    EXPECT_EQ(waveform.removeKeybank(0), ContRes_SeekError);
    // A single byte cannot hold the header, and the count is then taken as 0.
    EXPECT_EQ(WaveformData(OpenMode_Read, 1).getKeybankSum(), 0);
}

} // namespace
