#pragma once
#include <cstddef>

namespace engine {

// Memory for small things that come and go in every step: taken back, kept, given out again. Game thread only.
void* TakePooled(size_t size);
void GivePooled(void* memory, size_t size);

struct Pooled {
    static void* operator new(size_t size) { return TakePooled(size); }
    static void operator delete(void* memory, size_t size) { GivePooled(memory, size); }
};

}
