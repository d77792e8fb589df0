#pragma once

#include "host/qtplugserver/export.h"

#include <QEvent>
#include <QPointer>

#include <functional>

// A call for the GUI thread: post it to CAppServer::s_marshallDispatcher. Calls are made in the order in
// which they were posted; one whose object is gone by then is left out.
class SONORAK_QTPLUGSERVER_EXPORT TMarshallEvent : public QEvent {
public:
    TMarshallEvent(QObject* object, std::function<void(QObject*)> routine);
    TMarshallEvent(QObject* object, void (*routine)(QObject*, int), int value);

    static QEvent::Type eventType();
    void call() const;

private:
    QPointer<QObject> m_object;
    std::function<void(QObject*)> m_routine;
};
