#include "widgets/bound.h"

void bindLike(TMemProxy& part, const TMemProxy& control) {
    part.disconnectMemAPI();
    const bool filtersEvents = part.binding.filtersEvents;
    part.binding = control.binding;
    part.binding.filtersEvents |= filtersEvents;
    part.setUndoEnable(control.isUndoEnable());
    part.setNumDefaultKind(control.numDefaultKind());
    auto* object = dynamic_cast<QObject*>(&part);
    if (object && part.binding.filtersEvents && !filtersEvents)
        object->installEventFilter(control.binding.memAPI->MAPI_qself());
}

QList<CSimpleNotifier*> notifiersOf(QWidget* owner, const QString& namedAddresses) {
    QList<CSimpleNotifier*> notifiers;
    for (const QString& address : namedAddresses.split(';')) {
        notifiers << new CSimpleNotifier(owner, nullptr);
        notifiers.last()->setNamedAddress(address);
    }
    return notifiers;
}

void UndoCompanions::set(QWidget* control, const QString& namedAddresses) {
    for (CSimpleNotifier* notifier : m_notifiers) delete notifier;
    m_notifiers.clear();
    m_addresses = namedAddresses;
    if (namedAddresses.isEmpty()) return;
    for (CSimpleNotifier* notifier : notifiersOf(control, namedAddresses)) m_notifiers << notifier;
}

void UndoCompanions::copy(QDataStream& stream) const {
    for (CSimpleNotifier* notifier : m_notifiers)
        if (notifier) notifier->copyParameters(stream);
}
