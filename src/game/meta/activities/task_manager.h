#pragma once
#include "game/meta/activities/deeds.h"
#include "game/meta/activities/task_view.h"
#include "game/save/reward_data.h"
#include "game/save/saved_feature.h"

#include <vector>

namespace game {

// The player's goals: of the day, of the week, and achievements, which have several goals in turn. A deed counts in
// each of the three lists, for the first task that fits. Daily and weekly tasks also give points, which open boxes.
class TaskManager : public SavedFeature<TaskSave> {
public:
    enum Kind { Daily = 1, Week, Achieve };

    TaskManager();
    void Tick() override; // the day, the week, and minutes played

    void Count(const Deeds& deeds); // one save for all

    // Fires an event with the result. After a video, an achievement gives five times its reward.
    void ReceiveTaskReward(int taskType, int taskId, bool video = false);
    void ReceiveTaskActivityReward(int taskType, int index); // of a box

    bool HasDailyTaskReward() const;
    bool HasWeekTaskReward() const;
    bool HasAchieveTaskReward() const;
    int GetShowTask() const;                                                     // the list to open first
    std::vector<VOTaskProgressInfo> GetTaskProgressInfoList(int taskType) const; // what can be taken first
    std::vector<VOTaskActivityProcess> GetTaskActivityProcessInfoList(int taskType) const;
    int GetCurrentTaskActivity(int taskType) const; // points; −1 for achievements
    TimeSpan GetWeekRefresh() const;                // until the next week
    bool JumpUI(TaskEnum type) const;               // where it can be done; false: it is shut, and a tip says why

private:
    void Complete() override;
    void Listen() override;
    void Renew(Kind kind); // its tasks and boxes, of the player's task level
    void NumberBoxes(Kind kind);
    void BeginWeek();
    void GiveWaiting(Kind kind); // pays the finished tasks of a list that ends
    void DropGone(std::vector<DBTaskProgress>& list) const;
    // False: nothing has changed.
    bool Add(Kind kind, const Deed& deed);
    bool CountReached(bool isAnnounced);
    void AddTaskActivity(Kind kind, int points);
    void ReceiveDaily(Kind kind, int taskId);
    CommonGetRewardFormData Take(Kind kind, DBTaskProgress& task);
    CommonGetRewardFormData Take(Kind kind, DBTaskActivityProgress& box);
    void ReceiveAchieve(int taskId, bool video);

    std::vector<DBTaskProgress>& Tasks(Kind kind);
    const std::vector<DBTaskProgress>& Tasks(Kind kind) const { return const_cast<TaskManager*>(this)->Tasks(kind); }
    std::vector<DBTaskActivityProgress>& Boxes(Kind kind);
    const std::vector<DBTaskActivityProgress>& Boxes(Kind kind) const
    {
        return const_cast<TaskManager*>(this)->Boxes(kind);
    }
    int& Points(Kind kind);

    int m_Seconds = 0; // played since the last full minute
};

}
