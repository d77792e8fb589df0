/*
 * Replaces the C library's allocation functions with versions that count each call, failed ones
 * included, and pass it on.
 */
#include "bench/allocations.h"

#include <atomic>
#include <cstddef>

namespace {
// Initialized at compile time, so calls during program start are counted correctly.
std::atomic<std::uint64_t> allocations = 0;
}

std::uint64_t heapAllocations() {
    return allocations.load(std::memory_order_relaxed);
}

extern "C" {
// The C library's own entry points: calling malloc from within malloc would never end.
void* __libc_malloc(std::size_t);
void* __libc_calloc(std::size_t, std::size_t);
void* __libc_realloc(void*, std::size_t);

void* malloc(std::size_t size) {
    allocations.fetch_add(1, std::memory_order_relaxed);
    return __libc_malloc(size);
}
void* calloc(std::size_t count, std::size_t size) {
    allocations.fetch_add(1, std::memory_order_relaxed);
    return __libc_calloc(count, size);
}
void* realloc(void* block, std::size_t size) {
    // Counts even when the block can grow in place.
    allocations.fetch_add(1, std::memory_order_relaxed);
    return __libc_realloc(block, size);
}
}
