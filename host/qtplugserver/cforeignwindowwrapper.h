#pragma once

#include "host/qtplugserver/export.h"

#include <QMainWindow>
#include <QMutex>
#include <QWindow>

#include <memory>

class QMdiSubWindow;

// A main window inside a window of the host. The host's window may belong to this program, or on systems
// that allow it to another one.
class SONORAK_QTPLUGSERVER_EXPORT CForeignWindowWrapper : public QMainWindow {
    Q_OBJECT

public:
    // Told when the window that holds this one gets or loses the focus.
    using FocusHook = void (*)(CForeignWindowWrapper* window, bool activated);

    CForeignWindowWrapper(WId parent, const QPoint* position, const QSize* size, FocusHook focusHook);
    ~CForeignWindowWrapper() override;

    // A window of its own when there is no parent. What is null stays as it is.
    void mySetParent(WId parent, const QPoint* position, const QSize* size, bool visible);

    // For any thread. What another than the GUI thread asks is done when that one gets to it.
    void myRemoveParent();

    bool isMDIChild() const;
    void activateMDI(bool active);

    WId nativeHandle() const { return effectiveWinId(); }
    WId nativeParentHandle() const { return m_parentHandle; }

    // Held by the focus hook while it posts a call for this window.
    QMutex& focusMutex() { return m_focusMutex; }

protected:
    bool event(QEvent* event) override;

private:
    QMdiSubWindow* subWindow() const;
    void leaveForeignParent();

    FocusHook m_focusHook;
    QMutex m_focusMutex;
    WId m_parentHandle = 0;
    std::unique_ptr<QWindow> m_foreignParent;
};
