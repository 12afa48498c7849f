/*
 * Checks, applies and pays for single upgrade steps of a hero or the hero's weapon, and announces
 * the outcome with events. The public upgrade methods differ in their kind, wording and event;
 * PerformUpgrade does the work for them, asking CheckUpgrade first and then changing the saved
 * record. GrowthOfRole and GrowthOfWeapon bring different table rows into one Growth, so the rules
 * are written once for both. PowerGain runs the same step on a copy to predict its effect.
 */
#include "engine/app/texts.h"
#include "game/core/engine_names.h"
#include "game/core/enums/states.h"
#include "game/core/form_ids.h"
#include "game/data/cell_readers.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/weapons.h"
#include "game/data/tables.h"
#include "game/lobby/go_to.h"
#include "game/meta/function_unlock.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/heroes/role_formula.h"
#include "game/meta/items/item_manager.h"
#include "game/save/views/role_view.h"

#include <algorithm>

// Upgrades of heroes and weapons. Both follow the same rules: they gain levels up to a limit that their stars set,
// some levels need a breakthrough, and each star consists of several phases.
namespace game {

using engine::Text;

namespace {

// Current state, limits and costs of a hero or weapon.
struct Growth {
    int Level, Star, Phase;
    int LevelLimit, StarLimit;
    bool NeedsBreakThrough;
    std::vector<Reward> LevelCosts, StarCosts;
};

std::vector<Reward> StarCosts(int fragment, int count, std::vector<Reward> others)
{
    // The fragments must stay in front: the report in PerformUpgrade takes the first cost of a
    // star upgrade as the fragments paid.
    others.insert(others.begin(), {ItemReward, fragment, count});
    return others;
}

Growth GrowthOfRole(const DBNewRoleInfo& role)
{
    const DRNewRoleBase& base = GetDRRoleBaseNew(role.roleId);
    const DRNewRoleLevel& level = GetDRRoleLevelByRoleNew(role.roleId, role.roleLevel);
    const DRNewRoleStar& star = GetDRRoleStarByRoleNew(role.roleId, role.roleStar, role.roleStarPhase);
    // The level limit is the smaller of what the star allows and the hero's own maximum: a star
    // limit of 40 with a maximum of 30 gives 30. The costs belong to the step that leaves the
    // current level or phase.
    return {role.roleLevel,
            role.roleStar,
            role.roleStarPhase,
            std::min(star.RoleLeveLimit, base.RoleLevel.at(1)),
            base.RoleStar.at(1),
            level.LevelWay == LevelWay::Breakthrough,
            ReadCosts(level, level.RoleLevelCost),
            StarCosts(base.RoleFragment, star.RoleStarCostFirst, ReadCosts(star, star.RoleStarCostSecond))};
}

Growth GrowthOfWeapon(const DBNewWeaponInfo& weapon)
{
    const DRNewWeaponBase& base = GetDRWeaponBaseNew(weapon.weaponId);
    const DRNewWeaponLevel& level = GetDRWeaponLevelNew(weapon.weaponId, weapon.weaponLevel);
    const DRNewWeaponStar& star =
        GetDRWeaponStarByRoleNew(weapon.weaponId, weapon.weaponStar, weapon.weaponStarPhase);
    // Filled by position, as in GrowthOfRole. A new member of Growth has to be added at the same
    // place in both.
    return {weapon.weaponLevel,
            weapon.weaponStar,
            weapon.weaponStarPhase,
            std::min(star.WeaponLeveLimit, base.WeaponLevel.at(1)),
            base.WeaponStar.at(1),
            level.LevelWay == LevelWay::Breakthrough,
            ReadCosts(level, level.WeaponLevelCost),
            StarCosts(base.WeaponFragment, star.WeaponStarCostFirst, ReadCosts(star, star.WeaponStarCostSecond))};
}

// Shows where the player can get the first missing item.
void ShowMissing(const std::vector<Reward>& costs)
{
    const Reward* first = The<ItemManager>().FindMissing(costs);
    // With nothing missing, the pointer is null and nothing is shown.
    if (first) RequireItems(ItemIdEnum(first->Id), first->Count, {UIFormId::RoleEquipCultivateForm});
}

}

// Tests the conditions from the most basic to the cheapest to fix: weapon function, ownership,
// limits, breakthrough, items. PropInsufficient therefore means that only items are missing, and
// PerformUpgrade relies on that.
RoleTryUpResultEnum NewRoleManager::CheckUpgrade(int roleId, UpgradeKind upgrade, std::string& message) const
{
    using enum RoleTryUpResultEnum;
    message.clear();
    // Relies on the order of UpgradeKind: the weapon kinds start at WeaponLevel, and the hero
    // kinds come before it.
    const bool isWeapon = upgrade >= WeaponLevel, isStar = upgrade == RoleStar || upgrade == WeaponStar;
    // Sets the message and picks the result for a hero or a weapon. The message can be empty, so
    // callers have to go by the result.
    const auto refuse = [&](Result role, Result weapon, std::string why) {
        message = std::move(why);
        return isWeapon ? weapon : role;
    };
    if (isWeapon && !IsUnlocked(Function::Weapon))
        return refuse(None, WeaponLock, upgrade == WeaponLevel ? "武器养成未解锁" : "");
    const DBNewRoleInfo* role = GetDBRoleInfo(roleId);
    if (!role) return refuse(RoleLock, RoleLock, upgrade == RoleLevel ? "" : "角色未解锁！");

    const Growth growth = isWeapon ? GrowthOfWeapon(*role->weaponInfo) : GrowthOfRole(*role);
    if (isStar) {
        // The last step to a star sets the phase back to 0, so a finished hero has the highest
        // star and phase 0.
        if (growth.Star >= growth.StarLimit && growth.Phase == 0)
            return refuse(RoleStarLimit, WeaponStarLimit, Text("text_role_1_prompt_starmax"));
    } else {
        // Comes before the breakthrough test: at the limit, the player is told to raise the star
        // first, even if the level also needs a breakthrough.
        if (growth.Level >= growth.LevelLimit)
            return refuse(RoleLevelLimit, WeaponLevelLimit, Text("text_role_1_prompt_starup"));
        const bool isBreak = upgrade == RoleBreak || upgrade == WeaponBreak;
        // A level accepts either a breakthrough or a normal step, never both. This and the next
        // test refuse the wrong one.
        if (isBreak && !growth.NeedsBreakThrough)
            return refuse(RoleNeedLevelUp, WeaponNeedLevelUp, isWeapon ? "" : "Role Can't Be Strong！");
        if (!isBreak && growth.NeedsBreakThrough) return refuse(RoleNeddBreakThrough, WeaponNeedBreakThrough, "");
    }
    std::string missing;
    if (IsItemListEnough(isStar ? growth.StarCosts : growth.LevelCosts, missing)) return Success;
    return refuse(PropInsufficient, PropInsufficient, Text("text_role_1_prompt_lackitem", missing));
}

RoleLevels NewRoleManager::LevelsOf(int roleId) const
{
    const DBNewRoleInfo* role = GetDBRoleInfo(roleId);
    // A hero that is not owned gives default levels, so a refusal can be built for it as well.
    if (!role) return {};
    const DBNewWeaponInfo& weapon = *role->weaponInfo;
    RoleLevels reached{role->roleLevel,    role->roleStar,    role->roleStarPhase,
                       weapon.weaponLevel, weapon.weaponStar, weapon.weaponStarPhase};
    // Takes the highest skill level, whether or not the skill is unlocked.
    for (const DBNewSkillInfo& skill : role->roleSkillInfoList)
        reached.MaxSkill = std::max(reached.MaxSkill, skill.skillLevel);
    return reached;
}

// Raises the record by one step without checks, costs or saving; those are up to the caller. A
// breakthrough counts as a level, just like a normal step.
void NewRoleManager::ApplyUpgrade(DBNewRoleInfo& hero, UpgradeKind upgrade)
{
    DBNewWeaponInfo& weapon = *hero.weaponInfo;
    const bool isWeapon = upgrade >= WeaponLevel, isStar = upgrade == RoleStar || upgrade == WeaponStar;
    int& star = isWeapon ? weapon.weaponStar : hero.roleStar;
    int& phase = isWeapon ? weapon.weaponStarPhase : hero.roleStarPhase;
    if (!isStar) {
        ++(isWeapon ? weapon.weaponLevel : hero.roleLevel);
    } else if (++phase == (isWeapon ? GameConfig().WEAPON_MAX_STAR_PHASE : GameConfig().ROLE_MAX_STAR_PHASE)) {
        // With a maximum of 5 phases, the step from phase 4 reaches 5, so the star rises by one
        // and the phase starts again at 0.
        ++star;
        phase = 0;
    }
    // Runs last, because the skills have to be checked against the new level and star.
    CheckSkillLevelData(hero);
}

int NewRoleManager::PowerGain(int roleId, UpgradeKind upgrade)
{
    // The hero must be owned, as the pointer is used without a test.
    const DBNewRoleInfo& now = *GetDBRoleInfo(roleId);
    DBNewRoleInfo next = now;
    // Copying the hero copies only the shared pointer. Without a weapon of its own, the forecast
    // would upgrade the player's real weapon.
    next.weaponInfo = std::make_shared<DBNewWeaponInfo>(*now.weaponInfo);
    ApplyUpgrade(next, upgrade);
    return VONewRoleInfo(next).RoleCE - VONewRoleInfo(now).RoleCE;
}

DBRoleGrowthEvent NewRoleManager::PerformUpgrade(int roleId, UpgradeKind upgrade, const std::string& reason)
{
    std::string message;
    const Result result = CheckUpgrade(roleId, upgrade, message);
    // Taken before anything changes, so that listeners can compare the old state with the new one.
    const auto before = GetRoleInfo(roleId);
    const DBRoleGrowthEvent refusal{{DBResponseResultEnum::FAILURE, message}, roleId, LevelsOf(roleId), before};
    // Only these two results go on. Both imply that the hero is owned, which the dereference below
    // depends on.
    if (result != Result::Success && result != Result::PropInsufficient) return refusal;

    DBNewRoleInfo& role = *GetDBRoleInfo(roleId);
    DBNewWeaponInfo& weapon = *role.weaponInfo;
    const bool isWeapon = upgrade >= WeaponLevel, isStar = upgrade == RoleStar || upgrade == WeaponStar;
    // Must be read before ApplyUpgrade; afterwards the tables would give the costs of the
    // following step.
    const Growth growth = isWeapon ? GrowthOfWeapon(weapon) : GrowthOfRole(role);
    const auto& costs = isStar ? growth.StarCosts : growth.LevelCosts;
    if (result == Result::PropInsufficient) {
        // Besides refusing, shows the player where to get the first missing item.
        ShowMissing(costs);
        return refusal;
    }

    // Lives until the method returns and so spans the upgrade, the save and the payment.
    const DBService::Transaction purchase;
    ApplyUpgrade(role, upgrade);
    // Read after ApplyUpgrade, so the report carries the values just reached.
    const int level = isWeapon ? weapon.weaponLevel : role.roleLevel;
    const int star = isWeapon ? weapon.weaponStar : role.roleStar;
    const int phase = isWeapon ? weapon.weaponStarPhase : role.roleStarPhase;
    ActivateBreakthroughReward(role);
    Save();
    const std::string name = isWeapon ? "武器" + Text("text_name_weapon_" + std::to_string(weapon.weaponId))
                                      : "英雄" + Text("text_name_role_" + std::to_string(roleId));
    The<ItemManager>().Pay(costs, name + reason);
    Fire(CultivateReport{isWeapon ? CultivateReport::Weapon : CultivateReport::Role,
                         isStar ? CultivateReport::Star : CultivateReport::Level,
                         // For a star upgrade, the statistics list only the fragments paid.
                         isStar ? std::vector{costs.front()} : costs, roleId, isWeapon ? weapon.weaponId : roleId,
                         isStar ? star : level, isStar ? phase : -1});
    const std::string done = isWeapon ? "武器" + reason + "成功！"
                             : isStar ? "角色升星成功！"
                                      : "角色升级成功！roleId=" + std::to_string(roleId);
    return {{DBResponseResultEnum::SUCCESS, done}, roleId, LevelsOf(roleId), before};
}

bool NewRoleManager::IsRoleNeedBreakThrough(int roleId) const
{
    // The hero must be owned; there is no test for null here or in the method for weapons.
    return GrowthOfRole(*GetDBRoleInfo(roleId)).NeedsBreakThrough;
}

bool NewRoleManager::IsWeaponNeedBreakThrough(int roleId) const
{
    return GrowthOfWeapon(*GetDBRoleInfo(roleId)->weaponInfo).NeedsBreakThrough;
}

void NewRoleManager::RoleLevelUpOnce(int roleId)
{
    // The event is fired for refusals too, so listeners have to look at ResponseResult.
    Fire(DBRoleLevelUpEvent{PerformUpgrade(roleId, RoleLevel, "升级")});
}

void NewRoleManager::RoleBreakThrough(int roleId)
{
    const DBNewRoleInfo* role = GetDBRoleInfo(roleId);
    // Read before the upgrade, because the skill is named in the row of the level being left.
    // After a success, roleLevel would point to the next row.
    const int skillId = role ? GetDRRoleLevelByRoleNew(roleId, role->roleLevel).SkillGroup : 0;
    const DBNewSkillInfo* skill = skillId > 0 ? GetDBRoleSkillInfo(roleId, skillId) : nullptr;
    // Kept as a value: `skill` points into the saved record, which the upgrade may change.
    const bool wasOpen = skill && skill->isUnlock;
    DBRoleBreakThroughEvent event{PerformUpgrade(roleId, RoleBreak, "突破")};
    if (event.ResponseResult == DBResponseResultEnum::SUCCESS) {
        event.SkillId = skillId;
        // A skill that was found locked before counts as unlocked now. An open skill, or a level
        // without one, is reported as RaisesSkill.
        event.SkillHandleType = skill && !wasOpen ? event.UnlocksSkill : event.RaisesSkill;
        const auto& skills = role->roleSkillInfoList;
        // `role` points to the live record, so this counts the skills after the upgrade. A count
        // of 1 tells listeners that this is the hero's first open skill.
        const auto open = std::count_if(skills.begin(), skills.end(), [](const auto& item) { return item.isUnlock; });
        if (event.SkillHandleType == event.UnlocksSkill)
            Fire(DBRoleSkillUnlockEvent{
                {DBResponseResultEnum::SUCCESS, "角色技能解锁！"}, roleId, skillId, open == 1});
    }
    Fire(event);
}

void NewRoleManager::RoleStarUpOnce(int roleId)
{
    DBRoleStarUpEvent event{PerformUpgrade(roleId, RoleStar, "升星")};
    // True only if the step completed a star. Steps that merely raise the phase succeed with IsUp
    // false.
    event.IsUp = event.ResponseResult == DBResponseResultEnum::SUCCESS && event.Role.RoleStarPhase == 0;
    // There may be no earlier state; then PrevAttrInfo keeps its default.
    if (event.NewPrevRoleInfo) event.PrevAttrInfo = RoleFormula::GetRoleTotalAttributeInfo(*event.NewPrevRoleInfo);
    Fire(event);
}

void NewRoleManager::WeaponLevelUp(int roleId)
{
    // The number tells listeners of this shared event which step was made: 1 for a level, 2 for a
    // breakthrough.
    Fire(DBRoleWeaponLevelUpEvent{PerformUpgrade(roleId, WeaponLevel, "升级"), 1});
}
void NewRoleManager::WeaponBreakThrough(int roleId)
{
    Fire(DBRoleWeaponLevelUpEvent{PerformUpgrade(roleId, WeaponBreak, "突破"), 2});
}
void NewRoleManager::WeaponStarUp(int roleId)
{
    Fire(DBRoleWeaponStarUpEvent{PerformUpgrade(roleId, WeaponStar, "升星")});
}

}
