#pragma once

#include "platform/export.h"

#include <optional>
#include <string>
#include <vector>

// Runs a program, by its whole path and with these arguments as they stand, and waits for its end. The answer
// is what it wrote to its output; nothing when it couldn't be started or told of a failure.
SONORAK_PLATFORM_EXPORT std::optional<std::string> runProgram(const std::vector<std::string>& command);
