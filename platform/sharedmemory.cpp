#include "platform/sharedmemory.h"

#include <cstdlib>

void* sharedAllocate(std::size_t size) {
    return std::malloc(size ? size : 1);
}

void* sharedReallocate(void* block, std::size_t size) {
    return std::realloc(block, size ? size : 1);
}

void sharedFree(void* block) {
    std::free(block);
}
