#pragma once

#include "platform/export.h"

#include <filesystem>

// Where the user's programs meet: a folder that he alone may enter. Nothing when there is none.
SONORAK_PLATFORM_EXPORT std::filesystem::path meetingFolder();

// Makes an empty file of a new name in the folder, which its owner alone may read and write. The answer is
// its path, or nothing when it can't be made.
SONORAK_PLATFORM_EXPORT std::filesystem::path makeTemporaryFile(const std::filesystem::path& directory);
