#include "genericeditor/comserver.h"

#include "genericeditor/compimpinitialise.h"
#include "genericeditor/compipropertypage.h"
#include "platform/classobject.h"
#include "platform/module.h"

#include <atomic>

namespace {

constinit std::atomic<int> objects = 0, locks = 0;

QString addOnFolder() {
    const auto folder = moduleDirectory(reinterpret_cast<const void*>(&addOnFolder));
    return QString::fromStdString((folder / "Plugins").string());
}

class Factory final : public IClassFactory {
public:
    using Make = IUnknown* (*)();

    explicit Factory(Make make) : m_make(make) {}

    HRESULT QueryInterface(const GUID& iid, void** object) override {
        *object = iid == IID_IUnknown || iid == IID_IClassFactory ? this : nullptr;
        if (!*object) return E_NOINTERFACE;
        AddRef();
        return S_OK;
    }
    std::uint32_t AddRef() override { return ++m_references; }
    std::uint32_t Release() override {
        const std::uint32_t references = --m_references;
        if (references == 0) delete this;
        return references;
    }

    HRESULT CreateInstance(IUnknown* outer, const GUID& iid, void** object) override {
        *object = nullptr;
        if (outer) return CLASS_E_NOAGGREGATION;
        return ComPtr<IUnknown>::adopt(m_make())->QueryInterface(iid, object);
    }
    HRESULT LockServer(bool lock) override {
        locks += lock ? 1 : -1;
        return S_OK;
    }

private:
    const Make m_make;
    std::atomic<std::uint32_t> m_references = 1;
};

} // namespace

void countObject(int change) {
    objects += change;
}

HRESULT DllGetClassObject(const GUID& classId, const GUID& iid, void** object) {
    *object = nullptr;
    Factory::Make make = nullptr;
    if (classId == CLSID_SonorakEditor)
        make = []() -> IUnknown* {
            return static_cast<IMPInitialise*>(new CompIMPInitialise(addOnFolder()));
        };
    if (classId == CLSID_SonorakEditorPage) make = []() -> IUnknown* { return new CompIPropertyPage; };
    if (!make) return CLASS_E_CLASSNOTAVAILABLE;
    return ComPtr<Factory>::adopt(new Factory(make))->QueryInterface(iid, object);
}

HRESULT DllCanUnloadNow() {
    return objects || locks ? S_FALSE : S_OK;
}

HRESULT DllRegisterServer() {
    for (const GUID& id : {CLSID_SonorakEditor, CLSID_SonorakEditorPage})
        registerClass(id, DllGetClassObject);
    return S_OK;
}

HRESULT DllUnregisterServer() {
    for (const GUID& id : {CLSID_SonorakEditor, CLSID_SonorakEditorPage}) registerClass(id, nullptr);
    return S_OK;
}
