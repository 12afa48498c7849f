#pragma once
#include "game/battle/actors/role_base.h"

namespace game {

class Enemy;

// Jarrow. A pistol in each hand, and each hand has its own side of the street. A shot may kill outright, finish whom
// it finds weak, or leave a mark that makes the next ones worse.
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
    bool FireHand(Hand hand); // false: it has nobody
    std::shared_ptr<DamageInfo> BuildHit(TargetableObject& target);

    Ref<Enemy> m_Targets[2];
    float m_Bearings[2] = {}; // of these, in degrees to the right
    float m_WantedAngle = 0, m_SearchTime = 0;
    Hand m_Mode = Right; // which fires first
    int m_SpinGunCount = 0;
    float m_SpinGunTimer = 0;
};

}
