/*
 * Alternates between counted cone shots and timed fan phases, and runs a damaging fog beside them.
 * ShootBullet counts the shots and starts the fan phase; OnUpdate measures that phase and ends it.
 * The fog lasts while m_FogDamage is set: ShootSuperBullet sets it, AttackTarget applies it at
 * intervals, and StopAttack clears it and fades the effect. SetAttackData supplies the limits of
 * both phases.
 */
#include "game/battle/combat/frost_gun.h"

#include "game/battle/actors/targetable_object.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/effects.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"
#include "game/data/rows/weapons.h"
#include "game/save/views/role_view.h"

namespace game {

constexpr GameEffectId FrostFogEffect = 100401;

void Weapon10040::SetAttackData(int maxConeNum, float maxFogTime)
{
    m_MaxConeNum = maxConeNum;
    m_MaxFogTime = maxFogTime;
}

void Weapon10040::OnShow(engine::EntityData& data)
{
    WeaponBase::OnShow(data);
    m_ShootType = Cone;
    m_ConeNum = 0;
    m_FogTime = m_AttackIntervalTimer = 0;
}

void Weapon10040::OnHide(bool isShutdown)
{
    StopAttack();
    WeaponBase::OnHide(isShutdown);
}

bool Weapon10040::ShootBullet(TargetableObject& target, const Hit& damage)
{
    // The count rises only in the cone phase. With a maximum of 3, the third call switches to Fan
    // but still fires its own cone below.
    if (m_ShootType == Cone && ++m_ConeNum >= m_MaxConeNum) {
        m_ShootType = Fan;
        m_ConeNum = 0;
    }
    ShootAimed(Shot("Cone"), target, damage);
    return true;
}

void Weapon10040::ShootSuperBullet(TargetableObject&, const Hit& damage)
{
    // Every call renews the damage, but the effect is created only while none is recorded.
    m_FogDamage = damage;
    if (m_FogEffectId != 0) return;
    auto fog = engine::MakePooled<GameEffectData>(FrostFogEffect);
    fog->LifeTime = GameEffectData::Endless;
    fog->FadeOutTime = 1;
    fog->SetParent(*this, &FirePoint());
    fog->IsResetPositionAndRotation = true;
    m_FogEffectId = The<EffectManager>().AddGameEffect(fog);
}

void Weapon10040::StopAttack()
{
    m_FogDamage = nullptr;
    // The id is cleared in the same step, so a repeated call cannot fade this effect again and the
    // next fog gets a new one.
    if (GameEffect* fog = The<EffectManager>().GetGameEffect(std::exchange(m_FogEffectId, 0))) fog->FadeOut();
}

void Weapon10040::OnUpdate(float elapsed, float realElapsed)
{
    WeaponBase::OnUpdate(elapsed, realElapsed);
    if (m_ShootType == Cone) return;
    m_FogTime += elapsed;
    // Also runs without a fog, so a fog that starts late in the phase may hit on the next update.
    m_AttackIntervalTimer += elapsed;
    if (m_FogTime > m_MaxFogTime) {
        m_ShootType = Cone;
        m_FogTime = 0;
        StopAttack();
    } else if (HasFog() && m_AttackIntervalTimer >= WeaponData().AttackInterval) {
        m_AttackIntervalTimer = 0;
        AttackTarget();
    }
}

// Hits enemies in the strip of the fog, but only up to half of the strip's length from Daisy's body.
void Weapon10040::AttackTarget()
{
    const engine::SceneObject* body = WeaponData().WeaponRole.Get();
    if (!body) return;
    const DRNewWeaponFeature& feature = *WeaponData().VOWeaponInfo->WeaponFeature;
    const Rectangle fog{body->Position(), body->Forward(), feature.Range, feature.ExplosionRange * 2};
    // A copy, because ApplyDamage could lead to StopAttack, which clears m_FogDamage while targets
    // are still left.
    const Hit damage = m_FogDamage;
    for (TargetableObject* target :
         FindTargets(Sphere{body->Position(), feature.Range / 2}, Constant::Layer::MonsterLayerMask)) {
        if (IsIn(fog, target->Object().Position())) target->ApplyDamage(damage);
    }
}

}
