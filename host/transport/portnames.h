#pragma once

#include "host/transport/export.h"

#include <QStringList>

// Names for people, and for finding a port again, from those of the system: "Client:Port 20:0", where the
// numbers change from one start to the next. Clients whose ports have the same names are numbered.
SONORAK_TRANSPORT_EXPORT QStringList lastingPortNames(const QStringList& systemNames);
