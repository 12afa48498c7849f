#pragma once
#include "game/battle/actors/role_base.h"

namespace game {

// Talon. Shoots slow missiles, and eats a sandwich to heal himself when his HP are low.
class Role1011 : public RoleBase {
public:
    using RoleBase::Fire;
    bool Fire(TargetableObject& target) override;
    void ApplyDamage(const Hit& hit) override;
    // Shoots a missile of a salvo. The last missile leaves rings on enemies that survive it. `target` null: aims at
    // the position of the previous target.
    void ShootSuperBullet(const TargetableObject* target, const Hit& hit, int missileId, int blastId, bool isLast);

protected:
    void OnShow(engine::EntityData& data) override;
    float GetAddChipAttr(AttributeTypeEnum type, int skillId) const override;

private:
    enum SkillId : int;
    void SkillTakeEasy();
    int m_AddHpCount = 0; // sandwiches that Talon has eaten
};

}
