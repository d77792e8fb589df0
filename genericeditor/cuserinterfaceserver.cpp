#include "genericeditor/cuserinterfaceserver.h"

#include "genericeditor/compimpinitialise.h"
#include "host/memapi/ieditorextensions.h"
#include "host/qtplugserver/cappserver.h"
#include "utilities/application.h"
#include "utilities/dialogs.h"
#include "utilities/files.h"
#include "utilities/pictures.h"

#include <QCoreApplication>
#include <QEvent>
#include <QLabel>
#include <QMenuBar>

#include <algorithm>
#include <optional>

namespace {

QString keyOf(const QUuid& feature, int instance) {
    return QStringLiteral("%1;%2").arg(instance).arg(feature.toString());
}

int instanceOf(const EditorFeatureDescriptor& feature, int index) {
    return feature.instance > 0 ? feature.instance : index;
}

// Without a memory there is nothing to lock.
std::optional<MemAPILock> lockOf(IMemAPI* memAPI) {
    if (!memAPI) return std::nullopt;
    return std::optional<MemAPILock>(std::in_place, *memAPI);
}

} // namespace

CUserInterfaceServer::~CUserInterfaceServer() {
    setHostWindow(nullptr, nullptr);
}

void CUserInterfaceServer::setHostWindow(QMenuBar* menuBar, QWidget* workspace) {
    m_menuBar = menuBar;
    m_workspace = workspace;
    m_menus.clear(); // the menus belong to the workspace
    if (!m_owner.memAPI() || m_owner.memAPI()->MAPI_closingDown(false)) destroyHiddenWindows();
}

HRESULT CUserInterfaceServer::mainEditorWindow(QWidget** out) {
    if (!out) return E_FAIL;
    *out = m_workspace;
    return S_OK;
}

HRESULT CUserInterfaceServer::addOnDirectory(IGenericEditorPluginInterface* addOn, QString* out) {
    const auto& all = m_owner.addOns();
    const auto found =
        std::ranges::find(all, addOn, [](const LoadedAddOn& each) { return each.addOn.get(); });
    if (!out || found == all.end()) return E_FAIL;
    *out = found->folder;
    return S_OK;
}

HRESULT CUserInterfaceServer::findAddOn(const QUuid& id, IGenericEditorPluginInterface** out) {
    if (!out) return E_FAIL;
    const auto& all = m_owner.addOns();
    const auto found = std::ranges::find(all, id, &LoadedAddOn::id);
    *out = found != all.end() ? found->addOn.get() : nullptr;
    return *out ? S_OK : E_FAIL;
}

HRESULT CUserInterfaceServer::findEditorWindow(const QUuid& feature, int instance, QWidget** out) {
    if (!out) return E_FAIL;
    *out = instance > 0 ? windowOf(keyOf(feature, instance)) : nullptr;
    return instance > 0 ? S_OK : E_FAIL;
}

HRESULT CUserInterfaceServer::embedWindow(QWidget* window, QWidget* parent, const QPoint& position,
                                          bool show) {
    if (!window) return E_FAIL;
    window->setParent(parent);
    window->move(position);
    window->setVisible(show);
    if (EditorWindow* known = find(window)) known->embedded = parent != nullptr;
    return S_OK;
}

HRESULT CUserInterfaceServer::createEditorWindow(const QUuid& feature, int index, QWidget** out,
                                                 const QRect* geometry, bool show) {
    if (!out) return E_FAIL;
    *out = nullptr;
    if (m_workspace && m_workspace->isVisible())
        for (const LoadedAddOn& addOn : m_owner.addOns())
            if (addOn.id == feature) openFeature(addOn, index, {show, out, geometry});
    return *out ? S_OK : E_FAIL;
}

HRESULT CUserInterfaceServer::closeEditorWindows(QWidget* window) {
    if (!NS_Utilities::mainThreadRunning()) return E_FAIL;
    if (window) {
        closeWindow(window);
        return S_OK;
    }
    const QPointer self(this);
    closeAllWindows();
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    if (self) destroyHiddenWindows();
    return S_OK;
}

HRESULT CUserInterfaceServer::focusMainEditor(void* argument) {
    if (argument && m_workspace) m_workspace->setFocus(Qt::OtherFocusReason);
    return E_FAIL;
}

