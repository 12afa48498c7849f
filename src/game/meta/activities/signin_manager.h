#pragma once
#include "game/meta/activities/activity_events.h"
#include "game/save/records/activity_records.h"
#include "game/save/saved_feature.h"
#include "game/save/views/reward_view.h"

#include <optional>
#include <vector>

namespace game {

struct VOSigninInfo {
    int SignDayIndex = 0; // day in the cycle, 1–8
    int SignState = 0;    // a RewardState
    VORewardInfo RewardInfo;
};

// Fired on a new day.
struct DBSigninDailyRefreshEvent {};

// Grants one gift on each day on which the player plays, in cycles of eight days. Days without playing skip no gift.
class SigninManager : public SavedFeature<SigninSave> {
public:
    SigninManager();
    void Tick() override;

    void ReceiveSigninReward(int dayIndex); // grants the gift and fires DBSingninReceiveRewardEvent
    std::vector<VOSigninInfo> GetAllSigninInfo() const;
    // Gifts collected in the current cycle, 0–7.
    int GetCurrentSigninDays() const { return m_Saved.CurrentSigninDays; }
    int GetTotalSigninDays() const { return m_Saved.TotalSigninDays; }
    bool GetIsTodaySigned() const { return m_Saved.IsTodaySigned; }
    // Returns the days until this hero is the gift. 0: today; null: not in the current cycle.
    std::optional<int> DaysUntil(int roleId) const;

private:
    void OnLoaded() override;
    void Subscribe() override;
    void BeginCycle();
    DBRewardInfo RewardOf(int day) const; // the gift of a day in the current cycle
    bool BeginDay();
};

}
