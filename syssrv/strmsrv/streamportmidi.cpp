/*
 * Turns MIDI calls into records and received records back into calls. On the way out, each message
 * passes the send filter, is written behind its group id, and updates m_held, the account of
 * pressed keys and pedals for each group. disconnect() uses that account to let go of everything
 * before the connection ends. On the way in, receiveRecord() strips the group id and
 * receiveMessage() checks length and receive filter before it calls the handler for the status
 * byte.
 */
#include "syssrv/strmsrv/streamportmidi.h"

namespace StrmSrv {

namespace {

// MIDI data bytes go up to 127, so 255 can't be mistaken for a real value.
constexpr std::uint8_t Omitted = 255;
constexpr std::uint8_t BankMsb = 0;
constexpr std::uint8_t DataMsb = 6;
constexpr std::uint8_t BankLsb = 32;
constexpr std::uint8_t DataLsb = 38;
constexpr std::uint8_t Damper = 64;
constexpr std::uint8_t Sostenuto = 66;
// Both parameter selectors have their low half one controller lower, at 98 and 100, which
// writeParameter() relies on.
constexpr std::uint8_t OtherParameterMsb = 99;
constexpr std::uint8_t RegisteredParameterMsb = 101;
// Controllers from 120 up are channel mode messages and have a filter bit of their own.
constexpr std::uint8_t FirstModeMessage = 120;

// With the status byte; of system exclusive and meta events, what tells them apart.
std::uint32_t shortestLength(std::uint8_t status) {
    switch (status) {
    case 0x80:
    case 0x90:
    case 0xA0:
    case 0xB0:
    case 0xE0:
    case 0xF2:
        return 3;
    case 0xC0:
    case 0xD0:
    case 0xF1:
    case 0xF3:
        return 2;
    default:
        return 1;
    }
}

} // namespace

// Must happen here, because m_held is gone by the time the base destructor runs. The null name
// stands for all connected ports.
StreamPortMIDI::~StreamPortMIDI() {
    StreamPortMIDI::disconnect(nullptr, nullptr);
}

// The length in front counts the group id as well: a note on of 3 bytes gives a length of 5, then
// 2 bytes of group, then the message.
void StreamPortMIDI::write(Events& events, const Byte* message, std::uint32_t length, Group group) const {
    events.write<std::uint32_t>(sizeof(Group) + length);
    events.write(groupOf(group));
    append(events, message, length);
}

void StreamPortMIDI::write(Events& events, Bytes message, Group group) const {
    write(events, message.begin(), static_cast<std::uint32_t>(message.size()), group);
}

// The message goes out even when the count is already 0; the count just doesn't drop below that.
bool StreamPortMIDI::noteOff(Events& events, Byte note, Byte velocity, Group group) {
    if (isHeldBack(MIDIFilter_Note)) return false;
    write(events, {0x80, note, velocity}, group);
    // The mask keeps the index within the 128 entries, whatever the caller passes. The resolved
    // group is the key, so that group 0 and the port's own id share one account.
    auto& count = m_held[groupOf(group)].notes[note & 0x7F];
    if (count > 0) --count;
    return true;
}

// Velocity 0 is a release in MIDI, so it lowers the count: two presses at 100 and one message at 0
// leave 1. The count stops at 255, since wrapping round to 0 would make the note look released.
bool StreamPortMIDI::noteOn(Events& events, Byte note, Byte velocity, Group group) {
    if (isHeldBack(MIDIFilter_Note)) return false;
    write(events, {0x90, note, velocity}, group);
    auto& count = m_held[groupOf(group)].notes[note & 0x7F];
    if (velocity > 0 && count < 255) ++count;
    if (velocity == 0 && count > 0) --count;
    return true;
}

bool StreamPortMIDI::polyAfter(Events& events, Byte note, Byte value, Group group) {
    if (isHeldBack(MIDIFilter_Poly)) return false;
    write(events, {0xA0, note, value}, group);
    return true;
}

bool StreamPortMIDI::controlChange(Events& events, Byte controller, Byte value, Group group) {
    if (isHeldBack(controller < FirstModeMessage ? MIDIFilter_Ctrl : MIDIFilter_Mode)) return false;
    write(events, {0xB0, controller, value}, group);
    // The pedals are remembered by their last value; release() treats anything above 0 as held.
    if (controller == Damper) m_held[groupOf(group)].damper = value;
    if (controller == Sostenuto) m_held[groupOf(group)].sostenuto = value;
    return true;
}

// The parameter number has to come before the data, because data entry applies to the parameter
// selected last. With 101 and the bytes {0, 0, 2, 255} this writes controller 101 = 0, 100 = 0 and
// 6 = 2, and leaves out 38.
void StreamPortMIDI::writeParameter(Events& events, Byte msbController, const Byte (&bytes)[4],
                                    Group group) const {
    write(events, {0xB0, msbController, bytes[0]}, group);
    write(events, {0xB0, static_cast<Byte>(msbController - 1), bytes[1]}, group);
    if (bytes[2] != Omitted) write(events, {0xB0, DataMsb, bytes[2]}, group);
    if (bytes[3] != Omitted) write(events, {0xB0, DataLsb, bytes[3]}, group);
}

bool StreamPortMIDI::registeredParameter(Events& events, Byte msb, Byte lsb, Byte dataMsb, Byte dataLsb,
                                         Group group) {
    if (isHeldBack(MIDIFilter_Ctrl)) return false;
    writeParameter(events, RegisteredParameterMsb, {msb, lsb, dataMsb, dataLsb}, group);
    return true;
}

bool StreamPortMIDI::otherParameter(Events& events, Byte msb, Byte lsb, Byte dataMsb, Byte dataLsb,
                                    Group group) {
    if (isHeldBack(MIDIFilter_Ctrl)) return false;
    writeParameter(events, OtherParameterMsb, {msb, lsb, dataMsb, dataLsb}, group);
    return true;
}

// The bank comes first because a receiver applies it at the next program change. The patch filter
// alone decides about all three messages, although the bank travels as control changes. With
// everything left out, nothing is written and the answer is still true.
bool StreamPortMIDI::programChange(Events& events, Byte program, Byte bankMsb, Byte bankLsb, Group group) {
    if (isHeldBack(MIDIFilter_Patch)) return false;
    if (bankMsb != Omitted && bankLsb != Omitted) {
        write(events, {0xB0, BankMsb, bankMsb}, group);
        write(events, {0xB0, BankLsb, bankLsb}, group);
    }
    if (program != Omitted) write(events, {0xC0, program}, group);
    return true;
}

bool StreamPortMIDI::afterTouch(Events& events, Byte value, Group group) {
    if (isHeldBack(MIDIFilter_After)) return false;
    write(events, {0xD0, value}, group);
    return true;
}

bool StreamPortMIDI::pitchBend(Events& events, Byte lsb, Byte msb, Group group) {
    if (isHeldBack(MIDIFilter_Pitch)) return false;
    write(events, {0xE0, lsb, msb}, group);
    return true;
}

bool StreamPortMIDI::systemExclusive(Events& events, const Byte* data, std::uint32_t length, Group group) {
    if (isHeldBack(MIDIFilter_SysEx)) return false;
    write(events, data, length, group);
    return true;
}

// Of these messages only the song position, 0xF2, can be filtered. The length is checked first so
// that an empty message isn't read.
bool StreamPortMIDI::systemCommon(Events& events, const Byte* data, std::uint32_t length, Group group) {
    if (length > 0 && data[0] == 0xF2 && isHeldBack(MIDIFilter_SongControl)) return false;
    write(events, data, length, group);
    return true;
}

// The clock, 0xF8, and start, continue and stop, 0xFA to 0xFC, have separate filter bits; any
// other status goes out unfiltered.
bool StreamPortMIDI::realTimeMessage(Events& events, Byte status, Group group) {
    if (status == 0xF8 && isHeldBack(MIDIFilter_RealClock)) return false;
    if (status >= 0xFA && status <= 0xFC && isHeldBack(MIDIFilter_SongControl)) return false;
    write(events, {status}, group);
    return true;
}

bool StreamPortMIDI::metaEvent(Events& events, const Byte* data, std::uint32_t length, Group group) {
    write(events, data, length, group);
    return true;
}

// What was sent before a filter was set is released all the same.
void StreamPortMIDI::release(Events& events) const {
    // A note pressed twice gets two note offs, for receivers that count presses. m_held itself
    // stays as it is, since other ports may still be connected and holding the same keys.
    for (const auto& [group, held] : m_held) {
        if (held.damper > 0) write(events, {0xB0, Damper, 0}, group);
        if (held.sostenuto > 0) write(events, {0xB0, Sostenuto, 0}, group);
        for (std::size_t note = 0; note < held.notes.size(); ++note)
            for (auto count = held.notes[note]; count > 0; --count)
                write(events, {0x80, static_cast<Byte>(note), 0}, group);
    }
}

std::uint32_t StreamPortMIDI::disconnect(const char* serverName, EvtSrv::MemoryHolder* holder) {
    // What waits for the next flush may hold or release a key, so it goes first.
    auto events = m_pending;
    events.seek(0, 2);
    release(events);
    // An unknown name gives EvtPortIndex_Max, and then nothing is sent. The lookup and the sending
    // come before the base call because they need the connection.
    const auto server = serverName ? getServerPortIndex(serverName) : EvtSrv::EvtPortIndex_Max;
    // Goes past sendData(), so the releases leave now even if a send is under way, instead of
    // waiting in m_pending for a flush that would come too late.
    if (events.getSize() > 0 && !serverName) sendServerPort(0, &events, nullptr, EvtSrv::EvtBehave_Void);
    if (events.getSize() > 0 && server != EvtSrv::EvtPortIndex_Max)
        sendServerPort(server, 0, &events, nullptr, EvtSrv::EvtBehave_Void);

    const auto result = StreamPort::disconnect(serverName, holder);
    // While another port is still connected, it needs both the account of held keys and the
    // waiting messages. Only after the last one has gone do they mean nothing.
    if (getServerPortsSum() == 0) {
        m_held.clear();
        m_pending.clear();
    }
    return result;
}

bool StreamPortMIDI::receiveRecord(EvtSrv::MemoryHolder& events, std::uint32_t length) {
    // Without this check a length below 2 would wrap round to a huge number in the subtraction
    // below.
    if (length < sizeof(Group) || events.getRestSize() < sizeof(Group)) return false;
    const auto group = events.read<Group>();
    const auto messageLength = static_cast<std::uint32_t>(length - sizeof(Group));
    const auto* message = take(events, messageLength);
    if (message) receiveMessage(message, messageLength, group);
    return message;
}

// A message that is empty, too short or of an unlisted status is dropped without an error, and the
// rest of the batch goes on. The status must match exactly: 0x90 is a note on, while 0x91 fits no
// case, as records carry a group in place of a channel.
void StreamPortMIDI::receiveMessage(const Byte* data, std::uint32_t length, Group group) {
    if (length == 0 || length < shortestLength(data[0])) return;
    switch (const auto status = data[0]) {
    case 0x80:
        if (!ignores(MIDIFilter_Note)) receiveNoteOff(data[1], data[2], group);
        break;
    case 0x90:
        // A velocity of 0 is handed on as a note on; the handler has to treat it as a release.
        if (!ignores(MIDIFilter_Note)) receiveNoteOn(data[1], data[2], group);
        break;
    case 0xA0:
        if (!ignores(MIDIFilter_Poly)) receivePolyAfter(data[1], data[2], group);
        break;
    case 0xB0:
        if (!ignores(data[1] < FirstModeMessage ? MIDIFilter_Ctrl : MIDIFilter_Mode))
            receiveControlChange(data[1], data[2], group);
        break;
    case 0xC0:
        if (!ignores(MIDIFilter_Patch)) receiveProgramChange(data[1], group);
        break;
    case 0xD0:
        if (!ignores(MIDIFilter_After)) receiveAfterTouch(data[1], group);
        break;
    case 0xE0:
        if (!ignores(MIDIFilter_Pitch)) receivePitchBend(data[1], data[2], group);
        break;
    case 0xF0:
    case 0xF7:
        if (!ignores(MIDIFilter_SysEx)) receiveSystemExclusive(data, length, group);
        break;
    case 0xF2:
        if (!ignores(MIDIFilter_SongControl)) receiveSystemCommon(data, length, group);
        break;
    case 0xF1:
    case 0xF3:
    case 0xF6:
        receiveSystemCommon(data, length, group);
        break;
    case 0xF8:
        if (!ignores(MIDIFilter_RealClock)) receiveRealTimeMessage(status, group);
        break;
    case 0xFA:
    case 0xFB:
    case 0xFC:
        if (!ignores(MIDIFilter_SongControl)) receiveRealTimeMessage(status, group);
        break;
    case 0xFE:
        receiveRealTimeMessage(status, group);
        break;
    // The same byte is a system reset in live MIDI and the start of a meta event in MIDI files, so
    // the length tells them apart.
    case 0xFF:
        if (length == 1)
            receiveRealTimeMessage(status, group);
        else
            receiveMetaEvent(data, length, group);
        break;
    }
}

} // namespace StrmSrv
