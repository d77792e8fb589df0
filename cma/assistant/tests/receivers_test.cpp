/*
 * Tests what parameter changes and requests do once SystemExclusiveHolder has them, in voice,
 * performance, multi and demo mode. A change goes in as hex text and shows in the models, in the
 * messages sent back or in the job that receives a store; a request shows in its answers. The
 * fixture has a drum voice in part 5 and normal voices in parts 0 and 4. State such as the
 * selected part carries over from one message to the next, so the order of rows and messages
 * counts.
 */
#include "cma/assistant/systemexclusiveholder.h"

#include "cma/jobs/jobreceiver.h"
#include "cma/updaters/tests/messagestest.h"
#include "contsrv/contenttypes.h"

#include <functional>

namespace CMA {
namespace {

constexpr auto NormalVoice = VoiceParameterModel::NormalVoice;
constexpr auto DrumVoice = VoiceParameterModel::DrumVoice;

class Receivers : public MessagesTest {
protected:
    // Messages for drum voices need part 5, the one drum voice here. Whatever the initializing
    // sent is forgotten last, so that a test finds its own messages alone.
    Receivers() {
        multi.initialize(true);
        for (const std::uint16_t part : {0, 4, 5})
            voice(part).initialize(part == 5 ? DrumVoice : NormalVoice, true);
        forgetSent();
    }

    // Messages begin with the address, the end is added.
    std::uint32_t change(const std::string& message, std::uint16_t groupId = GroupWord_Received) {
        // The group id holds for this one call. It decides whether the change counts as received
        // or as the user's edit, which is sent on.
        const GroupIdScope scope(assistant.getGroupIdTool(), groupId);
        return holder.receivedParameterChange(&assistant, fromHexText(message + " F7"));
    }
    // sent() also holds what earlier calls sent and nobody took, so a test has to forget that
    // before it compares an answer.
    Sent request(const std::string& message) {
        const GroupIdScope scope(assistant.getGroupIdTool(), GroupId_Answer);
        holder.receivedRequest(&assistant, fromHexText(message + " F7"));
        return sent();
    }
    // Some messages without effect return Result_Success too, so callers have to check the state
    // as well.
    void changeAll(std::initializer_list<const char*> messages) {
        for (const auto* message : messages) EXPECT_EQ(change(message), JOB::Result_Success) << message;
    }

    VoiceParameterModel& voice(std::uint16_t part) { return *assistant.getVoiceModel(part); }
    ModelParams<std::uint8_t>& editedPart(std::uint16_t part) {
        return additional.parts.getElement(part)->param8;
    }
    // All that the models hold.
    std::string content() {
        // Raw memory of the listed models, one after the other, so two snapshots differ if a
        // single byte does. Of the voices, those of parts 0 and 5 are in it.
        std::string bytes;
        for (ModelSrv::ModelRoot* model : std::initializer_list<ModelSrv::ModelRoot*>{
                 &multi, &system, &additional, &voice(0), &voice(5), assistant.getArpeggioModel(),
                 assistant.getMasterModel(), assistant.getRemoteModel()})
            bytes.append(static_cast<const char*>(model->getMemory(ModelSrv::ModelPartIndex_All)),
                         model->getMemorySize(ModelSrv::ModelPartIndex_All));
        return bytes;
    }

