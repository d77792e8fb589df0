#pragma once

#include "host/transport/export.h"
#include "platform/hresult.h"

#include <QMap>
#include <QString>
#include <QUuid>

#include <cstdint>
#include <vector>

// A port of the host. Its number is never 0 and stands for it in events.
struct TMIDIPort {
    std::int32_t number;
    QUuid id;
    QString name;
};

using TMIDIPortList = std::vector<TMIDIPort>;

// The ports of one direction: "number;name" by id.
using TSystemMIDIMap = QMap<QUuid, QString>;

// An input and an output port of the host as the console uses them.
class SONORAK_TRANSPORT_EXPORT TMIDIProxyInOut {
public:
    // Hands bytes from the instrument to the console and answers how many it took. System Exclusive
    // messages come without their F0, which the console puts in front again.
    virtual int readMIDI(int length, const std::uint8_t* bytes, bool prependF0, bool channelMessage) = 0;

    virtual ~TMIDIProxyInOut();

    // Sends one whole message; false when it could not be handed to the host.
    virtual bool writeMIDI(int length, const std::uint8_t* bytes) = 0;

    // The port that is connected for input (0) or output (1); null when none is.
    virtual QUuid portId(int which) const = 0;

    // Connects an input and an output port, in this order; a null id disconnects.
    virtual HRESULT bindPorts(const QUuid ids[2], int slot) = 0;

    virtual void setAcceptsChannelMessages(bool accepts) = 0;
    virtual bool acceptsChannelMessages() const = 0;
};

// What the console asks a port object about all ports of the host; a cast at run time leads here.
class SONORAK_TRANSPORT_EXPORT IMIDIPortAccessor {
public:
    // Deletes the port object.
    virtual void destroy() = 0;

    // The id with this text in the map; null when there is none.
    virtual QUuid portIdByName(const QString& text, bool output) const = 0;

    // The text of an id; "<unknown port name>" when the host has no such port.
    virtual QString portName(const QUuid& id) const = 0;

    virtual int portCount(bool output) const = 0;
    virtual const TSystemMIDIMap& portMap(bool output) const = 0;

protected:
    virtual ~IMIDIPortAccessor();
};

class SONORAK_TRANSPORT_EXPORT TMIDITransport {
public:
    // The ports that the accessor knows, in the order of the host.
    static void MIDIPorts(const IMIDIPortAccessor* accessor, bool output, TMIDIPortList* result);
};
