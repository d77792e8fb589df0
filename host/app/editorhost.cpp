#include "host/app/editorhost.h"

#include "host/memapi/editorstate.h"
#include "host/memapi/imemapi.h"
#include "host/memapi/iprefsquery.h"
#include "host/memapi/preferences.h"
#include "host/qtplugserver/cappserver.h"
#include "host/qtplugserver/cforeignwindowwrapper.h"
#include "platform/classobject.h"
#include "platform/module.h"
#include "utilities/dialogs.h"
#include "utilities/tdocusaveload.h"

#include <QApplication>
#include <QCloseEvent>
#include <QEventLoop>
#include <QIcon>
#include <QLibrary>
#include <QScreen>
#include <QScrollArea>
#include <QScrollBar>
#include <QSettings>
#include <QUrl>
#include <QWheelEvent>

#include <algorithm>
#include <cstdio>
#include <mutex>

namespace {

constexpr int portCheckMilliseconds = 500;
constexpr int libraryFailure = 2;

// The editor's libraries lie in one folder.
QString pathOfPlugin() {
    const auto folder = moduleDirectory(reinterpret_cast<const void*>(&systemMidiDriver));
    return QString::fromStdString((folder / "libsonorak_genericeditor.so").string());
}

bool hasSettings() {
    return !QSettings(QSettings::UserScope, "VELTRIX", "SonorakEditor").allKeys().isEmpty();
}

// On an account without settings, the instrument's data come to the editor at first: what the user has made
// there is not overwritten by an empty document. That holds now, too, where no settings can be written.
void makeFirstSettings(IPrefsQuery& preferences) {
    using namespace Preferences;
    for (const int preference : {synchronisesMaster, masterToEditor, synchronisesCurrent, currentToEditor,
                                 synchronisesVoices, voicesToEditor})
        preferences.setValue(preference, 1);
    preferences.keep();
}

// Lets events run, deferred deletions among them, until a condition holds.
template <class Condition>
void runUntil(Condition condition) {
    QEventLoop loop;
    QTimer check;
    QObject::connect(&check, &QTimer::timeout, &loop, [&] {
        if (condition()) loop.quit();
    });
    check.start(1);
    if (!condition()) loop.exec();
}

} // namespace

// Answers for the ports and notifies the plug-in when they change.
class EditorHost::Services final : public IMPNotificationSource {
public:
    explicit Services(MidiHost& midi) : m_midi(midi) {}

    HRESULT QueryInterface(const GUID& iid, void** object) override {
        *object = iid == IID_IUnknown || iid == IID_IMPNotificationSource ? this : nullptr;
        if (!*object) return m_midi.QueryInterface(iid, object);
        AddRef();
        return S_OK;
    }
    std::uint32_t AddRef() override { return ++m_references; }
    std::uint32_t Release() override {
        const std::uint32_t references = --m_references;
        if (references == 0) delete this;
        return references;
    }

    HRESULT advise(IMPNotificationSink* sink, std::uint32_t* cookie) override {
        m_sinks.push_back({* cookie = ++m_lastCookie, ComPtr(sink)});
        return S_OK;
    }
    HRESULT unadvise(std::uint32_t cookie) override {
        return std::erase_if(m_sinks, [&](const Sink& each) { return each.cookie == cookie; }) ? S_OK
                                                                                               : E_FAIL;
    }
    void notify(const tagMPMSG& message) {
        for (const Sink& each : std::vector(m_sinks)) each.sink->notify(message);
    }

private:
    struct Sink {
        std::uint32_t cookie;
        ComPtr<IMPNotificationSink> sink;
    };

    MidiHost& m_midi;
    std::atomic<std::uint32_t> m_references = 0;
    std::uint32_t m_lastCookie = 0;
    std::vector<Sink> m_sinks;
};

// As large as the page that it shows or, on a lower screen, with scroll bars.
class EditorWindow final : public QScrollArea {
public:
    explicit EditorWindow(const EditorHost& host) : m_host(host) { setFrameShape(NoFrame); }

    void setPage(QWidget& page) {
        setWidget(&page);
        setFocusProxy(&page);
        constexpr QSize windowFrame(2, 40); // at most, as the window manager adds it later
        const QSize room = screen()->availableSize() - windowFrame;
        QSize size = page.size();
        if (size.height() > room.height()) size.rwidth() += verticalScrollBar()->sizeHint().width();
        if (size.width() > room.width()) size.rheight() += horizontalScrollBar()->sizeHint().height();
        // Where a point isn't a whole number of pixels, Qt has the window resized in steps of several pixels.
        // They count from this size, which is also the least one unless another is set.
        setBaseSize(size.boundedTo(room));
        if (size == page.size()) return setFixedSize(size);
        setMinimumSize(minimumSizeHint());
        setMaximumSize(size);
        resize(size.boundedTo(room));
    }

protected:
    // Only the bars scroll: a wheel that moved the page would turn the control that comes below the pointer.
    void wheelEvent(QWheelEvent* event) override { event->ignore(); }

