/*
 * Decides what becomes of the channel messages that arrive: pass them to the tone generator, drop
 * them, or turn them into a change of the models. Channels 0 to 15 and those from 16 up are
 * treated differently, and the receive switches of the parts can stop a message in the modes that
 * use parts. For a program change, the mode and the group word select both the block to write and
 * the bank select tool that goes with it.
 */
#include "cma/assistant/assistant.h"
#include "cma/models/bankselectmanagementtool.h"
#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"
#include "cma/updaters/sendmessagetools.h"

#include <algorithm>

namespace CMA {

using ModelSrv::ModelRes_DoNothing;
using ModelSrv::ModelRes_Success;

namespace {

// The tone generator plays the notes of sixteen channels itself. It gets those of sixteen more from here,
// between two messages that tell it so.
class SecondChannels {
public:
    SecondChannels(Assistant& assistant, std::uint32_t code) : m_assistant(assistant), m_code(code) {
        select(2);
    }
    // The destructor of a copy would switch back to the first sixteen channels too early.
    SecondChannels(const SecondChannels&) = delete;
    SecondChannels& operator=(const SecondChannels&) = delete;
    ~SecondChannels() { select(1); }

private:
    void select(std::uint8_t sixteen) { m_assistant.sendToTg(m_code, 0xF5, sixteen, 0); }

