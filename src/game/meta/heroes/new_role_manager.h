#pragma once
#include "game/meta/heroes/hero_team.h"
#include "game/meta/heroes/role_events.h"
#include "game/save/records/hero_records.h"
#include "game/save/saved_feature.h"

#include <memory>
#include <vector>

namespace game {

struct DRNewRoleStar;
struct DRNewWeaponStar;
struct VOBreakthroughRewardInfo;
struct VONewWeaponInfo;
enum class RoleTryUpResultEnum;

// Keeps the player's heroes and their teams. Team 0 is the main team, 1 and 2 are for story stages, 3 is for hard
// stages.
class NewRoleManager : public SavedFeature<NewRoleSave> {
public:
    NewRoleManager();

    // True if the player owns the hero.
    bool IsRoleUnLock(int roleId) const { return m_Saved.RoleInfoDict.Has(roleId); }
    DBNewRoleInfo* GetDBRoleInfo(int roleId); // null: not owned, or not in the tables
    const DBNewRoleInfo* GetDBRoleInfo(int roleId) const
    {
        return const_cast<NewRoleManager*>(this)->GetDBRoleInfo(roleId);
    }
    const DRNewRoleStar* GetDrRoleStar(int roleId) const;        // row of an owned hero's current star
    const DRNewWeaponStar* GetDrWeaponStar(int roleId) const;    // row of the weapon's current star
    DBNewSkillInfo* GetDBRoleSkillInfo(int roleId, int skillId); // null: hero not owned, or not this hero's skill
    const DBNewSkillInfo* GetDBRoleSkillInfo(int roleId, int skillId) const
    {
        return const_cast<NewRoleManager*>(this)->GetDBRoleSkillInfo(roleId, skillId);
    }
    bool IsRoleStarLimit(int roleId) const; // true if the hero is owned and has all stars
    int GetRoleAttack(int roleId) const;    // combat power, not attack, of an owned hero; excludes skills
    // True if the player has all items; otherwise `missing` is the name of the first missing item. Expects costs that
    // ReadCosts returned.
    bool IsItemListEnough(const std::vector<Reward>& costs, std::string& missing) const;
    int GetUnlockRoleInfoCount() const { return int(GetUnlockIds().size()); }
    int GetLv40UnlockRoleCount() const;
    int GetLv40WeaponCount() const;

    // Data of heroes for pages, created at each call
    std::shared_ptr<VONewRoleInfo> GetRoleInfo(int roleId) const; // also for heroes not owned; null: no such hero
    std::shared_ptr<VONewRoleInfo> GetUnlockRoleInfo(int roleId) const; // null: not owned
    std::shared_ptr<VONewRoleInfo> GetLockRoleInfo(int roleId) const;
    std::vector<VONewRoleInfo> GetUnlockRoleInfoList() const; // owned heroes, in the order of receiving them
    std::vector<VONewRoleInfo> GetLockRoleInfoList() const;
    const std::vector<int>& GetAllRoleId() const; // all heroes of the game

    // Adds the hero; if already owned, only fires an event with FAILURE.
    void RewardRoleUnlock(int roleId, const std::string& reason);
    void RoleGet(int roleId, const std::string& reason); // adds the hero, or fragments if already owned
    // True if the player can buy the hero for diamonds now.
    bool CheckRoleUnLuck(int roleId, std::string& message) const;
    bool RoleUnlock(int roleId);       // buys the hero for diamonds; false: not possible
    std::vector<int> GetNewRoleIdList; // heroes received since the program started, but not viewed yet

    // Upgrades of heroes and weapons. IsCanRoleLevelUp and similar functions change nothing and return what prevents
    // the upgrade. RoleLevelUpOnce and similar functions do one upgrade and fire an event; if items are missing, they
    // show where to get them.
    using Result = RoleTryUpResultEnum;
    Result IsCanRoleLevelUp(int roleId, std::string& message) const
    {
        return CheckUpgrade(roleId, RoleLevel, message);
    }
    Result IsCanRoleBreakThrough(int roleId, std::string& message) const
    {
        return CheckUpgrade(roleId, RoleBreak, message);
    }
    Result IsCanRoleStarUp(int roleId, std::string& message) const { return CheckUpgrade(roleId, RoleStar, message); }
    Result IsCanWeaponLevelUp(int roleId, std::string& message) const
    {
        return CheckUpgrade(roleId, WeaponLevel, message);
    }
    Result IsCanWeaponBreakThrough(int roleId, std::string& message) const
    {
        return CheckUpgrade(roleId, WeaponBreak, message);
    }
    Result IsCanWeaponStarUp(int roleId, std::string& message) const
    {
        return CheckUpgrade(roleId, WeaponStar, message);
    }
    bool IsRoleNeedBreakThrough(int roleId) const; // true if an owned hero's next level needs a breakthrough
    bool IsWeaponNeedBreakThrough(int roleId) const;
    void RoleLevelUpOnce(int roleId);
    void RoleBreakThrough(int roleId); // the breakthrough can also unlock a skill
    void RoleStarUpOnce(int roleId);
    void WeaponLevelUp(int roleId);
    void WeaponBreakThrough(int roleId);
    void WeaponStarUp(int roleId);

