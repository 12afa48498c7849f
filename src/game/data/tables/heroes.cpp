/*
 * Looks up rows for roles, their levels, stars and skills, and for weapons and skill chips. Most
 * searches by several fields call Need, which raises an error naming the keys, because later code
 * cannot go on without the row. Searches that return a pointer or an index instead report a miss
 * to the caller as null or -1. Role and weapon data meet in one place, where a role is found
 * through the fragment of its weapon. The skill lookup first limits the level with
 * GetRoleSkillLevelMax, so both share one idea of the highest level.
 */
#include "game/data/rows/heroes.h"
#include "engine/base/lists.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/weapons.h"
#include "game/data/tables.h"
#include "game/data/tables/require_rows.h"

namespace game {

const DRNewRoleBase& GetDRRoleBaseNew(int id) { return Rows<DRNewRoleBase>().Get(id); }
RowList<DRNewRoleBase> GetDRRoleBaseNewAll()
{
    return RequireRows(Rows<DRNewRoleBase>().All(), "New角色基础表.xlsx 中没找到数据！请检查！");
}
RowVector<DRNewRoleBase> GetDRRoleBaseCanUse()
{
    const auto& excluded = GameConfig().ROLE_LIST_NOT_USE;
    RowVector<DRNewRoleBase> rows;
    for (const auto* row : GetDRRoleBaseNewAll()) {
        // Keeps the table's order. The check for an empty table happens before this filter, so the
        // result can still be empty if every role is excluded.
        if (!engine::Contains(excluded, row->Id)) rows.push_back(row);
    }
    return rows;
}
const DRNewRoleBase& GetDRRoleBaseByFragIdNew(int roleFragId)
{
    return Rows<DRNewRoleBase>().Need<&DRNewRoleBase::RoleFragment>(
        "New角色基础表.xlsx 中没找到RoleFragment={0}的数据！请检查！", roleFragId);
}
// Expects the id of a weapon's fragment, not of the weapon. Follows each role's RoleWeapon to its
// weapon row and compares the fragment there, so it reads one weapon row for each role until it
// finds a match. The first match wins; null means that no role has such a weapon.
const DRNewRoleBase* GetDRRoleBaseByWeaponIdNew(int weaponFragId)
{
    for (const auto* row : Rows<DRNewRoleBase>().All()) {
        if (GetDRWeaponBaseNew(row->RoleWeapon).WeaponFragment == weaponFragId) return row;
    }
    return nullptr;
}

const DRNewRoleLevel& GetDRRoleLevelByRoleNew(int roleId, int roleLevel)
{
    return Rows<DRNewRoleLevel>().Need<&DRNewRoleLevel::RoleId, &DRNewRoleLevel::RoleLevel>(
        "New角色等级表.xlsx 中没找到roleId={0},roleLevel={1}的数据！请检查！", roleId, roleLevel);
}
RowList<DRNewRoleLevel> GetRoleLevelBySkill(int skillGroupId)
{
    return Rows<DRNewRoleLevel>().Where<&DRNewRoleLevel::SkillGroup>(skillGroupId);
}
RowList<DRNewRoleLevel> GetAllRoleLevel() { return Rows<DRNewRoleLevel>().All(); }
const DRNewRoleStar& GetDRRoleStarByRoleNew(int roleId, int roleStar, int roleStarPhase)
{
    return Rows<DRNewRoleStar>()
        .Need<&DRNewRoleStar::RoleId, &DRNewRoleStar::RoleStar, &DRNewRoleStar::RoleStarPhase>(
            "New角色星级表.xlsx 中没找到roleId={0},roleStar={1},roleStarPhase={2}的数据！请检查！", roleId, roleStar,
            roleStarPhase);
}
RowList<DRNewRoleStar> GetAllRoleStar() { return Rows<DRNewRoleStar>().All(); }
int GetRoleLevelLimitNew(int roleId, int roleStar, int roleStarPhase)
{
    // The limit belongs to the exact combination of star and phase, so a combination without a row
    // raises an error instead of giving a default limit.
    return GetDRRoleStarByRoleNew(roleId, roleStar, roleStarPhase).RoleLeveLimit;
}
// The limit is the second number of RoleStar; at() throws if the list is shorter.
int GetRoleStarLimitNew(int roleId) { return GetDRRoleBaseNew(roleId).RoleStar.at(1); }

RowList<DRNewRoleSkill> GetDRRoleSkills(int skillId)
{
    return RequireRows(Rows<DRNewRoleSkill>().Where<&DRNewRoleSkill::SkillGroup>(skillId),
                       "New角色技能表.xlsx 中没找到 SkillGroup={0} 的数据组！请检查！", skillId);
}
RowList<DRNewRoleSkill> GetAllDRRoleSkill() { return Rows<DRNewRoleSkill>().All(); }
// Returns the highest level among the rows before the first one marked IsOtherlevel. With levels
// 1, 2, 3 and then a marked 4, the result is 3. Rows after the mark are not looked at, so marked
// rows must come last in their group. An unknown group gives 0, whereas GetDRRoleSkills raises an
// error for it.
int GetRoleSkillLevelMax(int skillId)
{
    int highest = 0;
    for (const auto* row : Rows<DRNewRoleSkill>().Where<&DRNewRoleSkill::SkillGroup>(skillId)) {
        if (row->IsOtherlevel) break;
        highest = std::max(highest, row->SkillLevel);
    }
    return highest;
}
const DRNewRoleSkill* GetDRRoleSkillNew(int skillId, int skillLevel)
{
    // A level above the maximum gives the row of the maximum: if the highest level is 5, a request
    // for 7 returns level 5. There is no lower limit, so level 0 is searched as it is. Null if no
    // row fits.
    return Rows<DRNewRoleSkill>().Find<&DRNewRoleSkill::SkillGroup, &DRNewRoleSkill::SkillLevel>(
        skillId, std::min(skillLevel, GetRoleSkillLevelMax(skillId)));
}
int GetRoleSkillIndexById(int roleId, int skillId)
{
    const auto& skills = GetDRRoleBaseNew(roleId).RoleSkill;
    const auto found = std::find(skills.begin(), skills.end(), skillId);
    // The index counts from 0, so -1 cannot be confused with a position.
    return found == skills.end() ? -1 : int(found - skills.begin());
}

const DRNewWeaponBase& GetDRWeaponBaseNew(int id) { return Rows<DRNewWeaponBase>().Get(id); }
const DRNewWeaponLevel& GetDRWeaponLevelNew(int weaponId, int weaponLevel)
{
    return Rows<DRNewWeaponLevel>().Need<&DRNewWeaponLevel::WeaponId, &DRNewWeaponLevel::WeaponLevel>(
        "New武器等级表.xlsx 中没找到weaponId={0},weaponLevel={1}的数据！请检查！", weaponId, weaponLevel);
}
const DRNewWeaponStar& GetDRWeaponStarByRoleNew(int weaponId, int weaponStar, int weaponStarPhase)
{
    return Rows<DRNewWeaponStar>()
        .Need<&DRNewWeaponStar::WeaponId, &DRNewWeaponStar::WeaponStar, &DRNewWeaponStar::WeaponStarPhase>(
            "New武器星级表.xlsx 中没找到weaponId={0},weaponStar={1},weaponStarPhase={2}的数据！请检查！", weaponId,
            weaponStar, weaponStarPhase);
}
RowList<DRNewWeaponStar> GetAllDRNewWeaponStar() { return Rows<DRNewWeaponStar>().All(); }
const DRNewWeaponFeature& GetDRWeaponFeatureNew(int skillId, int skillLevel)
{
    return Rows<DRNewWeaponFeature>().Need<&DRNewWeaponFeature::SkillGroup, &DRNewWeaponFeature::SkillLevel>(
        "New武器特性表.xlsx 中没找到 skillGroup={0} skillLevel={1} 的数据！请检查！", skillId, skillLevel);
}

const DRSkillChipLib& GetOneChipsLib(int chipId) { return Rows<DRSkillChipLib>().Get(chipId); }
RowList<DRSkillChipLib> GetAllChipsLib() { return Rows<DRSkillChipLib>().All(); }

}
