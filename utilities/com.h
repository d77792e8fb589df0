#pragma once

#include "platform/unknown.h"
#include "utilities/export.h"

#include <QString>

// A copy of a text in shared memory: the receiver frees it. Null when there is no memory for it.
SONORAK_UTILITIES_EXPORT char16_t* CreateOLEString(const char16_t* text);
SONORAK_UTILITIES_EXPORT char16_t* CreateOLEString(const QString& text);

// A new object of a class, as the interface asked for; null on failure.
SONORAK_UTILITIES_EXPORT IUnknown* CreateIUnknown(const GUID& interfaceId, const GUID& classId);
