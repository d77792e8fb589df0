/*
 * Sends MIDI channel messages to the assistant and checks where they end up: in a parameter of a
 * voice, a part or the performance, or as commands to the tone generator. Most tests enter a mode,
 * which also empties the bridge, send messages, then read the live models or take the collected
 * commands. A take removes the commands, so a comparison covers what happened since the last one.
 * The pitch bend steps carry state from row to row and need their order.
 */
#include "cma/tables/elements.h"
#include "cma/tests/backend.h"

namespace CMA {

namespace {

using namespace StmcSrv;
using TgCommands = std::vector<std::pair<std::uint32_t, std::string>>;

// Messages passed on under their own number carry this value, as B2 40 09 for control 64. Those
// turned into a controller carry the next one, with a number that can differ from the received
// one, as B2 07 09 for control 2.
constexpr std::uint32_t ToTg = 0x01000008; // with the owner that most group words have
constexpr std::uint32_t ToTgByController = 0x01000007;
constexpr std::uint16_t Word = GroupId_Edit;

class ChannelMessages : public BackEndTest {
protected:
    ChannelMessages() {
        assistant.getMultiModel()->initialize(false);
        assistant.getVoiceModels()->initialize();
    }

    // Discards what the mode change itself sent, so that a later comparison sees just the effects
    // of the messages under test.
    void enter(std::uint32_t state) {
        assistant.changeState(state, 0);
        bridge.takeTgCommands();
        bridge.takeMessages();
    }
    ModelParams<std::uint8_t>& part(std::uint16_t i) {
        return assistant.getMultiModel()->parts.getElement(i)->param8;
    }
    ModelParams<std::uint8_t>& voice(std::uint16_t part) {
        return assistant.getVoiceModel(part)->common.param8;
    }
    ModelParams<std::uint8_t>& common() { return assistant.getMultiModel()->common.param8; }
    ModelParams<std::uint8_t>& system() { return assistant.getSystemModel()->system.param8; }
    // Success is expected even for messages that change nothing, so a caller has to check the
    // parameters itself. The current group has to be GroupId_Edit afterwards, also when the
    // message came with another word.
    void control(std::uint8_t number, std::uint8_t value, std::uint8_t channel = 0,
                 std::uint16_t word = Word) {
        EXPECT_EQ(assistant.receiveControlChange(number, value, word, channel), ModelSrv::ModelRes_Success);
        EXPECT_EQ(assistant.currentGroupId(), GroupId_Edit);
    }
};

TEST_F(ChannelMessages, ControlChangesSetTheParametersOfWhatTheModePlays) {
    // Volume 5 arrives in one place or in none. In performance mode channel 0 sets the common
    // volume, channel 3 sets nothing with the plain word, and the same channel with
    // GroupWord_PartVoice sets part 3.
    const struct {
        std::uint32_t state;
        std::uint8_t channel;
        std::uint16_t word;
        int voice, performance, part; // the volumes on this channel afterwards
    } cases[] = {
        {StateTyp_GeneralVoice, 3, Word, 5, 0, 0},
        {StateTyp_GeneralPerformance, 0, Word, 0, 5, 0},
        {StateTyp_GeneralPerformance, 3, Word, 0, 0, 0},
        {StateTyp_GeneralPerformance, 3, GroupWord_PartVoice, 0, 0, 5},
        {StateTyp_GeneralMulti, 3, Word, 0, 0, 5},
        {StateTyp_GeneralDemo, 3, Word, 0, 0, 5},
    };
    for (const auto& c : cases) {
        enter(c.state);
        // The three places start at 0, or a 5 left by an earlier row could pass for the result of
        // this one.
        voice(c.channel).write(VoiceCommonParam8::Volume, 0);
        common().write(MultiCommonParam8::Volume, 0);
        part(c.channel).write(MultiPartParam8::Volume, 0);
        control(7, 5, c.channel, c.word);
        EXPECT_EQ(voice(c.channel).value(VoiceCommonParam8::Volume), c.voice);
        EXPECT_EQ(common().value(MultiCommonParam8::Volume), c.performance);
        EXPECT_EQ(part(c.channel).value(MultiPartParam8::Volume), c.part);
    }
    // MIDI channels end at 15 and control numbers at 127. Both messages still return success, and
    // part 3 keeps the 5 from the last row.
    control(7, 6, 16);
    control(200, 6, 3);
    EXPECT_EQ(part(3).value(MultiPartParam8::Volume), 5);
}

TEST_F(ChannelMessages, EachControlNumberHasItsParameter) {
    const struct {
        std::uint8_t number;
        std::uint16_t voice, part;
    } cases[] = {
        {5, VoiceCommonParam8::PortamentoTime, MultiPartParam8::PortamentoTime},
        {10, VoiceCommonParam8::Pan, MultiPartParam8::Pan},
        {71, VoiceCommonParam8::Resonance, MultiPartParam8::FilterResonanceWidth},
        {72, VoiceCommonParam8::AegReleaseTime, MultiPartParam8::AegReleaseTime},
        {73, VoiceCommonParam8::AegAttackTime, MultiPartParam8::AegAttackTime},
        {74, VoiceCommonParam8::CutoffFrequency, MultiPartParam8::FilterCutoffFrequency},
        {75, VoiceCommonParam8::AegDecayTime, MultiPartParam8::AegDecayTime},
        {91, VoiceCommonParam8::ReverbSend, MultiPartParam8::ReverbSend},
        {93, VoiceCommonParam8::ChorusSend, MultiPartParam8::ChorusSend},
    };
    for (const auto& c : cases) {
        enter(StateTyp_GeneralVoice);
        control(c.number, 33, 2);
        EXPECT_EQ(voice(2).value(c.voice), 33) << int{c.number};
        enter(StateTyp_GeneralMulti);
        control(c.number, 34, 2);
        EXPECT_EQ(part(2).value(c.part), 34) << int{c.number};
    }
    // The value becomes on or off at the middle of its range: 64 gives 1 and 63 gives 0.
    control(65, 64, 2);
    EXPECT_EQ(part(2).value(MultiPartParam8::PortamentoSwitch), 1);
    control(65, 63, 2);
    EXPECT_EQ(part(2).value(MultiPartParam8::PortamentoSwitch), 0);
}

TEST_F(ChannelMessages, PartsTakeOnlyWhatTheyReceive) {
    enter(StateTyp_GeneralMulti);
    part(3).write(MultiPartParam8::Volume, 7);
    part(3).write(MultiPartParam8::ReceiveVolumeExpression, 0);
    // Control 11 is expression but can drive foot controller 1 as well. Number 0 takes that second
    // meaning away, so a refused expression leaves nothing to send.
    system().write(SystemParam8::Fc1ControlNumber, 0);
    bridge.takeTgCommands();
    control(7, 5, 3);
    control(11, 5, 3);
    EXPECT_EQ(part(3).value(MultiPartParam8::Volume), 7);
    EXPECT_EQ(bridge.takeTgCommands(), TgCommands{});

    // Both switches have to be on: with ReceiveVolumeExpression at 1 and ReceiveControlChange at 0
    // the volume stays at 7, and it becomes 5 once both are 1.
    part(3).write(MultiPartParam8::ReceiveVolumeExpression, 1);
    part(3).write(MultiPartParam8::ReceiveControlChange, 0);
    control(7, 5, 3);
    EXPECT_EQ(part(3).value(MultiPartParam8::Volume), 7);
    part(3).write(MultiPartParam8::ReceiveControlChange, 1);
    control(7, 5, 3);
    EXPECT_EQ(part(3).value(MultiPartParam8::Volume), 5);
}

TEST_F(ChannelMessages, TheToneGeneratorGetsWhatIsAppliedNowhereElse) {
    enter(StateTyp_GeneralVoice);
    // The commands read as status, number and value in hex: channel 2 gives B2, number 64 is 40
    // and value 9 is 09. Number 123 goes out with 00 instead of the 9 received.
    const struct {
        std::uint8_t number;
        TgCommands commands;
    } cases[] = {
        {64, {{ToTg, "B2 40 09"}}},
        {8, {}},
        {3, {}},                               // means nothing
        {1, {{ToTgByController, "B2 01 09"}}}, // modulation
        {2, {{ToTgByController, "B2 07 09"}}}, // the breath controller has this number
        {123, {{ToTg, "B2 7B 00"}}},
        {11, {{ToTg, "B2 0B 09"}, {ToTgByController, "B2 04 09"}}}, // foot controller 1, and expression too
    };
    for (const auto& c : cases) {
        control(c.number, 9, 2);
        EXPECT_EQ(bridge.takeTgCommands(), c.commands) << int{c.number};
    }
}

TEST_F(ChannelMessages, AControllerTakesOverTheNumberThatItIsGiven) {
    enter(StateTyp_GeneralMulti);
    part(3).write(MultiPartParam8::ReverbSend, 1);
    // Number 91 otherwise sets the reverb send. Given to this controller, it leaves the part at 1
    // and goes out as number 06 with value 20, which is 14 in hex.
    system().write(SystemParam8::RbControlNumber, 91);
    bridge.takeTgCommands();
    control(91, 20, 3);
    EXPECT_EQ(part(3).value(MultiPartParam8::ReverbSend), 1);
    EXPECT_EQ(bridge.takeTgCommands(), (TgCommands{{ToTgByController, "B3 06 14"}}));

    // When the part refuses the controller, nothing is sent. Setting its number back to 0 frees
    // 91, which then sets the reverb send to 20.
    part(3).write(MultiPartParam8::ReceiveRb, 0);
    bridge.takeTgCommands();
    control(91, 20, 3);
    EXPECT_EQ(bridge.takeTgCommands(), TgCommands{});
    system().write(SystemParam8::RbControlNumber, 0);
    control(91, 20, 3);
    EXPECT_EQ(part(3).value(MultiPartParam8::ReverbSend), 20);
}

TEST_F(ChannelMessages, KnobsAndSwitchesAreShown) {
    constexpr std::uint8_t Knob1 = 16, Knob2 = 17, Switch1 = 86;
    auto& state = assistant.getAdditionalModel()->parts.getElement(5)->param8;
    enter(StateTyp_GeneralVoice);
    // In voice mode channel 0 stores the knob in the voice, while channel 5 stores it in part 5.
    control(Knob1, 100, 0, GroupWord_Received);
    control(Knob2, 101, 5, GroupWord_Received);
    EXPECT_EQ(voice(0).value(VoiceCommonParam8::AssignableKnob1Value), 100);
    EXPECT_EQ(part(5).value(MultiPartParam8::AssignableKnob2Value), 101);
    control(Knob1, 99, 0, GroupId_Edit); // it comes from there
    EXPECT_EQ(voice(0).value(VoiceCommonParam8::AssignableKnob1Value), 100);
    EXPECT_FALSE(assistant.getActionStateTool().isStatus(ActionStatus_AssignControl));

    enter(StateTyp_GeneralMulti);
    // The state follows the switch although the part doesn't receive it.
    part(5).write(MultiPartParam8::ReceiveAssignableSwitch1, 0);
    control(Switch1, 64, 5);
    EXPECT_EQ(state.value(ADD::PartParam8::AssignableSwitch1), 1);
    control(Switch1, 63, 5);
    EXPECT_EQ(state.value(ADD::PartParam8::AssignableSwitch1), 0);
}

TEST_F(ChannelMessages, DataEntrySetsThePitchBendRange) {
    constexpr std::uint8_t RpnMsb = 101, RpnLsb = 100, NrpnMsb = 99, Data = 6, Up = 96, Down = 97;
    enter(StateTyp_GeneralMulti);
    const auto range = [&] {
        return std::pair<int, int>(part(2).value(MultiPartParam8::PitchBendRangeUpper),
                                   part(2).value(MultiPartParam8::PitchBendRangeLower));
    };
    // The range lies around 64, so data 12 gives 64 + 12 = 76 and 64 - 12 = 52. It is limited to
    // 24 steps, so 30 gives 88 and 40. Up and down move both ends by one and stop at those limits
    // and at 64. A row starts from the selection and range that the one before it left.
    const struct {
        std::uint8_t number, value;
        std::pair<int, int> range;
    } steps[] = {
        {Data, 5, {66, 62}}, // nothing is selected yet
        {RpnMsb, 0, {66, 62}},
        {RpnLsb, 0, {66, 62}},
        {Data, 12, {76, 52}},
        {Up, 0, {77, 51}},
        {Data, 30, {88, 40}},
        {Up, 0, {88, 40}},
        {Down, 0, {87, 41}},
        {Data, 0, {64, 64}},
        {Down, 0, {64, 64}},
        {NrpnMsb, 1, {64, 64}},
        {Data, 9, {64, 64}}, // the other kind, though not
                             // complete yet
        {RpnLsb, 0, {64, 64}},
        {Data, 9, {73, 55}}, // the MSB is still there
        {121, 0, {73, 55}},
        {Data, 1, {73, 55}}, // reset
    };
    part(2).write(MultiPartParam8::PitchBendRangeUpper, 66);
    part(2).write(MultiPartParam8::PitchBendRangeLower, 62);
    for (const auto& step : steps) {
        control(step.number, step.value, 2);
        EXPECT_EQ(range(), step.range) << int{step.number} << ' ' << int{step.value};
    }
}

TEST_F(ChannelMessages, ModeMessagesSetOmniAndMono) {
    enter(StateTyp_GeneralVoice);
    // 125 sets the receive channel to 16, and 124 sets it to 0 although the message came on
    // channel 4.
    control(125, 0, 4);
    EXPECT_EQ(system().value(SystemParam8::BasicReceiveChannel), 16);
    control(124, 0, 4);
    EXPECT_EQ(system().value(SystemParam8::BasicReceiveChannel), 0);
    // 127 sets the mode to 1 even with 99 as its value. For 126 the value counts: 17 is more than
    // the sixteen MIDI channels and is ignored, while 16 sets the mode to 0.
    control(127, 99, 4);
    EXPECT_EQ(voice(4).value(VoiceCommonParam8::MonoPolyMode), 1);
    control(126, 17, 4);
    EXPECT_EQ(voice(4).value(VoiceCommonParam8::MonoPolyMode), 1);
    control(126, 16, 4);
    EXPECT_EQ(voice(4).value(VoiceCommonParam8::MonoPolyMode), 0);
}

TEST_F(ChannelMessages, NotesOfTheSecondSixteenChannelsGoToTheToneGenerator) {
    bridge.takeTgCommands();
    EXPECT_EQ(assistant.receiveNoteOn(3, 60, 100, Word), ModelSrv::ModelRes_DoNothing);
    EXPECT_EQ(bridge.takeTgCommands(), TgCommands{});
    EXPECT_EQ(assistant.receiveNoteOn(19, 60, 100, Word), ModelSrv::ModelRes_Success);
    // Channel 19 is 16 + 3, so the status is 93, followed by note 60 as 3C and velocity 100 as 64.
    // The F5 commands enclose the note, so that what follows isn't taken for the second sixteen
    // channels.
    EXPECT_EQ(bridge.takeTgCommands(),
              (TgCommands{{ToTg, "F5 02 00"}, {ToTg, "93 3C 64"}, {ToTg, "F5 01 00"}}));
    assistant.receiveNoteOff(19, 60, 0, Word);
    EXPECT_EQ(bridge.takeTgCommands()[1].second, "83 3C 00");
}

TEST_F(ChannelMessages, PitchBendAndAfterTouchRespectTheReceiveSwitches) {
    enter(StateTyp_GeneralMulti);
    // DoNothing comes back although a command was sent, whereas a part that refuses the message
    // gives Success. Of the two data bytes just the 65 goes out, as 41.
    EXPECT_EQ(assistant.receivePitchBend(2, 1, 65, Word), ModelSrv::ModelRes_DoNothing);
    EXPECT_EQ(bridge.takeTgCommands(), (TgCommands{{ToTgByController, "B2 00 41"}}));
    part(2).write(MultiPartParam8::ReceivePb, 0);
    part(2).write(MultiPartParam8::ReceiveAt, 0);
    bridge.takeTgCommands();
    EXPECT_EQ(assistant.receivePitchBend(2, 1, 65, Word), ModelSrv::ModelRes_Success);
    EXPECT_EQ(assistant.receiveAfterTouch(2, 9), ModelSrv::ModelRes_Success);
    EXPECT_EQ(assistant.receiveAfterTouch(3, 9), ModelSrv::ModelRes_DoNothing);
    EXPECT_EQ(assistant.receiveAfterTouch(99, 9), ModelSrv::ModelRes_DoNothing);
    EXPECT_EQ(bridge.takeTgCommands(), TgCommands{});
}

// Bank select MSB and LSB and the program.
std::string selection(ModelParams<std::uint8_t>& block) {
    const std::uint8_t bytes[] = {block.value(0), block.value(1), block.value(2)};
    return hexText(bytes);
}

TEST_F(ChannelMessages, AProgramChangeSelectsInTheBankReceivedBefore) {
    constexpr int None = -1;
    // A program past the limit is reduced: 70 becomes 3F in voice bank 20, and 20 becomes 0F in
    // multi bank 3C, while performance bank 42 takes 70 as 46. Bank 11 22 isn't accepted in multi
    // mode, so the part keeps 3F 00 and gets program 20 as 14. With an LSB alone the MSB stays, as
    // in 3F 02 05.
    const struct {
        std::uint32_t state;
        std::uint8_t channel;
        std::uint16_t word;
        int msb, lsb;
        std::uint8_t program;
        const char* voice;
        const char* performance;
        const char* part;
    } cases[] = {
        {StateTyp_GeneralVoice, 0, Word, 0x3F, 0x20, 70, "3F 20 3F", "3F 40 00", "3F 00 00"},
        {StateTyp_GeneralVoice, 5, Word, 0x3F, 0x01, 5, "3F 00 05", "3F 40 00", "3F 00 00"},
        {StateTyp_GeneralVoice, 0, Word, 0x3F, 0x3C, 5, "3F 00 05", "3F 40 00",
         "3F 00 00"}, // for multis only
        {StateTyp_GeneralVoice, 0, Word, None, 0x02, 5, "3F 02 05", "3F 40 00", "3F 00 00"},
        {StateTyp_GeneralPerformance, 5, Word, 0x3F, 0x42, 70, "3F 00 00", "3F 42 46", "3F 00 00"},
        {StateTyp_GeneralPerformance, 2, GroupWord_PartVoice, None, None, 7, "3F 00 00", "3F 40 00",
         "3F 00 07"},
        {StateTyp_GeneralMulti, 2, Word, 0x3F, 0x3C, 20, "3F 00 00", "3F 40 00", "3F 3C 0F"},
        {StateTyp_GeneralMulti, 2, Word, 0x11, 0x22, 20, "3F 00 00", "3F 40 00", "3F 00 14"},
    };
    auto& additional = *assistant.getAdditionalModel();
    for (const auto& c : cases) {
        enter(c.state);
        auto& partVoice = assistant.getMultiModel()->parts.getElement(c.channel)->voice;
        // Rows share these selectors, so they go back to their defaults first. The part's MSB is
        // then set to 3F, which the expected texts rely on.
        for (auto* block : {&additional.voice.param8, &additional.performance.param8, &partVoice})
            for (std::uint16_t i = 0; i < 3; ++i) block->writeDefault(i, false);
        partVoice.write(0, 0x3F);
        if (c.msb != None) control(0, c.msb, c.channel, c.word);
        if (c.lsb != None) control(32, c.lsb, c.channel, c.word);
        EXPECT_EQ(assistant.receiveProgramChange(c.channel, c.program, c.word), ModelSrv::ModelRes_Success);
        EXPECT_EQ(selection(additional.voice.param8), c.voice);
        EXPECT_EQ(selection(additional.performance.param8), c.performance);
        EXPECT_EQ(selection(partVoice), c.part);
    }
}

TEST_F(ChannelMessages, ABankSelectIsForOneProgramChange) {
    enter(StateTyp_GeneralMulti);
    auto& partVoice = assistant.getMultiModel()->parts.getElement(2)->voice;
    control(0, 0x3F, 2);
    control(32, 0x05, 2);
    // A program change that the part refuses doesn't use up the bank select, so the MSB still
    // counts as received.
    part(2).write(MultiPartParam8::ReceiveProgramChange, 0);
    assistant.receiveProgramChange(2, 3, Word);
    EXPECT_TRUE(assistant.receivedBankSelect(2, Word).isReceivedMsb());
    // A direct write of the program number does clear it, so an old bank select can't join a later
    // program change.
    partVoice.writeAnyway(ProgramSelector::ProgramNumber, 9); // from wherever
    EXPECT_FALSE(assistant.receivedBankSelect(2, Word).isReceivedMsb());
    EXPECT_EQ(assistant.receiveProgramChange(16, 3, Word), ModelSrv::ModelRes_Success);
}

} // namespace

} // namespace CMA
