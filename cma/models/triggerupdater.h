#pragma once

#include "cma/models/watchingupdater.h"

namespace CMA {

// An updater as its owner has it: something to switch off while the owner writes the same parameters.
class SONORAK_TARNCMA_EXPORT Trigger {
public:
    virtual ~Trigger() = default;

    void enable(bool enable) { m_enabled = enable; }
    bool isEnabled() const { return m_enabled; }

private:
    bool m_enabled = true;
};

// Answers a change of a parameter with a change elsewhere, while it is enabled.
template <typename T>
class SONORAK_TARNCMA_EXPORT TriggerUpdater : public Trigger, public WatchingUpdater<T> {
public:
    using WatchingUpdater<T>::update;
    void update(ModelSrv::ModelPart* part, const T& value, std::uint16_t index) override {
        if (isEnabled()) trigger(part, value, index);
    }

protected:
    virtual void trigger(ModelSrv::ModelPart* part, T value, std::uint16_t index) = 0;
};

} // namespace CMA
