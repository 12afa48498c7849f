#pragma once
#include "game/meta/activities/activity_events.h"
#include "game/save/records/activity_records.h"
#include "game/save/saved_feature.h"
#include "game/save/views/reward_view.h"

#include <optional>
#include <vector>

namespace game {

struct VOSigninInfo {
    int SignDayIndex = 0; // 1 to 8
    int SignState = 0;    // see RewardState
    VORewardInfo RewardInfo;
};

struct DBSigninDailyRefreshEvent {}; // a new day

// A gift for each day on which somebody plays: eight of them, then eight others. Who stays away misses none.
class SigninManager : public SavedFeature<SigninSave> {
public:
    SigninManager();
    void Tick() override;

    void ReceiveSigninReward(int dayIndex); // answers by event
    std::vector<VOSigninInfo> GetAllSigninInfo() const;
    int GetCurrentSigninDays() const { return m_Saved.CurrentSigninDays; } // taken of the eight
    int GetTotalSigninDays() const { return m_Saved.TotalSigninDays; }
    bool GetIsTodaySigned() const { return m_Saved.IsTodaySigned; }
    std::optional<int> DaysUntil(int roleId) const; // he is the gift: 0 today's; none: not of these eight

private:
    void Complete() override;
    void Listen() override;
    void BeginCycle();
    DBRewardInfo RewardOf(int day) const; // of the present eight
    bool CheckDay();
};

}
