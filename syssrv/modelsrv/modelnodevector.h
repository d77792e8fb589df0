#pragma once

#include "base/ydebug.h"
#include "syssrv/modelsrv/modelupdater.h"

#include <algorithm>
#include <utility>

namespace ModelSrv {

// A node whose children come and go while clients are connected. Each is a leaf with its own block in the
// model's memory, with which it goes; clients bind a leaf of theirs to the same block. An element is known by
// its id.
template <typename Leaf>
class SONORAK_TARNSYSSRV_EXPORT ModelNodeVector : public ModelUpdateManager<ModelNode, Leaf> {
    using Base = ModelUpdateManager<ModelNode, Leaf>;

public:
    using Base::Base;
    ~ModelNodeVector() override { dropAllElements(); }

    void fin() override {
        dropAllElements();
        Base::fin();
    }
    void connect(ModelRoot* root) override {
        Base::connect(root);
        const auto announced = std::exchange(m_announced, {});
        std::vector<std::uint16_t> ids;
        Base::getChildIds(ids);
        for (const auto id : ids) {
            // Those that are left from the last time may have gone since.
            const std::pair element(id, objectIdOf(getElement(id)));
            if (std::find(announced.begin(), announced.end(), element) == announced.end()) dropElement(id);
        }
        for (const auto& [id, objectId] : announced) notifyIncreaseFromServer(id, objectId);
    }

    virtual Leaf* getElement(std::uint16_t id) { return static_cast<Leaf*>(Base::getChildPart(id)); }

    // Answers the new element's id, ModelPartId_Void on failure.
    std::uint16_t addElement() {
        auto* root = Base::getRoot();
        std::uint16_t id = ModelPartId_Void;
        std::uint32_t objectId = EvtSrv::MemoryPool::NoId;
        if (!root) return ModelPartId_Void;
        if (root->isServer()) {
            if (!createElement(id, objectId)) return ModelPartId_Void;
            root->increaseToClient(this, id, objectId, SubscriberId_Void, SubscriberId_Void);
            return id;
        }
        if (root->increaseToServer(this, id, objectId) != ModelRes_Success) return ModelPartId_Void;
        notifyIncreaseFromServer(id, objectId);
        return id;
    }

    // On a client, the element goes when the server says so.
    std::uint32_t removeElement(std::uint16_t id) {
        auto* root = Base::getRoot();
        if (!root) return ModelRes_StructureFailed;
        if (!getElement(id)) return ModelRes_DoNothing;
        if (!root->isServer()) return root->decreaseToServer(this, id);
        dropElement(id);
        return root->decreaseToClient(this, id);
    }

    // The elements don't stand in one piece.
    bool isEqualMemory(const void*, const void*, std::uint16_t) override { return false; }
    std::uint32_t copyMemory(void*, const void*, std::uint16_t) override { return 0; }

    // Subscriptions to elements count; the vector's own subscribers are the connected clients.
    std::uint32_t addSubscriber(std::uint16_t) override { return ModelRes_Success; }
    std::uint32_t removeSubscriber(std::uint16_t) override { return ModelRes_Success; }

