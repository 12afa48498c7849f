#pragma once
#include "game/save/records/activity_records.h"
#include "game/save/reward_data.h"
#include "game/save/saved_feature.h"
#include "game/save/views/daily_mission_view.h"

#include <optional>
#include <vector>

namespace game {

struct DRDailyMissionBase;

enum class StageOffer { Sweep, Challenge = 2, Locked = 4, AdSweep, Nothing, PaidSweep }; // pages of a stage's row

struct VODailyMissionInfo { // a mission with its stages
    int ID = 0;
    DailyMissionType Type = DailyMissionType::NONE;
    std::string Name, ItemIcon, ZhibiaoIcon; // its card, and the wide picture of its page
    enum { Locked, Open, NeverOpens };
    int State = Locked;
    std::vector<int> StageList;              // passed
    int SweepTimes = 0, MaxSweepTimes = 0, AdsSweepTimes = 0;
    int UnlockPlayerLevel = 0;
    std::string UnlockStageStr;
    std::vector<int> BuyPriceList;
    std::vector<VOUIItemInfo> RewardList;
    std::vector<VODailyMissionStageInfo> DailyMissionStageInfoList; // in table order

    VODailyMissionInfo() = default;
    VODailyMissionInfo(const DBDailyMissionInfo& saved, const DRDailyMissionBase& row);

    const VODailyMissionStageInfo* Next() const; // the stage to win now; none: all that are open are passed
    // The day's first sweep is free, others cost diamonds: both for the highest passed stage only. Then come those
    // for adverts, for every passed one.
    StageOffer OfferOf(size_t stage) const;
};

struct DBDailyMissionRefreshEvent : DBResponseEvent {}; // a new day: the sweeps are back
struct DBDailyMissionSwipeEvent : DBResponseEvent {
    int DailyMissionId = 0, StageId = 0;
    CommonGetRewardFormData GetRewardFormData;
};
struct DBDailyMissionChallengeTimesUpdateEvent : DBResponseEvent { // for a later feature that sells or grants sweeps
    int DailyMissionID = 0, ChallengeTimes = 0;
    bool IsBuy = false; // true: the page shows its message
};

// The daily missions: which of their stages are passed, how often each mission may be swept today, and the stage that
// was chosen for the coming battle. The tower is one of them, but keeps its own progress (TrialLandManager).
class DailyMissionManager : public SavedFeature<DailyMissionSave> {
public:
    static constexpr int TrialLand = DailyMissionId::TrialLand;

    DailyMissionManager();
    void Tick() override; // a new day, and what the VIP grade adds

    std::vector<VODailyMissionInfo> GetDailyMissionInfoList() const; // in table order
    VODailyMissionInfo GetDailyMissionInfo(int missionId) const;     // missing: an error
    const DBDailyMissionInfo* GetDBDailyMissionInfo(int missionId) const;

    // Battles. They cost nothing: whoever wins one calls StagePass.
    bool EnterDailyMissionBattle(int missionId, int stageId); // false: no such stage, and the choice stays
    const std::optional<VODailyMissionStageInfo>& CurDailyMissionStageInfo() const { return m_Chosen; }
    void StagePass(int missionId, int stageId);
    bool IsStagePass(int missionId, int stageId) const;

    // The reward of a passed stage at once, for one of the day's sweeps; answers by event too. What a further sweep
    // costs is for its page to take, once it was done.
    bool SwipeDailyMissionStage(int stageId);
    CommonGetRewardFormData ReceiveReward(int stageId, const std::string& reason, DailyMissionType type) const;

    bool CheckDailyMissionRedTag() const; // untouched sweeps, or a stage to win
    int GetMaxChallengeTimes(int missionId) const;
    int GetMaxBuyTimes(int missionId) const;
    int GetBuyPrice(int missionId, int index, int count) const; // of so many sweeps from the index on
    int CurSelect() const { return m_Saved.CurSelect; }
    void SetCurSelect(int missionId);

private:
    void Complete() override;
    void Listen() override;
    void AddSweepTimes(); // a risen VIP grade counts at once
    DBDailyMissionInfo* Find(int missionId);

    std::optional<VODailyMissionStageInfo> m_Chosen;
};

}
