#pragma once

#include "platform/export.h"

#include <cstddef>

// Memory that one library allocates and another frees or resizes.
SONORAK_PLATFORM_EXPORT void* sharedAllocate(std::size_t size);
SONORAK_PLATFORM_EXPORT void* sharedReallocate(void* block, std::size_t size);
SONORAK_PLATFORM_EXPORT void sharedFree(void* block);
