#pragma once

#include "utilities/export.h"

#include <QObject>

// Closes the modal dialogs that stand in the way of a shut-down.
class SONORAK_UTILITIES_EXPORT TModalDialogObserver : public QObject {
    Q_OBJECT

public:
    using QObject::QObject;

    bool moreProcessingNeeded() const;

public slots:
    // Rejects the dialog on top as soon as the event loop runs; call it again while more processing is
    // needed.
    void cancelAllDialogs();
};
