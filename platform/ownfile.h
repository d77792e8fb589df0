#pragma once

#include "platform/export.h"

#include <filesystem>
#include <optional>
#include <string>

// What a file holds, if it is one of the user's own: not a link, and nobody else's.
SONORAK_PLATFORM_EXPORT std::optional<std::string> readOwnFile(const std::filesystem::path& path);
