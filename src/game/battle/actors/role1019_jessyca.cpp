/*
 * Shoots a beam that can go on to further enemies, and keeps the extra healing for the skill
 * JumpStart. Fire shoots the target, then rolls for extra shots at the enemies from
 * GetShootTargets. CountShot raises m_Skill2HpAddPrecentTotal as attacks add up, TreatUpPercent
 * reports it together with two other bonuses, and ResetSkill2 sets it back after a cast.
 */
#include "game/battle/actors/role1019_jessyca.h"

#include "engine/base/random.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/searches.h"
#include "game/battle/combat/weapon.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/skills/hero/skills_1019_jessyca.h"
#include "game/core/asset_ids.h"
#include "game/core/sounds.h"

#include <algorithm>

namespace game {

constexpr GameSoundId SpareChargeSound = 21905;

namespace {
Enemies GetShootTargets(const RoleBase& role, const TargetableObject& target) // enemies in front, nearest first
{
    const Sector ahead{role.Object().Position(), role.GetRoleAngleGameObj().Forward(), 10, 90};
    Enemies found = SkillUtility::FindEnemyListSortByDistance(ahead.Apex, ahead.Radius, true, true);
    // The main target is left out because it has been shot already.
    std::erase_if(found,
                  [&](const Enemy* enemy) { return enemy == &target || !IsIn(ahead, enemy->Object().Position()); });
    return found;
}
}

void Role1019::OnShow(engine::EntityData& data)
{
    RoleBase::OnShow(data);
    m_ShootCount = 0;
    m_Skill2HpAddPrecentTotal = 0;
    if (Skills().HasSkill(LowBattery::Skill))
        Init50PerSkill(SkillRow(LowBattery::Skill), {}, ReadSkill<LowBattery>(*this).ExtraHpLimit.Share());
}

bool Role1019::Fire(TargetableObject& target)
{
    if (!RoleBase::Fire(target)) return false;
    AnimController().FireTrigger();
    // Counts once per attack; the extra shots below do not count.
    CountShot();
    WeaponShootBullet(target);
    const auto numbers = ReadSkill<NextStop>(*this);
    // Searched after the first shot, which turned her to the target, so the sector follows her new
    // direction.
    const Enemies others = GetShootTargets(*this, target);
    if (others.empty() || !The<engine::Random>().Percent(numbers.Chance.Value)) return true;
    // The inner max turns a negative Jumps into 0 before the cast to size_t, which would make it
    // huge. Jumps of 3 with two other enemies gives two shots.
    for (size_t i = 0; i < std::min(others.size(), size_t(std::max(numbers.Jumps, 0))); ++i)
        WeaponShootBullet(*others[i]);
    return true;
}

void Role1019::WeaponShootBullet(TargetableObject& target)
{
    TowardsTargetDirectly(target.Object().Position());
    MainWeapon()->ShootBullet(target, MakeShotHit(GetRoleData().Attack()));
}

// ---- Additional healing by the skill JumpStart

void Role1019::CountShot()
{
    if (!Skills().HasSkill(SpareCharge::Skill)) return;
    const auto numbers = ReadSkill<SpareCharge>(*this);
    // With Shots at 10, the eleventh attack gives the bonus and the count starts again at 0.
    if (++m_ShootCount <= numbers.Shots) return;
    m_ShootCount = 0;
    m_Skill2HpAddPrecentTotal += numbers.More.Share();
    if (SkillData* jumpStart = Skills().GetSkillDataByID(JumpStart::Skill)) jumpStart->Number += numbers.Sooner;
    PlayGameSound(SpareChargeSound);
}

void Role1019::ResetSkill2()
{
    const bool hasMore = Skills().HasSkill(SpareCharge::Skill);
    // Keeps one step with SpareCharge, whereas OnShow starts from 0.
    m_Skill2HpAddPrecentTotal = hasMore ? ReadSkill<SpareCharge>(*this).More.Share() : 0;
}

float Role1019::TreatUpPercent() const
{
    const bool hasBattery = Skills().HasSkill(LowBattery::Skill);
    return m_Skill2HpAddPrecentTotal + Get50PerSkillEffect() +
           (hasBattery ? ReadSkill<LowBattery>(*this).ExtraHealing.Share() : 0);
}

}
