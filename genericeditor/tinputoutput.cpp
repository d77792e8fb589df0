/*
 * Carries MIDI between the console's memory and one pair of host ports, an input and an output.
 * Binding a port by its id stores the number that the host's list gives it, and writeMIDI puts the
 * output's number into the events it sends. The lists and text maps are filled by refreshPorts, so
 * binding and lookups see the ports as they were at its last call.
 */
#include "genericeditor/tinputoutput.h"

#include "host/memapi/imemapi.h"
#include "host/qtplugserver/hostplugin.h"

#include <algorithm>

TInputOutput::TInputOutput(IUnknown* services, IMPMidiOutput* midi, IUnknown* client, int slot)
    : m_midi(midi), m_client(client), m_slot(slot) {
    services->QueryInterface(IID_IMPPortList, m_portList.out());
    services->QueryInterface(IID_IMPPortConnection, m_connection.out());
    refreshPorts();
}

TInputOutput::~TInputOutput() {
    close();
}

void TInputOutput::refreshPorts() {
    if (!m_portList) return;
    for (const int which : {0, 1}) {
        m_portList->ports(which == 1, &m_lists[which]);
        m_maps[which].clear();
        for (const TMIDIPort& port : m_lists[which])
            m_maps[which][port.id] = QStringLiteral("%1;%2").arg(port.number).arg(port.name);
        // An open port that has gone from the list gets 0 but keeps its id and its open flag, so a
        // later refresh that finds it again restores the number.
        m_ports[which].number = m_ports[which].open ? numberOf(m_ports[which].id, which) : 0;
    }
}

std::int32_t TInputOutput::numberOf(const QUuid& id, int which) const {
    const auto port = std::ranges::find(m_lists[which], id, &TMIDIPort::id);
    return port != m_lists[which].end() ? port->number : 0;
}

// Both ports are tried even if the output fails, and the output's failure is the one reported.
HRESULT TInputOutput::bindPorts(const QUuid ids[2], int) {
    const HRESULT output = bindPort(ids[1], 1);
    const HRESULT input = bindPort(ids[0], 0);
    return failed(output) ? output : input;
}

HRESULT TInputOutput::bindPort(const QUuid& id, int which) {
    Port& port = m_ports[which];
    const std::int32_t number = numberOf(id, which);
    const auto connect = [&](PortOperation operation, const QUuid& to) {
        if (!m_connection) return E_UNEXPECTED;
        const QString purpose = m_slot == 1 ? QStringLiteral("- Reserved") : QString();
        return m_connection->connect(operation, to, purpose, CLSID_SonorakEditor, m_client, m_slot - 1);
    };

    HRESULT result = S_OK;
    // An id that isn't listed, such as the null id from close(), closes the port and still counts
    // as success.
    if (!number) {
        if (port.open) connect(PortOperation::Close, port.id);
        port.open = false;
    } else if (!port.open || port.id != id) {
        result = connect(port.open ? PortOperation::Move : PortOperation::Open, id);
        // The port before doesn't stand in for the one that the user has chosen.
        if (failed(result) && port.open) connect(PortOperation::Close, port.id);
        port.open = succeeded(result);
    }
    port.id = id;
    port.number = port.open ? number : 0;
    return result;
}

QUuid TInputOutput::portId(int which) const {
    return (which == 0 || which == 1) && m_ports[which].open ? m_ports[which].id : QUuid();
}

int TInputOutput::readMIDI(int length, const std::uint8_t* bytes, bool prependF0, bool channelMessage) {
    // One load serves both the check and the call, as setMemAPI may change the pointer in between.
    IMemAPI* memAPI = m_memAPI;
    const bool taken =
        memAPI && memAPI->MAPI_readMIDIFromPort(m_slot, bytes, length, prependF0, channelMessage) == S_OK;
    return taken ? length : 0;
}

bool TInputOutput::writeMIDI(int length, const std::uint8_t* bytes) {
    MidiEvent event;
    event.port = m_ports[1].number;
    if (!m_memAPI.load() || !m_midi || !event.port || length < 1) return false;

    const std::uint8_t status = bytes[0];
    // The status byte stays out of the data: 0x93 0x3C 0x40 becomes channel 3, counted from 0,
    // with two data bytes.
    event.data = {bytes + 1, static_cast<std::size_t>(length - 1)};
    if (status == 0xF0) {
        event.type = MidiEvent::systemExclusive;
    } else if (status >= 0x80 && status < 0xF0 && length <= 5) {
        event.type = channelMessageKind(status).type;
        event.channel = status & 0x0F;
    } else {
        return true; // no message for an instrument
    }
    return m_midi->send({&event, 1}) == S_OK;
}

QUuid TInputOutput::portIdByName(const QString& text, bool output) const {
    // The text has to match whole, number and name, as in "2;Port A"; without a match the id is
    // null.
    return m_maps[output].key(text);
}

QString TInputOutput::portName(const QUuid& id) const {
    for (const TSystemMIDIMap& map : m_maps)
        if (const auto name = map.find(id); name != map.end()) return *name;
    return QStringLiteral("<unknown port name>");
}
