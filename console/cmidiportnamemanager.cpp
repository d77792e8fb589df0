/*
 * Turns the host's MIDI ports into lists to choose from and into instruments with their ports.
 * refresh() builds it all: each direction's list in the host's order, two copies sorted by the
 * name schemes, and the devices that findDevices() puts together from port names. The query
 * methods only read what the last refresh left. Names are compared as the host gives them, and
 * displayName() shortens them for show alone.
 */
#include "console/cmidiportnamemanager.h"

#include "host/memapi/imemapi.h"
#include "host/transport/tmiditransport.h"

#include <QRegularExpression>

#include <algorithm>
#include <span>
#include <tuple>

namespace {

using Port = CMidiPortNameManager::Port;
using Device = CMidiPortNameManager::Device;

constexpr char notAssigned[] = "Not Assigned";

// How a driver names what belongs to an instrument. The first group of a pattern is the instrument's number;
// the first instrument may do without.
struct NameScheme {
    NameScheme(const char* input, const char* output, const char* maker = "", const char* beforePort = "",
               const char* device = "")
        : ports{wholeName(input), wholeName(output)}, device(wholeName(device)), maker(maker),
          beforePort(beforePort) {}

    static QRegularExpression wholeName(const char* pattern) {
        return QRegularExpression(QRegularExpression::anchoredPattern(QString(pattern)));
    }

    std::array<QRegularExpression, 2> ports; // inputs and outputs

    // A device is called like its ports, without the maker and what stands before the port's number.
    QRegularExpression device;
    QRegularExpression maker;
    QString beforePort;
};

std::span<const NameScheme> deviceSchemes() {
    constexpr char single[] = "VELTRIX Sonorak(?: ([0-9]+))? Port[1-5]";
    // Both halves may have a number, but only the second is captured, since sortByScheme() takes
    // group 1 for the instrument's.
    constexpr char twice[] = "VELTRIX Sonorak(?: [0-9]+)? VELTRIX Sonorak(?: ([0-9]+))? Port[1-5]";
    constexpr char numbered[] = "(?:([0-9]+)- )?Veltrix Sonorak-[1-5]";
    static const NameScheme schemes[] = {
        {single, single, "^VELTRIX ", " Port", "Sonorak(?: ([0-9]+))?"},
        {twice, twice, "^VELTRIX Sonorak( [0-9]+)? VELTRIX ", " Port", "Sonorak(?: ([0-9]+))?"},
        {numbered, numbered, "Veltrix ", "-", "(?:([0-9]+)- )?Sonorak"},
        {"VELTRIX USB IN ([0-9]+)-[1-5]", "VELTRIX USB OUT ([0-9]+)-[1-5]", " (IN|OUT)", "-",
         "VELTRIX USB ([0-9]+)"},
    };
    return schemes;
}

// Over a network, an instrument is one port.
std::span<const NameScheme> networkSchemes() {
    constexpr char plain[] = "Sonorak(?: ([0-9]+))?";
    constexpr char main[] = "Sonorak(?:\\(([0-9]+)\\))? Main";
    static const NameScheme schemes[] = {{plain, plain}, {main, main}};
    return schemes;
}

// Sorts by the first scheme that knows a name, then by instrument. Other names keep their order, and the
// first entry its place.
template <typename Entry, typename PatternOf>
void sortByScheme(std::vector<Entry>& entries, std::span<const NameScheme> schemes, PatternOf patternOf) {
    // The key is the scheme's position, the instrument's number and the name, so "VELTRIX Sonorak
    // Port2" counts as instrument 1 and precedes "VELTRIX Sonorak 2 Port1". Names that fit no
    // scheme share one key behind all others, which lets the stable sort keep their order.
    const auto rank = [&](const Entry& entry) {
        for (std::size_t i = 0; i < schemes.size(); ++i) {
            const auto match = patternOf(schemes[i]).match(entry.name);
            const int number = match.hasCaptured(1) ? match.captured(1).toInt() : 1;
            if (match.hasMatch()) return std::tuple(i, number, entry.name);
        }
        return std::tuple(schemes.size(), 0, QString());
    };
    // Needs at least one entry, or begin() + 1 would lie outside the list. refresh() puts "Not
    // Assigned" in first.
    std::ranges::stable_sort(entries.begin() + 1, entries.end(), {}, rank);
}

std::vector<Device> findDevices(const NameScheme& scheme, const std::array<std::vector<Port>, 2>& ports) {
    std::vector<Device> devices;
    for (const bool output : {false, true}) {
        for (std::size_t i = 0; i < ports[output].size(); ++i) {
            QString name = ports[output][i].name;
            if (!scheme.ports[output].match(name).hasMatch()) continue;
            const int number = name.back().digitValue();
            // Inputs and outputs must come to the same name to meet in one device: "VELTRIX USB IN
            // 3-1" and "VELTRIX USB OUT 3-1" both end as "VELTRIX USB 3". The port's digit is cut
            // off here, so it was read before.
            name = name.remove(scheme.maker).chopped(scheme.beforePort.size() + 1);
            auto device = std::ranges::find(devices, name, &Device::name);
            if (device == devices.end()) device = devices.insert(device, {name, {-1, -1}, {-1, -1}});
            auto& positions = output ? device->outputs : device->inputs;
            // Ports other than 1 and 4 only make the device known. Positions count in the host's
            // order, where 0 is "Not Assigned".
            if (number == 1) positions[0] = static_cast<int>(i);
            if (number == 4) positions[1] = static_cast<int>(i);
        }
    }
    // One position left at -1 is enough for the mark. A marked name no longer fits the scheme's
    // device pattern, so the sort in refresh() puts it behind the complete devices.
    for (Device& device : devices)
        if (std::ranges::min(device.inputs) < 0 || std::ranges::min(device.outputs) < 0)
            device.name.prepend("! ");
    return devices;
}

} // namespace

