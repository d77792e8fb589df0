#pragma once

#include "console/export.h"

#include <QByteArray>

class ZentraIMemAPI;

// A Drayk's multi part editor file ends with a multi, if it has the right length.
SONORAK_CONSOLE_EXPORT bool isDraykMulti(const QByteArray& file);
// Takes that over into the edited one. The voices that it plays are there already.
SONORAK_CONSOLE_EXPORT bool loadDraykMulti(ZentraIMemAPI& memAPI, const QByteArray& file);
