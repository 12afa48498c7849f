/*
 * Moves shots through the world, turns them towards targets and passes their contacts on as hits.
 * The base class loads the shot's data when it is shown, counts its life time and filters contacts
 * by layer; the two derived kinds add the flight. One flies straight and may bend once towards a
 * given target, the other searches for enemies itself. Both steer through SlowTurn, which changes
 * only the rotation, and then move along the object's forward direction. Derived OnShow and
 * OnUpdate call the base version first, because Data(), the start rotation and the life timer come
 * from there.
 */
#include "game/battle/combat/bullet.h"

#include "engine/world/physics.h"
#include "game/battle/combat/blast.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/searches.h"
#include "game/battle/combat/shot_trace.h"
#include "game/battle/enemies/enemy.h"
#include "game/data/rows/system.h"
#include "game/data/tables.h"

namespace game {

using Constant::Layer::IsInLayerMask;

BulletNormalData::BulletNormalData(int effectId) : SceneEntityData(effectId)
{
    AssetName = GetDRGameEffect(effectId).AssetName;
}

void BulletBase::OnInit()
{
    SceneEntity::OnInit();
    Object().SetLayer(Constant::Layer::Bullet, true);
    // A collider that the object already has keeps its shape; the small sphere is only a fallback.
    if (!Object().Get<engine::Collider>()) Object().Add<engine::SphereCollider>().SetRadius(0.15f);
    Object().Get<engine::Collider>()->SetTrigger(true);
}

void BulletBase::OnShow(engine::EntityData& data)
{
    SceneEntity::OnShow(data);
    m_BulletData = &dynamic_cast<BulletNormalData&>(data);
    m_LifeTimer = 0;
    Object().SetRotation(engine::Euler(0, m_BulletData->Angle, 0));
    // Damage is shared by all shots of an attack, so the value written by the last shown shot
    // applies to them all.
    if (m_BulletData->Damage) m_BulletData->Damage->HitEffectId = m_BulletData->HitEffectId;
}

void BulletBase::OnUpdate(float elapsed, float realElapsed)
{
    SceneEntity::OnUpdate(elapsed, realElapsed);
    m_LifeTimer += elapsed;
}

void BulletBase::OnEnter(engine::Collider& other)
{
    // A contact can still arrive after the bullet was hidden, when its Id() is 0.
    if (Id() == 0 || IsTimeStopped()) return;
    const int layer = other.Object().Layer();
    // Without Damage, breakable things are skipped, but the target test below still runs. A layer
    // in both masks triggers both.
    if (m_BulletData->Damage && IsInLayerMask(layer, Constant::Layer::BeInjureLayerMask))
        SkillUtility::InjureSceneObject(m_BulletData->Damage->ObsDamageValue,
                                        Sphere{Object().Position(), BreakRange()});
    if (IsInLayerMask(layer, m_BulletData->TargetMask)) HitTarget(other.Object());
}

void BulletBase::HitTargetableObject(TargetableObject& target, const Hit& damage)
{
    HitAsShot(target, damage, Object().Position().Y);
}

void BulletBase::HitTargetGameObject(engine::SceneObject& object, const Hit& damage)
{
    if (auto* target = object.FindInParents<TargetableObject>()) HitTargetableObject(*target, damage);
}

void BulletBase::HitAndPenetrate(engine::SceneObject& object)
{
    HitTargetGameObject(object, Data().Damage);
    // The hit itself may already have hidden the bullet, as in BulletFollow, so Id() is checked
    // before the counter is touched. With PenetrateNumber 3, the third hit hides it.
    if (Id() != 0 && --Data().PenetrateNumber < 1) HideSelf();
}

void BulletBase::EnemyHitEffect(Vec3 endPoint, int effectId) const
{
    if (effectId >= 1)
        The<EffectManager>().AddGameEffect(effectId, 1, endPoint, engine::LookRotation(Object().Forward()));
}

Blast BulletBase::MakeBlast(Vec3 position, float effectLife) const
{
    Blast blast;
    blast.Centre = position;
    blast.Range = Data().BombRange;
    blast.Hit = Data().Damage;
    blast.Targets = Data().TargetMask;
    blast.Effect = Data().BombEffectId;
    blast.Sound = Data().BombSoundId;
    blast.EffectLife = effectLife;
    blast.EffectScale = Data().BombEffectScale;
    blast.Residue = Data().ResidueId;
    return blast;
}

void SlowTurn::Step(engine::SceneObject& object, float elapsed)
{
    // After End(), m_Seconds is 0, so this also prevents a division by zero below.
    if (m_Timer >= m_Seconds) return;
    m_Timer += elapsed;
    const Vec3 offset = (m_Point - object.Position()).Horizontal();
    if (offset == Vec3{}) return;
    // The share applies to the angle still left, not to the original one. With 3 seconds and steps
    // of 1 second, the shares 1/3, 2/3 and 1 leave 2/3, 2/9 and 0 of the angle.
    object.SetRotation(
        engine::Slerp(object.Rotation(), engine::LookRotation(offset), engine::Clamp01(m_Timer / m_Seconds)));
}

// Functions of BulletEntity

void BulletEntity::OnInit()
{
    BulletBase::OnInit();
    m_Trace = Object().Get<ShotTrace>();
}

void BulletEntity::OnShow(engine::EntityData& data)
{
    BulletBase::OnShow(data);
    m_InitPos = Object().Position();
    m_IsFollowing = false;
    m_Turn.End();
    // metres that the bullet starts behind the muzzle; added to its first step
    m_BackwardReach = Data().BackwardReach;
    // m_InitPos stays at the muzzle, so flight distance and trace don't include the reach.
    // Forward() is valid here because the base OnShow has set the rotation.
    Object().SetPosition(m_InitPos - Object().Forward() * m_BackwardReach);
}

void BulletEntity::OnUpdate(float elapsed, float realElapsed)
{
    BulletBase::OnUpdate(elapsed, realElapsed);
    const Vec3 position = Object().Position();
    const float maxDistance = Data().MaxFlyDistance;
    // Tested before moving, so the flight can overshoot: with a limit of 10 and Speed 3, the
    // bullet reaches 12 and is hidden in the next update.
    if (IsOver() || (maxDistance > 0 && Distance(m_InitPos, position) > maxDistance)) return HideSelf();
    // The exchange clears the reach, so only the first step is longer and ends Speed metres from
    // the muzzle.
    Object().SetPosition(position + Object().Forward() * (Data().Speed + std::exchange(m_BackwardReach, 0.f)));
    if (Data().FollowDistance > 0) FollowTarget();
    m_Turn.Step(Object(), elapsed);
}

void BulletEntity::OnHide(bool isShutdown)
{
    // Drawn before the base class hides the entity, while the end position is still that of the
    // flight.
    if (m_Trace && !isShutdown) m_Trace->Show(m_InitPos, Object().Position());
    BulletBase::OnHide(isShutdown);
}

void BulletEntity::FollowTarget()
{
    const TargetableObject* target = Data().Target.Get();
    const bool isAlive = target && !target->IsDead();
    if (m_IsFollowing) {
        if (!isAlive) m_Turn.End(); // the target is dead: the bullet keeps its direction
        return;
    }
    if (!isAlive || Distance(Object().Position(), target->Object().Position()) >= Data().FollowDistance) return;
    m_IsFollowing = true;
    // The position is copied, so later movement of the target doesn't change the turn.
    m_Turn.Begin(target->Object().Position(), 3);
}

// Functions of BulletFollow

void BulletFollow::OnShow(engine::EntityData& data)
{
    BulletBase::OnShow(data);
    m_TargetTrans = {};
    m_Turn.End();
}

TargetableObject* BulletFollow::FindTarget() const
{
    constexpr float SearchRadius = 30;
    const TargetableObject* hero = Data().Damage ? Data().Damage->AttackObject() : nullptr;
    Enemy* target =
        hero ? SkillUtility::FindNearlyTargetEnemy(hero->Object().Position(), SearchRadius, true, false) : nullptr;
    // Searches around the attacker first, then around the bullet if there is no attacker or no
    // enemy near it. May return null; OnUpdate then searches again in the next step.
    return target ? target : SkillUtility::FindNearlyTargetEnemy(Object().Position(), SearchRadius, true, true);
}

void BulletFollow::OnUpdate(float elapsed, float realElapsed)
{
    BulletBase::OnUpdate(elapsed, realElapsed);
    if (!m_TargetTrans || m_TargetTrans->IsDead()) {
        m_Turn.End();
        m_TargetTrans = FindTarget();
        if (m_TargetTrans) {
            const Vec3 goal = m_TargetTrans->Object().Position();
            // The turn takes longer for distant targets: 10 metres give 7 seconds.
            m_Turn.Begin(goal, Distance(goal, Object().Position()) * 0.7f);
        }
    }
    m_Turn.Step(Object(), elapsed);
    Object().SetPosition(Object().Position() + Object().Forward() * Data().Speed);
    // Squared distance: closer than 2 metres counts as a hit even without a collider contact.
    // Returning skips the end-of-life effect.
    if (m_TargetTrans && DistanceSquared(m_TargetTrans->Object().Position(), Object().Position()) < 4)
        return HitTarget(m_TargetTrans->Object());
    if (!IsOver()) return;
    if (Data().BombEffectId > 0) The<EffectManager>().AddGameEffect(Data().BombEffectId, 2, Object().Position());
    HideSelf();
}

void BulletFollow::HitTargetableObject(TargetableObject& target, const Hit& damage)
{
    BulletBase::HitTargetableObject(target, damage);
    // Hides the bullet whatever its PenetrateNumber is, and only after the hit, which still reads
    // the bullet's position.
    HideSelf();
}

}
