/*
 * Connections are made in two stages: connect() and disconnect() only write a 1 or 0 into the
 * shared model, and the patcher that owns the source port acts on it when its updater hears of the
 * change. The model is addressed by source group, source port and sink group, and each such entry
 * holds one status for each sink port. Groups appear there by their place in the lists of groups,
 * so ids are translated on the way in and back again in the updater. watch() decides which entries
 * the updater hangs on, and has to run after each change of the own source ports or the
 * subscriptions.
 */
#include "syssrv/strmsrv/patcher.h"

#include "syssrv/strmsrv/streammodel.h"
#include "syssrv/strmsrv/streamport.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace StrmSrv {

namespace {

using PortInfos = Patcher::PortInfos;

// N comes from the table itself, so the check fits whichever one is passed. For the three stream
// types, place 3 gives an empty name instead of a read past the end.
template <std::size_t N>
const char* nameAt(const char* const (&table)[N], std::uint32_t place) {
    return place < N ? table[place] : "";
}

// The model knows a group by its place in the list: with the groups 5 and 7, id 7 becomes 1. An id
// that isn't listed becomes ModelPartId_Void, which callers also use to test whether a group
// exists.
std::uint16_t placeOf(const PortInfos& groups, std::uint16_t groupId) {
    const auto found = std::ranges::find(groups, groupId, &Patcher::_PortInfo::groupId);
    return found == groups.end() ? ModelSrv::ModelPartId_Void : found - groups.begin();
}

// In a list of groups, `port` is the number of ports. The model is built with one port count for
// all groups of a side, so groups of 16 and 1 ports both get 16 places. An empty list gives 0.
std::uint16_t largestOf(const PortInfos& groups) {
    const auto largest = std::ranges::max_element(groups, {}, &Patcher::_PortInfo::port);
    return largest == groups.end() ? 0 : largest->port;
}

// The layout is a 32-bit count, then for each group its id and its port count in 16 bits each.
// readGroups() depends on exactly these widths and this order.
void writeGroups(EvtSrv::MemoryHolder& holder, const PortInfos& groups) {
    holder.write(static_cast<std::uint32_t>(groups.size()));
    for (const auto& group : groups) {
        holder.write(group.groupId);
        holder.write(group.port);
    }
}

PortInfos readGroups(EvtSrv::MemoryHolder& holder) {
    PortInfos groups;
    // The loop also ends with the data, so a count that is larger than what follows doesn't keep
    // it running.
    for (auto rest = holder.read<std::uint32_t>(); rest > 0 && !holder.isEnd(); --rest) {
        const auto groupId = holder.read<std::uint16_t>();
        groups.push_back({groupId, holder.read<std::uint16_t>()});
    }
    return groups;
}

// All statuses are fetched in one call into a buffer of their exact number, so that the index of a
// value is the number of the sink port.
std::vector<std::uint8_t> valuesOf(PortStatuses& statuses) {
    std::vector<std::uint8_t> values(statuses.getElementSum());
    statuses.getValue(values.data(), ModelSrv::ModelPartIndex_All, false);
    return values;
}

} // namespace

Patcher::Patcher(EvtSrv::EventPortManager* manager, std::uint32_t streamType, PortInfos sources,
                 PortInfos sinks)
    : EventPort(manager), m_isServer(true), m_streamType(streamType), m_sourceGroups(std::move(sources)),
      m_sinkGroups(std::move(sinks)) {
    // The model gets its size from the group lists, which the initializers have filled by now. It
    // is started before the port becomes public, so a client that connects there and then asks for
    // the model doesn't come too early.
    auto* model = createModel();
    model->startAsServer(nameAt(StreamModelNameTable, streamType), false, nullptr);
    m_model = model;
    makePublic(nameAt(PatcherPortNameTable, streamType), nullptr);
}

Patcher::Patcher(EvtSrv::EventPortManager* manager, std::uint32_t streamType)
    : EventPort(manager), m_isServer(false), m_streamType(streamType) {
    EvtSrv::MemoryHolder reply;
    const auto connected = EventPort::connect(nameAt(PatcherPortNameTable, streamType), nullptr, nullptr,
                                              &reply, EvtSrv::ConBehave_Void);
    // m_model stays null here, and that is the sign by which the other methods answer
    // StrmRes_CanNotConnect.
    if (connected != StrmRes_Success) return;
    // The lists come in the order in which receiveConnection() writes them, sources first. They
    // have to be read before createModel(), which takes the model's size from them.
    m_sourceGroups = readGroups(reply);
    m_sinkGroups = readGroups(reply);
    const auto* name = nameAt(StreamModelNameTable, streamType);
    m_model = ModelSrv::ModelRoot::getModelClientProxy(manager, name);
    if (m_model) return;
    auto* model = createModel();
    // Only a model that has started is kept. Otherwise its reference is given back, and the
    // patcher is left as one without a server.
    if (model->startAsClient(name, ModelSrv::ModelRoot::CachePeriod_Stop, EvtSrv::ConBehave_Void) ==
        ModelSrv::ModelRes_Success)
        m_model = model;
    else
        ModelSrv::ModelRoot::releaseModel(model);
}

