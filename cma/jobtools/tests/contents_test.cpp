/*
 * Runs the job tools against a test back end to check how contents are numbered, named, written
 * and limited in count. Names are set through the tools and read back through the assistant's work
 * object, which shows what was really kept. Content files need a fixed sequence: open, catch the
 * data, write, release the data, close.
 */
#include "cma/jobtools/jobtools.h"
#include "cma/tables/elements.h"
#include "cma/tests/backend.h"
#include "contsrv/file.h"

namespace CMA {

namespace {

using ContSrv::ContentNumber_Temporary;
using ContSrv::ContentNumber_Void;

// A voice number holds bank MSB, bank LSB and program in one byte each, so 0x3F, 0x28 and 5 give
// 0x3F2805; bank index 13 leads to the same number. The performance number 266 is 2 * 128 + 10.
// Where no number fits, voices answer the void number and performances the temporary one.
TEST(ContentNumbers, FollowFromBankAndProgram) {
    EXPECT_EQ(JobTools::getVoiceContentNumber(0x3F, 0x28, 5), 0x3F2805u);
    EXPECT_EQ(JobTools::getVoiceContentNumber(13, 5), 0x3F2805u);
    EXPECT_EQ(JobTools::getVoiceContentNumber(17, 5), ContentNumber_Void);
    EXPECT_EQ(JobTools::getPerfContentNumber(0x3F, 0x42, 10), 266u);
    EXPECT_EQ(JobTools::getPerfContentNumber(0x3F, 0x00, 10), ContentNumber_Temporary);
    EXPECT_EQ(JobTools::getPerfContentNumber(4, 10), ContentNumber_Temporary);
}

class Contents : public BackEndTest {
protected:
    std::string nameOf(ContSrv::_ContType type, std::uint32_t number) {
        std::string name;
        assistant.getWork()->getContentName(type, number, name);
        return name;
    }

    JobTools& tools = *assistant.getJobTools();
    std::string name;
};

TEST_F(Contents, AreNamedAsTheProgramIs) {
    constexpr std::uint32_t number = 0x3F0803;
    auto& voice = *tools.getVoiceModel(2);
    voice.common.name.setString("Glass Harp", false);
    voice.common.param8.write(VoiceCommonParam8::VoiceCategory1Main, 2);
    voice.common.param8.write(VoiceCommonParam8::VoiceCategory1Sub, 1);
    EXPECT_EQ(tools.setVoiceContentName(number, voice), JOB::Result_Success);
    // The prefix comes from the two categories: 2 * 16 + 1 = 33.
    EXPECT_EQ(nameOf(ContSrv::ContType_Voice, number), "33:Glass Harp");

    auto& remote = *tools.getRemoteModel();
    const auto nameRemote = [&](const char* templateName, const char* vstiName) {
        remote.common.templateName.setString(templateName, false);
        remote.common.vstiName.setString(vstiName, false);
        EXPECT_EQ(tools.setRemoteContentName(7, remote), JOB::Result_Success);
        return nameOf(ContSrv::ContType_Remote, 7);
    };
    // The template name takes 13 characters and the VSTi name 12, padded with spaces or cut, so
    // the second one starts at a fixed place.
    EXPECT_EQ(nameRemote("AB", "Rack"), "AB           Rack        ");
    EXPECT_EQ(nameRemote("A name that is too long", "Another one of them"), "A name that iAnother one ");
}

TEST_F(Contents, AnswerTheirNamesAlsoWhenTheyAreEmpty) {
    EXPECT_EQ(tools.getArpeggioContentName(3, 1, name), JOB::Result_Success);
    EXPECT_EQ(tools.getArpeggioContentName(256, 1, name), JOB::Result_UnknownError);
    EXPECT_EQ(tools.getWaveformContentName(0, 2, name), JOB::Result_ArgumentError);
}

TEST_F(Contents, KeepWhatIsGivenBackToTheirFiles) {
    // Nothing is stored under this number yet, so opening it for reading gives no file.
    EXPECT_EQ(tools.openContentDataFile(ContSrv::ContType_Voice, 0x3F0805, ContSrv::OpenMode_Read), nullptr);
    auto file = tools.openContentDataFile(ContSrv::ContType_Voice, 0x3F0805, ContSrv::OpenMode_Write);
    auto data = tools.catchContentData(file.get());
    data->write("voice", 5);
    // The data goes back before the file, because releasing it still needs the open file.
    EXPECT_EQ(tools.releaseContentData(file.get(), std::move(data)), JOB::Result_Success);
    EXPECT_EQ(tools.closeContentDataFile(std::move(file)), JOB::Result_Success);

    file = tools.openContentDataFile(ContSrv::ContType_Voice, 0x3F0805, ContSrv::OpenMode_Read);
    ASSERT_TRUE(file);
    EXPECT_EQ(tools.catchContentData(file.get())->getSize(), 5u);
}

TEST_F(Contents, OfMixingVoicesAreCountedWhereTheyAreStored) {
    const auto store = [&](std::uint32_t multi, std::uint32_t part) {
        const auto number = assistant.getWork()->getMixingVoiceNumber(ContSrv::ContType_Multi, multi, part);
        return tools.setVoiceContentName(number, *tools.getVoiceModel(0));
    };
    // 16 multis with 16 parts each store 256 mixing voices, which uses up the space. ASSERT ends
    // the test at the first store that fails.
    for (std::uint32_t multi = 0; multi < 16; ++multi)
        for (std::uint32_t part = 0; part < 16; ++part) {
            ASSERT_EQ(tools.checkMixingVoiceStoreSpace(false), JOB::Result_Success);
            ASSERT_EQ(store(multi, part), JOB::Result_Success);
        }
    EXPECT_EQ(tools.checkMixingVoiceStoreSpace(true), JOB::Result_MixingVoiceFullError);
    EXPECT_EQ(tools.copyMixingVoiceAll(ContSrv::ContType_Multi, 0, ContSrv::ContType_Multi, 20),
              JOB::Result_MixingVoiceFullError);
    // Removing a single voice is enough to make room again.
    EXPECT_EQ(tools.removeMixingVoice(ContSrv::ContType_Multi, 0, 0), JOB::Result_Success);
    EXPECT_EQ(tools.checkMixingVoiceStoreSpace(true), JOB::Result_Success);
}

} // namespace

} // namespace CMA
