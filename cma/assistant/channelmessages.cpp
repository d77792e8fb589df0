#include "cma/assistant/assistant.h"
#include "cma/assistant/bankselectmanagementtool.h"
#include "cma/assistant/sendmessagebridge.h"
#include "cma/assistant/sendmessagetools.h"
#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"

#include <algorithm>
#include <array>

namespace CMA {

using ModelSrv::ModelRes_DoNothing;
using ModelSrv::ModelRes_Success;

std::uint32_t Assistant::receiveNoteOn(std::uint8_t channel, std::uint8_t key, std::uint8_t velocity,
                                       std::uint16_t groupWord) {
    return receiveNote(0x90, channel, key, velocity, groupWord);
}

std::uint32_t Assistant::receiveNoteOff(std::uint8_t channel, std::uint8_t key, std::uint8_t velocity,
                                        std::uint16_t groupWord) {
    return receiveNote(0x80, channel, key, velocity, groupWord);
}

// The tone generator plays the notes of the sixteen channels itself. It gets those of the second sixteen from
// here, between two messages that tell it so.
std::uint32_t Assistant::receiveNote(std::uint8_t status, std::uint8_t channel, std::uint8_t key,
                                     std::uint8_t velocity, std::uint16_t groupWord) {
    if (channel < ChannelSum) return ModelRes_DoNothing;
    const auto code = tgiMidiCommand(groupWord);
    sendToTg(code, 0xF5, 0x02, 0x00);
    sendToTg(code, status | (channel & 0x0F), key, velocity);
    sendToTg(code, 0xF5, 0x01, 0x00);
    return ModelRes_Success;
}

void Assistant::sendToTg(std::uint32_t code, int status, std::uint8_t first, std::uint8_t second) {
    std::array<std::uint8_t, 3> message{static_cast<std::uint8_t>(status), first, second};
    m_bridge->sendTgCommand(code, message.data());
}

bool Assistant::isReceivedByPart(std::uint8_t channel, std::uint16_t receiveSwitch) const {
    if (!isStatePerformance() && !isStateMulti() && !isStateDemo()) return true;
    return getMultiModel()->parts.getElement(channel)->param8.value(receiveSwitch) == 1;
}

std::uint32_t Assistant::receivePitchBend(std::uint8_t channel, std::uint8_t, std::uint8_t value,
                                          std::uint16_t) {
    if (channel >= ChannelSum) return ModelRes_DoNothing;
    if (!isReceivedByPart(channel, MultiPartParam8::ReceivePb)) return ModelRes_Success;
    sendToTg(tgiMidiCommandOfPhyController(), 0xB0 | channel, 0, value);
    return ModelRes_DoNothing;
}

std::uint32_t Assistant::receiveAfterTouch(std::uint8_t channel, std::uint8_t) {
    const bool dropped = channel < ChannelSum && !isReceivedByPart(channel, MultiPartParam8::ReceiveAt);
    return dropped ? ModelRes_Success : ModelRes_DoNothing;
}

std::uint32_t Assistant::receiveRealTimeMessage(std::uint8_t status, std::uint16_t groupWord) {
    constexpr std::uint8_t Continue = 0xFB;
    if (status != Continue || groupWord != GroupWord_Sequencer) return ModelRes_DoNothing;
    m_sendTools->sendTgiRealTime();
    return ModelRes_Success;
}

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
    const auto current = [&] {
        return BankSelect{block.value(ProgramSelector::Msb), block.value(ProgramSelector::Lsb)};
    };
    auto bank = current();
    if (received.isReceivedMsb()) bank.msb = received.getMsb();
    if (received.isReceivedLsb()) bank.lsb = received.getLsb();
    if (accepted.indexOf(bank) != ProgramBanks::NoBank) {
        block.write(ProgramSelector::Msb, bank.msb, true);
        block.write(ProgramSelector::Lsb, bank.lsb, true);
    }
    received.reset();

    const GroupIdScope scope(groupId, programGroupId);
    const auto index = known.indexOf(current());
    const std::uint8_t last = known.programSums[index == ProgramBanks::NoBank ? 0 : index] - 1;
    block.write(ProgramSelector::ProgramNumber, std::min(program, last), true);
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
        select(getAdditionalModel()->voice.param8, channel == 0 ? banks : ProgramBanks{}, banks);
    } else if (isStatePerformance() && groupWord != GroupWord_PartVoice) {
        const auto banks = ProgramBanks::ofPerformances();
        select(getAdditionalModel()->performance.param8, banks, banks);
    } else {
        select(getMultiModel()->parts.getElement(channel)->voice, ProgramBanks::ofVoices(isStateMulti()),
               ProgramBanks::ofVoices(true));
    }
    return ModelRes_Success;
}

} // namespace CMA