Patcher::~Patcher() {
    // Both calls still work on the model, so it is released last. With no subscriptions and no
    // groups left, watch() has taken the updater off every entry before the updater is destroyed.
    // Overrides in derived classes no longer run at this point.
    Patcher::unsubscribeGroup(false, 0);
    Patcher::removeGroup(false, 0);
    if (m_model) ModelSrv::ModelRoot::releaseModel(m_model);
}

// It counts its references, so nobody else owns it.
ModelSrv::ModelRoot* Patcher::createModel() {
    return new StreamModel(getEventPortManager(), static_cast<std::uint16_t>(m_sourceGroups.size()),
                           largestOf(m_sourceGroups), static_cast<std::uint16_t>(m_sinkGroups.size()),
                           largestOf(m_sinkGroups));
}

std::string Patcher::makeStreamPortName(std::uint32_t streamType, std::uint16_t groupId, std::uint16_t port,
                                        bool sink) {
    // Type 0, group 6, port 3 and a sink give "MIDI_Channel_3_Snk". The port number isn't checked,
    // and `sink` itself is the index of the last part. Both ends build names here, so a source can
    // reach a sink in another process without knowing more than its numbers.
    if (streamType >= std::size(StreamTypeNameTable) || groupId >= std::size(GroupNameTable)) return {};
    return std::string(StreamTypeNameTable[streamType]) + "_" + GroupNameTable[groupId] + "_" +
           std::to_string(port) + "_" + StreamPortKindNameTable[sink];
}

std::uint32_t Patcher::connect(std::uint16_t sourceGroupId, std::uint16_t sourcePort,
                               std::uint16_t sinkGroupId, std::uint16_t sinkPort) {
    return write({sourceGroupId, sourcePort}, {sinkGroupId, sinkPort}, 1);
}

std::uint32_t Patcher::disconnect(std::uint16_t sourceGroupId, std::uint16_t sourcePort,
                                  std::uint16_t sinkGroupId, std::uint16_t sinkPort) {
    return write({sourceGroupId, sourcePort}, {sinkGroupId, sinkPort}, 0);
}

// No stream port is touched here. The source port follows once the updater of its patcher hears of
// the new status, so success means that the model has been written, not that the ports are joined.
std::uint32_t Patcher::write(const _PortInfo& source, const _PortInfo& sink, std::uint8_t status) {
    if (!m_model) return StrmRes_CanNotConnect;
    auto* statuses = getStreamModelStatuses(source.groupId, source.port, sink.groupId);
    if (!statuses || sink.port >= statuses->getElementSum()) return StrmRes_InvalidId;
    statuses->setValue(&status, sink.port, false);
    return StrmRes_Success;
}

bool Patcher::isConnected(std::uint16_t sourceGroupId, std::uint16_t sourcePort, std::uint16_t sinkGroupId,
                          std::uint16_t sinkPort) const {
    auto* statuses = getStreamModelStatuses(sourceGroupId, sourcePort, sinkGroupId);
    // The status starts as 0, so an unknown group or port, or a patcher without a model, counts as
    // not connected.
    std::uint8_t status = 0;
    if (statuses && sinkPort < statuses->getElementSum()) statuses->getValue(&status, sinkPort, false);
    return status == 1;
}

PortStatuses* Patcher::getStreamModelStatuses(std::uint16_t sourceGroupId, std::uint16_t sourcePort,
                                              std::uint16_t sinkGroupId) const {
    if (!m_model) return nullptr;
    return StreamModel::getStatuses(*m_model, placeOf(m_sourceGroups, sourceGroupId), sourcePort,
                                    placeOf(m_sinkGroups, sinkGroupId));
}

