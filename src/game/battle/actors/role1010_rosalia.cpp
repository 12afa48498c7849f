/*
 * Runs a hero who attacks in a cone and supports her team. Fire starts the animation and, a moment
 * later, the visible bullet and DoNormalDamage, which does the real damage and on strong shots
 * also heals through Skill3AddHp. OnUpdate watches two skills and starts their routines in
 * m_Scope: UseSkill2 removes debuffs from living heroes and gives them buffs, and SkillCrossHeal
 * heals the heroes with the least HP in pulses. Healing of the whole team works on a copy of the
 * list from LivingHeroes.
 */
#include "game/battle/actors/role1010_rosalia.h"

#include "game/battle/combat/blast.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/combat/weapon.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/population/battle_role_group.h"
#include "game/battle/skills/hero/hero_skill.h"
#include "game/battle/skills/hero/skills_1010_rosalia.h"
#include "game/core/asset_ids.h"
#include "game/core/enums/buffs.h"
#include "game/core/sounds.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/weapons.h"

namespace game {

constexpr GameEffectId OrdersEffect = 101003;
constexpr GameEffectId HealedByRoundsEffect = 101007;
constexpr GameEffectId RoundsEffect = 101009;
constexpr GameEffectId OrdersBeginEffect = 101010;
constexpr GameSoundId OrdersSound = 21003;
constexpr GameSoundId RoundsSound = 21004;

namespace {
// Returns a reference to the group's own list. Callers copy it before they change heroes, so that
// a change in the group cannot disturb their loops.
const Roles& LivingHeroes() { return The<BattleManager>().BattleRoleGroup().GetAllAliveRoles(); }
}

enum Role1010::SkillId : int {
    SKILL_ID_ONE = 10101,
    SKILL_ID_TWO = 10102,
    SKILL_ID_THREE = 10103,
    SKILL_ID_FIVE = 10105,
    SKILL_ID_SIX = 10106
};

void Role1010::OnShow(engine::EntityData& data)
{
    RoleBase::OnShow(data);
    m_AttackCount = 0;
    if (Skills().HasSkill(SKILL_ID_SIX))
        Init50PerSkill(SkillRow(SKILL_ID_SIX), {}, ReadSkill<NightShift>(*this).ExtraHpLimit.Share());
}

// The type is ignored, since OnShow registers skill six with an empty one. Other skills get 0.
float Role1010::GetAddChipAttr(AttributeTypeEnum, int skillId) const
{
    return skillId == SKILL_ID_SIX ? ReadSkill<NightShift>(*this).ExtraHealing.Share() : 0;
}

void Role1010::OnUpdate(float elapsed, float realElapsed)
{
    RoleBase::OnUpdate(elapsed, realElapsed);
    if (IsDead() || !IsActive()) return;
    const auto isReady = [this](int skill) { return Skills().HasSkill(skill) && Skills().IsCanUsedSkill(skill); };
    // UseSkill2 reports its own use through the Cast at its start, so nothing is marked here. The
    // ultimate also needs IsCanUltimateSkill.
    if (IsCanUltimateSkill() && isReady(SKILL_ID_TWO)) m_Scope.Run([this] { return UseSkill2(); });
    if (!isReady(SKILL_ID_FIVE)) return;
    // Marked as used before the routine starts. Otherwise the skill would still look ready in the
    // next update and a second healing would run beside the first.
    Skills().UsedSkill(SKILL_ID_FIVE);
    m_Scope.Run([this] { return SkillCrossHeal(); });
}

// ---- Attack

bool Role1010::Fire(TargetableObject& target)
{
    if (!RoleBase::Fire(target)) return false;
    static const Name atk{"Atk"};
    AnimController().PlayAnimation(atk, 0.1f);
    const bool hasSkill = Skills().HasSkill(SKILL_ID_THREE);
    // Attacks are counted only while she has the skill. With AttacksBetween at 3 the fourth attack
    // is the strong one, and the count restarts even if the skill turns out not to be usable when
    // the shot leaves.
    const bool isStrongShotDue = hasSkill && ++m_AttackCount > ReadSkill<BrightSide>(*this).AttacksBetween;
    if (isStrongShotDue) m_AttackCount = 0;
    m_Scope.After(0.05f, [this, isStrongShotDue, aim = Ref<TargetableObject>(&target)] {
        if (IsDead()) return;
        const bool isStrong = isStrongShotDue && Skills().IsCanUsedSkill(SKILL_ID_THREE);
        if (aim && MainWeapon())
            isStrong ? MainWeapon()->ShootSuperBullet(*aim, {}) : void(MainWeapon()->ShootBullet(*aim, {}));
        DoNormalDamage(isStrong);
    });
    return true;
}

void Role1010::DoNormalDamage(bool isStrong)
{
    const DRNewWeaponFeature& weapon = *VORoleInfo().WeaponInfo.WeaponFeature;
    // The weapon's Attack is a percentage of her own: 80 with an attack of 200 gives 160. A strong
    // shot at 150% then makes 240.
    const Hit hit = MakeShotHit(ShareOf(weapon.Attack * 0.01, GetRoleData().Attack()));
    if (isStrong) {
        hit->Damage = ReadSkill<BrightSide>(*this).Strong.Of(hit->Damage);
        // The heal follows the calculated damage and is given before the sweep, so it does not
        // depend on how many enemies are hit.
        Skill3AddHp(hit->Damage);
    }
    hit->ObsDamageValue = SkillRow(SKILL_ID_ONE).ObsDamageValue;
    Sweep(Sector{Object().Position(), GetRoleAngleGameObj().Forward(), weapon.Range, 30}, hit);
}

void Role1010::Skill3AddHp(int damage)
{
    PlayGameSound(RoundsSound);
    const Roles heroes = LivingHeroes();
    for (RoleBase* hero : heroes) {
        // Whole-number division drops the rest: 100 for three heroes gives 33 each. With no living
        // hero the loop does not run, so there is no division by zero.
        hero->AddHP(damage / int(heroes.size()));
        hero->AddGameEffect(HealedByRoundsEffect, 3);
    }
}

// ---- Healing

Routine Role1010::UseSkill2()
{
    const auto orders = ReadSkill<DoctorsOrders>(*this);
    { // the Cast reports the start of the skill and, at the end of this block, its end
        const Cast cast(*this, SKILL_ID_TWO, nullptr, {.IsBusy = false, .RecordsDamage = false});
    }
    // Holds the status until the routine ends, through both waits, for about 0.7 seconds.
    const StatusHold busy = Hold(StatusEffect::UsingSkill);
    AddGameEffect(GameEffects::UltimateBegins, 1);
    co_await Seconds(0.35f);
    PlayGameSound(OrdersSound);
    AddGameEffect(OrdersBeginEffect, 1);
    // The list is read after the wait, so a hero who died during it is left out.
    const Roles heroes = LivingHeroes();
    for (RoleBase* hero : heroes) {
        hero->AddGameEffect(hero == this ? OrdersEffect : GameEffects::Invincible,
                            orders.Seconds + orders.ExtraSeconds);
        hero->Buffs().RemoveBuff(BuffCategory::DEBUFF);
        // ExtraSeconds is passed as an addition to the buff, while the effect above needs the
        // whole time and gets the sum.
        for (const int buff : SkillRow(SKILL_ID_TWO).SkillBuff) hero->AddBuff(this, buff, orders.ExtraSeconds);
    }
    co_await Seconds(0.35f);
}

Routine Role1010::SkillCrossHeal()
{
    const auto rounds = ReadSkill<Rounds>(*this);
    // The lower limit keeps the loop moving: with an interval of 0 the time would never advance.
    // With Lasts at 5 and an interval of 1 there are five pulses, the first at once.
    const float interval = std::max(rounds.Interval, 0.1f);
    for (float time = 0; time < rounds.Lasts && !IsDead(); time += interval) {
        // Ends just before the next pulse, so two of these effects do not overlap.
        AddGameEffect(RoundsEffect, interval - 0.01f);
        PlayGameSound(RoundsSound);
        // Worked out anew for each pulse, so a change in the bonus counts at once: a heal of 4%
        // with an effect of 0.5 gives 6% of HP. The heroes are chosen anew as well.
        const float share = rounds.Heal.Share() * (1 + Get50PerSkillEffect());
        for (RoleBase* hero : The<BattleManager>().BattleRoleGroup().GetRolesByMinHp(rounds.Friends)) {
            hero->AddHPPercent(share);
            hero->AddGameEffect(HealedByRoundsEffect, 0.5f);
        }
        co_await Seconds(interval);
    }
}

}
