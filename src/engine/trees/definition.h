#pragma once
#include "engine/trees/tasks.h"

#include <optional>

// Internal data of behaviour trees: the definition that a tree file describes, and the state of each actor's tree.
// Only for engine/trees, the packer and tests.
namespace engine {

namespace detail {
struct TreeDefinition;
}

struct TreeProblem {
    std::string File; // name of the file in content/trees: "shared/go"
    int Line;
    std::string Text;
};

// Reads the tree `name` and all files that it uses. `file` returns the text of a file; nullopt: not found. If there
// are problems, adds all of them to `problems` and returns null.
std::shared_ptr<const detail::TreeDefinition> ReadTree(
    const std::string& name, const std::function<std::optional<std::string>(const std::string&)>& file,
    const Tasks& tasks, std::vector<TreeProblem>& problems);

// Returns the task's fields with their default values, in the format of tree files. The value "$" marks a field that
// needs a variable.
std::string WriteFields(Task& task);

namespace detail {

// "is" with a number in a tree file creates this task
inline constexpr const char* EqualityTaskName = "is, with a number";

// What each kind does: see content/trees/README.md.
enum class NodeKind : uint8_t { Task, Sequence, Selector, Priority, While, Parallel, Race, Random, Repeat, Not, Try };

// A node of a tree. Nodes are stored in the order of the file: each node is followed by its children.
struct TreeNode {
    NodeKind Kind = NodeKind::Task;
    bool IsCondition = true; // a condition, or a node that contains only conditions
    uint16_t End = 0;        // index after the node's last descendant
    uint32_t TaskOffset = 0; // position of this node's task in the TreeState, in bytes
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
        const detail::ValueType* Type;
        std::shared_ptr<void> Default;
        size_t Offset = 0;
    };
    // The next three structs describe pointers in tasks, which are set when a TreeState is created.
    // `Offset`: position of the pointer in the leaf's task, in bytes.
    struct VariableBinding {
        int Leaf;
        size_t Offset;
        int Variable;
    };
    struct GlobalBinding {
        int Leaf;
        size_t Offset;
        Name Global;
        const detail::ValueType* Type;
    };
    struct Reference {
        int Leaf;
        size_t Offset;
        int TargetLeaf;
    };

    std::vector<std::string> Files;
    std::vector<TreeNode> Nodes;
    std::vector<Leaf> Leaves;
    std::vector<Variable> Variables;
    std::vector<VariableBinding> VariableBindings;
    std::vector<GlobalBinding> GlobalBindings;
    std::vector<Reference> References;
    size_t Size = 0; // size of a TreeState in bytes

    void CalculateOffsets();
    const Variable* Find(Name name) const;
    // Returns the position and name of a leaf for error messages, such as "zombie.json:31: EnemyHurt".
    std::string LocationText(const Leaf& leaf) const
    {
        return Format("{0}.json:{1}: {2}", Files[size_t(leaf.File)], leaf.Line, leaf.Name);
    }
};

// The state of one actor's tree: a single block of memory with this object, followed by the nodes, variables and
// tasks.
struct TreeState {
    struct NodeState {
        uint16_t RunningChild = 0; // index of the running child; 0: no child runs
        uint8_t DelayedResult = 0; // result of a task that ended when a pause began; returned when the tree continues
        uint8_t Result = 0;        // child of a parallel node: its result, until all children have ended
        bool IsStarted = false, IsDisabled = false;
    };
    struct Listener : Pooled {
        Name Event;
        const ValueType* Argument;
        const engine::Task* Task; // the task that receives the event; null: unsubscribed
        std::function<void(const void*)> Call;
    };

    static TreeState* Make(std::shared_ptr<const TreeDefinition> definition, Tree& tree);
    void Release(); // removes one user of this state; the last one frees the memory

    bool AwakeTasks(); // calls OnAwake of all tasks; false: a task has stopped or paused the tree
    Status Run(int node);
    void Interrupt(int node);
    void Complete(); // calls OnBehaviorComplete of all tasks
    void Send(Name event, const ValueType* type, const void* argument);

    Task& TaskOf(const TreeNode& node) { return *reinterpret_cast<Task*>(Bytes() + node.TaskOffset); }
    void* ValueOf(const TreeDefinition::Variable& variable) { return Bytes() + variable.Offset; }
    char* Bytes() { return reinterpret_cast<char*>(this); }
    int NodeOf(const Task& task) const { return task.m_Node; }

    std::shared_ptr<const TreeDefinition> Definition;
    Tree* Owner;
    NodeState* Nodes;
    PooledVector<std::unique_ptr<Listener>> Listeners;
    int RefCount = 1, AwakeCount = 0, SendDepth = 0;
    // index of the running branch while a `priority` node tries an earlier one; 0: no such branch
    int PendingBranch = 0;

private:
    TreeState() = default;
    Status RunTask(int node);
    Status RunChildren(int node, Status decisiveResult);
    Status RunPriority(int node);
    Status RunWhile(int node);
    Status RunAll(int node);
    void InterruptPending();
    void EndTask(int node);
    bool IsHalted() const;
    template <class F>
    bool Call(int node, F hook);
    void LogError(int node, const std::exception* error);
};

}

}