// Calls the operation with the ids of a source port and a sink group, and the statuses between them.
template <typename Operation>
void Patcher::forEachStatuses(Operation operation) const {
    // Every source group is walked up to the largest port count, not its own, as the model has
    // places for that many. Two source groups, at most 4 ports and 3 sink groups make up to 24
    // calls.
    const auto portSum = largestOf(m_sourceGroups);
    for (const auto& source : m_sourceGroups)
        for (std::uint16_t port = 0; port < portSum; ++port)
            for (const auto& sink : m_sinkGroups)
                if (auto* statuses = getStreamModelStatuses(source.groupId, port, sink.groupId))
                    operation(_PortInfo{source.groupId, port}, sink.groupId, *statuses);
}

// The model is ordered by source, so finding the sources of one sink means going through all
// entries. The check against the largest sink group keeps `sinkPort` inside each list of values.
std::uint32_t Patcher::getConnectSourcePorts(std::uint16_t sinkGroupId, std::uint16_t sinkPort,
                                             PortInfos& out) const {
    if (!m_model) return StrmRes_CanNotConnect;
    if (placeOf(m_sinkGroups, sinkGroupId) == ModelSrv::ModelPartId_Void) return StrmRes_InvalidId;
    if (sinkPort >= largestOf(m_sinkGroups)) return StrmRes_InvalidId;
    forEachStatuses([&](const _PortInfo& source, std::uint16_t sink, PortStatuses& statuses) {
        if (sink == sinkGroupId && valuesOf(statuses)[sinkPort] == 1) out.push_back(source);
    });
    return StrmRes_Success;
}

std::uint32_t Patcher::getConnectSinkPorts(std::uint16_t sourceGroupId, std::uint16_t sourcePort,
                                           PortInfos& out) const {
    if (!m_model) return StrmRes_CanNotConnect;
    if (placeOf(m_sourceGroups, sourceGroupId) == ModelSrv::ModelPartId_Void) return StrmRes_InvalidId;
    if (sourcePort >= largestOf(m_sourceGroups)) return StrmRes_InvalidId;
    for (const auto& sink : m_sinkGroups) {
        // The checks above have placed the group and the port within the model, and the sink
        // groups come from the patcher's own list, so the entry is used without a test for null.
        auto* statuses = getStreamModelStatuses(sourceGroupId, sourcePort, sink.groupId);
        const auto values = valuesOf(*statuses);
        for (std::uint16_t port = 0; port < values.size(); ++port)
            if (values[port] == 1) out.push_back({sink.groupId, port});
    }
    return StrmRes_Success;
}

std::uint32_t Patcher::addGroup(bool sink, std::uint16_t groupId, const std::vector<StreamPort*>& ports,
                                bool ownsPorts) {
    if (!m_model) return StrmRes_CanNotConnect;
    if (!hasRoom(sink, groupId, ports.size())) return StrmRes_InvalidId;
    // A group that is refused leaves the old one as it was, because the room is checked before the
    // old one goes. The new group starts empty, and openPort() numbers the ports in the order of
    // the list.
    if (findGroup(sink, groupId) != m_groups.end()) removeGroup(sink, groupId);
    m_groups.push_back({sink, groupId, {}, ownsPorts});
    for (auto* port : ports) openPort(sink, groupId, port);
    return announce(EvtTyp_Stream_Add_Group, sink, groupId, static_cast<std::uint16_t>(ports.size()));
}

std::uint32_t Patcher::addPort(bool sink, std::uint16_t groupId, StreamPort* port) {
    if (!m_model) return StrmRes_CanNotConnect;
    const auto group = findGroup(sink, groupId);
    if (group == m_groups.end()) return StrmRes_InvalidId;
    // The sum is taken before the port goes in. With 3 ports there, the new one gets number 3 and
    // the announcement says 4.
    const auto portSum = group->ports.size() + 1;
    if (!hasRoom(sink, groupId, portSum)) return StrmRes_InvalidId;
    openPort(sink, groupId, port);
    return announce(EvtTyp_Stream_Add_Port, sink, groupId, static_cast<std::uint16_t>(portSum));
}

// The limit is the largest group of that side, since the model has as many places for each group.
// A sum of 0 asks only whether the group is known, as subscribeGroup() does.
bool Patcher::hasRoom(bool sink, std::uint16_t groupId, std::size_t portSum) const {
    const auto& groups = sink ? m_sinkGroups : m_sourceGroups;
    return placeOf(groups, groupId) != ModelSrv::ModelPartId_Void && portSum <= largestOf(groups);
}