    Assistant& m_assistant;
    std::uint32_t m_code;
};

} // namespace

// A note on channel 17 becomes three messages: F5 02 00, the note, F5 01 00. All carry the same
// code, made from the group word.
std::uint32_t Assistant::receiveNoteOn(std::uint8_t channel, std::uint8_t key, std::uint8_t velocity,
                                       std::uint16_t groupWord) {
    if (channel < ChannelSum) return ModelRes_DoNothing;
    const auto code = tgiMidiCommand(groupWord);
    // Needs a name. A temporary would end with this statement and switch back before the note is
    // sent.
    const SecondChannels scope(*this, code);
    m_sendTools->sendTgiNoteOn(code, channel, key, velocity);
    return ModelRes_Success;
}

std::uint32_t Assistant::receiveNoteOff(std::uint8_t channel, std::uint8_t key, std::uint8_t velocity,
                                        std::uint16_t groupWord) {
    if (channel < ChannelSum) return ModelRes_DoNothing;
    const auto code = tgiMidiCommand(groupWord);
    const SecondChannels scope(*this, code);
    m_sendTools->sendTgiNoteOff(code, channel, key, velocity);
    return ModelRes_Success;
}

// The status is an int so that callers can pass expressions such as 0xB0 | channel; only its low
// eight bits are sent.
void Assistant::sendToTg(std::uint32_t code, int status, std::uint8_t first, std::uint8_t second) {
    m_sendTools->sendMidiToTg(code, {static_cast<std::uint8_t>(status), first, second});
}

// Takes the channel as the index of the part, so callers test that it is below 16 first.
bool Assistant::isReceivedByPart(std::uint8_t channel, std::uint16_t receiveSwitch) const {
    if (!isStatePerformance() && !isStateMulti() && !isStateDemo()) return true;
    return getMultiModel()->parts.getElement(channel)->param8.value(receiveSwitch) == 1;
}

// With the switch off, Success reports the message as dealt with, though nothing is sent.
// Otherwise channel 3 with value 0x40 sends B3 00 40 under the physical controller's code, and
// DoNothing is returned all the same. The low byte of the bend is not used.
std::uint32_t Assistant::receivePitchBend(std::uint8_t channel, std::uint8_t, std::uint8_t value,
                                          std::uint16_t) {
    if (channel >= ChannelSum) return ModelRes_DoNothing;
    if (!isReceivedByPart(channel, MultiPartParam8::ReceivePb)) return ModelRes_Success;
    sendToTg(tgiMidiCommandOfPhyController(), 0xB0 | channel, 0, value);
    return ModelRes_DoNothing;
}

std::uint32_t Assistant::receiveAfterTouch(std::uint8_t channel, std::uint8_t) {
    // The channel test comes first and keeps channels from 16 up away from the lookup of the part.
    const bool dropped = channel < ChannelSum && !isReceivedByPart(channel, MultiPartParam8::ReceiveAt);
    return dropped ? ModelRes_Success : ModelRes_DoNothing;
}

std::uint32_t Assistant::receiveRealTimeMessage(std::uint8_t status, std::uint16_t groupWord) {
    constexpr std::uint8_t Continue = 0xFB;
    if (status != Continue || groupWord != GroupWord_Sequencer) return ModelRes_DoNothing;
    m_sendTools->sendTgiRealTime();
    return ModelRes_Success;
}

// Must choose by the same conditions as receiveProgramChange, or a received bank would be applied
// to another block than the one it was meant for.
BankSelectManagementTool& Assistant::receivedBankSelect(std::uint8_t channel, std::uint16_t groupWord) {
    if (isStateVoice()) return m_bankSelects.voice;
    if (isStatePerformance() && groupWord != GroupWord_PartVoice) return m_bankSelects.performance;
    return m_bankSelects.parts[channel & 0x0F];
}

BankSelectManagementTool* Assistant::getBankSelectManagementTool(std::uint8_t channel) {
    return isStateVoice() ? &m_parameterBankSelects.voice : &m_parameterBankSelects.parts[channel & 0x0F];
}

namespace {

// Selects the program in the bank that was received for it, if it is one of the accepted banks, or else in
// the one that the block has. `known` are the banks whose sizes count.
void selectProgram(ModelParams<std::uint8_t>& block, BankSelectManagementTool& received,
                   const ProgramBanks& accepted, const ProgramBanks& known, std::uint8_t program,
                   GroupIdManagementTool& groupId, std::uint16_t programGroupId) {
    // Has to come before the bank is read below, since it may change it. It also stands outside
    // the scope, so only the program number is written under programGroupId.
    received.selectBank(block, accepted);
    const GroupIdScope scope(groupId, programGroupId);
    const auto index = known.indexOf({block.value(ProgramSelector::Msb), block.value(ProgramSelector::Lsb)});
    // A bank that is not known counts as having the size of the first one. With 64 programs the
    // last is 63, so program 100 becomes 63. The sums must be at least 1, as 0 would wrap to 255.
    const std::uint8_t last = known.programSums[index == ProgramBanks::NoBank ? 0 : index] - 1;
    block.writeAnyway(ProgramSelector::ProgramNumber, std::min(program, last));
}

} // namespace

std::uint32_t Assistant::receiveProgramChange(std::uint8_t channel, std::uint8_t program,
                                              std::uint16_t groupWord) {
    if (channel >= ChannelSum || !isReceivedByPart(channel, MultiPartParam8::ReceiveProgramChange))
        return ModelRes_Success;
    auto& received = receivedBankSelect(channel, groupWord);
    const auto programGroupId = groupWord == GroupWord_PartVoice ? GroupId_Program : GroupId_Edit;
    const auto select = [&](ModelParams<std::uint8_t>& block, const ProgramBanks& accepted,
                            const ProgramBanks& known) {
        selectProgram(block, received, accepted, known, program, m_groupId, programGroupId);
    };
    if (isStateVoice()) {
        const auto banks = ProgramBanks::ofVoices(false);
        // Every channel below 16 can change the program in voice mode, but only channel 0 can
        // change the bank; the others get an empty list and stay in the present one.
        select(getAdditionalModel()->voice.param8, channel == 0 ? banks : ProgramBanks{}, banks);
    } else if (isStatePerformance() && groupWord != GroupWord_PartVoice) {
        const auto banks = ProgramBanks::ofPerformances();
        select(getAdditionalModel()->performance.param8, banks, banks);
    } else {
        // Which banks are accepted depends on whether this is multi mode, but the sizes come from
        // ofVoices(true) in each case, so the limit does not depend on the mode.
        select(getMultiModel()->parts.getElement(channel)->voice, ProgramBanks::ofVoices(isStateMulti()),
               ProgramBanks::ofVoices(true));
    }
    return ModelRes_Success;
}

} // namespace CMA
