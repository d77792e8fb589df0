/*
 * Connects a console to its MIDI ports and sends messages through them. MAPI_associate hands over
 * the two port objects and the preferences, on which the other methods depend; slot 0 carries
 * channel messages and slot 1 System Exclusive ones. refreshMidiPorts may choose a free instrument
 * and write it to the preferences, and applyMidiPortsFromPreferences turns these into bound ports.
 * A registry shared by the consoles of the process keeps two of them from choosing the same
 * instrument. Output is suspended for one thread, while other threads go on sending.
 */
#include "console/cmidiportnamemanager.h"
#include "console/userswork.h"
#include "console/zentraimemapi.h"
#include "console/zentraqobject.h"
#include "host/memapi/iprefsquery.h"
#include "host/memapi/preferences.h"
#include "host/transport/tmiditransport.h"

#include <algorithm>
#include <map>

using namespace Preferences;

namespace {

// Which console uses which ports, so that each of a process gets an instrument of its own.
class PortRegistry {
public:
    static PortRegistry& instance() {
        static PortRegistry registry;
        return registry;
    }

    // Replaces what the console had. Null ids are dropped, and a console left without ports loses
    // its entry, so that hasOthers doesn't count it.
    void assign(const void* console, std::vector<QUuid> ports) {
        const std::lock_guard guard(m_lock);
        std::erase(ports, QUuid());
        if (ports.empty())
            m_ports.erase(console);
        else
            m_ports[console] = std::move(ports);
    }
    // Assigns the ports unless another console has one of them.
    bool take(const void* console, const std::vector<QUuid>& ports) {
        // Checking and storing under one lock keeps two consoles from taking the same port at
        // once.
        const std::lock_guard guard(m_lock);
        if (std::ranges::any_of(ports, [&](const QUuid& port) { return hasOther(console, port); }))
            return false;
        m_ports[console] = ports;
        return true;
    }
    bool isTaken(const void* console, const QUuid& port) {
        const std::lock_guard guard(m_lock);
        return hasOther(console, port);
    }
    bool hasOthers(const void* console) {
        const std::lock_guard guard(m_lock);
        // The count is 0 or 1: with only this console's entry 1 > 1 is false, with only another's
        // 1 > 0 is true.
        return m_ports.size() > m_ports.count(console);
    }

private:
    // Expects m_lock to be held and mustn't lock it again, as std::mutex isn't recursive.
    bool hasOther(const void* console, const QUuid& port) const {
        return std::ranges::any_of(m_ports, [&](const auto& entry) {
            return entry.first != console && std::ranges::count(entry.second, port) > 0;
        });
    }

