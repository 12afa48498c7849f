#pragma once
#include "engine/world/physics.h"
#include "game/core/engine_names.h"

// Reactions of a scene to heroes and enemies. A trigger detects them and calls all executers on its object and below
// it.
namespace game {

class SceneObjectExecuter : public engine::Component {
public:
    virtual void OnTriggerEnterExecute() {}
    virtual void OnTriggerUpdateExecute() {} // called in every step while a hero or an enemy is inside the trigger
    virtual void OnTriggerExitExecute() {}

protected:
    bool isEnabled = true; // false: does not react; set by executers that react only once
};

class SceneObjectTrigger : public engine::Component {
public:
    void OnStart() override; // finds the executers; ignores those that are inactive now

protected:
    void OnTriggerEnterExecute() { CallExecuters(&SceneObjectExecuter::OnTriggerEnterExecute); }
    void OnTriggerUpdateExecute() { CallExecuters(&SceneObjectExecuter::OnTriggerUpdateExecute); }
    void OnTriggerExitExecute() { CallExecuters(&SceneObjectExecuter::OnTriggerExitExecute); }

private:
    void CallExecuters(void (SceneObjectExecuter::*execute)());
    std::vector<Ref<SceneObjectExecuter>> m_Executers; // in the order of the scene file
};

enum class TriggerType { Player, Monster }; // each value is the tag of the objects that the trigger detects
constexpr std::array<std::string_view, 2> EnumNames(TriggerType) { return {"Player", "Monster"}; }

// Reacts when a hero or an enemy enters, stays or leaves.
class RangeTrigger : public SceneObjectTrigger {
public:
    void Fields(Archive& a) override { a("triggerType", m_TriggerType)("isOnceTrigger", m_IsOnceTrigger); }
    void OnStart() override;
    void OnEnter(engine::Collider& other) override;
    void OnStay(engine::Collider& other) override;
    void OnExit(engine::Collider& other) override;

private:
    bool HasTriggerTag(const engine::Collider& other) const { return other.Object().Tag() == m_TriggerTypeStr; }

    TriggerType m_TriggerType = TriggerType::Player;
    bool m_IsOnceTrigger = false;
    engine::Name m_TriggerTypeStr;
};

}
