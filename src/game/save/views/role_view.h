#pragma once
#include "game/save/views/item_view.h"

#include <memory>
#include <vector>

// Heroes, their skills and weapons, with all data that forms and battles need. The data comes from a save or from
// given levels, from the tables and from the texts in the player's language. Later changes do not affect it.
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
    int SkillId = 0; // value of SkillGroup in the table NewRoleSkill
    int SkillLevel = 0;
    int OtherLevel = 0;  // skill levels added by the relics that the hero wears
    int SkillUnlock = 0; // hero level that unlocks the skill
    int SkillType = 0;   // values: see SkillType
    std::string SkillName, SkillIcon, SkillDesc;
    const game::DRNewRoleSkill* DRRoleSkill = nullptr; // row for SkillLevel + OtherLevel
    bool IsLimit = false;                              // true: the skill cannot be used in this battle
    int SkillCE = 0;                                   // combat power of the skill and its chips

    VONewRoleSkillInfo() = default;
    VONewRoleSkillInfo(const DBNewSkillInfo& saved, int skillUnlock, int skillId, int roleId);
    // `isMax` true: the skill is unlocked and has its highest level; false: it is locked and has level 1.
    VONewRoleSkillInfo(int skillId, int skillUnlock, int roleId, bool isMax);
    VONewRoleSkillInfo(int skillId, int skillLevel, int skillUnlock, bool isUnlock, int roleId);

private:
    void InitData();
    int m_RoleId = 0; // hero with this skill; 0: a weapon's skill
};

struct VONewWeaponInfo {
    int WeaponId = 0;
    std::vector<int> WeaponAssetId; // model ids, one per hand
    int WeaponLevel = 0, WeaponStar = 0, WeaponStarPhase = 0;
    float WeaponStarFactor = 0;
    std::string WeaponName, WeaponIcon;
    int WeaponMinLevel = 0, WeaponMaxLevel = 0, WeaponMinStar = 0, WeaponMaxStar = 0;
    int WeaponFragment = 0;
    VONewRoleSkillInfo SkillInfo;
    const DRNewWeaponFeature* WeaponFeature = nullptr;           // how the weapon shoots
    std::vector<VOItemInfo> UpgradeItemList, RisingStarItemList; // costs of the next level and star

    VONewWeaponInfo() = default;
    explicit VONewWeaponInfo(const DBNewWeaponInfo& saved);
    VONewWeaponInfo(int weaponId, int weaponLevel, int weaponStar, int weaponStarPhase = 0);
    explicit VONewWeaponInfo(int weaponId, bool isMax = false); // isMax: highest level and star, otherwise the lowest
    std::string GetWeaponDesc(int roleId) const;

private:
    void InitData(bool isMax);
};

struct VONewRoleInfo {
    int RoleId = 0;
    std::string RoleName;
    int RoleProfession = 0;
    std::string RoleIcon, RoleImage, RoleVertan; // RoleVertan: an animated picture
    int RoleLevel = 0, RoleMinLevel = 0;
    int RoleMaxLevel = 0; // highest level with the current stars
    int RoleStar = 0;
    float RoleStarFactor = 0;
    int RoleMinStar = 0, RoleMaxStar = 0, RoleStarPhase = 0;
    int RoleFragment = 0; // item id of the hero's fragments
    std::string RoleFragmentIcon;
    int RolePieceUnlock = 0, RoleTransformPiece = 0;
    std::string RoleProfessionImage, RoleStarImage, LocationCareer;
    int RoleCE = 0;                                                               // combat power of the hero
    std::vector<VOItemInfo> UpgradeItemList, RisingStarItemList, SkillUpItemList; // costs of the next upgrade
    std::vector<VONewRoleSkillInfo> SkillInfoList;
    VONewWeaponInfo WeaponInfo;
    bool IsNewGain = false;
    std::shared_ptr<RoleComposeSkillData> ComposeSkillData; // skills kept when two heroes merge in battle
    int UnlockType = 0;

    VONewRoleInfo() = default;
    explicit VONewRoleInfo(const DBNewRoleInfo& saved);
    explicit VONewRoleInfo(int roleId); // creates a hero that the player does not own yet
    VONewRoleInfo(int roleId, int roleLevel, int roleStar, int weaponLevel, int weaponStar, int skillLevel);
    VONewRoleInfo(int roleId, bool isMax); // isMax: highest level and star, otherwise the lowest

    int CalculateRoleCE() const;
    const VONewRoleSkillInfo& GetSkillInfoBySkillGroup(int skillGroup) const; // throws if the hero has no such skill
    std::vector<VONewRoleSkillInfo> GetAllSkillInfoList() const;              // the weapon's skill is last
    std::vector<VONewRoleSkillInfo> GetAllCanUseSkillInfoList() const;
    void LimitBigSkill(); // disables the ultimate skills
    void SetNew(bool isNew) { IsNewGain = isNew; }
    void SetRoleLevel(int level) { RoleLevel = level; } // keeps the combat power, costs and skills of the old level
    void SetUpgradeItemList(int roleId, int roleLevel, int star, int starPhase);

private:
    void InitData();
};

struct VOBreakthroughRewardInfo {
    int RoleId = 0, BreakthroughTime = 0;
    // Points to the saved record, so that it also shows rewards collected later.
    const std::vector<int>* BreakthroughRewardReceivedState = nullptr;
    std::vector<VOItemInfo> BreakthroughRewardList; // one item per entry of BreakthroughRewardReceivedState

    VOBreakthroughRewardInfo() = default;
    explicit VOBreakthroughRewardInfo(const DBBreakthroughRewardInfo& saved);
};

}
