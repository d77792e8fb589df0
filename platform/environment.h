#pragma once

#include "platform/export.h"

#include <cstdint>
#include <optional>
#include <string>

// A variable of the process's environment; none when it is not set.
SONORAK_PLATFORM_EXPORT std::optional<std::string> environmentVariable(const std::string& name);
// The variable's decimal number, or the standard when it is not set. A text that is no number counts as 0.
SONORAK_PLATFORM_EXPORT int environmentNumber(const std::string& name, int standard);
SONORAK_PLATFORM_EXPORT void setEnvironmentVariable(const std::string& name, const std::string& value);
SONORAK_PLATFORM_EXPORT void unsetEnvironmentVariable(const std::string& name);

// The computer's name; empty when it can't be read.
SONORAK_PLATFORM_EXPORT std::string hostName();
SONORAK_PLATFORM_EXPORT std::uint32_t processId();

// Milliseconds of a clock that never jumps; it wraps to 0 after 2^32 ms.
SONORAK_PLATFORM_EXPORT std::uint32_t millisecondCount();
