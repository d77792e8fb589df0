/*
 * Checks what a change of mode does: the message that announces it, the edit states it clears, the
 * settings it forces and the programs that a master gives back. The first group of tests calls the
 * assistant directly. The second puts state machines and their managers between a received mode
 * message and the assistant, so the mode changes only after the other registered machine has
 * agreed. There the assistant is told of the new state through the entry of a state object.
 */
#include "cma/tables/elements.h"
#include "cma/tests/backend.h"
#include "cma/updaters/sendmessagetools.h"
#include "syssrv/stmcsrv/statemachinemanager.h"

namespace CMA {

namespace {

using namespace StmcSrv;
using Messages = std::vector<std::string>;

class ModeChange : public BackEndTest {
protected:
    // Names StateTyp_GeneralMain as the previous state whatever mode was on before.
    void enter(std::uint32_t state) { assistant.changeState(state, StateTyp_GeneralMain); }
    ModelParams<std::uint8_t>& part(std::uint16_t i) {
        return assistant.getMultiModel()->parts.getElement(i)->param8;
    }
    ModelParams<std::uint8_t>& system = assistant.getSystemModel()->system.param8;
    AdditionalParameterModel& additional = *assistant.getAdditionalModel();
};

TEST_F(ModeChange, IsAnnouncedAtOnceOrWithTheNextProgram) {
    constexpr std::nullopt_t None = std::nullopt;
    // The third byte is hex 10 plus the device number, so 3 gives 13, while both 0 and 16 give 10.
    // With 17 nothing is announced and nothing stays pending. Voice mode is announced at once. The
    // others wait as a pending mode, except that performance mode with search type 1 is announced
    // at once too.
    const struct {
        std::uint32_t state;
        std::uint8_t device;
        std::uint8_t searchType;
        Messages messages;
        std::optional<ModeNumber> pending;
    } cases[] = {
        {StateTyp_GeneralVoice, 0, 0, {"F0 7D 10 7F 0D 0A 00 01 00 F7"}, None},
        {StateTyp_GeneralMulti, 0, 0, {}, ModeNumber::Multi},
        {StateTyp_GeneralVoice, 16, 0, {"F0 7D 10 7F 0D 0A 00 01 00 F7"}, None},
        {StateTyp_GeneralPerformance, 3, 0, {}, ModeNumber::Performance},
        {StateTyp_GeneralDemo, 3, 0, {}, ModeNumber::Demo},
        {StateTyp_GeneralPerformance, 3, 1, {"F0 7D 13 7F 0D 0A 00 01 01 F7"}, None},
        {StateTyp_GeneralMulti, 17, 0, {}, None},
        {StateTyp_GeneralVoice, 17, 0, {}, None},
    };
    for (const auto& c : cases) {
        system.write(SystemParam8::DeviceNumber, c.device);
        additional.voice.param8.write(ADD::VoiceParam8::CategorySearchType, c.searchType);
        // Drops what the two writes may have sent, so that the comparison covers the mode change
        // alone.
        bridge.takeMessages();
        enter(c.state);
        EXPECT_EQ(assistant.currentState(), c.state);
        EXPECT_EQ(bridge.takeMessages(), c.messages);
        EXPECT_EQ(assistant.getSendMessageTools()->getPendingMode(), c.pending);
        EXPECT_EQ(assistant.currentGroupId(), GroupId_Edit);
    }
    enter(StateTyp_GeneralVoice); // the same
    EXPECT_EQ(bridge.takeMessages(), Messages{});
}

TEST_F(ModeChange, TheFirstOneSelectsTheFirstPart) {
    // Needs an assistant that hasn't entered a mode yet. The first change moves the selection from
    // part 4 to 0 and the audio part to 1; the second change leaves the 4 in place.
    additional.common.param8.write(ADD::CommonParam8::CurrentSelectPart, 4);
    enter(StateTyp_GeneralMulti);
    EXPECT_EQ(additional.common.param8.value(ADD::CommonParam8::CurrentSelectPart), 0);
    EXPECT_EQ(additional.common.param8.value(ADD::CommonParam8::CurrentSelectAudioPart), 1);
    additional.common.param8.write(ADD::CommonParam8::CurrentSelectPart, 4);
    enter(StateTyp_GeneralVoice);
    EXPECT_EQ(additional.common.param8.value(ADD::CommonParam8::CurrentSelectPart), 4);
}

TEST_F(ModeChange, VoiceModePlaysPartOneAlone) {
    enter(StateTyp_GeneralMulti);
    // Comes after entering multi mode and before the writes, so that voice mode has to undo
    // exactly the settings made below.
    assistant.getMultiModel()->initialize(false);
    part(0).write(MultiPartParam8::PartSwitch, 0);
    part(0).write(MultiPartParam8::ReceivePb, 0);
    assistant.getArpeggioModel()->parts.getElement(3)->param8.write(ArpeggioPartParam8::Switch, 1);
    additional.parts.getElement(2)->param8.write(ADD::PartParam8::PartMuteSwitch, 1);
    assistant.getBankSelectManagementTool(0)->setMsb(1);
    enter(StateTyp_GeneralVoice);
    // Voice mode switches part 0 on, lets it receive pitch bend again and gives it the insertion
    // effect, which part 1 doesn't have. The arpeggio of part 3 and the mute of part 2 are
    // switched off.
    EXPECT_EQ(part(0).value(MultiPartParam8::PartSwitch), 1);
    EXPECT_EQ(part(0).value(MultiPartParam8::ReceivePb), 1);
    EXPECT_EQ(part(0).value(MultiPartParam8::InsertionSwitch), 1);
    EXPECT_EQ(part(1).value(MultiPartParam8::InsertionSwitch), 0);
    EXPECT_EQ(assistant.getArpeggioModel()->parts.getElement(3)->param8.value(ArpeggioPartParam8::Switch), 0);
    EXPECT_EQ(additional.parts.getElement(2)->param8.value(ADD::PartParam8::PartMuteSwitch), 0);
}

TEST_F(ModeChange, LeavesNoEditAndNoComparisonBehind) {
    using EditState = AdditionalParameterModel::EditStateParam8;
    for (const auto state : {StateTyp_GeneralVoice, StateTyp_GeneralPerformance, StateTyp_GeneralMulti}) {
        enter(state);
        // A voice keeps its edit state with its part, while performances and multis share the
        // common one.
        auto& edited = state == StateTyp_GeneralVoice ? additional.parts.getElement(0)->param8
                                                      : additional.common.param8;
        edited.write(EditState::ModeEditCompare, EditState::Edited);
        edited.write(EditState::ModeEditCompare, EditState::Comparing);
        // The updates are switched off for whole models here. The mode change has to switch them
        // on again down to the single blocks, or later writes to these would go unnoticed.
        assistant.getMultiModel()->enableUpdate(false);
        assistant.getVoiceModel(0)->enableUpdate(false);
        enter(StateTyp_GeneralDemo);
        EXPECT_EQ(edited.value(EditState::ModeEditCompare), EditState::Unedited);
        EXPECT_TRUE(part(0).isUpdateEnabled());
        EXPECT_TRUE(assistant.getVoiceModel(0)->common.param8.isUpdateEnabled());
    }
}

TEST_F(ModeChange, AnEditedVoiceCanBeRecalledAfterwards) {
    // This reference stays in use over the mode changes, so they have to reload the voice in
    // place.
    auto& voice = assistant.getVoiceModel(0)->common.param8;
    const auto recall = [&] { assistant.ask(End<EvtTyp_JobVoiceRecall>{}); };
    for (const bool comparing : {false, true}) {
        enter(StateTyp_GeneralVoice);
        auto& state = additional.parts.getElement(0)->param8;
        // The write alone marks the voice as edited. In the second round the state is then set to
        // comparing by hand, and the edited 99 has to survive that as well.
        voice.write(VoiceCommonParam8::CutoffFrequency, 99);
        EXPECT_EQ(state.value(ADD::PartParam8::ModeEditCompare), 1);
        if (comparing) state.write(ADD::PartParam8::ModeEditCompare, 2);
        enter(StateTyp_GeneralMulti);
        // Coming back loads the voice without the edit, so the state is 0 and the cutoff is no
        // longer 99. The recall then brings the 99 back.
        enter(StateTyp_GeneralVoice);
        EXPECT_EQ(state.value(ADD::PartParam8::ModeEditCompare), 0);
        EXPECT_NE(voice.value(VoiceCommonParam8::CutoffFrequency), 99);
        recall();
        EXPECT_EQ(voice.value(VoiceCommonParam8::CutoffFrequency), 99);
        // Leaves voice mode, so that the next round enters it by a real change again.
        enter(StateTyp_GeneralMulti);
    }
}

TEST_F(ModeChange, AMasterGivesBackTheProgramsThatWereSelected) {
    using Master = ADD::MasterParam8::Element;
    enter(StateTyp_GeneralMulti);
    additional.voice.param8.write(ProgramSelector::Lsb, 3);
    // Written as CurrentNumber but read back below as ProgramNumber: the 7 reaches that one as
    // well.
    additional.voice.param8.write(ProgramSelector::CurrentNumber, 7);
    additional.multi.param8.write(ADD::MultiParam8::CurrentNumber, 9);
    // Entering the master saves the selections, so they have to be set before this. The voice's 7
    // is then found in the master's backup.
    assistant.changeStateMaster(StateTyp_MasterOn, 0);
    EXPECT_TRUE(assistant.isStateMaster());
    EXPECT_EQ(assistant.getSendMessageTools()->getPendingMode(), ModeNumber::Master);
    EXPECT_EQ(additional.master.param8.value(Master::BackupVoiceProgramNumber), 7);

    bridge.takeMessages();
    enter(StateTyp_GeneralVoice); // the master's own
    EXPECT_EQ(bridge.takeMessages(), Messages{});
    // Changes made under the master are lost when it ends: LSB 1 goes back to 3 and multi 2 goes
    // back to 9.
    additional.voice.param8.write(ProgramSelector::Lsb, 1);
    additional.multi.param8.write(ADD::MultiParam8::CurrentNumber, 2);
    assistant.changeStateMaster(StateTyp_MasterOff, 0);
    EXPECT_EQ(additional.voice.param8.value(ProgramSelector::Lsb), 3);
    EXPECT_EQ(additional.voice.param8.value(ProgramSelector::ProgramNumber), 7);
    EXPECT_EQ(additional.multi.param8.value(ADD::MultiParam8::CurrentNumber), 9);
}

// An assistant whose modes are agreed on with other components.
class AgreedModeChange : public BackEndTest {
protected:
    // Carries an agreed transition over to the assistant. By the time of entry the machine holds
    // the new state, which is read from it.
    struct GeneralMode : State {
        explicit GeneralMode(Assistant& assistant) : assistant(assistant) {}
        std::uint32_t entry(StateMachine* machine, std::uint32_t previous) override {
            assistant.changeState(machine->getState(), previous);
            return StateRes_Success;
        }
        Assistant& assistant;
    };
    // When the master ends, the general mode that was held back meanwhile is passed to the
    // manager. Without this call a mode message received under the master would end the master but
    // not set its own mode.
    struct MasterMode : State {
        explicit MasterMode(Assistant& assistant) : assistant(assistant) {}
        std::uint32_t entry(StateMachine* machine, std::uint32_t previous) override {
            assistant.changeStateMaster(machine->getState(), previous);
            if (!assistant.isStateMaster()) assistant.changeCacheStateToManager(true);
            return StateRes_Success;
        }
        Assistant& assistant;
    };
    // Answers a check with whatever the test has put in answer. Returning the current object keeps
    // this one in charge, since its states are registered without objects of their own.
    struct Opinion : State {
        std::uint32_t check(StateMachine*, std::uint32_t) override { return answer; }
        State* getStateObject(std::uint32_t, State* current) override { return current; }
        std::uint32_t answer = StateRes_Success;
    };

