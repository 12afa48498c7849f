#pragma once
#include "engine/trees/tasks.h"

#include <optional>

// What a tree file becomes, and what an actor holds of it. Nobody outside of engine/trees needs this but the packer.
namespace engine {

namespace detail {
struct TreeDefinition;
}

struct TreeProblem {
    std::string File; // "shared/go"
    int Line;
    std::string Text;
};

// Reads the tree `name` with all files that it uses. `file` gives a file's text, or nothing. With problems the tree
// is none; all of them are told at once.
std::shared_ptr<const detail::TreeDefinition> ReadTree(
    const std::string& name, const std::function<std::optional<std::string>(const std::string&)>& file,
    const Tasks& tasks, std::vector<TreeProblem>& problems);

// Its fields with their first values, as a tree would write them; "$" where only a variable fits.
std::string WriteFields(Task& task);

namespace detail {

inline constexpr const char* IsNumber = "is, with a number"; // the task that "is" becomes where it compares

enum class NodeKind : uint8_t { Task, Sequence, Selector, Priority, While, Parallel, Race, Random, Repeat, Not, Try };

// Nodes lie in the order of the file, each before what is below it.
struct TreeNode {
    NodeKind Is = NodeKind::Task;
    bool IsCondition = true; // it, or all below it
    uint16_t End = 0;        // behind the last one below it
    uint32_t TaskAt = 0;     // in the state
};

struct TreeDefinition {
    struct Leaf {
        std::string Name;
        std::unique_ptr<engine::Task> Task;
        TaskClass Class;
        int Node = 0, File = 0, Line = 0;
    };
    struct Variable {
        engine::Name Name;
        const detail::Kind* Kind;
        std::shared_ptr<void> Default;
        size_t At = 0;
    };
    // Pointers in tasks that are set when a state is made: `Offset` bytes into the leaf's task.
    struct Bound {
        int Leaf;
        size_t Offset;
        int Variable;
    };
    struct BoundGlobal {
        int Leaf;
        size_t Offset;
        Name Global;
        const detail::Kind* Kind;
    };
    struct Reference {
        int Leaf;
        size_t Offset;
        int To;
    };

    std::vector<std::string> Files;
    std::vector<TreeNode> Nodes;
    std::vector<Leaf> Leaves;
    std::vector<Variable> Variables;
    std::vector<Bound> Bounds;
    std::vector<BoundGlobal> Globals;
    std::vector<Reference> References;
    size_t Size = 0; // of a state

    void LayOut();
    const Variable* Find(Name name) const;
    // Returns "zombie.json:31: EnemyHurt".
    std::string Place(const Leaf& leaf) const
    {
        return Format("{0}.json:{1}: {2}", Files[size_t(leaf.File)], leaf.Line, leaf.Name);
    }
};

// One actor's tree: one block of memory with nodes, variables and tasks behind this head.
struct TreeState {
    struct NodeState {
        uint16_t At = 0;   // the child that runs; none: 0, for that is the root
        uint8_t Told = 0;  // a task ended while a pause began: its result is told when the tree goes on
        uint8_t Ended = 0; // below parallel: the result it waits with
        bool IsOpen = false, IsDead = false;
    };
    struct Listener : Pooled {
        Name Event;
        const Kind* Argument;
        const Task* By; // none: gone
        std::function<void(const void*)> Call;
    };

    static TreeState* Make(std::shared_ptr<const TreeDefinition> definition, Tree& tree);
    void Drop(); // frees it when nobody holds it any more

    bool Wake(); // false: a hook wants the tree to stand still
    Status Run(int node);
    void Interrupt(int node);
    void Complete(); // OnBehaviorComplete of all
    void Send(Name event, const Kind* kind, const void* argument);

    Task& TaskOf(const TreeNode& node) { return *reinterpret_cast<Task*>(Bytes() + node.TaskAt); }
    void* ValueOf(const TreeDefinition::Variable& variable) { return Bytes() + variable.At; }
    char* Bytes() { return reinterpret_cast<char*>(this); }
    int NodeOf(const Task& task) const { return task.m_Node; }

    std::shared_ptr<const TreeDefinition> Definition;
    Tree* Owner;
    NodeState* Nodes;
    PooledVector<std::unique_ptr<Listener>> Listeners;
    int Holders = 1, Awake = 0, Sending = 0;
    int Pending = 0; // a priority tries an earlier branch: the one that an action would interrupt

private:
    TreeState() = default;
    Status RunTask(int node);
    Status RunChildren(int node, Status endsWith);
    Status RunPriority(int node);
    Status RunWhile(int node);
    Status RunAll(int node);
    void TakeOver();
    void Close(int node);
    bool IsHalted() const;
    template <class F>
    bool Call(int node, F hook);
    void LogError(int node, const std::exception* error);
};

}

}
