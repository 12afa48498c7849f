#include "engine/base/pool.h"

#include <array>
#include <new>

namespace engine {

#if defined(__SANITIZE_ADDRESS__)
// The sanitizer sees a use after the end only when memory really goes back.
void* TakePooled(size_t size) { return ::operator new(size); }
void GivePooled(void* memory, size_t) { ::operator delete(memory); }
#else
namespace {
struct Free {
    Free* Next;
};
constexpr size_t Unit = 64, Classes = 256;
std::array<Free*, Classes> Kept{};
}

void* TakePooled(size_t size)
{
    const size_t kind = (size + Unit - 1) / Unit;
    if (kind >= Classes) return ::operator new(size);
    Free*& first = Kept[kind];
    if (!first) return ::operator new(kind* Unit);
    Free* memory = first;
    first = memory->Next;
    return memory;
}

void GivePooled(void* memory, size_t size)
{
    const size_t kind = (size + Unit - 1) / Unit;
    if (!memory) return;
    if (kind >= Classes) return ::operator delete(memory);
    Free* free = new (memory) Free;
    free->Next = Kept[kind];
    Kept[kind] = free;
}
#endif

}
