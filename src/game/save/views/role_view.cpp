/*
 * Assembles what forms show about a hero: level, stars, weapon, skills, upgrade costs and combat
 * power. The skill, weapon and hero constructors take their starting values from a save record,
 * from table limits or from arguments, and InitData then derives the rest from table rows. A
 * hero's weapon and skills must be complete before its InitData runs, because combat power sums
 * them. Derived fields are not refreshed when the player's data changes later.
 */
#include "game/save/views/role_view.h"

#include "engine/app/texts.h"
#include "game/core/enums/items.h"
#include "game/core/enums/states.h"
#include "game/core/queries.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/weapons.h"
#include "game/data/tables.h"
#include "game/save/records/hero_records.h"
#include "game/save/views/pictures.h"
#include "game/save/views/reward_rows.h"

#include <algorithm>

namespace game {

using engine::Fail;
using engine::Format;
using engine::Text;

namespace {

std::string TextById(const char* key, int id) { return Text(key + std::to_string(id)); }

// Removes the first cost with a count of 0, not any later ones.
std::vector<VOItemInfo> RemoveItem(std::vector<VOItemInfo> costs)
{
    const auto freeItem =
        std::find_if(costs.begin(), costs.end(), [](const VOItemInfo& item) { return item.Num == 0; });
    if (freeItem != costs.end()) costs.erase(freeItem);
    return costs;
}

// The fragments go in front, so when their count is 0 they are the entry that RemoveItem drops. A
// count of 20 with one other cost gives two entries, fragments first; a count of 0 leaves just the
// other cost.
std::vector<VOItemInfo> AddFragmentCost(int fragment, int count, std::vector<VOItemInfo> others)
{
    others.insert(others.begin(), VOItemInfo(fragment, count));
    return RemoveItem(std::move(others));
}

}

// ---- Skills

VONewRoleSkillInfo::VONewRoleSkillInfo(const DBNewSkillInfo& saved, int skillUnlock, int skillId, int roleId)
    : VONewRoleSkillInfo(skillId, std::min(saved.skillLevel, GetRoleSkillLevelMax(skillId)), skillUnlock,
                         saved.isUnlock, roleId)
{}

// With isMax the skill has its highest level, is unlocked and asks for hero level 1. Otherwise it
// has level 1 and is locked, whatever the player's own hero has reached.
VONewRoleSkillInfo::VONewRoleSkillInfo(int skillId, int skillUnlock, int roleId, bool isMax)
    : VONewRoleSkillInfo(skillId, isMax ? GetRoleSkillLevelMax(skillId) : 1, isMax ? 1 : skillUnlock, isMax, roleId)
{}

// The constructors above end here. The one for a saved skill first cuts the level down to the
// table's highest, since InitData fails when it finds no row.
VONewRoleSkillInfo::VONewRoleSkillInfo(int skillId, int skillLevel, int skillUnlock, bool isUnlock, int roleId)
    : IsUnlock(isUnlock), SkillId(skillId), SkillLevel(skillLevel), SkillUnlock(skillUnlock), m_RoleId(roleId)
{
    InitData();
}

void VONewRoleSkillInfo::InitData()
{
    OtherLevel = GetRoleRelicTalentAddition(m_RoleId, int(RelicTalentTypeEnum::AddSkillLevel));
    // Relics can raise the level that is looked up but not lower it: level 3 with an addition of 2
    // asks for level 5, and with -1 for level 3. SkillLevel itself keeps the level without relics.
    DRRoleSkill = GetDRRoleSkillNew(SkillId, SkillLevel + std::max(OtherLevel, 0));
    if (!DRRoleSkill) Fail("skill {0} has no level {1}", SkillId, SkillLevel);
    // The row already includes the levels from relics, so these count towards the hero's combat
    // power too.
    SkillCE = DRRoleSkill->SkillCE + GetChipCe(SkillId);
    SkillType = DRRoleSkill->SkillType;
    SkillName = TextById("text_name_skill_", SkillId);
    SkillIcon = Pictures::Skill(SkillId);

    std::vector<std::string> values;
    // Values are wrapped in colour tags before they enter the description; GetWeaponDesc inserts
    // its values without them.
    for (const std::string& value : DRRoleSkill->SkillBuffValue)
        values.push_back("[color=#1e96f3]" + value + "[/color]");
    SkillDesc = engine::TextWithValues(Format("text_des_skill_{0}_0", SkillId),
                                       std::vector<engine::FormatValue>(values.begin(), values.end()));
}

// ---- Weapons

VONewWeaponInfo::VONewWeaponInfo(const DBNewWeaponInfo& saved)
    : VONewWeaponInfo(saved.weaponId, saved.weaponLevel, saved.weaponStar, saved.weaponStarPhase)
{}

VONewWeaponInfo::VONewWeaponInfo(int weaponId, int weaponLevel, int weaponStar, int weaponStarPhase)
    : WeaponId(weaponId), WeaponLevel(weaponLevel), WeaponStar(weaponStar), WeaponStarPhase(weaponStarPhase)
{
    InitData(false);
}

VONewWeaponInfo::VONewWeaponInfo(int weaponId, bool isMax) : WeaponId(weaponId)
{
    const DRNewWeaponBase& row = GetDRWeaponBaseNew(weaponId);
    // The columns hold the lowest and the highest value, and isMax serves as the index: with {1,
    // 60}, false gives 1 and true gives 60.
    WeaponLevel = row.WeaponLevel.at(isMax);
    WeaponStar = row.WeaponStar.at(isMax);
    InitData(isMax);
}

void VONewWeaponInfo::InitData(bool isMax)
{
    const DRNewWeaponBase& row = GetDRWeaponBaseNew(WeaponId);
    const DRNewWeaponStar& star = GetDRWeaponStarByRoleNew(WeaponId, WeaponStar, WeaponStarPhase);
    WeaponAssetId = star.WeaponAssetId;
    // The name is keyed by the first asset id of the star row, not by WeaponId, so it can change
    // with the star.
    WeaponName = TextById("text_name_weapon_", star.WeaponAssetId.at(0));
    WeaponIcon = Pictures::Weapon(star.WeaponId, star.WeaponStar);
    WeaponMinLevel = row.WeaponLevel.at(0);
    // The level limit belongs to the current star and phase, while the lowest level and both star
    // limits come from the base row.
    WeaponMaxLevel = star.WeaponLeveLimit;
    WeaponMinStar = row.WeaponStar.at(0);
    WeaponMaxStar = row.WeaponStar.at(1);
    WeaponFragment = row.WeaponFragment;
    WeaponStarFactor = star.WeaponStarFactor;
    SkillInfo = VONewRoleSkillInfo(row.SkillGroup, star.SkillLevel, 0, isMax);
    WeaponFeature = &GetDRWeaponFeatureNew(row.SkillGroup, star.SkillLevel);
    // The upgrade cost is read from the row of the current level, so no row beyond the last level
    // is needed.
    const DRNewWeaponLevel& level = GetDRWeaponLevelNew(WeaponId, WeaponLevel);
    UpgradeItemList = RemoveItem(RewardUtility::ParseItemInfo(level, level.WeaponLevelCost));
    RisingStarItemList = AddFragmentCost(WeaponFragment, star.WeaponStarCostFirst,
                                         RewardUtility::ParseItemInfo(star, star.WeaponStarCostSecond));
}

// The skill group comes from the weapon in the hero's base row; this object supplies only the
// star. Skill levels start at 1 and stars at 0, hence the + 1: for hero 12 and star 2, the values
// of skill level 3 go into the text "text_des_weapon_12_2".
std::string VONewWeaponInfo::GetWeaponDesc(int roleId) const
{
    const int skill = GetDRWeaponBaseNew(GetDRRoleBaseNew(roleId).RoleWeapon).SkillGroup;
    const DRNewRoleSkill* row = GetDRRoleSkillNew(skill, WeaponStar + 1);
    if (!row) Fail("skill {0} has no level {1}", skill, WeaponStar + 1);
    const auto& values = row->SkillBuffValue;
    return engine::TextWithValues(Format("text_des_weapon_{0}_{1}", roleId, WeaponStar),
                                  std::vector<engine::FormatValue>(values.begin(), values.end()));
}

// ---- Heroes

VONewRoleInfo::VONewRoleInfo(const DBNewRoleInfo& saved)
    : RoleId(saved.roleId), RoleLevel(saved.roleLevel), RoleStar(saved.roleStar), RoleStarPhase(saved.roleStarPhase)
{
    const DRNewRoleBase& row = GetDRRoleBaseNew(RoleId);
    // A record without weapon data falls back to the weapon named in the hero's base row.
    WeaponInfo = saved.weaponInfo ? VONewWeaponInfo(*saved.weaponInfo) : VONewWeaponInfo(row.RoleWeapon);
    for (size_t i = 0; i < row.RoleSkill.size(); ++i) {
        const auto& skills = saved.roleSkillInfoList;
        // Saved skills are matched by skillIndex, not by their place in the list, and a table
        // skill without a record is left out. RoleSkillUnlock runs parallel to RoleSkill; at()
        // throws if it is shorter.
        const auto skill = std::find_if(skills.begin(), skills.end(),
                                        [&](const DBNewSkillInfo& one) { return one.skillIndex == int(i); });
        if (skill != skills.end())
            SkillInfoList.emplace_back(*skill, row.RoleSkillUnlock.at(i), row.RoleSkill[i], RoleId);
    }
    InitData();
}

VONewRoleInfo::VONewRoleInfo(int roleId) : VONewRoleInfo(roleId, false) {}

// Describes the hero from the tables at the lowest or highest level and star, and the weapon and
// skills follow the same choice. Without isMax every skill is locked, so CalculateRoleCE counts
// none of them.
VONewRoleInfo::VONewRoleInfo(int roleId, bool isMax) : RoleId(roleId)
{
    const DRNewRoleBase& row = GetDRRoleBaseNew(roleId);
    RoleLevel = row.RoleLevel.at(isMax);
    RoleStar = row.RoleStar.at(isMax);
    WeaponInfo = VONewWeaponInfo(row.RoleWeapon, isMax);
    for (size_t i = 0; i < row.RoleSkill.size(); ++i)
        SkillInfoList.emplace_back(row.RoleSkill[i], row.RoleSkillUnlock.at(i), roleId, isMax);
    InitData();
}

VONewRoleInfo::VONewRoleInfo(int roleId, int roleLevel, int roleStar, int weaponLevel, int weaponStar, int skillLevel)
    : RoleId(roleId), RoleLevel(roleLevel), RoleStar(roleStar)
{
    const DRNewRoleBase& row = GetDRRoleBaseNew(roleId);
    WeaponInfo = VONewWeaponInfo(row.RoleWeapon, weaponLevel, weaponStar);
    for (size_t i = 0; i < row.RoleSkill.size(); ++i) {
        const int unlock = row.RoleSkillUnlock.at(i);
        // A skill that unlocks at hero level 10 is locked at 9 and open at 10. All skills get the
        // same skillLevel, which is not cut to their highest level as it is for saved skills.
        SkillInfoList.emplace_back(row.RoleSkill[i], skillLevel, unlock, roleLevel >= unlock, roleId);
    }
    InitData();
}

void VONewRoleInfo::InitData()
{
    const DRNewRoleBase& row = GetDRRoleBaseNew(RoleId);
    const DRNewRoleStar& star = GetDRRoleStarByRoleNew(RoleId, RoleStar, RoleStarPhase);
    // Taken at construction, so it stays true in this object even after the player receives the
    // hero.
    IsNewGain = !IsRoleUnLock(RoleId);
    RoleName = TextById("text_name_role_", RoleId);
    LocationCareer = TextById("text_career_role_", RoleId);
    RoleIcon = Pictures::RoleIcon(RoleId);
    RoleImage = Pictures::RoleImage(RoleId);
    RoleVertan = Pictures::RoleVertan(RoleId);
    RoleFragmentIcon = Pictures::RoleFragment(RoleId);
    RoleProfessionImage = Pictures::Profession(row.RoleProfession);
    RoleStarImage = Pictures::Star(RoleStar);
    RoleProfession = row.RoleProfession;
    RoleFragment = row.RoleFragment;
    RolePieceUnlock = row.RolePieceUnlock;
    RoleTransformPiece = row.RoleTransformPiece;
    RoleMinStar = row.RoleStar.at(0);
    RoleMaxStar = row.RoleStar.at(1);
    RoleMinLevel = row.RoleLevel.at(0);
    RoleMaxLevel = star.RoleLeveLimit;
    RoleStarFactor = star.RoleStarFactor;
    // Needs RoleStarFactor from the line above, as well as the finished WeaponInfo and
    // SkillInfoList.
    RoleCE = CalculateRoleCE();
    UnlockType = row.RoleBasesort;
    SetUpgradeItemList(RoleId, RoleLevel, RoleStar, RoleStarPhase);
}

// Level, star and phase are arguments, but the fragment id is the member RoleFragment. InitData
// must therefore set it before this call, and roleId must be this hero.
void VONewRoleInfo::SetUpgradeItemList(int roleId, int roleLevel, int star, int starPhase)
{
    const DRNewRoleLevel& level = GetDRRoleLevelByRoleNew(roleId, roleLevel);
    UpgradeItemList = RemoveItem(RewardUtility::ParseItemInfo(level, level.RoleLevelCost));
    const DRNewRoleStar& step = GetDRRoleStarByRoleNew(roleId, star, starPhase);
    RisingStarItemList = AddFragmentCost(RoleFragment, step.RoleStarCostFirst,
                                         RewardUtility::ParseItemInfo(step, step.RoleStarCostSecond));
    // A skill upgrade costs one skill point, whatever the skill or its level.
    SkillUpItemList = {VOItemInfo(ItemIdEnum::ROLE_SKILL_POINT, 1)};
}

// Adds the scaled weapon and hero power, then the unlocked skills, then the relic bonus, and cuts
// off decimals twice. Weapon 101 with factor 1.5 and hero 300 with factor 2 give 751.5, cut to
// 751; skills worth 80 make it 831; a relic bonus of 0.25 gives 1038.75, returned as 1038.
int VONewRoleInfo::CalculateRoleCE() const
{
    const float role = float(GetDRRoleLevelByRoleNew(RoleId, RoleLevel).RoleCE);
    const float weapon = float(GetDRWeaponLevelNew(WeaponInfo.WeaponId, WeaponInfo.WeaponLevel).WeaponCE);
    int power = int(WeaponInfo.WeaponStarFactor * weapon + RoleStarFactor * role);
    for (const VONewRoleSkillInfo& skill : SkillInfoList) {
        if (skill.IsUnlock) power += skill.SkillCE;
    }
    return int((1 + GetRelicCombatpowerAddition(RoleId)) * float(power));
}

// Looks at the weapon's skill first, then at the hero's, and fails if neither matches. The
// reference points into this object, so it must not outlive it or a change to SkillInfoList.
const VONewRoleSkillInfo& VONewRoleInfo::GetSkillInfoBySkillGroup(int skillGroup) const
{
    if (WeaponInfo.SkillInfo.SkillId == skillGroup) return WeaponInfo.SkillInfo;
    for (const VONewRoleSkillInfo& skill : SkillInfoList) {
        if (skill.SkillId == skillGroup) return skill;
    }
    Fail("找不到对应的技能组skillGroup={0}的技能信息!", skillGroup);
}

std::vector<VONewRoleSkillInfo> VONewRoleInfo::GetAllSkillInfoList() const
{
    // Works on a copy and keeps locked and limited skills, unlike GetAllCanUseSkillInfoList.
    auto all = SkillInfoList;
    all.push_back(WeaponInfo.SkillInfo);
    return all;
}

std::vector<VONewRoleSkillInfo> VONewRoleInfo::GetAllCanUseSkillInfoList() const
{
    std::vector<VONewRoleSkillInfo> usable;
    for (const VONewRoleSkillInfo& skill : SkillInfoList) {
        if (skill.IsUnlock && !skill.IsLimit) usable.push_back(skill);
    }
    // The weapon's skill is added without a test of IsUnlock or IsLimit, so the result is never
    // empty.
    usable.push_back(WeaponInfo.SkillInfo);
    return usable;
}

void VONewRoleInfo::LimitBigSkill()
{
    // Using |= keeps limits that were set earlier. A limited skill still counts in combat power;
    // it is only left out of GetAllCanUseSkillInfoList. The weapon's skill is not touched.
    for (VONewRoleSkillInfo& skill : SkillInfoList) skill.IsLimit |= skill.SkillType == SkillType::Ultimate;
}

// Keeps a pointer to the received states inside the saved record, so that record must outlive this
// view, and later changes to the states show through. The reward list is fixed at construction
// with one skill point per state: 3 states give 3 rewards.
VOBreakthroughRewardInfo::VOBreakthroughRewardInfo(const DBBreakthroughRewardInfo& saved)
    : RoleId(saved.RoleId), BreakthroughTime(saved.BreakthroughTime),
      BreakthroughRewardReceivedState(&saved.BreakthroughRewardReceivedState),
      BreakthroughRewardList(saved.BreakthroughRewardReceivedState.size(),
                             VOItemInfo(ItemIdEnum::ROLE_SKILL_POINT, 1))
{}

}
