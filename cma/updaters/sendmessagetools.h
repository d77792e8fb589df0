/*
 * Offers one object through which callers send system exclusive messages to the instrument and
 * commands to its tone generator. Messages are built in a SysExMessageBuffer, either the object's
 * own or one that the caller passes in. Commands are built in TGInterfaceBuffer members, which
 * callers can also obtain and fill themselves. The private helpers take on steps that several
 * senders share, such as beginning a message or sending out a buffer. The buffers and the pending
 * mode outlast a call, so one call can find what an earlier one left there.
 */
#pragma once

#include "cma/export.h"
#include "cma/models/generalstatemanagementtool.h"
#include "cma/tables/sysexaddress.h"
#include "cma/updaters/sysexmessagebuffer.h"
#include "cma/updaters/tginterfacebuffer.h"

#include <array>
#include <cstdint>
#include <initializer_list>
#include <optional>

namespace CMA {

// Declarations are enough for these four because the class holds them by pointer. The buffers are
// members by value and need their full headers.
class ActionStateManagementTool;
class DeviceIdManagementTool;
class ReceivedMidiCtrlManagementTool;
class SendMessageBridge;

// Builds the messages by which the editor operates the instrument, and the commands to its tone generator.
// No message is sent while the device number is off. A mode change may be deferred: then the next "change"
// message to that mode carries it.
class SONORAK_TARNCMA_EXPORT SendMessageTools {
public:
    // The four pointers are kept as they are and the defaulted destructor deletes none of them, so
    // the caller keeps ownership and the objects have to outlive this one.
    SendMessageTools(SendMessageBridge* bridge, ActionStateManagementTool* actionState,
                     ReceivedMidiCtrlManagementTool* receivedControl, DeviceIdManagementTool* deviceId);
    // A copy would have command buffers of its own, while pointers from the getters would still
    // lead to those of the original. With the copy operations deleted there is no implicit move
    // either.
    SendMessageTools(const SendMessageTools&) = delete;
    SendMessageTools& operator=(const SendMessageTools&) = delete;
    virtual ~SendMessageTools() = default;

    // Complete a message whose data is in the buffer, and hand it over.
    virtual void sendMIDIChannelMessage(SysExMessageBuffer& message, std::uint16_t word);
    virtual void sendMIDICommonMessage(SysExMessageBuffer& message, std::uint16_t word);
    // A subclass that overrides just one of these two overloads hides the other from calls made
    // through its own type.
    virtual void sendMIDICommonMessage(SysExMessageBuffer& message);

    // A parameter change with these data bytes.
    void send(SysExAddress address, std::initializer_list<std::uint8_t> data, std::uint16_t word = 0);
    // The first negative data byte ends the data.
    void sendParameterChange(std::uint8_t high, std::uint8_t mid, std::uint8_t low, std::int8_t d1,
                             std::int8_t d2 = -1, std::int8_t d3 = -1, std::int8_t d4 = -1);
    void sendParameterChangeEx(std::uint8_t high, std::uint8_t mid, std::uint8_t low, std::int8_t d1,
                               std::int8_t d2 = -1, std::int8_t d3 = -1, std::int8_t d4 = -1);
    // Signed data bytes cover 0 to 127, the range of a 7-bit data byte, which leaves the negative
    // values free as an end mark for the two methods above. With d1 = 5 and d2 = 7 the defaults
    // keep d3 and d4 at -1, so two data bytes count.
    void sendPartSetControl(std::uint8_t part);
    void sendModeChange(ModeNumber mode, bool defer);
    void sendCompareState(std::uint8_t state);
    void sendUtilityOperation(std::uint8_t value);
    void sendModeStatus(ModeNumber mode);
    void sendSysExGeneralOperateStoreInformationMessage(std::uint8_t a, std::uint8_t b, std::uint8_t c);
    void sendSysExGeneralOperateCopyMixVoice(std::uint8_t number);
    void sendSysExGeneralOperateStoreSystem();
    void sendSysExGeneralOperateStoreMultiCurrent();
    void sendSysExGeneralOperateStoreMultiNumber(std::uint8_t number);
    void sendSysExGeneralOperateChangeVoice();
    void sendSysExGeneralOperateChangePerf();
    void sendSysExGeneralOperateChangeMulti();
    void sendSysExGeneralOperateChangeDemo();
    void sendSysExGeneralOperateChangeMaster();
    void sendFavoriteVoice(std::uint8_t msb, std::uint8_t lsb, std::uint8_t program, std::uint8_t flag);
    void sendIdentityReply(std::uint8_t clavierType, std::uint8_t version);

