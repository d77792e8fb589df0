#include "bulk-dump-assistant/bda/tests/bulkpeer.h"
#include "cma/jobs/eventtypes.h"
#include "cma/models/systemparametermodel.h"
#include "cma/tables/elements.h"

#include <gmock/gmock.h>

namespace BDA {

namespace {

using CMA::SystemParam8::BulkReceiveSwitch;
using CMA::SystemParam8::DeviceNumber;
using testing::ElementsAre;
using testing::IsEmpty;

class BulkDumps : public testing::Test {
protected:
    CMA::ModelParams<std::uint8_t>& system() { return peer.tools.getSystemModel()->system.param8; }

    BulkPeer peer{"/BulkDumps"};
};

TEST_F(BulkDumps, MessagesAreSortedByWhatTheyAre) {
    const std::uint8_t data[] = {0x10};
    const auto dump = BulkPeer::dump({0, 0, 0}, data);
    ASSERT_EQ(CMA::hexText(dump), "F0 7D 00 7F 0D 00 01 00 00 00 10 6F F7");
    const auto changed = [&](std::size_t place, std::uint8_t byte) {
        auto message = dump;
        message[place] = byte;
        return message;
    };
    const auto cut = [&](std::size_t size) { return Message(dump.begin(), dump.begin() + size); };
    auto longRequest = BulkPeer::request({0, 0, 0});
    longRequest.push_back(0xF7);
    const struct {
        const char* what;
        Message message;
        BulkMsgType type;
    } cases[] = {
        {"a dump", dump, BulkMsgType_BulkDump},
        {"a request", BulkPeer::request({0, 0, 0}), BulkMsgType_BulkRequest},
        {"the other model", changed(4, 0x0E), BulkMsgType_BulkDump},
        {"another model", changed(4, 0x0C), BulkMsgType_NotOwnModel},
        {"another maker", changed(1, 0x43), BulkMsgType_NotOwnModel},
        {"no System Exclusive", changed(0, 0x90), BulkMsgType_NotSysEx},
        {"nothing", {}, BulkMsgType_NotOwnModel},
        {"a start alone", cut(1), BulkMsgType_NotOwnModel},
        {"8 bytes", cut(8), BulkMsgType_NotOwnModel},
        {"a dump of 11 bytes", cut(11), BulkMsgType_BadMessage},
        {"a dump that is cut", cut(12), BulkMsgType_CheckSumError},
        {"a dump that says it is long", changed(5, 0x7F), BulkMsgType_CheckSumError},
        {"a wrong checksum", changed(11, 0x6E), BulkMsgType_CheckSumError},
        {"a longer request", longRequest, BulkMsgType_BadMessage},
        {"a parameter change", changed(2, 0x15), BulkMsgType_ParameterChange},
        {"a parameter request", changed(2, 0x35), BulkMsgType_ParameterRequest},
        {"something else", changed(2, 0x45), BulkMsgType_Nibble4},
        {"what doesn't exist", changed(2, 0x55), BulkMsgType_BadMessage},
    };
    for (const auto& [what, message, type] : cases)
        EXPECT_EQ(peer.assistant.checkBulkDumpMessage(message), type) << what;

    system().write(DeviceNumber, 3);
    EXPECT_EQ(peer.assistant.checkBulkDumpMessage(dump), BulkMsgType_WrongDeviceNumber);
    EXPECT_EQ(peer.assistant.checkBulkDumpMessage(changed(2, 0x03)), BulkMsgType_BulkDump);
    system().write(BulkReceiveSwitch, 0);
    EXPECT_EQ(peer.assistant.checkBulkDumpMessage(changed(2, 0x03)), BulkMsgType_ReceiveSwitchOff);
    EXPECT_EQ(peer.assistant.checkBulkDumpMessage(changed(2, 0x13)), BulkMsgType_ParameterChange);
    system().write(DeviceNumber, 17);
    EXPECT_EQ(peer.assistant.checkBulkDumpMessage(changed(2, 0x13)), BulkMsgType_DeviceNumberOff);
}

TEST_F(BulkDumps, WhatGoesOnIsTold) {
    EXPECT_THAT(peer.ask({0x71, 0x0A, 0x00}), testing::SizeIs(1));
    EXPECT_THAT(peer.told(), ElementsAre(13, 14));
}

} // namespace

} // namespace BDA
