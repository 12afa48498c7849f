/*
 * Replaces the global operators new and delete with malloc and free so that each call of operator
 * new raises the count Allocations returns.
 */
#include "tests/allocations.h"

#include <atomic>
#include <cstdlib>
#include <new>

static std::atomic<int64_t> AllocationCount;

int64_t Allocations() { return AllocationCount; }

void* operator new(size_t size)
{
    ++AllocationCount;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }
