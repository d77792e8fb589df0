#include "cma/client/modelinterface.h"
#include "cma/tables/elements.h"
#include "cma/tests/backend.h"

#include <functional>
#include <sstream>

namespace CMA {

namespace {

// Stands in the assistant's place: writes down what is asked, and answers what it is told to.
class AssistantPort : public EvtSrv::EventPort {
public:
    explicit AssistantPort(EvtSrv::EventPortManager* manager) : EventPort(manager) {
        makePublic(CmaEventPortName, nullptr);
    }

    std::uint32_t receiveMain(const char*, std::uint32_t type, EvtSrv::MemoryHolder* arg,
                              EvtSrv::MemoryHolder* reply) override {
        std::ostringstream text;
        text << std::hex << std::uppercase << type << (reply ? " answered:" : ":");
        while (!arg->isEnd()) text << ' ' << arg->read<std::uint32_t>();
        request = text.str();
        for (const auto word : answer)
            if (reply) reply->write(word);
        return result;
    }

    std::string request;
    std::vector<std::uint32_t> answer{JOB::Result_Success};
    std::uint32_t result = EvtSrv::EvtRes_Success;
};

class ClientRequests : public testing::Test {
protected:
    EvtSrv::EventPortManager manager;
    AssistantPort assistant{&manager};
    ModelInterface client{&manager, nullptr};
};

// Items stand in slots of four bytes, so each is a word here.
TEST_F(ClientRequests, AreLaidOutAsTheJobsReadThem) {
    ClientInterface& c = client;
    std::uint32_t number;
    const std::pair<const char*, std::function<std::uint32_t()>> cases[] = {
        {"16 answered: 1 7F 0 5 1", [&] { return c.storeVoice(15, 5, true); }},
        {"15 answered: 1 9 3F 3C 5 0", [&] { return c.storeMixVoice(9, 16, 5, false); }},
        {"13 answered: 1 3F 43 5 1", [&] { return c.storePerf(3, 5, true); }},
        {"12 answered: 1 1D 1", [&] { return c.storeRemote(29); }},
        {"80 answered: 1 0 0 1 81",
         [&] {
             return c.jobVoiceInitNormal(false, true, true, false, false, false, false, false, false, true);
         }},
        {"80 answered: 1 0 1 0 81", [&] { return client.jobVoiceInitNormal(0, 2, 0, 0x81); }},
        {"80 answered: 1 1 1 1 FF", [&] { return client.jobVoiceInitNormal(1, 0, 0, 0); }},
        {"90: 1 0 0 0 8001 0",
         [&] {
             return c.jobMixInit(false, true, false, false, false, false, false, false, false, false, false,
                                 false, false, false, false, false, true, false);
         }},
        {"90: 1 1 0 1 FFFF FF", [&] { return c.jobMixInit(); }},
        {"90: 1 0 1 0 8001 3", [&] { return client.jobMixInit(0, 1, 0, 0x8001, 3); }},
        {"95 answered: 1 1 2 1 0 1 0 1 0 10",
         [&] { return c.jobMixCopyPerf(1, 2, true, false, true, false, true, false, 16); }},
        {"A2: 1 0 3F 41 2 3 4", [&] { return c.jobPerfCopyPartUser(1, 2, 3, 4); }},
        {"B0: 1 0 1 0 2 3 4 5", [&] { return c.jobMasterInit(true, false, 2, 3, 4, 5); }},
        {"3A answered: 1 3F 8 5 2 1", [&] { return c.reflectVoiceForComparison(0x3F, 8, 5, 2); }},
        {"39: 3", [&] { return c.changeComparisonOfMulti(1, false); }},
        {"39 answered: 2", [&] { return c.changeComparisonOfMulti(0, true); }},
        {"25: 1 18 12C 1", [&] { return c.reflectInitialMulti(300, false); }},
        {"40 answered: 1 1 7F F", [&] { return c.getVoiceContentsNumber(127, 15, number); }},
    };
    assistant.answer = {JOB::Result_Success, 0};
    for (const auto& [expected, ask] : cases) {
        EXPECT_EQ(ask(), JOB::Result_Success) << expected;
        EXPECT_EQ(assistant.request, expected);
    }
}

TEST_F(ClientRequests, OutsideTheirRangeAreNotSent) {
    EXPECT_EQ(client.storeVoice(16, 0, true), JOB::Result_ArgumentError);
    EXPECT_EQ(client.storeMixVoice(0, 17, 0, true), JOB::Result_ArgumentError);
    EXPECT_EQ(client.storePerf(4, 0, true), JOB::Result_ArgumentError);
    EXPECT_EQ(client.jobPerfCopyPartUser(4, 0, 0, 0), JOB::Result_ArgumentError);
    EXPECT_EQ(client.changeComparisonOfMulti(2, true), JOB::Result_ArgumentError);
    EXPECT_EQ(client.reflect(nullptr), JOB::Result_NoneArgumentBufferError);
    EvtSrv::MemoryHolder recorded;
    recorded.write(EvtTyp_ReflectOfMulti);
    EXPECT_EQ(client.reflect(&recorded), JOB::Result_Void);
    EXPECT_EQ(assistant.request, "");
}

TEST_F(ClientRequests, AnswerTheJobsResultAndWhatItAppends) {
    assistant.answer = {JOB::Result_OpenContentsError};
    EXPECT_EQ(client.storeVoice(8, 0, true), JOB::Result_OpenContentsError);
    EXPECT_EQ(client.storeMix(3, true), JOB::Result_OpenContentsError);
    assistant.answer = {JOB::Result_Void, JOB::Result_Success};
    EXPECT_EQ(client.storeMix(3, true), JOB::Result_Success);
    EXPECT_EQ(assistant.request, "14 answered: 1 3 1 1 2");

    std::uint32_t number = 0;
    assistant.answer = {JOB::Result_Success, 0x3F0805};
    EXPECT_EQ(client.getVoiceContentsNumber(0, 0, number), JOB::Result_Success);
    EXPECT_EQ(number, 0x3F0805u);
    assistant.result = EvtSrv::EvtRes_DoNothing; // there is no such job
    EXPECT_EQ(client.getVoiceContentsNumber(0, 0, number), EvtSrv::EvtRes_DoNothing);
    EXPECT_EQ(number, ContSrv::ContentNumber_Void);
    EXPECT_EQ(client.jobMixBulk(), EvtSrv::EvtRes_DoNothing);
}

TEST_F(ClientRequests, RepeatTheVoiceThatWasLeftToThePlayer) {
    EvtSrv::MemoryHolder recorded;
    recorded.write(EvtTyp_ReflectOfVoice);
    recorded.write(std::uint32_t{0x3F0805});
    recorded.write(std::uint16_t{0});
    recorded.write(std::uint8_t{1});
    EXPECT_EQ(client.reflect(&recorded), EvtSrv::EvtRes_Success);
    EXPECT_EQ(assistant.request, "23: 1 3F0805 0 1");
}

class ClientModels : public BackEndTest {
protected:
    ModelInterface client{&backEnd.manager, nullptr};
};

TEST_F(ClientModels, AreThoseOfTheAssistant) {
    MultiParameterModel* multi;
    EXPECT_EQ(client.createClientModel(multi), CreateResult_Shared);
    EXPECT_EQ(multi, assistant.getMultiModel());
    client.destroyClientModel(multi);
    EXPECT_EQ(&client.getModel<SystemParameterModel>(), assistant.getSystemModel());
    EXPECT_EQ(client.getVoiceModel(15), assistant.getVoiceModel(15));
    EXPECT_EQ(client.getVoiceModel(16), assistant.getMetronomeModel(0));
    EXPECT_EQ(client.getVoiceModel(17), nullptr);
}

TEST_F(ClientModels, SelectProgramsAndComparisons) {
    auto& additional = *assistant.getAdditionalModel();
    EXPECT_EQ(client.reflectPerf(2, 5), JOB::Result_Success);
    EXPECT_EQ(additional.performance.param8.value(ADD::PerfParam8::BankSelectLsb), 0x42);
    EXPECT_EQ(additional.performance.param8.value(ADD::PerfParam8::CurrentNumber), 5);
    EXPECT_EQ(client.reflectMixVoice(15, 16, 3), JOB::Result_Success);
    EXPECT_EQ(assistant.getMultiModel()->parts.getElement(15)->voice.value(ProgramSelector::Lsb), 0x3C);
    EXPECT_EQ(client.reflectPerfVoice(0, 16, 3), JOB::Result_ArgumentError);
    EXPECT_EQ(client.reflectMixVoice(16, 0, 3), JOB::Result_ArgumentError);

    EXPECT_EQ(client.endComparisonOfMulti(), JOB::Result_DoNothing);
    EXPECT_EQ(client.beginComparisonOfMulti(), JOB::Result_Success);
    additional.common.param8.write(ADD::CommonParam8::CompareStateFlag, 1);
    EXPECT_TRUE(client.checkModeCompare());
    EXPECT_EQ(client.beginComparisonOfMulti(), JOB::Result_DoNothing);
    EXPECT_EQ(client.endComparisonOfMulti(), JOB::Result_Success);
}

TEST_F(ClientModels, AnEditedVoiceIsComparedStoredAndSelectedAgain) {
    assistant.changeState(StmcSrv::StateTyp_GeneralVoice, 0);
    ASSERT_EQ(client.reflectVoice(8, 3), JOB::Result_Success);
    auto& voice = client.getVoiceModel(0)->common.param8;
    auto& state = client.getModel<AdditionalParameterModel>().parts.getElement(0)->param8;
    const auto initial = voice.value(VoiceCommonParam8::Volume);
    voice.write(VoiceCommonParam8::Volume, 55);
    EXPECT_EQ(state.value(ADD::PartParam8::ModeEditCompare), 1);

    EXPECT_TRUE(EvtSrv::isFailure(client.storeVoice(13, 32, true))); // behind the bank's last program
    EXPECT_EQ(state.value(ADD::PartParam8::ModeEditCompare), 1);
    EXPECT_EQ(client.storeVoice(9, 4, true), JOB::Result_Success);
    EXPECT_EQ(state.value(ADD::PartParam8::ModeEditCompare), 0);
    EXPECT_EQ(client.reflectVoice(8, 3), JOB::Result_Success);
    EXPECT_EQ(voice.value(VoiceCommonParam8::Volume), initial);
    EXPECT_EQ(client.reflectVoice(9, 4), JOB::Result_Success);
    EXPECT_EQ(voice.value(VoiceCommonParam8::Volume), 55);
}

} // namespace

} // namespace CMA
