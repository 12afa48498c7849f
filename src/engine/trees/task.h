#pragma once
#include "engine/base/scope.h"
#include "engine/trees/variable.h"

namespace engine {

class Tree;

enum class Status { Failure = 1, Success = 2, Running = 3 };

namespace detail {

struct TreeState;
struct Keeper { // a state lives as long as somebody holds it: its tree, or a routine that outlived it
    explicit Keeper(TreeState* state);
    Keeper(const Keeper& other) : Keeper(other.State) {}
    ~Keeper();
    Keeper& operator=(const Keeper&) = delete;
    TreeState* State;
};

class Actors { // the owner's components, found once for all tasks that want the same
public:
    explicit Actors(SceneObject& owner) : m_Owner(owner) {}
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

// A leaf of a behaviour tree: one object per node and actor, copied from the one that the file describes. Members
// live as long as the actor keeps the tree, so OnStart sets back what one run counts. A hook may stop, pause or
// replace its own tree and hide its owner: that takes effect when the hook returns. One that throws is logged; its
// run has failed.
class Task {
public:
    virtual ~Task() = default;
    virtual void Fields(Archive&) {} // what a tree file may set
    virtual void OnAwake() {}        // once, before the tree's first tick
    virtual void OnStart() {}        // each time the node is entered
    virtual Status OnUpdate() { return Status::Success; }
    virtual void OnEnd() {}              // once for each OnStart, interrupted or not: gives back what that took
    virtual void OnBehaviorComplete() {} // the tree was stopped or replaced, not when it starts anew

protected:
    SceneObject& Owner() const;
    Tree& GetTree() const;
    float Delta() const; // game seconds of a tick: 1/60

    // Goes on when the task ends by itself; ends when it is interrupted or the tree is stopped; a pause holds it.
    template <class F>
    Ref<RoutineRun> Run(F routine, const Place& place = Place::current());

    // Calls `f` when Tree::Send sends `event` with an argument of this type, until the actor drops the tree.
    template <class A, class F>
    requires std::is_invocable_v<F&, const A&>
    void Listen(Name event, F f)
    {
        Listen(event, &detail::Kind::Of<A>(),
               [f = std::move(f)](const void* value) mutable { f(*static_cast<const A*>(value)); });
    }
    template <class F>
    requires std::is_invocable_v<F&>
    void Listen(Name event, F f)
    {
        Listen(event, nullptr, [f = std::move(f)](const void*) mutable { f(); });
    }

    virtual bool FindActors(detail::Actors&) { return true; } // false: the node fails, and no hook is ever called

private:
    void Listen(Name event, const detail::Kind* kind, std::function<void(const void*)> f);
    Scope& RoutineScope() const;
    void Began(const Ref<RoutineRun>& run) const;

    detail::TreeState* m_State = nullptr;
    int m_Node = 0;
    friend struct detail::TreeState;
};

// A task of an actor with the component `Actor`; for any object it is the SceneObject itself. On an owner that lacks
// the component the node fails without a call.
template <class Actor, class Base = Task>
class Action : public Base {
protected:
    Actor& Self() const { return *m_Self; }
    bool FindActors(detail::Actors& actors) override
    {
        m_Self = actors.Get<Actor>();
        return m_Self && Base::FindActors(actors);
    }

private:
    Actor* m_Self = nullptr;
};

// A member of a task that cannot be copied, or must not be: each actor's task begins with an empty one.
template <class T>
struct Fresh : T {
    Fresh() = default;
    Fresh(const Fresh&) : T() {}
    using T::operator=;
};

namespace detail {
struct Asks {}; // marks conditions
template <class Base>
class Question : public Base, public Asks {
public:
    virtual bool Check() = 0;
    Status OnUpdate() final { return Check() ? Status::Success : Status::Failure; }
};
}

// Answers at once and changes nothing that others see, for at the head of a branch it is asked in every tick.
template <class Actor, class Base = Task>
class Condition
    : public Action<Actor, std::conditional_t<std::is_base_of_v<detail::Asks, Base>, Base, detail::Question<Base>>> {
};

template <class F>
Ref<RoutineRun> Task::Run(F routine, const Place& place)
{
    const Ref<RoutineRun> run = RoutineScope().Run(
        [keeper = detail::Keeper(m_State), routine = std::move(routine)]() mutable { return routine(); }, place);
    Began(run);
    return run;
}

}
