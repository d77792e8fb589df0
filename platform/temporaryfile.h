#pragma once

#include "platform/export.h"

#include <filesystem>

// Makes an empty file of a new name in the folder, which its owner alone may read and write. The answer is
// its path, or nothing when it can't be made.
SONORAK_PLATFORM_EXPORT std::filesystem::path makeTemporaryFile(const std::filesystem::path& directory);
