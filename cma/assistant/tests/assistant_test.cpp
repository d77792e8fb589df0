#include "cma/jobs/jobreceiver.h"
#include "cma/models/tests/livemodels.h"
#include "cma/tables/elements.h"
#include "cma/tests/backend.h"

#include <algorithm>

namespace CMA {

namespace {

using Messages = std::vector<std::string>;

class AssistantTest : public BackEndTest {};

TEST_F(AssistantTest, ComesUpSilentlyWithInitialVoicesAndPartsThatAreOff) {
    EXPECT_EQ(bridge.takeMessages(), Messages{});
    EXPECT_EQ(assistant.currentState(), StmcSrv::StateTyp_GeneralMain);
    EXPECT_EQ(assistant.currentGroupId(), GroupId_Edit);
    EXPECT_FALSE(assistant.getActionStateTool().isStatus(0xFFFFFFFF));
    for (std::uint16_t part = 0; part < 16; ++part) {
        EXPECT_EQ(assistant.getVoiceModel(part)->common.name.getString(), "Initialized Voice");
        auto& block = assistant.getMultiModel()->parts.getElement(part)->param8;
        EXPECT_EQ(block.value(MultiPartParam8::PartSwitch), 0);
    }
    EXPECT_TRUE(assistant.getBulkReceiver()->empty());
}

// One vector goes through all the calls, so the 56 is the total after the whole loop. The four
// events named at the end have to be among those that found no job.
TEST_F(AssistantTest, KnowsTheJobOfEveryEventButThoseOfOthers) {
    std::vector<std::uint32_t> unknown;
    std::vector<JobReceiver*> jobs;
    for (std::uint32_t eventType = 0; eventType <= EvtTyp_JobAllBulk; ++eventType)
        if (!assistant.getJobReceiver(eventType, jobs)) unknown.push_back(eventType);
    EXPECT_EQ(jobs.size(), 56);
    for (const auto eventType :
         {EvtTyp_StopAll, EvtTyp_StopArpeggio, EvtTyp_JobMixVoiceRecall, EvtTyp_JobMixBulk})
        EXPECT_TRUE(std::ranges::count(unknown, eventType)) << eventType;
}

// The expected number equals the low four bits of the setting: 5 gives 5, 16 gives 0 and 17 gives
// 1. Of these settings only 17 turns the device number off.
TEST_F(AssistantTest, FollowsTheDeviceNumber) {
    const struct {
        std::uint8_t setting;
        bool on;
        std::uint8_t number;
    } cases[] = {{0, true, 0}, {5, true, 5}, {17, false, 1}, {16, true, 0}};
    EXPECT_TRUE(assistant.isEnableDeviceNumber());
    for (const auto& c : cases) {
        auto& system = assistant.getSystemModel()->system.param8;
        system.write(SystemParam8::DeviceNumber, c.setting);
        // The parameter next to the device number is set to 1 in each case, and the expectations
        // still follow the setting alone.
        system.write(SystemParam8::DeviceNumber + 1, 1);
        EXPECT_EQ(assistant.isEnableDeviceNumber(), c.on);
        EXPECT_EQ(assistant.getDeviceNumber(), c.number);
    }
}

// Several words can share an owner: 3, 26 and 29 belong to 0, while 0, 7, 30 and 38 belong to 8.
TEST_F(AssistantTest, KnowsWhoSendsByTheGroupWord) {
    const std::pair<std::uint16_t, std::uint32_t> cases[] = {{0, 8},  {1, 2},  {3, 0},  {4, 1},  {7, 8},
                                                             {12, 3}, {26, 0}, {29, 0}, {30, 8}, {38, 8}};
    for (const auto& [word, owner] : cases) EXPECT_EQ(Assistant::ownerIdFromGroupId(word), owner) << word;
    EXPECT_EQ(Assistant::tgiMidiCommand(4), 0x01000001);
}

// Counts its own destruction in a variable of the test, which therefore has to outlive it.
class Bridge : public SendMessageBridge {
public:
    explicit Bridge(int& deleted) : m_deleted(deleted) {}
    ~Bridge() override { ++m_deleted; }

private:
    int& m_deleted;
};

// Each back end lives in a block of its own, so it is gone before the count is checked. The lent
// bridge is a local variable and is still alive at both checks; the 1 comes from the bridge that
// was handed over with true.
TEST(AssistantBridge, IsDeletedOnlyByItsOwner) {
    int deleted = 0;
    Bridge lent(deleted);
    { BackEnd backEnd(&lent); }
    EXPECT_EQ(deleted, 0);
    { BackEnd backEnd(new Bridge(deleted), true); }
    EXPECT_EQ(deleted, 1);
}

// Answers what it is told to, and keeps what it was asked.
class TestJob : public JobReceiver {
public:
    explicit TestJob(std::uint32_t eventType) : JobReceiver(eventType) {}