    // Notices to the bulk dump side.
    void sendBdaMessage(bool on);
    void sendBdaMessage(); // the mixing voices are full

    // One MIDI message to the tone generator.
    void sendMidiToTg(std::uint32_t code, std::array<std::uint8_t, 3> message);
    void sendTgiTempo(std::uint16_t tempo);
    void sendTgiRealTime();
    void sendTgiSystemSwitch(std::uint8_t index, std::uint8_t value);
    void sendTgiSystemTable(std::uint8_t index, std::uint8_t step);
    void sendTgiPartCommand(std::uint8_t part);
    void sendTgiBypassCommand(std::uint8_t value);
    bool storeTgBulkVoice(std::uint16_t number, std::uint8_t bank);
    void storeTgBulkWaveform(std::uint16_t a, std::uint16_t b);
    void storeTgPresetWaveform(std::uint16_t a, std::uint16_t b, std::uint16_t c);
    void storeTgUserWaveform(std::uint16_t a, std::uint16_t b);
    // The two triggers differ in the kind byte alone, so the caller has to know the type of the
    // part's voice and pick the matching method.
    void sendBulkTriggerToNormalVoice(std::uint16_t part) { sendBulkTrigger(part, 0x3F); }
    void sendBulkTriggerToDrumVoice(std::uint16_t part) { sendBulkTrigger(part, 0x7F); }
    void sendTgBulkUserWaveform(std::uint16_t a, std::uint16_t b, const std::uint8_t* data);
    // The answer comes back through the two references. There is no return value that could tell
    // the caller whether it arrived.
    void requestTgiParameter(std::uint8_t a, std::uint8_t b, std::uint8_t c, std::uint16_t& first,
                             std::uint16_t& second);
    void sendTgiSustainOff(std::uint8_t channel);
    void sendTgiTuningReset(std::uint8_t channel);
    void sendTgiTuningResetAll();
    void sendTgiWaveformBuffer(std::uint16_t word);
    void sendTgiVoiceBuffer(std::uint16_t word);
    void sendTgiEffectBuffer(std::uint16_t word);
    void sendTgiInsertionBuffer(std::uint16_t word);
    void sendTgiNoteOn(std::uint32_t code, std::uint8_t channel, std::uint8_t key, std::uint8_t velocity);
    void sendTgiNoteOff(std::uint32_t code, std::uint8_t channel, std::uint8_t key, std::uint8_t velocity);

    // These pointers lead to members, so they are valid as long as this object lives. Whoever
    // writes through them works in the same buffers as this class.
    TGInterfaceBuffer* getTgiBuffer() { return &m_generalCommands; }
    TGInterfaceBuffer* getVoiceTgiBuffer() { return &m_voiceCommands; }
    TGInterfaceBuffer* getWaveformTgiBuffer() { return &m_waveformCommands; }
    std::optional<ModeNumber> getPendingMode() const { return m_pendingMode; }

private:
    bool isOn() const;
    void begin(std::uint8_t high, std::uint8_t mid, std::uint8_t low,
               std::initializer_list<std::uint8_t> data);
    // Takes signed bytes, so that a negative one can end the data. The list of begin() is unsigned
    // and has no such mark: its length alone counts.
    bool beginParameterChange(std::uint8_t high, std::uint8_t mid, std::uint8_t low,
                              std::initializer_list<std::int8_t> data);
    bool sendPendingMode(ModeNumber mode);
    void sendCommand(std::uint32_t code, const TGInterfaceBuffer::Bytes& record,
                     const TGInterfaceBuffer::Bytes& value);
    void sendBulkTrigger(std::uint16_t part, std::uint8_t kind);
    void sendBuffer(TGInterfaceBuffer& buffer, std::uint32_t code, std::uint16_t word);
    bool isTransferring() const;

    SendMessageBridge* m_bridge;
    ActionStateManagementTool* m_actionState;
    ReceivedMidiCtrlManagementTool* m_receivedControl;
    DeviceIdManagementTool* m_deviceId;
    TGInterfaceBuffer m_generalCommands{12};
    TGInterfaceBuffer m_voiceCommands{2052};
    TGInterfaceBuffer m_waveformCommands{12};
    // With a null template it starts out with the default header. It asks for 40 bytes: 8 for the
    // record in front and 32 for the message itself.
    SysExMessageBuffer m_message{nullptr, 32};
    // Empty means that no mode change is waiting, so no ModeNumber has to be set aside to say so.
    std::optional<ModeNumber> m_pendingMode;
};

} // namespace CMA
