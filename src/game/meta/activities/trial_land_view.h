#pragma once
#include "game/meta/mall/mall_views.h"
#include "game/save/records/activity_records.h"

#include <vector>

// Data for the pages of the trial tower.
namespace game {

struct DRRoadOfTrialStrategy;
struct DRRoadOfTrialTalentLib;
struct DRTrialLandRewardLib;

struct VOTrialLandInfo {
    int DailyID = 0; // id of the tower among the daily missions
    int CurrentLayer = 0, TotalLayer = 0;
    int CurrentChallengeNumber = 0, TotalChallengeNumber = 0; // runs started today; runs allowed per day
    bool Pass = false;                                        // true: top layer cleared, but next difficulty locked
    // Number and name of the stage that unlocks the next difficulty and its layers, such as "1-2 Corner Shop".
    std::string NextLayerUnlockStage;
    VOExchangePanelInfo ShopData;

    VOTrialLandInfo() = default;
    VOTrialLandInfo(const DBTrialLandInfo& saved, int totalChallenges, int dailyId);
};

struct VOTrialLandDailyRewardItemInfo {
    int Id = 0, Layer = 0;
    enum { Taken, Ready, NotReached };
    int Status = Taken;
    int GiftIconId = 0;
    std::vector<VOUIItemInfo> RewardInfo;

    VOTrialLandDailyRewardItemInfo(const DRTrialLandRewardLib& row, const DBTrialLandInfo& saved);
};
struct VOTrialLandDailyRewardInfo {
    std::vector<VOTrialLandDailyRewardItemInfo> DailyReward;
    int CurrentLayer = 0, TotalLayer = 0;
    bool HasReward = false; // true if a reward is ready to collect

    VOTrialLandDailyRewardInfo() = default;
    VOTrialLandDailyRewardInfo(const std::vector<const DRTrialLandRewardLib*>& rows, const DBTrialLandInfo& saved);
};

struct VOTrialLandHelpRewardItemInfo {
    int Id = 0, Layer = 0;
    int OriginalPrice = 0, CurrentPrice = 0; // in diamonds
    enum { NotReached, ForSale, SoldOut = 3 };
    int RewardStatus = NotReached;
    int Remaining = 0; // how often the player can still buy this reward
    std::vector<VOUIItemInfo> Reward;

    VOTrialLandHelpRewardItemInfo(const DRTrialLandRewardLib& row, const DBTrialLandInfo& saved);
};
struct VOTrialLandHelpRewardInfo {
    int HighestLayer = 0, TotalLayer = 0;
    std::vector<VOTrialLandHelpRewardItemInfo> Rewards;
    float Progress = 0; // 2.5: halfway from the second to the third milestone

    VOTrialLandHelpRewardInfo() = default;
    explicit VOTrialLandHelpRewardInfo(const DBTrialLandInfo& saved);
};

// One kind of enemy in a group that a layer offers: its id, and how many of these enemies the group has.
struct VOTrialLandMonsterInfo {
    int MonsterId = 0, MonsterNumber = 0;
};
struct VOTrialLandMonsterSelectInfo {
    int MonsterId = 0; // id of a row in RoadOfTrialEnemyLib
    int MonsterDifficulty = 0;
    int PlayerAttackValue = 0; // not used: the page gets the power of the player's team from RoleTalentManager
    std::vector<VOTrialLandMonsterInfo> Monsters;
    VOItemInfo Reward;
    int AttackValue = 0;

    VOTrialLandMonsterSelectInfo(const DRRoadOfTrialStrategy& row, float attackAddition);
};

struct VOTalentSelectCardInfo {
    int TalentId = 0, TalentIconId = 0, TalentRoleId = 0, TalentQuality = 0;
    float TalentAddition = 0;
    int Double = 0; // 1: the player can take the talent twice

    VOTalentSelectCardInfo() = default;
    explicit VOTalentSelectCardInfo(const DRRoadOfTrialTalentLib& row);
};
struct VOTalentSelectInfo {
    std::vector<int> RefreshRule; // price of each new talent offer; above 0: diamonds, 0: free, below 0: advert
    int DoubleRule = 0;           // price in diamonds for taking a talent twice; below 1: an advert
    std::vector<VOTalentSelectCardInfo> TalentList;
};

struct VORoleHaveTalentListInfo {
    int TalentId = 0, TalentIcon = 0, Quality = 0;
    int Number = 0; // how often the player has taken the talent
    float Addition = 0;
};
// Talents of one hero; RoleId 0: talents of the whole team.
struct VOTrialLandPauseInfo {
    int RoleId = 0;
    std::vector<VORoleHaveTalentListInfo> TalentList;

    void AddTalent(const DRRoadOfTrialTalentLib& row, int number);
};

}
