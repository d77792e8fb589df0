/*
 * Tests that a written parameter makes the updaters ask for the right program, or brings the
 * parameters that depend on it in line. The fixture creates the updaters on live models and gives
 * them a recording job, which loads nothing and keeps the argument of each request as a list of
 * numbers. A test writes a value and compares what the job has recorded. Taking the record also
 * empties it, so a check sees only the requests since the one before.
 */
#include "cma/jobs/jobreceiver.h"
#include "cma/jobs/modelupdaters.h"
#include "cma/models/generalstatemanagementtool.h"
#include "cma/models/groupidmanagementtool.h"
#include "cma/models/tests/livemodels.h"
#include "syssrv/evtsrv/memoryholder.h"

#include <vector>

namespace CMA {
namespace {

// Keeps what it is asked for, each item of the argument as a number.
class RecordingJob : public JobReceiver {
public:
    RecordingJob() : JobReceiver(EvtTyp_ReflectOfVoice) {}

    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) override {
        // Reads to the end of the argument, so an item too many shows up in the comparison as well
        // as a wrong one.
        std::vector<std::uint32_t> items;
        while (!arg->isEnd()) items.push_back(arg->read<std::uint32_t>());
        m_requests.push_back(items);
        return JOB::Result_Success;
    }
    std::vector<std::vector<std::uint32_t>> take() { return std::exchange(m_requests, {}); }

private:
    std::vector<std::vector<std::uint32_t>> m_requests;
};

using Requests = std::vector<std::vector<std::uint32_t>>;

class Consistency : public LiveModels {
protected:
    Consistency() {
        createCorrectUpdaters(models, state, groupId);
        createProgramChangeUpdaters(models, job, state);
        createWaveSelectChangeUpdater(models, job);
        createWaveNumberChangeUpdater(models, job);
        createMetronomeChangeUpdater(models, job);
        createMasterChangeUpdaters(models, job, state);
        createRemoteChangeUpdater(models, job);
    }

