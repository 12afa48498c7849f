/*
 * Runs state machines, each with at most one current state. Machines::Update calls every living
 * machine, which first carries out a change waiting in m_Next and then calls the state's OnUpdate.
 * A Change made inside that OnUpdate switches at once; other calls wait in m_Next, where the
 * latest one wins. Exceptions thrown by OnEnter and OnUpdate are caught in Try, which counts them
 * and calls the recovery function when the limit is reached.
 */
#include "engine/app/state.h"

#include "engine/base/log.h"
#include "engine/base/type_names.h"

#include <algorithm>

namespace engine {

void detail::StateBase::ChangeTo(std::type_index state) { m_Machine->Change(state); }
void detail::StateBase::ChangeToNext() { m_Machine->Change(m_Machine->StateAfter(*this)); }
void* detail::StateBase::Owner() const { return m_Machine->Owner; }
Values& detail::StateBase::Data() const { return m_Machine->Data; }

void detail::Machine::Add(std::type_index type, std::string name, std::unique_ptr<StateBase> state)
{
    state->m_Type = type;
    state->m_Name = std::move(name);
    state->m_Machine = this;
    m_States.push_back(std::move(state));
}

detail::StateBase* detail::Machine::Find(std::type_index state) const
{
    for (const auto& one : m_States) {
        if (one->m_Type == state) return one.get();
    }
    return nullptr;
}

// The order of Add decides which state follows. The last state has no successor and throws;
// `state` must belong to this machine.
std::type_index detail::Machine::StateAfter(const StateBase& state) const
{
    const auto at =
        std::find_if(m_States.begin(), m_States.end(), [&](const auto& item) { return item.get() == &state; });
    if (at + 1 == m_States.end()) Fail("no state follows {0}", state.Name());
    return (*(at + 1))->m_Type;
}

template <class F>
bool detail::Machine::Try(const char* what, F call)
{
    const StateBase* state = State; // copied: `call` may change the state
    const auto origin = [&] { return state ? Format("{0}, {1}", state->Name(), what) : std::string(what); };
    std::string message;
    try {
        call();
        return true;
    } catch (const std::exception& error) {
        message = error.what();
        LogException(origin(), &error);
    } catch (...) {
        message = origin();
        LogException(message, nullptr);
    }
    // One failure is enough while entering a state. In OnUpdate the count goes 1, 2, 3 and the
    // third calls the recovery; a successful update in between sets it back to 0.
    if (++m_FailureCount >= (m_IsSwitching ? 1 : 3)) CallRecovery(message);
    return false;
}

void detail::Machine::CallRecovery(const std::string& message)
{
    if (!Recover || m_IsOver) return;
    m_FailureCount = 0;
    // The old value is restored instead of false, because a failing OnEnter gets here in the
    // middle of Switch.
    const bool was = std::exchange(m_IsSwitching, true); // delays Change until the next update
    TryCall("the recovery function of a state machine", [&] { Recover(message); });
    m_IsSwitching = was;
}

void detail::Machine::Start(std::type_index first)
{
    CallEach(m_States, [](StateBase& state) { TryCall(state.Name(), [&] { state.OnInit(); }); });
    Switch(first);
}

void detail::Machine::Change(std::type_index state)
{
    if (m_IsOver) return;
    if (!Find(state)) Fail("the machine has no state {0}", TypeName(state));
    if (m_IsUpdating && !m_IsSwitching)
        Switch(state);
    else
        m_Next = state;
}

void detail::Machine::Switch(std::type_index state)
{
    m_IsSwitching = true;
    // Cleared before OnLeave and OnEnter run, so that a Change they request survives until the
    // next update. The state being switched to is entered in any case, unless OnLeave ends the
    // machine.
    m_Next = typeid(void);
    if (State) {
        Leave(false);
        // Stored after OnLeave and before OnEnter: the new state can already read where it came
        // from.
        if (!PreviousStateKey.empty()) Data.Set(PreviousStateKey, State->Name());
    }
    if (m_IsOver) return;
    Current = state;
    State = Find(state);
    m_FailureCount = 0;
    // The scope must be open before OnEnter, which may already use it. Leave closes it after
    // OnLeave.
    State->m_Scope.Begin();
    Try("entering", [&] { State->OnEnter(); });
    m_IsSwitching = false;
}

void detail::Machine::Update(float elapsed, float realElapsed)
{
    // An Update called from within this machine's own OnUpdate is ignored.
    if (m_IsOver || m_IsUpdating) return;
    const auto keep = shared_from_this(); // keeps the machine in memory if an update ends it
    if (m_Next != typeid(void)) Switch(m_Next);
    if (m_IsOver || !State) return;
    m_IsUpdating = true;
    if (Try("updating", [&] { State->OnUpdate(elapsed, realElapsed); })) m_FailureCount = 0;
    m_IsUpdating = false;
}

void detail::Machine::Leave(bool isShutdown)
{
    if (std::exchange(m_IsLeaving, true)) return; // OnLeave called this function again
    TryCall(State->Name(), [&] { State->OnLeave(isShutdown); });
    State->m_Scope.End();
    m_IsLeaving = false;
}

void detail::Machine::End()
{
    if (m_IsOver) return;
    // Set before Leave, so that Change has no effect in the final OnLeave and a second End, from
    // the scope or the destructor, returns early.
    m_IsOver = true;
    if (State) Leave(true);
}

void Machines::Update(float elapsed, float realElapsed)
{
    // Access by index, since an update may add machines and make the vector reallocate. Expired
    // entries are erased only after the loop, which keeps the indexes valid.
    for (size_t i = 0, count = m_Machines.size(); i < count; ++i) { // new machines are first updated in the next call
        if (const auto machine = m_Machines[i].lock()) machine->Update(elapsed, realElapsed);
    }
    std::erase_if(m_Machines, [](const auto& machine) { return machine.expired(); });
}

}
