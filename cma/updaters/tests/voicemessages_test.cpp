/*
 * Checks what a written voice, arpeggio, metronome or waveform parameter sets off: messages to the
 * instrument, commands to the tone generator and edit marks. The tests enter a mode, write through
 * the assistant's models and compare what the bridge and the buffers have gathered, as hexadecimal
 * text. Taking also empties, so a test first takes and drops what its preparation sent; otherwise
 * those leftovers would be counted with the change. Group and status are set by scope objects and
 * end with their block.
 */
#include "cma/models/arpeggioparametermodel.h"
#include "cma/models/multiparametermodel.h"
#include "cma/models/systemparametermodel.h"
#include "cma/models/tests/livemodels.h"
#include "cma/models/voiceparametermodelmap.h"
#include "cma/models/waveparametermodel.h"
#include "cma/updaters/parametersender.h"
#include "cma/updaters/tests/messagestest.h"
#include "cma/updaters/tginterfacebuffer.h"

#include <functional>

namespace CMA {
namespace {

constexpr auto NormalVoice = VoiceParameterModel::NormalVoice;
constexpr auto DrumVoice = VoiceParameterModel::DrumVoice;

class VoiceMessages : public MessagesTest {
protected:
    VoiceMessages() {
        // Parts 0 and 5 are the ones whose voices the tests write to; 5 shows up in messages and
        // command words, where 0 would look like an empty byte.
        for (const auto part : {0, 5}) voice(part).initialize(NormalVoice);
        assistant.getArpeggioModel()->initialize(false, false, true);
    }

