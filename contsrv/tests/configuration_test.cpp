/*
 * Writes and reads configuration files of contents through Configuration and compares them as
 * bytes and as records. The fixture puts bytes at one fixed path and removes the files after each
 * test. Its transcript catches the messages printed on the way, which the tests check as well.
 */
#include "base/tests/debuggertranscript.h"
#include "contsrv/configuration.h"
#include "contsrv/results.h"

#include <gtest/gtest.h>

namespace {

using namespace ContSrv;
using namespace std::string_literals;

const std::string path = "/configuration/voice.cfg";

class ContentConfiguration : public testing::Test {
protected:
    ~ContentConfiguration() override { File::remove("/configuration/*"); }

    // "-" tells a file that can't be opened from an empty one, which gives "".
    static std::string fileBytes() {
        const auto data = DataFile(path, OpenMode_Read).openData();
        return data ? std::string(reinterpret_cast<char*>(data->getData()), data->getSize()) : "-";
    }
    static std::vector<_ContentInfo> read(const std::string& bytes) {
        File::setFile(path, bytes.data(), static_cast<std::uint32_t>(bytes.size()));
        return Configuration(path, OpenMode_Read).getContentInfo();
    }

    DebuggerTranscript messages;
};

// Behind "PChd" come the header's length, 4, and the count of records, 2. The first record has
// 0x17 = 23 bytes: number 4, flag 1 and three texts of 6 with their zeros. The second has 4 + 1 +
// 5 + 1 = 11. "5.vce" needs a literal of its own, or "\0" and "5" would make one octal escape; the
// s keeps the zeros inside.
const auto fiveAndSeven = "PChd\0\0\0\4\0\0\0\2"
                          "Entr\0\0\0\x17\0\0\0\5\1Piano\0"
                          "5.vce\0"
                          "w.wfm\0"
                          "Entr\0\0\0\x0B\0\0\0\7\0Bass\0\0"s;

TEST_F(ContentConfiguration, IsWrittenToTheByteWithoutRecordsThatHaveNoNumber) {
    const _ContentInfo piano{5, "Piano", "5.vce", 1, {"w.wfm"}};
    const _ContentInfo empty{ContentNumber_Void, "gone", "gone.vce", 0, {}};
    const _ContentInfo bass{7, "Bass", "", 0, {}};
    EXPECT_EQ(Configuration(path, OpenMode_Write).setContentInfo({piano, empty, bass}), ContRes_Success);
    EXPECT_EQ(fileBytes(), fiveAndSeven);
    EXPECT_EQ(getConfigurationEntrySum(path), 2);

    const auto records = Configuration(path, OpenMode_ReadWrite).getContentInfo();
    ASSERT_EQ(records.size(), 2u);
    EXPECT_EQ(records[0].contentNumber, 5u);
    EXPECT_EQ(records[0].favoriteFlag, 1);
    EXPECT_EQ(records[0].contentName, "Piano");
    EXPECT_EQ(records[0].fileName, "5.vce");
    EXPECT_EQ(records[0].relatedFiles, std::vector{"w.wfm"s});
    EXPECT_EQ(records[1].contentName, "Bass");
    EXPECT_EQ(messages.take(), "");

    Configuration(path, OpenMode_Write).setContentInfo({});
    EXPECT_EQ(fileBytes(), "PChd\0\0\0\4\0\0\0\0"s);
}

TEST_F(ContentConfiguration, TakesAnyHeaderLengthEmptyRecordsAndTextsThatEndWithTheirRecord) {
    // The header claims 9 bytes, yet the records follow right behind the count. The second one's 7
    // bytes are number 4, flag 1 and "ab", so its text ends without a zero and "Piano" lies
    // outside.
    const auto records = read("PChd\0\0\0\x09\0\0\0\2"
                              "Entr\0\0\0\0"
                              "Entr\0\0\0\7\0\0\0\7\1abPiano\0behind the last"s);
    ASSERT_EQ(records.size(), 2u);
    EXPECT_EQ(records[0].contentNumber, ContentNumber_Void);
    EXPECT_EQ(records[1].contentName, "ab");
    EXPECT_EQ(records[1].fileName, "");
}

TEST_F(ContentConfiguration, ThatIsCutOrForeignHasNoRecordsAtAll) {
    for (std::size_t length = 0; length < fiveAndSeven.size(); ++length) {
        EXPECT_TRUE(read(fiveAndSeven.substr(0, length)).empty()) << length;
        EXPECT_EQ(messages.take(),
                  "test> can't read data from configuration file[/configuration/voice.cfg].\n");
    }
    auto foreign = fiveAndSeven;
    // Spoils the second record alone; the good one before it must not come back either.
    foreign[foreign.rfind("Entr")] = 'e';
    EXPECT_TRUE(read(foreign).empty());
    EXPECT_EQ(messages.take(), "test> Configuration file [/configuration/voice.cfg] has a bad chunk ID.\n");

    EXPECT_TRUE(read("PChd\0\0\0\4\xFF\xFF\xFF\xFF"
                     "Entr\0\0\0\0"s)
                    .empty()); // no room for so many
    EXPECT_EQ(getConfigurationEntrySum("/configuration/none"), 0);
}

TEST_F(ContentConfiguration, TellsWhenItCouldNotBeWritten) {
    Configuration file(path, OpenMode_Write);
    // The file goes away between opening and writing, so it is the write that fails.
    File::remove(path);
    EXPECT_EQ(file.setContentInfo({{5, "Piano", "5.vce", 0, {}}}), ContRes_WriteError);
    EXPECT_TRUE(file.getContentInfo().empty());
    EXPECT_EQ(messages.take(), "test> can't write data to configuration file[/configuration/voice.cfg].\n");
}

} // namespace
