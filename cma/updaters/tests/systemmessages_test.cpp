/*
 * Checks that system, master and remote settings are sent alike in each mode, the demo included,
 * unlike those of a multi. A table pairs a change with its messages and with the mark that must be
 * set in the editor's state. Two more tests cover names, which go out one character at a time, and
 * the sustain that is released when a controller is assigned anew. The expected addresses also
 * show how names and values lie side by side in a block.
 */
#include "cma/models/masterparametermodel.h"
#include "cma/models/remoteparametermodel.h"
#include "cma/models/systemparametermodel.h"
#include "cma/updaters/tests/messagestest.h"

#include <functional>

namespace CMA {
namespace {

class SystemMessages : public MessagesTest {};

// Names a mark without an object: the member pointer picks the block, which is looked up in the
// fixture's model when a row runs.
struct Mark {
    Param8Node AdditionalParameterModel::*node;
    std::uint16_t element;
};
constexpr Mark SystemMark{&AdditionalParameterModel::utility, ADD::UtilityParam8::ModeEdit};
constexpr Mark MasterMark{&AdditionalParameterModel::master, ADD::MasterParam8::ModeEdit};
constexpr Mark RemoteMark{&AdditionalParameterModel::remote, ADD::RemoteParam8::ModeEdit};

TEST_F(SystemMessages, EachParameterIsSentInEveryMode) {
    const struct {
        const char* what;
        Mark mark;
        std::function<void(Assistant&)> change;
        Sent sent;
    } cases[] = {
        {"a value",
         SystemMark,
         [](auto& a) { a.getSystemModel()->system.param8.write(0, 5); },
         {"00 00 00 05"}},
        {"the panel lock",
         SystemMark,
         [](auto& a) { a.getSystemModel()->system.param8.write(SystemParam8::PanelLockSectionTranspose, 1); },
         {"00 00 1A 03"}},
        {"the tuning",
         SystemMark,
         [](auto& a) { a.getSystemModel()->system.param16.write(0, 0x07FF); },
         {"00 00 02 00 07 0F 0F"}},
        {"the display, which is the editor's own",
         SystemMark,
         [](auto& a) { a.getSystemModel()->system.param8.write(SystemParam8::LcdMode, 1); },
         {}},
        {"a file's path",
         SystemMark,
         [](auto& a) { a.getSystemModel()->system.autoloadPath.setString("a.x0a", false); },
         {}},
        {"the A/D input",
         SystemMark,
         [](auto& a) { a.getSystemModel()->audioInputParts.getElement(0)->param8.write(1, 5); },
         {"00 40 01 05"}},
        {"effects",
         SystemMark,
         [](auto& a) {
             // The three lie in different blocks of the system, hence the different middle bytes
             // 04, 20 and 21.
             a.getSystemModel()->adInsertion.blocks.getElement(1)->param16.writeAnyway(4, 0);
             a.getSystemModel()->masterEq.param8.write(0, 70);
             a.getSystemModel()->masterEffect.param8.write(0, 1);
         },
         {"00 04 02 00", "00 20 00 46", "00 21 23 01"}},
        {"a note of the last tuning",
         SystemMark,
         [](auto& a) { a.getSystemModel()->microTunings.getElement(7)->param8.write(11, 129); },
         {"00 37 16 01 01"}},
        {"a quick setup",
         SystemMark,
         [](auto& a) { a.getSystemModel()->quickSetups.getElement(1)->param8.writeAnyway(1, 2); },
         {"00 61 09 02"}},
        {"sequencer and remote control",
         SystemMark,
         [](auto& a) {
             // The address need not be the index: value 4 of the sequencer lies at 0B, value 0 of
             // the remote control at 00.
             a.getSystemModel()->sequencer.param8.write(4, 1);
             a.getSystemModel()->remote.param8.write(0, 1);
         },
         {"00 05 0B 01", "00 06 00 01"}},
        {"the functions that a master gives knobs and sliders",
         MasterMark,
         [](auto& a) {
             // Packed as in a multi, with the sliders in the high half and the knobs in the low
             // one.
             a.getMasterModel()->common.param8.write(MasterCommonParam8::SliderFunctionSelect, 2);
             a.getMasterModel()->common.param8.write(MasterCommonParam8::KnobFunctionSelect, 3);
         },
         {"33 00 1E 20", "33 00 1E 23"}},
        {"a zone",
         MasterMark,
         [](auto& a) {
             auto& zone = a.getMasterModel()->zone.getElement(2)->param8;
             // Channel and MIDI switch share a byte: the channel 5 sits in the low half and the
             // switch adds 10, which gives 15. The last three writes change single bits too, so
             // the bytes sent also hold the defaults of their neighbours.
             zone.write(MasterZoneParam8::TransmitChannel, 5);
             zone.write(MasterZoneParam8::MidiSwitch, 1);
             zone.write(5, 36);
             zone.write(MasterZoneParam8::TransmitRb, 1);
             zone.write(MasterZoneParam8::TransmitPb, 0);
             zone.write(MasterZoneParam8::TransmitFs, 0);
         },
         {"32 02 00 05", "32 02 00 15", "32 02 03 24", "32 02 0B 04", "32 02 0C 27", "32 02 0D 7D"}},
        {"a template",
         RemoteMark,
         [](auto& a) { a.getRemoteModel()->common.param8.write(1, 1); },
         {"01 00 1A 01"}},
        {"a controller",
         RemoteMark,
         [](auto& a) {
             // The middle byte is 10 in hex plus the controller: 1B for 11 and 13 for 3. The id,
             // unlike a name, goes out whole in one message, filled up with 00 to nine bytes.
             a.getRemoteModel()->controllers.getElement(11)->param8.write(0, 7);
             a.getRemoteModel()->controllers.getElement(3)->parameterId.setString("abc", false);
         },
         {"01 1B 18 07", "01 13 00 61 62 63 00 00 00 00 00 00"}},
    };
    for (const auto mode : {VoiceMode, PerformanceMode, MultiMode, DemoMode}) {
        enter(mode);
        for (const auto& c : cases) {
            SCOPED_TRACE(testing::Message() << c.what << " in mode " << mode);
            assistant.getSystemModel()->initialize(true);
            assistant.getMasterModel()->initialize(true);
            assistant.getRemoteModel()->initialize(true);
            additional.initialize(true);
            // This write follows the reset, which would undo it, and comes before the messages are
            // dropped.
            assistant.getSystemModel()->system.param8.write(SystemParam8::DeviceNumber, 0);
            auto& mark = (additional.*c.mark.node).param8;
            // Writing a system value, as above, is itself an edit and can set the mark. Cleared
            // here, it can be set by the change alone.
            mark.write(c.mark.element, 0);
            forgetSent();
            c.change(assistant);
            EXPECT_EQ(sent(), c.sent);
            // The mark is expected even in rows that send nothing, such as the display and the
            // path.
            EXPECT_EQ(mark.value(c.mark.element), 1);
        }
    }
}

TEST_F(SystemMessages, NamesAreSentCharacterByCharacter) {
    // The third and the last message fix where a name starts and ends. A template's name fills 00
    // to 0C, and the second name follows from 0D to 18. A controller's name begins at 09, right
    // behind the nine bytes of its id, and ends at 17, just before the values at 18.
    const struct {
        std::function<void(Assistant&)> rename;
        std::size_t length;
        const char* third;
        const char* last;
    } cases[] = {
        {[](auto& a) { a.getSystemModel()->microTunings.getElement(7)->name.setString("Pad", true); }, 20,
         "00 57 02 64", "00 57 13 00"},
        {[](auto& a) { a.getSystemModel()->quickSetups.getElement(1)->name.setString("Pad", true); }, 8,
         "00 61 02 64", "00 61 07 00"},
        {[](auto& a) { a.getMasterModel()->common.name.setString("Pad", true); }, 20, "33 00 02 64",
         "33 00 13 00"},
        {[](auto& a) { a.getRemoteModel()->common.templateName.setString("Pad", true); }, 13, "01 00 02 64",
         "01 00 0C 00"},
        {[](auto& a) { a.getRemoteModel()->common.vstiName.setString("Pad", true); }, 12, "01 00 0F 64",
         "01 00 18 00"},
        {[](auto& a) { a.getRemoteModel()->controllers.getElement(2)->parameterName.setString("Pad", true); },
         15, "01 12 0B 64", "01 12 17 00"},
    };
    enter(VoiceMode);
    for (const auto& c : cases) {
        c.rename(assistant);
        const auto name = sent();
        // The length is asserted first, since the lines below index the list.
        ASSERT_EQ(name.size(), c.length);
        EXPECT_EQ(name[2], c.third);
        EXPECT_EQ(name.back(), c.last);
    }
}

TEST_F(SystemMessages, ANewSustainControllerReleasesWhatTheOldOneHeld) {
    const struct {
        std::uint32_t mode;
        // One command is expected for each channel that the mode plays on, and none in the demo.
        std::size_t channelSum;
    } cases[] = {{VoiceMode, 1}, {PerformanceMode, 4}, {MultiMode, 16}, {DemoMode, 0}};
    auto& system = assistant.getSystemModel()->system.param8;
    for (const auto& c : cases) {
        enter(c.mode);
        system.writeAnyway(SystemParam8::Assign1ControlNumber, 64);
        const auto commands = bridge.takeTgCommands();
        ASSERT_EQ(commands.size(), c.channelSum);
        // 40 is control number 64 in hex, and 00 lets the pedal go.
        for (const auto& command : commands) EXPECT_TRUE(command.second.ends_with(" 40 00"));
        // Leaving sustain for another controller sends the tone generator nothing. It also gives
        // the next mode a starting value other than 64.
        system.write(SystemParam8::Assign1ControlNumber, 65);
        EXPECT_TRUE(bridge.takeTgCommands().empty());
    }
}

} // namespace
} // namespace CMA
