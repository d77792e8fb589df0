/*
 * Offers each kind of MIDI message in an add form, which writes to the inherited m_pending, and a
 * send form, which fills a batch of its own and sends it. Both go through the same private writer,
 * so filter, group id and the account of held notes work alike for them. Subclasses take part in
 * receiving by overriding the receive handlers, which do nothing by default. Both filters start
 * out empty, and each can be changed at any time.
 */
#pragma once

#include "syssrv/strmsrv/streamport.h"

#include <array>
#include <cstdint>
#include <initializer_list>
#include <map>

namespace StrmSrv {

// The values are single bits, to be combined with |. A set bit blocks its kind of message, so 0
// lets everything through.
inline constexpr std::uint16_t MIDIFilter_Void = 0;
inline constexpr std::uint16_t MIDIFilter_Note = 0x001;
inline constexpr std::uint16_t MIDIFilter_Poly = 0x002;
inline constexpr std::uint16_t MIDIFilter_Ctrl = 0x004; // controllers up to 119
inline constexpr std::uint16_t MIDIFilter_Mode = 0x008; // the others
inline constexpr std::uint16_t MIDIFilter_Patch = 0x010;
inline constexpr std::uint16_t MIDIFilter_After = 0x020;
inline constexpr std::uint16_t MIDIFilter_Pitch = 0x040;
inline constexpr std::uint16_t MIDIFilter_SysEx = 0x080;
inline constexpr std::uint16_t MIDIFilter_RealClock = 0x100;
inline constexpr std::uint16_t MIDIFilter_SongControl = 0x200; // song position, start, continue, stop

// Sends and receives MIDI. Channel messages carry no channel: each record has a group id of 16 bits in front
// of the message instead, counted with it. Group 0 stands for the port's own.
//
// The add operations leave a message for the next flushEvent(), the send operations let it go at once. What
// the port's filter holds back is left out; sending it is answered StrmRes_Filtered.
//
// Whoever is disconnected from a port is no longer held by its keys and pedals.
class SONORAK_TARNSYSSRV_EXPORT StreamPortMIDI : public StreamPort {
public:
    using Byte = std::uint8_t;
    using Group = std::uint16_t;

    using StreamPort::StreamPort;
    ~StreamPortMIDI() override;

    // The id is filled in when a message is written, so messages already waiting keep the earlier
    // one.
    void setGroupId(Group groupId) override { m_groupId = groupId; }
    // Checked when a message is added, not when it is flushed: what is waiting already still goes
    // out after its kind is blocked.
    void setSendMIDIFilter(std::uint16_t filter) { m_sendFilter = filter; }
    std::uint16_t getSendMIDIFilter() const { return m_sendFilter; }
    // Checked for each message as it arrives, independently of the send filter.
    void setReceiveMIDIFilter(std::uint16_t filter) { m_receiveFilter = filter; }
    std::uint16_t getReceiveMIDIFilter() const { return m_receiveFilter; }

    // A null name disconnects all ports. Waiting messages and the releases are sent to whoever is
    // leaving before the connection ends.
    std::uint32_t disconnect(const char* serverName, EvtSrv::MemoryHolder* holder) override;
    EvtSrv::_ExecuteLimit getConnectionLimitInSync() override { return EvtSrv::ExecuteLimit_Execute; }

