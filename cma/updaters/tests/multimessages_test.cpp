/*
 * Checks where changes in the multi model go, since voice, performance and multi mode give the
 * same parameter different addresses or none. A table of changes is run through each mode and
 * compared with the messages and with the edit marks. Further tests follow the name, the sharing
 * of insertion units between parts and A/D input, and the commands to the tone generator, which
 * have a queue of their own. The edits are made directly in the model, as the editor would make
 * them.
 */
#include "cma/models/insertionunitmanagementtool.h"
#include "cma/models/multiparametermodel.h"
#include "cma/models/systemparametermodel.h"
#include "cma/updaters/tests/messagestest.h"

#include <functional>

namespace CMA {
namespace {

class MultiMessages : public MessagesTest {
protected:
    ModelParams<std::uint8_t>& part(std::uint16_t i) { return multi.parts.getElement(i)->param8; }

    MultiParameterModel& multi = *assistant.getMultiModel();
};

TEST_F(MultiMessages, EachParameterGoesWhereTheModeKeepsIt) {
    enum Mark { Nothing, FirstPart }; // in voice mode; otherwise the multi is marked
    const struct {
        const char* what;
        std::function<void(MultiParameterModel&)> change;
        Mark mark;
        Sent inVoice, inPerformance, inMulti;
    } cases[] = {
        {"an offset of all parts",
         [](auto& m) { m.common.param8.write(MultiCommonParam8::Pan, 70); },
         Nothing,
         {},
         {"30 00 1F 46"},
         {}},
        {"the functions of knobs and sliders",
         [](auto& m) {
             // Both functions share a byte, the slider's in the high half and the knob's in the
             // low one. So 2 gives 20, and 3 for the knobs then gives 23.
             m.common.param8.write(MultiCommonParam8::SliderFunctionSelect, 2);
             m.common.param8.write(MultiCommonParam8::KnobFunctionSelect, 3);
         },
         Nothing,
         {},
         {"30 00 1E 20", "30 00 1E 23"},
         {"36 00 1E 20", "36 00 1E 23"}},
        {"the volume of a part",
         [](auto& m) { m.parts.getElement(3)->param8.write(MultiPartParam8::Volume, 5); },
         Nothing,
         {},
         {"31 03 0E 05"},
         {"37 03 0E 05"}},
        {"a value in halves of a byte",
         [](auto& m) { m.parts.getElement(3)->param8.write(MultiPartParam8::Detune, 0x95); },
         Nothing,
         {},
         {"31 03 11 09 05"},
         {"37 03 11 09 05"}},
        {"receive switches",
         [](auto& m) {
             // Each message carries the whole byte that a switch shares with others, which keep
             // their defaults. In 7E, bit 0 alone of the seven is clear.
             auto& part = m.parts.getElement(15)->param8;
             part.write(MultiPartParam8::ReceivePb, 0);
             part.write(MultiPartParam8::ReceiveFc1, 0);
             part.write(MultiPartParam8::ReceiveFs, 0);
         },
         Nothing,
         {},
         {"31 0F 20 3C", "31 0F 21 4F", "31 0F 22 7E"},
         {"37 0F 20 3C", "37 0F 21 4F", "37 0F 22 7E"}},
        {"insertion switches",
         [](auto& m) {
             // The data is a set of bits, seven to a byte with the lowest last. By default parts 0
             // to 7 are on, which is 01 7F; without part 2 it is 01 7B. The A/D input adds the 20.
             m.parts.getElement(2)->param8.write(MultiPartParam8::InsertionSwitch, 0);
             m.audioInputParts.getElement(0)->param8.write(AudioInputPartParam8::InsertionSwitch, 1);
         },
         Nothing,
         {},
         {"30 00 4D 00 00 01 7B", "30 00 4D 00 20 01 7B"},
         {"36 00 4D 00 00 01 7B", "36 00 4D 00 20 01 7B"}},
        {"the bank of a part",
         [](auto& m) { m.parts.getElement(3)->voice.write(0, 5); },
         Nothing,
         {},
         {"31 03 01 05"},
         {"37 03 01 05"}},
        {"the EQ of a part, with the common one",
         [](auto& m) {
             // In performance and multi mode a part's EQ is sent with the common offset added,
             // counted from 64: 80 with 70 gives 86, or 56 in hex. The sum stays within the range:
             // 50 with 10 would be -4 and goes out as 00, and 254 with 127 would be 317 and goes
             // out as 255, or 01 7F. Voice mode sends the part's own value and ignores the common
             // one.
             auto& eq = m.parts.getElement(3)->eq.param8;
             m.common.param8.write(MultiCommonParam8::EqLowGain, 70);
             eq.write(1, 80);
             m.common.param8.write(MultiCommonParam8::EqLowGain, 10);
             eq.write(1, 50);
             m.common.param8.write(MultiCommonParam8::EqHighFrequency, 127);
             eq.write(5, 254);
         },
         FirstPart,
         {"40 00 2F 50", "40 00 2F 32", "40 00 35 01 7E"},
         {"30 00 2F 46", "31 03 33 56", "30 00 2F 0A", "31 03 33 00", "30 00 35 7F", "31 03 39 01 7F"},
         {"37 03 33 56", "37 03 33 00", "37 03 39 01 7F"}},
        {"the A/D input",
         [](auto& m) { m.audioInputParts.getElement(0)->param8.write(AudioInputPartParam8::Volume, 5); },
         Nothing,
         {"00 40 01 05"},
         {"35 40 01 05"},
         {"39 40 01 05"}},
        {"the Tessnet input, which the instrument doesn't know",
         [](auto& m) { m.audioInputParts.getElement(1)->param8.write(AudioInputPartParam8::Volume, 5); },
         Nothing,
         {},
         {},
         {}},
        {"reverb and chorus",
         [](auto& m) {
             // The 8-bit values of reverb start at 23, and value 2 of chorus lies at 25. A 16-bit
             // value takes two data bytes, so 3 is sent as 00 03.
             m.reverb.param8.write(0, 5);
             m.reverb.param16.write(5, 3);
             m.chorus.param8.write(2, 5);
         },
         FirstPart,
         {"40 01 23 05", "40 01 03 00 03", "40 02 25 05"},
         {"30 01 23 05", "30 01 03 00 03", "30 02 25 05"},
         {"36 01 23 05", "36 01 03 00 03", "36 02 25 05"}},
        {"an insertion effect of the A/D input",
         [](auto& m) { m.adInsertion.blocks.getElement(1)->param16.writeAnyway(4, 0); },
         Nothing,
         {"00 04 02 00"},
         {"30 04 02 00"},
         {"36 04 02 00"}},
        {"master EQ and master effect",
         [](auto& m) {
             // Voice mode stays silent here, as the multi's master EQ and master effect have no
             // place in it.
             m.masterEq.param8.write(0, 70);
             m.masterEffect.param8.write(0, 1);
         },
         Nothing,
         {},
         {"30 10 00 46", "30 11 23 01"},
         {"36 10 00 46", "36 11 23 01"}},
    };
    for (const auto mode : {VoiceMode, PerformanceMode, MultiMode, DemoMode}) {
        enter(mode);
        for (const auto& c : cases) {
            SCOPED_TRACE(testing::Message() << c.what << " in mode " << mode);
            // Both models are reset for each row, because offsets, switches and marks left by the
            // row before would change what is expected.
            multi.initialize(true);
            additional.initialize(true);
            forgetSent();
            c.change(multi);
            // Demo mode sends nothing, whatever the row.
            EXPECT_EQ(sent(), mode == VoiceMode         ? c.inVoice
                              : mode == PerformanceMode ? c.inPerformance
                              : mode == MultiMode       ? c.inMulti
                                                        : Sent{});
            // The mark goes to the first part even where the change was made in part 3, as in the
            // EQ row.
            EXPECT_EQ(isPartEdited(0), mode == VoiceMode && c.mark == FirstPart);
            // Demo mode marks the multi although it sends nothing. The one row that must not mark
            // it is found by a word in its text, so a new wording there changes what is expected.
            EXPECT_EQ(isMultiEdited(), mode != VoiceMode && std::string_view(c.what).find("Tessnet") ==
                                                                std::string_view::npos);
        }
    }
}

TEST_F(MultiMessages, TheNameOfAMultiIsSentInMultiModeOnly) {
    for (const auto mode : {VoiceMode, PerformanceMode, MultiMode}) {
        enter(mode);
        multi.common.name.setString("Pad", true);
        const auto name = sent();
        ASSERT_EQ(name.size(), mode == MultiMode ? 20u : 0u);
        // Outside multi mode the list is empty, and the lines below would read past its end.
        if (mode != MultiMode) continue;
        // One message for each character: the third is "d", 64 in hex, at address 02. The rest of
        // the 20 places is filled with 00.
        EXPECT_EQ(name[2], "36 00 02 64");
        EXPECT_EQ(name[19], "36 00 13 00");
    }
}

TEST_F(MultiMessages, TheFirstPartTakesTheFirstInsertionUnitFromWhoeverHasIt) {
    constexpr auto AdInput = InsertionUnitManagementTool::AdInputPart;
    const auto& units = *assistant.getInsertionUnitTool();
    auto& adInput = multi.audioInputParts.getElement(0)->param8;
    enter(MultiMode);
    multi.initialize(true);
    // Parts 0 to 7 hold the eight units at first, so the one that part 0 gives up is the only one
    // free for the A/D input.
    part(0).write(MultiPartParam8::InsertionSwitch, 0);
    adInput.write(AudioInputPartParam8::InsertionSwitch, 1);
    EXPECT_EQ(units.getUnitPart(0), AdInput);

    part(5).write(MultiPartParam8::InsertionSwitch, 0);
    EXPECT_EQ(units.getUnitPart(5), InsertionUnitManagementTool::FreeUnit);
    forgetSent();
    // Part 0 has to get unit 0 back, so the A/D input moves to unit 5, which part 5 has left, and
    // stays switched on.
    part(0).write(MultiPartParam8::InsertionSwitch, 1);
    EXPECT_EQ(units.getUnitPart(0), 0);
    EXPECT_EQ(units.getUnitPart(5), AdInput);
    EXPECT_EQ(adInput.value(AudioInputPartParam8::InsertionSwitch), 1);
    // One message covers the exchange. 5F lacks bit 5, the bit of part 5, and 20 is still the A/D
    // input.
    EXPECT_EQ(sent(), Sent{"36 00 4D 00 20 01 5F"});

    part(9).write(MultiPartParam8::InsertionSwitch, 1); // one too many
    std::uint8_t unit;
    EXPECT_FALSE(units.findUnitOfPart(9, unit));
}

TEST_F(MultiMessages, AnAssignableKnobActsLikeTheController) {
    multi.initialize(true);
    for (const auto mode : {VoiceMode, PerformanceMode, MultiMode}) {
        enter(mode);
        for (const std::uint8_t controlNumber : {0, 91}) {
            assistant.getSystemModel()->system.param8.write(SystemParam8::Assign2ControlNumber,
                                                            controlNumber);
            // The new control number is set up first, and what it sends is dropped.
            forgetSent();
            part(3).writeAnyway(MultiPartParam8::AssignableKnob2Value, 20);
            const auto commands = bridge.takeTgCommands();
            // The value is passed on as a controller only outside voice mode and only if the knob
            // has a control number.
            const bool isReplayed = mode != VoiceMode && controlNumber != 0;
            ASSERT_EQ(commands.size(), isReplayed ? 2u : 1u);
            if (isReplayed) {
                // A control change on channel 3, counted from 0, with the value 20, which is 14 in
                // hex. The controller in it is 09, not the assigned 91.
                EXPECT_EQ(commands[1].second, "B3 09 14");
            }
        }
    }
}

// The part numbers in the commands to the tone generator.
TEST_F(MultiMessages, ACommonParameterMovesThePartsThatPlay) {
    for (const auto mode : {PerformanceMode, MultiMode}) {
        enter(mode);
        multi.common.param8.writeAnyway(MultiCommonParam8::Pan, 70);
        const auto commands = bridge.takeTgCommands();
        // Four parts can play in performance mode and 16 in multi mode. Each gets a command of its
        // own, although multi mode sends the instrument no message for this offset.
        ASSERT_EQ(commands.size(), mode == PerformanceMode ? 4u : 16u);
        for (std::uint32_t i = 0; i < commands.size(); ++i) EXPECT_EQ(commands[i].first, 0xF0000200 + i);
    }
}

} // namespace
} // namespace CMA
