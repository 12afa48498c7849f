/*
 * Adapts the crowd enemy for zombies with special abilities. It switches on navigation and the
 * behaviour tree at birth, supplies clip names and a default blend time for skills, and reports
 * healing to the HP bar. On death, the kind of damage and the distance decide between a push back,
 * a body thrown by the blast, and a plain death with blood.
 */
#include "game/battle/enemies/special_enemy.h"

#include "engine/base/random.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/hud_events.h"
#include "game/core/enums/buffs.h"

namespace game {

void SpecialEnemy::OnShow(engine::EntityData& data)
{
    CrowdEnemy::OnShow(data);
    Agent().SetPriority(40);
}

void SpecialEnemy::EnemyToBeBorn()
{
    EnableAgent(true);
    EnableBTree(true);
    CrowdEnemy::EnemyToBeBorn();
}

void SpecialEnemy::ShowRenderer(bool isActive)
{
    CrowdEnemy::ShowRenderer(isActive);
    GetEnemyData().IsActive = isActive;
}

float SpecialEnemy::UseSkill(int skillId, const std::string& actionName, float crossFadeTime)
{
    // The default of 0, like a negative time, means a blend of 0.1 seconds.
    return CrowdEnemy::UseSkill(skillId, actionName, crossFadeTime > 0 ? crossFadeTime : 0.1f);
}

std::string SpecialEnemy::GetAnimationName(AnimName family)
{
    switch (family) {
    case AnimName::Show:
    case AnimName::Idle:
    case AnimName::Walk:
    case AnimName::Run:
    case AnimName::Die: return std::string(engine::NameOf(family));
    // Attacks and skills share one clip, which depends on the kind of enemy; the names above are
    // those of the enum values. Families not listed give an empty name.
    case AnimName::Atk:
    case AnimName::Skill: return Traits().AttackClip;
    default: return {};
    }
}

void SpecialEnemy::AddHP(int hp)
{
    if (IsHaveBuff(BuffType::NO_HEAL) || IsHaveBuff(BuffType::STASIS)) return;
    CrowdEnemy::AddHP(hp);
    Fire(BattleBossHpUptadeEventArgs{GetEnemyData().TypeId, CurHp(), MaxHp(), false});
}

void SpecialEnemy::OnHit(const Hit& hit)
{
    // Points from the attacker to the enemy, without height, and is up to date before the base
    // class handles the hit.
    m_BackDisVec = Normalize((Object().Position() - hit->AttackObjectPos()).Horizontal());
    CrowdEnemy::OnHit(hit);
}

void SpecialEnemy::PlayHitSound(const DamageInfo&) { Enemy::PlayHitSound(); }

void SpecialEnemy::AfterDead(const Hit& hit)
{
    // A death can come without a hit. It then counts as NONE, which also keeps the code below from
    // reading the null hit.
    const DamageType type = hit ? hit->DamageType : DamageType::NONE;
    // With a radius of 4 and a ratio of 0.5, bodies more than 2 away have a 50 % chance of just
    // being pushed. The rest fall through to BoomDead.
    if (type == DamageType::BOOM && !DiedInAir && The<engine::Random>().Percent(50) &&
        Distance(Object().Position(), hit->AttackPoint) > hit->BoomRaduis * hit->BoomNearFarRatio)
        return BackToAttack(hit->BackDis); // far from the explosion, the body is only pushed back
    if (type == DamageType::BOOM || type == DamageType::PUSH || DiedInAir) return BoomDead();
    Effect_DeathBlood();
    // This roll is for sound alone and uses the visual generator, so it does not shift the
    // sequence of the gameplay generator used above.
    if (The<engine::VisualRandom>().Percent(40)) PlayDeathSound();
}

}
