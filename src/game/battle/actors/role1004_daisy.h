#pragma once
#include "game/battle/actors/role_base.h"

namespace game {

class Weapon10040;

// Daisy, with a frost gun. She shoots single cones, then fans of homing snowflakes; her hits freeze enemies briefly.
// She leaves traps, and shields the whole team when she has lost much HP.
class Role1004 : public RoleBase {
public:
    using RoleBase::Fire;
    bool Fire(TargetableObject& target) override;
    // Returns `buffs`, each lasting `extraSeconds` seconds longer. The skill SecondWinter adds more time and another
    // buff.
    BuffDatas FreezeBuffs(std::span<const int> buffs, float extraSeconds = 0) const;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnAttached(engine::Entity& child) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void StopAttack() override;

private:
    Hit SetDamage(int damage);
    void ShootFan(TargetableObject& target);
    void ShieldAll();
    void LeaveTrap();

    Ref<Weapon10040> m_Gun;
    int m_FireSoundSerialId = 0;
};

}
