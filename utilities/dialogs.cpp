/*
 * Runs the common dialogs through one shared set of functions, which starts out with those that
 * open Qt's dialogs. Callers get the set by reference, so an entry exchanged there serves later
 * calls as well. Messages take the same way, with a title filled in where none is given.
 */
#include "utilities/dialogs.h"

#include <QFileDialog>
#include <QInputDialog>
#include <QPointer>

namespace NS_Utilities {

namespace {

// Carriage returns are removed, so "a\r\nb" shows as two lines with nothing left over.
QMessageBox::StandardButton runMessageBox(QWidget* parent, QMessageBox::Icon icon, const QString& title,
                                          const QString& text, QMessageBox::StandardButtons buttons,
                                          QMessageBox::StandardButton defaultButton) {
    // The parent may go, and the box with it, while the box is open.
    const QPointer<QMessageBox> box =
        new QMessageBox(icon, title, QString(text).remove('\r'), buttons, parent);
    box->setTextFormat(Qt::PlainText); // the text may hold a file's name
    box->setDefaultButton(defaultButton);
    const auto answer = static_cast<QMessageBox::StandardButton>(box->exec());
    // The pointer is null if the parent took the box along, and deleting null does nothing.
    delete box.data();
    return answer;
}

QString runSaveDialog(QWidget* parent, const QString& caption, const QString& start, const QString& filter,
                      QString* selectedFilter) {
    // An existing file can be picked without a question, so asking is left to the caller. A
    // cancelled dialog gives an empty string.
    return QFileDialog::getSaveFileName(parent, caption, start, filter, selectedFilter,
                                        QFileDialog::DontConfirmOverwrite);
}

QString runOpenDialog(QWidget* parent, const QString& caption, const QString& start, const QString& filter,
                      QString* selectedFilter) {
    return QFileDialog::getOpenFileName(parent, caption, start, filter, selectedFilter);
}

QString runItemDialog(QWidget* parent, const QString& title, const QStringList& items) {
    bool isChosen = false;
    // getItem answers an item even when cancelled, so the flag has to decide. The choice starts at
    // the first item, and the user cannot type one of his own.
    const QString item = QInputDialog::getItem(parent, title, QString(), items, 0, false, &isChosen,
                                               Qt::Dialog | Qt::WindowTitleHint | Qt::WindowSystemMenuHint |
                                                   Qt::WindowCloseButtonHint);
    return isChosen ? item : QString();
}

} // namespace

Dialogs& dialogs() {
    // Made on the first call, and once only, even if several threads call together.
    static Dialogs instance{runMessageBox, runSaveDialog, runOpenDialog, runItemDialog};
    return instance;
}

QMessageBox::StandardButton showMessage(QWidget* parent, QMessageBox::Icon icon, const QString& title,
                                        const QString& text, QMessageBox::StandardButtons buttons,
                                        QMessageBox::StandardButton defaultButton) {
    return dialogs().message(parent, icon, title.isEmpty() ? "Sonorak Editor" : title, text, buttons,
                             defaultButton);
}

} // namespace NS_Utilities
