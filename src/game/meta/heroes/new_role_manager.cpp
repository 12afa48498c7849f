/*
 * Owns the saved heroes and teams: it repairs them after loading, answers questions about them and
 * changes them. OnLoaded brings the save within what the tables allow and remembers what it
 * reduced or took out, and AddUnknown puts that back into the copy to be written, so older tables
 * do not destroy newer progress. Subscribe connects other parts of the game to these queries
 * through handlers and red-dot checks. Lookups go through GetDBRoleInfo, which hides heroes
 * without a table row. Methods that add heroes or edit teams change m_Saved first, then save, then
 * fire their event, so listeners see the new state.
 */
#include "game/meta/heroes/new_role_manager.h"

#include "engine/app/tables.h"
#include "engine/app/texts.h"
#include "game/battle/finish/finish_data.h"
#include "game/battle/queries.h"
#include "game/core/check_db.h"
#include "game/core/db_modules.h"
#include "game/core/engine_names.h"
#include "game/core/enums/items.h"
#include "game/core/enums/teams.h"
#include "game/core/queries.h"
#include "game/core/red_tags.h"
#include "game/core/test_component.h"
#include "game/data/cell_readers.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/weapons.h"
#include "game/data/tables.h"
#include "game/meta/function_unlock.h"
#include "game/meta/heroes/missing_heroes.h"
#include "game/meta/items/item_events.h"
#include "game/meta/items/item_manager.h"
#include "game/save/known_rows.h"
#include "game/save/views/role_view.h"

#include <algorithm>
#include <tuple>

