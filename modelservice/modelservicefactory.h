#pragma once

#include "modelservice/export.h"
#include "platform/unknown.h"

#include <atomic>

class IMemAPI;

// Makes parameter memories: each query for their interface answers a new one.
class SONORAK_MODELSERVICE_EXPORT ModelServiceFactory : public IUnknown {
public:
    HRESULT QueryInterface(const GUID& iid, void** object) override;
    std::uint32_t AddRef() override { return ++m_references; }
    std::uint32_t Release() override;
    virtual ~ModelServiceFactory();

    // Carries a reference for the caller; null on failure.
    virtual IMemAPI* createModelServiceIMemAPI() = 0;

protected:
    ModelServiceFactory() = default;

private:
    std::atomic<std::uint32_t> m_references = 1;
};
