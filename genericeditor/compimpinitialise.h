#pragma once

#include "genericeditor/editoriprefsquery.h"
#include "genericeditor/export.h"
#include "host/memapi/igenericeditorplugininterface.h"
#include "host/memapi/imemapi.h"
#include "host/qtplugserver/hostplugin.h"
#include "host/transport/hostmidi.h"

#include <QPointer>

#include <atomic>
#include <memory>
#include <mutex>
#include <vector>

class CUserInterfaceServer;
class QLibrary;
class TInputOutput;
namespace NS_Utilities {
class TDocuSaveLoad;
}

struct LoadedAddOn {
    QUuid id; // that of its features
    std::unique_ptr<QLibrary> library;
    ComPtr<IGenericEditorPluginInterface> addOn;
    QString folder;
};

// The plug-in: it loads the add-ons and, once the host gives it services, the console, and joins both with
// the ports, documents and windows of the host.
//
// The host may use it on any thread. What belongs to the GUI thread is carried there.
class SONORAK_GENERICEDITOR_EXPORT CompIMPInitialise final : public IMPInitialise,
                                                             public IMPServices,
                                                             public IMPEventFilter,
                                                             public IMPNotificationSink,
                                                             public IPersistStream,
                                                             public ISpecifyPropertyPages {
public:
    // Looks for add-ons below this folder: every library that exports a factory.
    explicit CompIMPInitialise(const QString& addOnFolder);

    HRESULT QueryInterface(const GUID& iid, void** object) override;
    std::uint32_t AddRef() override { return ++m_references; }
    std::uint32_t Release() override;

    HRESULT initialise(IUnknown* services, IMPMidiOutput* midi, std::uint32_t* flags) override;
    HRESULT uninitialise() override;

    HRESULT forwardCommand(bool save, IMPClientProgressHandler* progress, std::uint32_t feature) override;
    HRESULT numberText(int number, QString* text) override;
    HRESULT abortPending() override;
    HRESULT hostIcons(QString* off, QString* on) override;
    HRESULT options(RecallOptions* options) override;

    // Takes no lock: whoever closes a port holds several, and waits for this call to end.
    HRESULT filterEvents(std::span<const MidiEvent> events, const IMPFilterContext& context) override;
    HRESULT filterInfo(int* a, int* b, int* c) override;
    HRESULT acceptsEventTypes(int mask) override { return mask & 7 ? S_OK : E_FAIL; }

    HRESULT notify(const tagMPMSG& message) override;

    // A length of 4 bytes, high first, and that many bytes of preferences and document.
    HRESULT GetClassID(GUID* id) override;
    HRESULT IsDirty() override { return documentDirty() ? S_OK : E_FAIL; }
    HRESULT Load(IStream* stream) override;
    HRESULT Save(IStream* stream, bool clearDirty) override;
    HRESULT GetSizeMax(std::uint64_t* bytes) override;

    HRESULT GetPages(std::vector<GUID>* classes) override;

    IMemAPI* memAPI() const { return m_memAPI; }
    EditorIPrefsQuery& preferences() { return m_preferences; }
    CUserInterfaceServer& userInterface() { return *m_userInterface; }
    const std::vector<LoadedAddOn>& addOns() const { return m_addOns; }

    void refreshAllPorts();
    TInputOutput* portObject(std::size_t number) const;
    void announceUiStage(IGenericEditorPluginInterface::UiStage stage);

    bool documentDirty() const;
    void setDocumentDirty(bool dirty);

    // Set while the page or its windows are made or removed; who finds it set comes again later.
    bool uiBusy = false;
    // Whether a page that is shown without kept windows opens those that open at the start.
    bool opensStartFeatures = true;

private:
    class Lock;

    ~CompIMPInitialise();

    void loadAddOns(const QString& folder);
    HRESULT createMemAPI();
    void createPortObjects();
    void applySettings();
    void subscribe();
    void rebindPorts();
    bool portsChosen();
    NS_Utilities::TDocuSaveLoad* document() const;
    void dispose();
    void disposeOnGuiThread();

    std::atomic<std::uint32_t> m_references = 1;
    mutable std::recursive_mutex m_lock; // the host's: of ports and services
    ComPtr<IUnknown> m_services;
    ComPtr<IMPMidiOutput> m_midi;
    std::uint32_t m_subscription = 0;

    std::atomic<IMemAPI*> m_memAPI = nullptr; // with a reference of ours
    EditorIPrefsQuery m_preferences;
    // Not changed while a port is open.
    std::vector<std::unique_ptr<TInputOutput>> m_ports;

    std::vector<LoadedAddOn> m_addOns;
    bool m_isInitialised = false;
    std::unique_ptr<CUserInterfaceServer> m_userInterface;
};
