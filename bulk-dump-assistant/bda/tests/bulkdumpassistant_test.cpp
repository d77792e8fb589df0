/*
 * Drives the assistant through a peer that plays the other side: it sends messages in, collects
 * what goes out by the bridge and lists the numbers of the messages told to the user. The tests
 * cover how messages are sorted, what is told on failure, jobs, notices, name lists and
 * favourites. Many of them change system parameters halfway, so the order of the expectations
 * within a test matters.
 */
#include "bulk-dump-assistant/bda/tests/bulkpeer.h"
#include "cma/jobs/eventtypes.h"
#include "cma/models/systemparametermodel.h"
#include "cma/tables/elements.h"
#include "contsrv/work.h"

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
    // The checksum covers length, address and data: 0x01 + 0x10 = 0x11, and 0x80 - 0x11 = 0x6F.
    // The changes below refer to these positions: 1 is the maker, 2 the kind and device, 4 the
    // model, 5 and 6 the length, 11 the checksum.
    ASSERT_EQ(CMA::hexText(dump), "F0 7D 00 7F 0D 00 01 00 00 00 10 6F F7");
    const auto changed = [&](std::size_t place, std::uint8_t byte) {
        auto message = dump;
        message[place] = byte;
        return message;
    };
    const auto cut = [&](std::size_t size) { return Message(dump.begin(), dump.begin() + size); };
    auto longRequest = BulkPeer::request({0, 0, 0});
    longRequest.push_back(0xF7);
    // The upper nibble of byte 2 selects the kind of message. What fails before the maker and
    // model are known is no own message; from there on a bad length and a bad checksum are told
    // apart.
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

    // Device number 3 refuses the dump with 0x00 in byte 2 and takes the one with 0x03.
    system().write(DeviceNumber, 3);
    EXPECT_EQ(peer.assistant.checkBulkDumpMessage(dump), BulkMsgType_WrongDeviceNumber);
    EXPECT_EQ(peer.assistant.checkBulkDumpMessage(changed(2, 0x03)), BulkMsgType_BulkDump);
    // The receive switch stops dumps only, a parameter change still passes.
    system().write(BulkReceiveSwitch, 0);
    EXPECT_EQ(peer.assistant.checkBulkDumpMessage(changed(2, 0x03)), BulkMsgType_ReceiveSwitchOff);
    EXPECT_EQ(peer.assistant.checkBulkDumpMessage(changed(2, 0x13)), BulkMsgType_ParameterChange);
    // Checked ahead of the kind: even the parameter change that has just passed is refused now.
    system().write(DeviceNumber, 17);
    EXPECT_EQ(peer.assistant.checkBulkDumpMessage(changed(2, 0x13)), BulkMsgType_DeviceNumberOff);
}

TEST_F(BulkDumps, WhatGoesOnIsTold) {
    const auto tell = [&](const Message& message) {
        peer.receive(message);
        return peer.told();
    };
    // Byte 2 is 0x30, a parameter request for device 0. Only the last address byte differs between
    // the calls.
    const auto parameterRequest = [](std::uint8_t low) {
        return Message{0xF0, 0x7D, 0x30, 0x7F, 0x0D, 0x70, 0x00, low, 0xF7};
    };
    auto wrongCheckSum = BulkPeer::dump({0x40, 0x00, 0x00});
    // Flipping one bit right behind the address is enough to spoil the sum.
    wrongCheckSum[10] ^= 1;

    EXPECT_THAT(tell(BulkPeer::request({0x71, 0x0A, 0x00})), ElementsAre(13, 14));
    EXPECT_THAT(tell(BulkPeer::request({0x40, 0x00, 0x00})), ElementsAre(13, 14, 44))
        << "belongs to a program";
    EXPECT_THAT(tell(BulkPeer::dump({0x40, 0x00, 0x00})), ElementsAre(11, 12)) << "has no header";
    EXPECT_THAT(tell(BulkPeer::dump({0x0E, 0x5F, 0x00})), ElementsAre(45)) << "in voice mode";
    EXPECT_THAT(tell(BulkPeer::dump({0x0E, 0x2F, 0x00})), ElementsAre(45))
        << "while a normal voice is edited";
    EXPECT_THAT(tell(wrongCheckSum), ElementsAre(40));
    // The second byte isn't the maker, so this is somebody else's message and nothing is told.
    EXPECT_THAT(tell(Message(11, 0xF0)), IsEmpty());
    system().write(BulkReceiveSwitch, 0);
    EXPECT_THAT(tell(BulkPeer::dump({0x40, 0x00, 0x00})), ElementsAre(41));
    system().write(DeviceNumber, 5);
    // The request is for device 0 while the device number is 5.
    EXPECT_THAT(tell(parameterRequest(5)), ElementsAre(43));
    EXPECT_THAT(tell(parameterRequest(6)), IsEmpty()) << "asks whether the editor is there";
    system().write(DeviceNumber, 17);
    EXPECT_THAT(tell(parameterRequest(5)), ElementsAre(42));
    EXPECT_THAT(tell(parameterRequest(6)), IsEmpty());
}