    VoiceParameterModel& voice(int part) {
        return *assistant.getVoiceModel(static_cast<std::uint16_t>(part));
    }
    ModelParams<std::uint8_t>& element(int part, int number) {
        return voice(part).elements.getElement(static_cast<std::uint16_t>(number))->param8;
    }
};

// Values above 127 travel as two bytes of seven bits, the higher first: the wave number 300 is 2 *
// 128 + 44 and goes out as 02 2C, and 200 is 128 + 72, thus 01 48. The parameter decides on the
// width, not the value, as 100 in a two-byte parameter gives 00 64.
TEST_F(VoiceMessages, EachParameterGoesWhereTheVoiceTypeKeepsIt) {
    const struct {
        const char* what;
        std::uint8_t type;
        std::function<void(VoiceParameterModel&)> change;
        Sent sent;
    } cases[] = {
        {"a value", NormalVoice, [](auto& v) { v.common.param8.write(23, 100); }, {"40 00 40 64"}},
        {"a value of a drum voice",
         DrumVoice,
         [](auto& v) { v.common.param8.write(5, 70); },
         {"46 00 1F 46"}},
        {"two bytes", NormalVoice, [](auto& v) { v.common.param8.write(40, 100); }, {"40 06 01 00 64"}},
        {"functions of sliders and knobs",
         NormalVoice,
         [](auto& v) {
             // Both functions share one byte, parameter 3 in its upper half and parameter 4 in its
             // lower. The second message therefore repeats the 3 written before: 2 * 16 + 3 is 23
             // in hexadecimal.
             v.common.param8.write(4, 3);
             v.common.param8.write(3, 2);
         },
         {"40 00 1E 03", "40 00 1E 23"}},
        {"a parameter without a place", NormalVoice, [](auto& v) { v.common.param8.write(2, 3); }, {}},
        {"a wave number",
         NormalVoice,
         [](auto& v) { v.elements.getElement(7)->param16.write(0, 300); },
         {"41 07 03 02 2C"}},
        {"the second page of an element",
         NormalVoice,
         [](auto& v) { v.elements.getElement(3)->param8.write(85, 200); },
         {"42 03 01 01 48"}},
        {"a drum key",
         DrumVoice,
         [](auto& v) { v.elements.getElement(72)->param8.write(6, 65); },
         {"47 48 08 41"}},
        {"switches for the controller sets",
         NormalVoice,
         [](auto& v) {
             // Each write clears one bit of a shared byte and sends the byte again: 3D lacks bit
             // 1, 35 lacks bit 3 as well, and 25 lacks bit 4 too. The message is thus built from
             // the current values of all its switches.
             for (const std::uint16_t set : {23, 25, 26}) v.elements.getElement(1)->param8.write(set, 0);
         },
         {"41 01 19 00 3D", "41 01 19 00 35", "41 01 19 00 25"}},
        {"switches for the LFO sets",
         NormalVoice,
         [](auto& v) { v.elements.getElement(1)->param8.write(29, 0); },
         {"41 01 1B 00 05"}},
        {"an audition phrase",
         DrumVoice,
         [](auto& v) { v.audition.param16.write(0, 129); },
         {"46 07 00 01 01"}},
        {"a connection of effects",
         DrumVoice,
         [](auto& v) { v.insertion.param8.write(0, 2); },
         {"46 00 46 02"}},
    };
    enter(VoiceMode);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        voice(0).initialize(c.type, true);
        sent();
        c.change(voice(0));
        EXPECT_EQ(sent(), c.sent);
    }
}

TEST_F(VoiceMessages, AnEffectTravelsAsItsTypeItsPresetAndItsParameters) {
    enter(VoiceMode);
    auto& effect = voice(0).insertion.blocks.getElement(1)->param16;
    constexpr std::uint16_t DelayLr = 9;
    effect.write(EffectParameterSpecTableInterface::Type, DelayLr);
    const auto messages = sent();
    ASSERT_GT(messages.size(), 2u);
    // The type written as 9 travels as the pair 02 40. The preset and the parameters follow,
    // because a new type resets them.
    EXPECT_EQ(messages[0], "40 04 00 02 40");
    EXPECT_EQ(messages[1], "40 04 02 00");
    EXPECT_TRUE(messages[2].starts_with("40 04 03 "));

    effect.write(5, 300);
    EXPECT_EQ(sent(), Sent{"40 04 03 02 2C"});
    effect.write(EffectParameterSpecTableInterface::Msb, 3);
    EXPECT_EQ(sent(), Sent{});
}

TEST_F(VoiceMessages, InMultiModeThePartIsNamedFirst) {
    enter(MultiMode);
    voice(5).common.param8.write(23, 100);
    EXPECT_EQ(sent(), (Sent{"0D 00 00 05", "40 00 40 64"}));
    voice(5).common.name.setString("Pad", false);
    const auto name = sent();
    // Twenty characters with two messages each, part and character, make 40. Character n stands in
    // message 2n + 1: the d of Pad, number 2, is message 5 with 64, and the last, number 19, is
    // message 39 with 00, so the unused rest of the name is sent too.
    ASSERT_EQ(name.size(), 40u);
    EXPECT_EQ(name[1], "40 00 00 50");
    EXPECT_EQ(name[4], "0D 00 00 05");
    EXPECT_EQ(name[5], "40 00 02 64");
    EXPECT_EQ(name[39], "40 00 13 00");
}

TEST_F(VoiceMessages, AChangeMarksItsPartInEveryMode) {
    for (const auto mode : {VoiceMode, PerformanceMode, MultiMode, DemoMode}) {
        enter(mode);
        additional.initialize(true);
        sent();
        voice(5).common.param8.write(23, 100);
        voice(5).common.param8.write(23, 101);
        // Performance and demo mode send nothing for a voice parameter, yet the mark below is set
        // in them too.
        EXPECT_EQ(sent().empty(), mode == PerformanceMode || mode == DemoMode);
        EXPECT_TRUE(isPartEdited(5));
        EXPECT_FALSE(isPartEdited(0));
    }
}

// What a change sets off in the context in which it is made: a command to the tone generator, a message to
// the instrument, and an edit mark.
TEST_F(VoiceMessages, TheContextDecidesWhatAChangeSetsOff) {
    using Counts = std::array<std::size_t, 3>;
    // Read the rows against the first, a plain edit, which sets off everything. An answer still
    // gives a message but neither command nor mark. A voice transfer hands over no command, since
    // its records are collected in a buffer.
    const struct {
        std::uint16_t groupId;
        std::uint32_t status;
        std::uint8_t device;
        Counts expected;
    } cases[] = {
        {GroupId_Edit, 0, 0, {1, 1, 1}},
        {GroupId_Silent, 0, 0, {1, 0, 1}},
        {GroupId_Mirror, 0, 0, {1, 0, 0}},
        {GroupId_Answer, 0, 0, {0, 1, 0}},
        {GroupId_MixVoice, 0, 0, {1, 1, 1}},
        {7, 0, 0, {1, 0, 1}}, // from the instrument
        {36, 0, 0, {1, 0, 1}},
        {GroupId_Edit, 0, 17, {1, 0, 1}}, // the device is off
        {GroupId_Edit, ActionStatus_ReflectMaster, 0, {1, 0, 0}},
        {GroupId_Edit, ActionStatus_ReflectWaveform, 0, {1, 0, 0}},
        {GroupId_Edit, ActionStatus_VoiceTransfer, 0, {0, 0, 0}},
        {GroupId_Edit, ActionStatus_WaveformTransfer, 0, {1, 1, 1}},
    };
    enter(VoiceMode);
    // Counted up for every row, so that each write changes the stored value.
    std::uint8_t value = 0;
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << "group " << c.groupId << ", status " << c.status);
        additional.initialize(true);
        assistant.getSystemModel()->system.param8.write(SystemParam8::DeviceNumber, c.device);
        bridge.takeTgCommands();
        bridge.takeMessages();
        {
            const GroupIdScope scope(assistant.getGroupIdTool(), c.groupId);
            const ActionStatusScope status(assistant.getActionStateTool(), c.status);
            voice(0).common.param8.write(23, ++value);
        }
        const Counts counts{bridge.takeTgCommands().size(), bridge.takeMessages().size(),
                            std::size_t{isPartEdited(0)}};
        EXPECT_EQ(counts, c.expected);
    }
}

