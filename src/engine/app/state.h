#pragma once
#include "engine/app/values.h"
#include "engine/base/living.h"
#include "engine/base/scope.h"
#include "engine/base/spelled.h"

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

    const std::string& Name() const { return m_Name; } // its class's
    virtual void OnInit() {}                           // once, when the machine is made
    virtual void OnEnter() {}                          // often: reset your flags
    virtual void OnUpdate(float elapsed, float realElapsed) {}
    virtual void OnLeave(bool isShutdown) {}

protected:
    StateBase() { m_Scope.End(); }
    void ChangeTo(std::type_index state);
    void ChangeToNext();
    void* Owner() const;
    Values& Data() const; // shared by the states of the machine

    Scope m_Scope; // from enter to leave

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
    std::type_index After(const StateBase& state) const;
    void Update(float elapsed, float realElapsed);
    void End();
    void CallRescue(const std::string& message);

    void* Owner = nullptr;
    engine::Values Data;
    std::type_index Now = typeid(void);
    StateBase* State = nullptr;
    std::string LastName; // under it the states leave their names in Data
    std::function<void(const std::string&)> Rescue;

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
    int m_Failed = 0; // consecutive failures
};
}

// One state of an owner's machine. Changing in its own OnUpdate takes effect at once, and the old update runs on and
// may change again; from anywhere else it waits for the machine's next update and comes before it.
template <class T>
class State : public detail::StateBase {
protected:
    template <class S>
    void Change()
    {
        ChangeTo(typeid(S));
    }
    void Next() { ChangeToNext(); } // to the one that was named after this at the start
    T& Owner() const { return *static_cast<T*>(StateBase::Owner()); }
};

// Updated in every step, and once in each frame of a pause with no game time elapsed.
template <class T>
class StateMachine {
public:
    StateMachine(T& owner, Scope& scope); // ends with the scope: leave with isShutdown
    StateMachine(const StateMachine&) = delete;
    ~StateMachine() { m_Machine->End(); }

    template <class First, class... Others>
    void Start() // makes all, enters the first
    {
        m_Machine->Add<First>();
        (m_Machine->Add<Others>(), ...);
        m_Machine->Start(typeid(First));
    }
    template <class S>
    bool Is() const
    {
        return m_Machine->Now == typeid(S);
    }
    template <class S>
    void Change() // with the next update
    {
        m_Machine->Change(typeid(S));
    }
    std::string Name() const { return m_Machine->State ? m_Machine->State->Name() : ""; }
    Values& Data() const { return m_Machine->Data; }

    void SetLastName(const std::string& key) { m_Machine->LastName = key; } // who left writes its name there

    // Where to go on when a state throws on entering, or in three updates running. None: it stays.
    void SetRescue(std::function<void(const std::string& message)> rescue) { m_Machine->Rescue = std::move(rescue); }
    void Rescue(const std::string& message) { m_Machine->CallRescue(message); } // what it began cannot go on

private:
    std::shared_ptr<detail::Machine> m_Machine = std::make_shared<detail::Machine>();
};

// All machines, in the order in which they were made: the procedures come first.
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
