#include "syssrv/modelsrv/modelroot.h"

#include "syssrv/evtsrv/eventportmanager.h"

#include <algorithm>

namespace ModelSrv {

using EvtSrv::EvtBehave_CanDelay;
using EvtSrv::EvtBehave_Void;

namespace {

constexpr std::uint32_t UnsubscribeTerm = 1000;
constexpr std::uint32_t UnsubscribeTermOverNetwork = 3000;

} // namespace

ModelRoot::ModelRoot(EvtSrv::EventPortManager* manager) : ModelNode(nullptr, nullptr), EventPort(manager) {}

ModelRoot::~ModelRoot() {
    ModelRoot::stop(true);
}

void ModelRoot::createMemory(bool dynamic, EvtSrv::MemoryAdapter* adapter, bool create) {
    m_dynamicMemory = dynamic;
    const auto size = getMemorySize(ModelPartIndex_All);
    if (dynamic)
        m_memoryPool = std::make_unique<EvtSrv::DynamicMemoryPool>(adapter, size, create, true, 0);
    else
        m_memoryPool = std::make_unique<EvtSrv::StaticMemoryPool>(adapter, size, create, false, 0);
    init(m_memoryPool->allocate(size));
}

std::uint32_t ModelRoot::startAsServer(const char* name, bool dynamic, EvtSrv::MemoryAdapter* adapter) {
    std::unique_ptr<EvtSrv::MemoryAdapter> memory(adapter);
    stop(true);
    const auto result = makePublic(name, nullptr);
    createMemory(dynamic, memory ? memory.release() : EvtSrv::MemoryPool::SharedMemory(), true);
    m_roleFlags |= Role_Server;
    return result;
}

std::uint32_t ModelRoot::startAsLocalServer(const char* name, bool dynamic) {
    stop(true);
    if (auto* manager = getEventPortManager()) manager->addPort(this, name ? name : getServerPortName());
    createMemory(dynamic, EvtSrv::MemoryPool::HeapMemory(), true);
    m_roleFlags |= Role_Server | Role_Local;
    return ModelRes_Success;
}

std::uint32_t ModelRoot::startAsLocalClient(bool dynamic) {
    stop(!(m_roleFlags & Role_OwnMemory));
    if (!m_memoryPool) createMemory(dynamic, EvtSrv::MemoryPool::HeapMemory(), true);
    m_dynamicMemory = dynamic;
    m_roleFlags |= Role_Client | Role_Local | Role_OwnMemory;
    return ModelRes_Success;
}

std::uint32_t ModelRoot::startAsClient(const char* serverName, std::uint32_t cachePeriod,
                                       std::uint32_t conBehave) {
    const bool ownMemory = m_roleFlags & Role_OwnMemory;
    stop(!ownMemory);

    MemoryHolder request;
    request.write(m_subscriberId);
    request.write(ownMemory ? cachePeriod : CachePeriod_Stop);
    MemoryHolder reply;
    const auto result = connect(serverName, nullptr, &request, &reply, conBehave);
    if (result != ModelRes_Success) return result;

    m_portInfos[SubscriberId_Server] = PortInfo{};
    if (!ownMemory) {
        if (m_carrierKind != EvtSrv::CarrierKind_Direct)
            init(nullptr); // every read goes to the server, whose memory stays in its process
        else if (!m_memoryPool)
            bindToServerMemory(reply);
    }
    m_roleFlags |= Role_Client;
    connect(this);
    return result;
}

void ModelRoot::bindToServerMemory(MemoryHolder& reply) {
    const bool dynamic = reply.read<std::uint32_t>() != 0;
    m_subscriberId = reply.read<std::uint16_t>();
    createMemory(dynamic, EvtSrv::MemoryPool::DeserializeMemory(reply), false);
}

std::uint32_t ModelRoot::stop(bool finish) {
    const bool local = m_roleFlags & Role_Local;
    std::uint32_t result = ModelRes_Success;
    if (m_roleFlags & Role_Server) {
        if (!local)
            result = makeLocal(nullptr);
        else if (auto* manager = getEventPortManager())
            manager->removeFurtherName(this);
    } else if (m_roleFlags & Role_Client) {
        if (!local) {
            disconnect(this);
            result = disconnect(nullptr, nullptr);
        }
    } else {
        return ModelRes_DoNothing;
    }
    if (isServer())
        for (const auto& [subscriber, info] : m_portInfos) notifyDisconnectionFromClient(subscriber);
    m_roleFlags &= ~(Role_Server | Role_Client | Role_Local);
    m_portInfos.clear();
    m_cachingClientSum = 0;
    if (finish && m_memoryPool) {
        fin();
        m_memoryPool.reset();
        m_roleFlags &= ~Role_OwnMemory;
    }
    return result;
}

ModelRoot* ModelRoot::getModelClientProxy(EvtSrv::EventPortManager* manager, const char* name) {
    const auto isModel = [](EventPort* port) { return dynamic_cast<ModelRoot*>(port) != nullptr; };
    auto* model = static_cast<ModelRoot*>(manager->getServerOrClientPort(name, isModel));
    if (model) model->increaseReferenceCount();
    return model;
}

void ModelRoot::releaseModel(ModelRoot* model) {
    model->decreaseReferenceCount();
    if (!model->isNoReferenceCount()) return;
    model->stop(true);
    delete model;
}

bool ModelRoot::isCompletedUnsubscribe() const {
    return m_activeTerm > (isOverNetwork() ? UnsubscribeTermOverNetwork : UnsubscribeTerm);
}

ModelRoot::PortInfo* ModelRoot::getPortInfo(std::uint16_t subscriber) {
    const auto found = m_portInfos.find(subscriber);
    return found == m_portInfos.end() ? nullptr : &found->second;
}

std::uint32_t ModelRoot::sendEventToClient(std::uint32_t portIndex, std::uint32_t type, MemoryHolder* holder,
                                           MemoryHolder* reply, std::uint32_t behave) {
    return m_sendEventToClientEnabled ? sendClientPort(portIndex, type, holder, reply, behave)
                                      : ModelRes_DoNothing;
}

std::uint32_t ModelRoot::sendEventToServer(std::uint32_t type, MemoryHolder* holder, MemoryHolder* reply,
                                           std::uint32_t behave) {
    return m_sendEventToServerEnabled ? sendServerPort(type, holder, reply, behave) : ModelRes_DoNothing;
}

// Sends to the part's subscribers that meet the condition. One that leaves meanwhile hears no more.
template <typename Condition>
std::uint32_t ModelRoot::sendToSubscribers(ModelPart* part, std::uint32_t type, MemoryHolder& event,
                                           std::uint32_t behave, Condition condition) {
    const auto* subscribers = part->getSubscriberIds();
    if (!subscribers || subscribers->empty()) return ModelRes_Success;
    const auto count = subscribers->size();
    ValueBuffer copy(static_cast<std::uint32_t>(count * sizeof(std::uint16_t)));
    auto* ids = static_cast<std::uint16_t*>(copy.get());
    std::copy(subscribers->begin(), subscribers->end(), ids);

    std::uint32_t result = ModelRes_Success;
    for (std::size_t i = 0; i < count; ++i) {
        const auto* now = part->getSubscriberIds();
        if (std::find(now->begin(), now->end(), ids[i]) == now->end() || !condition(ids[i])) continue;
        result = sendToSubscriber(ids[i], type, event, behave);
    }
    return result;
}

std::uint32_t ModelRoot::sendToSubscriber(std::uint16_t subscriber, std::uint32_t type, MemoryHolder& event,
                                          std::uint32_t behave) {
    const auto* info = getPortInfo(subscriber);
    return info ? sendEventToClient(info->portIndex, type, &event, nullptr, behave) : ModelRes_UnknownError;
}

std::uint32_t ModelRoot::sendUpdateToClient(ModelPart* part, const void* value, std::uint16_t index,
                                            std::uint16_t subscriber) {
    if (part->getSubscriberSum() == 0) return ModelRes_Success;
    Request event(*this, part);
    event.write(index);
    part->encode(event, value, index);
    if (subscriber != SubscriberId_Void)
        return sendToSubscriber(subscriber, EvtTyp_Model_Update, event, EvtBehave_CanDelay);
    return sendToSubscribers(part, EvtTyp_Model_Update, event, EvtBehave_CanDelay,
                             [](std::uint16_t id) { return id != SubscriberId_Server; });
}

std::uint32_t ModelRoot::sendEventToClient(ModelPart* part, std::uint32_t eventType) {
    Request event(*this, part);
    return sendToSubscribers(part, eventType, event, EvtBehave_CanDelay,
                             [](std::uint16_t id) { return id != SubscriberId_Server; });
}

std::uint32_t ModelRoot::increaseToClient(ModelPart* part, std::uint16_t index, std::uint32_t value,
                                          std::uint16_t subscriber, std::uint16_t exceptSubscriber) {
    Request event(*this, part);
    event.write(index);
    event.write(value);
    if (subscriber != SubscriberId_Void)
        return sendToSubscriber(subscriber, EvtTyp_Model_IncreaseToClient, event, EvtBehave_Void);
    return sendToSubscribers(part, EvtTyp_Model_IncreaseToClient, event, EvtBehave_Void,
                             [&](std::uint16_t id) { return id != exceptSubscriber; });
}

std::uint32_t ModelRoot::decreaseToClient(ModelPart* part, std::uint16_t index) {
    Request event(*this, part);
    event.write(index);
    return sendToSubscribers(part, EvtTyp_Model_DecreaseToClient, event, EvtBehave_Void,
                             [](std::uint16_t) { return true; });
}

// 0 asks for a new id; 0xFFFE and 0xFFFF have meanings of their own.
std::uint16_t ModelRoot::newSubscriberId() {
    do ++m_subscriberId;
    while (m_subscriberId == 0 || m_subscriberId >= SubscriberId_Server ||
           m_portInfos.contains(m_subscriberId));
    return m_subscriberId;
}

std::uint32_t ModelRoot::receiveConnection(const char* clientName, MemoryHolder* holder,
                                           MemoryHolder* reply) {
    const auto result = EventPort::receiveConnection(clientName, holder, reply);
    const auto portIndex = getClientPortIndex(clientName);
    if (portIndex == EvtSrv::EvtPortIndex_Max) return result;
    for (auto& [id, info] : m_portInfos)
        if (info.portIndex >= portIndex) ++info.portIndex;

    auto subscriber = holder->read<std::uint16_t>();
    if (subscriber == 0 || subscriber >= SubscriberId_Server || m_portInfos.contains(subscriber))
        subscriber = newSubscriberId();
    const auto cachePeriod = holder->read<std::int32_t>();
    if (cachePeriod == -1) {
        if (reply && m_memoryPool) {
            reply->write(std::uint32_t{m_dynamicMemory});
            reply->write(subscriber);
            EvtSrv::MemoryPool::SerializeMemory(m_memoryPool.get(), *reply);
        }
    } else {
        ++m_cachingClientSum;
        for (auto& [id, info] : m_portInfos) info.elapsed = 0;
    }
    m_portInfos[subscriber] = {portIndex, cachePeriod, 0};
    notifyConnectionFromClient(subscriber);
    return result;
}

void ModelRoot::receiveDisconnection(const char* clientName, MemoryHolder* holder) {
    EventPort::receiveDisconnection(clientName, holder);
    const auto portIndex = getClientPortIndex(clientName);
    std::uint16_t subscriber = SubscriberId_Void;
    if (portIndex != EvtSrv::EvtPortIndex_Max) {
        subscriber = findSubscriber(clientName);
        if (const auto* info = getPortInfo(subscriber); info && info->cachePeriod != -1) --m_cachingClientSum;
        m_portInfos.erase(subscriber);
        for (auto& [id, info] : m_portInfos)
            if (info.portIndex > portIndex) --info.portIndex;
    }
    notifyDisconnectionFromClient(subscriber);
}

std::uint16_t ModelRoot::findSubscriber(const char* clientName) {
    const auto portIndex = getClientPortIndex(clientName);
    const auto found = std::find_if(m_portInfos.begin(), m_portInfos.end(),
                                    [&](const auto& entry) { return entry.second.portIndex == portIndex; });
    return portIndex == EvtSrv::EvtPortIndex_Max || found == m_portInfos.end() ? SubscriberId_Void
                                                                               : found->first;
}

void ModelRoot::finishActiveTerm(int elapsed) {
    m_activeTerm += static_cast<std::uint32_t>(elapsed);
    if (m_cachingClientSum == 0) return;
    bool due = false;
    for (auto& [id, info] : m_portInfos) {
        if (info.cachePeriod == -1) continue;
        info.elapsed += static_cast<std::uint32_t>(elapsed);
        due = due || info.elapsed >= static_cast<std::uint32_t>(info.cachePeriod);
    }
    if (!due) return;

    Request event(*this, this);
    event.write(ModelPartIndex_All);
    event.write(false);
    writeTo(event, ModelPartIndex_All);
    std::vector<std::uint16_t> caching;
    for (const auto& [id, info] : m_portInfos)
        if (info.cachePeriod != -1) caching.push_back(id);
    for (const auto id : caching) {
        auto* info = getPortInfo(id);
        if (!info) continue;
        info->elapsed = 0;
        sendEventToClient(info->portIndex, EvtTyp_Model_DeserializeFromHolder, &event, nullptr,
                          EvtBehave_Void);
    }
}

} // namespace ModelSrv
