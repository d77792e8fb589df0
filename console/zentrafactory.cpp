/*
 * Hands out one shared factory of parameter memories. Whoever asks while it lives adds a
 * reference; the last release clears the pointer, so that the next call makes a new one.
 */
#include "console/zentraimemapi.h"
#include "modelservice/modelservicefactory.h"

#include <mutex>

namespace {

class ZentraFactory;

std::mutex factoryLock;
ZentraFactory* factory = nullptr; // the one that others hold references to

class ZentraFactory final : public ModelServiceFactory {
public:
    IMemAPI* createModelServiceIMemAPI() override { return new ZentraIMemAPI; }

    std::uint32_t Release() override {
        // Without the lock, MemAPI_Factory() could add a reference to a factory whose count has
        // just reached 0.
        const std::lock_guard guard(factoryLock);
        const std::uint32_t left = ModelServiceFactory::Release();
        if (left == 0) factory = nullptr;
        return left;
    }
};

} // namespace

IUnknown* MemAPI_Factory() {
    const std::lock_guard guard(factoryLock);
    if (factory)
        factory->AddRef();
    else
        factory = new ZentraFactory;
    return factory;
}