    AgreedModeChange() {
        // Replaces the assistant of the base fixture by one that is given the two state machines.
        // They are members and so exist before this body runs.
        backEnd.assistant.reset();
        backEnd.assistant.emplace(&backEnd.manager, instrumentModelSpec, &bridge, &general, &master, nullptr,
                                  false);
        generalManager.makePublic(StateMachine_GeneralManager, nullptr);
        masterManager.makePublic(StateMachine_MasterManager, nullptr);
        for (const auto state : {StateTyp_GeneralVoice, StateTyp_GeneralMulti, StateTyp_GeneralPerformance})
            general.registerStateObject(state, std::make_unique<GeneralMode>(assistant), StateActSel_Void);
        for (const auto state : {StateTyp_MasterOn, StateTyp_MasterOff})
            master.registerStateObject(state, std::make_unique<MasterMode>(assistant), StateActSel_Void);
        // Takes part in the check for voice and multi mode but not for performance mode.
        for (const auto state : {StateTyp_GeneralVoice, StateTyp_GeneralMulti})
            other.registerStateObject(state, nullptr, StateActSel_Check);
        general.registerToManager(StateMachine_GeneralManager, "assistant");
        master.registerToManager(StateMachine_MasterManager, "assistant");
        other.registerToManager(StateMachine_GeneralManager, "other");
    }
    // The assistant holds pointers to the machines, which are destroyed before the base class and
    // its back end. It has to go first.
    ~AgreedModeChange() override { backEnd.assistant.reset(); }

