/*
 * Tests files that are kept by path for the whole process, in a writable and a fixed kind. The
 * cases check which kind a reader gets, how far reads and seeks go, and what happens to an open
 * file when its path is removed or replaced. Reading back goes through a helper that opens the
 * path anew, so it shows what others see while a test still holds the file open.
 */
#include "contsrv/file.h"
#include "contsrv/results.h"

#include <gtest/gtest.h>

#include <string>
#include <thread>

namespace {

using namespace ContSrv;

class ContentFile : public testing::Test {
protected:
    // The files belong to no test object, so without this they would still be there for the next
    // test.
    ~ContentFile() override { File::remove("/file/*"); }

    static void set(const char* path, std::string_view bytes) {
        File::setFile(path, bytes.data(), bytes.size());
    }
    static void fix(const char* path, std::string_view bytes) {
        File::setFixedFile(path, bytes.data(), bytes.size());
    }
    static std::string read(const std::string& path) {
        File file(path, OpenMode_Read);
        // An empty file gives an empty string and one that can't be read gives "-", so the two can
        // be told apart.
        std::string bytes(File::filesize(path), '?');
        file.fread(bytes.data(), 1, bytes.size());
        return file.getResult() == ContRes_Success ? bytes : "-";
    }
};

TEST_F(ContentFile, AWritableFileCountsMoreThanAFixedOne) {
    fix("/file/a", "factory");
    EXPECT_EQ(read("/file/a"), "factory");
    {
        // With only a fixed file at the path, opening for writing makes a new, empty file that
        // hides the fixed bytes at once, before anything is written.
        File file("/file/a", OpenMode_ReadWrite);
        EXPECT_TRUE(file.isNewFile());
        EXPECT_EQ(read("/file/a"), "");
        EXPECT_EQ(file.fwrite("mine", 1, 4), 4u);
    }
    EXPECT_EQ(read("/file/a"), "mine");
    // A writable file is there by now, so ReadWrite keeps it, while Write below starts anew and
    // empties it.
    EXPECT_FALSE(File("/file/a", OpenMode_ReadWrite).isNewFile());
    EXPECT_TRUE(File("/file/a", OpenMode_Write).isNewFile());
    EXPECT_EQ(read("/file/a"), "");

    // Brings the fixed file back to the front in place of the emptied one, but with the bytes it
    // was first given.
    fix("/file/a", "not taken");
    EXPECT_EQ(read("/file/a"), "factory");
    set("/file/a", "user");
    set("/file/a", "newer");
    EXPECT_EQ(read("/file/a"), "newer");
    File::remove("/file/a");
    EXPECT_FALSE(File::exists("/file/a"));
}

TEST_F(ContentFile, ReadsAndSeeksNoFurtherThanItsEnd) {
    set("/file/a", "0123456789");
    File file("/file/a", OpenMode_Read);
    char buffer[13] = {};
    // Ten bytes make two whole items of 4, yet the remaining two bytes are copied as well, and the
    // result tells that the read fell short. The buffer has room for all 12 bytes asked for and a
    // terminator.
    EXPECT_EQ(file.fread(buffer, 4, 3), 2u);
    EXPECT_STREQ(buffer, "0123456789");
    EXPECT_EQ(file.getResult(), ContRes_BadFileFormat);
    EXPECT_EQ(file.eof(), -1);
    // Leads to 10 - 3 = 7, and three further on to 10, the end, which is still allowed. The
    // refused seeks after that leave the position there.
    EXPECT_EQ(file.fseek(-3, 2), 0);
    EXPECT_EQ(file.eof(), 0);
    EXPECT_EQ(file.fseek(3, 1), 0);
    EXPECT_EQ(file.fseek(1, 2), -1);
    EXPECT_EQ(file.getResult(), ContRes_BadFileFormat);
    EXPECT_EQ(file.fseek(-1, 0), -1);
    EXPECT_EQ(file.fseek(0, 7), -1);
    EXPECT_EQ(file.ftell(), 10);
    EXPECT_EQ(file.fread(buffer, 1, 1), 0u);
}

TEST_F(ContentFile, GrowsWithWhatIsWrittenBehindItsEnd) {
    set("/file/a", "abcd");
    File file("/file/a", OpenMode_ReadWrite);
    file.fseek(3, 0);
    // Starts at 3 of 4 bytes, so X replaces the d and Y makes the file one byte longer.
    EXPECT_EQ(file.fwrite("XY", 2, 1), 1u);
    EXPECT_EQ(read("/file/a"), "abcXY");
}

TEST_F(ContentFile, AnswersForWhatCantBeOpenedOrWritten) {
    char byte;
    // A missing path fails in mode 3 just as it does for reading. The calls after that give their
    // failure values, and the result changes from OpenError to InvalidParameter.
    for (const auto mode : {OpenMode_Read, 3u}) {
        File missing("/file/none", mode);
        EXPECT_EQ(missing.getResult(), ContRes_OpenError);
        EXPECT_EQ(missing.ftell(), -1);
        EXPECT_EQ(missing.fseek(0, 0), -1);
        EXPECT_EQ(missing.eof(), -1);
        EXPECT_EQ(missing.fread(&byte, 1, 1), 0u);
        EXPECT_EQ(missing.fwrite("x", 1, 1), 0u);
        EXPECT_EQ(missing.getResult(), ContRes_InvalidParameter);
    }
    EXPECT_FALSE(File::exists("/file/none"));
    EXPECT_EQ(DataFile("/file/none", OpenMode_Read).openData(), nullptr);

    fix("/file/fixed", "abc");
    File fixed("/file/fixed", OpenMode_Read);
    EXPECT_EQ(fixed.fwrite("x", 1, 1), 0u);
    EXPECT_EQ(fixed.getResult(), ContRes_InvalidParameter);
    EXPECT_EQ(read("/file/fixed"), "abc");

    // TextFile can't open this path although File has just read it.
    TextFile text("/file/fixed", OpenMode_Read);
    EXPECT_EQ(text.getResult(), ContRes_OpenError);
    EXPECT_EQ(text.fgetc(&byte, 1), nullptr);
}

TEST_F(ContentFile, IsRemovedByPathOrWithAllThatBeginsAlike) {
    set("/file/voice/a", "1");
    fix("/file/voice/b", "2");
    set("/file/voices", "3");
    // The slash before the star is part of what is compared, so "/file/voices" stays. A star that
    // matches nothing gives false, whereas a single path that never existed gives true.
    EXPECT_TRUE(File::remove("/file/voice/*"));
    EXPECT_FALSE(File::exists("/file/voice/a") || File::exists("/file/voice/b"));
    EXPECT_TRUE(File::exists("/file/voices"));
    EXPECT_FALSE(File::remove("/file/voice/*"));
    EXPECT_TRUE(File::remove("/file/never"));
    EXPECT_FALSE(File::remove(""));
}

TEST_F(ContentFile, OfferedToOthersMeanwhileIsNeverLeftDangling) {
    set("/file/a", "content");
    fix("/file/b", "factory");
    File own("/file/a", OpenMode_ReadWrite);
    File fixed("/file/b", OpenMode_Read);
    // Both files are open here. The holder of the writable one can still read its bytes but no
    // longer write, while the fixed one reads as empty.
    File::remove("/file/*");
    char buffer[8] = {};
    EXPECT_EQ(own.fread(buffer, 1, 7), 7u);
    EXPECT_STREQ(buffer, "content");
    EXPECT_EQ(own.fwrite("x", 1, 1), 0u);
    EXPECT_EQ(fixed.fread(buffer, 1, 7), 0u);
    EXPECT_FALSE(File::exists("/file/a"));
}

TEST_F(ContentFile, MovesAndCopiesWithoutLosingAnything) {
    set("/file/a", "a");
    fix("/file/b", "b");
    // An existing target is not overwritten by a move, though a copy below does replace one.
    EXPECT_FALSE(File::rename("/file/a", "/file/b"));
    EXPECT_FALSE(File::rename("/file/none", "/file/c"));
    EXPECT_TRUE(File::rename("/file/b", "/file/c"));
    EXPECT_EQ(File("/file/c", OpenMode_Read).fwrite("x", 1, 1), 0u); // still fixed
    EXPECT_TRUE(File::copy("/file/c", "/file/a"));
    EXPECT_TRUE(File::copy("/file/a", "/file/a"));
    EXPECT_FALSE(File::copy("/file/none", "/file/a"));
    // The copy reached a, b was moved away, and the failed copy from a missing file left a as it
    // was.
    EXPECT_EQ(read("/file/a") + read("/file/b") + read("/file/c"), "b-b");
}

TEST_F(ContentFile, IsReadAndWrittenAsOneBuffer) {
    set("/file/a", "0123456789");
    {
        DataFile file("/file/a", OpenMode_ReadWrite);
        auto data = file.openData();
        ASSERT_EQ(data->getSize(), 10u);
        EXPECT_EQ(data->getData()[9], '9');
        // Shortens the buffer, and closing stores just these three bytes in place of the ten.
        data->setUsed(3);
        EXPECT_EQ(file.closeData(std::move(data)), ContRes_Success);
        EXPECT_EQ(file.closeData(nullptr), ContRes_InvalidParameter);
        EXPECT_EQ(read("/file/a"), "012");
    }
    {
        DataFile file("/file/a", OpenMode_Read);
        auto data = file.openData();
        *data->getData() = 'x';
        // Closing succeeds for a file opened for reading, but the changed byte is not stored.
        EXPECT_EQ(file.closeData(std::move(data)), ContRes_Success);
        EXPECT_EQ(read("/file/a"), "012");
    }
    // Without a mode the buffer starts empty although the file holds three bytes.
    DataFile file("/file/a");
    auto data = file.openData();
    EXPECT_EQ(data->getSize(), 0u);
    data->write("new", 3);
    EXPECT_EQ(file.closeData(std::move(data)), ContRes_Success);
    EXPECT_EQ(read("/file/a"), "new");
}

TEST_F(ContentFile, OpenForOneThreadMayBeReplacedByAnother) {
    // Length and letter both differ, so a mixture of the two or a cut-off content matches neither.
    const std::string contents[] = {std::string(5000, 'a'), std::string(9000, 'b')};
    set("/file/a", contents[0]);
    std::thread writer([&] {
        for (int i = 0; i < 500; ++i) {
            set("/file/a", contents[i % 2]);
            if (i % 10 == 0) File::remove("/file/a");
        }
    });
    for (int i = 0; i < 500; ++i) {
        // The file object is gone after this statement, so the buffer has to stay valid without
        // it. Null is expected at times, as the writer also removes the path.
        const auto data = DataFile("/file/a", OpenMode_Read).openData();
        if (!data) continue;
        const std::string bytes(reinterpret_cast<char*>(data->getData()), data->getSize());
        ASSERT_TRUE(bytes == contents[0] || bytes == contents[1]);
    }
    writer.join();
}

} // namespace
