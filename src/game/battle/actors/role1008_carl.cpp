/*
 * Runs a hero who shields others, shouts to draw enemies and grows for a time. Fire counts shots
 * and starts TauntEnemies when enough were fired. OnUpdate stores parries, ProtectionKind reports
 * whether one is ready, and BearDamage spends it to take a heavy hit meant for another hero. Grow
 * starts StayGrown, which holds the large state and undoes it through the cast's end callback.
 * m_CarlState is reset at each showing, while m_SkipShift carries growth over a merge: ComposeShow
 * sets it, and OnShow and StayGrown act on it.
 */
#include "game/battle/actors/role1008_carl.h"

#include "engine/base/random.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/taunt.h"
#include "game/battle/combat/weapon.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/population/battle_enemy_manager.h"
#include "game/battle/skills/hero/hero_skill.h"
#include "game/battle/skills/hero/skills_1008_carl.h"
#include "game/core/asset_ids.h"
#include "game/core/enums/buffs.h"
#include "game/core/sounds.h"
#include "game/data/rows/heroes.h"

#include <algorithm>
#include <cmath>

namespace game {

constexpr GameEffectId ShoutEffect = 100804;
constexpr GameEffectId GrowsEffect = 100806;
constexpr GameSoundId ShoutSound = 20802;
constexpr GameSoundId ProtectsSound = 20806;
constexpr GameSoundId GrowsSound = 20808;

namespace {
constexpr float LargeScale = 1.2f; // Carl's scale while his ultimate skill makes him large
constexpr float GrowSeconds = 1.3f, ShrinkSeconds = 0.5f;
}

// The quoted names are the keys under which the archive finds the settings, so renaming one breaks
// the match with stored data.
void Parry::Fields(engine::Archive& a)
{
    a("MaxCount", MaxCount)("AddInterval", AddInterval)("TriggerHp", TriggerHp)("Immune", Immune);
}

enum Role1008::SkillId : int { SKILL_ID_FOUR = 10084 };

void Role1008::OnInit()
{
    RoleBase::OnInit();
    // GetOrAdd leaves a valid component here even if the object had none. OnUpdate and BearDamage
    // rely on that and use the pointer without a test.
    m_Parry = &Object().GetOrAdd<Parry>();
}

void Role1008::OnShow(engine::EntityData& data)
{
    // This must come before the base call and the test below after it, because ComposeShow is what
    // sets the flag in between. Clearing it later would lose the growth of a merged Carl.
    m_SkipShift = false;
    m_CarlState = {};
    RoleBase::OnShow(data);
    if (m_SkipShift) Object().SetLocalScale(Object().LocalScale() * LargeScale);
    SwitchToCrazy(m_SkipShift);
    if (Skills().HasSkill(ThickWalls::Skill))
        Init50PerSkill(SkillRow(ThickWalls::Skill), AttributeTypeEnum::ADD_DAMAGE_MULTIPLE, 0);
}

// A negative Number on the ultimate skill is the sign that the new Carl starts out large. With no
// ultimate skill, or a Number of 0 or more, he starts at normal size.
void Role1008::ComposeShow()
{
    RoleBase::ComposeShow();
    const SkillData* growing = Skills().BigSkill();
    if (!growing || growing->Number >= 0) return;
    m_SkipShift = true;
    Skills().ClearBigSkillCD();
}

void Role1008::OnAttached(engine::Entity& child)
{
    RoleBase::OnAttached(child);
    // A gun that is attached after the switch missed the call in SwitchToCrazy, so it gets the
    // current state here.
    if (auto* gun = dynamic_cast<Weapon10080*>(&child)) gun->SwitchCrazyWeapon(m_IsCrazy);
}

void Role1008::OnUpdate(float elapsed, float realElapsed)
{
    RoleBase::OnUpdate(elapsed, realElapsed);
    // The timer stands still while the store is full. With the default settings Carl starts with
    // one parry and reaches his three after 16 seconds.
    if (IsDead() || !Skills().HasSkill(SKILL_ID_FOUR) || m_CarlState.ParryCount >= m_Parry->MaxCount) return;
    m_CarlState.ParryTimer += elapsed;
    if (m_CarlState.ParryTimer < m_Parry->AddInterval) return;
    m_CarlState.ParryTimer = 0;
    ++m_CarlState.ParryCount;
}

bool Role1008::Fire(TargetableObject& target)
{
    if (!RoleBase::Fire(target)) return false;
    AnimController().FireTrigger();
    const Hit hit = MakeShotHit(GetRoleData().Attack());
    Bonuses().ProWeaponSkill4(*hit);
    MainWeapon()->ShootBullet(target, hit);
    // The first test short-circuits, so shots during a shout are not counted. With Shots at 10,
    // the tenth shot starts the next shout.
    if (m_CarlState.IsTaunting || ++m_CarlState.ShootCount < ReadSkill<NeighbourhoodWatch>(*this).Shots) return true;
    m_CarlState.ShootCount = 0;
    m_Scope.Run([this] { return TauntEnemies(); });
    return true;
}

Routine Role1008::TauntEnemies()
{
    constexpr size_t MaxTaunted = 15;
    constexpr float Interval = 0.1f;
    const auto numbers = ReadSkill<NeighbourhoodWatch>(*this);
    m_CarlState.IsTaunting = true;
    The<EffectManager>().AddGameEffect(ShoutEffect, numbers.Seconds, *this, &GetRoleAngleGameObj());
    PlayGameSound(ShoutSound);
    // The object lives as long as this routine and gathers the enemies of all passes.
    Taunt taunt(Object(), SkillRow(NeighbourhoodWatch::Skill).SkillBuff);
    for (float remaining = numbers.Seconds; remaining > 0 && !IsDead(); remaining -= Interval) {
        // The search is repeated in each pass, so enemies who come near during the shout are drawn
        // in too. The limit of 15 applies to one pass, after elites, bosses and enemies stopped in
        // time have been removed.
        Enemies near =
            The<BattleManager>().BattleEnemyManager().GetValidEnemyBySight(Object().Position(), numbers.Range);
        std::erase_if(near, [](const Enemy* enemy) {
            return IsEliteOrBoss(enemy->GetEnemyData().EnemyType) || enemy->IsHaveBuff(BuffType::STOP_TIME);
        });
        if (near.size() > MaxTaunted) near.resize(MaxTaunted);
        for (Enemy* enemy : near) taunt.Add(*enemy);
        co_await Seconds(Interval);
    }
    m_CarlState.IsTaunting = false;
}

// ---- Damage to Carl and to other heroes

void Role1008::ApplyDamage(const Hit& hit)
{
    if (!Skills().IsCanUsedSkill(LoadBearing::Skill)) return RoleBase::ApplyDamage(hit);
    const auto numbers = ReadSkill<LoadBearing>(*this);
    // Counts the full steps of lost HP. With 70% HP left and a Step of 10% the quotient can come
    // out just below 3, and the small addition keeps floor from returning 2. Step must be above 0.
    const float steps = std::floor((1 - HpRatio()) / numbers.Step.Share() + 1e-4f);
    const float reduction =
        numbers.DamageReduction.Share() + std::min(numbers.Each.Share() * steps, numbers.Most.Share());
    // Hits are shared pointers, so the reduced damage goes into a copy and other holders of this
    // hit keep the full number.
    const Hit hitCopy = hit->CopySelf();
    hitCopy->Damage = ShareOf(1 - reduction, hit->Damage);
    RoleBase::ApplyDamage(hitCopy);
}

RoleBase::Protection Role1008::ProtectionKind() const
{
    return Skills().HasSkill(SKILL_ID_FOUR) && m_CarlState.ParryCount > 0 ? Protection::All : Protection::Nothing;
}

// Returns false if the hit stays with its target: when that is Carl himself, or when the damage is
// at most TriggerHp of the target's maximum, such as 100 of 1000 HP at 0.1. The parry count is not
// tested here, so callers must first have seen Protection::All from ProtectionKind.
bool Role1008::BearDamage(RoleBase& roleBase, const Hit& hit)
{
    if (&roleBase == this || float(hit->Damage) <= m_Parry->TriggerHp * float(roleBase.MaxHp())) return false;
    --m_CarlState.ParryCount; // reduced first, because the hit may trigger another parry
    PlayGameSound(ProtectsSound);
    if (The<engine::Random>().Percent(m_Parry->Immune)) hit->Damage = 1;
    // This is Carl's own override, so LoadBearing can lower the damage further.
    ApplyDamage(hit);
    AddGameEffect(GameEffects::CarlProtects, 3);
    return true;
}

void Role1008::AddHP(int hp)
{
    const bool hasThickWalls = Skills().HasSkill(ThickWalls::Skill);
    RoleBase::AddHP(hasThickWalls ? ShareOf(1 + ReadSkill<ThickWalls>(*this).ExtraHealing.Share(), hp) : hp);
}

// The pair tested here is the one that OnShow passes to Init50PerSkill. Both places must change
// together, or the chip's bonus becomes 0.
float Role1008::GetAddChipAttr(AttributeTypeEnum type, int skillId) const
{
    const bool isLowHpSkill = type == AttributeTypeEnum::ADD_DAMAGE_MULTIPLE && skillId == ThickWalls::Skill;
    return isLowHpSkill ? ReadSkill<ThickWalls>(*this).ExtraDamageReduction.Share() : 0;
}

// ---- Carl's growth

void Role1008::SwitchToCrazy(bool isCrazy)
{
    // Stored before the test for death, so that IsCrazy and guns attached later follow the new
    // state even if the model stays as it is.
    m_IsCrazy = isCrazy;
    if (IsDead()) return;
    AnimController().Animator()->SetModel(isCrazy ? "Role1008_2" : "Role1008");
    // The range is worked out from the role data each time instead of being added to the current
    // one, so repeated calls do not add 3 again.
    SetAttackRange(GetRoleData().GetWeaponRange() + (isCrazy ? 3.f : 0.f));
    if (auto* gun = dynamic_cast<Weapon10080*>(MainWeapon())) gun->SwitchCrazyWeapon(isCrazy);
}

void Role1008::Grow(Cast cast) // runs in Carl's own scope, because a change of leader replaces his behaviour tree
{
    // The lambda owns the cast and StayGrown gets only a reference to it, so the lambda must live
    // until the routine ends.
    m_Scope.Run([this, cast = std::move(cast)]() mutable { return StayGrown(cast); });
}

Routine Role1008::StayGrown(Cast& cast)
{
    static const Name shifting{"Shifting"};
    const auto numbers = ReadSkill<Extension>(*this);
    const float extraRange = Bonuses().ChipValue(Extension::Skill, ChipType::AttackRound);
    SwitchToCrazy(true);
    cast.UsedSkill();
    Bonuses().Chip_SetAttackRoundPercent(extraRange);
    // The undo belongs to the cast, so it does not depend on the routine reaching its last line.
    // It takes back the same extraRange that was added, even if the chip's value has changed
    // since, and does nothing if Carl no longer exists.
    cast.AtEnd([hero = Ref<Role1008>(this), extraRange] {
        if (!hero) return;
        hero->Bonuses().Chip_SetAttackRoundPercent(-extraRange);
        hero->SwitchToCrazy(false);
    });
    const AttributeChange gain(GetAttributes(), &Attributes::ChipAttr,
                               {{AttributeTypeEnum::ATTACK_SPEED_MULTIPLE, numbers.ExtraAttackSpeed.Share()},
                                {AttributeTypeEnum::ADD_DAMAGE_MULTIPLE, -numbers.DamageReduction.Share()}});
    // Finds the normal size to shrink back to. A merged Carl was already scaled by 1.2 in OnShow,
    // so a scale of 1.2 is divided back to 1.
    const float size = Object().LocalScale().Y / (m_SkipShift ? LargeScale : 1);
    // Reads the flag and clears it in one step: a merged Carl skips the growth once, and his next
    // cast plays it in full.
    if (!std::exchange(m_SkipShift, false)) {
        cast.Begin();
        AnimController().Animator()->Set(shifting, true);
        AddGameEffect(GrowsEffect, numbers.Duration);
        engine::LocalScaleTo(m_Scope, Object(), size * LargeScale, GrowSeconds);
        PlayGameSound(GrowsSound);
        co_await Seconds(GrowSeconds);
        AnimController().Animator()->Set(shifting, false);
    }
    AnimController().SkillEnd();
    cast.AllowShooting();
    AddBuffList(BuffUtility::GetBuffDataList(SkillRow(Extension::Skill).SkillBuff, this));
    // Growing and shrinking are part of the duration: 10 seconds leave 8.2 at full size. Duration
    // must therefore be above 1.8.
    co_await Seconds(numbers.Duration - GrowSeconds - ShrinkSeconds);
    engine::LocalScaleTo(m_Scope, Object(), size, ShrinkSeconds);
    co_await Seconds(ShrinkSeconds);
}

}