TEST_F(VoiceMessages, WhatAChangeSetsOffCanBeSwitchedOffForEachList) {
    using Counts = std::array<std::size_t, 3>;
    const struct {
        SendSwitches switches;
        Counts expected;
    } cases[] = {{{}, {1, 1, 1}},
                 {{.anything = false}, {0, 0, 0}},
                 {{.messages = false}, {1, 0, 1}},
                 {{.commands = false}, {0, 1, 1}}};
    enter(VoiceMode);
    auto& common = voice(0).common;
    std::uint8_t value = 0;
    for (const auto& c : cases) {
        additional.initialize(true);
        forgetSent();
        assistant.getSender().setSwitches(common.param8, c.switches);
        common.param8.write(23, ++value);
        const Counts counts{bridge.takeTgCommands().size(), sent().size(), std::size_t{isPartEdited(0)}};
        EXPECT_EQ(counts, c.expected);
    }
    // The name is a list of its own whose switches were not touched, so it still sends.
    common.name.setString("Sent", true);
    EXPECT_FALSE(sent().empty());
}

TEST_F(VoiceMessages, TheDeviceNumberStandsInEveryMessage) {
    enter(VoiceMode);
    // The third byte is 10 in hexadecimal plus the device: setting 3 gives 13, while 16 gives 10.
    const struct {
        std::uint8_t setting;
        const char* message;
    } cases[] = {{3, "F0 7D 13 7F 0D 40 00 40 05 F7"}, {16, "F0 7D 10 7F 0D 40 00 40 05 F7"}};
    for (const auto& c : cases) {
        assistant.getSystemModel()->system.param8.write(SystemParam8::DeviceNumber, c.setting);
        bridge.takeMessages();
        voice(0).common.param8.writeAnyway(23, 5);
        EXPECT_EQ(bridge.takeMessages(), Sent{c.message});
    }
}

TEST_F(VoiceMessages, AnElementThatIsMutedOrNotTheSoloOneGoesOutSwitchedOff) {
    // Solo beats mute: with solo on, element 4 goes out as 01 when it is selected, although it is
    // muted, and as 00 when element 2 is selected, although it is not. The key of a drum voice
    // goes out as 01 in spite of both.
    const struct {
        std::uint8_t voiceType, solo, selected, muted;
        const char* message;
    } cases[] = {
        {NormalVoice, 0, 0, 0, "41 04 00 01"}, {NormalVoice, 0, 0, 1, "41 04 00 00"},
        {NormalVoice, 1, 4, 1, "41 04 00 01"}, {NormalVoice, 1, 2, 0, "41 04 00 00"},
        {DrumVoice, 1, 2, 1, "47 04 00 01"},
    };
    enter(VoiceMode);
    auto& part = *additional.parts.getElement(0);
    for (const auto& c : cases) {
        voice(0).initialize(c.voiceType, true);
        part.param8.write(ADD::PartParam8::ElementSoloSwitch, c.solo);
        part.param8.write(ADD::PartParam8::CurrentSelectElement, c.selected);
        part.elements.getElement(4)->param8.write(ADD::ElementParam8::ElementMuteSwitch, c.muted);
        bridge.takeMessages();
        element(0, 4).writeAnyway(VoiceElementParam8::ElementAssign, 1);
        EXPECT_EQ(sent(), Sent{c.message});
    }
}

