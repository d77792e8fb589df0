#pragma once

#include "addons/export.h"
#include "host/memapi/iclientservices.h"
#include "host/memapi/ieditorextensions.h"
#include "host/memapi/igenericeditorplugininterface.h"
#include "host/memapi/imemapi.h"

#include <QPointer>

#include <atomic>
#include <span>
#include <vector>

class AddOn;

// A feature as an add-on's table tells it.
struct Feature {
    // The new window, or null for a command, which may change the result.
    using Run = QWidget* (*)(AddOn& addOn, HRESULT& result);

    Run run;
    const char* menu = nullptr; // of the menu bar; none for a feature that only other code runs
    const char* item = nullptr;
    const char* shortcut = nullptr;
    std::uint16_t group = 2100, position = 2100;
    std::uint16_t flags = 0; // beside singleInstance
    int gdiHandles = 100, userHandles = 100;
    bool warnsWhenShort = true;
};

struct AddOnTable {
    const char* name; // in which its menu texts are translated
    const char* title;
    GUID feature; // the id that all its features have
    std::span<const Feature> features;
};

// An add-on is its table: this object answers the host from it. Its library exports one with SONORAK_ADDON.
class SONORAK_ADDONS_EXPORT AddOn : public IGenericEditorPluginInterface {
public:
    explicit AddOn(const AddOnTable& table) : m_table(table), m_windows(table.features.size()) {}

    IMemAPI* memAPI() const { return m_memAPI; }
    IClientServices* services() const { return m_services; }

    // The window that a feature made last, while it lives.
    QWidget* window(int feature) const { return m_windows.at(feature - 1); }

    // The widget over which dialogs of the add-on lie.
    QWidget* dialogParent() const;

    HRESULT QueryInterface(const GUID& iid, void** object) override;
    std::uint32_t AddRef() override { return ++m_references; }
    std::uint32_t Release() override;

    HRESULT initialize(IMemAPI* memAPI, IClientServices* services) override;
    HRESULT uiStage(int) override { return S_OK; }
    int featureCount() override { return static_cast<int>(m_table.features.size()); }
    std::optional<EditorFeatureDescriptor> featureInfo(int index) override;
    QWidget* executeFeature(int index, HRESULT* result) override;
    IEditorExtensions* editorExtensionsOf(QWidget* window) override;
    HRESULT windowOpened(QWidget*, int) override { return E_NOTIMPL; }
    HRESULT broadcast(int) override { return S_OK; }

protected:
    virtual ~AddOn() = default;

private:
    const AddOnTable& m_table;
    std::vector<QPointer<QWidget>> m_windows;
    std::atomic<std::uint32_t> m_references = 1;
    MemAPIPointer m_memAPI;
    IClientServices* m_services = nullptr;
};

// The export by which the host finds an add-on.
#define SONORAK_ADDON(addOn)                                                                                 \
    extern "C" Q_DECL_EXPORT IGenericEditorPluginInterface* zentra_factory() {                               \
        return new addOn;                                                                                    \
    }