    // Recorded as kind 1, so that both ways into the job leave the same sort of entry.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override {
        return execOther(arg, ret, 1);
    }
    std::uint32_t execOther(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret,
                            std::uint8_t kind) override {
        // An entry is the kind, then a colon and the first argument if there is an argument
        // holder, then a space: kind 2 with argument 5 gives "2:5 ".
        asked += std::to_string(kind) + (arg ? ":" + std::to_string(arg->read<std::uint8_t>()) : "") + " ";
        // A value of the job's own in the reply. JobRouting expects the job's result as the first
        // item, so this one mustn't take its place.
        if (ret) ret->write<std::uint32_t>(77);
        return result;
    }

    // Grows over all the calls, so one comparison at the end of a test also proves their order.
    std::string asked;
    std::uint32_t result = JOB::Result_Success;
};

// Kind 0 means that no kind is written, which leaves the first argument as the only item. The
// rewind lets the receiver read from the beginning.
EvtSrv::MemoryHolder arguments(std::uint8_t kind, std::uint8_t first) {
    EvtSrv::MemoryHolder arg;
    if (kind != 0) arg.write(kind);
    arg.write(first);
    arg.rewind();
    return arg;
}

// The foreign event leaves no entry. Without a kind, the 1 is used up as the kind and the argument
// reads as 0, hence "1:0"; kinds 1 to 3 keep their 5. A missing argument holder counts as kind 1
// and gives the bare "1 ".
TEST(JobReceiver, GetsItsOwnEventsByKind) {
    TestJob job(EvtTyp_JobAllBulk);
    auto arg = arguments(1, 5);
    EXPECT_EQ(job.receiveEvent(EvtTyp_StopAll, &arg, nullptr), JOB::Result_DoNothing);
    for (const std::uint8_t kind : {0, 1, 2, 3}) {
        auto each = arguments(kind, kind == 0 ? 1 : 5); // without a kind, the first argument stands in for it
        job.receiveEvent(EvtTyp_JobAllBulk, &each, nullptr);
    }
    job.receiveEvent(EvtTyp_JobAllBulk, nullptr, nullptr);
    EXPECT_EQ(job.asked, "1:0 1:5 2:5 3:5 1 ");
}

class JobRouting : public AssistantTest {
protected:
    // The first item of the reply, or 0 where the port took no notice of the event.
    std::uint32_t ask(std::uint32_t eventType) {
        EvtSrv::MemoryHolder reply;
        const auto result = assistant.receiveMain("", eventType, nullptr, &reply);
        reply.rewind();
        const auto job = reply.read<std::uint32_t>();
        // The port's result and the reply have to agree on every call: EvtRes_DoNothing goes with
        // Result_Void and with nothing else.
        EXPECT_EQ(result == EvtSrv::EvtRes_DoNothing, job == JOB::Result_Void);
        return job;
    }

