#pragma once

#include "cma/export.h"
#include "syssrv/modelsrv/modelupdater.h"

#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

namespace CMA {

// An updater of any kind, as its owner has it.
class SONORAK_TARNCMA_EXPORT AnyUpdater {
public:
    virtual ~AnyUpdater() = default;
};

// An updater of any number of blocks. It takes itself off them when it goes, so it has to go before they do.
template <typename T>
class SONORAK_TARNCMA_EXPORT WatchingUpdater : public AnyUpdater, public ModelSrv::ModelUpdater<T> {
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
    void watchAsSender(Leaf& leaf) {
        leaf.addSender(this);
        m_watched.push_back(&leaf);
    }

private:
    std::vector<Leaf*> m_watched;
};

// Calls functions when blocks change, for as long as it lives.
class Watches {
public:
    // The function gets the place of the parameter in its block, and its value.
    template <typename T, typename Function>
    void add(ModelSrv::ModelUpdateManager<ModelSrv::ModelPart, T>& leaf, Function function) {
        make<T>(std::move(function)).watch(leaf);
    }
    template <typename T, typename Function>
    void addSender(ModelSrv::ModelUpdateManager<ModelSrv::ModelPart, T>& leaf, Function function) {
        make<T>(std::move(function)).watchAsSender(leaf);
    }

private:
    template <typename T, typename Function>
    class Calling : public WatchingUpdater<T> {
    public:
        explicit Calling(Function function) : m_function(std::move(function)) {}

        void update(ModelSrv::ModelPart*, const T& value, std::uint16_t index) override {
            if constexpr (!std::is_pointer_v<T>) m_function(index, value);
        }
        void update(ModelSrv::ModelPart*, const char* text, std::uint16_t index) override {
            if constexpr (std::is_pointer_v<T>) m_function(index, text);
        }

    private:
        Function m_function;
    };

    template <typename T, typename Function>
    Calling<T, Function>& make(Function function) {
        auto updater = std::make_unique<Calling<T, Function>>(std::move(function));
        auto& made = *updater;
        m_updaters.push_back(std::move(updater));
        return made;
    }

    std::vector<std::unique_ptr<AnyUpdater>> m_updaters;
};

} // namespace CMA
