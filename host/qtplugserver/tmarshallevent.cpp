/*
 * Both constructors end in one stored closure, which call() runs only while the QPointer still
 * finds its object.
 */
#include "host/qtplugserver/tmarshallevent.h"

#include <utility>

TMarshallEvent::TMarshallEvent(QObject* object, std::function<void(QObject*)> routine)
    : QEvent(eventType()), m_object(object), m_routine(std::move(routine)) {}

TMarshallEvent::TMarshallEvent(QObject* object, void (*routine)(QObject*, int), int value)
    : TMarshallEvent(object, [routine, value](QObject* object) { routine(object, value); }) {}

QEvent::Type TMarshallEvent::eventType() {
    // Registering again would yield another number, so the first is kept for all events.
    static const auto type = static_cast<QEvent::Type>(QEvent::registerEventType());
    return type;
}

void TMarshallEvent::call() const {
    if (m_object) m_routine(m_object);
}
