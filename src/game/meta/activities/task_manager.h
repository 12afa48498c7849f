#pragma once
#include "game/meta/activities/player_actions.h"
#include "game/meta/activities/task_view.h"
#include "game/save/reward_data.h"
#include "game/save/saved_feature.h"

#include <vector>

namespace game {

// Keeps the player's daily tasks, weekly tasks and achievements. An achievement has several goals in sequence. An
// action counts in each of the three lists, for the first task that matches. Daily and weekly tasks also give points,
// which unlock boxes.
class TaskManager : public SavedFeature<TaskSave> {
public:
    enum Kind { Daily = 1, Week, Achieve };

    TaskManager();
    void Tick() override; // starts new days and weeks, and counts the minutes played

    void CountActions(const PlayerActions& actions); // adds the actions to matching tasks, then saves once

    // Grants the reward, for an achievement five times if `video` is true, and fires an event with the result.
    void ReceiveTaskReward(int taskType, int taskId, bool video = false);
    void ReceiveTaskActivityReward(int taskType, int index); // grants the content of a daily or weekly reward box

    bool HasDailyTaskReward() const;
    bool HasWeekTaskReward() const;
    bool HasAchieveTaskReward() const;
    int GetShowTask() const; // the list that the page shows first: one with a reward to collect
    // Returns the tasks of a list, first those with a reward to collect.
    std::vector<VOTaskProgressInfo> GetTaskProgressInfoList(int taskType) const;
    std::vector<VOTaskActivityProcess> GetTaskActivityProcessInfoList(int taskType) const;
    int GetCurrentTaskActivity(int taskType) const; // points earned towards the reward boxes; −1 for achievements
    TimeSpan GetWeekRefresh() const;                // time until the weekly tasks are replaced
    // Opens the page where the player can do the task. False: that page is locked, and a tip says why.
    bool JumpUI(TaskEnum type) const;

private:
    void OnLoaded() override;
    void AddUnknown(TaskSave& saved) const override;
    void Subscribe() override;
    void ReplaceTasks(Kind kind); // replaces the tasks and boxes with those of the player's task level
    void ResetBoxGoals(Kind kind);
    void BeginWeek();
    void GrantUncollected(Kind kind); // grants uncollected rewards before the list is replaced
    void UpdateOutdatedGoals(std::vector<DBTaskProgress>& list) const;
    // Adds the action to the first task that matches. False: nothing changed.
    bool AddProgress(Kind kind, const PlayerAction& action);
    bool UpdateReachedValues(bool isAnnounced);
    void AddTaskActivity(Kind kind, int points);
    void ReceiveDaily(Kind kind, int taskId);
    CommonGetRewardFormData GrantReward(Kind kind, DBTaskProgress& task);
    CommonGetRewardFormData GrantReward(Kind kind, DBTaskActivityProgress& box);
    void ReceiveAchieve(int taskId, bool video);

    std::vector<DBTaskProgress>& Tasks(Kind kind);
    const std::vector<DBTaskProgress>& Tasks(Kind kind) const { return const_cast<TaskManager*>(this)->Tasks(kind); }
    std::vector<DBTaskActivityProgress>& Boxes(Kind kind);
    const std::vector<DBTaskActivityProgress>& Boxes(Kind kind) const
    {
        return const_cast<TaskManager*>(this)->Boxes(kind);
    }
    int& Points(Kind kind);

    std::vector<DBTaskProgress> m_UnknownAchievements; // without a table row
    int m_Seconds = 0;                                 // seconds played since the last full minute
};

}
