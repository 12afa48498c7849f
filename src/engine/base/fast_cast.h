#pragma once
#include <cstddef>
#include <type_traits>
#include <typeinfo>

namespace engine {

// Returns the same as dynamic_cast<To*>(from), but remembers the result for the class of the last object. Use it
// where a battle casts thousands of objects of a few classes: each dynamic_cast takes about 300 instructions.
template <class To, class From>
To* FastCast(From* from)
{
    using Byte = std::conditional_t<std::is_const_v<From>, const char, char>;
    static thread_local const std::type_info* lastClass = nullptr;
    static thread_local bool isTo = false;
    static thread_local std::ptrdiff_t offset = 0; // bytes from `from` to its base class `To`
    if (!from) return nullptr;
    if (lastClass != &typeid(*from)) {
        To* to = dynamic_cast<To*>(from);
        lastClass = &typeid(*from);
        isTo = to != nullptr;
        if (to) offset = reinterpret_cast<const char*>(to) - reinterpret_cast<const char*>(from);
    }
    return isTo ? reinterpret_cast<To*>(reinterpret_cast<Byte*>(from) + offset) : nullptr;
}

}
