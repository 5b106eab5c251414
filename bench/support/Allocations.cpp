// GCC sees only one of the two operators at a time when files are compiled in batches
#pragma GCC diagnostic ignored "-Wmismatched-new-delete"
#include "support/Allocations.h"

#include <cstdlib>
#include <new>

std::atomic<size_t> allocations = 0;

void* operator new(size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept {
    std::free(memory);
}
void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}
