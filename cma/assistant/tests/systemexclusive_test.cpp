/*
 * Tests the entry for whole system exclusive messages: which ones are taken, what they change and
 * what is sent back. Each message goes through receive, and its effect is read from the system
 * parameters or from the bridge. The device number, the group word, the editor's state and the
 * compare flag decide whether a message counts, so the tests set these first and take away
 * messages that the setting itself may have caused.
 */
#include "cma/models/deviceidmanagementtool.h"
#include "cma/models/tests/livemodels.h"
#include "cma/tables/elements.h"
#include "cma/tests/backend.h"

namespace CMA {

namespace {

using Bytes = std::vector<std::uint8_t>;
using Messages = std::vector<std::string>;

class SystemExclusiveEntry : public BackEndTest {
protected:
    void receive(Bytes message, std::uint16_t word = GroupWord_Received) {
        // In a buffer of its own size, so that reading on is noticed.
        EXPECT_EQ(assistant.receiveSystemExclusive(message.size(), message.data(), word, 255),
                  ModelSrv::ModelRes_Success);
        // The group id of the message is in force during the call alone; changes made after it
        // count as the user's again.
        EXPECT_EQ(assistant.currentGroupId(), GroupId_Edit);
    }
    ModelParams<std::uint8_t>& system = assistant.getSystemModel()->system.param8;
};

TEST_F(SystemExclusiveEntry, MessagesThatAreCutShortAreIgnored) {
    const Bytes change{0xF0, 0x7D, 0x10, 0x7F, 0x0D, 0x00, 0x00, 0x00, 0x05, 0xF7};
    // The lengths 0 to 9 all leave out at least the F7.
    for (std::size_t length = 0; length < change.size(); ++length)
        receive({change.begin(), change.begin() + length});
    // Tries the kinds 0x00 to 0x70 with a message that ends right behind the 0D, without an
    // address.
    for (std::uint8_t kind = 0; kind < 8; ++kind)
        receive({0xF0, 0x7D, static_cast<std::uint8_t>(kind << 4), 0x7F, 0x0D, 0xF7});
    receive({0x7D, 0x10});
    EXPECT_EQ(bridge.takeMessages(), Messages{});
}

// The group word of a change, and the kind of its message, tell whether it counts as the user's edit: then it
// leaves again.
TEST_F(SystemExclusiveEntry, TheOriginDecidesWhatAChangeMeans) {
    // With device 16 the kind 0x1F is taken. With 17 a received change is refused, but one with
    // word 26 still gets through. Kind 0x40 is refused as received and taken with word 18.
    const struct {
        std::uint16_t word;
        std::uint8_t kind;
        std::uint8_t device;
        bool isTaken, isSent;
    } cases[] = {
        {GroupWord_Received, 0x10, 0, true, false},   {12, 0x10, 0, true, true},
        {GroupWord_Received, 0x1F, 16, true, false},  {26, 0x10, 0, true, true},
        {GroupWord_Received, 0x10, 17, false, false}, {26, 0x10, 17, true, false}, // nothing is sent then
        {GroupWord_Received, 0x40, 0, false, false},  {18, 0x40, 0, true, true},
        {GroupWord_Received, 0x00, 0, false, false},  {GroupWord_Received, 0x20, 0, false, false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        system.write(SystemParam8::DeviceNumber, c.device);
        // Back to 1, so that a 5 can only come from the message of this row.
        system.write(SystemParam8::MasterVolume, 1);
        bridge.takeMessages();
        // The 0E is taken here like the 0D elsewhere, and what is sent again has 0D.
        receive({0xF0, 0x7D, c.kind, 0x7F, 0x0E, 0x00, 0x00, 0x00, 0x05, 0xF7}, c.word);
        EXPECT_EQ(system.value(SystemParam8::MasterVolume), c.isTaken ? 5 : 1);
        EXPECT_EQ(bridge.takeMessages(), c.isSent ? Messages{"F0 7D 10 7F 0D 00 00 00 05 F7"} : Messages{});
    }
    system.write(SystemParam8::DeviceNumber, 0);
    bridge.takeMessages();
    // A request, with no data behind its address. The answer is 01 because the last row was
    // refused and left the volume at 1.
    receive({0xF0, 0x7D, 0x30, 0x7F, 0x0D, 0x00, 0x00, 0x00, 0xF7});
    EXPECT_EQ(bridge.takeMessages(), Messages{"F0 7D 10 7F 0D 00 00 00 01 F7"});
}

TEST_F(SystemExclusiveEntry, AnswersWhoItIs) {
    receive({0xF0, 0x7E, 0x05, 0x06, 0x01, 0xF7});
    EXPECT_EQ(bridge.takeMessages(), Messages{"F0 7E 7F 06 02 7D 00 41 3C 06 00 00 00 7F F7"});
    receive({0xF0, 0x7E, 0x7F, 0x06, 0x01, 0xF7});
    system.write(SystemParam8::DeviceNumber, DeviceIdManagementTool::Off);
    // The check below covers two requests: 7F in place of 05 gets no answer, and with the device
    // off neither does the request that was answered before.
    receive({0xF0, 0x7E, 0x05, 0x06, 0x01, 0xF7});
    EXPECT_EQ(bridge.takeMessages(), Messages{});
}

TEST_F(SystemExclusiveEntry, SetsTheMasterVolume) {
    NewsUpdater<std::uint8_t> news(system);
    // The second message brings no new value but is reported as well. The volume is the 0x64 =
    // 100; the 11 before it doesn't show.
    for (int i = 0; i < 2; ++i) receive({0xF0, 0x7F, 0x7F, 0x04, 0x01, 0x11, 0x64, 0xF7});
    EXPECT_EQ(news.take(), "0=100 0=100");
    // Ignored because of the second F7, and the next one because it has 02 where the volume has
    // 01.
    receive({0xF0, 0x7F, 0x7F, 0x04, 0x01, 0x11, 0x65, 0xF7, 0xF7});
    receive({0xF0, 0x7F, 0x7F, 0x04, 0x02, 0x11, 0x65, 0xF7});
    EXPECT_EQ(news.take(), "");
}

TEST_F(SystemExclusiveEntry, GmModeOnIsForMultisThatAreNotCompared) {
    const Bytes gmOn{0xF0, 0x7E, 0x7F, 0x09, 0x01, 0xF7};
    auto& common = assistant.getAdditionalModel()->common.param8;
    // Differs from the 127 that a message which is taken leaves behind, so a refusal can be told
    // from a success.
    system.write(SystemParam8::MasterVolume, 5);
    // Comes before the change to a multi and is ignored; the next one finds a multi, but with the
    // compare flag set.
    receive(gmOn);
    assistant.changeState(StmcSrv::StateTyp_GeneralMulti, 0);
    common.write(ADD::CommonParam8::CompareStateFlag, 1);
    receive(gmOn);
    EXPECT_EQ(system.value(SystemParam8::MasterVolume), 5);
    common.write(ADD::CommonParam8::CompareStateFlag, 0);
    receive(gmOn);
    EXPECT_EQ(system.value(SystemParam8::MasterVolume), 127);
}

} // namespace

} // namespace CMA
