#pragma once
#include "engine/base/assets.h"
#include "engine/base/lists.h"
#include "engine/trees/task.h"

namespace engine {

namespace detail {
struct TreeDefinition;
}

// A behaviour tree as its file describes it. It never changes; each actor has its own state.
struct TreeAsset {
    std::shared_ptr<const detail::TreeDefinition> Definition;
    static std::shared_ptr<TreeAsset> Read(const std::string& name, std::string_view bytes);
};

Asset<TreeAsset> LoadTree(const std::string& name); // loads immediately; name: "Trees/zombie"
Asset<TreeAsset> ReadTree(std::string_view text);   // for tests; throws one error with all problems

// Runs a behaviour tree for its object: once in every step, after the entities' updates. Stops when the object
// becomes inactive, so hidden entities run no tree.
class Tree : public Component {
public:
    ~Tree() override;

    void Install(Asset<TreeAsset> tree); // does nothing if `tree` is already installed
    bool HasTree() const { return m_HasNext || m_Tree; }
    void Start();                                  // starts the tree, or continues a paused one
    void Stop();                                   // ends the running tasks and resets all variables
    void Pause();                                  // one Resume ends any number of pauses
    void Resume();                                 // continues a paused tree, does not start a stopped one
    bool IsRunning() const { return m_IsStarted; } // true also while the tree is paused; false as soon as Stop begins
    bool IsPaused() const { return m_IsPaused; }

    // Sets a variable. The value replaces the default value of the tree file, also after another tree is installed,
    // until Stop is called. Ignores variables that the tree does not have; throws if the type is wrong.
    template <class T>
    void Set(Name variable, const T& value)
    {
        Set(variable, detail::ValueType::Of<T>(), &value);
    }
    void Set(Name variable, const char* value) { Set(variable, std::string(value)); }
    template <class T>
    const T* Get(Name variable) const // null: the tree has no such variable
    {
        return static_cast<const T*>(Get(variable, detail::ValueType::Of<T>()));
    }

    void Send(Name event) { Send(event, nullptr, nullptr); } // immediately calls the tasks that listen to the event
    template <class A>
    void Send(Name event, const A& argument)
    {
        Send(event, &detail::ValueType::Of<A>(), &argument);
    }

    void Fields(Archive& a) override; // reads, for example, "tree": "Trees/zombie"
    void OnCreate() override;
    void OnDisable() override;

private:
    struct Override { // a variable's value that was set by code
        Name Variable;
        const detail::ValueType* Type;
        std::shared_ptr<void> Value;
    };
    struct StartedRoutine {
        Ref<RoutineRun> Run;
        const Task* StartedBy; // null: the task that started the routine has ended, but the routine may still run
    };
    class TaskCall;
    void Set(Name variable, const detail::ValueType& type, const void* value);
    const void* Get(Name variable, const detail::ValueType& type) const;
    void Send(Name event, const detail::ValueType* type, const void* argument);
    void Tick();
    void RunRequests(); // stops or replaces the tree if a task has requested this
    void UseNextTree();
    void MakeState();
    void EndState();
    bool IsHalted() const { return m_IsPaused || m_MustEnd || m_MustReplace; }

    Asset<TreeAsset> m_Tree, m_Next;
    detail::TreeState* m_State = nullptr;
    std::vector<Override> m_Overrides;
    std::vector<StartedRoutine> m_StartedRoutines;
    Scope m_Routines;
    std::string m_Name;
    int m_TaskCallDepth = 0, m_ListIndex = -1;
    bool m_IsStarted = false, m_IsPaused = false, m_HasNext = false;
    bool m_MustEnd = false, m_MustReplace = false;
    friend class Trees;
    friend class Task;
    friend struct detail::TreeState;
};

// All running trees, and the global variables that tree files read as "$$mainRole".
class Trees {
public:
    template <class T>
    void Set(Name global, const T& value)
    {
        Set(global, detail::ValueType::Of<T>(), &value);
    }
    void Step(); // only App calls this: updates the trees in the order of their start

private:
    void Set(Name global, const detail::ValueType& type, const void* value);
    void* FindOrAddGlobal(Name global, const detail::ValueType& type);

    struct Value {
        Name Global;
        const detail::ValueType* Type;
        std::shared_ptr<void> Data;
    };
    std::vector<Value> m_Globals;
    UnownedList<Tree, &Tree::m_ListIndex> m_Running;
    friend class Tree;
    friend struct detail::TreeState;
};

}
