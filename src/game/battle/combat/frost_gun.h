#pragma once
#include "game/battle/combat/weapon.h"

namespace game {

// Daisy's gun. It alternates between m_MaxConeNum shots that are cones of frost, and fans of snowflakes for
// m_MaxFogTime seconds. While it fires fans, it can also blow a fog that damages all enemies in front of her.
class Weapon10040 : public WeaponBase {
public:
    void SetAttackData(int maxConeNum, float maxFogTime);
    bool IsFanning() const { return m_ShootType == Fan; } // true: fires fans of snowflakes, which Role1004 creates
    bool HasFog() const { return m_FogDamage != nullptr; }

    using WeaponBase::ShootBullet;
    bool ShootBullet(TargetableObject& target, const Hit& damage) override;
    void ShootSuperBullet(TargetableObject& target, const Hit& damage) override; // starts the fog; StopAttack ends it
    void StopAttack() override;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnHide(bool isShutdown) override;

private:
    void AttackTarget();

    enum { Cone, Fan } m_ShootType = Cone;
    int m_ConeNum = 0, m_MaxConeNum = 0;
    float m_FogTime = 0, m_MaxFogTime = 0; // seconds that the gun has fired fans of snowflakes; maximum
    float m_AttackIntervalTimer = 0;
    Hit m_FogDamage; // damage of the fog; null: no fog
    int m_FogEffectId = 0;
};

}
