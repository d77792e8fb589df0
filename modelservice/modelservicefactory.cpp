/*
 * Answers a query for the parameter memory through the subclass's create function, and deletes
 * itself when the count, which starts at one, reaches zero.
 */
#include "modelservice/modelservicefactory.h"

#include "host/memapi/imemapi.h"

ModelServiceFactory::~ModelServiceFactory() = default;

HRESULT ModelServiceFactory::QueryInterface(const GUID& iid, void** object) {
    if (!object) return E_NOINTERFACE;
    *object = iid == IID_IMemAPI ? createModelServiceIMemAPI() : nullptr;
    return *object ? S_OK : E_NOINTERFACE;
}

std::uint32_t ModelServiceFactory::Release() {
    const std::uint32_t left = --m_references;
    if (left == 0) delete this;
    return left;
}
