/*
 * Runs a hero who fires single shots from her main weapon. Fire lets the base class decide, then
 * ShootBullet builds the hit, adds the effects of her passive skill and hands it to
 * WeaponShootBullet. UseSkill casts nothing itself: it only answers with a duration, or 0 for a
 * refusal.
 */
#include "game/battle/actors/role1007_julia.h"

#include "engine/base/random.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/combat/weapon.h"
#include "game/battle/skills/hero/skills_1007_julia.h"
#include "game/core/enums/fighting.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/weapons.h"
#include "game/save/views/role_view.h"

namespace game {

// The header declares this enum with a fixed underlying type, so only this file needs the skill's
// header for the value.
enum Role1007::SkillId : int { SKILL_ID_THREE = SoftSpot::Skill };

bool Role1007::Fire(TargetableObject& target)
{
    if (!RoleBase::Fire(target)) return false;
    ShootBullet(target);
    // The bullet leaves at once, and the animation follows a tenth of a second later.
    m_Scope.After(0.1f, [this] { AnimController().FireTrigger(); });
    return true;
}

void Role1007::ShootBullet(TargetableObject& target)
{
    const Hit hit = MakeShotHit(GetRoleData().Attack());
    hit->PenetrateNumber = VORoleInfo().WeaponInfo.WeaponFeature->Penetrate;
    Bonuses().ProWeaponSkill4(*hit);
    if (Skills().HasSkill(SKILL_ID_THREE)) {
        const DRNewRoleSkill& row = SkillRow(SKILL_ID_THREE);
        const auto numbers = ReadSkill<SoftSpot>(*this);
        if (The<engine::Random>().Percent(numbers.Chance.Value)) hit->IgnoreDefenses = true;
        if (row.SkillValue.empty()) engine::Fail("NewRoleSkill {0}: SkillValue is empty", row.Id);
        // The digit is put in front as text: "20" becomes "120", so the hit gets 120% of its
        // damage plus the extra share of her attack. This needs two digits, since "5" would give
        // 15.
        const float percent = engine::ToFloat("1" + row.SkillValue[0]);
        hit->EffectDamage = ShareOf(percent * 0.01, hit->Damage) + numbers.ExtraDamage.Of(GetRoleData().Attack());
        hit->BuffList = BuffUtility::GetBuffDataList(row.SkillBuff, &target);
    }
    WeaponShootBullet(target, hit);
}

void Role1007::WeaponShootBullet(TargetableObject& target, const Hit& hit)
{
    if (MainWeapon()) MainWeapon()->ShootBullet(target, hit);
}

// Also returns 0 while Julia runs. She can cast then all the same: see RoleBase::UseSkill.
float Role1007::UseSkill(int skillId, const std::string& actionName)
{
    if (MoveType == MoveType::Run || !Skills().IsCanUsedSkill(skillId)) return 0;
    return AnimController().GetAnimatorLength(Name(actionName)) + 1.5f;
}

}
