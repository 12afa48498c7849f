#pragma once
#include "game/battle/actors/role_base.h"

namespace game {

// Jessyca. Her beam can jump to further enemies, and she heals her team.
class Role1019 : public RoleBase {
public:
    using RoleBase::Fire;
    bool Fire(TargetableObject& target) override;
    float TreatUpPercent() const; // extra healing by the skill JumpStart, as a share of the healed hero's maximum HP
    void ResetSkill2();           // call after a cast: resets the additional healing to its first step
    void SkillTest();             // for developers, see game/unused/skill_test.cpp

protected:
    void OnShow(engine::EntityData& data) override;

private:
    void CountShot();
    void WeaponShootBullet(TargetableObject& target);

    int m_ShootCount = 0;
    float m_Skill2HpAddPrecentTotal = 0;
};

}
