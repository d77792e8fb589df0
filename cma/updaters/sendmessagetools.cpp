/*
 * Builds messages for the instrument and commands for the tone generator, and hands both to the
 * bridge. Parameter changes are assembled in the one m_message and are dropped while the device
 * number is disabled. Commands consist of a code with a small record, a filled buffer or plain
 * MIDI bytes; buffers go out only during a transfer. A change of mode can be held back, and it
 * then takes the place of the next notice that a program of that mode has changed.
 */
#include "cma/updaters/sendmessagetools.h"

#include "cma/models/actionstatemanagementtool.h"
#include "cma/models/deviceidmanagementtool.h"
#include "cma/tables/bankselect.h"
#include "cma/tables/invented/levels.h"
#include "cma/tables/messages.h"
#include "cma/updaters/sendmessagebridge.h"

#include <algorithm>
#include <array>

namespace CMA {

namespace {

using Bytes = TGInterfaceBuffer::Bytes;

constexpr std::uint16_t Notice_MixingVoiceFull = 46;

// The tone generator's level for each volume.
constexpr auto levels = [] {
    // The table is filled in three pieces: 8 entries here, 247 from entry 8 on, and the last one
    // by hand, which makes 256. The assertion on 247 keeps the copy from running into the last
    // entry or leaving a gap before it.
    std::array<std::uint8_t, 256> table{0x00, 0x06, 0x0E, 0x21, 0x2F, 0x39, 0x41, 0x48};
    static_assert(std::size(invented::levelsFrom8To254) == 247);
    std::ranges::copy(invented::levelsFrom8To254, table.begin() + 8);
    table.back() = 0xEF;
    return table;
}();
// A higher volume must not give a lower level. This also catches entries that were left at 0 in
// the middle.
static_assert(std::ranges::is_sorted(levels));

constexpr std::uint8_t high(std::uint16_t value) {
    return static_cast<std::uint8_t>(value >> 8);
}
constexpr std::uint8_t low(std::uint16_t value) {
    return static_cast<std::uint8_t>(value);
}

} // namespace

SendMessageTools::SendMessageTools(SendMessageBridge* bridge, ActionStateManagementTool* actionState,
                                   ReceivedMidiCtrlManagementTool* receivedControl,
                                   DeviceIdManagementTool* deviceId)
    : m_bridge(bridge), m_actionState(actionState), m_receivedControl(receivedControl), m_deviceId(deviceId) {
}

void SendMessageTools::sendMIDIChannelMessage(SysExMessageBuffer& message, std::uint16_t word) {
    message.finish(MessageKind_Channel);
    m_bridge->sendMIDIChannelMessage(message, word);
}

// The message is closed here with its kind, so callers hand it over unfinished.
void SendMessageTools::sendMIDICommonMessage(SysExMessageBuffer& message, std::uint16_t word) {
    message.finish(MessageKind_SystemExclusive);
    m_bridge->sendMIDICommonMessage(message, word);
}

void SendMessageTools::sendMIDICommonMessage(SysExMessageBuffer& message) {
    sendMIDICommonMessage(message, 0);
}

bool SendMessageTools::isOn() const {
    return m_deviceId->isEnableDeviceNumber();
}

// Fills m_message but doesn't finish it; the callers pass it to sendMIDICommonMessage(), which
// does. As there is only one such buffer, a message has to be sent before the next is begun.
void SendMessageTools::begin(std::uint8_t high, std::uint8_t mid, std::uint8_t low,
                             std::initializer_list<std::uint8_t> data) {
    m_message.setHeader(statusByte(MessageKind::ParameterChange, m_deviceId->getDeviceNumber()), high, mid,
                        low);
    for (const auto byte : data) m_message.setData(byte);
}

void SendMessageTools::send(SysExAddress address, std::initializer_list<std::uint8_t> data,
                            std::uint16_t word) {
    if (!isOn()) return;
    begin(address.high, address.mid, address.low, data);
    sendMIDICommonMessage(m_message, word);
}

void SendMessageTools::sendParameterChange(std::uint8_t high, std::uint8_t mid, std::uint8_t low,
                                           std::int8_t d1, std::int8_t d2, std::int8_t d3, std::int8_t d4) {
    if (!beginParameterChange(high, mid, low, {d1, d2, d3, d4})) return;
    sendMIDICommonMessage(m_message);
}

// The same message as from sendParameterChange(), but the bridge gets the word 1 with it instead
// of 0.
void SendMessageTools::sendParameterChangeEx(std::uint8_t high, std::uint8_t mid, std::uint8_t low,
                                             std::int8_t d1, std::int8_t d2, std::int8_t d3, std::int8_t d4) {
    if (!beginParameterChange(high, mid, low, {d1, d2, d3, d4})) return;
    sendMIDICommonMessage(m_message, 1);
}

bool SendMessageTools::beginParameterChange(std::uint8_t high, std::uint8_t mid, std::uint8_t low,
                                            std::initializer_list<std::int8_t> data) {
    if (!isOn()) return false;
    begin(high, mid, low, {});
    for (const auto byte : data) {
        // Data bytes run from 0 to 127, which leaves negative arguments free to mark the end: 5,
        // 3, -1, -1 sends two bytes. Whatever follows the first negative one is ignored.
        if (byte < 0) break;
        m_message.setData(static_cast<std::uint8_t>(byte));
    }
    return true;
}

void SendMessageTools::sendPartSetControl(std::uint8_t part) {
    send(Messages::VoicePart, {part});
}

void SendMessageTools::sendModeChange(ModeNumber mode, bool defer) {
    // A mode is remembered only if it could be sent now. Otherwise an older pending mode is
    // cleared too, so an immediate change never leaves a stale one behind.
    m_pendingMode = defer && isOn() ? std::optional(mode) : std::nullopt;
    if (!defer) send(Messages::Mode, {static_cast<std::uint8_t>(mode)});
}

bool SendMessageTools::sendPendingMode(ModeNumber mode) {
    // An empty optional equals no mode, so this also returns when nothing is pending. A different
    // pending mode stays for its own notice.
    if (m_pendingMode != mode) return false;
    // Sending without deferral clears the pending mode, and the next call returns false.
    sendModeChange(mode, false);
    return true;
}

void SendMessageTools::sendCompareState(std::uint8_t state) {
    send(Messages::CompareState, {state});
}
void SendMessageTools::sendUtilityOperation(std::uint8_t value) {
    send(Messages::QuickSetup, {value});
}
void SendMessageTools::sendModeStatus(ModeNumber mode) {
    send(Messages::ModeNotice, {static_cast<std::uint8_t>(mode)});
}

void SendMessageTools::sendSysExGeneralOperateStoreInformationMessage(std::uint8_t a, std::uint8_t b,
                                                                      std::uint8_t c) {
    send(Messages::VoiceStored, {a, b, c});
}
void SendMessageTools::sendSysExGeneralOperateCopyMixVoice(std::uint8_t number) {
    send(Messages::MixingVoiceCopied, {number});
}
void SendMessageTools::sendSysExGeneralOperateStoreSystem() {
    send(Messages::SystemStored, {});
}
void SendMessageTools::sendSysExGeneralOperateStoreMultiCurrent() {
    send(Messages::CurrentMultiStored, {});
}
void SendMessageTools::sendSysExGeneralOperateStoreMultiNumber(std::uint8_t number) {
    send(Messages::MultiStored, {number});
}

void SendMessageTools::sendSysExGeneralOperateChangeVoice() {
    // After a deferred change to voice mode, the first call sends the mode and later ones send
    // VoiceChanged. Performance, demo and master have no such second message: without a pending
    // mode they send nothing.
    if (!sendPendingMode(ModeNumber::Voice)) send(Messages::VoiceChanged, {});
}
void SendMessageTools::sendSysExGeneralOperateChangePerf() {
    sendPendingMode(ModeNumber::Performance);
}
void SendMessageTools::sendSysExGeneralOperateChangeMulti() {
    if (!sendPendingMode(ModeNumber::Multi)) send(Messages::MultiChanged, {});
}
void SendMessageTools::sendSysExGeneralOperateChangeDemo() {
    sendPendingMode(ModeNumber::Demo);
}
void SendMessageTools::sendSysExGeneralOperateChangeMaster() {
    sendPendingMode(ModeNumber::Master);
}

void SendMessageTools::sendFavoriteVoice(std::uint8_t msb, std::uint8_t lsb, std::uint8_t program,
                                         std::uint8_t flag) {
    const auto* banks = voiceBankSelTable;
    // The tables run in parallel: the position of a bank in voiceBankSelTable also finds its
    // number in favoriteBanks and its count of programs. Only as many entries are searched as
    // favoriteBanks has.
    const auto index = std::find(banks, banks + std::size(favoriteBanks), BankSelect{msb, lsb}) - banks;
    // A bank that isn't found gives the size itself. It is tested first, so that it never serves
    // as an index.
    if (index == std::size(favoriteBanks) || program >= voiceProgramNumberSum[index]) return;
    send({0x71, favoriteBanks[index], program}, {flag});
}

void SendMessageTools::sendIdentityReply(std::uint8_t clavierType, std::uint8_t version) {
    if (!isOn()) return;
    // Any other clavier type keeps zeros around the version.
    Bytes member{0x00, 0x00, version, 0x00};
    if (clavierType == 0) member = {0x3D, 0x06, version, 0x00}; // 76 keys
    if (clavierType == 1) member = {0x3C, 0x06, version, 0x00}; // 88 keys
    const std::uint8_t reply[] = {0xF0, 0x7E,      0x7F,      0x06,      0x02,      0x7D, 0x00,
                                  0x41, member[0], member[1], member[2], member[3], 0x00, 0x7F};
    // The reply brings its own header, so it doesn't pass through begin() and carries no device
    // number from m_deviceId.
    m_message.setMessage(reply);
    m_message.finish(MessageKind_SystemExclusive);
    m_bridge->sendMIDICommonMessage(m_message);
}

void SendMessageTools::sendBdaMessage(bool on) {
    m_bridge->sendBdaMessage(on ? 1 : 2);
}
void SendMessageTools::sendBdaMessage() {
    m_bridge->sendBdaMessage(Notice_MixingVoiceFull);
}

void SendMessageTools::sendCommand(std::uint32_t code, const Bytes& record, const Bytes& value) {
    // The buffer holds just this one record while the bridge reads it. Resetting it afterwards
    // keeps the next command from being added behind an old one.
    m_generalCommands.addParameterInterface(record, value);
    m_bridge->sendTgCommand(code, m_generalCommands.getPointer());
    m_generalCommands.resetUsed();
}

// The condition for storeTgBulkVoice(), storeTgBulkWaveform() and sendBuffer(), which send nothing
// outside a transfer.
bool SendMessageTools::isTransferring() const {
    return m_actionState->isStatus(ActionStatus_VoiceTransfer | ActionStatus_WaveformTransfer);
}

void SendMessageTools::sendTgiTempo(std::uint16_t tempo) {
    // The high byte goes first: a tempo of 300 is 0x012C and travels as 0x01, 0x2C.
    sendCommand(0xF4200001, {high(tempo), low(tempo)}, {});
}
void SendMessageTools::sendTgiRealTime() {
    sendCommand(0xF4200100, {}, {});
}
void SendMessageTools::sendTgiSystemSwitch(std::uint8_t index, std::uint8_t value) {
    // The index becomes the low byte of the code, and the value sits in the last of four bytes:
    // index 5 gives the code 0xF0000305.
    sendCommand(0xF0000300 | index, {}, {0, 0, 0, value});
}
void SendMessageTools::sendTgiSystemTable(std::uint8_t index, std::uint8_t step) {
    // The level is looked up here, so callers pass the plain volume: 1 sends 0x06 and 255 sends
    // 0xEF. A byte can't reach beyond the 256 entries.
    sendCommand(0xF0000300 | index, {}, {0, 0, 0, levels[step]});
}
void SendMessageTools::sendTgiPartCommand(std::uint8_t part) {
    sendCommand(0xF4000001, {part}, {});
}
void SendMessageTools::sendTgiBypassCommand(std::uint8_t value) {
    sendCommand(0xF4000101, {value}, {});
}

bool SendMessageTools::storeTgBulkVoice(std::uint16_t number, std::uint8_t bank) {
    // False tells the caller that no command was sent.
    if (!isTransferring()) return false;
    sendCommand(0x01000000, {0, low(number)}, {});
    return true;
}
void SendMessageTools::storeTgBulkWaveform(std::uint16_t a, std::uint16_t b) {
    if (isTransferring()) sendCommand(0x02000000, {0x7F, low(a), low(b), 0}, {});
}
void SendMessageTools::storeTgPresetWaveform(std::uint16_t a, std::uint16_t b, std::uint16_t c) {
    // The last byte of the record tells a preset waveform, with 1, from a user's, with 0. Unlike
    // the bulk variant, these two don't wait for a transfer.
    sendCommand(0xF4013F06, {0x7F, low(a), low(b), 1}, {high(c), low(c)});
}
void SendMessageTools::storeTgUserWaveform(std::uint16_t a, std::uint16_t b) {
    sendCommand(0xF4013F06, {0x7F, low(a), low(b), 0}, {});
}

void SendMessageTools::sendBulkTrigger(std::uint16_t part, std::uint8_t kind) {
    // Three commands with the same code, whose order carries the meaning: for part 2 and kind 5,
    // the code 0xF0000202 goes out with 5, then 0, then 2.
    for (const std::uint8_t value : {kind, std::uint8_t{0}, low(part)})
        sendCommand(0xF0000200 | part, {}, {0, 0, 0, value});
}

void SendMessageTools::sendTgBulkUserWaveform(std::uint16_t a, std::uint16_t b, const std::uint8_t* data) {
    // With a = 1 and b = 5 the code is 0xF1880185. The cast is needed because the bridge takes a
    // writable pointer, which it uses for answers; an implementation must not write to the data of
    // this command.
    m_bridge->sendTgCommand(0xF1880080 | a << 8 | (b & 0x7F), const_cast<std::uint8_t*>(data));
}

void SendMessageTools::requestTgiParameter(std::uint8_t a, std::uint8_t b, std::uint8_t c,
                                           std::uint16_t& first, std::uint16_t& second) {
    // The question and its answer share these bytes. A bridge that writes no answer leaves the
    // question in them, and the results are then made of a, b, c and 1.
    Bytes answer{a, b, c, 1};
    m_bridge->sendTgCommand(0xF4308004, answer.data());
    // Each result has its high byte first: 0x01, 0x2C gives 300.
    first = static_cast<std::uint16_t>(answer[0] << 8 | answer[1]);
    second = static_cast<std::uint16_t>(answer[2] << 8 | answer[3]);
}

// The message is taken by value, so the bridge gets a writable copy and can't change the caller's
// bytes.
void SendMessageTools::sendMidiToTg(std::uint32_t code, std::array<std::uint8_t, 3> message) {
    m_bridge->sendTgCommand(code, message.data());
}

void SendMessageTools::sendTgiSustainOff(std::uint8_t channel) {
    // Controller 0x40 is the sustain pedal, and 0 releases it. Masking the channel keeps a number
    // above 15 from spilling into the kind of message: 17 becomes 1.
    sendMidiToTg(0x01000000, {static_cast<std::uint8_t>(0xB0 | (channel & 0x0F)), 0x40, 0x00});
}

// Fine and coarse tuning to their centre.
void SendMessageTools::sendTgiTuningReset(std::uint8_t channel) {
    const auto status = static_cast<std::uint8_t>(0xB0 | (channel & 0x0F));
    // Controllers 0x64 and 0x65 select the registered parameter, and 0x06 and 0x26 then set it, so
    // the selection has to come first. The value 0x40, 0x00 is 64 * 128 = 8192, the middle of the
    // 14-bit range.
    for (const std::uint8_t number : {0x01, 0x02}) {
        sendMidiToTg(0x01000003, {status, 0x64, number});
        sendMidiToTg(0x01000003, {status, 0x65, 0x00});
        sendMidiToTg(0x01000003, {status, 0x06, 0x40});
        sendMidiToTg(0x01000003, {status, 0x26, 0x00});
    }
}

void SendMessageTools::sendTgiTuningResetAll() {
    // Eight messages for each of the 16 channels, 128 in all.
    for (std::uint8_t channel = 0; channel < 16; ++channel) sendTgiTuningReset(channel);
}

void SendMessageTools::sendBuffer(TGInterfaceBuffer& buffer, std::uint32_t code, std::uint16_t word) {
    const auto records = buffer.getBulkSize();
    // Outside a transfer the buffer isn't reset, so its records stay for a later call.
    if (records == 0 || !isTransferring()) return;
    // The count of records is added from bit 16 on: with 0xF0000800, 3 records and the word 2, the
    // code is 0xF0030802.
    m_bridge->sendTgCommand((code + (records << 16)) | word, buffer.getPointer());
    buffer.resetUsed();
}
void SendMessageTools::sendTgiWaveformBuffer(std::uint16_t word) {
    sendBuffer(m_waveformCommands, 0xF0000800, word);
}
// Voice, effect and insertion commands collect in the same m_voiceCommands, and only the code
// tells them apart. The records of one kind must be sent before those of another are added, or
// they go out under the wrong code.
void SendMessageTools::sendTgiVoiceBuffer(std::uint16_t word) {
    sendBuffer(m_voiceCommands, 0xF0000700, word);
}
void SendMessageTools::sendTgiEffectBuffer(std::uint16_t word) {
    sendBuffer(m_voiceCommands, 0xF0000500, word);
}
void SendMessageTools::sendTgiInsertionBuffer(std::uint16_t word) {
    sendBuffer(m_voiceCommands, 0xF0000600, word);
}

// The caller chooses the code, while the status byte is made here: 0x90 for a note on, 0x80 for
// the note off below, each with the channel in its low four bits.
void SendMessageTools::sendTgiNoteOn(std::uint32_t code, std::uint8_t channel, std::uint8_t key,
                                     std::uint8_t velocity) {
    sendMidiToTg(code, {static_cast<std::uint8_t>(0x90 | (channel & 0x0F)), key, velocity});
}
void SendMessageTools::sendTgiNoteOff(std::uint32_t code, std::uint8_t channel, std::uint8_t key,
                                      std::uint8_t velocity) {
    sendMidiToTg(code, {static_cast<std::uint8_t>(0x80 | (channel & 0x0F)), key, velocity});
}

} // namespace CMA
