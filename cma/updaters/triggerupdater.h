#pragma once

#include "cma/export.h"
#include "syssrv/modelsrv/modelupdater.h"

#include <vector>

namespace CMA {

class SONORAK_TARNCMA_EXPORT Trigger {
public:
    virtual ~Trigger() = default;

    void enable(bool enable) { m_enabled = enable; }
    bool isEnabled() const { return m_enabled; }

private:
    bool m_enabled = true;
};

// Answers a change of a parameter with a change elsewhere, while it is enabled. It may watch any number of
// blocks and takes itself off them when it goes, so it has to go before they do.
template <typename T>
class SONORAK_TARNCMA_EXPORT TriggerUpdater : public Trigger, public ModelSrv::ModelUpdater<T> {
public:
    using Leaf = ModelSrv::ModelUpdateManager<ModelSrv::ModelPart, T>;

    TriggerUpdater() = default;
    TriggerUpdater(const TriggerUpdater&) = delete;
    TriggerUpdater& operator=(const TriggerUpdater&) = delete;
    ~TriggerUpdater() override {
        for (auto* leaf : m_watched) leaf->removeUpdater(this, false);
    }

    void watch(Leaf& leaf) {
        leaf.addUpdater(this, false, ModelSrv::ModelPartIndex_All);
        m_watched.push_back(&leaf);
    }

    using ModelSrv::ModelUpdater<T>::update;
    void update(ModelSrv::ModelPart* part, const T& value, std::uint16_t index) override {
        if (isEnabled()) trigger(part, value, index);
    }

protected:
    virtual void trigger(ModelSrv::ModelPart* part, T value, std::uint16_t index) = 0;

private:
    std::vector<Leaf*> m_watched;
};

} // namespace CMA
