#pragma once
#include "game/battle/actors/role_base.h"

namespace game {

// Rosalia. Her narrow beam pushes enemies back. She uses her healing skills automatically.
class Role1010 : public RoleBase {
public:
    using RoleBase::Fire;
    bool Fire(TargetableObject& target) override;
    void Skill4Test(); // for developers, see game/unused/skill_test.cpp

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    float GetAddChipAttr(AttributeTypeEnum type, int skillId) const override;

private:
    enum SkillId : int;
    void DoNormalDamage(bool isStrong);
    void Skill3AddHp(int damage);
    Routine UseSkill2();      // ultimate skill: removes debuffs and gives buffs to the team
    Routine SkillCrossHeal(); // heals the weakest heroes at intervals

    int m_AttackCount = 0; // attacks since the last strong attack
};

}
