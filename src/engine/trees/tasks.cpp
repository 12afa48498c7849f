/*
 * Defines the engine's own tasks for waiting and for checking variables, and registers them with
 * the movement tasks under the names for tree files. Lookups of unknown names return null.
 */
#include "engine/trees/tasks.h"

#include "engine/base/clock.h"
#include "engine/trees/definition.h"
#include "engine/trees/movement.h"

namespace engine {

namespace {

struct Wait : Action<SceneObject> {
    Shared<float> Seconds;
    void Fields(Archive& a) override { a("seconds", Seconds); }
    // Copied, so a later change of the variable does not affect a wait that has begun.
    void OnStart() override { m_Remaining = Seconds; }
    Status OnUpdate() override
    {
        // The tolerance absorbs rounding errors: 0.05 seconds take three steps of 1/60, and the
        // fourth update succeeds. The negated comparison also ends a wait for NaN.
        if (!(m_Remaining > Clock::TimeTolerance)) return Status::Success;
        m_Remaining -= DeltaTime();
        return Status::Running;
    }

private:
    float m_Remaining = 0;
};

struct Is : Condition<SceneObject> {
    Shared<bool> Variable;
    void Fields(Archive& a) override { a("variable", Variable); }
    bool Check() override { return Variable; }
};

struct IsEqual : Condition<SceneObject> {
    Shared<int> Variable;
    int Number = 0;
    void Fields(Archive& a) override { a("variable", Variable)("number", Number); }
    bool Check() override { return Variable == Number; }
};

}

Tasks::Tasks()
{
    Add<Wait>("wait");
    Add<Is>("is");
    Add<IsEqual>(detail::EqualityTaskName);
    Add<Seek>("Seek");
    Add<TurnTowards>("RotateTowards");
    Add<WithinDistance>("WithinDistance");
}

const detail::TaskClass* Tasks::Find(std::string_view name) const
{
    const auto found = m_Classes.find(name);
    return found == m_Classes.end() ? nullptr : &found->second;
}

const detail::ValueType* Tasks::FindGlobal(std::string_view name) const
{
    const auto found = m_Globals.find(name);
    return found == m_Globals.end() ? nullptr : found->second;
}

}
