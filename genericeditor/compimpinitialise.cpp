/*
 * Ties a host's services to the memory object behind an editor, as one reference-counted object
 * with several interfaces. The first initialise() creates the memory object, builds its ports,
 * reads the settings and starts the add-ons; later calls replace services and ports. Events from
 * the host go to the ports with a matching input, and notifications go to the memory object unless
 * the host's ports have changed, which rebinds them on the GUI thread. The last Release() detaches
 * everything and deletes the object on the GUI thread.
 */
#include "genericeditor/compimpinitialise.h"

#include "art/fonts.h"
#include "console/userswork.h"
#include "console/zentraimemapi.h"
#include "console/zentraqobject.h"
#include "genericeditor/comserver.h"
#include "genericeditor/cuserinterfaceserver.h"
#include "genericeditor/guicall.h"
#include "genericeditor/tinputoutput.h"
#include "host/memapi/preferences.h"
#include "host/qtplugserver/cappserver.h"
#include "platform/module.h"
#include "platform/sharedmemory.h"
#include "utilities/application.h"
#include "utilities/files.h"
#include "utilities/tdocusaveload.h"
#include "utilities/tmodaldialogobserver.h"

#include <QDir>
#include <QFileInfo>
#include <QLibrary>
#include <QSettings>
#include <QUrl>

#include <algorithm>
#include <cstdio>

namespace {

QString pictureAddress(const char* name) {
    const auto folder = moduleDirectory(reinterpret_cast<const void*>(&pictureAddress));
    return QUrl::fromLocalFile(QString::fromStdString((folder / name).string())).toString();
}

} // namespace

// Both locks. The memory's comes first, as windows are made under it and ask for ports.
class CompIMPInitialise::Lock {
public:
    // The memory pointer is read once, so the destructor unlocks the object that was locked here.
    // Without a memory object only the plug-in's mutex is taken. Locks nest on one thread, for
    // example when initialise() calls uninitialise(), so both locks have to be recursive.
    explicit Lock(const CompIMPInitialise& plugin) : m_memory(plugin.memAPI()), m_host(plugin.m_lock) {
        if (m_memory) m_memory->MAPI_lock(true);
        m_host.lock();
    }
    ~Lock() {
        m_host.unlock();
        if (m_memory) m_memory->MAPI_lock(false);
    }
    Lock(const Lock&) = delete;
    Lock& operator=(const Lock&) = delete;

private:
    IMemAPI* const m_memory;
    std::recursive_mutex& m_host;
};

// Both lambdas read the members at each call, so the preferences follow a change of services and
// can be built before the memory object exists.
CompIMPInitialise::CompIMPInitialise(const QString& addOnFolder)
    : m_preferences([this] { return memAPI(); },
                    [this](void** out) {
                        return m_services ? m_services->QueryInterface(IID_IPrefsQuery, out) : E_FAIL;
                    }) {
    CAppServer::Instance();
    countObject(+1);
    Art::registerFonts();
    loadAddOns(addOnFolder);
    m_userInterface = std::make_unique<CUserInterfaceServer>(*this);
}

CompIMPInitialise::~CompIMPInitialise() = default;

// A file that fails to load, lacks the factory or gets null from it is reported and skipped. Only
// names that end in .so count: libx.SO is tried, libx.so.1 is not.
void CompIMPInitialise::loadAddOns(const QString& folder) {
    QDir place(folder);
    QStringList files;
    NS_Utilities::enumDirectory(place, files, true);
    for (const QString& file : files) {
        if (!file.endsWith(".so", Qt::CaseInsensitive)) continue;
        auto library = std::make_unique<QLibrary>(file);
        // resolve() loads the library if needed and returns null when the load or the symbol
        // lookup fails.
        const auto factory = reinterpret_cast<AddOnFactory>(library->resolve(addOnFactoryName));
        auto addOn = ComPtr<IGenericEditorPluginInterface>::adopt(factory ? factory() : nullptr);
        if (!addOn) {
            std::fprintf(stderr, "%s is no add-on: %s\n", qPrintable(file),
                         qPrintable(library->errorString()));
            continue;
        }
        const auto feature = addOn->featureInfo(1);
        // The library stays beside its add-on, and an add-on without feature information is kept
        // under a null id.
        m_addOns.push_back({feature ? feature->feature : QUuid(), std::move(library), std::move(addOn),
                            QFileInfo(file).path()});
    }
}