HRESULT CUserInterfaceServer::refreshMIDIPorts() {
    m_owner.refreshAllPorts();
    return S_OK;
}

HRESULT CUserInterfaceServer::closeMainEditor() {
    if (!m_workspace) return E_FAIL;
    m_workspace->window()->close();
    return S_OK;
}

HRESULT CUserInterfaceServer::showHelp(const QString& name) {
    static const char inThisLibrary = 0;
    NS_Utilities::ShowHelpDocumentation("sonorak", m_workspace, name + ".pdf", &inThisLibrary);
    return S_OK;
}

HRESULT CUserInterfaceServer::notifyAddOns(int value) {
    for (const LoadedAddOn& each : m_owner.addOns())
        if (const HRESULT answer = each.addOn->broadcast(value)) return answer;
    return S_OK;
}

// Windows

CUserInterfaceServer::EditorWindow* CUserInterfaceServer::find(const QObject* window) {
    const auto found = std::ranges::find(
        m_windows, window, [](const EditorWindow& each) -> const QObject* { return each.widget; });
    return found != m_windows.end() ? &*found : nullptr;
}

QWidget* CUserInterfaceServer::windowOf(const QString& key) const {
    const auto found = std::ranges::find(m_windows, key, &EditorWindow::key);
    return found != m_windows.end() ? found->widget : nullptr;
}

void CUserInterfaceServer::openStartFeatures() {
    for (const LoadedAddOn& addOn : m_owner.addOns())
        for (int index = 1; index <= addOn.addOn->featureCount(); ++index) {
            const auto feature = addOn.addOn->featureInfo(index);
            if (feature && feature->has(EditorFeatureDescriptor::openedAtStart))
                openFeature(addOn, index, {});
        }
}

void CUserInterfaceServer::openFeature(const LoadedAddOn& addOn, int index, const Opening& opening) {
    using Flag = EditorFeatureDescriptor::Flag;
    if (opening.out) *opening.out = nullptr;
    const auto feature = addOn.addOn->featureInfo(index);
    IMemAPI* memAPI = m_owner.memAPI();
    if (!feature || !memAPI) return;
    IGenericEditorPluginInterface* handler = feature->handler ? feature->handler : addOn.addOn.get();

    if (feature->has(Flag::command)) {
        HRESULT result = S_OK;
        handler->executeFeature(index, &result);
        return;
    }
    if (!m_workspace) return;
    if (opening.show) showStartPicture();

    const int instance = instanceOf(*feature, index);
    const QString key = keyOf(feature->feature, instance);
    QPointer<QWidget> window;
    {
        const MemAPILock lock(*memAPI);
        if (feature->has(Flag::exclusive))
            for (int other = 1; other <= handler->featureCount(); ++other)
                if (const auto each = other != index ? handler->featureInfo(other) : std::nullopt)
                    if (QWidget* open = windowOf(keyOf(each->feature, instanceOf(*each, other))))
                        closeWindow(open);

        window = windowOf(key);
        const bool shownAgain = window && feature->has(Flag::singleInstance);
        if (!feature->has(Flag::oneShot)) CAppServer::PrepareForBusyAction();
        if (!shownAgain) {
            const bool first = !window;
            HRESULT result = S_OK;
            window = enoughHandles(*feature) ? handler->executeFeature(index, &result) : nullptr;
            if (window && first) registerWindow(*window, key, instance, *feature);
            IEditorExtensions* extensions = window ? handler->editorExtensionsOf(window) : nullptr;
            if (extensions) extensions->setMemAPI(memAPI);
            const bool kept = feature->has(Flag::keptForCaller) && opening.out;
            if (window && feature->has(Flag::oneShot) && !kept) {
                if (extensions) extensions->reserved3();
                window->deleteLater();
                window = nullptr;
            }
        }
        if (window && opening.geometry) window->resize(opening.geometry->size());
    }
    if (window) {
        if (opening.out) *opening.out = window;
        handler->windowOpened(window, feature->windowId ? feature->windowId : index);
    }
    if (window && opening.show && m_workspace) {
        const bool onTop = feature->has(Flag::toolWindow);
        if (window->parentWidget() != m_workspace)
            window->setParent(m_workspace, onTop ? Qt::Tool | Qt::WindowStaysOnTopHint : Qt::Widget);
        m_workspace->activateWindow();
        if (!opening.geometry && !window->isVisible() && m_lastPlaces.value(key).isValid())
            window->resize(m_lastPlaces[key].size());
    }
    if (opening.shownByCaller) return;
    delete m_startPicture.data();
    if (window && opening.show) {
        window->show();
        window->raise();
    }
}

