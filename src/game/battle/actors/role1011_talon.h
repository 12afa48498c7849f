#pragma once
#include "game/battle/actors/role_base.h"

namespace game {

// Talon. Slow missiles, and a sandwich when it gets serious.
class Role1011 : public RoleBase {
public:
    using RoleBase::Fire;
    bool Fire(TargetableObject& target) override;
    void ApplyDamage(const Hit& hit) override;
    // One of a salvo. The last leaves rings on who lives through it. No target: where the one before went.
    void ShootSuperBullet(const TargetableObject* target, const Hit& hit, int missileId, int blastId, bool isLast);

protected:
    void OnShow(engine::EntityData& data) override;
    float GetAddChipAttr(AttributeTypeEnum type, int skillId) const override;

private:
    enum SkillId : int;
    void SkillTakeEasy();
    int m_AddHpCount = 0; // sandwiches so far
};

}
