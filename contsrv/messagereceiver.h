#pragma once

#include "contsrv/interface.h"

namespace ContSrv {

// A client of the content server that hears every message id that the server publishes, also one that
// repeats.
class SONORAK_TARNCONTSRV_EXPORT MessageReceiver : public Interface {
public:
    explicit MessageReceiver(EvtSrv::EventPortManager* manager) : Interface(manager, nullptr) {
        if (auto* model = getModelRoot())
            model->messageId.addUpdater(&m_updater, false, ModelSrv::ModelPartIndex_All);
    }
    ~MessageReceiver() override {
        if (auto* model = getModelRoot()) model->messageId.removeUpdater(&m_updater, false);
    }

    virtual void updateMessageId(std::uint16_t id) {}

private:
    class MessageIdUpdater : public ModelSrv::ModelUpdater<std::uint16_t> {
    public:
        explicit MessageIdUpdater(MessageReceiver& owner) : m_owner(owner) {}
        using ModelUpdater::update;
        void update(ModelSrv::ModelPart*, const std::uint16_t& id, std::uint16_t) override {
            m_owner.updateMessageId(id);
        }

    private:
        MessageReceiver& m_owner;
    };

    MessageIdUpdater m_updater{*this};
};

} // namespace ContSrv