HRESULT CompIMPInitialise::QueryInterface(const GUID& iid, void** object) {
    *object = nullptr;
    // Each base has its own address within the object, so the cast must name the interface asked
    // for. IUnknown always takes the same route, as clients compare that pointer to tell objects
    // apart.
    if (iid == IID_IUnknown || iid == IID_IMPInitialise) *object = static_cast<IMPInitialise*>(this);
    if (iid == IID_IMPServices) *object = static_cast<IMPServices*>(this);
    if (iid == IID_IMPEventFilter) *object = static_cast<IMPEventFilter*>(this);
    if (iid == IID_IMPNotificationSink) *object = static_cast<IMPNotificationSink*>(this);
    if (iid == IID_IPersistStream) *object = static_cast<IPersistStream*>(this);
    if (iid == IID_ISpecifyPropertyPages) *object = static_cast<ISpecifyPropertyPages*>(this);
    // To the document, for a host that keeps it itself.
    if (iid == IID_IMemAPI && memAPI()) return memAPI()->QueryInterface(iid, object);
    if (!*object) return E_NOINTERFACE;
    AddRef();
    return S_OK;
}

// The count is returned from a local copy, because dispose() may have deleted the object by then.
std::uint32_t CompIMPInitialise::Release() {
    const std::uint32_t references = --m_references;
    if (references == 0) dispose();
    return references;
}

// The MIDI output may be null, services and flags may not. On return, flags has lost the bits that
// are not in knownFlags.
HRESULT CompIMPInitialise::initialise(IUnknown* services, IMPMidiOutput* midi, std::uint32_t* flags) {
    if (!services || !flags) return E_INVALIDARG;
    // This has to precede Lock, which would otherwise find no memory object and leave its lock
    // untaken. The memory object survives uninitialise(), so a later call reuses it.
    if (!memAPI()) {
        if (const HRESULT result = createMemAPI(); failed(result)) return result;
    }
    bool isFirst;
    {
        const Lock lock(*this);
        *flags &= knownFlags;
        if (m_services) uninitialise();
        m_services = ComPtr(services);
        m_midi = ComPtr(midi);
        createPortObjects();
        // exchange() returns the old value: false on the first call, which makes isFirst true, and
        // true from then on.
        isFirst = !std::exchange(m_isInitialised, true);
        if (isFirst) {
            applySettings();
            for (const LoadedAddOn& each : m_addOns) each.addOn->initialize(memAPI(), m_userInterface.get());
        }
    }
    // Later, the editor keeps its settings and what is edited.
    if (!isFirst) rebindPorts();
    subscribe();
    return S_OK;
}

HRESULT CompIMPInitialise::createMemAPI() {
    const auto factory = ComPtr<IUnknown>::adopt(MemAPI_Factory());
    if (!factory) return E_UNEXPECTED;
    ComPtr<IMemAPI> created;
    const HRESULT result = factory->QueryInterface(IID_IMemAPI, created.out());
    // Hands the reference over to m_memAPI; disposeOnGuiThread() gives it back. After a failure
    // the pointer stays null and the next initialise() tries again.
    if (succeeded(result)) m_memAPI = created.release();
    return result;
}

// Expects m_ports to be empty, since a port's place in the vector must equal its number: a count
// of 3 gives ports 0, 1 and 2. The memory object gets plain pointers, while m_ports keeps
// ownership.
void CompIMPInitialise::createPortObjects() {
    const int count = static_cast<int>(memAPI()->MAPI_proxiesNeeded());
    auto* client = static_cast<IMPInitialise*>(this);
    for (int i = 0; i < count; ++i) {
        auto port = std::make_unique<TInputOutput>(m_services.get(), m_midi.get(), client, i);
        port->setMemAPI(memAPI());
        memAPI()->MAPI_associate(port.get(), &m_preferences, i, m_userInterface.get());
        m_ports.push_back(std::move(port));
    }
}

void CompIMPInitialise::applySettings() {
    QSettings settings(QSettings::UserScope, "VELTRIX", "SonorakEditor");
    m_preferences.readSettings(&settings);
    if (auto* console = dynamic_cast<ZentraIMemAPI*>(memAPI())) {
        console->applyModeFromPreferences();
        console->refreshMidiPorts();
        console->set(kEditFlag::kAll, 0);
        console->set(kEditFlag::kMulti, 0);
        console->usersWork().begin(0);
    }
    memAPI()->MAPI_setPortsFromPreferences();
    // Comes last, so that the set-up above does not count as an edit by the user.
    setDocumentDirty(false);
}

void CompIMPInitialise::subscribe() {
    ComPtr<IMPNotificationSource> source;
    m_services->QueryInterface(IID_IMPNotificationSource, source.out());
    if (source) source->advise(this, &m_subscription);
}

