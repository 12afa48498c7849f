#pragma once
#include <typeinfo>

namespace engine {

namespace detail {
template <class T>
inline T* TheOne = nullptr;
void BeginMaking(const std::type_info& type); // throws if two services need each other
void AbortMaking();
void EndMaking(void (*end)());
}

// Returns the only object of a service class, which is created on first use. EndServices destroys all services,
// newest first.
template <class T>
T& The()
{
    if (!detail::TheOne<T>) {
        detail::BeginMaking(typeid(T));
        try {
            detail::TheOne<T> = new T;
        } catch (...) {
            detail::AbortMaking();
            throw;
        }
        detail::EndMaking([] {
            T* one = detail::TheOne<T>;
            delete one;
            detail::TheOne<T> = nullptr;
        });
    }
    return *detail::TheOne<T>;
}

// True if the service exists. Does not create it.
template <class T>
bool Has()
{
    return detail::TheOne<T> != nullptr;
}

void EndServices();

}
