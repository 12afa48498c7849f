#pragma once
#include "game/scene/scene_triggers.h"

#include <set>

// More triggers for the executers of a scene.
namespace game {

// Runs its executers when every living hero has entered at least once, even if some have already left again. After
// that, runs them each time that a hero enters.
class AllTeamTrigger : public SceneObjectTrigger {
public:
    void Fields(Archive& a) override { a("isOnceTrigger", m_IsOnceTrigger); }
    void OnEnter(engine::Collider& other) override;
    void OnStay(engine::Collider& other) override;
    void OnExit(engine::Collider& other) override;

private:
    bool m_IsOnceTrigger = false; // despite its name, true: the executers do not react when heroes leave the area
    std::set<int> m_RolePassList; // entity ids, not hero types: the team can have several heroes of one type
};

// Runs its executers once, as soon as more than m_BeHitTimes bullets have hit it.
class BeHitTrigger : public SceneObjectTrigger {
public:
    void Fields(Archive& a) override { a("beHitTimes", m_BeHitTimes); }
    void OnStart() override;
    void OnEnter(engine::Collider& other) override;

private:
    int m_BeHitTimes = 1, m_CurBeHitTimes = 0;
};

}