TEST_F(VoiceMessages, InVoiceModeTheToneGeneratorsPartFollowsTheVoice) {
    constexpr std::uint32_t PartCommand = 0xF0000200;
    auto& part = assistant.getMultiModel()->parts.getElement(5)->param8;
    part.write(MultiPartParam8::Pan, 30);
    for (const auto mode : {VoiceMode, MultiMode}) {
        enter(mode);
        // The values differ so that the write in the second mode is a change too: 70 is 46 and 75
        // is 4B in the messages.
        voice(5).common.param8.write(VoiceCommonParam8::Pan, mode == VoiceMode ? 70 : 75);
        const auto commands = bridge.takeTgCommands();
        ASSERT_EQ(commands.size(), mode == VoiceMode ? 1u : 0u);
        if (mode == VoiceMode) {
            EXPECT_EQ(commands[0].first, PartCommand + 5);
        }
        // The voice's pan is told in the place of the part's, but the multi's own 30 has to
        // survive this.
        EXPECT_EQ(part.value(MultiPartParam8::Pan), 30);
        EXPECT_EQ(sent().back(), mode == VoiceMode ? "40 00 1F 46" : "40 00 1F 4B");
    }
}

TEST_F(VoiceMessages, AnAssignableKnobActsLikeTheController) {
    // A control change on the first channel with the value 20, which is 14 in hexadecimal.
    constexpr const char* knob1 = "B0 08 14";
    for (const auto mode : {VoiceMode, MultiMode}) {
        enter(mode);
        for (const std::uint8_t controlNumber : {0, 91}) {
            assistant.getSystemModel()->system.param8.write(SystemParam8::Assign1ControlNumber,
                                                            controlNumber);
            forgetSent();
            voice(0).common.param8.writeAnyway(VoiceCommonParam8::AssignableKnob1Value, 20);
            const auto commands = bridge.takeTgCommands();
            // With control number 0, or in multi mode, the knob gives no command.
            const bool isReplayed = mode == VoiceMode && controlNumber != 0;
            ASSERT_EQ(commands.size(), isReplayed ? 1u : 0u);
            if (isReplayed) {
                EXPECT_EQ(commands[0].second, knob1);
            }
        }
    }
}

TEST_F(VoiceMessages, ANewConnectionOfEffectsResendsThoseInUse) {
    enter(VoiceMode);
    auto& insertion = voice(0).insertion;
    NewsUpdater<std::uint16_t> a(insertion.blocks.getElement(0)->param16);
    NewsUpdater<std::uint16_t> b(insertion.blocks.getElement(1)->param16);
    NewsUpdater<std::uint16_t> vocoder(insertion.param16);
    // Connection 3 uses the vocoder, so its effect alone is resent. Connection 2 uses the two
    // insertion blocks, which are then resent instead.
    insertion.param8.write(0, 3);
    EXPECT_EQ(a.take() + b.take(), "");
    EXPECT_EQ(vocoder.take(), " initialize");
    insertion.param8.write(0, 2);
    EXPECT_EQ(a.take() + b.take(), " initialize initialize");
    EXPECT_EQ(vocoder.take(), "");
    // The instrument hears of the two writes but not of the resent effects.
    EXPECT_EQ(sent(), (Sent{"40 00 4E 03", "40 00 4E 02"}));
    EXPECT_EQ(assistant.currentGroupId(), GroupId_Edit);
}

TEST_F(VoiceMessages, ArpeggiosBelongToTheVoiceOrToTheMulti) {
    const auto set = [&](std::uint16_t part, std::uint16_t index, std::uint8_t value) {
        assistant.getArpeggioModel()->parts.getElement(part)->param8.writeAnyway(index, value);
    };
    // In voice mode the messages carry the voice's address, 40 or 46 by its type, and the output
    // channel is left out. In the performance and the multi, the second byte of a part's message
    // is its number, 09, and the channel goes out as 03. Demo mode sends nothing but marks the
    // multi all the same.
    const struct {
        std::uint32_t mode;
        std::uint8_t voiceType;
        Sent sent;
        bool marksPart;
    } cases[] = {
        {VoiceMode, NormalVoice, {"40 30 15 05", "40 30 01 00 64", "40 30 45 02 2C"}, true},
        {VoiceMode, DrumVoice, {"46 30 15 05", "46 30 01 00 64", "46 30 45 02 2C"}, true},
        {PerformanceMode,
         NormalVoice,
         {"34 09 08 05", "34 09 02 03", "30 30 01 00 64", "34 09 38 02 2C"},
         false},
        {MultiMode, NormalVoice, {"38 09 08 05", "38 09 02 03", "36 30 01 00 64", "38 09 38 02 2C"}, false},
        {DemoMode, NormalVoice, {}, false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.mode);
        enter(c.mode);
        voice(0).initialize(c.voiceType, true);
        additional.initialize(false);
        bridge.takeMessages();
        set(9, 5, 5);
        set(9, ArpeggioPartParam8::MidiOutChannel, 3);
        assistant.getArpeggioModel()->common.param16.writeAnyway(0, 100);
        assistant.getArpeggioModel()->parts.getElement(9)->param16.writeAnyway(0, 300);
        EXPECT_EQ(sent(), c.sent);
        EXPECT_EQ(isPartEdited(0), c.marksPart);
        EXPECT_EQ(isMultiEdited(), !c.marksPart);
    }
}

