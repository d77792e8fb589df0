#pragma once

#include "syssrv/evtsrv/steadylist.h"
#include "syssrv/modelsrv/modelnode.h"
#include "syssrv/modelsrv/modelroot.h"

#include <memory>
#include <utility>

namespace ModelSrv {

// Observes parts whose values are of type T. Derive and override what is of interest.
template <typename T>
class SONORAK_TARNSYSSRV_EXPORT ModelUpdater {
public:
    virtual ~ModelUpdater() = default;

    virtual void update(ModelPart* part, const char* text, std::uint16_t index) {}
    virtual void update(ModelPart* part, const T& value, std::uint16_t index) {}
    // The part's values have got another meaning: start over.
    virtual void initialize(ModelPart* part) {}
    virtual void postIncrease(ModelPart* part, std::uint16_t id) {}
    virtual void preDecrease(ModelPart* part, std::uint16_t id) {}
};

// A part with updaters. It subscribes to its server with the first one and unsubscribes with the last.
//
// The part owns its updaters and deletes those that are left when it goes. They run in the order in which
// they were added; one that is added, removed or deleted by an updater is respected at once.
//
// One of them may be the sender, which tells others of the values. It runs before the rest, and it alone
// hears what is passed on or sent again.
template <typename Part, typename T>
class SONORAK_TARNSYSSRV_EXPORT ModelUpdateManager : public Part {
public:
    using Part::Part;
    ~ModelUpdateManager() override {
        const auto updaters = std::move(m_updaters); // they may look for themselves when they go
        if (!updaters) return;
        while (!updaters->list.empty()) {
            auto* updater = updaters->list[0];
            updaters->list.erase(updater);
            delete updater;
        }
    }

    // Runs one updater with a value of the part.
    virtual std::uint32_t execUpdater(ModelUpdater<T>* updater, const void* value, std::uint16_t index) {
        return ModelRes_DoNothing;
    }

    void connect(ModelRoot* root) override {
        Part::connect(root);
        if (getUpdaterSum() == 0) return;
        Part::subscribeToServer(root, pendingUnsubscribeBehave(root), nullptr, ModelPartIndex_All);
    }
    void disconnect(ModelRoot* root) override {
        Part::disconnect(root);
        if (getUpdaterSum() == 0) return;
        Part::setInProcessUnsubscribe(root);
        Part::unsubscribeToServer(root);
    }
    std::uint32_t getUpdaterSum() override {
        return m_updaters ? static_cast<std::uint32_t>(m_updaters->list.size()) : 0;
    }
    std::uint32_t handleEvent(std::uint32_t eventType) override {
        if (eventType != ModelRoot::EvtTyp_Model_Initialize) return ModelRes_DoNothing;
        if (!Part::isInProcessUnsubscribe())
            forEachUpdater([&](ModelUpdater<T>& updater) { updater.initialize(this); });
        return ModelRes_Success;
    }

    // With `initialize`, the updater gets the value that is there now.
    std::uint32_t addUpdater(ModelUpdater<T>* updater, bool initialize, std::uint16_t index) {
        updaters().list.push_back(updater);
        return follow(updater, initialize, index);
    }
    std::uint32_t addSender(ModelUpdater<T>* updater) {
        updaters().list.push_front(updater);
        updaters().sender = updater;
        return follow(updater, false, ModelPartIndex_All);
    }
    ModelUpdater<T>* sender() const { return m_updaters ? m_updaters->sender : nullptr; }

    // Null stands for all updaters.
    std::uint32_t removeUpdater(ModelUpdater<T>* updater, bool destroy) {
        if (getUpdaterSum() == 0) return ModelRes_Success;
        if (!updater || updater == m_updaters->sender) m_updaters->sender = nullptr;
        auto& list = m_updaters->list;
        if (updater) {
            if (list.erase(updater) > 0 && destroy) delete updater;
        } else {
            while (!list.empty()) {
                auto* each = list[0];
                list.erase(each);
                if (destroy) delete each;
            }
        }
        if (getUpdaterSum() > 0) return ModelRes_Success;

        Part::clearSentCheckUpdate();
        if (Part::isInProcessSubscribe()) {
            Part::clearInProcessSubscribe();
            return ModelRes_Success;
        }
        auto* root = Part::getRoot();
        Part::setInProcessUnsubscribe(root);
        return Part::unsubscribeToServer(root);
    }

protected:
    template <typename Operation>
    void forEachUpdater(Operation operation) {
        if (m_updaters) m_updaters->list.forEach([&](ModelUpdater<T>* updater) { operation(*updater); });
    }

private:
    struct Updaters {
        EvtSrv::SteadyList<ModelUpdater<T>*> list;
        ModelUpdater<T>* sender = nullptr;
    };

    Updaters& updaters() {
        if (!m_updaters) m_updaters = std::make_unique<Updaters>();
        return *m_updaters;
    }

    // Subscribes with the first updater, and gives a new one the value.
    std::uint32_t follow(ModelUpdater<T>* updater, bool initialize, std::uint16_t index) {
        if (getUpdaterSum() == 1) Part::setInProcessSubscribe();
        auto* root = Part::getRoot();
        auto behave = pendingUnsubscribeBehave(root);
        if (!initialize) {
            if (!Part::isInProcessSubscribe()) return ModelRes_Success;
            Part::clearInProcessSubscribe();
            return Part::subscribeToServer(root, behave, nullptr, index);
        }

        ValueBuffer value(Part::getMemorySize(index));
        const auto read = Part::getFromServer(value.get(), index, root, false);
        if (read == ModelRes_Success) execUpdater(updater, value.get(), index);
        if (Part::isInProcessSubscribe()) {
            behave |= SubscribeBehave_CheckUpdate;
            Part::clearInProcessSubscribe();
            Part::setSentCheckUpdate();
            return Part::subscribeToServer(root, behave, value.get(), index);
        }
        if (!Part::isSentCheckUpdate()) {
            Part::setSentCheckUpdate();
            Part::requestUpdateToServer(root, index, false, value.get());
        }
        return read;
    }

    // While the server may still handle an unsubscription, it has to tell when it has subscribed the part.
    std::uint8_t pendingUnsubscribeBehave(const ModelRoot* root) {
        if (!Part::isInProcessUnsubscribe()) return SubscribeBehave_Void;
        if (root && !root->isCompletedUnsubscribe()) return SubscribeBehave_NotifyComplete;
        Part::clearInProcessUnsubscribe();
        return SubscribeBehave_Void;
    }

    std::unique_ptr<Updaters> m_updaters; // most parts of scratch models have none
};

} // namespace ModelSrv
