/*
 * Lays out, builds, runs and destroys the state that one actor has of a behaviour tree. A single
 * pooled block holds the TreeState, its node states, the variables and the task copies, at offsets
 * that CalculateOffsets must store in the definition before Make uses them. Run walks the nodes,
 * which lie in depth-first order: the first child is the next index, and End is the index behind a
 * subtree. NodeState keeps the progress, so that a later step resumes the running child. The
 * tasks' hooks go through Call, which turns exceptions into logged failures.
 */
#include "engine/base/log.h"
#include "engine/base/pool.h"
#include "engine/base/random.h"
#include "engine/trees/definition.h"
#include "engine/trees/tree.h"

namespace engine::detail {

namespace {
// Rounds up to a multiple of `align`, which must not be 0: 13 with 8 gives 20 / 8 * 8 = 16, and 16
// stays 16.
size_t Aligned(size_t at, size_t align) { return (at + align - 1) / align * align; }

// Returns the position in bytes of the base class Task in the complete object.
size_t OffsetOfTaskBase(const Task& task)
{
    // The cast to void yields the start of the complete object. It differs from the address of
    // Task if something else lies before that base.
    return size_t(reinterpret_cast<const char*>(&task) - static_cast<const char*>(dynamic_cast<const void*>(&task)));
}
}

// Appends the variables and then the tasks behind the node states. If Size is 41 and a variable
// has size and alignment 8, its offset becomes 48 and Size 56. Make and Release use the same
// numbers, so the lists must not change afterwards.
void TreeDefinition::CalculateOffsets()
{
    Size = Aligned(sizeof(TreeState), alignof(TreeState::NodeState)) + Nodes.size() * sizeof(TreeState::NodeState);
    for (Variable& variable : Variables) {
        variable.Offset = Aligned(Size, variable.Type->Align);
        Size = variable.Offset + variable.Type->Size;
    }
    for (Leaf& leaf : Leaves) {
        const size_t at = Aligned(Size, leaf.Class.Align);
        // Leads to the Task base, not to the start of the object; Make subtracts the inset again
        // before it constructs the copy.
        Nodes[size_t(leaf.Node)].TaskOffset = uint32_t(at + OffsetOfTaskBase(*leaf.Task));
        Size = at + leaf.Class.Size;
    }
}

const TreeDefinition::Variable* TreeDefinition::Find(Name name) const
{
    for (const Variable& variable : Variables) {
        if (variable.Name == name) return &variable;
    }
    return nullptr;
}

// Builds the parts in the order of the layout and sets the pointers between them last. The block
// comes from the pool, so it must be given back with Release, not with delete.
TreeState* TreeState::Make(std::shared_ptr<const TreeDefinition> definition, Tree& tree)
{
    // Stays valid after the move below, because the state then owns the same definition.
    const TreeDefinition& from = *definition;
    auto* state = new (AllocatePooled(from.Size)) TreeState;
    state->Definition = std::move(definition);
    state->Owner = &tree;
    state->Nodes = new (state->Bytes() + Aligned(sizeof(TreeState), alignof(NodeState))) NodeState[from.Nodes.size()];
    for (const auto& variable : from.Variables)
        variable.Type->ConstructAt(state->ValueOf(variable), variable.Default.get());
    for (const auto& leaf : from.Leaves) {
        // The definition's task has the same class as its copy, so its inset holds for both.
        const size_t inset = OffsetOfTaskBase(*leaf.Task);
        Task* task = leaf.Class.Copy(state->Bytes() + from.Nodes[size_t(leaf.Node)].TaskOffset - inset, *leaf.Task);
        task->m_State = state;
        task->m_Node = leaf.Node;
    }
    // Gives access to a pointer member `offset` bytes behind the start of a leaf's task object,
    // without knowing the task's class.
    const auto pointer = [&](int leaf, size_t offset) -> void*& {
        const auto& to = from.Leaves[size_t(leaf)];
        char* task = state->Bytes() + from.Nodes[size_t(to.Node)].TaskOffset - OffsetOfTaskBase(*to.Task);
        return *reinterpret_cast<void**>(task + offset);
    };
    for (const auto& bound : from.VariableBindings)
        pointer(bound.Leaf, bound.Offset) = state->ValueOf(from.Variables[size_t(bound.Variable)]);
    // Globals live in the service Trees, outside this block, so trees that bind the same name
    // share one value.
    for (const auto& bound : from.GlobalBindings)
        pointer(bound.Leaf, bound.Offset) = The<Trees>().FindOrAddGlobal(bound.Global, *bound.Type);
    // A reference can lead to a leaf that comes later, so it is set only when all tasks have been
    // copied.
    for (const auto& reference : from.References) {
        const TreeNode& node = from.Nodes[size_t(from.Leaves[size_t(reference.TargetLeaf)].Node)];
        pointer(reference.Leaf, reference.Offset) = &state->TaskOf(node);
    }
    return state;
}

// Drops one reference. With the last one, the tasks are destroyed before the variables, since
// their members can point to them.
void TreeState::Release()
{
    if (--RefCount > 0) return;
    // Keeps the definition until the end: its lists and Size are still needed after the state has
    // been destroyed.
    const std::shared_ptr<const TreeDefinition> definition = std::move(Definition);
    for (const auto& leaf : definition->Leaves) TaskOf(definition->Nodes[size_t(leaf.Node)]).~Task();
    for (const auto& variable : definition->Variables) variable.Type->DestroyAt(ValueOf(variable));
    this->~TreeState();
    FreePooled(this, definition->Size);
}

StateRef::StateRef(TreeState* state) : State(state) { ++state->RefCount; }
StateRef::~StateRef() { State->Release(); }

// ---- Calls of the tasks' virtual functions ----

bool TreeState::IsHalted() const { return Owner->IsHalted(); }

// `error` is null if the task threw something other than a std::exception.
void TreeState::LogError(int node, const std::exception* error)
{
    for (const auto& leaf : Definition->Leaves) {
        if (leaf.Node == node)
            LogException(Format("{0} of {1}", Definition->LocationText(leaf), Owner->Object().Name()), error);
    }
}

// Returns false if `hook` threw. The caller decides what follows: AwakeTasks disables the task,
// RunTask lets it fail, and Send continues with the next listener.
template <class F>
bool TreeState::Call(int node, F hook)
{
    try {
        hook(TaskOf(Definition->Nodes[size_t(node)]));
        return true;
    } catch (const std::exception& error) {
        LogError(node, &error);
    } catch (...) {
        LogError(node, nullptr);
    }
    return false;
}

// AwakeCount survives a pause, so no task is woken twice. If the second of 5 tasks pauses the
// tree, the count becomes 2 and a later step continues with the third.
bool TreeState::AwakeTasks()
{
    const auto& leaves = Definition->Leaves;
    for (ComponentCache components(Owner->Object()); AwakeCount < int(leaves.size()) && !IsHalted(); ++AwakeCount) {
        const int node = leaves[size_t(AwakeCount)].Node;
        // The components come first, so that OnAwake can already use Self(). If one is missing,
        // OnAwake is skipped.
        const bool hasSucceeded = TaskOf(Definition->Nodes[size_t(node)]).FindComponents(components) &&
                                  Call(node, [](Task& task) { task.OnAwake(); });
        Nodes[node].IsDisabled = !hasSucceeded;
    }
    return !IsHalted();
}

// Tells only the tasks that AwakeTasks has reached, without the disabled ones.
void TreeState::Complete()
{
    for (int i = 0; i < AwakeCount; ++i) {
        const int node = Definition->Leaves[size_t(i)].Node;
        if (!Nodes[node].IsDisabled) Call(node, [](Task& task) { task.OnBehaviorComplete(); });
    }
    // A listener without a task is dead: Send skips it, even if a StateRef still keeps this state.
    for (const auto& listener : Listeners) listener->Task = nullptr;
}

// ---- Running the nodes ----

// Runs a node and returns its result. Running: also if a task has stopped or paused the tree. The nodes then keep
// their state, so that a paused tree can continue.
Status TreeState::Run(int node)
{
    const TreeNode& treeNode = Definition->Nodes[size_t(node)];
    switch (treeNode.Kind) {
    case NodeKind::Task: return RunTask(node);
    case NodeKind::Sequence: return RunChildren(node, Status::Failure);
    case NodeKind::Selector: return RunChildren(node, Status::Success);
    case NodeKind::Priority: return RunPriority(node);
    case NodeKind::While: return RunWhile(node);
    case NodeKind::Parallel:
    case NodeKind::Race: return RunAll(node);
    case NodeKind::Random: {
        InterruptPending();
        if (IsHalted()) return Status::Running;
        uint16_t& runningChild = Nodes[node].RunningChild;
        // 0 means that no child is chosen: node 0 is the root and cannot be a child. The choice is
        // kept while the child runs. The children are reached through End, as their subtrees lie
        // between them.
        if (runningChild == 0) {
            int count = 0;
            for (int child = node + 1; child < treeNode.End; child = Definition->Nodes[size_t(child)].End) ++count;
            runningChild = uint16_t(node + 1);
            for (int i = The<engine::Random>().Int(0, count); i > 0; --i)
                runningChild = Definition->Nodes[runningChild].End;
        }
        const Status status = Run(runningChild);
        if (status != Status::Running) runningChild = 0;
        return status;
    }
    // Has no end of its own: whatever the child returns, the result is Running, and a child that
    // has ended begins again in the next step.
    case NodeKind::Repeat:
        InterruptPending();
        if (!IsHalted()) Run(node + 1);
        return Status::Running;
    case NodeKind::Not: {
        const Status status = Run(node + 1);
        if (status == Status::Running) return status;
        return status == Status::Success ? Status::Failure : Status::Success;
    }
    case NodeKind::Try: return Run(node + 1) == Status::Running ? Status::Running : Status::Success;
    }
    return Status::Failure;
}

// Runs one step of a leaf; OnStart and the first OnUpdate happen in the same step. If either
// throws, the status remains Failure, and EndTask still calls OnEnd.
Status TreeState::RunTask(int node)
{
    NodeState& state = Nodes[node];
    // The task ended while the tree was halted. Its result is delivered now, without running the
    // task again; 0 means none, as Status begins at 1.
    if (state.DelayedResult) return Status(std::exchange(state.DelayedResult, uint8_t(0)));
    if (state.IsDisabled) return Status::Failure;
    Status status = Status::Failure;
    bool hasSucceeded = true;
    if (!state.IsStarted) {
        // A condition leaves the branch that RunPriority has pending alone. Other tasks interrupt
        // it before they begin, and if an OnEnd halts the tree then, this task waits for a later
        // step.
        if (!Definition->Nodes[size_t(node)].IsCondition) {
            InterruptPending();
            if (IsHalted()) return Status::Running;
        }
        // Must be set before OnStart: RememberRoutine reads it to link a routine to this task.
        state.IsStarted = true;
        hasSucceeded = Call(node, [](Task& task) { task.OnStart(); });
        if (hasSucceeded && IsHalted()) return Status::Running;
    }
    if (hasSucceeded) Call(node, [&](Task& task) { status = task.OnUpdate(); });
    if (status == Status::Running) return status;
    EndTask(node);
    if (!IsHalted()) return status;
    // The parents must not go on to another task while the tree is halted. They see Running and
    // come back to this node, which then returns the stored result.
    state.DelayedResult = uint8_t(status);
    return Status::Running;
}

// For a task that ends by itself. Its routines are unlinked instead of stopped, so a later
// Interrupt does not end them. IsStarted is cleared first, so a routine begun in OnEnd is not
// linked either.
void TreeState::EndTask(int node)
{
    Nodes[node].IsStarted = false;
    const Task& task = TaskOf(Definition->Nodes[size_t(node)]);
    for (Tree::StartedRoutine& routine : Owner->m_StartedRoutines) {
        if (routine.StartedBy == &task) routine.StartedBy = nullptr;
    }
    Call(node, [](Task& task) { task.OnEnd(); });
}

// Sets PendingBranch to 0 before interrupting. RunPriority recognizes by this 0 that the checked
// branch has taken over.
void TreeState::InterruptPending()
{
    if (PendingBranch != 0) Interrupt(std::exchange(PendingBranch, 0));
}

// Resets the node and its whole subtree and ends the started tasks in it. IsDisabled is kept,
// because AwakeTasks decides it only once.
void TreeState::Interrupt(int node)
{
    for (int end = Definition->Nodes[size_t(node)].End; node < end; ++node) {
        NodeState& state = Nodes[node];
        const bool wasOpen = state.IsStarted;
        const bool isDisabled = state.IsDisabled;
        state = {};
        state.IsDisabled = isDisabled;
        if (!wasOpen) continue;
        const Task& task = TaskOf(Definition->Nodes[size_t(node)]);
        // The task's routines are stopped before OnEnd releases what they may use. The index
        // remains usable if the list changes meanwhile.
        for (size_t i = 0; i < Owner->m_StartedRoutines.size(); ++i) {
            if (Owner->m_StartedRoutines[i].StartedBy != &task) continue;
            if (const Ref<RoutineRun> run = Owner->m_StartedRoutines[i].Run) run->Stop();
        }
        Call(node, [](Task& task) { task.OnEnd(); });
    }
}

// Runs the children until one returns `decisiveResult`; if none does, the result is the opposite.
// For a sequence, Success and then Failure ends with Failure, and a third child is not run.
// Without children, a sequence succeeds and a selector fails.
Status TreeState::RunChildren(int node, Status decisiveResult)
{
    const int end = Definition->Nodes[size_t(node)].End;
    uint16_t& runningChild = Nodes[node].RunningChild;
    for (int child = runningChild ? runningChild : node + 1; child < end;
         child = Definition->Nodes[size_t(child)].End) {
        const Status status = Run(child);
        if (status != Status::Running && status != decisiveResult) continue;
        runningChild = status == Status::Running ? uint16_t(child) : uint16_t(0);
        return status;
    }
    runningChild = 0;
    return decisiveResult == Status::Failure ? Status::Success : Status::Failure;
}

// Checks the branches before the running one again in each step. With branches at 1, 4 and 7 and 7
// running, 1 and 4 are tried first. If only conditions fail there, 7 continues undisturbed; as
// soon as other work begins in 1 or 4, InterruptPending ends 7.
Status TreeState::RunPriority(int node)
{
    const int running = Nodes[node].RunningChild;
    if (running == 0) return RunChildren(node, Status::Success);
    for (int child = node + 1; child < running; child = Definition->Nodes[size_t(child)].End) {
        PendingBranch = running;
        const Status status = Run(child);
        const bool tookOver = std::exchange(PendingBranch, 0) == 0;
        if (status == Status::Running) {
            if (tookOver)
                Nodes[node].RunningChild = uint16_t(child);
            else
                Interrupt(child); // the tree was paused while it checked this branch: repeat the check later
            return status;
        }
        if (status == Status::Success) {
            // The branch succeeded with conditions alone, so the running one has not been
            // interrupted yet.
            if (!tookOver) Interrupt(running);
            Nodes[node].RunningChild = 0;
            return status;
        }
        if (!tookOver) continue;
        // continue with the next branch, from its start
        Nodes[node].RunningChild = Definition->Nodes[size_t(child)].End;
        break;
    }
    return RunChildren(node, Status::Success);
}

// The last child is the body; those before it are conditions, checked in every step. If the node
// ends at 9 and its children at 4, 5 and 9, the first two are conditions. When the body ends, its
// result is that of the node.
Status TreeState::RunWhile(int node)
{
    const TreeNode* nodes = Definition->Nodes.data();
    uint16_t& runningChild = Nodes[node].RunningChild;
    int child = node + 1;
    for (; nodes[child].End < nodes[node].End; child = nodes[child].End) {
        const Status status = Run(child);
        if (status == Status::Success) continue;
        if (status == Status::Running) {
            Interrupt(child); // the condition paused the tree: check all conditions again later
            return status;
        }
        // A failed condition ends the body, even in the middle of a task.
        if (runningChild) Interrupt(runningChild);
        runningChild = 0;
        return status;
    }
    const Status status = Run(child);
    runningChild = status == Status::Running ? uint16_t(child) : uint16_t(0);
    return status;
}

// Gives each unfinished child a turn in every step. Parallel waits for all and fails if one has
// failed; Race ends with the first result.
Status TreeState::RunAll(int node)
{
    InterruptPending();
    if (IsHalted()) return Status::Running;
    const TreeNode* nodes = Definition->Nodes.data();
    const bool isRace = nodes[node].Kind == NodeKind::Race;
    bool isRunning = false, hasFailed = false;
    for (int child = node + 1; child < nodes[node].End; child = nodes[child].End) {
        // 0 while the child has no result. A child that has one is not begun again while the
        // others run.
        uint8_t& ended = Nodes[child].Result;
        if (!ended) {
            const Status status = Run(child);
            if (IsHalted()) {
                if (status != Status::Running) ended = uint8_t(status);
                return Status::Running;
            }
            if (status != Status::Running) {
                if (isRace) {
                    // Covers the whole node: the others are stopped and their progress cleared,
                    // while the child that ended gets no second OnEnd.
                    Interrupt(node);
                    return status;
                }
                ended = uint8_t(status);
            }
        }
        isRunning |= ended == 0;
        hasFailed |= ended == uint8_t(Status::Failure);
    }
    if (isRunning) return Status::Running;
    for (int child = node + 1; child < nodes[node].End; child = nodes[child].End) Nodes[child].Result = 0;
    return hasFailed ? Status::Failure : Status::Success;
}

// Calls the listeners for which both event and argument type match; the type is null for an event
// without argument.
void TreeState::Send(Name event, const ValueType* type, const void* argument)
{
    ++SendDepth;
    // The count is fixed first, so a listener added during the event does not receive it.
    for (size_t i = 0, count = Listeners.size(); i < count; ++i) {
        Listener& listener = *Listeners[i];
        if (!listener.Task || listener.Event != event || listener.Argument != type) continue;
        const int node = NodeOf(*listener.Task);
        Call(node, [&](Task&) { listener.Call(argument); });
    }
    // Only the outermost Send erases dead listeners; a nested one would shift the indices of the
    // loops around it.
    if (--SendDepth == 0) std::erase_if(Listeners, [](const auto& listener) { return !listener->Task; });
}

}
