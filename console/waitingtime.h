#pragma once

#include "console/export.h"

#include <chrono>

// How long the editor waits for the instrument. Tests divide all such times.
SONORAK_CONSOLE_EXPORT std::chrono::milliseconds waitingTime(int milliseconds);
SONORAK_CONSOLE_EXPORT void shortenWaitingTimes(int divisor);
