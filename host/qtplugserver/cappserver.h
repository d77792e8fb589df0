#pragma once

#include "host/qtplugserver/export.h"

#include <QObject>

#include <atomic>

// The way of every thread to the GUI thread of the running QApplication.
class SONORAK_QTPLUGSERVER_EXPORT CAppServer {
public:
    // Each call takes a reference, which release() gives back. The dispatcher exists from the first one on
    // and goes with the last, after the calls that were posted to it until then.
    static CAppServer* Instance();
    static void release();

    // Shows that the editor is at work until the GUI thread is back in its event loop.
    static void PrepareForBusyAction();

    static std::atomic<QObject*> s_marshallDispatcher;

private:
    CAppServer() = default;
};
