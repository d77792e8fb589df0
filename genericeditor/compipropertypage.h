#pragma once

#include "genericeditor/export.h"
#include "host/qtplugserver/hostplugin.h"

#include <QPointer>

#include <atomic>

class CForeignWindowWrapper;
class CompIMPInitialise;

// The plug-in's windows inside a window of the host: a frame with menu bar and workspace.
class SONORAK_GENERICEDITOR_EXPORT CompIPropertyPage final : public IPropertyPage {
public:
    CompIPropertyPage();

    HRESULT QueryInterface(const GUID& iid, void** object) override;
    std::uint32_t AddRef() override { return ++m_references; }
    std::uint32_t Release() override;

    HRESULT GetPageInfo(PageInfo* info) override;
    HRESULT SetObjects(std::span<IUnknown* const> objects) override;
    HRESULT Activate(WId parent, const QRect& place) override;
    HRESULT Show(bool visible) override;
    HRESULT Move(const QRect& place) override;
    HRESULT Deactivate() override;

private:
    ~CompIPropertyPage() = default;

    // False on another thread, and while the plug-in's windows are being made or removed. The call is made
    // again when the GUI thread gets to it.
    bool isTimeFor(std::function<void()> call);
    void removeUserInterface();

    std::atomic<std::uint32_t> m_references = 1;
    ComPtr<IUnknown> m_object; // what m_plugin is
    CompIMPInitialise* m_plugin = nullptr;
    QPointer<CForeignWindowWrapper> m_frame;
};
