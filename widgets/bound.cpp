#include "widgets/bound.h"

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