// Gives the group a further port, which takes part in the connections that the model has for it.
void Patcher::openPort(bool sink, std::uint16_t groupId, StreamPort* port) {
    auto& ports = findGroup(sink, groupId)->ports;
    const auto number = static_cast<std::uint16_t>(ports.size());
    ports.push_back(port);
    if (sink) {
        // The name has to be public before the statuses are written again below, since that makes
        // the sources connect to it.
        port->makePublic(makeStreamPortName(m_streamType, groupId, number, true).c_str(), nullptr);
        // The sources have lost the port that stood here before, or have never found one.
        PortInfos sources;
        getConnectSourcePorts(groupId, number, sources);
        constexpr std::uint8_t Connected = 1;
        for (const auto& each : sources)
            getStreamModelStatuses(each.groupId, each.port, groupId)->setValue(&Connected, number, true);
        return;
    }
    port->setGroupId(groupId);
    // The updater is hung on first, so a connection made meanwhile isn't missed. Those that the
    // model held before the port came are then carried out directly.
    watch();
    PortInfos sinks;
    getConnectSinkPorts(groupId, number, sinks);
    for (const auto& each : sinks) notifyConnect(groupId, number, each.groupId, each.port);
}

std::uint32_t Patcher::removeGroup(bool sink, std::uint16_t groupId) {
    if (!m_model) return StrmRes_CanNotConnect;
    std::uint32_t result = StrmRes_Success;
    for (;;) {
        // Group 0 takes whichever group is first until none is left. Any other id is found once,
        // and the next round ends the loop. If there was nothing to remove, the result is success.
        const auto found = groupId == 0 ? m_groups.begin() : findGroup(sink, groupId);
        if (found == m_groups.end()) return result;
        // A copy, because the entry in m_groups is erased before its ports are closed. Until then
        // the group stays listed, so a notifyDisconnect() set off by the writes still finds its
        // source ports.
        const auto group = *found;
        // First the connections go, with whatever still has to be said on them.
        forEachStatuses([&](const _PortInfo& source, std::uint16_t sinkGroup, PortStatuses& statuses) {
            if ((group.sink ? sinkGroup : source.groupId) != group.groupId) return;
            const auto values = valuesOf(statuses);
            for (std::uint16_t port = 0; port < values.size(); ++port)
                if (values[port] == 1) write(source, {sinkGroup, port}, 0);
        });
        // The group is searched again, as the calls made meanwhile may have changed m_groups and
        // with it the iterator.
        const auto left = findGroup(group.sink, group.groupId);
        if (left != m_groups.end()) m_groups.erase(left);
        // This has to follow the erasing, since watch() goes by what m_groups still holds. Ports
        // are deleted only after that, and only if the group owns them.
        watch();
        for (auto* port : group.ports) {
            if (group.sink)
                port->makeLocal(nullptr);
            else
                port->disconnect(nullptr, nullptr);
            if (group.ownsPorts) delete port;
        }
        result = announce(EvtTyp_Stream_Remove_Group, group.sink, group.groupId, 0);
    }
}

std::uint32_t Patcher::subscribeGroup(bool sink, std::uint16_t groupId) {
    if (!m_model) return StrmRes_CanNotConnect;
    if (!hasRoom(sink, groupId, 0)) return StrmRes_InvalidId;
    m_subscriptions.insert({sink, groupId});
    watch();
    return StrmRes_Success;
}

std::uint32_t Patcher::unsubscribeGroup(bool sink, std::uint16_t groupId) {
    if (!m_model) return StrmRes_CanNotConnect;
    // Here `sink` has no effect: subscriptions to source and sink groups are all dropped.
    if (groupId == 0)
        m_subscriptions.clear();
    else
        m_subscriptions.erase({sink, groupId});
    watch();
    return StrmRes_Success;
}

// Hangs the updater on the statuses of own source ports and subscribed groups, and takes it off all others.
void Patcher::watch() {
    forEachStatuses([&](const _PortInfo& source, std::uint16_t sinkGroup, PortStatuses& statuses) {
        const auto own = findGroup(false, source.groupId);
        // With 2 own ports in a source group, the entries of its ports 0 and 1 are wanted, and
        // that of port 2 only through a subscription to its source or sink group.
        const bool wanted = (own != m_groups.end() && source.port < own->ports.size()) ||
                            m_subscriptions.contains({false, source.groupId}) ||
                            m_subscriptions.contains({true, sinkGroup});
        // m_watched makes repeated calls harmless: the updater is added only when the entry is new
        // in the set, and removed only when it was there.
        if (wanted && m_watched.insert(&statuses).second)
            statuses.addUpdater(&m_updater, false, ModelSrv::ModelPartIndex_All);
        if (!wanted && m_watched.erase(&statuses) > 0) statuses.removeUpdater(&m_updater, false);
    });
    m_model->flush(0);
}

