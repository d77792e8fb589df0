/*
 * Checks executers directly, without the assistant's sorting of messages. A small block with one
 * field of each format is written into scratch models and read back, so that both directions are
 * tested against each other and against fixed bytes. The picture of the screen is tested for how
 * it is split into numbered messages.
 */
#include "bulk-dump-assistant/bda/bulkexecuterparameters.h"
#include "bulk-dump-assistant/bda/bulkexecuterscreencap.h"
#include "bulk-dump-assistant/bda/utilities.h"
#include "cma/jobtools/jobtools.h"
#include "cma/models/systemparametermodel.h"
#include "cma/models/temporarycoremodel.h"
#include "cma/tables/elements.h"
#include "cma/tests/backend.h"

#include <algorithm>

namespace BDA {

namespace {

using CMA::hexText;

// Bytes 5 and 16 have no field, and of byte 4 only bit 1 has one. Two parameters share byte 3, and
// the last field covers two bytes, 14 and 15.
constexpr auto common = CMA::ParameterList::VoiceCommon;

// clang-format off
constexpr CMA::BlockField fields[] = {
    { 0, CMA::text(3),     CMA::ParameterList::VoiceName},
    { 3, CMA::LowNibble,   common, 4},
    { 3, CMA::HighNibble,  common, 3},
    { 4, CMA::bit(1),      common, 30},
    { 6, CMA::Split7,      common, 17},
    { 8, CMA::Split4,      common, 18},
    {10, CMA::FourNibbles, CMA::ParameterList::MasterTune, 0},
    {14, CMA::Byte,        common, 7, 2},
};
// clang-format on
constexpr CMA::ParameterBlock block{CMA::Program::NormalVoice, 0x40, 0x01, 1, 17, fields, "Test"};

class BulkExecuterTest : public CMA::BackEndTest {
protected:
    std::string answer() {
        std::vector<BulkMessage> messages;
        EXPECT_EQ(executer.getBulkDumpMessage(place, messages), 0);
        return hexText(messages.at(0));
    }

    // The order of these members matters: each is built from those before it.
    CMA::JobTools& tools = *assistant.getJobTools();
    std::unique_ptr<CMA::TemporaryCoreModel> scratch = tools.createTemporaryModel();
    BulkTransferState state{&tools, scratch.get(), assistant.getWork()};
    BulkExecuterParameters executer{state, block};
    const BulkPlace place{{0x40, 0x01, 0x02}};
};

TEST_F(BulkExecuterTest, ABlockComesOutOfTheModelsAsItWentIn) {
    const std::uint8_t data[17] = {'A',  'b', 0,   0x33, 0x7F, 0x7F, 0x00, 0x65, 0x02,
                                   0x0A, 0,   0x4, 0x1,  0x2,  0x40, 0x41, 0x7F};
    ASSERT_EQ(executer.setBulkDumpMessage(place, data), 0);
    auto& common = scratch->getVoiceModel(0)->common;
    EXPECT_EQ(common.name.getString(), "Ab");
    EXPECT_EQ(common.param8.value(4), 3);
    EXPECT_EQ(common.param8.value(3), 3);
    EXPECT_EQ(common.param8.value(30), 1);
    EXPECT_EQ(common.param8.value(17), 0x65);
    // Split4 joins two nibbles, 0x02 and 0x0A, to 0x2A; the four nibbles 0, 4, 1, 2 below become
    // 0x0412.
    EXPECT_EQ(common.param8.value(18), 0x2A);
    EXPECT_EQ(scratch->getSystemModel()->system.param16.value(0), 0x0412);
    // What no field covers comes back as 0: byte 4 went in as 0x7F and returns as 0x02, bytes 5
    // and 16 return as 0x00. The length 0x11 is the 17 bytes of the block.
    EXPECT_EQ(answer(),
              "F0 7D 00 7F 0D 00 11 40 01 02 41 62 00 33 02 00 00 65 02 0A 00 04 01 02 40 41 00 5B F7");

    EXPECT_EQ(executer.setBulkDumpMessage(place, std::span(data).first(16)), BDAErr_InvalidLength);
    // From here on the block is read from the edit buffer and no longer from the scratch model
    // written above.
    state.editBufferFlag = true;
    EXPECT_NE(answer().find("49 6E 69"), std::string::npos) << "the edited voice is another one";
}

TEST_F(BulkExecuterTest, ThePictureOfTheScreenComesInParts) {
    class Screen : public BulkExecuterScreenCap {
    public:
        using BulkExecuterScreenCap::BulkExecuterScreenCap;
        std::vector<std::uint8_t> getScreenData() override { return std::vector<std::uint8_t>(1500, 0x55); }
    };
    std::vector<BulkMessage> messages;
    BulkExecuterScreenCap empty(state);
    const BulkPlace picture{{0x51, 0x00, 0x00}};
    EXPECT_EQ(empty.getBulkDumpMessage(picture, messages), 0);
    ASSERT_EQ(messages.size(), 1);
    // Without a picture there is still the first message, whose leading two data bytes give the
    // number of parts, here 0.
    EXPECT_EQ(hexText(messages[0]), "F0 7D 00 7F 0D 00 07 51 00 00 00 00 01 20 00 40 00 47 F7");

    Screen screen(state);
    EXPECT_EQ(screen.getBulkDumpMessage(picture, messages), 0);
    ASSERT_EQ(messages.size(), 3);
    EXPECT_EQ(hexText(std::span(messages[0]).subspan(5, 7)), "00 07 51 00 00 00 02");
    // Each part starts with its own number in two bytes. The length 08 02 is 8 * 128 + 2 = 1026,
    // so 1024 bytes of picture fit into one part.
    EXPECT_EQ(hexText(std::span(messages[1]).subspan(5, 8)), "08 02 51 00 01 00 00 55");
    // The rest: 03 5E is 3 * 128 + 94 = 478, less 2 for the number makes 476, and 1024 + 476 =
    // 1500.
    EXPECT_EQ(hexText(std::span(messages[2]).subspan(5, 8)), "03 5E 51 00 01 00 01 55");
    EXPECT_TRUE(Utility::isCorrectCheckSum(messages[2]));
}

} // namespace

} // namespace BDA
