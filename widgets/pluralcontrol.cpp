/*
 * Connects one control to the notifiers of several parameters, so that a change of one shows the
 * values anew.
 */
#include "widgets/pluralcontrol.h"

PluralControl::PluralControl(QWidget* parent, const char* name) : Bound(parent, name) {
    setMouseTracking(true);
}

void PluralControl::setNamedAddress(const QString& addresses) {
    TMemProxy::setNamedAddress(addresses.section(';', 0, 0));
    // Going on with the same notifiers would connect them twice, and each change would call
    // showValues twice.
    if (!followParameters(addresses, this, m_parameters)) return;
    for (const CSimpleNotifier* parameter : m_parameters) {
        connect(parameter, &CSimpleNotifier::valueChanged, this, [this] {
            if (!silent) showValues();
        });
    }
    takeParameters();
}

void PluralControl::copyTo(QDataStream& stream) {
    for (CSimpleNotifier* parameter : m_parameters) parameter->copyParameters(stream);
}
