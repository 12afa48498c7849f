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

// The player's heroes and their teams: 0 the current one, 1 and 2 those of the story, 3 that of hard stages.
class NewRoleManager : public SavedFeature<NewRoleSave> {
public:
    NewRoleManager();

    bool IsRoleUnLock(int roleId) const { return m_Saved.RoleInfoDict.Has(roleId); } // owned
    DBNewRoleInfo* GetDBRoleInfo(int roleId); // none: not owned, or the tables do not know him as he was saved
    const DBNewRoleInfo* GetDBRoleInfo(int roleId) const
    {
        return const_cast<NewRoleManager*>(this)->GetDBRoleInfo(roleId);
    }
    const DRNewRoleStar* GetDrRoleStar(int roleId) const;        // where an owned hero stands
    const DRNewWeaponStar* GetDrWeaponStar(int roleId) const;    // and his weapon
    DBNewSkillInfo* GetDBRoleSkillInfo(int roleId, int skillId); // none: not his, or he is not owned
    const DBNewSkillInfo* GetDBRoleSkillInfo(int roleId, int skillId) const
    {
        return const_cast<NewRoleManager*>(this)->GetDBRoleSkillInfo(roleId, skillId);
    }
    bool IsRoleStarLimit(int roleId) const; // owned, and no star is left to win
    int GetRoleAttack(int roleId) const;    // combat power of an owned hero, without his skills
    // Whether the bag covers all costs (ReadCosts); if not, `missing` is the name of the first that it does not.
    bool IsItemListEnough(const std::vector<Reward>& costs, std::string& missing) const;
    int GetUnlockRoleInfoCount() const { return int(GetUnlockIds().size()); }
    int GetLv40UnlockRoleCount() const;
    int GetLv40WeaponCount() const;

    // Views, made anew at each call
    std::shared_ptr<VONewRoleInfo> GetRoleInfo(int roleId) const;       // owned or not; none: no such hero
    std::shared_ptr<VONewRoleInfo> GetUnlockRoleInfo(int roleId) const; // none: not owned
    std::shared_ptr<VONewRoleInfo> GetLockRoleInfo(int roleId) const;
    std::vector<VONewRoleInfo> GetUnlockRoleInfoList() const; // in the order in which they came
    std::vector<VONewRoleInfo> GetLockRoleInfoList() const;
    const std::vector<int>& GetAllRoleId() const; // of all usable heroes

    void RewardRoleUnlock(int roleId, const std::string& reason); // owned: refused by event
    void RoleGet(int roleId, const std::string& reason);          // owned: fragments
    bool CheckRoleUnLuck(int roleId, std::string& message) const; // he can be had for diamonds, now
    bool RoleUnlock(int roleId);                                  // for diamonds
    std::vector<int> GetNewRoleIdList;                            // gained in this run and not yet looked at

    // Growth, a step at a time. The checks change nothing and say what is in the way; the steps answer by event. Who
    // is short of something is shown what it is.
    using Result = RoleTryUpResultEnum;
    Result IsCanRoleLevelUp(int roleId, std::string& message) const { return Try(roleId, RoleLevel, message); }
    Result IsCanRoleBreakThrough(int roleId, std::string& message) const { return Try(roleId, RoleBreak, message); }
    Result IsCanRoleStarUp(int roleId, std::string& message) const { return Try(roleId, RoleStar, message); }
    Result IsCanWeaponLevelUp(int roleId, std::string& message) const { return Try(roleId, WeaponLevel, message); }
    Result IsCanWeaponBreakThrough(int roleId, std::string& message) const
    {
        return Try(roleId, WeaponBreak, message);
    }
    Result IsCanWeaponStarUp(int roleId, std::string& message) const { return Try(roleId, WeaponStar, message); }
    bool IsRoleNeedBreakThrough(int roleId) const; // owned: the next step is one
    bool IsWeaponNeedBreakThrough(int roleId) const;
    void RoleLevelUpOnce(int roleId);
    void RoleBreakThrough(int roleId); // may open a skill
    void RoleStarUpOnce(int roleId);
    void WeaponLevelUp(int roleId);
    void WeaponBreakThrough(int roleId);
    void WeaponStarUp(int roleId);

    // Skills: breakthroughs open them, item 6004 improves them, diamonds take that back.
    bool IsRoleSkillUnlock(int roleId, int skillId) const;
    bool IsRoleSkillLevelLimit(int roleId, int skillId) const;
    // What the next level asks for; "" when nothing is in the way but its price. The dot and the button ask the same.
    bool IsCanRoleSkillLevelUp(int roleId, int skillId, std::string& message) const;
    bool IsCanRoleSkillUp(int roleId, int skillId) const; // its price is there too
    bool RoleSkillLevelUp(int roleId, int skillId);
    int GetSkillRefund(int roleId, int skillId) const; // what its levels have cost
    void RoleSkillReSet(int roleId, int skillId);      // to level 1, without chips

    // A reward for each breakthrough, nine at most
    VOBreakthroughRewardInfo GetRoleBreakthroughRewardInfo(int roleId);
    bool HasBreakthroughReward(int roleId) const;          // one waits
    void ReceiveBreakthroughReward(int roleId, int index); // if that one waits, all that do

    // Teams
    HeroTeam GetTeam(int teamIndex);
    bool IsInTeam(int roleId, int teamIndex) { return GetTeam(teamIndex).Has(roleId); }
    bool IsTeamFull(int teamIndex, int limit = HeroTeam::Places) { return GetTeam(teamIndex).IsFull(limit); }
    bool IsTeamEmpty(int teamIndex) { return GetTeam(teamIndex).IsEmpty(); }
    bool AddToTeam(int roleId, int teamIndex); // a refusal says why in its event
    void RemoveFromTeam(int roleId, int teamIndex);
    void ResetCurrentTeamOrder(int teamIndex); // closes the gaps
    void ResetCurrentTeam(int teamIndex, const std::vector<int>& without);
    void ResetCurrentTeam(int teamIndex, int limit);
    std::vector<std::shared_ptr<VONewRoleInfo>> GetCurrentTeamRoleInfoList(int teamIndex); // none for an empty place
    std::vector<VONewRoleInfo> GetAllInTeamRoleInfoList();        // of teams 0, 1 and 2, each hero once
    std::vector<VONewRoleInfo> GetAllInTeamRoleInfoByStoryList(); // of teams 1 and 2

private:
    void Complete() override;
    void Listen() override;
    void RoleUnlock(int roleId, const std::string& reason);
    enum Step { RoleLevel, RoleBreak, RoleStar, WeaponLevel, WeaponBreak, WeaponStar };
    Result Try(int roleId, Step step, std::string& message) const;
    DBRoleGrowthEvent Take(int roleId, Step step, const std::string& reason);
    void Advance(DBNewRoleInfo& hero, Step step);
    int PowerGain(int roleId, Step step); // of an owned hero
    RoleReached Reached(int roleId) const;
    // What his passed breakthroughs give: after each load, and after each step.
    void CheckSkillLevelData(DBNewRoleInfo& hero);
    void ActivateBreakthroughReward(const DBNewRoleInfo& hero);
    std::vector<int> GetUnlockIds() const; // without those that no table knows: they stay in the file
    std::vector<VONewRoleInfo> InTeams(std::initializer_list<int> teams);
    mutable std::vector<int> m_AllRoleId;
    std::vector<int> m_Unknown; // owned, but the tables lack a row that he needs
};

}
