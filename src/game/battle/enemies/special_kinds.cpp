/*
 * Implements special enemies with their own answer to hits or their own way of moving. The
 * armoured kinds set InjuryFreeRate, the share of damage they are spared, before they pass a hit
 * to the base class. The shield bearer also wears down a separate shield value and switches the
 * shield's collider with its animation, while a component on the shield shows where bullets
 * strike. The others drop money when hit, or travel underground and come up near a hero.
 */
#include "game/battle/enemies/special_kinds.h"

#include "engine/base/random.h"
#include "engine/world/physics.h"
#include "game/battle/combat/bombs.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/missile.h"
#include "game/battle/combat/searches.h"
#include "game/battle/hud_events.h"
#include "game/battle/population/battle_reward_entity.h"
#include "game/battle/queries.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"
#include "game/core/enums/items.h"
#include "game/core/exact_share.h"
#include "game/core/sounds.h"

namespace game {

constexpr GameEffectId ShieldHitEffect = 20014;
constexpr GameSoundId ShieldHitSound = 30101;

using engine::Random;
using engine::VisualRandom;

void Special_Juggernaut::ApplyDamage(const Hit& hit)
{
    // The rate is set anew for each hit, before the base class uses it: 100 explosion damage at
    // 0.9 leaves 10, and at the default 0.4 leaves 60.
    switch (hit->DamageType) {
    case DamageType::REAL:
    case DamageType::PENETRATE:
    case DamageType::FLOATING: InjuryFreeRate = 0; break;
    case DamageType::BOOM: InjuryFreeRate = 0.9f; break;
    default: InjuryFreeRate = 0.4f;
    }
    SpecialEnemy::ApplyDamage(hit);
}

// ---- Special_Shields

void Special_Shields::OnInit()
{
    SpecialEnemy::OnInit();
    const engine::SceneObject* shield = Object().Find("ShieldCollider");
    m_ShieldCollider = shield ? shield->Get<engine::Collider>() : nullptr;
    if (!m_ShieldCollider) engine::Fail("{0} has no child object ShieldCollider with a collider", Object().Name());
}

void Special_Shields::OnShow(engine::EntityData& data)
{
    SpecialEnemy::OnShow(data);
    // Restores the shield value alone. A collider switched off by an earlier break comes back with
    // the next request for a walk or run clip in GetAnimationName.
    m_ShieldHp = 2 * MaxHp();
}

void Special_Shields::OnUpdate(float elapsed, float realElapsed)
{
    SpecialEnemy::OnUpdate(elapsed, realElapsed);
    MinimumBeHitSoundTime -= realElapsed;
}

void Special_Shields::ApplyDamage(const Hit& hit)
{
    // The flag tells ConsumeHP, during the base call, that this loss comes from a blocked hit. It
    // is cleared afterwards so that other losses, such as those from buffs, do not wear the
    // shield.
    m_IsBlocking = hit->DamageType == DamageType::NORMAL || hit->DamageType == DamageType::BLUNT;
    if (m_IsBlocking && m_ShieldHp > 0) InjuryFreeRate = 0.95f; // applies to all hits until the shield breaks
    SpecialEnemy::ApplyDamage(hit);
    m_IsBlocking = false;
}

void Special_Shields::ConsumeHP(int hp)
{
    SpecialEnemy::ConsumeHP(hp);
    if (!m_IsBlocking || m_ShieldHp < 1) return;
    // With 100 maximum HP the shield starts at 200. A call with hp = 200 takes 190 at a rate of
    // 0.95 and leaves 10; a second one breaks it.
    m_ShieldHp -= ShareOf(InjuryFreeRate, hp);
    if (m_ShieldHp >= 1) return;
    // Without this reset, the enemy would keep its protection after the shield is gone. The test
    // for m_ShieldHp < 1 above makes the break happen once.
    InjuryFreeRate = 0;
    m_ShieldCollider->SetEnabled(false);
}

void Special_Shields::OnHit(const Hit& hit)
{
    const Hit hitCopy = hit->CopySelf();
    if (MinimumBeHitSoundTime < 0)
        MinimumBeHitSoundTime = The<VisualRandom>().Float(1, 3);
    else
        hitCopy->HitEffectId = 0;
    SpecialEnemy::OnHit(hitCopy);
}

std::string Special_Shields::GetAnimationName(AnimName family)
{
    const bool isWalking = family == AnimName::Walk || family == AnimName::Run, isBroken = m_ShieldHp < 1;
    const bool isLowered = family == AnimName::Atk || family == AnimName::Skill || family == AnimName::Die;
    // Asking for a name also moves the shield: walking and running raise it unless it is broken,
    // attacking and dying lower it, and other families leave it as it is.
    if (isWalking || isLowered) m_ShieldCollider->SetEnabled(isWalking && !isBroken);
    const std::string name = SpecialEnemy::GetAnimationName(family);
    // A broken shield has its own clips for moving and dying, for example "Walk_1"; attacks keep
    // their usual clip.
    return isBroken && (isWalking || family == AnimName::Die) ? name + "_1" : name;
}

void EnemyShields::OnEnter(engine::Collider& other)
{
    const engine::SceneObject& object = other.Object();
    // Thrown weapons and bombs are excluded by their components, as the layer and BulletBase alone
    // would let them through.
    if (!Constant::Layer::IsInLayerMask(object.Layer(), Constant::Layer::BulletLayerMask) ||
        !object.Get<BulletBase>() || object.Get<ThrownWeapon>() || object.Get<BulletBomb>())
        return;
    // Sound and sparks have separate waiting times, counted down in OnStep, so rapid fire does not
    // start one of each per bullet.
    if (OnHitMinTime < 0) {
        PlayGameSound(ShieldHitSound);
        OnHitMinTime = The<VisualRandom>().Float(0.5f, 1);
    }
    if (OnHitEffectMinTime < 0) {
        The<EffectManager>().AddGameEffect(ShieldHitEffect, 0.3f, Object().Position() + offsetPos);
        OnHitEffectMinTime = The<VisualRandom>().Float(0.3f, 0.7f);
    }
}

// ---- Special_Boss

void Special_Boss::ApplyDamage(const Hit& hit)
{
    SpecialEnemy::ApplyDamage(hit);
    DropMoney(); // drops money even if the hit did no damage
}

void Special_Boss::DropMoney() const
{
    const Reward bill{ItemReward, int(ItemIdEnum::Bill), 1};
    CreateRewardEntity({&bill, 1}, Object().Position());
}

// ---- Special_Flower

std::string Special_Flower::GetAnimationName(AnimName family)
{
    // The base class has no clip for Down and would return an empty name.
    return family == AnimName::Down ? "Down" : SpecialEnemy::GetAnimationName(family);
}

void Special_Flower::SetMovingUnderGround(bool isMoving)
{
    // Assigning an empty hold releases the earlier one, so coming up makes the flower selectable
    // and vulnerable again. The HP bar is hidden for the same period.
    m_CannotBeSelected = isMoving ? Hold(StatusEffect::CannotBeSelected) : StatusHold();
    m_CannotBeHurt = isMoving ? Hold(StatusEffect::CannotBeHurt) : StatusHold();
    Fire(HeadBarRequestEventArgs{this, Traits().BarHeight, !isMoving});
}

engine::SceneObject* Special_Flower::GetNearlyTarget(float minDistance) const
{
    const engine::Vec3 position = Object().Position();
    const TargetableObject* hero = NearestOf(AllAliveRoles(), position);
    // Gives null both when no hero is alive and when the nearest one is at minDistance or farther.
    return hero && Distance(hero->Object().Position(), position) < minDistance ? &hero->Object() : nullptr;
}

void Special_Flower::UpToGroundNearByTarget()
{
    // A hero once chosen is kept for later dives until the reference becomes null, even if another
    // is nearer by then. The limit of 9999 is meant to accept any distance on the map.
    if (!m_Target) m_Target = GetNearlyTarget(9999);
    if (!m_Target) return;
    auto& random = The<Random>();
    // Each axis varies by up to 4, so the flower can come up about 5.7 away on the diagonal.
    Agent().Warp(m_Target->Position() + engine::Vec3{random.Float(-4, 4), 0, random.Float(-4, 4)});
}

}
