#pragma once
#include "game/battle/actors/role_base.h"

namespace game {

// Rosalia. Her narrow light pushes them back, and she looks after everybody without being asked.
class Role1010 : public RoleBase {
public:
    using RoleBase::Fire;
    bool Fire(TargetableObject& target) override;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    float GetAddChipAttr(AttributeTypeEnum type, int skillId) const override;

private:
    enum SkillId : int;
    void DoNormalDamage(bool isStrong);
    void Skill3AddHp(int damage);
    Routine UseSkill2();      // her ultimate: well again, all of them
    Routine SkillCrossHeal(); // her rounds

    int m_AttackCount = 0; // since the last strong one
};

}
