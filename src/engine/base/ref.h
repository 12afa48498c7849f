#pragma once
#include "engine/base/pool.h"
#include "engine/base/type_names.h"

#include <cstddef>
#include <functional>
#include <type_traits>
#include <utility>

namespace engine {

// Base class of everything that a Ref can refer to. A reusable object, such as that of an entity, is in use from its
// creation to EndUse, and again from each BeginUse to the next EndUse.
class RefTarget {
public:
    RefTarget() = default;
    RefTarget(const RefTarget&) {}
    RefTarget& operator=(const RefTarget&) { return *this; }

protected:
    ~RefTarget() { EndLife(); }
    void EndLife();  // permanently makes all references to this object null
    void EndUse();   // makes references null, except those made by Ref::UntilDestroyed
    void BeginUse(); // references created between EndUse and BeginUse are null

private:
    struct RefBlock : Pooled {
        int References = 1;
        bool IsOver = false;
    };
    enum class State : uint8_t { InUse, Spare, Over };
    RefBlock* AddRef();     // adds a reference for the caller; null: the object is not in use
    RefBlock* AddPartRef(); // like AddRef, for Ref::UntilDestroyed; null: the object is destroyed
    static RefBlock* AddRef(RefBlock*& block);
    static void End(RefBlock*& block);
    static void Release(RefBlock* block);

    RefBlock *m_UseBlock = nullptr, *m_LifeBlock = nullptr;
    State m_State = State::InUse;

    template <class T>
    friend class Ref;
};

// A reference that becomes null when its object is destroyed or is no longer in use, for example a hidden entity. It
// stays null when the object is used again. For the game thread only.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : Ref(object, object ? AsRefTarget(object).AddRef() : nullptr) {}
    Ref(const Ref& other) : Ref(other.m_Object, other.m_Block)
    {
        if (m_Block) ++m_Block->References;
    }
    Ref(Ref&& other) noexcept
        : m_Object(std::exchange(other.m_Object, nullptr)), m_Block(std::exchange(other.m_Block, nullptr))
    {}
    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other)
        : Ref(other.Get(), other.Get() ? other.m_Block : nullptr)
    {
        if (m_Block) ++m_Block->References;
    }
    ~Ref() { RefTarget::Release(m_Block); }
    Ref& operator=(Ref other) noexcept
    {
        std::swap(m_Object, other.m_Object);
        std::swap(m_Block, other.m_Block);
        return *this;
    }

    // For references between parts of one entity: null only after the part is destroyed, not while it is hidden.
    static Ref UntilDestroyed(T* part) { return {part, part ? AsRefTarget(part).AddPartRef() : nullptr}; }

    T* Get() const { return m_Block && !m_Block->IsOver ? m_Object : nullptr; }
    T* operator->() const { return Get() ? m_Object : ThrowNullRef(); } // throws if null
    T& operator*() const { return *operator->(); }
    explicit operator bool() const { return Get() != nullptr; }

    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a.Get(); }

private:
    Ref(T* object, RefTarget::RefBlock* block) : m_Object(object), m_Block(block) {}
    static RefTarget& AsRefTarget(T* object) { return *const_cast<std::remove_const_t<T>*>(object); }
    [[noreturn]] static T* ThrowNullRef();

    T* m_Object = nullptr;
    RefTarget::RefBlock* m_Block = nullptr;

    template <class U>
    friend class Ref;
};

namespace detail {
[[noreturn]] void ThrowNullRef(const std::string& type);
}
template <class T>
T* Ref<T>::ThrowNullRef()
{
    detail::ThrowNullRef(TypeName<T>());
}

}