// The records that a transfer takes: four bytes of code, four of value.
std::string records(TGInterfaceBuffer& buffer) {
    const auto text = hexText({buffer.getPointer(), buffer.getSize()});
    buffer.resetUsed();
    return text;
}

TEST_F(VoiceMessages, TheMetronomeIsOnlyTransferredWhole) {
    auto& metronome = *assistant.getMetronomeModel(0);
    auto& buffer = *assistant.getVoiceTgiBuffer();
    // The common offset is centred on 64: 100 with 80 gives 116, or 74 in hexadecimal, and 100
    // with 10 gives 46, or 2E. Sums outside the range stop at its ends: 20 with 30 would be -14
    // and gives 00, 120 with 127 gives 7F, and the cutoff, which reaches 255, gives FF for 250
    // with 100.
    const struct {
        std::uint16_t common;
        std::uint8_t offset;
        std::uint16_t element;
        std::uint8_t value;
        const char* record;
    } cases[] = {
        {VoiceCommonParam8::AegAttackTime, 80, VoiceElementParam8::AegAttackTime, 100, "74"},
        {VoiceCommonParam8::AegAttackTime, 10, VoiceElementParam8::AegAttackTime, 100, "2E"},
        {VoiceCommonParam8::AegAttackTime, 30, VoiceElementParam8::AegAttackTime, 20, "00"},
        {VoiceCommonParam8::AegDecayTime, 127, VoiceElementParam8::AegDecay2Time, 120, "7F"},
        {VoiceCommonParam8::CutoffFrequency, 100, VoiceElementParam8::FilterCutoffFrequency, 250, "FF"},
    };
    for (const auto& c : cases) {
        metronome.common.param8.writeAnyway(c.common, c.offset);
        // The zero makes the later write a change, and the empty buffer shows that nothing is
        // recorded outside a transfer.
        metronome.elements.getElement(0)->param8.write(c.element, 0);
        EXPECT_EQ(records(buffer), "");
        const ActionStatusScope transfer(assistant.getActionStateTool(), ActionStatus_VoiceTransfer);
        metronome.elements.getElement(0)->param8.write(c.element, c.value);
        EXPECT_EQ(records(buffer), std::string("00 00 00 00 00 00 00 ") + c.record);
        // Pan has no command in the common list, so even a transfer records nothing for it.
        metronome.common.param8.writeAnyway(VoiceCommonParam8::Pan, c.value);
        EXPECT_EQ(records(buffer), "");
    }
    EXPECT_TRUE(bridge.takeMessages().empty());
}

TEST_F(VoiceMessages, AWaveformIsKnownToTheToneGeneratorAlone) {
    auto& waveform = *assistant.getWaveformModel();
    auto& keybank = waveform.parts.getElement(0)->elements.getElement(0)->keybanks.getElement(0)->param32;
    waveform.setCurrentKeybank(0x0102);
    enter(VoiceMode);
    keybank.write(0, 5);
    const auto commands = bridge.takeTgCommands();
    ASSERT_EQ(commands.size(), 1u);
    EXPECT_EQ(commands[0].first, 0xF0000800);
    EXPECT_EQ(commands[0].second, "00 01 02");

    // From here on the records stay in the waveform's buffer and no command is handed over.
    const ActionStatusScope transfer(assistant.getActionStateTool(), ActionStatus_WaveformTransfer);
    keybank.write(1, 0x01020304);
    keybank.write(7, 9); // a start address
    // One record for two writes, as index 7 lies behind 6, the last 32-bit parameter that is told.
    EXPECT_EQ(records(*assistant.getWaveformTgiBuffer()), "00 01 02 00 01 02 03 04");
    EXPECT_TRUE(bridge.takeTgCommands().empty());
    EXPECT_TRUE(bridge.takeMessages().empty());
}

} // namespace
} // namespace CMA