TEST_F(BulkDumps, AJobSendsWhatIsEdited) {
    // The job writes its result into the reply, which has to be rewound before it can be read.
    const auto run = [&](std::uint32_t job) {
        EvtSrv::MemoryHolder arg, reply;
        peer.backEnd.assistant->receiveMain("", job, &arg, &reply);
        reply.rewind();
        return reply.read<std::uint32_t>();
    };
    peer.backEnd.assistant->changeState(StmcSrv::StateTyp_GeneralVoice, 0);
    // A job sends even while bulk reception is off, and the switch must be found unchanged
    // afterwards.
    system().write(BulkReceiveSwitch, 0);
    EXPECT_EQ(run(CMA::EvtTyp_JobNormalVoiceBulk), CMA::JOB::Result_Success);
    EXPECT_EQ(system().value(BulkReceiveSwitch), 0);
    const auto voice = peer.sent();
    system().write(BulkReceiveSwitch, 1);
    // The job has to send the same messages as the answer to a request for the header. The switch
    // goes back on before asking.
    EXPECT_EQ(voice, peer.ask({0x0E, 0x0F, 0x00}));
    // Header and footer are among them.
    EXPECT_THAT(voice, testing::SizeIs(26));

    EXPECT_EQ(run(CMA::EvtTyp_JobMixBulk), CMA::JOB::Result_UnknownError) << "in voice mode";
    system().write(DeviceNumber, 17);
    // Takes away what was told so far, so that only the message of the next job is left.
    peer.told();
    EXPECT_EQ(run(CMA::EvtTyp_JobNormalVoiceBulk), CMA::JOB::Result_UnknownError);
    EXPECT_THAT(peer.told(), ElementsAre(42));
    EXPECT_THAT(peer.sent(), IsEmpty());
}

TEST_F(BulkDumps, TheSenderHearsWhenABlockIsDone) {
    const auto hear = [&](const Message& message, DevicePortNum port) {
        // Empties the record of the bridge, so that only the reaction to this message is heard.
        peer.sent();
        peer.receive(message, port);
        std::vector<std::pair<std::string, int>> heard;
        for (std::size_t i = 0; i < peer.bridge.messages.size(); ++i)
            heard.emplace_back(CMA::hexText(peer.bridge.messages[i]), peer.bridge.ports[i]);
        return heard;
    };
    using testing::Pair;
    const auto block = peer.ask({0x00, 0x06, 0x00}).at(0);
    system().write(DeviceNumber, 16);
    // The same block goes in by three ports. Only the echo port gets a notice; by the job port the
    // block itself is passed on to the echo port, without one.
    EXPECT_THAT(hear(block, DevicePort_Instrument), IsEmpty());
    EXPECT_THAT(hear(block, DevicePort_Echo), ElementsAre(Pair("F0 7D 60 02 F7", DevicePort_Echo)));
    EXPECT_THAT(hear(block, DevicePort_Job), ElementsAre(Pair(CMA::hexText(block), DevicePort_Echo)));
    EXPECT_THAT(hear(BulkPeer::request({0x00, 0x06, 0x00}), DevicePort_Mirror), IsEmpty());
    // Byte 7 is the high address byte and 0x0F marks the footer, so the comparison gives 1 for the
    // footer and 0 for the rest: a remote program is acknowledged once, at its end.
    for (const auto& dump : peer.ask({0x0E, 0x6F, 0x00}))
        EXPECT_THAT(hear(dump, DevicePort_Instrument), testing::SizeIs(dump[7] == 0x0F));
    // The footer came in last and by the instrument port, yet its notice went to the remote port.
    EXPECT_THAT(peer.bridge.ports, ElementsAre(DevicePort_Remote));
}

