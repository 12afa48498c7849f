#pragma once
#include "game/save/records/activity_records.h"
#include "game/save/reward_data.h"
#include "game/save/saved_feature.h"
#include "game/save/views/daily_mission_view.h"

#include <optional>
#include <vector>

namespace game {

struct DRDailyMissionBase;

// Button that the page shows for a stage. The values are page numbers of the stage's row in the list.
enum class StageButton { Sweep, Challenge = 2, Locked = 4, AdSweep, Nothing, PaidSweep };

// A daily mission with its stages.
struct VODailyMissionInfo {
    int ID = 0;
    DailyMissionType Type = DailyMissionType::NONE;
    std::string Name, ItemIcon, ZhibiaoIcon; // ItemIcon: on the mission's card; ZhibiaoIcon: wide, on its page
    enum { Locked, Open, NeverOpens };
    int State = Locked;
    std::vector<int> StageList; // ids of passed stages
    int SweepTimes = 0, MaxSweepTimes = 0, AdsSweepTimes = 0;
    int UnlockPlayerLevel = 0;
    std::string UnlockStageStr;
    std::vector<int> BuyPriceList;
    std::vector<VOUIItemInfo> RewardList;
    std::vector<VODailyMissionStageInfo> DailyMissionStageInfoList; // in table order

    VODailyMissionInfo() = default;
    VODailyMissionInfo(const DBDailyMissionInfo& saved, const DRDailyMissionBase& row);

    const VODailyMissionStageInfo* NextStage() const; // next stage to win; null: all unlocked stages are passed
    // Returns which button the stage shows. The day's first sweep is free, further sweeps cost diamonds; both only
    // for the highest passed stage. After those, every passed stage can be swept by watching an advert.
    StageButton ButtonOf(size_t stage) const;
};

// Fired on a new day, when the sweeps are reset.
struct DBDailyMissionRefreshEvent : DBResponseEvent {};
struct DBDailyMissionSwipeEvent : DBResponseEvent {
    int DailyMissionId = 0, StageId = 0;
    CommonGetRewardFormData GetRewardFormData;
};
// The game never fires this event yet. It is meant for features that sell or grant sweeps: rewards without a battle.
struct DBDailyMissionChallengeTimesUpdateEvent : DBResponseEvent {
    int DailyMissionID = 0, ChallengeTimes = 0;
    bool IsBuy = false; // true: sweeps were bought, and the page shows Message
};

// Keeps the progress of the daily missions: passed stages and today's remaining sweeps. The trial tower is one of the
// missions, but TrialLandManager keeps its progress.
class DailyMissionManager : public SavedFeature<DailyMissionSave> {
public:
    static constexpr int TrialLand = DailyMissionId::TrialLand;

    DailyMissionManager();
    void Tick() override; // starts a new day and applies changes of the VIP grade

    std::vector<VODailyMissionInfo> GetDailyMissionInfoList() const; // in table order
    VODailyMissionInfo GetDailyMissionInfo(int missionId) const;     // throws if the mission does not exist
    const DBDailyMissionInfo* GetDBDailyMissionInfo(int missionId) const;

    // Chooses the stage of the next battle. False: unknown stage, keeps the previous choice. A battle costs no sweep;
    // it calls StagePass after a victory.
    bool EnterDailyMissionBattle(int missionId, int stageId);
    std::optional<VODailyMissionStageInfo> CurDailyMissionStageInfo() const; // empty: no stage was chosen
    void StagePass(int missionId, int stageId);
    bool IsStagePass(int missionId, int stageId) const;

    // Grants the reward of a passed stage without a fight and uses one of today's sweeps. Fires
    // DBDailyMissionSwipeEvent. The page takes the price of a paid sweep after this has returned true.
    bool SwipeDailyMissionStage(int stageId);
    CommonGetRewardFormData ReceiveReward(int stageId, const std::string& reason, DailyMissionType type) const;

    bool CheckDailyMissionRedTag() const; // true if a mission has all its sweeps left or a stage to win
    int GetMaxChallengeTimes(int missionId) const;
    int GetMaxBuyTimes(int missionId) const;
    int GetBuyPrice(int missionId, int index, int count) const; // diamonds for `count` sweeps after `index` paid ones
    int CurSelect() const { return m_Saved.CurSelect; }
    void SetCurSelect(int missionId);

private:
    void OnLoaded() override;
    void Subscribe() override;
    void AddSweepTimes(); // adds the sweeps that a higher VIP grade grants
    DBDailyMissionInfo* Find(int missionId);
};

}