    std::mutex m_lock;
    std::map<const void*, std::vector<QUuid>> m_ports;
};

// The preferences with the id and the name of a port, for input and output.
struct PortPreferences {
    int ids[2];
    int names[2];
};

constexpr int network = 2; // as port choice

// Slot 1 has its own preferences whatever the port choice is; only slot 0 changes to the network
// ports.
PortPreferences portPreferences(int slot, IPrefsQuery& preferences) {
    if (slot == 1) return {{dataInputPort, dataOutputPort}, {dataInputPortName, dataOutputPortName}};
    if (preferences.number(portChoice) == network)
        return {{networkInputPort, networkOutputPort}, {networkInputPortName, networkOutputPortName}};
    return {{inputPort, outputPort}, {inputPortName, outputPortName}};
}

bool hasConfiguredPorts(IPrefsQuery& preferences) {
    const auto isSet = [&](int slot) {
        const auto port = portPreferences(slot, preferences);
        return std::ranges::any_of(port.ids, [&](int id) { return !QUuid(preferences.text(id)).isNull(); });
    };
    const bool isNetwork = preferences.number(portChoice) == network;
    // With the network, a session other than 0 counts in place of the ports of slot 1.
    return isSet(0) || (isNetwork ? preferences.text(networkSession).toLongLong() != 0 : isSet(1));
}

bool isInstrumentPresent(IPrefsQuery& preferences, const CMidiPortNameManager& manager) {
    const auto port = portPreferences(1, preferences);
    const auto isPresent = [&](bool output) {
        const QUuid id(preferences.text(port.ids[output]));
        // Found by id or else by name. Position 0 isn't accepted as a port, and neither is the -1
        // of a name that isn't listed.
        return (!id.isNull() && manager.indexOfPort(id, output) > 0) ||
               manager.displayPortNames(output).indexOf(preferences.text(port.names[output])) > 0;
    };
    return isPresent(false) && isPresent(true);
}

// The first instrument that no other console has. False when there is none.
bool chooseInstrument(const void* console, IPrefsQuery& preferences, const CMidiPortNameManager& manager) {
    using Port = CMidiPortNameManager::Port;
    for (const auto& device : manager.devices()) {
        if (!device.isComplete()) continue;
        const auto portAt = [&](int slot, bool output) -> const Port& {
            return manager.ports(output)[(output ? device.outputs : device.inputs)[slot]];
        };
        const std::vector ids{portAt(0, false).id, portAt(0, true).id, portAt(1, false).id,
                              portAt(1, true).id};
        // take comes last in the condition, since it already reserves the four ports when it
        // succeeds.
        if (ids.front().isNull() || !PortRegistry::instance().take(console, ids)) continue;

        // Set before portPreferences is asked, which would otherwise give the network preferences
        // for slot 0 if that was the earlier choice.
        preferences.setValue(portChoice, 0);
        for (const int slot : {0, 1}) {
            const auto chosen = portPreferences(slot, preferences);
            for (const bool output : {false, true}) {
                const Port& port = portAt(slot, output);
                preferences.setValue(chosen.ids[output], port.id.toString());
                preferences.setValue(chosen.names[output], CMidiPortNameManager::displayName(port.name));
            }
        }
        preferences.setValue(deviceName, device.name);
        return true;
    }
    return false;
}

// What the thread has suspended the output of.
thread_local const ZentraIMemAPI* silentConsole = nullptr;

} // namespace

HRESULT ZentraIMemAPI::MAPI_associate(TMIDIProxyInOut* port, IPrefsQuery* preferences, int index,
                                      IClientServices* services) {
    const MemAPILock lock(*this);
    if (services) m_services = services;
    if (index != 0 && index != 1) return E_INVALIDARG;
    if (port) port->setAcceptsChannelMessages(index == 0);
    m_midiPorts[index] = port;
    // The preferences have a lock of their own, so that preference() can read them without the
    // MemAPILock.
    const std::lock_guard guard(m_preferencesLock);
    m_prefs = preferences;
    return S_OK;
}

TMIDIProxyInOut* ZentraIMemAPI::MAPI_ioProxy(int index) const {
    return index == 0 || index == 1 ? m_midiPorts[index] : nullptr;
}

std::optional<int> ZentraIMemAPI::preference(int number) {
    const std::lock_guard guard(m_preferencesLock);
    return m_prefs ? std::optional(MAPI_prefs()->number(number)) : std::nullopt;
}

HRESULT ZentraIMemAPI::MAPI_writeMIDI(const void* message, int length) {
    // S_FALSE still passes SUCCEEDED, so a suspended message isn't reported as a failure.
    if (isMidiOutputSuspended()) return S_FALSE;
    const auto* bytes = static_cast<const std::uint8_t*>(message);
    const MemAPILock lock(*this);
    // The comparison is the index: a message that begins with 0xF0 goes to port 1, another to port
    // 0. For a length of 0 the first byte isn't read, and the call fails.
    TMIDIProxyInOut* port = length > 0 ? m_midiPorts[bytes[0] == 0xF0] : nullptr;
    if (!port) return E_FAIL;
    if (port->writeMIDI(length, bytes)) return S_OK;
    if (bytes[0] == 0xF0) messagesLost();
    return E_FAIL;
}