TEST_F(BulkDumps, NamesAreAnsweredOnly) {
    auto& work = *peer.tools.getWork();
    work.setContentName(ContSrv::ContType_Multi, 1, "Twenty characters...", true);
    work.setContentName(ContSrv::ContType_Arpeggio, 17, "303:\xC4rp", true);
    const auto multis = peer.ask({0x70, 0x30, 0x00}).at(0);
    EXPECT_EQ(multis.size(), 12 + 128 * 20);
    // Data starts at byte 10 and a name takes 20 bytes, so name 1 lies at 30 to 49. All 20
    // characters may be used, with no zero at the end.
    EXPECT_EQ(std::string(&multis[30], &multis[50]), "Twenty characters...");
    // A block holds 16 arpeggios, so number 17 is entry 1 of block 1.
    const auto arpeggios = peer.ask({0x70, 0x10, 0x01}).at(0);
    EXPECT_EQ(arpeggios.size(), 12 + 16 * 28);
    // Entry 1 starts at 10 + 28 = 38. Data bytes have 7 bits, so 0xC4 arrives as 0x44.
    EXPECT_EQ(CMA::hexText(std::span(arpeggios).subspan(38, 8)), "33 30 33 3A 44 72 70 00");
    EXPECT_EQ(peer.assistant.checkBulkDumpMessage(arpeggios), BulkMsgType_BulkDump);
    EXPECT_EQ(peer.ask({0x70, 0x20, 0x3F}).at(0), BulkPeer::dump({0x70, 0x20, 0x3F}, Message(448)))
        << "there is no room for waveforms";

    peer.told();
    peer.receive(multis);
    // The message is well formed, but a list of names can't be written.
    EXPECT_THAT(peer.told(), ElementsAre(11, 12, 44));
    // One character more than a name has room for: the name isn't cut, the whole block stays
    // unanswered.
    work.setContentName(ContSrv::ContType_Multi, 1, "Twenty-one characters", true);
    EXPECT_THAT(peer.ask({0x70, 0x30, 0x00}), IsEmpty());
}

TEST_F(BulkDumps, FavouritesTravelByBank) {
    auto& work = *peer.tools.getWork();
    // The last byte of the number is the place in the bank, here 1, and so is the index of its
    // flag below.
    work.setContentName(ContSrv::ContType_Voice, 0x3F0901, "272:Piano", true);
    std::vector<std::uint8_t> flags(128);
    flags[1] = 1;
    const auto dump = BulkPeer::dump({0x71, 0x0B, 0x00}, flags);
    peer.receive(dump);
    EXPECT_EQ(peer.ask({0x71, 0x0B, 0x00}), std::vector<Message>{dump});
    peer.told();
    // One flag short of a bank, so the dump is refused.
    peer.receive(BulkPeer::dump({0x71, 0x0B, 0x00}, std::span(flags).first(127)));
    EXPECT_THAT(peer.told(), ElementsAre(11, 12, 44));
}

} // namespace

} // namespace BDA
