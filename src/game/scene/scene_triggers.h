#pragma once
#include "engine/world/physics.h"
#include "game/core/engine_names.h"

// What a scene does by itself: a trigger says when, the executers on its object and below it say what.
namespace game {

class SceneObjectExecuter : public engine::Component {
public:
    virtual void OnTriggerEnterExecute() {}
    virtual void OnTriggerUpdateExecute() {} // each step while somebody is inside
    virtual void OnTriggerExitExecute() {}

protected:
    bool isEnabled = true; // cleared by those that act once
};

class SceneObjectTrigger : public engine::Component {
public:
    void OnStart() override; // who is inactive by now is never asked

protected:
    void OnTriggerEnterExecute() { Each(&SceneObjectExecuter::OnTriggerEnterExecute); }
    void OnTriggerUpdateExecute() { Each(&SceneObjectExecuter::OnTriggerUpdateExecute); }
    void OnTriggerExitExecute() { Each(&SceneObjectExecuter::OnTriggerExitExecute); }

private:
    void Each(void (SceneObjectExecuter::*execute)());
    std::vector<Ref<SceneObjectExecuter>> m_Executers; // in the order of the scene
};

enum class TriggerType { Player, Monster }; // the tags that are meant
constexpr std::array<std::string_view, 2> EnumNames(TriggerType) { return {"Player", "Monster"}; }

// A hero is there, or an enemy.
class RangeTrigger : public SceneObjectTrigger {
public:
    void Fields(Archive& a) override { a("triggerType", m_TriggerType)("isOnceTrigger", m_IsOnceTrigger); }
    void OnStart() override;
    void OnEnter(engine::Collider& other) override;
    void OnStay(engine::Collider& other) override;
    void OnExit(engine::Collider& other) override;

private:
    bool IsMeant(const engine::Collider& other) const { return other.Object().Tag() == m_TriggerTypeStr; }

    TriggerType m_TriggerType = TriggerType::Player;
    bool m_IsOnceTrigger = false;
    engine::Name m_TriggerTypeStr;
};

}
