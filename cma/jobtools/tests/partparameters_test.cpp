/*
 * Checks which values a part and its voice tell each other when a voice is transferred, and how
 * that depends on the general state, the action status and the current group. The fixture builds
 * the job tools directly on live models, and two news updaters record what reaches the part and
 * the voice as element=value pairs in the order of arrival. Further tests cover copying part
 * values into the voice, the controller reset and the messages that go out through the recording
 * bridge.
 */
#include "cma/jobtools/jobtools.h"
#include "cma/models/actionstatemanagementtool.h"
#include "cma/models/deviceidmanagementtool.h"
#include "cma/models/generalstatemanagementtool.h"
#include "cma/models/groupidmanagementtool.h"
#include "cma/models/receivedmidictrlmanagementtool.h"
#include "cma/models/tests/livemodels.h"
#include "cma/tables/elements.h"
#include "cma/tests/backend.h"
#include "cma/updaters/sendmessagetools.h"

namespace CMA {

namespace {

constexpr std::uint16_t Part = 2;

// Models without the instrument's updaters: a test's own are the first on each block.
class PartParameters : public LiveModels {
protected:
    // The voice values are written after initialize, so they stand on top of its defaults. Multi
    // state and the voice transfer status are what each test starts from; a test that needs
    // another state sets it itself.
    PartParameters() {
        tools.getVoiceModel(Part)->initialize(VoiceParameterModel::NormalVoice);
        tools.getMultiModel()->initialize(false);
        for (const auto& [element, value] : voiceValues) voice.write(element, value);
        state.setGeneralState(StmcSrv::StateTyp_GeneralMulti);
        action.setStatus(ActionStatus_VoiceTransfer);
    }

    // What the part and the voice were told, once the voice was transferred.
    std::string transfer(std::uint8_t voiceType) {
        // Drops the news of the test's own writes, so that the answer holds only what
        // storeTgBulkVoice caused.
        partNews.take();
        voiceNews.take();
        tools.storeTgBulkVoice(Part, voiceType);
        return partNews.take() + " | " + voiceNews.take();
    }

    // Distinct values make an expected string traceable: pitch bend ranges 28 and 29 turn up in
    // the part as 7=28 8=29, portamento time 32 as 21=32. Several values equal the number under
    // which the voice reports the element, such as 17 and 18 for the knobs.
    static constexpr std::pair<VoiceCommonParam8::Element, std::uint8_t> voiceValues[] = {
        {VoiceCommonParam8::NoteShift, 70},
        {VoiceCommonParam8::AegAttackTime, 7},
        {VoiceCommonParam8::AegSustainLevel, 9},
        {VoiceCommonParam8::Resonance, 16},
        {VoiceCommonParam8::AssignableKnob1Value, 17},
        {VoiceCommonParam8::AssignableKnob2Value, 18},
        {VoiceCommonParam8::MonoPolyMode, 0},
        {VoiceCommonParam8::PitchBendRangeUpper, 28},
        {VoiceCommonParam8::PitchBendRangeLower, 29},
        {VoiceCommonParam8::PortamentoMode, 0},
        {VoiceCommonParam8::PortamentoSwitch, 1},
        {VoiceCommonParam8::PortamentoTime, 32},
        {VoiceCommonParam8::ReverbSend, 35},
        {VoiceCommonParam8::ChorusSend, 36},
    };

