#pragma once
#include "game/battle/actors/role_base.h"

namespace game {

class Weapon10040;

// Daisy. Cones, then fans of ice that find their way; whoever she hits stands still for a moment. She leaves traps,
// and gives everybody a shield when she is badly hurt.
class Role1004 : public RoleBase {
public:
    using RoleBase::Fire;
    bool Fire(TargetableObject& target) override;
    // Returns these buffs, each `longer` seconds longer. The skill SecondWinter adds more time and a buff of its own.
    BuffDatas FreezeBuffs(std::span<const int> buffs, float longer = 0) const;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnAttached(engine::Entity& child) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void StopAttack() override;

private:
    Hit SetDamage(int damage);
    void ShootFan(TargetableObject& target);
    void ShieldAll(), LeaveTrap();

    Ref<Weapon10040> m_Gun;
    int m_FireSoundSerialId = 0;
};

}