    // The add operations drop the writer's answer, so a message that the filter holds back
    // disappears without notice. The send operations report it.
    void addNoteOff(Byte note, Byte velocity, Group group) { noteOff(m_pending, note, velocity, group); }
    void addNoteOn(Byte note, Byte velocity, Group group) { noteOn(m_pending, note, velocity, group); }
    void addPolyAfter(Byte note, Byte value, Group group) { polyAfter(m_pending, note, value, group); }
    // The controller number picks the filter bit: 119 falls under MIDIFilter_Ctrl, 120 under
    // MIDIFilter_Mode.
    void addControlChange(Byte controller, Byte value, Group group) {
        controlChange(m_pending, controller, value, group);
    }
    // A data byte of 255 is left out.
    void addRPN(Byte msb, Byte lsb, Byte dataMsb, Byte dataLsb, Group group) {
        registeredParameter(m_pending, msb, lsb, dataMsb, dataLsb, group);
    }
    // Differs from addRPN() only in the selecting controllers, 99 and 98 in place of 101 and 100.
    void addNRPN(Byte msb, Byte lsb, Byte dataMsb, Byte dataLsb, Group group) {
        otherParameter(m_pending, msb, lsb, dataMsb, dataLsb, group);
    }
    // A program of 255 is left out, and so is the bank when one of its bytes is 255.
    void addProgramChange(Byte program, Byte bankMsb, Byte bankLsb, Group group) {
        programChange(m_pending, program, bankMsb, bankLsb, group);
    }
    void addAfterTouch(Byte value, Group group) { afterTouch(m_pending, value, group); }
    void addPitchBend(Byte lsb, Byte msb, Group group) { pitchBend(m_pending, lsb, msb, group); }
    // The data must begin with its status byte, 0xF0 or 0xF7, since the receiving side goes by the
    // first byte. Nothing is put in front of it here except the length and group id.
    void addSystemExclusive(const Byte* data, std::uint32_t length, Group group) {
        systemExclusive(m_pending, data, length, group);
    }
    void addSystemCommon(const Byte* data, std::uint32_t length, Group group) {
        systemCommon(m_pending, data, length, group);
    }
    void addRealTimeMessage(Byte status, Group group) { realTimeMessage(m_pending, status, group); }
    // The data starts with 0xFF and needs at least one more byte, or it arrives as a real-time
    // message. No filter bit applies to it.
    void addMetaEvent(const Byte* data, std::uint32_t length, Group group) {
        metaEvent(m_pending, data, length, group);
    }

    // Goes out ahead of anything still waiting in m_pending. A note off sent this way can
    // therefore arrive before the note on that was only added, so flush first when the order
    // matters.
    std::uint32_t sendNoteOff(Byte note, Byte velocity, Group group) {
        return send(&StreamPortMIDI::noteOff, note, velocity, group);
    }
    std::uint32_t sendNoteOn(Byte note, Byte velocity, Group group) {
        return send(&StreamPortMIDI::noteOn, note, velocity, group);
    }
    std::uint32_t sendPolyAfter(Byte note, Byte value, Group group) {
        return send(&StreamPortMIDI::polyAfter, note, value, group);
    }
    std::uint32_t sendControlChange(Byte controller, Byte value, Group group) {
        return send(&StreamPortMIDI::controlChange, controller, value, group);
    }
    // The selecting and data messages travel in one batch, so nothing else from this port comes
    // between them.
    std::uint32_t sendRPN(Byte msb, Byte lsb, Byte dataMsb, Byte dataLsb, Group group) {
        return send(&StreamPortMIDI::registeredParameter, msb, lsb, dataMsb, dataLsb, group);
    }
    std::uint32_t sendNRPN(Byte msb, Byte lsb, Byte dataMsb, Byte dataLsb, Group group) {
        return send(&StreamPortMIDI::otherParameter, msb, lsb, dataMsb, dataLsb, group);
    }
    // When program and bank are both left out, the batch is empty and the answer is success, not
    // StrmRes_Filtered.
    std::uint32_t sendProgramChange(Byte program, Byte bankMsb, Byte bankLsb, Group group) {
        return send(&StreamPortMIDI::programChange, program, bankMsb, bankLsb, group);
    }
    std::uint32_t sendAfterTouch(Byte value, Group group) {
        return send(&StreamPortMIDI::afterTouch, value, group);
    }
    std::uint32_t sendPitchBend(Byte lsb, Byte msb, Group group) {
        return send(&StreamPortMIDI::pitchBend, lsb, msb, group);
    }
    std::uint32_t sendSystemExclusive(const Byte* data, std::uint32_t length, Group group) {
        return send(&StreamPortMIDI::systemExclusive, data, length, group);
    }
    std::uint32_t sendSystemCommon(const Byte* data, std::uint32_t length, Group group) {
        return send(&StreamPortMIDI::systemCommon, data, length, group);
    }
    std::uint32_t sendRealTimeMessage(Byte status, Group group) {
        return send(&StreamPortMIDI::realTimeMessage, status, group);
    }
    std::uint32_t sendMetaEvent(const Byte* data, std::uint32_t length, Group group) {
        return send(&StreamPortMIDI::metaEvent, data, length, group);
    }

