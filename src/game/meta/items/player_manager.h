#pragma once
#include "game/save/records/progress_records.h"
#include "game/save/reward_data.h"
#include "game/save/saved_feature.h"

#include <deque>
#include <memory>

namespace game {

struct VONewRoleInfo;

struct VOPlayer {
    int PlayerId = 0;
    std::string PlayerNickName, PlayerIcon;
    int PlayerExp = 0, PlayerExpMax = 0, PlayerLevel = 0;
    int TaskLevel = 0, VipLevel = 0;
    OrderedMap<int, int> RecruitLevelDict; // key: card group; value: recruiting level
};

// The rewards of a player level, as the level page shows them.
struct VOPlayerLevelRewardInfo {
    int Id = 0;
    int RewardType = 0; // values: see LevelReward
    int State = 0;      // values: see RewardState
    int PlayerLevel = 0, LevelUpExp = 0;
    std::string StageLevelCondition;    // player level, not stage, that gives the reward, as text
    std::vector<VOUIItemInfo> ItemInfo; // one or two items that the player level grants
    std::shared_ptr<VONewRoleInfo> RoleInfo;
    int FunctionId = 0; // feature that the player level unlocks or upgrades
};

struct VOPlayerUpgradeReward { // a hero or feature from a level-up, not an item
    int LevelId = 0, RewardId = 0;
    int RewardType = 0; // values: see LevelReward
};

struct VOPlayerUpgradeTipData {
    int OrgLevel = 0, Level = 0;
    std::vector<VOPlayerUpgradeReward> Rewards;
    CommonGetRewardFormData Granted; // heroes that this level-up has already granted: they only have to be shown
    std::function<void()> CloseCallback = {};
};

struct DBPlayerLevelUpEvent : DBResponseEvent {
    int OriginPlayerLevel = 0, CurrentPlayerLevel = 0;
    std::vector<VOPlayerUpgradeReward> Rewards;
};
struct DBPlayerExpUpdateEvent : DBResponseEvent {};
struct DBPlayerLevelRewardReceiveEvent : DBResponseEvent {
    int PlayerLevel = 0;
    CommonGetRewardFormData GetRewardFormData;
};

// The player's account: level, experience and level rewards.
class PlayerManager : public SavedFeature<PlayerSave> {
public:
    PlayerManager();

    VOPlayer GetPlayerInfo() const;
    int GetPlayerLevel() const; // at most the highest level of the tables; 0: no save is loaded yet
    bool IsMaxPlayerLevel() const;
    void AddPlayerExp(int addExp); // at the highest level, experience that would fill the bar is discarded entirely
    // Grants the items of a level; fires DBPlayerLevelRewardReceiveEvent.
    void ReceivePlayerLevelReward(int playerLevel);
    bool CheckHasReward() const;
    std::vector<VOPlayerLevelRewardInfo> GetPlayerLevelRewardInfoList() const; // without level 1, which has no reward
    const DBPlayerLevelRewardInfo* GetDBPlayerLvRewardInfo(int playerLevel) const;

    const std::string& GetAPIUserId() const { return m_Saved.APIUserId; }
    void SetAPIUserId(const std::string& id); // also restarts the count of days since registration
    DateTime RegisterTime() const { return m_Saved.RegisterTime; }

    std::deque<VOPlayerUpgradeTipData> VoPlayerUpgradeTipData; // level-ups that the lobby has not shown yet

private:
    void CreateData() override;
    void OnLoaded() override;
    void Subscribe() override;
    void UpdatePlayerLevel(int addExp);
    void UpdateRecruitLevel();
    void UpdateTaskLevel();
};

}
