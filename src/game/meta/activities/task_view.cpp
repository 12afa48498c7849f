/*
 * Turns saved tasks and reward boxes into data for display by joining each record with its table
 * row. For a task, the saved total is looked up among the row's goals, and its position there
 * picks both the number in the description and the reward. Boxes find their row by task type and
 * task level instead. The saved records are only read.
 */
#include "game/meta/activities/task_view.h"

#include "engine/app/texts.h"
#include "game/core/enums/items.h"
#include "game/data/rows/activities.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/save/views/reward_rows.h"

#include <algorithm>

namespace game {

using engine::Text;

// Returns the task's description. For most kinds of targets, it contains the target's name.
static std::string DescriptionOf(const DRTaskLib& row, int number)
{
    // TaskRoleId holds the kind of target and then its id. A task of type 7 for hero 3 puts the
    // text text_name_role_3 into text_Task_7, together with the number.
    const std::string key = "text_Task_" + std::to_string(int(row.TaskType));
    const auto describeWith = [&](const char* target) {
        return Text(key, Text(target + std::to_string(row.TaskRoleId.at(1))), number);
    };
    switch (row.TaskRoleId.at(0)) {
    case DRTaskLib::Anything: return Text(key, number);
    case DRTaskLib::Mission: return describeWith("text_Dailycopy_title_");
    case DRTaskLib::Hero: return describeWith("text_name_role_");
    // Here the id leads to a chapter row, and the text gets that row's Chapter instead of the
    // goal.
    case DRTaskLib::Chapter: return Text(key, GetDRChapterBaseById(row.TaskRoleId.at(1)).Chapter);
    case DRTaskLib::RelicQuality: return describeWith("text_Atlas_");
    case DRTaskLib::RelicKey: return describeWith("text_relics_");
    default: return "";
    }
}

VOTaskProgressInfo::VOTaskProgressInfo(const DBTaskProgress& saved)
    : TaskId(saved.taskId), TaskTotalProgress(saved.taskTotalProgress), TaskState(saved.taskState)
{
    const DRTaskLib& row = GetDRTaskLib(TaskId);
    TaskType = row.TaskType;
    TaskCategory = row.TaskCategory;
    TaskActivity = row.TaskActivity;
    const auto& goals = row.TaskValues;
    // With the goals 10, 50 and 100, a saved total of 50 is found at position 1, so the second
    // reward applies. A total that is not among the goals puts 0 into the description.
    const auto goal = std::find(goals.begin(), goals.end(), int(TaskTotalProgress));
    TaskName = DescriptionOf(row, goal == goals.end() ? 0 : *goal);
    // Progress of 130 towards 100 is shown as 100, and negative progress as 0.
    TaskCurrentProgress = std::max(0.f, std::min(saved.taskCurrentProgress, TaskTotalProgress));
    if (const auto step = size_t(goal - goals.begin()); step < row.TaskReward.size()) // each goal has its own reward
        TaskRewardInfoList = RewardUtility::ParseRewardInfo(row, row.TaskReward[step]);
    // Must come after the table's rewards, because that assignment replaces the whole list. Tasks
    // without points get no such entry.
    if (TaskActivity != 0)
        TaskRewardInfoList.insert(TaskRewardInfoList.begin(),
                                  VORewardInfo(VOItemInfo(ItemIdEnum::DAILY_MISSION_SCORE, TaskActivity)));
}

VOTaskAchieveProgressInfo::VOTaskAchieveProgressInfo(const DBTaskProgress& saved)
    : TaskId(saved.taskId), TaskCurrentProgress(saved.taskCurrentProgress),
      TaskTotalProgress(saved.taskTotalProgress), TaskState(saved.taskState), m_DrTaskLib(&GetDRTaskLib(saved.taskId))
{
    TaskType = m_DrTaskLib->TaskType;
    // GetRewardIndex reads the row and the current progress, so both must be set before this. A
    // row with fewer rewards than the index needs makes at() throw.
    if (!m_DrTaskLib->TaskReward.empty())
        TaskRewardInfoList =
            RewardUtility::ParseRewardInfo(*m_DrTaskLib, m_DrTaskLib->TaskReward.at(GetRewardIndex()));
}

// Searches from the highest goal down, and a goal must be exceeded, not just reached. With the
// goals 10, 50 and 100, progress 60 gives 1, but progress 50 gives 0. Without goals the loop
// doesn't run.
size_t VOTaskAchieveProgressInfo::GetRewardIndex() const
{
    const auto& goals = m_DrTaskLib->TaskValues;
    for (size_t i = goals.size(); i-- > 0;) {
        if (float(goals[i]) < TaskCurrentProgress) return i;
    }
    return 0;
}

VOTaskActivityProcess::VOTaskActivityProcess(const DBTaskActivityProgress& saved, int taskType, int taskLevel)
    : Index(saved.index), Progress(saved.progressValue), State(saved.state)
{
    // The saved index picks the box within the row, so the level passed in decides which rewards
    // the box shows. An index outside the row throws.
    const DRTaskDaily& row = GetDRTaskDailyByLevel(taskType, taskLevel);
    for (const Reward& reward : ReadRewards(row, row.DailyActivityRewards.at(size_t(Index))))
        RewardItemInfoList.emplace_back(reward.Id, reward.Count);
}

}
