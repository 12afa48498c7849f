#pragma once
#include "game/battle/actors/role_base.h"

namespace game {

// Jero. A pistol for those far off, a sword for those nearby, and now and then a wave of swords.
class Role1009 : public RoleBase {
public:
    using RoleBase::Fire;
    bool Fire(TargetableObject& target) override;
    void ShowOrHideRole(bool isShown);              // with all that he holds
    void ShowOrHideWeapon(int index, bool isShown); // 0 the pistol, 1 the sword

protected:
    void OnShow(engine::EntityData& data) override;

private:
    enum SkillId : int;
    void ShootAttack(TargetableObject& target);
    void SwordAttack();
    void SpecilAttack();
    void DoubleSwordAttack();
    void TriggerSkill3();
    std::shared_ptr<DamageInfo> SetDamage(int damage);
    void FireTrigger(int attackMode, bool isShoot);

    int m_AttackCount = 0;    // since the last wave
    int m_LastAttackMode = 0; // 0 from the right, 1 from the left
};

}
