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
    int HangupNum = 0;                   // fast patrols a day, beside the free one
    int HangupDiam = 0;                  // what the next one costs
    std::vector<VOItemInfo> TitleReward; // each minute
    std::vector<VOUIItemInfo> Reward;    // what waits now
};

// What the team earns while nobody plays: so much a minute, more for each half hour, up to a limit. A fast patrol
// brings two hours of it at once: one a day is free, the next cost diamonds.
class OffLineRewardManager : public SavedFeature<OffLineRewardSave> {
public:
    OffLineRewardManager();
    void Tick() override; // a new day

    void Receive();    // all that waits; below a minute nothing happens
    void FastHangup(); // a patrol, or what is in its way
    VOOffLineRewardInfo GetViewData() const;
    TimeSpan GetOffLineTime() const;
    TimeSpan GetMostOffLineTime() const;                           // what is counted of a long absence
    int GetFastHangupNum() const { return m_Saved.FastHangupNum; } // today
    int GetHangupMaxNum() const;                                   // that may be paid for
    bool CanHangup() const { return GetFastHangupNum() <= GetHangupMaxNum(); }
    bool HasRedTag() const;

private:
    void Complete() override;
    void Listen() override;
    const DROffLineReward& Current() const;
    void UpdateLevel(); // the highest whose stage is won
    std::vector<VOItemInfo> Earned(int minutes) const;
    CommonGetRewardFormData Grant(int minutes, const char* reason, VipPrevilegeEnum privilege) const;
};

}
