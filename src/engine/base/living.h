#pragma once
#include "engine/base/pool.h"
#include "engine/base/spelled.h"

#include <cstddef>
#include <functional>
#include <type_traits>
#include <utility>

namespace engine {

// Base of everything that others point at. A life ends with the object, or earlier by EndLife when the same object
// is used again as something else.
class Living {
public:
    Living() = default;
    Living(const Living&) {}
    Living& operator=(const Living&) { return *this; }

protected:
    ~Living() { EndLife(); }
    void EndLife();

private:
    struct Life : Pooled {
        int References = 1;
        bool Over = false;
    };
    Life* Share(); // counted for the caller
    static void Drop(Life* life);
    Life* m_Life = nullptr;

    template <class T>
    friend class Ref;
};

// A reference to one life of an object: once that is over it reads as none for good. Game thread only.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : m_Object(object)
    {
        if (object) m_Life = const_cast<std::remove_const_t<T>*>(object)->Living::Share();
    }
    Ref(const Ref& other) : m_Object(other.m_Object), m_Life(other.m_Life)
    {
        if (m_Life) ++m_Life->References;
    }
    Ref(Ref&& other) noexcept
        : m_Object(std::exchange(other.m_Object, nullptr)), m_Life(std::exchange(other.m_Life, nullptr))
    {}
    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other)
        : m_Object(other.Get()), m_Life(m_Object ? other.m_Life : nullptr)
    {
        if (m_Life) ++m_Life->References;
    }
    ~Ref() { Living::Drop(m_Life); }
    Ref& operator=(Ref other) noexcept
    {
        std::swap(m_Object, other.m_Object);
        std::swap(m_Life, other.m_Life);
        return *this;
    }

    T* Get() const { return m_Life && !m_Life->Over ? m_Object : nullptr; } // none when that life is over
    T* operator->() const { return Get() ? m_Object : ReadNone(); }         // an error when it is
    T& operator*() const { return *operator->(); }
    explicit operator bool() const { return Get() != nullptr; }

    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a.Get(); }

private:
    [[noreturn]] static T* ReadNone();
    T* m_Object = nullptr;
    Living::Life* m_Life = nullptr;

    template <class U>
    friend class Ref;
};

[[noreturn]] void FailReadingNone(const std::string& type);
template <class T>
T* Ref<T>::ReadNone()
{
    FailReadingNone(TypeName<T>());
}

}