HRESULT CompIMPInitialise::uninitialise() {
    // Keeps this object until the end: the subscription may hold the last reference.
    const ComPtr<IMPInitialise> self(this);
    ComPtr<IMPNotificationSource> source;
    // The number is cleared before unadvise(), so a repeated or nested call does not end the same
    // subscription twice.
    if (const std::uint32_t subscription = std::exchange(m_subscription, 0); m_services && subscription) {
        m_services->QueryInterface(IID_IMPNotificationSource, source.out());
        if (source) source->unadvise(subscription);
    }

    const Lock lock(*this);
    // A message that comes in at one port is offered to all of them.
    for (const auto& port : m_ports) port->close();
    // The memory object must drop its plain pointers before the ports are deleted, and the loop
    // needs the size that clear() resets.
    if (memAPI())
        for (int i = 0; i < static_cast<int>(m_ports.size()); ++i)
            memAPI()->MAPI_associate(nullptr, nullptr, i, nullptr);
    // The ports were built with plain pointers to the services and the MIDI output, so they go
    // first.
    m_ports.clear();
    m_midi.reset();
    m_services.reset();
    return S_OK;
}

void CompIMPInitialise::dispose() {
    if (m_services) {
        // Without this, the self reference in uninitialise() would go from 0 to 1 and back to 0,
        // and so start dispose() again. Now the count runs 1, 2, 1, and the plain decrement below
        // ends at 0 without Release().
        ++m_references; // which uninitialise() takes and gives back
        uninitialise();
        --m_references;
    }
    if (memAPI()) memAPI()->MAPI_closingDown(true);
    // The wait covers only the first attempt. If dialogs are still open, the deletion happens in a
    // later GUI event, after dispose() has returned.
    callOnGuiThreadAndWait([this] { disposeOnGuiThread(); });
}

void CompIMPInitialise::disposeOnGuiThread() {
    TModalDialogObserver dialogs;
    // A modal dialog runs a nested event loop, which has to unwind first. The function therefore
    // cancels the dialogs, posts itself again and repeats until none is left.
    if (dialogs.moreProcessingNeeded()) {
        dialogs.cancelAllDialogs();
        postToGuiThread([this] { disposeOnGuiThread(); });
        return;
    }
    // Threads of the console use preferences and services until it is gone.
    m_userInterface->setHostWindow(nullptr, nullptr);
    // Only the add-ons are released here. Their libraries stay in m_addOns, so the code of their
    // destructors is still loaded, and the memory object they were given still exists.
    for (LoadedAddOn& each : m_addOns) each.addOn.reset();
    if (IMemAPI* memAPI = m_memAPI.exchange(nullptr)) memAPI->Release();
    // No member may be used from here on.
    delete this;
    countObject(-1);
    CAppServer::release();
}

void CompIMPInitialise::refreshAllPorts() {
    const std::lock_guard lock(m_lock);
    for (const auto& port : m_ports) port->refreshPorts();
}

// The pointer is only good until uninitialise() clears the ports, as the lock ends with the
// return. A number past the end gives null.
TInputOutput* CompIMPInitialise::portObject(std::size_t number) const {
    const std::lock_guard lock(m_lock);
    return number < m_ports.size() ? m_ports[number].get() : nullptr;
}

HRESULT CompIMPInitialise::notify(const tagMPMSG& message) {
    if (message.id != hostPortsChanged) return memAPI() ? memAPI()->MAPI_MPNotify(message) : S_FALSE;
    // The captured reference keeps the object alive until the queued call has run.
    callOnGuiThread([self = ComPtr<IMPInitialise>(this), this] { rebindPorts(); });
    return S_OK;
}

// The port that the user has chosen may be back. Until one is chosen, the console looks for an instrument.
void CompIMPInitialise::rebindPorts() {
    auto* console = dynamic_cast<ZentraIMemAPI*>(memAPI());
    {
        const Lock lock(*this);
        // A queued call may arrive after uninitialise(), when there is nothing left to bind.
        if (m_ports.empty() || !memAPI()) return;
        refreshAllPorts();
        if (console && !portsChosen()) console->refreshMidiPorts();
        memAPI()->MAPI_setPortsFromPreferences();
    }
    // Emitted after the locks are released, since directly connected slots run inside this call.
    if (console) emit console->face()->portReconfigured();
}

// One chosen port out of the four is enough. An empty or malformed text gives a null QUuid and
// counts as not chosen.
bool CompIMPInitialise::portsChosen() {
    QUuid input, output;
    return !m_preferences.midiPort(&input, false)->isNull() ||
           !m_preferences.midiPort(&output, true)->isNull() ||
           !QUuid(m_preferences.text(Preferences::dataInputPort)).isNull() ||
           !QUuid(m_preferences.text(Preferences::dataOutputPort)).isNull();
}

