#pragma once

#include "platform/export.h"

#include <filesystem>

// The file of the library or program that holds this address; empty when none does.
// A library finds its own file with the address of any function of its own.
SONORAK_PLATFORM_EXPORT std::filesystem::path modulePath(const void* address);

// The folder of that file.
SONORAK_PLATFORM_EXPORT std::filesystem::path moduleDirectory(const void* address);

// A library that is loaded while the program runs. Null when it can't be loaded, or hasn't the function;
// errno or the system's own text then tell why.
SONORAK_PLATFORM_EXPORT void* loadLibrary(const std::filesystem::path& path);
SONORAK_PLATFORM_EXPORT void unloadLibrary(void* library);
SONORAK_PLATFORM_EXPORT void* libraryFunction(void* library, const char* name);
