/*
 * Keeps connections, one for a client, slot and direction, which share ownership of open ports.
 * ports() must first list an id and number it; connect() then opens it, and send() finds it by
 * that number. What comes in goes from the driver through a parser to the client's filter.
 * portsChanged() is there to be called repeatedly: it reopens lost ports and gathers news. m_lock
 * guards the lists, but messages are sent and ports closed without it.
 */
#include "host/transport/midihost.h"

#include "host/transport/midiparser.h"

#include <algorithm>
#include <utility>

namespace {

// Ids are made from this and the port's direction and name, so a port keeps its id from run to
// run; another value here would change them all.
constexpr QUuid portNamespace(0xB1A7F5C4, 0x2E0D, 0x4C5B, 0x93, 0x64, 0x5D, 0x0A, 0x8E, 0x71, 0xC2, 0x3F);

// Needs a first byte of 0xF0 or from 0x80 to 0xEF, since the table has no other kinds. 0x93 0x3C
// 0x40 becomes type 0x40, channel 3 and two bytes of data.
void deliver(std::span<const std::uint8_t> message, std::int32_t port, IMPEventFilter& filter) {
    MidiEvent event{.type = MidiEvent::systemExclusive, .port = port, .data = message.subspan(1)};
    if (message.front() != 0xF0) {
        event.type = channelMessageKind(message.front()).type;
        event.channel = message.front() & 0x0F;
    }
    filter.filterEvents({&event, 1}, {.flags = IMPFilterContext::processing});
}

// Nothing for an event that is no whole message.
std::vector<std::uint8_t> messageOf(const MidiEvent& event) {
    std::uint8_t status = 0xF0;
    auto data = event.data;
    if (event.type != MidiEvent::systemExclusive) {
        // A type with two bits or none matches no kind. Type 0x200 on channel 3 gives 0xC3 and one
        // byte; further bytes are dropped.
        const auto* kind = std::ranges::find(channelMessageKinds, event.type, &ChannelMessageKind::type);
        if (kind == std::end(channelMessageKinds) || data.size() < kind->dataLength) return {};
        status = static_cast<std::uint8_t>(kind->status | (event.channel & 0x0F));
        data = data.first(kind->dataLength);
    }
    std::vector<std::uint8_t> message{status};
    message.insert(message.end(), data.begin(), data.end());
    return message;
}

} // namespace

// Closed by its last connection.
struct MidiHost::OpenPort {
    std::int32_t number;
    bool isOutput;
    IMPEventFilter* filter;           // of its client
    std::atomic<bool> hasGap = false; // in what came in, and nobody has noted it
    bool isNotedAsLost = false;
    // Stands behind hasGap and so is destroyed before it: the receiver may write there until the
    // input is gone.
    std::unique_ptr<MidiInput> input;
    std::unique_ptr<MidiOutput> output;
    std::mutex sending;

    bool isConnected() const { return output ? output->isConnected() : input->isConnected(); }
    // By another editor, which dumps would confuse.
    bool isTakenFor(int slot) const { return slot == slotForDumps && output && output->isTaken(); }
    bool send(std::span<const std::uint8_t> message) {
        const std::lock_guard lock(sending);
        return output->send(message);
    }
};

ComPtr<MidiHost> MidiHost::create(std::shared_ptr<MidiDriver> driver) {
    return ComPtr<MidiHost>(new MidiHost(std::move(driver)));
}

MidiHost::MidiHost(std::shared_ptr<MidiDriver> driver)
    : m_driver(std::move(driver)), m_lastNames{m_driver->portNames(false), m_driver->portNames(true)} {}

HRESULT MidiHost::QueryInterface(const GUID& iid, void** object) {
    *object = nullptr;
    // Of several IUnknown bases it is always this one, since callers may compare such pointers to
    // tell objects apart.
    if (iid == IID_IUnknown) *object = static_cast<IUnknown*>(static_cast<IMPMidiOutput*>(this));
    if (iid == IID_IMPPortList) *object = static_cast<IMPPortList*>(this);
    if (iid == IID_IMPPortConnection) *object = static_cast<IMPPortConnection*>(this);
    if (!*object) return E_NOINTERFACE;
    AddRef();
    return S_OK;
}

std::uint32_t MidiHost::AddRef() {
    return ++m_references;
}

std::uint32_t MidiHost::Release() {
    const std::uint32_t references = --m_references;
    if (references == 0) delete this;
    return references;
}

// Stops at the first event that fails; those before it have been sent. The shared pointer keeps a
// port open while it sends, even if another thread disconnects it.
HRESULT MidiHost::send(std::span<const MidiEvent> events) {
    for (const MidiEvent& event : events) {
        const auto message = messageOf(event);
        const auto port = openOutput(event.port);
        if (message.empty() || !port || !port->send(message)) return E_FAIL;
    }
    return S_OK;
}

HRESULT MidiHost::ports(bool output, TMIDIPortList* list) {
    const std::lock_guard lock(m_lock);
    list->clear();
    const QStringList names = m_driver->portNames(output);
    for (const QString& name : names) list->push_back(portNamed(name, output));
    // m_lastNames stays as it is, so without this flag a change that is undone before the next
    // portsChanged() would go unreported.
    m_toldMore = m_toldMore || names != m_lastNames[output];
    return S_OK;
}

