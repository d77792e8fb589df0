#pragma once

#include "host/transport/export.h"

#include <QMap>
#include <QStringList>

// Names for people, and for finding a port again, from those of the system: "Client:Port 20:0", where the
// numbers change from one start to the next. Clients whose ports have the same names are numbered. A port
// keeps its name for as long as it is there, whatever others come and go.
class SONORAK_TRANSPORT_EXPORT LastingPortNames {
public:
    // Those of the ports that are there now.
    QStringList of(const QStringList& systemNames);

private:
    QMap<QString, QString> m_names; // by those of the system
};
