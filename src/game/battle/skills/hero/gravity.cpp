/*
 * Plays gravity skills as entities that get their hit and settings through their data.
 * AirAtkEntity follows one enemy and hits it with growing damage until IsOver ends it.
 * SuperShockwave and TheWeakLeave take over the cast in OnShow and then run a timed routine.
 * TheWeakLeave also carries its enemies in each update and cleans up in OnHide, so that a flight
 * cut short still releases them and the hero.
 */
#include "game/battle/skills/hero/gravity.h"

#include "engine/base/clock.h"
#include "game/battle/actors/role1005_omega.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/blast.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/searches.h"
#include "game/battle/control/battle_events.h"
#include "game/battle/enemies/enemy.h"
#include "game/core/asset_ids.h"
#include "game/core/exact_share.h"
#include "game/core/sounds.h"
#include "game/data/rows/system.h"
#include "game/data/tables.h"

#include <algorithm>

namespace game {

constexpr GameEffectId HeldInAirEffect = 100502;
constexpr GameEffectId SetDownEffect = 100511;
constexpr GameSoundId LiftSound = 20509;
constexpr GameSoundId SetDownSound = 20510;

// ---- Holding one enemy in the air

void AirAtkEntity::Show(Role1005& role, Enemy& target, const Hit& hit, float interval, float maxExtraDamage)
{
    auto hold = engine::MakePooled<AirAtkData>(HeldInAirEffect);
    hold->AssetName = GetDRGameEffect(HeldInAirEffect).AssetName;
    hold->Position = target.Object().Position();
    hold->Damage = hit;
    hold->DamageInterval = interval;
    hold->MaxExtraDamage = maxExtraDamage;
    hold->Target = &target;
    The<engine::Entities>().Show<AirAtkEntity>(hold);
}

void AirAtkEntity::OnShow(engine::EntityData& data)
{
    SceneEntity::OnShow(data);
    m_AirAtkData = &dynamic_cast<AirAtkData&>(data);
    m_DamageTimer = m_AddAttackTimer = 0;
    Enemy* target = m_AirAtkData->Target.Get();
    // For elites and bosses m_InAir stays empty: they are hit as well, but not lifted.
    if (target && !IsEliteOrBoss(target->GetEnemyData().EnemyType)) m_InAir = target->Hold(StatusEffect::InAir);
}

void AirAtkEntity::OnHide(bool isShutdown)
{
    m_InAir.End();
    if (Role1005* role = Hero()) role->RemoveEnemyFormAttackList(m_AirAtkData->Target.Get());
    SceneEntity::OnHide(isShutdown);
}

Role1005* AirAtkEntity::Hero() const { return dynamic_cast<Role1005*>(m_AirAtkData->Damage->AttackObject()); }

// OnUpdate uses the hero and the target without further checks, so both null tests are needed
// here. The distance counts only for a lifted enemy; an elite on the ground is still hit from more
// than 15 m away.
bool AirAtkEntity::IsOver() const
{
    constexpr float Farthest = 15;
    const Role1005* role = Hero();
    const Enemy* target = m_AirAtkData->Target.Get();
    return !role || role->IsDead() || !target || !target->CanBeHit() || target->IsInvincible() ||
           (m_InAir && Distance(target->Object().Position(), role->Object().Position()) > Farthest);
}

void AirAtkEntity::OnUpdate(float elapsed, float realElapsed)
{
    SceneEntity::OnUpdate(elapsed, realElapsed);
    if (IsOver()) return HideSelf();
    Enemy& target = *m_AirAtkData->Target;
    Object().SetPosition(target.Object().Position());
    DamageInfo& hit = *m_AirAtkData->Damage;
    m_DamageTimer += elapsed;
    if (m_DamageTimer > m_AirAtkData->DamageInterval) {
        m_DamageTimer = 0;
        HitWithRelic(target, m_AirAtkData->Damage);
    }
    // The damage grows by MaxExtraDamage times the attack about every half second, up to the
    // attack plus that share. With attack 100, MaxExtraDamage 0.5 and a first hit of 40, it goes
    // 40, 90, 140 and then 150. The new value is written into the hit itself, so the next hits use
    // it.
    const int attack = Hero()->GetRoleData().Attack(), max = ShareOf(1 + m_AirAtkData->MaxExtraDamage, attack);
    if (hit.Damage == max || hit.IsSecKill) return;
    m_AddAttackTimer += elapsed;
    if (m_AddAttackTimer <= 0.5f) return;
    m_AddAttackTimer = 0;
    hit.Damage = std::min(hit.Damage + ShareOf(m_AirAtkData->MaxExtraDamage, attack), max);
}

GravityData::GravityData(int effectId) : SceneEntityData(effectId)
{
    AssetName = GetDRGameEffect(effectId).AssetName;
}

// ---- Two shockwaves

void SuperShockwave::OnShow(engine::EntityData& data)
{
    SceneEntity::OnShow(data);
    auto& wave = dynamic_cast<GravityData&>(data);
    m_Damage = wave.Damage;
    m_Cast = std::move(wave.OwnedCast);
    m_Scope.Run([this] { return Rings(); });
}

// Seconds from the start: push at 0, damage at 0.22, end of the cast at 0.52, removal at 1.72. The
// hero is free again before the entity disappears.
Routine SuperShockwave::Rings()
{
    PushBack();
    co_await Seconds(0.22f);
    DamageAll();
    co_await Seconds(0.3f);
    m_Cast.End();
    co_await Seconds(1.2f);
    HideSelf();
}

void SuperShockwave::PushBack()
{
    const Vec3 position = Object().Position();
    // A copy, because the changes below must not reach the hit that DamageAll uses later.
    const Hit hit = m_Damage->CopySelf();
    hit->DamageType = DamageType::NORMAL;
    hit->Damage = 1;
    for (Enemy* enemy : SkillUtility::FindEnemyListSortByDistance(position, 6, false, true)) {
        hit->UpDis = 3;
        // Nearer enemies are pushed farther: 6.5 m at the centre, 3.5 m at the edge of 6 m. The
        // latter end up at 9.5 m, still within the Reach of DamageAll.
        hit->BackDis = 6.5f - 0.5f * Distance(enemy->Object().Position(), position);
        enemy->ApplyDamage(hit);
    }
}

void SuperShockwave::DamageAll()
{
    constexpr float Reach = 9.6f; // metres: 9, and a little more for enemies that PushBack has moved away
    for (Enemy* enemy : SkillUtility::FindEnemyListSortByDistance(Object().Position(), Reach, true, true))
        enemy->ApplyDamage(m_Damage);
}

// ---- Lifting and dropping enemies

void TheWeakLeave::OnShow(engine::EntityData& data)
{
    SceneEntity::OnShow(data);
    m_Data = &dynamic_cast<TheWeakLeaveData&>(data);
    m_Cast = std::move(m_Data->OwnedCast);
    for (const Ref<Enemy>& enemy : m_Data->DragedEnemyList) {
        for (const StatusEffect effect :
             {StatusEffect::Invincible, StatusEffect::MovementStopped, StatusEffect::NoAgent, StatusEffect::InAir}) {
            if (enemy) m_Holds.push_back(enemy->Hold(effect));
        }
    }
    PlayGameSound(LiftSound);
    m_Scope.On<ClearBattleEvent>([this] { HideSelf(); });
    m_Scope.Run([this] { return Fly(); });
}

void TheWeakLeave::OnHide(bool isShutdown)
{
    Drop();
    m_Cast.End();
    SceneEntity::OnHide(isShutdown);
}

void TheWeakLeave::OnUpdate(float elapsed, float realElapsed)
{
    SceneEntity::OnUpdate(elapsed, realElapsed);
    // m_Holds also tells whether the enemies are being carried: once Drop has emptied it, they
    // stay where they were put.
    if (!m_Holds.empty()) Carry();
}

void TheWeakLeave::Carry() // moves the lifted enemies, which hang side by side in a circle
{
    const auto& carried = m_Data->DragedEnemyList;
    // A removed enemy leaves a gap, as the list keeps its length. Four enemies hang at 0, 90, 180
    // and 270 degrees.
    for (size_t i = 0; i < carried.size(); ++i) {
        const engine::Quat rotation = engine::Euler(0, 360.f / float(carried.size()) * float(i), 0);
        if (carried[i]) carried[i]->Object().SetPosition(Object().Position() + rotation * Vec3{0, 0, 0.45f});
    }
}

// Runs on impact and again in OnHide, which covers a flight cut short by ClearBattleEvent. After
// an impact m_Holds is empty, so the second call moves nobody.
void TheWeakLeave::Drop()
{
    if (m_Holds.empty()) return;
    for (const Ref<Enemy>& enemy : m_Data->DragedEnemyList) {
        if (enemy) enemy->Object().SetPosition(enemy->Object().Position().Horizontal());
    }
    m_Holds.clear();
}

Routine TheWeakLeave::Fly()
{
    // Metres that the enemies are lifted; maximum seconds of their fall, which may end on top of a car.
    constexpr float High = 5.5f, Longest = 3;
    // At 2 m per second, the rise from the ground takes about 2.75 s.
    while (Object().Position().Y <= High) {
        Object().SetPosition(Object().Position() + engine::Up * (2 * The<engine::Clock>().Elapsed()));
        co_await NextStep{};
    }
    co_await Seconds(0.2f);
    // The landing place is chosen after the rise, from where the enemies are by then. It fixes the
    // direction of the whole fall, which covers 1 m per step.
    Object().LookAt(FindLandPosition());
    const double until = The<engine::Clock>().GameTime() + Longest;
    while (Object().Position().Y > 0.2f && The<engine::Clock>().GameTime() < until) {
        Object().SetPosition(Object().Position() + Object().Forward());
        co_await NextStep{};
    }
    Impact();
    co_await Seconds(0.3f);
    HideSelf();
}

// If the hero is gone, the search starts from the ground below the entity. Without a suitable
// enemy within 10 m, a random point near the start serves as the landing place.
Vec3 TheWeakLeave::FindLandPosition() const
{
    const TargetableObject* hero = m_Data->Damage->AttackObject();
    const Vec3 from = hero ? hero->Object().Position() : Object().Position().Horizontal();
    const Enemies near = SkillUtility::FindEnemyListSortByDistance(from, 10, true, true);
    if (const Enemy* target = SkillUtility::FindMaxHitEnemy(near, 6)) return target->Object().Position();
    return from + SkillUtility::FindRadomPositonInSphere(3, 2, 0);
}

void TheWeakLeave::Impact()
{
    const Vec3 position = Object().Position();
    The<EffectManager>().AddGameEffect(SetDownEffect, 2, position.Horizontal());
    PlayGameSound(SetDownSound);
    m_Data->Damage->AttackPoint = position;
    // The order matters: the area hit runs while the carried enemies are still held Invincible,
    // and Drop ends that state before they are killed below.
    for (Enemy* enemy : SkillUtility::FindEnemyListSortByDistance(position, m_Data->SkillDamageRange, true, true))
        enemy->ApplyDamage(m_Data->Damage);
    Drop();
    for (const Ref<Enemy>& enemy : m_Data->DragedEnemyList) {
        if (!enemy || enemy->IsDead()) continue;
        enemy->EnemyDie(); // kills directly, because armour and shields would reduce a hit
        enemy->Kill(m_Data->Damage);
    }
}

}
