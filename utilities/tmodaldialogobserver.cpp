/*
 * Finds the active modal widget and rejects or closes it later, one for each call.
 */
#include "utilities/tmodaldialogobserver.h"

#include "utilities/application.h"

#include <QApplication>
#include <QDialog>
#include <QTimer>

bool TModalDialogObserver::moreProcessingNeeded() const {
    return qApp && QApplication::activeModalWidget();
}

void TModalDialogObserver::cancelAllDialogs() {
    QWidget* top = NS_Utilities::mainThreadRunning() ? QApplication::activeModalWidget() : nullptr;
    if (!top) return;
    // With the widget as context, the call is dropped if the widget is deleted first.
    QTimer::singleShot(0, top, [top] {
        if (auto* dialog = qobject_cast<QDialog*>(top))
            dialog->reject();
        else
            top->close();
    });
}