HRESULT MidiHost::connect(PortOperation operation, const QUuid& id, const QString& purpose,
                          const GUID& client, IUnknown* clientObject, int slot) {
    ComPtr<IMPEventFilter> filter;
    if (operation != PortOperation::Close) clientObject->QueryInterface(IID_IMPEventFilter, filter.out());

    // Closing an input waits for its receiver, which could itself be waiting for m_lock, so this
    // is declared before the guard and destroyed after it.
    std::shared_ptr<OpenPort> closed; // after unlocking
    const std::lock_guard lock(m_lock);
    const auto port = std::ranges::find(m_ports, id, &Port::id);
    if (port == m_ports.end()) return E_INVALIDARG;
    // Only the direction of the id counts here: Close with the id of any listed output ends
    // whatever output the client has in this slot.
    auto connection = std::ranges::find_if(m_connections, [&](const Connection& connection) {
        return connection.client == clientObject && connection.slot == slot &&
               connection.port->isOutput == port->output;
    });

    if (operation == PortOperation::Close) {
        if (connection == m_connections.end()) return S_FALSE;
        noteLosses(*connection);
        closed = std::move(connection->port);
        m_connections.erase(connection);
        return S_OK;
    }
    // Comes before the old port is given up, so that a failure leaves the connection as it was. If
    // the client already has this port connected, that one is returned.
    auto opened = openPort(*port, clientObject, filter.get());
    if (!opened || opened->isTakenFor(slot)) {
        if (m_driver->isBusy(port->name, port->output)) m_refused.insert(port->number);
        closed = std::move(opened);
        return E_FAIL;
    }
    if (connection == m_connections.end())
        connection = m_connections.insert(connection, {clientObject, slot, nullptr});
    else
        noteLosses(*connection);
    closed = std::exchange(connection->port, std::move(opened));
    return S_OK;
}

bool MidiHost::portsChanged() {
    std::vector<std::shared_ptr<OpenPort>> closed; // after unlocking
    const std::lock_guard lock(m_lock);
    for (Connection& connection : m_connections) {
        const auto& lost = connection.port;
        // Read before losses are noted: a port that goes in between is noted now and replaced next
        // time. The other way round, its loss could go unnoted.
        const bool isConnected = lost->isConnected();
        noteLosses(connection);
        if (isConnected) continue;
        const auto port = std::ranges::find(m_ports, lost->number, &Port::number);
        auto opened = openPort(*port, connection.client, lost->filter);
        // After the swap, opened holds the lost port. Otherwise the connection keeps that one, and
        // the next call tries again.
        if (opened && !opened->isTakenFor(connection.slot)) std::swap(connection.port, opened);
        closed.push_back(std::move(opened));
    }
    const auto isFree = [this](std::int32_t number) {
        const auto port = std::ranges::find(m_ports, number, &Port::number);
        return !m_driver->isBusy(port->name, port->output);
    };
    const bool canBeHad = std::erase_if(m_refused, isFree) > 0;
    const std::array names{m_driver->portNames(false), m_driver->portNames(true)};
    const bool isOther = names != std::exchange(m_lastNames, names);
    // m_toldMore comes first, since || would skip clearing it after a true value, and the same
    // news would be told twice.
    return std::exchange(m_toldMore, false) || isOther || canBeHad;
}

bool MidiHost::messagesLost() {
    const std::lock_guard lock(m_lock);
    return std::exchange(m_messagesLost, false);
}

void MidiHost::noteLosses(const Connection& connection) {
    // Leaves the flags alone for other slots, so that a port shared with slotForDumps still has
    // its loss to report there.
    if (connection.slot != slotForDumps) return;
    OpenPort& port = *connection.port;
    const bool isLost = !port.isConnected() && !std::exchange(port.isNotedAsLost, true);
    if (port.hasGap.exchange(false) || isLost) m_messagesLost = true;
}

const MidiHost::Port& MidiHost::portNamed(const QString& name, bool output) {
    const auto id = QUuid::createUuidV5(portNamespace, (output ? "output:" : "input:") + name);
    const auto known = std::ranges::find(m_ports, id, &Port::id);
    if (known != m_ports.end()) return *known;
    const auto number = static_cast<std::int32_t>(m_ports.size() + 1);
    return m_ports.emplace_back(Port{{number, id, name}, output});
}

// A plug-in that uses a port in two slots gets each message once.
std::shared_ptr<MidiHost::OpenPort> MidiHost::openPort(const Port& port, IUnknown* client,
                                                       IMPEventFilter* filter) {
    for (const Connection& connection : m_connections)
        if (connection.client == client && connection.port->number == port.number &&
            connection.port->isConnected())
            return connection.port;

    auto opened = std::make_shared<OpenPort>();
    opened->number = port.number;
    opened->isOutput = port.output;
    opened->filter = filter;
    if (port.output) {
        opened->output = m_driver->openOutput(port.name);
    } else if (filter) {
        MidiParser parser(
            [filter, number = port.number](auto message) { deliver(message, number, *filter); });
        opened->input = m_driver->openInput(
            port.name, [&gap = opened->hasGap, parser = std::move(parser)](auto bytes) mutable {
                if (bytes.empty()) gap = true;
                parser.parse(bytes);
            });
    }
    return opened->input || opened->output ? opened : nullptr;
}

// Takes the first connection with this number, whoever its client is. A lost port is returned too;
// sending to it then fails.
std::shared_ptr<MidiHost::OpenPort> MidiHost::openOutput(std::int32_t number) {
    const std::lock_guard lock(m_lock);
    for (const Connection& connection : m_connections)
        if (connection.port->isOutput && connection.port->number == number) return connection.port;
    return nullptr;
}
