/*
 * Implements the fighting life of enemies with skeletal animation, and the extra display of
 * elites. An enemy is shown inactive and without a collider; ShowRenderer(true) later lets it take
 * part. Hits pass through ApplyDamage, which lowers HP, starts a white flash that OnUpdate fades,
 * and ends in Kill once the HP is gone. Changes of HP are also sent out as events for flying
 * numbers and HP bars.
 */
#include "game/battle/enemies/skill_enemy.h"

#include "engine/draw/renderer.h"
#include "engine/motion/animator.h"
#include "game/battle/combat/effects.h"
#include "game/battle/hud_events.h"
#include "game/core/asset_ids.h"
#include "game/data/rows/fighters.h"

namespace game {

constexpr GameEffectId EliteRingEffect = 30004;

void SkillEnemy::OnInit()
{
    Enemy::OnInit();
    m_Animator = Object().FindInChildren<engine::Animator>(engine::Inactive::Include);
    // The pointers are collected once and reused each time the enemy is shown; inactive children
    // are included so that parts hidden at this moment are found too.
    m_SkinnedMeshRenderers = Object().FindAllInChildren<engine::SkinnedRenderer>(engine::Inactive::Include);
}

void SkillEnemy::OnShow(engine::EntityData& data)
{
    Enemy::OnShow(data);
    IsShow = false;
    m_Flash = 0;
    if (m_Animator) m_Body.Bind(*m_Animator); // bind again: hiding the enemy has cleared this reference
    ShowRenderer(false);
}

void SkillEnemy::EnemyToBeBorn()
{
    EnableAgent(true);
    EnableBTree(true);
    Enemy::EnemyToBeBorn();
}

void SkillEnemy::ShowRenderer(bool isActive)
{
    GetEnemyData().IsActive = isActive;
    EnableCollider(isActive);
}

void SkillEnemy::ShowBody(bool isShown)
{
    for (auto* renderer : m_SkinnedMeshRenderers) renderer->SetEnabled(isShown);
}

void SkillEnemy::OnUpdate(float elapsed, float realElapsed)
{
    Enemy::OnUpdate(elapsed, realElapsed);
    if (m_Flash <= 0) return;
    // A flash lasts 0.1 seconds: with steps of 0.02 it loses 0.2 per update. The step that reaches
    // 0 still writes the colour, which leaves the overlay fully transparent.
    m_Flash = std::max(m_Flash - elapsed * 10, 0.f);
    for (auto* renderer : m_SkinnedMeshRenderers)
        renderer->Override("_ShineCol", engine::Color{1, 1, 1, 0.4f * m_Flash});
}

void SkillEnemy::OnDead()
{
    Enemy::OnDead();
    for (auto* renderer : m_SkinnedMeshRenderers) renderer->Override("_Glow", 0.f); // switch off eyes and lamps
}

// ---- Hits

void SkillEnemy::ApplyDamage(const Hit& hit)
{
    if (!CanBeHit() || IsInvincible()) return;
    // ReduceDamage and the later steps work on a copy, so the damage in the caller's hit stays as
    // it was.
    const Hit hitCopy = hit->CopySelf();
    if (hitCopy->Damage > 0) {
        const bool isCrit = ReduceDamage(*hitCopy);
        // While a change of state is possible, a hit that would leave less than 1 HP is dropped
        // whole: with 50 HP, 50 damage causes no loss, number or death.
        if (CurHp() - hitCopy->Damage < 1 && IsCanChangeState()) return;
        ReportDamage(*hitCopy);
        ConsumeHP(hitCopy->Damage);
        AddHPFlyText(-hitCopy->Damage, isCrit);
        m_Flash = 1;
        OnHit(hitCopy);
        AddBuffList(hitCopy->BuffList);
    }
    // This stands outside the damage block, so a hit without damage also gets here.
    if (IsDead()) Kill(hitCopy);
}

void SkillEnemy::AddHP(int hp)
{
    if (IsHaveBuff(BuffType::NO_HEAL) || IsHaveBuff(BuffType::STASIS)) return;
    Enemy::AddHP(hp);
    Fire(BattleBossHpUptadeEventArgs{GetEnemyData().TypeId, CurHp(), MaxHp(), hp > 0});
}

void SkillEnemy::OnBuffAttrChange(AttributeTypeEnum type, float value)
{
    Enemy::OnBuffAttrChange(type, value);
    if (type != AttributeTypeEnum::HP) return;
    // The cast cuts off fractions: a change of -0.5 becomes 0, and AddHPFlyText shows nothing for
    // 0.
    AddHPFlyText(int(value), false);
    Fire(BattleBossHpUptadeEventArgs{GetEnemyData().TypeId, CurHp(), MaxHp(), value > 0});
}

void SkillEnemy::AddHPFlyText(int offsetHp, bool isCrit)
{
    if (offsetHp != 0 && CurrentBattleMode() != BattleModeEnum::MINIGUN)
        Fire(FlyTextEventArgs{this, offsetHp, isCrit});
}

// ---- Elites

void EliteEnemy::OnShow(engine::EntityData& data)
{
    SkillEnemy::OnShow(data);
    Agent().SetPriority(30);
    Fire(HeadBarRequestEventArgs{this, 3});
}

void EliteEnemy::ShowRenderer(bool isActive)
{
    SkillEnemy::ShowRenderer(isActive);
    ShowBody(isActive);
    if (!isActive) return;
    // Elites that come from a split appear without the banner.
    if (GetEnemyData().BronType != EnemyBronType::SPLITOUT)
        OpenBossWarningForm(BossWarning::Elite, GetEnemyData().TypeId);
    const int ring = The<EffectManager>().AddGameEffect(EliteRingEffect, 999, *this);
    // The ring is a separate entity and has to be hidden on its own. The lambda keeps just its id,
    // not a pointer to the enemy.
    UntilDeath().AtEnd([ring] { The<engine::Entities>().Hide(ring); });
}

}