// An event goes to every port whose input number matches, so several ports may receive the same
// one.
HRESULT CompIMPInitialise::filterEvents(std::span<const MidiEvent> events, const IMPFilterContext& context) {
    IMemAPI* memAPI = m_memAPI;
    if (!memAPI) return E_FAIL;
    if (!(context.flags & IMPFilterContext::processing)) return S_OK;
    for (const MidiEvent& event : events) {
        if (memAPI->MAPI_closingDown(false) == 0) return S_OK;
        for (const auto& port : m_ports) {
            if (port->inputNumber() != event.port) continue;
            if (event.type == MidiEvent::systemExclusive) {
                port->readMIDI(static_cast<int>(event.data.size()), event.data.data(), true, false);
                continue;
            }
            // Channel messages pass only if the port accepts them, their type is in the table and
            // enough data is there; first() below requires that length. Surplus bytes are dropped.
            const auto* kind = std::ranges::find(channelMessageKinds, event.type, &ChannelMessageKind::type);
            if (!port->acceptsChannelMessages() || kind == std::end(channelMessageKinds) ||
                event.data.size() < kind->dataLength)
                continue;
            // With status 0x90, channel 1 and data 3C 64, the message is 91 3C 64 and its length
            // 3. The mask keeps the channel out of the status bits, and the array limits
            // dataLength to 2.
            std::uint8_t message[3] = {static_cast<std::uint8_t>(kind->status | (event.channel & 0x0F))};
            std::ranges::copy(event.data.first(kind->dataLength), message + 1);
            port->readMIDI(1 + kind->dataLength, message, false, true);
        }
    }
    return S_OK;
}

HRESULT CompIMPInitialise::filterInfo(int* a, int* b, int* c) {
    *a = *b = 2;
    *c = 7;
    return S_OK;
}

HRESULT CompIMPInitialise::forwardCommand(bool save, IMPClientProgressHandler* progress,
                                          std::uint32_t feature) {
    return memAPI() ? memAPI()->MAPI_totalRecall(nullptr, save, feature, progress, nullptr) : E_UNEXPECTED;
}

HRESULT CompIMPInitialise::numberText(int number, QString* text) {
    if (!text) return E_UNEXPECTED;
    *text = QString::number(number);
    return S_OK;
}

// The answer is E_ABORT even without a memory object, so it does not tell whether a recall was
// pending.
HRESULT CompIMPInitialise::abortPending() {
    if (memAPI()) memAPI()->MAPI_cancelRecall();
    return E_ABORT;
}

HRESULT CompIMPInitialise::hostIcons(QString* off, QString* on) {
    if (off) *off = pictureAddress("icon_host_off.png");
    if (on) *on = pictureAddress("icon_host_on.png");
    return S_OK;
}

HRESULT CompIMPInitialise::options(RecallOptions* options) {
    if (!options) return E_UNEXPECTED;
    *options = {};
    if (!memAPI()) return S_OK;
    // Filled separately, so that a failed query leaves the caller with defaults instead of
    // half-written values.
    RecallOptions known;
    char16_t* names = nullptr;
    const HRESULT result = memAPI()->MAPI_recallFeatureSet(&known.count, &names, &known.current,
                                                           &known.offline, &known.reserved);
    // fromUtf16() copies up to the terminating zero, so the shared buffer can be freed right
    // after, whether or not the query succeeded.
    if (names) known.features = QString::fromUtf16(names);
    sharedFree(names);
    if (succeeded(result)) {
        *options = known;
        return result;
    }
    // Only the lowest bit counts: 3 means online, 2 means offline. The other options keep their
    // defaults, and the caller gets S_OK.
    options->offline = !(memAPI()->MAPI_online() & 1);
    return S_OK;
}

HRESULT CompIMPInitialise::GetPages(std::vector<GUID>* classes) {
    if (!classes) return E_OUTOFMEMORY;
    *classes = {CLSID_SonorakEditorPage};
    return S_OK;
}

// Both locks are held during the calls, so an add-on must not wait here for a thread that needs
// either of them.
void CompIMPInitialise::announceUiStage(IGenericEditorPluginInterface::UiStage stage) {
    const Lock lock(*this);
    for (const LoadedAddOn& each : m_addOns) each.addOn->uiStage(stage);
}

// Null without a memory object or when its Qt object is no TDocuSaveLoad, so callers have to test
// the result.
NS_Utilities::TDocuSaveLoad* CompIMPInitialise::document() const {
    return memAPI() ? dynamic_cast<NS_Utilities::TDocuSaveLoad*>(memAPI()->MAPI_qself()) : nullptr;
}

bool CompIMPInitialise::documentDirty() const {
    const Lock lock(*this);
    return document() && document()->DSL_documentDirty();
}

void CompIMPInitialise::setDocumentDirty(bool dirty) {
    const Lock lock(*this);
    if (document()) document()->DSL_setDocumentDirty(dirty);
}