    // Unsaved changes are a question, as they are for a new document.
    void closeEvent(QCloseEvent* event) override {
        event->ignore();
        if (m_closing) return;
        m_closing = true;
        auto* memAPI = m_host.memAPI();
        auto* document = memAPI ? dynamic_cast<NS_Utilities::TDocuSaveLoad*>(memAPI->MAPI_qself()) : nullptr;
        m_closing = !document || succeeded(document->DSL_discardCurrentDocument(this, 0));
        // quit() would ask this window again, and leave the loops of dialogs and waits running.
        if (m_closing) QCoreApplication::exit(0);
    }

private:
    const EditorHost& m_host;
    bool m_closing = false;
};

EditorHost::EditorHost(std::shared_ptr<MidiDriver> driver)
    : m_midi(MidiHost::create(std::move(driver))), m_services(new Services(*m_midi)) {
    QObject::connect(&m_portCheck, &QTimer::timeout, [this] {
        const bool portsChanged = m_midi->portsChanged();
        if (m_midi->messagesLost()) m_services->notify({hostMessagesLost});
        if (portsChanged) m_services->notify({hostPortsChanged});
    });
}

EditorHost::~EditorHost() = default;

IMemAPI* EditorHost::memAPI() const {
    ComPtr<IMemAPI> memAPI;
    if (m_plugin) m_plugin->QueryInterface(IID_IMemAPI, memAPI.out());
    return memAPI.get(); // the plug-in keeps it
}

QWidget& EditorHost::window() const {
    return *m_window;
}

int EditorHost::run() {
    QApplication::setQuitOnLastWindowClosed(false);
    m_window = std::make_unique<EditorWindow>(*this);
    int code = libraryFailure;
    if (const QString failure = open(); failure.isEmpty()) {
        code = QApplication::exec();
    } else {
        std::fprintf(stderr, "%s\n", qPrintable(failure));
        NS_Utilities::showMessage(nullptr, QMessageBox::Critical, "Sonorak Editor", failure);
    }
    close();
    return code;
}

// Answers what stands in the way.
QString EditorHost::open() {
    QLibrary library(pathOfPlugin());
    const auto registerServer = reinterpret_cast<HRESULT (*)()>(library.resolve("DllRegisterServer"));
    if (!registerServer) return library.errorString();
    registerServer();
    createInstance(CLSID_SonorakEditor, IID_IMPInitialise, m_plugin.out());
    createInstance(CLSID_SonorakEditorPage, IID_IPropertyPage, m_page.out());
    const bool isFirstStart = !hasSettings();
    std::uint32_t flags = 0;
    if (!m_plugin || !m_page || failed(m_plugin->initialise(m_services.get(), m_midi.get(), &flags)))
        return QStringLiteral("The editor could not be started.");
    IMemAPI* const memAPI = this->memAPI();
    if (IPrefsQuery* preferences = memAPI ? memAPI->MAPI_prefs() : nullptr; preferences && isFirstStart)
        makeFirstSettings(*preferences);

    PageInfo page;
    m_page->GetPageInfo(&page);
    m_window->setWindowTitle(page.title + " Editor");
    if (ComPtr<IMPServices> services; succeeded(m_plugin->QueryInterface(IID_IMPServices, services.out()))) {
        QString icon;
        services->hostIcons(nullptr, &icon);
        m_window->setWindowIcon(QIcon(QUrl(icon).toLocalFile()));
    }
    IUnknown* const plugin = m_plugin.get();
    m_page->SetObjects({&plugin, 1});
    m_page->Activate(m_window->winId(), QRect(QPoint(), page.size));
    if (auto* shown = m_window->findChild<CForeignWindowWrapper*>()) m_window->setPage(*shown);
    m_window->show();
    m_page->Show(true);
    QTimer::singleShot(0, m_window.get(), [this] { offerSynchronisation(); }); // the main window comes first
    m_portCheck.start(portCheckMilliseconds);
    return {};
}

// The editor leaves a host time to restore a project before it offers to synchronise. This one has none, so
// the offer comes with the instrument's next answer.
void EditorHost::offerSynchronisation() {
    IMemAPI* memAPI = this->memAPI();
    if (!memAPI) return;
    QMetaObject::invokeMethod(memAPI->MAPI_qself(), "callOffPreventOpenSyncDialog");
    memAPI->MAPI_setIndParam(OnlineState::block, OnlineState::param, 0, OnlineState::Offline);
}

void EditorHost::close() {
    m_portCheck.stop();
    if (m_page) {
        m_page->Deactivate();
        // A page that is still opening windows removes itself later.
        runUntil([this] { return !m_window->findChild<CForeignWindowWrapper*>(); });
        m_page.reset();
    }
    m_window->hide(); // the ports may take a while to send the rest
    if (m_plugin) m_plugin->uninitialise();
    m_plugin.reset();
    runUntil([] { return !CAppServer::s_marshallDispatcher; });
    m_window.reset();
}
