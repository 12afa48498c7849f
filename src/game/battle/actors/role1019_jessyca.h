#pragma once
#include "game/battle/actors/role_base.h"

namespace game {

// Jessyca. A beam that goes on to others, and what keeps her friends going.
class Role1019 : public RoleBase {
public:
    using RoleBase::Fire;
    bool Fire(TargetableObject& target) override;
    float TreatUpPercent() const; // how much more her Jump Start heals now, as a share of health
    void ResetSkill2();           // after a cast one step of it is left

protected:
    void OnShow(engine::EntityData& data) override;

private:
    void CountShot();
    void WeaponShootBullet(TargetableObject& target);

    int m_ShootCount = 0;
    float m_Skill2HpAddPrecentTotal = 0;
};

}
