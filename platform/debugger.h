#pragma once

#include "platform/export.h"

using DebuggerOutput = void (*)(const char* text);

// Hands a text to whoever watches this process: the system log, unless another output was set.
SONORAK_PLATFORM_EXPORT void writeToDebugger(const char* text);

// Replaces that output and answers the one before; null brings back the system log.
SONORAK_PLATFORM_EXPORT DebuggerOutput setDebuggerOutput(DebuggerOutput output);
