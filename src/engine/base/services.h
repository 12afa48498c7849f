#pragma once
#include <typeinfo>

namespace engine {

namespace detail {
template <class T>
inline T* Instance = nullptr;
void BeginCreation(const std::type_info& type); // throws if two services need each other
void AbortCreation();
void EndCreation(void (*end)());
}

// Returns the only object of a service class, which is created on first use. EndServices destroys all services,
// newest first.
template <class T>
T& The()
{
    if (!detail::Instance<T>) {
        detail::BeginCreation(typeid(T));
        try {
            detail::Instance<T> = new T;
        } catch (...) {
            detail::AbortCreation();
            throw;
        }
        detail::EndCreation([] {
            T* item = detail::Instance<T>;
            delete item;
            detail::Instance<T> = nullptr;
        });
    }
    return *detail::Instance<T>;
}

// True if the service exists. Does not create it.
template <class T>
bool Has()
{
    return detail::Instance<T> != nullptr;
}

void EndServices();

}
