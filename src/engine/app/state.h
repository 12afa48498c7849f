#pragma once
#include "engine/app/values.h"
#include "engine/base/ref.h"
#include "engine/base/scope.h"
#include "engine/base/type_names.h"

#include <functional>
#include <memory>
#include <string>
#include <typeindex>
#include <vector>

namespace engine {

namespace detail {
class Machine;

class StateBase {
public:
    virtual ~StateBase() = default;

    const std::string& Name() const { return m_Name; } // name of the state's class
    virtual void OnInit() {}                           // called once, when the state machine starts
    virtual void OnEnter() {}                          // called each time the state begins: reset members here
    virtual void OnUpdate(float elapsed, float realElapsed) {}
    virtual void OnLeave(bool isShutdown) {}

protected:
    StateBase() { m_Scope.End(); }
    void ChangeTo(std::type_index state);
    void ChangeToNext();
    void* Owner() const;
    Values& Data() const; // values shared by all states of the state machine

    Scope m_Scope; // open from OnEnter to OnLeave

private:
    Machine* m_Machine = nullptr;
    std::type_index m_Type = typeid(void);
    std::string m_Name;
    friend class Machine;
};

class Machine : public std::enable_shared_from_this<Machine> {
public:
    template <class S>
    void Add()
    {
        Add(typeid(S), TypeName<S>(), std::make_unique<S>());
    }
    void Start(std::type_index first);
    void Change(std::type_index state);
    std::type_index StateAfter(const StateBase& state) const;
    void Update(float elapsed, float realElapsed);
    void End();
    void CallRecovery(const std::string& message);

    void* Owner = nullptr;
    engine::Values Data;
    std::type_index Current = typeid(void);
    StateBase* State = nullptr;
    std::string PreviousStateKey; // key in Data for the name of the previous state; "": not stored
    std::function<void(const std::string&)> Recover;

private:
    void Add(std::type_index type, std::string name, std::unique_ptr<StateBase> state);
    StateBase* Find(std::type_index state) const;
    void Switch(std::type_index state);
    void Leave(bool isShutdown);
    template <class F>
    bool Try(const char* what, F call);

    std::vector<std::unique_ptr<StateBase>> m_States;
    std::type_index m_Next = typeid(void);
    bool m_IsUpdating = false, m_IsSwitching = false, m_IsLeaving = false, m_IsOver = false;
    int m_FailureCount = 0; // how often the current state has failed in a row
};
}

// A state in the state machine of a T. Change takes effect immediately inside the state's own OnUpdate; the rest of
// that OnUpdate still runs and may call Change again. Elsewhere, Change takes effect at the beginning of the
// machine's next update.
template <class T>
class State : public detail::StateBase {
protected:
    template <class S>
    void Change()
    {
        ChangeTo(typeid(S));
    }
    void EnterNextState() { ChangeToNext(); } // changes to the state that follows this one in StateMachine::Start
    T& Owner() const { return *static_cast<T*>(StateBase::Owner()); }
};

// A state machine. It is updated in every step, and during a pause once per frame with 0 seconds of game time.
template <class T>
class StateMachine {
public:
    StateMachine(T& owner, Scope& scope); // the machine ends with the scope and calls OnLeave(true)
    StateMachine(const StateMachine&) = delete;
    ~StateMachine() { m_Machine->End(); }

    template <class First, class... Others>
    void Start() // creates all states and enters the first
    {
        m_Machine->Add<First>();
        (m_Machine->Add<Others>(), ...);
        m_Machine->Start(typeid(First));
    }
    template <class S>
    bool IsIn() const
    {
        return m_Machine->Current == typeid(S);
    }
    template <class S>
    void Change() // changes the state in the machine's next update
    {
        m_Machine->Change(typeid(S));
    }
    std::string StateName() const { return m_Machine->State ? m_Machine->State->Name() : ""; }
    Values& Data() const { return m_Machine->Data; }

    // From now on, each change of state stores the name of the previous state in Data() under `key`.
    void SetPreviousStateKey(const std::string& key) { m_Machine->PreviousStateKey = key; }

    // Sets a function that changes to a working state. It is called when OnEnter throws, or when OnUpdate throws
    // three times in a row. Null: the machine stays in the failing state.
    void SetRecovery(std::function<void(const std::string& message)> recover)
    {
        m_Machine->Recover = std::move(recover);
    }
    // Called by game code if the current state cannot continue.
    void Recover(const std::string& message) { m_Machine->CallRecovery(message); }

private:
    std::shared_ptr<detail::Machine> m_Machine = std::make_shared<detail::Machine>();
};

// All state machines, in the order of creation: the machine of the game's procedures is updated first.
class Machines {
public:
    void Add(std::shared_ptr<detail::Machine> machine) { m_Machines.push_back(std::move(machine)); }
    void Update(float elapsed, float realElapsed);

private:
    std::vector<std::weak_ptr<detail::Machine>> m_Machines;
};

template <class T>
StateMachine<T>::StateMachine(T& owner, Scope& scope)
{
    m_Machine->Owner = &owner;
    The<Machines>().Add(m_Machine);
    scope.AtEnd([machine = m_Machine] { machine->End(); });
}

}
