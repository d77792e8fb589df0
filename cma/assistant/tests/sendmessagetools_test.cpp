/*
 * Tests how SendMessageTools and its buffers form messages for the instrument and commands for the
 * tone generator, and when these go out. The bridge collects both, and the tests compare them as
 * hex text. The device number decides the third byte of a message, or that nothing is sent. A
 * deferred mode change and buffered commands wait in the tools until a later call releases them,
 * so the order of calls is part of the test. The last two tests use the buffers alone, without an
 * assistant.
 */
#include "cma/models/deviceidmanagementtool.h"
#include "cma/tables/elements.h"
#include "cma/tests/backend.h"
#include "cma/updaters/sendmessagetools.h"

namespace CMA {

namespace {

using Messages = std::vector<std::string>;

class SendTools : public BackEndTest {
protected:
    // Also takes away what the write itself may have sent, so that only messages of the tools are
    // compared afterwards.
    void setDevice(std::uint8_t setting) {
        assistant.getSystemModel()->system.param8.write(SystemParam8::DeviceNumber, setting);
        bridge.takeMessages();
    }

    SendMessageTools& tools = *assistant.getSendMessageTools();
};

TEST_F(SendTools, BuildTheMessagesThatOperateTheInstrument) {
    using Send = void (*)(SendMessageTools&);
    // Lambdas without captures fit into plain function pointers. sendParameterChange stops at a
    // negative value, so 5, -1, 7, 9 sends 05 alone, where sendParameterChangeEx sends all its
    // four values. A favourite is sent for program 31 of bank 0x28 but not for 32.
    const struct {
        Send send;
        Messages messages; // without header and end
    } cases[] = {
        {[](auto& t) { t.sendParameterChange(0x30, 0, 1, 5, -1, 7, 9); }, {"30 00 01 05"}},
        {[](auto& t) { t.sendParameterChangeEx(0x30, 0, 1, 5, 6, 7, 8); }, {"30 00 01 05 06 07 08"}},
        {[](auto& t) { t.sendPartSetControl(9); }, {"0D 00 00 09"}},
        {[](auto& t) { t.sendCompareState(1); }, {"0A 00 02 01"}},
        {[](auto& t) { t.sendUtilityOperation(3); }, {"70 02 00 03"}},
        {[](auto& t) { t.sendModeStatus(ModeNumber::Multi); }, {"70 06 00 05"}},
        {[](auto& t) { t.sendSysExGeneralOperateStoreInformationMessage(1, 2, 3); }, {"70 00 00 01 02 03"}},
        {[](auto& t) { t.sendSysExGeneralOperateCopyMixVoice(4); }, {"70 00 03 04"}},
        {[](auto& t) { t.sendSysExGeneralOperateStoreSystem(); }, {"70 00 07"}},
        {[](auto& t) { t.sendSysExGeneralOperateStoreMultiCurrent(); }, {"70 00 08"}},
        {[](auto& t) { t.sendSysExGeneralOperateStoreMultiNumber(6); }, {"70 00 09 06"}},
        {[](auto& t) { t.sendFavoriteVoice(0x3F, 0x28, 31, 1); }, {"71 28 1F 01"}},
        {[](auto& t) { t.sendFavoriteVoice(0x3F, 0x28, 32, 1); }, {}},
        {[](auto& t) { t.sendFavoriteVoice(0x3F, 0x3C, 0, 1); }, {}},
        {[](auto& t) { t.sendFavoriteVoice(0x00, 0x00, 5, 0); }, {"71 09 05 00"}},
    };
    setDevice(3);
    for (const auto& c : cases) {
        c.send(tools);
        Messages expected;
        // The device setting 3 shows as the low digit of 13.
        for (const auto& message : c.messages) expected.push_back("F0 7D 13 7F 0D " + message + " F7");
        EXPECT_EQ(bridge.takeMessages(), expected);
    }
    setDevice(DeviceIdManagementTool::Off);
    // With the device off, each sender of the table has to stay silent, and so has the identity
    // reply.
    for (const auto& c : cases) c.send(tools);
    tools.sendIdentityReply(0, 0);
    EXPECT_EQ(bridge.takeMessages(), Messages{});
}

TEST_F(SendTools, ADeferredModeChangeGoesOutOnceWithItsProgram) {
    const Messages toPerformance{"F0 7D 10 7F 0D 0A 00 01 01 F7"};
    setDevice(DeviceIdManagementTool::All);
    // Held back because of the true. Changing the master doesn't release it and changing the multi
    // sends just its own message; the first change of the performance sends it, and the second
    // finds nothing left.
    tools.sendModeChange(ModeNumber::Performance, true);
    tools.sendSysExGeneralOperateChangeMaster();
    EXPECT_EQ(bridge.takeMessages(), Messages{});
    tools.sendSysExGeneralOperateChangeMulti();
    EXPECT_EQ(bridge.takeMessages(), Messages{"F0 7D 10 7F 0D 70 00 04 F7"});
    tools.sendSysExGeneralOperateChangePerf();
    tools.sendSysExGeneralOperateChangePerf();
    EXPECT_EQ(bridge.takeMessages(), toPerformance);
}

TEST_F(SendTools, BufferedCommandsWaitForATransfer) {
    auto& buffer = *tools.getVoiceTgiBuffer();
    // Together with the takeTgCommands below this drops what was there before, so that only the
    // two entries added here count.
    buffer.resetUsed();
    buffer.addParameterInterface({1, 2, 3, 4}, 5);
    buffer.addParameterInterface({1, 2, 3, 4}, 6);
    bridge.takeTgCommands();
    tools.sendTgiVoiceBuffer(7);
    EXPECT_TRUE(bridge.takeTgCommands().empty());
    // The transfer lasts until this object is destroyed at the end of the test. The call before it
    // sent nothing but kept the entries; of the two calls that follow, only one leads to a
    // command.
    const ActionStatusScope transfer(assistant.getActionStateTool(), ActionStatus_VoiceTransfer);
    tools.sendTgiVoiceBuffer(7);
    tools.sendTgiVoiceBuffer(7);
    const std::pair<std::uint32_t, std::string> command{0xF0020707, "01 02 03"};
    EXPECT_EQ(bridge.takeTgCommands(), std::vector{command});
}

TEST(TGInterfaceBuffer, PacksValues) {
    TGInterfaceBuffer buffer;
    // An entry takes eight bytes, four of address and four of value, so four entries make 32. Type
    // 2 puts seven bits in a byte: 0x0123 is 2 * 128 + 0x23. Type 3 puts four bits in a byte,
    // which makes 0A 0B 0C 0D of 0xABCD. The true for the effect sets the top bit of its 02, which
    // gives 82.
    buffer.addParameterInterface({1, 2, 3, 4}, 0x0A0B0C0D);
    buffer.addParameterInterfaceType2({1, 2, 3, 4}, 0x0123);
    buffer.addParameterInterfaceType3({1, 2, 3, 4}, 0xABCD);
    buffer.addEffectParameterInterface({1, 2, 3, 4}, 0x0123, true);
    EXPECT_EQ(buffer.getBulkSize(), 4);
    EXPECT_EQ(hexText({buffer.getPointer(), 32}), "01 02 03 04 0A 0B 0C 0D 01 02 03 04 00 00 02 23 "
                                                  "01 02 03 04 0A 0B 0C 0D 01 02 03 04 00 00 82 23");
}

TEST(SysExMessageBuffer, PacksDataInSevenBits) {
    SysExMessageBuffer message;
    message.setHeader(0x10, 1, 2, 3);
    // Three bytes of seven bits: 0x12345 is 4 * 16384 + 0x46 * 128 + 0x45. Asking for 0 or 5 bytes
    // adds nothing, and a single byte goes in as it is, even 0x80.
    message.setData(std::uint32_t{0x12345}, 3);
    message.setData(std::uint16_t{0x3FFF});
    message.setData(std::uint32_t{5}, 0);
    message.setData(std::uint32_t{5}, 5);
    message.setData(std::uint8_t{0x80});
    message.finish(MessageKind_SystemExclusive);
    EXPECT_EQ(hexText(SysExMessageBuffer::messageOf(message)),
              "F0 7D 10 7F 0D 01 02 03 04 46 45 7F 7F 80 F7");
    // A new header starts the message over, so no data is left. With four address values the first
    // takes two bytes, 00 02.
    message.setHeader(0x10, 2, 4, 5, 6);
    EXPECT_EQ(hexText({message.getCommandTopAddress(), 10}), "F0 7D 10 7F 0D 00 02 04 05 06");
    EXPECT_EQ(message.getDataLength(), 0);
}

} // namespace

} // namespace CMA