CMidiPortNameManager::CMidiPortNameManager(const IMemAPI& memAPI) : m_memAPI(memAPI) {}

void CMidiPortNameManager::refresh() {
    const auto* accessor = dynamic_cast<IMIDIPortAccessor*>(m_memAPI.MAPI_ioProxy(0));
    if (!accessor) return;

    // These names follow the values of Order, which ports() uses as an index, so the two must stay
    // in step.
    auto& [host, instrumentFirst, networkFirst] = m_ports;
    for (const bool output : {false, true}) {
        TMIDIPortList list;
        TMIDITransport::MIDIPorts(accessor, output, &list);
        host[output] = {{notAssigned, {}}};
        for (TMIDIPort& port : list) {
            port.name.remove(output ? "<[Out]>" : "<[Inp]>");
            if (!port.name.isEmpty()) host[output].push_back({port.name, port.id});
        }
        const auto pattern = [&](const NameScheme& scheme) { return scheme.ports[output]; };
        instrumentFirst[output] = networkFirst[output] = host[output];
        sortByScheme(instrumentFirst[output], deviceSchemes(), pattern);
        sortByScheme(networkFirst[output], networkSchemes(), pattern);
    }

    // Its positions are all 0, which leads to the "Not Assigned" port in the host's order.
    m_devices = {{notAssigned}};
    for (const NameScheme& scheme : deviceSchemes())
        std::ranges::move(findDevices(scheme, host), std::back_inserter(m_devices));
    sortByScheme(m_devices, deviceSchemes(), [](const NameScheme& scheme) { return scheme.device; });
}

QStringList CMidiPortNameManager::deviceNames() const {
    QStringList names;
    for (const Device& device : m_devices) names += device.name;
    return names;
}

const std::vector<Port>& CMidiPortNameManager::ports(bool output, Order order) const {
    return m_ports[static_cast<std::size_t>(order)][output];
}

QStringList CMidiPortNameManager::portNames(bool output, Order order) const {
    QStringList names;
    for (const Port& port : ports(output, order)) names += port.name;
    return names;
}

QStringList CMidiPortNameManager::displayPortNames(bool output, Order order) const {
    QStringList names = portNames(output, order);
    for (QString& name : names) name = displayName(name);
    return names;
}

int CMidiPortNameManager::indexOfPort(const QUuid& id, bool output, Order order) const {
    const auto& list = ports(output, order);
    const auto port = std::ranges::find(list, id, &Port::id);
    return port != list.end() ? static_cast<int>(port - list.begin()) : -1;
}

QUuid CMidiPortNameManager::resolvePortId(const QUuid& id, const QString& name, bool output) const {
    // A null id is found too, at "Not Assigned", and comes back without a look at the name.
    if (indexOfPort(id, output) >= 0) return id;
    const auto& list = ports(output);
    const auto port = std::ranges::find(list, name, &Port::name);
    return port != list.end() ? port->id : QUuid();
}

QString CMidiPortNameManager::displayName(const QString& name) {
    static const QRegularExpression twice("^([0-9]+- )?(?i:VELTRIX) (.+) ([0-9]+- )?(?i:VELTRIX) (.+)$");
    static const QRegularExpression once("^([0-9]+- )?(?i:VELTRIX) (.+)$");
    static const QRegularExpression kept("^VELTRIX USB (IN|OUT) [0-9]+-[1-4]$");

    // The first half goes only if the second repeats its device and number: "VELTRIX Sonorak
    // VELTRIX Sonorak Port1" becomes "Sonorak Port1".
    QString shortened = name;
    if (const auto match = twice.match(name); match.hasMatch() && match.captured(1) == match.captured(3) &&
                                              match.captured(4).startsWith(match.captured(2)))
        shortened = match.captured(1) + match.captured(4);
    // Must come before the maker is removed: "VELTRIX USB IN 1-2" stays whole, while "2- Veltrix
    // Sonorak-1" goes on and becomes "2- Sonorak-1".
    if (kept.match(shortened).hasMatch()) return shortened;
    const auto match = once.match(shortened);
    return match.hasMatch() ? match.captured(1) + match.captured(2) : shortened;
}
