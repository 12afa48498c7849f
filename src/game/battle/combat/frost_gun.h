#pragma once
#include "game/battle/combat/weapon.h"

namespace game {

// Daisy's. After so many cones it fires fans for a while, and breathes fog over whoever stands before her.
class Weapon10040 : public WeaponBase {
public:
    void SetAttackData(int maxConeNum, float maxFogTime);
    bool IsFanning() const { return m_ShootType == Fan; } // the hero makes its flakes
    bool HasFog() const { return m_FogDamage != nullptr; }

    using WeaponBase::ShootBullet;
    bool ShootBullet(TargetableObject& target, const Hit& damage) override;
    void ShootSuperBullet(TargetableObject& target, const Hit& damage) override; // the fog, until it is stopped
    void StopAttack() override;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnHide(bool isShutdown) override;

private:
    void AttackTarget();

    enum { Cone, Fan } m_ShootType = Cone;
    int m_ConeNum = 0, m_MaxConeNum = 0;
    float m_FogTime = 0, m_MaxFogTime = 0; // seconds of fans
    float m_AttackIntervalTimer = 0;
    Hit m_FogDamage; // none: there is no fog
    int m_FogEffectId = 0;
};

}
