#pragma once
#include "game/meta/activities/deeds.h"
#include "game/save/records/activity_records.h"
#include "game/save/reward_data.h"
#include "game/save/saved_feature.h"

#include <string>
#include <vector>

namespace game {

struct DRSurviveWayPage;

struct VOSurviveWayTaskInfo {
    int TaskId = 0;
    SurviveWayTaskEnum TaskType = {};
    int TargetId = 0; // a hero, a quality of relics, a key
    std::string TaskTip;
    int CurrentProgress = 0, TotalProgress = 0;
    std::vector<VOUIItemInfo> TaskReward;
    int TaskStatus = 0; // see RewardState

    explicit VOSurviveWayTaskInfo(const DBSurviveWayTaskInfo& saved);
};
struct VOSurviveWayInfo {
    int PageId = 0, PageIndex = 0;
    std::vector<VOUIItemInfo> PageReward;
    bool IsReceive = false;                  // all its tasks are taken
    std::vector<VOSurviveWayTaskInfo> Tasks; // what can be taken first, what was taken last

    explicit VOSurviveWayInfo(const DBSurviveWayInfo& saved);
};

struct DBSurviveWayRefreshEvent : DBResponseEvent {}; // a task has progressed
struct DBSurviveWayReceiveEvent : DBResponseEvent {
    CommonGetRewardFormData Reward;
};

// The road of a beginner: page after page of tasks, each with its reward, and one more for the whole page.
class SurviveWayManager : public SavedFeature<SurviveWaySave> {
public:
    SurviveWayManager();

    void ReceiveTaskReward(int taskId);
    void ReceiveTotalReward(bool video); // five-fold for an advert or a ticket; then the next page opens

    VOSurviveWayInfo GetSurviveWayVOData() const { return VOSurviveWayInfo(Page()); }
    bool ReceivePageReward() const { return Page().ReceivePageReward; } // the road is finished
    bool HasRedTag() const;
    float GetProgress() const;          // of the page, 0 to 1
    std::string GetButtonTitle() const; // the task that is next, and how far it is
    void OpenSurviveWay() const;
    bool Jump(SurviveWayTaskEnum type, int targetId) const; // where it can be done; false: it is shut

private:
    void Complete() override;
    void Listen() override;
    void Begin(const DRSurviveWayPage& page);
    void OpenNextPage();
    // False: nothing has changed.
    bool Add(SurviveWayTaskEnum type, int value, int target);
    bool CountReached();
    void Counted(); // saves progress and reports it
    void GrantPage(int times);
    DBSurviveWayInfo& Page() { return m_Saved.SurviveWayInfo; }
    const DBSurviveWayInfo& Page() const { return m_Saved.SurviveWayInfo; }
};

}
