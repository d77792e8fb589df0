/*
 * Places a main window inside a parent given by its native handle, and takes it out again. A
 * handle that belongs to a widget of this program becomes an ordinary Qt parent; another one is
 * wrapped in a QWindow and joined at the native level. Each change of parent first leaves the
 * foreign one, as the destructor does.
 */
#include "host/qtplugserver/cforeignwindowwrapper.h"

#include <QEvent>
#include <QMdiArea>
#include <QMdiSubWindow>
#include <QThread>

CForeignWindowWrapper::CForeignWindowWrapper(WId parent, const QPoint* position, const QSize* size,
                                             FocusHook focusHook)
    : m_focusHook(focusHook) {
    mySetParent(parent, position, size, false);
}

CForeignWindowWrapper::~CForeignWindowWrapper() {
    leaveForeignParent();
}

void CForeignWindowWrapper::mySetParent(WId parent, const QPoint* position, const QSize* size, bool visible) {
    leaveForeignParent();
    QWidget* host = QWidget::find(parent);
    setParent(host, host ? Qt::Widget : Qt::Window);
    m_parentHandle = parent;
    if (parent && !host) m_foreignParent.reset(QWindow::fromWinId(parent));
    if (m_foreignParent) {
        // Called for its effect: it creates the native window, without which windowHandle() would
        // be null.
        winId();
        windowHandle()->setParent(m_foreignParent.get());
    }
    if (position) move(*position);
    if (size) resize(*size);
    // Comes last because setParent() hides the widget, even one that was visible before.
    setVisible(visible);
}

void CForeignWindowWrapper::myRemoveParent() {
    const auto remove = [this] { mySetParent(0, nullptr, nullptr, false); };
    if (QThread::currentThread() == thread()) {
        remove();
    } else {
        // The window is the context of the call, so Qt drops the call if the window is destroyed
        // first.
        QMetaObject::invokeMethod(this, remove, Qt::QueuedConnection);
    }
}

bool CForeignWindowWrapper::isMDIChild() const {
    return subWindow() != nullptr;
}

void CForeignWindowWrapper::activateMDI(bool active) {
    QMdiSubWindow* window = subWindow();
    if (window && window->mdiArea()) window->mdiArea()->setActiveSubWindow(active ? window : nullptr);
}

bool CForeignWindowWrapper::event(QEvent* event) {
    const bool activated = event->type() == QEvent::WindowActivate;
    if (m_focusHook && (activated || event->type() == QEvent::WindowDeactivate)) m_focusHook(this, activated);
    return QMainWindow::event(event);
}

QMdiSubWindow* CForeignWindowWrapper::subWindow() const {
    for (QWidget* widget = parentWidget(); widget; widget = widget->parentWidget())
        if (auto* window = qobject_cast<QMdiSubWindow*>(widget)) return window;
    return nullptr;
}

// The native parent owns its children: without this it would take this window along.
void CForeignWindowWrapper::leaveForeignParent() {
    // Has to come before the reset below, which deletes the QWindow and its children with it.
    if (m_foreignParent && windowHandle()) windowHandle()->setParent(nullptr);
    m_foreignParent.reset();
}
