#pragma once
#include "game/data/tables.h"

#include <vector>

// Relics, relic boxes and relic slots, with the data that forms show.
namespace game {

struct DBNewRoleInfo;
struct DBRelicBoxInfo;
struct DBRelicGridInfo;
struct DRRelicStarLevelLib;
struct DRRelicTalentLib;

struct VORelicItemInfo {
    int Id = 0, RelicType = 0, Quality = 0;
    int RoleId = 0; // hero who can wear the relic
    int Star = 0;
    std::vector<int> RoleAndTalentId; // the hero's id, followed by the talent ids

    VORelicItemInfo() = default;
    explicit VORelicItemInfo(const DRRelicStarLevelLib& row);
    explicit VORelicItemInfo(int relicId);
};

struct VOBagRelicItemInfo { // one relic of the player; equal relics have one object each
    VORelicItemInfo RelicItem;
    bool ShowWearTip = false; // true: a hero wears this copy of the relic
};

struct VORelicPropertyInfo {
    VORelicItemInfo RelicItem;
    int CombatPower = 0, LevelUpConsume = 0;
    std::vector<int> PropertyKey;
    std::vector<float> PropertyValue; // percent, in the order of PropertyKey

    VORelicPropertyInfo() = default;
    explicit VORelicPropertyInfo(const VORelicItemInfo& relic);
};

struct VORelicLevelUpInfo {
    VORelicItemInfo CurrentRelicInfo;
    std::vector<int> CurrentPropertyKey;
    std::vector<float> CurrentPropertyValue;
    VORelicItemInfo NextRelicInfo;
    std::vector<int> NextPropertyKey;
    std::vector<float> NextPropertyValue;
    int HaveNumber = 0, LevelUpConsume = 0;

    VORelicLevelUpInfo() = default;
    VORelicLevelUpInfo(const VORelicPropertyInfo& current, int haveNumber); // throws if the relic has no next level
};

struct VORelicGetPopupInfo { // relics won from a box or by merging
    int KeyId = 0;           // key that opened the box; 0: no box
    std::vector<VORelicItemInfo> RelicList;
    enum { FromBox, Merged };
    int PanelStatus = FromBox;
};

struct VORelicPokedexInfo {
    int RelicQuality = 0;
    std::vector<VORelicItemInfo> Relic;
};

// ---- Relic boxes

constexpr int CopperKeyId = 6001, SilverKeyId = 6002, GoldKeyId = 6003; // ids of the keys that open relic boxes

struct VORelicFormInfo {
    int BoxLevel = 0, TotalLevel = 0;
    int CurrentExp = 0, TotalExp = 0; // experience in this box level; experience needed for the next, 0: last level
    int NormalBoxKeyNumber = 0, AdvancedBoxKeyNumber = 0, NobleBoxKeyNumber = 0;

    VORelicFormInfo() = default;
    explicit VORelicFormInfo(const DBRelicBoxInfo& saved);
};

struct VORelicBoxLevelRewardInfo {
    int BoxId = 0, BoxLevel = 0;
    enum { Taken, Ready, NotReached };
    int RewardStatus = Taken;

    VORelicBoxLevelRewardInfo(int boxId, int level, const DBRelicBoxInfo& saved);
};

// ---- Heroes and their relic slots

struct VORelicRoleInfo {
    int RoleId = 0, RoleProfession = 0, RoleLevel = 0, RoleStar = 0;

    VORelicRoleInfo() = default;
    explicit VORelicRoleInfo(const DBNewRoleInfo& saved);
};

struct VORelicGridInfo {
    int GridId = 0;
    int GridStatus = 0;                     // values: see DBRelicGridInfo::State
    int UnlockLevel = 0, UnlockDiamond = 0; // requirements of a locked slot
    VORelicItemInfo RelicInfo;

    explicit VORelicGridInfo(const DBRelicGridInfo& saved);
};

struct VORelicTalentItemInfo {
    RelicTalentTypeEnum RelicTalenType = {};
    int CurrentNumber = 0, TotalNumber = 0; // worn relics with this talent, and how many its highest step needs
    void AddNumber() { ++CurrentNumber; }
};

struct VORelicWearInfo {
    std::vector<VORelicTalentItemInfo> AllRelicTalent;
    std::vector<VORelicGridInfo> GridList;

    VORelicWearInfo() = default;
    explicit VORelicWearInfo(const std::vector<DBRelicGridInfo>& saved);
};

struct VORelicTalentAddition {
    int TargetNumber = 0;
    float Addition = 0;
    bool Achieve = false;
};

struct VORelicTalentPopupInfo {
    RelicTalentTypeEnum RelicTalentType = {};
    std::vector<VORelicTalentAddition> AdditionList;

    VORelicTalentPopupInfo() = default;
    VORelicTalentPopupInfo(RowList<DRRelicTalentLib> steps, int worn);
};

}
