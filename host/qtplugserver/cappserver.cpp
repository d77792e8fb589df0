/*
 * Counts references to a dispatcher object that lives on the GUI thread and makes the calls
 * carried by events posted to it. One lock covers the count together with creating and retiring
 * the dispatcher.
 */
#include "host/qtplugserver/cappserver.h"

#include "host/qtplugserver/tmarshallevent.h"

#include <QApplication>
#include <QThread>
#include <QTimer>

#include <mutex>

constinit std::atomic<QObject*> CAppServer::s_marshallDispatcher{nullptr};

namespace {

class MarshallDispatcher final : public QObject {
protected:
    void customEvent(QEvent* event) override {
        if (event->type() == TMarshallEvent::eventType()) static_cast<TMarshallEvent*>(event)->call();
    }
};

constinit std::mutex referenceLock;
int references = 0;

} // namespace

CAppServer* CAppServer::Instance() {
    static CAppServer server;
    const std::lock_guard lock(referenceLock);
    if (references++ == 0) {
        auto* dispatcher = new MarshallDispatcher;
        // Instance() may run on another thread, and an object's events are delivered on the thread
        // it belongs to.
        dispatcher->moveToThread(qApp->thread());
        s_marshallDispatcher = dispatcher;
    }
    return &server;
}

void CAppServer::release() {
    const std::lock_guard lock(referenceLock);
    if (references > 0 && --references == 0) s_marshallDispatcher.exchange(nullptr)->deleteLater();
}

void CAppServer::PrepareForBusyAction() {
    // An override cursor that is already set stays, so cursors don't pile up.
    if (QThread::currentThread() != qApp->thread() || QGuiApplication::overrideCursor()) return;
    QGuiApplication::setOverrideCursor(Qt::WaitCursor);
    QTimer::singleShot(0, qApp, &QGuiApplication::restoreOverrideCursor);
}
