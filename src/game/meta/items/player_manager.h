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
    OrderedMap<int, int> RecruitLevelDict; // card group to recruiting level
};

// What a level brings, as the level road shows it.
struct VOPlayerLevelRewardInfo {
    int Id = 0;
    int RewardType = 0; // of LevelReward
    int State = 0;      // see RewardState
    int PlayerLevel = 0, LevelUpExp = 0;
    std::string StageLevelCondition;    // written on its node
    std::vector<VOUIItemInfo> ItemInfo; // one or two
    std::shared_ptr<VONewRoleInfo> RoleInfo;
    int FunctionId = 0; // a feature, or one whose level rises
};

struct VOPlayerUpgradeReward { // what a level brought beside items
    int LevelId = 0, RewardId = 0;
    int RewardType = 0; // of LevelReward
};

struct VOPlayerUpgradeTipData {
    int OrgLevel = 0, Level = 0;
    std::vector<VOPlayerUpgradeReward> Rewards;
    CommonGetRewardFormData Granted; // heroes: the player has them already
    std::function<void()> CloseCallback = {};
};

struct DBPlayerLevelUpEvent : DBResponseEvent {
    int OriginPlayerLevel = 0, CurrentPlayerLevel = 0;
    std::vector<VOPlayerUpgradeReward> Rewards;
    CommonGetRewardFormData Granted; // heroes, theirs already
};
struct DBPlayerExpUpdateEvent : DBResponseEvent {};
struct DBPlayerLevelRewardReceiveEvent : DBResponseEvent {
    int PlayerLevel = 0;
};

// The player's account: level, experience, and what the levels bring.
class PlayerManager : public SavedFeature<PlayerSave> {
public:
    PlayerManager();

    VOPlayer GetPlayerInfo() const;
    int GetPlayerLevel() const { return m_Saved.PlayerInfo.playerLevel; }
    bool IsMaxPlayerLevel() const;
    void AddPlayerExp(int addExp);                  // at the last level, what would fill the bar is dropped whole
    void ReceivePlayerLevelReward(int playerLevel); // the items of a level; answers by event
    bool CheckHasReward() const;
    std::vector<VOPlayerLevelRewardInfo> GetPlayerLevelRewardInfoList() const; // from level 2 up
    const DBPlayerLevelRewardInfo* GetDBPlayerLvRewardInfo(int playerLevel) const;

    const std::string& GetAPIUserId() const { return m_Saved.APIUserId; }
    void SetAPIUserId(const std::string& id); // the days since the registration count from now on
    DateTime RegisterTime() const { return m_Saved.RegisterTime; }

    std::deque<VOPlayerUpgradeTipData> VoPlayerUpgradeTipData; // level-ups that the lobby has not announced yet

private:
    void Create() override;
    void Complete() override;
    void Listen() override;
    void UpdatePlayerLevel(int addExp);
    void UpdateRecruitLevel();
    void UpdateTaskLevel();
};

}
