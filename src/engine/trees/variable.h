#pragma once
#include "engine/base/fields.h"
#include "engine/world/object.h"

#include <typeinfo>

namespace engine {

class Task;

namespace detail {

// True for types whose values can be written in a tree file. Variables of other types are `null` there.
template <class T>
inline constexpr bool IsWritable = std::is_arithmetic_v<T> || std::is_enum_v<T> || std::is_same_v<T, std::string> ||
                                   std::is_same_v<T, Color> || FloatCount<T> != 0 || Record<T>;
template <class T>
inline constexpr bool IsWritable<std::vector<T>> = IsWritable<T>;
template <class T>
inline constexpr bool IsWritable<std::shared_ptr<T>> = false;

// Describes the type of a variable or of an event's argument. Each type has exactly one ValueType, so their addresses
// can be compared.
struct ValueType {
    const std::type_info& Info;
    size_t Size, Align;
    void (*ConstructAt)(void* memory, const void* from);
    void (*Assign)(void* to, const void* from);
    void (*DestroyAt)(void* value);
    // `from` null: makes a default value
    std::shared_ptr<void> (*MakeShared)(const void* from);
    void (*Read)(const Json& json, void* value, std::vector<Problem>& problems); // null: not readable from tree files

    template <class T>
    static const ValueType& Of();
};

void ReadLayers(const Json& json, LayerMask& mask, std::vector<Problem>& problems); // json: a list of layer names

template <class T>
const ValueType& ValueType::Of()
{
    static_assert(std::is_copy_constructible_v<T> && std::is_copy_assignable_v<T>);
    static constexpr auto reader = [] {
        void (*read)(const Json&, void*, std::vector<Problem>&) = nullptr;
        if constexpr (std::is_same_v<T, LayerMask>) {
            read = [](const Json& json, void* value, std::vector<Problem>& problems) {
                ReadLayers(json, *static_cast<LayerMask*>(value), problems);
            };
        } else if constexpr (IsWritable<T>) {
            read = [](const Json& json, void* value, std::vector<Problem>& problems) {
                ReadJson(json, *static_cast<T*>(value), FieldCheck::Known, &problems);
            };
        }
        return read;
    };
    static const ValueType type{
        typeid(T),
        sizeof(T),
        alignof(T),
        [](void* memory, const void* from) { new (memory) T(*static_cast<const T*>(from)); },
        [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); },
        [](void* value) { static_cast<T*>(value)->~T(); },
        [](const void* from) -> std::shared_ptr<void> {
            return from ? MakePooled<T>(*static_cast<const T*>(from)) : MakePooled<T>();
        },
        reader()};
    return type;
}

// Called by Shared and TaskRef, implemented by the reader of tree files.
void ReadShared(Archive& a, const char* name, void* own, void** variable, const ValueType& type);
void ReadReference(Archive& a, const char* name, Task** reference, bool (*fits)(Task*));

}

// A field of a task to which a tree file gives a value, a variable ("$SeekSpeed") or a global variable
// ("$$mainRole").
template <class T>
class Shared {
public:
    Shared(T value = {}) : m_Own(std::move(value)) {}
    Shared(const Shared&) = default;

    const T& Get() const { return m_Variable ? *static_cast<const T*>(m_Variable) : m_Own; }
    operator const T&() const { return Get(); }
    void operator=(const T& value) { (m_Variable ? *static_cast<T*>(m_Variable) : m_Own) = value; }
    void operator=(const Shared& other) { *this = other.Get(); } // copies only the value, not the variable
    bool IsBound() const { return m_Variable != nullptr; }

    void Field(Archive& a, const char* name)
    {
        detail::ReadShared(a, name, &m_Own, &m_Variable, detail::ValueType::Of<T>());
    }

private:
    T m_Own;
    void* m_Variable = nullptr;
};

// Refers to another task of the same tree by its label ("@blast"); null: the tree file does not set it.
template <class T>
class TaskRef {
public:
    T* Get() const { return static_cast<T*>(m_Task); }
    T* operator->() const { return Get(); }
    explicit operator bool() const { return m_Task != nullptr; }

    void Field(Archive& a, const char* name)
    {
        detail::ReadReference(a, name, &m_Task, [](Task* task) { return dynamic_cast<T*>(task) != nullptr; });
    }

private:
    Task* m_Task = nullptr;
};

}