    // Returns the state that the assistant is in afterwards, which is the old one when the change
    // was denied or is still in progress.
    std::uint32_t receiveMode(ModeNumber mode) {
        const std::uint8_t message[] = {0xF0, 0x7D, 0x10, 0x7F, 0x0D, 0x0A, 0x00, 0x01, std::uint8_t(mode),
                                        0xF7};
        assistant.receiveSystemExclusive(sizeof message, message, 7, 255);
        return assistant.currentState();
    }

    // Members are destroyed in reverse order, so the machines go before the managers they are
    // registered to, and other goes before the opinion it points to.
    StateMachineManager generalManager{&backEnd.manager}, masterManager{&backEnd.manager};
    Opinion opinion;
    StateMachine general{&backEnd.manager, nullptr}, master{&backEnd.manager, nullptr};
    StateMachine other{&backEnd.manager, &opinion};
};

TEST_F(AgreedModeChange, FollowsAModeMessageOnceAllAgree) {
    EXPECT_EQ(receiveMode(ModeNumber::Voice), StateTyp_GeneralVoice);
    EXPECT_EQ(receiveMode(ModeNumber::Multi), StateTyp_GeneralMulti);
    // A denial leaves multi mode on. With InProgress the change stays open, and the mode turns to
    // voice once the other machine resumes with success.
    opinion.answer = StateRes_DenyTransition;
    EXPECT_EQ(receiveMode(ModeNumber::Voice), StateTyp_GeneralMulti);
    opinion.answer = StateRes_InProgress;
    EXPECT_EQ(receiveMode(ModeNumber::Voice), StateTyp_GeneralMulti);
    other.resumeToManager(StateRes_Success);
    EXPECT_EQ(assistant.currentState(), StateTyp_GeneralVoice);
}

TEST_F(AgreedModeChange, ReturnsFromMasterToTheModeOfTheMessage) {
    receiveMode(ModeNumber::Voice);
    receiveMode(ModeNumber::Master);
    EXPECT_TRUE(assistant.isStateMaster());
    // One message does both: it ends the master and sets multi mode. Nothing is held back after
    // that, so a further call has nothing to do.
    EXPECT_EQ(receiveMode(ModeNumber::Multi), StateTyp_GeneralMulti);
    EXPECT_FALSE(assistant.isStateMaster());
    EXPECT_EQ(assistant.changeCacheStateToManager(true), StateRes_DoNothing);
}

} // namespace

} // namespace CMA
