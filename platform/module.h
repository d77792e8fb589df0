#pragma once

#include "platform/export.h"

#include <filesystem>

// The file of the library or program that holds this address; empty when none does.
// A library finds its own file with the address of any function of its own.
SONORAK_PLATFORM_EXPORT std::filesystem::path modulePath(const void* address);

// The folder of that file.
SONORAK_PLATFORM_EXPORT std::filesystem::path moduleDirectory(const void* address);
