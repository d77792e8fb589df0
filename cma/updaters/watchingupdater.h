#pragma once

#include "cma/export.h"
#include "syssrv/modelsrv/modelupdater.h"

#include <vector>

namespace CMA {

// An updater of any number of blocks. It takes itself off them when it goes, so it has to go before they do.
template <typename T>
class SONORAK_TARNCMA_EXPORT WatchingUpdater : public ModelSrv::ModelUpdater<T> {
public:
    using Leaf = ModelSrv::ModelUpdateManager<ModelSrv::ModelPart, T>;

    WatchingUpdater() = default;
    WatchingUpdater(const WatchingUpdater&) = delete;
    WatchingUpdater& operator=(const WatchingUpdater&) = delete;
    ~WatchingUpdater() override {
        for (auto* leaf : m_watched) leaf->removeUpdater(this, false);
    }

    void watch(Leaf& leaf) {
        leaf.addUpdater(this, false, ModelSrv::ModelPartIndex_All);
        m_watched.push_back(&leaf);
    }

private:
    std::vector<Leaf*> m_watched;
};

} // namespace CMA
