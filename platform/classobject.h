#pragma once

#include "platform/export.h"
#include "platform/unknown.h"

inline constexpr GUID IID_IClassFactory{0x00000001, 0x0000, 0x0000, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}};

// Makes the objects of one class.
class IClassFactory : public IUnknown {
public:
    // The new object carries a reference for the caller. `outer` is the object that it becomes a part of, if
    // any.
    virtual HRESULT CreateInstance(IUnknown* outer, const GUID& iid, void** object) = 0;
    // Keeps the library of the class loaded, or lets it go.
    virtual HRESULT LockServer(bool lock) = 0;

protected:
    ~IClassFactory() = default;
};

// What a library with classes of its own exports as DllGetClassObject: answers an interface of a class's
// factory.
using ClassServer = HRESULT (*)(const GUID& classId, const GUID& iid, void** object);

// Tells the process which library serves a class; null when none does any longer.
SONORAK_PLATFORM_EXPORT void registerClass(const GUID& classId, ClassServer server);

// A new object of a registered class.
SONORAK_PLATFORM_EXPORT HRESULT createInstance(const GUID& classId, const GUID& iid, void** object);
