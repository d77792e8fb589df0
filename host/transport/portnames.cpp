#include "host/transport/portnames.h"

#include <QRegularExpression>

namespace {

QString lastingName(const QString& systemName, int number) {
    static const QRegularExpression address(" [0-9]+:[0-9]+$");
    static const QRegularExpression instrument("^(?:VELTRIX )?(Sonorak.*) (?:MIDI |Port)([0-9]+)$");

    const QString name = QString(systemName).remove(address);
    const QString client = name.section(':', 0, 0);
    const QString port = name.section(':', 1);
    const QString rest = port.startsWith(client) ? port.mid(client.size()) : ':' + port;
    const QString suffix = number > 1 ? ' ' + QString::number(number) : QString();

    // The instrument's own ports are called as everywhere, whatever this system makes of them.
    return QString(client + suffix + rest).replace(instrument, "VELTRIX \\1 Port\\2");
}

} // namespace

QStringList lastingPortNames(const QStringList& systemNames) {
    QStringList names;
    for (const QString& systemName : systemNames) {
        int number = 1;
        while (names.contains(lastingName(systemName, number))) ++number;
        names.append(lastingName(systemName, number));
    }
    return names;
}
