/*
 * Runs three kinds of sword effects, each started by a static Show that packs hit, place and life
 * time into pooled data for the entity. The storm hands its damage to child blades, which strike
 * enemies that enter them, and takes it back blade by blade; the wave damages the enemies passed
 * to HitTarget. The whirling sword goes through the states Throw, Stay and Back and strikes around
 * itself on a timer in all of them. It also owns the Cast, whose end restores the hero's weapon
 * and stops the sound. Each Show reads HitEffectId from the hit, so the hit must not be null.
 */
#include "game/battle/skills/hero/swords.h"

#include "engine/base/random.h"
#include "engine/world/physics.h"
#include "game/battle/actors/role1009_jero.h"
#include "game/battle/combat/areas.h"
#include "game/battle/enemies/enemy.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"
#include "game/core/sounds.h"

namespace game {

constexpr GameEffectId FlyingSwordEffect = 100909;
constexpr GameEffectId BladeStormEffect = 100916;
constexpr GameEffectId SwordWaveEffect = 100917;

namespace {
Enemy* FindActiveEnemy(engine::SceneObject& object) // null: the object is no enemy that can be hit
{
    Enemy* enemy = object.FindInParents<Enemy>();
    return enemy && enemy->CanBeHit() ? enemy : nullptr;
}
}

void Effect10092Control::OnEnter(engine::Collider& other)
{
    // A blade can still be touched after its damage was reset; the null test makes such contacts
    // do nothing.
    Enemy* enemy = Damage ? FindActiveEnemy(other.Object()) : nullptr;
    if (enemy) enemy->ApplyDamage(Damage);
}

void SwordsStorm::Show(Vec3 position, const Hit& hit, int blades)
{
    auto storm = engine::MakePooled<BulletNormalData>(BladeStormEffect);
    storm->Position = position;
    storm->LifeTime = 3;
    storm->Angle = float(The<engine::Random>().Int(0, 360));
    storm->Damage = hit;
    storm->HitEffectId = hit->HitEffectId;
    // Carries the number of blades that deal damage; OnShow compares each blade's index with it.
    storm->PenetrateNumber = blades;
    The<engine::Entities>().Show<SwordsStorm>(storm);
}

void SwordsStorm::OnShow(engine::EntityData& data)
{
    BulletBase::OnShow(data);
    int number = 0;
    for (auto* blade : Object().FindAllInChildren<Effect10092Control>(engine::Inactive::Include)) {
        // With PenetrateNumber 3, the first three blades get the damage and lose it after 0.2, 0.4
        // and 0.6 seconds; further blades start with null.
        blade->Damage = number < Data().PenetrateNumber ? Data().Damage : nullptr;
        m_Scope.After(float(++number) * 0.2f, [blade] { blade->Damage = nullptr; });
    }
}

void SwordsStorm::OnUpdate(float elapsed, float realElapsed)
{
    BulletBase::OnUpdate(elapsed, realElapsed);
    if (IsOver()) HideSelf();
}

void Swordsmanship::Show(const RoleBase& role, const Hit& hit)
{
    auto wave = engine::MakePooled<BulletNormalData>(SwordWaveEffect);
    wave->Position = role.Object().Position();
    wave->LifeTime = 1.5f;
    wave->Angle = engine::Yaw(role.GetRoleAngleGameObj().Forward());
    wave->Damage = hit;
    wave->HitEffectId = hit->HitEffectId;
    wave->TargetMask = Constant::Layer::MonsterLayerMask;
    The<engine::Entities>().Show<Swordsmanship>(wave);
}

void Swordsmanship::OnUpdate(float elapsed, float realElapsed)
{
    BulletBase::OnUpdate(elapsed, realElapsed);
    if (IsOver()) HideSelf();
}

void Swordsmanship::HitTarget(engine::SceneObject& object)
{
    if (Enemy* enemy = FindActiveEnemy(object)) enemy->ApplyDamage(Data().Damage);
}

void WhirlingSword::Show(Role1009& role, TargetableObject& target, const Hit& hit, float stayTime, Cast cast)
{
    const engine::SceneObject& model = role.GetRoleAngleGameObj();
    auto sword = engine::MakePooled<WhirlingSwordData>(FlyingSwordEffect);
    sword->Position = model.Position() + model.Forward() * 0.3f + engine::Up * 1.2f;
    sword->LifeTime = stayTime;
    sword->Speed = 0.5f;
    sword->Angle = engine::Yaw(model.Forward());
    sword->Damage = hit;
    sword->HitEffectId = hit->HitEffectId;
    sword->TargetMask = Constant::Layer::MonsterLayerMask;
    sword->Target = &target;
    role.ShowOrHideWeapon(1, false);
    // Registered before the cast is moved into the data below. The Ref lets the callback skip a
    // hero who is gone by then.
    cast.AtEnd([hero = Ref<Role1009>(&role)] {
        if (hero) hero->ShowOrHideWeapon(1, true);
    });
    sword->OwnedCast = std::move(cast);
    The<engine::Entities>().Show<WhirlingSword>(sword);
}

void WhirlingSword::OnShow(engine::EntityData& data)
{
    BulletBase::OnShow(data);
    // The entity takes the cast over from its data, so that OnHide ends it whichever way the
    // flight finishes.
    m_Cast = std::move(dynamic_cast<WhirlingSwordData&>(data).OwnedCast);
    m_Cast.AtEnd([sound = PlayGameSound(GameSounds::SwordWhirls, &Object())] { StopSound(sound); });
    m_SwordState = SwordState::Throw;
    m_StayTime = m_DamageTimer = 0;
}

void WhirlingSword::OnHide(bool isShutdown)
{
    m_Cast.End();
    BulletBase::OnHide(isShutdown);
}

// `speed` is the distance per call, not per second. The 1.2 keeps the sword at the height where
// Show placed it, and the early return keeps a zero offset away from Normalize. On the way back a
// step is 0.75: from 0.6 away it ends 0.15 beyond the point, which the next call accepts as
// arrived if the point has not moved.
bool WhirlingSword::FlyTo(Vec3 point, float speed)
{
    const Vec3 offset = point + engine::Up * 1.2f - Object().Position();
    if (engine::Length(offset) <= 0.5f) return true;
    Object().SetPosition(Object().Position() + Normalize(offset) * speed);
    return false;
}

void WhirlingSword::OnUpdate(float elapsed, float realElapsed)
{
    BulletBase::OnUpdate(elapsed, realElapsed);
    m_DamageTimer += elapsed;
    if (m_DamageTimer >= 0.3f) HitTargets();
    if (m_SwordState == SwordState::Throw) {
        const TargetableObject* target = Data().Target.Get();
        // A target that is gone or dead ends the throw early, and the sword stays where it is.
        if (!target || target->IsDead() || FlyTo(target->Object().Position(), Data().Speed))
            m_SwordState = SwordState::Stay;
    } else if (m_SwordState == SwordState::Stay) {
        m_StayTime += elapsed;
        // LifeTime serves as the stay time here, so the flight to the target does not count.
        if (m_StayTime >= Data().LifeTime) m_SwordState = SwordState::Back;
    } else {
        // The sword returns to the attacker stored in the hit; if he is gone or dead, it is hidden
        // at once.
        const TargetableObject* hero = Data().Damage->AttackObject();
        if (!hero || hero->IsDead() || FlyTo(hero->Object().Position(), Data().Speed * 1.5f)) HideSelf();
    }
}

void WhirlingSword::HitTargets()
{
    m_DamageTimer = 0;
    // A full circle of radius 3, so the direction passed here makes no difference.
    const Sector around{Object().Position(), engine::Forward, 3, 360};
    for (TargetableObject* target : FindTargets(around, Data().TargetMask))
        HitTargetableObject(*target, Data().Damage);
}

void WhirlingSword::HitTarget(engine::SceneObject& object) { HitTargetGameObject(object, Data().Damage); }

}
