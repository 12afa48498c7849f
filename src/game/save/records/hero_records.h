/*
 * Holds the saved state of heroes, with their skills, weapon and breakthrough rewards, of the team
 * line-ups, and of chips. NewRoleSave and ChipSystemSave are the outermost records and contain the
 * others. Each record's Fields names its members for the archive, so a member missing there is not
 * part of the save, and a changed string no longer matches existing files.
 */
#pragma once
#include "engine/base/fields.h"

namespace game {

using engine::Archive;
using engine::OrderedMap;

struct DBNewSkillInfo {
    bool isUnlock = false;
    // Reordering RoleSkill would attach saved levels to other skills.
    int skillIndex = 0; // index in DRNewRoleBase::RoleSkill
    int skillLevel = 0;
    void Fields(Archive& a) { a("isUnlock", isUnlock)("skillIndex", skillIndex)("skillLevel", skillLevel); }
};

struct DBNewWeaponInfo {
    int weaponId = 0, weaponLevel = 0, weaponStar = 0, weaponStarPhase = 0;
    void Fields(Archive& a)
    {
        a("weaponId", weaponId)("weaponLevel", weaponLevel)("weaponStar", weaponStar);
        a("weaponStarPhase", weaponStarPhase);
    }
};

struct DBNewRoleInfo {
    int roleId = 0, roleLevel = 0, roleStar = 0;
    int roleStarPhase = 0; // upgrade step within the star
    std::vector<DBNewSkillInfo> roleSkillInfoList;
    // Null until assigned. Copies of this record share one weapon, so a change through one copy
    // shows in the other.
    std::shared_ptr<DBNewWeaponInfo> weaponInfo;
    void Fields(Archive& a)
    {
        a("roleId", roleId)("roleLevel", roleLevel)("roleStar", roleStar)("roleStarPhase", roleStarPhase);
        a("roleSkillInfoList", roleSkillInfoList)("weaponInfo", weaponInfo);
    }
};

struct DBBreakthroughRewardInfo {
    int RoleId = 0;
    int BreakthroughTime = 0;                         // index of the next breakthrough reward to activate
    // Since 0 means collected, elements added by a plain resize would count as collected; new ones
    // need an explicit 2.
    std::vector<int> BreakthroughRewardReceivedState; // 2: not activated yet, 1: ready to collect, 0: collected
    void Fields(Archive& a)
    {
        a("RoleId", RoleId)("BreakthroughTime", BreakthroughTime);
        a("BreakthroughRewardReceivedState", BreakthroughRewardReceivedState);
    }
};

struct NewRoleSave {
    OrderedMap<int, DBNewRoleInfo> RoleInfoDict;                                       // key: hero id
    // Position matters: in {5, 0, 7} hero 7 stands third, and erasing the 0 would move him to
    // second.
    std::vector<int> CurrentTeamRoleIdList, FirstTeamRoleIdList, SecondTeamRoleIdList; // hero ids; 0: empty position
    OrderedMap<int, DBBreakthroughRewardInfo> BreakthroughRewardInfoDic;
    std::vector<int> DifficultyCurrentTeamRoleIdList;
    void Fields(Archive& a)
    {
        a("RoleInfoDict", RoleInfoDict)("CurrentTeamRoleIdList", CurrentTeamRoleIdList);
        a("FirstTeamRoleIdList", FirstTeamRoleIdList)("SecondTeamRoleIdList", SecondTeamRoleIdList);
        a("BreakthroughRewardInfoDic", BreakthroughRewardInfoDic);
        a("DifficultyCurrentTeamRoleIdList", DifficultyCurrentTeamRoleIdList);
    }
};

struct DBChipInfo {
    int SkillId = 0, ChipId = 0;
    bool IsBuy = false, IsEquipment = false;
    void Fields(Archive& a) { a("SkillId", SkillId)("ChipId", ChipId)("IsBuy", IsBuy)("IsEquipment", IsEquipment); }
};

struct DBChipSystemInfo {
    std::vector<DBChipInfo> ChipInfos;
    void Fields(Archive& a) { a("ChipInfos", ChipInfos); }
};

struct ChipSystemSave {
    // This extra level is part of the saved layout: the list lies under chipSystemInfo, then
    // ChipInfos.
    DBChipSystemInfo chipSystemInfo;
    void Fields(Archive& a) { a("chipSystemInfo", chipSystemInfo); }
};

}