    SystemExclusiveHolder holder;
    MultiParameterModel& multi = *assistant.getMultiModel();
    SystemParameterModel& system = *assistant.getSystemModel();
};

TEST_F(Receivers, WhatDoesNotFitChangesNothing) {
    using namespace JOB;
    // The results tell the ways of refusing apart: an address or a length that fits nothing gives
    // Result_DoNothing, a known address in the wrong mode or for the wrong voice
    // Result_CurrentStateError, and a part or program out of reach Result_ArgumentError. 64 00 00
    // 01 10, for instance, names part 16, where the last one is 15.
    const struct {
        std::uint32_t mode;
        const char* message;
        std::uint32_t result;
    } cases[] = {
        {MultiMode, "", Result_DoNothing},
        {MultiMode, "00 00", Result_DoNothing},
        {MultiMode, "00 00 00", Result_DoNothing},
        {MultiMode, "00 00 00 05 06", Result_DoNothing},
        {MultiMode, "00 00 00 F8", Result_DoNothing}, // no data byte, and no end
        {MultiMode, "00 00 02 00 04 00", Result_DoNothing},
        {MultiMode, "01 12 00 41 42 43", Result_DoNothing},
        {MultiMode, "00 38 00 01 40", Result_DoNothing},
        {MultiMode, "01 1C 18 40", Result_DoNothing},
        {MultiMode, "37 10 0E 40", Result_DoNothing},
        {MultiMode, "39 41 01 40", Result_DoNothing},
        {MultiMode, "02 00 00 01", Result_DoNothing},
        {MultiMode, "64 00 00 01", Result_DoNothing}, // the part is missing
        {MultiMode, "64 00 00 01 10", Result_ArgumentError},
        {MultiMode, "70 00 00 10 08 00", Result_ArgumentError}, // there is no such part to store
        {MultiMode, "70 00 00 05 08 00", Result_ArgumentError}, // nor place for a drum voice
        {MultiMode, "30 00 1E 10", Result_CurrentStateError},
        {MultiMode, "33 00 1E 10", Result_CurrentStateError},
        {MultiMode, "65 00 02 01", Result_CurrentStateError},
        {MultiMode, "46 00 40 10", Result_CurrentStateError}, // the part plays a normal voice
        {MultiMode, "40 01 23 05", Result_CurrentStateError}, // the voice has no reverb of its own here
        {MultiMode, "40 30 01 01 2C", Result_CurrentStateError},
        {PerformanceMode, "40 00 40 10", Result_CurrentStateError},
        {PerformanceMode, "31 04 0E 40", Result_DoNothing},
        {PerformanceMode, "70 00 09 01", Result_CurrentStateError},
        {VoiceMode, "64 00 00 01 01", Result_CurrentStateError},
        {VoiceMode, "70 00 00 01 08 00", Result_ArgumentError},
        {VoiceMode, "70 00 00 00 28 00", Result_ArgumentError},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.message);
        enter(c.mode);
        // Taken after enter, since a change of mode may alter the models itself.
        const auto before = content();
        EXPECT_EQ(change(c.message), c.result);
        // With EXPECT_EQ a failure would print the memory of all these models.
        EXPECT_TRUE(content() == before);
    }
    enter(MultiMode);
    // Without the F7 that change() adds, even a complete change is ignored.
    EXPECT_EQ(holder.receivedParameterChange(&assistant, fromHexText("00 00 00 05")), Result_DoNothing);
    // The first request has a byte too many behind its address; the second asks for a performance
    // part while a multi is there.
    EXPECT_EQ(request("37 00 0E 00"), Sent{});
    EXPECT_EQ(request("31 00 0E"), Sent{});
}

TEST_F(Receivers, ValuesFitTheirParameters) {
    // Turns values of 8 and 16 bit blocks into int, so that one table can compare both.
    const auto value = [](auto& block, std::uint16_t index) -> int { return block.value(index); };
    // In the last row 01 02 is 1 * 128 + 2 = 130, and in the one before it 02 00 would be 256 but
    // ends as 255, the most that eight bits hold. The middle byte of the address picks the
    // element: 48 is element 72. That row selects part 5 first, since its message is for a drum
    // voice.
    const struct {
        std::uint32_t mode;
        std::initializer_list<const char*> messages;
        // A function, because the value can only be read once the messages have arrived.
        std::function<int()> value;
        int expected;
    } cases[] = {
        {MultiMode, {"37 03 31 03 00"}, [&] { return value(multi.parts.getElement(3)->eq.param8, 0); }, 182},
        {MultiMode,
         {"00 30 00 03 00"},
         [&] { return value(system.microTunings.getElement(0)->param8, 0); },
         227},
        {MultiMode, {"00 00 02 7F 00 00 00"}, [&] { return value(system.system.param16, 0); }, 2047},
        {MultiMode,
         {"00 00 3E 0C", "00 00 40 64"},
         [&] { return value(system.system.param8, SystemParam8::PerformanceCreatorDrumVoiceProgram); },
         63},
        {MultiMode, {"37 00 11 08 00"}, [&] { return value(multi.parts.getElement(0)->param8, 13); }, 128},
        {PerformanceMode,
         {"35 41 01 05"},
         [&] { return value(multi.audioInputParts.getElement(1)->param8, AudioInputPartParam8::Volume); },
         5},
        {PerformanceMode, // where a part can't refuse a program change
         {"31 02 20 00"},
         [&] { return value(multi.parts.getElement(2)->param8, MultiPartParam8::ReceiveProgramChange); },
         1},
        {VoiceMode, {"40 06 01 7F 05"}, [&] { return value(voice(0).common.param8, 40); }, 5},
        {VoiceMode,
         {"42 02 01 02 00"},
         [&] { return value(voice(0).elements.getElement(2)->param8, 85); },
         255},
        {MultiMode,
         {"0D 00 00 05", "47 48 06 01 02"},
         [&] { return value(voice(5).elements.getElement(72)->param16, 0); },
         130},
    };
    for (const auto& c : cases) {
        enter(c.mode);
        changeAll(c.messages);
        EXPECT_EQ(c.value(), c.expected) << *c.messages.begin();
    }
}

// Bank select and program as they stand after each message.
TEST_F(Receivers, ABankCountsWhenItsProgramArrives) {
    // A bank byte waits for a program: 02 20 leaves the selection alone, then 03 70 brings 0x20
    // along, with 0x70 = 112 lowered to 63. After 01 10 not even a program makes a difference to
    // the bank: 03 05 still lands under 0x3F 0x20. Under 0x28 the highest program is 31, so 7F
    // ends there.
    const struct {
        const char* message;
        std::array<int, 3> selected;
    } cases[] = {
        {"01 3F", {0x3F, 0x00, 0}},  {"02 20", {0x3F, 0x00, 0}},  {"03 70", {0x3F, 0x20, 63}},
        {"03 10", {0x3F, 0x20, 16}}, {"01 10", {0x3F, 0x20, 16}}, {"03 05", {0x3F, 0x20, 5}},
        {"02 28", {0x3F, 0x20, 5}},  {"03 7F", {0x3F, 0x28, 31}},
    };
    const auto selectionOf = [](ModelParams<std::uint8_t>& block) {
        return std::array<int, 3>{block.value(0), block.value(1), block.value(2)};
    };
    const auto expectSelections = [&](const char* address, int low, ModelParams<std::uint8_t>& block) {
        // Starts from 3F 00 and program 0, which the first two rows expect to find unchanged.
        for (const std::uint8_t index : {0, 1, 2}) block.write(index, index == 0 ? 0x3F : 0);
        for (const auto& c : cases) {
            // The last digit of the address is counted from low. For "03 70" with low 1 it is 3 -
            // 1 + 1 = 3, which gives "37 05 03 70"; with low 0 it is 2, which gives "65 00 02 70".
            // c.message + 2 leaves out the two digits of the row itself.
            const auto element = c.message[1] - '1' + low;
            EXPECT_EQ(change(address + std::to_string(element) + (c.message + 2)), JOB::Result_Success);
            EXPECT_EQ(selectionOf(block), c.selected) << address << c.message;
        }
    };
    enter(MultiMode);
    expectSelections("37 05 0", 1, multi.parts.getElement(5)->voice);
    enter(VoiceMode);
    expectSelections("65 00 0", 0, additional.voice.param8);
    // The answer holds the bank that the last program brought into effect.
    EXPECT_EQ(request("65 00 01"), Sent{"65 00 01 28"});
}

TEST_F(Receivers, InsertionsAreSwitchedTogetherAndUpToEight) {
    // Gives one digit for each of the 16 parts and, after the space, one for the first audio input
    // part.
    const auto switches = [&] {
        std::string text;
        for (std::uint16_t part = 0; part < 16; ++part)
            text += static_cast<char>(
                '0' + multi.parts.getElement(part)->param8.value(MultiPartParam8::InsertionSwitch));
        return text + ' ' + static_cast<char>('0' + multi.audioInputParts.getElement(0)->param8.value(7));
    };
    enter(MultiMode);
    // Each data byte holds seven switches, the lowest in the last byte. 03 7E 00 sets bits 8 to
    // 15, which are parts 8 to 15, and the 20 is bit 5 + 14 = 19, the audio input part. 20 00 7F
    // makes seven parts and the audio input, eight together; 23 7E 00 would make nine, so the
    // audio input is left out.
    const std::pair<const char*, const char*> cases[] = {
        {"36 00 4D 00 20 00 01", "1000000000000000 1"}, {"36 00 4D 00 03 7E 00", "0000000011111111 0"},
        {"36 00 4D 00 20 00 7F", "1111111000000000 1"}, {"36 00 4D 00 23 7E 00", "0000000011111111 0"},
        {"36 00 4D 00 00 00 00", "0000000000000000 0"},
    };
    for (const auto& [message, expected] : cases) {
        changeAll({message});
        EXPECT_EQ(switches(), expected) << message;
    }
}

TEST_F(Receivers, NamesArriveByCharacters) {
    enter(MultiMode);
    multi.common.name.setString("Old", true);
    // The address ends with the place of the character. 3A at place 3 turns into a space, and 41
    // for place 5 comes while the name has no place 4 yet, so it is not in the result.
    changeAll({"36 00 00 4E", "36 00 03 3A", "36 00 05 41", "36 00 04 42"});
    EXPECT_EQ(multi.common.name.getString(), "Nld B");
    // A zero ends the name at its place: the d at place 2 goes, and so does all behind it.
    changeAll({"36 00 02 00"});
    EXPECT_EQ(multi.common.name.getString(), "Nl");

    system.microTunings.getElement(3)->name.setString("A", true);
    // In the name of a tuning the same 3A is kept as a colon.
    changeAll({"00 53 01 3A"});
    EXPECT_EQ(system.microTunings.getElement(3)->name.getString(), "A:");

    forgetSent();
    voice(0).common.name.setString("Pad\x81", true);
    voice(4).common.name.setString("Bass", true);
    forgetSent();
    // The change reaches the voice of part 4, which was just selected, while the requests below
    // are answered from voice 0: 50 is the P of "Pad".
    changeAll({"0D 00 00 04", "40 00 00 43"});
    EXPECT_EQ(voice(4).common.name.getString(), "Cass");
    forgetSent();
    EXPECT_EQ(request("40 00 00"), Sent{"40 00 00 50"});
    EXPECT_EQ(request("40 00 03"), Sent{"40 00 03"}); // that character is no data byte
    // Place 0x13 is 19, behind the end of this name of four characters, and is answered with zero.
    EXPECT_EQ(request("40 00 13"), Sent{"40 00 13 00"});
}

// Where messages count as the user's edits, they leave again.
TEST_F(Receivers, ParametersOfOneByteLeaveTogether) {
    enter(MultiMode);
    change("37 02 20 7C", GroupId_Edit);
    // Leaves as 37 02 21 00, so the messages sent are not plain copies of those that came in.
    change("37 02 21 10", GroupId_Edit);
    change("36 00 1E 23", GroupId_Edit);
    EXPECT_EQ(sent(), (Sent{"37 02 20 7C", "37 02 21 00", "36 00 1E 23"}));
    change("70 03 00 0C", GroupId_Edit);
    EXPECT_EQ(sent(), Sent{"70 03 00 0C"});
}

TEST_F(Receivers, ThePanelOperatesTheEditor) {
    using namespace ADD;
    auto& common = additional.common.param8;
    // Rows without messages look at a second state after the row before them and have to stay
    // right behind it. The first two messages move the selection to parts 2 and 3 and leave solo
    // on. 64 00 00 01 0F 55 mutes part 15, with 55 counting as 1, and solo is off after it. 0A 00
    // 00 05 succeeds in voice mode, yet the master number stays 0.
    const struct {
        std::uint32_t mode;
        std::initializer_list<const char*> messages;
        std::function<int()> state;
        int expected;
    } cases[] = {
        {MultiMode, {"64 01 00 01 02"}, [&] { return common.value(CommonParam8::CurrentSelectPart); }, 2},
        {MultiMode, {"64 01 00 01 03"}, [&] { return common.value(CommonParam8::CurrentSelectPart); }, 3},
        {MultiMode, {}, [&] { return common.value(CommonParam8::PartSoloSwitch); }, 1},
        {MultiMode,
         {"64 00 00 01 0F 55"},
         [&] { return editedPart(15).value(PartParam8::PartMuteSwitch); },
         1},
        {MultiMode, {}, [&] { return common.value(CommonParam8::PartSoloSwitch); }, 0},
        {MultiMode, {"64 03 00 07"}, [&] { return common.value(CommonParam8::CurrentSelectPart); }, 7},
        {MultiMode,
         {"64 04 00 09"},
         [&] { return additional.multi.param8.value(MultiParam8::ProgramNumber); },
         9},
        {MultiMode,
         {"70 05 00 02 0F"},
         [&] { return editedPart(15).value(PartParam8::AssignableSwitch2); },
         1},
        {VoiceMode,
         {"70 05 00 01 01"},
         [&] { return editedPart(1).value(PartParam8::AssignableSwitch1); },
         0},
        {VoiceMode,
         {"70 02 00 02"},
         [&] { return additional.utility.param8.value(UtilityParam8::QuickSetupNumber); },
         2},
        {VoiceMode,
         {"01 20 00 06"},
         [&] { return additional.remote.param8.value(RemoteParam8::ControlTemplateNumber); },
         6},
        {VoiceMode,
         {"70 03 00 0F"},
         [&] { return additional.bypass.param8.value(BypassParam8::InsertionEffect); },
         1},
        {VoiceMode, {}, [&] { return additional.bypass.param8.value(BypassParam8::MasterEq); }, 0},
        {VoiceMode,
         {"0A 00 00 05"},
         [&] { return additional.master.param8.value(MasterParam8::CurrentNumber); },
         0},
    };
    for (const auto& c : cases) {
        // Names the row by its place in the table, as a row may have no message to name it by.
        SCOPED_TRACE(&c - cases);
        enter(c.mode);
        changeAll(c.messages);
        EXPECT_EQ(c.state(), c.expected);
    }
    // Drops the commands of the rows above, so that the two below belong to this one message: one
    // command for each switch, 7F for on and 00 for off.
    bridge.takeTgCommands();
    changeAll({"70 05 00 01 00"});
    const auto commands = bridge.takeTgCommands();
    // Ends the test if the count is wrong, since both commands are read next.
    ASSERT_EQ(commands.size(), 2u);
    EXPECT_EQ(commands[0].second + ", " + commands[1].second, "B0 0D 7F, B0 0E 00");
}

TEST_F(Receivers, ThePanelIsAnswered) {
    // Empty answers mean that nothing may be sent. 0A 00 01 is answered with a number for the
    // mode: 00 in voice, 05 in multi and 06 in demo mode. 0D 00 00 tells the selected part in a
    // multi, but 00 in voice mode.
    const struct {
        std::uint32_t mode;
        const char* request;
        Sent answers;
    } cases[] = {
        {VoiceMode, "0A 00 01", {"0A 00 01 00"}},    {MultiMode, "0A 00 01", {"0A 00 01 05"}},
        {DemoMode, "0A 00 01", {"0A 00 01 06"}},     {MultiMode, "0A 00 02", {"0A 00 02 00"}},
        {PerformanceMode, "0A 00 02", {}},           {MultiMode, "0D 00 00", {"0D 00 00 04"}},
        {VoiceMode, "0D 00 00", {"0D 00 00 00"}},    {MultiMode, "64 01 00", {"64 01 00 00 00"}},
        {MultiMode, "64 03 00", {"64 03 00 00"}},    {MultiMode, "64 04 00", {"64 04 00 00"}},
        {VoiceMode, "70 03 00", {"70 03 00 00"}},    {VoiceMode, "70 07 00", {"70 07 00 00"}},
        {VoiceMode, "70 05 00", {"70 05 00 00 00"}}, {DemoMode, "70 05 00", {}},
        {VoiceMode, "01 20 00", {"01 20 00 00"}},    {VoiceMode, "01 21 00", {}},
    };
    enter(MultiMode);
    // Selected once for the whole table; the multi row for 0D 00 00 has to find part 4 again after
    // several changes of mode.
    changeAll({"0D 00 00 04"});
    for (const auto& c : cases) {
        enter(c.mode);
        EXPECT_EQ(request(c.request), c.answers) << c.request;
    }
    enter(MultiMode);
    // Requests about parts are answered with a message for each part, 16 in a multi and 4 in a
    // performance.
    EXPECT_EQ(request("64 00 00").size(), 16u);
    EXPECT_EQ(request("70 05 00").size(), 16u);
    enter(PerformanceMode);
    EXPECT_EQ(request("70 05 00").size(), 4u);
    enter(MultiMode);
    // With the master on, the same multi mode is answered with 04 instead of 05.
    assistant.getGeneralStateTool().setMasterState(StmcSrv::StateTyp_MasterOn);
    EXPECT_EQ(request("0A 00 01"), Sent{"0A 00 01 04"});
}

TEST_F(Receivers, TheSelectedPartIsEchoedAndAModeThatIsThereConfirmed) {
    enter(MultiMode);
    // 10 would be part 16, so the selection stays and 05 is echoed again. Mode 05 is there already
    // and is confirmed by 70 06 00 05, while the modes 00 and 02 bring no message.
    changeAll({"0D 00 00 05", "0D 00 00 10", "0A 00 01 05", "0A 00 01 00", "0A 00 01 02"});
    EXPECT_EQ(sent(), (Sent{"0D 00 00 05", "0D 00 00 05", "70 06 00 05"}));
    enter(VoiceMode);
    changeAll({"0D 00 00 06"});
    EXPECT_EQ(sent(), Sent{"0D 00 00 00"});
    // The echo names part 0 in voice mode, but the 6 that arrived is kept as the part set control.
    EXPECT_EQ(assistant.getPartSetControl(), 6);
}

// Takes all jobs of its kind, and keeps the arguments.
class RecordingJob : public JobReceiver {
public:
    // Puts itself on the assistant's list, so creating the job is enough to receive what the panel
    // stores.
    RecordingJob(Assistant& assistant, std::uint32_t eventType) : JobReceiver(eventType) {
        assistant.getBulkReceiver()->push_back(this);
    }
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) override {
        // Without arguments just "run" is left. The numbers are read as 16 bit values up to the
        // end, so the text shows how many there were, and appending makes a second run visible.
        arguments += "run";
        while (arg && !arg->isEnd()) arguments += ' ' + std::to_string(arg->read<std::uint16_t>());
        return JOB::Result_Success;
    }

