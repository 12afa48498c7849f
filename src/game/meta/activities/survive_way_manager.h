#pragma once
#include "game/meta/activities/player_actions.h"
#include "game/save/records/activity_records.h"
#include "game/save/reward_data.h"
#include "game/save/saved_feature.h"

#include <optional>
#include <string>
#include <vector>

namespace game {

struct DRSurviveWayPage;

struct VOSurviveWayTaskInfo {
    int TaskId = 0;
    SurviveWayTaskEnum TaskType = {};
    int TargetId = 0; // hero, relic quality or key for relic boxes, depending on the task
    std::string TaskTip;
    int CurrentProgress = 0, TotalProgress = 0;
    std::vector<VOUIItemInfo> TaskReward;
    int TaskStatus = 0; // a RewardState

    explicit VOSurviveWayTaskInfo(const DBSurviveWayTaskInfo& saved);
};
struct VOSurviveWayInfo {
    int PageId = 0, PageIndex = 0;
    std::vector<VOUIItemInfo> PageReward;
    bool IsReceive = false;                  // true if the rewards of all tasks are collected
    std::vector<VOSurviveWayTaskInfo> Tasks; // first the tasks with a reward to collect, last the collected ones

    explicit VOSurviveWayInfo(const DBSurviveWayInfo& saved);
};

// Fired when a task has progressed.
struct DBSurviveWayRefreshEvent : DBResponseEvent {};
struct DBSurviveWayReceiveEvent : DBResponseEvent {
    CommonGetRewardFormData Reward;
};

// The beginner's tasks: several pages of tasks. Each task has a reward, and each page has one for completing all its
// tasks.
class SurviveWayManager : public SavedFeature<SurviveWaySave> {
public:
    SurviveWayManager();

    void ReceiveTaskReward(int taskId);
    // Grants the page's reward and opens the next page. `video`: five times the reward, for an advert or a ticket.
    void ReceiveTotalReward(bool video);

    VOSurviveWayInfo GetSurviveWayVOData() const { return VOSurviveWayInfo(Page()); }
    bool ReceivePageReward() const { return Page().ReceivePageReward; } // true: the player has completed all pages
    bool HasRedTag() const;
    float GetProgress() const;          // share of the current page's tasks whose rewards are collected, 0–1
    std::string GetButtonTitle() const; // text with the next task and its progress
    void OpenSurviveWay() const;
    // Opens the page where the player can do this task. False: that page is still locked.
    bool OpenTaskPage(SurviveWayTaskEnum type, int targetId) const;

private:
    void OnLoaded() override;
    void AddUnknown(SurviveWaySave& saved) const override;
    void Subscribe() override;
    void BeginPage(const DRSurviveWayPage& page);
    void OpenNextPage();
    // Adds progress to a task. False: nothing changed.
    bool AddProgress(SurviveWayTaskEnum type, int value, int target);
    bool UpdateReachedValues();
    void ReportProgress(); // saves the progress and fires DBSurviveWayRefreshEvent
    void GrantPageReward(int times);
    DBSurviveWayInfo& Page() { return m_Saved.SurviveWayInfo; }
    const DBSurviveWayInfo& Page() const { return m_Saved.SurviveWayInfo; }

    std::optional<DBSurviveWayInfo> m_NewerPage;      // saved page that only the tables of a newer release have
    std::vector<DBSurviveWayTaskInfo> m_RemovedTasks; // saved tasks that the current page no longer has
};

}
