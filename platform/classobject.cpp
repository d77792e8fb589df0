/*
 * Keeps a table from class id to serving function under one lock; createInstance() looks up the
 * server, asks it for the factory and has that make the object.
 */
#include "platform/classobject.h"

#include <map>
#include <mutex>

namespace {

struct Classes {
    std::mutex lock;
    std::map<GUID, ClassServer> servers;
};

Classes& classes() {
    // Made at first use, so registering works even while other files' statics are being
    // initialised.
    static Classes instance;
    return instance;
}

ClassServer serverOf(const GUID& classId) {
    const std::lock_guard guard(classes().lock);
    const auto found = classes().servers.find(classId);
    return found == classes().servers.end() ? nullptr : found->second;
}

} // namespace

void registerClass(const GUID& classId, ClassServer server) {
    const std::lock_guard guard(classes().lock);
    if (server)
        classes().servers[classId] = server;
    else
        classes().servers.erase(classId);
}

HRESULT createInstance(const GUID& classId, const GUID& iid, void** object) {
    *object = nullptr;
    // The lock is free again after this, so the server may register classes itself.
    const ClassServer server = serverOf(classId);
    if (!server) return CLASS_E_CLASSNOTAVAILABLE;
    ComPtr<IClassFactory> factory;
    const HRESULT result = server(classId, IID_IClassFactory, factory.out());
    return failed(result) ? result : factory->CreateInstance(nullptr, iid, object);
}
