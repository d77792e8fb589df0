#include "genericeditor/compipropertypage.h"

#include "genericeditor/compimpinitialise.h"
#include "genericeditor/comserver.h"
#include "genericeditor/cuserinterfaceserver.h"
#include "genericeditor/guicall.h"
#include "host/qtplugserver/cforeignwindowwrapper.h"

#include <QApplication>
#include <QMenuBar>

namespace {

constexpr QSize pageSize(1014, 679);
constexpr QColor frameColour(181, 181, 181);

QWidget* focusTargetOf(const QWidget& frame) {
    if (QWidget* popup = QApplication::activePopupWidget()) return popup;
    if (QWidget* modal = QApplication::activeModalWidget()) return modal;
    if (QWidget* focus = QApplication::focusWidget(); focus && focus->window() == frame.window())
        return focus;
    return frame.window()->findChild<QWidget*>();
}

// The host gives its window the focus, not one of ours.
void takeFocus(CForeignWindowWrapper* frame, bool activated) {
    const std::lock_guard lock(frame->focusMutex());
    if (!activated) return;
    postToGuiThread([frame = QPointer(frame)] {
        if (!frame || !frame->window()->isActiveWindow()) return;
        const bool covered = QApplication::activePopupWidget() || QApplication::activeModalWidget();
        if (frame->isMDIChild() && covered) return;
        if (QWidget* target = focusTargetOf(*frame)) target->setFocus(Qt::OtherFocusReason);
    });
}

} // namespace

CompIPropertyPage::CompIPropertyPage() {
    CAppServer::Instance();
    countObject(+1);
}

HRESULT CompIPropertyPage::QueryInterface(const GUID& iid, void** object) {
    *object = iid == IID_IUnknown || iid == IID_IPropertyPage ? this : nullptr;
    if (!*object) return E_NOINTERFACE;
    AddRef();
    return S_OK;
}

std::uint32_t CompIPropertyPage::Release() {
    const std::uint32_t references = --m_references;
    if (references > 0) return references;
    m_references = 1; // for the calls that are carried to the GUI thread
    Deactivate();
    if (--m_references == 0) {
        delete this;
        countObject(-1);
        CAppServer::release();
    }
    return 0;
}

HRESULT CompIPropertyPage::GetPageInfo(PageInfo* info) {
    if (!info) return E_INVALIDARG;
    *info = {"Sonorak", pageSize};
    return S_OK;
}

HRESULT CompIPropertyPage::SetObjects(std::span<IUnknown* const> objects) {
    if (objects.size() != 1) return S_OK;
    ComPtr<IMPInitialise> plugin;
    objects[0]->QueryInterface(IID_IMPInitialise, plugin.out());
    m_plugin = static_cast<CompIMPInitialise*>(plugin.get());
    m_object = ComPtr<IUnknown>(plugin.get());
    return S_OK;
}

bool CompIPropertyPage::isTimeFor(std::function<void()> call) {
    if (NS_Utilities::mainThreadRunning() && !m_plugin->uiBusy) return true;
    postToGuiThread([self = ComPtr<IPropertyPage>(this), call = std::move(call)] { call(); });
    return false;
}

HRESULT CompIPropertyPage::Activate(WId parent, const QRect& place) {
    if (!m_plugin) return E_FAIL;
    if (!isTimeFor([=, this] { Activate(parent, place); }) || m_frame) return S_OK;

    m_plugin->uiBusy = true;
    const QPoint position = place.topLeft();
    const QSize size = place.size();
    m_frame = new CForeignWindowWrapper(parent, &position, &size, takeFocus);
    m_frame->setAutoFillBackground(true);
    m_frame->setPalette(QPalette(frameColour));

    auto* workspace = new QWidget(m_frame);
    workspace->setWindowTitle("Sonorak");
    workspace->setFocusPolicy(Qt::ClickFocus);
    m_frame->setCentralWidget(workspace);
    // Until the main window is there, commands have nothing to act on.
    m_frame->menuBar()->setEnabled(false);
    m_plugin->userInterface().setHostWindow(m_frame->menuBar(), workspace);
    m_plugin->userInterface().buildMenus();
    if (m_frame->isMDIChild()) {
        m_frame->setFocusPolicy(Qt::ClickFocus);
        m_frame->setFocus();
    } else {
        workspace->setFocus(Qt::OtherFocusReason);
    }
    m_plugin->uiBusy = false;
    return S_OK;
}

HRESULT CompIPropertyPage::Show(bool visible) {
    if (!m_plugin) return E_FAIL;
    if (!isTimeFor([=, this] { Show(visible); })) return S_OK;
    if (!m_frame) return E_UNEXPECTED;
    m_frame->setVisible(visible);
    if (visible) {
        m_plugin->uiBusy = true; // until its windows are there
        m_plugin->userInterface().reopenKeptWindows();
    }
    return S_OK;
}

HRESULT CompIPropertyPage::Move(const QRect& place) {
    if (!m_plugin) return E_FAIL;
    if (isTimeFor([=, this] { Move(place); }) && m_frame) m_frame->resize(place.size());
    return S_OK;
}

HRESULT CompIPropertyPage::Deactivate() {
    if (!m_plugin) return S_OK;
    if (!NS_Utilities::mainThreadRunning()) {
        if (m_frame) m_frame->myRemoveParent(); // the host's window may go at once
        callOnGuiThreadAndWait([self = ComPtr<IPropertyPage>(this), this] { Deactivate(); });
        return S_OK;
    }
    if (isTimeFor([this] { Deactivate(); })) removeUserInterface();
    return S_OK;
}

void CompIPropertyPage::removeUserInterface() {
    m_plugin->uiBusy = true;
    if (m_frame) {
        IMemAPI* memAPI = m_plugin->memAPI();
        if (memAPI) memAPI->MAPI_setIgnoreIntermediateChanges(true);
        CUserInterfaceServer& server = m_plugin->userInterface();
        server.destroyHiddenWindows();
        server.keepWindowsOnHide();
        m_frame->hide();
        server.closeAllWindows();
        server.setHostWindow(nullptr, nullptr);
        m_plugin->announceUiStage(IGenericEditorPluginInterface::uiRemoved);
        if (memAPI) memAPI->MAPI_setIgnoreIntermediateChanges(false);
        delete m_frame.data();
    }
    m_plugin->uiBusy = false;
    m_plugin = nullptr;
    m_object.reset();
}