    GeneralStateManagementTool state{nullptr, nullptr, nullptr, nullptr, StmcSrv::StateTyp_GeneralVoice};
    GroupIdManagementTool groupId;
    RecordingJob job;
    AdditionalParameterModel& additional = *models.getAdditionalModel();
    MultiParameterModel& multi = *models.getMultiModel();
};

TEST_F(Consistency, ASelectedVoiceIsLoadedInTheModeThatPlaysIt) {
    additional.voice.param8.write(1, 0x08);
    additional.voice.param8.write(2, 5);
    // The selection bytes form one number: 0x3F, 0x08 and 5 give 0x3F0805, followed by part 0.
    // There is one request for two writes, as the second byte alone asks for nothing and the
    // program number sets it off.
    EXPECT_EQ(job.take(), (Requests{{0x3F0805, 0, 1}}));
    // Neither the same number again nor the voice of a multi's part may load anything while the
    // mode is voice.
    additional.voice.param8.write(2, 5);
    multi.parts.getElement(3)->voice.write(2, 7);
    EXPECT_EQ(job.take(), Requests{});

    state.setGeneralState(StmcSrv::StateTyp_GeneralMulti);
    additional.voice.param8.write(2, 6);
    EXPECT_EQ(job.take(), Requests{});
    multi.parts.getElement(3)->voice.write(0, 0x3F);
    // The part holds 7 since the step in voice mode, so a plain write would change nothing;
    // writeAnyway passes the value on all the same.
    multi.parts.getElement(3)->voice.writeAnyway(2, 7);
    EXPECT_EQ(job.take(), (Requests{{0x3F0007, 3, 1}}));

    models.enableProgramChange(false);
    multi.parts.getElement(3)->voice.write(2, 8);
    EXPECT_EQ(job.take(), Requests{});
}

TEST_F(Consistency, TheConnectedPlayerLoadsTheVoiceItself) {
    class Player : public EvtSrv::EventPort {
    public:
        using EventPort::EventPort;
        std::uint32_t receiveMain(const char*, std::uint32_t type, EvtSrv::MemoryHolder* arg,
                                  EvtSrv::MemoryHolder*) override {
            // The request comes as one general event whose argument starts with the type of the
            // actual one. The recorded list therefore has EvtTyp_ReflectOfVoice in front of the
            // items that the job would have got.
            EXPECT_EQ(type, EvtTyp_StopAll);
            job.execEvent(arg, nullptr);
            return EvtSrv::EvtRes_Success;
        }
        RecordingJob job;
    };
    EvtSrv::EventPort port(&manager);
    Player player(&manager);
    port.makePublic("player", nullptr);
    player.connect("player", "client", nullptr, nullptr, EvtSrv::ConBehave_Void);
    setMmsEventPort(models, &port, 0);
    additional.voice.param8.write(2, 5);
    EXPECT_EQ(job.take(), Requests{});
    EXPECT_EQ(player.job.take(), (Requests{{EvtTyp_ReflectOfVoice, 0x3F0005, 0, 1}}));
}

TEST_F(Consistency, AWaveformIsLoadedWithWhatTheElementHoldsBesides) {
    auto& key = *models.getVoiceModel(2)->elements.getElement(70);
    key.param16.write(0, 300);
    EXPECT_EQ(job.take(), (Requests{{2, 70, 300, 0}}));
    // The second request repeats the 300, which was not written again: either value sets off a
    // request, and the request carries both.
    key.param8.writeAnyway(1, 0);
    EXPECT_EQ(job.take(), (Requests{{2, 70, 300, 0}}));
}

TEST_F(Consistency, NumbersAskForTheirProgram) {
    models.getSystemModel()->sequencer.param8.write(3, 4);
    EXPECT_EQ(job.take(), (Requests{{16, 0xFF, 0, 4}})) << "the click voice";
    additional.remote.param8.write(0, 9);
    EXPECT_EQ(job.take(), (Requests{{9}}));
    additional.master.param8.write(0, 6);
    EXPECT_EQ(job.take(), (Requests{{6}}));
    EXPECT_EQ(additional.master.param8.value(1), 6) << "\"Current Number\"";

    models.enablePerformanceChange(false); // nobody created it yet
    createPerformanceChangeUpdater(models, job);
    // Creating the updater twice must not double the requests, so the list below has a single
    // entry for the performance.
    createPerformanceChangeUpdater(models, job);
    createMultiChangeUpdater(models, job);
    createDemoChangeUpdater(models, job);
    additional.performance.param8.write(1, 0x42);
    additional.performance.param8.write(2, 3);
    additional.multi.param8.write(0, 11);
    additional.demo.param8.write(0, 12);
    // The performance is asked for as 259, which is 256 for the bank byte 0x42 plus program 3.
    EXPECT_EQ(job.take(), (Requests{{259, 1}, {11, 1}, {12, 1}}));
}

TEST_F(Consistency, AMasterProgramCallsUpAProgramOfTheMode) {
    auto& master = models.getMasterModel()->common.param8;
    master.write(1, 0x3F);
    master.write(2, 0x09);
    master.write(3, 4);
    EXPECT_EQ(job.take(), (Requests{{0x3F0904, 0, 1}}));
    EXPECT_EQ(additional.voice.param8.value(3), 4);
    state.setGeneralState(StmcSrv::StateTyp_GeneralMulti);
    // The same byte of the master now goes to the number of the multi, and the voice keeps the 4
    // it got in voice mode.
    master.write(3, 5);
    EXPECT_EQ(additional.multi.param8.value(0), 5);
    EXPECT_EQ(additional.voice.param8.value(2), 4);
}

TEST_F(Consistency, DependentParametersAreBroughtInLine) {
    auto& voice = models.getVoiceModel(5)->common.param8;
    voice.write(0, 0);
    voice.write(1, 5);
    voice.write(0, 4);
    // Byte 1 can't keep its 5 once byte 0 is 4, and comes down to 4.
    EXPECT_EQ(voice.value(1), 4);

    auto& system = models.getSystemModel()->system.param8;
    system.write(47, 50);
    system.write(46, 15);
    EXPECT_EQ(system.value(47), 0);

    auto& masterEq = multi.masterEq.param8;
    masterEq.write(1, 4);
    masterEq.write(3, 1);
    EXPECT_EQ(masterEq.value(1), 10);

    auto& element = models.getVoiceModel(0)->elements.getElement(0)->param8;
    NewsUpdater news(element);
    element.write(119, 1);
    // The text keeps the order of the news: the dependent values 120 to 124 are told before the
    // 119 that caused them.
    EXPECT_EQ(news.take(), "120=0 121=157 122=64 123=131 124=32 119=1");
}

TEST_F(Consistency, AStoredEqualiserStaysAsItWasStored) {
    auto& masterEq = multi.masterEq.param8;
    masterEq.changeCorrectType(false);
    masterEq.write(1, 4);
    masterEq.write(3, 1);
    // The same two writes turn the 4 into 10 while correction is on. Switching it on again must
    // not correct afterwards what was written without it.
    masterEq.changeCorrectType(true);
    EXPECT_EQ(masterEq.value(1), 4);
}

TEST_F(Consistency, APartTellsItsSendsToWhoTransmitsTheVoice) {
    CoreModelServer others(&manager, instrumentModelSpec);
    auto& voice = others.getVoiceModel(2)->common.param8;
    NewsUpdater transmitter(voice, Role::Sender);
    createCorrectUpdaters(others, state, groupId);
    auto& part = others.getMultiModel()->parts.getElement(2)->param8;
    part.write(14, 100);
    EXPECT_EQ(transmitter.take(), "35=100");
    // The value was told to the sender only; the voice itself still holds 0.
    EXPECT_EQ(voice.value(35), 0);
    state.setGeneralState(StmcSrv::StateTyp_GeneralPerformance);
    others.getMultiModel()->common.param8.write(25, 64);
    part.write(15, 100);
    EXPECT_EQ(transmitter.take(), "36=100 36=50");
    // Whatever group the telling used, the edit group has to be in force again afterwards.
    EXPECT_EQ(groupId.getGroupId(), GroupId_Edit);
}

} // namespace
} // namespace CMA
