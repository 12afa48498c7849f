/*
 * Connects an actor with its behaviour tree: it loads the asset, makes a state when a Tick finds
 * none, steps it and ends it. Stopping or replacing a tree only sets flags while functions of
 * tasks run; RunRequests carries them out when the last TaskCall ends, so a task does not lose its
 * state during a call. Values set from outside are kept as overrides for the next state until
 * Stop. The service Trees steps the running trees and owns the globals.
 */
#include "engine/trees/tree.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/type_names.h"
#include "engine/trees/definition.h"

namespace engine {

using detail::TreeState;
using detail::ValueType;

// ---- Functions that tasks call ----

SceneObject& Task::Owner() const { return m_State->Owner->Object(); }
Tree& Task::GetTree() const { return *m_State->Owner; }
float Task::DeltaTime() const { return Clock::StepSeconds; }
Scope& Task::RoutineScope() const { return m_State->Owner->m_Routines; }

// Drops empty entries first, so the list does not grow with each start. Outside a run, as in
// OnAwake or OnEnd, the routine is linked to no task, and Interrupt does not stop it.
void Task::RememberRoutine(const Ref<RoutineRun>& run) const
{
    if (!run) return;
    Tree& tree = *m_State->Owner;
    std::erase_if(tree.m_StartedRoutines, [](const Tree::StartedRoutine& routine) { return !routine.Run; });
    tree.m_StartedRoutines.push_back({run, m_State->Nodes[m_Node].IsStarted ? this : nullptr});
}

void Task::Listen(Name event, const ValueType* type, std::function<void(const void*)> f)
{
    m_State->Listeners.emplace_back(new TreeState::Listener{{}, event, type, this, std::move(f)});
}

// ---- An actor's tree ----

namespace {
// The tree "idle" becomes "Assets/GameMain/idle.tree".
const std::string& FileOf(const std::string& tree)
{
    return Name(FormatWithoutCopy("Assets/GameMain/{0}.tree", tree)).Text();
}
}

Asset<TreeAsset> LoadTree(const std::string& name) { return The<Assets>().LoadNow<TreeAsset>(FileOf(name)); }

// Exists while functions of tasks may be running. If such a function stops or replaces the tree, this takes effect
// when the last object of this class is destroyed.
class Tree::TaskCall {
public:
    explicit TaskCall(Tree& tree) : m_Tree(tree) { ++tree.m_TaskCallDepth; }
    ~TaskCall()
    {
        // If a task sends an event during Tick, the depth goes 1, 2, 1, 0, and the requests run
        // only at 0.
        if (--m_Tree.m_TaskCallDepth == 0) m_Tree.RunRequests();
    }

private:
    Tree& m_Tree;
};

// Only gives up the reference: the tasks' OnEnd and OnBehaviorComplete are called by EndState, not
// here.
Tree::~Tree()
{
    if (m_State) m_State->Release();
}

void Tree::Fields(Archive& a) { a("tree", m_Name); }

void Tree::OnCreate()
{
    if (!m_Name.empty()) Install(The<Assets>().Load<TreeAsset>(FileOf(m_Name)));
}

void Tree::OnDisable() { Stop(); }

void Tree::Install(Asset<TreeAsset> tree)
{
    m_Next = std::move(tree);
    m_HasNext = true;
    // Withdraws a replacement not yet carried out, since m_Next now holds another asset, which may
    // still be loading.
    m_MustReplace = false;
    UseNextTree();
}

// Replaces the current tree with the last installed one when that is loaded. Until then, the current tree continues.
void Tree::UseNextTree()
{
    if (!m_HasNext || !m_Next.IsDone()) return;
    m_HasNext = false;
    // An empty asset or the one already in use leaves the current tree running.
    if (!m_Next || m_Next.Get() == m_Tree.Get()) return;
    if (!m_State) {
        m_Tree = m_Next;
        return;
    }
    m_MustReplace = true;
    if (m_TaskCallDepth == 0) RunRequests();
}

// Also continues a paused tree, but adds it to the running trees only once.
void Tree::Start()
{
    Resume();
    if (m_IsStarted) return;
    m_IsStarted = true;
    The<Trees>().m_Running.Add(*this);
}

void Tree::Stop()
{
    // Only called if the service Trees still exists.
    if (m_IsStarted && engine::Has<Trees>()) The<Trees>().m_Running.Remove(*this);
    m_IsStarted = m_IsPaused = false;
    m_Overrides.clear();
    // Set even without a state, because RunRequests also ends the remaining routines.
    m_MustEnd = true;
    if (m_TaskCallDepth == 0) RunRequests();
}

void Tree::Pause()
{
    m_IsPaused = true;
    m_Routines.SetSuspended(true);
}

void Tree::Resume()
{
    m_IsPaused = false;
    m_Routines.SetSuspended(false);
}

// Loops because OnEnd and OnBehaviorComplete can stop or replace the tree again. The flags are
// cleared before the calls, so a new request is not lost, and the raised depth keeps it from
// entering this function again.
void Tree::RunRequests()
{
    while (m_MustEnd || m_MustReplace) {
        const bool mustEnd = std::exchange(m_MustEnd, false);
        const bool mustReplace = std::exchange(m_MustReplace, false);
        ++m_TaskCallDepth;
        if (m_State) EndState();
        // Only a stop ends the routines whose tasks have already ended by themselves; they
        // continue when the tree is replaced.
        if (mustEnd) {
            m_StartedRoutines.clear();
            m_Routines.Begin();
            m_Routines.SetSuspended(m_IsPaused);
        }
        if (mustReplace) m_Tree = m_Next;
        --m_TaskCallDepth;
    }
}

// Interrupts from the root, so started tasks get OnEnd before OnBehaviorComplete. m_State is
// already null when Release destroys the tasks.
void Tree::EndState()
{
    m_State->PendingBranch = 0;
    m_State->Interrupt(0);
    m_State->Complete();
    std::exchange(m_State, nullptr)->Release();
}

// Applies the overrides before a task wakes. Names that this tree lacks are skipped; a wrong type
// is logged, and the default remains.
void Tree::MakeState()
{
    m_State = TreeState::Make(m_Tree->Definition, *this);
    for (const Override& changed : m_Overrides) {
        const auto* variable = m_State->Definition->Find(changed.Variable);
        if (!variable) continue;
        if (variable->Type == changed.Type)
            changed.Type->Assign(m_State->ValueOf(*variable), changed.Value.get());
        else
            LogOnce(Level::Error, "{0}: the variable {1} is {2}, not {3}", m_State->Definition->Files[0],
                    changed.Variable, TypeName(variable->Type->Info), TypeName(changed.Type->Info));
    }
}

void Tree::Tick()
{
    if (m_IsPaused) return;
    // Comes before the check of m_State: a replacement can end the state here, and the new tree
    // then begins in this same step.
    UseNextTree();
    if (!m_State) {
        if (!m_Tree) return;
        MakeState();
    }
    const TaskCall call(*this);
    // If the tree is halted while its tasks wake, the nodes wait for a later step.
    if (m_State->AwakeCount < int(m_State->Definition->Leaves.size()) && !m_State->AwakeTasks()) return;
    m_State->Run(0);
}

namespace {
// Returns null for an unknown name, but fails if the type differs. Types are compared by address.
const detail::TreeDefinition::Variable* FindVariable(const detail::TreeDefinition& tree, Name name,
                                                     const ValueType& type)
{
    const auto* variable = tree.Find(name);
    if (variable && variable->Type != &type)
        Fail("{0}: the variable {1} is {2}, not {3}", tree.Files[0], name, TypeName(variable->Type->Info),
             TypeName(type.Info));
    return variable;
}
}

// Writes to the current state and also remembers the value, so that it survives a replacement of
// the tree.
void Tree::Set(Name name, const ValueType& type, const void* value)
{
    if (m_State) {
        if (const auto* variable = FindVariable(*m_State->Definition, name, type))
            type.Assign(m_State->ValueOf(*variable), value);
    } else if (m_Tree) {
        // Called only for its type check, as there is no state to write to yet.
        FindVariable(*m_Tree->Definition, name, type);
    }
    for (Override& changed : m_Overrides) {
        if (changed.Variable != name) continue;
        if (changed.Type == &type)
            type.Assign(changed.Value.get(), value);
        else
            changed = {name, &type, type.MakeShared(value)};
        return;
    }
    m_Overrides.push_back({name, &type, type.MakeShared(value)});
}

// Without a state, returns what MakeState would use: the override of this type, otherwise the
// default. The pointer leads into storage that a stop or replacement can free, so it must not be
// kept.
const void* Tree::Get(Name name, const ValueType& type) const
{
    if (m_State) {
        const auto* variable = FindVariable(*m_State->Definition, name, type);
        return variable ? m_State->ValueOf(*variable) : nullptr;
    }
    const auto* variable = m_Tree ? FindVariable(*m_Tree->Definition, name, type) : nullptr;
    if (!variable) return nullptr;
    for (const Override& changed : m_Overrides) {
        if (changed.Variable == name && changed.Type == &type) return changed.Value.get();
    }
    return variable->Default.get();
}

void Tree::Send(Name event, const ValueType* type, const void* argument)
{
    if (!m_State) return;
    const TaskCall call(*this);
    // Holds the state until its loop over the listeners has ended.
    const detail::StateRef stateRef(m_State);
    stateRef.State->Send(event, type, argument);
}

// ---- All running trees ----

void Trees::Step()
{
    m_Running.ForEach([](Tree& tree) { TryCall("a tree", [&] { tree.Tick(); }); });
}

// Tasks keep the returned address, so it must not change. m_Globals can move its entries when it
// grows, but the data is allocated separately.
void* Trees::FindOrAddGlobal(Name global, const ValueType& type)
{
    for (const Value& value : m_Globals) {
        if (value.Global != global) continue;
        if (value.Type != &type)
            Fail("the global {0} is {1}, not {2}", global, TypeName(value.Type->Info), TypeName(type.Info));
        return value.Data.get();
    }
    m_Globals.push_back({global, &type, type.MakeShared(nullptr)});
    return m_Globals.back().Data.get();
}

void Trees::Set(Name global, const ValueType& type, const void* value)
{
    type.Assign(FindOrAddGlobal(global, type), value);
}

}
