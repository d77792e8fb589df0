#pragma once

#include "host/transport/tmiditransport.h"
#include "platform/unknown.h"

#include <cstdint>
#include <span>

// What the host and a plug-in call of each other for MIDI.

// One message on its way. Its type has one bit: System Exclusive, or the kind of a channel message.
struct MidiEvent {
    static constexpr std::uint32_t systemExclusive = 0x10000;

    std::uint32_t type = 0;
    std::int32_t port = 0;
    std::uint32_t channel = 0;

    // The message behind its first byte, there as long as the call that hands it over.
    std::span<const std::uint8_t> data;
};

struct ChannelMessageKind {
    std::uint32_t type;
    std::uint8_t status;
    std::uint8_t dataLength;
};

inline constexpr ChannelMessageKind channelMessageKinds[] = {
    {0x20, 0x80, 2},  // note off
    {0x40, 0x90, 2},  // note on
    {0x80, 0xA0, 2},  // polyphonic key pressure
    {0x100, 0xB0, 2}, // control change
    {0x200, 0xC0, 1}, // program change
    {0x400, 0xD0, 1}, // channel pressure
    {0x800, 0xE0, 2}, // pitch bend
};

constexpr const ChannelMessageKind& channelMessageKind(std::uint8_t status) {
    return channelMessageKinds[(status >> 4) - 8];
}

struct IMPFilterContext {
    static constexpr std::uint32_t processing = 0x40; // events count only when this is set

    std::uint32_t flags = 0;
};

inline constexpr GUID IID_IMPEventFilter{
    0x0958ECA3, 0x6709, 0x4267, {0x96, 0x96, 0x33, 0xD5, 0x6F, 0xEC, 0x4F, 0x6A}};

// Implemented by the plug-in: the host hands it what comes in at the ports that the plug-in has opened.
class IMPEventFilter : public IUnknown {
public:
    // Called on any thread. It may not wait for a thread that is closing a port.
    virtual HRESULT filterEvents(std::span<const MidiEvent> events, const IMPFilterContext& context) = 0;
    virtual HRESULT filterInfo(int* a, int* b, int* c) = 0;
    virtual HRESULT acceptsEventTypes(int mask) = 0;

protected:
    ~IMPEventFilter() = default;
};

class IMPMidiOutput : public IUnknown {
public:
    // Sends to ports that are open.
    virtual HRESULT send(std::span<const MidiEvent> events) = 0;

protected:
    ~IMPMidiOutput() = default;
};

inline constexpr GUID IID_IMPPortList{
    0x0958ECA9, 0x6709, 0x4267, {0x96, 0x96, 0x33, 0xD5, 0x6F, 0xEC, 0x4F, 0x6A}};

class IMPPortList : public IUnknown {
public:
    virtual HRESULT ports(bool output, TMIDIPortList* list) = 0;

protected:
    ~IMPPortList() = default;
};

inline constexpr GUID IID_IMPPortConnection{
    0xD2CB5842, 0xC52D, 0x421A, {0x85, 0x47, 0xF5, 0xCB, 0x3A, 0xEB, 0x2E, 0x6C}};

enum class PortOperation { Close = 0, Open = 1, Move = 3 };

// The slot by which a plug-in keeps in step with its instrument. What is lost elsewhere is soon forgotten.
inline constexpr int slotForDumps = 0;

class IMPPortConnection : public IUnknown {
public:
    // Opens or closes a port for a plug-in, or moves what it has open to this port. A plug-in has one input
    // and one output in each slot. The client object answers for its event filter and outlives its ports.
    // Purpose and client class are for hosts that show who uses a port.
    virtual HRESULT connect(PortOperation operation, const QUuid& port, const QString& purpose,
                            const GUID& client, IUnknown* clientObject, int slot) = 0;

protected:
    ~IMPPortConnection() = default;
};