namespace game {

namespace {

// Null if the tables lack the hero. Callers that dereference the result must have checked the id
// before, usually through GetDBRoleInfo.
const DRNewRoleBase* RowOf(int roleId) { return engine::Rows<DRNewRoleBase>().Find(roleId); }

// Cell 0 of the level and star ranges is the lowest value and cell 1 the highest, so a new weapon
// starts at the bottom with phase 0.
DBNewWeaponInfo FirstWeapon(int weaponId)
{
    const DRNewWeaponBase& weapon = GetDRWeaponBaseNew(weaponId);
    return {weaponId, weapon.WeaponLevel.at(0), weapon.WeaponStar.at(0), 0};
}

// A star is divided into phases and each combination has its own row, so all three values must
// match. This is why UseNearestLevels has to run before a newer save is looked up here.
const DRNewRoleStar* StarOf(const DBNewRoleInfo& hero)
{
    return engine::Rows<DRNewRoleStar>()
        .Find<&DRNewRoleStar::RoleId, &DRNewRoleStar::RoleStar, &DRNewRoleStar::RoleStarPhase>(
            hero.roleId, hero.roleStar, hero.roleStarPhase);
}

const DRNewWeaponStar* StarOf(const DBNewWeaponInfo& weapon)
{
    return engine::Rows<DRNewWeaponStar>()
        .Find<&DRNewWeaponStar::WeaponId, &DRNewWeaponStar::WeaponStar, &DRNewWeaponStar::WeaponStarPhase>(
            weapon.weaponId, weapon.weaponStar, weapon.weaponStarPhase);
}

// Takes the save as a parameter because the same mapping serves m_Saved and the copy that
// AddUnknown fills. The result is a reference into that save, so writing to it edits the team. An
// index other than the three named ones means the main team.
std::vector<int>& TeamOf(NewRoleSave& saved, int teamIndex)
{
    switch (teamIndex) {
    case TeamId::StoryGuards: return saved.FirstTeamRoleIdList;
    case TeamId::StorySearchers: return saved.SecondTeamRoleIdList;
    case TeamId::HardStages: return saved.DifficultyCurrentTeamRoleIdList;
    default: return saved.CurrentTeamRoleIdList;
    }
}

// Sets levels and stars that the tables do not have to the nearest ones. Returns true if that changed the hero.
bool UseNearestLevels(DBNewRoleInfo& hero)
{
    bool isChanged = false;
    // Clamps in place and notes whether the value was outside the range. With a range of 1 to 80,
    // a level of 95 becomes 80 and sets isChanged; a level of 80 stays and does not. The |= keeps
    // an earlier change from being forgotten.
    const auto limit = [&isChanged](int& value, int lowest, int highest) {
        isChanged |= value < lowest || value > highest;
        value = std::clamp(value, lowest, highest);
    };
    const DRNewRoleBase& row = *RowOf(hero.roleId);
    limit(hero.roleLevel, row.RoleLevel.at(0), row.RoleLevel.at(1));
    limit(hero.roleStar, row.RoleStar.at(0), row.RoleStar.at(1));
    const bool hasAllStars = hero.roleStar == row.RoleStar.at(1); // the highest star has no further phases
    // Must follow the clamping of the star, since the allowed phases depend on the result. If the
    // tables end at star 6, a saved star 7 with phase 3 first becomes star 6 and then phase 0.
    limit(hero.roleStarPhase, 0, hasAllStars ? 0 : GameConfig().ROLE_MAX_STAR_PHASE - 1);

    // The pointer must be set by now; OnLoaded creates a missing weapon before it calls this
    // function.
    DBNewWeaponInfo& weapon = *hero.weaponInfo;
    const DRNewWeaponBase& weaponRow = GetDRWeaponBaseNew(weapon.weaponId);
    limit(weapon.weaponLevel, weaponRow.WeaponLevel.at(0), weaponRow.WeaponLevel.at(1));
    limit(weapon.weaponStar, weaponRow.WeaponStar.at(0), weaponRow.WeaponStar.at(1));
    const bool hasAllWeaponStars = weapon.weaponStar == weaponRow.WeaponStar.at(1);
    limit(weapon.weaponStarPhase, 0, hasAllWeaponStars ? 0 : GameConfig().WEAPON_MAX_STAR_PHASE - 1);
    return isChanged;
}

}

NewRoleManager::NewRoleManager() : SavedFeature(Constant::DBModule::NewRole) {}

// Rebuilds the remembered lists from scratch, then repairs heroes before teams, because the team
// check relies on m_HeroesWithoutRows being complete.
void NewRoleManager::OnLoaded()
{
    m_HeroesWithoutRows.clear();
    m_HeroesAboveTables.clear();
    for (auto& [id, hero] : m_Saved.RoleInfoDict) {
        // The dictionary key decides which hero this is; the id inside the record is overwritten
        // to agree with it.
        hero.roleId = id;
        const DRNewRoleBase* row = FindRowOrLog<DRNewRoleBase>("hero", id);
        if (!row) {
            // The record stays in m_Saved, so it is written back unchanged. It skips the repairs
            // below because they need the table row.
            m_HeroesWithoutRows.push_back(id);
            continue;
        }
        if (!hero.weaponInfo) hero.weaponInfo = std::make_shared<DBNewWeaponInfo>(FirstWeapon(row->RoleWeapon));
        // The weapon follows the hero's row, even if the save names another one.
        hero.weaponInfo->weaponId = row->RoleWeapon;
        // Taken before the clamping, to keep the loaded values. Copying the hero copies only the
        // pointer to the weapon, so the weapon needs its own copy; otherwise clamping would change
        // the remembered values too.
        DBNewRoleInfo saved = hero;
        saved.weaponInfo = std::make_shared<DBNewWeaponInfo>(*hero.weaponInfo);
        if (UseNearestLevels(hero)) {
            m_HeroesAboveTables.push_back(std::move(saved));
            LogOnce(engine::Level::Warning, "hero {0}: saved level or star missing in the tables, using the nearest",
                    id);
        }
        // Both calls count breakthroughs by the hero's level, so they must come after the level
        // has been corrected.
        CheckSkillLevelData(hero);
        ActivateBreakthroughReward(hero);
    }
    The<CheckDBComponent>().CheckDataComplete(DBCheckDataEnum::CHECKROLESKILL, "技能DB数据校验完成");
    // A team must not hold a hero that the player cannot use, because no page could remove it.
    m_UnknownInTeams.clear();
    // Empties the positions of heroes that GetDBRoleInfo does not return. Owned heroes without a
    // row are remembered with team and position for AddUnknown; ids that the player does not own
    // at all are dropped for good.
    for (const int team : {TeamId::Main, TeamId::StoryGuards, TeamId::StorySearchers, TeamId::HardStages}) {
        for (int i = 0; i < HeroTeam::SlotCount; ++i) {
            const int id = GetTeam(team).HeroIdsBySlot()[size_t(i)];
            if (id == 0 || GetDBRoleInfo(id)) continue;
            if (Contains(m_HeroesWithoutRows, id)) m_UnknownInTeams.push_back({team, i, id});
            GetTeam(team).Remove(id);
        }
    }
}

// Works on the copy that gets written, not on m_Saved, so the running game keeps the reduced
// values while the file keeps the higher ones.
void NewRoleManager::AddUnknown(NewRoleSave& saved) const
{
    // The tuples hold references, so the assignment writes into the hero or weapon. Comparison
    // starts with the first element: star 3 phase 1 stays when star 2 phase 4 was loaded, but star
    // 3 phase 1 is replaced by a loaded star 3 phase 2.
    const auto raise = [](auto values, auto loaded) {
        if (values < loaded) values = loaded;
    };
    for (const DBNewRoleInfo& loaded : m_HeroesAboveTables) {
        DBNewRoleInfo& hero = *saved.RoleInfoDict.Find(loaded.roleId);
        hero.weaponInfo = std::make_shared<DBNewWeaponInfo>(*hero.weaponInfo); // the copy `saved` shares the weapon
        DBNewWeaponInfo &weapon = *hero.weaponInfo, &loadedWeapon = *loaded.weaponInfo;
        // Level and star are raised separately, because the player may have passed one loaded
        // value and not the other. A hero loaded at level 95 and limited to 80 is written as 95
        // again, even after a star upgrade.
        raise(std::tie(hero.roleLevel), std::tie(loaded.roleLevel));
        raise(std::tie(hero.roleStar, hero.roleStarPhase), std::tie(loaded.roleStar, loaded.roleStarPhase));
        raise(std::tie(weapon.weaponLevel), std::tie(loadedWeapon.weaponLevel));
        raise(std::tie(weapon.weaponStar, weapon.weaponStarPhase),
              std::tie(loadedWeapon.weaponStar, loadedWeapon.weaponStarPhase));
    }
    for (const auto& [team, position, hero] : m_UnknownInTeams) {
        int& index = TeamOf(saved, team).at(size_t(position));
        if (index == 0) index = hero; // otherwise the player has put another hero there
    }
}

// Registers the handlers and red-dot checks. They run later, so the lambdas capture by value
// whatever local data they need.
void NewRoleManager::Subscribe()
{
    game::IsRoleUnLock.SetHandler(m_Scope, [this](int roleId) { return IsRoleUnLock(roleId); });
    // The member function returns null for empty positions, which pages need. Users of this
    // handler get just the heroes, so the index in the list is no longer the team position.
    game::GetCurrentTeamRoleInfoList.SetHandler(m_Scope, [this](int teamIndex) {
        auto team = GetCurrentTeamRoleInfoList(teamIndex);
        std::erase(team, nullptr);
        return team;
    });
    game::GetUnlockRoleInfoList.SetHandler(m_Scope, [this] {
        std::vector<std::shared_ptr<VONewRoleInfo>> owned;
        for (const VONewRoleInfo& hero : GetUnlockRoleInfoList())
            owned.push_back(std::make_shared<VONewRoleInfo>(hero));
        return owned;
    });
    The<RedTags>().CheckRole(RedTagTypeEnum::GetNewRole, [this](int roleId) -> RedTags::CheckResult {
        return Contains(GetNewRoleIdList, roleId);
    });
    // IsUnlocked comes first, so no dot appears before the player has access to the hero function.
    // The message is required by CheckRoleUnLuck but not used here.
    The<RedTags>().CheckRole(RedTagTypeEnum::RoleUnlock, [this](int roleId) -> RedTags::CheckResult {
        std::string message;
        return IsUnlocked(Function::Role) && IsMissingHeroListed(roleId) && CheckRoleUnLuck(roleId, message);
    });
    The<RedTags>().CheckRole(RedTagTypeEnum::RoleReward, [this](int roleId) -> RedTags::CheckResult {
        return IsUnlocked(Function::Role) && HasBreakthroughReward(roleId);
    });
    // Relies on the three skill dots having consecutive enum values: index 2 is the value of
    // RoleSkillPanelItem1 plus 2. A hero with two skills fails the size check for index 2, which
    // must stand before the access to the list.
    for (const int index : {0, 1, 2}) {
        const auto dot = RedTagTypeEnum(int(RedTagTypeEnum::RoleSkillPanelItem1) + index);
        The<RedTags>().CheckRole(dot, [this, index](int roleId) -> RedTags::CheckResult {
            const Ints& skills = GetDRRoleBaseNew(roleId).RoleSkill;
            return IsUnlocked(Function::Role) && index < int(skills.size()) &&
                   IsCanRoleSkillUp(roleId, skills[size_t(index)]);
        });
    }
    // Links each upgrade to its red dot and to the defeat hint that recommends it. The array is
    // static because the handlers below still read it after Subscribe has returned.
    static constexpr std::tuple<RedTagTypeEnum, FailTitleType, UpgradeKind> upgrades[] = {
        {RedTagTypeEnum::LevelUp, FailTitleType::UpLevel, RoleLevel},
        {RedTagTypeEnum::Breakthrough, FailTitleType::UpSkill, RoleBreak},
        {RedTagTypeEnum::StarUp, FailTitleType::UpStar, RoleStar},
        {RedTagTypeEnum::WeaponUp, FailTitleType::WeaponUpLevel, WeaponLevel},
        {RedTagTypeEnum::WeaponBreakthrough, {}, WeaponBreak}, // this upgrade is never recommended after a defeat
        {RedTagTypeEnum::WeaponStarUp, FailTitleType::WeaponUpStar, WeaponStar}};
    const auto canUpgrade = [this](int roleId, UpgradeKind upgrade) {
        std::string message;
        return IsUnlocked(Function::Role) && CheckUpgrade(roleId, upgrade, message) == Result::Success;
    };
    for (const auto& [dot, title, upgrade] : upgrades)
        The<RedTags>().CheckRole(
            dot, [canUpgrade, upgrade](int roleId) -> RedTags::CheckResult { return canUpgrade(roleId, upgrade); });
    // Picks the hero whose possible upgrade adds the most combat power; on a tie the earlier one
    // in the list stays. With gains of 120, 300 and 300 the second hero is returned. The result is
    // 0 if the title has no upgrade or no hero can do it now.
    FindHeroToUpgrade.SetHandler(m_Scope, [this, canUpgrade](FailTitleType wanted, const std::vector<int>& heroes) {
        const auto* upgrade = std::find_if(std::begin(upgrades), std::end(upgrades),
                                           [wanted](const auto& item) { return std::get<1>(item) == wanted; });
        int best = 0, max = 0;
        for (const int hero : heroes) {
            if (upgrade == std::end(upgrades) || !canUpgrade(hero, std::get<2>(*upgrade))) continue;
            const int gain = PowerGain(hero, std::get<2>(*upgrade));
            // Testing best for 0 lets the first suitable hero in even when its gain is 0.
            if (best == 0 || gain > max) {
                best = hero;
                max = gain;
            }
        }
        return best;
    });
}

// Points into m_Saved, so changes made through it are saved with the next Save. IsRoleUnLock is
// true for an owned hero without a row while this returns null, so ownership alone does not permit
// dereferencing the result.
DBNewRoleInfo* NewRoleManager::GetDBRoleInfo(int roleId)
{
    const bool isKnown = !Contains(m_HeroesWithoutRows, roleId);
    return isKnown ? m_Saved.RoleInfoDict.Find(roleId) : nullptr;
}

const DRNewRoleStar* NewRoleManager::GetDrRoleStar(int roleId) const
{
    const DBNewRoleInfo* hero = GetDBRoleInfo(roleId);
    return hero ? StarOf(*hero) : nullptr;
}

const DRNewWeaponStar* NewRoleManager::GetDrWeaponStar(int roleId) const
{
    const DBNewRoleInfo* hero = GetDBRoleInfo(roleId);
    return hero ? StarOf(*hero->weaponInfo) : nullptr;
}

// At the highest star the phase is 0, the same rule that UseNearestLevels applies to loaded
// heroes. For a hero returned by GetDBRoleInfo the row exists, so RowOf needs no check.
bool NewRoleManager::IsRoleStarLimit(int roleId) const
{
    const DBNewRoleInfo* hero = GetDBRoleInfo(roleId);
    return hero && hero->roleStar >= RowOf(roleId)->RoleStar.back() && hero->roleStarPhase == 0;
}

// The save identifies a skill by its index in the hero's skill list, not by its id. The id is
// therefore translated first, and the records are searched by that index because their order in
// the save is not relied on.
DBNewSkillInfo* NewRoleManager::GetDBRoleSkillInfo(int roleId, int skillId)
{
    DBNewRoleInfo* hero = GetDBRoleInfo(roleId);
    if (!hero) return nullptr;
    const int index = GetRoleSkillIndexById(roleId, skillId);
    for (DBNewSkillInfo& skill : hero->roleSkillInfoList) {
        if (skill.skillIndex == index) return &skill;
    }
    return nullptr;
}

// Adds the weapon's and the hero's power, each times its star factor, then applies the relic bonus
// to the sum and cuts off the fraction. With a bonus of 0.5, a weapon of 100 at factor 1.5 and a
// hero of 300 at factor 2, the result is 1.5 * (150 + 600) = 1125.
int NewRoleManager::GetRoleAttack(int roleId) const
{
    const auto hero = GetUnlockRoleInfo(roleId);
    if (!hero) engine::Fail("该角色未解锁");
    const VONewWeaponInfo& weapon = hero->WeaponInfo;
    const float star = GetDRRoleStarByRoleNew(roleId, hero->RoleStar, hero->RoleStarPhase).RoleStarFactor;
    const auto role = float(GetDRRoleLevelByRoleNew(roleId, hero->RoleLevel).RoleCE);
    const auto weaponPower = float(GetDRWeaponLevelNew(weapon.WeaponId, weapon.WeaponLevel).WeaponCE);
    return int((1 + GetRelicCombatpowerAddition(roleId)) * (weapon.WeaponStarFactor * weaponPower + star * role));
}

bool NewRoleManager::IsItemListEnough(const std::vector<Reward>& costs, std::string& missing) const
{
    // A null result means that nothing is missing; the name is then cleared so that no old text
    // remains in the caller's string.
    const Reward* first = The<ItemManager>().FindMissing(costs);
    missing = first ? VOItemInfo(first->Id, 0).Name : "";
    return !first;
}

// Keeps only ids for which GetDBRoleInfo returns a record, so callers can dereference its result
// for these ids without a check.
std::vector<int> NewRoleManager::GetUnlockIds() const
{
    std::vector<int> ids;
    for (const auto& [id, hero] : m_Saved.RoleInfoDict) {
        if (GetDBRoleInfo(id)) ids.push_back(id);
    }
    return ids;
}

// Level 40 itself counts: 39 does not pass the test, 40 does.
int NewRoleManager::GetLv40UnlockRoleCount() const
{
    const auto ids = GetUnlockIds();
    return int(std::count_if(ids.begin(), ids.end(), [this](int id) { return GetDBRoleInfo(id)->roleLevel > 39; }));
}

int NewRoleManager::GetLv40WeaponCount() const
{
    const auto ids = GetUnlockIds();
    return int(std::count_if(ids.begin(), ids.end(),
                             [this](int id) { return GetDBRoleInfo(id)->weaponInfo->weaponLevel > 39; }));
}

// ---- Views

std::shared_ptr<VONewRoleInfo> NewRoleManager::GetUnlockRoleInfo(int roleId) const
{
    const DBNewRoleInfo* hero = GetDBRoleInfo(roleId);
    return hero ? std::make_shared<VONewRoleInfo>(*hero) : nullptr;
}

// Null for an owned hero and also for an id outside the list of usable heroes.
std::shared_ptr<VONewRoleInfo> NewRoleManager::GetLockRoleInfo(int roleId) const
{
    const bool isLocked = !IsRoleUnLock(roleId) && Contains(GetAllRoleId(), roleId);
    return isLocked ? std::make_shared<VONewRoleInfo>(roleId) : nullptr;
}

// An owned hero without a table row takes the first branch and gives null, like an unknown id.
std::shared_ptr<VONewRoleInfo> NewRoleManager::GetRoleInfo(int roleId) const
{
    return IsRoleUnLock(roleId) ? GetUnlockRoleInfo(roleId) : GetLockRoleInfo(roleId);
}

std::vector<VONewRoleInfo> NewRoleManager::GetUnlockRoleInfoList() const
{
    std::vector<VONewRoleInfo> list;
    for (const int id : GetUnlockIds()) list.emplace_back(*GetDBRoleInfo(id));
    return list;
}

std::vector<VONewRoleInfo> NewRoleManager::GetLockRoleInfoList() const
{
    std::vector<VONewRoleInfo> list;
    for (const int id : GetAllRoleId()) {
        if (!IsRoleUnLock(id)) list.emplace_back(id);
    }
    return list;
}

// Filled at the first call and kept afterwards, which is why the member is mutable. Later calls
// return the same list without reading the tables again.
const std::vector<int>& NewRoleManager::GetAllRoleId() const
{
    if (m_AllRoleId.empty()) {
        for (const DRNewRoleBase* row : GetDRRoleBaseCanUse()) m_AllRoleId.push_back(row->Id);
    }
    return m_AllRoleId;
}

// ---- New heroes

void NewRoleManager::RoleUnlock(int roleId, const std::string& reason)
{
    if (roleId < 1) engine::Fail("角色id不正确！");
    const DRNewRoleBase& row = engine::Rows<DRNewRoleBase>().Get(roleId);
    const bool isNew = !Contains(GetNewRoleIdList, roleId);
    // Must run before the hero is stored below. The very first hero of an empty save is not marked
    // as new; the second one is.
    if (isNew && !m_Saved.RoleInfoDict.IsEmpty()) GetNewRoleIdList.push_back(roleId);

    DBNewRoleInfo hero{roleId, row.RoleLevel.at(0), row.RoleStar.at(0)};
    // Both test switches must be on. The weapon still starts at its lowest level.
    if (IsOn(&Test::TestComponent::IsUnlockAllRoles) && IsOn(&Test::TestComponent::IsAllRoleMaxLevel)) {
        hero.roleLevel = row.RoleLevel.at(1);
        hero.roleStar = row.RoleStar.at(1);
    }
    hero.weaponInfo = std::make_shared<DBNewWeaponInfo>(FirstWeapon(row.RoleWeapon));
    // Needs the final level, because a hero created at the highest level has already passed
    // breakthroughs. It must also precede the storing, which moves the hero away.
    CheckSkillLevelData(hero);
    ActivateBreakthroughReward(hero);
    m_Saved.RoleInfoDict.Set(roleId, std::move(hero));
    // Handlers of the two events below can already find the hero as owned and saved.
    Save();
    Fire(ItemReport{true, roleId, 1, reason, ItemReport::Role});
    Fire(DBRoleUnlockEvent{{}, roleId});
}

void NewRoleManager::RewardRoleUnlock(int roleId, const std::string& reason)
{
    if (IsRoleUnLock(roleId))
        Fire(DBRoleUnlockEvent{{DBResponseResultEnum::FAILURE}, roleId});
    else
        RoleUnlock(roleId, reason);
}

// A duplicate becomes an amount of RoleTransformPiece of the hero's fragment item. The event with
// FAILURE from RewardRoleUnlock is not fired in that case.
void NewRoleManager::RoleGet(int roleId, const std::string& reason)
{
    if (!IsRoleUnLock(roleId)) return RewardRoleUnlock(roleId, reason);
    const DRNewRoleBase& row = engine::Rows<DRNewRoleBase>().Get(roleId);
    The<ItemManager>().AddItem(row.RoleFragment, row.RoleTransformPiece, reason);
}

// A price of 0 or less means that the hero is not for sale; the message then stays empty, as it
// does for an unknown id. The message has text for an owned hero or for too few diamonds.
bool NewRoleManager::CheckRoleUnLuck(int roleId, std::string& message) const
{
    message = IsRoleUnLock(roleId) ? "已解锁" : "";
    const DRNewRoleBase* row = RowOf(roleId);
    if (IsRoleUnLock(roleId) || !row || row->RolePieceUnlock <= 0) return false;
    const int diamond = int(ItemIdEnum::Diamond);
    if (The<ItemManager>().IsEnoughItem(diamond, row->RolePieceUnlock)) return true;
    message = engine::Text("text_role_1_prompt_lackitem", VOItemInfo(diamond, 0).Name);
    return false;
}

bool NewRoleManager::RoleUnlock(int roleId)
{
    std::string message;
    if (!CheckRoleUnLuck(roleId, message)) {
        Fire(DBRoleUnlockEvent{{DBResponseResultEnum::FAILURE, message}, roleId});
        return false;
    }
    // Adding the hero and taking the diamonds both happen while this transaction exists.
    // CheckRoleUnLuck has already made sure that the price can be paid.
    const DBService::Transaction purchase;
    const std::string reason = Format("角色{0}解锁消耗", roleId);
    RoleUnlock(roleId, reason);
    return The<ItemManager>().RemoveItem(ItemIdEnum::Diamond, RowOf(roleId)->RolePieceUnlock, reason);
}

// ---- Teams

HeroTeam NewRoleManager::GetTeam(int teamIndex) { return HeroTeam(TeamOf(m_Saved, teamIndex)); }

bool NewRoleManager::AddToTeam(int roleId, int teamIndex)
{
    // Works directly on the list inside m_Saved, so a successful Add has changed the save data
    // before Save is called.
    HeroTeam team = GetTeam(teamIndex);
    const auto refuse = [&](std::string why) {
        Fire(DBRoleAddTeamEvent{{DBResponseResultEnum::FAILURE, std::move(why)}, roleId, teamIndex});
        return false;
    };
    if (!IsRoleUnLock(roleId)) return refuse(Format("roleId={0}角色未解锁！", roleId));
    if (team.Has(roleId)) return refuse(Format("roleId={0}角色已经在编队中！", roleId));
    // Ownership and duplicates are ruled out above, so a refusal by Add is reported as a full
    // team.
    if (!team.Add(roleId)) return refuse(engine::Text("text_chapter_2_prompt_reachlimit"));
    Save(false);
    Fire(DBRoleAddTeamEvent{{DBResponseResultEnum::SUCCESS, Format("{0}加入编队成功！", roleId)}, roleId, teamIndex});
    return true;
}

void NewRoleManager::RemoveFromTeam(int roleId, int teamIndex)
{
    if (!GetTeam(teamIndex).Remove(roleId))
        return Fire(DBRoleRemoveTeamEvent{{DBResponseResultEnum::FAILURE, "角色未在编队中，无法下阵！"}, roleId});
    Save();
    Fire(DBRoleRemoveTeamEvent{{DBResponseResultEnum::SUCCESS, "角色下阵成功！"}, roleId});
}

// Saves only if the order really changed, as do the two functions below.
void NewRoleManager::ResetCurrentTeamOrder(int teamIndex)
{
    if (GetTeam(teamIndex).RemoveGaps()) Save(false);
}

void NewRoleManager::ResetCurrentTeam(int teamIndex, const std::vector<int>& without)
{
    bool isChanged = false;
    // The |= evaluates Remove for every id, even after one has succeeded; a short-circuiting ||
    // would stop at the first hero removed.
    for (const int id : without) isChanged |= GetTeam(teamIndex).Remove(id);
    if (isChanged) Save(false);
}

void NewRoleManager::ResetCurrentTeam(int teamIndex, int limit)
{
    if (GetTeam(teamIndex).Truncate(limit)) Save(false);
}

// An empty position has id 0, which no hero owns, so it gives null and the index in the result
// stays equal to the team position.
std::vector<std::shared_ptr<VONewRoleInfo>> NewRoleManager::GetCurrentTeamRoleInfoList(int teamIndex)
{
    std::vector<std::shared_ptr<VONewRoleInfo>> team;
    for (const int id : GetTeam(teamIndex).HeroIdsBySlot()) team.push_back(GetUnlockRoleInfo(id));
    return team;
}

// Lists heroes in the order of teams and positions and skips repeats by id. Teams of 5, empty, 7
// and of 7, 9 give 5, 7, 9.
std::vector<VONewRoleInfo> NewRoleManager::HeroesInTeams(std::initializer_list<int> teams)
{
    std::vector<VONewRoleInfo> all;
    for (const int team : teams) {
        for (const auto& hero : GetCurrentTeamRoleInfoList(team)) {
            const bool isIn = hero && std::any_of(all.begin(), all.end(),
                                                  [&](const auto& item) { return item.RoleId == hero->RoleId; });
            if (hero && !isIn) all.push_back(*hero);
        }
    }
    return all;
}

// The team for hard stages is left out.
std::vector<VONewRoleInfo> NewRoleManager::GetAllInTeamRoleInfoList()
{
    return HeroesInTeams({TeamId::Main, TeamId::StoryGuards, TeamId::StorySearchers});
}
std::vector<VONewRoleInfo> NewRoleManager::GetAllInTeamRoleInfoByStoryList()
{
    return HeroesInTeams({TeamId::StoryGuards, TeamId::StorySearchers});
}

}
