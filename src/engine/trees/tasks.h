#pragma once
#include "engine/base/type_names.h"
#include "engine/trees/task.h"

#include <map>

namespace engine {

namespace detail {
struct TaskClass {
    size_t Size, Align;
    bool IsCondition;
    std::unique_ptr<Task> (*Make)();
    Task* (*Copy)(void* memory, const Task& from);
};
}

// The tasks and global variables that tree files can use. Each folder with tasks has a function that adds them:
//     void RegisterEnemyActions(engine::Tasks& tasks) { tasks.Add<EnemyHurt, EnemyInAir>(); }
class Tasks {
public:
    Tasks(); // adds the engine's own tasks

    template <class... T>
    void Add() // registers tasks under their class names
    {
        (Add<T>(TypeName<T>()), ...);
    }
    template <class T>
    void Add(const std::string& name)
    {
        m_Classes[name] = {
            sizeof(T), alignof(T), std::is_base_of_v<detail::ConditionTag, T>,
            [] { return std::unique_ptr<Task>(std::make_unique<T>()); },
            [](void* memory, const Task& from) -> Task* { return new (memory) T(static_cast<const T&>(from)); }};
    }
    template <class T>
    void AddGlobal(const std::string& name)
    {
        m_Globals[name] = &detail::ValueType::Of<T>();
    }

    const detail::TaskClass* Find(std::string_view name) const;
    const auto& All() const { return m_Classes; } // all task classes, sorted by name
    const detail::ValueType* FindGlobal(std::string_view name) const;

private:
    std::map<std::string, detail::TaskClass, std::less<>> m_Classes;
    std::map<std::string, const detail::ValueType*, std::less<>> m_Globals;
};

}