    // The group passed to the handlers is the one in the record, as the sender resolved it; this
    // port's own group id plays no part in receiving.
    virtual void receiveNoteOff(Byte note, Byte velocity, Group group) {}
    virtual void receiveNoteOn(Byte note, Byte velocity, Group group) {}
    virtual void receivePolyAfter(Byte note, Byte value, Group group) {}
    // Bank selection and parameter numbers arrive here as single control changes. They aren't put
    // together again, so a subclass that needs them must remember the earlier ones.
    virtual void receiveControlChange(Byte controller, Byte value, Group group) {}
    // Brings the program alone. Its bank came before it through receiveControlChange(), and is
    // missing if this port ignores MIDIFilter_Ctrl.
    virtual void receiveProgramChange(Byte program, Group group) {}
    virtual void receiveAfterTouch(Byte value, Group group) {}
    virtual void receivePitchBend(Byte lsb, Byte msb, Group group) {}
    // The data includes the status byte and points into the received batch, so a handler that
    // needs it later must copy it.
    virtual void receiveSystemExclusive(const Byte* data, std::uint32_t length, Group group) {}
    virtual void receiveSystemCommon(const Byte* data, std::uint32_t length, Group group) {}
    // Gets the clock, start, continue, stop, 0xFE, and 0xFF when it stands alone.
    virtual void receiveRealTimeMessage(Byte status, Group group) {}
    virtual void receiveMetaEvent(const Byte* data, std::uint32_t length, Group group) {}

protected:
    // Replaces the plain record handling, so receiveEvent() isn't called for records that come to
    // a MIDI port.
    bool receiveRecord(EvtSrv::MemoryHolder& events, std::uint32_t length) override;

private:
    using Events = EvtSrv::MemoryHolder;
    using Bytes = std::initializer_list<Byte>;

    // What the connected ports have heard of a group.
    struct Held {
        // Stops at 255 presses, the most that a byte holds.
        std::array<Byte, 128> notes{}; // how often each is pressed
        Byte damper = 0;
        Byte sostenuto = 0;
    };

    // Each writes its message, or messages, and answers false when the filter holds them back.
    bool noteOff(Events& events, Byte note, Byte velocity, Group group);
    // The note is counted as soon as it is written, even if it still waits in m_pending. That is
    // why disconnect() sends the waiting messages along with the releases.
    bool noteOn(Events& events, Byte note, Byte velocity, Group group);
    bool polyAfter(Events& events, Byte note, Byte value, Group group);
    bool controlChange(Events& events, Byte controller, Byte value, Group group);
    bool registeredParameter(Events& events, Byte msb, Byte lsb, Byte dataMsb, Byte dataLsb, Group group);
    bool otherParameter(Events& events, Byte msb, Byte lsb, Byte dataMsb, Byte dataLsb, Group group);
    bool programChange(Events& events, Byte program, Byte bankMsb, Byte bankLsb, Group group);
    bool afterTouch(Events& events, Byte value, Group group);
    bool pitchBend(Events& events, Byte lsb, Byte msb, Group group);
    bool systemExclusive(Events& events, const Byte* data, std::uint32_t length, Group group);
    bool systemCommon(Events& events, const Byte* data, std::uint32_t length, Group group);
    bool realTimeMessage(Events& events, Byte status, Group group);
    bool metaEvent(Events& events, const Byte* data, std::uint32_t length, Group group);

    // The two parameter packs are deduced separately, one from the writer and one from the call,
    // so the argument types need only convert to each other and not be identical.
    template <typename... Parameters, typename... Arguments>
    std::uint32_t send(bool (StreamPortMIDI::*write)(Events&, Parameters...), Arguments... arguments) {
        Events events;
        return (this->*write)(events, arguments...) ? sendData(events) : StrmRes_Filtered;
    }

    // The result is true as soon as one of the given bits is set in the filter.
    bool isHeldBack(std::uint16_t filter) const { return m_sendFilter & filter; }
    bool ignores(std::uint16_t filter) const { return m_receiveFilter & filter; }
    // With an own id of 3, group 0 becomes 3 and group 5 stays 5. Use it for every access to
    // m_held, or presses and releases end up in different accounts.
    Group groupOf(Group group) const { return group == 0 ? m_groupId : group; }
    void write(Events& events, const Byte* message, std::uint32_t length, Group group) const;
    void write(Events& events, Bytes message, Group group) const;
    // The four bytes are the number's high and low half, then the data's high and low half.
    void writeParameter(Events& events, Byte msbController, const Byte (&bytes)[4], Group group) const;
    void release(Events& events) const;
    void receiveMessage(const Byte* data, std::uint32_t length, Group group);

    Group m_groupId = 0;
    std::uint16_t m_sendFilter = MIDIFilter_Void;
    std::uint16_t m_receiveFilter = MIDIFilter_Void;
    // An entry appears with the first note or pedal message of its group, and stays, even with
    // nothing held, until the last port is disconnected.
    std::map<Group, Held> m_held;
};

} // namespace StrmSrv
