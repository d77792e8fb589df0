#pragma once

#include "utilities/application.h"

#include <QCursor>
#include <QGuiApplication>

// Shows the user that the editor is at work. Other threads than that of the GUI show nothing.
class WaitCursor {
public:
    WaitCursor() {
        if (m_shown) QGuiApplication::setOverrideCursor(Qt::WaitCursor);
    }
    ~WaitCursor() {
        if (m_shown) QGuiApplication::restoreOverrideCursor();
    }
    WaitCursor(const WaitCursor&) = delete;
    WaitCursor& operator=(const WaitCursor&) = delete;

private:
    const bool m_shown = NS_Utilities::mainThreadRunning();
};
