#include "cma/jobs/jobreceiver.h"
#include "cma/models/additionalparametermodel.h"
#include "cma/models/systemparametermodel.h"
#include "cma/tests/backend.h"
#include "syssrv/evtsrv/memoryholder.h"

namespace CMA {

namespace {

using Messages = std::vector<std::string>;

class AssistantTest : public BackEndTest {};

TEST_F(AssistantTest, FollowsTheDeviceNumber) {
    constexpr std::uint16_t DeviceNumber = 49;
    const struct {
        std::uint8_t setting;
        bool on;
        std::uint8_t number;
    } cases[] = {{0, true, 0}, {5, true, 5}, {17, false, 1}, {16, true, 0}};
    EXPECT_TRUE(assistant.isEnableDeviceNumber());
    for (const auto& c : cases) {
        auto& system = assistant.getSystemModel()->system.param8;
        system.write(DeviceNumber, c.setting);
        system.write(DeviceNumber + 1, 3);
        EXPECT_EQ(assistant.isEnableDeviceNumber(), c.on);
        EXPECT_EQ(assistant.getDeviceNumber(), c.number);
    }
}

TEST_F(AssistantTest, TellsTheInstrumentOfVoiceModeAtOnce) {
    assistant.changeState(StmcSrv::StateTyp_GeneralVoice, 0);
    EXPECT_TRUE(assistant.isStateVoice());
    EXPECT_EQ(bridge.takeMessages(), Messages{"F0 7D 10 7F 0D 0A 00 01 00 F7"});
    assistant.changeState(StmcSrv::StateTyp_GeneralVoice, 0);
    assistant.changeState(StmcSrv::StateTyp_GeneralMulti, 0);
    EXPECT_TRUE(assistant.isStateMulti());
    EXPECT_EQ(bridge.takeMessages(), Messages{});
    EXPECT_EQ(assistant.currentGroupId(), GroupId_Edit);
}

} // namespace

} // namespace CMA
