#pragma once
#include "game/battle/actors/role_base.h"

namespace game {

class Enemy;

// Jarrow, with a pistol in each hand. Each hand shoots at enemies on its own side. A shot can kill at once, do more
// damage to weak enemies, or leave a mark that increases the damage of later shots.
class Role1002 : public RoleBase {
public:
    using RoleBase::Fire;
    bool Fire(TargetableObject& target) override;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnAttackStateChange() override;

private:
    enum SkillId : int;
    enum Hand { Left, Right };
    void FindTargets();
    void TurnArm();
    bool FireHand(Hand hand); // false: no target for this hand
    std::shared_ptr<DamageInfo> BuildHit(TargetableObject& target);

    Ref<Enemy> m_Targets[2];
    float m_Bearings[2] = {};                  // directions to m_Targets, in degrees to the right
    float m_WantedAngle = 0, m_SearchTime = 0; // degrees to the right; seconds since the last search for targets
    Hand m_FirstHand = Right;                  // if it has no target, the other hand shoots
    // Number of shots that may still trigger the animation EndReadyFire. Increases by 1 every 2 seconds, up to 2.
    int m_EndReadyFireCount = 0;
    float m_EndReadyFireTimer = 0; // seconds since this number last increased
};

}
