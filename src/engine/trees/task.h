#pragma once
#include "engine/base/scope.h"
#include "engine/trees/variable.h"

namespace engine {

class Tree;

enum class Status { Failure = 1, Success = 2, Running = 3 };

namespace detail {

struct TreeState;
struct StateRef { // keeps a TreeState in memory, for routines that outlive their tree
    explicit StateRef(TreeState* state);
    StateRef(const StateRef& other) : StateRef(other.State) {}
    ~StateRef();
    StateRef& operator=(const StateRef&) = delete;
    TreeState* State;
};

class ComponentCache { // finds the owner's components and remembers them for other tasks
public:
    explicit ComponentCache(SceneObject& owner) : m_Owner(owner) {}
    template <class T>
    T* Get()
    {
        static constexpr char tag = 0;
        for (const auto& [known, actor] : m_Found) {
            if (known == &tag) return static_cast<T*>(actor);
        }
        T* found = nullptr;
        if constexpr (std::is_same_v<T, SceneObject>)
            found = &m_Owner;
        else
            found = m_Owner.Get<T>();
        m_Found[m_Next++ % std::size(m_Found)] = {&tag, found};
        return found;
    }

private:
    SceneObject& m_Owner;
    std::pair<const char*, void*> m_Found[4]{};
    unsigned m_Next = 0;
};

}

// A leaf of a behaviour tree. Each actor has its own copy of every task. Members keep their values until the actor's
// tree is stopped or replaced, so OnStart must reset what belongs to a single run. The virtual functions may stop,
// pause or replace their own tree and hide its owner; this takes effect when they return. If they throw, the error is
// logged and the task fails.
class Task {
public:
    virtual ~Task() = default;
    virtual void Fields(Archive&) {} // fields that a tree file can set
    virtual void OnAwake() {}        // called once, before the tree's first step
    virtual void OnStart() {}        // called each time the task begins
    virtual Status OnUpdate() { return Status::Success; }
    virtual void OnEnd() {} // called once after each OnStart, also after an interruption: release resources here
    virtual void OnBehaviorComplete() {} // called when the tree is stopped or replaced, not after each pass

protected:
    SceneObject& Owner() const;
    Tree& GetTree() const;
    float DeltaTime() const; // game seconds per step: 1/60

    // Starts a routine. It continues when the task ends by itself, waits while the tree is paused, and ends when the
    // task is interrupted or the tree is stopped.
    template <class F>
    Ref<RoutineRun> Run(F routine, const SourceLocation& caller = SourceLocation::current());

    // Calls `f` when Tree::Send sends `event` with an argument of this type, until the tree is stopped or replaced.
    template <class A, class F>
    requires std::is_invocable_v<F&, const A&>
    void Listen(Name event, F f)
    {
        Listen(event, &detail::ValueType::Of<A>(),
               [f = std::move(f)](const void* value) mutable { f(*static_cast<const A*>(value)); });
    }
    template <class F>
    requires std::is_invocable_v<F&>
    void Listen(Name event, F f)
    {
        Listen(event, nullptr, [f = std::move(f)](const void*) mutable { f(); });
    }

    // False: the owner lacks a component; the task then always fails without being called.
    virtual bool FindComponents(detail::ComponentCache&) { return true; }

private:
    void Listen(Name event, const detail::ValueType* type, std::function<void(const void*)> f);
    Scope& RoutineScope() const;
    void RememberRoutine(const Ref<RoutineRun>& run) const;

    detail::TreeState* m_State = nullptr;
    int m_Node = 0;
    friend struct detail::TreeState;
};

// A task for owners with the component `Actor`, which Self() returns. With SceneObject as `Actor`, the task works for
// all objects. If the owner lacks the component, the task fails without being called.
template <class Actor, class Base = Task>
class Action : public Base {
protected:
    Actor& Self() const { return *m_Self; }
    bool FindComponents(detail::ComponentCache& components) override
    {
        m_Self = components.Get<Actor>();
        return m_Self && Base::FindComponents(components);
    }

private:
    Actor* m_Self = nullptr;
};

// A member that is not copied with its task: the task of each actor begins with an empty T.
template <class T>
struct NotCopied : T {
    NotCopied() = default;
    NotCopied(const NotCopied&) : T() {}
    using T::operator=;
};

namespace detail {
struct ConditionTag {}; // base class of all conditions
template <class Base>
class ConditionTask : public Base, public ConditionTag {
public:
    virtual bool Check() = 0;
    Status OnUpdate() final { return Check() ? Status::Success : Status::Failure; }
};
}

// A task that only checks something: it takes no time and does not change the game. A condition at the beginning of a
// branch can be checked in every step.
template <class Actor, class Base = Task>
class Condition : public Action<Actor, std::conditional_t<std::is_base_of_v<detail::ConditionTag, Base>, Base,
                                                          detail::ConditionTask<Base>>> {};

template <class F>
Ref<RoutineRun> Task::Run(F routine, const SourceLocation& caller)
{
    const Ref<RoutineRun> run = RoutineScope().Run(
        [keeper = detail::StateRef(m_State), routine = std::move(routine)]() mutable { return routine(); }, caller);
    RememberRoutine(run);
    return run;
}

}
