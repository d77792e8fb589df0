#include "syssrv/modelsrv/modelpart.h"

#include "platform/sharedmemory.h"
#include "syssrv/evtsrv/memoryholder.h"
#include "syssrv/modelsrv/modelroot.h"

#include <algorithm>
#include <cstring>

namespace ModelSrv {

ModelPart::ModelPart(ModelPart* parent, const char* name) : m_name(name) {
    if (parent) parent->add(this);
}

ModelPart::~ModelPart() {
    if (m_parentNode) m_parentNode->remove(this);
}

std::uint32_t ModelPart::init(void* memory) {
    m_memory = static_cast<std::uint8_t*>(memory);
    return memory ? getMemorySize(ModelPartIndex_All) : 0;
}

ModelRoot* ModelPart::getRoot() {
    ModelPart* top = this;
    while (top->m_parentNode) top = top->m_parentNode;
    return top->getClass() == ModelPartClass_Root ? static_cast<ModelRoot*>(top) : nullptr;
}

std::uint32_t ModelPart::addSubscriber(std::uint16_t subscriber) {
    if (!m_subscriberIds) m_subscriberIds = std::make_unique<std::vector<std::uint16_t>>();
    m_subscriberIds->push_back(subscriber);
    return ModelRes_Success;
}

std::uint32_t ModelPart::removeSubscriber(std::uint16_t subscriber) {
    if (!m_subscriberIds) return ModelRes_DoNothing;
    const auto found = std::find(m_subscriberIds->begin(), m_subscriberIds->end(), subscriber);
    if (found == m_subscriberIds->end()) return ModelRes_DoNothing;
    m_subscriberIds->erase(found);
    return ModelRes_Success;
}

void ModelPart::notifyDisconnectionFromClient(std::uint16_t subscriber) {
    if (m_subscriberIds) std::erase(*m_subscriberIds, subscriber);
}

std::uint32_t ModelPart::notifyIncreaseFromServer(std::uint16_t, std::uint32_t) {
    return ModelRes_DoNothing;
}

std::uint32_t ModelPart::notifyIncreaseFromClient(std::uint16_t, std::uint16_t&, std::uint32_t&) {
    return ModelRes_DoNothing;
}

bool ModelPart::isEqualMemory(const void* a, const void* b, std::uint16_t index) {
    return std::memcmp(a, b, getMemorySize(index)) == 0;
}

std::uint32_t ModelPart::copyMemory(void* destination, const void* source, std::uint16_t index) {
    const auto size = getMemorySize(index);
    std::memcpy(destination, source, size);
    return size;
}

std::uint32_t ModelPart::encode(MemoryHolder&, const void*, std::uint16_t) {
    return ModelRes_Success;
}
std::uint32_t ModelPart::decode(MemoryHolder&, void*, std::uint16_t) {
    return ModelRes_Success;
}
std::uint32_t ModelPart::toString(std::ostringstream&, const void*, std::uint16_t) {
    return ModelRes_Success;
}
std::uint32_t ModelPart::fromString(std::istringstream&, void*, std::uint16_t) {
    return ModelRes_Success;
}

std::uint32_t ModelPart::invert(void* value, std::uint16_t index) {
    const auto size = getMemorySize(index);
    auto* bytes = static_cast<std::uint8_t*>(value);
    std::reverse(bytes, bytes + size);
    return size;
}

std::uint32_t ModelPart::writeTo(std::ostringstream& stream, std::uint16_t index) {
    return m_memory ? toString(stream, getMemory(index), index) : ModelRes_DoNothing;
}

std::uint32_t ModelPart::writeTo(MemoryHolder& holder, std::uint16_t index) {
    return m_memory ? encode(holder, getMemory(index), index) : ModelRes_DoNothing;
}

std::uint32_t ModelPart::serialize(void* out, std::uint16_t index) {
    return m_memory ? copyMemory(out, getMemory(index), index) : 0;
}

std::uint32_t ModelPart::readFrom(std::istringstream& stream, std::uint16_t index, ModelRoot* root,
                                  bool force) {
    const auto size = getMemorySize(index);
    if (size == 0 || !m_memory) return ModelRes_DoNothing;
    ValueBuffer value(size);
    const auto result = fromString(stream, value.get(), index);
    if (result == ModelRes_Success) apply(value.get(), index, root, force);
    return result;
}

std::uint32_t ModelPart::readFrom(MemoryHolder& holder, std::uint16_t index, ModelRoot* root, bool force) {
    const auto size = getMemorySize(index);
    if (size == 0 || !m_memory) return ModelRes_DoNothing;
    ValueBuffer value(size);
    const auto result = decode(holder, value.get(), index);
    if (result == ModelRes_Success) apply(value.get(), index, root, force);
    return result;
}

std::uint32_t ModelPart::deserialize(const void* value, std::uint16_t index, ModelRoot* root, bool force) {
    const auto size = getMemorySize(index);
    if (size == 0 || !m_memory) return 0;
    ValueBuffer copy(size);
    std::memcpy(copy.get(), value, size);
    apply(copy.get(), index, root, force);
    return size;
}

void ModelPart::apply(void* value, std::uint16_t index, ModelRoot* root, bool force) {
    if (!correctMemory(value, index)) return;
    if (!force && isEqualMemory(value, getMemory(index), index)) return;
    copyMemory(getMemory(index), value, index);
    sendUpdate(value, index, root, SubscriberId_Void);
}

std::uint32_t ModelPart::sendUpdate(const void* value, std::uint16_t index, ModelRoot* root,
                                    std::uint16_t subscriber) {
    const auto* ids = getSubscriberIds();
    if (subscriber == SubscriberId_Server) {
        const bool subscribed = ids && std::find(ids->begin(), ids->end(), SubscriberId_Server) != ids->end();
        return subscribed ? update(value, index) : ModelRes_DoNothing;
    }
    if (subscriber == SubscriberId_Void) {
        const auto result = update(value, index);
        ids = getSubscriberIds();
        if (!ids || ids->empty() || (ids->size() == 1 && ids->front() == SubscriberId_Server)) return result;
    }
    return root ? root->sendUpdateToClient(this, value, index, subscriber) : ModelRes_StructureFailed;
}

std::uint32_t ModelPart::sendEvent(ModelRoot* root, std::uint32_t eventType) {
    const auto* ids = getSubscriberIds();
    if (!root || !ids) return ModelRes_DoNothing;
    if (std::find(ids->begin(), ids->end(), SubscriberId_Server) != ids->end()) {
        handleEvent(eventType);
        if (ids->size() <= 1) return ModelRes_Success;
    }
    return root->sendEventToClient(this, eventType);
}

std::uint32_t ModelPart::setToServer(const void* value, std::uint16_t index, ModelRoot* root, bool force) {
    if (!root) return ModelRes_StructureFailed;
    if (!root->isServer()) return root->setToServer(this, value, index, force);
    return deserialize(value, index, root, force) > 0 ? ModelRes_Success : ModelRes_StructureFailed;
}

std::uint32_t ModelPart::getFromServer(void* out, std::uint16_t index, ModelRoot* root, bool force) {
    if (!root) return ModelRes_StructureFailed;
    const bool local = root->isServer() || !force;
    if (local && serialize(out, index) > 0) return ModelRes_Success;
    return root->isServer() ? ModelRes_StructureFailed : root->getFromServer(this, out, index);
}

std::uint32_t ModelPart::subscribeToServer(ModelRoot* root, std::uint8_t behave, const void* value,
                                           std::uint16_t index) {
    if (!root) return ModelRes_StructureFailed;
    if (root->isServer()) return addSubscriber(SubscriberId_Server);
    // The server answers within the call, so the answer is expected before the question.
    const bool notify = behave & SubscribeBehave_NotifyComplete;
    if (notify) incWaitToCompleteSubscribeCount();
    const auto result = root->subscribeToServer(this, behave, value, index);
    if (notify && result != ModelRes_Success) decWaitToCompleteSubscribeCount();
    return result;
}

std::uint32_t ModelPart::unsubscribeToServer(ModelRoot* root) {
    if (!root) return ModelRes_StructureFailed;
    return root->isServer() ? removeSubscriber(SubscriberId_Server) : root->unsubscribeToServer(this);
}

std::uint32_t ModelPart::requestUpdateToServer(ModelRoot* root, std::uint16_t index, bool toAll,
                                               const void* value) {
    if (!root) return ModelRes_StructureFailed;
    if (!root->isServer()) return root->requestUpdateToServer(this, index, toAll, value);
    if (value && isEqualMemory(value, getMemory(index), index)) return ModelRes_Success;
    return sendUpdate(getMemory(index), index, root, toAll ? SubscriberId_Void : SubscriberId_Server);
}

void* ModelPart::createMemoryImage(std::uint32_t& size, void* buffer, std::uint16_t index) {
    auto* root = getRoot();
    if (root && !root->isServer()) {
        root->serializeFromServer(this, buffer, size, index);
        return buffer;
    }
    size = getMemorySize(index);
    buffer = sharedReallocate(buffer, size);
    // Images are stored together with the space between their parts.
    std::fill_n(static_cast<std::uint8_t*>(buffer), size, std::uint8_t{0});
    serialize(buffer, index);
    return buffer;
}

void ModelPart::destroyMemoryImage(void* image) {
    sharedFree(image);
}

std::uint32_t ModelPart::setMemoryImage(const void* image, std::uint32_t length, bool force,
                                        std::uint16_t index) {
    if (!image) return ModelRes_DoNothing;
    auto* root = getRoot();
    if (root && !root->isServer()) return root->deserializeToServer(this, image, length, index, force);
    if (length < getMemorySize(index)) return ModelRes_StructureFailed;
    deserialize(image, index, root, force);
    return ModelRes_Success;
}

std::uint32_t ModelPart::save(MemoryHolder& holder, std::uint16_t index) {
    auto* root = getRoot();
    return root && !root->isServer() ? root->serializeFromServer(this, holder, index)
                                     : writeTo(holder, index);
}

std::uint32_t ModelPart::save(std::ostringstream& stream, std::uint16_t index) {
    auto* root = getRoot();
    return root && !root->isServer() ? root->serializeFromServer(this, stream, index)
                                     : writeTo(stream, index);
}

std::uint32_t ModelPart::load(MemoryHolder& holder, bool force, std::uint16_t index) {
    auto* root = getRoot();
    if (root && !root->isServer()) return root->deserializeToServer(this, holder, index, force);
    holder.rewind();
    return readFrom(holder, index, root, force);
}

std::uint32_t ModelPart::load(std::istringstream& stream, bool force, std::uint16_t index) {
    auto* root = getRoot();
    if (root && !root->isServer()) return root->deserializeToServer(this, stream, index, force);
    return readFrom(stream, index, root, force);
}

std::uint32_t ModelPart::upload(bool force, std::uint16_t index) {
    auto* root = getRoot();
    if (!root || root->isServer()) return ModelRes_DoNothing;
    MemoryHolder values;
    writeTo(values, index);
    return root->deserializeToServer(this, values, index, force);
}

std::uint32_t ModelPart::download(bool byServerPush, bool force, std::uint16_t index) {
    auto* root = getRoot();
    if (!root || root->isServer()) return ModelRes_DoNothing;
    if (byServerPush) return root->requestDeserializeFromServer(this, index, force);
    MemoryHolder values;
    const auto result = root->serializeFromServer(this, values, index);
    if (result != ModelRes_Success) return result;
    values.rewind();
    return readFrom(values, index, root, force);
}

bool ModelPart::isServer() {
    const auto* root = getRoot();
    return root && root->isServer();
}

EvtSrv::MemoryPool* ModelPart::getMemoryPool() {
    const auto* root = getRoot();
    return root ? root->getMemoryPool() : nullptr;
}

std::uint16_t ModelPart::getSubscriberSum() const {
    return m_subscriberIds ? static_cast<std::uint16_t>(m_subscriberIds->size()) : 0;
}

void ModelPart::setInProcessUnsubscribe(const ModelRoot* root) {
    if (root && !root->isServer()) m_status |= ModelPartStatus_InProcessUnsubscribe;
}

void ModelPart::decWaitToCompleteSubscribeCount() {
    if (m_waitToCompleteSubscribeCount > 1) {
        --m_waitToCompleteSubscribeCount;
        return;
    }
    m_waitToCompleteSubscribeCount = 0;
    if (getUpdaterSum() > 0) clearInProcessUnsubscribe();
}

} // namespace ModelSrv
