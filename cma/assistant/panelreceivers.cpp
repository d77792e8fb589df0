/*
 * Carries out the panel operations that the instrument reports and answers its questions about
 * them. The table at the end ties ranges of addresses to receivers, each with one function for a
 * change and one for a request. A change mostly goes into the additional parameter model, and a
 * request mostly resends the same element from there. Changes of mode go to the tool that keeps
 * the state, and stores go to the assistant as jobs.
 */
#include "cma/assistant/panelreceivers.h"

#include "cma/jobtools/jobtools.h"
#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"
#include "cma/tables/messages.h"
#include "cma/updaters/instrumentlink.h"
#include "cma/updaters/sendmessagetools.h"
#include "contsrv/work.h"

// What the player does on the instrument's panel. The editor keeps most of it in its own state.
namespace CMA {

namespace {

// Ties the number that a message carries to the state and to the function that changes to it.
struct Mode {
    ModeNumber number;
    std::uint32_t state;
    std::uint32_t (GeneralStateManagementTool::*change)(bool);
};
// Master is missing on purpose: it lies over one of these modes instead of replacing it, so the
// receiver treats it separately.
constexpr Mode modes[] = {
    {ModeNumber::Voice, StmcSrv::StateTyp_GeneralVoice, &GeneralStateManagementTool::changeStateVoice},
    {ModeNumber::Performance, StmcSrv::StateTyp_GeneralPerformance,
     &GeneralStateManagementTool::changeStatePerformance},
    {ModeNumber::Multi, StmcSrv::StateTyp_GeneralMulti, &GeneralStateManagementTool::changeStateMulti},
    {ModeNumber::Demo, StmcSrv::StateTyp_GeneralDemo, &GeneralStateManagementTool::changeStateDemo},
};

SendMessageTools& sendTools(In in) {
    return *in.assistant.getSendMessageTools();
}

struct ReceiveMasterProgram : MIDIBase {
    static std::uint32_t receivedParameterChange(In in) {
        // Outside a master the number is accepted and ignored.
        if (!in.assistant.isStateMaster()) return JOB::Result_Success;
        auto& master = in.additional().master.param8;
        // Whatever reacts to the program number below already finds the same current number.
        master.writeAnyway(ADD::MasterParam8::CurrentNumber, in.data[0]);
        master.writeAnyway(ADD::MasterParam8::ProgramNumber, in.data[0]);
        return JOB::Result_Success;
    }
};

// Whoever keeps the mode decides whether it changes. Where it is that mode already, the instrument hears so.
struct ReceiveModeChange : MIDIBase {
    static std::uint32_t receivedParameterChange(In in) {
        auto& tool = in.assistant.getGeneralStateTool();
        const auto* mode = std::ranges::find(modes, ModeNumber{in.data[0]}, &Mode::number);
        // Either the master or a number that no mode has. The latter changes nothing and still
        // counts as success.
        if (mode == std::end(modes)) {
            if (ModeNumber{in.data[0]} == ModeNumber::Master && !tool.isStateMaster())
                tool.changeStateMasterOn(false);
        } else if (tool.isStateMaster()) {
            // The mode goes along with the end of the master, so that both change in one step.
            tool.changeStateMasterOff(mode->state, false);
        } else if (tool.generalState() == mode->state) {
            sendTools(in).sendModeStatus(mode->number);
        } else {
            (tool.*mode->change)(false);
        }
        return JOB::Result_Success;
    }
    static std::uint32_t receivedRequest(In in) {
        const auto* mode = std::ranges::find(modes, in.assistant.currentState(), &Mode::state);
        // The master is asked for first, because under it the current state is still that of a
        // mode. A state without a row, such as main, gets no answer.
        if (in.assistant.isStateMaster())
            sendTools(in).sendModeChange(ModeNumber::Master, false);
        else if (mode != std::end(modes))
            sendTools(in).sendModeChange(mode->number, false);
        return JOB::Result_Success;
    }
};

struct ReceiveCompareState : MIDIBase {
    static std::uint32_t receivedRequest(In in) {
        // In other modes the request succeeds, but nothing is sent.
        if (in.assistant.isStateVoice() || in.assistant.isStateMulti())
            sendTools(in).sendCompareState(
                in.additional().common.param8.value(ADD::CommonParam8::CompareStateFlag));
        return JOB::Result_Success;
    }
};

// The part whose voice the messages about voices mean. The instrument always gets it back.
struct ReceivePartSetControl : MIDIBase {
    static std::uint32_t receivedParameterChange(In in) {
        in.assistant.setPartSetControl(in.data[0]);
        // A change is answered like a request. The reply reads the part back from the link instead
        // of echoing the byte, so the instrument sees the part that really counts.
        return receivedRequest(in);
    }
    static std::uint32_t receivedRequest(In in) {
        sendTools(in).sendPartSetControl(in.assistant.getLink().receivePart());
        return JOB::Result_Success;
    }
};

// Does not check the part. Callers that take it from a message compare it with the number of parts
// first.
auto& additionalPart(In in, std::uint16_t part) {
    return in.additional().parts.getElement(part)->param8;
}

struct ReceiveMultiOperateMute : MIDIBase {
    static std::uint32_t receivedParameterChange(In in) {
        const auto part = in.data[1];
        // The second byte is the part, the first the switch. The check has to come before anything
        // is written, so that a bad part does not end a solo.
        if (part >= AdditionalParameterModel::PartSum) return JOB::Result_ArgumentError;
        // Muting a part by hand ends a solo, so the solo goes off before the mute is set.
        in.additional().common.param8.write(ADD::CommonParam8::PartSoloSwitch, 0);
        additionalPart(in, part).writeAnyway(ADD::PartParam8::PartMuteSwitch, in.data[0]);
        return JOB::Result_Success;
    }
    static std::uint32_t receivedRequest(In in) {
        // The request names no part, so the mute switches of all parts are sent.
        for (std::uint16_t part = 0; part < AdditionalParameterModel::PartSum; ++part)
            additionalPart(in, part).resend(ADD::PartParam8::PartMuteSwitch);
        return JOB::Result_Success;
    }
};

struct ReceiveMultiOperateSolo : MIDIBase {
    static std::uint32_t receivedParameterChange(In in) {
        using namespace ADD::CommonParam8;
        auto& common = in.additional().common.param8;
        // True when a solo that is on only moves to another part. With part 2 in solo, the bytes 1
        // and 5 select part 5 and leave the switch alone, while 0 and 5 select part 5 and end the
        // solo. It must be worked out before the next write, after which the selected part would
        // equal the one in the message.
        const bool movesOn = common.value(PartSoloSwitch) == 1 && in.data[0] == 1 &&
                             common.value(CurrentSelectPart) != in.data[1];
        common.write(CurrentSelectPart, in.data[1]);
        if (!movesOn) common.writeAnyway(PartSoloSwitch, in.data[0]);
        return JOB::Result_Success;
    }
    static std::uint32_t receivedRequest(In in) {
        in.additional().common.param8.resend(ADD::CommonParam8::PartSoloSwitch);
        return JOB::Result_Success;
    }
};

struct ReceiveMultiOperateSelectedPart : MIDIBase {
    static std::uint32_t receivedParameterChange(In in) {
        in.additional().common.param8.write(ADD::CommonParam8::CurrentSelectPart, in.data[0]);
        return JOB::Result_Success;
    }
    static std::uint32_t receivedRequest(In in) {
        in.additional().common.param8.resend(ADD::CommonParam8::CurrentSelectPart);
        return JOB::Result_Success;
    }
};

struct ReceiveMultiOperateMultiChange : MIDIBase {
    static std::uint32_t receivedParameterChange(In in) {
        // A change writes the number that is wanted, while a request below is answered with the
        // number that is current.
        in.additional().multi.param8.write(ADD::MultiParam8::ProgramNumber, in.data[0]);
        return JOB::Result_Success;
    }
    static std::uint32_t receivedRequest(In in) {
        in.additional().multi.param8.resend(ADD::MultiParam8::CurrentNumber);
        return JOB::Result_Success;
    }
};

// Bank select and program number of voice mode. A bank select counts when its program number arrives.
struct ReceiveVoiceOperateVoiceChange : MIDIBase {
    static std::uint32_t receivedParameterChange(In in) {
        // The three addresses of this operation arrive one by one. The tool of channel 0 keeps the
        // bank select between messages, and only the program number goes on past the last test
        // here.
        auto& bankSelect = *in.assistant.getBankSelectManagementTool(0);
        auto& voice = in.additional().voice;
        if (in.index == ProgramSelector::Msb) bankSelect.setMsb(in.data[0]);
        if (in.index == ProgramSelector::Lsb) bankSelect.setLsb(in.data[0]);
        if (in.index != ProgramSelector::ProgramNumber) return JOB::Result_Success;

        // Puts the collected bank into the voice parameters. The selection below reads it from
        // there, so this must come first.
        bankSelect.selectBank(voice.param8, ProgramBanks::ofVoices(false));
        ProgramSelection selection{voice.param8.value(ProgramSelector::Msb),
                                   voice.param8.value(ProgramSelector::Lsb), in.data[0]};
        voice.programs().correctBankSelAndProgramNum(selection);
        // Only the program is taken from the corrected selection. Writing it comes last, when the
        // bank is already in place.
        voice.param8.writeAnyway(ProgramSelector::ProgramNumber, selection.program);
        return JOB::Result_Success;
    }
    static std::uint32_t receivedRequest(In in) {
        // The index serves directly as an element number, so the order of the addresses must be
        // that of ProgramSelector.
        in.additional().voice.param8.resend(in.index);
        return JOB::Result_Success;
    }
};

constexpr std::uint8_t UserBankMsb = 0x3F;

// Stores the voice of a part, which comes in front of the bank select LSB and the program, as a voice of its
// type.
struct ReceiveGeneralOperateStoreInformationMessage : MIDIBase {
    static std::uint32_t receivedParameterChange(In in) {
        const std::uint16_t part = in.data[0];
        const auto lsb = in.data[1];
        const auto program = in.data[2];
        // The order of the checks matters: the mode decides how many parts there are, and the part
        // must be valid before its voice model is asked for the type.
        if (!isVoiceEdited(in)) return JOB::Result_CurrentStateError;
        const bool isMulti = in.assistant.isStateMulti();
        // Voice mode has one part, so only part 0 passes there.
        if (part >= (isMulti ? in.multi().getPartSum() : 1)) return JOB::Result_ArgumentError;
        if (!takesVoice(lsb, in.assistant.getVoiceModel(part)->getVoiceType(), isMulti))
            return JOB::Result_ArgumentError;
        if (isMulti)
            in.assistant.ask(StoreMixVoice{part, UserBankMsb, lsb, program});
        else
            in.assistant.ask(StoreVoice{UserBankMsb, lsb, program});
        return JOB::Result_Success;
    }
    static std::uint32_t receivedRequest(In in) {
        // Stores nothing and sends nothing. The result only tells whether the mode would allow a
        // store.
        return isVoiceEdited(in) ? JOB::Result_Success : JOB::Result_CurrentStateError;
    }

private:
    static bool isVoiceEdited(In in) { return in.assistant.isStateVoice() || in.assistant.isStateMulti(); }
    // The bank has to suit the type of the voice. A drum voice fits 0x28 alone, and 0x08 is
    // refused for it. Other voices fit 0x08 to 0x0B, and 0x3C only in multi mode, so the same
    // message can fail in voice mode.
    static bool takesVoice(std::uint8_t lsb, std::uint8_t voiceType, bool isMulti) {
        constexpr std::uint8_t DrumVoices = 0x28;
        constexpr std::uint8_t MixingVoices = 0x3C;
        if (voiceType == VoiceParameterModel::DrumVoice) return lsb == DrumVoices;
        return (lsb >= 0x08 && lsb <= 0x0B) || (isMulti && lsb == MixingVoices);
    }
};

// Notices that only multi mode accepts, and that change nothing in the editor.
struct MultiNotice : MIDIBase {
    static std::uint32_t receivedParameterChange(In in) { return receivedRequest(in); }
    static std::uint32_t receivedRequest(In in) {
        return in.assistant.isStateMulti() ? JOB::Result_Success : JOB::Result_CurrentStateError;
    }
};
using ReceiveMultiOperateSetup = MultiNotice;
using ReceiveGeneralOperateCopyMixVoice = MultiNotice;
using ReceiveGeneralOperateChangeMix = MultiNotice;

struct ReceiveGeneralOperateStoreSystem : MIDIBase {
    static std::uint32_t receivedParameterChange(In in) {
        // Works in any mode. A request for it falls to MIDIBase, which does nothing.
        in.assistant.receiveMain("", EvtTyp_StoreOfSystem, nullptr, nullptr);
        return JOB::Result_Success;
    }
};

// The instrument copies the voices that the multi has of its own. An editor that follows has them in the same
// place, whatever number its multi has.
struct ReceiveGeneralOperateStoreMultiNumber : MIDIBase {
    static std::uint32_t receivedParameterChange(In in) {
        // A refusal comes before the pair of messages below, so the instrument never gets the
        // first without the second.
        if (!in.assistant.isStateMulti()) return JOB::Result_CurrentStateError;
        const auto context = in.assistant.currentGroupId();
        // Tells an editor that acts for itself from one that follows another. The first copies the
        // mixing voices and tells the instrument; the second does neither.
        const bool isOwn = context == GroupId_Edit || context == GroupId_Answer;
        sendTools(in).sendBdaMessage(true);
        in.assistant.ask(StoreMix{.number = in.data[0],
                                  .copyMixingVoices = isOwn,
                                  .notice = isOwn ? StoreMix::TellInstrument : std::uint8_t{0}});
        sendTools(in).sendBdaMessage(false);
        return JOB::Result_Success;
    }
};

struct ReceiveGeneralOperateQuickSetupNumber : MIDIBase {
    static std::uint32_t receivedParameterChange(In in) {
        in.additional().utility.param8.writeAnyway(ADD::UtilityParam8::QuickSetupNumber, in.data[0]);
        return JOB::Result_Success;
    }
    static std::uint32_t receivedRequest(In in) {
        in.additional().utility.param8.resend(ADD::UtilityParam8::QuickSetupNumber);
        return JOB::Result_Success;
    }
};

// The bypass switches share a byte.
struct ReceiveGeneralOperateFxBypassSw : MIDIBase {
    static std::uint32_t receivedParameterChange(In in) {
        const auto write = [&](std::uint16_t effect) {
            // Shifts the bit of the effect down to the lowest place. For a bit number of 2, the
            // byte 0x04 gives 1 and 0x03 gives 0.
            in.additional().bypass.param8.writeAnyway(effect, in.data[0] >> ADD::bypassBits[effect] & 1);
        };
        {
            // No more than one message leaves for all of them.
            const GroupIdScope scope(in.assistant.getGroupIdTool(), GroupId_Silent);
            // Stops short of the master EQ, which is written after the scope has ended. That last
            // write is the one that may send, and by then the other switches have their new
            // values. An effect added behind the master EQ would not be written here at all.
            for (std::uint16_t effect = 0; effect < ADD::BypassParam8::MasterEq; ++effect) write(effect);
        }
        write(ADD::BypassParam8::MasterEq);
        return JOB::Result_Success;
    }
    static std::uint32_t receivedRequest(In in) {
        // One element is enough for an answer, since its message carries the switches of all
        // effects.
        in.additional().bypass.param8.resend(ADD::BypassParam8::ReverbEffect);
        return JOB::Result_Success;
    }
};

// Both assignable switches of a part, which also reach the tone generator as the controllers that they are.
struct ReceiveGeneralOperateAsgnFuncSw : MIDIBase {
    static std::uint32_t receivedParameterChange(In in) {
        const auto part = in.data[1];
        // A part that the mode does not have is ignored and reported as success, unlike in the
        // mute receiver.
        if (part >= partSum(in)) return JOB::Result_Success;
        // Keeps the model and the tone generator in step. The bytes 0x02 and 3 mean switch 1 off
        // and switch 2 on for part 3, so 0xB3 0x0D 0x00 goes out first and then 0xB3 0x0E 0x7F.
        const auto set = [&](std::uint16_t index, std::uint8_t controller, std::uint8_t on) {
            additionalPart(in, part).writeAnyway(index, on);
            in.assistant.sendToTg(Assistant::tgiMidiCommandOfPhyController(), 0xB0 | part, controller,
                                  on ? 0x7F : 0x00);
        };
        {
            // The first switch is written silently, so that the message for the second finds both
            // of them set.
            const GroupIdScope scope(in.assistant.getGroupIdTool(), GroupId_Silent);
            set(ADD::PartParam8::AssignableSwitch1, 0x0D, in.data[0] & 1);
        }
        set(ADD::PartParam8::AssignableSwitch2, 0x0E, in.data[0] >> 1 & 1);
        return JOB::Result_Success;
    }
    static std::uint32_t receivedRequest(In in) {
        // Resending one switch answers for both of the part, as they share a message.
        for (std::uint16_t part = 0; part < partSum(in); ++part)
            additionalPart(in, part).resend(ADD::PartParam8::AssignableSwitch1);
        return partSum(in) > 0 ? JOB::Result_Success : JOB::Result_CurrentStateError;
    }

private:
    // Demo mode counts as having no parts. A change is then ignored, and a request ends in a state
    // error.
    static std::uint16_t partSum(In in) {
        return in.assistant.isStateDemo() ? 0 : in.assistant.getGeneralStateTool().partSum();
    }
};

struct ReceiveFavoriteOperateTempoIntExt : MIDIBase {
    // The tempo source can only be asked for. A change reported for it does nothing.
    static std::uint32_t receivedRequest(In in) {
        in.additional().tempo.param8.resend(ADD::TempoParam8::ExternalFlag);
        return JOB::Result_Success;
    }
};

// The bank is an index into two tables that run in parallel and is not checked here, so the caller
// must pass a valid one. A program beyond the size of its bank or a flag above 3 is dropped
// without a result.
void setVoiceFavoriteFlag(Assistant& assistant, std::size_t bank, std::uint8_t program, std::uint8_t flag) {
    constexpr std::uint8_t MaximumFlag = 3;
    if (program >= voiceProgramNumberSum[bank] || flag > MaximumFlag) return;
    const auto [msb, lsb] = voiceBankSelTable[bank];
    assistant.getWork()->setContentFavoriteFlag(ContSrv::ContType_Voice,
                                                JobTools::getVoiceContentNumber(msb, lsb, program),
                                                static_cast<ContSrv::_ContFavoriteFlag>(flag), true);
}

// The bank is in the middle byte, the program in the low one.
struct ReceiveFvrtOperate : MIDIBase {
    static std::uint32_t receivedParameterChange(In in) {
        // The position of the byte in favoriteBanks becomes the index of the bank. That table must
        // therefore keep the order of the voice bank tables.
        const auto* bank = std::ranges::find(favoriteBanks, in.address.mid);
        if (bank == std::end(favoriteBanks)) return JOB::Result_DoNothing;
        setVoiceFavoriteFlag(in.assistant, bank - favoriteBanks, in.address.low, in.data[0]);
        return JOB::Result_Success;
    }
};

struct ReceiveRemoteTemplateNumber : MIDIBase {
    static std::uint32_t receivedParameterChange(In in) {
        in.additional().remote.param8.writeAnyway(ADD::RemoteParam8::ControlTemplateNumber, in.data[0]);
        return JOB::Result_Success;
    }
    static std::uint32_t receivedRequest(In in) {
        in.additional().remote.param8.resend(ADD::RemoteParam8::ControlTemplateNumber);
        return JOB::Result_Success;
    }
};

struct ReceiveRemoteTemplateStore : MIDIBase {
    static std::uint32_t receivedParameterChange(In in) {
        in.assistant.ask(StoreRemote{.number = in.data[0]});
        return JOB::Result_Success;
    }
    // There is nothing to send back for a store, but the request counts as handled.
    static std::uint32_t receivedRequest(In) { return JOB::Result_Success; }
};

} // namespace

// The high bytes of the addresses must ascend, which the assertion checks at compile time; equal
// ones may follow each other. A new row has to go in at its place. The counts give the range of a
// row: three low bytes for the voice bank give the indices 0 to 2, and 41 middle bytes with 128
// low ones give 5248 addresses for the favorites.
std::span<const PanelOperation> panelOperations() {
    using namespace Messages;
    // clang-format off
    static constexpr PanelOperation operations[] = {
    //   address             mids lows data  receiver
        {RemoteTemplate,       1,   1,  1,  receiver<ReceiveRemoteTemplateNumber>, false},
        {RemoteTemplateStored, 1,   1,  1,  receiver<ReceiveRemoteTemplateStore>, false},
        {MasterProgram,        1,   1,  1,  receiver<ReceiveMasterProgram>},
        {Messages::Mode,       1,   1,  1,  receiver<ReceiveModeChange>},
        {CompareState,         1,   1,  0,  receiver<ReceiveCompareState>},
        {VoicePart,            1,   1,  1,  receiver<ReceivePartSetControl>},
        {PartMute,             1,   1,  2,  receiver<ReceiveMultiOperateMute>},
        {PartSolo,             1,   1,  2,  receiver<ReceiveMultiOperateSolo>},
        {MultiSetup,           1,   1,  0,  receiver<ReceiveMultiOperateSetup>},
        {SelectedPart,         1,   1,  1,  receiver<ReceiveMultiOperateSelectedPart>},
        {MultiNumber,          1,   1,  1,  receiver<ReceiveMultiOperateMultiChange>},
        {VoiceBankMsb,         1,   3,  1,  receiver<ReceiveVoiceOperateVoiceChange>},
        {VoiceStored,          1,   1,  3,  receiver<ReceiveGeneralOperateStoreInformationMessage>},
        {MixingVoiceCopied,    1,   1,  0,  receiver<ReceiveGeneralOperateCopyMixVoice>},
        {MultiChanged,         1,   1,  0,  receiver<ReceiveGeneralOperateChangeMix>},
        {SystemStored,         1,   1,  0,  receiver<ReceiveGeneralOperateStoreSystem>},
        {MultiStored,          1,   1,  1,  receiver<ReceiveGeneralOperateStoreMultiNumber>},
        {QuickSetup,           1,   1,  1,  receiver<ReceiveGeneralOperateQuickSetupNumber>},
        {EffectBypass,         1,   1,  1,  receiver<ReceiveGeneralOperateFxBypassSw>},
        {AssignableSwitches,   1,   1,  2,  receiver<ReceiveGeneralOperateAsgnFuncSw>},
        {TempoSource,          1,   1,  0,  receiver<ReceiveFavoriteOperateTempoIntExt>},
        {{0x71, 0x00, 0x00},   41, 128,  1,  receiver<ReceiveFvrtOperate>},
    };
    // clang-format on
    static_assert(
        std::ranges::is_sorted(operations, {}, [](const PanelOperation& each) { return each.address.high; }));
    // The table is static, so the span stays valid after the return.
    return operations;
}

} // namespace CMA
