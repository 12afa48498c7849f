#pragma once
#include "game/battle/actors/role_base.h"

namespace game {

// Julia. Her passive rides on each shot: it may go through armour, and strikes harder when its buffs say so.
class Role1007 : public RoleBase {
public:
    using RoleBase::Fire;
    bool Fire(TargetableObject& target) override;
    float UseSkill(int skillId, const std::string& actionName) override;
    void WeaponShootBullet(TargetableObject& target, const Hit& hit); // for her ultimate

private:
    enum SkillId : int;
    void ShootBullet(TargetableObject& target);
};

}
