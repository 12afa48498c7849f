/*
 * Throws bombs and other weapons with the physics engine, lands them and sets them off. Throw
 * starts the flight clock, OnUpdate watches for the landing and the end of the lifetime, and
 * StopFlight turns the weapon into a resting one that may be armed. Contact and lifetime both end
 * in ExplodeOnce, which lets a weapon explode once per showing. Subclasses call the OnShow of
 * their base class first, since it resets the state, then start their own flight; they vary what
 * happens on landing, on contact and in the explosion.
 */
#include "game/battle/combat/bombs.h"

#include "engine/base/random.h"
#include "engine/draw/renderer.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "engine/world/physics.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/blast.h"
#include "game/battle/combat/effect_controls.h"
#include "game/battle/combat/searches.h"
#include "game/battle/combat/skill_manager.h"
#include "game/battle/control/battle_events.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/skills/hero/skills_1017_lycuris.h"
#include "game/core/asset_ids.h"
#include "game/core/sounds.h"
#include "game/data/rows/heroes.h"

#include <cmath>

namespace game {

constexpr GameEffectId SmallCakeEffect = 101707;

namespace {
constexpr float MaxFlightSeconds = 3; // a bomb that lies on a car never reaches the ground
constexpr int SKILL_ID_THREE = SomeAssembly::Skill;
}

void ThrownWeapon::OnInit()
{
    BulletBase::OnInit();
    m_Collider = Object().Get<engine::Collider>();
    m_Rigibody = &Object().GetOrAdd<engine::Body>();
    // The body stays out of the simulation until Throw makes it dynamic.
    m_Rigibody->SetDynamic(false);
}

// Clears what an earlier showing may have left behind. A subclass must call this before Throw,
// because StopFlight would end a flight that has already begun.
void ThrownWeapon::OnShow(engine::EntityData& data)
{
    BulletBase::OnShow(data);
    m_HasExploded = false;
    StopFlight(false);
    m_Scope.On<ClearBattleEvent>([this] { HideSelf(); });
}

// Setting m_FlyTime to 0 marks the weapon as flying. It is disarmed in flight, so touching a
// target on the way does not set it off. A solid collider lets obstacles stop it; a trigger passes
// through them.
void ThrownWeapon::Throw(Vec3 velocity, bool isStoppedByObstacles)
{
    m_IsArmed = false;
    m_FlyTime = 0;
    m_Collider->SetTrigger(!isStoppedByObstacles);
    m_Rigibody->SetDynamic(true);
    m_Rigibody->SetVelocity(velocity);
}

// Solves height + upSpeed × t - Gravity × t² / 2 = 0 for the flight time and spreads the
// horizontal distance over it. Thrown from 1 m above m_GroundHeight with upSpeed 5, the bomb flies
// (5 + 6.68) / 9.81 = 1.19 s, so a goal 6 m away needs about 5 m/s. A start at or below
// m_GroundHeight needs an upSpeed above 0, or the time would be 0.
void ThrownWeapon::ThrowTo(Vec3 goal, float upSpeed)
{
    constexpr float Gravity = 9.81f;
    const Vec3 position = Object().Position();
    const float seconds =
        (upSpeed + std::sqrt(upSpeed * upSpeed + 2 * Gravity * std::max(position.Y - m_GroundHeight, 0.f))) / Gravity;
    Throw((goal - position).Horizontal() / seconds + engine::Up * upSpeed);
}

// The flight time of -1 means "not flying". Both fields are set before the collider is switched on
// again, because HitTarget reads them when contacts are reported.
void ThrownWeapon::StopFlight(bool isArmed)
{
    m_FlyTime = -1;
    m_IsArmed = isArmed;
    m_Rigibody->SetDynamic(false);
    m_Collider->SetEnabled(false); // switched off and on again, to report targets that already touch the bomb
    m_Collider->SetTrigger(true);
    m_Collider->SetEnabled(true);
}

void ThrownWeapon::OnUpdate(float elapsed, float realElapsed)
{
    BulletBase::OnUpdate(elapsed, realElapsed);
    if (IsFlying()) {
        m_FlyTime += elapsed;
        // The time limit also lands a bomb that came to rest on something above the ground.
        if (Object().Position().Y < m_GroundHeight || m_FlyTime > MaxFlightSeconds) OnLanded();
    }
    if (IsOver()) ExplodeOnce(Object().Position());
}

void ThrownWeapon::HitTarget(engine::SceneObject&)
{
    if (m_IsArmed) ExplodeOnce(Object().Position());
}

void ThrownWeapon::ExplodeOnce(Vec3 position)
{
    // The flag is set before Explode runs, so a further contact or the end of the lifetime cannot
    // start a second explosion, even while Bomb::Explode is still waiting.
    if (!std::exchange(m_HasExploded, true)) Explode(position);
}

void ThrownWeapon::Explode(Vec3 position)
{
    TriggerBlast(MakeBlast(position, 6));
    HideSelf();
}

// Functions of Bomb

void Bomb::OnShow(engine::EntityData& data)
{
    ThrownWeapon::OnShow(data);
    // Replaces the default of 0.2 m, so a thrown mine counts as landed only below height 0.
    m_GroundHeight = 0;
    if (Data().Speed > 0)
        Throw(Object().Forward() * (2 * Data().Speed) + engine::Up * 5);
    else
        StopFlight(true);
}

// Removes the bomb from its hero's list by entity id, before the base class hides it. Without a
// hit, or with an attacker that keeps no list, there is nothing to remove.
void Bomb::OnHide(bool isShutdown)
{
    if (auto* owner = Data().Damage ? dynamic_cast<IBombOwner*>(Data().Damage->AttackObject()) : nullptr)
        std::erase_if(owner->Bombs, [this](const BoomInfo& bomb) { return bomb.boomID == Id(); });
    ThrownWeapon::OnHide(isShutdown);
}

// The blast follows 0.3 s after the trigger, at the position passed in. The bomb hides itself
// last, because BombSplitUp still reads its position, rotation and Data().
void Bomb::Explode(Vec3 position)
{
    m_Scope.After(0.3f, [this, position] {
        TriggerBlast(MakeBlast(position, 3.5f));
        BombSplitUp();
        HideSelf();
    });
}

// Replaces the exploded mine by smaller ones if its hero keeps a bomb list, can use the skill and
// the chance succeeds. The pieces are Bombs too, so the same test runs again when they explode.
void Bomb::BombSplitUp()
{
    auto* role = Data().Damage ? dynamic_cast<RoleBase*>(Data().Damage->AttackObject()) : nullptr;
    auto* owner = dynamic_cast<IBombOwner*>(role);
    // If role is null, owner is null as well, so this test also guards the uses of role.
    if (!owner || !role->Skills().HasSkill(SKILL_ID_THREE) || !role->Skills().IsCanUsedSkill(SKILL_ID_THREE)) return;
    const auto numbers = ReadSkill<SomeAssembly>(*role);
    if (!The<engine::Random>().Percent(numbers.Chance.Value)) return;
    const float yaw = engine::EulerAngles(Object().Rotation()).Y;
    for (int i = 0; i < numbers.Pieces; ++i) {
        const Hit hit = MakeHit(role);
        // An attack of 200 and an extra share of 0.5 give 300 damage. Each piece gets its own hit.
        hit->Damage = ShareOf(1 + numbers.ExtraDamage.Share(), role->GetRoleData().Attack());
        hit->AttackPoint = Object().Position();
        hit->DamageType = DamageType::BOOM;
        hit->PenetrateNumber = 1;
        hit->BoomRaduis = numbers.Range;
        auto part = engine::MakePooled<BulletNormalData>(GameEffects::Toy);
        part->Position = Object().Position();
        part->LifeTime = 10;
        part->Speed = 1.5f;
        // The pieces are spread evenly, beginning at the direction of the old mine: four pieces
        // fly at yaw, yaw + 90, yaw + 180 and yaw + 270 degrees.
        part->Angle = yaw + 360.f / float(numbers.Pieces) * float(i);
        part->Damage = hit;
        part->TargetMask = Data().TargetMask;
        part->BombRange = hit->BoomRaduis;
        part->BombEffectId = GameEffects::ToyBlast;
        part->BombSoundId = GameSounds::ToyBlast;
        // The id stored here is the one by which Bomb::OnHide later removes the piece. The stored
        // position is the starting point of its flight.
        owner->Bombs.push_back({part->Id, Object().Position()});
        The<engine::Entities>().Show<Bomb>(part);
    }
}

// Functions of CakeBombThrow and CakeBomb

void CakeBombThrow::OnInit()
{
    ThrownWeapon::OnInit();
    m_ReleaseTran = Object().Find("ReleaseTran");
    // ThrowCakes uses this child without a check, so a template that lacks it is rejected here.
    if (!m_ReleaseTran) engine::Fail("{0} has no child \"ReleaseTran\"", Object().Name());
}

void CakeBombThrow::OnShow(engine::EntityData& data)
{
    ThrownWeapon::OnShow(data);
    // The speed grows with the distance: a target 10 m away gives 7 m/s, so the cake has covered
    // about 5.6 m when it bursts after 0.8 s.
    Throw((Data().TargetPosition - Object().Position()) * 0.7f + engine::Up * 3);
    m_Scope.Run([this]() -> Routine {
        co_await Seconds(0.8f);
        Blast blast = MakeBlast(Object().Position().Horizontal(), 4);
        blast.Hit = nullptr; // the large cake deals no damage, only the small cakes do
        TriggerBlast(blast);
        ThrowCakes(8, 5);
        co_await Seconds(0.2f);
        ThrowCakes(3, 2);
        HideSelf();
    });
}

void CakeBombThrow::ThrowCakes(int count, float distance)
{
    // Eight cakes are 45 degrees apart and three are 120 degrees apart. The first turn of a ring
    // adds half a step, for example 22.5 - 180 = -157.5 degrees.
    const float step = 360.f / float(count);
    // m_ReleaseTran keeps its direction between two calls, so the second ring of cakes begins where the first one
    // ended.
    for (int i = 0; i < count; ++i) {
        m_ReleaseTran->Turn(i == 0 ? step / 2 - 180 : step);
        auto cake = engine::MakePooled<BulletNormalData>(SmallCakeEffect);
        cake->Position = m_ReleaseTran->Position() + engine::Up * 0.5f;
        cake->TargetPosition = m_ReleaseTran->Position() + m_ReleaseTran->Forward() * distance;
        cake->LifeTime = 10;
        cake->Angle = Data().Angle;
        cake->Damage = Data().Damage;
        cake->TargetMask = Data().TargetMask;
        cake->BombRange = Data().Damage ? Data().Damage->BoomRaduis : 0;
        cake->BombEffectId = GameEffects::CakeBlast;
        cake->BombSoundId = GameSounds::CakeBlast;
        The<engine::Entities>().Show<CakeBomb>(cake);
    }
}

// Once landed, the cake is armed by the OnLanded of ThrownWeapon and explodes on contact or when
// its lifetime ends.
void CakeBomb::OnShow(engine::EntityData& data)
{
    ThrownWeapon::OnShow(data);
    Throw((Data().TargetPosition - Object().Position()) * 0.7f + engine::Up * 4);
}

// Functions of WalkingBomb and BallBomb

void WalkingBomb::OnShow(engine::EntityData& data)
{
    ThrownWeapon::OnShow(data);
    m_Target = {};
    m_IsMoving = false;
}

// Ends a flight that is still going on, then looks for the nearest enemy again every 0.3 to 1 s.
// The random pause spreads the searches of several bombs over different frames.
void WalkingBomb::StartSearch()
{
    StopFlight(true);
    m_Scope.Run([this]() -> Routine {
        while (true) {
            FindTarget();
            co_await Seconds(float(The<engine::Random>().Int(3, 10)) / 10);
        }
    });
}

void WalkingBomb::FindTarget()
{
    const Vec3 position = Object().Position();
    m_Target = NearestOf(The<BattleManager>().BattleEnemyManager().GetValidEnemyBySight(position, 10), position);
}

void WalkingBomb::OnUpdate(float elapsed, float realElapsed)
{
    ThrownWeapon::OnUpdate(elapsed, realElapsed);
    // The base class may have exploded and hidden the bomb in this update, so the id is tested
    // after that call and before the target is used.
    if (Id() == 0 || !IsArmed()) return;
    // The target is tested in every update, because it can die or become unhittable between two
    // searches.
    const bool hasTarget = m_Target && m_Target->CanBeHit();
    if (hasTarget != m_IsMoving) SetMoving(m_IsMoving = hasTarget);
    if (!hasTarget) return;
    const Vec3 offset = (m_Target->Object().Position() - Object().Position()).Horizontal();
    // A zero offset has no direction, so a bomb directly at its target keeps its rotation.
    if (offset != Vec3{}) Object().SetRotation(engine::LookRotation(offset));
    Object().SetPosition(Object().Position() + Object().Forward() * Data().Speed);
}

void BallBomb::OnShow(engine::EntityData& data)
{
    WalkingBomb::OnShow(data);
    Throw((Data().TargetPosition - Object().Position()) * 0.7f + engine::Up * 3);
    const auto draw = [this](float dissolved) {
        Object().ForEachInChildren<engine::Trail>(
            [&](engine::Trail& trail) { trail.Override("_DissolveInt", dissolved); });
    };
    draw(1);
    m_Scope.After(0.7f, [this, draw] {
        engine::TweenTo(
            m_Scope, [] { return 1.f; }, draw, 0.2f, 1.4f);
    });
    // The search begins at a fixed time after the throw, not on landing: OnLanded leaves the bomb
    // unarmed, and StartSearch arms it.
    m_Scope.After(1.5f, [this] { StartSearch(); });
}

void BallBomb::SetMoving(bool isMoving)
{
    static const Name isMove{"IsMove"};
    if (auto* animator = Object().FindInChildren<engine::Animator>()) animator->Set(isMove, isMoving);
}

void CakeBombControl::OnParticle(engine::Collider& other)
{
    PlayGameSound(GameSounds::CakeBlast);
    Enemy* enemy = other.Object().Get<Enemy>();
    // Without an Init call there is no hit, and a contact then merely plays the sound.
    if (m_Damage && enemy && enemy->CanBeHit()) enemy->ApplyDamage(m_Damage);
}

// Functions of FlyingAxe

void FlyingAxe::OnInit()
{
    ThrownWeapon::OnInit();
    // Set once in OnInit, since the OnShow of the base class leaves m_GroundHeight unchanged.
    m_GroundHeight = 0.5f;
}

void FlyingAxe::OnShow(engine::EntityData& data)
{
    ThrownWeapon::OnShow(data);
    const Vec3 goal = Data().TargetPosition;
    Object().LookAt(goal);
    // With a speed of 3, the horizontal velocity equals the distance to the goal per second, so
    // the axe gets there in about 1 s if it has not landed before.
    Throw((goal - Object().Position()) * (Data().Speed / 3) + engine::Up * 3, false); // false: flies through cover
    SetOnGround(false);
    m_SoundId = PlayGameSound(GameSounds::SwordWhirls);
}

void FlyingAxe::OnHide(bool isShutdown)
{
    // Needed when the axe is hidden in mid-flight, before OnLanded has stopped the whirling sound.
    StopSound(m_SoundId);
    ThrownWeapon::OnHide(isShutdown);
}

// Replaces the explosion on contact: the axe damages what it touches and flies on. Contacts after
// the landing have no effect.
void FlyingAxe::HitTarget(engine::SceneObject& object)
{
    if (IsFlying()) HitTargetGameObject(object, Data().Damage);
}

void FlyingAxe::OnLanded()
{
    StopFlight(false);
    SetOnGround(true);
    StopSound(std::exchange(m_SoundId, 0));
}

// Turns the spinning of the axe off on the ground; OnShow turns it on again for the next throw.
void FlyingAxe::SetOnGround(bool isOnGround)
{
    if (auto* spin = Object().FindInChildren<EffectRotateTransform>(engine::Inactive::Include))
        spin->SetEnabled(!isOnGround);
}

}
