/*
 * Rebuilds a widget's notifiers from a list of addresses when the addresses or their order differ.
 */
#include "widgets/bound.h"

#include <algorithm>

bool followParameters(const QString& namedAddresses, QWidget* widget, QList<CSimpleNotifier*>& notifiers) {
    // Splitting an empty text would give one empty entry, and so one notifier too many.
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
