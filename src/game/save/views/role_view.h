#pragma once
#include "game/save/views/item_view.h"

#include <memory>
#include <vector>

// Heroes, their skills and weapons as forms and battles see them: joined from the saved record or given levels, the
// tables and the player's language. They do not follow later changes.
namespace game {

struct DBBreakthroughRewardInfo;
struct DBNewRoleInfo;
struct DBNewSkillInfo;
struct DBNewWeaponInfo;
struct DRNewRoleSkill;
struct DRNewWeaponFeature;
struct RoleComposeSkillData;

struct VONewRoleSkillInfo {
    bool IsUnlock = false;
    int SkillId = 0; // the group of its rows
    int SkillLevel = 0;
    int OtherLevel = 0;  // added by the relics that the hero wears
    int SkillUnlock = 0; // the hero's level that opens it
    int SkillType = 0;   // see SkillType
    std::string SkillName, SkillIcon, SkillDesc;
    const game::DRNewRoleSkill* DRRoleSkill = nullptr; // at the level that counts
    bool IsLimit = false;                              // not used in this battle
    int SkillCE = 0;                                   // combat power, its chips included

    VONewRoleSkillInfo() = default;
    VONewRoleSkillInfo(const DBNewSkillInfo& saved, int skillUnlock, int skillId, int roleId);
    // `isMax` true: unlocked at the highest level; false: locked at the first.
    VONewRoleSkillInfo(int skillId, int skillUnlock, int roleId, bool isMax);
    VONewRoleSkillInfo(int skillId, int skillLevel, int skillUnlock, bool isUnlock, int roleId);

private:
    void InitData();
    int m_RoleId = 0; // 0: a weapon's
};

struct VONewWeaponInfo {
    int WeaponId = 0;
    std::vector<int> WeaponAssetId; // models, one for each hand
    int WeaponLevel = 0, WeaponStar = 0, WeaponStarPhase = 0;
    float WeaponStarFactor = 0;
    std::string WeaponName, WeaponIcon;
    int WeaponMinLevel = 0, WeaponMaxLevel = 0, WeaponMinStar = 0, WeaponMaxStar = 0;
    int WeaponFragment = 0;
    VONewRoleSkillInfo SkillInfo;
    const DRNewWeaponFeature* WeaponFeature = nullptr;           // how it shoots
    std::vector<VOItemInfo> UpgradeItemList, RisingStarItemList; // costs of the next level and star

    VONewWeaponInfo() = default;
    explicit VONewWeaponInfo(const DBNewWeaponInfo& saved);
    VONewWeaponInfo(int weaponId, int weaponLevel, int weaponStar, int weaponStarPhase = 0);
    explicit VONewWeaponInfo(int weaponId, bool isMax = false); // at the first or the last level and star
    std::string GetWeaponDesc(int roleId) const;

private:
    void InitData(bool isMax);
};

struct VONewRoleInfo {
    int RoleId = 0;
    std::string RoleName;
    int RoleProfession = 0;
    std::string RoleIcon, RoleImage, RoleVertan; // the last one moves
    int RoleLevel = 0, RoleMinLevel = 0;
    int RoleMaxLevel = 0; // at this star
    int RoleStar = 0;
    float RoleStarFactor = 0;
    int RoleMinStar = 0, RoleMaxStar = 0, RoleStarPhase = 0;
    int RoleFragment = 0; // the item
    std::string RoleFragmentIcon;
    int RolePieceUnlock = 0, RoleTransformPiece = 0;
    std::string RoleProfessionImage, RoleStarImage, LocationCareer;
    int RoleCE = 0;                                                               // combat power
    std::vector<VOItemInfo> UpgradeItemList, RisingStarItemList, SkillUpItemList; // costs of the next step
    std::vector<VONewRoleSkillInfo> SkillInfoList;
    VONewWeaponInfo WeaponInfo;
    bool IsNewGain = false;
    std::shared_ptr<RoleComposeSkillData> ComposeSkillData; // what heroes that merge in battle hand on
    int UnlockType = 0;

    VONewRoleInfo() = default;
    explicit VONewRoleInfo(const DBNewRoleInfo& saved);
    explicit VONewRoleInfo(int roleId); // not owned yet
    VONewRoleInfo(int roleId, int roleLevel, int roleStar, int weaponLevel, int weaponStar, int skillLevel);
    VONewRoleInfo(int roleId, bool isMax); // at the top of level and star

    int CalculateRoleCE() const;
    const VONewRoleSkillInfo& GetSkillInfoBySkillGroup(int skillGroup) const; // missing: an error
    std::vector<VONewRoleSkillInfo> GetAllSkillInfoList() const;              // the weapon's last
    std::vector<VONewRoleSkillInfo> GetAllCanUseSkillInfoList() const;
    void LimitBigSkill(); // no ultimates in this battle
    void SetNew(bool isNew) { IsNewGain = isNew; }
    void SetRoleLevel(int level) { RoleLevel = level; } // that alone
    void SetUpgradeItemList(int roleId, int roleLevel, int star, int starPhase);

private:
    void InitData();
};

struct VOBreakthroughRewardInfo {
    int RoleId = 0, BreakthroughTime = 0;
    // The record's own list, so it shows what has been taken meanwhile.
    const std::vector<int>* BreakthroughRewardReceivedState = nullptr;
    std::vector<VOItemInfo> BreakthroughRewardList; // one for each state

    VOBreakthroughRewardInfo() = default;
    explicit VOBreakthroughRewardInfo(const DBBreakthroughRewardInfo& saved);
};

}
