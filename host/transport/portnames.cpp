/*
 * Turns the system's port names into ones without the changing numbers, and tells equal ones
 * apart. of() first forgets the ports that are gone, then asks lastingName() for higher and higher
 * numbers until a new port has a free name. m_names carries the choices to the next call, so the
 * port that was seen first keeps the plain name.
 */
#include "host/transport/portnames.h"

#include <QRegularExpression>

#include <algorithm>

namespace {

QString lastingName(const QString& systemName, int number) {
    static const QRegularExpression address(" [0-9]+:[0-9]+$");
    static const QRegularExpression instrument(
        "^(?:VELTRIX )?(Sonorak.*?)(?: ([0-9]+))? (?:MIDI |Port)([0-9]+)$");

    const QString name = QString(systemName).remove(address);
    const QString client = name.section(':', 0, 0);
    const QString port = name.section(':', 1);
    const QString rest = port.startsWith(client) ? port.mid(client.size()) : ':' + port;
    // A number that the client has already is counted up instead of followed by another: own 2 and
    // number 2 give 3. Without one, number 1 adds nothing.
    const auto numbered = [&](const QString& text, int own) {
        const int shown = std::max(own, 1) + number - 1;
        return own || shown > 1 ? text + ' ' + QString::number(shown) : text;
    };

    // The instrument's own ports are called as everywhere, whatever this system makes of them.
    if (const auto match = instrument.match(client + rest); match.hasMatch())
        return numbered("VELTRIX " + match.captured(1), match.captured(2).toInt()) + " Port" +
               match.captured(3);
    return numbered(client, 0) + rest;
}

} // namespace

QStringList LastingPortNames::of(const QStringList& systemNames) {
    m_names.removeIf(
        [&](std::pair<const QString&, QString&> port) { return !systemNames.contains(port.first); });
    QStringList unnumbered, names;
    for (const QString& systemName : systemNames) unnumbered.append(lastingName(systemName, 1));
    for (const QString& systemName : systemNames) {
        if (!m_names.contains(systemName)) {
            const QStringList taken = m_names.values();
            QString name = lastingName(systemName, 1);
            // A numbered name must not be the plain one of another port either. The first
            // candidate is let off, since unnumbered holds it through this very port.
            for (int number = 2; taken.contains(name) || (number > 2 && unnumbered.contains(name)); ++number)
                name = lastingName(systemName, number);
            m_names.insert(systemName, name);
        }
        names.append(m_names.value(systemName));
    }
    return names;
}