    void notifyConnectionFromClient(std::uint16_t subscriber) override {
        if (auto* root = Base::getRoot()) {
            std::vector<std::uint16_t> ids;
            Base::getChildIds(ids);
            for (const auto id : ids)
                root->increaseToClient(this, id, objectIdOf(getElement(id)), subscriber, SubscriberId_Void);
            Base::addSubscriber(subscriber);
        }
        Base::notifyConnectionFromClient(subscriber);
    }
    std::uint32_t notifyIncreaseFromServer(std::uint16_t id, std::uint32_t objectId) override {
        // A client hears of the elements while it connects, and has memory for them only then.
        if (auto* root = Base::getRoot(); root && !root->isConnected()) {
            m_announced.emplace_back(id, objectId);
            return ModelRes_Success;
        }
        if (getElement(id)) return ModelRes_Success;
        auto* pool = Base::getMemoryPool();
        Base::m_nextChildId = id;
        auto* leaf = new Leaf(this, nullptr);
        leaf->init(pool ? pool->allocateAt(leaf->getMemorySize(ModelPartIndex_All), objectId) : nullptr);
        tellIncrease(leaf, id);
        return ModelRes_Success;
    }
    std::uint32_t notifyIncreaseFromClient(std::uint16_t subscriber, std::uint16_t& id,
                                           std::uint32_t& objectId) override {
        auto* root = Base::getRoot();
        if (!root || !createElement(id, objectId)) return ModelRes_StructureFailed;
        root->increaseToClient(this, id, objectId, SubscriberId_Void, subscriber);
        return ModelRes_Success;
    }
    std::uint32_t notifyDecreaseFromServer(std::uint16_t id) override {
        return dropElement(id) ? ModelRes_Success : ModelRes_DoNothing;
    }
    std::uint32_t notifyDecreaseFromClient(std::uint16_t id) override {
        auto* root = Base::getRoot();
        if (!root) return ModelRes_StructureFailed;
        return dropElement(id) ? root->decreaseToClient(this, id) : ModelRes_DoNothing;
    }

protected:
    // Reading makes the elements that it finds and removes those that it doesn't.
    ModelPart* addMissingChild(std::uint16_t id) override {
        if (auto* element = getElement(id)) return element; // it has been read before
        const auto next = Base::m_nextChildId;
        if (id != ModelPartId_Void) Base::m_nextChildId = id;
        const auto added = addElement();
        Base::m_nextChildId = std::max(next, Base::m_nextChildId);
        return added == ModelPartId_Void ? nullptr : getElement(added);
    }
    std::uint32_t handleUnreadChildren(const std::vector<std::uint16_t>& ids, const char*) override {
        for (const auto id : ids) removeElement(id);
        return ModelRes_Success;
    }
    std::uint32_t reportUnknownTag(char tag) override {
        BSTD::YDebug::dumpError("ModelNodeVector::deserialize :: can't understand a part tag. / type [%d]\n",
                                tag);
        return ModelRes_UnknownError;
    }

private:
    std::uint32_t objectIdOf(Leaf* leaf) {
        auto* pool = Base::getMemoryPool();
        return pool ? pool->getId(leaf->getMemory(ModelPartIndex_All)) : EvtSrv::MemoryPool::NoId;
    }

    bool createElement(std::uint16_t& id, std::uint32_t& objectId) {
        auto* pool = Base::getMemoryPool();
        auto leaf = std::make_unique<Leaf>(this, nullptr);
        void* block = pool ? pool->allocate(leaf->getMemorySize(ModelPartIndex_All)) : nullptr;
        if (!block) return false;
        leaf->init(block);
        auto* element = leaf.release();
        id = element->getId();
        objectId = pool->getId(block);
        tellIncrease(element, id);
        if (const auto* clients = Base::getSubscriberIds())
            for (const auto client : std::vector(*clients)) element->notifyConnectionFromClient(client);
        return true;
    }

    bool dropElement(std::uint16_t id) {
        if (!Base::isInProcessUnsubscribe()) tellDecrease(id);
        return deleteElement(id);
    }

    void dropAllElements() {
        while (!Base::m_childParts.empty()) {
            const auto id = Base::m_childParts.back()->getId();
            tellDecrease(id);
            deleteElement(id);
        }
    }

    bool deleteElement(std::uint16_t id) {
        auto* leaf = getElement(id);
        if (!leaf) return false;
        if (auto* pool = Base::getMemoryPool()) pool->release(leaf->getMemory(ModelPartIndex_All));
        leaf->fin();
        delete leaf;
        return true;
    }

    void tellIncrease(Leaf* leaf, std::uint16_t id) {
        if (Base::isInProcessUnsubscribe()) return;
        Base::forEachUpdater([&](ModelUpdater<Leaf>& updater) { updater.postIncrease(leaf, id); });
    }

    void tellDecrease(std::uint16_t id) {
        Base::forEachUpdater([&](ModelUpdater<Leaf>& updater) {
            if (auto* leaf = getElement(id)) updater.preDecrease(leaf, id);
        });
    }

    std::vector<std::pair<std::uint16_t, std::uint32_t>> m_announced; // ids and object ids, until connected
};

} // namespace ModelSrv
