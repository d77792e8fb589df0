#include "utilities/application.h"

#include "utilities/ccustomlineedit.h"
#include "utilities/dialogs.h"

#include <QApplication>
#include <QFocusEvent>
#include <QThread>

#include <atomic>

namespace NS_Utilities {

namespace {

constexpr int mostWindows = 5500;
constexpr HRESULT cancelledByUser = 1223;
std::atomic<bool> japanese = false;

} // namespace

bool mainThreadRunning() {
    return qApp && qApp->thread() == QThread::currentThread();
}

bool cancelPopupWidgets() {
    if (mainThreadRunning())
        if (QWidget* popup = QApplication::activePopupWidget()) popup->close();
    return !QApplication::activePopupWidget();
}

void acceptTypedText() {
    for (const QWidget* window : QApplication::topLevelWidgets()) {
        auto* field = qobject_cast<CCustomLineEdit*>(window->focusWidget());
        if (!field) continue;
        if (field->hasFocus()) return field->parentWidget()->setFocus(Qt::OtherFocusReason);
        // One in a window that isn't active has lost the focus only for a while.
        QFocusEvent leaves(QEvent::FocusOut, Qt::OtherFocusReason);
        QCoreApplication::sendEvent(field, &leaves);
        return;
    }
}

Qt::KeyboardModifiers modifierState() {
    return QGuiApplication::queryKeyboardModifiers() &
           (Qt::ShiftModifier | Qt::ControlModifier | Qt::AltModifier);
}

bool isLanguageJp() {
    return japanese;
}

void setIsLanguageJp(bool value) {
    japanese = value;
}

void milisecondDelay(std::int32_t milliseconds) {
    if (milliseconds > 0) QThread::msleep(static_cast<unsigned long>(milliseconds));
}

bool aborted(HRESULT result) {
    return result == E_ABORT || result == cancelledByUser;
}

DesktopUse& desktopUse() {
    static const auto none = [] { return 0; };
    static DesktopUse use{none, none, none};
    return use;
}

bool hasHandlesFor(int gdi, int user) {
    constexpr int quota = 5000, reserve = 1000;
    const auto fits = [](const std::function<int()>& count, int needed) {
        return (count ? count() : 0) + needed + reserve < quota;
    };
    return fits(desktopUse().gdiHandles, gdi) && fits(desktopUse().userHandles, user);
}

QWidget* checkForSystemLimit(QWidget* widget, const char* title, bool silent) {
    if (!mainThreadRunning() || desktopUse().windows() <= mostWindows) return widget;
    delete widget;
    if (!silent)
        showMessage(nullptr, QMessageBox::Warning, QString::fromLocal8Bit(title),
                    "No more editor windows can be opened at this time.\r\n"
                    "Please try closing other windows, and try again.");
    return nullptr;
}

int numberOfWidgets(const QWidget* widget) {
    if (!widget) return static_cast<int>(QApplication::allWidgets().size());
    return 1 + static_cast<int>(widget->findChildren<QWidget*>().size());
}

} // namespace NS_Utilities
