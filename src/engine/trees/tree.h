#pragma once
#include "engine/base/assets.h"
#include "engine/base/lists.h"
#include "engine/trees/task.h"

namespace engine {

namespace detail {
struct TreeDefinition;
}

// A behaviour tree as its file describes it. Never changes; each actor has a state of its own.
struct TreeAsset {
    std::shared_ptr<const detail::TreeDefinition> Definition;
    static std::shared_ptr<TreeAsset> Read(const std::string& name, std::string_view bytes);
};

Asset<TreeAsset> LoadTree(const std::string& name); // "Trees/zombie", now
Asset<TreeAsset> ReadTree(std::string_view text);   // for tests; all mistakes in one error

// Runs a behaviour tree on its object: one tick in every step, after the entities. Stops by itself when the object is
// switched off, so a hidden entity thinks nothing.
class Tree : public Component {
public:
    ~Tree() override;

    void Install(Asset<TreeAsset> tree); // the same one again: nothing happens
    bool HasTree() const { return m_HasNext || m_Tree; }
    void Start();                                  // a paused tree goes on
    void Stop();                                   // ends what runs, forgets all variables
    void Pause();                                  // a flag, not a count
    void Resume();                                 // goes on where it stood; a stopped tree stays stopped
    bool IsRunning() const { return m_IsStarted; } // also in a pause; false as soon as Stop has begun
    bool IsPaused() const { return m_IsPaused; }

    // What code has set stays when another tree is installed, and wins over that file's default. A name that the tree
    // lacks does no harm; a wrong type is an error.
    template <class T>
    void Set(Name variable, const T& value)
    {
        Set(variable, detail::Kind::Of<T>(), &value);
    }
    void Set(Name variable, const char* value) { Set(variable, std::string(value)); }
    template <class T>
    const T* Get(Name variable) const // none when the tree lacks it
    {
        return static_cast<const T*>(Get(variable, detail::Kind::Of<T>()));
    }

    void Send(Name event) { Send(event, nullptr, nullptr); } // calls the listeners now
    template <class A>
    void Send(Name event, const A& argument)
    {
        Send(event, &detail::Kind::Of<A>(), &argument);
    }

    void Fields(Archive& a) override; // "tree": "Trees/zombie"
    void OnCreate() override;
    void OnDisable() override;

private:
    struct Given { // by code
        Name Variable;
        const detail::Kind* Kind;
        std::shared_ptr<void> Value;
    };
    struct Begun {
        Ref<RoutineRun> Run;
        const Task* By; // none once that task has ended by itself
    };
    class Inside;
    void Set(Name variable, const detail::Kind& kind, const void* value);
    const void* Get(Name variable, const detail::Kind& kind) const;
    void Send(Name event, const detail::Kind* kind, const void* argument);
    void Tick();
    void Settle(); // does what was asked for inside a hook
    void Adopt();
    void MakeState();
    void EndState();
    bool IsHalted() const { return m_IsPaused || m_MustEnd || m_MustReplace; }

    Asset<TreeAsset> m_Tree, m_Next;
    detail::TreeState* m_State = nullptr;
    std::vector<Given> m_Given;
    std::vector<Begun> m_Begun;
    Scope m_Routines;
    std::string m_Name;
    int m_Inside = 0, m_Place = -1;
    bool m_IsStarted = false, m_IsPaused = false, m_HasNext = false;
    bool m_MustEnd = false, m_MustReplace = false;
    friend class Trees;
    friend class Task;
    friend struct detail::TreeState;
};

// All running trees, and the globals that they read as "$$mainRole".
class Trees {
public:
    template <class T>
    void Set(Name global, const T& value)
    {
        Set(global, detail::Kind::Of<T>(), &value);
    }
    void Step(); // for the run's loop: ticks them in the order in which they were started

private:
    void Set(Name global, const detail::Kind& kind, const void* value);
    void* Global(Name global, const detail::Kind& kind);

    struct Value {
        Name Global;
        const detail::Kind* Kind;
        std::shared_ptr<void> What;
    };
    std::vector<Value> m_Globals;
    GuestList<Tree, &Tree::m_Place> m_Running;
    friend class Tree;
    friend struct detail::TreeState;
};

}
