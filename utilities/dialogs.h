#pragma once

#include "utilities/export.h"

#include <QMessageBox>

#include <functional>

namespace NS_Utilities {

// The modal dialogs that the editor opens. Where no user sits in front of it, as in a test, each may be
// replaced by a function that gives the answer.
struct Dialogs {
    using Message = QMessageBox::StandardButton(QWidget* parent, QMessageBox::Icon icon, const QString& title,
                                                const QString& text, QMessageBox::StandardButtons buttons,
                                                QMessageBox::StandardButton defaultButton);
    // These answer an empty text when the user cancels.
    using FileName = QString(QWidget* parent, const QString& caption, const QString& start,
                             const QString& filter, QString* selectedFilter);

    using Item = QString(QWidget* parent, const QString& title, const QStringList& items);

    std::function<Message> message;
    std::function<FileName> saveFileName; // asks nothing about files that exist
    std::function<FileName> openFileName;
    std::function<Item> item; // one of the items
};
SONORAK_UTILITIES_EXPORT Dialogs& dialogs();

// Shows a message and answers the button that closed it. Without a title, the box has the editor's name.
SONORAK_UTILITIES_EXPORT QMessageBox::StandardButton
showMessage(QWidget* parent, QMessageBox::Icon icon, const QString& title, const QString& text,
            QMessageBox::StandardButtons buttons = QMessageBox::Ok,
            QMessageBox::StandardButton defaultButton = QMessageBox::NoButton);

} // namespace NS_Utilities
