#pragma once
#include "game/core/engine_names.h"
#include "game/core/enums/lobby.h"
#include "game/meta/activities/activity_events.h"
#include "game/save/records/activity_records.h"
#include "game/save/saved_feature.h"

#include <vector>

namespace game {

struct DROffLineReward;

struct VOOffLineRewardInfo {
    int HangupNum = 0;                   // paid quick patrols allowed per day, in addition to the free one
    int HangupDiam = 0;                  // price of the next quick patrol in diamonds
    std::vector<VOItemInfo> TitleReward; // earnings per minute
    std::vector<VOUIItemInfo> Reward;    // earnings ready to collect
};

// Calculates what the team earns over time, also while the game is closed: an amount per minute and a bonus per half
// hour, up to a limit. A quick patrol grants two hours of it at once: the first each day is free, the next ones cost
// diamonds.
class OffLineRewardManager : public SavedFeature<OffLineRewardSave> {
public:
    OffLineRewardManager();
    void Tick() override; // resets the quick patrols on a new day

    void Receive();    // grants all earnings; does nothing below one minute
    void FastHangup(); // starts a quick patrol, or shows the player why that is not possible
    VOOffLineRewardInfo GetViewData() const;
    TimeSpan GetOffLineTime() const;
    TimeSpan GetMaxOffLineTime() const;                            // longest time for which the team earns
    int GetFastHangupNum() const { return m_Saved.FastHangupNum; } // quick patrols started today
    int GetHangupMaxNum() const;                                   // maximum of paid quick patrols per day
    bool CanHangup() const { return GetFastHangupNum() <= GetHangupMaxNum(); }
    bool HasRedTag() const;

private:
    void OnLoaded() override;
    void Subscribe() override;
    const DROffLineReward& CurrentRow() const;
    void UpdateLevel(); // uses the highest reward level whose stage is passed
    std::vector<VOItemInfo> Earned(int minutes) const;
    CommonGetRewardFormData Grant(int minutes, const char* reason, VipPrevilegeEnum privilege) const;
};

}
