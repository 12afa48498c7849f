#include "engine/base/pool.h"

#include <algorithm>
#include <array>
#include <new>
#include <utility>

namespace engine {

#if defined(__SANITIZE_ADDRESS__)
// Allocates without a pool: the address sanitizer detects access to freed memory only if the memory is really freed.
void* AllocatePooled(size_t size) { return ::operator new(size); }
void FreePooled(void* memory, size_t) { ::operator delete(memory); }
#else
namespace {
struct FreeBlock {
    FreeBlock* Next;
};
constexpr size_t Unit = 64, SizeClassCount = 256;

// Each thread has its own lists of free memory, because the packer's threads use the same records as the game. Memory
// freed after a thread has ended, or by static objects at the end of the program, goes back to the system.
thread_local bool HasThreadEnded = false;
struct FreeLists {
    std::array<FreeBlock*, SizeClassCount> First{};
    std::array<size_t, SizeClassCount> Allocated{}; // number of memory pieces allocated so far, by size
    ~FreeLists()
    {
        HasThreadEnded = true;
        for (FreeBlock* one : First) {
            while (one) ::operator delete(std::exchange(one, one->Next));
        }
    }
};
thread_local FreeLists ThreadLists;
}

void* AllocatePooled(size_t size)
{
    const size_t sizeClass = (size + Unit - 1) / Unit;
    if (sizeClass >= SizeClassCount) return ::operator new(size);
    if (HasThreadEnded) return ::operator new(Unit* sizeClass);
    FreeBlock*& first = ThreadLists.First[sizeClass];
    if (!first) { // no free piece of this size: allocate 50% more, so that this rarely happens again
        const size_t more = 1 + std::max(256 / sizeClass, ThreadLists.Allocated[sizeClass] / 2);
        for (size_t i = 0; i < more; ++i) first = new (::operator new(Unit* sizeClass)) FreeBlock{first};
        ThreadLists.Allocated[sizeClass] += more;
    }
    return std::exchange(first, first->Next);
}

void FreePooled(void* memory, size_t size)
{
    const size_t sizeClass = (size + Unit - 1) / Unit;
    if (!memory) return;
    if (sizeClass >= SizeClassCount || HasThreadEnded) return ::operator delete(memory);
    FreeBlock* free = new (memory) FreeBlock;
    free->Next = ThreadLists.First[sizeClass];
    ThreadLists.First[sizeClass] = free;
}
#endif

}
