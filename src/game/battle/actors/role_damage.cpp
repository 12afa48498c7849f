/*
 * Takes a hit on a hero through defence, shields and scaling, then lets team mates share or bear
 * it, and finally removes HP in DoHit. It also handles healing, poison, the passive skill for low
 * HP, and death. m_State ties these together: DoHit and OnBuffAttrChange add up the HP lost in
 * danger areas, which OnDead reports, and Init50PerSkill fills the numbers that Update50PerSkill
 * later turns into a bonus.
 */
#include "engine/base/clock.h"
#include "engine/draw/renderer.h"
#include "engine/world/navigation.h"
#include "engine/world/physics.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/fade_outs.h"
#include "game/battle/combat/shields.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/battle/hud_events.h"
#include "game/battle/population/battle_role_group.h"
#include "game/battle/population/role_events.h"
#include "game/battle/skills/hero/common_skills.h"
#include "game/core/asset_ids.h"
#include "game/core/enums/buffs.h"
#include "game/core/exact_share.h"
#include "game/core/test_component.h"
#include "game/data/rows/heroes.h"

#include <cmath>

// Methods of RoleBase for damage, healing and death.
namespace game {

constexpr GameEffectId LowHealthEffect = 10028;

void RoleBase::ApplyDamage(const Hit& hit)
{
    if (The<Test::TestComponent>().IsRoleInvincible || IsDead() || hit->Damage < 1) return;
    // The steps below change the damage, and the caller's hit must stay as it was.
    const Hit hitCopy = hit->CopySelf();
    if (IsCanHurt() && !IsInvincible()) { // else the hit misses, and costs neither shields nor other heroes anything
        if (hitCopy->DamageType != DamageType::REAL) {
            ApplyDefense(*hitCopy);
            // The shield must not be given a negative number. Scaling comes last, so it applies
            // only to what ConsumeShield returns.
            hitCopy->Damage = ConsumeShield(std::max(hitCopy->Damage, 0));
            ScaleDamage(*hitCopy);
        }
        GetOhterRoleApportionDamage(hitCopy);
        // Another hero has taken the whole hit, so this one gets neither its damage nor its buffs.
        if (GetOhterRoleBearDamage(hitCopy)) return void(AddGameEffect(GameEffects::CarlProtects, 3));
    }
    DoHit(hitCopy);
    AddBuffList(hitCopy->BuffList);
}

namespace {
// Calls `action` for each living hero until it returns true. Reads the list again each time, because `action` can
// kill heroes.
template <class F>
bool AnyOfTeam(F action)
{
    const IBattleRoleGroup& team = The<BattleManager>().BattleRoleGroup();
    for (size_t i = 0; i < team.GetAllAliveRoles().size(); ++i) {
        if (action(*team.GetAllAliveRoles()[i])) return true;
    }
    return false;
}
}

void RoleBase::GetOhterRoleApportionDamage(const Hit& hit)
{
    if (The<BattleManager>().BattleRoleGroup().GetAllAliveRoles().size() < 2) return;
    AnyOfTeam([](RoleBase& hero) {
        hero.AddHitTriggerCount();
        return false;
    });
    // A part that is already shared still counts as a trigger above, but must not be split again.
    if (hit->IsShared) return;
    AnyOfTeam([&](RoleBase& other) {
        if (other.ProtectionKind() != Protection::Share) return false;
        const Hit sharedHit = hit->CopySelf();
        sharedHit->IsShared = true;
        // At 30 percent, a hit of 200 gives 60 to the other hero and leaves 140. Only the first
        // hero who accepts takes a share.
        sharedHit->Damage = ShareOf(std::min(other.BearDamagePercent(), 100.f) * 0.01, hit->Damage);
        if (!other.BearDamage(*this, sharedHit)) return false;
        hit->Damage -= sharedHit->Damage;
        return true;
    });
}

bool RoleBase::GetOhterRoleBearDamage(const Hit& hit)
{
    return !hit->IsParried && AnyOfTeam([&](RoleBase& other) {
        const Hit parriedHit = hit->CopySelf();
        // Keeps two heroes who both protect the team from passing one hit back and forth without
        // end.
        parriedHit->IsParried = true;
        return other.ProtectionKind() == Protection::All && other.BearDamage(*this, parriedHit);
    });
}

void RoleBase::DoHit(const Hit& hit)
{
    if (!IsCanHurt()) return;
    if (IsInvincible()) return engine::Fire(FlyTextEventArgs{.Owner = this, .IsInvincible = true});
    if (!Object().IsActive()) return;
    // A hit that defence or shields have reduced to 0 still costs 1 HP.
    const int damage = std::max(hit->Damage, 1);
    ConsumeHP(damage);
    const auto* attacker = hit->AttackObject();
    // Hits by ordinary zombies are not counted as damage by danger areas.
    const bool isByZombie = attacker && attacker->IsOrdinaryZombie();
    if (!isByZombie && The<engine::Clock>().GameTime() < m_State.InDangerUntil) m_State.LostInDanger += damage;
    // Two flashes at once would overwrite each other's shine.
    if (m_State.Flash) m_State.Flash->Stop();
    m_State.Flash = m_Scope.Run([this] { return HitFlash(); });
    ShowDamageNumber(*hit, damage);
}

void RoleBase::MarkInDangerArea()
{
    constexpr float delay = 0.5f; // seconds between the end of a warning and its hit
    // After a mark at second 10, hits count as danger damage until 10.5; a new mark moves the end.
    m_State.InDangerUntil = The<engine::Clock>().GameTime() + delay;
}

Routine RoleBase::HitFlash()
{
    // Four steps of 0.61, 0.44, 0.27 and 0.1 take 0.4 seconds in all.
    for (float alpha = 0.61f; alpha > 0; alpha -= 0.17f) {
        SetShine(alpha);
        co_await Seconds(0.1f);
    }
    SetShine(0);
}

void RoleBase::SetShine(float alpha)
{
    if (m_MeshRenderer) m_MeshRenderer->Override("_ShineCol", engine::Color{1, 1, 1, alpha});
}

void RoleBase::SymbolTarget(bool isSymbol)
{
    if (m_MeshRenderer) m_MeshRenderer->Override("_Debuff", isSymbol ? 1.f : 0.f);
}

void RoleBase::AddHP(int hp)
{
    if (!IsDeaded() && hp != 0) engine::Fire(FlyTextEventArgs{this, hp});
    TargetableObject::AddHP(hp);
}

void RoleBase::RecoverRememberHp(int curHp, int maxHp)
{
    // Restores the number of missing HP, not of remaining ones: remembered as 300 of 1000, a hero
    // who now has 1200 loses 700 and keeps 500.
    ConsumeHP(std::min(maxHp - curHp, CurHp() - 1)); // leaves at least 1 HP, even if the maximum HP have changed
}

void RoleBase::AddHPPercent(float addHpPercent) { RoleBase::AddHP(ShareOf(addHpPercent, MaxHp())); }

void RoleBase::AddShield(const ShieldData& shield)
{
    ShieldData scaledShield = shield;
    if (scaledShield.type == ShieldTypeEnum::FROST)
        scaledShield.number = ShareOf(scaledShield.number * 0.01, MaxHp());
    // Unlike frost, decay reads its percentage from numberMax and starts full: 20 with 1500
    // maximum HP sets both numbers to 300.
    if (scaledShield.type == ShieldTypeEnum::DECAY)
        scaledShield.numberMax = scaledShield.number = ShareOf(scaledShield.numberMax * 0.01, MaxHp());
    TargetableObject::AddShield(scaledShield);
}

void RoleBase::OnAddBuff(BuffType type, BuffEffectEnum effect)
{
    TargetableObject::OnAddBuff(type, effect);
    if (type == BuffType::POISON) ChangePoison(1);
}

void RoleBase::OnRemoveBuff(BuffType type, BuffEffectEnum effect)
{
    TargetableObject::OnRemoveBuff(type, effect);
    if (type == BuffType::POISON && m_State.Poisons > 0) ChangePoison(-1);
}

void RoleBase::ChangePoison(int number)
{
    if (number == 0) return;
    m_State.Poisons += number;
    // The event carries the change, 1 or -1, not the new count.
    engine::Fire(BattleUIRolePoisoningUpdateRequestEventArgs{number});
}

void RoleBase::OnBuffAttrChange(AttributeTypeEnum type, float value)
{
    TargetableObject::OnBuffAttrChange(type, value);
    if (type != AttributeTypeEnum::HP || int(value) == 0) return;
    constexpr float longest = 4; // maximum seconds that poison and burns last after the hero has left a harmful area
    const bool isInDanger = The<engine::Clock>().GameTime() < m_State.InDangerUntil + longest;
    // The value is negative, so this adds to the loss. After a mark at second 10, such losses
    // count until 14.5.
    if (value < 0 && isInDanger) m_State.LostInDanger -= int(value);
    engine::Fire(FlyTextEventArgs{this, int(value)});
}

void RoleBase::Init50PerSkill(const DRNewRoleSkill& skillInfo, AttributeTypeEnum attrType, float addTriggerHpRatio)
{
    auto& passive = m_State.Passive;
    passive.SkillId = skillInfo.SkillGroup;
    passive.Attribute = attrType;
    LowHealth numbers;
    HeroSkillReader row(*this, skillInfo);
    numbers.Read(row);
    passive.ActiveHPPercent = addTriggerHpRatio + numbers.HpLimit.Share();
    passive.BaseEffect = numbers.More.Share();
    passive.IntervalGap = numbers.Step.Share();
    passive.IntervalEffect = numbers.Each.Share();
    passive.IntervalEffectMax = numbers.Most.Share();
}

float RoleBase::Get50PerSkillEffect() const
{
    const auto& passive = m_State.Passive;
    const float missingHp = passive.ActiveHPPercent - HpRatio();
    if (missingHp <= 0) return 0;
    float value = passive.BaseEffect + GetAddChipAttr(passive.Attribute, passive.SkillId);
    // With a limit of 0.5, HP at 0.3, a step of 0.1 and 0.05 for each, two steps add 0.1. The 1e-4
    // keeps a quotient such as 1.9999999 from losing a step. The maximum caps the steps alone, not
    // the base effect.
    if (passive.IntervalGap > 0)
        value += std::min(std::floor(missingHp / passive.IntervalGap + 1e-4f) * passive.IntervalEffect,
                          passive.IntervalEffectMax);
    return passive.Attribute == AttributeTypeEnum::ADD_DAMAGE_MULTIPLE ? -value : value;
}

// Updates the passive skill that works at low HP. When the HP rise again, its visible effect ends but its last bonus
// remains.
void RoleBase::Update50PerSkill()
{
    auto& passive = m_State.Passive;
    const bool isOn = HpRatio() <= passive.ActiveHPPercent;
    // Acts only when the state changes; an EffectId of 0 means that no effect is shown.
    if (isOn != (passive.EffectId != 0)) {
        The<EffectManager>().RemoveGameEffect(passive.EffectId);
        passive.EffectId = isOn ? AddGameEffect(LowHealthEffect, GameEffectData::Endless) : 0;
    }
    if (!isOn || int(passive.Attribute) == 0) return;
    const float value = Get50PerSkillEffect();
    // Stores the new value and stops if it equals the old one, so the attribute is touched only
    // when the bonus changes.
    if (value == std::exchange(passive.LastValue, value)) return;
    passive.Gain = AttributeChange(GetAttributes(), &Attributes::BuffAttr, {{passive.Attribute, value}});
}

void RoleBase::OnDead()
{
    game::RoleData& data = GetRoleData();
    data.IsActive = false;
    MarkDead();
    m_Collider->SetEnabled(false);
    // A hero whose animations ran faster or slower still falls at normal speed.
    m_AnimController.SetPlaySpeed(1);
    m_AnimController.PlayDie();
    m_Scope.Run([this]() -> Routine {
        constexpr float LyingSeconds = 4, FadeSeconds = 1;
        // The battle can end during this wait, so its state is read only afterwards.
        co_await RealSeconds{LyingSeconds};
        const auto& battle = The<BattleManager>();
        const bool hasWinners = battle.Battle().IsWon() && battle.GetRoleNumber() > 0;
        if (battle.IsBattleFinish() && !hasWinners) co_return; // the dead stay in the last picture
        Object().GetOrAdd<EffectFadeOutEntity1>().FadeOut(FadeSeconds);
        co_await RealSeconds{FadeSeconds};
        HideSelf();
    });
    // Sent at once, before the body fades. Doubling avoids rounding by a division: with 1001
    // maximum HP, 500 lost in danger is too little and 501 is enough.
    engine::Fire(BattleRoleDeadResponseEventArgs{data.TypeId, data.Id, data.ComposeLevel,
                                                 2 * m_State.LostInDanger >= MaxHp()});
}

}