    // Records the changes of the dialog's result. Taking them empties the record, so each check
    // sees what has happened since the one before.
    NewsUpdater<std::uint8_t> progress{assistant.getAdditionalModel()->dialogResult.param8};
};

// The same event is sent before and after a job for it is added to the bulk receivers, so the
// change from Result_Void to the job's result shows that the list is consulted for each event.
TEST_F(JobRouting, AnswersWithTheJobsResult) {
    TestJob job(EvtTyp_JobMixBulk);
    EXPECT_EQ(ask(EvtTyp_JobMixBulk), JOB::Result_Void);
    EXPECT_EQ(progress.take(), "0=0 0=2");
    assistant.getBulkReceiver()->push_back(&job);
    EXPECT_EQ(ask(EvtTyp_JobMixBulk), JOB::Result_Success);
    job.result = JOB::Result_CurrentStateError;
    EXPECT_EQ(ask(EvtTyp_JobMixBulk), JOB::Result_CurrentStateError);
    // The job still fails here, yet the port answers EvtRes_Success: its result says that the
    // event was taken, and the job's result is found only in the reply. The call also shows that a
    // reply isn't required.
    EXPECT_EQ(assistant.receiveMain("", EvtTyp_JobMixBulk, nullptr, nullptr), EvtSrv::EvtRes_Success);
    EXPECT_EQ(ask(EvtTyp_ExecInsEffAllOff), JOB::Result_Success);
    EXPECT_EQ(progress.take(), ""); // only for jobs that change what is stored

    // The first search must leave the vector empty, or the comparison with the single job would
    // fail.
    std::vector<JobReceiver*> found;
    EXPECT_FALSE(assistant.getJobReceiver(EvtTyp_StopAll, found));
    EXPECT_TRUE(assistant.getJobReceiver(EvtTyp_JobMixBulk, found));
    EXPECT_EQ(found, std::vector<JobReceiver*>{&job});
}

// The record holds two pairs, one for each job: a 0 at the start, then 1 for the success of the
// first and 2 for the second, which fails for want of arguments.
TEST_F(JobRouting, ShowsTheProgressOfJobsThatStore) {
    EXPECT_EQ(ask(EvtTyp_StoreOfSystem), JOB::Result_Success);
    EXPECT_EQ(ask(EvtTyp_StoreOfVoice), JOB::Result_NoneArgumentBufferError);
    EXPECT_EQ(progress.take(), "0=0 0=1 0=0 0=2");
}

// The player client.
class Player : public EvtSrv::EventPort {
public:
    using EventPort::EventPort;

    // Keeps the types of the events in the order of their arrival and accepts them all.
    std::uint32_t receiveMain(const char*, std::uint32_t eventType, EvtSrv::MemoryHolder*,
                              EvtSrv::MemoryHolder*) override {
        events.push_back(eventType);
        return EvtSrv::EvtRes_Success;
    }

    std::vector<std::uint32_t> events;
};

// Two clients connect to the same port under different names, which shows that the name decides
// who is told. The second change, from multi to demo, brings exactly one EvtTyp_StopAll to the
// player and nothing to the other.
TEST_F(AssistantTest, TellsThePlayerToStopWhenTheModeChanges) {
    Player other(&backEnd.manager);
    Player player(&backEnd.manager);
    other.connect(CmaEventPortName, "Port_Other", nullptr, nullptr, EvtSrv::ConBehave_Void);
    player.connect(CmaEventPortName, CmaToMmsEventPortName, nullptr, nullptr, EvtSrv::ConBehave_Void);
    assistant.changeState(StmcSrv::StateTyp_GeneralMulti, 0);
    EXPECT_TRUE(player.events.empty()); // nothing was played before
    assistant.changeState(StmcSrv::StateTyp_GeneralDemo, 0);
    EXPECT_EQ(player.events, std::vector<std::uint32_t>{EvtTyp_StopAll});
    EXPECT_TRUE(other.events.empty());
}

} // namespace

} // namespace CMA