    // Members are constructed in the order of declaration. The state, action, group, MIDI and
    // device tools and the bridge must stand before sendTools and tools, which take their
    // addresses, and the references part and voice before the updaters that use them.
    GeneralStateManagementTool state{&manager, nullptr, nullptr, nullptr, StmcSrv::StateTyp_GeneralMain};
    ActionStateManagementTool action;
    GroupIdManagementTool groupId;
    ReceivedMidiCtrlManagementTool received{16};
    DeviceIdManagementTool device{models.getSystemModel()};
    RecordingBridge bridge;
    SendMessageTools sendTools{&bridge, &action, &received, &device};
    JobTools tools{&models, &sendTools, &state, &action, &groupId, &received, nullptr, &manager};
    ModelParams<std::uint8_t>& part = models.getMultiModel()->parts.getElement(Part)->param8;
    ModelParams<std::uint8_t>& voice = models.getVoiceModel(Part)->common.param8;
    NewsUpdater<std::uint8_t> partNews{part, Role::Sender};
    NewsUpdater<std::uint8_t> voiceNews{voice, Role::Sender};
};

TEST_F(PartParameters, AreNeutralForTheVoiceOfVoiceModeAndStayAsTheyAre) {
    state.setGeneralState(StmcSrv::StateTyp_GeneralVoice);
    part.write(MultiPartParam8::Volume, 50);
    EXPECT_EQ(transfer(VoiceParameterModel::NormalVoice),
              "1=2 2=0 3=1 4=127 5=0 6=127 7=28 8=29 9=64 10=64 11=127 13=128 14=35 15=36 16=127 20=1 21=32 "
              "22=0 23=0 42=1 49=64 | 17=17 18=18");
    // A drum voice doesn't pass on its own mode and portamento values: the part hears 2=1, 20=0
    // and 21=64 where the normal voice gave 2=0, 20=1 and 21=32.
    EXPECT_EQ(transfer(VoiceParameterModel::DrumVoice),
              "1=2 2=1 3=1 4=127 5=0 6=127 7=28 8=29 9=64 10=64 11=127 13=128 14=35 15=36 16=127 17=64 20=0 "
              "21=64 22=0 23=127 42=1 49=64 | 17=17 18=18");
    // The transfers only tell values here; the volume written before them is still in the part.
    EXPECT_EQ(part.value(MultiPartParam8::Volume), 50);
}

TEST_F(PartParameters, FollowTheVoiceAsFarAsThePartWantsThat) {
    part.write(MultiPartParam8::VoiceToArpTypeSwitch, 0);
    part.write(MultiPartParam8::ArpTypeToVoiceSwitch, 1);
    part.write(MultiPartParam8::ChorusSend, 15);
    part.write(MultiPartParam8::ReverbSend, 14);
    part.write(MultiPartParam8::AegReleaseTime, 1);
    // At the end come the knobs of all parts.
    EXPECT_EQ(transfer(VoiceParameterModel::NormalVoice), "2=0 20=1 21=32 22=0 56=64 57=64 | 36=15 35=14");
    // Within the program group the part also takes over values that the first transfer left alone:
    // 43=7 is the attack time, 45=9 the sustain level, 53=16 the resonance and 17=70 the note
    // shift. The knobs change from the neutral 64 to the voice's 17 and 18. The scope lasts to the
    // end of the test, so it covers the drum voice too.
    const GroupIdScope programChange(groupId, GroupId_Program);
    EXPECT_EQ(transfer(VoiceParameterModel::NormalVoice),
              "7=28 8=29 43=7 45=9 46=64 53=16 17=70 56=17 57=18 56=17 57=18 | 36=15 35=14");
    // For a drum voice, sustain level and note shift go to 64 instead of the voice's 9 and 70.
    EXPECT_EQ(transfer(VoiceParameterModel::DrumVoice), "45=64 17=64 56=17 57=18 | 36=15 35=14");
    EXPECT_TRUE(action.isStatus(ActionStatus_VoiceTransfer));
}

TEST_F(PartParameters, OfAMultiThatIsLoadedComeFirst) {
    // With this status the direction turns round: the part's values are told to the voice and the
    // voice's own 28 and 29 for the pitch bend range don't reach the part.
    const ActionStatusScope reflecting(action, ActionStatus_ReflectMulti);
    part.write(MultiPartParam8::PartMode, 1);
    EXPECT_EQ(transfer(VoiceParameterModel::NormalVoice),
              "2=1 20=0 21=64 22=1 7=66 8=62 56=64 57=64 | 25=1 36=0 35=12");
    EXPECT_EQ(transfer(VoiceParameterModel::DrumVoice), "7=66 8=62 56=64 57=64 | 36=0 35=12");
    // The voice was told the part's values but still stores the mode that the fixture wrote.
    EXPECT_EQ(voice.value(VoiceCommonParam8::MonoPolyMode), 0);
    // A type that is neither normal nor drum moves nothing but the knobs, and the voice hears
    // nothing.
    EXPECT_EQ(transfer(7), "56=64 57=64 | ");
}

TEST_F(PartParameters, AreStoredInTheVoice) {
    part.write(MultiPartParam8::AegSustainLevel, 100);
    part.write(MultiPartParam8::FilterCutoffFrequency, 101);
    voiceNews.take();
    // The cutoff reaches a drum voice as 15=101, but the sustain level doesn't; 9=100 appears only
    // with the copy for a normal voice below.
    tools.copyPartParamToVoice(Part, VoiceParameterModel::DrumVoice);
    EXPECT_EQ(voiceNews.take(), "25=1 31=0 32=64 30=1 28=66 29=62 7=64 15=101 16=64 17=64 18=64");
    tools.copyPartParamToVoice(Part, VoiceParameterModel::NormalVoice);
    EXPECT_EQ(voiceNews.take(), "9=100 6=64");
}

TEST_F(PartParameters, OfAPerformanceScaleTheSends) {
    auto& common = models.getMultiModel()->common.param8;
    const auto sendOf = [&](std::uint8_t ofMulti, std::uint8_t ofPart) {
        common.write(MultiCommonParam8::ReverbSend, ofMulti);
        part.write(MultiPartParam8::ReverbSend, ofPart);
        const auto told = transfer(VoiceParameterModel::NormalVoice);
        // The reverb send is the last pair of the voice's news, so the text behind the last space
        // is enough: "36=0 35=64" gives "35=64".
        return told.substr(told.rfind(' ') + 1);
    };
    EXPECT_EQ(sendOf(64, 127), "35=127");
    state.setGeneralState(StmcSrv::StateTyp_GeneralPerformance);
    EXPECT_EQ(sendOf(64, 127), "35=64");
    EXPECT_EQ(sendOf(127, 1), "35=1");
    // The product is divided by 127 and rounded down: 64 * 127 / 127 = 64 and 127 * 1 / 127 = 1,
    // but 126 * 1 / 127 = 0. Outside of performances the part's 127 went through unscaled.
    EXPECT_EQ(sendOf(126, 1), "35=0");
}

TEST_F(PartParameters, TheControllerResetComesBackAsTheUserHasIt) {
    auto& system = models.getSystemModel()->system.param8;
    system.write(SystemParam8::ControllerReset, 0);
    NewsUpdater<std::uint8_t> news(system, Role::Sender);
    auto& additional = *models.getAdditionalModel();
    for (const std::uint16_t i : {4, 5})
        additional.parts.getElement(i)->param8.write(ADD::PartParam8::AssignableSwitch2, 1);
    // The first call switches the controller reset to 1, the second brings back the 0 written
    // above. The updater was created after that write, so its news holds these two steps alone. Of
    // the two parts, only part 4 loses its switch.
    tools.changeoverControllerReset(false);
    tools.changeoverControllerReset(true);
    EXPECT_EQ(news.take(), "2=1 2=0");
    EXPECT_EQ(additional.parts.getElement(4)->param8.value(ADD::PartParam8::AssignableSwitch2), 0);
    EXPECT_EQ(additional.parts.getElement(5)->param8.value(ADD::PartParam8::AssignableSwitch2), 1);
}

TEST_F(PartParameters, TheInstrumentHearsOfStoresByTheUserOnly) {
    const auto storeMulti = &SendMessageTools::sendSysExGeneralOperateStoreMultiNumber;
    tools.sendStore(storeMulti, std::uint8_t{5});
    EXPECT_EQ(bridge.takeMessages(), std::vector<std::string>{"F0 7D 10 7F 0D 70 00 09 05 F7"});
    // The silent group suppresses the store message. The scope stays open until the test ends, yet
    // the calls in demo mode below still send one message.
    const GroupIdScope silent(groupId, GroupId_Silent);
    tools.sendStore(storeMulti, std::uint8_t{5});
    EXPECT_TRUE(bridge.takeMessages().empty());

    // In demo mode, a new multi is a new demo.
    state.setGeneralState(StmcSrv::StateTyp_GeneralDemo);
    sendTools.sendModeChange(ModeNumber::Demo, true);
    tools.sendSysExGeneralOperateChangeMulti();
    EXPECT_EQ(bridge.takeMessages(), std::vector<std::string>{"F0 7D 10 7F 0D 0A 00 01 06 F7"});
}

} // namespace

} // namespace CMA
