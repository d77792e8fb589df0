#include "widgets/bound.h"

#include <algorithm>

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

bool follow(const QString& namedAddresses, QWidget* widget, QList<CSimpleNotifier*>& notifiers) {
    const QStringList addresses = namedAddresses.isEmpty() ? QStringList() : namedAddresses.split(';');
    const auto follows = [](const CSimpleNotifier* notifier, const QString& address) {
        return notifier->namedAddress() == address;
    };
    if (std::ranges::equal(notifiers, addresses, follows)) return false;
    qDeleteAll(notifiers);
    notifiers.clear();
    for (const QString& address : addresses) {
        notifiers << new CSimpleNotifier(widget, nullptr);
        notifiers.last()->setNamedAddress(address);
    }
    return true;
}

void UndoCompanions::set(QWidget* control, const QString& namedAddresses) {
    m_addresses = namedAddresses;
    follow(namedAddresses, control, m_notifiers);
}

void UndoCompanions::copy(QDataStream& stream) const {
    for (CSimpleNotifier* notifier : m_notifiers) notifier->copyParameters(stream);
}
