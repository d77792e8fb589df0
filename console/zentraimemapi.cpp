/*
 * Governs the life of a parameter memory, from construction to the last release. The constructor
 * runs initialize(), which registers contents under a root of its own, builds the assistant and
 * then the helpers that work on this object, and leaves the translator and the face to the GUI
 * thread. Release() runs close() before deleting, so that the helpers end while the object is
 * still whole. The mode getters read the host's preferences.
 */
#include "console/zentraimemapi.h"

#include "console/cidentityrequest.h"
#include "console/cmidiportnamemanager.h"
#include "console/cmidireceive.h"
#include "console/comparebuffers.h"
#include "console/csynchronousbulksender.h"
#include "console/csyncmanager.h"
#include "console/ctotalrecall.h"
#include "console/instrumentcommands.h"
#include "console/undohistory.h"
#include "console/userswork.h"
#include "console/zentraassistant.h"
#include "console/zentraqobject.h"
#include "contsrv/file.h"
#include "factory/factorycontent.h"
#include "host/memapi/preferences.h"
#include "platform/module.h"
#include "utilities/application.h"

#include <QCoreApplication>
#include <QLocale>
#include <QTranslator>

ZentraIMemAPI::ZentraIMemAPI()
    : m_undo(std::make_unique<UndoHistory>()), m_compare(std::make_unique<CompareBuffers>()),
      m_usersWork(std::make_unique<UsersWork>(*this)), m_commands(std::make_shared<InstrumentCommands>()),
      m_portNameManager(std::make_unique<CMidiPortNameManager>(*this)) {
    initialize();
}

// Defaulted here and not in the header, as the types that the unique pointers own are complete
// only here.
ZentraIMemAPI::~ZentraIMemAPI() = default;

HRESULT ZentraIMemAPI::initialize() {
    static std::atomic<int> instances = 0;
    // The counter gives each instance in the process its own root: "/Sonorak1" for the first,
    // "/Sonorak2" for the second, even if the first is gone.
    m_contentRoot = "/Sonorak" + std::to_string(++instances);
    Factory::registerPresets(m_contentRoot);
    Factory::registerUserArea(m_contentRoot);

    const HRESULT result = ModelServiceIMemAPI::initialize();
    m_assistant =
        std::make_unique<ZentraAssistant>(this, m_contentRoot + "/Preset", m_contentRoot + "/UserTemplate");
    m_assistant->registerParameterNames();

    // Must exist before the receiver is made, which gets *face(), and before the queued call
    // below, which needs it as its context.
    m_qself = std::make_unique<ZentraQObject>(this);
    m_identityRequest = std::make_unique<CIdentityRequest>(*this);
    m_receive = std::make_unique<CMidiReceive>(*this, *face());
    m_autoSyncManager = std::make_unique<CAutoSyncManager>(*this);
    m_dataSyncManager = std::make_unique<CDataSyncManager>(*this);
    m_bulkSender = std::make_unique<CSynchronousBulkSender>(*this, m_commands->voicesSent);
    m_totalRecall = std::make_unique<CTotalRecall>(*this);
    // On another thread the work is queued with m_qself as its context, so a call still waiting
    // when close() destroys that object is dropped.
    if (NS_Utilities::mainThreadRunning())
        initializeOnGuiThread();
    else
        QMetaObject::invokeMethod(
            m_qself.get(), [this] { initializeOnGuiThread(); }, Qt::QueuedConnection);

    captureCompareBaseline();
    for (int part = 0; part < partCount; ++part) capturePartCompareBaseline(part);
    clearEffectBypass();
    m_usersWork->begin(0);
    return result;
}

void ZentraIMemAPI::initializeOnGuiThread() {
    auto translator = std::make_unique<QTranslator>();
    const auto directory = moduleDirectory(reinterpret_cast<const void*>(&MemAPI_Factory));
    const QString name = "/sonorak_" + QLocale::system().name() + ".qm";
    if (translator->load(QString::fromStdString(directory.string()) + name)) {
        NS_Utilities::setIsLanguageJp(true);
        QCoreApplication::installTranslator(translator.get());
        // Installing doesn't pass ownership to the application, so the member keeps the translator
        // alive until close().
        m_translator = std::move(translator);
    }
    face()->initialize();
}

// Threads end first, and without a lock that they may wait for. What they use goes afterwards.
void ZentraIMemAPI::close() {
    abandonReplies();
    m_receive->stop();
    releasePortIdentities();
    m_translator.reset();
    MAPI_flushUndoBuffers();
    m_totalRecall.reset();
    m_autoSyncManager.reset();
    m_dataSyncManager.reset();
    m_bulkSender.reset();
    m_receive.reset();
    m_identityRequest.reset();
    // Goes after the receiver, which was given a reference to it.
    m_qself.reset();
    terminate();
    ContSrv::File::remove(m_contentRoot + "/*");
}

// Both interfaces get the same pointer, with a reference added for the caller. For any other the
// result is set to null and the count stays.
HRESULT ZentraIMemAPI::QueryInterface(const GUID& iid, void** object) {
    if (!object) return E_POINTER;
    *object = iid == IID_IUnknown || iid == IID_IMemAPI ? static_cast<IMemAPI*>(this) : nullptr;
    if (!*object) return E_NOINTERFACE;
    AddRef();
    return S_OK;
}

std::uint32_t ZentraIMemAPI::AddRef() {
    return ++m_references;
}

std::uint32_t ZentraIMemAPI::Release() {
    // The count is kept in a local, as m_references is gone after the delete. It starts at 1, so a
    // Release() without any AddRef() already closes.
    const std::uint32_t left = --m_references;
    if (left == 0) {
        close();
        delete this;
    }
    return left;
}

ZentraAssistant* ZentraIMemAPI::assistant() {
    // The cast needs no check, since initialize() puts nothing but a ZentraAssistant there.
    return static_cast<ZentraAssistant*>(m_assistant.get());
}

ZentraQObject* ZentraIMemAPI::face() const {
    return static_cast<ZentraQObject*>(m_qself.get());
}

// How the user wants controls to follow the mouse.

bool ZentraIMemAPI::MAPI_guideMode() {
    // Any value but 0 turns the guide on; without a preference from the host it is off.
    return preference(Preferences::knobGuide).value_or(0) != 0;
}

int ZentraIMemAPI::MAPI_knobMode() {
    return preference(Preferences::knobMode).value_or(0);
}

int ZentraIMemAPI::MAPI_sliderMode() {
    return preference(Preferences::sliderMode).value_or(0);
}

int ZentraIMemAPI::MAPI_spinButtonMode() {
    return preference(Preferences::spinButtonMode).value_or(0);
}
