#pragma once
#include <cstddef>
#include <memory>

namespace engine {

// Memory for small things that come and go in every step: taken back, kept, given out again. Game thread only.
void* TakePooled(size_t size);
void GivePooled(void* memory, size_t size);

struct Pooled {
    static void* operator new(size_t size) { return TakePooled(size); }
    static void operator delete(void* memory, size_t size) { GivePooled(memory, size); }
};

template <class T>
struct PoolAllocator {
    using value_type = T;
    PoolAllocator() = default;
    template <class U>
    PoolAllocator(const PoolAllocator<U>&)
    {}
    T* allocate(size_t count) { return static_cast<T*>(TakePooled(count * sizeof(T))); }
    void deallocate(T* memory, size_t count) { GivePooled(memory, count * sizeof(T)); }
    template <class U>
    bool operator==(const PoolAllocator<U>&) const
    {
        return true;
    }
};

// std::make_shared for such things.
template <class T, class... Values>
std::shared_ptr<T> MakePooled(Values&&... values)
{
    return std::allocate_shared<T>(PoolAllocator<T>(), std::forward<Values>(values)...);
}

}