    std::string arguments;
};

TEST_F(Receivers, ThePanelStoresPrograms) {
    // The expected arguments are decimal. 70 00 00 04 3C 02 becomes part 4, the bank 63 and 60,
    // and program 2; 63 is 0x3F, which the message doesn't contain. A store in voice mode has no
    // part in front.
    const struct {
        std::uint32_t mode;
        const char* message;
        std::uint32_t eventType;
        const char* arguments;
    } cases[] = {
        {VoiceMode, "70 00 00 00 0B 7F", EvtTyp_StoreOfVoice, "run 63 11 127 0"},
        {MultiMode, "70 00 00 04 3C 02", EvtTyp_StoreOfMixVoice, "run 4 63 60 2 0"},
        {MultiMode, "70 00 00 05 28 1F", EvtTyp_StoreOfMixVoice, "run 5 63 40 31 0"},
        {MultiMode, "70 00 09 03", EvtTyp_StoreOfMix, "run 3 0 0 0"},
        {VoiceMode, "70 00 07", EvtTyp_StoreOfSystem, "run"},
        {VoiceMode, "01 21 00 07", EvtTyp_StoreOfRemote, "run 7 0"},
    };
    for (const auto& c : cases) {
        enter(c.mode);
        RecordingJob job(assistant, c.eventType);
        EXPECT_EQ(change(c.message), JOB::Result_Success);
        EXPECT_EQ(job.arguments, c.arguments) << c.message;
        // Has to come before the end of the loop body, where job is destroyed while the list would
        // still point to it.
        assistant.getBulkReceiver()->clear();
    }
}

TEST_F(Receivers, ThePanelMarksFavouriteVoices) {
    auto& work = *assistant.getWork();
    const auto isFavourite = [&](std::uint32_t number) {
        ContSrv::_ContentInfo info;
        work.getContentInformation(ContSrv::ContType_Voice, number, info);
        return info.favoriteFlag;
    };
    // The last byte of the content number is the program, so adding 127 gives 0x3F0A7F. The
    // messages below call this bank 0C, not 0A.
    constexpr std::uint32_t UserBank3 = 0x3F0A00;
    work.setContentName(ContSrv::ContType_Voice, UserBank3 + 127, "Pad", false);
    changeAll({"71 0C 7F 01"});
    EXPECT_EQ(isFavourite(UserBank3 + 127), 1);
    // The first message takes the mark away. The value 04 and a mark in bank 20 succeed as well,
    // but must not bring it back.
    changeAll({"71 0C 7F 00", "71 0C 7F 04", "71 20 40 01"});
    EXPECT_EQ(isFavourite(UserBank3 + 127), 0);
    EXPECT_EQ(change("71 08 00 01"), JOB::Result_DoNothing);
}

} // namespace
} // namespace CMA