HRESULT ZentraIMemAPI::sendToInstrument(ZentraEditorMidi::MessageKind kind, ZentraEditorMidi::Address address,
                                        std::initializer_list<std::uint8_t> data) {
    const auto device = preference(deviceNumber);
    if (!device) return E_FAIL;
    const auto message = ZentraEditorMidi::makeMessage(kind, *device, address, data);
    return MAPI_writeMIDI(message.data(), static_cast<int>(message.size()));
}

void ZentraIMemAPI::setMidiOutputSuspended(bool suspended) {
    // There is one pointer per thread: suspending a second console on the same thread replaces the
    // first, and false ends the suspension of either.
    silentConsole = suspended ? this : nullptr;
}

bool ZentraIMemAPI::isMidiOutputSuspended() const {
    return silentConsole == this;
}

bool ZentraIMemAPI::portsConnected() {
    const MemAPILock lock(*this);
    const TMIDIProxyInOut* port = m_midiPorts[1];
    return port && !port->portId(0).isNull() && !port->portId(1).isNull();
}

CMidiPortNameManager* ZentraIMemAPI::portNameManager() {
    return m_portNameManager.get();
}

HRESULT ZentraIMemAPI::MAPI_setPortsFromPreferences() {
    return applyMidiPortsFromPreferences(false);
}

HRESULT ZentraIMemAPI::applyMidiPortsFromPreferences(bool skipTaken) {
    const MemAPILock lock(*this);
    IPrefsQuery* chosen = m_prefs;
    if (!chosen) return E_FAIL;
    std::vector<QUuid> assigned;
    for (const int slot : {0, 1}) {
        if (!m_midiPorts[slot]) continue;
        const auto preferences = portPreferences(slot, *chosen);
        QUuid ids[2];
        for (const bool output : {false, true}) {
            QUuid& id = ids[output];
            id = QUuid(chosen->text(preferences.ids[output]));
            // A port that is away stays the user's choice.
            QUuid found =
                m_portNameManager->resolvePortId(id, chosen->text(preferences.names[output]), output);
            if (found.isNull()) continue;
            // Where an id was set, the emptied one differs from it, so the next line clears the
            // preference, too.
            if (skipTaken && PortRegistry::instance().isTaken(this, found)) found = {};
            if (found != id) chosen->setValue(preferences.ids[output], found.toString());
            id = found;
        }
        m_midiPorts[slot]->bindPorts(ids, slot);
        assigned.insert(assigned.end(), std::begin(ids), std::end(ids));
    }
    // Includes chosen ports that are away, which stay reserved for this console; assign drops the
    // null ones.
    PortRegistry::instance().assign(this, std::move(assigned));
    set(kSystemParam8::kDeviceNumber, chosen->number(deviceNumber));
    return S_OK;
}

void ZentraIMemAPI::releasePortIdentities() {
    // An empty list removes the entry and frees the ports for other consoles.
    PortRegistry::instance().assign(this, {});
}

// Chooses an instrument where the user hasn't, where another console may have the same, or where the chosen
// one is away and nothing is lost by it.
bool ZentraIMemAPI::refreshMidiPorts() {
    const MemAPILock lock(*this);
    m_portNameManager->refresh();
    if (!m_prefs) return false;
    // Comes after the refresh, so that presence is judged by the current ports. Once another
    // console holds ports, even an existing choice is replaced if an instrument is free, but a
    // missing instrument counts only while the user's work is untouched.
    const bool chooses = PortRegistry::instance().hasOthers(this) || !hasConfiguredPorts(*m_prefs) ||
                         (m_usersWork->isUntouched() && !isInstrumentPresent(*m_prefs, *m_portNameManager));
    // True says that the preferences have changed; binding the ports is left to
    // applyMidiPortsFromPreferences.
    return chooses && chooseInstrument(this, *m_prefs, *m_portNameManager);
}