    // Skills. Breakthroughs unlock them, item 6004 upgrades them, and diamonds reset them.
    bool IsRoleSkillUnlock(int roleId, int skillId) const;
    bool IsRoleSkillLevelLimit(int roleId, int skillId) const;
    // True if the skill is unlocked and below its highest level; otherwise `message` says why not. Ignores the price.
    bool IsCanRoleSkillLevelUp(int roleId, int skillId, std::string& message) const;
    // True if the player should upgrade the skill now: also checks the price and the number of worn relics. False if
    // relics already raise the skill to its highest level, although RoleSkillLevelUp still sells the level then.
    bool IsCanRoleSkillUp(int roleId, int skillId) const;
    bool RoleSkillLevelUp(int roleId, int skillId);
    int GetSkillRefund(int roleId, int skillId) const; // amount of item 6004 spent on the skill's levels
    void RoleSkillReSet(int roleId, int skillId);      // resets the skill to level 1 and removes its chips

    // Rewards for breakthroughs, up to nine for each hero
    VOBreakthroughRewardInfo GetRoleBreakthroughRewardInfo(int roleId);
    bool HasBreakthroughReward(int roleId) const;          // true if a reward is ready to collect
    void ReceiveBreakthroughReward(int roleId, int index); // collects all ready rewards if number `index` is ready

    // The player's teams
    HeroTeam GetTeam(int teamIndex);
    bool IsInTeam(int roleId, int teamIndex) { return GetTeam(teamIndex).Has(roleId); }
    bool IsTeamFull(int teamIndex, int limit = HeroTeam::SlotCount) { return GetTeam(teamIndex).IsFull(limit); }
    bool IsTeamEmpty(int teamIndex) { return GetTeam(teamIndex).IsEmpty(); }
    bool AddToTeam(int roleId, int teamIndex); // false: hero not added; the fired event has the reason
    void RemoveFromTeam(int roleId, int teamIndex);
    void ResetCurrentTeamOrder(int teamIndex); // closes gaps: moves the heroes to the first positions
    void ResetCurrentTeam(int teamIndex, const std::vector<int>& without);
    void ResetCurrentTeam(int teamIndex, int limit);
    // Returns the heroes of a team, with null for each empty position.
    std::vector<std::shared_ptr<VONewRoleInfo>> GetCurrentTeamRoleInfoList(int teamIndex);
    std::vector<VONewRoleInfo> GetAllInTeamRoleInfoList();        // heroes of teams 0, 1 and 2, each hero once
    std::vector<VONewRoleInfo> GetAllInTeamRoleInfoByStoryList(); // heroes of teams 1 and 2, each hero once

private:
    void OnLoaded() override;
    void AddUnknown(NewRoleSave& saved) const override;
    void Subscribe() override;
    void RoleUnlock(int roleId, const std::string& reason);
    enum UpgradeKind { RoleLevel, RoleBreak, RoleStar, WeaponLevel, WeaponBreak, WeaponStar };
    Result CheckUpgrade(int roleId, UpgradeKind upgrade, std::string& message) const;
    DBRoleGrowthEvent PerformUpgrade(int roleId, UpgradeKind upgrade, const std::string& reason);
    void ApplyUpgrade(DBNewRoleInfo& hero, UpgradeKind upgrade);
    int PowerGain(int roleId, UpgradeKind upgrade); // combat power that the upgrade would add to an owned hero
    RoleLevels LevelsOf(int roleId) const;
    // Unlocks the skills and rewards that the hero's breakthroughs grant. Called after each load and each upgrade.
    void CheckSkillLevelData(DBNewRoleInfo& hero);
    void ActivateBreakthroughReward(const DBNewRoleInfo& hero);
    std::vector<int> GetUnlockIds() const; // owned heroes; skips those that the tables no longer contain
    std::vector<VONewRoleInfo> HeroesInTeams(std::initializer_list<int> teams);
    mutable std::vector<int> m_AllRoleId;
    std::vector<int> m_HeroesWithoutRows; // owned heroes that the tables do not have
    // Owned heroes as loaded, if a newer release has saved them with levels or stars that the tables do not have.
    std::vector<DBNewRoleInfo> m_HeroesAboveTables;
    struct TeamPosition {
        int Team, Position, Hero;
    };
    std::vector<TeamPosition> m_UnknownInTeams; // saved team positions of heroes without rows
};

}