bool CUserInterfaceServer::enoughHandles(const EditorFeatureDescriptor& feature) {
    if (NS_Utilities::hasHandlesFor(feature.gdiHandles, feature.userHandles)) return true;
    destroyHiddenWindows();
    if (feature.warnsWhenShort)
        NS_Utilities::showMessage(m_workspace, QMessageBox::Warning,
                                  feature.title.isEmpty() ? "Sonorak" : feature.title,
                                  tr("No more editor windows can be opened at this time.\n\n"
                                     "Please try closing other windows, and try again."));
    return false;
}

void CUserInterfaceServer::registerWindow(QWidget& window, const QString& key, int instance,
                                          const EditorFeatureDescriptor& feature) {
    if (feature.has(EditorFeatureDescriptor::mainWindow)) {
        window.setAttribute(Qt::WA_DeleteOnClose, false);
        window.setAttribute(Qt::WA_QuitOnClose, false);
    }
    m_windows.push_back({key, &window, instance, !feature.has(EditorFeatureDescriptor::oneShot)});
    connect(&window, &QObject::destroyed, this, &CUserInterfaceServer::windowDestroyed);
    window.installEventFilter(this);
}

bool CUserInterfaceServer::eventFilter(QObject* watched, QEvent* event) {
    EditorWindow* window = find(watched);
    if (!window) return false;
    if (event->type() == QEvent::Close) {
        const QWidget* parent = window->widget->parentWidget();
        m_lastPlaces[window->key] = {parent ? parent->pos() : QPoint(), window->widget->size()};
    }
    if (event->type() == QEvent::DeferredDelete && !window->embedded && !window->holdsLock &&
        m_owner.memAPI()) {
        m_owner.memAPI()->MAPI_lock(true);
        window->holdsLock = true;
    }
    return false;
}

void CUserInterfaceServer::windowDestroyed(QObject* window) {
    const EditorWindow* known = find(window);
    if (!known) return;
    const bool holdsLock = known->holdsLock;
    m_windows.erase(m_windows.begin() + (known - m_windows.data()));
    if (holdsLock) m_owner.memAPI()->MAPI_lock(false);
}

void CUserInterfaceServer::closeWindow(QWidget* window) {
    if (!NS_Utilities::mainThreadRunning()) return;
    {
        const auto lock = lockOf(m_owner.memAPI());
        if (window && NS_Utilities::cancelPopupWidgets()) {
            CAppServer::PrepareForBusyAction();
            window->close();
        }
    }
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
}

void CUserInterfaceServer::closeAllWindows() {
    if (!NS_Utilities::mainThreadRunning() || !m_workspace) return;
    const auto lock = lockOf(m_owner.memAPI());
    if (!NS_Utilities::cancelPopupWidgets()) return;
    const auto children = m_workspace->findChildren<QWidget*>(QString(), Qt::FindDirectChildrenOnly);
    const QList<QPointer<QWidget>> windows(children.begin(), children.end());
    for (const QPointer<QWidget>& window : windows)
        if (dynamic_cast<IEditorExtensions*>(window.data())) window->close();
}

void CUserInterfaceServer::destroyHiddenWindows() {
    if (!NS_Utilities::mainThreadRunning() || !m_owner.memAPI()) return;
    const MemAPILock lock(*m_owner.memAPI());
    const auto hidden = [](const EditorWindow& each) { return each.widget->isHidden(); };
    // Each one may take others along.
    for (auto next = std::ranges::find_if(m_windows, hidden); next != m_windows.end();
         next = std::ranges::find_if(m_windows, hidden))
        delete next->widget;
}

void CUserInterfaceServer::showStartPicture() {
    if (m_startPicture || !m_workspace || !m_windows.empty()) return;
    auto* picture = new QLabel(m_workspace);
    picture->setPixmap(NS_Utilities::loadPixmap(":/img/common/brvd_startup.png"));
    picture->show();
    picture->repaint();
    m_startPicture = picture;
}
