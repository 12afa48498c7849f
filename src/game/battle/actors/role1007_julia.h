#pragma once
#include "game/battle/actors/role_base.h"

namespace game {

// Julia. Her passive skill lets shots ignore armour, or do more damage to targets with certain buffs.
class Role1007 : public RoleBase {
public:
    using RoleBase::Fire;
    bool Fire(TargetableObject& target) override;
    float UseSkill(int skillId, const std::string& actionName) override;
    void WeaponShootBullet(TargetableObject& target, const Hit& hit); // also called by Julia's ultimate skill
    void SkillTest(); // for developers, see game/unused/skill_test.cpp

private:
    enum SkillId : int;
    void ShootBullet(TargetableObject& target);
};

}