void Patcher::PatcherUpdater::update(ModelSrv::ModelPart* part, const std::uint8_t& value,
                                     std::uint16_t sinkPort) {
    // The part is the entry for one sink group; its parent is the source port, and the parent of
    // that is the source group. Their ids are places, so the lists turn them back into group ids.
    // Values other than 0 and 1 are passed over.
    const auto* port = part->getParentNode();
    const auto source = m_patcher.m_sourceGroups[port->getParentNode()->getId()].groupId;
    const auto sink = m_patcher.m_sinkGroups[part->getId()].groupId;
    if (value == 1) m_patcher.notifyConnect(source, port->getId(), sink, sinkPort);
    if (value == 0) m_patcher.notifyDisconnect(source, port->getId(), sink, sinkPort);
}

void Patcher::notifyConnect(std::uint16_t sourceGroupId, std::uint16_t sourcePort, std::uint16_t sinkGroupId,
                            std::uint16_t sinkPort) {
    const auto group = findGroup(false, sourceGroupId);
    // Subscriptions also bring news of ports that belong to other patchers, and for those there is
    // nothing to do here.
    if (group == m_groups.end() || sourcePort >= group->ports.size()) return;
    group->ports[sourcePort]->connect(
        makeStreamPortName(m_streamType, sinkGroupId, sinkPort, true).c_str(),
        makeStreamPortName(m_streamType, sourceGroupId, sourcePort, false).c_str(), nullptr, nullptr,
        EvtSrv::ConBehave_Void);
}

void Patcher::notifyDisconnect(std::uint16_t sourceGroupId, std::uint16_t sourcePort,
                               std::uint16_t sinkGroupId, std::uint16_t sinkPort) {
    const auto group = findGroup(false, sourceGroupId);
    if (group == m_groups.end() || sourcePort >= group->ports.size()) return;
    // Only the connection to this one sink is named, so the source port can keep its others.
    group->ports[sourcePort]->disconnect(
        makeStreamPortName(m_streamType, sinkGroupId, sinkPort, true).c_str(), nullptr);
}

// A source group and a sink group may have the same id, so both parts have to match.
std::vector<Patcher::Group>::iterator Patcher::findGroup(bool sink, std::uint16_t groupId) {
    return std::ranges::find_if(
        m_groups, [&](const Group& group) { return group.sink == sink && group.groupId == groupId; });
}

std::uint32_t Patcher::announce(std::uint32_t eventType, bool sink, std::uint16_t groupId,
                                std::uint16_t portSum) {
    // The server has no need to send itself an event. A client writes the fields in the order in
    // which receiveMain() reads them, and leaves out the port sum for a removal, where
    // notifyRemoveGroup() doesn't take one.
    if (m_isServer) return handleNews(eventType, sink, groupId, portSum);
    EvtSrv::MemoryHolder event;
    event.write<std::uint8_t>(sink);
    event.write(groupId);
    if (eventType != EvtTyp_Stream_Remove_Group) event.write(portSum);
    return sendServerPort(eventType, &event, nullptr, EvtSrv::EvtBehave_Void);
}

std::uint32_t Patcher::handleNews(std::uint32_t eventType, bool sink, std::uint16_t groupId,
                                  std::uint16_t portSum) {
    switch (eventType) {
    case EvtTyp_Stream_Add_Group:
        notifyAddGroup(sink, groupId, portSum);
        break;
    case EvtTyp_Stream_Add_Port:
        notifyAddPort(sink, groupId, portSum);
        break;
    case EvtTyp_Stream_Remove_Group:
        notifyRemoveGroup(sink, groupId);
        break;
    default:
        return StrmRes_DoNothing;
    }
    return StrmRes_Success;
}

std::uint32_t Patcher::receiveMain(const char*, std::uint32_t eventType, EvtSrv::MemoryHolder* holder,
                                   EvtSrv::MemoryHolder*) {
    // The fields are read in statements of their own, because C++ doesn't fix the order in which
    // the arguments of a call are evaluated. Only the last read may stand inside the call.
    const bool sink = holder->read<std::uint8_t>();
    const auto groupId = holder->read<std::uint16_t>();
    return handleNews(eventType, sink, groupId, holder->read<std::uint16_t>());
}

std::uint32_t Patcher::receiveConnection(const char* clientName, EvtSrv::MemoryHolder* holder,
                                         EvtSrv::MemoryHolder* reply) {
    const auto result = EventPort::receiveConnection(clientName, holder, reply);
    if (reply) {
        writeGroups(*reply, m_sourceGroups);
        writeGroups(*reply, m_sinkGroups);
    }
    return result;
}

} // namespace StrmSrv
