/*
 * Moves the editor from one mode to another and puts a master on top of the modes or takes it off.
 * A change of mode runs in a fixed order: the old mode is wound up, the new state is recorded, the
 * instrument is told, and the new mode is set up. The helpers ask the assistant for its state, so
 * each works for the right mode only at its place in that order. A master keeps the program
 * selections of voice, performance and multi mode in its own parameters while it lasts, and they
 * are copied back when it ends.
 */
#include "cma/assistant/assistant.h"
#include "cma/jobs/jobs.h"
#include "cma/models/coremodelserver.h"
#include "cma/tables/elements.h"
#include "cma/updaters/sendmessagetools.h"

namespace CMA {

namespace {

using Block = ModelParams<std::uint8_t>;
using EditState = AdditionalParameterModel::EditStateParam8;

constexpr std::uint8_t PartSum = 16;
constexpr std::uint8_t PerformancePartSum = MultiParameterModel::PerformancePartSum;

// What was edited can be recalled in its mode, and nothing is marked as edited any more.
void endEdits(Assistant& assistant) {
    auto& additional = *assistant.getAdditionalModel();
    // Acts only on a state that is exactly Edited and leaves other values alone. The recall is
    // asked for first, while the mark is still set.
    const auto end = [](EditState& state, auto keep) {
        if (state.value(EditState::ModeEditCompare) != EditState::Edited) return;
        keep();
        state.write(EditState::ModeEditCompare, EditState::Unedited);
    };
    assistant.getJobs().endTrials();
    if (assistant.isStateVoice())
        end(additional.parts.getElement(0)->param8, [&] { assistant.ask(Begin<EvtTyp_JobVoiceRecall>{}); });
    // Voice mode is done here: the common state and the states of the 16 parts are ended for
    // performance and multi mode only.
    if (!assistant.isStatePerformance() && !assistant.isStateMulti()) return;
    end(additional.common.param8, [&] {
        if (assistant.isStatePerformance())
            assistant.ask(Begin<EvtTyp_JobPerfRecall>{});
        else
            assistant.ask(Begin<EvtTyp_JobMixRecall>{});
    });
    // Parts ask for no recall of their own. The one for the whole performance or multi was asked
    // for above, so only their marks are taken off.
    for (std::uint16_t part = 0; part < PartSum; ++part)
        end(additional.parts.getElement(part)->param8, [] {});
}

// Performance and multi mode share the name in the common block of the multi model, so it is
// emptied for either of them.
void closeProgram(Assistant& assistant, AdditionalParameterModel::ComparableNode& program) {
    const std::uint8_t end = 0;
    program.tryComparison.setValue(&end, false);
    assistant.getMultiModel()->common.name.setString("", false);
}

// Has to run while the state is still the old one, because each test here asks for the mode that
// is being left.
void leaveState(Assistant& assistant) {
    auto& additional = *assistant.getAdditionalModel();
    auto& tools = *assistant.getJobTools();
    if (assistant.isStateVoice()) tools.turnoffVoiceMuteSoloSwitch(0);
    if (assistant.isStatePerformance() || assistant.isStateMulti()) tools.turnoffMultiMuteSoloSwitch();
    endEdits(assistant);
    enableModelUpdates(tools, true); // whatever was compared
    additional.voice.enableUpdate(true);
    if (assistant.isStatePerformance()) closeProgram(assistant, additional.performance);
    if (assistant.isStateMulti()) closeProgram(assistant, additional.multi);
    // A state with parts keeps its selection. Only one without parts puts it back to part 0 and
    // audio part 1.
    if (assistant.getGeneralStateTool().partSum() > 0) return;
    additional.common.param8.write(ADD::CommonParam8::CurrentSelectPart, 0);
    additional.common.param8.write(ADD::CommonParam8::CurrentSelectAudioPart, 1);
}

// The channel is used as the number of the part as well. The assignable switches are set to 0 in
// the model too, so that it agrees with controllers that have just been reset.
void resetControllers(Assistant& assistant, std::uint8_t channelSum) {
    constexpr std::uint32_t Code = 0x01000003;
    constexpr std::uint8_t ResetAllControllers = 0x79;
    for (std::uint8_t channel = 0; channel < channelSum; ++channel) {
        // The channel goes into the low half of the status byte: channel 3 gives 0xB3, a control
        // change, here with controller 121.
        assistant.sendToTg(Code, 0xB0 | channel, ResetAllControllers, 0);
        assistant.getSendMessageTools()->sendTgiTuningReset(channel);
        auto& part = assistant.getAdditionalModel()->parts.getElement(channel)->param8;
        part.write(ADD::PartParam8::AssignableSwitch1, 0);
        part.write(ADD::PartParam8::AssignableSwitch2, 0);
    }
}

// A bank select is held in two places for a channel, and both are reset. Otherwise one that came
// before the change of mode could still count for a program number that comes after it.
void forgetBankSelects(Assistant& assistant, std::uint8_t channelSum) {
    for (std::uint8_t channel = 0; channel < channelSum; ++channel) {
        assistant.receivedBankSelect(channel, GroupWord_PartVoice).reset();
        assistant.getBankSelectManagementTool(channel)->reset();
    }
}

// Part 1 plays the voice alone, with the settings that the system has for that.
void prepareVoicePart(Assistant& assistant) {
    auto& multi = *assistant.getMultiModel();
    auto& part = multi.parts.getElement(0)->param8;
    // Everything goes off first, then part 1 and the first audio input come on again. The other
    // way round, these two would end up off as well.
    assistant.getMultiModel()->insertionSwitchAllOff();
    part.writeAnyway(MultiPartParam8::InsertionSwitch, 1);
    multi.audioInputParts.getElement(0)->param8.writeAnyway(AudioInputPartParam8::InsertionSwitch, 1);
    part.writeAnyway(MultiPartParam8::PartSwitch, 1);
    // Runs over element numbers with both ends included, so it relies on the receive switches
    // standing next to each other in the block.
    for (std::uint16_t i = MultiPartParam8::ReceiveControlChange;
         i <= MultiPartParam8::ReceiveAssignableSwitch2; ++i)
        part.writeAnyway(i, 1);
}

// Voice mode takes these effects from the system model, the other modes take theirs from the multi
// model. The system's values need not have changed meanwhile, so they are sent explicitly.
void resendSystemEffects(SystemParameterModel& system) {
    constexpr auto ConnectType = SystemParam8::AnalogInsertionConnectType;
    system.audioInputParts.getElement(0)->param8.resend(AudioInputPartParam8::Mode,
                                                        AudioInputPartParam8::OutputSelect);
    system.system.param8.announce(ConnectType);
    for (std::uint16_t i = 0; i < 2; ++i) system.adInsertion.blocks.getElement(i)->param16.announceEffect();
    system.masterEq.param8.resendAll();
    system.masterEffect.param8.announceAll();
    system.masterEffect.param16.announceEffect();
}

void entryStateVoice(Assistant& assistant) {
    auto& tools = *assistant.getJobTools();
    // Starts at 1 because part 0 is the one that plays the voice.
    for (std::uint8_t part = 1; part < PartSum; ++part)
        assistant.getSendMessageTools()->sendTgiPartCommand(part);
    prepareVoicePart(assistant);
    resendSystemEffects(*assistant.getSystemModel());
    assistant.getMultiModel()->parts.getElement(0)->param8.write(MultiPartParam8::ArpTypeToVoiceSwitch, 0);
    tools.turnoffAllArpeggioSwitch();
    tools.turnoffMultiMuteSoloSwitch();
    forgetBankSelects(assistant, 1);

    // The controller reset is off just while the voice loads. Nothing may return between the two
    // calls, or it would stay off.
    tools.changeoverControllerReset(false);
    loadCurrentVoice(tools, 0, LoadFor::Selection);
    tools.changeoverControllerReset(true);
}

// The parts that a performance does not use, from PerformancePartSum up to 15, get the part
// command. Bank selects are forgotten for one channel more than there are performance parts.
void entryStatePerformance(Assistant& assistant) {
    for (std::uint8_t part = PerformancePartSum; part < PartSum; ++part)
        assistant.getSendMessageTools()->sendTgiPartCommand(part);
    assistant.receivedBankSelect(0, GroupId_Edit).reset();
    forgetBankSelects(assistant, PerformancePartSum + 1);
    resetControllers(assistant, PerformancePartSum);
    // Without a master the work ends here and no program is selected. Under a master the current
    // number is written as the program number, which selects that performance again.
    if (!assistant.isStateMaster()) return;
    auto& performance = assistant.getAdditionalModel()->performance.param8;
    performance.writeAnyway(ProgramSelector::ProgramNumber,
                            performance.value(ProgramSelector::CurrentNumber));
}

void entryStateMulti(Assistant& assistant) {
    forgetBankSelects(assistant, PartSum);
    resetControllers(assistant, PartSum);
    if (!assistant.isStateMaster()) return;
    auto& multi = assistant.getAdditionalModel()->multi.param8;
    // The two calls cover only what the write sets off before it returns.
    assistant.getJobTools()->changeoverControllerReset(false);
    multi.writeAnyway(ADD::MultiParam8::ProgramNumber, multi.value(ADD::MultiParam8::CurrentNumber));
    assistant.getJobTools()->changeoverControllerReset(true);
}

// Tests the new state, so it must follow setGeneralState. Main and demo need no setup.
void enterState(Assistant& assistant) {
    if (assistant.isStateVoice()) entryStateVoice(assistant);
    if (assistant.isStatePerformance()) entryStatePerformance(assistant);
    if (assistant.isStateMulti()) entryStateMulti(assistant);
}

// The instrument hears of voice mode at once, and of the others with the program that is loaded next.
void announceState(Assistant& assistant) {
    auto& tools = *assistant.getSendMessageTools();
    if (assistant.isStateVoice()) tools.sendModeChange(ModeNumber::Voice, false);
    if (assistant.isStatePerformance()) {
        // With a category search type other than 0, performance mode is announced with false, as
        // voice mode is.
        auto& voice = assistant.getAdditionalModel()->voice.param8;
        tools.sendModeChange(ModeNumber::Performance, voice.value(ADD::VoiceParam8::CategorySearchType) == 0);
    }
    if (assistant.isStateMulti()) tools.sendModeChange(ModeNumber::Multi, true);
    if (assistant.isStateDemo()) tools.sendModeChange(ModeNumber::Demo, true);
}

struct Copy {
    std::uint16_t from;
    std::uint16_t to;
};
// Writes in the order of the list. Bank selects therefore stand before the program number that
// goes with them.
void copy(Block& from, Block& to, std::initializer_list<Copy> elements) {
    for (const auto& element : elements) to.write(element.to, from.value(element.from));
}

using Backup = ADD::MasterParam8::Element;

// A master selects programs of all modes. Those that were selected before come back when it ends.
void exitStateMaster(Assistant& assistant) {
    auto& additional = *assistant.getAdditionalModel();
    auto& models = *assistant.getJobTools()->getCoreModel();
    // Following is off while the old selections are written back, so that no half-restored bank
    // and program is taken for a selection.
    models.enableMasterProgramChange(false);
    models.enableProgramChange(false);
    models.enablePerformanceChange(false);
    models.enableMultiChange(false);
    copy(additional.master.param8, additional.voice.param8,
         {{Backup::BackupVoiceBankSelectMsb, ProgramSelector::Msb},
          {Backup::BackupVoiceBankSelectLsb, ProgramSelector::Lsb},
          {Backup::BackupVoiceProgramNumber, ProgramSelector::ProgramNumber}});
    copy(additional.master.param8, additional.performance.param8,
         {{Backup::BackupPerformanceBankSelectMsb, ProgramSelector::Msb},
          {Backup::BackupPerformanceBankSelectLsb, ProgramSelector::Lsb},
          {Backup::BackupPerformanceProgramNumber, ProgramSelector::CurrentNumber}});
    copy(additional.master.param8, additional.multi.param8,
         {{Backup::BackupMultiProgramNumber, ADD::MultiParam8::CurrentNumber}});
    // The change of master programs stays off until the next master begins.
    models.enableProgramChange(true);
    models.enablePerformanceChange(true);
    models.enableMultiChange(true);
}

void entryStateMaster(Assistant& assistant) {
    auto& additional = *assistant.getAdditionalModel();
    auto& models = *assistant.getJobTools()->getCoreModel();
    // Edits end before the selections are saved and before the master can select anything else.
    endEdits(assistant);
    copy(additional.voice.param8, additional.master.param8,
         {{ProgramSelector::Msb, Backup::BackupVoiceBankSelectMsb},
          {ProgramSelector::Lsb, Backup::BackupVoiceBankSelectLsb},
          {ProgramSelector::CurrentNumber, Backup::BackupVoiceProgramNumber}});
    copy(additional.performance.param8, additional.master.param8,
         {{ProgramSelector::Msb, Backup::BackupPerformanceBankSelectMsb},
          {ProgramSelector::Lsb, Backup::BackupPerformanceBankSelectLsb},
          {ProgramSelector::CurrentNumber, Backup::BackupPerformanceProgramNumber}});
    copy(additional.multi.param8, additional.master.param8,
         {{ADD::MultiParam8::CurrentNumber, Backup::BackupMultiProgramNumber}});
    // A master can select programs of any mode, so all 16 channels are reset.
    resetControllers(assistant, PartSum);
    // Comes before the two switches below, so it is in place when the first master change gets
    // through.
    assistant.getJobs().masters().expectFirst();
    models.enableMasterChange(true);
    models.enableMasterProgramChange(true);
}

} // namespace

void Assistant::changeState(std::uint32_t state, std::uint32_t) {
    const auto previous = currentState();
    // Choosing the current mode again leaves and enters nothing.
    if (state == previous) return;
    {
        const GroupIdScope scope(m_groupId, GroupId_Mirror);
        leaveState(*this);
        m_generalState.setGeneralState(state);
        // Under a master the instrument is not told of the mode beneath it. It hears of the master
        // from changeStateMaster.
        if (!isStateMaster()) announceState(*this);
        enterState(*this);
    }
    // The player is stopped after any change except the one out of the main state, and only if
    // there is a port to it.
    if (previous == StmcSrv::StateTyp_GeneralMain || !m_playerPort) return;
    EvtSrv::MemoryHolder arg;
    EvtSrv::MemoryHolder ret;
    m_playerPort->sendClientPort(m_playerClientIndex, EvtTyp_StopAll, &arg, &ret, EvtSrv::EvtBehave_Void);
}

void Assistant::changeStateMaster(std::uint32_t state, std::uint32_t) {
    const GroupIdScope scope(m_groupId, GroupId_Mirror);
    // Must come before the new master state is set, since it asks whether a master is still on.
    if (isStateMaster() && state == StmcSrv::StateTyp_MasterOff) exitStateMaster(*this);
    m_generalState.setMasterState(state);
    if (!isStateMaster()) return;
    entryStateMaster(*this);
    m_sendTools->sendModeChange(ModeNumber::Master, true);
}

// Corrections, following effects and program changes are switched together. Whoever turns them off
// has to turn them on again with a second call.
void Assistant::enableMultiParamCorrectAndProgramChange(bool on) {
    auto& multi = *getMultiModel();
    m_coreModel->enableMultiCommonCorrect(on);
    multi.reverb.param16.getSpec()->enableFollowing(on);
    multi.chorus.param16.getSpec()->enableFollowing(on);
    for (std::uint16_t i = 0; i < 2; ++i)
        multi.adInsertion.blocks.getElement(i)->param16.getSpec()->enableFollowing(on);
    m_coreModel->enableMultiPartCorrect(on);
    m_coreModel->enableProgramChange(on);
}

} // namespace CMA
