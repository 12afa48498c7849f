#pragma once
#include <cstddef>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <unordered_map>
#include <vector>

namespace engine {

// Memory for small objects that a battle creates and destroys in every step: shots, hits, effects, references. Each
// thread keeps freed memory and uses it again, so that a running battle allocates no memory from the system. This is
// not faster than `new`: use it only for what the benchmark Battle/minutes counts as "allocations a step".
void* AllocatePooled(size_t size);
void FreePooled(void* memory, size_t size);

struct Pooled {
    static void* operator new(size_t size) { return AllocatePooled(size); }
    static void operator delete(void* memory, size_t size) { FreePooled(memory, size); }
};

template <class T>
struct PoolAllocator {
    using value_type = T;
    PoolAllocator() = default;
    template <class U>
    PoolAllocator(const PoolAllocator<U>&)
    {}
    T* allocate(size_t n) { return static_cast<T*>(AllocatePooled(n * sizeof(T))); }
    void deallocate(T* memory, size_t n) { FreePooled(memory, n * sizeof(T)); }
    bool operator==(const PoolAllocator&) const { return true; }
};

template <class T, class... Args>
std::shared_ptr<T> MakePooled(Args&&... args) // std::make_shared with pooled memory
{
    return std::allocate_shared<T>(PoolAllocator<T>(), std::forward<Args>(args)...);
}

template <class T>
using PooledVector = std::vector<T, PoolAllocator<T>>;
template <class T>
using PooledDeque = std::deque<T, PoolAllocator<T>>;
template <class K, class V>
using PooledSortedMap = std::map<K, V, std::less<>, PoolAllocator<std::pair<const K, V>>>;
template <class K, class V, class Hash = std::hash<K>, class Equal = std::equal_to<K>>
using PooledMap = std::unordered_map<K, V, Hash, Equal, PoolAllocator<std::pair<const K, V>>>;

// A std::function<void()> with pooled memory, for calls that a battle delays. It can be moved, not copied.
class PooledCall {
public:
    PooledCall() = default;
    template <class F>
    requires(!std::is_same_v<F, PooledCall> && std::is_invocable_v<F&>) PooledCall(F call)
        : m_Callable(std::make_unique<Of<F>>(std::move(call)))
    {}
    void operator()() const { m_Callable->Call(); }

private:
    struct Callable : Pooled {
        virtual ~Callable() = default;
        virtual void Call() = 0;
    };
    template <class F>
    struct Of final : Callable {
        explicit Of(F call) : Do(std::move(call)) {}
        void Call() override { Do(); }
        F Do;
    };
    std::unique_ptr<Callable> m_Callable;
};

}
