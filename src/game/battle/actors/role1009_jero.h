#pragma once
#include "game/battle/actors/role_base.h"

namespace game {

// Jero. Shoots distant enemies with a pistol, hits near ones with a sword, and regularly sends out a wave of swords.
class Role1009 : public RoleBase {
public:
    using RoleBase::Fire;
    bool Fire(TargetableObject& target) override;
    void ShowOrHideRole(bool isShown);              // also shows or hides his weapons
    void ShowOrHideWeapon(int index, bool isShown); // 0: pistol, 1: sword
    void SkillTest();                               // for developers, see game/unused/skill_test.cpp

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

    int m_AttackCount = 0; // attacks since the last wave of swords
    int m_NextStroke = 0;  // 0: from the right, 1: from the left
};

}
